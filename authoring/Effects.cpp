#include "authoring/Effects.h"

#include "engine/CKLevel.h"
#include "engine/CKSector.h"
#include "fx/effects/CKParticlesEffectFx.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/particles/CKParticlesCpnt.h"
#include "fx/particles/CKSrvFxParticlesAccessor.h"
#include "render/CParticleGeometry.h"
#include "render/CSGSectorRoot.h"
#include "ui/widgets/CBillboard2d.h"

#include <algorithm>
#include <numeric>

namespace
{
CSGBranch& GetLastingRoot(CKLevelDraft& a_rLevel)
{
    return *a_rLevel.m_pLevel->GetSector(0)->m_pSceneRoot;
}

gfx::Ref<gfx::Mesh> Copy(const gfx::Mesh& a_rMesh)
{
    gfx::Ref<gfx::Mesh> pCopy = gfx::Mesh::Create();
    pCopy->m_ui32Flags = a_rMesh.m_ui32Flags;
    pCopy->m_bStrip = a_rMesh.m_bStrip;
    pCopy->m_aPositions = a_rMesh.m_aPositions;
    pCopy->m_aNormals = a_rMesh.m_aNormals;
    pCopy->m_aUvs = a_rMesh.m_aUvs;
    pCopy->m_aColours = a_rMesh.m_aColours;
    pCopy->m_aParts = a_rMesh.m_aParts;
    for (gfx::Mesh::Part& rPart : pCopy->m_aParts)
    {
        const gfx::Ref<gfx::Texture> pTexture = rPart.m_pMaterial ? rPart.m_pMaterial->m_pTexture : nullptr;
        rPart.m_pMaterial = gfx::Material::Create();
        rPart.m_pMaterial->m_pTexture = pTexture;
    }
    return pCopy;
}

CGeometry* MakeGeometry(CKLevelDraft& a_rLevel, const FxLook& a_rLook)
{
    if (!a_rLook.m_pMesh)
    {
        auto* pParticles = a_rLevel.New<CParticleGeometry>();
        pParticles->SetTank(std::make_unique<gfx::ParticleTank>(a_rLook.m_ui32Particles, a_rLook.m_ui32ParticleArrays));
        return pParticles;
    }
    auto* pGeometry = a_rLevel.New<CGeometry>();
    pGeometry->m_pAtomic = std::make_unique<gfx::Atomic>();
    pGeometry->m_pAtomic->m_pMesh = Copy(*a_rLook.m_pMesh);
    pGeometry->RecomputeBoundingSphere();
    return pGeometry;
}
} // namespace

gfx::Ref<gfx::Mesh> MakeStrip(u32 a_ui32Vertices)
{
    gfx::Ref<gfx::Mesh> pMesh = gfx::Mesh::Create();
    pMesh->m_ui32Flags = gfx::Mesh::k_Prelit | gfx::Mesh::k_ModulateColour;
    pMesh->m_bStrip = true;
    pMesh->m_aPositions.resize(a_ui32Vertices);
    pMesh->m_aUvs.resize(a_ui32Vertices);
    pMesh->m_aColours.resize(a_ui32Vertices);
    gfx::Mesh::Part& rPart = pMesh->m_aParts.emplace_back();
    rPart.m_pMaterial = gfx::Material::Create();
    rPart.m_aIndices.resize(a_ui32Vertices);
    std::iota(rPart.m_aIndices.begin(), rPart.m_aIndices.end(), u16(0));
    return pMesh;
}

CNode* AddFxNode(CKLevelDraft& a_rLevel, const FxLook& a_rLook)
{
    if (!a_rLook.m_pMesh && a_rLook.m_ui32Particles == 0)
        return nullptr;
    auto* pNode = a_rLevel.New<CNode>();
    pNode->SetHidden(true);
    GetLastingRoot(a_rLevel).AddChild(*pNode);
    pNode->m_pFirstGeometry = AddFxGeometry(a_rLevel, a_rLook);
    return pNode;
}

CGeometry* AddFxGeometry(CKLevelDraft& a_rLevel, const FxLook& a_rLook)
{
    CGeometry* pGeometry = MakeGeometry(a_rLevel, a_rLook);
    auto* pMaterial = pGeometry->m_pMaterial = a_rLevel.New<CMaterial>();
    pMaterial->SetGeometry(pGeometry);
    pMaterial->SetKind(a_rLook.m_eMaterial);
    if (a_rLook.m_pTexture)
        pMaterial->SetTexture(a_rLook.m_pTexture);
    pMaterial->m_ui32Flags |= CMaterial::k_Alpha | CMaterial::k_Blending;
    pGeometry->SetDrawMode(a_rLook.m_eDrawMode);
    if (a_rLook.m_pMesh) // with the particles: while other meshes fade, they hide what is behind them
    {
        constexpr u32 k_ui32ParticleList = 13;
        pGeometry->m_ui32RenderFlags &= ~CGeometry::k_RenderListMask;
        pGeometry->m_ui32RenderFlags |= k_ui32ParticleList | CGeometry::k_FixedList;
    }
    return pGeometry;
}

