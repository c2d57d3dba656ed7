#include "game/CKQ4GameManager.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHkQ4Hero.h"
#include "input/CKInputBlock.h"

// What the game gives a hero: a lasting grip, a faster run, and power for beating many enemies in a row.

void CKHkQ4Hero::UpdatePower()
{
    const CKQ4GameManager* pGame = CKQ4GameManager::Get();
    if (!pGame || !m_pHeroGroup)
        return;
    if (m_eHeroKind == HeroKind::First || m_eHeroKind == HeroKind::Second)
        m_fHangTimeLimit = pGame->m_fSpecialCapacity;

    const bool bPotion = IsPotionActive();
    UpdateSprint(bPotion);
    UpdateSpinInput(bPotion);
    if (bPotion)
        SetPower(0);
    else
        EarnPower(GetKnockOutsInARow(*pGame));
}

// A potion makes the team fast, as long as its first hero is driven.
void CKHkQ4Hero::UpdateSprint(bool a_bPotion)
{
    constexpr std::size_t k_SprintRow = 3;
    if (k_SprintRow >= m_aSpeedRows.size())
        return;
    const CKHeroAccess* pFirst = m_pHeroGroup->GetHero(0);
    const bool bTeamSprints = m_eHeroKind == HeroKind::First || (pFirst && pFirst->IsControlled()) ||
                              m_pHeroGroup->GetControlledHeroCount() == 2;
    m_aSpeedRows[k_SprintRow].m_bEnabled =
        (m_eHeroKind == HeroKind::Companion && m_eAct == HeroAct::AssistRun) ||
        (a_bPotion && bTeamSprints && !IsDoing<HeroAct::TwisterStart, HeroAct::Twister>());
}

// The buttons of the combined spin, and those that drive it on. The second hero's are his player's only while one
// player has both.
void CKHkQ4Hero::UpdateSpinInput(bool a_bPotion)
{
    if (m_pHeroGroup->IsEventMode())
        return;
    const auto listen = [this](CKInputBlockSequential* a_pBlock, bool a_bOn)
    {
        if (a_pBlock && m_ui8HeroIndex == 1)
            a_pBlock->SetEnabled(m_ui8PlayerSlot == 0);
        if (a_pBlock && a_pBlock->IsActive() != a_bOn)
            a_bOn ? a_pBlock->Activate() : a_pBlock->Deactivate();
    };
    listen(m_pInputBlockA, a_bPotion);
    listen(m_pInputBlockB, m_eAct == HeroAct::Twister);
}

u32 CKHkQ4Hero::GetKnockOutsInARow(const CKQ4GameManager& a_rGame) const
{
    for (u32 i = 0; i < a_rGame.m_aFights.size(); ++i)
        if (m_ui8HeroIndex == (m_pHeroGroup->IsEventMode() ? a_rGame.GetCharacter(i) : i))
            return a_rGame.m_aFights[i].m_ui32Combo;
    return 0;
}

void CKHkQ4Hero::EarnPower(u32 a_ui32KnockOuts)
{
    const f32 seconds = GetNow() - m_fPowerTime;
    if (m_Flags.Has(HeroFight::Power2))
    {
        if (seconds > m_FightTuning.m_fPower2Duration)
            SetPower(0);
    }
    else if (a_ui32KnockOuts >= m_FightTuning.m_ui8Power2Charge && IsFightMoveLearned(FightMove::Power2))
    {
        SetPower(2);
        m_Flags.Clear(HeroFight::HadPower);
    }
    else if (m_Flags.Has(HeroFight::Power1) && seconds > m_FightTuning.m_fPower1Duration)
        SetPower(0);
    else if (a_ui32KnockOuts >= m_FightTuning.m_ui8Power1Charge && IsFightMoveLearned(FightMove::Power1))
        SetPower(1);
}

void CKHkQ4Hero::SetPower(u32 a_ui32Level)
{
    m_fPowerTime = a_ui32Level != 0 ? GetNow() : k_fNoTime;
    m_Flags.Set(HeroFight::Power1, a_ui32Level == 1);
    m_Flags.Set(HeroFight::Power2, a_ui32Level == 2);
}
