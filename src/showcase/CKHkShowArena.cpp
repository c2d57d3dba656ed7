#include "showcase/CKHkShowArena.h"

#include "core/CKClass.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKGrpQ4Hero.h"

static const CKClassDescriptor<CKHkShowArena> s_Descriptor;

void CKHkShowArena::Update(const CKTimer&)
{
    const CKQ4GameManager* pGame = CKQ4GameManager::Get();
    CKGrpQ4Hero* pHeroes = pGame ? pGame->GetHeroGroup() : nullptr;
    if (pHeroes && std::exchange(m_bCallsHeroes, false))
        pHeroes->SetActiveHeroes(pGame->GetCharacter(0), pGame->GetCharacter(1), pGame->GetPlayerCount() > 1);
}
