#pragma once

// A level of the test's own making, with a node for the camera to follow.

#include "authoring/Cameras.h"
#include "authoring/GroundMap.h"
#include "camera/CKSrvCamera.h"
#include "core/CKClass.h"
#include "core/CKClock.h"
#include "core/CKFileManager.h"
#include "core/CKTimer.h"
#include "engine/CKGameLoop.h"
#include "engine/CKGrpStorage.h"
#include "engine/CKLoadingManager.h"
#include "engine/CKSector.h"
#include "render/CNode.h"
#include "render/CSGRootNode.h"
#include "tests/support/EngineBox.h"
#include "world/CCollisionMeshBase.h"
#include "world/CKMeshKluster.h"

#include <gtest/gtest.h>

class StickGame : public CKClass<StickGame, EmptyGame, 12, 2040>
{
public:
    CKVector2 GetViewStick() override { return m_vStick; }

    CKVector2 m_vStick;
};
inline const CKClassDescriptor<StickGame> g_StickGame;

class CameraBox : public EngineBox
{
public:
    CameraBox() : EngineBox(StickGame::k_FullClassId) {}
    ~CameraBox() { Loop().OnLevelStop(); }

    void AddGround(const GroundMap& a_rMap)
    {
        auto* pMesh = m_Draft.New<CCollisionMeshBase>();
        a_rMap.Build(*pMesh, 8.0f);
        m_Draft.m_pLevel->GetSector(0)->m_pMeshKlusters->m_apMeshes.push_back(pMesh);
    }

    // Writes the draft and plays it, up to the end of its first frame.
    void Start(const CKVector3& a_vTarget = {})
    {
        const TempFolder data("CameraBox");
        Pages().m_pFileManager->SetDataRoot(data.m_Path.string());
        CKWorldWriter writer(data.m_Path);
        ASSERT_TRUE(m_Draft.Write(writer, 1));
        ASSERT_EQ(1, Pages().m_pLoadingManager->ImportKLevel(1));
        Loop().OnLevelStart();
        Pages().m_pLevel->Update(Pages().m_pClock->GetTimer()); // announces the first sector
        m_Target.SetPosition(a_vTarget);
        m_rService.SetCamera(&m_Target, 1.0f, true);
        StepFrame();
    }
    template <class T>
    T& GetLoaded(u32 a_ui32Index = 0)
    {
        return *static_cast<T*>(Pages().m_pLoadingManager->GetObjectByIndex(
            GetCategoryOf(T::k_FullClassId), GetClassIdOf(T::k_FullClassId), a_ui32Index));
    }

    // A frame of the camera service alone, in which game time is slowed down to a half.
    void Update(f32 a_fSeconds)
    {
        CKTimer timer;
        timer.m_i32Mode = CKTimer::k_Running;
        timer.m_afFrameTime = {a_fSeconds * 0.5f, a_fSeconds, a_fSeconds};
        m_rService.Update(timer);
    }
    // The target faces the way it moves.
    void MoveTarget(const CKVector3& a_vWay)
    {
        m_Target.SetPosition(m_Target.GetPosition() + a_vWay);
        if (CKVector3 vAt = {a_vWay.x, 0.0f, a_vWay.z}; NormalizeVector3(vAt) > 0.0f)
            m_Target.AlignAtAxisWithRight(vAt, k_vWorldUp);
    }
    void Play(f32 a_fSeconds, const CKVector3& a_vVelocity = {}, f32 a_fFrame = 0.02f)
    {
        for (f32 left = a_fSeconds; left > a_fFrame * 0.5f; left -= a_fFrame)
        {
            MoveTarget(a_vVelocity * a_fFrame);
            Update(a_fFrame);
        }
    }

    CKSrvCamera& m_rService = *Pages().m_pSrvCamera;
    CKLevelDraft m_Draft;
    CNode m_Target;
};

inline testing::AssertionResult IsNear(const CKVector3& a_v, const CKVector3& a_vWanted, f32 a_fTolerance = 0.01f)
{
    if (DistanceVector3(a_v, a_vWanted) <= a_fTolerance)
        return testing::AssertionSuccess();
    return testing::AssertionFailure() << "it is at " << a_v.x << ", " << a_v.y << ", " << a_v.z;
}
