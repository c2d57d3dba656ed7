// What cinematic scenes show, carry and play.

#include "authoring/Beacons.h"
#include "authoring/Effects.h"
#include "authoring/SceneDraft.h"
#include "authoring/Scripts.h"
#include "fuzz/SeedLevel.h"
#include "render/CAnimatedNode.h"
#include "render/CColorizedScreenFx.h"
#include "render/CKGraphic.h"
#include "render/CRenderer.h"
#include "render/CSGHotSpot.h"
#include "script/cinematics/CKAttachObjectsCinematicBloc.h"
#include "script/cinematics/CKDisplayPictureCinematicBloc.h"
#include "script/cinematics/CKFlashUICinematicBloc.h"
#include "script/cinematics/CKGroupBlocCinematicBloc.h"
#include "script/cinematics/CKLightningCinematicBloc.h"
#include "script/cinematics/CKLockUnlockCinematicBloc.h"
#include "script/cinematics/CKParticleCinematicBloc.h"
#include "script/cinematics/CKPauseCinematicBloc.h"
#include "script/cinematics/CKPlayVideoCinematicBloc.h"
#include "script/cinematics/CKStartEventCinematicBloc.h"
#include "showcase/CKHkShowGait.h"
#include "ui/CManager2d.h"
#include "ui/CScene2d.h"
#include "ui/movie/CKFlashManager.h"
#include "ui/movie/CKFlashMessage.h"
#include "ui/movie/CKFlashUI.h"
#include "ui/widgets/CBillboard2d.h"

namespace
{
class ShowSeeds : public SeedLevel
{
public:
    using SeedLevel::SeedLevel;

