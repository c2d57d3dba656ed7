#include "tools/soak/Friends.h"

#include "camera/CKSrvCamera.h"
#include "core/CKAngles.h"
#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "engine/CKCoreManager.h"
#include "engine/CKGroupRoot.h"
#include "engine/app/CKAppConfig.h"
#include "events/CKDetectorBase.h"
#include "game/CKQ4GameManager.h"
#include "game/CKScreens.h"
#include "game/menus/CKQ4MenuMain_PC.h"
#include "game/menus/CKQ4MenuPauseStory.h"
#include "game/menus/CKQ4MenuStory.h"
#include "game/menus/events/CKQ4MenuPauseVarnith.h"
#include "game/menus/events/CKQ4MenuVarnithMode.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHeroAccess.h"
#include "input/CKInput.h"
#include "levelobjects/CKHkHeroActivator.h"
#include "render/CMultiGeometry.h"
#include "render/CNode.h"
#include "ui/CManager2d.h"
#include "ui/menu/CKMenuInterfaceBase.h"
#include "world/CKSrvPathFinding.h"

#include <algorithm>
#include <cstdarg>
#include <span>
#include <typeinfo>

static bool IsAsked()
{
    return Pages().m_pManager2d->m_pMessageBox->IsShowing();
}

void Friends::Act(f32 a_fSeconds)
{
    m_fTime += a_fSeconds;
    ReleaseDue(a_fSeconds);
    CKQ4GameManager* pGame = CKQ4GameManager::Get();
    if (!pGame || pGame->m_i32NumCurrentLevel == CKGameManagerBase::k_i32NoLevel)
        return;
    constexpr f32 k_fBetweenPads = 40.0f;
    if (DrawTime(0.0f, k_fBetweenPads) < a_fSeconds)
        ChangePads();
    for (u32 player = 0; player < m_aPlayers.size(); ++player)
        if ((m_aPlayers[player].m_fPause -= a_fSeconds) <= 0.0f)
        {
            const bool bPlays = pGame->GetScreen() == Screen::k_InPlay && !IsAsked();
            bPlays ? Play(player) : Browse(player);
        }
}

void Friends::Rest()
{
    constexpr f32 k_fForLong = 1000.0f;
    ReleaseDue(k_fForLong);
}

void Friends::Note(const char* a_szFormat, ...) const
{
    std::va_list arguments;
    va_start(arguments, a_szFormat);
    std::fprintf(m_pDiary, "%8.1f level %d, page %u: ", m_fTime, Pages().m_pGameManager->m_i32NumCurrentLevel,
                 CKQ4GameManager::Get()->GetScreen());
    std::vfprintf(m_pDiary, a_szFormat, arguments);
    std::fputc('\n', m_pDiary);
    va_end(arguments);
}

// --- Hands

void Friends::Hold(u32 a_ui32Player, const CKInputControl& a_rControl, f32 a_fSeconds, f32 a_fAmount)
{
    const auto aBindings = a_rControl.GetBindingsInForce(); // a key works beside the pad
    const CKInputBinding other = aBindings[Draw(aBindings.size())];
    const Held held = {a_ui32Player, Draw(4) == 0 && other.IsBound() ? other : a_rControl.GetActiveBinding(),
                       a_fSeconds};
    Feed(held, a_fAmount);
    std::erase_if(m_aHeld,
                  [&](const Held& a_r) { return a_r.m_Binding == held.m_Binding && a_r.m_ui32Player == a_ui32Player; });
    m_aHeld.push_back(held);
}

void Friends::ReleaseDue(f32 a_fSeconds)
{
    for (Held& rHeld : m_aHeld)
        if ((rHeld.m_fLeft -= a_fSeconds) <= 0.0f)
            Feed(rHeld, 0.0f);
    std::erase_if(m_aHeld, [](const Held& a_r) { return a_r.m_fLeft <= 0.0f; });
}

