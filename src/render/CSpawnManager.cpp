#include "render/CSpawnManager.h"

#include "core/CKClass.h"
#include "render/CKSpawnPool.h"
#include "render/CRenderer.h"
#include "render/CSGMovable.h"

static const CKClassDescriptor<CSpawnManager> s_Descriptor;

void CSpawnManager::Unload()
{
    Super::Unload();
    m_apPools.clear();
    m_aTouchers.clear();
}

void CSpawnManager::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Counted<u32>(m_apPools);
    std::array<std::vector<CKBaseObject*>, 2> aapUnused;
    for (std::vector<CKBaseObject*>& rapList : aapUnused)
        a_rIo.Counted<u32>(rapList);
    a_rIo.CountedRecords<u32>(m_aTouchers,
                              [](CKBodyIo& r, CSpawnToucher& a_rToucher) { r.Fields(a_rToucher.m_pObject); });
    if (!a_rIo.IsReading())
        return;
    std::erase(m_apPools, nullptr);
    std::erase_if(m_aTouchers, [](const CSpawnToucher& a_rToucher) { return !a_rToucher.m_pObject; });
    m_ui32RenderFlags |= k_ui32FirstFrame;
}

bool CSpawnManager::IsActive()
{
    return CRenderer::IsSceneDrawn();
}

void CSpawnManager::QueueForRender(const CRenderView&, f32)
{
    for (CSpawnToucher& rToucher : m_aTouchers)
    {
        const CKVector3& vPosition = rToucher.m_pObject->GetWorldPosition();
        rToucher.m_vPushDirection =
            m_ui32RenderFlags & k_ui32FirstFrame ? CKVector3() : vPosition - rToucher.m_vPreviousPosition;
        NormalizeVector3(rToucher.m_vPushDirection);
        rToucher.m_vPreviousPosition = vPosition;
    }
    m_ui32RenderFlags &= ~k_ui32FirstFrame;
}

void CSpawnManager::OnSectorLoadedEarly(u32 a_ui32Sector)
{
    for (CKSpawnPool* pPool : m_apPools)
        pPool->StartVariant(a_ui32Sector);
}

void CSpawnManager::OnLevelStop()
{
    for (CKSpawnPool* pPool : m_apPools)
        pPool->StopAll();
}
