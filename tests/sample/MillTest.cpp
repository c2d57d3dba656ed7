// The way up to the hammer's head, climbed with keys.

#include "sample/levels/valleys/Mill.h"
#include "core/CKAngles.h"
#include "engine/CKLoadingManager.h"
#include "engine/CKLocText.h"
#include "game/CKQ4GameManager.h"
#include "levelobjects/CKGrpQ4LevelPotion.h"
#include "mechanisms/CKHkCrumblyZone.h"
#include "mechanisms/CKHkPlatform.h"
#include "render/CNode.h"
#include "sample/levels/valleys/Valleys.h"
#include "script/speech/CKSrvSekensor.h"
#include "showcase/CKHkShowTreasure.h"
#include "tests/sample/Climber.h"
#include "tests/sample/LonePlace.h"
#include "world/CKSrvPathFinding.h"

#include <random>

namespace
{
class MillClimb : public Climber
{
protected:
    void SetUp() override
    {
        WriteLonePlace(m_Data.m_Path,
                       {Land(
                           [](const CKVector3&) {
                               return Land::Knot{0.5f, 1000.0f, 100.0f};
                           })},
                       [this](Workshop& a_rShop)
                       {
                           AddHammerHead(a_rShop);
                           a_rShop.AddHeroes(GetGranaryGate().At(0, 3, 180));
                           if (m_bWithYard)
                               AddGranaryGate(a_rShop);
                           a_rShop.Finish();
                       });
        Start();
    }

    bool m_bWithYard = false;
    CKVector3 Locate(const CKVector3& a_vPoint) const
    {
        return InverseTransformPoint(GetMill().GetMatrix(), a_vPoint - k_vWorldUp * m_fGround);
    }
    CKVector3 GetPlaceAtMill() const { return Locate(GetHero().GetPosition()); }
    static CKVector3 Along(f32 a_fX, f32 a_fZ) { return TransformVector(GetMill().GetMatrix(), {a_fX, 0, a_fZ}); }
    void WalkTo(f32 a_fX, f32 a_fZ)
    {
        for (u32 i = 0; i < 200; ++i)
        {
            CKVector3 vWay = Along(a_fX - GetPlaceAtMill().x, a_fZ - GetPlaceAtMill().z);
            if (NormalizeVector3(vWay) < 0.25f)
                break;
            Go(vWay, 0.05f);
        }
        Go({}, 0.3f);
    }
};
} // namespace

TEST_F(MillClimb, LeadsToTheHead)
{
    const CKVector3 vMill = Along(-1, 0), vOut = Along(1, 0);
    Begin(GetMill().At(9.0f, -0.4f).m_vPoint, vMill);
    TapKey(Key::Space);
    Go(vMill, 0.7f);
    Go({}, 0.3f);
    EXPECT_TRUE(GetHero().IsClimbing());
    CKVector3 vWay = vOut;
    for (u32 i = 0; i < 4; ++i, vWay = -vWay)
    {
        const f32 before = GetPlace().y;
        Go(vWay, 0.1f);
        TapKey(Key::Space);
        Go(vWay, 0.7f);
        Go({}, 0.3f);
        EXPECT_TRUE(GetHero().IsClimbing()) << i;
        EXPECT_GT(GetPlace().y, before + 0.5f) << i;
        for (const f32 side : {1.0f, -1.0f}) // no edge leads out of there
        {
            Go(Along(0, side), 2.5f);
            EXPECT_TRUE(GetHero().IsClimbing()) << i;
            EXPECT_NEAR(GetPlaceAtMill().x, 9.0f, 1.0f) << i;
        }
        Go(Along(0, 1), 0.8f);
        Go({}, 0.1f);
    }
    TapKey(Key::Space);
    Go({}, 1.2f);
    EXPECT_NEAR(GetPlace().y, k_fMillGallery, 0.01f);

    m_bDraws = true; // moving ground goes by what is seen
    const auto getObject = [](auto* a_p) -> auto&
    {
        using T = std::remove_pointer_t<decltype(a_p)>;
        return static_cast<T&>(
            *Pages().m_pLoadingManager->GetObjectsOfFile(T::k_FullClassId, CKLevelFile::Level).front());
    };
    CNode& rFerry = *getObject(static_cast<CKHkPlatform*>(nullptr)).m_pNode;
    WalkTo(4.9f, 0.0f);
    WalkTo(4.9f, 3.7f);
    const auto wait = [&](f32 a_fX)
    {
        for (u32 i = 0; i < 300 && std::abs(Locate(rFerry.GetWorldPosition()).x - a_fX) > 0.15f; ++i)
            Go({}, 0.05f);
    };
    wait(2.4f);
    WalkTo(2.5f, 3.7f);
    wait(-2.4f);
    WalkTo(-4.9f, 3.7f);
    EXPECT_NEAR(GetPlace().y, k_fMillGallery, 0.01f);
    WalkTo(-5.2f, 5.2f);
    Go({}, 1.0f);
    EXPECT_TRUE(getObject(static_cast<CKHkShowTreasure*>(nullptr)).m_pNode->IsHidden());
}

