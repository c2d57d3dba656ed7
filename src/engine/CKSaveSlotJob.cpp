#include "engine/CKSaveSlotJob.h"

#include "core/CKFileManager.h"
#include "core/CKMemoryStream.h"
#include "core/CKSaveDevice.h"
#include "core/CKYellowPages.h"
#include "engine/CKGameLoop.h"
#include "engine/CKGameManagerBase.h"
#include "engine/CKLoadingManager.h"
#include "engine/CKPlayerBase.h"
#include "engine/CKSaveDialog.h"
#include "engine/CKSavingManager.h"
#include "engine/CLocManager.h"

#include <algorithm>
#include <functional>
#include <list>
#include <utility>

using namespace CKSaveFile;
static_assert(k_i32Size == 384'018);

namespace
{
constexpr u32 k_ui32NeededSpace = (k_i32Size + 1023) / 1024; // KiB

void PublishNeededSpace()
{
    Pages().m_pLocManager->SetValueByName("TRC_MC_NEED_FREE_SPACE", (k_ui32NeededSpace + 9) / 10 * 10);
}

bool IsEmpty(std::span<const u8> a_aBytes)
{
    return std::ranges::all_of(a_aBytes, [](u8 a_ui8Byte) { return a_ui8Byte == 0; });
}

// A block of the file while it is in memory.
struct Block
{
    Block(CKLoadContext a_eKind, i32 a_i32FlagOffset, i32 a_i32Size)
        : m_eKind(a_eKind), m_i32FlagOffset(a_i32FlagOffset), m_aBytes(u32(a_i32Size))
    {
        m_Buffer.Attach(m_aBytes.data(), a_i32Size);
        m_Stream.Open(m_Buffer, CKStreamAccess::Update);
    }

    // Options have no seal but their records: one wrong value shall not cost the others.
    bool Fill()
    {
        const auto pSave = IsOfOptions() ? &CKSavingManager::Save : &CKSavingManager::SaveSealed;
        return (Pages().m_pSavingManager->*pSave)(m_Stream, m_eKind, m_Buffer.GetSize()) == 1;
    }
    bool IsOfOptions() const { return m_eKind == CKLoadContext::Options; }

    const CKLoadContext m_eKind;
    const i32 m_i32FlagOffset;
    std::vector<u8> m_aBytes;
    CKGrowBuffer m_Buffer;
    CKMemoryStream m_Stream;
};

class SaveSlotMachine
{
public:
    explicit SaveSlotMachine(CKSaveSlotJob& a_rJob) : m_rJob(a_rJob) {}
    void Run();

private:
    enum Step : u8
    {
        k_Start,
        k_Open,
        k_Prepare,
        k_Transfer,
        k_Apply,
        k_Success,
        k_Error,
        k_Finish,
        k_NoStep,
    };

    // Each answers the next one.
    Step SaveSlotStepStart();
    Step SaveSlotStepOpen();
    Step SaveSlotStepPrepare();
    Step SaveSlotStepTransfer();
    Step SaveSlotStepApply();
    Step SaveSlotStepSuccess();
    Step SaveSlotStepError();
    Step SaveSlotStepFinish();

    Step OpenForLoad(bool a_bExists);
    Step OpenForSave(bool a_bExists);
    Step OpenFile(CKStreamAccess a_eAccess);
    bool MayCreate() const;
    CKSaveText GetSaveQuestion() const;
    CKSaveText ReadFile(); // these answer the problem
    CKSaveText WriteFile();
    bool Read(i32 a_i32Offset, std::span<u8> a_aBytes);
    bool Write(i32 a_i32Offset, std::span<const u8> a_aBytes);
    CKSaveText ApplyLoadedData();
    bool HasWholeLevels() const;
    void ClassifyTransferError();

    Step Fail(CKSaveText a_eProblem);
    Step Cancel();
    bool IsSaving() const { return m_rJob.m_eOperation == CKSaveSlotJob::k_Save; }
    bool HasSlot() const { return m_rJob.m_i32Slot != CKSaveSlotJob::k_i32NoSlot; }
    bool LacksSpace() const { return m_rDevice.GetFreeSpace() < k_ui32NeededSpace; }
    CKSaveText GetTransferError() const { return IsSaving() ? CKSaveText::WriteError : CKSaveText::ReadError; }
    CKSaveText ForJob(CKSaveText a_eLoad, CKSaveText a_eSave, CKSaveText a_eErase) const;

    CKSaveSlotJob& m_rJob;
    CKSaveDevice& m_rDevice = *Pages().m_pFileManager->m_pSaveDevice;
    CKGameManagerBase& m_rGameManager = *Pages().m_pGameManager;
    const CKSaveDialog m_Dialog;
    CKStream* m_pFileStream = nullptr;
    std::list<Block> m_Blocks;
    std::vector<u8> m_aLevelStates; // that were read
    CKSaveText m_eProblem = CKSaveText::None;
};

void SaveSlotMachine::Run()
{
    using Self = SaveSlotMachine;
    static constexpr Step (Self::*k_aSteps[])() = {
        &Self::SaveSlotStepStart, &Self::SaveSlotStepOpen,    &Self::SaveSlotStepPrepare, &Self::SaveSlotStepTransfer,
        &Self::SaveSlotStepApply, &Self::SaveSlotStepSuccess, &Self::SaveSlotStepError,   &Self::SaveSlotStepFinish};
    for (Step eStep = k_Start; eStep != k_NoStep;)
        eStep = std::invoke(k_aSteps[eStep], this);
}

SaveSlotMachine::Step SaveSlotMachine::SaveSlotStepStart()
{
    m_rJob.m_eResult = CKSaveResult::Unfinished;
    if (m_rJob.m_bCheckOnly)
    {
        m_rJob.m_bQuiet = true;
        PublishNeededSpace();
    }
    return k_Open;
}

SaveSlotMachine::Step SaveSlotMachine::SaveSlotStepOpen()
{
    const bool bExists = m_rDevice.ReadFileId(m_rJob.m_FileId);
    if (!bExists && m_rDevice.HasFile()) // it mustn't be taken for none and replaced
        return Fail(GetTransferError());
    if (!bExists)
        m_rJob.m_FileId.MakeFromClock();
    return IsSaving() ? OpenForSave(bExists) : OpenForLoad(bExists);
}

SaveSlotMachine::Step SaveSlotMachine::OpenForLoad(bool a_bExists)
{
    if (!a_bExists)
        return Fail(m_rJob.m_bCheckOnly && LacksSpace() ? CKSaveText::NoSpaceAtStart : CKSaveText::NoData);
    if (m_rJob.m_bCheckOnly)
        m_Dialog.ShowNotice(CKSaveText::ReadingOptions);
    if (!m_rJob.m_bQuiet)
    {
        if (!m_Dialog.Allows(CKSaveText::AskLoad))
            return Cancel();
        m_Dialog.ShowNotice(CKSaveText::Loading);
    }
    return OpenFile(CKStreamAccess::Read);
}

SaveSlotMachine::Step SaveSlotMachine::OpenForSave(bool a_bExists)
{
    if (LacksSpace()) // also with a file: the new one is written beside it
    {
        PublishNeededSpace();
        return Fail(CKSaveText::NoSpace);
    }
    if (!a_bExists && !MayCreate())
        return k_Error;
    if (a_bExists && !m_rJob.m_bQuiet && !m_Dialog.Allows(GetSaveQuestion()))
        return Cancel();

    Pages().m_pGameLoop->m_bQuitAllowed = false;
    if (!a_bExists || !m_rJob.m_bQuiet)
        m_Dialog.ShowNotice(m_rJob.m_bErase ? CKSaveText::Erasing : CKSaveText::Saving);
    if (!m_rDevice.IsWritable() || !m_rDevice.CreateFolders() || (m_rJob.m_bKeepOldFile && !m_rDevice.KeepCopy()))
        return Fail(CKSaveText::WriteError);
    return OpenFile(a_bExists ? CKStreamAccess::Update : CKStreamAccess::Write);
}

// Whoever closes the window hasn't said no, and what is saved in passing would be lost with it.
bool SaveSlotMachine::MayCreate() const
{
    return m_Dialog.Allows(CKSaveText::AskCreate) || (m_rJob.m_bQuiet && Pages().m_pGameLoop->IsQuitting());
}

CKSaveText SaveSlotMachine::GetSaveQuestion() const
{
    if (m_rJob.m_bOptions && !m_rJob.m_bProfiles)
        return CKSaveText::AskSaveOptions;
    if (HasSlot() && m_rGameManager.GetProfilePlayer(m_rJob.m_i32Slot)->m_bUsed)
        return CKSaveText::AskOverwrite;
    return m_rJob.m_bErase ? CKSaveText::AskErase : CKSaveText::AskSave;
}

SaveSlotMachine::Step SaveSlotMachine::OpenFile(CKStreamAccess a_eAccess)
{
    m_pFileStream = m_rDevice.OpenFile(a_eAccess, k_i32Size);
    return m_pFileStream && m_rDevice.BeginFileAccess(*m_pFileStream) ? k_Prepare : Fail(GetTransferError());
}

SaveSlotMachine::Step SaveSlotMachine::SaveSlotStepPrepare()
{
    if (m_rJob.m_bProfiles)
        m_Blocks.emplace_back(CKLoadContext::Profile, k_i32ProfileFlagOffset, k_i32ProfileBlockSize);
    if (m_rJob.m_bOptions)
        m_Blocks.emplace_back(CKLoadContext::Options, k_i32OptionFlagOffset, k_i32OptionBlockSize);
    if (IsSaving())
        for (Block& rBlock : m_Blocks)
            if (!rBlock.Fill())
                return k_Error;
    return k_Transfer;
}

SaveSlotMachine::Step SaveSlotMachine::SaveSlotStepTransfer()
{
    if (const CKSaveText eProblem = IsSaving() ? WriteFile() : ReadFile(); eProblem != CKSaveText::None)
        return Fail(eProblem);
    if (!m_rDevice.EndFileAccess(*m_pFileStream) || m_rDevice.CloseFile(std::exchange(m_pFileStream, nullptr)) != 0)
        return Fail(GetTransferError());
    m_Dialog.EndNotice();
    Pages().m_pGameLoop->m_bQuitAllowed = true;
    return k_Apply;
}

CKSaveText SaveSlotMachine::ReadFile()
{
    for (Block& rBlock : m_Blocks)
    {
        u8 ui8Written = 0;
        if (!Read(rBlock.m_i32FlagOffset, {&ui8Written, 1}) || !Read(rBlock.m_i32FlagOffset + 1, rBlock.m_aBytes))
            return CKSaveText::ReadError;
        const bool bThere = ui8Written != 0 || !IsEmpty(rBlock.m_aBytes);
        if (!bThere && (!rBlock.IsOfOptions() || !m_rJob.m_bProfiles))
            return CKSaveText::NoData;
    }
    if (!HasSlot())
        return CKSaveText::None;
    m_aLevelStates.resize(k_i32LevelStatesSize);
    return Read(GetLevelStatesOffset(m_rJob.m_i32Slot), m_aLevelStates) ? CKSaveText::None : CKSaveText::ReadError;
}

CKSaveText SaveSlotMachine::WriteFile()
{
    constexpr u8 k_aWritten[] = {1};
    bool bGood = m_pFileStream->Write(&m_rJob.m_FileId, sizeof(CKUniqueId)) == sizeof(CKUniqueId);
    for (const Block& rBlock : m_Blocks)
        bGood =
            bGood && Write(rBlock.m_i32FlagOffset, k_aWritten) && Write(rBlock.m_i32FlagOffset + 1, rBlock.m_aBytes);
    if (HasSlot())
        bGood = bGood && Write(GetLevelStatesOffset(m_rJob.m_i32Slot), m_rGameManager.m_LevelStates.GetBytes());
    return bGood ? CKSaveText::None : CKSaveText::WriteError;
}

// What a cut file lacks reads as zeros. The blocks' checksums tell what is whole.
bool SaveSlotMachine::Read(i32 a_i32Offset, std::span<u8> a_aBytes)
{
    const i32 i32There = std::clamp(m_pFileStream->GetSize() - a_i32Offset, 0, static_cast<i32>(a_aBytes.size()));
    std::ranges::fill(a_aBytes, u8(0));
    return i32There == 0 ||
           (m_pFileStream->Seek(a_i32Offset) == 0 && m_pFileStream->Read(a_aBytes.data(), i32There) == i32There);
}

bool SaveSlotMachine::Write(i32 a_i32Offset, std::span<const u8> a_aBytes)
{
    const i32 i32Size = static_cast<i32>(a_aBytes.size());
    return m_pFileStream->Seek(a_i32Offset) == 0 && m_pFileStream->Write(a_aBytes.data(), i32Size) == i32Size;
}

SaveSlotMachine::Step SaveSlotMachine::SaveSlotStepApply()
{
    if (!IsSaving())
        if (const CKSaveText eProblem = ApplyLoadedData(); eProblem != CKSaveText::None)
            return Fail(eProblem);
    if (!m_rJob.m_bQuiet)
        m_Dialog.Tell(ForJob(CKSaveText::Loaded, CKSaveText::Saved, CKSaveText::Erased));
    return k_Success;
}

// Options that can't be read don't lock profiles away.
CKSaveText SaveSlotMachine::ApplyLoadedData()
{
    CKLoadingManager& rLoading = *Pages().m_pLoadingManager;
    for (Block& rBlock : m_Blocks)
    {
        const bool bRead = rLoading.LoadFromStream(rBlock.m_Stream, rBlock.m_eKind, rBlock.m_Buffer.GetSize()) == 1;
        if (rBlock.IsOfOptions())
            m_rJob.m_bOptionsLost = !bRead || rLoading.HasLostOptions();
        if (!bRead && (!rBlock.IsOfOptions() || !m_rJob.m_bProfiles))
            return rLoading.CheckSaveData(rBlock.m_aBytes, rBlock.m_eKind) == CKSaveFit::Damaged
                       ? CKSaveText::Damaged
                       : CKSaveText::OtherVersion;
        if (rBlock.IsOfOptions() && m_rJob.m_bOptionsLost && !m_rJob.m_bQuiet)
            m_Dialog.Tell(CKSaveText::OptionsCut);
    }
    if (!HasSlot())
        return CKSaveText::None;
    m_rGameManager.m_LevelStates.SetBytes(m_aLevelStates);
    if (!HasWholeLevels())
        m_Dialog.Tell(CKSaveText::LevelsCut);
    return CKSaveText::None;
}

// Else one of them starts afresh when somebody comes there.
bool SaveSlotMachine::HasWholeLevels() const
{
    const u32 ui32Stored = m_rGameManager.GetProfilePlayer(m_rJob.m_i32Slot)->m_ui32StoredLevels;
    for (u32 i = 0; i < u32(k_i32LevelCount); ++i)
    {
        const u32 ui32Place = i * k_i32LevelStateSize;
        const std::span aState = std::span(m_aLevelStates).subspan(ui32Place, k_i32LevelStateSize);
        if (ui32Stored >> i & 1 &&
            (IsEmpty(aState) || Pages().m_pLoadingManager->CheckSaveData(aState, CKLoadContext::LevelState,
                                                                         ui32Place) == CKSaveFit::Damaged))
            return false;
    }
    return true;
}

SaveSlotMachine::Step SaveSlotMachine::SaveSlotStepSuccess()
{
    m_rJob.m_eResult = CKSaveResult::Done;
    return k_Finish;
}

SaveSlotMachine::Step SaveSlotMachine::SaveSlotStepError()
{
    m_rDevice.DiscardFile(std::exchange(m_pFileStream, nullptr));
    Pages().m_pGameLoop->m_bQuitAllowed = true;
    m_Dialog.EndNotice();

    bool bTell = !m_rJob.m_bCheckOnly;
    switch (m_eProblem)
    {
    case CKSaveText::NoSpace:
    case CKSaveText::NoSpaceAtStart:
        m_rJob.m_eResult = CKSaveResult::NoSpace;
        break;
    case CKSaveText::NoData:
        m_rJob.m_eResult = CKSaveResult::NoData;
        bTell = bTell && !m_rJob.m_bSaveProbe;
        break;
    case CKSaveText::Damaged:
    case CKSaveText::OtherVersion:
        bTell = bTell && !m_rJob.m_bSaveProbe;
        break;
    case CKSaveText::ReadError:
    case CKSaveText::WriteError:
        ClassifyTransferError();
        break;
    default:
        bTell = false;
    }
    if (bTell)
        m_Dialog.Tell(m_eProblem);
    return k_Finish;
}

void SaveSlotMachine::ClassifyTransferError()
{
    const bool bProbe = m_rJob.m_bLoadProbe || m_rJob.m_bSaveProbe;
    m_rJob.m_eResult = bProbe ? CKSaveResult::ProbeFailed : CKSaveResult::Failed;
    if (bProbe)
    {
        m_Dialog.Close();
        m_eProblem = CKSaveText::ProbeFailed;
    }
    else if (m_rJob.m_bErase)
        m_eProblem = CKSaveText::EraseError;
}

SaveSlotMachine::Step SaveSlotMachine::SaveSlotStepFinish()
{
    if (m_rJob.m_eResult == CKSaveResult::Done || m_rJob.m_bQuiet || !m_rJob.m_bAskRetry)
        return k_NoStep;
    const bool bRetry =
        m_Dialog.WantsRetry(ForJob(CKSaveText::AskGiveUpLoad, CKSaveText::AskGiveUpSave, CKSaveText::AskGiveUpErase));
    m_rJob.m_eResult = bRetry ? CKSaveResult::TryAgain : CKSaveResult::Cancelled;
    return k_NoStep;
}

SaveSlotMachine::Step SaveSlotMachine::Fail(CKSaveText a_eProblem)
{
    m_eProblem = a_eProblem;
    return k_Error;
}

SaveSlotMachine::Step SaveSlotMachine::Cancel()
{
    m_rJob.m_eResult = CKSaveResult::Cancelled;
    return k_Error;
}

CKSaveText SaveSlotMachine::ForJob(CKSaveText a_eLoad, CKSaveText a_eSave, CKSaveText a_eErase) const
{
    if (!IsSaving())
        return a_eLoad;
    return m_rJob.m_bErase ? a_eErase : a_eSave;
}
} // namespace

CKSaveResult RunSaveSlotMachine(CKSaveSlotJob& a_rJob)
{
    SaveSlotMachine(a_rJob).Run();
    return a_rJob.m_eResult;
}
