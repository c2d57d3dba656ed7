// Those who live on their own in the game: the watchman on the square, and the puffballs of the practice green, round
// which Pell leads.

#include "enemies/CKHkMovableCharacter.h"
#include "engine/CKLoadingManager.h"
#include "levelobjects/CKHkBasicBonus.h"
#include "levelobjects/guides/CKHkLinkedBeacon.h"
#include "render/CNode.h"
#include "render/CSGRootNode.h"
#include "sample/levels/Bonuses.h"
#include "sample/levels/grounds/Grounds.h"
#include "sample/levels/valleys/Valleys.h"
#include "tests/sample/Climber.h"
#include "tests/sample/LonePlace.h"

namespace
{
using Character = CKHkMovableCharacter;

class Villagers : public Climber
{
protected:
    void Build(const std::function<void(Workshop& a_rShop)>& a_rAdd)
    {
        WriteLonePlace(m_Data.m_Path, MakeGreen(0.0f),
                       [&](Workshop& a_rShop)
                       {
                           a_rShop.AddHeroes({{0, 0, 14.0f}, 180.0f});
                           a_rAdd(a_rShop);
                           a_rShop.Finish();
                       });
        Start();
    }
    template <class T = Character>
    static T& Get(std::size_t a_Index = 0)
    {
        return static_cast<T&>(
            *Pages().m_pLoadingManager->GetObjectsOfFile(T::k_FullClassId, CKLevelFile::Level)[a_Index]);
    }
    // How long he stays in the state that he comes to.
    f32 TimeState(u8 a_ui8State)
    {
        for (f32 time = 0.0f; time < 40.0f && Get().GetState() != a_ui8State; time += m_fFrame)
            Go({}, m_fFrame);
        f32 time = 0.0f;
        for (; time < 40.0f && Get().GetState() == a_ui8State; time += m_fFrame)
            Go({}, m_fFrame);
        return time;
    }
};
} // namespace

TEST_F(Villagers, TheWatchmanWaitsUntilHeIsGreeted)
{
    Build([](Workshop& a_rShop) { AddWatchman(a_rShop, *a_rShop.m_rLevel.m_pSceneRoot, {}); });
    SetFrameRate(15.0f);
    EXPECT_NEAR(TimeState(Character::k_Pauses), 30.0f, 1.0f); // nobody is there
    while (Get().GetState() != Character::k_Pauses)
        Go({}, m_fFrame);
    GetHero().PlaceAt(Get().m_pNode->GetPosition() * 1.4f, k_vWorldUp);
    const f32 greeting = TimeState(Character::k_Pauses);
    EXPECT_GT(greeting, 2.0f);
    EXPECT_LT(greeting, 6.0f);
}

TEST_F(Villagers, APuffballHoldsAPennyAndGrowsAgain)
{
    Build(
        [](Workshop& a_rShop)
        {
            AddBonuses(a_rShop);
            AddCompanionsGreen(a_rShop, a_rShop.m_Stage.m_Land.Drop(Place()));
        });
    m_bDraws = true; // blows go by what is seen
    const auto countPennies = []
    {
        const auto apBonuses =
            Pages().m_pLoadingManager->GetObjectsOfFile(CKHkBasicBonus::k_FullClassId, CKLevelFile::Level);
        return std::ranges::count_if(apBonuses, [](CKBaseObject* a_pBonus)
                                     { return !static_cast<CKHkBasicBonus*>(a_pBonus)->IsHidden(); });
    };
    std::size_t puffball = 0;
    while (!Get(puffball).m_pPromptIcon)
        ++puffball;
    Character& rPuffball = Get(puffball);
    const CKVector3 vPlace = rPuffball.m_pNode->GetPosition();
    Begin({vPlace.x, 0, vPlace.z + 1.1f}, {0, 0, -1.0f});
    EXPECT_TRUE(rPuffball.IsPromptedFor());
    EXPECT_EQ(countPennies(), 0);
    TapKey(Key::F);
    Go({}, 0.8f);
    EXPECT_FALSE(rPuffball.IsShown());
    EXPECT_FALSE(rPuffball.IsPromptedFor());
    EXPECT_EQ(countPennies(), 1);
    SetFrameRate(15.0f);
    Go({}, 16.0f);
    EXPECT_TRUE(rPuffball.IsShown());
}

TEST_F(Villagers, PellLeadsRoundTheLawn)
{
    using Beacon = CKHkLinkedBeacon;
    constexpr f32 k_fLongest = 25.0f;
    Build(
        [](Workshop& a_rShop)
        {
            AddBonuses(a_rShop);
            AddCompanionsGreen(a_rShop, a_rShop.m_Stage.m_Land.Drop(Place()));
        });
    CKHeroAccess& rPell = GetHero(2);
    rPell.SetFollowerHold(false);
    const Beacon* pNow = &Get<Beacon>();
    while (pNow->m_pPrevBeacon)
        pNow = pNow->m_pPrevBeacon;
    const auto waitUntil = [&](auto a_IsTrue)
    {
        f32 time = 0.0f;
        for (; time < k_fLongest && !a_IsTrue(); time += m_fFrame)
            Go({}, m_fFrame);
        return time < k_fLongest;
    };
    for (; pNow; pNow = pNow->m_pNextBeacon)
    {
        GetHero().PlaceAt(pNow->m_vPosition + CKVector3{0, 0, 1.5f}, {0, 0, 1});
        const Beacon* pNext = pNow->m_pNextBeacon;
        if (pNext)
            EXPECT_TRUE(waitUntil([&] { return pNext->HasArrived() && rPell.GetOwner() == pNext; }))
                << pNext->m_vPosition.x << ", " << pNext->m_vPosition.z;
        else
            EXPECT_TRUE(waitUntil([&] { return !rPell.GetOwner() && !pNow->IsArmed(); }));
    }
}
