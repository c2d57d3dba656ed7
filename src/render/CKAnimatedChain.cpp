#include "render/CKAnimatedChain.h"

#include "core/CKBits.h"
#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "render/CAnimatedNode.h"

#include <algorithm>
#include <cmath>

static const CKClassDescriptor<CKAnimatedChain> s_Descriptor;

namespace
{

// Between two neighbouring breakpoints.
struct Place
{
    std::size_t m_First;
    std::size_t m_Next;
    f32 m_fPart;
};

// Answers whether the angle lay beyond the breakpoints.
bool ClampAngle(f32& a_rfAngle, const std::vector<f32>& a_rafBreakpoints)
{
    const f32 wanted = a_rfAngle;
    a_rfAngle = std::max(a_rafBreakpoints.front(), std::min(a_rafBreakpoints.back(), wanted));
    return a_rfAngle != wanted;
}

Place FindPlace(f32 a_fAngle, const std::vector<f32>& a_rafBreakpoints)
{
    const std::size_t last = a_rafBreakpoints.size() - 1;
    std::size_t first = 0;
    while (first + 1 < last && a_rafBreakpoints[first + 1] <= a_fAngle)
        ++first;
    const std::size_t next = std::min(first + 1, last);
    const f32 width = a_rafBreakpoints[next] - a_rafBreakpoints[first];
    return {first, next, width > 0.0f ? std::clamp((a_fAngle - a_rafBreakpoints[first]) / width, 0.0f, 1.0f) : 0.0f};
}

CKQuaternion MixGrid(const CKAimState::Grid& a_rGrid, std::size_t a_Columns, const Place& a_rYaw, const Place& a_rPitch)
{
    const auto mixRow = [&](std::size_t a_Row)
    {
        const CKQuaternion* pRow = &a_rGrid[a_Row * a_Columns];
        CKQuaternion q;
        SlerpQuat(q, pRow[a_rYaw.m_First], pRow[a_rYaw.m_Next], a_rYaw.m_fPart);
        return q;
    };
    CKQuaternion q;
    SlerpQuat(q, mixRow(a_rPitch.m_First), mixRow(a_rPitch.m_Next), a_rPitch.m_fPart);
    return q;
}

} // namespace

void CKAnimatedChain::Unload()
{
    static_cast<CKAimState&>(*this) = {};
    m_aBones.clear();
    m_afYawBreakpoints.clear();
    m_afPitchBreakpoints.clear();
}

void CKAnimatedChain::TransferBody(CKBodyIo& a_rIo)
{
    u8 ui8Bones = u8(m_aBones.size());
    a_rIo.Fields(m_pRef, ui8Bones, m_pNode);
    a_rIo.Elements(m_aBones, ui8Bones);
    u8 ui8Breakpoints = u8(m_afYawBreakpoints.size());
    a_rIo.Fields(ui8Breakpoints);
    a_rIo.Elements(m_afYawBreakpoints, ui8Breakpoints);
    a_rIo.Elements(m_afPitchBreakpoints, ui8Breakpoints);
    if (a_rIo.IsReading())
        static_cast<CKAimState&>(*this) = {};
}

void CKAnimatedChain::SetFlag(Flag a_eFlag, bool a_bOn)
{
    m_ui16Flags = u16(a_bOn ? m_ui16Flags | a_eFlag : m_ui16Flags & ~a_eFlag);
}

bool CKAnimatedChain::HasGrid(const std::vector<Grid>& a_raGrids) const
{
    const std::size_t size = m_afYawBreakpoints.size() * m_afPitchBreakpoints.size();
    return size != 0 && a_raGrids.size() == m_aBones.size() &&
           std::ranges::all_of(a_raGrids, [size](const Grid& a_rGrid) { return a_rGrid.size() == size; });
}

void CKAnimatedChain::Update(const CKTimer& a_rTimer)
{
    if (!a_rTimer.IsRunning() || !(Has(k_Active) || Has(k_Releasing)))
        return;
    m_pPose = GetPose(u32(m_aBones.size()), m_ui8SpaceBone);
    if (!m_pPose)
        return;
    const bool aims = Has(k_Active) && !Has(k_EasesToClip);
    if ((aims && Has(k_Capture)) || m_aqCurrent.size() != m_aBones.size())
        BeginAtClip();
    if (!Has(k_Active))
        Release(a_rTimer.FrameTime());
    else if (Has(k_EasesToClip))
        EaseToClip(m_fEaseFactor);
    else if (HasGrid(m_apGrid))
        Aim(a_rTimer.FrameTime());
    for (std::size_t i = 0; i < m_aBones.size(); ++i)
        m_pPose->m_aPose[m_aBones[i]].rotation = m_aqCurrent[i];
    m_pNode->ApplyPose();
}

