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

void CKHkShowFightHelp::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pPrompts, m_apWords);
}

i32 CKHkShowFightHelp::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    auto* pRequest = a_ui16Message == k_MsgGetPrompt ? a_rPayload.GetRecord<CKPromptRequest>() : nullptr;
    if (!m_pPrompts || !pRequest || pRequest->m_ui32Hero >= m_aeHelp.size() || m_aeHelp[pRequest->m_ui32Hero] == k_None)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    pRequest->m_pPrompt = const_cast<CKLocText*>(m_pPrompts->GetText(m_aeHelp[pRequest->m_ui32Hero]));
    return k_Handled;
}

void CKHkShowFightHelp::Update(const CKTimer& a_rTimer)
{
    auto* pGame = CastTo<CKCommonGameManager>(Pages().m_pGameManager);
    const CKGrpQ4Hero* pHeroes = pGame ? pGame->GetHeroGroup() : nullptr;
    if (!pHeroes || !a_rTimer.IsRunning())
        return;
    const auto apHeroes = pHeroes->GetControlledHeroes();
    for (u32 player = 0; player < std::min(apHeroes.size(), m_aeHelp.size()); ++player)
    {
        const Help eHelp = m_aeHelp[player] = FindHelp(*apHeroes[player]);
        if (eHelp == k_None)
            continue;
        pGame->ClaimHeroForInteraction(*this, CKHeroAccess::k_AttachAlways, player);
        if (CKSekens* pWords = m_apWords[eHelp])
            Pages().m_pSrvSekensor->RequestPlay(pWords);
    }
}

CKHkShowFightHelp::Help CKHkShowFightHelp::FindHelp(const CKHeroAccess& a_rHero)
{
    constexpr f32 k_fNear = 2.1f; // as far as hands reach
    if (a_rHero.IsSuspended())
        return k_None;
    if (a_rHero.GetHeldTarget())
        return a_rHero.GetAct() == HeroAct::Carry ? k_Throw : k_Lift;
    Help eHelp = k_None;
    if (const CKGrpEnemyBase* pEnemies = CKGrpEnemyBase::Get())
        for (CKHkEnemyBase* pActive : pEnemies->GetActiveEnemies())
        {
            const auto* pEnemy = CastTo<CKHkQ4Enemy>(pActive);
            if (!pEnemy || !IsWithinDistanceXZ(a_rHero.GetPosition(), pEnemy->m_vPosition, k_fNear))
                continue;
            if (pEnemy->CanBeGrabbed())
                return k_Grab;
            // Baskets withstand that, too. Beside somebody else, he would leap at that one.
            if (pEnemy->m_ui8Type != CKHkQ4Enemy::k_Thrower && pEnemy->IsGuarding() &&
                a_rHero.GetStrikeTarget() == pEnemy)
                eHelp = k_Leap;
        }
    return eHelp;
}
