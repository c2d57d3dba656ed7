#pragma once

// The save file without its page and without a player.

#include "core/CKYellowPages.h"
#include "engine/CKGameManagerBase.h"
#include "game/CKQ4GameManager.h"
#include "game/GameText.h"
#include "render/CKGraphic.h"
#include "render/CRenderer.h"
#include "ui/CManager2d.h"

#include <utility>

// Says yes to everything.
class AgreeingBox : public CFlashMessageBox2d
{
public:
    bool CanAsk() const override { return true; }
    Answer ShowLocMessage(const CKLocText*, Type a_eType, Answer, Condition, f32) override
    {
        return a_eType == k_YesNo ? k_Yes : k_Ok;
    }
};

// Says yes, but may be without a friend.
class FriendBox : public AgreeingBox
{
public:
    Answer ShowLocMessage(const CKLocText* a_pText, Type a_eType, Answer a_ePreselected, Condition a_pCondition,
                          f32 a_fSeconds) override
    {
        if (!m_bFriendComes && a_pText && a_pText == CKQ4GameManager::Get()->GetText(GameText::AskFriend))
            return k_No;
        return AgreeingBox::ShowLocMessage(a_pText, a_eType, a_ePreselected, a_pCondition, a_fSeconds);
    }

    bool m_bFriendComes = false;
};

// Takes the first slot as soon as he is asked for one, which is in the middle of a frame.
class SlotTaker : public CGraphicSubManagerBase
{
public:
    SlotTaker() { GetRenderer().AddUpdateManager(*this); }
    ~SlotTaker() override { GetRenderer().RemoveUpdateManager(*this); }
    void Update(const CKTimer&) override
    {
        if (CKQ4GameManager* pGame = CKQ4GameManager::Get())
            pGame->m_i32ChosenSaveSlot = 0;
    }

private:
    static CRenderer& GetRenderer() { return *Pages().m_pGraphic->m_pRenderer; }
};

inline CKSaveResult RunSaveSlot(CKSaveSlotJob::Operation a_eOperation, i32 a_i32Slot)
{
    AgreeingBox box;
    CFlashMessageBox2d* pBefore = std::exchange(Pages().m_pManager2d->m_pMessageBox, &box);
    if (a_eOperation == CKSaveSlotJob::k_Save)
        Pages().m_pGameManager->m_LevelStates.Store();
    CKSavedGames& rSavedGames = Pages().m_pGameManager->m_SavedGames;
    rSavedGames.m_i32ProfileSlot = a_i32Slot;
    CKSaveSlotJob job = {.m_eOperation = a_eOperation,
                         .m_bOptions = true,
                         .m_bProfiles = true,
                         .m_i32Slot = a_i32Slot,
                         .m_bQuiet = true};
    RunSaveSlotMachine(job);
    rSavedGames.m_i32ProfileSlot = CKSavedGames::k_i32NoSlot;
    Pages().m_pManager2d->m_pMessageBox = pBefore;
    return job.m_eResult;
}
