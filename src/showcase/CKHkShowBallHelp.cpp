#include "showcase/CKHkShowBallHelp.h"

#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "engine/CKLocText.h"
#include "engine/CKMessages.h"
#include "game/CKCommonGameManager.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHeroAccess.h"
#include "mechanisms/CKHkHeroBall.h"

#include <algorithm>

static const CKClassDescriptor<CKHkShowBallHelp> s_Descriptor;

void CKHkShowBallHelp::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Counted<u32>(m_apBalls);
    a_rIo.Fields(m_pPrompt);
}

i32 CKHkShowBallHelp::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    auto* pRequest = a_ui16Message == k_MsgGetPrompt ? a_rPayload.GetRecord<CKPromptRequest>() : nullptr;
    if (!pRequest)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    pRequest->m_pPrompt = m_pPrompt;
    return k_Handled;
}

void CKHkShowBallHelp::Update(const CKTimer& a_rTimer)
{
    auto* pGame = CastTo<CKCommonGameManager>(Pages().m_pGameManager);
    const CKGrpQ4Hero* pHeroes = pGame ? pGame->GetHeroGroup() : nullptr;
    if (!pHeroes || !a_rTimer.IsRunning())
        return;
    const auto apHeroes = pHeroes->GetControlledHeroes();
    const auto isHis = [](const CKHkBase* a_pBall, const CKHeroAccess* a_pHero)
    {
        const auto* pBall = CastTo<CKHkHeroBall>(a_pBall);
        return pBall && pBall->IsInPlay() && pBall->GetHolder() == a_pHero;
    };
    for (u32 player = 0; player < apHeroes.size(); ++player)
        if (std::ranges::any_of(m_apBalls, [&](const CKHkBase* a_pBall) { return isHis(a_pBall, apHeroes[player]); }))
            pGame->ClaimHeroForInteraction(*this, CKHeroAccess::k_AttachAlways, player);
}
