#pragma once

// The enemy group of this game. It keeps the rules of the fight that is on: who may strike now, who has been beaten,
// and how long it takes.
//
// There are two alerts. While a fight is on, heroes are on guard and followers fight (IsZoneAlert). The other one only
// counts time: in some fights enemies are alarmed for a while, or from some time on (IsZoneAlarmed).

#include "enemies/CKGrpEnemyBase.h"
#include "enemies/CKQ4FightZoneCpnt.h"
#include "events/CKEventList.h"

class CKGrpFightZone;
class CKHkQ4Enemy;
class CKHkQ4SoundActivator;

class CKGrpQ4Enemy : public CKClass<CKGrpQ4Enemy, CKGrpEnemyBase, 4, 94>
{
public:
    enum Message : u16 // each with on or off
    {
        k_MsgSetAlerts = 0x1305, // both, and the time stands
        k_MsgSetAlert = 0x1306,  // the one for heroes, and the time stands
        k_MsgSetPaused = 0x1307, // the time
    };
    enum Value : u32 // conditions for scripts
    {
        k_IsAlarmed = 100,
        k_IsAlert = 101,
    };
    enum ZoneEvent : u32
    {
        k_EnemyEvent, // an enemy was told to send it
        k_LeaderGone, // never sent
        k_TimerStarted,
        k_TimeOver,
        k_LitEnemyHit, // one for each of the four colours
        k_ZoneEventCount = k_LitEnemyHit + 4,
    };
    enum FightFlag : u32
    {
        k_Alarmed = 1 << 0,
        k_Alert = 1 << 1,
        k_TimerRuns = 1 << 3,
    };
    // The enemy group of the running game; null without one.
    static CKGrpQ4Enemy* Get();

    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;
    void OnLevelStart() override;
    void OnLevelRestart() override;
    void Update(const CKTimer& a_rTimer) override;

    bool IsZoneAlert() const override { return m_pZone && m_ui32FightFlags & k_Alert; }
    bool IsZoneAlarmed() const { return m_pZone && m_ui32FightFlags & k_Alarmed; }
    bool IsZoneOfKind(CKQ4FightZoneCpnt::Kind a_eKind) const { return m_pZone && m_pZone->m_ui32Kind == a_eKind; }

    // A fight zone begins, and ends. Of several, the rules of the last one count.
    void EnterZone(CKGrpFightZone& a_rZone);
    void LeaveZone(CKGrpFightZone& a_rZone);
    CKQ4FightZoneCpnt* GetZone() const { return m_pZone; }

    // Enemies ask, and tell.
    bool CanStartAttack(u32 a_ui32Kind) const;
    void StartAttack(u32 a_ui32Kind); // ends exactly once
    void EndAttack(u32 a_ui32Kind);
    void OnEnemyHit(CKHkQ4Enemy& a_rEnemy);
    void OnEnemyKilled(CKHkQ4Enemy& a_rEnemy);
    void OnEnemyThrownOnTarget(const CKHeroAccess* a_pThrower) const;
    void StartZoneTimer(CKHkQ4Enemy& a_rSource); // who has spotted a hero
    bool IsZoneTimerRunning() const { return m_ui32FightFlags & k_TimerRuns; }
    u32 ChooseLightState(CKHkQ4Enemy& a_rEnemy) const; // of a new one: his colour, or k_ui32NoLight
    void SendZoneEvent(ZoneEvent a_eEvent) const { m_aZoneEvents[a_eEvent].Send(this); }
    bool IsAnybodyPlaying() const { return m_apSoundActivators[0] || m_apSoundActivators[1]; }

    void AddZoneHits(u32 a_ui32Amount); // somebody else has struck so many

    // Where a squad's hero is, by CKSquadStep::HeroIndex. False: there is nobody.
    bool GetHeroFrame(u8 a_ui8Index, CKMatrix& a_rFrame) const;

    // --- From the level's file
    CKBaseObject* m_pLinkedObject2 = nullptr; // only stored
    std::array<CKEventList, k_ZoneEventCount> m_aZoneEvents;

    // --- From frame to frame
    std::vector<CKGrpFightZone*> m_apZones; // that run, the first one to begin first
    f32 m_fAttackCooldown = 0.0f;
    u32 m_ui32Attackers = 0;
    std::array<u32, CKQ4FightZoneCpnt::k_ui32AttackKindCount> m_aui32AttackersByKind = {};
    f32 m_fAlertTimer = 0.0f;
    bool m_bPaused = false;
    f32 m_fZoneTime = 0.0f;
    u32 m_ui32FightFlags = 0; // FightFlag
    // Whose notes the enemies of a music zone carry, by player. They enter and leave by themselves.
    std::array<CKHkQ4SoundActivator*, 2> m_apSoundActivators = {};

private:
    using Zone = CKQ4FightZoneCpnt;

    void SetFlag(FightFlag a_eFlag, bool a_bOn);
    bool HasCounter() const;
    void Engage(CKQ4FightZoneCpnt* a_pZone);
    void EndAlarm();
    void RunZoneTimer(f32 a_fFrameTime);
    void EndTimer();
    void ShowEnemyCount() const;
    void LightRightNotes() const;
    void PlayNote(CKHkQ4Enemy& a_rEnemy) const;

    CKQ4FightZoneCpnt* m_pZone = nullptr;
};