// Where a friend is brought back to his path, he stands on the highest ground.
TEST_F(MillClimb, NoPathLeadsBelowItsDecks)
{
    const CKSrvPathFinding& rPaths = *Pages().m_pSrvPathFinding;
    CKPFPassability walker;
    walker.m_ui32Flags = CKPFPassability::k_Kinds;
    for (f32 x = -9.0f; x < 14.0f; ++x)
        for (f32 z = -4.0f; z < 10.0f; ++z)
        {
            CKPFPosition place = {GetMill().At(x, z).m_vPoint + k_vWorldUp * (m_fGround + 0.1f)};
            if (!rPaths.LocateNode(place) || !rPaths.IsWalkable(place, walker))
                continue;
            EXPECT_NEAR(rPaths.PutOnGround(place).m_vPoint.y, m_fGround, 0.4f) << x << " " << z;
        }
}

// The wall beside him, which he leaps along, isn't the one that he hangs from. Only uneven frames showed that.
TEST_F(MillClimb, WhoeverCatchesAnEdgeInACornerHoldsOn)
{
    for (const u32 seed : {32u, 64u, 139u})
    {
        std::minstd_rand random(seed);
        SetFrameRate(30.0f);
        CKVector3 vWay = Along(-1, 0);
        Begin(GetMill().At(9.0f, -1.5f).m_vPoint, vWay);
        for (u32 leap = 0; leap < 5; ++leap, vWay = -vWay)
        {
            Go(vWay, 0.1f);
            TapKey(Key::Space);
            for (f32 time = 0.0f; time < 0.7f; time += m_fFrame)
            {
                SetFrameRate(leap < 4 ? 30.0f : 5.0f + f32(random() % 50));
                Go(vWay, m_fFrame);
            }
            Go({}, 0.3f);
        }
        EXPECT_TRUE(GetHero().IsClimbing()) << seed;
    }
}

namespace
{
class MillBoard : public MillClimb
{
protected:
    void SetUp() override
    {
        MillClimb::SetUp();
        CKQ4GameManager::Get()->SetPlayerCount(2);
        m_bDraws = true;
    }
    void Put(u32 a_ui32Hero, f32 a_fX, f32 a_fZ)
    {
        const CKVector3 vUp = k_vWorldUp * (m_fGround + k_fMillGallery);
        GetHero(a_ui32Hero).PlaceAt(GetMill().At(a_fX, a_fZ).m_vPoint + vUp, Along(-1, 0));
    }
    f32 GetBoard() { return Locate(Get<CKHkPlatform>().m_pNode->GetWorldPosition()).x; }
};
} // namespace

TEST_F(MillBoard, TakesTwoOverTogetherOrOneAfterTheOther)
{
    for (const bool bTogether : {true, false})
    {
        SCOPED_TRACE(bTogether);
        SetFrameRate(bTogether ? 15.0f : 30.0f);
        Put(0, 5.0f, 3.8f);
        Put(1, 5.8f, 3.0f);
        Pages().m_pSrvCamera->OnLevelRestart();
        Go({}, 5.0f);
        EXPECT_NEAR(GetBoard(), 2.2f, 0.05f);
        WalkTo(2.2f, 4.2f);
        if (bTogether)
            Put(1, 2.2f, 3.3f);
        Go({}, 10.0f);
        EXPECT_NEAR(GetBoard(), -2.2f, 0.05f); // until he has got off
        EXPECT_NEAR(GetPlace().y, k_fMillGallery, 0.05f);
        EXPECT_EQ(Locate(GetHero(1).GetPosition()).x < -1.0f, bTogether);
        WalkTo(-5.0f, 3.8f);
        if (bTogether)
            Put(1, -5.0f, 3.0f);
        Go({}, 6.5f);
        EXPECT_NEAR(GetPlace().y, k_fMillGallery, 0.05f);
        EXPECT_NEAR(GetBoard(), bTogether ? -2.2f : 2.2f, 0.05f);
    }
}

