#include "sample/levels/Shots.h"

#include "authoring/Copies.h"
#include "authoring/Effects.h"
#include "authoring/Sprites.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/particles/CKParticlesCpnt.h"
#include "fx/particles/CKSrvFxParticlesAccessor.h"
#include "fx/shadow/CKShadowCpnt.h"
#include "game/CKQ4GameManager.h"
#include "levelobjects/projectiles/CKBomb.h"
#include "levelobjects/projectiles/CKProjectileTypeSplineLock.h"
#include "levelobjects/projectiles/CKProjectileTypeTargetLock.h"
#include "render/CClone.h"
#include "render/CSGRootNode.h"
#include "sample/figures/ChaffMeshes.h"
#include "sample/figures/HeroEffects.h"
#include "sample/props/Blasts.h"
#include "sample/props/BonusModels.h"
#include "sample/props/Palette.h"
#include "sample/sound/Noises.h"

namespace
{
constexpr Finish k_Sheaf = {Stuff::Plain, Rgb(0xE8C468)}, k_Plum = {Stuff::Plain, Rgb(0x7C4470)};

// Tied in the middle.
Model MakeSheaf()
{
    Model sheaf;
    sheaf.AddTurned(k_Sheaf, {0, -0.35f, 0}, {{0.2f, 0.0f}, {0.09f, 0.35f}, {0.23f, 0.7f}, {0.0f, 0.62f}}, 9);
    sheaf.AddTurned(k_Plum, {}, {{0.1f, -0.05f}, {0.12f, 0.0f}, {0.1f, 0.05f}}, 9);
    return sheaf;
}

Model MakeBomb()
{
    Model bomb;
    bomb.AddEgg(k_Iron, {}, {0.2f, 0.2f, 0.2f}, 12);
    bomb.AddTurned({Stuff::Plain, k_Red}, {0, 0.17f, 0}, {{0.07f, 0.0f}, {0.07f, 0.07f}, {0.0f, 0.07f}}, 8);
    bomb.AddBeam(k_Linen, {0, 0.2f, 0}, {0.05f, 0.34f, 0}, 0.03f);
    return bomb;
}

// As the Chaff wear it, on the ground.
Model MakeHat()
{
    Model hat;
    hat.AddTurned(k_Sheaf, {}, {{0.45f, 0.0f}, {0.45f, 0.03f}, {0.19f, 0.06f}, {0.14f, 0.26f}, {0.0f, 0.33f}}, 12);
    hat.AddTurned(k_Plum, {}, {{0.2f, 0.06f}, {0.19f, 0.11f}, {0.16f, 0.11f}}, 12);
    return hat;
}

Model MakeStraws()
{
    Model straws;
    for (const f32 aside : {-0.05f, 0.0f, 0.05f})
        straws.AddBeam(k_Sheaf, {aside, 0, -0.2f}, {-aside, 0.02f, 0.2f}, 0.025f);
    return straws;
}

Model MakeSplinter()
{
    Model splinter;
    splinter.AddBox(k_Planks, {0, -0.05f, 0}, {0.14f, 0.1f, 0.34f});
    return splinter;
}
} // namespace

Shots::Nodes Shots::AddCopies(const Model& a_rModel, u32 a_ui32Count)
{
    CloneModel model{.m_ui32Value = gfx::InstanceSet::Instance::k_GivesWay};
    for (const auto& [eStuff, rPart] : a_rModel.m_Parts)
        AddCloneElement(m_rLevel, model, rPart.MakeMesh(GetTexture(eStuff)));
    Nodes apCopies;
    while (apCopies.size() < a_ui32Count)
        apCopies.push_back(AddClone<CClone>(m_rLevel, *m_rLevel.m_pSceneRoot, model, {}));
    return apCopies;
}

Shots::Nodes Shots::AddModels(const Model& a_rModel, u32 a_ui32Count)
{
    Nodes apModels;
    while (apModels.size() < a_ui32Count)
        apModels.push_back(m_rStage.AddMovable(a_rModel, *m_rLevel.m_pSceneRoot, {}));
    return apModels;
}

