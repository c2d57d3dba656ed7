// The ball game: frogs over the net, squibs that go off, and a computer that plays by the same rules.

#include "contests/CKHkVarnithGameFrog.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "engine/CKLocText.h"
#include "render/CKDynamicBoundingSphere.h"
#include "showcase/CKHkShowBallHelp.h"
#include "tests/contests/ContestBox.h"
#include "tests/contests/FrogPlayer.h"
#include "world/CKVolumeMask.h"

#include <algorithm>

using platform::Key;

namespace
{
using Frogs = CKHkVarnithGameFrog;
enum Category : u32
{
    k_Difficulty,
    k_FewerFrogs,
    k_Throws,
    k_Squibs,
    k_EmptyPools,
};

class FrogBox : public ContestBox<Frogs>
{
public:
    explicit FrogBox(u32 a_ui32Frogs = 8, u32 a_ui32Squibs = 3) : ContestBox(1)
    {
        constexpr f32 k_fSide = 8.0f;
        AddGround(GroundMap(16, 8, 1.0f, {-8, 0, -4}));
        AddWall(0.0f, 1.0f); // the net
        for (const f32 side : {1.0f, -1.0f})
            m_rDraft.m_aPools[side < 0.0f] = {nullptr, {side * k_fSide * 0.5f, 0, 0}, {4, 5, 4}};
        m_rDraft.m_vEye = {0, 12, -12};
        for (u32 i = 0; i < a_ui32Frogs; ++i)
            Fit(*m_rDraft.m_apFrogs.emplace_back(m_Draft.AddMeca<CKHkFrogBall>()));
        for (u32 i = 0; i < a_ui32Squibs; ++i)
            Fit(*m_rDraft.m_apBombs.emplace_back(m_Draft.AddMeca<CKHkCrapombeBall>()));
    }

    void AddWall(f32 a_fX, f32 a_fHeight)
    {
        constexpr f32 k_fHalf = 0.07f;
        auto* pWall = m_Draft.New<CCollisionMeshBase>();
        pWall->m_aVertices = {
            {a_fX - k_fHalf, 0, -4}, {a_fX - k_fHalf, 0, 4}, {a_fX + k_fHalf, 0, 4}, {a_fX + k_fHalf, 0, -4}};
        for (u16 i = 0; i < 4; ++i)
            pWall->m_aEdges.push_back({u16((i + 1) % 4), i, a_fHeight, a_fHeight});
        pWall->BuildIndex();
        m_Draft.m_pLevel->GetSector(0)->m_pMeshKlusters->m_apMeshes.push_back(pWall);
    }
    void PlayFor(
        f64 a_fSeconds, f64 a_fFrame, f32 a_fRest, const std::function<void()>& a_rAfterFrame = [] {})
    {
        for (f64 time = 0.0; time < a_fSeconds && !IsOver(); time += a_fFrame)
        {
            m_Player.Act(Get(), GetHero(0), f32(a_fFrame), a_fRest);
            GetHero(0).m_pNode->m_ui16FrameStamp = CKGraphic::GetFrameStamp(); // who isn't seen can't hold a ball
            Frame(a_fFrame);
            a_rAfterFrame();
        }
        m_Player.LetGo();
    }
    void BeginGame()
    {
        ASSERT_NO_FATAL_FAILURE(Begin());
        for (const u32 player : {0, 1}) // where nobody else waits
            GetHero(player).PlaceAt(Get().m_aPools[player].m_vMiddle * 0.75f, {player == 0 ? -1.0f : 1.0f, 0, 0});
        SendMessage(Get(), Frogs::k_Begin);
        Frame();
    }
    template <class Ball>
    std::vector<Ball*> FindBalls()
    {
        std::vector<Ball*> apBalls;
        for (CKHkMecaBase* pMeca : CKGrpMecaBase::Get()->m_apActiveMecas)
            if (auto* pBall = CastTo<Ball>(pMeca))
                apBalls.push_back(pBall);
        return apBalls;
    }

