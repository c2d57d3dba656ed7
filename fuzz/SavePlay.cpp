#include "fuzz/SavePlay.h"

#include "core/CKFileManager.h"
#include "engine/CKGameState.h"
#include "engine/CKLoadingManager.h"
#include "engine/CKSavingManager.h"
#include "fuzz/Archive.h"
#include "fuzz/Play.h"
#include "tests/support/EngineBox.h"
#include "tests/support/SaveSlots.h"
#include "tests/support/SavedProgress.h"

#include <iostream>

namespace
{
constexpr i32 k_i32SlotInUse = 0;

void Demand(bool a_bTrue, const char* a_szWhat)
{
    if (a_bTrue)
        return;
    std::cerr << a_szWhat << '\n';
    std::abort();
}
} // namespace

SavePlay::SavePlay(EngineBox& a_rEngine, const std::filesystem::path& a_rData) : m_rEngine(a_rEngine)
{
    static AgreeingBox s_Box;
    Pages().m_pFileManager->SetDataRoot(a_rData.string());
    Demand(Pages().m_pLoadingManager->LoadGameFile() == 1, "There is no game in FUZZ_DATA.");
    m_pGame = CKQ4GameManager::Get();
    m_pGame->StartGame();
    Pages().m_pManager2d->m_pMessageBox = &s_Box;
    RunFrames(4);
    Pages().m_pManager2d->m_pMessageBox = &s_Box; // the level has brought its own
    m_pGame->RequestPhase(CKCommonGameManager::k_FrontEnd);
    RunFrames(8);
}

std::vector<u8> SavePlay::MakeSave() const
{
    for (const i32 i32Slot : {0, 1})
    {
        SavedProgress::Set(u32(i32Slot) + 5);
        Demand(RunSaveSlot(CKSaveSlotJob::k_Save, i32Slot) == CKSaveResult::Done, "The game can't be saved.");
    }
    Bytes aBytes = ReadBytes(GetSavePath(m_rEngine));
    aBytes.resize(CKSaveFile::GetLevelStatesOffset(1) + CKSaveFile::k_i32LevelStateSize);
    return aBytes;
}

void SavePlay::Play(std::span<const u8> a_aSave) const
{
    const std::filesystem::path path = GetSavePath(m_rEngine);
    std::filesystem::remove_all(path.parent_path());
    WriteBytes(path, a_aSave);
    std::filesystem::resize_file(path, CKSaveFile::k_i32Size);

    m_pGame->m_SavedGames.ResetSaveState();
    m_pGame->m_SavedGames.CheckDevice();
    RunFrames(1);
    const Slots aBefore = LoadSlots();
    ShowPages();
    Save(aBefore);
}

void SavePlay::RunFrames(u32 a_ui32Count) const
{
    for (u32 i = 0; i < a_ui32Count; ++i)
        m_rEngine.StepFrame(1.0 / 8.0);
}

SavePlay::Slots SavePlay::LoadSlots() const
{
    Slots aSlots;
    for (i32 i = k_i32SlotInUse + i32(aSlots.size()); i-- > k_i32SlotInUse;) // the one in use comes last
    {
        CKPlayerBase& rPlayer = *m_pGame->GetProfilePlayer(i);
        if (RunSaveSlot(CKSaveSlotJob::k_Load, i) != CKSaveResult::Done || !rPlayer.m_bUsed)
            continue;
        m_pGame->m_LevelStates.Restore();
        for (CKBaseObject* pObject :
             {static_cast<CKBaseObject*>(&rPlayer), static_cast<CKBaseObject*>(rPlayer.m_pProfileData)})
        {
            const Bytes aBody = Pages().m_pSavingManager->WriteBody(*pObject, CKLoadContext::Profile);
            aSlots[u32(i)].insert(aSlots[u32(i)].end(), aBody.begin(), aBody.end());
        }
    }
    return aSlots;
}

void SavePlay::ShowPages() const
{
    for (const u8 ui8Page :
         {Screen::k_LoadSave, Screen::k_Story, Screen::k_Statistic, Screen::k_Skill, Screen::k_Bonus,
          Screen::k_PostCard, Screen::k_Chapter, Screen::k_Record, Screen::k_RecordInfo, Screen::k_VarnithChar,
          Screen::k_VarnithTest, Screen::k_OptionOutGamePC, Screen::k_OptionKeyboardConfigOutGamePC, Screen::k_Main_PC})
    {
        m_pGame->RequestScreen(ui8Page);
        RunFrames(2);
    }
}

void SavePlay::Save(const Slots& a_raBefore) const
{
    const std::filesystem::path path = GetSavePath(m_rEngine);
    const Bytes aFile = ReadBytes(path);
    const bool bReadable = RunSaveSlot(CKSaveSlotJob::k_Load, k_i32SlotInUse) == CKSaveResult::Done;
    {
        const SlotTaker taker;
        m_pGame->SetFlag(CKQ4GameManager::k_StoryGame, true);
        Demand(m_pGame->m_SavedGames.Save() == CKSaveResult::Done, "The game can't be saved any more.");
    }
    const Slots aAfter = LoadSlots();
    Demand(!aAfter[k_i32SlotInUse].empty(), "What was saved can't be loaded.");
    if (!bReadable)
        return Demand(aFile[CKSaveFile::k_i32ProfileFlagOffset] == 0 ||
                          ReadBytes(std::filesystem::path(path) += ".old1") == aFile,
                      "A file that can't be read is lost.");
    for (u32 i = k_i32SlotInUse + 1; i < aAfter.size(); ++i)
        Demand(aAfter[i] == a_raBefore[i], "Another slot has changed.");
}
