#pragma once

// The Chaff: scarecrows who have woken, as enemies that are ready for a pool.
//
//     ChaffMaker chaff(rLevel, rShop.m_Sounds);
//     rPool.AddMember(&chaff.Add(CKHkQ4Enemy::k_Rake));

#include "authoring/Copies.h"
#include "authoring/World.h"
#include "enemies/CKHkQ4Enemy.h"
#include "sample/figures/ChaffMeshes.h"
#include "sample/sound/Sounds.h"

#include <map>

class CAnimationDictionary;
class CKExplosionFxData;
class CKQ4EnemyCpnt;
class CKQuakeCpnt;
class CKShadowCpnt;
class CParticlesNodeFx;
class CTrailNodeFx;

// All of one maker share meshes, clips, ribbons and bursts. Daylight comes after it.
class ChaffMaker
{
public:
    ChaffMaker(SampleLevel& a_rLevel, Sounds& a_rSounds);

    CKHkQ4Enemy& Add(u8 a_ui8Type);
    // The numbers of one kind of them, with what is seen of their ends.
    CKQ4EnemyCpnt& AddTuning(u8 a_ui8Type, u32 a_ui32Variant, bool a_bAttacks = true);

    // To be set before the first one comes.
    bool m_bGiveWay = true; // to whoever the camera watches
    CKColour m_Coat = figure::k_ChaffCoat;

private:
    struct Type
    {
        CAnimationDictionary* m_pClips = nullptr;
        CloneModel m_Body;
        std::vector<CloneModel> m_aParts;
    };
    const Type& GetType(u8 a_ui8Type);
    void AddRibbons();
    CParticlesNodeFx* AddBurst(CKVector3 a_vColour, f32 a_fSize, f32 a_fSpeed, u8 a_ui8Count);

    SampleLevel& m_rLevel;
    Sounds& m_rSounds;
    gfx::Ref<gfx::Texture> m_pLamp;
    std::map<u8, Type> m_aTypes;
    std::vector<CTrailNodeFx*> m_apRibbons;
    std::vector<CParticlesNodeFx*> m_apBursts;
    CParticlesNodeFx* m_pSplinters = nullptr;
    CKShadowCpnt* const m_pShadow;
    CKQuakeCpnt* const m_pShake;
    CKExplosionFxData* const m_pBlow;
    CKExplosionFxData* const m_pStraw;
};
