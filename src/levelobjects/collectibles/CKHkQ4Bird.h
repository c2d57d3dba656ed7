#pragma once

// A freed bird. It flies to the path of its zone and winds along it; at the end it is gone.
//
// Its node is empty: the group seats a bird there.

#include "core/CKApproach.h"
#include "core/CKStateSwitch.h"
#include "levelobjects/collectibles/CKHkQ4CollectibleBase.h"

class CKFlaggedPath;
class CKGrpQ4BirdCage;
class CKHkQ4BirdZone;

class CKHkQ4Bird : public CKClass<CKHkQ4Bird, CKHkQ4CollectibleBase, 2, 120>
{
public:
    void OnBirth() override;
    void OnDeath() override;
    void Update(const CKTimer& a_rTimer) override;

    u32 m_ui32Zone = 0; // of the group

private:
    enum State : u8
    {
        k_Launch,
        k_FollowPath,
    };
    // Goes to and fro between two ends that it never quite reaches, and no time as far as the last.
    struct Swing
    {
        f32 Advance(f32 a_fLow, f32 a_fHigh, f32 a_fSpeed, f32 a_fFrameTime);

        CKApproachAccel m_Value;
        f32 m_fHalfway = 0.0f;
        bool m_bUpwards = false;
    };
    struct Pose
    {
        CKVector3 m_vPoint;
        CKVector3 m_vAt;
        CKVector3 m_vUp;
    };

    u8 Launch(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    u8 FollowPath(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    CKGrpQ4BirdCage* GetCages() const;
    const CKHkQ4BirdZone* GetZone() const;
    f32 FindNearestOnPath() const;
    f32 AdvanceSpeed(f32 a_fFrameTime) { return ApproachValue(m_Speed, a_fFrameTime) * a_fFrameTime; }
    void Place(Pose a_Pose, f32 a_fFrameTime);

    static constexpr CKStateSwitch<CKHkQ4Bird>::Handler k_aStates[] = {&CKHkQ4Bird::Launch, &CKHkQ4Bird::FollowPath};
    CKStateSwitch<CKHkQ4Bird> m_States{*this, k_aStates};
    CKFlaggedPath* m_pPath = nullptr;
    f32 m_fPathDistance = 0.0f;
    CKApproach m_Speed;
    Swing m_Swirl; // degrees around the path
    Swing m_Radius;
    CKVector3 m_vPosition; // without these two
};
