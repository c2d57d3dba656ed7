// The gully with the hammer's shaft, run through with keys.

#include "camera/CKSrvCamera.h"
#include "engine/CKGameLevel.h"
#include "engine/CKGameModule.h"
#include "engine/CKGameStructureBase.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "render/CKGraphic.h"
#include "render/CNode.h"
#include "render/CRenderer.h"
#include "render/CViewManager.h"
#include "sample/levels/valleys/ValleyLand.h"
#include "script/CKSrvCinematic.h"
#include "tests/sample/LonePlace.h"
#include "tests/support/EngineBox.h"
#include "tests/support/SteeringKeys.h"
#include "tests/support/WrittenWorld.h"

#include <gtest/gtest.h>

namespace
{
using platform::Key;

class GullyTest : public testing::Test
{
protected:
    void SetUp() override
    {
        WriteLonePlace(m_Data.m_Path, {Land(GetLieOfValleys)},
                       [this](Workshop& a_rShop)
                       {
                           AddHammerShaft(a_rShop);
                           a_rShop.AddHeroes(m_Gully.At(-2.0f, 4.0f));
                           AddStepsToShaft(a_rShop);
                           a_rShop.Finish();
                           JoinGullyPaths(a_rShop);
                       });
        StartWrittenWorld(m_Data.m_Path);
        Wait(0.2f);
    }

    static CKHeroAccess& GetHero(u32 a_ui32Slot = 0)
    {
        return *static_cast<const CKGrpHeroBase&>(*Pages().m_pGameManager->m_pHeroGroup).GetHero(a_ui32Slot);
    }
    CKVector3 GetPlace(u32 a_ui32Slot = 0) const
    {
        return InverseTransformPoint(m_Gully.GetMatrix(), GetHero(a_ui32Slot).GetPosition());
    }
    static CKGameModule& FindTask(const char* a_szName)
    {
        const auto& rapTasks = Pages().m_pGameManager->m_pGameStructure->m_Levels[0]->m_Modules;
        return **std::ranges::find(rapTasks, a_szName, &CKGameModule::m_sName);
    }
    static bool IsDone(const char* a_szTask) { return FindTask(a_szTask).IsDone(); }

    void Step()
    {
        if (!m_bDraws)
            Pages().m_pGraphic->m_pRenderer->m_ui32Flags |= CRenderer::k_SkipScene;
        m_Engine.StepFrame(k_fFrame);
    }
    void Wait(f32 a_fSeconds)
    {
        for (f32 left = a_fSeconds; left > 0.0f; left -= k_fFrame)
            Step();
    }
    // Looking on into the gully, or so many degrees aside.
    void PutAt(const CKVector3& a_vPlace, f32 a_fTurn = 0.0f)
    {
        GetHero().PlaceAt(m_Gully.ToWorld(a_vPlace), GetBearing(m_Gully.m_fHeading + a_fTurn));
        Pages().m_pSrvCamera->OnLevelRestart();
        Wait(0.3f);
    }
    void Run(f32 a_fTurn = 0.0f) { m_Keys.Steer(GetBearing(m_Gully.m_fHeading + a_fTurn)); } // until he is let go
    // Straight on, with a jump and another one in the air.
    void Leap(f32 a_fSeconds)
    {
        constexpr f32 k_fBetween = 0.4f;
        TapKey(Key::Space);
        Wait(k_fBetween);
        TapKey(Key::Space);
        Wait(a_fSeconds - k_fBetween);
    }
    bool LooksOut() const
    {
        return DotVector3(Pages().m_pSrvCamera->GetCameraDirection(), GetBearing(m_Gully.m_fHeading)) < 0.0f;
    }
    // Two players' heroes, until the view has come to rest.
    void PutBoth(const CKVector3& a_vFirst, const CKVector3& a_vSecond)
    {
        constexpr f32 k_fRest = 1.2f;
        GetHero(0).PlaceAt(m_Gully.ToWorld(a_vFirst), GetBearing(m_Gully.m_fHeading));
        GetHero(1).PlaceAt(m_Gully.ToWorld(a_vSecond), GetBearing(m_Gully.m_fHeading));
        for (f32 left = k_fRest; left > 0.0f; left -= k_fFrame)
        {
            Step();
            for (const u32 i : {0u, 1u}) // two who aren't drawn don't share the view
                GetHero(i).m_pNode->m_ui16FrameStamp = CKGraphic::GetFrameStamp();
        }
    }
    // How much of the picture changes with him, where he is. What hides him may be there only to be looked at.
    f32 GetSeenShare(u32 a_ui32Slot)
    {
        const auto draw = [&](bool a_bHidden)
        {
            GetHero(a_ui32Slot).m_pNode->SetHidden(a_bHidden);
            m_bDraws = true;
            Step();
            m_bDraws = false;
            return m_Engine.GetPicture();
        };
        const gfx::Image without = draw(true), with = draw(false);
        constexpr f32 k_fTall = 1.7f, k_fHalfWidth = 0.35f;
        const CKVector3 vSide = Pages().m_pSrvCamera->m_vRight * k_fHalfWidth,
                        vFeet = GetHero(a_ui32Slot).GetPosition();
        CKVector2 vLow = {1e6f, 1e6f}, vHigh = {-1e6f, -1e6f};
        for (const CKVector3& v : {vFeet - vSide, vFeet + vSide, vFeet + k_vWorldUp * k_fTall})
        {
            CKVector2 vSeen;
            Pages().m_pViewManager->ProjectToScreen(v, vSeen, true);
            vLow = {std::min(vLow.x, vSeen.x), std::min(vLow.y, vSeen.y)};
            vHigh = {std::max(vHigh.x, vSeen.x), std::max(vHigh.y, vSeen.y)};
        }
        u32 changed = 0, all = 0;
        for (i32 y = i32(vLow.y); y <= i32(vHigh.y); ++y)
            for (i32 x = i32(vLow.x); x <= i32(vHigh.x); ++x, ++all)
                if (x >= 0 && y >= 0 && x < with.m_i32Width && y < with.m_i32Height)
                {
                    const CKColour &a = with.At(x, y), &b = without.At(x, y);
                    changed += std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b) > 60;
                }
        return f32(changed) / f32(all);
    }

