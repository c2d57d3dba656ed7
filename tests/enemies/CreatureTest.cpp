// Those who live on their own: how they wander, walk their paths, flee and watch.

#include "authoring/Effects.h"
#include "authoring/Scripts.h"
#include "core/CKAngles.h"
#include "core/CKMessage.h"
#include "enemies/CKPathStepCpnt.h"
#include "engine/CKCoreManager.h"
#include "fx/shadow/CKShadowCpnt.h"
#include "fx/signs/CKInputIconFx.h"
#include "render/CKFlaggedPath.h"
#include "render/CKLine.h"
#include "tests/enemies/CreatureBox.h"

namespace
{
using Creature = CKHkMovableCharacter;

CKBox MakeArea(const CKVector3& a_vMiddle, f32 a_fWidth, f32 a_fHeight)
{
    CKBox area;
    SetBoxFromCentre(area, a_vMiddle + k_vWorldUp * (0.5f * a_fHeight),
                     {0.5f * a_fWidth, 0.5f * a_fHeight, 0.5f * a_fWidth});
    return area;
}

TEST(CreatureTest, AllStayInTheirAreasAndGoOn)
{
    constexpr f64 k_fMinutes = 2.0;
    constexpr f32 k_fLongestLeg = 10.0f;
    CreatureBox box;
    box.m_Team.m_rGroup.m_apHeroes[0]->m_pNode->SetPosition({-19.0f, 0.0f, 19.0f});
    struct Kind
    {
        void (*m_pLet)(Creature&, const CKBox&);
        CKVector3 m_vMiddle;
        f32 m_fWidth;
    };
    const Kind k_aKinds[] = {{LetGraze, {-14.0f, 0, -14.0f}, 4.0f},
                             {LetGraze, {9.0f, 0, 9.0f}, 16.0f},
                             {LetFly, {-10.0f, 0, 0.0f}, 10.0f},
                             {LetFly, {0, 0, 0}, 32.0f}};
    for (const Kind& rKind : k_aKinds)
        rKind.m_pLet(box.Add(rKind.m_vMiddle + k_vWorldUp * (rKind.m_pLet == LetFly ? 5.0f : 0.0f)),
                     MakeArea(rKind.m_vMiddle, rKind.m_fWidth, 12.0f));
    box.Start();
    for (const f64 rate : {15.0, 60.0, 144.0})
    {
        SCOPED_TRACE(rate);
        std::array<f32, std::size(k_aKinds)> afLegs = {}, afLongest = {}, afGone = {};
        std::array<CKVector3, std::size(k_aKinds)> avTargets, avPlaces;
        for (f64 time = 0.0; time < 60.0 * k_fMinutes; time += 1.0 / rate)
        {
            box.LetLive(1.0 / rate);
            for (std::size_t i = 0; i < std::size(k_aKinds); ++i)
            {
                const Creature& rCreature = box.Get(i);
                const CKVector3 vPlace = box.GetPlace(i);
                ASSERT_TRUE(IsPointInBox(rCreature.m_Area, vPlace)) << i << ": " << vPlace.x << ", " << vPlace.z;
                const bool bNew = rCreature.GetTarget() != avTargets[i] || rCreature.GetState() == Creature::k_Pauses;
                afLegs[i] = bNew ? 0.0f : afLegs[i] + f32(1.0 / rate);
                afLongest[i] = std::max(afLongest[i], afLegs[i]);
                afGone[i] += time > 0.0 ? DistanceVector3(vPlace, avPlaces[i]) : 0.0f;
                avTargets[i] = rCreature.GetTarget();
                avPlaces[i] = vPlace;
            }
        }
        for (std::size_t i = 0; i < std::size(k_aKinds); ++i)
        {
            EXPECT_LT(afLongest[i], k_fLongestLeg) << i;
            EXPECT_GT(afGone[i], 60.0f * f32(k_fMinutes) * box.Get(i).m_Values.m_fMoveSpeed * 0.4f) << i;
        }
    }
}

// --- Paths

// Ten metres to and fro, or round, with stations and a flag that counts who passes.
class Patrol : public CreatureBox
{
public:
    explicit Patrol(std::initializer_list<f32> a_afStations, bool a_bTurnsBack = true)
    {
        auto* pLine = m_Draft.New<CKLine>();
        pLine->SetPoints({{0, 0, 5.0f}, {10.0f, 0, 5.0f}});
        Creature& rWalker = Add({0, 0, 5.0f});
        LetPatrol(m_Draft, rWalker, *pLine, std::span(a_afStations.begin(), a_afStations.size()));
        if (a_bTurnsBack)
            rWalker.m_ui32Behaviour |= Creature::k_AvoidsCells;
        rWalker.m_pPath->m_aFlagDistances = {7.0f};
        rWalker.m_pPath->m_aFlagEvents.resize(1);
        Scripts scripts(m_Draft);
        scripts.AddTrigger(scripts.AddDomain())
            .When(rWalker.m_pPath->m_aFlagEvents[0])
            .Send(m_rPassed, CKCounterBase::k_MsgAdd, 1);
        Start();
    }
    f32 Walk(f64 a_fSeconds)
    {
        Play(a_fSeconds);
        return GetPlace().x;
    }
    void GoOn() { SendMessage(Get(), Creature::k_MsgGoOn); }
    i32 CountPassed()
    {
        return static_cast<CKIntegerCounter*>(
                   Pages().m_pLoadingManager->GetObjectsOfFile(CKIntegerCounter::k_FullClassId, CKLevelFile::Level)[0])
            ->GetValue();
    }

private:
    CKIntegerCounter& m_rPassed = Scripts(m_Draft).AddCounter(0, 100);
};

TEST(CreatureTest, WaitsAtStationsUntilItIsToldToGoOn)
{
    constexpr f32 k_fNear = 0.01f;
    Patrol patrol({2.0f, 4.0f, 10.0f});
    EXPECT_NEAR(patrol.Walk(4.0), 2.0f, k_fNear);
    EXPECT_EQ(patrol.Get().GetState(), Creature::k_Pauses);
    patrol.GoOn();
    EXPECT_NEAR(patrol.Walk(4.0), 4.0f, k_fNear);
    patrol.GoOn();
    EXPECT_NEAR(patrol.Walk(8.0), 10.0f, k_fNear);
    patrol.GoOn(); // from here, and past the next two
    patrol.GoOn();
    patrol.GoOn();
    EXPECT_NEAR(patrol.Walk(12.0), 2.0f, k_fNear + 2.0f);
}

TEST(CreatureTest, PassesAFlagOnceEachTime)
{
    for (const bool bTurnsBack : {true, false})
    {
        SCOPED_TRACE(bTurnsBack);
        Patrol patrol({}, bTurnsBack);
        patrol.Get().m_Values.m_fPauseChance = -1.0f;
        patrol.Walk(7.0);
        EXPECT_EQ(patrol.CountPassed(), 1);
        patrol.Walk(4.0); // 14 m
        EXPECT_EQ(patrol.CountPassed(), bTurnsBack ? 2 : 1);
        patrol.Loop().OnLevelRestart();
        EXPECT_LT(patrol.Walk(1.0), 2.0f);
        EXPECT_EQ(patrol.CountPassed(), bTurnsBack ? 2 : 1);
    }
}

// --- Seen and not seen

TEST(CreatureTest, FadesBackTheWayItCame)
{
    const auto show = [](Creature& a_rCreature, bool a_bShown)
    { SendMessage(a_rCreature, Creature::k_MsgShow, a_bShown); };
    for (const f32 time : {0.0f, 1.0f})
    {
        SCOPED_TRACE(time);
        CreatureBox box;
        LetWatch(box.Add({0, 0, 10.0f}));
        box.Start();
        Creature& rCreature = box.Get();
        rCreature.m_Values.m_fFadeTime = time;
        const auto getAlpha = [&] { return rCreature.m_pNode->m_pFirstGeometry->m_Color.a; };

        show(rCreature, false);
        box.Play(0.75 * time);
        EXPECT_EQ(rCreature.IsShown(), time > 0.0f);
        const u8 ui8Before = getAlpha();
        show(rCreature, true);
        box.StepFrame();
        EXPECT_NEAR(getAlpha(), time > 0.0f ? ui8Before : 255, 10);
        box.Play(0.8 * time);
        EXPECT_EQ(getAlpha(), 255);
        EXPECT_TRUE(rCreature.IsShown());

        show(rCreature, false);
        box.Play(1.1 * time);
        EXPECT_FALSE(rCreature.IsShown());
        show(rCreature, true);
        box.Play(0.5 * time);
        show(rCreature, false);
        show(rCreature, true);
        SendMessage(rCreature, Creature::k_MsgShowNow, false);
        EXPECT_FALSE(rCreature.IsShown());
        SendMessage(rCreature, Creature::k_MsgShowNow, true);
        EXPECT_EQ(getAlpha(), 255);
        EXPECT_TRUE(rCreature.IsShown());
    }
}

TEST(CreatureTest, IsNeitherHeardNorPromptedForNorCastsAShadowWhileItIsAway)
{
    CreatureBox box;
    Creature& rPuffball = box.Add({0, 0, 2.0f});
    LetBurst(box.m_Draft, rPuffball, 0.4f);
    rPuffball.m_pShadow = box.m_Draft.New<CKShadowCpnt>();
    rPuffball.m_pPromptIcon = box.m_Draft.New<CKInputIconFxData>();
    AddFxPool<CKInputIconNodeFx>(box.m_Draft, *rPuffball.m_pPromptIcon, 1);
    rPuffball.m_pSounds = box.AddSounds();
    rPuffball.m_ui32Behaviour |= Creature::k_HumsStanding;
    box.Start();
    Creature& rCreature = box.Get();
    const auto isNoticed = [&]
    {
        const bool bShadow = rCreature.GetComponent(CKShadowCpnt::k_FullClassId)->m_bRegistered;
        const bool bHeard = GetListItem(rCreature.m_pSounds, Creature::k_WalkSound)->IsPlaying();
        const bool bPrompt = rCreature.IsPromptedFor();
        EXPECT_EQ(bShadow, bHeard);
        EXPECT_EQ(bPrompt, bHeard);
        return bShadow;
    };
    box.Play(0.2);
    EXPECT_TRUE(isNoticed());
    SendMessage(rCreature, Creature::k_MsgShowNow, false);
    box.Play(0.2);
    EXPECT_FALSE(isNoticed());
    SendMessage(rCreature, Creature::k_MsgShowNow, true);
    box.Play(0.2);
    EXPECT_TRUE(isNoticed());
    auto* pGroup = static_cast<CKGrpStorage*>(
        Pages().m_pLoadingManager->GetObjectsOfFile(CKGrpStorage::k_FullClassId, CKLevelFile::Level)[0]);
    Pages().m_pCoreManager->SetObjectActiveIfChanged(&rCreature, false, pGroup);
    box.Play(0.2);
    EXPECT_FALSE(isNoticed());
}

// --- The nearest player's hero

TEST(CreatureTest, WatchesAPlayersHeroWhereverHeIsPut)
{
    CreatureBox box;
    LetWatch(box.Add({0, 0, 3.0f}, 180.0f));
    box.Start();
    const auto looksAt = [&](const CKVector3& a_vPlace)
    {
        box.Play(1.5);
        return DotVector3(box.Get().m_pNode->m_Frame.m_Modelling.at, GetLevelWay(box.GetPlace(), a_vPlace)) > 0.99f;
    };
    EXPECT_TRUE(looksAt({0, 0, 0}));
    box.GetHero().PlaceAt({3.0f, 0, 3.0f}, {0, 0, 1.0f});
    EXPECT_TRUE(looksAt({3.0f, 0, 3.0f}));
    Pages().m_pCoreManager->SetObjectHeld(box.Get(), &box.GetHero(), true); // by a scene, which moves him
    box.GetHero().m_pNode->SetPosition({-3.0f, 0, 3.0f});
    EXPECT_TRUE(looksAt({-3.0f, 0, 3.0f}));
    Pages().m_pCoreManager->SetObjectHeld(box.Get(), &box.GetHero(), false);
    box.GetGroup().SwitchControl(0, 1);
    EXPECT_TRUE(looksAt(box.GetHero(1).GetPosition()));
    box.GetHero(1).PlaceAt({0, 0, 15.0f}, {0, 0, 1.0f});
    EXPECT_TRUE(looksAt({0, 0, 0}));
    EXPECT_EQ(box.Get().GetState(), Creature::k_WandersOnGround);

    // Of two players, the one who was nearer, until he has gone.
    VirtualPad pad;
    CKQ4GameManager::Get()->SetPlayerCount(2);
    box.Play(0.1);
    box.GetHero(0).PlaceAt({2.5f, 0, 3.0f}, {0, 0, 1.0f});
    box.GetHero(1).PlaceAt({-3.5f, 0, 3.0f}, {0, 0, 1.0f});
    EXPECT_TRUE(looksAt({2.5f, 0, 3.0f}));
    box.GetHero(1).PlaceAt({-2.0f, 0, 3.0f}, {0, 0, 1.0f});
    EXPECT_TRUE(looksAt({2.5f, 0, 3.0f}));
    box.GetHero(0).PlaceAt({15.0f, 0, 3.0f}, {0, 0, 1.0f});
    EXPECT_TRUE(looksAt({-2.0f, 0, 3.0f}));
}

TEST(CreatureTest, WalksUpToHimAndFindsHomeAgain)
{
    constexpr CKVector3 k_vHome = {0, 0, 6.0f};
    for (const bool bBlocked : {false, true})
    {
        SCOPED_TRACE(bBlocked);
        CreatureBox box;
        LetWelcome(box.Add(k_vHome));
        box.Start();
        box.GetHero().PlaceAt({0, 0, 1.0f}, {0, 0, 1.0f});
        box.Play(4.0);
        EXPECT_NEAR(DistanceXZ(box.GetPlace(), {0, 0, 1.0f}), 1.5f, 0.2f);
        if (bBlocked)
            for (f32 x = -20.0f; x < 20.0f; ++x)
                Pages().m_pSrvPathFinding->BlockPathAreaAt({x + 0.5f, 0, 4.5f}, 0.4f, true);
        box.GetHero().PlaceAt({-15.0f, 0, -15.0f}, {0, 0, 1.0f});
        box.Get().m_Values.m_fWatchTime = 0.1f;
        box.Play(4.5);
        EXPECT_EQ(DistanceXZ(box.GetPlace(), k_vHome) > 0.2f, bBlocked);
        box.Play(10.0);
        EXPECT_LT(DistanceXZ(box.GetPlace(), k_vHome), 0.2f);
        EXPECT_EQ(box.Get().GetState(), Creature::k_WandersOnGround);
    }
}

TEST(CreatureTest, GoesHomeFromWhoeverStaysAndWelcomesHimAgain)
{
    CreatureBox box;
    LetWelcome(box.Add({0, 0, 5.0f}));
    box.Start();
    box.Get().m_Values.m_fWatchTime = 0.5f;
    EXPECT_NE(box.Watch(12.0).find("606"), std::string::npos);
}

TEST(CreatureTest, RunsFromHeroesToTheFarSideAndCalmsDown)
{
    constexpr CKVector3 k_vMiddle = {0, 0, 8.0f};
    CreatureBox box;
    Creature& rSheep = box.Add(k_vMiddle);
    LetGraze(rSheep, MakeArea(k_vMiddle, 10.0f, 4.0f));
    rSheep.m_aRepellers = {box.m_Team.m_rGroup.m_apHeroes[0]};
    box.Start();
    box.GetHero().PlaceAt(k_vMiddle - CKVector3{0, 0, 2.5f}, {0, 0, 1.0f});
    EXPECT_EQ(box.Watch(4.0).substr(0, 2), "40");
    EXPECT_GT(box.GetPlace().z, k_vMiddle.z + 3.5f);
    EXPECT_NE(box.Get().GetState(), Creature::k_Flees);
}

TEST(CreatureTest, ABirdFleesForAsLongAsSomebodyIsNear)
{
    constexpr CKVector3 k_vMiddle = {0, 0, 8.0f};
    for (const bool bFree : {false, true})
    {
        SCOPED_TRACE(bFree);
        CreatureBox box;
        Creature& rBird = box.Add(k_vMiddle + k_vWorldUp);
        LetFly(rBird, MakeArea(k_vMiddle, 10.0f, 4.0f));
        rBird.m_ui32Behaviour |= Creature::k_MayFlee;
        rBird.m_ui8MoveMode = bFree ? 2 : rBird.m_ui8MoveMode;
        rBird.m_Values.m_fRunSpeed = rBird.m_Values.m_fRunAcceleration = 6.0f;
        rBird.m_Values.m_fRepelDistance = 5.0f;
        rBird.m_aRepellers = {box.m_Team.m_rGroup.m_apHeroes[0]};
        box.Start();
        box.GetHero().PlaceAt(k_vMiddle - CKVector3{0, 0, 2.0f}, {0, 0, 1.0f});
        EXPECT_EQ(box.Watch(0.5), "4");
        box.GetHero().PlaceAt({-15.0f, 0, -15.0f}, {0, 0, 1.0f});
        box.Play(0.1);
        EXPECT_EQ(box.Get().GetState(), Creature::k_WandersInAir);
    }
}

// --- Restarts

TEST(CreatureTest, BeginsAnewFromEveryState)
{
    constexpr CKVector3 k_vStart = {0, 0, 12.0f};
    CreatureBox box;
    Creature& rSheep = box.Add(k_vStart);
    LetGraze(rSheep, MakeArea(k_vStart, 10.0f, 4.0f));
    rSheep.m_ui32Behaviour |= Creature::k_NoticesHeroes | Creature::k_WalksUp | Creature::k_SolidWhenShown;
    rSheep.m_Values.m_fPauseChance = 1.0f;
    rSheep.m_Values.m_fApproachSpeed = 1.0f;
    rSheep.m_Values.m_fRoamDistance = rSheep.m_Values.m_fGiveUpDistance = 9.0f;
    rSheep.m_aRepellers = {box.m_Team.m_rGroup.m_apHeroes[0]};
    box.Start();
    Creature& rCreature = box.Get();
    const auto reach = [&](u8 a_ui8State)
    {
        for (u32 i = 0; i < 1000 && rCreature.GetState() != a_ui8State; ++i)
            box.StepFrame();
        EXPECT_EQ(rCreature.GetState(), a_ui8State);
        box.Play(0.7);
        EXPECT_GT(DistanceXZ(box.GetPlace(), k_vStart), 0.05f);
        box.Loop().OnLevelRestart();
        EXPECT_LT(DistanceXZ(box.GetPlace(), k_vStart), 0.01f) << u32(a_ui8State);
        EXPECT_EQ(rCreature.GetState(), Creature::k_WandersOnGround);
        EXPECT_TRUE(rCreature.IsShown());
    };
    reach(Creature::k_WandersOnGround);
    reach(Creature::k_Pauses);
    box.GetHero().PlaceAt(k_vStart - CKVector3{0, 0, 2.0f}, {0, 0, 1.0f});
    reach(Creature::k_Flees);
    rCreature.m_aRepellers.clear();
    rCreature.m_Values.m_fNoticeDistance = 5.0f;
    box.GetHero().PlaceAt(k_vStart - CKVector3{0, 0, 4.0f}, {0, 0, 1.0f});
    reach(Creature::k_WatchesHero);
}
} // namespace
