#pragma once

// Scarecrows who lie in wait in a place, until a player's hero comes there and has beaten all of them. They come out a
// few at a time. Whoever is led through by somebody else gets past.
//
// The first time, a scene shows who they are: it begins with m_MetEvents, k_MsgSwitchOn lets the first of them leap out
// in it, and the fight begins when it is over. Whoever has to try again knows them already.

#include "core/CKShapes.h"
#include "enemies/CKGrpQ4Enemy.h"
#include "events/CKEventList.h"

class CKGameModule;
class CKHkShowChaff;
class CKLocTextAccessor;
class CKMusicPlayList;
enum class HeroAct : u8;

class CKGrpShowAmbush : public CKClass<CKGrpShowAmbush, CKGrpQ4Enemy, 4, 330>
{
public:
    static constexpr u32 k_ui32IsFightOn = 40; // a condition for scripts

    void TransferBody(CKBodyIo& a_rIo) override;
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    void OnLevelStart() override { OnLevelRestart(); }
    void OnLevelRestart() override;
    void Update(const CKTimer& a_rTimer) override;
    bool IsZoneAlert() const override { return m_ePhase == Phase::Fight && m_bNear; }

    // --- From the level's file
    CKSphere m_Place;
    CKGameModule* m_pTask = nullptr; // is to be done by this fight
    u32 m_ui32AtOnce = 3;
    CKMusicPlayList* m_pMusic = nullptr;
    CKLocTextAccessor* m_pLessons = nullptr; // how to strike, to spin, to grab
    CKEventList m_MetEvents;
    CKEventList m_BegunEvents;
    CKEventList m_WonEvents;

private:
    enum class Phase : u8
    {
        Wait,
        Meet,
        Fight,
        Over,
    };
    enum Lesson : u32
    {
        k_Strike,
        k_Spin,
        k_Grab,
        k_LessonCount,
    };

    template <class Function>
    void ForEachChaff(Function a_Function) const;
    bool IsVisited() const;
    bool IsLeaderWithin(f32 a_fDistance) const;
    void SendOut(); // the next one
    void Begin();
    void Fight(f32 a_fFrameTime);
    void Reinforce(u32 a_ui32Out, f32 a_fFrameTime);
    void SetNear(bool a_bNear);
    bool StartNextLesson(); // false: there is none
    void Teach(f32 a_fFrameTime);
    bool DoesAnybody(HeroAct a_eAct) const; // whom a player drives
    bool HasAnybodyToHit() const;           // likewise

    Phase m_ePhase = Phase::Wait;
    f32 m_fTime = 0.0f; // of the phase
    u32 m_ui32ToCome = 0;
    f32 m_fUntilNext = 0.0f;
    bool m_bMet = false;
    bool m_bNear = false;
    u32 m_ui32Lesson = k_Strike;
    f32 m_fLessonTime = 0.0f; // while it can be tried
    bool m_bTried = false;
};
