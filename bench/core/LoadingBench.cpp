// A level of 100,000 objects and 50 MB against what memory allows: reading the file's bytes and copying them once.

#include "core/CKClass.h"
#include "core/CKFileManager.h"
#include "core/CKLoadingManager.h"
#include "core/CKWorldWriter.h"

#include <benchmark/benchmark.h>

#include <filesystem>
#include <memory>

namespace
{
template <u32 ClassId>
class CPiece : public CKClass<CPiece<ClassId>, CKBaseObject, 12, ClassId>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override
    {
        a_rIo.Fields(m_Place, m_ui32Flags, m_fSpeed, m_apNeighbours, m_afValues);
        a_rIo.template Counted<u32>(m_aPath);
    }

    CKMatrix m_Place;
    u32 m_ui32Flags = ClassId;
    f32 m_fSpeed = 1.0f;
    std::array<CKBaseObject*, 8> m_apNeighbours = {};
    std::array<f32, 64> m_afValues = {};
    std::vector<CKVector3> m_aPath = std::vector<CKVector3>(12);
};
const CKClassDescriptor<CPiece<1001>> s_Piece1;
const CKClassDescriptor<CPiece<1002>> s_Piece2;
const CKClassDescriptor<CPiece<1003>> s_Piece3;
const CKClassDescriptor<CPiece<1004>> s_Piece4;

struct World
{
    World()
    {
        std::filesystem::create_directories(m_Folder);
        Pages().m_pFileManager->SetDataRoot(m_Folder.string());
        std::vector<CPiece<1001>> a1(25000);
        std::vector<CPiece<1002>> a2(25000);
        std::vector<CPiece<1003>> a3(25000);
        std::vector<CPiece<1004>> a4(25000);
        CKWorldWriter::Level level;
        for (std::size_t i = 0; i < a2.size(); ++i)
            for (CKBaseObject* pObject : {static_cast<CKBaseObject*>(&a1[i]), static_cast<CKBaseObject*>(&a2[i]),
                                          static_cast<CKBaseObject*>(&a3[i]), static_cast<CKBaseObject*>(&a4[i])})
                level.m_apObjects.push_back(pObject);
        u32 ui32Random = 1;
        const auto link = [&](auto& a_raPieces)
        {
            for (auto& rPiece : a_raPieces)
                for (CKBaseObject*& rpNeighbour : rPiece.m_apNeighbours)
                    rpNeighbour = level.m_apObjects[(ui32Random = ui32Random * 1664525 + 1013904223) % 100000];
        };
        link(a1);
        link(a2);
        link(a3);
        link(a4);
        CKWorldWriter(m_Folder).WriteLevel(1, level);
    }
    ~World() { std::filesystem::remove_all(m_Folder); }

    const std::filesystem::path m_Folder = std::filesystem::temp_directory_path() / "LoadingBench";
};

void LoadLevel(benchmark::State& a_rState)
{
    const World world;
    CKLoadingManager loader;
    for (auto _ : a_rState)
    {
        loader.ImportKLevel(1);
        a_rState.PauseTiming();
        loader.UnloadAll();
        a_rState.ResumeTiming();
    }
}
BENCHMARK(LoadLevel)->Unit(benchmark::kMillisecond);

void ReadAndCopyBytes(benchmark::State& a_rState)
{
    const World world;
    for (auto _ : a_rState)
    {
        std::vector<u8> aBytes;
        Pages().m_pFileManager->ReadWholeFile("LVL001\\LVL01.KWN", aBytes);
        const std::unique_ptr<u8[]> pCopy(new u8[aBytes.size()]);
        std::memcpy(pCopy.get(), aBytes.data(), aBytes.size());
        benchmark::DoNotOptimize(pCopy.get());
        a_rState.counters["bytes"] = static_cast<double>(aBytes.size());
    }
}
BENCHMARK(ReadAndCopyBytes)->Unit(benchmark::kMillisecond);
} // namespace
