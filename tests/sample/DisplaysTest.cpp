// What all displays have in common, and those of the adventure, as the sample world has them.

#include "core/CKClock.h"
#include "engine/CKMessages.h"
#include "game/CKGameMessages.h"
#include "game/GameText.h"
#include "game/hud/CKQ4InGameDDRInterface.h"
#include "game/hud/CKQ4InGameInterfaceCenter.h"
#include "game/hud/CKQ4InGameInterfaceHola.h"
#include "game/hud/CKQ4InGameInterfaceLeft.h"
#include "game/hud/CKQ4InGameInterfaceRight.h"
#include "game/hud/CKQ4InGameSoundActivator.h"
#include "game/hud/CKQ4InGameVarnithCenter.h"
#include "game/hud/HudParts.h"
#include "game/progress/CKQ4Player.h"
#include "hero/CKGrpQ4Hero.h"
#include "levelobjects/CKHkQ4DDR.h"
#include "render/CViewManager.h"
#include "script/CKSrvCinematic.h"
#include "script/cinematics/CKCinematicScene.h"
#include "script/cinematics/CKPauseCinematicBloc.h"
#include "tests/sample/DisplayBox.h"
#include "tests/support/AllocationCount.h"
#include "ui/widgets/CBillboard2d.h"

namespace
{
// Has something for heroes.
class Offer : public CKClass<Offer, CKBaseObject, 12, 1000>
{
public:
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override
    {
        if (auto* pRequest = a_ui16Message == k_MsgGetPrompt ? a_rPayload.GetRecord<CKPromptRequest>() : nullptr)
            pRequest->m_pPrompt = const_cast<CKLocText*>(CKQ4GameManager::Get()->GetText(GameText::AskSave));
        return 1;
    }
};

class Displays : public DisplayBox
{
protected:
    static CKQ4InGameInterfaceLeft& Left() { return Get<CKQ4InGameInterfaceLeft>(Display::k_Left); }
    static CKQ4InGameInterfaceRight& Right() { return Get<CKQ4InGameInterfaceRight>(Display::k_Right); }
    static CKQ4InGameInterfaceCenter& Centre() { return Get<CKQ4InGameInterfaceCenter>(Display::k_Centre); }
    static std::array<CKQ4InGameDDRInterface*, 2> GetLanes()
    {
        return {&Get<CKQ4InGameDDRLeftInterface>(Display::k_DanceLeft),
                &Get<CKQ4InGameDDRRightInterface>(Display::k_DanceRight)};
    }
    void ShowAll()
    {
        Game().LoseHealth(2, 0, true);
        Collect(CKQ4GameManager::k_TenCoins);
        Collect(CKQ4GameManager::k_Triple);
        Collect(CKQ4GameManager::k_SpecialItem);
        Game().SetPlayerHoldingFlag(0, true);
        Game().OnEnemyKnockedOut(0, {});
        Game().IncrementStock();
        Game().SetEnemyCount(7);
        Game().ShowInteractionPrompt(Game().GetText(GameText::AskSkipFilm), 5, 0);

        constexpr u8 k_aui8Notes[] = {0, 1, 2, 3, 4};
        Game().StartEventTimer(100.0f);
        Get<CKQ4InGameVarnithCenter>(Display::k_EventCentre).m_fMessageTime = 2.0f;
        Get<CKQ4InGameVarnithCenter>(Display::k_EventCentre).ShowFoul();
        Get<CKQ4InGameSoundActivator>(Display::k_SoundActivator).SetNoteSequence(k_aui8Notes);
        m_Dance.m_apArrows.fill(GetStep());
        m_Dance.m_fLaneLength = 0.3f;
        m_Dance.m_afRatingLimits.fill(100.0f); // nobody answers them
        for (CKQ4InGameDDRInterface* pLane : GetLanes())
            pLane->Start(m_Dance);
        for (const u32 player : {0, 1})
        {
            Game().ShowPlayerScore(player, true);
            Game().ShowPlayerMultiplier(player, 3);
            Game().ShowPlayerGauges(2 + player, 0.5f, 1.0f);
            Game().SetNoteSequence(player, k_aui8Notes);
        }
    }
    void HideAll()
    {
        Game().SetPlayerHoldingFlag(0, false);
        Game().SetEnemyCount(0);
        Game().HideInteractionPrompt(0);
        Game().StopEventTimer();
        Get<CKQ4InGameSoundActivator>(Display::k_SoundActivator).Hide();
        for (CKQ4InGameDDRInterface* pLane : GetLanes())
            pLane->Stop();
        for (const u32 player : {0, 1})
        {
            Game().HidePlayerScore(player);
            Game().HidePlayerMultiplier(player);
            Game().HidePlayerGauges(2 + player);
            Game().HideNoteSequence(player);
        }
    }

