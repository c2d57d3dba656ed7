#include "core/CKAngles.h"
#include "engine/CKCoreManager.h"
#include "engine/CKGrpStorage.h"
#include "showcase/CKHkShowViewer.h"
#include "tests/enemies/FightBox.h"
#include "tests/support/Hands.h"

namespace
{
constexpr CKVector3 k_vFar = {15.0f, 0.0f, 15.0f};
const Place k_Place = {{-6.0f, 0.0f, -6.0f}, 0.0f};

std::vector<Place> GetEntrances()
{
    std::vector<Place> aEntrances;
    for (const f32 turn : {45.0f, 135.0f, 225.0f, 315.0f})
        aEntrances.push_back(k_Place.Around(turn, 4.5f));
    return aEntrances;
}

class FightZoneTest : public testing::Test
{
protected:
    FightPlan MakePlan(std::vector<FightSide> a_aWho)
    {
        return {.m_Place = k_Place, .m_fRadius = 5.0f, .m_aWho = std::move(a_aWho), .m_aEntrances = GetEntrances()};
    }
    // The usual: eight, three of them at once.
    void Start(FightPlan::When a_eWhen = FightPlan::When::HeroComes, i16 a_i16Count = 8)
    {
        FightPlan plan = MakePlan({{.m_pPool = &m_Box.AddPool(4), .m_i16Count = a_i16Count}});
        plan.m_eWhen = a_eWhen;
        plan.m_eKind = CKQ4FightZoneCpnt::k_CountZone;
        CKGrpFightZone& rZone = m_Box.AddFight(plan);
        m_Box.Count(rZone.m_StartEvents);
        m_Box.Count(rZone.m_KillEvents);
        m_Box.Count(rZone.m_StopEvents);
        m_Box.Start();
    }
    i32 GetStarts() { return m_Box.GetCount(1); } // the zone's own counter is the first one
    i32 GetKills() { return m_Box.GetCount(2); }
    i32 GetStops() { return m_Box.GetCount(3); }

