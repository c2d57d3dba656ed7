// The village: a market square with a fountain and a bell tower, and a narrow lane that leads out through a gate.

#include "authoring/Creatures.h"
#include "authoring/Offers.h"
#include "authoring/PathMap.h"
#include "authoring/Scripts.h"
#include "engine/CKMessages.h"
#include "game/CKGameMessages.h"
#include "levelobjects/CKHkHeroActivator.h"
#include "render/CSGRootNode.h"
#include "sample/levels/Bonuses.h"
#include "sample/levels/hill/HillSignposts.h"
#include "sample/levels/valleys/Story.h"
#include "sample/levels/valleys/Talk.h"
#include "sample/levels/valleys/Valleys.h"
#include "sample/props/Buildings.h"
#include "sample/props/Furniture.h"
#include "sample/props/Hedges.h"
#include "sample/props/Layout.h"
#include "sample/props/Particles.h"
#include "sample/props/Plants.h"
#include "showcase/CKHkShowTalker.h"
#include "showcase/CKHkShowWalker.h"

namespace
{
constexpr u8 k_ui8Villagers = 1 << 2; // a kind of agents for whom there is nothing but the square
constexpr Tint k_Pavement = Rgb(0xC4BCB0);

class Village
{
public:
    explicit Village(Workshop& a_rShop) : m_rShop(a_rShop) {}

    void AddSquare();
    void AddHouses();
    void AddLane();
    void AddMarket();
    void AddFightersStall();
    void AddWishes();
    void AddGardens();
    void AddCrier();
    void AddGossips();
    void AddWalkers();

private:
    CSGBranch& AddPeople();
    // These answer where bunting can be tied to it.
    CKVector3 PutHouse(const HousePlan& a_rPlan, const Place& a_rFront);
    CKVector3 PutHouseOfLane(HousePlan a_Plan, const Place& a_rFront);
    void PutGardenFence(std::initializer_list<CKVector2> a_avFence); // along the road and aside
    f32 GetAlong(f32 a_fX) const { return m_rRoad.FindAlong(k_Village, a_fX); }

