// Requests to save and to load: the profile screen, the runs of the save-slot machine, and trying again.

#include "core/CKYellowPages.h"
#include "engine/CKGameLoop.h"
#include "engine/CKGameManagerBase.h"
#include "engine/CKLocTextAccessor.h"
#include "engine/CKPlayerBase.h"
#include "engine/CKSaveDialog.h"

#include <utility>

using enum CKSaveResult;

namespace
{
// Reads the options without a word.
CKSaveResult RunSaveCheckMachine()
{
    CKSaveSlotJob check = {.m_bOptions = true, .m_bCheckOnly = true};
    return RunSaveSlotMachine(check);
}
} // namespace

void CKGameManagerBase::RequestSave(bool a_bQuiet)
{
    SetSaveFlag(a_bQuiet);
    m_ui32RequestFlags |= k_SaveRequested;
}

void CKGameManagerBase::ResetSaveState()
{
    m_LastSave = {};
    for (CKPlayerBase* pPlayer : m_apPlayers)
        pPlayer->Reset();
    SetLevelStates({});
}

const CKLocText* CKGameManagerBase::GetAltConfirmText() const
{
    return m_pConfirmAccessor ? m_pConfirmAccessor->GetText(1) : nullptr;
}

void CKGameManagerBase::CheckSaveDevice()
{
    m_ui32RequestFlags |= k_CheckingSaveDevice;
    m_i32DeviceCheckResult = RunSaveCheckMachine();
    if (m_i32DeviceCheckResult == NoSpace)
        CKSaveDialog().TellNoSpaceAtStart();
    if (m_i32DeviceCheckResult == Done)
        ApplyCurrentOptions();
    else
    {
        m_i32SavedLanguage = k_i32NoLanguage;
        ApplyDefaultOptions(true);
    }
    m_ui32RequestFlags &= ~k_CheckingSaveDevice;
}

void CKGameManagerBase::ServeFileRequests()
{
    using Self = CKGameManagerBase;
    for (const auto& [eRequest, pProcess] : {std::pair{k_SaveRequested, &Self::ProcessSaveRequest},
                                             {k_LoadRequested, &Self::ProcessLoadRequest},
                                             {k_OptionSaveRequested, &Self::ProcessOptionSave}})
        if (m_ui32RequestFlags & eRequest)
        {
            (this->*pProcess)();
            m_ui32RequestFlags &= ~eRequest;
        }
}

void CKGameManagerBase::ProcessSaveRequest()
{
    OnBeforeSave();
    const CKSaveDialog dialog;
    CKSaveResult eResult = Cancelled;
    if (dialog.Confirm(m_pConfirmAccessor ? m_pConfirmAccessor->GetText(0) : nullptr))
        do
            eResult = RunSaveSequence(dialog);
        while (eResult != Done && eResult != Cancelled && dialog.WantsRetry(CKSaveText::AskGiveUpSave));
    OnAfterSave(eResult);
}

void CKGameManagerBase::ProcessLoadRequest()
{
    OnBeforeLoad();
    const CKSaveDialog dialog;
    CKSaveResult eResult = Cancelled;
    do
        eResult = RunLoadSequence(dialog);
    while (eResult != Done && eResult != Cancelled && eResult != NoData &&
           dialog.WantsRetry(CKSaveText::AskGiveUpLoad));
    if (eResult == Done)
        ApplyCurrentOptions();
    OnAfterLoad(eResult);
}

void CKGameManagerBase::ProcessOptionSave()
{
    OnBeforeOptionSave();
    CKSaveSlotJob save = {.m_i32Operation = CKSaveSlotJob::k_Save, .m_bOptions = true, .m_bAskRetry = true};
    while (RunSaveSlotMachine(save) == TryAgain)
        continue;
    OnAfterOptionSave(save.m_i32Result);
}

// What a save keeps in mind from one try to the next.
struct CKGameManagerBase::SaveSequence
{
    const CKSaveDialog& m_rDialog;
    SaveTarget m_Target;
    bool m_bPendingTarget = false;
    bool m_bQuiet = false;
    bool m_bScreenOpen = false;
};

CKSaveResult CKGameManagerBase::RunSaveSequence(const CKSaveDialog& a_rDialog)
{
    const bool bPending = !m_PendingSave.m_FileId.IsNull();
    SaveSequence sequence = {a_rDialog, bPending ? std::exchange(m_PendingSave, {}) : m_LastSave, bPending,
                             m_bSaveConfirmed};
    StoreLevelState();
    CKSaveResult eResult = TryAgain;
    while (eResult == TryAgain)
        eResult = TrySave(sequence);
    EndSaveSelection(sequence);
    return eResult;
}

CKSaveResult CKGameManagerBase::TrySave(SaveSequence& a_rSequence)
{
    CKSaveSlotJob probe = {.m_bProfiles = true, .m_bQuiet = true, .m_bSaveProbe = true};
    if (RunSaveSlotMachine(probe) == ProbeFailed)
    {
        if (a_rSequence.m_bScreenOpen)
            Pages().m_pGameLoop->RunBlockedFrame();
        return ProbeFailed;
    }
    if (probe.m_i32Result == NoData)
        for (i32 i = 0; i < k_i32ProfileCount; ++i)
            GetProfilePlayer(i)->m_bUsed = false;

    SaveTarget& rTarget = a_rSequence.m_Target;
    if (!rTarget.m_FileId.IsNull() && rTarget.m_FileId != probe.m_FileId)
    {
        a_rSequence.m_rDialog.Tell(CKSaveText::OtherFile);
        rTarget = m_LastSave = m_PendingSave = {};
    }
    if (rTarget.m_i32Slot != k_i32NoSlot)
        return SaveToSlot(a_rSequence, rTarget.m_i32Slot);
    return SaveToChosenSlot(a_rSequence, probe);
}