TEST_F(MillBoard, WhoeverStandsOnItOpensNoRailBesideIt)
{
    Put(0, 4.6f, 5.6f);
    Put(1, 2.2f, 4.5f);
    Pages().m_pSrvCamera->OnLevelRestart();
    Go({}, 0.7f);
    Go(Along(-1, 0), 1.0f);
    EXPECT_NEAR(GetPlace().y, k_fMillGallery, 0.05f);
    EXPECT_GT(GetPlaceAtMill().x, 3.4f);
}

TEST_F(MillBoard, NobodyWalksOffTheDecksWhileItIsUnderWay)
{
    SetFrameRate(20.0f);
    for (const f32 side : {1.0f, -1.0f})
        for (const f32 z : {5.6f, 3.8f, 2.5f})
        {
            Put(0, 6.8f, -0.4f);
            Put(1, 5.0f, 3.8f);
            for (u32 i = 0; i < 100 && GetBoard() < 2.19f; ++i)
                Go({}, 0.1f);
            Put(1, 2.2f, 3.8f);
            for (u32 i = 0; i < 70 && GetBoard() > 1.0f; ++i) // also if he came aboard as it arrived
                Go({}, 0.1f);
            EXPECT_LE(GetBoard(), 1.0f);
            Put(0, side * 4.6f, z);
            Pages().m_pSrvCamera->OnLevelRestart();
            Go(Along(-side, 0), 0.9f);
            EXPECT_NEAR(GetPlace().y, k_fMillGallery, 0.05f) << side << ' ' << z;
        }
}

// Wherever either of them is: what leads on goes on leading on.
TEST_F(MillClimb, ItsViewHardlyTurnsFromTheGateToTheStraw)
{
    constexpr f32 k_fMostTurn = 60.0f;
    constexpr CKVector3 k_avWay[] = {{9.0f, 0, 0.2f},    {9.0f, 4.5f, -0.4f}, {7.2f, k_fMillGallery, -0.4f},
                                     {4.9f, 5.0f, 3.8f}, {1.5f, 2.95f, 5.6f}, {-4.8f, k_fMillGallery, 4.6f}};
    const auto put = [this](u32 a_ui32Hero, const CKVector3& a_v) {
        GetHero(a_ui32Hero)
            .PlaceAt(GetMill().At(a_v.x, a_v.z).m_vPoint + k_vWorldUp * (m_fGround + a_v.y), Along(-1, 0));
    };
    for (const u32 players : {1u, 2u})
    {
        CKQ4GameManager::Get()->SetPlayerCount(players);
        for (const CKVector3& vFriend : k_avWay)
            for (const CKVector3& vHere : k_avWay)
            {
                Go({}, 0.1f);
                put(1, vFriend + CKVector3{0.4f, 0, 0.6f});
                put(0, vHere);
                Pages().m_pSrvCamera->OnLevelRestart();
                Go({}, 0.1f);
                const CKVector3 vAhead = FlattenXZ(Pages().m_pSrvCamera->m_vAt);
                const f32 turn = HeadingAngleFromZ(vAhead) - HeadingAngleFromZ(Along(0, -1));
                EXPECT_LT(std::abs(std::remainder(turn, k_fTwoPi)) * k_fRadiansToDegrees, k_fMostTurn)
                    << players << ": " << vHere.x << ", " << vFriend.x;
            }
    }
}

// Nobody gets onto the roofs but through the granary, and whoever falls off the ferry is back in a moment.
TEST_F(MillClimb, ACatchingRoofLeadsBack)
{
    const CKVector3 vGranary = Along(1, 0);
    Begin(GetMill().At(1.5f, 5.6f).m_vPoint + k_vUpwards * k_fMillGallery, vGranary);
    Go({}, 1.0f);
    EXPECT_NEAR(GetPlace().y, 2.95f, 0.01f);
    Go(vGranary, 0.1f);
    TapKey(Key::Space);
    Go(vGranary, 0.8f);
    Go({}, 0.3f);
    TapKey(Key::Space);
    Go({}, 1.8f);
    Go(-vGranary, 1.0f); // the rail is shut behind him
    EXPECT_NEAR(GetPlace().y, k_fMillGallery, 0.01f);

    for (const auto& [from, way] : {std::pair(CKVector3{0, 0, 10}, CKVector3{0, 0, -1}), {{5, 0, 4}, {0, 0, -1}}})
    {
        Begin(GetMill().At(from.x, from.z).m_vPoint, Along(way.x, way.z));
        for (const f32 seconds : {0.3f, 0.8f})
        {
            TapKey(Key::Space);
            Go(Along(way.x, way.z), seconds);
        }
        Go({}, 1.0f);
        EXPECT_NEAR(GetPlace().y, 0.0f, 0.01f);
    }
}

