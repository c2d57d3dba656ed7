#pragma once

// Sends followers to places of their own while a player's hero is in a zone. Where they go depends on who is where: the
// zones lie in two sets, A and B.

#include "mechanisms/CKHkMecaBase.h"

#include <array>
#include <span>
#include <vector>

class CKDetectorBase;
class CKHeroAccess;
class CKMarkerBeacon;

// Where a follower may be sent.
struct CKTrackerCandidate
{
    enum Flag : u32
    {
        k_AllHeroes = 0b111, // bits of their slots
        k_FaceAsPlace = 1 << 3,
        k_FaceLeader = 1 << 4,
    };
    void TransferBody(CKBodyIo& a_rIo);

    CKMarkerBeacon* m_pBeacon = nullptr;
    u32 m_ui32Flags = k_AllHeroes | k_FaceAsPlace;
};

// Strikes candidates off the list.
struct CKTrackerRule
{
    enum Kind : u32
    {
        k_FromPlayer, // by the distance as seen from above
        k_FromFollower,
        k_FromEye,
        k_ByView,
        k_FromObject = 5,
    };
    enum DistanceMode : u32 // which ones stay
    {
        k_Nearer, // than the value
        k_Nearest,
        k_Farther,
        k_Farthest,
    };
    enum ViewMode : u32
    {
        k_Seen,
        k_Unseen,
        k_MostAhead,
        k_LeastAhead,
    };
    void TransferBody(CKBodyIo& a_rIo);

    u32 m_ui32Kind = k_FromFollower;
    u32 m_ui32Mode = k_Nearest;
    f32 m_fValue = 0.0f;
    CKHkBase* m_pObject = nullptr;
};

struct CKTrackerSituation
{
    void TransferBody(CKBodyIo& a_rIo);

    std::vector<CKTrackerCandidate> m_aCandidates = {}; // the best one first
    bool m_bHoldsWhenEmpty = false;                     // where he is; otherwise he follows
    f32 m_fRefreshPeriod = 0.0f;                        // until he is sent anew; 0: only when the situation changes
    std::vector<CKTrackerRule> m_aRules = {};
};

// A place for one.
struct CKTrackerTarget
{
    static constexpr i32 k_i32Free = -1;
    void TransferBody(CKBodyIo& a_rIo);

    CKMarkerBeacon* m_pBeacon = nullptr;
    bool m_bDisabledAtStart = false;
    bool m_bDisabled = false;
    i32 m_i32Claimant = k_i32Free; // the slot of who goes there
};

class CKHkTrackerManager : public CKClass<CKHkTrackerManager, CKHkMecaBase, 2, 61>
{
public:
    enum TrackerFlag : u32
    {
        k_Tracks = 1 << 9,
    };
    enum Message : u16 // besides k_MsgSwitchOn and k_MsgSwitchOff, which lets everybody follow again
    {
        k_MsgDisableTarget = 0x9AA, // and one number more for each further target; 1 or 0
    };
    enum Situation : u8
    {
        k_BothInA,
        k_PlayerInAFollowerInB,
        k_PlayerInA,
        k_PlayerInBFollowerInA,
        k_BothInB,
        k_PlayerInB,
        k_SituationCount,
        k_None = k_SituationCount,
    };

    void UnloadMecaData() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    void Notify(u32 a_ui32Kind) override { SetEnabled(false); }
    void OnLevelRestart() override;
    void Activate() override;
    void Deactivate() override;
    void Update(const CKTimer& a_rTimer) override;
    void SetEnabled(bool a_bDone) override { SetFlags(k_Tracks, !a_bDone); }

    u8 GetSituation(u32 a_ui32Hero) const { return m_aHeroes[a_ui32Hero].m_ui8Situation; }

    // A detector for each hero's slot, zone by zone: they may look for each hero elsewhere.
    u8 m_ui8HeroSlots = 3;
    std::vector<CKDetectorBase*> m_apDetectorsA;
    std::vector<CKDetectorBase*> m_apDetectorsB;
    std::array<CKTrackerSituation, k_SituationCount> m_aSituations;
    std::vector<CKTrackerTarget> m_aTargets;

private:
    struct HeroState
    {
        bool m_bInside = false; // a player's hero, in any zone
        u8 m_ui8Situation = k_None;
        f32 m_fTime = 0.0f; // since he was sent
    };
    struct Choice
    {
        CKTrackerTarget* m_pTarget = nullptr;
        const CKTrackerCandidate* m_pCandidate = nullptr;
    };

    void Reset();
    bool IsIn(const std::vector<CKDetectorBase*>& a_rapDetectors, const CKHeroAccess& a_rHero) const;
    void LetFollow(CKHeroAccess& a_rFollower);
    void LetAllFollow();
    void OrderFollower(Situation a_eSituation, CKHeroAccess& a_rFollower);
    Choice SelectTarget(const CKTrackerSituation& a_rSituation, const CKHeroAccess& a_rFollower);
    CKTrackerTarget* FindTarget(const CKMarkerBeacon* a_pBeacon);
    void ReleaseFollower(u32 a_ui32Hero);

    void ApplyRule(const CKTrackerRule& a_rRule, const CKHeroAccess& a_rFollower);
    void FilterByDistance(const CKVector3& a_vFrom, const CKTrackerRule& a_rRule);
    void FilterByView(u32 a_ui32Mode);
    template <class Value>
    void KeepBest(Value a_GetValue); // the highest one

    std::array<HeroState, 3> m_aHeroes;
    std::vector<Choice> m_aChoices; // of the search that runs
};