    static constexpr f32 k_fFrame = 1.0f / 30.0f;
    const Place m_Gully = Gully::GetPlace();
    const TempFolder m_Data{"GullyTest"};
    EngineBox m_Engine{CKFullClassId(0)};
    SteeringKeys m_Keys;
    bool m_bDraws = false; // moving ground goes by what is seen
};
} // namespace

TEST_F(GullyTest, TwoJumpsLeadOntoEachTerraceAndTheOthersFollow)
{
    PutAt({-2.0f, 5.5f, 7.0f});
    PressKey(Key::W);
    for (const f32 edge : {Gully::k_fLowerTerrace, Gully::k_fTerrace, Gully::k_fUpperTerrace})
    {
        for (u32 i = 0; i < 90 && GetPlace().z < edge - 1.2f; ++i)
            Step();
        Leap(1.2f);
        EXPECT_GT(GetPlace().z, edge);
    }
    ReleaseKey(Key::W);
    const auto expectOthers = [&]
    {
        Wait(16.0f);
        for (const u32 i : {1u, 2u})
            EXPECT_LT(DistanceVector3(GetPlace(i), GetPlace()), 6.0f)
                << i << " at " << GetPlace(i).x << ", " << GetPlace(i).y << ", " << GetPlace(i).z;
    };
    expectOthers();
    PutAt({-3.0f, 6.5f, 2.0f}); // and back
    expectOthers();
}

TEST_F(GullyTest, EdgesCatchWhoJumpsUpAndLetGoWhoRunsDown)
{
    PutAt({-1.0f, Gully::k_fBottom + 0.5f, Gully::k_fLowerTerrace - 0.8f});
    Run();
    TapKey(Key::Space);
    Wait(0.8f);
    EXPECT_TRUE(GetHero().IsClimbing());

    PutAt({-1.0f, Gully::k_fFloor + 0.5f, Gully::k_fUpperTerrace + 3.0f}, 180.0f);
    Run(180.0f);
    for (u32 i = 0; i < 270 && GetPlace().z > Gully::k_fBrink; ++i)
    {
        Step();
        ASSERT_FALSE(GetHero().IsClimbing()) << "at " << GetPlace().z;
    }
    m_Keys.LetGo();
    EXPECT_LT(GetPlace().z, Gully::k_fBrink);
}

TEST_F(GullyTest, WhoIsKnockedOutBeginsAgainWhereHeHasGotTo)
{
    constexpr CKVector3 k_vMouth = {-2.0f, Gully::k_fRoad + 0.3f, 7.0f};
    const auto getPlaceAfterRestart = [&]
    {
        CKQ4GameManager::Get()->RestartLevel();
        Wait(0.5f);
        return GetPlace().z;
    };
    PutAt(k_vMouth);
    EXPECT_NEAR(getPlaceAfterRestart(), Gully::k_fBrink, 2.0f);
    PutAt({-2.0f, Gully::k_fRoad + 0.3f, 19.0f});
    EXPECT_GT(getPlaceAfterRestart(), Gully::k_fLowerTerrace);
    PutAt(k_vMouth);
    EXPECT_GT(getPlaceAfterRestart(), Gully::k_fLowerTerrace);
}

