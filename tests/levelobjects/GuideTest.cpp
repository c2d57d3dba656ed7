// Guides, the places where friends are sent, and zones in which players may part.

#include "authoring/Guides.h"
#include "engine/CKMessages.h"
#include "hero/CKGrpQ4Hero.h"
#include "levelobjects/guides/CKHkLinkedBeacon.h"
#include "levelobjects/guides/CKHkQ4PassManager.h"
#include "levelobjects/guides/CKHkQ4SeparationManager.h"
#include "levelobjects/guides/CKHkTrackerManager.h"
#include "levelobjects/guides/CKLinkedBeaconSeq.h"
#include "script/speech/CKSekens.h"
#include "script/speech/CKSekensElement.h"
#include "script/speech/CKSrvSekensor.h"
#include "tests/mechanisms/Rides.h"
#include "world/CKMarkerBeacon.h"

namespace
{
using Beacon = CKHkLinkedBeacon;
using Tracker = CKHkTrackerManager;
constexpr u32 k_ui32Pell = 2;
constexpr CKVector3 k_vAhead = {0, 0, 1};

CKBox Around(const CKVector3& a_vPlace, f32 a_fSize = 2.0f)
{
    CKBox box;
    SetBoxFromCentre(box, a_vPlace, {a_fSize, 2.0f, a_fSize});
    return box;
}

// For a moment each.
CKLinkedBeaconSeq& AddNod(MecaMeadow& a_rBox)
{
    CKLinkedBeaconSeq& rNod = AddActing(a_rBox.m_Draft, nullptr, nullptr);
    rNod.m_aSteps = {{true, 0.5f}, {true, 0.5f}};
    return rNod;
}

// One who is led, and one who leads himself there.
class Lead : public Ride
{
public:
    explicit Lead(u8 a_ui8Hero) : m_ui8Hero(a_ui8Hero) {}

    void Build(MecaMeadow& a_rBox) override
    {
        Beacon& rBeacon = *AddTour(a_rBox.m_Draft, {.m_ui8Hero = m_ui8Hero, .m_aPosts = {{{0, 0, 6}}}}).front();
        rBeacon.m_ui32Sector = 1;
        rBeacon.m_fTriggerRadius = 7.0f;
        rBeacon.m_fTimeLimit = 4.0f;
        rBeacon.m_apSequences = {&AddNod(a_rBox)};
        if (m_ui8Hero == 0)
            rBeacon.m_ui32Flags |= Beacon::k_ForPlayers;
    }
    void Begin() override
    {
        SendMessage(GetNow(), Beacon::k_MsgArm);
        if (m_ui8Hero != 0)
            m_pBox->GetHero(0).PlaceAt({0, 0, -4}, k_vAhead);
        m_pBox->GetHero(m_ui8Hero).PlaceAt({0, 0, 0}, k_vAhead);
    }
    bool Has(Moment a_eMoment) override { return a_eMoment <= Moment::Seated; }
    bool IsAt(Moment a_eMoment) override
    {
        return GetNow().IsEngaged() && GetNow().HasArrived() == (a_eMoment == Moment::Seated);
    }
    bool IsOver() override { return !GetNow().IsEngaged(); }
    Beacon& GetNow() { return m_pBox->Get<Beacon>(); }

private:
    u8 m_ui8Hero;
};
} // namespace

TEST(LinkedBeacon, GivesGuidesAndPlayersBack)
{
    for (const u8 hero : {u8{k_ui32Pell}, u8{0}})
    {
        Lead lead(hero);
        EndRideAtEveryMoment(lead);
    }
}