void Friends::Feed(const Held& a_rHeld, f32 a_fAmount)
{
    const u16 ui16Code = a_rHeld.m_Binding.m_ui16Code;
    const i32 i32Pad = Pages().m_pInput->FindEnumeratedPad(Pages().m_pInput->GetPadGuid(a_rHeld.m_ui32Player));
    VirtualPad* pPad = u32(i32Pad) < m_apPads.size() ? m_apPads[u32(i32Pad)].get() : nullptr;
    switch (a_rHeld.m_Binding.m_eKind)
    {
    case CKInputBinding::k_Key:
        return (a_fAmount > 0.0f ? PressKey : ReleaseKey)(platform::Key(ui16Code));
    case CKInputBinding::k_MouseButton:
        return a_fAmount > 0.0f ? ClickMouse(platform::MouseButton(ui16Code)) : void();
    case CKInputBinding::k_PadButton:
        if (pPad)
            a_fAmount > 0.0f ? pPad->Press(platform::PadButton(ui16Code))
                             : pPad->Release(platform::PadButton(ui16Code));
        return;
    case CKInputBinding::k_PadHalfAxis:
        if (pPad)
            pPad->Move(platform::PadAxis(ui16Code / 2), ui16Code % 2 ? a_fAmount : -a_fAmount);
        return;
    default:
        return;
    }
}

void Friends::ChangePads()
{
    constexpr std::size_t k_MostPads = 3; // one more than there are players
    if (const std::size_t pad = Draw(k_MostPads); pad < m_apPads.size())
    {
        m_apPads.erase(m_apPads.begin() + std::ptrdiff_t(pad)); // whatever is pressed on it
        Note("pad %zu goes", pad);
    }
    else
    {
        m_apPads.push_back(
            std::make_unique<VirtualPad>(Draw(8) == 0 ? VirtualPad::Kind::Unknown : VirtualPad::Kind::Common));
        Note("a pad comes");
    }
}

// --- In pages and questions

// Buttons that lead into a level, or out of it.
static std::span<const u8> FindWaysOn(u8 a_ui8Page)
{
    using Main = CKQ4MenuMain;
    using Pause = CKQ4MenuPauseVarnith;
    static const std::pair<u8, std::vector<u8>> k_aWays[] = {
        {Screen::k_Main_PC, {Main::k_NewGame, Main::k_LoadGame, Main::k_Contests, Main::k_Chapters}},
        {Screen::k_Story, {CKQ4MenuStory::k_Alone, CKQ4MenuStory::k_TwoPlayers, CKQ4MenuStory::k_Leave}},
        {Screen::k_VarnithMode, {CKQ4MenuVarnithMode::k_GoOn}},
        {Screen::k_PauseStory,
         {CKQ4MenuPauseStory::k_Alone, CKQ4MenuPauseStory::k_TwoPlayers, CKQ4MenuPauseStory::k_Leave}},
        {Screen::k_PauseVarnith, {Pause::k_Continue, Pause::k_StartAgain, Pause::k_Leave}}};
    for (const auto& [ui8Page, aui8Buttons] : k_aWays)
        if (ui8Page == a_ui8Page)
            return aui8Buttons;
    return {};
}