    FrogPlayer m_Player;

private:
    void Fit(CKHkHeroBall& a_rBall)
    {
        a_rBall.m_pNode = m_Draft.New<CNode>();
        m_Draft.m_pSceneRoot->AddChild(*a_rBall.m_pNode);
        a_rBall.m_fStartRadius = a_rBall.m_fLiveRadius = a_rBall.m_fEndRadius = 0.35f;
        a_rBall.m_fGravity = 15.0f;
        a_rBall.m_fKickAngleMin = 70.0f;
        a_rBall.m_fKickAngleMax = 60.0f;
        a_rBall.m_fKickSpeedMin = 8.0f;
        a_rBall.m_fKickSpeedMax = 12.5f;
        a_rBall.m_fChargeTime = 0.6f;
        a_rBall.m_fControlAngle = 180.0f;
        a_rBall.m_fFollowFactor = 12.0f;
        a_rBall.m_fAimMaxDist = 0.0f;
        a_rBall.m_ui32Flags |= CKHkHeroBall::k_FollowersDribble | CKHkHeroBall::k_WaitsForRelease;
        auto* pVolume = m_Draft.New<CKDynamicBoundingSphere>();
        pVolume->m_ui8VolumeFlags = CKBoundingVolumeBase::k_Moving | CKBoundingVolumeBase::k_Swept;
        pVolume->m_ui8VolumeKind = VolumeKind::k_Thing;
        pVolume->m_ui16VolumeMask = VolumeMask::k_Solid;
        pVolume->m_pOwner = &a_rBall;
        a_rBall.m_pNode->AddChild(*pVolume);
        a_rBall.m_pVolume = pVolume;
    }
};
} // namespace

TEST(FrogSwap, TheComputerThrowsAndAPlayerCanBeatIt)
{
    for (const f64 frame : {1.0 / 30.0, 1.0 / 100.0})
    {
        SCOPED_TRACE(frame);
        FrogBox box;
        ASSERT_NO_FATAL_FAILURE(box.BeginGame());
        box.PlayFor(25.0, frame, 0.0f);
        EXPECT_GE(box.Get().GetResult(0, k_Throws), 8.0f);
        EXPECT_GE(box.Get().GetResult(1, k_Throws), 6.0f);
        for (const CKHkHeroBall* pBall : box.FindBalls<CKHkHeroBall>())
            EXPECT_TRUE(pBall->IsInPlay()) << "lost at " << pBall->GetPosition().x << ", " << pBall->GetPosition().z;
    }
}

// Behind the place where a long throw falls short stands the end of his pond.
TEST(FrogSwap, TheComputerThrowsFromWhereItGets)
{
    FrogBox box(2, 0);
    box.AddWall(-7.9f, 6.0f);
    box.m_rDraft.m_Opponent.m_aRows.fill({.m_fShiftChance = 1.0f, .m_fKeepChance = 1.0f});
    ASSERT_NO_FATAL_FAILURE(box.BeginGame());
    box.GetHero(1).PlaceAt({-7.3f, 0, 0}, {1, 0, 0});
    CKHkHeroBall& rBall = *box.FindBalls<CKHkHeroBall>().front();
    const CKVector3 vBeforeHim = {-6.2f, 0.4f, 0.0f};
    rBall.Respawn(&vBeforeHim);
    const auto hasIt = [&] { return rBall.GetController() == &box.GetHero(1); };
    bool bHasHadIt = false;
    for (u32 i = 0; i < 60 * 6 && !(bHasHadIt && !hasIt()); ++i)
    {
        box.Frame(1.0 / 60.0);
        bHasHadIt |= hasIt();
    }
    EXPECT_TRUE(bHasHadIt);
    EXPECT_FALSE(hasIt()) << "he waits for ever";
}

