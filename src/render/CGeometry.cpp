#include "render/CGeometry.h"

#include "core/CKBits.h"
#include "core/CKClass.h"
#include "core/CKLinks.h"
#include "platform/gfx/Camera.h"
#include "platform/gfx/State.h"
#include "render/AtomicIo.h"
#include "render/CKGraphic.h"
#include "render/CMaterial.h"
#include "render/CRenderer.h"
#include "render/CSGMovable.h"
#include "render/CShaderManager.h"
#include "render/CViewManager.h"
#include "render/Chrome.h"

#include <utility>

static const CKClassDescriptor<CGeometry> s_Descriptor;

namespace
{
constexpr u32 k_ui32ListBits = 5;
constexpr u32 k_ui32DrawModeShift = 8;
constexpr u32 k_ui32PassShift = 17;
constexpr u32 k_ui32SortKeyShift = 22;

// By pass and CGeometry::ListColumn.
constexpr u8 k_aaui8Lists[][8] = {
    {5, 6, 7, 8, 9, 12, 13, 14}, {19, 20, 20, 20, 21, 21, 21, 21}, {1, 2, 3, 3, 4, 4, 4, 4}};

// From the camera that sees it. Flat things stand side by side: only their depth counts.
f32 GetCameraDistanceSq(const CGeometry& a_rGeometry)
{
    const CViewManager& rView = *Pages().m_pViewManager;
    const CKVector3& vPlace = a_rGeometry.m_pAtomic->m_WorldSphere.centre;
    if (a_rGeometry.GetPass() != CGeometry::Pass::Flat)
        return LengthSquaredVector3(vPlace - rView.m_pCameraNode->GetWorldPosition());
    const CKMatrix& rEye = rView.m_p2dCamera->m_pFrame->m_World;
    const f32 depth = DotVector3(vPlace - rEye.position, rEye.at);
    return depth * depth;
}

f32 GetInvFarSquared(CGeometry::Pass a_ePass)
{
    if (a_ePass != CGeometry::Pass::Flat)
        return Pages().m_pGraphic->m_pRenderer->m_fInvFarSquared;
    const f32 far = Pages().m_pViewManager->m_p2dCamera->m_fFar;
    return 1.0f / (far * far);
}

constexpr u32 k_ui32MostLinks = 200;

// They are queued by recursion. Also true of a ring.
bool HasTooManyLinks(const CGeometry* a_pGeometry)
{
    for (u32 i = 0; a_pGeometry && i < k_ui32MostLinks; ++i)
        a_pGeometry = CastTo<CGeometry>(a_pGeometry->m_pLinkedGeometry);
    return a_pGeometry != nullptr;
}
} // namespace

CGeometry::CGeometry()
{
    CGeometry::ComputeRenderList();
}

CGeometry::~CGeometry()
{
    CGeometry::Unload();
}

void CGeometry::Unload()
{
    Super::Unload();
    CRenderLock lock;
    m_pAtomic.reset();
    m_pSharedGeometry = nullptr;
    m_pMaterial = nullptr;
}

void CGeometry::TransferBody(CKBodyIo& a_rIo)
{
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    if (!a_rIo.IsReading())
    {
        // A tank without an emitter is described by its geometry.
        bool whole = m_pAtomic && (m_pAtomic->m_pEmitter || !m_pAtomic->m_pTank);
        SetFlags(k_NoAtomic, !whole && !m_pSharedGeometry);
        ComputeRenderList();
    }
    Super::TransferBody(a_rIo);
    if (GetPass() > Pass::Background || (m_ui32RenderFlags & k_RenderListMask) >= k_ui32RenderListCount)
    {
        a_rIo.MarkDamaged("belongs to no render list");
        SetFlags(k_FixedList, false);
        SetPass(Pass::Main);
    }
    a_rIo.Fields(m_pNextGeometry, m_pMaterial, m_pLinkedGeometry, m_Color);

    if (a_rIo.IsReading())
    {
        m_pAtomic.reset();
        m_pSharedGeometry = nullptr;
    }
    if (!(m_ui32RenderFlags & k_NoAtomic))
    {
        u8 own = !m_pSharedGeometry;
        a_rIo.Fields(own);
        if (own == 1)
            a_rIo.Fields(m_pAtomic);
        else
            a_rIo.Fields(m_pSharedGeometry);
    }
    bool fog = m_ui32RenderFlags & k_Fog;
    a_rIo.Fields(fog);
    SetFlags(k_Fog, fog);
}

void CGeometry::CheckLinks()
{
    CutRing(this, &CGeometry::m_pNextGeometry);
    if (HasTooManyLinks(this))
        m_pLinkedGeometry = nullptr;
}

