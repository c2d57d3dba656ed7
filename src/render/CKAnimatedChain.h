#pragma once

// Aims some bones, such as a head and neck, at a point: their rotations for some directions are given, those between
// are mixed.

#include "core/CKMath.h"
#include "core/CKQuaternion.h"
#include "render/CKBoneChainBase.h"

#include <vector>

// What game code sets, and how far the chain has turned. Angles in degrees.
struct CKAimState
{
    enum Flag : u16
    {
        k_Active = 1 << 0,
        k_Smooth = 1 << 1,
        k_Releasing = 1 << 2,   // back to the clip, as the angles go to the given ones
        k_AnglesGiven = 1 << 3, // by game code, not by the target
        k_TargetIsDirection = 1 << 4,
        k_Reached = 1 << 5,
        k_UsesGrid2 = 1 << 6,
        k_EasesToClip = 1 << 7,
        k_Capture = 1 << 8, // begin at the clip's pose
        k_Clamped = 1 << 9, // the target lies beyond the given directions
    };
    // The rotations of a bone: a row for each pitch, in it one for each yaw.
    using Grid = std::vector<CKQuaternion>;

    u8 m_ui8SpaceBone = 0;     // yaw and pitch are seen from here
    i8 m_i8ReferenceBone = -1; // and measured from this one's place; -1: the first aimed one
    f32 m_fYaw = 0.0f;         // to the left of what looks along z, by a negative angle
    f32 m_fPitch = 0.0f;       // upwards
    CKVector3 m_vTarget;       // in the world
    f32 m_fCurrentYaw = 0.0f;
    f32 m_fCurrentPitch = 0.0f;
    std::vector<Grid> m_apGrid;  // by bone
    std::vector<Grid> m_apGrid2; // mixed in with its weight
    std::vector<CKQuaternion> m_aqTarget;
    std::vector<CKQuaternion> m_aqCurrent;
    f32 m_fAcceleration = 0.0f;
    f32 m_fSpeed = 2.0f; // radians a second
    f32 m_fBaseSpeed = 2.0f;
    f32 m_fMinSpeed = 0.0f;
    f32 m_fMaxSpeed = 2.0f;
    f32 m_fGrid2Weight = 0.0f;
    f32 m_fEaseFactor = 0.0f;
    u16 m_ui16Flags = 0; // Flag
};

class CKAnimatedChain : public CKClass<CKAnimatedChain, CKBoneChainBase, 13, 6>, public CKAimState
{
public:
    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;

    u32 GetJointNode(u32 a_ui32Joint) const override { return m_aBones[a_ui32Joint]; }
    void Update(const CKTimer& a_rTimer) override;

    std::vector<u32> m_aBones;           // in the skeleton
    std::vector<f32> m_afYawBreakpoints; // increasing
    std::vector<f32> m_afPitchBreakpoints;

private:
    bool Has(Flag a_eFlag) const { return m_ui16Flags & a_eFlag; }
    void SetFlag(Flag a_eFlag, bool a_bOn);
    bool HasGrid(const std::vector<Grid>& a_raGrids) const;
    void BeginAtClip();
    void ComputeAngles();
    void ComputeRotations();
    f32 AdvanceAngles(f32 a_fFrameTime);
    void Aim(f32 a_fFrameTime);
    void Release(f32 a_fFrameTime);
    void EaseToClip(f32 a_fPart);

    gfx::Interpolator* m_pPose = nullptr; // during Update
};
