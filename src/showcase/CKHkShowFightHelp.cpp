#include "showcase/CKHkShowFightHelp.h"

#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "enemies/CKGrpEnemyBase.h"
#include "enemies/CKHkQ4Enemy.h"
#include "engine/CKLocText.h"
#include "engine/CKLocTextAccessor.h"
#include "engine/CKMessages.h"
#include "game/CKCommonGameManager.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHeroAccess.h"
#include "script/speech/CKSekens.h"
#include "script/speech/CKSrvSekensor.h"

#include <algorithm>

static const CKClassDescriptor<CKHkShowFightHelp> s_Descriptor;

static const CKHkQ4Enemy* GetIfInReach(const CKHkEnemyBase* a_pEnemy, const CKHeroAccess& a_rHero)
{
    constexpr f32 k_fHands = 2.1f;
    const auto* pEnemy = CastTo<CKHkQ4Enemy>(a_pEnemy);
    return pEnemy && IsWithinDistanceXZ(a_rHero.GetPosition(), pEnemy->m_vPosition, k_fHands) ? pEnemy : nullptr;
}

void CKHkShowFightHelp::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pPrompts, m_apWords, m_pNotDizzyWords, m_pTooFarWords);
}

i32 CKHkShowFightHelp::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    auto* pRequest = a_ui16Message == k_MsgGetPrompt ? a_rPayload.GetRecord<CKPromptRequest>() : nullptr;
    const Help eHelp =
        pRequest && pRequest->m_ui32Hero < m_aAdvice.size() ? m_aAdvice[pRequest->m_ui32Hero].m_eHelp : k_None;
    if (!m_pPrompts || eHelp == k_None)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    pRequest->m_pPrompt = const_cast<CKLocText*>(m_pPrompts->GetText(eHelp));
    return k_Handled;
}

void CKHkShowFightHelp::Update(const CKTimer& a_rTimer)
{
    auto* pGame = CastTo<CKCommonGameManager>(Pages().m_pGameManager);
    const CKGrpQ4Hero* pHeroes = pGame ? pGame->GetHeroGroup() : nullptr;
    if (!pHeroes || !a_rTimer.IsRunning())
        return;
    const auto apHeroes = pHeroes->GetControlledHeroes();
    for (u32 player = 0; player < m_aAdvice.size(); ++player)
    {
        if (player >= apHeroes.size())
        {
            m_aAdvice[player] = {};
            continue;
        }
        Advise(*apHeroes[player], m_aAdvice[player], a_rTimer.FrameTime());
        if (m_aAdvice[player].m_eHelp != k_None)
            pGame->ClaimHeroForInteraction(*this, CKHeroAccess::k_AttachAlways, player);
    }
    HushWithoutDizzyOne(a_rTimer.FrameTime());
}

// Nobody talks of what is over in the same moment, such as whoever falls to the next blow.
void CKHkShowFightHelp::Advise(CKHeroAccess& a_rHero, Advice& a_rAdvice, f32 a_fSeconds)
{
    constexpr f32 k_fMoment = 0.4f, k_fTooLate = 3.0f; // he has reached for one who is gone
    const bool bHasStruck = a_rAdvice.m_bHasStruck || a_rHero.GetAct() == HeroAct::Combo;
    const Help eHelp = FindHelp(a_rHero, bHasStruck);
    const bool bHasHeld = a_rAdvice.m_bHasHeld || (a_rAdvice.m_eHelp == k_Lift && eHelp != k_Lift);
    a_rAdvice = {eHelp, eHelp == a_rAdvice.m_eHelp ? a_rAdvice.m_fSeconds + a_fSeconds : 0.0f,
                 eHelp == k_Grab ? 0.0f : a_rAdvice.m_fNobodyToGrab + a_fSeconds, bHasStruck, bHasHeld};
    const bool bNew = eHelp == k_Lift && !bHasHeld; // he has just learned to grab
    if (eHelp != k_None && m_apWords[eHelp] && !bNew && a_rAdvice.m_fSeconds >= k_fMoment)
        Pages().m_pSrvSekensor->RequestPlay(m_apWords[eHelp]);
    const bool bHandsFree = eHelp == k_None || eHelp == k_Leap || eHelp == k_Strike;
    if (!bHandsFree || a_rAdvice.m_fNobodyToGrab <= k_fTooLate || !a_rHero.IsGrabPressed())
        return;
    if (CKSekens* pWhy = FindWhyNobodyIsGrabbed(a_rHero))
        Pages().m_pSrvSekensor->RequestPlay(pWhy);
}

