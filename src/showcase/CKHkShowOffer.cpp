#include "showcase/CKHkShowOffer.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "engine/CKLocText.h"
#include "engine/CKLocTextAccessor.h"
#include "engine/CKMessages.h"
#include "game/CKCommonGameManager.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHeroAccess.h"

static const CKClassDescriptor<CKHkShowOffer> s_Descriptor;

void CKHkShowOffer::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_Place, m_pPrompt, m_TakenEvents);
}

i32 CKHkShowOffer::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (a_ui16Message == k_MsgHeroGrab)
    {
        m_TakenEvents.Send(this);
        return k_Handled;
    }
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
    for (u32 player = 0; player < apHeroes.size(); ++player)
        if (DistanceVector3(apHeroes[player]->GetPosition(), m_Place.centre) < m_Place.radius)
            pGame->ClaimHeroForInteraction(*this, CKHeroAccess::k_AttachIdle, player);
}
