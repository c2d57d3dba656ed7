#include "audio/CKSoundManager.h"
#include "core/CKYellowPages.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHkHeroBase.h"
#include "render/CNode.h"

// Which player drives whom.

// The first player has the first hero. A second one takes the next, as soon as he joins the game.
void CKGrpHeroBase::SetupPlayerControl()
{
    const CKQ4GameManager* pGame = CKQ4GameManager::Get();
    if (IsEventMode() || !pGame || !GetHero(0))
        return;
    const bool bTwo = pGame->GetPlayerCount() > 1 && GetHero(1);
    if (m_ui32ControlledCount == (bTwo ? 2 : 1))
        return;

    CKHeroAccess* pOldLeader = GetLeader();
    for (CKHkHeroBase* pHero : m_apHeroes)
    {
        if (!pHero)
            continue;
        const bool bWasControlled = pHero->IsControlled();
        pHero->m_ui8PlayerSlot = pHero->m_ui8HeroIndex;
        pHero->m_ui8ControlledIndex = bTwo && pHero->m_ui8HeroIndex != 0 ? 1 : 0;
        m_Formation.ReleasePoint(pHero->m_ui8HeroIndex);
        if (pHero->IsControlled() != bWasControlled)
            pHero->ApplyControlRole(false, false);
    }
    CKHeroAccess* pLeader = bTwo && pOldLeader && pOldLeader->IsControlled() ? pOldLeader : GetHero(0);
    FocusCameraOnHero((pOldLeader ? pOldLeader : pLeader)->GetPosition(), pLeader->GetPosition(),
                      GetHeroNode(pLeader->GetHeroIndex()), false, false);
    SetLeader(&pLeader->Self(), true);
    RebuildHeroLists();
}

// Of the twelve, only those who compete are there.
void CKGrpHeroBase::SetActiveHeroes(u8 a_ui8First, u8 a_ui8Second, bool a_bTwoPlayers)
{
    if (!IsEventMode() || !GetHero(a_ui8First))
        return;
    for (CKHkHeroBase* pHero : m_apHeroes)
    {
        if (!pHero)
            continue;
        const u8 slot = pHero->m_ui8HeroIndex;
        const bool bActive = slot == a_ui8First || slot == a_ui8Second;
        const bool bSecond = a_bTwoPlayers && slot == a_ui8Second && slot != a_ui8First;
        pHero->SuspendAndHide(*this, !bActive);
        pHero->m_ui8ControlledIndex = bSecond ? slot : a_ui8First;
        if (slot == a_ui8First || bSecond)
            pHero->m_ui8PlayerSlot = bSecond;
        pHero->m_Flags.Set(HeroBehaviour::ToldToHold, !pHero->IsControlled());
    }
    m_ui8ActiveEventHero = a_ui8First;
    m_ui8SecondEventHero = a_ui8Second;
    Pages().m_pSoundManager->m_Listener.SetFollowedObject(GetHeroNode(a_ui8First));
    SetLeader(&GetHero(a_ui8First)->Self(), true);
    RebuildHeroLists();
}