// Wherever something ends.
CParticlesNodeFx* Shots::AddBurst(const CKVector3& a_vColour, f32 a_fSize, f32 a_fSpeed, u8 a_ui8Count)
{
    auto pEmitter = std::make_unique<gfx::Emitter>(120);
    pEmitter->m_fLife = 0.5f;
    pEmitter->m_fLifeVariation = 0.15f;
    pEmitter->m_vBox = {0.15f, 0.15f, 0.15f};
    pEmitter->m_fSpeed = a_fSpeed;
    pEmitter->m_fSpeedVariation = 0.5f * a_fSpeed;
    pEmitter->m_vDirectionVariation = {1.0f, 0.6f, 1.0f};
    pEmitter->m_vForce = {0, -6.0f, 0};
    pEmitter->m_StartColour = {a_vColour.x, a_vColour.y, a_vColour.z, 1.0f};
    pEmitter->m_EndColour = {a_vColour.x, a_vColour.y, a_vColour.z, 0.0f};
    const CKVector2 vSize = CKVector2{1, 1} * a_fSize;
    pEmitter->m_Sizes = {vSize, vSize * 0.4f, vSize * 0.5f, {}};
    CParticlesNodeFx* pNode = AddBurstSource(m_rLevel, std::move(pEmitter), m_rLevel.AddTexture("blob", PaintBlob()))
                                  ->m_pTarget->m_pParticleNode;
    pNode->m_ui8PerEmission = a_ui8Count;
    return pNode;
}

CKProjectileTypeBallisticPFX& Shots::GetTurnips()
{
    constexpr u32 k_ui32InTheAir = 6;
    if (m_pTurnips)
        return *m_pTurnips;
    CloneModel model{.m_ui32Value = gfx::InstanceSet::Instance::k_GivesWay};
    AddCloneElement(m_rLevel, model, figure::MakeTurnip());
    Nodes apTurnips;
    while (apTurnips.size() < k_ui32InTheAir)
        apTurnips.push_back(AddClone<CClone>(m_rLevel, *m_rLevel.m_pSceneRoot, model, {}));
    m_pTurnips = &AddTurnips(m_rLevel, apTurnips);
    m_pTurnips->m_pImpactParticles = AddBurst({0.92f, 0.84f, 0.9f}, 0.17f, 2.4f, 12);
    m_pTurnips->m_pFlyBySounds = m_rSounds.AddList(std::vector(k_ui32InTheAir, MakeWhoosh(0.5f, 1500.0f)), 3.0f, 25.0f);
    m_pTurnips->m_ui32Flags |= CKProjectileTypeBallisticPFX::k_FlyBySound;
    return *m_pTurnips;
}

CKProjectileTypeTargetLock& Shots::GetVolley()
{
    if (!m_pVolley)
        m_pVolley = &AddVolley(m_rLevel, AddCopies(MakeSheaf(), 6), AddStrawBurst(m_rLevel, m_rSounds));
    return *m_pVolley;
}

CKBomb& Shots::GetBombs()
{
    if (m_pBombs)
        return *m_pBombs;
    m_pBombs = &AddBombs(m_rLevel, AddModels(MakeBomb(), 3), AddExplosion(m_rLevel, m_rSounds.AddBang()));
    m_pBombs->m_apFuseParticles.fill(AddBurst({1.0f, 0.8f, 0.3f}, 0.09f, 1.6f, 2));
    m_pBombs->m_pShadow = m_rLevel.New<CKShadowCpnt>();
    m_pBombs->m_pShadow->m_fWidth = m_pBombs->m_pShadow->m_fLength = 0.6f;
    return *m_pBombs;
}

CKProjectileTypeSplineLock& Shots::GetCoins()
{
    if (!m_pCoins)
        m_pCoins = &AddCoins(m_rLevel, AddModels(MakeBonus(CKQ4GameManager::k_Coin), 10));
    return *m_pCoins;
}

CKProjectileTypeFromExplosion& Shots::GetStraw()
{
    if (!m_pStraw)
        m_pStraw = &AddStraw(m_rLevel, AddCopies(MakeStraws(), 24));
    return *m_pStraw;
}

CKProjectileTypeScrap& Shots::GetDebris()
{
    if (!m_pDebris)
        m_pDebris = &AddDebris(m_rLevel, AddCopies(MakeSplinter(), 24));
    return *m_pDebris;
}

CKProjectileTypeScrap& Shots::GetRubble()
{
    Model stone;
    stone.AddEgg(k_Masonry, {}, {0.13f, 0.09f, 0.11f}, 5);
    if (!m_pRubble)
        m_pRubble = &AddDebris(m_rLevel, AddCopies(stone, 16));
    return *m_pRubble;
}

CKSandal& Shots::GetHats()
{
    if (!m_pHats)
        m_pHats = &AddHats(m_rLevel, AddModels(MakeHat(), 6));
    return *m_pHats;
}
