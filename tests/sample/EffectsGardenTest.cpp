// The effects garden, seen as a whole: everything in it plays at once.

#include "sample/levels/grounds/EffectsGarden.h"
#include "authoring/Beacons.h"
#include "core/CKClock.h"
#include "core/CKMessage.h"
#include "engine/CKGameLevel.h"
#include "engine/CKGameLoop.h"
#include "engine/CKGameStructureBase.h"
#include "engine/CKLoadingManager.h"
#include "engine/CKServiceLife.h"
#include "fx/CKSrvFx.h"
#include "fx/effects/CKTimeScalingFx.h"
#include "fx/screen/CKBlurFx.h"
#include "fx/screen/CKDistortionFx.h"
#include "fx/screen/CKFilterFx.h"
#include "fx/screen/CKFlashFx.h"
#include "fx/screen/CKHDRFx.h"
#include "fx/screen/CKLensFlareFx.h"
#include "levelobjects/CKHkCounterWithDisplay.h"
#include "levelobjects/CKHkParticlesSequencer.h"
#include "levelobjects/CKHkWeatherCenter.h"
#include "render/CRenderList.h"
#include "render/CSGRootNode.h"
#include "render/CViewManager.h"
#include "sample/levels/ElderFizz.h"
#include "sample/levels/grounds/Grounds.h"
#include "sample/ui/Screens.h"
#include "showcase/CKHkShowBlade.h"
#include "showcase/CKHkShowEffect.h"
#include "showcase/CKHkShowSign.h"
#include "showcase/CKHkShowSwimmer.h"
#include "showcase/CKHkShowWings.h"
#include "tests/support/AllocationCount.h"
#include "tests/support/DrawCount.h"
#include "tests/support/EngineBox.h"
#include "tests/support/WrittenWorld.h"
#include "ui/CManager2d.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <functional>

namespace
{
class Garden : public testing::Test
{
protected:
    static constexpr i32 k_i32WithoutGarden = 2;
    static constexpr f32 k_fToSettle = 3.0f; // the view too

    Garden()
    {
        {
            World world(m_Data.m_Path);
            AddGreen(world, 1, true);
            AddGreen(world, k_i32WithoutGarden, false);
            EXPECT_TRUE(world.Write());
        }
        m_Engine.emplace(CKFullClassId(0));
        StartWrittenWorld(m_Data.m_Path);
        Wait(k_fToSettle);
    }

    // From above, so that all of it is in sight.
    static void AddGreen(World& a_rWorld, i32 a_i32Level, bool a_bGarden)
    {
        SampleLevel& rLevel = a_rWorld.AddLevel(a_i32Level, a_bGarden ? "garden" : "green");
        Workshop shop(a_rWorld, rLevel, MakeGreen(0.0f));
        const Place middle = {shop.m_Stage.m_Land.Drop(CKVector3{-22, 0, 22}), 180.0f};
        if (a_bGarden)
            AddEffectsGarden(shop, middle);
        a_rWorld.AddStart(rLevel, 0, "green")->m_Beacon = AddBeacon(rLevel, middle.m_vPoint, 0.0f);
        shop.AddFixedView(middle.ToWorld({0, 16, 24}), middle.m_vPoint, 5.0f);
        Screens(a_rWorld, rLevel, MakeLook(a_rWorld, rLevel)); // brings the pictures of keys
        shop.Finish();
    }