// To some button, and presses it. A question has but a few.
void Friends::Browse(u32 a_ui32Player)
{
    constexpr u32 k_ui32MostSteps = 12;
    constexpr MenuAction::Id k_aeWays[] = {MenuAction::k_Up, MenuAction::k_Right, MenuAction::k_Left};
    constexpr MenuAction::Id k_aeOthers[] = {MenuAction::k_Back,   MenuAction::k_Back,     MenuAction::k_Start,
                                             MenuAction::k_Delete, MenuAction::k_Shortcut, MenuAction::k_LeftShoulder};
    const CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    const CKMenuInterfaceBase* pPage = IsAsked() ? nullptr : rGame.GetMenu(rGame.GetScreen());
    Player& rPlayer = m_aPlayers[a_ui32Player];
    rPlayer.m_fPause = DrawTime(0.08f, 0.3f);
    MenuAction::Id eAction = MenuAction::k_Validate;
    if (rPlayer.m_ui32Steps > 0 && !(pPage && pPage->m_Focus.m_aui8Focus[a_ui32Player] == rPlayer.m_ui8Button))
    {
        --rPlayer.m_ui32Steps;
        if (IsAsked() || Draw(6) == 0) // answers lie side by side
            eAction = k_aeWays[Draw(std::size(k_aeWays))];
        else
            eAction = MenuAction::k_Down;
    }
    else
    {
        rPlayer.m_ui32Steps = pPage ? k_ui32MostSteps : Draw(3);
        rPlayer.m_ui8Button = u8(pPage ? Draw(pPage->m_Widgets.size() + 1) : 0);
        if (const std::span<const u8> aui8Ways = FindWaysOn(rGame.GetScreen()); !aui8Ways.empty() && Draw(2) == 0)
            rPlayer.m_ui8Button = aui8Ways[Draw(aui8Ways.size())];
        if (Draw(8) == 0)
            eAction = k_aeOthers[Draw(std::size(k_aeOthers))];
        else if (a_ui32Player == 0 && Draw(8) == 0)
            return PointSomewhere();
        Note("player %u presses %u", a_ui32Player, eAction);
    }
    Hold(a_ui32Player, Pages().m_pInput->GetControl(eAction, a_ui32Player), 0.05f);
}

void Friends::PointSomewhere()
{
    const CKAppConfig& rConfig = *Pages().m_pAppConfig;
    const i32 x = i32(Draw(u32(rConfig.m_i32Width)));
    const i32 y = i32(Draw(u32(rConfig.m_i32Height)));
    Note("clicks at %d, %d", x, y);
    MoveMouse(*rConfig.m_hWnd, x, y, 3, 3);
    ClickMouse(platform::MouseButton::Left);
}

// --- In a level

void Friends::Play(u32 a_ui32Player)
{
    constexpr u32 k_ui32BetweenPauses = 500; // actions
    Player& rPlayer = m_aPlayers[a_ui32Player];
    rPlayer.m_fPause = DrawTime(0.1f, 0.2f);
    rPlayer.m_ui32Steps = 0;
    const CKInput& rInput = *Pages().m_pInput;
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    CKHeroAccess* pHero = nullptr;
    if (CKGrpQ4Hero* pHeroes = rGame.GetHeroGroup())
        for (CKHeroAccess* pControlled : pHeroes->GetControlledHeroes())
            if (pControlled && pControlled->GetControllingPlayer() == a_ui32Player)
                pHero = pControlled;

    if (Draw(k_ui32BetweenPauses) == 0)
    {
        Note("player %u pauses", a_ui32Player);
        return Hold(a_ui32Player, rInput.GetControl(GameAction::k_Pause, a_ui32Player), 0.05f);
    }
    if (rPlayer.m_fErrand <= 0.0f && pHero)
        ChooseErrand(rPlayer, *pHero);
    rPlayer.m_fErrand -= rPlayer.m_fPause;
    constexpr f32 k_fNear = 1.5f;
    if (rGame.GetHeroClaim(a_ui32Player).m_pObject && Draw(4) == 0)
        return Hold(a_ui32Player, rInput.GetControl(GameAction::k_Hit, a_ui32Player), 0.05f);
    const bool bThere = !pHero || DistanceVector3(pHero->GetPosition(), rPlayer.m_vGoal) < k_fNear;
    if (pHero && !bThere)
        Run(a_ui32Player, *pHero);
    if (bThere || Draw(12) == 0)
    {
        constexpr u32 k_ui32FirstButton = GameAction::k_Select;
        const auto eAction = GameAction::Id(k_ui32FirstButton + Draw(GameAction::k_CursorDown + 1 - k_ui32FirstButton));
        Hold(a_ui32Player, rInput.GetControl(eAction, a_ui32Player), Draw(3) == 0 ? DrawTime(0.1f, 1.5f) : 0.05f);
    }
}

