#include "render/CCloneManager.h"

#include "core/CKClass.h"
#include "engine/CKSavingManager.h"
#include "platform/gfx/State.h"
#include "render/CAnimatedClone.h"
#include "render/CKGraphic.h"
#include "render/CLightSet.h"
#include "render/CRenderer.h"
#include "render/InstanceSetIo.h"

static const CKClassDescriptor<CCloneManager> s_Descriptor;

namespace
{
using Instance = gfx::InstanceSet::Instance;

constexpr u32 k_ui32RenderList = 6; // of the world, alpha-tested

// Hands an instance's materials with a texture to a function, until it answers false.
template <class Function>
void ForEachMaterial(const gfx::InstanceSet& a_rSet, const Instance& a_rInstance, const gfx::Texture* a_pTexture,
                     Function a_Function)
{
    for (u16 element : a_rInstance.m_aui16Elements)
    {
        const gfx::Atomic* pElement = element < a_rSet.m_aElements.size() ? a_rSet.m_aElements[element].get() : nullptr;
        if (!pElement || !pElement->m_pMesh)
            continue;
        const std::vector<gfx::Mesh::Part>& raParts = pElement->m_pMesh->m_aParts;
        for (auto part = raParts.rbegin(); part != raParts.rend(); ++part)
            if (part->m_pMaterial && part->m_pMaterial->m_pTexture == a_pTexture && !a_Function(*part->m_pMaterial))
                return;
    }
}
} // namespace

void CCloneManager::Unload()
{
    Super::Unload();
    CRenderLock lock;
    m_pInstanceSet.reset();
    m_aClones.clear();
}

void CCloneManager::TransferBody(CKBodyIo& a_rIo)
{
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    if (a_rIo.IsReading())
        Unload();
    Super::TransferBody(a_rIo);
    u32 ui32CloneCount = u32(m_aClones.size());
    a_rIo.Fields(ui32CloneCount);
    if (ui32CloneCount == 0)
        return;
    a_rIo.Unused<std::array<u8, 16>>();
    a_rIo.Fields(m_pOwnerLink);
    a_rIo.Elements(m_aClones, ui32CloneCount);
    a_rIo.Fields(m_pInstanceSet);
    if (m_pInstanceSet && m_pInstanceSet->m_aInstances.size() != m_aClones.size())
    {
        a_rIo.MarkDamaged("hasn't an instance for each clone");
        m_pInstanceSet.reset();
    }
    if (!m_pInstanceSet)
        return;
    for (Instance& rInstance : m_pInstanceSet->m_aInstances)
        a_rIo.Fields(rInstance.m_Sphere);
    if (!a_rIo.IsReading())
        return;
    BindClones();
    if (!m_pOwnerLink)
        SwitchOffLighting();
}

// Game objects may ask their clones for bones as soon as all bodies are read.
void CCloneManager::BindClones()
{
    for (std::size_t i = 0; i < m_aClones.size(); ++i)
    {
        if (CCloneBinding* pBinding = CCloneBinding::Find(m_aClones[i]))
            pBinding->m_pInstance = &m_pInstanceSet->m_aInstances[i];
        if (CAnimatedClone* pAnimated = CastTo<CAnimatedClone>(m_aClones[i]))
            pAnimated->TakeSkeleton();
    }
}

// Like a geometry, clones without a light set show their own colours.
void CCloneManager::SwitchOffLighting()
{
    for (const std::unique_ptr<gfx::Atomic>& rpElement : m_pInstanceSet->m_aElements)
        if (rpElement && rpElement->m_pMesh)
            rpElement->m_pMesh->m_ui32Flags &= ~gfx::Mesh::k_Lit;
}

void CCloneManager::RegisterForSave(CKLoadContext a_eSave)
{
    if (a_eSave != CKLoadContext::Level)
        return;
    Pages().m_pSavingManager->AddObject(this);
    for (CNode* pClone : m_aClones)
        if (pClone)
            pClone->RegisterForSave(a_eSave);
}

bool CCloneManager::IsActive()
{
    return CRenderer::IsSceneDrawn();
}

void CCloneManager::QueueForRender(const CRenderView& a_rView, f32)
{
    if (!m_pInstanceSet)
        return;
    bool bAny = false;
    for (Instance& rInstance : m_pInstanceSet->m_aInstances)
    {
        rInstance.m_bActive = rInstance.m_ui32Stamp == CKGraphic::GetFrameStamp();
        if (!rInstance.m_bActive)
            rInstance.m_ui32Stamp = 0; // the same stamp will come round again
        bAny = bAny || rInstance.m_bActive;
    }
    if (bAny)
        a_rView.m_raLists[k_ui32RenderList].Add(*this);
}

CBlendState CCloneManager::GetBlendState()
{
    return {.m_bAlphaTested = true, .m_eDrawMode = CDrawMode::Blended};
}

void CCloneManager::Draw(const CKTimer&)
{
    if (!m_pInstanceSet)
        return;
    const gfx::ScopedState states;
    gfx::GetState().m_eCull = gfx::Cull::None;
    m_pInstanceSet->Draw();
}

void CCloneManager::SetInstanceValue(CNode* a_pClone, const gfx::Texture* a_pTexture, CKColour a_Color)
{
    const CCloneBinding* pBinding = CCloneBinding::Find(a_pClone);
    if (!m_pInstanceSet || !pBinding || !pBinding->m_pInstance)
        return;
    Instance& rInstance = *pBinding->m_pInstance;
    ForEachMaterial(*m_pInstanceSet, rInstance, a_pTexture,
                    [&](const gfx::Material& a_rMaterial)
                    {
                        rInstance.SetTint(a_rMaterial, a_Color);
                        return false;
                    });
}

bool CCloneManager::ResetInstanceValues(const gfx::Texture* a_pTexture)
{
    if (!m_pInstanceSet || !a_pTexture)
        return false;
    bool bFound = false;
    for (Instance& rInstance : m_pInstanceSet->m_aInstances)
        ForEachMaterial(*m_pInstanceSet, rInstance, a_pTexture,
                        [&](const gfx::Material& a_rMaterial)
                        {
                            rInstance.SetTint(a_rMaterial, CKColour());
                            bFound = true;
                            return true;
                        });
    return bFound;
}
