#include "camera/CKCameraPose.h"

#include "core/CKBodyIo.h"

namespace
{
CKColour MixColours(CKColour a_A, CKColour a_B, f32 a_fShare)
{
    const auto mix = [&](u8 CKColour::*a_pChannel)
    { return static_cast<u8>(std::lround(std::lerp(f32(a_A.*a_pChannel), f32(a_B.*a_pChannel), a_fShare))); };
    return {mix(&CKColour::r), mix(&CKColour::g), mix(&CKColour::b), mix(&CKColour::a)};
}

CKCameraFog MixFogs(const CKCameraFog& a_rA, const CKCameraFog& a_rB, f32 a_fShare)
{
    return {MixColours(a_rA.m_Color, a_rB.m_Color, a_fShare),
            std::lerp(a_rA.m_fDensity, a_rB.m_fDensity, a_fShare),
            std::lerp(a_rA.m_fDistance, a_rB.m_fDistance, a_fShare),
            MixColours(a_rA.m_BackgroundColor, a_rB.m_BackgroundColor, a_fShare),
            std::lerp(a_rA.m_fBackgroundDensity, a_rB.m_fBackgroundDensity, a_fShare),
            std::lerp(a_rA.m_fBackgroundDistance, a_rB.m_fBackgroundDistance, a_fShare),
            std::lerp(a_rA.m_fBackgroundDepth, a_rB.m_fBackgroundDepth, a_fShare)};
}
} // namespace

void CKCameraFog::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_Color, m_fDensity, m_fDistance);
    a_rIo.Fields(m_BackgroundColor, m_fBackgroundDensity, m_fBackgroundDistance, m_fBackgroundDepth);
}

CKCameraPose MixPoses(const CKCameraPose& a_rA, const CKCameraPose& a_rB, f32 a_fShare)
{
    CKCameraPose pose;
    pose.m_vEye = MixVector3(a_rA.m_vEye, a_rB.m_vEye, a_fShare);
    pose.m_vTargetPoint = MixVector3(a_rA.m_vTargetPoint, a_rB.m_vTargetPoint, a_fShare);
    pose.m_fRoll = std::lerp(a_rA.m_fRoll, a_rB.m_fRoll, a_fShare);
    pose.m_Lens = {std::lerp(a_rA.m_Lens.m_fFieldOfView, a_rB.m_Lens.m_fFieldOfView, a_fShare),
                   std::lerp(a_rA.m_Lens.m_fFarPlane, a_rB.m_Lens.m_fFarPlane, a_fShare),
                   MixFogs(a_rA.m_Lens.m_Fog, a_rB.m_Lens.m_Fog, a_fShare)};
    pose.m_bWatching = a_rA.m_bWatching && a_rB.m_bWatching;
    pose.m_bKeepsSubject = a_rA.m_bKeepsSubject && a_rB.m_bKeepsSubject;
    pose.m_bClearsView = a_rB.m_bClearsView || a_rB.m_bKeepsSubject; // what the eye passes on its way there, too
    pose.m_vSubject = MixVector3(a_rA.m_vSubject, a_rB.m_vSubject, a_fShare);
    pose.m_vSecond = MixVector3(a_rA.m_vSecond, a_rB.m_vSecond, a_fShare);
    pose.m_fCarried = std::lerp(a_rA.m_fCarried, a_rB.m_fCarried, a_fShare);
    return pose;
}
