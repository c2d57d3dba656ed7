#include "fuzz/Use.h"

#include "audio/CKSound.h"
#include "camera/CKCameraSector.h"
#include "camera/CKCameraTrackBase.h"
#include "camera/CKSrvCamera.h"
#include "contests/CKHkVarnithGameBase.h"
#include "core/CKBodyIo.h"
#include "core/CKClock.h"
#include "core/CKQuadtreeAgentBase.h"
#include "core/CKYellowPages.h"
#include "engine/CKGameManagerBase.h"
#include "engine/CKGameModule.h"
#include "engine/CKGameSpawnPoint.h"
#include "engine/CKGameStructureBase.h"
#include "engine/CKLoadingManager.h"
#include "engine/CKLocTextAccessor.h"
#include "engine/CKMessages.h"
#include "engine/CKSector.h"
#include "events/CKCallbackDescriptor.h"
#include "input/CKInput.h"
#include "input/CKVibrationData.h"
#include "render/CAnimatedNode.h"
#include "render/CKAnimatedChain.h"
#include "render/CKDynBSphereProjectile.h"
#include "render/CKFlaggedPath.h"
#include "render/CKIKChain.h"
#include "render/CKSpline4L.h"
#include "render/CKVideoPlayerBase.h"
#include "render/CKVideoSegment.h"
#include "render/CSGHotSpot.h"
#include "script/cinematics/CKCinematicScene.h"
#include "script/cinematics/CKFlaggedPathCinematicBloc.h"
#include "script/speech/CKSekens.h"
#include "script/speech/CKSekensLauncherCpnt.h"
#include "ui/movie/CKFlashUI.h"
#include "world/CKSrvCollision.h"
#include "world/CKSrvPathFinding.h"

