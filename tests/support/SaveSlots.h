#pragma once

// The save file without its page and without a player.

#include "core/CKYellowPages.h"
#include "engine/CKGameManagerBase.h"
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
