#pragma once

// Throws bonuses into the world, some at once, others one after the other.
//
//     if (m_pBonuses && Pages().m_pSrvBonusBase)
//         Pages().m_pSrvBonusBase->SpawnBonusesAt(*m_pBonuses, vPlace, vFacing);

#include "core/CKBaseObject.h"
#include "core/CKMath.h"

#include <vector>

class CKBonusConfigTypeBase;
class CKBonusData;
class CKHeroAccess;

class CKSrvBonusBase : public CKClass<CKSrvBonusBase, CKSrvBase, 1, 8>
{
public:
    CKSrvBonusBase();
    ~CKSrvBonusBase() override;
    i32 Init() override;
    void Shutdown() override;
    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void OnLevelStop() override { m_aRequests.clear(); }
    void OnLevelRestart() override { m_aRequests.clear(); }
    void Update(const CKTimer& a_rTimer) override;

    // They land around the origin, or around where they come from.
    void SpawnBonuses(const CKBonusData& a_rBonuses, const CKVector3& a_vStart, const CKVector3& a_vDirection,
                      const CKVector3& a_vOrigin);
    void SpawnBonusesAt(const CKBonusData& a_rBonuses, const CKVector3& a_vStart, const CKVector3& a_vDirection)
    {
        SpawnBonuses(a_rBonuses, a_vStart, a_vDirection, a_vStart);
    }

    // One of a kind. Without a free one nothing happens. The launch vector is the way over the ground, and the speed
    // upwards.
    virtual void SpawnBonus(u32 a_ui32Kind, const CKVector3& a_vStart, const CKVector3& a_vLaunch,
                            bool a_bPlaySound) = 0;
    // It flies to the hero from the start.
    virtual void SpawnBonusFlying(u32 a_ui32Kind, const CKVector3& a_vStart, const CKVector3& a_vVelocity,
                                  CKHeroAccess& a_rCollector, bool a_bPlaySound) = 0;
    virtual bool HasFreeBonus(u32 a_ui32Kind) const { return true; }
    void QueueBonus(u32 a_ui32Kind, const CKVector3& a_vStart, const CKVector3& a_vLaunch); // for the next frame

    std::vector<CKBonusConfigTypeBase*> m_apLayouts;

private:
    struct Request
    {
        u32 m_ui32Kind = 0;
        f32 m_fDelay = 0.0f; // until it is thrown
        CKVector3 m_vStart;
        CKVector3 m_vLaunch;
    };

    void ScheduleFrom(std::size_t a_First, const CKBonusData& a_rBonuses);

    std::vector<Request> m_aRequests;
};