CKSaveResult CKGameManagerBase::SaveToChosenSlot(SaveSequence& a_rSequence, const CKSaveSlotJob& a_rProbe)
{
    Pages().m_pGameLoop->RunBlockedFrame();
    OpenProfileSelection(ProfileMode::Save);
    a_rSequence.m_bScreenOpen = true;
    a_rSequence.m_bQuiet = false;

    const ProfileChoice choice = WaitForProfileChoice(ProfileMode::Save);
    if (choice.m_i32Slot == k_i32NoSlot)
    {
        const bool bRetry =
            Pages().m_pGameLoop->RunBlockedFrame() && a_rSequence.m_rDialog.WantsRetry(CKSaveText::AskGiveUpSave);
        EndSaveSelection(a_rSequence);
        return bRetry ? TryAgain : Cancelled;
    }
    if (choice.m_eAction == ProfileChoice::k_Erase)
    {
        EraseProfile(choice.m_i32Slot);
        return TryAgain;
    }
    if (choice.m_eAction == ProfileChoice::k_Mark)
    {
        m_PendingSave = {a_rProbe.m_FileId, choice.m_i32Slot};
        return a_rProbe.m_i32Result;
    }
    return SaveToSlot(a_rSequence, choice.m_i32Slot);
}

CKSaveResult CKGameManagerBase::SaveToSlot(const SaveSequence& a_rSequence, i32 a_i32Slot)
{
    const CKSaveResult eResult = TransferSlot(CKSaveSlotJob::k_Save, a_i32Slot, a_rSequence.m_bQuiet);
    if (eResult == Cancelled && a_rSequence.m_bPendingTarget)
        m_LastSave = {};
    return eResult;
}

void CKGameManagerBase::EndSaveSelection(SaveSequence& a_rSequence)
{
    if (std::exchange(a_rSequence.m_bScreenOpen, false))
        CloseProfileSelection(ProfileMode::Save);
}

CKSaveResult CKGameManagerBase::RunLoadSequence(const CKSaveDialog& a_rDialog)
{
    m_PendingSave = {};
    CKSaveResult eResult = TryAgain;
    while (eResult == TryAgain)
        eResult = TryLoad(a_rDialog);
    return eResult;
}

CKSaveResult CKGameManagerBase::TryLoad(const CKSaveDialog& a_rDialog)
{
    if (!Pages().m_pGameLoop->RunBlockedFrame())
        return Cancelled;
    CKSaveSlotJob probe = {.m_bProfiles = true, .m_bQuiet = true, .m_bLoadProbe = true};
    if (RunSaveSlotMachine(probe) != Done)
    {
        m_LastSave = {};
        return probe.m_i32Result;
    }

    OpenProfileSelection(ProfileMode::Load);
    const ProfileChoice choice = WaitForProfileChoice(ProfileMode::Load);
    CloseProfileSelection(ProfileMode::Load);
    if (choice.m_i32Slot == k_i32NoSlot)
        return a_rDialog.WantsRetry(CKSaveText::AskGiveUpLoad) ? TryAgain : Cancelled;
    if (choice.m_eAction == ProfileChoice::k_Erase)
    {
        EraseProfile(choice.m_i32Slot);
        return TryAgain;
    }
    if (choice.m_eAction == ProfileChoice::k_Mark)
    {
        m_PendingSave = {probe.m_FileId, choice.m_i32Slot};
        return Done;
    }
    return TransferSlot(CKSaveSlotJob::k_Load, choice.m_i32Slot, false);
}

// No slot when the game ends meanwhile.
CKGameManagerBase::ProfileChoice CKGameManagerBase::WaitForProfileChoice(ProfileMode a_eMode)
{
    ProfileChoice choice;
    for (bool bChoosing = true; bChoosing;)
    {
        bChoosing = RunProfileSelection(a_eMode, choice);
        if (!Pages().m_pGameLoop->RunBlockedFrame() && bChoosing)
            return {};
    }
    return choice.m_i32Slot >= 0 && choice.m_i32Slot < k_i32ProfileCount ? choice : ProfileChoice();
}

// m_i32ProfileSlot is set for this run alone: any reading of the profiles would replace the running game with it.
CKSaveResult CKGameManagerBase::TransferSlot(CKSaveSlotJob::Operation a_eOperation, i32 a_i32Slot, bool a_bQuiet)
{
    CKSaveSlotJob job = {.m_i32Operation = a_eOperation,
                         .m_bOptions = true,
                         .m_bProfiles = true,
                         .m_i32Slot = a_i32Slot,
                         .m_bQuiet = a_bQuiet,
                         .m_bAskRetry = true};
    m_i32ProfileSlot = a_i32Slot;
    if (RunSaveSlotMachine(job) == Done)
        m_LastSave = {job.m_FileId, a_i32Slot};
    m_i32ProfileSlot = k_i32NoSlot;
    return job.m_i32Result;
}

void CKGameManagerBase::EraseProfile(i32 a_i32Slot)
{
    GetProfilePlayer(a_i32Slot)->m_bUsed = false;
    CKSaveSlotJob erase = {.m_i32Operation = CKSaveSlotJob::k_Save, .m_bProfiles = true, .m_bErase = true};
    RunSaveSlotMachine(erase);
}