void CGeometry::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    ShareAtomic();
    if (m_pAtomic && CShaderManager::Get())
        CShaderManager::Get()->AssignPipeline(*m_pAtomic);
}

// The other geometry may lie further on in the file, and show a third one's mesh. Materials ask before any link is
// checked.
void CGeometry::ShareAtomic()
{
    if (m_pAtomic || !m_pSharedGeometry)
        return;
    CRenderLock lock; // the other one may be in the picture
    const CGeometry* pOther = m_pSharedGeometry;
    for (u32 i = 0; !pOther->m_pAtomic && pOther->m_pSharedGeometry && i < k_ui32MostLinks; ++i)
        pOther = pOther->m_pSharedGeometry;
    if (pOther->m_pAtomic)
        m_pAtomic = pOther->m_pAtomic->Clone();
}

void CGeometry::QueueForRender(const CRenderView& a_rView, f32 a_fMaxDistanceSq)
{
    if (m_pMaterial)
        m_pMaterial->Animate(a_rView.m_rTimer);
    if (!IsDrawable())
        return;
    if (a_fMaxDistanceSq != k_fAnyDistance && GetCameraDistanceSq(*this) > a_fMaxDistanceSq)
        return;
    if (m_pLinkedGeometry)
        m_pLinkedGeometry->QueueForRender(a_rView, k_fAnyDistance);
    u32 list = m_ui32RenderFlags & k_RenderListMask;
    if (m_pMaterial && m_pMaterial->IsChrome())
    {
        if (CMaterial::s_pChromeSource)
            CMaterial::s_pChromeSource->QueueForRender(a_rView, k_fAnyDistance);
        list = k_ui32LateList;
    }
    a_rView.m_raLists[list].Add(*this);
}

void CGeometry::Draw(const CKTimer& a_rTimer)
{
    if (!m_pAtomic)
        return;
    const gfx::ScopedState states;
    gfx::State& rState = gfx::GetState();
    rState.m_bFog = rState.m_bFog && (m_ui32RenderFlags & k_Fog);
    DrawAtomic();
}

void CGeometry::DrawAtomic()
{
    gfx::Mesh* pMesh = GetRenderGeometry();
    if (!pMesh)
        return;
    if (gfx::Material* pMaterial = m_pAtomic->GetMaterial())
        pMaterial->m_Colour = m_Color;
    // Other geometries show the same mesh under other lights.
    const u32 meshFlags = pMesh->m_ui32Flags;
    pMesh->m_ui32Flags = IsLit(*pMesh) ? meshFlags | gfx::Mesh::k_Lit : meshFlags & ~gfx::Mesh::k_Lit;
    if (m_pMaterial && m_pMaterial->GetKind() == CMaterial::Kind::AlphaPasses)
        DrawAlphaPasses();
    else if (m_pMaterial && m_pMaterial->IsChrome())
        DrawChrome(*m_pAtomic, *m_pMaterial);
    else
        m_pAtomic->Draw();
    pMesh->m_ui32Flags = meshFlags;
}

bool CGeometry::IsLit(const gfx::Mesh& a_rMesh) const
{
    if (!m_pOwnerLink)
        return false;
    bool coloured = m_pMaterial && m_pMaterial->HasEffect() && m_Color != CKColour() &&
                    (a_rMesh.m_ui32Flags & (gfx::Mesh::k_Prelit | gfx::Mesh::k_ModulateColour));
    return coloured || (a_rMesh.m_ui32Flags & gfx::Mesh::k_Lit);
}

// The most opaque parts first: they keep the later, thinner ones from covering them.
void CGeometry::DrawAlphaPasses()
{
    gfx::State& rState = gfx::GetState();
    rState.m_eCull = gfx::Cull::None;
    rState.m_bDepthTest = true;
    rState.m_bDepthWrite = true;
    rState.m_eDepthCompare = gfx::Compare::Less;
    rState.m_eAlphaTest = gfx::Compare::Greater;
    for (u32 i = 0; i < m_pMaterial->m_ui8PassCount; ++i)
    {
        rState.m_ui8AlphaReference = m_pMaterial->m_aui8AlphaReferences[i];
        m_pAtomic->Draw();
    }
}

CBlendState CGeometry::GetBlendState()
{
    const u32 materialFlags = m_pMaterial ? m_pMaterial->m_ui32Flags : 0;
    const bool blending = materialFlags & CMaterial::k_Blending;
    return {.m_bBlended = blending || GetDrawMode() >= CDrawMode::Additive ||
                          (m_ui32RenderFlags & (k_Transparent | k_KeepsOpaque)),
            .m_ui8Alpha = m_Color.a,
            .m_bAlphaTested = !blending && (materialFlags & CMaterial::k_Alpha),
            .m_eDrawMode = GetDrawMode()};
}

