// Cinematic scenes.

#include "audio/CKSound.h"
#include "audio/CKSoundDictionary.h"
#include "audio/CKSoundList.h"
#include "authoring/Beacons.h"
#include "authoring/Copies.h"
#include "authoring/GroundMap.h"
#include "authoring/PathMap.h"
#include "authoring/SceneDraft.h"
#include "authoring/Scripts.h"
#include "camera/CKCameraPath.h"
#include "fuzz/SeedLevel.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/CKAnmKeyFrameController.h"
#include "render/CKFlaggedPath.h"
#include "render/CKSpline4.h"
#include "script/cinematics/CKFlaggedPathCinematicBloc.h"
#include "script/cinematics/CKManageCameraCinematicBloc.h"
#include "script/cinematics/CKPathFindingCinematicBloc.h"
#include "script/cinematics/CKPlayAnimCinematicBloc.h"
#include "script/cinematics/CKPlaySoundCinematicBloc.h"
#include "script/cinematics/CKSekensorCinematicBloc.h"
#include "script/cinematics/CKTeleportCinematicBloc.h"
#include "showcase/CKHkShowGait.h"

namespace
{
class SceneSeeds : public SeedLevel
{
public:
    using SeedLevel::SeedLevel;

    void AddActors();

private:
    CKCinematicSceneData& AddActor(SceneDraft& a_rScene, CAnimationDictionary& a_rClips);
    void PlayForEver(SceneDraft& a_rScene);
};
const SeedScene s_aScenes[] = {
    {"actors", &SceneSeeds::AddActors},
};

CKCinematicSceneData& SceneSeeds::AddActor(SceneDraft& a_rScene, CAnimationDictionary& a_rClips)
{
    auto* pFigure = AddSkinnedNode<CAnimatedNode>();
    pFigure->SetFlags(CAnimatedNode::k_SingleController, true);
    pFigure->m_pController = NewClipPlayer(m_rLevel, k_aBones.size());
    pFigure->m_pController->m_pOwner = pFigure;
    auto* pActor = m_rLevel.AddActor<CKHkShowGait>();
    pActor->m_pNode = pFigure;
    return a_rScene.AddActor(*pActor, &a_rClips);
}

void SceneSeeds::PlayForEver(SceneDraft& a_rScene)
{
    Scripts scripts(m_rLevel);
    scripts.AddTrigger(scripts.AddDomain()).Send(a_rScene.m_rScene, CKCinematicScene::k_MessageStart);
}

// Each actor is moved in another way, and whoever arrives begins anew.
void SceneSeeds::AddActors()
{
    GroundMap(2, 1, 4.0f, {-4, 0, 4}).Build(*m_rLevel.NewGround(m_rSector));
    PathMap(m_rLevel).AddArea({-4, 0, 4}, {4, 3, 8});
    const CKBeaconRef beacon = AddBeacon(m_rLevel, {0.5f, 1.0f, 5.5f}, 90.0f);
    auto& rClips = *Add<CAnimationDictionary>();
    gfx::Clip clip;
    clip.m_fDuration = 0.05f;
    clip.m_aTracks.assign(k_aBones.size(), {{}});
    rClips.m_aui32References = {AddLoneClip(m_rLevel, clip)};

    SceneDraft scene(m_rLevel);
    CKCinematicSceneData& rWalker = AddActor(scene, rClips);
    CKCinematicSceneData& rRider = AddActor(scene, rClips);
    auto& rWalk = scene.Add<CKPathFindingCinematicBloc>(&rWalker);
    rWalk.m_Beacon = beacon;
    rWalk.m_fWalkSpeed = rWalk.m_fTurnSpeed = 50.0f;
    rWalk.m_ui8Options = CKPathFindingCinematicBloc::k_TurnsAtEnd | CKPathFindingCinematicBloc::k_ShadowOnGround;
    auto& rPose = scene.Add<CKPlayAnimCinematicBloc>(&rWalker);
    rPose.m_i32Animation = 0;
    rPose.m_ui8Mode = CKPlayAnimCinematicBloc::k_Range | CKPlayAnimCinematicBloc::k_OnGround;
    rPose.m_fRangeEnd = 0.04f;

    auto& rRide = scene.Add<CKFlaggedPathCinematicBloc>(&rRider);
    rRide.m_pPath = Add<CKFlaggedPath>();
    rRide.m_pPath->m_pCurve = AddCurve();
    rRide.m_pPath->m_aFlagDistances = {1.0f};
    rRide.m_pPath->m_aFlagEvents.resize(1);
    rRide.m_fTravelSpeed = rRide.m_fTurnSpeed = 50.0f;
    rRide.m_bOnGround = true;
    rRide.m_ui32Flags |= CKFlaggedPathCinematicBloc::k_FacesAhead | CKFlaggedPathCinematicBloc::k_Turned;
    auto& rBack = scene.Add<CKTeleportCinematicBloc>(&rRider);
    rBack.m_Beacon = beacon;
    rBack.m_ui32Flags |= CKTeleportCinematicBloc::k_OntoGround;

    auto& rView = scene.Add<CKManageCameraCinematicBloc>(&rWalker);
    auto* pFlight = Add<CKCameraPath>();
    pFlight->m_pCurve = AddCurve();
    pFlight->m_fSpeed = 50.0f;
    rView.m_pCamera = pFlight;
    rView.m_ui32Flags |= CKManageCameraCinematicBloc::k_EndsWithTrack;

    constexpr Person k_Mute = {"mute", nullptr};
    auto& rTalk = scene.Add<CKSekensorCinematicBloc>();
    rTalk.m_pSekens = m_rLevel.m_Speech.Add({{{k_Mute, {u"a", u"b"}, 0.05f}, {}, {k_Mute, {u"c", u"d"}, 0.05f}}});
    rPose.m_pSpeechElement = rTalk.m_pSekens->m_apElements[1];
    auto& rNoise = scene.Add<CKPlaySoundCinematicBloc>(&rRider);
    rNoise.m_i32Sound = 0;
    auto* pSound = Add<CKSound>();
    pSound->m_pDictionary = Add<CKSoundDictionary>();
    pSound->m_pDictionary->m_apWaves = {std::make_shared<audio::Wave>(audio::Wave{8000, 1, {0, 9000, 0, -9000}})};
    (scene.m_rScene.m_pSounds = Add<CKSoundList>())->m_apSounds = {pSound};

    scene.Begin({rWalk, rRide, rView, rTalk, rNoise});
    scene.Then(rWalk, {rPose});
    scene.Then(rRide, {rBack});
    scene.Then(rBack, {rRide});
    scene.Then(scene.WhenAny({scene.WhenAll({rTalk, rNoise})}), {rWalk});
    PlayForEver(scene);
}
} // namespace
