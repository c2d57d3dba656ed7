#include "authoring/Lights.h"

#include "render/CGeometry.h"
#include "render/CKGraphic.h"
#include "render/CLightComponent.h"
#include "render/CLightManager.h"
#include "render/CLightSet.h"
#include "render/CNode.h"
#include "render/CRenderer.h"
#include "render/CSGLight.h"

#include <algorithm>

CLightSet* AddLightSet(CKLevelDraft& a_rLevel, const CKBox* a_pBox, CSGMovable* a_pNode)
{
    auto* pSet = a_rLevel.New<CLightSet>();
    for (CLightComponent*& rpLight : pSet->m_apLights)
        rpLight = a_rLevel.New<CLightComponent>();
    if (a_pBox)
    {
        pSet->m_ui32Flags = a_pNode ? CLightSet::k_FollowsNode : CLightSet::k_FixedBox;
        pSet->m_LocalBox = *a_pBox;
        pSet->m_pNode = a_pNode;
    }
    CRenderer& rRenderer = *a_rLevel.m_pGraphic->m_pRenderer;
    rRenderer.m_pLightManager->m_LightSets.push_back(pSet);
    rRenderer.AddUpdateManager(*rRenderer.m_pLightManager);
    return pSet;
}

CSGLight* AddLight(CKLevelDraft& a_rLevel, CSGBranch& a_rParent, const CKBox& a_rBox, u32 a_ui32Priority,
                   CKColour a_Ambient, CKColour a_Shine, const CKVector3& a_vDirection)
{
    auto* pLight = a_rLevel.New<CSGLight>();
    pLight->m_LocalBox = a_rBox;
    pLight->m_ui32Priority = a_ui32Priority;
    for (CKColour colour : {a_Ambient, a_Shine})
    {
        auto* pComponent = pLight->m_apComponents.emplace_back(a_rLevel.New<CLightComponent>());
        pComponent->m_ui32Flags = CLightComponent::k_ColorCounts;
        pComponent->m_Color = colour;
        pComponent->m_vVector = a_vDirection;
    }
    a_rParent.AddChild(*pLight);
    return pLight;
}

CSGLight* AddDaylight(CKLevelDraft& a_rLevel, CSGBranch& a_rParent, const CKVector3& a_vToSun, CKColour a_Sky,
                      CKColour a_Sun)
{
    constexpr f32 k_fFar = 10000.0f;
    CSGLight* pLight = AddLight(a_rLevel, a_rParent, {{k_fFar, k_fFar, k_fFar}, {-k_fFar, -k_fFar, -k_fFar}}, 0, a_Sky,
                                a_Sun, -a_vToSun);
    pLight->m_LightSets = a_rLevel.m_pGraphic->m_pRenderer->m_pLightManager->m_LightSets;
    return pLight;
}

void ShineOnAll(CKLevelDraft& a_rLevel, CSGLeaf& a_rNode)
{
    if (const auto* pBranch = CastTo<CSGBranch>(&a_rNode))
        for (CSGLeaf* pChild = pBranch->m_pFirstChild; pChild; pChild = pChild->m_pNextSibling)
            ShineOnAll(a_rLevel, *pChild);
    if (auto* pLight = CastTo<CSGLight>(&a_rNode))
        for (CLightSet* pSet : a_rLevel.m_pGraphic->m_pRenderer->m_pLightManager->m_LightSets)
            if (pSet->m_ui32Flags & (CLightSet::k_FollowsNode | CLightSet::k_FixedBox) &&
                std::ranges::count(pLight->m_LightSets, pSet) == 0)
                pLight->m_LightSets.push_back(pSet);
}

void CycleColours(CSGLight& a_rLight, std::span<const CKColour> a_aColours, f32 a_fPeriod)
{
    for (CLightComponent* pComponent : a_rLight.m_apComponents)
    {
        pComponent->m_ui32Flags |= CLightComponent::k_Animated;
        pComponent->m_ColorAnim.m_fPeriod = a_fPeriod;
        for (std::size_t i = 0; i <= a_aColours.size(); ++i)
        {
            CKColour colour = a_aColours[i % a_aColours.size()];
            colour.a = pComponent->m_Color.a;
            pComponent->m_ColorAnim.m_Gradient.m_aKeys.push_back({f32(i) / f32(a_aColours.size()), colour});
        }
    }
}

void LightWith(CNode& a_rNode, CLightSet* a_pSet)
{
    for (CGeometry* pGeometry = a_rNode.m_pFirstGeometry; pGeometry; pGeometry = pGeometry->m_pNextGeometry)
    {
        pGeometry->m_pOwnerLink = a_pSet;
        pGeometry->GetRenderGeometry()->m_ui32Flags = gfx::Mesh::k_Lit;
    }
}
