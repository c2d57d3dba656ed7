#pragma once

// Base of the level's enemy group. It knows the enemies that are in play: heroes look for their targets here.

#include "core/CKMath.h"
#include "engine/CKGrpBase.h"

#include <span>
#include <vector>

class CKHkEnemyBase;

class CKGrpEnemyBase : public CKClass<CKGrpEnemyBase, CKGrpTreeBase, 4, 39>
{
public:
    static constexpr std::size_t k_MostActive = 50;

    CKGrpEnemyBase();
    static CKGrpEnemyBase* Get(); // the level's; null without one

    void AfterLoad(CKLoadContext a_eContext) override;
    void Unload() override;

    void RegisterActive(CKHkEnemyBase* a_pEnemy); // lists it once only; beyond the most, it isn't found
    void UnregisterActive(CKHkEnemyBase* a_pEnemy);
    std::span<CKHkEnemyBase* const> GetActiveEnemies() const { return m_apActiveEnemies; }
    bool IsMemberNearXZ(const CKVector3& a_vPoint, f32 a_fRadius) const;

    virtual bool IsZoneAlert() const { return false; } // a fight is on

private:
    std::vector<CKHkEnemyBase*> m_apActiveEnemies;
};