    FightBox m_Box;
};

TEST_F(FightZoneTest, WavesFollowUntilAllAreBeaten)
{
    Start();
    m_Box.Play(0.5);
    EXPECT_TRUE(m_Box.GetEnemies().IsZoneAlert());
    EXPECT_EQ(m_Box.GetZone().GetTotal(), 0); // they take a second
    for (const i32 i32Left : {8, 5, 2})
    {
        m_Box.Play(1.5);
        const std::size_t out = m_Box.GetEnemies().GetActiveEnemies().size();
        EXPECT_EQ(out, std::min(i32Left, 3));
        EXPECT_EQ(m_Box.GetZone().GetLeft(), i32Left);
        m_Box.Beat(1);
        m_Box.Play(1.5); // two are left, more than the threshold
        EXPECT_EQ(m_Box.GetEnemies().GetActiveEnemies().size(), out - 1);
        for (std::size_t i = 1; i < out; ++i)
        {
            m_Box.Beat(1);
            m_Box.Play(0.1);
        }
    }
    m_Box.Play(2.0);
    EXPECT_EQ(GetKills(), 8);
    EXPECT_EQ(GetStarts(), 1);
    EXPECT_EQ(GetStops(), 1);
    EXPECT_EQ(m_Box.GetZone().GetLeft(), 0);
    EXPECT_FALSE(m_Box.GetZone().IsRunning());
    EXPECT_FALSE(m_Box.GetEnemies().IsZoneAlert());
    EXPECT_EQ(m_Box.CountWaiting(), 4u);
    EXPECT_EQ(Fighter::s_i32Out, 0);
}

TEST_F(FightZoneTest, WhoeverLeavesFindsTheWholeFightAgain)
{
    Start();
    m_Box.Play(2.0);
    m_Box.Beat(2);
    m_Box.Play(0.1);
    EXPECT_EQ(m_Box.GetZone().GetLeft(), 6);
    m_Box.PutHero(k_vFar);
    EXPECT_EQ(GetStops(), 1);
    EXPECT_EQ(m_Box.GetZone().GetLeft(), 6); // no victory
    EXPECT_EQ(Fighter::s_i32Out, 0);
    EXPECT_EQ(m_Box.CountWaiting(), 4u);

    m_Box.PutHero({});
    m_Box.Play(2.0);
    EXPECT_EQ(GetStarts(), 2);
    EXPECT_EQ(m_Box.GetZone().GetLeft(), 8);
    EXPECT_EQ(m_Box.GetEnemies().GetActiveEnemies().size(), 3u);
}

TEST_F(FightZoneTest, IsThereForEitherOfTwoPlayers)
{
    Start();
    CKQ4GameManager::Get()->SetPlayerCount(2);
    for (const u32 who : {0u, 1u})
    {
        m_Box.GetHero(who).PlaceOnGround(k_Place.m_vPoint, {0, 0, 1});
        m_Box.GetHero(1 - who).PlaceOnGround(k_vFar, {0, 0, 1});
        m_Box.Play(0.1);
        EXPECT_TRUE(m_Box.GetZone().IsRunning()) << who;
        EXPECT_TRUE(m_Box.GetZone().IsHeroInZone()) << who;
    }
}

TEST_F(FightZoneTest, NobodyAppearsBeforeThePlayersEyes)
{
    FightPlan plan{.m_fRadius = 16.0f, .m_aWho = {{.m_pPool = &m_Box.AddPool(4), .m_i16Count = -1}}};
    for (const f32 turn : {45.0f, 135.0f, 225.0f, 315.0f})
        plan.m_aEntrances.push_back(Place().Around(turn, 13.0f));
    m_Box.AddFight(plan);
    m_Box.Start();
    for (const f32 heading : {0.0f, 1.5f, 3.1f, 4.7f})
    {
        m_Box.GetHero().PlaceOnGround({}, {std::sin(heading), 0.0f, std::cos(heading)});
        m_Box.Play(2.5);
        ASSERT_EQ(m_Box.GetEnemies().GetActiveEnemies().size(), 3u);
        for (const CKHkEnemyBase* pEnemy : m_Box.GetEnemies().GetActiveEnemies())
            EXPECT_FALSE(static_cast<const Fighter*>(pEnemy)->m_bWasSeen) << heading;
        m_Box.Beat(3);
    }
}

TEST_F(FightZoneTest, WhoeverKeepsHisDistanceIsSeenThere)
{
    FightPlan plan{.m_fRadius = 16.0f,
                   .m_aWho = {{.m_pPool = &m_Box.AddPool(2), .m_i16Count = -1, .m_ui8AtOnce = 2, .m_fDistance = 5.0f}}};
    for (const f32 turn : {45.0f, 225.0f})
        plan.m_aEntrances.push_back(Place().Around(turn, 13.0f));
    m_Box.AddFight(plan);
    m_Box.Start();
    for (const f32 heading : {0.0f, 1.5f, 3.1f, 4.7f})
    {
        m_Box.GetHero().PlaceOnGround({}, {std::sin(heading), 0.0f, std::cos(heading)});
        Pages().m_pSrvCamera->OnLevelRestart(); // behind him
        m_Box.Play(2.5);
        ASSERT_EQ(m_Box.GetEnemies().GetActiveEnemies().size(), 2u);
        const CKVector3 vAhead = m_Box.GetHero().GetPosition() - Pages().m_pSrvCamera->m_vEye;
        for (CKHkEnemyBase* pEnemy : m_Box.GetEnemies().GetActiveEnemies())
            EXPECT_GT(DotVector3(pEnemy->GetFormationRecord().m_vPosition - m_Box.GetHero().GetPosition(), vAhead),
                      0.0f)
                << heading;
    }
}

TEST_F(FightZoneTest, NobodyFightsBetweenHeroAndViewer)
{
    m_Box.AddFight({.m_fRadius = 16.0f,
                    .m_aWho = {{.m_pPool = &m_Box.AddPool(5), .m_i16Count = -1, .m_ui8AtOnce = 5}},
                    .m_aEntrances = {{{0, 0, 13.0f}}, {{0, 0, -13.0f}}}});
    m_Box.Start();
    for (const f32 heading : {0.0f, 1.5f, 3.1f, 4.7f})
    {
        m_Box.GetHero().PlaceOnGround({}, {std::sin(heading), 0.0f, std::cos(heading)});
        Pages().m_pSrvCamera->OnLevelRestart(); // behind him
        m_Box.Play(2.5);
        ASSERT_EQ(m_Box.GetEnemies().GetActiveEnemies().size(), 5u);
        const CKVector3 vHero = m_Box.GetHero().GetPosition();
        for (CKHkEnemyBase* pEnemy : m_Box.GetEnemies().GetActiveEnemies())
            EXPECT_LT(DotVector3(GetLevelWay(vHero, pEnemy->GetFormationRecord().m_vPosition),
                                 GetLevelWay(vHero, Pages().m_pSrvCamera->m_vEye)),
                      0.9f)
                << heading;
    }
}

TEST_F(FightZoneTest, NobodyRunsRoundAHeroWhosePlayerTurnsTheView)
{
    auto& rViewer = *m_Box.m_Draft.New<CKHkShowViewer>();
    m_Box.m_Draft.NewGroup<CKGrpStorage>()->AddMember(&rViewer);
    rViewer.m_pNode = m_Box.m_Draft.New<CNode>();
    m_Box.m_Draft.m_pSceneRoot->AddChild(*rViewer.m_pNode);
    m_Box.AddFight({.m_fRadius = 16.0f,
                    .m_aWho = {{.m_pPool = &m_Box.AddPool(3), .m_i16Count = -1, .m_ui8AtOnce = 3}},
                    .m_aEntrances = {{{0, 0, 13.0f}}, {{0, 0, -13.0f}}},
                    .m_pViewer = &rViewer});
    m_Box.Start();
    m_Box.Play(5.0);
    const CKVector3 vHero = m_Box.GetHero().GetPosition();
    const auto getViewersWay = [&] { return GetLevelWay(vHero, Pages().m_pSrvCamera->m_vEye); };
    const auto getRingsWay = [&] { return m_Box.GetSquad().m_Frame.at; };
    const CKVector3 vBefore = getRingsWay();
    EXPECT_GT(DotVector3(vBefore, getViewersWay()), 0.99f);
    PressKey(platform::Key::Digit1);
    m_Box.Play(1.0);
    EXPECT_LT(DotVector3(vBefore, getViewersWay()), 0.7f);
    EXPECT_GT(DotVector3(vBefore, getRingsWay()), 0.9f);
    ReleaseKey(platform::Key::Digit1);
    m_Box.Play(5.0);
    EXPECT_GT(DotVector3(getRingsWay(), getViewersWay()), 0.99f) << "he has let go";
}

TEST_F(FightZoneTest, TheLastOnesComeNearWhateverDistanceTheyKeep)
{
    constexpr f32 k_fAway = 6.0f, k_fNear = 3.2f;
    m_Box.AddFight(
        {.m_fRadius = 16.0f,
         .m_aWho = {{.m_pPool = &m_Box.AddPool(2), .m_i16Count = 4, .m_ui8AtOnce = 1, .m_fDistance = k_fAway}},
         .m_aEntrances = {{{0, 0, 13.0f}}, {{0, 0, -13.0f}}}});
    m_Box.Start();
    for (const bool bAgain : {false, true})
    {
        for (const i32 i32Left : {4, 3, 2, 1})
        {
            m_Box.Play(2.5);
            ASSERT_EQ(m_Box.GetZone().GetLeft(), i32Left);
            const CKHkEnemyBase& rNext = *m_Box.GetEnemies().GetActiveEnemies().front();
            const f32 distance = DistanceXZ(rNext.m_vPosition, m_Box.GetHero().GetPosition());
            EXPECT_EQ(distance < k_fNear, i32Left <= 2) << i32Left << " left, " << bAgain;
            if (i32Left > 1)
                m_Box.Beat(1);
        }
        m_Box.PutHero({40.0f, 0, 0}); // and he flees from the last one
        m_Box.PutHero({});
    }
}

TEST_F(FightZoneTest, WhoLeavesWithoutABlowComesAgain)
{
    Start();
    m_Box.Play(2.0);
    m_Box.Beat(3, false);
    m_Box.Play(0.2);
    EXPECT_EQ(GetKills(), 0);
    EXPECT_EQ(m_Box.GetZone().GetLeft(), 8);
    EXPECT_EQ(m_Box.CountWaiting(), 4u);
}

TEST_F(FightZoneTest, ARestartBeginsTheFightAnew)
{
    Start();
    m_Box.Play(2.0);
    m_Box.Beat(1);
    CKQ4GameManager::Get()->m_bRestartPending = true;
    m_Box.Play(0.2);
    EXPECT_EQ(m_Box.GetZone().GetLeft(), 8);
    EXPECT_EQ(GetStarts(), 2);
    m_Box.Play(2.0);
    EXPECT_EQ(Fighter::s_i32Out, 3);
    EXPECT_EQ(m_Box.GetEnemies().GetActiveEnemies().size(), 3u);
}

TEST_F(FightZoneTest, AScriptCallsAndBreaksOff)
{
    Start(FightPlan::When::Called);
    CKGrpFightZone& rZone = m_Box.GetZone();
    m_Box.Play(0.5);
    EXPECT_FALSE(rZone.IsRunning());
    SendMessage(rZone, k_MsgArm, true);
    EXPECT_TRUE(rZone.IsRunning());
    m_Box.Play(2.0);
    SendMessage(rZone, k_MsgBreakOff);
    m_Box.Play(0.5);
    EXPECT_FALSE(rZone.IsRunning());
    EXPECT_EQ(GetStops(), 1);
    EXPECT_EQ(m_Box.CountWaiting(), 4u);

    struct Case
    {
        u16 m_ui16Message;
        u32 m_ui32Value, m_ui32Level;
    };
    rZone.m_ui32LevelCount = 4;
    rZone.m_ui32StartLevel = 1;
    for (const Case& rCase : {Case{k_MsgHighestLevel, 0, 3},
                              {k_MsgLowerLevel, 2, 1},
                              {k_MsgLowerLevel, 1, 0},
                              {k_MsgRaiseLevel, 9, 3},
                              {k_MsgResetLevel, 0, 1},
                              {k_MsgLowestLevel, 0, 0}})
    {
        EXPECT_EQ(SendMessage(rZone, rCase.m_ui16Message, rCase.m_ui32Value), k_Handled);
        EXPECT_EQ(rZone.m_ui32Level, rCase.m_ui32Level);
    }
}

TEST_F(FightZoneTest, ASecondFightLendsItsRulesOnlyWhileItRuns)
{
    CKGrpPoolSquad& rPool = m_Box.AddPool(8);
    m_Box.AddFight(MakePlan({{.m_pPool = &rPool}}));
    FightPlan plan = MakePlan({{.m_pPool = &rPool, .m_i16Count = 2, .m_ui8AtOnce = 2}});
    plan.m_eWhen = FightPlan::When::Called;
    CKGrpFightZone& rCalled = m_Box.AddFight(plan);
    rCalled.m_pComponent->m_ui32MaxAttackers = 0;
    m_Box.Start();
    CKGrpQ4Enemy& rEnemies = m_Box.GetEnemies();
    m_Box.Play(1.5);
    EXPECT_TRUE(rEnemies.CanStartAttack(0));
    rEnemies.StartAttack(0);

    SendMessage(m_Box.GetZone(1), k_MsgArm, true);
    m_Box.Play(2.0);
    EXPECT_EQ(Fighter::s_i32Out, 5);
    EXPECT_FALSE(rEnemies.CanStartAttack(0));
    SendMessage(m_Box.GetZone(1), k_MsgArm, false);
    m_Box.Play(0.1);
    EXPECT_EQ(Fighter::s_i32Out, 3);
    EXPECT_TRUE(rEnemies.IsZoneAlert());
    EXPECT_TRUE(rEnemies.CanStartAttack(0));
    rEnemies.EndAttack(0);
    rEnemies.EndAttack(0); // one too many
    EXPECT_EQ(rEnemies.m_ui32Attackers, 0u);
}

TEST_F(FightZoneTest, MembersArriveAndChangeSquads)
{
    CKGrpFightZone& rPlanned = m_Box.AddFight(MakePlan({{.m_pPool = &m_Box.AddPool(6), .m_i16Count = 5}}));
    rPlanned.m_aArrivalGroups = {{.m_vPosition = {1.0f, 0.0f, -3.0f}, .m_ui8Count = 4, .m_bAtPlace = true}};
    rPlanned.m_aTransferRules = {
        {.m_ui8Max = 2, .m_pSource = rPlanned.m_apSquads[0], .m_pDestination = rPlanned.m_apSquads[1]}};
    m_Box.Start();
    CKGrpFightZone& rZone = m_Box.GetZone();
    CKGrpSquad &rFirst = m_Box.GetSquad(0), &rSecond = m_Box.GetSquad(1);
    m_Box.Play(2.0);
    SendMessage(rZone, k_MsgArrive, 0u); // only two are left to come
    m_Box.Play(0.1);
    EXPECT_EQ(rFirst.GetTypePresent(0), 5);
    EXPECT_EQ(rFirst.GetTypeTotal(0), 5);

    rSecond.StartStep(1); // where two slots are free
    SendMessage(rZone, k_MsgTransfer, 0u);
    m_Box.Play(0.1);
    EXPECT_EQ(rFirst.GetTypeTotal(0), 3);
    EXPECT_EQ(rSecond.GetTypeTotal(0), 2);
    EXPECT_EQ(FightBox::GetMembers(rSecond).size(), 2u);
    m_Box.Beat(5);
    m_Box.Play(0.2);
    EXPECT_FALSE(rZone.IsRunning());
    EXPECT_EQ(m_Box.CountWaiting(), 6u);
}

TEST_F(FightZoneTest, EnemiesVanishWithTheirSector)
{
    Start();
    m_Box.Play(2.0);
    auto& rRoot = *m_Box.GetGroups<CKFightZoneSectorGrpRoot>(m_Box.GetEnemies()).front();
    rRoot.OnSectorUnloaded(0);
    EXPECT_EQ(Fighter::s_i32Out, 0);
    EXPECT_EQ(m_Box.CountWaiting(), 4u);
    m_Box.Play(0.5);
    EXPECT_EQ(GetStops(), 1);
    rRoot.OnSectorLoaded(0);
    m_Box.Play(2.0);
    EXPECT_EQ(Fighter::s_i32Out, 3);
}

// A scene holds everybody, also those who come while it plays.
TEST_F(FightZoneTest, TheWholeFightStandsStillWithItsGroup)
{
    Start();
    m_Box.Play(2.0);
    CKGrpEnemyBase& rEnemies = m_Box.GetEnemies();
    CKHkEnemyBase& rHeldTwice = *FightBox::GetMembers(m_Box.GetSquad()).front();
    Pages().m_pCoreManager->SetObjectHeld(rEnemies, &rEnemies, true);
    Pages().m_pCoreManager->SetObjectHeld(rHeldTwice, &rHeldTwice, true);
    for (const Fighter* pFighter : FightBox::GetMembers(m_Box.GetSquad()))
        EXPECT_TRUE(pFighter->IsHeld());
    Pages().m_pCoreManager->SetObjectHeld(rEnemies, &rEnemies, false);
    for (const Fighter* pFighter : FightBox::GetMembers(m_Box.GetSquad()))
        EXPECT_EQ(pFighter->IsHeld(), pFighter == &rHeldTwice);
}
} // namespace
