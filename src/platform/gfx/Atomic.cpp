#include "platform/gfx/Atomic.h"

#include "platform/gfx/Camera.h"
#include "platform/gfx/Enclose.h"
#include "platform/gfx/Frame.h"
#include "platform/gfx/Hierarchy.h"
#include "platform/gfx/Immediate.h"
#include "platform/gfx/MeshGl.h"
#include "platform/gfx/Pieces.h"
#include "platform/gfx/Skinning.h"

#include <algorithm>
#include <optional>

namespace gfx
{

namespace
{

// All that is whole is drawn in as few runs as possible.
void DrawPieces(const Mesh& a_rMesh, const MeshGl& a_rGl, const shading::MeshValues& a_rObject,
                std::span<const Piece> a_aPieces)
{
    const auto draw = [&](const MeshSlice& a_rSlice)
    {
        if (a_rSlice.m_ui32Count > 0)
            a_rGl.DrawPart(a_rMesh, 0, a_rObject, 0, 0, nullptr, a_rSlice);
    };
    u32 next = 0;
    for (const Piece& r : a_aPieces)
    {
        if (r.IsWhole() || r.m_ui32First < next)
            continue;
        draw({next, r.m_ui32First - next});
        next = r.m_ui32First + std::min(r.m_ui32Count, ~r.m_ui32First);
        if (r.m_fMissing > 0.0f && r.m_bLeavesFoot)
            draw({.m_ui32First = r.m_ui32First, .m_ui32Count = r.m_ui32Count, .m_bFoot = true});
        if (r.m_fMissing < 1.0f)
            draw({r.m_ui32First, r.m_ui32Count, r.m_fMissing, r.m_afHoles});
    }
    draw({next});
}

void DrawMesh(Mesh& a_rMesh, const Frame* a_pFrame, const Hierarchy* a_pHierarchy)
{
    const MeshGl& rGl = MeshGl::Prepare(a_rMesh);
    shading::MeshValues object;
    if (a_pFrame)
        shading::StoreTransform(a_pFrame->m_World, object.m_aWorld.data());
    u32 features = 0;
    std::optional<Figure> figure = a_pFrame ? a_pFrame->m_pRoot->m_Bearer : std::nullopt;
    if (a_pHierarchy && rGl.m_Skin)
    {
        features = shading::k_Skinned;
        object.m_fFirstBone = f32(shading::AppendBones(GetSkinVectors(*a_rMesh.m_pSkin, *a_pHierarchy)));
        if (!figure)
            figure = {a_pFrame ? a_pFrame->m_World.position : CKVector3(), a_pHierarchy->m_bWatched};
    }
    const std::span<const Piece> aPieces = ScopedPieces::GetCurrent();
    if (!std::ranges::all_of(aPieces, &Piece::IsWhole))
        return DrawPieces(a_rMesh, rGl, object, aPieces);
    for (u32 i = 0; i < rGl.m_aParts.size(); ++i)
        rGl.DrawPart(a_rMesh, i, object, features, 0, figure ? &*figure : nullptr);
}

} // namespace

Atomic::~Atomic()
{
    Attach(nullptr);
}

std::unique_ptr<Atomic> Atomic::Clone() const
{
    const u32 particles = (m_pTank ? m_pTank->GetCapacity() : 0) + (m_pEmitter ? m_pEmitter->GetCapacity() : 0);
    if (particles != 0 && !CanAfford(GetParticleCost(particles)))
        return nullptr;
    auto pClone = std::make_unique<Atomic>();
    pClone->m_pMesh = m_pMesh;
    if (m_pTank)
        pClone->m_pTank = std::make_unique<ParticleTank>(*m_pTank);
    if (m_pEmitter)
        pClone->m_pEmitter = m_pEmitter->Clone();
    pClone->m_pHierarchy = m_pHierarchy;
    pClone->m_pDraw = m_pDraw;
    pClone->m_Sphere = m_Sphere;
    pClone->m_bSphereDirty = m_bSphereDirty;
    return pClone;
}

void Atomic::Attach(Frame* a_pFrame)
{
    if (m_pFrame)
    {
        *m_ppLink = m_pNext;
        if (m_pNext)
            m_pNext->m_ppLink = m_ppLink;
    }
    m_pNext = nullptr;
    m_pFrame = a_pFrame;
    if (m_pFrame)
    {
        m_ppLink = &m_pFrame->m_pFirstAtomic;
        m_pNext = std::exchange(*m_ppLink, this);
        if (m_pNext)
            m_pNext->m_ppLink = &m_pNext;
        m_pFrame->m_bObjectsDirty = true;
    }
}

Material* Atomic::GetMaterial() const
{
    if (m_pTank)
        return m_pTank->m_pMaterial.Get();
    return m_pMesh && !m_pMesh->m_aParts.empty() ? m_pMesh->m_aParts[0].m_pMaterial.Get() : nullptr;
}

void Atomic::SetSphere(const CKSphere& a_rSphere)
{
    m_Sphere = a_rSphere;
    m_bSphereDirty = false;
    if (m_pFrame)
        m_pFrame->m_bObjectsDirty = true;
}

void Atomic::ComputeSphere()
{
    if (m_pTank)
        SetSphere(m_pTank->ComputeSphere());
    else if (m_pMesh)
        SetSphere(m_pMesh->ComputeSphere());
}

void Atomic::UpdateWorldSphere()
{
    m_WorldSphere = m_Sphere;
    if (m_pFrame)
    {
        const CKMatrix& rWorld = m_pFrame->m_World;
        m_WorldSphere.centre = TransformPoint(rWorld, m_Sphere.centre);
        m_WorldSphere.radius *= GetLargestScale(rWorld);
    }
}

void Atomic::DrawDefault(Atomic& a_rAtomic)
{
    if (!Camera::GetCurrent())
        return;
    if (a_rAtomic.m_pTank)
        a_rAtomic.m_pTank->Draw();
    else if (a_rAtomic.m_pMesh)
        DrawMesh(*a_rAtomic.m_pMesh, a_rAtomic.m_pFrame, a_rAtomic.m_pHierarchy);
}

void Atomic::PlaceVertices(std::span<WorldVertex> a_aVertices) const
{
    if (!m_pMesh)
        return;
    const Mesh& rMesh = *m_pMesh;
    std::size_t count = std::min(a_aVertices.size(), rMesh.m_aPositions.size());
    bool normals = rMesh.m_aNormals.size() == rMesh.m_aPositions.size();
    const CKMatrix world = m_pFrame ? m_pFrame->m_World : CKMatrix();
    std::span<const shading::Vec4> aBones;
    if (m_pHierarchy && rMesh.m_pSkin && rMesh.m_pSkin->m_aVertices.size() == rMesh.m_aPositions.size())
        aBones = GetSkinVectors(*rMesh.m_pSkin, *m_pHierarchy);
    for (std::size_t i = 0; i < count; ++i)
    {
        CKVector3 vPosition = rMesh.m_aPositions[i];
        CKVector3 vNormal = normals ? rMesh.m_aNormals[i] : CKVector3();
        if (!aBones.empty())
            PlaceSkinned(rMesh.m_pSkin->m_aVertices[i], aBones, vPosition, vNormal);
        a_aVertices[i].position = TransformPoint(world, vPosition);
        vNormal = TransformVector(world, vNormal);
        NormalizeVector3(vNormal);
        a_aVertices[i].normal = vNormal;
    }
}

} // namespace gfx
