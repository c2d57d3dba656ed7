// The page of save slots, as the save and load sequences use it, and where the player gets to when they have ended.

#include "core/CKClock.h"
#include "core/CKYellowPages.h"
#include "engine/CKGameLoop.h"
#include "game/CKQ4GameManager.h"
#include "game/GameText.h"
#include "game/menus/CKQ4MenuLoadSave.h"
#include "render/CKVideoPlayerBase.h"
#include "ui/CManager2d.h"

CKQ4MenuLoadSave* CKQ4GameManager::GetSlotPage() const
{
    return CastTo<CKQ4MenuLoadSave>(GetMenu(Screen::k_LoadSave));
}

void CKQ4GameManager::RequestSaveIfAllowed(bool a_bAutomatic, bool a_bQuiet)
{
    using Box = CFlashMessageBox2d;
    if (IsStoryGame())
        m_SavedGames.RequestSave(a_bQuiet);
    else if (!a_bAutomatic)
        Pages().m_pManager2d->m_pMessageBox->ShowLocMessage(GetText(GameText::NothingIsSaved), Box::k_OneButton,
                                                            Box::k_Ok);
}

void CKQ4GameManager::LeadTo(u8 a_ui8Screen)
{
    CKMenuInterfaceBase* pPage = GetMenu(GetScreen());
    if (!pPage)
        RequestScreen(a_ui8Screen);
    else if (pPage->IsClosing() || GetScreen() != a_ui8Screen)
        pPage->CloseAndGoTo(a_ui8Screen);
}

void CKQ4GameManager::OpenProfileSelection(ProfileMode)
{
    m_i32ChosenSaveSlot = CKSavedGames::k_i32NoSlot;
    CKQ4MenuLoadSave* pPage = GetSlotPage();
    if (!pPage)
        return;
    pPage->m_bErase = pPage->m_bMark = pPage->m_bBack = false;
    if (GetScreen() == Screen::k_LoadSave) // the player chooses again
        pPage->Step(CKStatePhase::Enter, Screen::k_LoadSave);
    else
        LeadTo(Screen::k_LoadSave);
}

// A level without the page has no slots to choose from.
bool CKQ4GameManager::RunProfileSelection(ProfileMode, ProfileChoice& a_rChoice)
{
    const CKQ4MenuLoadSave* pPage = GetSlotPage();
    if (!pPage)
        return false;
    m_Screens.Update(true);
    if (GetScreen() != Screen::k_LoadSave)
    {
        const CKMenuInterfaceBase* pBefore = GetMenu(GetScreen());
        return pBefore && pBefore->IsClosing();
    }
    if (pPage->m_bBack)
        m_i32ChosenSaveSlot = CKSavedGames::k_i32NoSlot;
    a_rChoice.m_i32Slot = m_i32ChosenSaveSlot;
    a_rChoice.m_eAction = pPage->m_bMark    ? ProfileChoice::k_Mark
                          : pPage->m_bErase ? ProfileChoice::k_Erase
                                            : ProfileChoice::k_Choose;
    return m_i32ChosenSaveSlot == CKSavedGames::k_i32NoSlot && !pPage->m_bBack;
}

// In the front end it stays until the result is known.
void CKQ4GameManager::CloseProfileSelection(ProfileMode)
{
    if (GetPhase() == k_FrontEnd || GetScreen() != Screen::k_LoadSave)
        return;
    constexpr f32 k_fLongest = 2.0f; // seconds, for whatever its movie does
    GetSlotPage()->RequestClose();
    for (f32 time = 0.0f; GetScreen() == Screen::k_LoadSave && Pages().m_pGameLoop->RunBlockedFrame();)
    {
        time += Pages().m_pClock->GetTimer().m_afFrameTime[CKTimer::k_RealTime];
        if (time > k_fLongest)
            RequestScreen(Screen::k_InPlay);
        m_Screens.Update(true);
    }
}

void CKQ4GameManager::FreezeIfPlaying()
{
    if (GetPhase() == k_Play)
        FreezeWorld();
}

void CKQ4GameManager::OnAfterSave(CKSaveResult)
{
    // A game that couldn't be saved, or needn't be, is played all the same.
    const bool bBackedOut = GetScreen() == Screen::k_LoadSave && m_i32ChosenSaveSlot == CKSavedGames::k_i32NoSlot;
    EndSaveSequence(bBackedOut                          ? Screen::k_Main_PC
                    : GetScreen() == Screen::k_PostCard ? Screen::k_Bonus
                                                        : Screen::k_Story);
}

void CKQ4GameManager::OnAfterLoad(CKSaveResult a_eResult)
{
    EndSaveSequence(a_eResult == CKSaveResult::Done ? Screen::k_Story : Screen::k_Main_PC);
}

// Whatever came of it, the world goes on.
void CKQ4GameManager::EndSaveSequence(u8 a_ui8FrontPage)
{
    if (GetPhase() == k_FrontEnd)
        LeadTo(a_ui8FrontPage);
    else if (GetPhase() == k_Play)
    {
        if (m_pCurrentVideo)
            m_pCurrentVideo->Stop();
        UnfreezeWorld();
    }
}