TEST(FrogSwap, TheHintEndsWithTheThirdThrow)
{
    CKHkShowBallHelp help;
    FrogBox box;
    ASSERT_NO_FATAL_FAILURE(box.BeginGame());
    std::ranges::copy(box.FindBalls<CKHkHeroBall>(), std::back_inserter(help.m_apBalls));
    CKTimer timer;
    timer.m_i32Mode = CKTimer::k_Running;
    f32 thrown = -1.0f; // when it was shown last
    box.PlayFor(25.0, box.k_fFrameTime, 0.0f,
                [&]
                {
                    help.Update(timer);
                    const bool bAsks = box.GetHero(0).GetHitHeldTime() > 0.0f; // he holds the key, maybe for nothing
                    if (!bAsks && box.Game().GetHeroClaim(0).m_pObject == &help)
                        thrown = box.Get().GetResult(0, k_Throws);
                });
    EXPECT_GE(thrown, 1.0f);
    EXPECT_LE(thrown, 2.0f);
    EXPECT_GE(box.Get().GetResult(0, k_Throws), 8.0f);
}

TEST(FrogSwap, TheHintForetellsTheThrow)
{
    using Help = CKHkShowBallHelp;
    constexpr f32 k_afPlaces[] = {0.8f, 1.8f, 2.2f, 3.0f, 5.0f, 6.0f, 7.6f}; // metres from the net
    std::array<CKLocText, Help::k_AdviceCount> aTexts;
    std::array<u32, Help::k_AdviceCount> aui32Heard = {};
    for (const f32 place : k_afPlaces)
        for (const f64 hold : {0.05, 0.2, 0.4, 0.7})
        {
            SCOPED_TRACE(testing::Message() << place << " m from the net, held for " << hold);
            Help help;
            for (u32 i = 0; i < aTexts.size(); ++i)
                help.m_apAdvice[i] = &aTexts[i];
            FrogBox box(2, 0);
            box.m_rDraft.m_ui8FrogsInPlay = 2;
            ASSERT_NO_FATAL_FAILURE(box.BeginGame());
            CKHkHeroBall& rFrog = *box.Get().m_apFrogs[0];
            help.m_apBalls = {&rFrog};
            box.Get().m_apFrogs[1]->SetHidden(true);
            CKTimer timer;
            timer.m_i32Mode = CKTimer::k_Running;
            CKHeroAccess& rHero = box.GetHero(0);
            rFrog.SetHidden(true); // or it may be in his way
            rHero.PlaceAt({place, 0, 2}, {-1, 0, 0});
            box.Frame();
            rFrog.Respawn(std::array{CKVector3{std::max(place - 0.9f, 0.45f), 0.35f, 2}}.data());
            const auto play = [&](f64 a_fSeconds)
            {
                for (f64 time = 0.0; time < a_fSeconds; time += box.k_fFrameTime)
                {
                    rHero.m_pNode->m_ui16FrameStamp = CKGraphic::GetFrameStamp();
                    box.Frame();
                    help.Update(timer);
                }
                CKPromptRequest request;
                SendRecord(help, k_MsgGetPrompt, request);
                return Help::Advice(static_cast<const CKLocText*>(request.m_pPrompt) - aTexts.data());
            };
            play(0.5);
            ASSERT_EQ(rFrog.GetHolder(), &rHero);
            PressKey(Key::F);
            const Help::Advice eAdvice = play(hold);
            ++aui32Heard[eAdvice];
            ReleaseKey(Key::F);
            play(0.1);
            EXPECT_EQ(rFrog.GetHolder(), nullptr);
            for (f64 time = 0.0; time < 2.0 && rFrog.IsFlying(); time += box.k_fFrameTime)
                box.Frame();
            EXPECT_EQ(rFrog.GetPosition().x < 0.0f, eAdvice == Help::k_LetGo) << u32(eAdvice);
        }
    for (const Help::Advice eAdvice : {Help::k_Hold, Help::k_LetGo})
        EXPECT_GT(aui32Heard[eAdvice], 0u) << u32(eAdvice);
}

