// Whole frames of the running game, against a plain loop that poses the same figures, moves as many particles, finds
// and sorts the same things, and draws the same picture.

#include "bench/Allocations.h"
#include "bench/GlTape.h"
#include "bench/PlainScene.h"
#include "bench/Ratio.h"
#include "contests/CKHkChar.h"
#include "contests/CKHkVarnithGameChar.h"
#include "core/CKClock.h"
#include "core/CKFileManager.h"
#include "core/CKMessage.h"
#include "core/CKQuaternion.h"
#include "enemies/CKGrpPoolSquad.h"
#include "enemies/CKQ4EnemyCpnt.h"
#include "engine/CKEngine.h"
#include "engine/CKLoadingManager.h"
#include "engine/CKServiceManager.h"
#include "engine/app/CKAppConfig.h"
#include "engine/app/CKMainWindow.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHkQ4Hero.h"
#include "input/CKInput.h"
#include "mechanisms/push/CKHkPushStack.h"
#include "platform/Desktop.h"
#include "platform/TimeSource.h"
#include "platform/gfx/Emitter.h"
#include "render/CAnimatedNode.h"
#include "render/CKGraphic.h"
#include "render/CParticleGeometry.h"
#include "render/CRenderer.h"
#include "render/CSGRootNode.h"
#include "render/CViewManager.h"
#include "sample/levels/ChaffFights.h"
#include "sample/levels/Levels.h"
#include "sample/levels/grounds/Court.h"
#include "sample/levels/grounds/EffectsGarden.h"
#include "sample/levels/grounds/Grounds.h"
#include "sample/props/HayBales.h"
#include "sample/ui/Screens.h"
#include "script/CKSrvCinematic.h"
#include "showcase/CKHkShowEffect.h"
#include "tests/support/TempFolder.h"
#include "world/CKSrvCollision.h"

#include <memory>

namespace
{
constexpr f32 k_fFrameTime = 1.0f / 64.0f;

class HandTurnedTime : public platform::TimeSource
{
public:
    HandTurnedTime() { platform::SetTimeSource(this); }
    ~HandTurnedTime() override { platform::SetTimeSource(nullptr); }
    i64 GetNanoseconds() override { return m_i64Now; }
    void SleepMs(u32 a_ui32Ms) override { m_i64Now += i64(a_ui32Ms) * 1'000'000; }
    void PassFrame() { m_i64Now += i64(k_fFrameTime * 1e9f); }

private:
    std::atomic<i64> m_i64Now = 0;
};

// A level, and the game in it.
class Play
{
public:
    // On the practice green.
    explicit Play(void (*a_pFill)(Workshop& a_rShop))
        : Play(
              [=](World& a_rWorld)
              {
                  SampleLevel& rLevel = a_rWorld.AddLevel(1, "green");
                  a_rWorld.AddStart(rLevel, 0, "green");
                  Workshop shop(a_rWorld, rLevel, MakeGreen(0.0f));
                  shop.AddHeroes({{0, 0, 8.0f}, 180.0f});
                  a_pFill(shop);
                  Screens screens(a_rWorld, rLevel, MakeLook(a_rWorld, rLevel));
                  AddAdventureDisplays(screens);
                  AddPauses(screens);
                  AddGameTexts(a_rWorld, rLevel);
                  shop.Finish();
              })
    {
    }
    explicit Play(const std::function<void(World& a_rWorld)>& a_rFill)
    {
        {
            World world(m_Data.m_Path);
            a_rFill(world);
            world.Write();
        }
        setenv("SDL_VIDEODRIVER", "offscreen", 0);
        setenv("LP_NUM_THREADS", "0", 0); // without a graphics card, nobody waits for other threads to paint
        setenv("GAME_DOCUMENTS", m_Data.m_Path.c_str(), 1);
        CKAppConfig& rConfig = GetAppConfig();
        rConfig.m_i32Width = 64;
        rConfig.m_i32Height = 36;
        Pages().m_pFileManager->SetDataRoot(m_Data.m_Path.string());
        m_bGood = CreateMainWindow(rConfig, *platform::CreateDesktop()) && InitEngine(rConfig) == 1;
        Run(2.0f);
        GlTape::LeaveOutTriangles();
    }
    ~Play()
    {
        DestroyMainWindow(GetAppConfig());
        ShutdownEngine();
    }

