#include "render/CKIKChain.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "engine/CKSavingManager.h"
#include "render/CAnimatedNode.h"

#include <algorithm>
#include <cmath>

static const CKClassDescriptor<CKIKChain> s_Descriptor;

void CKIKLimits::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_abLimited);
    for (Range& rRange : m_aRanges)
        a_rIo.Fields(rRange.m_fMinimum, rRange.m_fMaximum);
}

CKVector3 CKIKLimits::Clamp(const CKVector3& a_vDegrees) const
{
    const auto clamp = [this](u32 a_ui32Axis, f32 a_fDegrees)
    {
        const Range& rRange = m_aRanges[a_ui32Axis];
        return m_abLimited[a_ui32Axis] ? std::max(rRange.m_fMinimum, std::min(rRange.m_fMaximum, a_fDegrees))
                                       : a_fDegrees;
    };
    return {clamp(0, a_vDegrees.x), clamp(1, a_vDegrees.y), clamp(2, a_vDegrees.z)};
}

void CKIKLimits::Apply(CKQuaternion& a_rqRotation) const
{
    CKVector3 vDegrees;
    QuatToEulerDegrees(a_rqRotation, vDegrees);
    const CKVector3 vAllowed = Clamp(vDegrees);
    if (vAllowed != vDegrees)
        QuatFromEulerDegrees(a_rqRotation, vAllowed);
}

void CKIKChain::Clear()
{
    m_pNode = nullptr;
    m_apSets.clear();
    m_apJoints.clear();
    m_ui8CurrentSet = 0;
}

void CKIKChain::TransferBody(CKBodyIo& a_rIo)
{
    u8 ui8Joints = u8(m_apJoints.size());
    u8 ui8Sets = u8(m_apSets.size());
    a_rIo.Fields(m_pRef, m_pNode, ui8Joints, m_ui32RootNode, ui8Sets);
    a_rIo.Records(
        m_apSets, ui8Sets,
        [ui8Joints](CKBodyIo& r, CKIKJointSet& a_rSet)
        {
            if (!r.IsReading())
                a_rSet.m_aLimits.resize(ui8Joints);
            r.Elements(a_rSet.m_aLimits, ui8Joints);
            r.Fields(a_rSet.m_ui8FirstJoint, a_rSet.m_ui8LastJoint, a_rSet.m_fEffectorLength, a_rSet.m_vVector);
            const bool sound = a_rSet.m_ui8FirstJoint <= a_rSet.m_ui8LastJoint && a_rSet.m_ui8LastJoint < ui8Joints;
            if (r.IsReading() && !sound)
            {
                r.MarkDamaged("bends joints that it lacks");
                a_rSet.m_ui8FirstJoint = a_rSet.m_ui8LastJoint = 0;
            }
        });
    a_rIo.Records(m_apJoints, ui8Joints, [](CKBodyIo& r, Joint& a_rJoint) { r.Fields(a_rJoint.m_ui32Node); });
    a_rIo.Fields(m_ui8MaxIterations);
    if (!a_rIo.IsReading())
        return;
    m_bActive = m_bSaved = false;
    m_ui8CurrentSet = 0;
}

void CKIKChain::RegisterForSave(CKLoadContext a_eSave)
{
    Pages().m_pSavingManager->AddObject(this);
}

void CKIKChain::Update(const CKTimer& a_rTimer)
{
    if (!a_rTimer.IsRunning() || !m_bActive || m_ui8CurrentSet >= m_apSets.size())
        return;
    m_pPose = GetPose(u32(m_apJoints.size()), m_ui32RootNode);
    if (!m_pPose)
        return;
    if (!m_bSaved) // the first time, the chain begins where the clip has it
        SaveRotations(0, GetLastJoint());
    Solve(a_rTimer.FrameTime() * m_fSpeed);
    m_pNode->ApplyPose();
}

