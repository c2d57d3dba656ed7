#include "render/InstanceSetIo.h"

#include "render/AtomicIo.h"
#include "render/HierarchyIo.h"

namespace
{
constexpr u32 k_ui32ElementsChunk = 0x22;
constexpr u32 k_ui32InstancesChunk = 0x1C;

void TransferInstance(CKBodyIo& a_rIo, gfx::InstanceSet::Instance& a_rInstance)
{
    a_rIo.Counted<u16>(a_rInstance.m_aui16Elements);
    bool bAnimated = a_rInstance.m_pFrame && a_rInstance.m_pFrame->m_pHierarchy;
    a_rIo.Fields(bAnimated);
    if (bAnimated)
        a_rIo.Fields(a_rInstance.m_pFrame);
    if (!a_rInstance.m_pFrame)
        a_rInstance.m_pFrame = std::make_unique<gfx::Frame>();
    a_rIo.Fields(a_rInstance.m_pFrame->m_Modelling);
}
} // namespace

void TransferBody(CKBodyIo& a_rIo, std::unique_ptr<gfx::InstanceSet>& a_rpSet)
{
    if (a_rIo.IsReading())
        a_rpSet = std::make_unique<gfx::InstanceSet>();
    else if (!a_rpSet)
        return;
    const auto elements = [&](CKBodyIo& r) { r.Counted<u16>(a_rpSet->m_aElements); };
    const auto instances = [&](CKBodyIo& r) { r.CountedRecords<u16>(a_rpSet->m_aInstances, TransferInstance); };
    if (!a_rIo.Chunk(k_ui32ElementsChunk, elements) || !a_rIo.Chunk(k_ui32InstancesChunk, instances))
        a_rpSet.reset();
}
