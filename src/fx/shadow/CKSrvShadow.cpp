#include "fx/shadow/CKSrvShadow.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "render/CMaterial.h"
#include "render/CNode.h"
#include "render/CParticleGeometry.h"
#include "render/TankIo.h"
#include "render/TextureIo.h"

#include <algorithm>

static const CKClassDescriptor<CKSrvShadow> s_Descriptor;

namespace
{
constexpr u32 k_ui32MostCasters = 0x1000;

// Casters are drawn after the shadows, shadows after the ground: the depths alone would let a shadow cover the feet.
constexpr u32 k_ui32ShadowList = 10;
constexpr u32 k_ui32CasterList = 11;

void DrawOverShadows(CNode& a_rCaster)
{
    for (CGeometry* pGeometry = a_rCaster.m_pFirstGeometry; pGeometry; pGeometry = pGeometry->m_pNextGeometry)
        if (!pGeometry->m_pMaterial || pGeometry->m_pMaterial->GetKind() < CMaterial::Kind::Chrome)
            pGeometry->SetFixedList(k_ui32CasterList);
}
} // namespace

i32 CKSrvShadow::Init()
{
    Pages().m_pSrvShadow = this;
    return 1;
}

void CKSrvShadow::Shutdown()
{
    Unload();
    Pages().m_pSrvShadow = nullptr;
}

// Whoever is still listed here may be gone.
void CKSrvShadow::Unload()
{
    for (u32 kind = 0; kind < k_ui32KindCount; ++kind)
    {
        m_aShown[kind].clear();
        m_aWaiting[kind].clear();
    }
    m_ui32MostShadows = m_ui32MostWaiting = 0;
    m_pShadowNode = nullptr;
    m_pShadowGeometry = nullptr;
    m_pTexture = nullptr;
    m_aCells.clear();
}

void CKSrvShadow::TransferBody(CKBodyIo& a_rIo)
{
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_ui32MostShadows, m_ui32MostWaiting, m_pShadowNode, m_pShadowGeometry, m_pTexture);
    a_rIo.Counted<u8>(m_aCells);
    a_rIo.Unused<u16>();
    a_rIo.Fields(m_fLift);
    if (std::max(m_ui32MostShadows, m_ui32MostWaiting) <= k_ui32MostCasters)
        return;
    a_rIo.MarkDamaged("has room for more shadows than there can be");
    m_ui32MostShadows = m_ui32MostWaiting = 0;
}

void CKSrvShadow::AfterLoad(CKLoadContext a_eContext)
{
    if (a_eContext != CKLoadContext::Level)
        return;
    for (u32 kind = 0; kind < k_ui32KindCount; ++kind)
    {
        m_aShown[kind].reserve(m_ui32MostShadows);
        m_aWaiting[kind].reserve(m_ui32MostWaiting);
    }
    if (m_pShadowNode)
        m_pShadowNode->SetAlwaysDrawn(true);
    if (!m_pShadowGeometry || !m_pShadowGeometry->GetRenderMaterial())
        return;
    m_pShadowGeometry->GetRenderMaterial()->m_pTexture = m_pTexture;
    m_pShadowGeometry->SetFixedList(k_ui32ShadowList);
}

void CKSrvShadow::OnLevelStart()
{
    if (m_pShadowNode)
        m_pShadowNode->ResetMatrix();
}

void CKSrvShadow::OnLevelStop()
{
    for (u32 kind = 0; kind < k_ui32KindCount; ++kind)
    {
        for (const CKShadowInstance& rShadow : m_aShown[kind])
            rShadow.m_Caster.m_pInfo->m_bRegistered = false;
        for (const CKShadowCaster& rCaster : m_aWaiting[kind])
            rCaster.m_pInfo->m_bRegistered = false;
        m_aShown[kind].clear();
        m_aWaiting[kind].clear();
    }
}