namespace
{
class MillYard : public MillClimb
{
protected:
    MillYard() { m_bWithYard = true; }
};
} // namespace

// By somebody who has never heard of the whirlwind.
TEST_F(MillYard, BlowsScatterTheHayToo)
{
    const auto& rapHay =
        Pages().m_pLoadingManager->GetObjectsOfFile(CKHkCrumblyZone::k_FullClassId, CKLevelFile::Level);
    m_bDraws = true; // hands move with the picture
    auto& rHay = static_cast<CKHkCrumblyZone&>(*rapHay.front());
    const CKVector3 vHeap = FlattenXZ(rHay.m_pNode->GetPosition());
    Begin(vHeap - Along(0, 1.7f), Along(0, 1));
    for (u32 blow = 0; blow < 12 && rHay.IsWhole(); ++blow)
    {
        TapKey(Key::F);
        Go(Along(0, 1), 0.1f);
        Go({}, 0.5f);
    }
    EXPECT_FALSE(rHay.IsWhole());
}

TEST_F(MillYard, AFriendIsPulledUpUnlessHeIsAlmostThere)
{
    constexpr f32 k_fLoft = 4.35f;
    CKQ4GameManager::Get()->SetPlayerCount(2);
    m_bDraws = true;
    const auto put = [this](u32 a_ui32Hero, const CKVector3& a_vPlace)
    { GetHero(a_ui32Hero).PlaceAt(GetMill().ToWorld(a_vPlace) + k_vWorldUp * m_fGround, Along(-1, 0)); };
    for (const auto& [vPlace, height] :
         {std::pair(CKVector3{11.4f, k_fLoft, -0.3f}, k_fLoft), {{9, 0, 4}, k_fMillGallery}})
    {
        put(0, {5, 0, 4});
        put(1, vPlace);
        Go({}, 0.5f);
        put(0, {5, k_fMillGallery, 0});
        Pages().m_pSrvCamera->OnLevelRestart();
        Go({}, 9.0f);
        EXPECT_NEAR(GetHero(1).GetPosition().y - m_fGround, height, 0.05f);
    }
}

TEST_F(MillYard, JossIsToldHisKeysAsLongAsTheFizzWorks)
{
    const auto isTold = []
    {
        const CKLocText* pLine = Pages().m_pSrvSekensor->GetCurrentLineText();
        return pLine && pLine->m_sText.starts_with(u"Joss, press");
    };
    Begin(GetMillYard().m_vPoint, Along(-1, 0));
    Go({}, 1.0f);
    EXPECT_FALSE(isTold());
    CKQ4GameManager::Get()->m_pPotionGroup->StartEffect();
    Go({}, 0.5f);
    EXPECT_TRUE(isTold());
    CKQ4GameManager::Get()->m_pPotionGroup->OnLevelStop();
    Go({}, 0.1f);
    EXPECT_FALSE(isTold()) << "there is nothing to press any more";
}

TEST_F(MillYard, TheWhirlwindCarriesOffTheHayThatItComesTo)
{
    CKHkCrumblyZone& rHay = Get<CKHkCrumblyZone>();
    m_bDraws = true;
    Begin(GetMillYard().m_vPoint, Along(0, 1));
    CKQ4GameManager::Get()->m_pPotionGroup->StartEffect();
    Go({}, 3.0f);
    for (const Key key : {Key::Digit1, Key::Digit2, Key::Digit3, Key::Digit4})
    {
        TapKey(key);
        Go({}, 0.1f);
    }
    Go({}, 1.5f);
    ASSERT_EQ(GetHero().GetAct(), HeroAct::Twister);
    EXPECT_TRUE(rHay.IsWhole());
    for (f32 time = 0.0f; time < 4.0f && rHay.IsWhole(); time += 0.1f)
        Go(GetLevelWay(GetHero().GetPosition(), rHay.m_pNode->GetPosition()), 0.1f);
    EXPECT_FALSE(rHay.IsWhole());
}
