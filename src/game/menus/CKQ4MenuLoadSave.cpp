#include "game/menus/CKQ4MenuLoadSave.h"

#include "core/CKClass.h"
#include "engine/CKGameState.h"
#include "engine/CKGameStructureBase.h"
#include "engine/CKLocTextAccessor.h"
#include "game/CKQ4GameManager.h"
#include "game/progress/CKQ4Player.h"
#include "input/CKInput.h"
#include "ui/movie/CKFlashUI.h"
#include "ui/widgets/CKInterfaceButton.h"
#include "ui/widgets/CText2d.h"

static const CKClassDescriptor<CKQ4MenuLoadSave> s_Descriptor;

static bool IsLoading()
{
    return CKQ4GameManager::Get()->HasFlag(CKQ4GameManager::k_LoadGame);
}

static CKQ4Player& GetPlayerOfSlot(u8 a_ui8Slot)
{
    return *static_cast<CKQ4Player*>(CKQ4GameManager::Get()->GetProfilePlayer(a_ui8Slot));
}

CKQ4MenuLoadSave::CKQ4MenuLoadSave() : CKClass({.m_ui8Screen = Screen::k_LoadSave, .m_ui32BoundObjects = k_BoundCount})
{
}

void CKQ4MenuLoadSave::Update(CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Enter)
        Enter();
    if (a_ePhase != CKStatePhase::Update)
        return;
    if (!m_bClosePending && !IsLoading())
        WatchEraseKey();
    if (m_bClosePending && !m_pFlashUI->HasFlag(CKFlashUI::k_Held))
    {
        StartClosing();
        m_bClosePending = false;
    }
    if (HasArrived(k_InClosed) && !IsClosing()) // nobody else knows where to
        GoOn();
}

// A new game needs an empty slot, loading a used one.
void CKQ4MenuLoadSave::Enter()
{
    const CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    m_bErase = m_bMark = m_bBack = m_bClosePending = false;
    const bool bLoading = IsLoading();
    const bool bNewGame = rGame.HasFlag(CKQ4GameManager::k_NewGame);
    for (u8 slot = k_FirstSlot; slot < k_Back; ++slot)
        if (CKInterfaceWidgetBase* pButton = GetWidget(slot))
            if (bNewGame || bLoading || rGame.HasFlag(CKQ4GameManager::k_SaveAnywhere))
                pButton->SetDisabled((bNewGame && GetPlayerOfSlot(slot).m_bUsed) ||
                                     (bLoading && !GetPlayerOfSlot(slot).m_bUsed));

    for (const auto& [eTitle, bShown] : {std::pair(k_LoadTitle, bLoading), {k_SaveTitle, !bLoading}})
        if (CText2d* pTitle = GetBoundObject<CText2d>(eTitle))
            bShown ? pTitle->Show() : pTitle->Hide();
    if (CText2d* pHint = GetBoundObject<CText2d>(k_Hint))
        !bLoading && pHint->m_pTextSource ? pHint->SetLocText(pHint->m_pTextSource->GetText(0)) : pHint->SetString({});
    SelectSlot(k_FirstSlot);
}

const CKQ4Player* CKQ4MenuLoadSave::GetProfile() const
{
    return m_ui8Slot != k_ui8NoSlot && GetPlayerOfSlot(m_ui8Slot).m_bUsed ? &GetPlayerOfSlot(m_ui8Slot) : nullptr;
}

void CKQ4MenuLoadSave::SelectSlot(u8 a_ui8Widget)
{
    m_ui8Slot = a_ui8Widget < k_Back ? a_ui8Widget : k_ui8NoSlot;
    const CKProfileSummary summary(*this);
    const CKQ4Player* pPlayer = GetProfile();
    if (!pPlayer)
        return summary.Clear();
    summary.Write(*pPlayer);
    summary.WritePlace(*pPlayer);
    if (const CKGameState* pState = pPlayer->m_pProfileData; pState && pState->m_pOwner)
        summary.WriteCompletion(pState->CountDoneModules(), pState->m_pOwner->CountResidentWithTarget());
}

void CKQ4MenuLoadSave::WatchEraseKey()
{
    if (!GetProfile() || Pages().m_pInput->GetControl(MenuAction::k_Delete, 0).m_ui8State != CKInputCodes::k_ui8Full)
        return;
    m_bErase = true;
    CKQ4GameManager::Get()->m_i32ChosenSaveSlot = m_ui8Slot;
}

void CKQ4MenuLoadSave::OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase)
{
    if (a_ePhase != k_AfterRequest)
        return;
    if (a_ui8State == CKInterfaceButton::k_Focused || a_ui8State == CKInterfaceButton::k_FocusedDisabled)
        SelectSlot(a_ui8Widget);
    else if (a_ui8State != CKInterfaceButton::k_Pressed)
        return;
    else if (a_ui8Widget < k_Back)
        CKQ4GameManager::Get()->m_i32ChosenSaveSlot = m_ui8Slot = a_ui8Widget;
    else
    {
        m_bBack = true;
        m_ui8Slot = k_ui8NoSlot;
    }
}

void CKQ4MenuLoadSave::RequestClose()
{
    if (CKQ4GameManager::Get()->GetPhase() == CKQ4GameManager::k_Play)
        m_bClosePending = true;
    else
        StartClosing();
}

void CKQ4MenuLoadSave::StartClosing()
{
    m_ui32Flags |= k_Deaf;
    Send(k_OutClose);
}

void CKQ4MenuLoadSave::GoOn() const
{
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    if (rGame.GetPhase() == CKQ4GameManager::k_Play)
        rGame.RequestScreen(Screen::k_InPlay);
    else
        rGame.RequestScreen(m_bBack ? Screen::k_Main_PC : Screen::k_Story);
}
