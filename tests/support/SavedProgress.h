#pragma once

// A game that has come some way, in all that a save holds: the profile, what levels remember, and the options. A number
// tells how far, so that whoever loads it sees whether everything is there.

#include "core/CKYellowPages.h"
#include "engine/CKGameLevel.h"
#include "engine/CKGameModule.h"
#include "engine/CKGameStructureBase.h"
#include "game/CKQ4GameManager.h"
#include "game/progress/CKQ4Player.h"
#include "input/CKInput.h"

#include <algorithm>
#include <cstring>

namespace SavedProgress
{
constexpr std::size_t k_LastLevel = (CKSaveFile::k_i32LevelCount - 1) * CKSaveFile::k_i32LevelStateSize;

inline std::vector<CKGameModule*> ListTasks()
{
    std::vector<CKGameModule*> apTasks;
    for (const CKGameLevel* pLevel : Pages().m_pGameManager->m_pGameStructure->m_Levels)
        for (CKGameModule* pTask : pLevel->m_Modules)
            if (pTask->IsResident())
                apTasks.push_back(pTask);
    return apTasks;
}

inline bool IsTaskDone(u32 a_ui32Number, std::size_t a_Task)
{
    return (a_ui32Number >> a_Task % 10 & 1) != 0;
}

inline void Set(u32 a_ui32Number)
{
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    CKQ4Player& rPlayer = *rGame.GetCurrentPlayer();
    rPlayer.m_fPlayTime = rPlayer.m_ui32Money = a_ui32Number;
    const std::vector<CKGameModule*> apTasks = ListTasks();
    for (std::size_t i = 0; i < apTasks.size(); ++i)
        apTasks[i]->SetDone(IsTaskDone(a_ui32Number, i));

    const std::span<const u8> aStates = rGame.m_LevelStates.GetBytes();
    std::vector<u8> aNewStates(aStates.begin(), aStates.end());
    std::memcpy(&aNewStates[k_LastLevel], &a_ui32Number, sizeof(a_ui32Number));
    rGame.m_LevelStates.SetBytes(aNewStates);

    for (u32 ui32Event = 0; ui32Event < CKQ4RecordTable::k_ui32EventCount; ++ui32Event)
        rPlayer.m_Records.SetValue(ui32Event, 0, 0, f32(a_ui32Number));
    Pages().m_pInput->GetActionMap(k_GameControls)->GetActionControl(2)->SetOwnKey(platform::Key::X);
}

// Whether the profile in use and the levels have come so far.
inline bool IsAt(u32 a_ui32Number)
{
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    const std::vector<CKGameModule*> apTasks = ListTasks();
    for (std::size_t i = 0; i < apTasks.size(); ++i)
        if (apTasks[i]->IsDone() != IsTaskDone(a_ui32Number, i))
            return false;
    return rGame.GetCurrentPlayer()->m_ui32Money == a_ui32Number &&
           std::memcmp(&rGame.m_LevelStates.GetBytes()[k_LastLevel], &a_ui32Number, sizeof(a_ui32Number)) == 0;
}

// The options are those of the last save, whichever slot it went to.
inline bool AreOptionsAt(u32 a_ui32Number)
{
    return CKQ4GameManager::Get()->GetCurrentPlayer()->m_Records.GetValue(0, 0, 0) == f32(a_ui32Number);
}
} // namespace SavedProgress