    void Frame()
    {
        m_Time.PassFrame();
        m_bGood = m_bGood && TickEngine();
    }
    void Run(f32 a_fSeconds)
    {
        for (; m_bGood && a_fSeconds > 0.0f; a_fSeconds -= k_fFrameTime)
            Frame();
    }
    static CKGrpHeroBase& GetTeam() { return *CKQ4GameManager::Get()->GetHeroGroup(); }

    bool m_bGood = false;

private:
    const TempFolder m_Data{"GameBench"};
    HandTurnedTime m_Time;
};

// What the next picture shows, and what a frame like it needs at the least.
class PlainFrame
{
public:
    PlainFrame(const std::function<void()>& a_rRunFrame, u32 a_ui32Movers) : m_ui32Movers(a_ui32Movers)
    {
        constexpr u32 k_ui32Gap = 4; // frames
        for (u32 i = 0; i < k_ui32Gap * m_aTapes.size(); ++i)
            if (i % k_ui32Gap == 0)
                m_aTapes[i / k_ui32Gap].Record(a_rRunFrame);
            else
                a_rRunFrame();
        const gfx::Camera& rCamera = *Pages().m_pViewManager->m_pMainCamera;
        m_Scene.Look(rCamera);
        Collect(*Pages().m_pSceneRoot, rCamera.m_pFrame->m_World);
        Collect(*Pages().m_pPersistentSceneRoot, {});
    }

    void Run()
    {
        m_fTime += k_fFrameTime;
        for (Figure& rFigure : m_aFigures)
            Pose(rFigure);
        for (CKMatrix& rPlace : m_aPlaces)
        {
            CKMatrix world;
            MultiplyMatrices(world, rPlace, m_Parent);
            benchmark::DoNotOptimize(world);
        }
        for (Particle& rParticle : m_aParticles)
            Fly(rParticle);
        benchmark::DoNotOptimize(m_Scene.RunFrame());
        Move();
        m_aTapes[m_ui32Frames++ % m_aTapes.size()].Play();
    }

    std::size_t GetFigureCount() const { return m_aFigures.size(); }
    std::size_t GetParticleCount() const { return m_aParticles.size(); }
    std::size_t GetThingCount() const { return m_aPlaces.size(); }

private:
    struct Figure
    {
        const gfx::Clip* m_pClip;
        const gfx::Hierarchy* m_pSkeleton;
        std::vector<u32> m_aui32Keys;
    };
    struct Particle
    {
        CKVector3 m_vPosition, m_vVelocity = {0, 1, 0};
        f32 m_fAge = 0.0f;
        CKVector2 m_vSize;
        CKColourF m_Colour;
    };

