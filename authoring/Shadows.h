#pragma once

// Shadows for the levels of the sample and the tests. Casters register with CKSrvShadow.

#include "authoring/CKLevelDraft.h"
#include "engine/CKLevel.h"
#include "engine/CKSector.h"
#include "fx/shadow/CKSrvShadow.h"
#include "render/CNode.h"
#include "render/CParticleGeometry.h"
#include "render/CSGSectorRoot.h"

// Room for so many at the same time, and for as many casters that wait. The texture is a soft white blob.
inline CKSrvShadow* MakeShadows(CKLevelDraft& a_rLevel, gfx::Ref<gfx::Texture> a_pTexture, u32 a_ui32Most = 64)
{
    using enum gfx::ParticleTank::Array;
    auto* pGeometry = a_rLevel.New<CParticleGeometry>();
    pGeometry->SetTank(std::make_unique<gfx::ParticleTank>(a_ui32Most, k_Matrices | k_Colours | k_UvRects));
    pGeometry->SetDrawMode(CDrawMode::Blended);
    auto* pNode = a_rLevel.New<CNode>();
    pNode->m_pFirstGeometry = pGeometry;
    pNode->SetHidden(true);
    a_rLevel.m_pLevel->GetSector(0)->m_pSceneRoot->AddChild(*pNode);

    auto* pService = a_rLevel.GetService<CKSrvShadow>();
    pService->m_ui32MostShadows = pService->m_ui32MostWaiting = a_ui32Most;
    pService->m_pShadowNode = pNode;
    pService->m_pShadowGeometry = pGeometry;
    pService->m_pTexture = std::move(a_pTexture);
    pService->m_aCells = {{}};
    return pService;
}