CKSekens* CKHkShowFightHelp::FindWhyNobodyIsGrabbed(const CKHeroAccess& a_rHero) const
{
    const CKGrpEnemyBase* pEnemies = CKGrpEnemyBase::Get();
    if (!pEnemies)
        return nullptr;
    const auto isDizzy = [](const CKHkEnemyBase* a_pEnemy)
    {
        const auto* pEnemy = CastTo<CKHkQ4Enemy>(a_pEnemy);
        return pEnemy && pEnemy->CanBeGrabbed();
    };
    const auto isInReach = [&](const CKHkEnemyBase* a_pEnemy) { return GetIfInReach(a_pEnemy, a_rHero) != nullptr; };
    const auto isHeld = [](const CKHkEnemyBase* a_pEnemy)
    {
        const auto* pEnemy = CastTo<CKHkQ4Enemy>(a_pEnemy);
        return pEnemy && pEnemy->m_pHolder;
    };
    const auto apEnemies = pEnemies->GetActiveEnemies();
    if (std::ranges::any_of(apEnemies, isHeld)) // his friend was first, and knows
        return nullptr;
    if (std::ranges::any_of(apEnemies, isDizzy))
        return m_pTooFarWords;
    return std::ranges::any_of(apEnemies, isInReach) ? m_pNotDizzyWords : nullptr;
}

// What was cut short is said again for the next one.
void CKHkShowFightHelp::HushWithoutDizzyOne(f32 a_fSeconds)
{
    constexpr f32 k_fMoment = 0.5f;
    CKSekens* pWords = m_apWords[k_Grab];
    const bool bDizzy = std::ranges::any_of(m_aAdvice, [](const Advice& a_rAdvice)
                                            { return a_rAdvice.m_eHelp == k_Grab || a_rAdvice.m_eHelp == k_Lift; });
    m_fNobodyDizzy = bDizzy ? 0.0f : m_fNobodyDizzy + a_fSeconds;
    if (!pWords || !pWords->IsCurrent() || m_fNobodyDizzy < k_fMoment)
        return;
    Pages().m_pSrvSekensor->Stop(pWords);
    pWords->SetPlayed(false);
}

CKHkShowFightHelp::Help CKHkShowFightHelp::FindHelp(const CKHeroAccess& a_rHero, bool a_bHasStruck) const
{
    if (a_rHero.IsSuspended() || a_rHero.GetAct() == HeroAct::AimCursor)
        return k_None;
    if (a_rHero.GetHeldTarget())
        return a_rHero.GetAct() != HeroAct::Carry ? k_Lift : a_rHero.GetAimTarget() ? k_ThrowAtTarget : k_Throw;
    Help eHelp = k_None;
    if (const CKGrpEnemyBase* pEnemies = CKGrpEnemyBase::Get())
    {
        if (!a_bHasStruck && !pEnemies->GetActiveEnemies().empty() && m_pPrompts && m_pPrompts->GetText(k_Strike))
            eHelp = k_Strike;
        for (CKHkEnemyBase* pActive : pEnemies->GetActiveEnemies())
        {
            const CKHkQ4Enemy* pEnemy = GetIfInReach(pActive, a_rHero);
            if (!pEnemy)
                continue;
            if (pEnemy->CanBeGrabbed())
                return k_Grab;
            // Baskets withstand that, too. Beside somebody else, he would leap at that one.
            if (pEnemy->m_ui8Type != CKHkQ4Enemy::k_Thrower && pEnemy->IsGuarding() &&
                a_rHero.GetStrikeTarget() == pEnemy)
                eHelp = k_Leap;
        }
    }
    return eHelp;
}