    void AddShows();

private:
    CKAttachObjectsCinematicBloc& AddCarry(SceneDraft& a_rScene);
    CKFlashUICinematicBloc& AddInterface(SceneDraft& a_rScene);
    CKPlayVideoCinematicBloc& AddFilm(SceneDraft& a_rScene);
};
const SeedScene s_aScenes[] = {
    {"shows", &ShowSeeds::AddShows},
};

CKAttachObjectsCinematicBloc& ShowSeeds::AddCarry(SceneDraft& a_rScene)
{
    auto& rCarry = a_rScene.Add<CKAttachObjectsCinematicBloc>();
    rCarry.m_pNode = AddNode();
    rCarry.m_pHotSpot = Add<CSGHotSpot>();
    rCarry.m_pTarget = rCarry.m_pHotSpot->m_pOwner = AddSkinnedNode<CAnimatedNode>();
    rCarry.m_pHotSpot->m_ui8Bone = 1;
    rCarry.m_bToBone = rCarry.m_bRestoresPlace = true;
    rCarry.m_ui32Bone = 2;
    return rCarry;
}

CKFlashUICinematicBloc& ShowSeeds::AddInterface(SceneDraft& a_rScene)
{
    auto& rStep = a_rScene.Add<CKFlashUICinematicBloc>();
    CKFlashUI& rPanel = *(rStep.m_pInterface = Add<CKFlashUI>());
    rPanel.m_pMovie = std::make_unique<gfx::Movie>();
    rPanel.m_pMovie->m_Stage.AddChild("panel").m_aScenes = {{"open", false, {{0.02f, {}}}, {{0.01f, "ready"}}}};
    rPanel.m_pSector = m_rLevel.m_pLevel->GetSector(0);
    rPanel.m_apListeners = {&rStep};
    rPanel.m_apMessagesOut = {m_rLevel.New<CKFlashMessageOut>()};
    rPanel.m_apMessagesIn = {m_rLevel.New<CKFlashMessageIn>()};
    (rStep.m_pOpen = rPanel.m_apMessagesOut[0])->m_sName = "open";
    (rStep.m_pReady = rPanel.m_apMessagesIn[0])->m_sName = "ready";
    rStep.m_ui32Flags |= CKFlashUICinematicBloc::k_HiddenLikeSubtitles;
    m_rLevel.m_pFlashManager->m_apUIs = {&rPanel};
    m_rLevel.m_Contents.m_apObjects.push_back(m_rLevel.m_pFlashManager);
    return rStep;
}

CKPlayVideoCinematicBloc& ShowSeeds::AddFilm(SceneDraft& a_rScene)
{
    auto& rFilm = a_rScene.Add<CKPlayVideoCinematicBloc>();
    video::FilmDraft draft = {.m_i32Width = 16, .m_i32Height = 16, .m_ui32FrameCount = 2};
    draft.m_Paint = [](u32, gfx::Image&) {};
    rFilm.m_aItems = {{m_rWorld.AddFilm("SHOW.MKV", draft), 0, true}};
    rFilm.m_fFadeTime = 0.05f;
    rFilm.m_pFade = Add<CColorizedScreenFx>();
    return rFilm;
}

// Things go to and fro, until a film ends it.
void ShowSeeds::AddShows()
{
    SceneDraft scene(m_rLevel);
    auto& rPicture = scene.Add<CKDisplayPictureCinematicBloc>();
    rPicture.m_pPicture = m_rLevel.New<CBillboard2d>();
    rPicture.m_fWidth = rPicture.m_fHeight = 0.2f;
    rPicture.m_fFadeTime = rPicture.m_fMoveTime = 0.1f;
    rPicture.m_vEnd = {1, 1};
    rPicture.m_ui32Flags |= CKDisplayPictureCinematicBloc::k_Moves;
    m_rLevel.m_pGraphic->m_pRenderer->AddUpdateManager(*m_rLevel.m_pManager2d);
    m_rLevel.m_pManager2d->m_pSceneA = m_rLevel.New<CScene2d>();

    auto& rParticles = scene.Add<CKParticleCinematicBloc>();
    rParticles.m_apParticles = {
        AddParticlesNode(m_rLevel, m_rRoot, k_vInView, std::make_unique<gfx::Emitter>(4), m_pTexture)};
    rParticles.m_ui32Flags |= CKParticleCinematicBloc::k_Timed;
    auto& rLightning = scene.Add<CKLightningCinematicBloc>();
    rLightning.m_From = AddBeacon(m_rLevel, k_vInView, 0.0f);
    rLightning.m_To = AddBeacon(m_rLevel, {}, 0.0f);
    rLightning.m_Looks.m_fDuration = 0.05f;
    for (auto* pPlayer : AddFxPool<CKLightningObjectNodeFx>(m_rLevel, rLightning.m_Looks, 1))
        pPlayer->m_pNode = AddSkinnedNode<CAnimatedNode>();

    auto& rGroup = scene.Add<CKGroupBlocCinematicBloc>();
    auto& rPause = scene.Add<CKPauseCinematicBloc>();
    auto& rEvent = scene.Add<CKStartEventCinematicBloc>();
    Scripts scripts(m_rLevel);
    scripts.AddTrigger(scripts.AddDomain()).When(rEvent.m_Events).Send(rPicture, CKCinematicNodeBase::k_MessageStart);
    rGroup.m_apMembers = {&rPause, &rEvent};
    rGroup.m_pFirst = &rPause;
    rGroup.m_pLast = &rEvent;
    scene.Then(rPause, {rEvent});

    auto& rCarry = AddCarry(scene);
    auto* pActor = m_rLevel.AddActor<CKHkShowGait>();
    pActor->m_pNode = AddNode();
    auto& rFree = scene.Add<CKLockUnlockCinematicBloc>(&scene.AddActor(*pActor));
    auto& rFilm = AddFilm(scene);
    scene.Begin({rPicture, rParticles, rLightning, rGroup, rCarry, AddInterface(scene)});
    scene.Then(rGroup, {rFree});
    scene.Stop(rFree, {rCarry});
    scene.Then(rPicture, {rFilm});
    scene.End(rFilm);
    scripts.AddTrigger(scripts.AddDomain()).Send(scene.m_rScene, CKCinematicScene::k_MessageStart);
}
} // namespace