static std::optional<CKVector3> GetPlace(const CKHkBase& a_rThing)
{
    if (const auto* pOffer = CastTo<CKHkHeroActivator>(&a_rThing); pOffer && pOffer->m_pDetector)
        return pOffer->m_pDetector->m_pShape->m_Sphere.centre;
    if (!a_rThing.m_pNode || !a_rThing.IsAwake() || IsA<CKHeroAccess>(&a_rThing))
        return std::nullopt;
    return a_rThing.m_pNode->GetWorldPosition();
}

static void CollectThings(const CKGrpBase& a_rGroup, const CKVector3& a_vHere, std::vector<CKHkBase*>& a_rapThings)
{
    constexpr f32 k_fFar = 60.0f;
    for (CKHkBase* pMember : a_rGroup.GetMemberList())
        if (const auto place = GetPlace(*pMember); place && DistanceVector3(*place, a_vHere) < k_fFar)
            a_rapThings.push_back(pMember);
    for (const CKGrpBase* pChild : a_rGroup.GetChildGroups())
        CollectThings(*pChild, a_vHere, a_rapThings);
}

// To something that is there, or just to some place.
void Friends::ChooseErrand(Player& a_rPlayer, CKHeroAccess& a_rHero)
{
    constexpr f32 k_fFar = 40.0f;
    const CKVector3 vHere = a_rHero.GetPosition();
    std::vector<CKHkBase*> apThings;
    CollectThings(*Pages().m_pCoreManager->m_pRootGroup, vHere, apThings);
    const CKHkBase* pThing = !apThings.empty() && Draw(4) > 0 ? apThings[Draw(apThings.size())] : nullptr;
    CKVector3& rvGoal = a_rPlayer.m_vGoal;
    rvGoal =
        pThing ? *GetPlace(*pThing) : vHere + CKVector3(DrawTime(-k_fFar, k_fFar), 0.0f, DrawTime(-k_fFar, k_fFar));
    if (CKSrvPathFinding* pPaths = Pages().m_pSrvPathFinding)
    {
        CKPFPosition goal;
        pPaths->NearestPointInGraph(goal, rvGoal);
        rvGoal = pThing ? rvGoal : goal.m_vPoint;
        a_rPlayer.m_ui8Path = pPaths->StartSearch(a_rHero.GetPathCell(), goal, a_rHero.GetPathAgent());
    }
    a_rPlayer.m_fErrand = DrawTime(5.0f, 25.0f);
    Note("hero %u goes from %.1f, %.1f, %.1f to %s at %.1f, %.1f, %.1f", a_rHero.GetHeroIndex(), vHere.x, vHere.y,
         vHere.z, pThing ? typeid(*pThing).name() : "a place", a_rPlayer.m_vGoal.x, a_rPlayer.m_vGoal.y,
         a_rPlayer.m_vGoal.z);
}

void Friends::Run(u32 a_ui32Player, CKHeroAccess& a_rHero)
{
    const Player& rPlayer = m_aPlayers[a_ui32Player];
    const CKVector3 vHere = a_rHero.GetPosition();
    CKVector3 vNext = rPlayer.m_vGoal;
    if (CKSrvPathFinding* pPaths = Pages().m_pSrvPathFinding;
        pPaths && pPaths->NextWaypoint(rPlayer.m_ui8Path, vNext, vHere) == CKSrvPathFinding::k_End)
        vNext = rPlayer.m_vGoal;
    CKVector3 vStick = {0.0f, 0.0f, 1.0f};
    RotateAboutY(vStick,
                 GetHeadingDelta(FlattenXZ(Pages().m_pSrvCamera->GetCameraDirection()), FlattenXZ(vNext - vHere)));

    constexpr f32 k_fLeast = 0.35f;
    const std::pair<GameAction::Id, f32> aSides[] = {{GameAction::k_Left, vStick.x},
                                                     {GameAction::k_Right, -vStick.x},
                                                     {GameAction::k_Up, vStick.z},
                                                     {GameAction::k_Down, -vStick.z}};
    for (const auto& [eSide, fAmount] : aSides)
        if (fAmount > k_fLeast)
            Hold(a_ui32Player, Pages().m_pInput->GetControl(eSide, a_ui32Player), 0.25f, fAmount);
}