void CKIKChain::Solve(f32 a_fMostDistance)
{
    constexpr f32 k_fDegreesPerDistance = 100.0f;
    if (m_ui32SubMode > k_ui32OtherWay)
        return;
    const bool otherWay = m_ui32SubMode == k_ui32OtherWay;
    switch (m_ui32Kind)
    {
    case k_Smoothed:
    case k_Smoothed + 1:
        if (otherWay)
            m_fResult = f32(SolveWithBudget());
        else
            SolveSmoothly(a_fMostDistance);
        break;
    case k_Tolerance:
    case k_Tolerance + 1:
        m_fResult = f32(otherWay ? SolveFromLastPose() : SolveWithTolerance());
        break;
    case k_LookAt:
        if (!otherWay)
            LookAt(a_fMostDistance * k_fDegreesPerDistance);
        break;
    }
}

CKQuaternion& CKIKChain::GetRotation(u32 a_ui32Joint)
{
    return m_pPose->m_aPose[GetJointNode(a_ui32Joint)].rotation;
}

CKMatrix& CKIKChain::GetMatrix(u32 a_ui32Joint)
{
    return m_pNode->m_pHierarchy->m_aMatrices[GetJointNode(a_ui32Joint)];
}

void CKIKChain::LoadRotations(u32 a_ui32First, u32 a_ui32Last)
{
    for (u32 i = a_ui32First; i <= a_ui32Last; ++i)
        GetRotation(i) = m_apJoints[i].m_qSaved;
}

void CKIKChain::SaveRotations(u32 a_ui32First, u32 a_ui32Last)
{
    for (u32 i = a_ui32First; i <= a_ui32Last; ++i)
        m_apJoints[i].m_qSaved = GetRotation(i);
    m_bSaved = true;
}

// Where the joints stand from this one on, and the effector.
void CKIKChain::UpdateJoints(u32 a_ui32First)
{
    const CKIKJointSet& rSet = GetSet();
    for (u32 i = a_ui32First; i <= rSet.m_ui8LastJoint; ++i)
    {
        const gfx::KeyFrame& rPose = m_pPose->m_aPose[GetJointNode(i)];
        CKMatrix own;
        UnitQuatToMatrix(rPose.rotation, own);
        SetMatrixPosition(own, rPose.translation);
        MultiplyMatrices(GetMatrix(i), own,
                         i == 0 ? m_pNode->m_pHierarchy->m_aMatrices[m_ui32RootNode] : GetMatrix(i - 1));
    }
    // The last bone runs on as the one before it does.
    CKVector3 vBone = m_pPose->m_aPose[GetJointNode(rSet.m_ui8LastJoint)].translation;
    NormalizeVector3(vBone);
    m_vEffector = TransformPoint(GetMatrix(rSet.m_ui8LastJoint), vBone * rSet.m_fEffectorLength);
}

// The cosine between the ways from the joint to the effector and to the target, and the axis to turn about, in the
// joint's own space.
f32 CKIKChain::GetAlignment(u32 a_ui32Joint, CKVector3& a_rvAxis)
{
    const CKMatrix& rMatrix = GetMatrix(a_ui32Joint);
    CKVector3 vTarget = InverseTransformPoint(rMatrix, m_vTarget);
    CKVector3 vEffector = InverseTransformPoint(rMatrix, m_vEffector);
    NormalizeVector3(vTarget);
    NormalizeVector3(vEffector);
    a_rvAxis = CrossVector3(vEffector, vTarget);
    return DotVector3(vTarget, vEffector);
}

void CKIKChain::TurnJoint(u32 a_ui32Joint, const CKVector3& a_vAxis, f32 a_fCosine)
{
    CKQuaternion& rqRotation = GetRotation(a_ui32Joint);
    RotateQuat(rqRotation, a_vAxis, std::acos(a_fCosine) * k_fRadiansToDegrees);
    NormalizeQuat(rqRotation);
    GetSet().m_aLimits[a_ui32Joint].Apply(rqRotation);
    UpdateJoints(a_ui32Joint);
}