    CKHkQ4DDR m_Dance;
};
} // namespace

TEST_F(Displays, APauseHidesThemAndBringsThemBackAsTheyWere)
{
    Start();
    const gfx::Image empty = m_Engine->GetPicture();
    ShowAll();
    Wait(0.5f);
    for (CKQ4InGameDDRInterface* pLane : GetLanes())
        pLane->SpawnArrow(0);
    Wait(0.2f); // sparks still fly
    const gfx::Image before = m_Engine->GetPicture();
    const u32 shown = CountChanges(empty, before);
    EXPECT_GT(shown, 3000u);

    Game().FreezeWorld();
    Wait(0.1f);
    EXPECT_EQ(CountChanges(empty, m_Engine->GetPicture()), 0u);
    Game().UnfreezeWorld();
    m_Engine->StepFrame();
    m_Engine->StepFrame();
    EXPECT_LT(CountChanges(before, m_Engine->GetPicture()), shown / 10);

    CKCinematicScene scene;
    CKPauseCinematicBloc step;
    scene.AddActiveNode(step);
    scene.m_bDrivesCamera = true;
    scene.m_ui16State = CKCinematicScene::k_Playing;
    Pages().m_pSrvCinematic->m_apScenes.push_back(&scene);
    m_Engine->StepFrame();
    m_Engine->StepFrame();
    EXPECT_EQ(CountChanges(empty, m_Engine->GetPicture()), 0u) << "the world runs, and a scene has the picture";
    Pages().m_pSrvCinematic->m_apScenes.pop_back();
    m_Engine->StepFrame();
    m_Engine->StepFrame();
    EXPECT_LT(CountChanges(before, m_Engine->GetPicture()), shown / 5);

    HideAll();
    Wait(45.0f);
    EXPECT_EQ(CountChanges(empty, m_Engine->GetPicture()), 0u) << "all have gone by themselves";

    ShowAll();
    Wait(0.5f);
    Game().RestartLevel();
    Wait(0.2f);
    EXPECT_EQ(CountChanges(empty, m_Engine->GetPicture()), 0u);
}

// Their movies say when they have come in.
TEST_F(Displays, HeartsAndGaugesTellTheirNewsWhenTheyAreThere)
{
    Start();
    Game().LoseHealth(6, 0, true);
    const CKMenuWidgetAnim& rHeart = *FindBoundAnim(Left(), CKQ4InGameInterfaceLeft::k_HeartFills + 1);
    Wait(0.1f);
    EXPECT_FALSE(rHeart.m_bPulseOn);
    Wait(0.25f);
    EXPECT_TRUE(rHeart.m_bPulseOn) << "the second one is half full";

    Collect(CKQ4GameManager::k_GaugeUpgrade);
    EXPECT_EQ(Game().GetCurrentPlayer()->m_ui8FightGaugeLevel, 1) << "whoever saves or leaves right now has it";
    EXPECT_EQ(Read(Centre(), CKQ4InGameInterfaceCenter::k_NoticeDetail), u"");
    Wait(0.5f);
    EXPECT_EQ(Read(Centre(), CKQ4InGameInterfaceCenter::k_NoticeDetail), u"1/5");

    Wait(4.0f);
    Collect(CKQ4GameManager::k_GaugeUpgrade);
    Game().RestartLevel();
    Wait(0.1f);
    EXPECT_EQ(Game().GetCurrentPlayer()->m_ui8FightGaugeLevel, 2) << "what was collected isn't lost";
}

TEST_F(Displays, MoneyRollsUpAndDownToWhatThereIs)
{
    Start();
    const std::u16string& rsMoney = Read(Right(), CKQ4InGameInterfaceRight::k_MoneyText);
    for (u32 i = 0; i < 3; ++i)
        Collect(CKQ4GameManager::k_TenCoins);
    Wait(0.25f);
    EXPECT_NE(rsMoney, u"0");
    EXPECT_NE(rsMoney, u"30");
    Wait(0.4f);
    EXPECT_EQ(rsMoney, u"30");
    Game().SpendMoney(12, {});
    Wait(0.5f);
    EXPECT_EQ(rsMoney, u"18");
}

