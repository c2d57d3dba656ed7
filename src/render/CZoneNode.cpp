#include "render/CZoneNode.h"

#include "core/CKClass.h"
#include "render/CBackgroundManager.h"
#include "render/CKGraphic.h"
#include "render/CMultiGeometryBasic.h"
#include "render/CRenderer.h"
#include "render/CViewManager.h"

#include <algorithm>

static const CKClassDescriptor<CZoneNode> s_Descriptor;

void CZoneNode::Unload()
{
    Super::Unload();
    m_ZoneVolumes.clear();
}

void CZoneNode::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    bool bRulesBackground = m_ui32Flags & k_RulesBackground;
    a_rIo.Fields(bRulesBackground);
    SetFlags(k_RulesBackground, bRulesBackground);
    a_rIo.Counted<u32>(m_ZoneVolumes);
    std::erase(m_ZoneVolumes, nullptr);
}

void CZoneNode::RegisterForSave(CKLoadContext a_eSave)
{
    for (CMultiGeometryBasic* pZone : m_ZoneVolumes)
        pZone->RegisterForSave(a_eSave);
}

void CZoneNode::QueueForRender(const CRenderView& a_rView)
{
    SetHidden(!HoldsCamera());
    if (m_ui32Flags & k_RulesBackground)
        RuleBackground();
    Super::QueueForRender(a_rView);
}

void CZoneNode::RuleBackground() const
{
    CBackgroundManager& rBackgrounds = *Pages().m_pGraphic->m_pRenderer->m_pBackgroundManager;
    if (CKBackgroundRecord* pRecord = rBackgrounds.GetRecord(u32(GetSectorNumber())))
    {
        pRecord->SetVisible(!IsHidden());
        pRecord->m_pZone = this;
    }
}

bool CZoneNode::HoldsCamera() const
{
    return !IsOutsideAllZones(Pages().m_pViewManager->m_pCameraNode->GetPosition());
}

bool CZoneNode::IsOutsideAllZones(const CKVector3& a_vPoint) const
{
    return std::ranges::none_of(m_ZoneVolumes,
                                [&](const CMultiGeometryBasic* a_pZone) { return a_pZone->Contains(a_vPoint); });
}
