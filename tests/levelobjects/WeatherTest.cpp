#include "authoring/Copies.h"
#include "core/CKMessage.h"
#include "engine/CKMessages.h"
#include "fx/nodes/CCloudsNodeFx.h"
#include "levelobjects/CKGrpLevelManager.h"
#include "levelobjects/CKGrpQ4LevelPotion.h"
#include "levelobjects/CKHkWeatherCenter.h"
#include "render/CAnimationDictionary.h"
#include "render/CKDynamicBoundingSphere.h"
#include "render/CViewManager.h"
#include "tests/hero/HeroMeadow.h"

namespace
{
// With three weathers: clear, a storm, and one without clouds. The potion calls the storm.
class StormyMeadow : public HeroMeadow
{
public:
    StormyMeadow()
    {
        GiveClips(0);
        auto& rManager = *m_Draft.NewGroup<CKGrpLevelManager>();
        m_rManager.m_pLevelGroup = &rManager;
        auto& rWeather = *m_Draft.New<CKHkWeatherCenter>();
        rManager.AddMember(&rWeather);
        rWeather.m_pClouds = m_Draft.New<CCloudsNodeFx>();
        m_Draft.m_pSceneRoot->AddChild(*rWeather.m_pClouds);
        for (u8 i = 0; i < 3; ++i)
        {
            CKWeatherPreset::Look& rLook = rWeather.m_apPresets.emplace_back(m_Draft.New<CKWeatherPreset>())->m_Look;
            rLook.m_Clouds.m_ui32CloudCount = i * 20;
            rLook.m_SkyColour = {u8(200 - 100 * i), 0, 0, 255};
        }
        rWeather.m_apPresets[2]->m_Look.m_ui8Flags = 0;
        auto& rPotion = *m_Draft.NewGroup<CKGrpQ4LevelPotion>(&rManager);
        m_rManager.m_pPotionGroup = &rPotion;
        rPotion.m_fDuration = 5.0f;
        rPotion.m_ui8WeatherPreset = 1;
        rPotion.m_pSphere = m_Draft.New<CKDynamicBoundingSphere>();
        m_Draft.m_pSceneRoot->AddChild(*rPotion.m_pSphere);
        gfx::Clip clip;
        clip.m_fDuration = 1.0f;
        clip.m_aTracks = {{{}}};
        rPotion.m_pHeroAnimation = m_Draft.New<CAnimationDictionary>();
        rPotion.m_pHeroAnimation->m_aui32References = {AddLoneClip(m_Draft, std::move(clip))};
        Start();
    }

    static CKHkWeatherCenter& GetWeather() { return *CKGrpLevelManager::FindWeatherCenter(); }
    static CKGrpQ4LevelPotion& GetPotion() { return *CKQ4GameManager::Get()->m_pPotionGroup; }
};
} // namespace

TEST(WeatherTest, TheNewestRequestCountsInWhateverOrderTheyAreGivenBack)
{
    StormyMeadow meadow;
    CKHkWeatherCenter& rWeather = meadow.GetWeather();
    const CKBaseObject &rA = meadow.GetHero(0), &rB = meadow.GetHero(1);
    const auto getRed = [&] { return rWeather.GetLook().m_SkyColour.r; };
    EXPECT_EQ(getRed(), 200);

    rWeather.RequestPreset(1, 1.0f, rA);
    meadow.Play(0.5);
    EXPECT_NEAR(getRed(), 150, 3);
    rWeather.ReleasePreset(1, 1.0f, rA);
    EXPECT_NEAR(getRed(), 150, 3) << "it turns back from there";
    meadow.Play(1.1);
    EXPECT_EQ(getRed(), 200);

    rWeather.RequestPreset(1, 1.0f, rA);
    rWeather.RequestPreset(2, 1.0f, rB); // at once: it has no clouds
    EXPECT_EQ(getRed(), 0);
    rWeather.ReleasePreset(1, 1.0f, rA);
    rWeather.ReleasePreset(1, 1.0f, rA);
    rWeather.ReleasePreset(0, 1.0f, rWeather);
    rWeather.RequestPreset(7, 1.0f, rA);
    meadow.Play(1.1);
    EXPECT_EQ(getRed(), 0);
    SendMessage(rWeather, CKHkWeatherCenter::k_MsgSetWeather, 1u);
    EXPECT_EQ(getRed(), 0) << "it lies below the other one";
    rWeather.ReleasePreset(2, 0.0f, rB);
    EXPECT_EQ(getRed(), 100);
    rWeather.RequestPreset(0, 0.0f, rA);
    meadow.Loop().Notify(1);
    meadow.Loop().OnLevelRestart();
    EXPECT_EQ(getRed(), 200) << "and again the level's own";
}