TEST(LinkedBeacon, AGuideWaitsAndComesBack)
{
    const CKVector3 avPosts[] = {{0, 0, -6}, {0, 0, 2}, {7, 0, 6}};
    MecaMeadow box;
    const std::vector<Beacon*> apPosts = AddTour(box.m_Draft, {.m_aPosts = {{avPosts[0]}, {avPosts[1]}, {avPosts[2]}}});
    for (Beacon* pPost : apPosts)
        pPost->m_apSequences = {&AddNod(box)};
    box.Count(apPosts[1]->m_ArriveEvents);
    box.Count(apPosts[1]->m_SequenceEndEvents);
    box.Open();
    box.Loop().Notify(0);
    box.GetHero(1).SetFollowerHold(true);
    const CKHeroAccess& rPell = box.GetHero(k_ui32Pell);
    const auto expectAt = [&](u32 a_ui32Post, const char* a_szWhy)
    {
        box.Wait(5.0f);
        EXPECT_EQ(rPell.GetOwner(), &box.Get<Beacon>(2 - a_ui32Post)) << a_szWhy; // files have the last one first
        EXPECT_LT(DistanceXZ(rPell.GetPosition(), avPosts[a_ui32Post]), 0.7f) << a_szWhy;
    };
    const auto movePlayer = [&](const CKVector3& a_vPlace) { box.GetHero().PlaceAt(a_vPlace, k_vAhead); };

    movePlayer(avPosts[0] + CKVector3{0, 0, -1.5f});
    box.GetHero(k_ui32Pell).PlaceAt(avPosts[0], k_vAhead);
    expectAt(1, "he goes ahead");
    EXPECT_EQ(box.CountEvents(0), 1);
    EXPECT_GE(box.CountEvents(1), 2) << "he does it again and again";
    CKVector3 vToPlayer = box.GetHero().GetPosition() - rPell.GetPosition();
    NormalizeVector3(vToPlayer);
    EXPECT_GT(DotVector3(vToPlayer, rPell.GetDirection()), 0.95f) << "and looks at his player";
    movePlayer(avPosts[1] + CKVector3{-2, 0, 0});
    expectAt(2, "the player has come");
    movePlayer(avPosts[0]);
    expectAt(1, "the player has stayed behind");
    movePlayer(avPosts[2]);
    box.Wait(1.0f);
    movePlayer(avPosts[1]);
    expectAt(2, "from a post to the next one");
    movePlayer(avPosts[0]);
    expectAt(1, "behind once more");
    CKQ4GameManager::Get()->SetPlayerCount(2);
    box.GetHero(1).PlaceAt(avPosts[1] + CKVector3{-2, 0, 0}, k_vAhead);
    expectAt(2, "the second player has come");
    movePlayer(avPosts[2] + CKVector3{2, 0, 0});
    box.Wait(2.0f);
    EXPECT_FALSE(rPell.GetOwner()) << "the tour is over";
}

TEST(LinkedBeacon, WaitsAsLongAsHeGetsNearer)
{
    constexpr CKVector3 k_vPost = {0, 0, 10};
    MecaMeadow box;
    Beacon& rPost = *AddTour(box.m_Draft, {.m_aPosts = {{k_vPost}}, .m_fNear = 0.0f, .m_fFar = 0.0f}).front();
    rPost.m_ui8MoveKind = Beacon::k_Straight;
    box.Count(rPost.m_ArriveEvents);
    box.Count(rPost.m_AbortEvents);
    box.Open(15.0f);
    Beacon& rBeacon = box.Get<Beacon>();
    SendMessage(rBeacon, Beacon::k_MsgArm);
    for (const f32 speed : {0.3f, 0.01f})
    {
        rBeacon.m_fMoveSpeed = speed;
        box.GetHero(k_ui32Pell).PlaceAt({0, 0, 0}, k_vAhead);
        SendMessage(rBeacon, Beacon::k_MsgEngage);
        box.Wait(19.0f);
        EXPECT_TRUE(rBeacon.IsEngaged());
        box.Wait(13.0f);
        EXPECT_EQ(box.CountEvents(0), 1) << speed;
        EXPECT_EQ(box.CountEvents(1), speed < 0.1f) << speed;
    }
}

