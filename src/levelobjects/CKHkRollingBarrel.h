#pragma once

// Lets barrels roll down a track, by a timetable that comes again and again.

#include "events/CKEventList.h"
#include "mechanisms/CKHkMecaBase.h"

#include <vector>

class CKFlaggedPath;
class CKRollingBarrelPool;
struct CKRollingBarrel;

class CKHkRollingBarrel : public CKClass<CKHkRollingBarrel, CKHkMecaBase, 2, 256>
{
public:
    enum RollingFlag : u32
    {
        k_Launches = 1 << 3,
        k_LaunchesAtStart = 1 << 4,
        k_BySteps = 1 << 5, // the track's values push, else it matters whether it goes up or down
    };
    enum Message : u16
    {
        k_MsgStartLaunching = 0x996, // from the timetable's beginning
        k_MsgStopLaunching = 0x997,  // those under way roll on
        k_MsgLaunch = 0x998,         // one, now
        k_MsgRemoveAll = 0x999,
    };
    static constexpr u32 k_ui32LaunchState = 6; // for the game's progress: 1 or 0
    static constexpr f32 k_fNoPush = 180.0f;    // a value of the track: it rolls at its lowest speed

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    void RegisterForSave(CKLoadContext a_eSave) override;
    void Notify(u32 a_ui32Kind) override;
    i32 ApplyState(const CKStateRecord& a_rState) override;
    void OnLevelStart() override;
    void OnLevelRestart() override;
    void OnLevelStop() override { RemoveAll(); }
    void Activate() override;
    void Deactivate() override;
    void Update(const CKTimer& a_rTimer) override;

    std::size_t GetRollingCount() const { return m_apActive.size(); }

    // --- From the level's file. Metres and seconds
    CKBaseObject* m_pSaved = nullptr; // with the launcher
    CKRollingBarrelPool* m_pPool = nullptr;
    CKFlaggedPath* m_pTrack = nullptr; // on the ground; its flags fire for every barrel
    CKEventList m_EndEvents;
    f32 m_fPeriod = 9.0f;
    std::vector<f32> m_aSpawnTimes; // within it
    f32 m_fMinSpeed = 2.0f;
    f32 m_fMaxSpeed = 7.0f;
    f32 m_fUphillDecel = 1.0f;
    f32 m_fAccel = 100.0f; // by steps: of the track's values

private:
    void FollowTimetable(f32 a_fSeconds);
    void Launch();
    void FeelContacts();
    void Remove(std::size_t a_Index);
    u32 TakeSteps(f32 a_fSeconds);
    bool Advance(CKRollingBarrel& a_rBarrel, f32 a_fSeconds, u32 a_ui32Steps) const; // false: it has got to the end
    void Place(CKRollingBarrel& a_rBarrel, f32 a_fSeconds) const;
    void Turn(CKRollingBarrel& a_rBarrel, f32 a_fSeconds) const;
    void Explode(const CKRollingBarrel& a_rBarrel);
    void PutAway(CKRollingBarrel& a_rBarrel) const;
    void RemoveAll();

    std::vector<CKRollingBarrel*> m_apActive;
    f32 m_fClock = 0.0f;     // of the timetable
    f32 m_fStepCarry = 0.0f; // time that is less than a step
};