bool CKIKChain::SolveWithBudget()
{
    constexpr u32 k_ui32MostSteps = 50;
    constexpr u32 k_ui32LeastSteps = 5;
    constexpr f32 k_fAligned = 0.995f;
    constexpr f32 k_fNearlyAligned = 0.98f;
    const CKIKJointSet& rSet = GetSet();
    const u32 ui32Joints = rSet.m_ui8LastJoint - rSet.m_ui8FirstJoint + 1u;
    const u32 ui32Steps = k_ui32MostSteps - k_ui32MostSteps % ui32Joints; // whole rounds
    CKVector3 vAxis;
    UpdateJoints(0);
    for (u32 i = 0; i < ui32Steps; ++i)
    {
        const u32 ui32Joint = rSet.m_ui8LastJoint - i % ui32Joints;
        const f32 fCosine = GetAlignment(ui32Joint, vAxis);
        if (std::abs(fCosine) < k_fAligned)
            TurnJoint(ui32Joint, vAxis, fCosine);
        else if (i > k_ui32LeastSteps && ui32Joint == rSet.m_ui8LastJoint)
            return true;
    }
    return std::abs(GetAlignment(rSet.m_ui8LastJoint, vAxis)) >= k_fNearlyAligned;
}

bool CKIKChain::SolveWithTolerance()
{
    constexpr f32 k_fAligned = 0.999f;
    const CKIKJointSet& rSet = GetSet();
    const u32 ui32Joints = rSet.m_ui8LastJoint - rSet.m_ui8FirstJoint + 1u;
    u32 ui32Step = 0;
    UpdateJoints(0);
    for (; ui32Step < m_ui8MaxIterations && LengthSquaredVector3(m_vEffector - m_vTarget) > m_fTolerance; ++ui32Step)
    {
        const u32 ui32Joint = rSet.m_ui8LastJoint - ui32Step % ui32Joints;
        CKVector3 vAxis;
        const f32 fCosine = GetAlignment(ui32Joint, vAxis);
        if (std::abs(fCosine) < k_fAligned)
            TurnJoint(ui32Joint, vAxis, fCosine);
    }
    return ui32Step != m_ui8MaxIterations;
}

// Joints outside the set go on with the clip.
bool CKIKChain::SolveFromLastPose()
{
    LoadRotations(GetSet().m_ui8FirstJoint, GetSet().m_ui8LastJoint);
    const bool reached = SolveWithTolerance();
    SaveRotations(GetSet().m_ui8FirstJoint, GetSet().m_ui8LastJoint);
    return reached;
}

void CKIKChain::SolveSmoothly(f32 a_fMostDistance)
{
    LoadRotations(0, GetLastJoint());
    UpdateJoints(0);
    const CKVector3 vBefore = m_vEffector;
    SolveWithBudget();
    const f32 fDistance = DistanceVector3(vBefore, m_vEffector);
    if (a_fMostDistance < fDistance)
    {
        for (u32 i = 0; i < m_apJoints.size(); ++i)
            SlerpQuat(GetRotation(i), m_apJoints[i].m_qSaved, GetRotation(i), a_fMostDistance / fDistance);
        UpdateJoints(0);
    }
    SaveRotations(0, GetLastJoint());
}

void CKIKChain::LookAt(f32 a_fMostDegrees)
{
    UpdateJoints(0);
    const CKVector3 vWay =
        InverseRotateVector(GetWorldMatrix(m_ui32RootNode), m_vTarget - GetWorldMatrix(GetJointNode(0)).position);
    const CKVector3 vDegrees = GetSet().m_aLimits[0].Clamp(
        CKVector3{-std::atan2(vWay.y, std::hypot(vWay.x, vWay.z)), std::atan2(vWay.x, vWay.z), 0.0f} *
        k_fRadiansToDegrees);

    CKQuaternion& rqSaved = m_apJoints[0].m_qSaved;
    CKVector3 vSaved;
    QuatToEulerDegrees(rqSaved, vSaved);
    const f32 fDegrees = DistanceVector3(vDegrees, vSaved);
    const f32 fPart = fDegrees > a_fMostDegrees ? a_fMostDegrees / fDegrees : 1.0f;
    QuatFromEulerDegrees(rqSaved, MixVector3(vSaved, vDegrees, fPart));
    GetRotation(0) = rqSaved;
}
