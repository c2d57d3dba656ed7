#pragma once

// A node that a player steers over the ground and along walls; up on the stick is away from the camera. The node hangs
// from something that doesn't move, and faces along its `at`. Put elsewhere by somebody, it goes on from there.
// It keeps out of the way of walkers. Left alone, it may run along a tour.

#include "engine/CKHkBase.h"
#include "showcase/GroundWalker.h"
#include "showcase/TourGuide.h"
#include "world/CKSrvAvoidance.h"

#include <optional>

class CKHkShowSteered : public CKClass<CKHkShowSteered, CKHkBase, 2, 300>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void OnBirth() override { ReturnToStart(); }
    void Activate() override;
    void Deactivate() override;
    void OnLevelStart() override;
    void OnLevelRestart() override;
    void Update(const CKTimer& a_rTimer) override;

    f32 GetSpeed() const { return m_fSpeed; } // that it makes over the ground: none against a wall
    bool WasSteeredLately() const { return m_fAttentionLeft > 0.0f; }

    CKVector3 m_vStart;
    u8 m_ui8Player = 0;
    f32 m_fTopSpeed = 5.0f;
    f32 m_fAttentionTime = 8.0f;     // how long "lately" is, in seconds
    bool m_bLeadsView = false;       // the camera follows it
    CKSplineBase* m_pTour = nullptr; // closed, and on the ground; for when it wasn't steered lately

private:
    void ReturnToStart();
    CKVector3 ReadWish() const;                                         // in the world, at most 1 long
    CKVector3 ConsultGuide(const CKVector3& a_vWish, f32 a_fFrameTime); // the wish that counts
    void Walk(const CKVector3& a_vWish, f32 a_fFrameTime);
    void Face(const CKVector3& a_vWish, f32 a_fFrameTime);

    std::optional<GroundWalker> m_Walker;
    std::optional<TourGuide> m_Guide;
    CKAvoider m_Avoider = {.m_fRadius = 0.6f};
    CKVector3 m_vVelocity;
    f32 m_fSpeed = 0.0f;
    f32 m_fAttentionLeft = 0.0f;
};
