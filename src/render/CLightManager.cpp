#include "render/CLightManager.h"

#include "core/CKClass.h"
#include "engine/CKSavingManager.h"
#include "render/CLightSet.h"
#include "render/CRenderer.h"

static const CKClassDescriptor<CLightManager> s_Descriptor;

void CLightManager::Unload()
{
    Super::Unload();
    m_LightSets.clear();
    m_pCurrentSet = nullptr;
}

void CLightManager::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Counted<u32>(m_LightSets);
    std::erase(m_LightSets, nullptr);
}

void CLightManager::RegisterForSave(CKLoadContext a_eSave)
{
    if (a_eSave != CKLoadContext::Level)
        return;
    Pages().m_pSavingManager->AddObject(this);
    for (CLightSet* pSet : m_LightSets)
        pSet->RegisterForSave(a_eSave);
}

bool CLightManager::IsActive()
{
    return CRenderer::IsSceneDrawn();
}

void CLightManager::Update(const CKTimer&)
{
    SelectLightSet(nullptr, false);
    for (CLightSet* pSet : m_LightSets)
        pSet->UpdateBox();
}

void CLightManager::AddLight(const CSGLight& a_rLight)
{
    for (CLightSet* pSet : a_rLight.m_LightSets)
        if (pSet)
            pSet->AddLight(a_rLight);
}

void CLightManager::QueueForRender(const CRenderView&, f32)
{
    for (CLightSet* pSet : m_LightSets)
        pSet->Evaluate();
}

void CLightManager::SelectLightSet(CLightSet* a_pSet, bool a_bFlat)
{
    m_pCurrentSet = a_pSet;
    m_bCurrentFlat = a_bFlat;
    if (!a_pSet)
        gfx::SetLighting({});
    else if (a_pSet->IsActive())
        gfx::SetLighting(a_pSet->GetLighting(a_bFlat));
}
