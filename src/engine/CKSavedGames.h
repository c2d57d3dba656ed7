#pragma once

// The requests to save and to load: questions, the screen of save slots, and trying again. The next frame serves them,
// and lasts until the player has answered everything.

#include "engine/CKSaveSlotJob.h"

class CKGameManagerBase;
class CKSaveDialog;

class CKSavedGames
{
public:
    static constexpr i32 k_i32NoSlot = CKSaveSlotJob::k_i32NoSlot;

    // A slot of a certain save file.
    struct Target
    {
        CKUniqueId m_FileId;
        i32 m_i32Slot = k_i32NoSlot;
    };
    enum class Mode : u8
    {
        Save,
        Load,
    };
    struct Choice
    {
        enum Action : i32
        {
            k_Choose,
            k_Erase,
            k_Mark, // the next save goes there
        };
        i32 m_i32Slot = k_i32NoSlot; // none: the player has backed out
        Action m_eAction = k_Choose;
    };

    explicit CKSavedGames(CKGameManagerBase& a_rGame) : m_rGame(a_rGame) {}

    void CheckDevice();    // once, in the first level: applies the saved options, or else the defaults
    void ResetSaveState(); // for a new game

    void RequestSave(bool a_bQuiet); // quiet only into a slot that is known, and if the options allow it
    void RequestLoad() { m_bLoadRequested = true; }
    void RequestOptionSave(bool a_bQuiet = false);                           // quiet: only problems are told
    bool HasRequest() const { return m_bSaveRequested || m_bLoadRequested; } // levels don't change before it is served
    void ClearRequests();
    void ServeRequests();

    // What the requests do.
    CKSaveResult Save();
    CKSaveResult Load();
    CKSaveResult SaveOptions(bool a_bQuiet = false);

    i32 m_i32ProfileSlot = k_i32NoSlot; // being saved or loaded
    Target m_LastSave;                  // or load: further saves go there without the profile screen
    Target m_PendingSave;               // goes before that, once
    bool m_bSaveConfirmed = false;      // the requested save may be quiet
    bool m_bCheckingDevice = false;     // no message box may show meanwhile
    CKSaveResult m_eDeviceCheckResult = CKSaveResult::Unfinished;

private:
    struct SaveSequence;

    CKSaveResult Run(CKSaveSlotJob& a_rJob);
    CKSaveResult RunSaveSequence(const CKSaveDialog& a_rDialog);
    CKSaveResult TrySave(SaveSequence& a_rSequence);
    CKSaveResult SaveToChosenSlot(SaveSequence& a_rSequence, const CKSaveSlotJob& a_rProbe);
    CKSaveResult SaveToSlot(const SaveSequence& a_rSequence, i32 a_i32Slot);
    void EndSaveSelection(SaveSequence& a_rSequence);
    CKSaveResult RunLoadSequence(const CKSaveDialog& a_rDialog);
    CKSaveResult TryLoad(const CKSaveDialog& a_rDialog);
    Choice WaitForProfileChoice(Mode a_eMode);
    CKSaveResult TransferSlot(CKSaveSlotJob a_Job);
    void EraseProfile(i32 a_i32Slot);

    CKGameManagerBase& m_rGame;
    CKUniqueId m_KnownFile;       // the one whose profiles are in memory
    bool m_bOptionsLost = false;  // of the file: a copy of it is kept before they are written over
    bool m_bOptionsNewer = false; // than the file's, which nobody could write
    bool m_bNoFileWanted = false; // the player was asked: what is saved in passing doesn't ask again
    bool m_bSaveRequested = false;
    bool m_bLoadRequested = false;
    bool m_bOptionSaveRequested = false;
    bool m_bQuietOptionSave = false;
};