namespace
{
using Objects = std::vector<CKBaseObject*>;

constexpr u32 k_ui32MostOfOneClass = 8;
constexpr CKVector3 k_vHere = {-1.5f, 0.0f, 5.0f}; // on the seeds' ground
constexpr CKVector3 k_vThere = {3.5f, 0.0f, 7.5f};
constexpr f32 k_afDistances[] = {0.5f, 1.6f, 2.5f, 1e3f, 1.0f, -1.0f};

const std::vector<CKFullClassId>& GetClasses()
{
    static const std::vector<CKFullClassId> s_aClasses = []
    {
        std::vector<CKFullClassId> aClasses;
        const CKClassRegistry& rRegistry = *Pages().m_pClassRegistry;
        for (u32 ui32Category = 0; ui32Category < CKClassRegistry::k_ui32CategoryCount; ++ui32Category)
            for (u32 i = 0; i <= rRegistry.GetLastClassId(ui32Category); ++i)
                if (rRegistry.IsRegistered(ui32Category, i))
                    aClasses.push_back(MakeFullClassId(ui32Category, i));
        return aClasses;
    }();
    return s_aClasses;
}

Objects ListObjectsOfGame()
{
    Objects apObjects;
    CKRefReader& rRefs = *Pages().m_pLoadingManager;
    for (const CKFullClassId classId : GetClasses())
        for (u32 i = 0; i < k_ui32MostOfOneClass; ++i)
        {
            CKBaseObject* pObject = rRefs.ResolveRef(MakeObjectRef(classId, i), CKLoadContext::Game);
            if (!pObject)
                break;
            apObjects.push_back(pObject);
        }
    return apObjects;
}

Objects ListObjectsOf(CKLevelFile a_eFile)
{
    Objects apObjects;
    for (const CKFullClassId classId : GetClasses())
    {
        const Objects apOfClass = Pages().m_pLoadingManager->GetObjectsOfFile(classId, a_eFile);
        std::copy_n(apOfClass.begin(), std::min<std::size_t>(apOfClass.size(), k_ui32MostOfOneClass),
                    std::back_inserter(apObjects));
    }
    return apObjects;
}

void Use(CKSound& a_rSound)
{
    a_rSound.Play();
    a_rSound.SetPosition(k_vThere);
    a_rSound.Stop(false);
    a_rSound.Play(0.0005f);
}

void Use(CKSplineBase& a_rCurve)
{
    CKVector3 vTangent;
    for (const f32 distance : k_afDistances)
        a_rCurve.GetPointAt(distance, &vTangent);
    if (const auto* pChain = CastTo<CKSpline4L>(&a_rCurve))
        for (const bool bEuclidean : {false, true})
            pChain->GetDistanceNearestTo(bEuclidean ? k_vHere : k_vThere, bEuclidean);
}

void Use(CKFlaggedPath& a_rPath)
{
    CKVector3 vPoint, vTangent, vUp;
    for (const f32 distance : k_afDistances)
    {
        a_rPath.Evaluate(vPoint, distance, &vTangent, &vUp);
        a_rPath.GetStepValue(distance);
    }
}

void Use(CAnimatedNode& a_rFigure)
{
    const gfx::Clip* pClip = a_rFigure.GetAnimation();
    a_rFigure.CountSubtreeBones(1);
    a_rFigure.SetBlendedAnimations(pClip, a_rFigure.m_pDefaultAnimation, 0.0f, 0.1f, 0.5f);
    a_rFigure.PlayAnimation(pClip, CAnimBlendDriver::k_FromFrozenPose, 0.1f);
    a_rFigure.SetAnimationTime(0.1f);
    a_rFigure.IsAnimationEnding(0.1f);
}

void Use(CKIKChain& a_rChain)
{
    a_rChain.m_bActive = true;
    a_rChain.m_vTarget = {0.5f, 0.5f, 0.5f};
    a_rChain.m_fSpeed = 5.0f;
    for (const u32 ui32Kind : {CKIKChain::k_Smoothed, CKIKChain::k_Tolerance, CKIKChain::k_LookAt})
        for (const u32 ui32SubMode : {0u, CKIKChain::k_ui32OtherWay})
        {
            a_rChain.m_ui32Kind = ui32Kind;
            a_rChain.m_ui32SubMode = ui32SubMode;
            a_rChain.Update(Pages().m_pClock->GetTimer());
        }
}

void Use(CKAnimatedChain& a_rChain)
{
    const std::size_t directions = a_rChain.m_afYawBreakpoints.size() * a_rChain.m_afPitchBreakpoints.size();
    a_rChain.m_apGrid.assign(a_rChain.m_aBones.size(), CKAimState::Grid(std::min<std::size_t>(directions, 100)));
    a_rChain.m_vTarget = k_vThere;
    for (const int flags :
         {+CKAimState::k_Active, CKAimState::k_Active | CKAimState::k_Smooth, +CKAimState::k_Releasing})
    {
        a_rChain.m_ui16Flags = u16(flags);
        a_rChain.Update(Pages().m_pClock->GetTimer());
    }
}

void Use(CKFlashUI& a_rInterface)
{
    a_rInterface.Start(true);
    for (i32 i = 0; i < 4; ++i)
        a_rInterface.PostMessage(i);
}

void Use(CSGHotSpot& a_rSpot)
{
    CKMatrix matrix;
    a_rSpot.GetWorldMatrix(matrix);
}

void Use(CKCameraTrackBase& a_rCamera)
{
    Pages().m_pSrvCamera->RequestCamera(&a_rCamera, 0.1f);
}

void Use(CKVideoPlayerBase& a_rPlayer)
{
    a_rPlayer.Play();
}

void Use(CKVideoSegment& a_rSegment)
{
    a_rSegment.Play();
}

void Use(CKVibrationData& a_rVibration)
{
    Pages().m_pInput->StartVibration(a_rVibration);
}

void Use(CKLocTextAccessor& a_rTexts)
{
    a_rTexts.GetText(1);
}

void Use(CKSekensLauncherCpnt& a_rSpeech)
{
    for (u32 i = 0; i < 3; ++i)
        a_rSpeech.PlaySekens(i);
    a_rSpeech.GetCurrentLine(0);
    a_rSpeech.StopSekens(0, false);
}

void Use(CKQuadtreeAgentBase& a_rAgent)
{
    a_rAgent.InvalidateBounds();
    a_rAgent.UpdateBounds();
}

void Use(CKGameStructureBase& a_rStructure)
{
    a_rStructure.CountResidentWithTarget();
    a_rStructure.CountActiveTargets();
    a_rStructure.MarkVideoSeen(nullptr);
    a_rStructure.MarkSekensDone(nullptr);
}

// From one attempt to the next.
void Use(CKHkVarnithGameBase& a_rContest)
{
    using Contest = CKHkVarnithGameBase;
    for (const u16 ui16Message : {Contest::k_Prepare, Contest::k_Begin, Contest::k_NextAttempt, Contest::k_TimeUp})
    {
        SendMessage(a_rContest, ui16Message, 1.0f);
        for (u32 i = 0; i < 3; ++i)
            a_rContest.Update(Pages().m_pClock->GetTimer());
    }
    a_rContest.GetResult(1, 3);
}

template <class... T>
void UseAs(CKBaseObject* a_pObject)
{
    ((IsA<T>(a_pObject) ? Use(static_cast<T&>(*a_pObject)) : void()), ...);
}

void UseAll(const Objects& a_rapObjects)
{
    for (CKBaseObject* pObject : a_rapObjects)
        UseAs<CKSound, CKSplineBase, CKFlaggedPath, CAnimatedNode, CKIKChain, CKAnimatedChain, CSGHotSpot, CKFlashUI,
              CKCameraTrackBase, CKVideoPlayerBase, CKVideoSegment, CKVibrationData, CKLocTextAccessor,
              CKSekensLauncherCpnt, CKQuadtreeAgentBase, CKGameStructureBase, CKHkVarnithGameBase>(pObject);
}

void AskForWalls(const CKSrvCollision& a_rCollision)
{
    constexpr CKVector3 k_vBeyond = {9.0f, 0.0f, 6.0f};
    MoveStepResult step;
    a_rCollision.MoveCircleWithSlide(step, 0.5f, 2.0f, k_vHere, k_vBeyond);
    a_rCollision.MoveSegmentWithSlide(step, 0.5f, k_vHere, k_vBeyond);
    a_rCollision.SweepCircleAgainstEdges(0.5f, 2.0f, k_vHere, k_vBeyond);
    CKRayHit hit;
    a_rCollision.RayCast(k_vHere + k_vWorldUp, {1.0f, -2.0f, 1.0f}, hit);
}

// It flies until the level ends.
void Shoot(CKSrvCollision& a_rCollision)
{
    if (CKDynBSphereProjectile* pSphere = a_rCollision.TakeProjectileSphere())
    {
        pSphere->m_ui16VolumeMask = 0xFFFF;
        pSphere->m_fRadius = 1.0f;
        pSphere->m_ui8VolumeFlags |= CKBoundingVolumeBase::k_Target;
        pSphere->m_vMotion = {0.0f, 2.0f, 12.0f}; // through the seeds' volumes
    }
}

void AskForPaths(CKSrvPathFinding& a_rPaths)
{
    CKPFPosition from = {k_vHere};
    CKPFPosition to = {k_vThere};
    const CKPFPassability agent;
    a_rPaths.CanReach(from, to, agent);
    a_rPaths.IsWalkable(to, agent);
    a_rPaths.BlockCellAt(to, true);
    CKVector3 vWaypoint;
    a_rPaths.NextWaypoint(a_rPaths.StartSearch(from, to, agent), vWaypoint, k_vHere);
    a_rPaths.MarkCellsInRectangle(from.m_ui16Node, k_vHere, k_vThere, false);
}

void AskForView(const CKSrvCamera& a_rCamera)
{
    a_rCamera.IsPointOccluded(k_vThere);
    a_rCamera.TestSphereInFrustum({k_vThere, 1.0f});
    a_rCamera.FindSectorCamera();
}

void RunScriptOn(CKBaseObject& a_rObject)
{
    constexpr u32 k_ui32ValueCount = 6;
    for (u32 i = 0; i < k_ui32ValueCount; ++i)
        if (CKCallbackDescriptor value(i); a_rObject.BindAction(value, 0) == 0 && value.m_pCallback)
            value.m_pCallback(a_rObject, 0);
    constexpr u16 k_aui16Messages[] = {k_MsgSwitchOff,
                                       k_MsgSwitchOn,
                                       CKSector::k_MsgRequest,
                                       CKGameModule::k_SetDone,
                                       CKGameSpawnPoint::k_GoThere,
                                       CKVideoPlayerBase::k_MessageGotoFrame,
                                       CKSekens::k_MessagePlay,
                                       CKCinematicScene::k_MessageStart,
                                       CKFlaggedPathCinematicBloc::k_MessageState};
    for (const u16 ui16Message : k_aui16Messages)
        SendMessage(a_rObject, ui16Message, 1);
}
} // namespace

void UseObjectsOfGame()
{
    UseAll(ListObjectsOfGame());
}

void UseObjectsOf(CKLevelFile a_eFile)
{
    UseAll(ListObjectsOf(a_eFile));
}

void AskServices()
{
    AskForWalls(*Pages().m_pSrvCollision);
    Shoot(*Pages().m_pSrvCollision);
    AskForPaths(*Pages().m_pSrvPathFinding);
    AskForView(*Pages().m_pSrvCamera);
}

void RunScripts()
{
    for (const Objects& rapObjects : {ListObjectsOf(CKLevelFile::Level), ListObjectsOfGame()})
        for (CKBaseObject* pObject : rapObjects)
            RunScriptOn(*pObject);
}
