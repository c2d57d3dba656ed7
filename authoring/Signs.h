#pragma once

// For the signs that players put into the world or onto the screen. Meshes are white: textures and colours come later.

#include "authoring/CKLevelDraft.h"
#include "platform/gfx/Mesh.h"
#include "render/CKGraphic.h"
#include "render/CRenderer.h"
#include "render/CSGRootNode.h"

#include <array>

// What hangs from it lies flat on the screen.
inline CSGRootNode& GetFlatRoot(CKLevelDraft& a_rLevel)
{
    CSGRootNode*& rpRoot = a_rLevel.m_pGraphic->m_pRenderer->m_pPersistentSceneRoot;
    if (!rpRoot)
        rpRoot = a_rLevel.New<CSGRootNode>();
    return *rpRoot;
}

enum class SignSide : u8
{
    Front, // seen against its z, like icons and gauges
    Back,  // seen along it, like cursors
};

// One metre, or one picture, in width and height.
inline gfx::Ref<gfx::Mesh> MakeSign(SignSide a_eSide, f32 a_fSize = 1.0f, f32 a_fDepth = 0.0f)
{
    gfx::Ref<gfx::Mesh> pMesh = gfx::Mesh::Create();
    pMesh->m_ui32Flags = gfx::Mesh::k_ModulateColour;
    const f32 x = a_eSide == SignSide::Front ? 0.5f * a_fSize : -0.5f * a_fSize;
    const f32 y = 0.5f * a_fSize;
    pMesh->m_aPositions = {{-x, y, a_fDepth}, {x, y, a_fDepth}, {x, -y, a_fDepth}, {-x, -y, a_fDepth}};
    pMesh->m_aUvs = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
    gfx::Mesh::Part& rPart = pMesh->m_aParts.emplace_back();
    rPart.m_pMaterial = gfx::Material::Create();
    rPart.m_aIndices = {0, 3, 2, 0, 2, 1};
    return pMesh;
}

// A pie of radius 1 for radial gauges, which bend its rim.
inline gfx::Ref<gfx::Mesh> MakePie(u32 a_ui32Vertices)
{
    gfx::Ref<gfx::Mesh> pMesh = gfx::Mesh::Create();
    pMesh->m_ui32Flags = gfx::Mesh::k_ModulateColour;
    pMesh->m_aPositions.resize(a_ui32Vertices);
    pMesh->m_aUvs.resize(a_ui32Vertices);
    gfx::Mesh::Part& rPart = pMesh->m_aParts.emplace_back();
    rPart.m_pMaterial = gfx::Material::Create();
    for (u32 i = 2; i < a_ui32Vertices; ++i)
        rPart.m_aIndices.insert(rPart.m_aIndices.end(), {u16(0), u16(i), u16(i - 1)});
    return pMesh;
}