void CGeometry::ComputeSortKey()
{
    if (m_ui32RenderFlags & k_FixedSortKey)
        m_fSortKey = f32(m_ui32RenderFlags >> k_ui32SortKeyShift & 7);
    else
        m_fSortKey = GetCameraDistanceSq(*this) * GetInvFarSquared(GetPass());
}

void CGeometry::ComputeRenderList()
{
    const u32 materialFlags = m_pMaterial ? m_pMaterial->m_ui32Flags : 0;
    const bool transparent = m_ui32RenderFlags & (k_Transparent | k_KeepsOpaque);
    CDrawMode eMode = GetDrawMode();
    if (!transparent && !(materialFlags & CMaterial::k_Alpha))
        eMode = CDrawMode::Opaque;
    else if (eMode == CDrawMode::Opaque)
        eMode = CDrawMode::Blended;
    SetBits(m_ui32RenderFlags, u32(eMode), k_ui32DrawModeShift, 2);

    const bool earlier = m_ui32RenderFlags & k_EarlierList;
    if (eMode == CDrawMode::Opaque)
        ChooseList(ListColumn::Opaque);
    else if (m_ui32RenderFlags & k_FixedSortKey)
        ChooseList(earlier ? ListColumn::SortedByHandEarlier : ListColumn::SortedByHand);
    else if (eMode == CDrawMode::Blended && !transparent && !(materialFlags & CMaterial::k_Blending))
        ChooseList(ListColumn::AlphaTested);
    else
        ChooseList(earlier ? ListColumn::BlendedEarlier : ListColumn::Blended);
}

void CGeometry::ChooseList(ListColumn a_eColumn)
{
    if (!(m_ui32RenderFlags & k_FixedList))
        SetBits(m_ui32RenderFlags, k_aaui8Lists[u8(GetPass())][u8(a_eColumn)], 0, k_ui32ListBits);
}

CDrawMode CGeometry::GetDrawMode() const
{
    return CDrawMode(m_ui32RenderFlags >> k_ui32DrawModeShift & 3);
}

void CGeometry::SetDrawMode(CDrawMode a_eMode)
{
    if (a_eMode == GetDrawMode())
        return;
    SetBits(m_ui32RenderFlags, u32(a_eMode), k_ui32DrawModeShift, 2);
    ComputeRenderList();
}

void CGeometry::SetTransparent(bool a_bTransparent)
{
    if (a_bTransparent == bool(m_ui32RenderFlags & k_Transparent))
        return;
    SetFlags(k_Transparent, a_bTransparent);
    ComputeRenderList();
}

CGeometry::Pass CGeometry::GetPass() const
{
    return Pass(m_ui32RenderFlags >> k_ui32PassShift & 3);
}

void CGeometry::SetPass(Pass a_ePass)
{
    SetBits(m_ui32RenderFlags, u32(a_ePass), k_ui32PassShift, 2);
    ComputeRenderList();
}

void CGeometry::SetFixedSortKey(u32 a_ui32Key)
{
    SetFlags(k_FixedSortKey, true);
    SetBits(m_ui32RenderFlags, a_ui32Key, k_ui32SortKeyShift, 3);
    ComputeRenderList();
}

void CGeometry::SetFixedList(u32 a_ui32List)
{
    SetFlags(k_FixedList, true);
    SetBits(m_ui32RenderFlags, a_ui32List, 0, k_ui32ListBits);
}

void CGeometry::SetColor(CKColour a_Color)
{
    m_Color = a_Color;
    if ((m_ui32RenderFlags & k_KeepsOpaque) && m_pMaterial && m_pMaterial->HasEffect())
        m_Color.a = 255;
    SetTransparent(m_Color.a != 255);
}

void CGeometry::SetAlpha(u8 a_ui8Alpha)
{
    SetColor({m_Color.r, m_Color.g, m_Color.b, a_ui8Alpha});
}

const CKSphere& CGeometry::GetWorldBoundingSphere()
{
    if (m_pAtomic->m_bSphereDirty)
        RecomputeBoundingSphere();
    if (m_ui32RenderFlags & k_StandsStill)
        m_pAtomic->m_WorldSphere = m_pAtomic->m_Sphere;
    else
        m_pAtomic->UpdateWorldSphere();
    return m_pAtomic->m_WorldSphere;
}

void CGeometry::RecomputeBoundingSphere()
{
    if (m_pAtomic)
        m_pAtomic->ComputeSphere();
}

gfx::Material* CGeometry::GetRenderMaterial()
{
    ShareAtomic();
    return m_pAtomic ? m_pAtomic->GetMaterial() : nullptr;
}

bool CGeometry::EnsureMeshes()
{
    gfx::Mesh* pMesh = GetRenderGeometry();
    if (pMesh)
        pMesh->MarkChanged();
    return pMesh;
}
