#include "hero/CKQ4HeroTwisterCpnt.h"

#include "audio/CKSoundList.h"
#include "camera/CKQuakeCameraLauncher.h"
#include "core/CKClass.h"
#include "fx/CKFxDataBase.h"
#include "fx/CKNodeFxBase.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "input/CKVibrationData.h"
#include "render/CColorizedScreenFx.h"

static const CKClassDescriptor<CKQ4HeroTwisterCpnt> s_Descriptor;

void CKQ4HeroTwisterCpnt::Range::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_fMinimum, m_fMaximum);
}

void CKQ4HeroTwisterCpnt::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_pFunnelNode, m_pBaseNode, m_ui32Levels, m_pBoltFx, m_pArcFx, m_pBodyFx, m_apParticleNodes,
                 m_pEndBurstNode, m_vParticleOffset, m_vArcOffset, m_fArcPeriod, m_fDuration, m_fWobbleRadius, m_fSpare,
                 m_MoveSpeed, m_TurnRate, m_SpinSpeed, m_Width, m_fWidthRate, m_vMinScroll, m_vMaxScroll, m_pQuake,
                 m_ui8PressesPerLevel, m_OrbitSpeed);
    a_rIo.Counted<u32>(m_afLevelWindows);
    a_rIo.Fields(m_ui8CatchCapacity, m_vProfileBottom, m_vProfileTop, m_CatchRadius, m_RiseSpeed, m_fAttraction,
                 m_fCreditPeriod, m_ui32CreditAmount, m_ui8WeatherPreset, m_fRingScaleRate, m_pRingNode, m_fRingTilt,
                 m_fRingTiltSpeed, m_EndEvents, m_StartEvents, m_pSoundList, m_ui8OverlayMode, m_OverlayColour,
                 m_pVibration, m_pHdrFx, m_pOverlayFx);
}

void CKQ4HeroTwisterCpnt::StartSpin() {}
void CKQ4HeroTwisterCpnt::BeginSpin(const CKVector3& a_vPosition, const CKVector3& a_vDirection) {}
void CKQ4HeroTwisterCpnt::UpdateSpin(bool a_bBoost) {}
CKVector3 CKQ4HeroTwisterCpnt::SteerSpin(const CKVector3& a_vInput, const CKVector3& a_vPosition)
{
    return {};
}
void CKQ4HeroTwisterCpnt::EndSpin() {}
