#include "engine/CKSavedGames.h"

#include "core/CKFileManager.h"
#include "core/CKSaveDevice.h"
#include "core/CKYellowPages.h"
#include "engine/CKGameLoop.h"
#include "engine/CKGameManagerBase.h"
#include "engine/CKPlayerBase.h"
#include "engine/CKSaveDialog.h"

#include <utility>

using enum CKSaveResult;

void CKSavedGames::RequestSave(bool a_bQuiet)
{
    m_bSaveConfirmed = a_bQuiet && m_rGame.m_Options.m_Current.m_bQuietSave;
    m_bSaveRequested = true;
}

void CKSavedGames::RequestOptionSave(bool a_bQuiet)
{
    m_bQuietOptionSave = a_bQuiet && (m_bQuietOptionSave || !m_bOptionSaveRequested);
    m_bOptionSaveRequested = true;
}

void CKSavedGames::ClearRequests()
{
    m_bSaveRequested = m_bLoadRequested = m_bOptionSaveRequested = false;
}

void CKSavedGames::ResetSaveState()
{
    m_LastSave = {};
    m_KnownFile = {};
    for (CKPlayerBase* pPlayer : m_rGame.m_apPlayers)
        pPlayer->Reset();
    m_rGame.m_LevelStates.SetBytes({});
}

void CKSavedGames::CheckDevice()
{
    m_bCheckingDevice = true;
    CKSaveSlotJob check = {.m_bOptions = true, .m_bCheckOnly = true};
    m_eDeviceCheckResult = Run(check);
    if (m_eDeviceCheckResult == NoSpace)
        CKSaveDialog().TellNoSpaceAtStart();
    if (m_bOptionsLost)
        CKSaveDialog().Tell(CKSaveText::OptionsCut);
    if (m_eDeviceCheckResult == Done)
        m_rGame.m_Options.ApplyCurrent();
    else
    {
        m_rGame.m_Options.m_i32SavedLanguage = CKOptionsEditor::k_i32NoLanguage;
        m_rGame.m_Options.ApplyDefaults(true);
    }
    m_bCheckingDevice = false;
}

void CKSavedGames::ServeRequests()
{
    if (m_bSaveRequested)
        Save();
    m_bSaveRequested = false;
    if (m_bLoadRequested)
        Load();
    m_bLoadRequested = false;
    if (m_bOptionSaveRequested)
        SaveOptions(m_bQuietOptionSave);
    m_bOptionSaveRequested = false;
}

CKSaveResult CKSavedGames::Save()
{
    m_rGame.OnBeforeSave();
    const CKSaveDialog dialog;
    CKSaveResult eResult = Cancelled;
    if (dialog.Confirm(m_rGame.GetConfirmText()))
        do
            eResult = RunSaveSequence(dialog);
        while (eResult != Done && eResult != Cancelled && dialog.WantsRetry(CKSaveText::AskGiveUpSave));
    m_rGame.OnAfterSave(eResult);
    return eResult;
}

CKSaveResult CKSavedGames::Load()
{
    m_rGame.OnBeforeLoad();
    const CKSaveDialog dialog;
    CKSaveResult eResult = Cancelled;
    do
        eResult = RunLoadSequence(dialog);
    while (eResult != Done && eResult != Cancelled && eResult != NoData && eResult != Unfinished &&
           dialog.WantsRetry(CKSaveText::AskGiveUpLoad));
    if (eResult == Done)
        m_rGame.m_Options.ApplyCurrent();
    m_rGame.OnAfterLoad(eResult);
    return eResult;
}

CKSaveResult CKSavedGames::SaveOptions(bool a_bQuiet)
{
    if (a_bQuiet && m_bNoFileWanted && !Pages().m_pFileManager->m_pSaveDevice->HasFile())
        return Unfinished;
    m_rGame.OnBeforeOptionSave();
    CKSaveSlotJob save = {
        .m_eOperation = CKSaveSlotJob::k_Save, .m_bOptions = true, .m_bQuiet = a_bQuiet, .m_bAskRetry = true};
    while (Run(save) == TryAgain)
        continue;
    if (a_bQuiet)
        m_bOptionsNewer = save.m_eResult != Done;
    m_bNoFileWanted = save.m_eResult == Unfinished;
    m_rGame.OnAfterOptionSave(save.m_eResult);
    return save.m_eResult;
}

