#include "showcase/CKHkShowWhirlHelp.h"

#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "engine/CKLocText.h"
#include "engine/CKMessages.h"
#include "game/CKCommonGameManager.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHeroAccess.h"

static const CKClassDescriptor<CKHkShowWhirlHelp> s_Descriptor;

void CKHkShowWhirlHelp::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_apAdvice);
}

i32 CKHkShowWhirlHelp::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    auto* pRequest = a_ui16Message == k_MsgGetPrompt ? a_rPayload.GetRecord<CKPromptRequest>() : nullptr;
    if (!pRequest || pRequest->m_ui32Hero >= m_apAdvice.size())
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    pRequest->m_pPrompt = m_apAdvice[pRequest->m_ui32Hero];
    return k_Handled;
}

void CKHkShowWhirlHelp::Update(const CKTimer&)
{
    auto* pGame = CastTo<CKCommonGameManager>(Pages().m_pGameManager);
    const CKGrpQ4Hero* pHeroes = pGame ? pGame->GetHeroGroup() : nullptr;
    if (!pHeroes || !pHeroes->AreBothTwisting() || pHeroes->IsWhirlwindGrown())
        return;
    for (u32 player = 0; player < k_ui32InputPlayerCount; ++player)
        pGame->ClaimHeroForInteraction(*this, CKHeroAccess::k_AttachAlways, player);
}