CWidget2dBase* AddFxPicture(CKLevelDraft& a_rLevel)
{
    auto* pPicture = a_rLevel.New<CBillboard2d>();
    pPicture->m_eKind = CWidget2dBase::k_Picture;
    pPicture->m_eHAlign = CWidget2dBase::k_Centre;
    pPicture->m_eVAlign = CWidget2dBase::k_Middle;
    pPicture->Show();
    return pPicture;
}

std::vector<CKFxBase*>& GetFxPool(CKLevelDraft& a_rLevel, const CKFxDataBase& a_rData)
{
    CKSrvFx& rService = *a_rLevel.GetService<CKSrvFx>();
    if (a_rData.IsSingleInstance())
        return rService.m_apSingle;
    auto& raClasses = rService.m_aClasses;
    auto pClass = std::ranges::find(raClasses, a_rData.GetNodeFxClassId(), &CKSrvFx::FxClass::m_FullId);
    if (pClass == raClasses.end())
        pClass = raClasses.insert(pClass, {{}, a_rData.GetNodeFxClassId()});
    auto pVariant = std::ranges::find(pClass->m_aVariants, a_rData.m_ui8Variant, &CKSrvFx::Variant::m_ui8Key);
    if (pVariant == pClass->m_aVariants.end())
        pVariant = pClass->m_aVariants.insert(pVariant, {a_rData.m_ui8Variant, {}});
    return pVariant->m_apInstances;
}

CParticlesNodeFx* AddParticlesNode(CKLevelDraft& a_rLevel, CSGBranch& a_rParent, const CKVector3& a_vPlace,
                                   std::unique_ptr<gfx::Emitter> a_pEmitter, gfx::Ref<gfx::Texture> a_pTexture,
                                   CDrawMode a_eDrawMode)
{
    auto* pGeometry = a_rLevel.New<CParticleGeometry>();
    pGeometry->SetEmitter(std::move(a_pEmitter));
    pGeometry->GetRenderMaterial()->m_pTexture = std::move(a_pTexture);
    pGeometry->SetDrawMode(a_eDrawMode);

    auto* pNode = a_rLevel.New<CParticlesNodeFx>();
    pNode->m_pFirstGeometry = pGeometry;
    pNode->m_bFog = a_eDrawMode == CDrawMode::Blended; // added fog would shine
    pNode->SetPosition(a_vPlace);
    a_rParent.AddChild(*pNode);
    return pNode;
}

void AddParticlesEffects(CKLevelDraft& a_rLevel, const CKFxDataBase& a_rData, u32 a_ui32Count,
                         const gfx::Emitter& a_rEmitter, gfx::Ref<gfx::Texture> a_pTexture, CDrawMode a_eDrawMode)
{
    for (auto* pPlayer : AddFxPool<CKParticlesEffectNodeFx>(a_rLevel, a_rData, a_ui32Count))
    {
        pPlayer->m_pParticleNode =
            AddParticlesNode(a_rLevel, GetLastingRoot(a_rLevel), {}, a_rEmitter.Clone(), a_pTexture, a_eDrawMode);
        pPlayer->m_pParticleNode->SetFlags(CParticlesNodeFx::k_UpdateUnseen, true); // it moves on while they still fly
        pPlayer->m_pParticleNode->SetHidden(true);
    }
}

CKSrvFxParticlesAccessor* AddBurstSource(CKLevelDraft& a_rLevel, std::unique_ptr<gfx::Emitter> a_pEmitter,
                                         gfx::Ref<gfx::Texture> a_pTexture, CDrawMode a_eDrawMode)
{
    using Node = CParticlesNodeFx;
    a_pEmitter->m_Points.emplace();
    auto* pAccessor = a_rLevel.New<CKSrvFxParticlesAccessor>();
    auto* pSource = pAccessor->m_pTarget = a_rLevel.New<CKParticlesCpnt>();
    pSource->m_pParticleNode = AddParticlesNode(a_rLevel, GetLastingRoot(a_rLevel), {}, std::move(a_pEmitter),
                                                std::move(a_pTexture), a_eDrawMode);
    pSource->m_pParticleNode->SetFlags(Node::k_UpdateUnseen | Node::k_PerPoint | Node::k_PointsForOnce, true);
    a_rLevel.GetService<CKSrvFx>()->m_apParticles.push_back(pSource);
    return pAccessor;
}
