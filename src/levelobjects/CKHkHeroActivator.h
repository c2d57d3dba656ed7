#pragma once

// Waits until the right heroes are in a zone. Then it acts, or offers itself to their players and acts when one takes
// it: a stall, a lever.

#include "events/CKEventList.h"
#include "mechanisms/CKHkMecaBase.h"

class CKDetectorBase;
class CKGrpHeroBase;
class CKHeroAccess;
class CKLocTextAccessor;

class CKHkHeroActivator : public CKClass<CKHkHeroActivator, CKHkMecaBase, 2, 104>
{
public:
    enum ActivatorFlag : u32
    {
        // When it watches.
        k_WatchesWhenOff = 1 << 3, // as the game's progress says
        k_WatchesWhenOn = 1 << 4,
        k_WatchesAfterRestart = 1 << 5, // again; from the level's start on it does anyway

        k_Offers = 1 << 6,
        k_Once = 1 << 7, // then it watches no longer
        k_Watches = 1 << 8,
        k_AreThere = 1 << 9,
    };
    enum class Who : u8
    {
        Driven,   // one of them by a player
        Undriven, // nobody by a player
        Anybody,
        Leader,
    };
    enum class Compare : u8
    {
        AtLeast,
        Exactly,
        AtMost,
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override; // k_MsgSwitchOn, k_MsgSwitchOff
    void Notify(u32 a_ui32Kind) override;
    void SetEnabled(bool a_bEnabled) override;
    void OnLevelStart() override { OnLevelRestart(); }
    void OnLevelRestart() override;
    void Unfreeze() override { m_bLooked = false; }
    void Update(const CKTimer& a_rTimer) override;

    bool IsWatching() const { return m_ui32Flags & k_Watches; }
    bool OffersAt(const CKVector3& a_vPlace) const;

    // --- From the level's file
    CKDetectorBase* m_pDetector = nullptr;  // for its shape
    CKEventList m_EnterEvents;              // they are there
    CKEventList m_LeaveEvents;              // not any more
    CKEventList m_ActivateEvents;           // without an offer in every frame, unless it acts once
    CKLocTextAccessor* m_pPrompt = nullptr; // by player
    u8 m_ui8Count = 1;
    Who m_eWho = Who::Driven;
    Compare m_eCompare = Compare::AtLeast;
    u32 m_ui32HeroMask = 7; // a bit for each slot

private:
    struct Visitors
    {
        u32 m_ui32Count = 0;
        u32 m_ui32Driven = 0; // by players, a bit for each slot
        bool m_bLeader = false;
    };
    Visitors CountVisitors(const CKGrpHeroBase& a_rTeam) const;
    bool IsMetBy(const Visitors& a_rVisitors) const;
    void Act();

    bool m_bLooked = false; // since it began, or was answered
};
