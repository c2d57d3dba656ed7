#include "showcase/CKHkShowOffer.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "engine/CKLocText.h"
#include "engine/CKLocTextAccessor.h"
#include "engine/CKMessages.h"
#include "game/CKCommonGameManager.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHeroAccess.h"

#include <algorithm>

static const CKClassDescriptor<CKHkShowOffer> s_Descriptor;

void CKHkShowOffer::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_Place, m_pPrompt, m_TakenEvents);
}

i32 CKHkShowOffer::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    auto* pRequest = a_ui16Message == k_MsgGetPrompt ? a_rPayload.GetRecord<CKPromptRequest>() : nullptr;
    if (!pRequest || !m_pPrompt)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    pRequest->m_pPrompt = const_cast<CKLocText*>(m_pPrompt->GetText(0));
    return k_Handled;
}

void CKHkShowOffer::Update(const CKTimer& a_rTimer)
{
    auto* pGame = CastTo<CKCommonGameManager>(Pages().m_pGameManager);
    const CKGrpQ4Hero* pHeroes = pGame ? pGame->GetHeroGroup() : nullptr;
    if (!pHeroes || !a_rTimer.IsRunning())
        return;
    const auto apHeroes = pHeroes->GetControlledHeroes();
    for (u32 player = 0; player < std::min(apHeroes.size(), m_abOffered.size()); ++player)
    {
        constexpr u8 k_ui8Pressed = 255;
        const bool bNear = DistanceVector3(apHeroes[player]->GetPosition(), m_Place.centre) < m_Place.radius;
        // By now the same press has begun a blow, and he takes no offers.
        if (bNear && m_abOffered[player] && pGame->GetPlayerActionState(GameAction::k_Hit, player) == k_ui8Pressed)
            m_TakenEvents.Send(this);
        m_abOffered[player] = bNear && pGame->ClaimHeroForInteraction(*this, CKHeroAccess::k_AttachIdle, player);
    }
}
