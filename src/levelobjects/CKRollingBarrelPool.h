#pragma once

// The barrels that one or several launchers let roll, and what all of them look, sound and strike like.

#include "core/CKBaseObject.h"
#include "core/CKMath.h"
#include "fx/shadow/CKShadowCasterInfo.h"
#include "mechanisms/CKMecaCpntBase.h"
#include "render/curves/CKKeyArray.h"

#include <vector>

class CKBoundingVolumeBase;
class CKFxDataBase;
class CKShadowCpnt;
class CKSoundList;
class CNode;
class CParticlesNodeFx;

struct CKRollingBarrel
{
    void TransferBody(CKBodyIo& a_rIo);

    CNode* m_pBody = nullptr;     // on the ground
    CNode* m_pSpinning = nullptr; // hangs from it, and is hidden while nobody has the barrel
    CKBoundingVolumeBase* m_pVolume = nullptr;
    CKSoundList* m_pSounds = nullptr;

    // While it rolls:
    f32 m_fDistance = 0.0f; // along the track
    f32 m_fShown = 0.0f;    // where it is seen
    f32 m_fSpeed = 0.0f;
    f32 m_fSquashTime = 0.0f; // 0: as round as ever
    CKVector3 m_vTangent;
    CKVector3 m_vHeading;
    CKShadowCasterInfo m_Shadow;
    bool m_bTaken = false;
};

class CKRollingBarrelPool : public CKClass<CKRollingBarrelPool, CKBaseObject, 12, 70>
{
public:
    enum Sound : u32
    {
        k_BounceSound,
        k_RollSound, // a loop
    };

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;

    CKRollingBarrel* TakeBarrel(); // null: all of them roll
    static void GiveBack(CKRollingBarrel& a_rBarrel) { a_rBarrel.m_bTaken = false; }
    f32 SquashScale(f32 a_fTime) const; // of its height
    void AddBounceMark(const CKVector3& a_vPoint) const;
    void AddTrail(const CNode& a_rSpinning) const; // in every frame

    std::vector<CKRollingBarrel> m_aBarrels; // stay where they are
    f32 m_fRadius = 0.45f;
    CKShadowCpnt* m_pShadow = nullptr;
    f32 m_fSquashTime = 0.25f;
    CKKeyArray m_Squash = {{{0.0f, 1.0f}, {0.3f, 0.75f}, {0.7f, 1.1f}, {1.0f, 1.0f}}}; // by the share of that time
    bool m_bExplodeOnContact = false;                                                  // and where the track ends
    bool m_bTrailParticles = false;
    CKFxDataBase* m_pExplosionData = nullptr;
    CParticlesNodeFx* m_pBounceMarks = nullptr;
    CParticlesNodeFx* m_pTrail = nullptr;
    CParticlesNodeFx* m_pTrailFx1 = nullptr;
    CParticlesNodeFx* m_pTrailFx2 = nullptr;
    f32 m_fBounceRateMin = 0.9f;
    f32 m_fBounceRateMax = 1.1f;
    bool m_bRollSound = true;
    u8 m_ui8Damage = 1;
    f32 m_fHitSpeed = 6.0f;
    f32 m_fHitVerticalSpeed = 3.0f;
    f32 m_fHitBrakeFactor = 1.0f;
    std::vector<CKVector3> m_avTrailPoints; // on what spins; none: in its middle
};

// Further objects that belong to barrels. Nobody asks for them.
class CKRollingBarrelCpnt : public CKClass<CKRollingBarrelCpnt, CKMecaCpntBase, 6, 54>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;

    std::vector<CKBaseObject*> m_aRefs;
};
