#pragma once

// One reading or writing of the save file, with the questions and messages that belong to it.

#include "core/CKUniqueId.h"

// The save file: its id, the profiles, the options, and for each profile what its levels remember. In front of each of
// the two blocks a byte tells whether it was ever written.
namespace CKSaveFile
{
constexpr i32 k_i32SlotCount = 5;
constexpr i32 k_i32LevelCount = 12;
constexpr i32 k_i32LevelStateSize = 6144;
constexpr i32 k_i32LevelStatesSize = k_i32LevelCount * k_i32LevelStateSize; // of one slot
constexpr i32 k_i32ProfileBlockSize = 12288;
constexpr i32 k_i32OptionBlockSize = 3072;

constexpr i32 k_i32ProfileFlagOffset = sizeof(CKUniqueId);
constexpr i32 k_i32OptionFlagOffset = k_i32ProfileFlagOffset + 1 + k_i32ProfileBlockSize;
constexpr i32 GetLevelStatesOffset(i32 a_i32Slot)
{
    return k_i32OptionFlagOffset + 1 + k_i32OptionBlockSize + a_i32Slot * k_i32LevelStatesSize;
}
constexpr i32 k_i32Size = GetLevelStatesOffset(k_i32SlotCount);
} // namespace CKSaveFile

enum class CKSaveResult : i32
{
    Done = 0,
    Cancelled = 1,
    NoData = 2,      // no file, or a block that was never written
    ProbeFailed = 3, // a read or write error before the real work
    NoSpace = 5,
    Failed = 7,     // a read or write error
    TryAgain = 8,   // the player wants to
    Unfinished = 9, // no file was wanted, the data don't fit their block, or what was read is refused
};

struct CKSaveSlotJob
{
    enum Operation : i32
    {
        k_Load,
        k_Save,
    };
    static constexpr i32 k_i32NoSlot = -1;

    Operation m_eOperation = k_Load;

    // What is moved:
    bool m_bOptions = false;
    bool m_bProfiles = false;
    i32 m_i32Slot = k_i32NoSlot; // whose level states
    bool m_bKeepOldFile = false; // a copy of it: it can't be read, and the save takes its place

    // What the player is asked and told:
    bool m_bErase = false;     // the save clears a profile
    bool m_bCheckOnly = false; // the check at the start: nothing
    bool m_bQuiet = false;     // only problems
    bool m_bAskRetry = false;
    bool m_bLoadProbe = false; // a look at the profiles before a load
    bool m_bSaveProbe = false; // and before a save, which doesn't mind that there are none

    // What came of it:
    CKSaveResult m_eResult = CKSaveResult::Unfinished;
    CKUniqueId m_FileId = {};    // a new one when there was no file
    bool m_bOptionsLost = false; // some can't be read any more, or all
};

// Returns when the job has ended, with its result. A job that fails changes neither the file nor the running game.
CKSaveResult RunSaveSlotMachine(CKSaveSlotJob& a_rJob);