TEST(LinkedBeacon, FinishesHisLineWhateverHeDoesNext)
{
    constexpr CKVector3 k_vPost = {0, 0, 2};
    MecaMeadow box;
    auto* pLine = box.m_Draft.New<CKSekensBlock>(); // without a voice
    auto* pSpeech = box.m_Draft.New<CKSekens>();
    pLine->m_fTime = 2.0f;
    pLine->m_bEntry = true;
    pLine->m_pSekens = pSpeech;
    pSpeech->m_apElements = {pLine};
    box.m_Draft.GetService<CKSrvSekensor>()->AddSekens(pSpeech);
    AddTour(box.m_Draft, {.m_aPosts = {{k_vPost}}, .m_fNear = 0.0f, .m_fFar = 0.0f}).front()->m_apSequences = {
        &AddActing(box.m_Draft, nullptr, pSpeech), &AddNod(box)};
    box.Open();
    box.GetHero(k_ui32Pell).PlaceAt(k_vPost, k_vAhead);
    SendMessage(box.Get<Beacon>(), Beacon::k_MsgArm);
    SendMessage(box.Get<Beacon>(), Beacon::k_MsgEngage);
    box.Wait(1.0f);
    const CKSekens& rSpeech = *Pages().m_pSrvSekensor->GetSekens(0);
    EXPECT_FALSE(rSpeech.IsIdle());
    SendMessage(box.Get<Beacon>(), Beacon::k_MsgNextSequence);
    box.Wait(0.2f);
    EXPECT_FALSE(rSpeech.IsIdle());
}

// Links that lead nowhere, in a circle, or into one.
TEST(LinkedBeacon, HandsOnToTheNextArmedOne)
{
    struct Case
    {
        const char* m_szName;
        std::array<i32, 4> m_ai32Next; // of each beacon; the hero begins at the first one
        std::vector<u32> m_aui32Armed;
        i32 m_i32Engaged;
    };
    const Case aCases[] = {{"a chain", {1, 2, 3, -1}, {1, 2}, 1},       {"one is off", {1, 2, 3, -1}, {2}, 2},
                           {"all are off", {1, 2, 3, -1}, {}, -1},      {"a ring", {1, 2, 3, 0}, {}, -1},
                           {"a ring with one", {1, 2, 3, 0}, {3}, 3},   {"into a ring", {1, 2, 3, 2}, {}, -1},
                           {"into a ring of one", {1, 2, 3, 3}, {}, -1}};
    constexpr u32 k_ui32Count = 4;
    MecaMeadow box;
    for (u32 i = 0; i < k_ui32Count; ++i)
        AddTour(box.m_Draft, {.m_aPosts = {{{3.0f * f32(i), 0, 8}}}, .m_fNear = 0.0f, .m_fFar = 0.0f});
    box.Open();
    const auto get = [&](i32 a_i32Index) { return a_i32Index < 0 ? nullptr : &box.Get<Beacon>(u32(a_i32Index)); };
    for (const Case& rCase : aCases)
    {
        SCOPED_TRACE(rCase.m_szName);
        for (u32 i = 0; i < k_ui32Count; ++i)
        {
            Beacon& rBeacon = *get(i32(i));
            rBeacon.m_pNextBeacon = get(rCase.m_ai32Next[i]);
            SendMessage(rBeacon, Beacon::k_MsgDisarm);
            if (i == 0 || std::ranges::count(rCase.m_aui32Armed, i))
                SendMessage(rBeacon, Beacon::k_MsgArm);
        }
        SendMessage(*get(0), Beacon::k_MsgEngage);
        ASSERT_TRUE(get(0)->IsEngaged());
        SendMessage(*get(0), Beacon::k_MsgGoOn);
        for (u32 i = 0; i < k_ui32Count; ++i)
            EXPECT_EQ(get(i32(i))->IsEngaged(), i32(i) == rCase.m_i32Engaged) << i;
        SendMessage(*get(0), Beacon::k_MsgDisarmAll);
        for (u32 i = 0; i < k_ui32Count; ++i)
            EXPECT_FALSE(get(i32(i))->IsArmed()) << i;
        EXPECT_FALSE(box.GetHero(k_ui32Pell).GetOwner());
    }
}

// --- The tracker