    void Wait(f32 a_fSeconds)
    {
        for (f32 time = 0.0f; time < a_fSeconds; time += 1.0f / 32.0f)
        {
            m_Engine->StepFrame(1.0 / 32.0);
            Pages().m_pLoadingManager->WaitForStreaming();
        }
    }
    void GoTo(i32 a_i32Level)
    {
        CKGameStructureBase& rStructure = *Pages().m_pGameManager->m_pGameStructure;
        const auto level = std::ranges::find(rStructure.m_Levels, a_i32Level, &CKGameLevel::m_i32LevelNumber);
        rStructure.SetCurrentSpawnPoint((*level)->m_SpawnPoints.front());
        rStructure.GoToCurrentSpawnPoint();
        Wait(k_fToSettle);
        ASSERT_EQ(a_i32Level, Pages().m_pGameManager->m_i32NumCurrentLevel);
    }
    template <class T, class Function>
    static void ForEach(Function a_Function)
    {
        for (CKBaseObject* pObject : Pages().m_pLoadingManager->GetObjectsOfFile(T::k_FullClassId, CKLevelFile::Level))
            a_Function(static_cast<T&>(*pObject));
    }

    static void SetWeather(u8 a_ui8Preset)
    {
        ForEach<CKHkWeatherCenter>([&](CKHkWeatherCenter& a_rWeather)
                                   { SendMessage(a_rWeather, CKHkWeatherCenter::k_MsgSetWeather, u32(a_ui8Preset)); });
    }

    // As if somebody stood on every plate.
    static void PlayAll()
    {
        const auto visit = [](CKHkShowPlate& a_rShow) { a_rShow.m_Plate.radius = 1000.0f; };
        ForEach<CKHkShowBlade>(visit);
        SetWeather(k_ui8StormWeather);
        ForEach<CKHkShowEffect>(visit);
        ForEach<CKHkParticlesSequencer>([](CKHkParticlesSequencer& a_rSequencer)
                                        { SendMessage(a_rSequencer, CKHkParticlesSequencer::k_MsgPlay, 1); });
        ForEach<CKHkCounterWithDisplay>([](CKHkCounterWithDisplay& a_rCounter) { a_rCounter.ShowDisplay(true); });
        ForEach<CKHkShowSign>(visit);
        ForEach<CKHkShowSwimmer>(visit);
        ForEach<CKHkShowWings>(visit);
        const auto play = [](CKFxDataBase& a_rData) { SendMessage(a_rData, CKFxDataBase::k_MsgPlay); };
        ForEach<CKBlurFxData>(play);
        ForEach<CKDistortionFxData>(play);
        ForEach<CKFilterFxData>(play);
        ForEach<CKFlashFxData>(play);
        ForEach<CKLensFlareFxData>(play);
        ForEach<CKTimeScalingFxData>(play);
        ForEach<CKHDRFxData>([](CKHDRFxData& a_rData) { SendMessage(a_rData, CKHDRFxData::k_MsgPush, 0.5f); });
    }
    static void LeaveAll()
    {
        const auto leave = [](CKHkShowPlate& a_rShow) { a_rShow.m_Plate.radius = 0.0f; };
        ForEach<CKHkShowBlade>(leave);
        SetWeather(k_ui8FairWeather);
        ForEach<CKHkShowEffect>(leave);
        ForEach<CKHkParticlesSequencer>([](CKHkParticlesSequencer& a_rSequencer)
                                        { SendMessage(a_rSequencer, CKHkParticlesSequencer::k_MsgStopAll); });
        ForEach<CKHkCounterWithDisplay>([](CKHkCounterWithDisplay& a_rCounter) { a_rCounter.ShowDisplay(false); });
        ForEach<CKHkShowSign>(leave);
        ForEach<CKHkShowSwimmer>(leave);
        ForEach<CKHkShowWings>(leave);
    }
    // Kinds of effects that play now.
    static std::size_t CountBusyKinds()
    {
        const CKSrvFx& rService = *Pages().m_pSrvFx;
        const auto isBusy = [](const CKFxBase* a_pEffect) { return !a_pEffect->IsIdle(); };
        const auto hasBusy = [&](const CKSrvFx::Variant& a_rVariant)
        { return std::ranges::any_of(a_rVariant.m_apInstances, isBusy); };
        return std::size_t(std::ranges::count_if(rService.m_aClasses, [&](const CKSrvFx::FxClass& a_rClass)
                                                 { return std::ranges::any_of(a_rClass.m_aVariants, hasBusy); }) +
                           std::ranges::count_if(rService.m_apSingle, isBusy));
    }

