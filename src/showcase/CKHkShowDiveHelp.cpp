#include "showcase/CKHkShowDiveHelp.h"

#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "enemies/CKGrpEnemyBase.h"
#include "game/CKCommonGameManager.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHeroAccess.h"
#include "levelobjects/CKHkQ4StepPlatformAirlock.h"
#include "script/speech/CKSekens.h"
#include "script/speech/CKSrvSekensor.h"

static const CKClassDescriptor<CKHkShowDiveHelp> s_Descriptor;

static void Say(CKSekens* a_pWords)
{
    Pages().m_pSrvSekensor->RequestPlay(a_pWords);
}

void CKHkShowDiveHelp::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pNoDiveWords, m_pBesideWords, m_pLift, m_pFriendWords);
}

void CKHkShowDiveHelp::OnLevelStart()
{
    Super::OnLevelStart();
    Forget();
}

void CKHkShowDiveHelp::Forget()
{
    m_aPlayers = {};
    m_fAlone = 0.0f;
}

bool CKHkShowDiveHelp::IsFriendMissing() const
{
    return m_pLift && m_pLift->GetMode() != CKHkQ4StepPlatformAirlock::Mode::Stomping;
}

bool CKHkShowDiveHelp::IsFor(const CKHeroAccess& a_rHero) const
{
    return m_pLift ? a_rHero.GetGroundObject() == m_pLift->m_apGrounds[0] : Super::IsFor(a_rHero);
}

bool CKHkShowDiveHelp::IsNear(const CKHeroAccess& a_rHero) const
{
    constexpr f32 k_fAside = 1.5f;
    return IsWithinDistanceXZ(a_rHero.GetPosition(), m_Where.centre, m_Where.radius + k_fAside);
}

void CKHkShowDiveHelp::Update(const CKTimer& a_rTimer)
{
    const auto* pGame = CastTo<CKCommonGameManager>(Pages().m_pGameManager);
    const CKGrpQ4Hero* pHeroes = pGame ? pGame->GetHeroGroup() : nullptr;
    const CKGrpEnemyBase* pEnemies = CKGrpEnemyBase::Get();
    if (!pHeroes || !a_rTimer.IsRunning() || m_bDone || (m_pLift && m_pLift->IsADown()))
        return;
    if (pEnemies && pEnemies->IsZoneAlert()) // he means somebody else
        return Forget();
    if (!IsFriendMissing())
        Super::Update(a_rTimer);
    for (const CKHeroAccess* pHero : pHeroes->GetControlledHeroes())
        if (const u8 player = pHero->GetControllingPlayer(); player < m_aPlayers.size())
            Watch(*pHero, m_aPlayers[player], pGame->GetPlayerActionState(GameAction::k_Special, player) > 0,
                  a_rTimer.FrameTime());
    if (m_pLift)
        WatchLift(a_rTimer.FrameTime());
}

// Whoever has just landed thinks that he is still in the air.
void CKHkShowDiveHelp::Watch(const CKHeroAccess& a_rHero, Player& a_rPlayer, bool a_bPressed, f32 a_fSeconds) const
{
    constexpr f32 k_fJustNow = 0.5f, k_fWouldDive = 0.1f;
    if (a_rHero.HasDiveLanded() && IsNear(a_rHero) && (!IsFor(a_rHero) || IsFriendMissing()))
        Say(IsFor(a_rHero) ? m_pFriendWords : m_pBesideWords);
    a_rPlayer.m_fSinceJump = a_rHero.IsInAir() ? 0.0f : a_rPlayer.m_fSinceJump + a_fSeconds;
    if (a_rHero.IsDiving())
        a_rPlayer = {};
    if (a_rPlayer.m_fWants >= k_fWouldDive)
    {
        a_rPlayer = {};
        Say(m_pNoDiveWords);
    }
    else if (a_rPlayer.m_fWants > 0.0f || (a_bPressed && a_rPlayer.m_fSinceJump < k_fJustNow && IsNear(a_rHero)))
        a_rPlayer.m_fWants += a_fSeconds;
}

void CKHkShowDiveHelp::WatchLift(f32 a_fSeconds)
{
    constexpr f32 k_fPatience = 0.8f;
    const f32 before = m_fAlone;
    m_fAlone = m_pLift->WaitsForOthers() ? m_fAlone + a_fSeconds : 0.0f;
    if (before < k_fPatience && m_fAlone >= k_fPatience)
        Say(m_pFriendWords);
}
