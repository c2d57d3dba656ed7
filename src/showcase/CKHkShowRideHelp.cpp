#include "showcase/CKHkShowRideHelp.h"

#include "contests/CKHkChar.h"
#include "contests/CKHkVarnithGameChar.h"
#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "game/CKQ4GameManager.h"
#include "script/speech/CKSekens.h"
#include "script/speech/CKSrvSekensor.h"

static const CKClassDescriptor<CKHkShowRideHelp> s_Descriptor;

void CKHkShowRideHelp::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pRace, m_apWords);
}

void CKHkShowRideHelp::Update(const CKTimer& a_rTimer)
{
    constexpr f32 k_fNearest = 40.0f, k_fFarthest = 100.0f; // there is time to steer there
    if (!m_pRace || m_pRace->IsOver() || !a_rTimer.IsRunning())
        return;
    if (m_pRace->IsItemAhead(k_fNearest, k_fFarthest))
        Say(k_ItemAhead);
    if (u32 ui32Prompt = 0; m_pRace->FindFlyingPrompt(0.0f, ui32Prompt))
        Say(k_FirstPrompt + ui32Prompt);
    for (u32 player = 0; player < (m_pRace->m_Heroes.AreForTwo() ? 2u : 1u); ++player)
        if (const CKHkChar* pCart = m_pRace->m_apChariots[player]; pCart && pCart->m_pRival)
            Advise(*pCart);
}

void CKHkShowRideHelp::Advise(const CKHkChar& a_rCart) const
{
    if (!a_rCart.IsDriving() || a_rCart.HasRoomToJump())
        return;
    const auto isPressed = [&](GameAction::Id a_eAction)
    { return CKQ4GameManager::Get()->GetPlayerActionHeldTime(a_eAction, a_rCart.m_ui8Player) > 0.0f; };
    const bool bWantsToLeap = isPressed(GameAction::k_Target) || isPressed(GameAction::k_CallHero);
    const CKSekens* pFirst = m_apWords[k_ItemAhead]; // one thing after the other
    if (bWantsToLeap)
        Say(k_TooNear);
    else if (!pFirst || pFirst->HasFlag(CKSekens::k_Played))
        Say(k_SideBySide);
}

void CKHkShowRideHelp::Say(u32 a_ui32Help) const
{
    Pages().m_pSrvSekensor->RequestPlay(m_apWords[a_ui32Help]);
}