TEST_F(Displays, EachPlayerHasHisOwnSide)
{
    Start(true);
    Game().SetPlayerCount(2);
    Game().GetHeroGroup()->SetupPlayerControl();
    Wait(0.1f);
    Game().SetPlayerHoldingFlag(1, true);
    Wait(0.1f);
    EXPECT_FALSE(Left().m_Gauge.IsShown());
    EXPECT_TRUE(Right().m_Gauge.IsShown());

    Offer aOffers[2];
    const auto offer = [&](std::initializer_list<u32> a_aPlayers)
    {
        for (u32 frame = 0; frame < 30; ++frame)
        {
            for (const u32 player : a_aPlayers)
                Game().ClaimHeroForInteraction(aOffers[player], CKHeroAccess::k_AttachAlways, player);
            m_Engine->StepFrame();
        }
        const auto isRead = [](u32 a_ui32Player)
        { return Centre().GetBoundObject<CWidget2dBase>(a_ui32Player)->IsDrawn(); };
        return std::pair{isRead(0), isRead(1)};
    };
    EXPECT_EQ(offer({0, 1}), (std::pair{true, true}));
    EXPECT_EQ(offer({1}), (std::pair{false, true}));
    EXPECT_EQ(offer({}), (std::pair{false, false}));
}

TEST_F(Displays, AGripsBarFliesToItsHeroAndHome)
{
    Start(true);
    Game().SetPlayerCount(2);
    Game().GetHeroGroup()->SetupPlayerControl();
    Wait(0.5f);
    const CNode* const apBars[] = {Left().GetBoundObject<CNode>(CKQ4InGameInterfaceLeft::k_SpecialBar),
                                   Right().GetBoundObject<CNode>(CKQ4InGameInterfaceRight::k_Gauge)};
    for (const u8 hero : {0, 1})
    {
        const CKVector3& rvPlace = apBars[hero]->GetPosition();
        Game().ShowSpecialGauge(hero);
        for (u32 frame = 0; frame < 30 && apBars[hero]->IsHidden(); ++frame)
            m_Engine->StepFrame();
        const CKVector3 vHome = rvPlace;
        Wait(1.0f);
        const CKVector3 vOver = rvPlace;
        EXPECT_GT(DistanceVector3(vHome, vOver), 0.2f) << u32(hero);
        Game().HideSpecialGauge(hero);
        Wait(0.1f);
        EXPECT_LT(DistanceVector3(vHome, rvPlace), DistanceVector3(vHome, vOver)) << u32(hero);
    }
}

TEST_F(Displays, AnArrowLeadsToAHeroOutOfThePicture)
{
    Start(true);
    Game().SetPlayerCount(2);
    Game().GetHeroGroup()->SetupPlayerControl();
    Wait(0.1f);
    const CKMatrix camera = Pages().m_pViewManager->m_pCameraNode->GetWorldMatrix();
    CKHeroAccess& rHero = *Game().GetHeroGroup()->GetHero(1);
    struct Case
    {
        CKVector3 m_vFromCamera; // along its axes
        f32 m_fLeast;
        f32 m_fMost; // of the arrow's place across the picture
    };
    for (const Case& rCase :
         {Case{{30, 0, 5}, 0.0f, 0.3f}, {{-30, 0, 5}, 0.7f, 1.0f}, {{8, 0, -4}, 0.0f, 0.5f}, {{-8, 0, -4}, 0.5f, 1.0f}})
    {
        rHero.PlaceAt(TransformPoint(camera, rCase.m_vFromCamera), {0, 0, 1});
        m_Engine->StepFrame();
        const CWidget2dBase& rArrow = *Centre().m_apHeroArrows[1];
        EXPECT_TRUE(rArrow.IsDrawn());
        EXPECT_TRUE(rArrow.m_vPosition.x >= rCase.m_fLeast && rArrow.m_vPosition.x <= rCase.m_fMost)
            << rArrow.m_vPosition.x << ", hero at " << rCase.m_vFromCamera.x;
        EXPECT_FALSE(Centre().m_apHeroArrows[0]->IsDrawn());
    }
}

TEST_F(Displays, AllocateNothingWhileTheyRun)
{
    if (!AllocationCount::IsAvailable())
        GTEST_SKIP();
    Start();
    ShowAll();
    Wait(2.0f);
    Get<CKQ4InGameInterfaceHola>(Display::k_Hola).m_pSounds = nullptr; // each voice that begins takes some memory
    SendMessage(Game(), k_MsgStartCrowdWave, 4u);
    Wait(0.5f);
    const CKTimer& rTimer = Pages().m_pClock->GetTimer();
    const AllocationCount count;
    for (u32 frame = 0; frame < 60; ++frame)
    {
        Game().ShowInteractionPrompt(Game().GetText(GameText::AskSkipFilm), frame, 0);
        Game().Update(rTimer);
        Pages().m_pManager2d->Update(rTimer);
    }
    EXPECT_EQ(count.Get(), 0u);
}
