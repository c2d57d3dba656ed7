#include "fx/effects/CKTimeScalingFx.h"

#include "core/CKClass.h"
#include "core/CKClock.h"
#include "core/CKMessage.h"
#include "fx/CKSrvFx.h"

#include <cmath>
#include <utility>

static const CKClassDescriptor<CKTimeScalingFxData> s_DataDescriptor;
static const CKClassDescriptor<CKTimeScalingNodeFx> s_NodeDescriptor;

void CKTimeScalingFxData::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_fDuration, m_ui8TimeFlags);
    a_rIo.Counted<u8>(m_Speed.m_aKeys);
}

CKFullClassId CKTimeScalingFxData::GetNodeFxClassId() const
{
    return CKTimeScalingNodeFx::k_FullClassId;
}

i32 CKTimeScalingFxData::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (a_ui16Message == k_MsgPlay)
    {
        Play();
        return k_Handled;
    }
    auto* pPlayer = Pages().m_pSrvFx->FindShared<CKTimeScalingNodeFx>();
    if (pPlayer && a_ui16Message == k_MsgStopOnScreen)
        pPlayer->StopIfAttached(*this, *this);
    return k_NotHandled; // also to a stop
}

f32 CKTimeScalingFxData::GetSpeed(f32 a_fTime) const
{
    constexpr f32 k_fFastest = 10.0f;
    const std::vector<CKKeyArray::Key>& raKeys = m_Speed.m_aKeys;
    const bool inside = !raKeys.empty() && raKeys.front().m_fTime <= a_fTime && a_fTime < raKeys.back().m_fTime;
    return inside ? std::fmin(std::fmax(m_Speed.Evaluate(a_fTime), 0.0f), k_fFastest) : 1.0f;
}

void CKTimeScalingNodeFx::Prepare()
{
    Super::Prepare();
    m_fTime = 0.0f;
    m_fSpeed = 1.0f;
}

void CKTimeScalingNodeFx::Stop()
{
    Super::Stop();
    Hide();
    f32& rClockSpeed = Pages().m_pClock->m_fTimeScale;
    if (rClockSpeed == std::exchange(m_fSpeed, 1.0f)) // else somebody has set it since
        rClockSpeed = 1.0f;
    m_pFxData = nullptr;
}

void CKTimeScalingNodeFx::StopIfAttached(const CKFxDataBase& a_rFxData, const CKBaseObject& a_rOwner)
{
    if (m_pFxData == &a_rFxData && m_pOwner == &a_rOwner)
        Stop();
}

void CKTimeScalingNodeFx::UpdateEffect(const CKTimer& a_rTimer)
{
    const auto& rData = static_cast<const CKTimeScalingFxData&>(*m_pFxData);
    m_fTime += a_rTimer.m_afFrameTime[CKTimer::k_UnscaledTime];
    if (m_fTime < rData.m_fDuration)
        m_fSpeed = rData.GetSpeed(m_fTime);
    else if (rData.m_ui8TimeFlags & CKTimeScalingFxData::k_EndsByItself)
        return Stop();
    Pages().m_pClock->m_fTimeScale = m_fSpeed;
}
