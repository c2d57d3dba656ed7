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
#include <utility>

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
    constexpr u32 k_ui32Knows = 3;
    const auto apHeroes = pHeroes->GetControlledHeroes();
    for (u32 player = 0; player < std::min(apHeroes.size(), m_aPlayers.size()); ++player)
    {
        Player& rPlayer = m_aPlayers[player];
        const CKHkHeroBall* pBefore = std::exchange(rPlayer.m_pBall, FindBall(*apHeroes[player]));
        if (pBefore && pBefore != rPlayer.m_pBall && pBefore->IsFlying())
            ++rPlayer.m_ui32Kicks;
        if (rPlayer.m_pBall && rPlayer.m_ui32Kicks < k_ui32Knows)
            pGame->ClaimHeroForInteraction(*this, CKHeroAccess::k_AttachAlways, player);
    }
}

const CKHkHeroBall* CKHkShowBallHelp::FindBall(const CKHeroAccess& a_rHero) const
{
    for (const CKHkBase* pThing : m_apBalls)
        if (const auto* pBall = CastTo<CKHkHeroBall>(pThing);
            pBall && pBall->IsInPlay() && pBall->GetHolder() == &a_rHero)
            return pBall;
    return nullptr;
}
