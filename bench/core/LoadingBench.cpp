// Levels of 50 MB against what memory allows: reading the file's bytes and copying them once. Pictures are left out;
// decoding them is another matter.

#include "authoring/CKWorldWriter.h"
#include "authoring/Scenery.h"
#include "bench/Ratio.h"
#include "core/CKClass.h"
#include "core/CKFileManager.h"
#include "engine/CKLoadingManager.h"
#include "engine/CKWorldFiles.h"
#include "render/CSGRootNode.h"
#include "tests/support/TempFolder.h"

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

// 100,000 of four classes, each of which refers to eight others anywhere.
void WriteSmallObjects(CKWorldWriter& a_rWriter)
{
    constexpr std::size_t k_OfEach = 25000;
    std::vector<CPiece<1001>> a1(k_OfEach);
    std::vector<CPiece<1002>> a2(k_OfEach);
    std::vector<CPiece<1003>> a3(k_OfEach);
    std::vector<CPiece<1004>> a4(k_OfEach);
    CKWorldWriter::Objects apAll;
    for (std::size_t i = 0; i < k_OfEach; ++i)
        apAll.insert(apAll.end(), {&a1[i], &a2[i], &a3[i], &a4[i]});
    u32 ui32Random = 1;
    for (std::size_t i = 0; i < k_OfEach; ++i)
        for (auto* papNeighbours :
             {&a1[i].m_apNeighbours, &a2[i].m_apNeighbours, &a3[i].m_apNeighbours, &a4[i].m_apNeighbours})
            for (CKBaseObject*& rpNeighbour : *papNeighbours)
                rpNeighbour = apAll[(ui32Random = ui32Random * 1664525 + 1013904223) % apAll.size()];
    a_rWriter.WriteLevel(1, {apAll});
}

// Nodes that have a mesh of 200 triangles each.
void WriteScenery(CKWorldWriter& a_rWriter)
{
    Scenery scenery;
    auto* pRoot = scenery.New<CSGRootNode>();
    ShapeBuilder shape;
    for (u32 i = 0; i < 20; ++i)
        shape.AddBlock({f32(i), 0, 0}, {f32(i) + 0.5f, 1, 1}, 1.0f);
    for (u32 i = 0; i < 3200; ++i)
        scenery.AddGeometry(*scenery.AddNode(*pRoot, {0, 0, f32(i)}), shape);
    a_rWriter.WriteLevel(1, {{pRoot}});
}

void LoadLevel(benchmark::State& a_rState, void (*a_pWrite)(CKWorldWriter&))
{
    const TempFolder data("LoadingBench");
    CKFileManager& rFiles = *Pages().m_pFileManager;
    rFiles.SetDataRoot(data.m_Path.string());
    CKWorldWriter writer(data.m_Path);
    a_pWrite(writer);

    CKLoadingManager loader;
    const auto load = [&]
    {
        const f64 fSeconds = MeasureSeconds([&] { loader.ImportKLevel(1); });
        loader.UnloadAll();
        return fSeconds;
    };
    const auto readAndCopy = [&]
    {
        std::vector<u8> aBytes;
        rFiles.ReadWholeFile(GetLevelFileName(1), aBytes);
        const std::vector<u8> aCopy = aBytes;
        benchmark::DoNotOptimize(aCopy.data());
        a_rState.counters["bytes"] = static_cast<f64>(aCopy.size());
    };
    MeasureRatio(a_rState, 3.0, load, readAndCopy);
}
BENCHMARK_CAPTURE(LoadLevel, SmallObjects, WriteSmallObjects)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(LoadLevel, Scenery, WriteScenery)->UseManualTime()->Unit(benchmark::kMillisecond);
} // namespace