    Workshop& m_rShop;
    Stage& m_rStage = m_rShop.m_Stage;
    SampleLevel& m_rLevel = m_rStage.m_rLevel;
    const Road& m_rRoad = GetRoad();
    const Place m_Square = m_rStage.m_Land.Drop(GetSquare());
    Dice m_Dice{11};
    CSGBranch& m_rPeople = AddPeople();
    std::vector<CKVector3> m_avSights; // where walkers go
};

// The root of all who are on the square or beside it.
CSGBranch& Village::AddPeople()
{
    constexpr f32 k_fTallest = 3.0f; // on a podium
    Skyline skyline;
    for (f32 x = -15.0f; x <= 15.0f; x += 2.5f)
        for (f32 z = -12.5f; z <= 12.5f; z += 2.5f)
            skyline.Add(m_rStage.m_Land.Drop(m_Square.At(x, z)).ToWorld(k_vUpwards * k_fTallest));
    return m_rStage.AddSectorRoot(k_Village, skyline);
}

static CKVector3 GetBuntingHook(const HousePlan& a_rPlan, const Place& a_rHouse)
{
    return a_rHouse.ToWorld({0, a_rPlan.m_ui32Storeys == 1 ? 2.9f : 5.5f, 0.5f * a_rPlan.m_fDepth + 0.3f});
}

CKVector3 Village::PutHouse(const HousePlan& a_rPlan, const Place& a_rFront)
{
    Model roof; // the view of two players looks over it, and through it
    Model house = MakeHouse(a_rPlan, m_Dice, &roof);
    if (!a_rPlan.m_bFlowers)
        house = GiveWay(std::move(house));
    const Place place = m_rStage.Put(house, a_rFront.At(0, -0.5f * a_rPlan.m_fDepth));
    m_rStage.Put(GiveWay(std::move(roof)), place);
    return GetBuntingHook(a_rPlan, place);
}

// The whole of it gives way: where two players are apart in the lane, the view has room beside them only.
CKVector3 Village::PutHouseOfLane(HousePlan a_Plan, const Place& a_rFront)
{
    a_Plan.m_bFlowers = false;
    return GetBuntingHook(a_Plan,
                          m_rStage.Put(GiveWay(MakeHouse(a_Plan, m_Dice)), a_rFront.At(0, -0.5f * a_Plan.m_fDepth)));
}

void Village::PutGardenFence(std::initializer_list<CKVector2> a_avFence)
{
    std::vector<CKVector3> avCorners;
    for (const CKVector2& v : a_avFence)
        avCorners.push_back(m_rRoad.Beside(v.x, v.y).m_vPoint);
    PutFence(m_rStage, avCorners);
}

void Village::AddSquare()
{
    m_rStage.m_Ground.AddPatch({.m_Place = m_Square.At(0, -0.5f),
                                .m_vSize = {26, 23},
                                .m_Tint = k_Pavement,
                                .m_fRounding = 9,
                                .m_bPaved = true});
    m_rStage.m_Ground.AddPatch({m_Square, {8, 8}, Rgb(0xC8947C), 4});
    CNode* pFountain = AddFountain(m_rLevel, m_rStage.GetRoot(m_Square.ToWorld({0, 4, 0})), m_Square.m_vPoint);
    m_rStage.Adopt(*pFountain, k_fFountainRadius + 0.1f, 0.8f);
    m_rShop.m_Sounds.AddSplashing(m_Square.ToWorld(k_vUpwards));

    m_rStage.Put(MakeBellTower(false), GetBellTower()); // its bell swings
    m_avSights.push_back(m_Square.Around(-140, 6.0f).m_vPoint);
    for (f32 x : {-9.0f, 9.5f})
        PutLamp(m_rStage, m_rRoad.Beside(GetAlong(x), -3.3f));
}

void Village::AddHouses()
{
    const CKVector3 avOuter[] = {PutHouse({7.0f, 5.5f, 2, false, true}, m_Square.Around(-33, 12.0f)),
                                 PutHouse({5.6f, 6.5f, 3}, m_Square.Around(-1, 12.0f)),
                                 PutHouse({6.0f, 6.0f, 2, true, true}, m_Square.Around(29, 12.0f))};
    const HousePlan corner = {5.6f, 6.0f, 3, true, false, false}; // where two are apart in the lane, the eye is here
    const CKVector3 avInner[] = {PutHouse({5.6f, 6.0f, 2}, m_rRoad.Beside(GetAlong(-7), -5.2f)),
                                 PutHouse({7.4f, 5.5f, 2, false, true}, m_rRoad.Beside(GetAlong(0.5f), -5.0f)),
                                 PutHouse(corner, m_rRoad.Beside(GetAlong(7.5f), -4.8f))};
    for (std::size_t i = 0; i < std::size(avOuter); ++i)
        m_rStage.Put(MakeBunting(avOuter[i] + k_vUpwards * 0.2f, avInner[i] + k_vUpwards * 0.2f));
    PutHouse({6.4f, 4.6f, 1, false, true}, m_rRoad.Beside(GetAlong(-17), -5.5f));
    PutHouse({6.0f, 4.6f, 1, false}, m_Square.Around(-58, 18.0f));
}

void Village::AddLane()
{
    constexpr f32 k_fHalfWidth = Lane::k_fHalfWidth, k_fLength = Lane::k_fLength;
    const f32 mouth = Lane().m_fMouth;
    for (f32 along = -5.0f; along < k_fLength + 2.0f; along += 2.5f)
        m_rStage.m_Ground.AddPatch({.m_Place = m_rRoad.At(mouth + along),
                                    .m_vSize = {2.0f * k_fHalfWidth + 1.9f, 6},
                                    .m_Tint = k_Pavement,
                                    .m_bPaved = true});
    const CKVector3 vOuter = PutHouseOfLane({5.6f, 5.6f, 2, true, true}, m_rRoad.Beside(mouth + 1.0f, k_fHalfWidth));
    const CKVector3 vInner =
        PutHouseOfLane({4.6f, 4.6f, 2}, m_rRoad.Beside(mouth + 2.2f, -k_fHalfWidth - 0.35f).At(0, 0, -8));
    m_rStage.Put(MakeBunting(vOuter, vInner)); // no more: two players are often seen from above
    PutHouseOfLane({6.4f, 5.0f, 1, false}, m_rRoad.Beside(mouth + 7.6f, k_fHalfWidth + 0.35f).At(0, 0, -7));
    PutHouseOfLane({5.4f, 5.6f, 1, true}, m_rRoad.Beside(mouth + 8.2f, -k_fHalfWidth));
    // Whoever slid off a roof would be caught in the corner behind two of them, or beside the gate.
    const auto fill = [&](const Place& a_rCorner, const CKVector3& a_vSize)
    {
        Model filling;
        filling.AddPlatform({}, a_vSize);
        m_rStage.Put(filling, a_rCorner);
    };
    fill(m_rRoad.Beside(mouth + 4.0f, 8.0f).At(0, 0, 45.0f), {2.2f, 4.5f, 2.2f});
    fill(m_rRoad.Beside(mouth + 10.6f, -4.35f), {3.3f, 2.0f, 3.4f});

    // Roses close the gap between two houses, and lead whoever runs along a wall into the gate.
    constexpr f32 k_fBeforeGate = k_fLength - 1.8f, k_fPost = 0.5f * Lane::k_fGateWidth - 0.5f;
    const auto putRoses = [&](const CKVector2& a_vFrom, const CKVector2& a_vTo) // into the lane and aside
    {
        const auto getFoot = [&](const CKVector2& a_v)
        { return m_rStage.m_Land.Drop(m_rRoad.Beside(mouth + a_v.x, a_v.y)).m_vPoint; };
        m_rStage.Put(GiveWay(MakeRoseWall(getFoot(a_vFrom), getFoot(a_vTo), m_Dice)));
    };
    putRoses({4.45f, -k_fHalfWidth - 0.3f}, {6.0f, -k_fHalfWidth - 0.3f});
    for (const f32 side : {-1.0f, 1.0f})
        putRoses({9.7f, side * k_fHalfWidth}, {k_fBeforeGate, side * k_fPost});

    Model gatehouse = MakeGatehouse(Lane::k_fGateWidth, m_Dice);
    gatehouse.Add(MakeLantern(k_Candlelight), Place{{0, k_fGateHeight, -1.7f}}.GetMatrix(1.3f));
    const Place gate = m_rStage.Put(GiveWay(std::move(gatehouse)), m_rRoad.At(mouth + k_fLength));
    for (const f32 side : {-1.0f, 1.0f}) // fences do so outside
        PutFence(m_rStage, std::array{gate.At(side * k_fPost, 1.9f).m_vPoint, gate.At(side * 3.6f, 3.9f).m_vPoint});
    m_rStage.Put(MakeBarrel(), m_rRoad.Beside(mouth - 2.8f, 2.7f)); // on the other side it would catch who comes round
}

void Village::AddMarket()
{
    for (const auto& [turn, stripes] : {std::pair(-52.0f, k_Green), {-14.0f, k_Yellow}, {22.0f, k_Red}})
    {
        const Place stall = m_rStage.Put(MakeStall(stripes, m_Dice), m_Square.Around(turn, 8.6f));
        m_rStage.Put(turn < 0.0f ? MakeCrates() : MakeBarrel(), stall.At(2.3f, -0.2f, 20));
        m_avSights.push_back(stall.At(0, 2.2f).m_vPoint);
    }
    m_rStage.Put(MakeBench(), m_rRoad.Beside(GetAlong(2.5f), -4.0f));
    m_rStage.Put(MakeBarrel(), m_rRoad.Beside(GetAlong(-3.5f), -4.4f));
    m_avSights.push_back(m_Square.Around(-100, 4.0f).m_vPoint);
}

// Where heroes learn moves. More are offered to those who have seen the other valleys.
void Village::AddFightersStall()
{
    const Place stall = m_rStage.Put(MakeFightersStall(), m_Square.Around(84, 8.6f));
    m_rStage.Put(MakeBarrel(), stall.At(2.6f, 0.4f));
    CAnimatedNode* pKeeper = m_rShop.m_Figures.Add(m_rPeople, stall.ToWorld(k_vStallKeeper), FigureMaker::GetLook(5));
    pKeeper->SetRotation(k_vUpwards, stall.m_fHeading);
    CKHkShowTalker* pMouth = m_rShop.AddTalker(*pKeeper, k_Wendel);
    pMouth->m_pSekens = AddClosingTalk(m_rLevel.m_Speech);
    pMouth->m_aAdvice = {{&GetStoryTask(m_rLevel, k_EveningBell), AddSalesTalk(m_rLevel.m_Speech)}};
    pMouth->m_fRadius = 4.0f;

    CKHkHeroActivator& rOffer =
        AddOffer(m_rLevel, {stall.ToWorld({0, 0, 2.4f}), 2.1f},
                 m_rShop.m_rWorld.AddText({u"#$3# Learn a move", u"#$3# Apprendre un coup"})); // hit
    Scripts scripts(m_rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    CKQ4GameManager& rGame = *m_rLevel.m_pGameManager;
    scripts.AddTrigger(rDomain).When(rOffer.m_ActivateEvents).Send(rGame, k_MsgShowShop);
    const std::pair<CKVector3, std::vector<u16>> aPlaces[] = {
        {stall.m_vPoint, {k_MsgOfferMove1, k_MsgOfferMove2}},
        {GetValley(k_Fields).m_vPoint, {k_MsgOfferMove3, k_MsgOfferMove4, k_MsgOfferMove7}},
        {GetValley(k_Lakeside).m_vPoint, {k_MsgOfferMove5, k_MsgOfferMove6, k_MsgOfferMove8}}};
    for (const auto& [vPlace, aui16Messages] : aPlaces)
    {
        constexpr f32 k_fRadius = 12.0f;
        ScriptTrigger trigger = scripts.AddTrigger(rDomain);
        trigger.When(scripts.AddZone(CKSphere{m_rStage.m_Land.Drop(vPlace), k_fRadius}).m_EnteredEvents);
        for (const u16 ui16Message : aui16Messages)
            trigger.Send(rGame, ui16Message);
    }
}

// Some of the wishes have been granted, and the pennies are left.
void Village::AddWishes()
{
    constexpr f32 k_fRadius = 3.6f;
    std::vector<CKVector3> avRing;
    for (f32 turn = 0.0f; turn < 360.0f; turn += 45.0f)
        avRing.push_back(m_rStage.m_Land.Drop(m_Square.Around(turn, k_fRadius)).m_vPoint);
    PutBonuses(m_rStage, CKQ4GameManager::k_Coin, avRing);
}

// Their fences lead whoever runs beside the road back to it, where the valley ends. Beyond the larks' box there is none:
// whoever comes round it would be caught between them and the hill.
void Village::AddGardens()
{
    constexpr f32 k_fBench = -16.5f; // nothing stands before it
    const f32 larks = GetAlong(-25);
    PutGardenFence({{larks + 1.9f, 2.8f}, {larks + 7.0f, 7.0f}, {larks + 1.9f, 6.6f}});
    PutGardenFence({{larks - 3.8f, -3.6f}, {larks - 1.9f, -2.9f}, {larks + 1.6f, -6.0f}, {larks - 3.0f, -9.6f}});
    for (f32 x = -28.0f; x < k_fBench; x += 0.45f)
    {
        constexpr Stuff k_aeFlowers[] = {Stuff::Lupins, Stuff::Lupins, Stuff::Poppies, Stuff::Daisies};
        const Model tuft = MakeTuft({m_Dice.Pick(k_aeFlowers)}, 1.0f, 0.9f);
        const Place place = m_rRoad.Beside(GetAlong(x), m_Dice.Roll(2.4f, 4.2f)).At(0, 0, m_Dice.Spread(45.0f));
        const f32 size = m_Dice.Roll(0.8f, 1.3f);
        if (std::abs(GetAlong(x) - larks) > 2.1f) // not in the box
            m_rStage.Put(tuft, place, size);
    }
    for (const Place& rPlace : {m_Square.Around(-72, 13.5f), m_rRoad.Beside(GetAlong(-11.5f), -7.0f)})
    {
        const CKVector3 vCrown = m_rStage.Put(MakeOak(k_Blossom, m_Dice), rPlace, 0.72f).ToWorld({0, 4, 0});
        m_rShop.m_Sounds.AddBird(vCrown);
    }
    const CKVector3 vBall = m_rStage.m_Land.Drop(m_rRoad.Beside(GetAlong(-11), 3.2f).m_vPoint);
    m_rStage.Adopt(*m_rShop.m_Effects.AddGazingBall(m_rStage.GetRoot(vBall + k_vUpwards * 2.0f), vBall, 0.42f), 0.45f,
                   0.85f);
}

void Village::AddCrier()
{
    constexpr f32 k_fPodium = 0.55f;
    Model podium;
    podium.AddTurned(k_Planks, {}, {{0.6f, 0}, {0.68f, 0.3f}, {0.6f, k_fPodium}, {0, k_fPodium}});
    podium.AddSolidPost({}, 0.7f, 0.85f);
    const Place place = m_rStage.Put(podium, m_rRoad.Beside(GetAlong(7.0f), 3.0f).At(0, 0, 55));
    CAnimatedNode* pCrier = m_rShop.m_Figures.Add(m_rPeople, place.ToWorld({0, k_fPodium, 0}), FigureMaker::GetLook(4));
    pCrier->SetRotation(k_vUpwards, place.m_fHeading);
    CKHkShowTalker& rMouth = *m_rShop.AddTalker(*pCrier, k_Ansa);
    rMouth.m_pSekens = AddEveningNews(m_rLevel.m_Speech);
    for (const StoryTask eTask : {k_HammerHead, k_HammerShaft, k_HammerRibbon, k_EveningBell})
        rMouth.m_aAdvice.push_back({&GetStoryTask(m_rLevel, eTask), AddNews(m_rLevel.m_Speech, eTask)});
    rMouth.m_pNews = AddNewsOfEnd(m_rLevel.m_Speech);
    CKQ4GameManager& rGame = *m_rLevel.m_pGameManager;
    Scripts scripts(m_rLevel);
    scripts.AddTrigger(scripts.AddDomain())
        .When(rGame.m_StartEvents)
        .If(rGame, k_ui32IsEventWon, CKComparator::k_Equal, true, k_ui32LastTrial)
        .Send(rMouth, k_MsgSwitchOn);
}

// Two by the garden fence who have time to talk.
void Village::AddGossips()
{
    const Place fence = m_rRoad.Beside(GetAlong(-10.5f), -3.6f);
    const auto add = [&](const Place& a_rPlace, u32 a_ui32Look, const Person& a_rWho)
    {
        const Place place = m_rStage.m_Land.Drop(a_rPlace);
        CKHkMovableCharacter& rGossip = m_rShop.m_Figures.AddCharacter(m_rPeople, place.m_vPoint, place.m_fHeading,
                                                                       FigureMaker::GetLook(a_ui32Look));
        LetWatch(rGossip);
        rGossip.m_Values.m_fNoticeDistance = 5.0f; // nearly as far as they are heard
        rGossip.m_Values.m_fGiveUpDistance = 7.5f;
        return m_rShop.AddTalker(*static_cast<CAnimatedNode*>(rGossip.m_pNode), a_rWho);
    };
    CKHkShowTalker& rTobin = *add(fence.At(-0.65f, 0.0f, 75), 3, k_Tobin);
    rTobin.m_pSekens = AddEveningGossip(m_rLevel.m_Speech);
    rTobin.m_aAdvice = {{&GetStoryTask(m_rLevel, k_EveningBell), AddGossip(m_rLevel.m_Speech)}};
    add(fence.At(0.65f, 0.1f, -70), 2, k_Griet);
}

void Village::AddWalkers()
{
    for (CKVector3& rvSight : m_avSights)
        rvSight = m_rStage.m_Land.Drop(rvSight);
    for (u32 i = 0; i < 4; ++i)
    {
        auto* pWalker = m_rLevel.AddActor<CKHkShowWalker>();
        pWalker->m_PathFinding.m_Passability.m_ui32Flags &= ~CKPFPassability::k_Kinds | k_ui8Villagers;
        pWalker->m_pNode = m_rShop.m_Figures.Add(m_rPeople, m_avSights[i + 1], FigureMaker::GetLook(i + 1));
        for (u32 stop : {3, 5, 2, 0})
            pWalker->m_avGoals.push_back(m_avSights[(i + 1 + stop) % m_avSights.size()]);
        pWalker->m_fSpeed = 1.0f + 0.1f * f32(i);
        pWalker->m_fRestTime = 3.5f + 0.7f * f32(i); // long enough to wave
    }
    AddWatchman(m_rShop, m_rPeople, m_Square);
}
} // namespace

Place GetSquare()
{
    return GetValley(k_Village).At(1, 4);
}

Place GetBellTower()
{
    return GetSquare().Around(58, 14.5f);
}

CKSphere GetVillageGrounds(const Land& a_rLand)
{
    return {a_rLand.Drop(GetValley(k_Village)).m_vPoint, 28.0f};
}

void AddVillage(Workshop& a_rShop)
{
    Village village(a_rShop);
    village.AddSquare();
    village.AddHouses();
    village.AddLane();
    village.AddMarket();
    village.AddFightersStall();
    village.AddWishes();
    village.AddGardens();
    village.AddCrier();
    village.AddGossips();
    village.AddWalkers();
}

void KeepVillagersOffTheRoad(Workshop& a_rShop)
{
    const CKVector3 vMiddle = GetSquare().At(1, 4).m_vPoint;
    const auto isBeyond = [&](const CKVector3& v)
    { return std::abs(v.x - vMiddle.x) > 12.0f || std::abs(v.z - vMiddle.z) > 7.0f; };
    PathMap(a_rShop.m_rLevel).CloseWhere(isBeyond, k_ui8Villagers);
}
