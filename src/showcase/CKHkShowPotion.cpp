#include "showcase/CKHkShowPotion.h"

#include "core/CKClass.h"
#include "engine/CKMessages.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "levelobjects/CKGrpQ4LevelPotion.h"
#include "render/CNode.h"

#include <algorithm>

static const CKClassDescriptor<CKHkShowPotion> s_Descriptor;

static CKGrpQ4LevelPotion* GetPotion()
{
    const CKQ4GameManager* pGame = CKQ4GameManager::Get();
    return pGame ? pGame->m_pPotionGroup : nullptr;
}

void CKHkShowPotion::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pBottle);
}

i32 CKHkShowPotion::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (a_ui16Message != k_MsgSwitchOff)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    if (CKGrpQ4LevelPotion* pPotion = GetPotion())
        pPotion->OnLevelStop();
    return k_Handled;
}

bool CKHkShowPotion::IsVisited() const
{
    constexpr f32 k_fBeside = 0.7f; // he needn't step on it
    const auto* pTeam = CKGrpHeroBase::Get();
    const auto isThere = [&](const CKHeroAccess* a_pHero)
    { return DistanceVector3(a_pHero->GetPosition(), m_Plate.centre) < m_Plate.radius + k_fBeside; };
    return pTeam && std::ranges::any_of(pTeam->GetControlledHeroes(), isThere);
}

void CKHkShowPotion::Begin()
{
    if (CKGrpQ4LevelPotion* pPotion = GetPotion())
        pPotion->StartEffect();
}

void CKHkShowPotion::Update(const CKTimer& a_rTimer)
{
    Super::Update(a_rTimer);
    const CKGrpQ4LevelPotion* pPotion = GetPotion();
    if (m_pBottle)
        m_pBottle->SetHidden(pPotion && pPotion->IsActive());
}
