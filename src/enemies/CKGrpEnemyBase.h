#pragma once

// Base of the level's enemy group. It knows the enemies that are in play (heroes look for their targets here), what
// their blows do, and what the figure of each type consists of.

#include "core/CKMath.h"
#include "engine/CKGrpBase.h"

#include <span>
#include <vector>

class CKHkEnemyBase;
class CSGBranch;

// What a blow does to the hero.
struct CKEnemyHitDefinition
{
    void TransferBody(CKBodyIo& a_rIo);

    f32 m_fSpeed = 0.0f; // he is thrown back, and up
    f32 m_fUpSpeed = 0.0f;
    f32 m_fBrake = 1.0f;
    u8 m_ui8Damage = 0;
    u32 m_ui32Unused = 0;
};

class CKGrpEnemyBase : public CKClass<CKGrpEnemyBase, CKGrpTreeBase, 4, 39>
{
public:
    static constexpr std::size_t k_MostActive = 50;
    static constexpr u8 k_ui8TypeCount = 5;

    CKGrpEnemyBase();
    static CKGrpEnemyBase* Get(); // the level's; null without one

    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void Unload() override;
    void OnHold() override;

    void RegisterActive(CKHkEnemyBase* a_pEnemy); // lists it once only; beyond the most, it isn't found
    void UnregisterActive(CKHkEnemyBase* a_pEnemy);
    bool IsFull() const { return m_apActiveEnemies.size() >= k_MostActive; }
    std::span<CKHkEnemyBase* const> GetActiveEnemies() const { return m_apActiveEnemies; }
    bool IsMemberNearXZ(const CKVector3& a_vPoint, f32 a_fRadius) const;
    bool IsMemberInCone(const CKVector3& a_vOrigin, const CKVector3& a_vDirection, f32 a_fHalfAngle,
                        f32 a_fRange) const;

    const CKEnemyHitDefinition* GetHitDefinition(i32 a_i32Index) const; // null when there is none
    virtual bool IsZoneAlert() const { return false; }                  // a fight is on

    // What the figure of a type consists of. Types: rake, barrel, turnip thrower, large barrel, giant.
    static u8 GetItemCount(u8 a_ui8Type) { return 1; }
    static u8 GetNodeCount(u8 a_ui8Type);
    static u8 GetHotSpotCount(u8 a_ui8Type);
    static u8 GetSoundCount(u8 a_ui8Type);
    static u8 GetVolumeCount(u8 a_ui8Type) { return 10; }
    static constexpr u8 k_ui8VolumeGroupCount = 4;
    static u8 GetVolumeGroupSize(u8 a_ui8Group);
    static u8 GetVolumeGroupStart(u8 a_ui8Group);
    static u8 GetAttackSphereCount(u8 a_ui8Type);
    static u8 GetTrailCount(u8 a_ui8Type);
    static u8 GetParticleNodeCount(u8 a_ui8Type) { return 6; }
    static u8 GetChannelCount(u8 a_ui8Type, u8 a_ui8Item) { return a_ui8Type + a_ui8Item < k_ui8TypeCount ? 1 : 0; }

    // --- From the level's file
    std::vector<CKEnemyHitDefinition> m_aHitDefinitions;
    CKBaseObject* m_pLinkedObject = nullptr;          // only stored
    std::vector<CKSectorObjectBase*> m_apHeldObjects; // stand still together with the group
    std::vector<CSGBranch*> m_apSceneRoots;           // where figures are put that hang from nothing

private:
    std::vector<CKHkEnemyBase*> m_apActiveEnemies;
};