TEST(FrogSwap, BallsCountForWhoeverGetsRidOfThem)
{
    FrogBox box(4, 1);
    box.m_rDraft.m_ui8BombsInPlay = 0;
    box.m_rDraft.m_ui8FrogsInPlay = 2; // one each
    box.m_rDraft.m_fFuseMin = box.m_rDraft.m_fFuseMax = 0.5f;
    ASSERT_NO_FATAL_FAILURE(box.BeginGame());
    Frogs& rGame = box.Get();
    rGame.m_apFrogs[0]->Respawn(std::array{CKVector3{2, 0.35f, 3}}.data());
    rGame.m_apFrogs[1]->Respawn(std::array{CKVector3{-2, 0.35f, -3}}.data());
    box.Run(0.1);

    rGame.m_apFrogs[0]->AddImpulse({-6, 6, 0});
    box.Run(0.6); // before the other one takes it
    EXPECT_EQ(rGame.GetResult(0, k_Throws), 1.0f);
    EXPECT_EQ(rGame.GetResult(1, k_Throws), 0.0f);
    EXPECT_EQ(rGame.GetResult(0, k_EmptyPools), 1.0f);
    EXPECT_EQ(std::ranges::count_if(rGame.m_apFrogs, &CKHkHeroBall::IsInPlay), 4) << "his pool has been filled again";

    CKHkCrapombeBall& rSquib = *rGame.m_apBombs[0];
    rSquib.m_fFuseTime = 0.5f;
    rSquib.Respawn(std::array{CKVector3{6, 0.35f, 3.4f}}.data());
    box.Run(0.7);
    EXPECT_EQ(rGame.GetResult(0, k_Squibs), -1.0f);
    EXPECT_TRUE(rSquib.IsInPlay());
    EXPECT_LT(rSquib.GetPosition().x, 0.0f) << "it goes on in the other pool";

    SendMessage(rGame, Frogs::k_TimeUp);
    const u32 mine = u32(std::ranges::count_if(box.FindBalls<CKHkHeroBall>(),
                                               [](auto* p) { return p->IsInPlay() && p->GetPosition().x > 0.0f; }));
    EXPECT_EQ(box.Game().m_EventWay.GetWinner(), mine <= 2 ? 0 : 1);
    box.Run(3.0);
    EXPECT_EQ(rGame.GetResult(0, k_Squibs) + rGame.GetResult(1, k_Squibs), -1.0f) << "nothing goes off afterwards";
}

TEST(FrogSwap, GivesEverythingBackWheneverItEnds)
{
    FrogBox box;
    box.ExpectGivesBackAt({0.0, 0.1, 3.0, 6.0},
                          [&](f64 a_fMoment)
                          {
                              box.Run(a_fMoment, 1.0 / 30.0);
                              if (a_fMoment > 3.0)
                                  SendMessage(box.Get(), Frogs::k_TimeUp); // they are held again
                          });
    for (const CKHkHeroBall* pBall : box.FindBalls<CKHkHeroBall>())
        EXPECT_FALSE(pBall->IsInPlay());
}

TEST(FrogSwap, NobodyReachesForABallThroughTheNet)
{
    constexpr f32 k_fAtNet = 0.45f;
    FrogBox box(1, 0);
    ASSERT_NO_FATAL_FAILURE(box.BeginGame());
    CKHkHeroBall& rBall = *box.FindBalls<CKHkHeroBall>().front();
    CKHeroAccess& rHero = box.GetHero(0);
    for (const f32 side : {1.0f, -1.0f})
    {
        const CKVector3 vBall = {side * k_fAtNet, rBall.m_fLiveRadius, 0};
        rBall.SetHidden(true); // or it may be in his way
        rHero.PlaceAt({k_fAtNet + 0.7f * f32(side > 0.0f), 0, 0}, {-1, 0, 0});
        box.Frame();
        rBall.Respawn(&vBall);
        for (u32 i = 0; i < 5; ++i)
        {
            rHero.m_pNode->m_ui16FrameStamp = CKGraphic::GetFrameStamp(); // who isn't seen can't hold a ball
            box.Frame();
        }
        EXPECT_EQ(rBall.GetHolder() == &rHero, side > 0.0f) << "the ball lies at " << rBall.GetPosition().x;
    }
}
