#pragma once

// Base of the level's enemy group. It knows the enemies that are in play (heroes look for their targets here), and what
// their blows do.

#include "core/CKMath.h"
#include "engine/CKGrpBase.h"

#include <span>
#include <vector>

class CKHkEnemyBase;
class CSGBranch;
struct CKHitQuery;

// What a blow does to the hero.
struct CKEnemyHitDefinition
{
    void TransferBody(CKBodyIo& a_rIo);
    void Describe(CKHitQuery& a_rHit) const;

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

    // --- From the level's file
    std::vector<CKEnemyHitDefinition> m_aHitDefinitions;
    CKBaseObject* m_pLinkedObject = nullptr;          // only stored
    std::vector<CKSectorObjectBase*> m_apHeldObjects; // stand still together with the group
    std::vector<CSGBranch*> m_apSceneRoots;           // where figures are put that hang from nothing

private:
    std::vector<CKHkEnemyBase*> m_apActiveEnemies;
};
