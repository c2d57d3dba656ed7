#include "render/CSGLight.h"

#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "render/CKGraphic.h"
#include "render/CLightComponent.h"
#include "render/CLightManager.h"
#include "render/CLightSet.h"
#include "render/CRenderer.h"

static const CKClassDescriptor<CSGLight> s_Descriptor;

void CSGLight::Unload()
{
    m_apComponents.clear();
    m_LightSets.clear();
    Super::Unload();
}

void CSGLight::TransferBody(CKBodyIo& a_rIo)
{
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    Super::TransferBody(a_rIo);
    a_rIo.Fields(m_ui32SetSlot);
    a_rIo.Counted<u32>(m_apComponents);
    a_rIo.Fields(m_LocalBox);
    a_rIo.Counted<u32>(m_LightSets);
    a_rIo.Fields(m_ui32Priority);

    const bool bFits = m_ui32SetSlot < CLightSet::k_aSlots.size() && m_ui32Priority < k_ui32PriorityCount &&
                       m_apComponents.size() <= CLightSet::k_aSlots[m_ui32SetSlot].m_ui32Count;
    if (a_rIo.IsReading() && !bFits)
    {
        a_rIo.MarkDamaged("has a light that no light set can take");
        m_LightSets.clear();
    }
}

void CSGLight::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    for (CLightComponent* pComponent : m_apComponents)
        if (pComponent)
            pComponent->m_pFrame = &m_Frame;
}

void CSGLight::RegisterForSave(CKLoadContext a_eSave)
{
    if (a_eSave != CKLoadContext::Level)
        return;
    for (CLightComponent* pComponent : m_apComponents)
        if (pComponent)
            pComponent->RegisterForSave(a_eSave);
}

void CSGLight::QueueForRender(const CRenderView& a_rView)
{
    for (CLightComponent* pComponent : m_apComponents)
        if (pComponent)
            pComponent->Update(a_rView.m_rTimer);
    if (IsHidden())
        return;

    const bool bMoving = m_ui32Flags & k_MovingLight;
    if (bMoving)
        SetBoxFromCentre(m_LocalBox, {}, (m_LocalBox.maximum - m_LocalBox.minimum) * 0.5f);
    if (bMoving || m_ui16FrameStamp == 0)
        m_WorldBox = {m_LocalBox.maximum + GetWorldPosition(), m_LocalBox.minimum + GetWorldPosition()};
    Stamp();
    if (CKGraphic* pGraphic = Pages().m_pGraphic)
        pGraphic->m_pRenderer->m_pLightManager->AddLight(*this);
}