    void Collect(const CSGLeaf& a_rNode, const CKMatrix& a_rView)
    {
        if (a_rNode.IsHidden())
            return;
        if (const auto* pFigure = CastTo<CAnimatedNode>(&a_rNode); pFigure && pFigure->HasPose())
        {
            const gfx::Clip* pClip = pFigure->GetEvaluatedAnimation();
            if (!pClip) // heroes mix several
                pClip = Play::GetTeam().GetLeader()->GetEvaluatedAnimation();
            if (pClip)
                m_aFigures.push_back({pClip, pFigure->m_pHierarchy, std::vector<u32>(pClip->m_aTracks.size())});
        }
        if (const auto* pNode = CastTo<CNode>(&a_rNode))
            for (CGeometry* pGeometry = pNode->m_pFirstGeometry; pGeometry; pGeometry = pGeometry->m_pNextGeometry)
            {
                m_Scene.m_aSpheres.push_back(
                    {a_rView.position + InverseTransformPoint(a_rView, pNode->m_WorldSphere.centre),
                     pNode->m_WorldSphere.radius});
                const auto* pParticles = CastTo<CParticleGeometry>(pGeometry);
                if (pParticles && pParticles->GetEmitter() && pNode->IsInPicture())
                    m_aParticles.resize(m_aParticles.size() + pParticles->GetEmitter()->GetLiveCount());
            }
        if (a_rNode.IsInPicture())
            m_aPlaces.push_back(a_rNode.m_Frame.m_Modelling);
        if (const auto* pBranch = CastTo<CSGBranch>(&a_rNode))
            for (const CSGLeaf* pChild = pBranch->m_pFirstChild; pChild; pChild = pChild->m_pNextSibling)
                Collect(*pChild, a_rView);
    }

    void Pose(Figure& a_rFigure)
    {
        const gfx::Clip& rClip = *a_rFigure.m_pClip;
        const f32 at = std::fmod(m_fTime, rClip.m_fDuration);
        for (u32 bone = 0; bone < rClip.m_aTracks.size(); ++bone)
        {
            const auto& raKeys = rClip.m_aTracks[bone];
            u32& rui32Key = a_rFigure.m_aui32Keys[bone];
            if (raKeys[rui32Key].m_fTime > at)
                rui32Key = 0;
            while (rui32Key + 2 < raKeys.size() && raKeys[rui32Key + 1].m_fTime <= at)
                ++rui32Key;
            const gfx::Clip::Key& rFrom = raKeys[rui32Key];
            const gfx::Clip::Key& rTo = raKeys[std::min<std::size_t>(rui32Key + 1, raKeys.size() - 1)];
            const f32 span = std::max(rTo.m_fTime - rFrom.m_fTime, 0.001f);
            const gfx::KeyFrame pose = BlendKeyFrames(rFrom.m_Pose, rTo.m_Pose, (at - rFrom.m_fTime) / span);
            UnitQuatToMatrix(pose.rotation, m_aBones[bone]);
            SetMatrixPosition(m_aBones[bone], pose.translation);
            if (const i32 parent = a_rFigure.m_pSkeleton->GetParent(bone); parent >= 0)
                ConcatMatrixAfter(m_aBones[bone], m_aBones[std::size_t(parent)]);
        }
        benchmark::DoNotOptimize(m_aBones);
    }
    static void Fly(Particle& a_rParticle)
    {
        a_rParticle.m_fAge = a_rParticle.m_fAge > 1.0f ? 0.0f : a_rParticle.m_fAge + k_fFrameTime;
        a_rParticle.m_vVelocity += CKVector3{0, -k_fFrameTime, 0};
        a_rParticle.m_vPosition += a_rParticle.m_vVelocity * k_fFrameTime;
        a_rParticle.m_vSize = CKVector2{1, 1} * std::lerp(0.1f, 0.5f, a_rParticle.m_fAge);
        a_rParticle.m_Colour.a = std::lerp(1.0f, 0.0f, a_rParticle.m_fAge);
        benchmark::DoNotOptimize(a_rParticle);
    }
    // Whoever moves needs to know what he stands on, where his shadow falls and which walls stop him.
    void Move() const
    {
        const CKSrvCollision& rWorld = *Pages().m_pSrvCollision;
        for (u32 i = 0; i < m_ui32Movers; ++i)
        {
            const CKVector3 vPlace = {f32(i), 1.0f, 4.0f};
            CKGroundHit aHits[2];
            for (CKGroundHit& rHit : aHits)
                rWorld.FindGroundBelowPoints({0.35f, 1.8f, 1, 0}, &rHit, &vPlace, 1);
            MoveStepResult result;
            rWorld.MoveCircleWithSlide(result, 0.35f, 1.8f, vPlace, vPlace + CKVector3{0.05f, 0, 0.05f});
            benchmark::DoNotOptimize(result);
        }
    }

