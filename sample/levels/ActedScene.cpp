#include "sample/levels/ActedScene.h"

#include "authoring/Beacons.h"
#include "authoring/Copies.h"
#include "authoring/Effects.h"
#include "camera/CKCamera.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHkQ4Hero.h"
#include "render/CAnimationDictionary.h"
#include "script/cinematics/CKDisplayPictureCinematicBloc.h"
#include "script/cinematics/CKManageCameraCinematicBloc.h"
#include "script/cinematics/CKPathFindingCinematicBloc.h"
#include "script/cinematics/CKPauseCinematicBloc.h"
#include "script/cinematics/CKPlayAnimCinematicBloc.h"
#include "script/cinematics/CKSekensorCinematicBloc.h"
#include "script/cinematics/CKTeleportCinematicBloc.h"
#include "showcase/CKHkShowTour.h"
#include "ui/widgets/CBillboard2d.h"

CKHkBase* FindActor(SampleLevel& a_rLevel, const CNode* a_pNode)
{
    for (CKHkBase* pActor : a_rLevel.m_pActors->GetMemberList())
        if (pActor->m_pNode == a_pNode)
            return pActor;
    return nullptr;
}

CKHkShowTour* FindTour(SampleLevel& a_rLevel)
{
    for (CKHkBase* pActor : a_rLevel.m_pActors->GetMemberList())
        if (auto* pTour = CastTo<CKHkShowTour>(pActor))
            return pTour;
    return nullptr;
}

ActedScene::ActedScene(Workshop& a_rShop) : m_rShop(a_rShop)
{
    CKCinematicScene& rScene = m_Scene.m_rScene;
    rScene.m_ui16Options = CKCinematicScene::k_LocksInput | CKCinematicScene::k_HeroesAreSafe;
    rScene.m_bDrivesCamera = true;
    rScene.m_fCameraBlendTime = 1.0f;
    if (CKHkShowTour* pTour = FindTour(m_rLevel))
        rScene.m_apHeldObjects = {pTour}; // or a hero would be led on
}

CAnimationDictionary* ActedScene::AddClips(std::initializer_list<gfx::Clip> a_aClips)
{
    auto* pClips = m_rLevel.New<CAnimationDictionary>();
    for (const gfx::Clip& rClip : a_aClips)
        pClips->m_aui32References.push_back(AddLoneClip(m_rLevel, rClip));
    pClips->m_ui32Rows = static_cast<u32>(pClips->m_aui32References.size());
    return pClips;
}

CKCinematicSceneData& ActedScene::AddFigure(CAnimatedNode& a_rFigure, std::initializer_list<gfx::Clip> a_aClips)
{
    return m_Scene.AddActor(*FindActor(m_rLevel, &a_rFigure), AddClips(a_aClips));
}

CKCinematicSceneData& ActedScene::AddHero(u32 a_ui32Slot)
{
    CKHkHeroBase& rHero = *m_rLevel.m_pGameManager->GetHeroGroup()->m_apHeroes[a_ui32Slot];
    return m_Scene.AddActor(rHero, rHero.m_pAnimBank);
}

CKCinematicSceneData& ActedScene::AddHero(u32 a_ui32Slot, std::initializer_list<gfx::Clip> a_aClips)
{
    return m_Scene.AddActor(*m_rLevel.m_pGameManager->GetHeroGroup()->m_apHeroes[a_ui32Slot], AddClips(a_aClips));
}

CKPathFindingCinematicBloc& ActedScene::AddWalk(CKCinematicSceneData& a_rWho, const Place& a_rGoal, f32 a_fSpeed,
                                                i32 a_i32Clip)
{
    auto& rWalk = m_Scene.Add<CKPathFindingCinematicBloc>(&a_rWho);
    rWalk.m_Beacon = AddBeacon(m_rLevel, a_rGoal.m_vPoint, a_rGoal.m_fHeading);
    rWalk.m_fWalkSpeed = a_fSpeed;
    rWalk.m_fTurnSpeed = 7.0f;
    rWalk.m_fArrivalDistance = 0.15f;
    rWalk.m_i32Animation = a_i32Clip;
    rWalk.m_fBlendTime = 0.2f;
    rWalk.m_ui8Options = CKPathFindingCinematicBloc::k_TurnsAtEnd;
    return rWalk;
}

CKTeleportCinematicBloc& ActedScene::AddLeap(CKCinematicSceneData& a_rWho, const Place& a_rGoal)
{
    auto& rLeap = m_Scene.Add<CKTeleportCinematicBloc>(&a_rWho);
    rLeap.m_Beacon = AddBeacon(m_rLevel, a_rGoal.m_vPoint, a_rGoal.m_fHeading);
    return rLeap;
}

CKPlayAnimCinematicBloc& ActedScene::AddClip(CKCinematicSceneData& a_rWho, i32 a_i32Clip, u8 a_ui8Mode)
{
    auto& rClip = m_Scene.Add<CKPlayAnimCinematicBloc>(&a_rWho);
    rClip.m_i32Animation = a_i32Clip;
    rClip.m_fBlendTime = 0.25f;
    rClip.m_ui8Mode = a_ui8Mode;
    return rClip;
}

CKSekensorCinematicBloc& ActedScene::AddWords(CKSekens* a_pWords)
{
    auto& rWords = m_Scene.Add<CKSekensorCinematicBloc>();
    rWords.m_pSekens = a_pWords;
    return rWords;
}

CKPauseCinematicBloc& ActedScene::AddPause(f32 a_fSeconds)
{
    auto& rPause = m_Scene.Add<CKPauseCinematicBloc>();
    rPause.m_fDuration = a_fSeconds;
    return rPause;
}

CKDisplayPictureCinematicBloc& ActedScene::AddPicture(const char* a_szName, const gfx::Image& a_rImage, f32 a_fHeight)
{
    auto& rPicture = m_Scene.Add<CKDisplayPictureCinematicBloc>();
    rPicture.m_pPicture = static_cast<CBillboard2d*>(AddFxPicture(m_rLevel));
    rPicture.m_pPicture->SetTexture(m_rLevel.AddTexture(a_szName, a_rImage));
    rPicture.m_fHeight = a_fHeight;
    rPicture.m_fWidth = a_fHeight * f32(a_rImage.m_i32Width) / f32(a_rImage.m_i32Height);
    return rPicture;
}

CKManageCameraCinematicBloc& ActedScene::AddView(CKCameraTrackBase& a_rCamera, f32 a_fBlendTime)
{
    auto& rView = m_Scene.Add<CKManageCameraCinematicBloc>();
    rView.m_pCamera = &a_rCamera;
    rView.m_fCameraBlendTime = a_fBlendTime;
    return rView;
}

CKCameraTrackBase& ActedScene::AddCamera(const Place& a_rEye, f32 a_fEyeHeight, const Place& a_rTarget,
                                         f32 a_fTargetHeight, f32 a_fFieldOfView)
{
    auto* pCamera = m_rLevel.New<CKCamera>();
    pCamera->m_v3Eye = a_rEye.ToWorld({0, a_fEyeHeight, 0});
    pCamera->m_v3TargetPoint = a_rTarget.ToWorld({0, a_fTargetHeight, 0});
    pCamera->m_Lens = m_rShop.MakeLens(a_fFieldOfView);
    return *pCamera;
}
