#include "render/CKSpawnPoolParams.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "core/CKUtils.h"
#include "engine/CKSavingManager.h"
#include "render/CKGraphic.h"
#include "render/curves/CKQuakeCpntUpdater.h"

static const CKClassDescriptor<CKSpawnPoolParams> s_Descriptor;

// Axes that look where something is pushed. Straight up or down, they look along x.
static CKMatrix GetPushAxes(CKVector3 a_vPush)
{
    constexpr f32 k_fSteepest = 0.95f;
    NormalizeVector3(a_vPush);
    CKMatrix axes;
    MakeFrameFromAt(axes, std::abs(a_vPush.y) > k_fSteepest ? CKVector3{1.0f, 0.0f, 0.0f} : a_vPush, k_vWorldUp);
    return axes;
}

void CKSpawnPoolParams::TransferBody(CKBodyIo& a_rIo)
{
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_pLinkedObject, m_ui32Flags);
    a_rIo.CountedRecords<u32>(m_aSlots, [](CKBodyIo& r, Slot& a_rSlot) { r.Fields(a_rSlot.m_pUpdater); });
    if (!a_rIo.IsReading())
        return;
    std::erase_if(m_aSlots, [](const Slot& a_rSlot) { return !a_rSlot.m_pUpdater; });
    m_ui32SlotsInUse = u32(m_aSlots.size());
    m_ui32NextSlot = 0;
}

void CKSpawnPoolParams::RegisterForSave(CKLoadContext a_eSave)
{
    if (a_eSave != CKLoadContext::Level)
        return;
    Pages().m_pSavingManager->AddObject(this);
    if (m_pLinkedObject)
        m_pLinkedObject->RegisterForSave(a_eSave);
}

u32 CKSpawnPoolParams::AllocSlot()
{
    if (Has(k_Continuous) && Has(k_OneSlot))
        return 0;
    if (m_ui32NextSlot >= m_ui32SlotsInUse)
        m_ui32NextSlot = 0;
    return m_ui32NextSlot++;
}

void CKSpawnPoolParams::StartReaction(i32 a_i32Slot)
{
    if (m_aSlots.empty())
        return;
    m_ui32SlotsInUse = Has(k_OneSlot) ? 1 : u32(m_aSlots.size());
    if (Has(k_OneSlot))
    {
        m_aSlots[0].m_Matrix = {};
        m_aSlots[0].m_pUpdater->Start();
    }
    if (a_i32Slot == k_i32AllSlots)
        for (u32 i = 0; i < m_ui32SlotsInUse; ++i)
            StartSlot(i);
    else if (u32(a_i32Slot) < m_aSlots.size())
        StartSlot(u32(a_i32Slot));
}

void CKSpawnPoolParams::StartSlot(u32 a_ui32Slot)
{
    CKQuakeCpntUpdater& rUpdater = *m_aSlots[a_ui32Slot].m_pUpdater;
    rUpdater.Start();
    if (!Has(k_Continuous) || Has(k_OneSlot) || !rUpdater.m_pQuake)
        return;
    // Somewhere in the middle, so that the copies don't sway in step.
    CKQuakeChannels afSkipped;
    rUpdater.Evaluate(afSkipped, RandFraction() * rUpdater.m_pQuake->m_fDuration, 1.0f);
    if (!rUpdater.m_bActive)
        rUpdater.Start();
}

bool CKSpawnPoolParams::IsRunning(u32 a_ui32Slot) const
{
    return a_ui32Slot < m_aSlots.size() && m_aSlots[a_ui32Slot].m_pUpdater->m_bActive;
}

const CKMatrix& CKSpawnPoolParams::GetReactionMatrix(u32 a_ui32Slot, const CKVector3& a_vPush, const CKTimer& a_rTimer)
{
    Slot& rSlot = m_aSlots[a_ui32Slot];
    if (rSlot.m_ui16FrameStamp == CKGraphic::GetFrameStamp() || !a_rTimer.IsRunning())
        return rSlot.m_Matrix;
    rSlot.m_ui16FrameStamp = CKGraphic::GetFrameStamp();

    CKQuakeCpntUpdater& rUpdater = *rSlot.m_pUpdater;
    CKQuakeChannels afChannels;
    rUpdater.Evaluate(afChannels, a_rTimer.m_afFrameTime[CKTimer::k_UnscaledTime], 1.0f);
    if (!rUpdater.m_bActive && Has(k_Continuous))
        rUpdater.Start();
    const CKMatrix axes = a_vPush == CKVector3() ? CKMatrix() : GetPushAxes(a_vPush);
    CKQuakeCpntUpdater::ApplyToMatrix(afChannels, rSlot.m_Matrix, &axes);
    return rSlot.m_Matrix;
}

void CKSpawnPoolParams::StopReactions()
{
    for (Slot& rSlot : m_aSlots)
    {
        rSlot.m_Matrix = {};
        rSlot.m_pUpdater->Stop();
    }
}