TEST(WeatherTest, OnlyWithoutASkyTheBackgroundHasItsColour)
{
    StormyMeadow meadow;
    CKHkWeatherCenter& rWeather = meadow.GetWeather();
    const u8 ui8Before = Pages().m_pViewManager->m_ClearColor.r;
    rWeather.m_apPresets[2]->m_Look.m_SkyColour = {77, 0, 0, 255};
    rWeather.m_apPresets[2]->m_Look.m_ui8Flags = CKWeatherPreset::k_NoSky;
    for (const auto& [ui8Weather, ui8Red] : {std::pair{u8{2}, u8{77}}, {u8{0}, ui8Before}})
    {
        SendMessage(rWeather, CKHkWeatherCenter::k_MsgSetWeather, u32(ui8Weather));
        meadow.StepFrame();
        EXPECT_EQ(Pages().m_pViewManager->m_ClearColor.r, ui8Red);
    }
}

// Shown clouds are never thrown anew.
TEST(WeatherTest, CloudsDontJump)
{
    StormyMeadow meadow;
    CKHkWeatherCenter& rWeather = meadow.GetWeather();
    EXPECT_FALSE(rWeather.m_pClouds->IsHidden());
    u32 ui32Last = rWeather.m_pClouds->GetSettings().m_ui32CloudCount;
    for (u32 i = 0; i < 100; ++i)
    {
        if (i == 10)
            rWeather.RequestPreset(1, 1.0f, meadow.GetHero());
        if (i == 50)
            rWeather.ReleasePreset(1, 0.5f, meadow.GetHero());
        meadow.StepFrame();
        const u32 ui32Now = rWeather.m_pClouds->GetSettings().m_ui32CloudCount;
        EXPECT_LE(std::max(ui32Now, ui32Last) - std::min(ui32Now, ui32Last), 2u) << i;
        ui32Last = ui32Now;
    }
}

// Whenever it ends, and however, the hero runs and the weather is as before.
TEST(PotionTest, GivesEverythingBackAtEachMoment)
{
    StormyMeadow meadow;
    CKGrpQ4LevelPotion& rPotion = meadow.GetPotion();
    CKHeroAccess& rHero = meadow.GetHero();
    u32 ui32Attached = 0;
    const std::function<void()> aEnds[] = {
        [&] { SendMessage(rPotion, CKGrpQ4LevelPotion::k_MsgEnd); },
        [&] { meadow.Loop().OnLevelRestart(); },
        [&] { rPotion.OnLevelStop(); },
        [&]
        {
            SendMessage(rPotion, k_MsgHeroRelease, &rHero);
            meadow.Play(5.0);
        },
    };
    for (u32 moment = 0; moment < 14; ++moment)
    {
        ASSERT_TRUE(rPotion.StartEffect());
        EXPECT_FALSE(rPotion.StartEffect()) << "one is enough";
        meadow.Play(0.25 * f64(moment));
        EXPECT_EQ(meadow.GetWeather().GetPreset(), 1);
        ui32Attached += rHero.GetOwner() == &rPotion;
        aEnds[moment % std::size(aEnds)]();
        EXPECT_FALSE(rPotion.IsActive()) << moment;
        EXPECT_EQ(rHero.GetOwner(), nullptr) << moment;
        EXPECT_FALSE(rHero.AreJumpsLocked() || rHero.IsAnimationOwnerDriven()) << moment;
        EXPECT_EQ(meadow.GetWeather().GetPreset(), 0) << moment;
        EXPECT_EQ(rPotion.GetRatio(), 0.0f);
        meadow.Play(0.1);
    }
    EXPECT_GE(ui32Attached, 3u);
}

TEST(PotionTest, LastsAsLongAtEveryFrameRate)
{
    for (const f64 rate : {15.0, 64.0})
    {
        StormyMeadow meadow;
        CKGrpQ4LevelPotion& rPotion = meadow.GetPotion();
        rPotion.StartEffect();
        meadow.Play(2.5, 1.0 / rate);
        EXPECT_NEAR(rPotion.GetRatio(), 0.5f, 0.02f);
        EXPECT_EQ(meadow.GetHero().GetOwner(), nullptr) << "he has raised his bottle";
        meadow.Play(2.6, 1.0 / rate);
        EXPECT_FALSE(rPotion.IsActive());
    }
}