TEST_F(GullyTest, PlatesRaiseStepsToTheShaftForGood)
{
    constexpr const char* k_szSteps = "hammer shaft steps";
    constexpr f32 k_fBefore = 1.4f; // from their middle: whoever stands there seems to be on them
    const auto standAt = [&](const CKVector3& a_vPlate) { PutAt(a_vPlate + CKVector3{0, 0.2f, -k_fBefore}); };
    m_bDraws = true;
    standAt(Gully::k_avPlates[0]);
    PutAt({0.0f, 5.3f, 22.0f});
    m_bDraws = false;
    Wait(60.0f); // there is no hurry
    m_bDraws = true;
    standAt(Gully::k_avPlates[1]);
    EXPECT_FALSE(IsDone(k_szSteps));
    standAt(Gully::k_avPlates[2]);
    EXPECT_TRUE(IsDone(k_szSteps));
    Wait(6.0f); // for the scene

    PutAt({4.3f, 9.9f, Gully::k_fEnd - 4.2f});
    const auto isOnFirstStep = [&] { return GetPlace().y > Gully::k_fFloor + 0.8f; };
    for (u32 i = 0; i < 3 && !isOnFirstStep(); ++i) // a friend may be in the way
    {
        PressKey(Key::W);
        TapKey(Key::Space);
        Wait(0.8f);
        ReleaseKey(Key::W);
        Wait(0.3f);
    }
    EXPECT_TRUE(isOnFirstStep());
    const CKVector3 vStep = {3.4f, GetPlace().y, GetPlace().z - 0.5f};
    for (u32 i = 0; i < 3 && !IsDone("hammer shaft"); ++i) // the same
    {
        PutAt(vStep, -90.0f); // and along them
        Run(-90.0f);
        for (u32 jump = 0; jump < 12; ++jump)
        {
            TapKey(Key::Space);
            Wait(0.6f);
        }
        m_Keys.LetGo();
    }
    EXPECT_TRUE(IsDone("hammer shaft"));
}

TEST_F(GullyTest, WhoeverHasTheShaftIsNotSentForItByAPlate)
{
    SendMessage(FindTask("hammer shaft"), CKGameModule::k_SetDone, true);
    m_bDraws = true;
    for (const CKVector3& vPlate : Gully::k_avPlates)
        PutAt(vPlate + k_vWorldUp * 0.2f);
    EXPECT_TRUE(IsDone("hammer shaft steps"));
    Wait(0.5f);
    EXPECT_FALSE(Pages().m_pSrvCinematic->HidesHud());
}

TEST_F(GullyTest, WithTheShaftInHandBothPlayersAreSeen)
{
    using G = Gully;
    constexpr f32 k_fLeast = 0.1f; // of one whom the edge of a terrace half hides
    constexpr CKVector3 k_vAtShaft = {-2.4f, G::k_fFloor + G::k_fPerch + 0.3f, G::k_fEnd - 1.1f};
    const auto getFriend = [](f32 a_fX, f32 a_fFloor, f32 a_fZ) { return CKVector3{a_fX, a_fFloor + 0.3f, a_fZ}; };
    CKQ4GameManager::Get()->SetPlayerCount(2);
    FindTask("hammer shaft steps").SetDone(true);
    PutBoth(k_vAtShaft, getFriend(0.0f, G::k_fFloor, 34.0f));
    Wait(8.0f); // for both scenes
    EXPECT_TRUE(LooksOut());
    for (const CKVector3& vFriend :
         {getFriend(-3.6f, G::k_fFloor + G::k_fPerch, G::k_fEnd - 1.1f), getFriend(3.4f, G::k_fFloor, 37.0f),
          getFriend(4.5f, G::k_fFloor, 33.0f), getFriend(-4.5f, G::k_fFloor, 33.0f),
          getFriend(4.5f, G::k_fRoad + G::k_fStep, 28.8f), getFriend(-3.6f, G::k_fRoad + G::k_fStep, 28.8f),
          getFriend(0.0f, G::k_fRoad + G::k_fStep, 26.0f)})
        for (const u32 taker : {0u, 1u})
        {
            taker == 0 ? PutBoth(k_vAtShaft, vFriend) : PutBoth(vFriend, k_vAtShaft);
            for (const u32 i : {0u, 1u})
                EXPECT_GT(GetSeenShare(i), k_fLeast)
                    << i << " at " << GetPlace(i).x << ", " << GetPlace(i).z << "; the other at " << GetPlace(1 - i).x
                    << ", " << GetPlace(1 - i).z;
        }
}

TEST_F(GullyTest, OnlyWhoTakesTheShaftIsTurnedRound)
{
    const CKVector3 vAtShaft = {-2.4f, Gully::k_fFloor + Gully::k_fPerch + 0.3f, Gully::k_fEnd - 1.1f};
    FindTask("hammer shaft steps").SetDone(true);
    Wait(6.0f); // for the scene
    PutAt(vAtShaft);
    Wait(4.0f); // one sees first who has it
    EXPECT_TRUE(LooksOut());
    PutAt({0.0f, Gully::k_fRoad + 0.3f, -4.0f});
    Wait(4.0f); // for the others
    PutAt(vAtShaft);
    Wait(1.0f);
    EXPECT_FALSE(LooksOut());
}
