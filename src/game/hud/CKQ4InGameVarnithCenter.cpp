#include "game/hud/CKQ4InGameVarnithCenter.h"

#include "audio/CKSoundList.h"
#include "core/CKClass.h"
#include "engine/CKLocTextAccessor.h"

static const CKClassDescriptor<CKQ4InGameVarnithCenter> s_Descriptor;

CKQ4InGameVarnithCenter::CKQ4InGameVarnithCenter()
    : CKClass({.m_ui32BoundObjects = k_BoundCount, .m_ui32OutMessages = k_OutCount, .m_ui32InMessages = k_InCount})
{
}

void CKQ4InGameVarnithCenter::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_fMessageTime, m_fWinnerTime, m_fTimerWarning, m_TimerColor, m_TimerWarningColor, m_pStageTexts,
                     m_pStageSequences, m_pStageSounds);
}

void CKQ4InGameVarnithCenter::StartCountdown() {}

void CKQ4InGameVarnithCenter::ShowWinner() {}

void CKQ4InGameVarnithCenter::ShowAttemptCount(u8, u8) {}

void CKQ4InGameVarnithCenter::ShowFalseStart() {}

void CKQ4InGameVarnithCenter::ShowFoul() {}

void CKQ4InGameVarnithCenter::HideMessage() {}

void CKQ4InGameVarnithCenter::StartTimer(f32) {}

void CKQ4InGameVarnithCenter::StartStopwatch() {}

f32 CKQ4InGameVarnithCenter::StopTimer()
{
    return m_fTimer;
}

void CKQ4InGameVarnithCenter::HideTimer() {}
