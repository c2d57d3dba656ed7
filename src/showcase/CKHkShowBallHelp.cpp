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
    a_rIo.Fields(m_pPrompt, m_pTooNear);
}

i32 CKHkShowBallHelp::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    auto* pRequest = a_ui16Message == k_MsgGetPrompt ? a_rPayload.GetRecord<CKPromptRequest>() : nullptr;
    if (!pRequest)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    const bool bTooNear = m_pTooNear && m_aPlayers[pRequest->m_ui32Hero % m_aPlayers.size()].m_bTooNear;
    pRequest->m_pPrompt = bTooNear ? m_pTooNear : m_pPrompt;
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
        {
            ++rPlayer.m_ui32Kicks;
            rPlayer.m_pKicked = pBefore;
            rPlayer.m_vKickedFrom = pBefore->GetPosition();
            rPlayer.m_vKickedTo = apHeroes[player]->GetDirection();
        }
        WatchKick(rPlayer);
        if (rPlayer.m_pBall && rPlayer.m_ui32Kicks < k_ui32Knows)
            pGame->ClaimHeroForInteraction(*this, CKHeroAccess::k_AttachAlways, player);
    }
}

// What has hit something and come back doesn't count.
void CKHkShowBallHelp::WatchKick(Player& a_rPlayer)
{
    constexpr f32 k_fLeast = 2.5f; // metres that any kick goes
    if (!a_rPlayer.m_pKicked || a_rPlayer.m_pKicked->IsFlying())
        return;
    const CKVector3 vWay = std::exchange(a_rPlayer.m_pKicked, nullptr)->GetPosition() - a_rPlayer.m_vKickedFrom;
    a_rPlayer.m_bTooNear = DotVector3(vWay, a_rPlayer.m_vKickedTo) < k_fLeast;
    if (a_rPlayer.m_bTooNear)
        --a_rPlayer.m_ui32Kicks;
}

const CKHkHeroBall* CKHkShowBallHelp::FindBall(const CKHeroAccess& a_rHero) const
{
    for (const CKHkBase* pThing : m_apBalls)
        if (const auto* pBall = CastTo<CKHkHeroBall>(pThing);
            pBall && pBall->IsInPlay() && pBall->GetHolder() == &a_rHero)
            return pBall;
    return nullptr;
}
