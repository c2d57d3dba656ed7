#include "game/menus/events/CKQ4MenuVarnithChar.h"

#include "core/CKClass.h"
#include "core/CKUtils.h"
#include "engine/CKLocTextAccessor.h"
#include "game/CKQ4GameManager.h"
#include "game/GameText.h"
#include "game/progress/CKQ4Player.h"
#include "input/CKInput.h"
#include "render/TextureIo.h"
#include "ui/widgets/CBillboard2d.h"
#include "ui/widgets/CKInterfaceButton.h"
#include "ui/widgets/CText2d.h"

#include <algorithm>

static const CKClassDescriptor<CKQ4MenuVarnithChar> s_Descriptor;

CKQ4MenuVarnithChar::CKQ4MenuVarnithChar()
    : CKClass({.m_ui8Screen = Screen::k_VarnithChar, .m_ui32BoundObjects = k_BoundCount})
{
}

void CKQ4MenuVarnithChar::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_pNobody);
    a_rIo.Reversed(m_apFadedPortraits);
    a_rIo.Reversed(m_apPortraits);
}

void CKQ4MenuVarnithChar::Unload()
{
    Super::Unload();
    m_apPortraits = m_apFadedPortraits = {};
    m_pNobody = {};
}

bool CKQ4MenuVarnithChar::IsUnlocked(u8 a_ui8Hero)
{
    return (CKQ4GameManager::Get()->GetCurrentPlayer()->m_ui16CharactersUnlocked >> a_ui8Hero & 1) != 0;
}

u8 CKQ4MenuVarnithChar::GetDefaultFocus(u32 a_ui32Player) const
{
    return std::min<u8>(CKQ4GameManager::Get()->GetHeroNumber(a_ui32Player), k_ui8HeroCount - 1);
}

void CKQ4MenuVarnithChar::Update(CKStatePhase a_ePhase, u8 a_ui8Other)
{
    if (a_ePhase == CKStatePhase::Enter)
        return Enter();
    if (a_ePhase == CKStatePhase::Leave)
        return Leave(a_ui8Other);
    if (CWidget2dBase* pPrompt = GetBoundObject<CWidget2dBase>(k_Prompt))
        pPrompt->Hide();
    if (IsClosing())
        return;
    for (u32 player = k_ui32InputPlayerCount; player-- > 0;)
        UpdatePlayer(player);
    if (m_abReady[0] && (!m_bTwoPlayers || m_abReady[1]))
        GoOn();
    else
        WatchBackKey();
}

void CKQ4MenuVarnithChar::Enter()
{
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    rGame.SetPlayerActive(1, false);
    m_abReady = {};
    m_aui8Choices = {GetDefaultFocus(0), GetDefaultFocus(1)};
    m_bTwoPlayers = false;
    for (u8 hero = k_FirstHero; hero < k_ui8HeroCount; ++hero)
        if (CKInterfaceWidgetBase* pButton = GetWidget(hero))
            pButton->SetDisabled(!IsUnlocked(hero));
    UpdatePlayer(0);
    ShowPlayer(1, m_pNobody, rGame.GetText(GameText::WhoJoins));
    m_bFriendComes = rGame.Confirm(GameText::AskFriend);
}

void CKQ4MenuVarnithChar::Leave(u8 a_ui8Next)
{
    m_abReady = {};
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    rGame.SetPlayerActive(0, true);
    rGame.SetPlayerActive(1, false);
    rGame.m_Pointers.Hide();
    if (a_ui8Next == Screen::k_Main_PC)
        rGame.SetPlayerCount(1);
}

void CKQ4MenuVarnithChar::ShowPlayer(u32 a_ui32Player, const gfx::Ref<gfx::Texture>& a_rpPortrait,
                                     const CKLocText* a_pName) const
{
    if (CBillboard2d* pPortrait = GetBoundObject<CBillboard2d>(k_Portrait + a_ui32Player))
        pPortrait->SetTexture(a_rpPortrait);
    if (CText2d* pName = GetBoundObject<CText2d>(k_Name + a_ui32Player))
        a_pName ? pName->SetLocText(a_pName) : pName->SetString({});
}

// Who is ready stays as he is.
void CKQ4MenuVarnithChar::UpdatePlayer(u32 a_ui32Player)
{
    const CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    if (!rGame.IsPlayerActive(a_ui32Player))
        return;
    const u32 ui32Other = 1 - a_ui32Player;
    const u8 ui8Hero = m_aui8Choices[a_ui32Player];
    const bool bTaken = m_abReady[ui32Other] && m_aui8Choices[ui32Other] == ui8Hero;
    const CKLocTextAccessor* pNames = rGame.m_pCharacterNames;
    ShowPlayer(a_ui32Player, (IsUnlocked(ui8Hero) && !bTaken ? m_apPortraits : m_apFadedPortraits)[ui8Hero],
               pNames ? pNames->GetText(ui8Hero) : nullptr);
    PlaceCursor(a_ui32Player);
}

