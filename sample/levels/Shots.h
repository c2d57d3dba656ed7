#pragma once

// What flies in a level. It has only those kinds that somebody asks for.
//
//     LetThrow(rLevel, rTuning, rShop.m_Shots.GetTurnips());

#include "authoring/Projectiles.h"
#include "authoring/stage/Stage.h"
#include "sample/sound/Sounds.h"

class CParticlesNodeFx;

class Shots
{
public:
    Shots(Stage& a_rStage, Sounds& a_rSounds) : m_rStage(a_rStage), m_rSounds(a_rSounds) {}

    CKProjectileTypeBallisticPFX& GetTurnips(); // of the Chaff: they hurt heroes
    CKProjectileTypeTargetLock& GetVolley();    // of heroes, from above
    CKBomb& GetBombs();
    CKProjectileTypeSplineLock& GetCoins(); // to the purse in the display and back
    CKProjectileTypeFromExplosion& GetStraw();
    CKProjectileTypeScrap& GetDebris(); // of wood
    CKProjectileTypeScrap& GetRubble();
    CKSandal& GetHats();

private:
    using Nodes = std::vector<CNode*>;

    Nodes AddCopies(const Model& a_rModel, u32 a_ui32Count); // all in the picture are drawn in one go
    Nodes AddModels(const Model& a_rModel, u32 a_ui32Count); // these can fade
    CParticlesNodeFx* AddBurst(const CKVector3& a_vColour, f32 a_fSize, f32 a_fSpeed, u8 a_ui8Count);

    Stage& m_rStage;
    Sounds& m_rSounds;
    SampleLevel& m_rLevel = m_rStage.m_rLevel;
    CKProjectileTypeBallisticPFX* m_pTurnips = nullptr;
    CKProjectileTypeTargetLock* m_pVolley = nullptr;
    CKBomb* m_pBombs = nullptr;
    CKProjectileTypeSplineLock* m_pCoins = nullptr;
    CKProjectileTypeFromExplosion* m_pStraw = nullptr;
    CKProjectileTypeScrap* m_pDebris = nullptr;
    CKProjectileTypeScrap* m_pRubble = nullptr;
    CKSandal* m_pHats = nullptr;
};