void CKSrvShadow::AddCaster(CKShadowCpnt* a_pShadow, CNode* a_pNode, CKShadowCasterInfo& a_rInfo)
{
    if (!a_pShadow || !a_pNode || a_rInfo.m_bRegistered)
        return;
    a_rInfo.m_bRegistered = true;
    if (a_pShadow->m_ui8Kind >= k_ui32KindCount)
        return;
    DrawOverShadows(*a_pNode);
    const CKShadowCaster caster = {a_pShadow, a_pNode, &a_rInfo};
    if (HasFreeShadow())
        m_aShown[a_pShadow->m_ui8Kind].emplace_back(caster);
    else if (HasFreePlace())
        m_aWaiting[a_pShadow->m_ui8Kind].push_back(caster);
}

void CKSrvShadow::RemoveCaster(CKShadowCasterInfo& a_rInfo)
{
    a_rInfo.m_bRegistered = false;
    for (u32 kind = 0; kind < k_ui32KindCount; ++kind)
    {
        std::erase_if(m_aShown[kind],
                      [&](const CKShadowInstance& a_rShadow) { return a_rShadow.m_Caster.m_pInfo == &a_rInfo; });
        std::erase_if(m_aWaiting[kind], [&](const CKShadowCaster& a_rCaster) { return a_rCaster.m_pInfo == &a_rInfo; });
    }
}

void CKSrvShadow::Update(const CKTimer& a_rTimer)
{
    if (!a_rTimer.IsRunning())
        return;
    ServeWaiting();
    using enum gfx::ParticleTank::Array;
    gfx::ParticleTank* pTank = CParticleGeometry::FindTank(m_pShadowNode, k_Matrices | k_Colours | k_UvRects);
    if (!pTank)
        return;
    Draw(*pTank, a_rTimer.FrameTime());
    m_pShadowNode->SetHidden(pTank->m_ui32Active == 0);
}

// Those in sight get what is free. Whoever comes first also takes it from those who don't.
void CKSrvShadow::ServeWaiting()
{
    const auto makeRoom = [this]
    {
        if (HasFreeShadow() || m_aShown[1].empty())
            return;
        m_aWaiting[1].push_back(m_aShown[1].back().m_Caster);
        m_aShown[1].pop_back();
    };
    for (u32 kind = 0; kind < k_ui32KindCount; ++kind)
        std::erase_if(m_aWaiting[kind],
                      [&](const CKShadowCaster& a_rCaster)
                      {
                          const bool seen = a_rCaster.m_pNode->IsInPicture();
                          if (!(seen || a_rCaster.m_pShadow->m_bAlways) || !a_rCaster.IsNear())
                              return false;
                          if (kind == 0 && seen)
                              makeRoom();
                          if (!HasFreeShadow())
                              return false;
                          DrawOverShadows(*a_rCaster.m_pNode);
                          m_aShown[kind].emplace_back(a_rCaster);
                          return true;
                      });
}

// Whoever has disappeared waits from now on.
void CKSrvShadow::Draw(gfx::ParticleTank& a_rTank, f32 a_fFrameTime)
{
    u32& rui32Count = a_rTank.m_ui32Active;
    rui32Count = 0;
    for (u32 kind = 0; kind < k_ui32KindCount; ++kind)
        for (std::size_t i = 0; i < m_aShown[kind].size();)
        {
            CKShadowInstance& rShadow = m_aShown[kind][i];
            const bool drawn =
                rui32Count < a_rTank.GetCapacity() &&
                rShadow.Update(a_fFrameTime, m_fLift, a_rTank.m_aMatrices[rui32Count], a_rTank.m_aColours[rui32Count]);
            if (drawn)
                a_rTank.m_aUvRects[rui32Count++] = GetCell(rShadow.m_Caster.m_pShadow->m_ui8Cell);
            else if (HasFreePlace())
            {
                m_aWaiting[kind].push_back(rShadow.m_Caster);
                m_aShown[kind].erase(m_aShown[kind].begin() + std::ptrdiff_t(i));
                continue;
            }
            ++i;
        }
}

gfx::UvRect CKSrvShadow::GetCell(u8 a_ui8Cell) const
{
    return a_ui8Cell < m_aCells.size() ? m_aCells[a_ui8Cell] : gfx::UvRect();
}