void CKQ4MenuVarnithChar::PlaceCursor(u32 a_ui32Player) const
{
    CWidget2dBase* pCursor = CKQ4GameManager::Get()->m_Pointers.m_apChoiceCursors[a_ui32Player];
    const u8 ui8Focus = m_Focus.m_aui8Focus[a_ui32Player];
    const auto* pButton = ui8Focus < k_ui8HeroCount ? CastTo<CKInterfaceButton>(GetWidget(ui8Focus)) : nullptr;
    const CWidget2dBase* pPicture = pButton ? pButton->m_apPictures[CKInterfaceButton::k_MainPicture] : nullptr;
    if (!pCursor)
        return;
    if (!pPicture || !pPicture->IsDrawn())
        return pCursor->Hide();
    pCursor->SetPosition(pPicture->m_vPosition);
    pCursor->Show();
}

void CKQ4MenuVarnithChar::OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase)
{
    if (a_ePhase != k_AfterRequest || a_ui8Widget >= k_ui8HeroCount)
        return;
    const bool bFocused =
        a_ui8State == CKInterfaceButton::k_Focused || a_ui8State == CKInterfaceButton::k_FocusedDisabled;
    for (u32 player = 0; player < k_ui32InputPlayerCount; ++player)
        if (bFocused && m_Focus.m_aui8Focus[player] == a_ui8Widget && !m_abReady[player])
            m_aui8Choices[player] = a_ui8Widget;
    const u32 ui32Choosing = m_bTwoPlayers ? 1 : 0;
    if (a_ui8State == CKInterfaceButton::k_Pressed && m_Focus.m_aui8Focus[ui32Choosing] == a_ui8Widget)
        Choose(ui32Choosing);
}

void CKQ4MenuVarnithChar::Choose(u32 a_ui32Player)
{
    const u32 ui32Other = 1 - a_ui32Player;
    if (m_abReady[a_ui32Player] || (m_abReady[ui32Other] && m_aui8Choices[ui32Other] == m_aui8Choices[a_ui32Player]))
        return;
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    rGame.SetPlayerActive(a_ui32Player, false);
    if (CWidget2dBase* pPointer = rGame.m_Pointers.m_apPointers[a_ui32Player])
        pPointer->Hide();
    m_abReady[a_ui32Player] = true;
    if (m_bFriendComes && !m_bTwoPlayers)
        Join();
}

// The friend begins on the hero of the last time, or else on the first one whom he can have.
u8 CKQ4MenuVarnithChar::ProposeToFriend() const
{
    const u8 ui8Taken = m_aui8Choices[0];
    const u8 ui8Last = GetDefaultFocus(ui8Taken == GetDefaultFocus(1) ? 0 : 1);
    if (IsUnlocked(ui8Last))
        return ui8Last;
    for (u8 hero = k_FirstHero; hero < k_ui8HeroCount; ++hero)
        if (hero != ui8Taken && IsUnlocked(hero))
            return hero;
    return ui8Last;
}

void CKQ4MenuVarnithChar::Join()
{
    constexpr f32 k_fPause = 0.4f;
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    m_bTwoPlayers = true;
    rGame.SetPlayerCount(2);
    m_aui8Choices[1] = m_Focus.m_aui8Focus[1] = ProposeToFriend();
    rGame.SetPlayerActive(1, true);
    ActivateWidget(m_Focus.m_aui8Focus[1], CKInterfaceWidgetBase::k_Focus);
    Pages().m_pInput->ClearInputStates(); // the same press, and one right after it, would choose for the friend as well
    m_Focus.Lock(k_fPause);
}

u8 CKQ4MenuVarnithChar::DrawPartner(u8 a_ui8Hero)
{
    std::array<u8, k_ui8HeroCount - 1> aui8Others;
    auto end = aui8Others.begin();
    for (u8 hero = k_ui8HeroCount; hero-- > 0;)
        if (hero != a_ui8Hero && end != aui8Others.end())
            *end++ = hero;
    return aui8Others[u32(RandInt()) * (aui8Others.size() - 1) / (k_i32RandMax + 1)];
}

void CKQ4MenuVarnithChar::GoOn()
{
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    rGame.SetPlayerCount(m_bTwoPlayers ? 2 : 1);
    rGame.m_EventWay.SetHeroes(m_aui8Choices[0], m_bTwoPlayers ? m_aui8Choices[1] : DrawPartner(m_aui8Choices[0]));
    rGame.m_EventWay.ForgetStandings();
    CloseAndGoTo(Screen::k_VarnithMode);
}

// The friend may have nothing to choose with. Then the first player leads out.
void CKQ4MenuVarnithChar::WatchBackKey()
{
    if (m_abReady[0] && CKMenuFocus::IsActionDown(0, MenuAction::k_Back))
        ActivateWidget(k_Back, CKInterfaceWidgetBase::k_Press);
}
