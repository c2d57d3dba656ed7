#pragma once

// Base of enemies: what hangs on them, where they stand, and their life between pool and fight.
//
// An enemy waits in a pool, switched off and hidden. A squad that takes him out gives him its numbers and itself, then
// calls Spawn, then PlaceAt. Despawn takes everything back that he has borrowed.

#include "core/CKMath.h"
#include "enemies/CKEnemyRig.h"
#include "engine/CKHkBase.h"
#include "fx/shadow/CKShadowCasterInfo.h"
#include "render/CAnimChannel.h"
#include "world/CKGroundHit.h"
#include "world/CKPathFindingCpnt.h"
#include "world/CKSrvAvoidance.h"

#include <span>
#include <vector>

class CDynamicGround;
class CKEnemyResourceSet;
class CKGrpFightZone;
class CKGrpSquad;
class CKQ4EnemyCpnt;
class CKShadowCpnt;
class CKSound;
class CNode;
class CSGLeaf;
class CSGHotSpot;
struct CKFormationRecord;

// How somebody comes into the world.
enum class EnemyAppearance : u8
{
    OnHisSlot,
    AtOnce,
    FromAbove,
    WalksIn, // from where nobody can walk
};

class CKHkEnemyBase : public CKClass<CKHkEnemyBase, CKHkBase, 2, 80>
{
public:
    enum EnemyFlag : u32 // in the object's flag word
    {
        k_Released = 1 << 3, // his frames do nothing: his squad takes him back
        k_OutOfPlay = 1 << 4,
        k_DeathHandled = 1 << 5, // by his squad
        k_Fell = 1 << 6,
        k_OffGraph = 1 << 7, // on purpose: until he is back, no closed cell stops him
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void Unload() override;
    void Update(const CKTimer& a_rTimer) override;
    void OnSectorUnloaded(u32 a_ui32Sector) override;
    CAnimBlendDriver* GetNodeTransform() override;

    // For his squad.
    virtual void Spawn();
    virtual void PlaceAt(const CKVector3& a_vPosition, const CKVector3& a_vDirection,
                         EnemyAppearance a_eHow = EnemyAppearance::OnHisSlot);
    virtual void Despawn();
    virtual CKFormationRecord& GetFormationRecord() = 0;

    CKEnemyResourceSet* GetResources() const; // by his squad's zone
    CNode* GetModel() const;                  // what is seen of him: his own node draws nothing
    bool IsInPicture() const;                 // heroes only see him then
    const CKGrpFightZone* GetZone() const;    // null without a squad
    const CCollisionMeshBase* GetGround() const { return m_GroundHit.m_pMesh; }
    const char* GetWhyLost() const { return m_szWhyLost; } // why he had to go without a blow

    // --- From the level's file
    std::vector<CKEnemyResourceSet*> m_apResourceSets; // one for each look that zones ask for
    std::vector<CKEnemyAttachCode> m_aModelCodes;
    std::vector<CKEnemyAttachCode> m_aPartCodes;
    std::vector<CKEnemyVolume> m_aVolumes;
    std::vector<CKEnemyVolumeGroup> m_aVolumeGroups;
    std::vector<CKEnemyAttackSphere> m_aAttackSpheres;
    std::vector<CKEnemyParticles> m_aParticles;
    std::vector<CKEnemyTrail> m_aTrails;
    u8 m_ui8Type = 0;
    CKVector3 m_vPosition;
    CKVector3 m_vVelocity; // of his own walk; while he moves, he and a hero make room for each other
    CKPathFindingCpnt m_PathFinding;
    CKAvoider m_Avoider;
    CKShadowCpnt* m_pShadow = nullptr;

    // --- From his squad
    CKGrpSquad* m_pSquad = nullptr;
    CKQ4EnemyCpnt* m_pTuning = nullptr;

protected:
    virtual void ResetDefaults(); // whenever he comes out of the pool
    // After the position has been changed: true when the move stands. Else he is where he was, or out of play.
    virtual bool CommitPosition();

    bool FindGround(const CKVector3& a_vPoint); // below the point, into m_GroundHit
    bool LosePlace(const char* a_szWhy);        // he is out of play. Answers false

    // What hangs on him, by its number. What doesn't exist is passed over.
    CSGHotSpot* GetHotSpot(std::size_t a_Spot) const;
    CKVector3 GetHotSpotPosition(std::size_t a_Spot) const; // without it, where he stands
    void EnableVolume(std::size_t a_Volume);
    std::span<const CKEnemyVolume> GetVolumeGroup(std::size_t a_Group) const;
    void EnableVolumeGroup(std::size_t a_Group);
    void DisableVolumeGroup(std::size_t a_Group);
    void CreateAttackSphere(std::size_t a_Sphere, u32 a_ui32Attack); // the number by which those who are hit know it
    void ReleaseAttackSphere(std::size_t a_Sphere);

    // Effects. Points are in the world.
    void TriggerEffect(std::size_t a_Particles, const CKVector3& a_vPoint, const CKVector3& a_vDirection = {}) const;
    void StartTrail(std::size_t a_Trail, const CKVector3& a_vA, const CKVector3& a_vB);
    void UpdateTrail(std::size_t a_Trail, const CKVector3& a_vA, const CKVector3& a_vB);
    void StopTrail(std::size_t a_Trail);
    enum class Voices : u8
    {
        One, // playing again begins anew
        Many,
        OneLooped,
    };
    void PlaySound(std::size_t a_Sound, f32 a_fPitch = 1.0f, Voices a_eVoices = Voices::Many) const;
    void StopSound(std::size_t a_Sound) const;
    void StopAllSounds() const;
    void AddShadowCaster();
    void RemoveShadowCaster();
    void UpdateShadow();

    CKVector3 m_vPreviousPosition; // at the start of the frame
    f32 m_fHeading = 0.0f;         // radians from z towards x, 0 to two pi
    CKCollisionFilter m_GroundFilter;
    CKGroundHit m_GroundHit;
    CAnimChannel m_Animation; // of his model

private:
    void TransferVolumes(CKBodyIo& a_rIo);
    void TransferAttackSpheres(CKBodyIo& a_rIo);
    void TransferEffects(CKBodyIo& a_rIo);

    bool AttachByCode(CSGLeaf& a_rNode, CKEnemyAttachCode a_Where);
    void AttachResources();
    void DetachResources();
    CKSound* GetSound(std::size_t a_Sound) const;

    // These answer whether the move stands.
    bool GoBack();
    bool StayInZone();
    bool StayOnGraph();
    bool StandOnGround(bool a_bPlacedAnew);
    bool SlideAlongWalls(const CKVector3& a_vWanted, const CKVector3& a_vGround);
    bool StepAside(const CDynamicGround& a_rGround);
    void RideGround();
    void ResetClearance();

    const char* m_szWhyLost = "";
    bool m_bPlacedAnew = false; // there is no previous position to go back to
    bool m_bOnMovingGround = false;
    CKMatrix m_GroundMatrix; // of the moving ground, at the last commit
    CKShadowCasterInfo m_ShadowInfo;
};