namespace
{
constexpr CKVector3 k_vInA = {-8, 0, 0}, k_vInB = {8, 0, 0}, k_vOutside = {0, 0, -12};

class Tracking : public testing::Test
{
protected:
    // A place of its own for each situation.
    void AddPlaces()
    {
        Tracker& rTracker = AddTracker(m_Box.m_Draft, {.m_Box = Around(k_vInA)}, {.m_Box = Around(k_vInB)});
        rTracker.m_ui32Sector = 1;
        for (u32 i = 0; i < Tracker::k_SituationCount; ++i)
            AddTarget(rTracker, i, {2.0f * f32(i) - 5.0f, 0, 10});
    }
    void AddTarget(Tracker& a_rTracker, u32 a_ui32Situation, const CKVector3& a_vPlace)
    {
        constexpr u32 k_ui32ForOrla = 1 << 1; // Pell would choose first
        CKMarkerBeacon* pMark = m_Box.m_Draft.New<CKMarkerBeacon>();
        pMark->m_vPosition = a_vPlace;
        a_rTracker.m_aTargets.push_back({pMark});
        a_rTracker.m_aSituations[a_ui32Situation].m_aCandidates.push_back(
            {pMark, k_ui32ForOrla | CKTrackerCandidate::k_FaceAsPlace});
    }
    void Put(u32 a_ui32Hero, const CKVector3& a_vPlace) { m_Box.GetHero(a_ui32Hero).PlaceAt(a_vPlace, k_vAhead); }
    Tracker& Get() { return m_Box.Get<Tracker>(); }
    i32 FindTargetOf(i32 a_i32Hero)
    {
        const auto target = std::ranges::find(Get().m_aTargets, a_i32Hero, &CKTrackerTarget::m_i32Claimant);
        return target == Get().m_aTargets.end() ? -1 : i32(target - Get().m_aTargets.begin());
    }

    MecaMeadow m_Box;
};
} // namespace

TEST_F(Tracking, ChoosesByWhoIsWhere)
{
    AddPlaces();
    m_Box.Open();
    for (const u32 player : {0u, 1u})
        for (const u32 follower : {0u, 1u, 2u})
        {
            const CKVector3 avPlaces[] = {k_vInA, k_vInB, k_vOutside};
            Put(0, k_vOutside);
            m_Box.Wait(0.1f);
            EXPECT_TRUE(m_Box.GetHero(1).IsFollowerFree()) << "his player has left";
            Put(1, avPlaces[follower] + k_vAhead);
            Put(0, avPlaces[player]);
            m_Box.Wait(0.05f);
            EXPECT_EQ(FindTargetOf(1), i32(3 * player + follower));
            EXPECT_EQ(Get().GetSituation(1), 3 * player + follower);
        }
    m_Box.Wait(6.0f);
    EXPECT_LT(DistanceXZ(m_Box.GetHero(1).GetPosition(), {5, 0, 10}), 0.2f) << "he has gone there, and holds";
}

TEST_F(Tracking, LetsGoWithItsSectorAndARestart)
{
    AddPlaces();
    m_Box.Open();
    const auto send = [&]
    {
        Put(1, k_vOutside);
        Put(0, k_vInA);
        m_Box.Wait(0.1f);
        ASSERT_GE(FindTargetOf(1), 0);
    };
    send();
    m_Box.Leave();
    EXPECT_TRUE(m_Box.GetHero(1).IsFollowerFree());
    m_Box.Return();
    send();
    m_Box.Loop().OnLevelRestart();
    EXPECT_EQ(FindTargetOf(1), -1);
    send();
    CKQ4GameManager::Get()->SetPlayerCount(2);
    m_Box.Wait(0.5f);
    EXPECT_EQ(FindTargetOf(1), -1) << "a player has him now";
    CKQ4GameManager::Get()->SetPlayerCount(1);
    m_Box.Wait(0.5f);
    SendMessage(Get(), k_MsgSwitchOff);
    EXPECT_TRUE(m_Box.GetHero(1).IsFollowerFree());
}

