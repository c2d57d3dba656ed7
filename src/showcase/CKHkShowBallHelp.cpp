#include "showcase/CKHkShowBallHelp.h"

#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "engine/CKLocText.h"
#include "engine/CKMessages.h"
#include "fx/CKSrvFx.h"
#include "fx/signs/CKInputIconFx.h"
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
    a_rIo.Fields(m_vNetTop, m_vAcross, m_apAdvice, m_pKey);
}

i32 CKHkShowBallHelp::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    auto* pRequest = a_ui16Message == k_MsgGetPrompt ? a_rPayload.GetRecord<CKPromptRequest>() : nullptr;
    if (!pRequest)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    pRequest->m_pPrompt = m_apAdvice[m_aPlayers[pRequest->m_ui32Hero % m_aPlayers.size()].m_eAdvice];
    return k_Handled;
}

void CKHkShowBallHelp::OnLevelRestart()
{
    m_aPlayers = {};
}

void CKHkShowBallHelp::Update(const CKTimer& a_rTimer)
{
    auto* pGame = CastTo<CKCommonGameManager>(Pages().m_pGameManager);
    const CKGrpQ4Hero* pHeroes = pGame ? pGame->GetHeroGroup() : nullptr;
    if (!pHeroes || !a_rTimer.IsRunning())
        return;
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
        ShowKey(player);
        WatchKick(rPlayer);
        rPlayer.m_eAdvice = rPlayer.m_pBall ? GetAdvice(*rPlayer.m_pBall) : k_FetchBall;
        if (NeedsHelp(rPlayer, *apHeroes[player]))
            pGame->ClaimHeroForInteraction(*this, CKHeroAccess::k_AttachAlways, player);
    }
}

void CKHkShowBallHelp::ShowKey(u32 a_ui32Player)
{
    Player& rPlayer = m_aPlayers[a_ui32Player];
    if (!rPlayer.m_pBall)
    {
        if (CKInputIconNodeFx* pKey = std::exchange(rPlayer.m_pKey, nullptr))
            pKey->Release(this);
        return;
    }
    if (!rPlayer.m_pKey && m_pKey)
        rPlayer.m_pKey = Pages().m_pSrvFx->Take<CKInputIconNodeFx>(m_pKey, this);
    if (!rPlayer.m_pKey)
        return;
    rPlayer.m_pKey->m_ui32Player = a_ui32Player;
    rPlayer.m_pKey->SetPositionWithOffset(rPlayer.m_pBall->GetPosition());
}

bool CKHkShowBallHelp::NeedsHelp(const Player& a_rPlayer, CKHeroAccess& a_rHero) const
{
    constexpr u32 k_ui32Knows = 3;
    constexpr f32 k_fInVain = 0.3f; // seconds
    const bool bInVain =
        a_rHero.GetHitHeldTime() > k_fInVain && a_rPlayer.m_eAdvice != k_Hold && a_rPlayer.m_eAdvice != k_LetGo;
    if (a_rPlayer.m_pBall)
        return bInVain || a_rPlayer.m_ui32Kicks < k_ui32Knows;
    return !a_rPlayer.m_pKicked && (bInVain || a_rPlayer.m_ui32Kicks == 0) && MayFetchBall(a_rHero);
}

void CKHkShowBallHelp::WatchKick(Player& a_rPlayer) const
{
    constexpr u32 k_ui32Forgot = 2;
    const bool bOver = a_rPlayer.m_pKicked && GetSide(*a_rPlayer.m_pKicked) * a_rPlayer.m_fSide < 0.0f;
    if (!a_rPlayer.m_pKicked || (!bOver && a_rPlayer.m_pKicked->IsFlying()))
        return;
    a_rPlayer.m_pKicked = nullptr;
    a_rPlayer.m_ui32Misses = bOver ? 0 : a_rPlayer.m_ui32Misses + 1;
    if (a_rPlayer.m_ui32Misses >= k_ui32Forgot)
        a_rPlayer.m_ui32Kicks = 0;
    a_rPlayer.m_ui32Kicks += bOver;
}

CKHkShowBallHelp::Advice CKHkShowBallHelp::GetAdvice(const CKHkHeroBall& a_rBall) const
{
    const CKVector3 vAcross = m_vAcross * (GetSide(a_rBall) < 0.0f ? 1.0f : -1.0f);
    const f32 charge = a_rBall.GetCharge();
    if (charge > 0.0f && a_rBall.WouldGetOver(m_vNetTop, vAcross, charge))
        return k_LetGo;
    return a_rBall.WouldGetOver(m_vNetTop, vAcross, 1.0f) ? k_Hold : k_FaceNet;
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
