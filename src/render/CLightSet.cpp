#include "render/CLightSet.h"

#include "core/CKClass.h"
#include "core/CKUtils.h"
#include "engine/CKLevel.h"
#include "engine/CKSavingManager.h"
#include "render/CLightComponent.h"
#include "render/CViewManager.h"

#include <algorithm>

static const CKClassDescriptor<CLightSet> s_Descriptor;

namespace
{
constexpr CKColour k_Black = {0, 0, 0, 255};

// How much of a box lies in another one, 0 to 1.
f32 GetCoveredShare(const CKBox& a_rBox, const CKBox& a_rCover)
{
    f32 share = 1.0f;
    for (f32 CKVector3::*pAxis : {&CKVector3::x, &CKVector3::y, &CKVector3::z})
    {
        const f32 length = a_rBox.maximum.*pAxis - a_rBox.minimum.*pAxis;
        const f32 covered = std::min(a_rBox.maximum.*pAxis, a_rCover.maximum.*pAxis) -
                            std::max(a_rBox.minimum.*pAxis, a_rCover.minimum.*pAxis);
        if (!(covered >= 0.0f))
            return 0.0f;
        if (covered < length)
            share *= covered / length;
    }
    return share;
}

CKColourF ToFloats(CKColour a_Color)
{
    return {a_Color.r / 255.0f, a_Color.g / 255.0f, a_Color.b / 255.0f, a_Color.a / 255.0f};
}
} // namespace

void CLightSet::TransferBody(CKBodyIo& a_rIo)
{
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_ui32Sector);
    a_rIo.Fields(m_ui32Flags, m_LocalBox, m_pNode, m_apLights);
}

void CLightSet::AfterLoad(CKLoadContext a_eContext)
{
    if (a_eContext == CKLoadContext::Level)
        Store({});
}

void CLightSet::RegisterForSave(CKLoadContext a_eSave)
{
    if (a_eSave != CKLoadContext::Level)
        return;
    Pages().m_pSavingManager->AddObject(this);
    for (CLightComponent* pLight : m_apLights)
        if (pLight)
            pLight->RegisterForSave(a_eSave);
}

bool CLightSet::IsActive() const
{
    return m_ui32Sector == 0 || i32(m_ui32Sector) == Pages().m_pLevel->m_i32CurrentSector;
}

void CLightSet::UpdateBox()
{
    const u32 ui32Mode = m_ui32Flags & k_BoxModeMask;
    CKVector3 vAnchor;
    if (ui32Mode == k_FollowsCamera)
        vAnchor = Pages().m_pViewManager->m_pCameraNode->GetWorldPosition();
    else if (ui32Mode == k_FollowsNode && m_pNode && IsActive())
        vAnchor = m_pNode->GetWorldPosition();
    m_WorldBox = {m_LocalBox.maximum + vAnchor, m_LocalBox.minimum + vAnchor};

    for (Levels& raLevels : m_aaEntries)
        for (Level& rLevel : raLevels)
            rLevel.clear();
    m_bGathering = IsActive();
}

void CLightSet::AddLight(const CSGLight& a_rLight)
{
    if (!m_bGathering)
        return;
    const bool bGlobal = (m_ui32Flags & k_BoxModeMask) == k_Global;
    const f32 weight = bGlobal ? 1.0f : GetCoveredShare(m_WorldBox, a_rLight.m_WorldBox);
    if (weight > 0.0f)
        m_aaEntries[a_rLight.m_ui32SetSlot][a_rLight.m_ui32Priority].push_back({&a_rLight, weight});
}

void CLightSet::Evaluate()
{
    Lights aLights;
    if (std::exchange(m_bGathering, false))
    {
        for (std::size_t i = 0; i < k_aSlots.size(); ++i)
            for (const Level& rLevel : m_aaEntries[i])
                if (!rLevel.empty())
                    BlendLevel(rLevel, std::span(aLights).subspan(k_aSlots[i].m_ui32First, k_aSlots[i].m_ui32Count));
        for (Light& rLight : aLights)
            if (NormalizeVector3(rLight.m_vDirection) == 0.0f)
                rLight.m_vDirection = {0.0f, 1.0f, 0.0f};
    }
    Store(aLights);
}

// Lays a level over the lower ones, as far as its largest light covers the box.
void CLightSet::BlendLevel(const Level& a_rLevel, std::span<Light> a_aLights)
{
    const f32 cover = std::ranges::max(a_rLevel, {}, &Entry::m_fWeight).m_fWeight;
    for (std::size_t i = 0; i < a_aLights.size(); ++i)
    {
        const Light average = GetAverage(a_rLevel, i);
        Light& rLight = a_aLights[i];
        ScaleColour(rLight.m_Color, 1.0f - cover);
        AddScaledColour(rLight.m_Color, average.m_Color, cover);
        rLight.m_Color.a = 255; // black stays black, however the shares are rounded
        rLight.m_vDirection = rLight.m_vDirection * (1.0f - cover) + average.m_vDirection * cover;
    }
}

// Of the lights that have such a component, by their weights.
CLightSet::Light CLightSet::GetAverage(const Level& a_rLevel, std::size_t a_Component)
{
    f32 weights = 0.0f;
    for (const Entry& rEntry : a_rLevel)
        if (GetListItem(rEntry.m_pLight->m_apComponents, a_Component))
            weights += rEntry.m_fWeight;

    CKVector3 vColor;
    CKVector3 vDirection;
    for (const Entry& rEntry : a_rLevel)
        if (const CLightComponent* pComponent = GetListItem(rEntry.m_pLight->m_apComponents, a_Component))
        {
            const f32 share = rEntry.m_fWeight / weights;
            const CKColour color = pComponent->m_Color;
            if (pComponent->m_ui32Flags & CLightComponent::k_ColorCounts)
                vColor += CKVector3{f32(color.r), f32(color.g), f32(color.b)} * (share * color.a / 255.0f);
            vDirection += pComponent->m_vVector * share;
        }
    return {{u8(vColor.x), u8(vColor.y), u8(vColor.z), 255}, vDirection};
}

void CLightSet::Store(const Lights& a_raLights)
{
    for (u32 i = 0; i < k_ui32LightCount; ++i)
        if (CLightComponent* pLight = m_apLights[i])
        {
            pLight->m_Color = a_raLights[i].m_Color;
            pLight->m_vVector = a_raLights[i].m_vDirection;
        }
}

gfx::Lighting CLightSet::GetLighting(bool a_bFlat) const
{
    if (a_bFlat)
        return {ToFloats(GetFlatColor()), {}};
    gfx::Lighting lighting;
    if (m_apLights[0])
        lighting.m_Ambient = ToFloats(m_apLights[0]->m_Color);
    for (std::size_t i = 0; i < lighting.m_aDirectional.size(); ++i)
        if (const CLightComponent* pLight = m_apLights[i + 1])
            lighting.m_aDirectional[i] = {ToFloats(pLight->m_Color), pLight->m_vVector};
    return lighting;
}

CKColour CLightSet::GetFlatColor() const
{
    u32 r = 0, g = 0, b = 0, a = 0;
    u32 count = 0;
    for (const CLightComponent* pLight : m_apLights)
        if (pLight && pLight->m_Color != k_Black)
        {
            r += pLight->m_Color.r;
            g += pLight->m_Color.g;
            b += pLight->m_Color.b;
            a += pLight->m_Color.a;
            ++count;
        }
    count = std::max(count, 1u);
    return {u8(r / count), u8(g / count), u8(b / count), u8(a / count)};
}
