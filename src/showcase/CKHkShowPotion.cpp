#include "showcase/CKHkShowPotion.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "engine/CKMessages.h"
#include "game/CKQ4GameManager.h"
#include "game/hud/CKQ4InGameInterfaceLeft.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "levelobjects/CKGrpQ4LevelPotion.h"
#include "render/CNode.h"

#include <algorithm>

static const CKClassDescriptor<CKHkShowPotion> s_Descriptor;

void CKHkShowPotion::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pBottle, m_fSeconds);
}

i32 CKHkShowPotion::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (a_ui16Message != k_MsgSwitchOff)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    Put(false);
    return k_Handled;
}

void CKHkShowPotion::OnLevelRestart()
{
    Super::OnLevelRestart();
    Put(false);
}

void CKHkShowPotion::OnLevelStop()
{
    Super::OnLevelStop();
    Put(false);
}

bool CKHkShowPotion::IsVisited() const
{
    constexpr f32 k_fBeside = 0.7f; // he needn't step on it
    return IsSomebodyWithin(m_Plate.radius + k_fBeside);
}

bool CKHkShowPotion::IsSomebodyWithin(f32 a_fDistance) const
{
    const auto* pTeam = CKGrpHeroBase::Get();
    const auto isThere = [&](const CKHeroAccess* a_pHero)
    { return DistanceVector3(a_pHero->GetPosition(), m_Plate.centre) < a_fDistance; };
    return pTeam && std::ranges::any_of(pTeam->GetControlledHeroes(), isThere);
}

void CKHkShowPotion::Begin()
{
    Put(true);
}

void CKHkShowPotion::Update(const CKTimer& a_rTimer)
{
    constexpr f32 k_fFarthest = 17.0f;
    Super::Update(a_rTimer);
    if (m_fTimeLeft <= 0.0f)
        return;
    m_fTimeLeft -= a_rTimer.FrameTime();
    if (m_fTimeLeft <= 0.0f || !IsSomebodyWithin(k_fFarthest))
        return Put(false);
    if (auto* pDisplay = CKQ4GameManager::Get()->GetHud<CKQ4InGameInterfaceLeft>(Display::k_Left))
        pDisplay->SetPotion(m_fTimeLeft / m_fSeconds);
}

void CKHkShowPotion::Put(bool a_bWorks)
{
    m_fTimeLeft = a_bWorks ? m_fSeconds : 0.0f;
    if (m_pBottle)
        m_pBottle->SetHidden(a_bWorks);
    CKQ4GameManager* pGame = CKQ4GameManager::Get();
    if (pGame && pGame->m_pPotionGroup)
        pGame->m_pPotionGroup->m_bGrantsTwister = a_bWorks;
    if (!pGame || !pGame->m_pPotionGroup || std::exchange(pGame->m_pPotionGroup->m_bActive, a_bWorks) == a_bWorks)
        return;
    if (a_bWorks)
        pGame->ShowPotionDisplay();
    else
        pGame->HidePotionDisplay();
}