CKSaveResult CKSavedGames::Run(CKSaveSlotJob& a_rJob)
{
    const bool bWritesOptions = a_rJob.m_eOperation == CKSaveSlotJob::k_Save && a_rJob.m_bOptions;
    a_rJob.m_bKeepOldFile |= bWritesOptions && m_bOptionsLost;
    if (RunSaveSlotMachine(a_rJob) == Done && a_rJob.m_bProfiles)
        m_KnownFile = a_rJob.m_FileId;
    if (a_rJob.m_bOptionsLost)
        m_bOptionsLost = true;
    else if (bWritesOptions && a_rJob.m_eResult == Done)
        m_bOptionsLost = m_bOptionsNewer = false;
    return a_rJob.m_eResult;
}

// What a save keeps in mind from one try to the next.
struct CKSavedGames::SaveSequence
{
    const CKSaveDialog& m_rDialog;
    Target m_Target;
    bool m_bPendingTarget = false;
    bool m_bQuiet = false;
    bool m_bScreenOpen = false;
    bool m_bReplacesUnreadable = false; // what the file holds, and the player knows
};

CKSaveResult CKSavedGames::RunSaveSequence(const CKSaveDialog& a_rDialog)
{
    const bool bPending = !m_PendingSave.m_FileId.IsNull();
    SaveSequence sequence = {a_rDialog, bPending ? std::exchange(m_PendingSave, {}) : m_LastSave, bPending,
                             m_bSaveConfirmed};
    if (!m_rGame.m_LevelStates.Store()) // the profile and the other levels are worth saving
        a_rDialog.Tell(CKSaveText::LevelTooLarge);
    CKSaveResult eResult = TryAgain;
    while (eResult == TryAgain)
        eResult = TrySave(sequence);
    EndSaveSelection(sequence);
    return eResult;
}

CKSaveResult CKSavedGames::TrySave(SaveSequence& a_rSequence)
{
    CKSaveSlotJob probe = {.m_bProfiles = true, .m_bQuiet = true, .m_bSaveProbe = true};
    if (Run(probe) == ProbeFailed)
    {
        if (a_rSequence.m_bScreenOpen)
            Pages().m_pGameLoop->RunBlockedFrame();
        return ProbeFailed;
    }
    bool& rbReplaces = a_rSequence.m_bReplacesUnreadable;
    rbReplaces =
        probe.m_eResult == Unfinished && (rbReplaces || a_rSequence.m_rDialog.Allows(CKSaveText::AskReplaceUnreadable));
    if (probe.m_eResult == Unfinished && !rbReplaces)
        return Cancelled;
    if (probe.m_eResult == NoData || (rbReplaces && probe.m_FileId != m_KnownFile))
        for (i32 i = 0; i < CKSaveFile::k_i32SlotCount; ++i)
            m_rGame.GetProfilePlayer(i)->m_bUsed = false;

    Target& rTarget = a_rSequence.m_Target;
    if (!rTarget.m_FileId.IsNull() && rTarget.m_FileId != probe.m_FileId)
    {
        a_rSequence.m_rDialog.Tell(CKSaveText::OtherFile);
        rTarget = m_LastSave = m_PendingSave = {};
    }
    if (rTarget.m_i32Slot != k_i32NoSlot)
        return SaveToSlot(a_rSequence, rTarget.m_i32Slot);
    return SaveToChosenSlot(a_rSequence, probe);
}

CKSaveResult CKSavedGames::SaveToChosenSlot(SaveSequence& a_rSequence, const CKSaveSlotJob& a_rProbe)
{
    Pages().m_pGameLoop->RunBlockedFrame();
    m_rGame.OpenProfileSelection(Mode::Save);
    a_rSequence.m_bScreenOpen = true;
    a_rSequence.m_bQuiet = false;

    const Choice choice = WaitForProfileChoice(Mode::Save);
    if (choice.m_i32Slot == k_i32NoSlot)
    {
        const bool bRetry =
            Pages().m_pGameLoop->RunBlockedFrame() && a_rSequence.m_rDialog.WantsRetry(CKSaveText::AskGiveUpSave);
        EndSaveSelection(a_rSequence);
        return bRetry ? TryAgain : Cancelled;
    }
    if (choice.m_eAction == Choice::k_Erase)
    {
        EraseProfile(choice.m_i32Slot);
        return TryAgain;
    }
    if (choice.m_eAction == Choice::k_Mark)
    {
        m_PendingSave = {a_rProbe.m_FileId, choice.m_i32Slot};
        return a_rProbe.m_eResult;
    }
    return SaveToSlot(a_rSequence, choice.m_i32Slot);
}

