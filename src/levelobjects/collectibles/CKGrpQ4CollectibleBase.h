#pragma once

// Base of the groups that put things where beacons are. A level has hundreds of such places and a handful of objects:
// in every frame the group lends them to the beacons that the player sees.

#include "core/CKPartitionedList.h"
#include "engine/CKGrpBase.h"
#include "engine/CKUpdateOrder.h"
#include "world/CKBeaconRef.h"

class CKHkQ4CollectibleBase;
class CKSrvBeacon;

class CKGrpQ4CollectibleBase : public CKClass<CKGrpQ4CollectibleBase, CKGrpTreeBase, 4, 101>
{
public:
    CKGrpQ4CollectibleBase() { m_ui32Priority = k_GroupMechanismsLast; }

    i32 GetParentClassId() const override;
    bool AcceptMember(const CKSectorObjectBase* a_pObject) const override;
    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    void OnLevelStart() override;
    void OnLevelRestart() override;
    void OnLevelStop() override { ReleaseAllMembers(); }
    void Update(const CKTimer& a_rTimer) override;

    void ReleaseMember(CKHkQ4CollectibleBase& a_rMember);
    void ReleaseAllMembers();
    void RefreshSectorBeacons(); // all that are loaded, at once

    CKPartitionedList<CKHkQ4CollectibleBase> m_MemberPool; // without its reference the group sleeps
    bool m_bDistanceLimited = false;
    bool m_bFromHero = false; // the distance counts from the main hero, not from the eye
    f32 m_fMaxDistance = 60.0f;
    bool m_bNearestFirst = false; // needs the limit
    u32 m_ui32MaxNearest = 20;

protected:
    virtual u8 GetBeaconKind() const = 0;
    virtual bool CanPlaceAt(const CKBeaconRef& a_rBeacon) { return true; }
    virtual f32 GetViewRadius() const { return 1.0f; } // of what is seen there, around a point above the beacon
    virtual f32 GetViewHeight() const { return 0.0f; }
    // Once for each beacon after the level has begun, and whenever the states of a sector have come back.
    virtual void RefreshBeacon(const CKBeaconRef& a_rBeacon) {}

    bool MustRefresh() const { return m_ui32Flags & k_MustRefresh; }
    void RequestRefresh() { m_ui32Flags |= k_MustRefresh; }
    static void SwitchOff(CKGrpBase& a_rGroup, CKHkQ4CollectibleBase& a_rMember);

private:
    enum CollectibleFlag : u32
    {
        k_MustRefresh = 1 << 5,
    };
    struct Candidate
    {
        CKBeaconRef m_Beacon;
        f32 m_fDistanceSq = 0.0f;
    };

    CKVector3 GetReferencePoint() const;
    void Consider(const CKBeaconRef& a_rBeacon, const CKVector3& a_vPlace, const CKVector3& a_vFrom);
    void Match(const CKBeaconRef& a_rBeacon);
    bool HasRoom() const { return m_aTargets.size() < m_MemberPool.m_ui32Idle + m_apUnmatched.size(); }
    void PlaceMembers();

    bool m_bEnabled = true; // otherwise all stay as they are
    // Of one frame; they keep their room.
    std::vector<CKHkQ4CollectibleBase*> m_apUnmatched; // whose beacons haven't been chosen so far
    std::vector<CKBeaconRef> m_aTargets;               // chosen beacons without a member
    std::vector<Candidate> m_aNearest;
};