    const u32 m_ui32Movers;
    f32 m_fTime = 0.0f;
    std::array<GlTape, 16> m_aTapes; // fights look different from one moment to the next
    u32 m_ui32Frames = 0;
    PlainScene m_Scene;
    std::vector<Figure> m_aFigures;
    std::vector<Particle> m_aParticles;
    std::vector<CKMatrix> m_aPlaces;
    CKMatrix m_Parent;
    std::array<CKMatrix, 64> m_aBones;
};

// After so many frames, lists have found their sizes and everything that comes has been there.
void Measure(benchmark::State& a_rState, Play& a_rPlay, u32 a_ui32Movers, u32 a_ui32Before,
             void (*a_pAct)(u32 a_ui32Frame) = nullptr)
{
    if (!a_rPlay.m_bGood)
        return a_rState.SkipWithError("the game doesn't start");
    u32 frame = 0;
    u64 allocations = 0;
    const auto runFrame = [&]
    {
        if (a_pAct)
            a_pAct(frame);
        ++frame;
        return MeasureSeconds([&] { allocations += CountAllocations([&] { a_rPlay.Frame(); }); });
    };
    for (u32 i = 0; i < a_ui32Before; ++i)
        runFrame();
    PlainFrame plain(runFrame, a_ui32Movers);
    allocations = 0;
    MeasureRatio(a_rState, 2.0, runFrame, [&] { plain.Run(); });
    a_rState.counters["allocations"] = f64(allocations);
    a_rState.counters["figures"] = f64(plain.GetFigureCount());
    a_rState.counters["particles"] = f64(plain.GetParticleCount());
    a_rState.counters["things"] = f64(plain.GetThingCount());
    if (allocations != 0)
        a_rState.SetLabel("WASTEFUL");
}

// Three heroes among four straw men; others come for those who are beaten.
void FightFrame(benchmark::State& a_rState)
{
    Play play([](Workshop& a_rShop) { AddFightingRing(a_rShop, a_rShop.m_Stage.m_Land.Drop(Place())); });
    Measure(a_rState, play, 7, 2000,
            [](u32 a_ui32Frame)
            {
                CKHeroAccess& rHero = *Play::GetTeam().GetLeader();
                if (a_ui32Frame % 200 == 0) // his blows carry him out of the ring
                    rHero.PlaceAt({0, rHero.GetPosition().y, 1.5f}, {0, 0, -1});
                if (a_ui32Frame % 8 == 0) // he strikes as fast as he can
                    Pages().m_pInput->FeedKeyMessage(platform::Key::F, a_ui32Frame % 16 == 0);
            });
}
BENCHMARK(FightFrame)->Iterations(400)->UseManualTime()->Unit(benchmark::kMicrosecond);

// Eight at once, whom no blow keeps down for long.
void FightOfEight(benchmark::State& a_rState)
{
    Play play(
        [](Workshop& a_rShop)
        {
            const Place middle = a_rShop.m_Stage.m_Land.Drop(Place());
            CKGrpPoolSquad& rRakes = a_rShop.GetChaff().AddPool(CKHkQ4Enemy::k_Rake, 16, {0, 1});
            for (CKQ4EnemyCpnt* pTuning : rRakes.m_apTuningComponents)
                pTuning->m_ui32HitPoints = 10'000;
            a_rShop.GetChaff().AddFight({.m_Place = middle,
                                         .m_aWho = {{.m_pPool = &rRakes, .m_i16Count = -1, .m_ui8AtOnce = 8}},
                                         .m_aEntrances = {middle.Around(0.0f, 8.0f), middle.Around(180.0f, 8.0f)},
                                         .m_eView = CKFightSpawnPoint::k_Always});
        });
    if (play.m_bGood)
    {
        CKQ4GameManager::Get()->SetHeroesInvulnerable(CKQ4GameManager::Get(), true);
        CKHeroAccess& rHero = *Play::GetTeam().GetLeader();
        rHero.PlaceAt({0, rHero.GetPosition().y, 1.5f}, {0, 0, -1});
    }
    Measure(a_rState, play, 11, 2000,
            [](u32 a_ui32Frame)
            {
                if (a_ui32Frame % 8 == 0)
                    Pages().m_pInput->FeedKeyMessage(platform::Key::F, a_ui32Frame % 16 == 0);
            });
}
BENCHMARK(FightOfEight)->Iterations(400)->UseManualTime()->Unit(benchmark::kMicrosecond);

// Somebody runs about among all kinds, and strikes what he finds.
void CourtOfMechanisms(benchmark::State& a_rState)
{
    Play play([](Workshop& a_rShop) { AddCourt(a_rShop, a_rShop.m_Stage.m_Land.Drop(Place())); });
    Measure(a_rState, play, 3, 3000,
            [](u32 a_ui32Frame)
            {
                constexpr platform::Key k_aeWays[] = {platform::Key::W, platform::Key::D, platform::Key::S,
                                                      platform::Key::A};
                constexpr u32 k_ui32OneWay = 80;
                const platform::Key eWay = k_aeWays[a_ui32Frame / k_ui32OneWay % std::size(k_aeWays)];
                if (a_ui32Frame % k_ui32OneWay == 0 || (a_ui32Frame + 1) % k_ui32OneWay == 0)
                    Pages().m_pInput->FeedKeyMessage(eWay, a_ui32Frame % k_ui32OneWay == 0);
                if (a_ui32Frame % 16 == 0)
                    Pages().m_pInput->FeedKeyMessage(platform::Key::F, a_ui32Frame % 32 == 0);
            });
}
BENCHMARK(CourtOfMechanisms)->Iterations(400)->UseManualTime()->Unit(benchmark::kMicrosecond);

// Two carts that drive themselves.
void RideFrame(benchmark::State& a_rState)
{
    Play play(
        [](World& a_rWorld)
        {
            for (const i32 i32Other : {0, 1}) // its scripts lead there
                a_rWorld.AddLevel(i32Other, "other");
            SampleLevel& rLevel = a_rWorld.AddLevel(11, "ride");
            FillRide(a_rWorld, rLevel);
            Screens screens(a_rWorld, rLevel, MakeLook(a_rWorld, rLevel));
            AddContestDisplays(screens);
            AddGameTexts(a_rWorld, rLevel);
        });
    if (play.m_bGood)
    {
        auto* pRace =
            CastTo<CKHkVarnithGameChar>(CKQ4GameManager::Get()->m_Contests.m_apEvents[CKHkVarnithGameBase::k_Chariots]);
        for (const f32 seconds : {60.0f, 0.0f}) // and once more, when everything has been there
        {
            play.Run(10.0f);
            if (!pRace || pRace->IsOver())
                return a_rState.SkipWithError("the race doesn't begin");
            pRace->m_apChariots[0]->SetDriven(true);
            play.Run(seconds);
            if (seconds > 0.0f)
                CKQ4GameManager::Get()->RestartLevel();
        }
    }
    Measure(a_rState, play, 2, 600);
}
BENCHMARK(RideFrame)->Iterations(400)->UseManualTime()->Unit(benchmark::kMicrosecond);

void PageFrame(benchmark::State& a_rState)
{
    Play play([](Workshop&) {});
    if (play.m_bGood)
    {
        CKQ4GameManager::Get()->RequestScreen(Screen::k_PauseStory);
        play.Run(2.0f);
        if (CKQ4GameManager::Get()->GetScreen() != Screen::k_PauseStory)
            return a_rState.SkipWithError("the page doesn't open");
    }
    Measure(a_rState, play, 0, 100);
}
BENCHMARK(PageFrame)->Iterations(400)->UseManualTime()->Unit(benchmark::kMicrosecond);

// The one on the stage has every kind of step.
void SceneFrameOfGame(benchmark::State& a_rState)
{
    Play play([](Workshop& a_rShop) { AddStage(a_rShop, a_rShop.m_Stage.m_Land.Drop(Place())); });
    if (play.m_bGood)
    {
        CKHeroAccess& rHero = *Play::GetTeam().GetLeader();
        for (const f32 seconds : {30.0f, 1.0f}) // once to its end, and again
        {
            rHero.PlaceAt({0, rHero.GetPosition().y, 8.0f}, {0, 0, -1});
            play.Run(1.0f);
            rHero.PlaceAt({3.4f, rHero.GetPosition().y, -0.6f}, {0, 0, -1});
            play.Run(seconds);
        }
        if (!Pages().m_pSrvCinematic->HidesHud())
            return a_rState.SkipWithError("the scene doesn't begin");
    }
    Measure(a_rState, play, 3, 10);
}
BENCHMARK(SceneFrameOfGame)->Iterations(400)->UseManualTime()->Unit(benchmark::kMicrosecond);

void GardenFrame(benchmark::State& a_rState)
{
    Play play([](Workshop& a_rShop) { AddEffectsGarden(a_rShop, a_rShop.m_Stage.m_Land.Drop(Place())); });
    if (play.m_bGood)
    {
        for (CKBaseObject* pObject :
             Pages().m_pLoadingManager->GetObjectsOfFile(CKHkShowEffect::k_FullClassId, CKLevelFile::Level))
            static_cast<CKHkShowEffect&>(*pObject).m_Plate.radius = 1000.0f; // as if somebody stood on every plate
        play.Run(2.0f);
    }
    Measure(a_rState, play, 3, 3000);
}
BENCHMARK(GardenFrame)->Iterations(400)->UseManualTime()->Unit(benchmark::kMicrosecond);

// Bales that nobody is near, against how far each of them is from each hero.
void RestingBales(benchmark::State& a_rState)
{
    constexpr u32 k_ui32Bales = 16, k_ui32Rounds = 200;
    Play play(
        [](Workshop& a_rShop)
        {
            HayBales bales(a_rShop);
            for (u32 i = 0; i < k_ui32Bales; ++i)
                bales.Add(a_rShop.m_Stage.m_Land.Drop(Place{{2.0f * f32(i % 4), 0, -2.0f * f32(i / 4)}}));
        });
    if (!play.m_bGood)
        return a_rState.SkipWithError("the game doesn't start");
    auto& rGroup = static_cast<CKGrpPushStack&>(
        *Pages().m_pLoadingManager->GetObjectsOfFile(CKGrpPushStack::k_FullClassId, CKLevelFile::Level)[0]);
    const CKTimer& rTimer = Pages().m_pClock->GetTimer();
    u64 allocations = 0;
    const auto rest = [&]
    {
        for (u32 round = 0; round < k_ui32Rounds; ++round)
        {
            rGroup.Update(rTimer);
            for (CKHkPushStack* pBale : rGroup.GetStacks())
                pBale->Update(rTimer);
        }
    };
    const auto measure = [&]
    {
        for (u32 round = 0; round < k_ui32Rounds; ++round)
            for (const CKHkPushStack* pBale : rGroup.GetStacks())
                for (const CKHeroAccess* pHero : Play::GetTeam().GetAllHeroes())
                    benchmark::DoNotOptimize(DistanceVector3(pHero->GetPosition(), pBale->GetFoot()));
    };
    MeasureRatio(
        a_rState, 2.0, [&] { return MeasureSeconds([&] { allocations += CountAllocations(rest); }); }, measure);
    a_rState.counters["allocations"] = f64(allocations);
}
BENCHMARK(RestingBales)->Iterations(400)->UseManualTime()->Unit(benchmark::kMicrosecond);
} // namespace
