// The adventure's displays, as the sample world has them.

#include "authoring/HeroTeam.h"
#include "core/CKClock.h"
#include "core/CKFileManager.h"
#include "engine/CKGameLoop.h"
#include "engine/CKLoadingManager.h"
#include "engine/CKMessages.h"
#include "game/hud/CKQ4InGameInterfaceCenter.h"
#include "game/hud/CKQ4InGameInterfaceLeft.h"
#include "game/hud/CKQ4InGameInterfaceRight.h"
#include "game/hud/HudParts.h"
#include "game/progress/CKQ4Player.h"
#include "levelobjects/CKBeaconRef.h"
#include "render/CNode.h"
#include "render/CSGRootNode.h"
#include "render/CViewManager.h"
#include "sample/ui/Screens.h"
#include "tests/support/AllocationCount.h"
#include "tests/support/EngineBox.h"
#include "ui/CManager2d.h"
#include "ui/movie/CKFlashText.h"
#include "ui/widgets/CBillboard2d.h"

#include <gtest/gtest.h>

namespace
{
// Has something for heroes.
class Offer : public CKClass<Offer, CKBaseObject, 12, 1000>
{
public:
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override
    {
        if (auto* pRequest = a_ui16Message == k_MsgGetPrompt ? a_rPayload.GetRecord<CKPromptRequest>() : nullptr)
            pRequest->m_pPrompt = const_cast<CKLocText*>(CKQ4GameManager::Get()->GetText(0));
        return 1;
    }
};

class Displays : public testing::Test
{
protected:
    void Start(bool a_bHeroes = false)
    {
        {
            World world(m_Data.m_Path);
            SampleLevel& rLevel = world.AddLevel(1, "stage");
            world.AddStart(rLevel, 0, "stage");
            if (a_bHeroes)
                AddHeroes(rLevel);
            Screens screens(world, rLevel, MakeLook(world, rLevel));
            AddAdventureDisplays(screens);
            AddGameTexts(world, rLevel);
            ASSERT_TRUE(world.Write());
        }
        m_Engine.emplace(CKFullClassId(0));
        Pages().m_pFileManager->SetDataRoot(m_Data.m_Path.string());
        ASSERT_EQ(1, Pages().m_pLoadingManager->LoadGameFile());
        Pages().m_pGameManager->StartGame();
        Pages().m_pManager2d->m_pMessageBox = &Pages().m_pManager2d->m_StandInBox; // nobody is there to answer
        Wait(0.2f);
    }
    static void AddHeroes(SampleLevel& a_rLevel)
    {
        HeroTeam team(a_rLevel);
        for (u32 i = 0; i < 3; ++i)
        {
            CNode& rModel = *a_rLevel.New<CNode>();
            a_rLevel.m_pSceneRoot->AddChild(rModel);
            team.AddHero(rModel);
        }
        a_rLevel.m_pGameManager->m_pHeroGroup = &team.m_rGroup;
    }

    static CKQ4GameManager& Game() { return *CKQ4GameManager::Get(); }
    template <class T>
    static T& Get(Display::Place a_ePlace)
    {
        return *Game().GetHud<T>(a_ePlace);
    }
    static CKQ4InGameInterfaceLeft& Left() { return Get<CKQ4InGameInterfaceLeft>(Display::k_Left); }
    static CKQ4InGameInterfaceRight& Right() { return Get<CKQ4InGameInterfaceRight>(Display::k_Right); }
    static CKQ4InGameInterfaceCenter& Centre() { return Get<CKQ4InGameInterfaceCenter>(Display::k_Centre); }
    static void Collect(CKQ4GameManager::BonusKind a_eKind)
    {
        Game().OnBonusCollected(CKBeaconRef(), nullptr, 0, a_eKind);
    }
    void Wait(f32 a_fSeconds)
    {
        for (f32 time = 0.0f; time < a_fSeconds; time += f32(EngineBox::k_fFrameTime))
            m_Engine->StepFrame();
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
        Game().ShowInteractionPrompt(Game().GetText(1), 5, 0);
    }
    // Pixels that differ clearly.
    static u32 CountChanges(const gfx::Image& a_rA, const gfx::Image& a_rB)
    {
        u32 count = 0;
        for (i32 y = 0; y < a_rA.m_i32Height; ++y)
            for (i32 x = 0; x < a_rA.m_i32Width; ++x)
            {
                const CKColour& a = a_rA.At(x, y);
                const CKColour& b = a_rB.At(x, y);
                count += std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b) > 90;
            }
        return count;
    }

    const TempFolder m_Data{"DisplaysTest"};
    std::optional<EngineBox> m_Engine;
};
} // namespace

TEST_F(Displays, APauseHidesThemAndBringsThemBackAsTheyWere)
{
    Start();
    const gfx::Image empty = m_Engine->GetPicture();
    ShowAll();
    Wait(0.7f); // sparks still fly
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

    Game().SetPlayerHoldingFlag(0, false);
    Game().SetEnemyCount(0);
    Game().HideInteractionPrompt(0);
    Wait(20.0f);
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
    EXPECT_EQ(Game().GetCurrentPlayer()->m_ui8FightGaugeLevel, 0);
    Wait(0.5f);
    EXPECT_EQ(Game().GetCurrentPlayer()->m_ui8FightGaugeLevel, 1);
    EXPECT_EQ(Centre().GetText(CKQ4InGameInterfaceCenter::k_NoticeDetail)->m_apObjects[0]->m_Text->m_sText, u"1/5");
}

TEST_F(Displays, MoneyRollsUpAndDownToWhatThereIs)
{
    Start();
    const std::u16string& rsMoney =
        Right().GetText(CKQ4InGameInterfaceRight::k_MoneyText)->m_apObjects[0]->m_Text->m_sText;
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
    Game().m_bTwoPlayers = true;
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

TEST_F(Displays, AnArrowLeadsToAHeroOutOfThePicture)
{
    Start(true);
    Game().m_bTwoPlayers = true;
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
    const CKTimer& rTimer = Pages().m_pClock->GetTimer();
    const AllocationCount count;
    for (u32 frame = 0; frame < 60; ++frame)
    {
        Game().ShowInteractionPrompt(Game().GetText(1), frame, 0);
        Game().Update(rTimer);
        Pages().m_pManager2d->Update(rTimer);
    }
    EXPECT_EQ(count.Get(), 0u);
}
