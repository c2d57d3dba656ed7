#include "levelobjects/CKBonusCpnt.h"

#include "audio/CKSoundList.h"
#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "core/CKTimer.h"

#include <cmath>

static const CKClassDescriptor<CKBonusCpnt> s_Descriptor;

// One after the other in the bits of a word, the lowest first.
void CKBonusCpnt::Modes::TransferBody(CKBodyIo& a_rIo)
{
    u32 ui32Bits = u32(m_eMotion) | u32(m_bShared) << 2 | u32(m_eScaling) << 3 | u32(m_eCollection) << 5 |
                   u32(m_eFlight) << 7 | u32(m_bSoundAtPickup) << 9;
    a_rIo.Fields(ui32Bits);
    m_eMotion = Motion(ui32Bits & 3);
    m_bShared = ui32Bits >> 2 & 1;
    m_eScaling = Scaling(ui32Bits >> 3 & 3);
    m_eCollection = Collection(ui32Bits >> 5 & 3);
    m_eFlight = Flight(ui32Bits >> 7 & 3);
    m_bSoundAtPickup = ui32Bits >> 9 & 1;
}

void CKBonusCpnt::TransferBody(CKBodyIo& a_rIo)
{
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_fPickupDistanceSq, m_pSounds, m_fLifetime, m_fSpinFrequency, m_fHeightOffset, m_fBobAmplitude,
                 m_fBobFrequency, m_fRiseSpeed, m_fHomingAcceleration, m_fSteering, m_fPopSpeed, m_fSpinRate, m_fScale,
                 m_fHoverHeight, m_fGrowTime, m_Modes, m_pOwner);
    a_rIo.Unused<u32>();
    a_rIo.Unused<u32>();
}

void CKBonusCpnt::UpdateSharedMatrix(const CKTimer& a_rTimer)
{
    const auto getTurn = [time = a_rTimer.m_afTime[CKTimer::k_GameTime]](f32 a_fFrequency)
    {
        const f32 turns = time * a_fFrequency;
        return turns - std::floor(turns);
    };
    RotateMatrixAboutUp(m_SharedMatrix, 360.0f * getTurn(m_fSpinFrequency));
    if (m_Modes.m_eScaling == Scaling::Constant)
        ScaleMatrixAxes(m_SharedMatrix, m_fScale);
    const f32 bob = m_fBobAmplitude * std::sin(k_fTwoPi * getTurn(m_fBobFrequency));
    SetMatrixPosition(m_SharedMatrix, {0.0f, m_fHeightOffset + bob, 0.0f});
}
