#pragma once

// Effects for the sample data and the tests.
//
// A level that wants one holds its data, which its users refer to, and a pool of players that show it:
//
//     auto* pSpray = rLevel.New<CKSparkFxData>();
//     AddFxPool<CKSparkNodeFx>(rLevel, *pSpray, 8, {.m_ui32Particles = 64, .m_pTexture = pStreak});
//
// Data of the same class and variant share their pool. Without one they play nothing.

#include "authoring/CKLevelDraft.h"
#include "fx/CKFxDataBase.h"
#include "fx/CKNode2dFxBase.h"
#include "fx/CKNodeFxBase.h"
#include "fx/CKSrvFx.h"
#include "platform/gfx/Emitter.h"
#include "platform/gfx/Mesh.h"
#include "platform/gfx/ParticleTank.h"
#include "render/CDrawMode.h"
#include "render/CMaterial.h"

class CKParticlesCpnt;
class CKSrvFxParticlesAccessor;
class CNode;
class CParticlesNodeFx;
class CSGBranch;

// What a player shows: a mesh, or a tank of particles.
struct FxLook
{
    gfx::Ref<gfx::Mesh> m_pMesh = {};
    u32 m_ui32Particles = 0;
    u32 m_ui32ParticleArrays = gfx::ParticleTank::k_Matrices | gfx::ParticleTank::k_Colours;
    gfx::Ref<gfx::Texture> m_pTexture = {};
    CDrawMode m_eDrawMode = CDrawMode::Additive;
    CMaterial::Kind m_eMaterial = CMaterial::Kind::Plain; // UvTransform for a texture that is moved
};

// A strip without a shape yet, for players that bend it.
gfx::Ref<gfx::Mesh> MakeStrip(u32 a_ui32Vertices);

// With a mesh, material and particles of its own: players rewrite them.
CGeometry* AddFxGeometry(CKLevelDraft& a_rLevel, const FxLook& a_rLook);
// A hidden node that is always there.
CNode* AddFxNode(CKLevelDraft& a_rLevel, const FxLook& a_rLook);

// A widget that isn't shown yet, for players that lie flat over the picture.
CWidget2dBase* AddFxPicture(CKLevelDraft& a_rLevel);

std::vector<CKFxBase*>& GetFxPool(CKLevelDraft& a_rLevel, const CKFxDataBase& a_rData);

// Answers the new players, for what they have beside their node. Without a look they have none.
template <class Player>
std::vector<Player*> AddFxPool(CKLevelDraft& a_rLevel, const CKFxDataBase& a_rData, u32 a_ui32Count,
                               const FxLook& a_rLook = {})
{
    std::vector<Player*> apPlayers;
    for (u32 i = 0; i < a_ui32Count; ++i)
    {
        auto* pPlayer = apPlayers.emplace_back(a_rLevel.New<Player>());
        if constexpr (std::derived_from<Player, CKNode2dFxBase>)
            pPlayer->m_pWidget = AddFxPicture(a_rLevel);
        else
            pPlayer->m_pNode = AddFxNode(a_rLevel, a_rLook);
        GetFxPool(a_rLevel, a_rData).push_back(pPlayer);
    }
    return apPlayers;
}

// Particles that are born on a node of their own. Nothing is emitted before somebody asks for it.
CParticlesNodeFx* AddParticlesNode(CKLevelDraft& a_rLevel, CSGBranch& a_rParent, const CKVector3& a_vPlace,
                                   std::unique_ptr<gfx::Emitter> a_pEmitter, gfx::Ref<gfx::Texture> a_pTexture,
                                   CDrawMode a_eDrawMode = CDrawMode::Blended);

// Players for CKParticlesEffectFxData, each with an emitter like the given one.
void AddParticlesEffects(CKLevelDraft& a_rLevel, const CKFxDataBase& a_rData, u32 a_ui32Count,
                         const gfx::Emitter& a_rEmitter, gfx::Ref<gfx::Texture> a_pTexture,
                         CDrawMode a_eDrawMode = CDrawMode::Blended);

// A node for bursts at any place, up to 64 in a frame. Effects refer to it through the accessor.
CKSrvFxParticlesAccessor* AddBurstSource(CKLevelDraft& a_rLevel, std::unique_ptr<gfx::Emitter> a_pEmitter,
                                         gfx::Ref<gfx::Texture> a_pTexture, CDrawMode a_eDrawMode = CDrawMode::Blended);
