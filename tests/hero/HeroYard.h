#pragma once

#include "camera/CKSrvCamera.h"
#include "core/CKClock.h"
#include "core/CKShapes.h"
#include "render/CViewManager.h"
#include "tests/hero/HeroBox.h"

constexpr std::array<f32, 4> k_afFrameRates = {15.0f, 30.0f, 60.0f, 144.0f};

constexpr CKVector3 k_vAlong = {1.0f, 0.0f, 0.0f};

// Lanes lead along x, six metres apart. Something may lie in the way on each, from x = 6 on. The test steers the first
// hero, as if a player did.
class HeroYard : public HeroBox
{
public:
    static constexpr u32 k_ui32Lanes = 10;
    static constexpr u32 k_ui32Width = 6;
    static constexpr u32 k_ui32Length = 10;

    void SetGround(u32 a_ui32Lane, f32 a_fHeight, u32 a_ui32Length = k_ui32Length)
    {
        m_Ground.SetBlock(GetPlot(a_ui32Lane, a_ui32Length), a_fHeight);
    }
    // Whose top can be caught.
    CCollisionMeshBase& AddLedge(u32 a_ui32Lane, f32 a_fHeight, u32 a_ui32Length = k_ui32Length, u32 a_ui32First = 6)
    {
        const GroundMap::Area plot = GetPlot(a_ui32Lane, a_ui32Length, a_ui32First);
        m_Ground.SetKind(plot, GroundMap::Cell::Open);
        auto& rMesh = *m_Draft.New<CCollisionMeshBase>();
        GroundMap(plot.m_ui32Columns, plot.m_ui32Rows, 1.0f,
                  {static_cast<f32>(plot.m_ui32Column), a_fHeight, static_cast<f32>(plot.m_ui32Row)},
                  GroundMap::Cell::Open)
            .Build(rMesh);
        for (CCollisionMeshBase::Edge& rEdge : rMesh.m_aEdges)
            rEdge.m_fExtentA = rEdge.m_fExtentB = -a_fHeight;
        rMesh.m_ui16StateFlags = CCollisionMeshBase::k_MarkedLedge;
        m_Draft.m_pLevel->GetSector(0)->m_pMeshKlusters->m_apMeshes.push_back(&rMesh);
        return rMesh;
    }
    void Open(f32 a_fFrameRate)
    {
        AddGround(m_Ground);
        Start();
        Pages().m_pClock->m_fTimeScale = 0.5f; // a frame takes 10 ms at least
        Pages().m_pSrvCamera->SetCamera(GetHero().m_pNode, 0.0f, true);
        m_fFrame = 1.0 / a_fFrameRate;
    }

    void GoToLane(u32 a_ui32Lane, f32 a_fX = 2.0f, f32 a_fHeight = 0.0f)
    {
        m_vWay = {};
        const f32 z = static_cast<f32>(a_ui32Lane * k_ui32Width) + 3.0f;
        GetHero().PlaceOnGround({a_fX, a_fHeight, z}, k_vAlong);
        GetHero().m_vWantedDirection = k_vAlong;
        Wait(0.2f);
    }
    // Along the ledge that he hangs from, round all corners.
    void Shuffle(bool a_bToRight, f32 a_fSeconds)
    {
        for (const f32 end = CKHkHeroBase::GetNow() + a_fSeconds; CKHkHeroBase::GetNow() < end;)
        {
            const CKVector3 vFacing = GetHero().m_vHangFacing;
            m_vWay = CKVector3{-vFacing.z, 0.0f, vFacing.x} * (a_bToRight ? 1.0f : -1.0f);
            Step();
        }
        Run({}, 0.2f);
    }
    void RunTo(f32 a_fX)
    {
        for (m_vWay = k_vAlong; GetHero().m_vPosition.x < a_fX;)
            Step();
    }
    void Run(const CKVector3& a_vWay, f32 a_fSeconds)
    {
        m_vWay = a_vWay;
        Wait(a_fSeconds);
    }
    void Wait(f32 a_fSeconds)
    {
        for (f32 end = CKHkHeroBase::GetNow() + a_fSeconds; CKHkHeroBase::GetNow() < end - m_fFrame * 0.5;)
            Step();
    }
    void Jump()
    {
        m_bJumps = true;
        Step();
    }

    GroundMap m_Ground{24, k_ui32Lanes* k_ui32Width};

private:
    static GroundMap::Area GetPlot(u32 a_ui32Lane, u32 a_ui32Length, u32 a_ui32First = 6)
    {
        return {a_ui32First, a_ui32Lane * k_ui32Width + 1, a_ui32Length, k_ui32Width - 2};
    }

    // As if a player had done it.
    void Step()
    {
        CKHkQ4Hero& rHero = GetHero();
        const bool bGoes = m_vWay != CKVector3();
        rHero.m_Flags.Set(HeroMode::JumpPressed, m_bJumps);
        rHero.m_vInputDirection = m_vWay;
        if (bGoes)
            rHero.m_vWantedDirection = m_vWay;
        rHero.m_ui8InputSpeedLevel = bGoes ? 2 : 0;
        rHero.m_Move.m_fWantedSpeed = bGoes ? 5.5f : 0.0f;
        rHero.m_vStick = GetStick();
        rHero.m_Flags.Set(HeroSystem::InputRead);
        StepFrame(m_fFrame * 2.0);
        rHero.m_Flags.Clear(HeroMode::JumpPressed);
        m_bJumps = false;
    }
    // Of a player who sees where the ledge leads, however the camera has found room.
    CKVector3 GetStick()
    {
        const CKVector3 vPoint = GetHero().m_vHangPoint;
        const CKVector3 vFacing = GetHero().m_vHangFacing;
        const CKVector3 vRight = {-vFacing.z, 0.0f, vFacing.x};
        CKVector2 vHere;
        CKVector2 vThere;
        Pages().m_pViewManager->ProjectToScreen(vPoint, vHere, true);
        Pages().m_pViewManager->ProjectToScreen(vPoint + vRight * 0.1f, vThere, true);
        CKVector3 vAlong = {vThere.x - vHere.x, 0.0f, vThere.y - vHere.y};
        NormalizeVector3(vAlong);
        return CKVector3{vAlong.z, 0.0f, -vAlong.x} * DotVector3(m_vWay, vFacing) - vAlong * DotVector3(m_vWay, vRight);
    }

    f64 m_fFrame = k_fFrameTime;
    CKVector3 m_vWay;
    bool m_bJumps = false;
};
