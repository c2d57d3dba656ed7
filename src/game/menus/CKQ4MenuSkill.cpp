#include "game/menus/CKQ4MenuSkill.h"

#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "engine/CKLocTextAccessor.h"
#include "game/CKQ4GameManager.h"
#include "game/menus/PageParts.h"
#include "game/progress/CKQ4Player.h"
#include "render/CKVideoSegment.h"
#include "ui/widgets/CKInterfaceButton.h"
#include "ui/widgets/CKInterfaceScrollingMenu.h"
#include "ui/widgets/CText2d.h"

#include <algorithm>

static const CKClassDescriptor<CKQ4MenuSkill> s_Descriptor;

CKQ4MenuSkill::CKQ4MenuSkill() : CKClass({.m_ui8Screen = Screen::k_Skill, .m_ui32BoundObjects = k_BoundCount}) {}

void CKQ4MenuSkill::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_aui32Prices, m_pTexts);
}

CKQ4MenuSkill::Offer CKQ4MenuSkill::GetOffer(u8 a_ui8Move) const
{
    const auto soldMove = std::ranges::find(k_aui8SoldMoves, a_ui8Move);
    const CKQ4Player& rPlayer = *CKQ4GameManager::Get()->GetCurrentPlayer();
    const auto hasBit = [&](u16 a_ui16Moves) { return (a_ui16Moves >> (soldMove - k_aui8SoldMoves.begin()) & 1) != 0; };
    if (soldMove == k_aui8SoldMoves.end() || hasBit(rPlayer.m_ui16MovesLearned))
        return {};
    const u32 ui32Price = m_aui32Prices[a_ui8Move];
    return {!hasBit(rPlayer.m_ui16MovesOffered) ? k_NotOffered
            : rPlayer.m_ui32Money < ui32Price   ? k_TooExpensive
                                                : k_ForSale,
            ui32Price};
}

void CKQ4MenuSkill::Update(CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Enter)
        Enter();
    else if (a_ePhase == CKStatePhase::Leave)
        ResumeCurrentVideo();
    else if (const i32 i32Move = GetFocusedMove(); i32Move != m_i32Shown && !IsClosing())
        ShowMove(i32Move);
}

void CKQ4MenuSkill::Enter()
{
    PauseCurrentVideo();
    WriteLine(*this, k_Money, CKQ4GameManager::Get()->GetMoney());
    if (CText2d* pHint = GetBoundObject<CText2d>(k_Hint))
        pHint->Show();
    if (const auto* pMoves = CastTo<CKInterfaceScrollingMenu>(GetWidget(k_Moves)))
        for (u8 move = 0; move < std::min<std::size_t>(pMoves->m_aItems.size(), k_ui8MoveCount); ++move)
        {
            const Status eStatus = GetOffer(move).m_eStatus;
            pMoves->m_aItems[move]->SetDisabled(eStatus == k_NotOffered || eStatus == k_TooExpensive);
        }
    ShowMove(GetFocusedMove());
}

// None, while an arrow of the list or the way back has the focus.
i32 CKQ4MenuSkill::GetFocusedMove() const
{
    const auto* pMoves = CastTo<CKInterfaceScrollingMenu>(GetWidget(k_Moves));
    const CKInterfaceWidgetBase* pMove = pMoves ? pMoves->GetItem(pMoves->GetFocusedItem()) : nullptr;
    const bool bFocused = pMove && pMove->m_ui8State != CKInterfaceWidgetBase::k_ui8NoState &&
                          pMove->m_ui8State >= CKInterfaceButton::k_Focused;
    return bFocused ? std::min<i32>(pMoves->GetFocusedItem(), k_ui8MoveCount - 1) : k_i32NoMove;
}

// The move's own button starts its film, and says what the move does.
void CKQ4MenuSkill::ShowMove(i32 a_i32Move)
{
    m_i32Shown = a_i32Move;
    if (a_i32Move != k_i32NoMove)
    {
        const Offer offer = GetOffer(static_cast<u8>(a_i32Move));
        WriteLine(*this, k_Status, m_pTexts, offer.m_eStatus);
        return WriteLine(*this, k_Price, offer.m_ui32Cost);
    }
    ClearLine(*this, k_Status);
    ClearLine(*this, k_Price);
    const auto* pMoves = CastTo<CKInterfaceScrollingMenu>(GetWidget(k_Moves));
    const bool bOnArrow = pMoves && pMoves->GetFocusedItem() == CKInterfaceScrollingMenu::k_i32NoItem;
    if (CText2d* pHint = GetBoundObject<CText2d>(k_Hint); pHint && bOnArrow)
        pHint->SetString({});
    const auto* pBack = CastTo<CKInterfaceButton>(GetWidget(k_Back));
    if (!pBack)
        return;
    for (const CKWidgetActions::Film& rFilm : pBack->m_aStates[CKInterfaceButton::k_Focused].m_Actions.m_aFilms)
        if (rFilm.m_pSegment)
            rFilm.m_pSegment->Play();
}

void CKQ4MenuSkill::OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase)
{
    if (a_ui8Widget != k_Back || a_ui8State != CKInterfaceButton::k_Pressed || a_ePhase != k_AfterRequest)
        return;
    const CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    if (rGame.GetPhase() == CKQ4GameManager::k_FrontEnd)
        CloseAndGoTo(Screen::k_Story);
    else
        CloseAndGoTo(rGame.IsInEventMode() ? Screen::k_PauseVarnith : Screen::k_PauseStory);
}
