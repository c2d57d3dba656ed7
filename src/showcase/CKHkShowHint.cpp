#include "showcase/CKHkShowHint.h"

#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "engine/CKLocText.h"
#include "engine/CKMessages.h"
#include "game/CKCommonGameManager.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHeroAccess.h"

static const CKClassDescriptor<CKHkShowHint> s_Descriptor;

void CKHkShowHint::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_Where.centre, m_Where.radius, m_pText);
}

i32 CKHkShowHint::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    auto* pRequest = a_ui16Message == k_MsgGetPrompt ? a_rPayload.GetRecord<CKPromptRequest>() : nullptr;
    if (pRequest)
        pRequest->m_pPrompt = m_pText;
    else if (a_ui16Message == k_MsgSwitchOff)
        m_bDone = true;
    else
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    return k_Handled;
}

bool CKHkShowHint::IsFor(const CKHeroAccess& a_rHero) const
{
    return IsWithinDistance(a_rHero.GetPosition(), m_Where.centre, m_Where.radius);
}

void CKHkShowHint::Update(const CKTimer&)
{
    auto* pGame = CastTo<CKCommonGameManager>(Pages().m_pGameManager);
    const CKGrpQ4Hero* pHeroes = pGame ? pGame->GetHeroGroup() : nullptr;
    if (!pHeroes || m_bDone)
        return;
    for (const CKHeroAccess* pHero : pHeroes->GetControlledHeroes())
        if (const u8 player = pHero->GetControllingPlayer(); IsFor(*pHero) && !pGame->GetHeroClaim(player).m_pObject)
            pGame->ClaimHeroForInteraction(*this, CKHeroAccess::k_AttachAlive, player);
}
