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
    a_rIo.Fields(m_vNetTop, m_vAcross, m_apAdvice);
}

i32 CKHkShowBallHelp::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    auto* pRequest = a_ui16Message == k_MsgGetPrompt ? a_rPayload.GetRecord<CKPromptRequest>() : nullptr;
    if (!pRequest)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    pRequest->m_pPrompt = m_apAdvice[m_aPlayers[pRequest->m_ui32Hero % m_aPlayers.size()].m_eAdvice];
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
            rPlayer.m_pKicked = pBefore;
            rPlayer.m_fSide = GetSide(*pBefore);
        }
        WatchKick(rPlayer);
        const bool bFetches = !rPlayer.m_pBall && !rPlayer.m_pKicked && rPlayer.m_ui32Kicks == 0;
        if (rPlayer.m_pBall ? rPlayer.m_ui32Kicks >= k_ui32Knows : !bFetches || !MayFetchBall(*apHeroes[player]))
            continue;
        rPlayer.m_eAdvice = rPlayer.m_pBall ? GetAdvice(*rPlayer.m_pBall) : k_FetchBall;
        pGame->ClaimHeroForInteraction(*this, CKHeroAccess::k_AttachAlways, player);
    }
}

void CKHkShowBallHelp::WatchKick(Player& a_rPlayer) const
{
    constexpr u32 k_ui32Forgot = 2;
    if (!a_rPlayer.m_pKicked || a_rPlayer.m_pKicked->IsFlying())
        return;
    const bool bOver = GetSide(*std::exchange(a_rPlayer.m_pKicked, nullptr)) * a_rPlayer.m_fSide < 0.0f;
    a_rPlayer.m_ui32Misses = bOver ? 0 : a_rPlayer.m_ui32Misses + 1;
    if (a_rPlayer.m_ui32Misses >= k_ui32Forgot)
        a_rPlayer.m_ui32Kicks = 0;
    a_rPlayer.m_ui32Kicks += bOver;
}

// Near the net only a short kick gets over it: he needs time to let go.
CKHkShowBallHelp::Advice CKHkShowBallHelp::GetAdvice(const CKHkHeroBall& a_rBall) const
{
    using Outlook = CKHkHeroBall::Outlook;
    constexpr f32 k_fShortKick = 0.4f, k_fFaces = 0.8f;
    const CKVector3 vAcross = m_vAcross * (GetSide(a_rBall) < 0.0f ? 1.0f : -1.0f);
    const auto foresee = [&](f32 a_fCharge) { return a_rBall.ForeseeKick(a_fCharge, m_vNetTop, vAcross); };
    const f32 charge = a_rBall.GetCharge();
    if (charge > 0.0f && foresee(charge) == Outlook::Over)
        return k_LetGo;
    const Outlook eLongest = foresee(1.0f);
    if (eLongest == Outlook::Over || (charge < k_fShortKick && foresee(k_fShortKick) == Outlook::Over))
        return k_Hold;
    const bool bFaces = DotVector3(a_rBall.GetHolder()->GetDirection(), vAcross) > k_fFaces;
    return bFaces && eLongest == Outlook::TooNear ? k_StepBack : k_FaceNet;
}

f32 CKHkShowBallHelp::GetSide(const CKHkHeroBall& a_rBall) const
{
    return DotVector3(a_rBall.GetPosition() - m_vNetTop, m_vAcross);
}

const CKHkHeroBall* CKHkShowBallHelp::FindBall(const CKHeroAccess& a_rHero) const
{
    for (const CKHkBase* pThing : m_apBalls)
        if (const auto* pBall = CastTo<CKHkHeroBall>(pThing);
            pBall && pBall->IsInPlay() && pBall->GetHolder() == &a_rHero)
            return pBall;
    return nullptr;
}

bool CKHkShowBallHelp::MayFetchBall(const CKHeroAccess& a_rHero) const
{
    const f32 side = DotVector3(a_rHero.GetPosition() - m_vNetTop, m_vAcross);
    return std::ranges::any_of(m_apBalls,
                               [&](const CKHkBase* a_pThing)
                               {
                                   const auto* pBall = CastTo<CKHkHeroBall>(a_pThing);
                                   return pBall && pBall->IsInPlay() && GetSide(*pBall) * side > 0.0f;
                               });
}