TEST_F(Tracking, RulesStrikePlacesOff)
{
    struct Case
    {
        CKTrackerRule m_Rule;
        i32 m_i32Chosen;
    };
    using Rule = CKTrackerRule;
    // The player is in A at x -8, his friend at x 0. Places are at x -6, -2, 4 and 11.
    const Case aCases[] = {
        {{Rule::k_FromPlayer, Rule::k_Nearer, 1.0f}, -1}, {{Rule::k_FromPlayer, Rule::k_Farther, 7.0f}, 2},
        {{Rule::k_FromPlayer, Rule::k_Nearest}, 0},       {{Rule::k_FromFollower, Rule::k_Nearest}, 1},
        {{Rule::k_FromFollower, Rule::k_Farthest}, 3},    {{Rule::k_FromEye, Rule::k_Farther, 500.0f}, -1},
        {{Rule::k_FromObject, Rule::k_Nearest}, 0},       {{7, 7}, 0}};
    Tracker& rTracker = AddTracker(m_Box.m_Draft, {.m_Box = Around(k_vInA)}, {.m_Box = Around(k_vInB)});
    for (const f32 x : {-6.0f, -2.0f, 4.0f, 11.0f})
        AddTarget(rTracker, Tracker::k_PlayerInA, {x, 0, 0});
    m_Box.Open();
    for (const Case& rCase : aCases)
    {
        SCOPED_TRACE(testing::Message() << rCase.m_Rule.m_ui32Kind << ", " << rCase.m_Rule.m_ui32Mode);
        Get().m_aSituations[Tracker::k_PlayerInA].m_aRules = {rCase.m_Rule};
        Put(0, k_vOutside);
        Put(2, k_vOutside);
        m_Box.Wait(0.1f);
        Put(1, {});
        Put(0, k_vInA);
        m_Box.Wait(0.02f);
        EXPECT_EQ(FindTargetOf(1), rCase.m_i32Chosen);
    }
}

// --- Zones for two players

TEST(SeparationManager, LetsPlayersPartWhileEachIsInHisZone)
{
    const CKBox a = Around({-8, 0, 0}), b = Around({8, 0, 0});
    MecaMeadow box;
    const CKBox beyond = Around({11, 0, 0});
    AddSeparation(box.m_Draft, {&a, 1}, {&b, 1}).m_ui32Sector = 1;
    AddSeparation(box.m_Draft, {&a, 1}, {&beyond, 1}).m_ui32Sector = 1;
    AddNoPassZones(box.m_Draft, {&a, 1});
    box.Open();
    box.Loop().Notify(0);
    const auto mayPart = [&](const CKVector3& a_vFirst, const CKVector3& a_vSecond)
    {
        box.GetHero(0).PlaceAt(a_vFirst, k_vAhead);
        box.GetHero(1).PlaceAt(a_vSecond, k_vAhead);
        box.Wait(0.05f);
        return box.GetGroup().IsAutoFocusDisabled();
    };
    EXPECT_FALSE(mayPart(k_vInA, k_vInB)) << "alone";
    CKQ4GameManager::Get()->SetPlayerCount(2);
    box.Wait(0.3f);
    EXPECT_TRUE(mayPart(k_vInA, k_vInB));
    EXPECT_FALSE(mayPart(k_vInA, k_vInA));
    EXPECT_TRUE(mayPart(k_vInB, k_vInA));
    EXPECT_TRUE(mayPart(k_vInA, {9.5f, 0, 0})) << "in two zones";
    EXPECT_TRUE(mayPart(k_vInA, {7, 0, 0})) << "still in one";
    for (const u32 manager : {0u, 1u})
        box.Get<CKHkQ4SeparationManager>(manager).m_bFirstInA = true;
    EXPECT_FALSE(mayPart(k_vInB, k_vInA));
    EXPECT_TRUE(mayPart(k_vInA, k_vInB));
    box.Leave();
    EXPECT_FALSE(box.GetGroup().IsAutoFocusDisabled());

    const auto* pZones = CastTo<CKHkQ4PassManager>(box.GetGroup().m_pRegisteredObject);
    ASSERT_TRUE(pZones);
    EXPECT_TRUE(pZones->IsInZone(box.GetHero(0)));
    EXPECT_FALSE(pZones->IsInZone(box.GetHero(1)));
}