CKSaveResult CKSavedGames::SaveToSlot(const SaveSequence& a_rSequence, i32 a_i32Slot)
{
    const CKSaveResult eResult = TransferSlot({.m_eOperation = CKSaveSlotJob::k_Save,
                                               .m_i32Slot = a_i32Slot,
                                               .m_bKeepOldFile = a_rSequence.m_bReplacesUnreadable,
                                               .m_bQuiet = a_rSequence.m_bQuiet});
    if (eResult == Cancelled && a_rSequence.m_bPendingTarget)
        m_LastSave = {};
    return eResult;
}

void CKSavedGames::EndSaveSelection(SaveSequence& a_rSequence)
{
    if (std::exchange(a_rSequence.m_bScreenOpen, false))
        m_rGame.CloseProfileSelection(Mode::Save);
}

CKSaveResult CKSavedGames::RunLoadSequence(const CKSaveDialog& a_rDialog)
{
    m_PendingSave = {};
    CKSaveResult eResult = TryAgain;
    while (eResult == TryAgain)
        eResult = TryLoad(a_rDialog);
    return eResult;
}

CKSaveResult CKSavedGames::TryLoad(const CKSaveDialog& a_rDialog)
{
    if (!Pages().m_pGameLoop->RunBlockedFrame())
        return Cancelled;
    CKSaveSlotJob probe = {.m_bProfiles = true, .m_bQuiet = true, .m_bLoadProbe = true};
    if (Run(probe) != Done)
    {
        m_LastSave = {};
        return probe.m_eResult;
    }

    m_rGame.OpenProfileSelection(Mode::Load);
    const Choice choice = WaitForProfileChoice(Mode::Load);
    m_rGame.CloseProfileSelection(Mode::Load);
    if (choice.m_i32Slot == k_i32NoSlot)
        return a_rDialog.WantsRetry(CKSaveText::AskGiveUpLoad) ? TryAgain : Cancelled;
    if (choice.m_eAction == Choice::k_Erase)
    {
        EraseProfile(choice.m_i32Slot);
        return TryAgain;
    }
    if (choice.m_eAction == Choice::k_Mark)
    {
        m_PendingSave = {probe.m_FileId, choice.m_i32Slot};
        return Done;
    }
    return TransferSlot({.m_i32Slot = choice.m_i32Slot});
}

// No slot when the game ends meanwhile.
CKSavedGames::Choice CKSavedGames::WaitForProfileChoice(Mode a_eMode)
{
    Choice choice;
    for (bool bChoosing = true; bChoosing;)
    {
        bChoosing = m_rGame.RunProfileSelection(a_eMode, choice);
        if (!Pages().m_pGameLoop->RunBlockedFrame() && bChoosing)
            return {};
    }
    return choice.m_i32Slot >= 0 && choice.m_i32Slot < CKSaveFile::k_i32SlotCount ? choice : Choice();
}

// m_i32ProfileSlot is set for this run alone: any reading of the profiles would replace the running game with it.
CKSaveResult CKSavedGames::TransferSlot(CKSaveSlotJob a_Job)
{
    a_Job.m_bProfiles = a_Job.m_bAskRetry = true;
    a_Job.m_bOptions = a_Job.m_eOperation == CKSaveSlotJob::k_Save || !m_bOptionsNewer;
    m_i32ProfileSlot = a_Job.m_i32Slot;
    if (Run(a_Job) == Done)
        m_LastSave = {a_Job.m_FileId, a_Job.m_i32Slot};
    m_i32ProfileSlot = k_i32NoSlot;
    return a_Job.m_eResult;
}

void CKSavedGames::EraseProfile(i32 a_i32Slot)
{
    m_rGame.GetProfilePlayer(a_i32Slot)->m_bUsed = false;
    CKSaveSlotJob erase = {.m_eOperation = CKSaveSlotJob::k_Save, .m_bProfiles = true, .m_bErase = true};
    Run(erase);
}
