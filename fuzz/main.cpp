// The fuzzer's entries; run.sh tells how it is used. FUZZ_TARGET names the kind of file that is damaged. With
// FUZZ_SEEDS it only writes the seeds that have such a file into that folder. FUZZ_HURRY takes the shortcuts, and
// FUZZ_WORKERS lets the engine start its threads. The target "profiles" are saves of the real game, whose data lie in
// FUZZ_DATA.

#include "fuzz/Mutator.h"
#include "fuzz/Play.h"
#include "fuzz/SavePlay.h"
#include "fuzz/Seeds.h"
#include "fuzz/Shortcuts.h"
#include "tests/support/EngineBox.h"

#include <algorithm>
#include <iostream>

static std::string_view GetTarget()
{
    const char* szTarget = std::getenv("FUZZ_TARGET");
    return szTarget ? szTarget : "all";
}

static std::string_view GetFileKind()
{
    return GetTarget() == "profiles" ? "save" : GetTarget();
}

static SavePlay* StartRealGame()
{
    const char* szData = std::getenv("FUZZ_DATA");
    return GetTarget() == "profiles" && szData ? new SavePlay(*new EngineBox(0, {32, 24}), szData) : nullptr;
}

static bool WriteSeeds(const std::filesystem::path& a_rFolder)
{
    if (const SavePlay* pRealGame = StartRealGame())
    {
        WriteBytes(a_rFolder / "profiles", Archive{{{Archive::k_szSaveName, pRealGame->MakeSave()}}}.Pack());
        return true;
    }
    bool bAny = false;
    for (const Home eHome : k_aeHomes)
        for (const auto& [sName, rWorld] : MakeSeeds(eHome))
            if (GetTarget() == "all" || std::ranges::count(rWorld.m_aFiles, GetTarget(), &Archive::File::GetKind) != 0)
            {
                WriteBytes(a_rFolder / sName, rWorld.Pack());
                bAny = true;
            }
    return bAny;
}

static std::size_t Store(const Archive& a_rWorld, u8* a_pBytes, std::size_t a_MaxSize)
{
    const std::vector<u8> aBytes = a_rWorld.Pack();
    const std::size_t size = std::min(aBytes.size(), a_MaxSize);
    std::copy_n(aBytes.begin(), size, a_pBytes);
    return size;
}

extern "C"
{
    int LLVMFuzzerInitialize(int*, char***)
    {
        if (const char* szFolder = std::getenv("FUZZ_SEEDS"))
        {
            const bool bAny = WriteSeeds(szFolder);
            if (!bAny)
                std::cerr << "There is no kind of file called " << GetTarget() << ".\n";
            std::exit(bAny ? EXIT_SUCCESS : EXIT_FAILURE);
        }
        KeepLibraries();
        if (!std::getenv("FUZZ_WORKERS"))
            DoWithoutWorkers();
        if (std::getenv("FUZZ_HURRY"))
            Hurry();
        return 0;
    }

    int LLVMFuzzerTestOneInput(const u8* a_pBytes, std::size_t a_Size)
    {
        const Archive world = Archive::Unpack({a_pBytes, a_Size});
        static const SavePlay* s_pRealGame = StartRealGame();
        if (s_pRealGame)
        {
            s_pRealGame->Play(world.m_aFiles.empty() ? std::vector<u8>() : world.m_aFiles[0].m_aBytes);
            return 0;
        }
        static EngineBox& s_rEngine = *new EngineBox(0, {32, 24});
        Play(s_rEngine, world);
        return 0;
    }

    std::size_t LLVMFuzzerCustomMutator(u8* a_pBytes, std::size_t a_Size, std::size_t a_MaxSize, u32 a_ui32Seed)
    {
        Archive world = Archive::Unpack({a_pBytes, a_Size});
        Mutator(a_ui32Seed).Mutate(world, GetFileKind());
        return Store(world, a_pBytes, a_MaxSize);
    }

    std::size_t LLVMFuzzerCustomCrossOver(const u8* a_pBytes, std::size_t a_Size, const u8* a_pOther,
                                          std::size_t a_OtherSize, u8* a_pOut, std::size_t a_MaxSize, u32 a_ui32Seed)
    {
        Archive world = Archive::Unpack({a_pBytes, a_Size});
        Mutator mutator(a_ui32Seed);
        // It is asked as often as the other one, and finds less.
        if (a_ui32Seed % 4 == 0)
            mutator.Cross(world, Archive::Unpack({a_pOther, a_OtherSize}), GetFileKind());
        else
            mutator.Mutate(world, GetFileKind());
        return Store(world, a_pOut, a_MaxSize);
    }
}