void CKAnimatedChain::BeginAtClip()
{
    m_aqCurrent.resize(m_aBones.size());
    EaseToClip(1.0f);
    SetFlag(k_Capture, false);
    m_fSpeed = m_fBaseSpeed;
}

void CKAnimatedChain::EaseToClip(f32 a_fPart)
{
    for (std::size_t i = 0; i < m_aBones.size(); ++i)
        SlerpQuat(m_aqCurrent[i], m_aqCurrent[i], m_pPose->m_aPose[m_aBones[i]].rotation, a_fPart);
}

void CKAnimatedChain::ComputeAngles()
{
    constexpr f32 k_fStraight = 0.9999f;
    CKVector3 vWay = m_vTarget;
    if (!Has(k_TargetIsDirection))
    {
        const u32 ui32From = m_i8ReferenceBone < 0 ? m_aBones[0] : u32(m_i8ReferenceBone);
        vWay = vWay - GetWorldMatrix(m_pNode->GetBoneMatrix(ui32From) ? ui32From : m_aBones[0]).position;
    }
    vWay = InverseRotateVector(GetWorldMatrix(m_ui8SpaceBone), vWay);
    NormalizeVector3(vWay);
    CKVector3 vLevel = {vWay.x, 0.0f, vWay.z};
    NormalizeVector3(vLevel);
    const auto getAngle = [](f32 a_fCosine, bool a_bNegative)
    {
        const f32 degrees = a_fCosine >= k_fStraight ? 0.0f : std::acos(a_fCosine) * k_fRadiansToDegrees;
        return a_bNegative ? -degrees : degrees;
    };
    m_fYaw = getAngle(vLevel.z, vLevel.x > 0.0f);
    m_fPitch = getAngle(DotVector3(vWay, vLevel), vWay.y < 0.0f);
}

void CKAnimatedChain::ComputeRotations()
{
    const bool yawClamped = ClampAngle(m_fYaw, m_afYawBreakpoints);
    const bool pitchClamped = ClampAngle(m_fPitch, m_afPitchBreakpoints);
    SetFlag(k_Clamped, yawClamped || pitchClamped);

    const Place yaw = FindPlace(m_fYaw, m_afYawBreakpoints);
    const Place pitch = FindPlace(m_fPitch, m_afPitchBreakpoints);
    const auto mix = [&](const Grid& a_rGrid) { return MixGrid(a_rGrid, m_afYawBreakpoints.size(), yaw, pitch); };
    m_aqTarget.resize(m_aBones.size());
    const bool second = Has(k_UsesGrid2) && m_fGrid2Weight > 0.0f && HasGrid(m_apGrid2);
    for (std::size_t i = 0; i < m_aBones.size(); ++i)
    {
        m_aqTarget[i] = mix(m_apGrid[i]);
        if (second)
            SlerpQuat(m_aqTarget[i], m_aqTarget[i], mix(m_apGrid2[i]), m_fGrid2Weight);
    }
}

// Turns faster and faster. Answers which part of the way was made; 1: it is done.
f32 CKAnimatedChain::AdvanceAngles(f32 a_fFrameTime)
{
    const f32 fYaw = m_fYaw - m_fCurrentYaw;
    const f32 fPitch = m_fPitch - m_fCurrentPitch;
    const f32 fWay = std::hypot(fYaw, fPitch) * k_fDegreesToRadians;
    m_fSpeed =
        std::max(m_fMinSpeed, std::min(m_fMaxSpeed, (a_fFrameTime * m_fAcceleration * m_fSpeed + 1.0f) * m_fSpeed));
    const f32 fStep = a_fFrameTime * m_fSpeed;
    const f32 fPart = fWay <= fStep ? 1.0f : fStep / fWay;
    m_fCurrentYaw += fYaw * fPart;
    m_fCurrentPitch += fPitch * fPart;
    return fPart;
}

void CKAnimatedChain::Aim(f32 a_fFrameTime)
{
    if (!Has(k_AnglesGiven))
        ComputeAngles();
    ComputeRotations();
    f32 fPart = 1.0f;
    if (Has(k_Smooth))
        fPart = AdvanceAngles(a_fFrameTime);
    if (fPart == 1.0f)
    {
        m_fCurrentYaw = m_fYaw;
        m_fCurrentPitch = m_fPitch;
        m_fSpeed = m_fBaseSpeed;
    }
    SetFlag(k_Reached, fPart == 1.0f && !Has(k_Clamped));
    for (std::size_t i = 0; i < m_aBones.size(); ++i)
        SlerpQuat(m_aqCurrent[i], m_aqCurrent[i], m_aqTarget[i], fPart);
}

void CKAnimatedChain::Release(f32 a_fFrameTime)
{
    SetFlag(k_Reached, false);
    const f32 fPart = AdvanceAngles(a_fFrameTime);
    if (fPart == 1.0f)
        SetFlag(k_Releasing, false);
    EaseToClip(fPart);
}
