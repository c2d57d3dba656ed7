#include "game/manager/StoryTurns.h"

#include "contests/CKHkVarnithGameBase.h"
#include "core/CKYellowPages.h"
#include "engine/CKLocText.h"
#include "engine/CKLocTextAccessor.h"
#include "game/CKQ4GameManager.h"
#include "game/GameText.h"
#include "input/CKInput.h"

#include <span>

std::optional<u32> StoryTurns::Get(const CKQ4GameManager& a_rGame)
{
    if (!a_rGame.HasSecondPlayer() || !a_rGame.m_EventWay.IsOfStory())
        return std::nullopt;
    return a_rGame.m_EventWay.GetHero(0) == k_ui8Joss ? 0 : 1;
}

void StoryTurns::Pass(CKQ4GameManager& a_rGame)
{
    CKEventWay& rWay = a_rGame.m_EventWay;
    if (Get(a_rGame))
        rWay.SetHeroes(rWay.GetHero(0) == k_ui8Joss ? k_ui8Orla : k_ui8Joss, rWay.GetHero(1));
}

// What is pressed most in this contest.
static std::span<const GameAction::Id> GetKeys(u8 a_ui8Event)
{
    using enum GameAction::Id;
    using Contest = CKHkVarnithGameBase;
    static constexpr GameAction::Id k_aeMove[] = {k_Up, k_Left, k_Down, k_Right}, k_aeSteer[] = {k_Left, k_Right},
                                    k_aeRun[] = {k_Hit}, k_aePull[] = {k_Jump, k_Hit, k_Grab, k_Special};
    switch (a_ui8Event)
    {
    case Contest::k_Jump:
    case Contest::k_Race:
    case Contest::k_Javelin:
        return k_aeRun;
    case Contest::k_Rope:
        return k_aePull;
    case Contest::k_Chariots:
        return k_aeSteer;
    default:
        return k_aeMove;
    }
}

std::u16string StoryTurns::Describe(const CKQ4GameManager& a_rGame)
{
    const std::optional<u32> turn = Get(a_rGame);
    const CKLocTextAccessor* pNames = a_rGame.m_pCharacterNames;
    const CKLocText* pName = pNames ? pNames->GetText(a_rGame.GetHeroNumber(0)) : nullptr;
    if (!turn || !pName)
        return {};
    const CKInput& rInput = *Pages().m_pInput;
    std::u16string sWho = std::u16string(pName->GetText()) + u": ";
    for (const GameAction::Id eKey : GetKeys(a_rGame.m_EventWay.GetEvent()))
        sWho += rInput.GetGlyph(rInput.GetControl(eKey, *turn), 0);
    return sWho;
}

std::u16string StoryTurns::Announce(const CKQ4GameManager& a_rGame)
{
    const CKLocText* pYourTurn = a_rGame.GetText(GameText::YourTurn);
    const std::u16string sWho = Describe(a_rGame);
    return pYourTurn && !sWho.empty() ? pYourTurn->m_sText + u" " + sWho : sWho;
}