    // The share of the picture that differs clearly. Some things never stand still.
    f32 CompareWith(const gfx::Image& a_rBefore) const
    {
        const gfx::Image now = m_Engine->GetPicture();
        u32 count = 0;
        for (i32 y = 0; y < now.m_i32Height; ++y)
            for (i32 x = 0; x < now.m_i32Width; ++x)
            {
                const CKColour& a = a_rBefore.At(x, y);
                const CKColour& b = now.At(x, y);
                count += std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b) > 30;
            }
        return f32(count) / f32(now.m_i32Width * now.m_i32Height);
    }
    u32 CountDraws()
    {
        const u32 before = DrawCount::Get().m_ui32Draws;
        m_Engine->StepFrame();
        return DrawCount::Get().m_ui32Draws - before;
    }

    const TempFolder m_Data{"EffectsGarden"};
    std::optional<EngineBox> m_Engine;
};
} // namespace

TEST_F(Garden, AfterAllOfItThePictureIsAsBefore)
{
    const gfx::Image before = m_Engine->GetPicture();
    const std::size_t kinds = Pages().m_pSrvFx->m_aClasses.size() + Pages().m_pSrvFx->m_apSingle.size();
    const std::function<void()> aEndings[] = {[&] { m_Engine->Loop().OnLevelRestart(); },
                                              [&]
                                              {
                                                  GoTo(k_i32WithoutGarden);
                                                  EXPECT_EQ(1.0f, Pages().m_pClock->m_fTimeScale);
                                                  GoTo(1);
                                              }};
    for (const auto& rEnd : aEndings)
    {
        PlayAll();
        Wait(0.3f);
        EXPECT_EQ(kinds, CountBusyKinds());
        EXPECT_GT(CompareWith(before), 0.5f);
        EXPECT_LT(Pages().m_pClock->m_fTimeScale, 1.0f);
        Pages().m_pGameManager->FreezeWorld();
        Wait(5.0f);
        Pages().m_pGameManager->UnfreezeWorld();
        EXPECT_EQ(kinds, CountBusyKinds()) << "they go on after the pause";
        Wait(0.1f);
        LeaveAll();
        rEnd();
        Wait(k_fToSettle);
        EXPECT_LT(CompareWith(before), 0.01f);
        EXPECT_EQ(1u, CountBusyKinds()) << "the sun's flare";
        EXPECT_FLOAT_EQ(1.0f / 32.0f, Pages().m_pClock->GetTimer().FrameTime());
    }
}

TEST_F(Garden, CostsFewDraws)
{
    const u32 quiet = CountDraws();
    PlayAll();
    Wait(0.5f);
    const u32 busy = CountDraws();
    LeaveAll();
    GoTo(k_i32WithoutGarden);
    const u32 without = CountDraws();
    EXPECT_GT(without, 10u);
    EXPECT_LT(quiet, without + 50u);
    EXPECT_LT(busy, without + 125u);
}

// The graphics driver does, so the frame is run without it.
TEST_F(Garden, AllocatesNothingWhileAllOfItPlays)
{
    if (!AllocationCount::IsAvailable())
        GTEST_SKIP();
    PlayAll();
    Wait(1.0f);
    CRenderLists lists;
    const CKTimer& rTimer = Pages().m_pClock->GetTimer();
    for (u32 frame = 0; frame < 200; ++frame)
    {
        Wait(1.0f / 32.0f);
        const AllocationCount count;
        Pages().m_pServiceLife->Update(rTimer);
        Pages().m_pSrvFx->Update(rTimer);
        Pages().m_pManager2d->Update(rTimer);
        Pages().m_pSceneRoot->QueueForRender({lists, rTimer, *Pages().m_pViewManager->m_pMainCamera});
        for (CRenderList& rList : lists)
            rList.Clear();
        ASSERT_EQ(0u, count.Get()) << "in frame " << frame;
    }
}
