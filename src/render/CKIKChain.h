#pragma once

// Bends a chain of bones so that its end, the effector, reaches a point, or turns its first joint towards one.

#include "core/CKMath.h"
#include "core/CKQuaternion.h"
#include "render/CKBoneChainBase.h"

#include <array>
#include <vector>

// How far a joint may turn about each axis, in degrees.
struct CKIKLimits
{
    struct Range
    {
        f32 m_fMinimum = 0.0f;
        f32 m_fMaximum = 0.0f;
    };

    void TransferBody(CKBodyIo& a_rIo);
    CKVector3 Clamp(const CKVector3& a_vDegrees) const;
    void Apply(CKQuaternion& a_rqRotation) const;

    std::array<bool, 3> m_abLimited = {true, true, true}; // x, y, z
    std::array<Range, 3> m_aRanges;
};

// Some joints of the chain that bend together.
struct CKIKJointSet
{
    std::vector<CKIKLimits> m_aLimits; // of all joints of the chain
    u8 m_ui8FirstJoint = 0;
    u8 m_ui8LastJoint = 0;
    f32 m_fEffectorLength = 0.1f; // from the last joint on
    CKVector3 m_vVector;          // kept from the file, used by nobody
};

class CKIKChain : public CKClass<CKIKChain, CKBoneChainBase, 13, 5>
{
public:
    enum Kind : u32
    {
        k_Smoothed = 0,  // a fixed number of steps; the effector moves with the chain's speed
        k_Tolerance = 2, // steps until the target is near enough
        k_LookAt = 4,
    };
    // In place of the smoothed movement, the target is reached at once; with a tolerance, each frame goes on from the
    // last one's pose.
    static constexpr u32 k_ui32OtherWay = 1;

    struct Joint
    {
        u32 m_ui32Node = 0;
        CKQuaternion m_qSaved; // as solved last
    };

    void Unload() override { Clear(); }
    void TransferBody(CKBodyIo& a_rIo) override;
    void RegisterForSave(CKLoadContext a_eSave) override;
    void Clear();

    u32 GetJointNode(u32 a_ui32Joint) const override { return m_apJoints[a_ui32Joint].m_ui32Node; }
    void Update(const CKTimer& a_rTimer) override;

    u32 m_ui32RootNode = 0; // the first joint's parent
    std::vector<CKIKJointSet> m_apSets;
    std::vector<Joint> m_apJoints; // each one hangs from the one before
    u8 m_ui8CurrentSet = 0;
    bool m_bActive = false;
    u32 m_ui32Kind = k_Smoothed; // the next higher number is the same kind
    u32 m_ui32SubMode = 0;       // 0 or k_ui32OtherWay
    CKVector3 m_vTarget;         // in the figure's space; to look at, in the world
    CKVector3 m_vEffector;       // in the figure's space
    f32 m_fTolerance = 0.0f;     // squared distance
    u8 m_ui8MaxIterations = 0;   // with a tolerance
    f32 m_fSpeed = 0.0f;
    f32 m_fResult = 0.0f; // 1 when the target was reached

private:
    const CKIKJointSet& GetSet() const { return m_apSets[m_ui8CurrentSet]; }
    CKQuaternion& GetRotation(u32 a_ui32Joint);
    CKMatrix& GetMatrix(u32 a_ui32Joint);
    u32 GetLastJoint() const { return u32(m_apJoints.size() - 1); }
    void LoadRotations(u32 a_ui32First, u32 a_ui32Last);
    void SaveRotations(u32 a_ui32First, u32 a_ui32Last);
    void UpdateJoints(u32 a_ui32First);
    f32 GetAlignment(u32 a_ui32Joint, CKVector3& a_rvAxis);
    void TurnJoint(u32 a_ui32Joint, const CKVector3& a_vAxis, f32 a_fCosine);
    void Solve(f32 a_fMostDistance);
    bool SolveWithBudget();
    bool SolveWithTolerance();
    bool SolveFromLastPose();
    void SolveSmoothly(f32 a_fMostDistance);
    void LookAt(f32 a_fMostDegrees);

    gfx::Interpolator* m_pPose = nullptr; // during Update
    bool m_bSaved = false;                // the joints' rotations are
};
