// The larks, which sing the evening in. A thief has caged them, and hung the cages all along the way.

#include "authoring/SceneDraft.h"
#include "authoring/Scripts.h"
#include "enemies/CKGrpQ4Enemy.h"
#include "engine/CKMessages.h"
#include "game/CKGameMessages.h"
#include "game/progress/CKQ4GameBirdCluster.h"
#include "levelobjects/collectibles/CKGrpQ4BirdCage.h"
#include "render/CColorizedScreenFx.h"
#include "render/CKGraphic.h"
#include "render/CKVideoPlayerBase.h"
#include "render/CRenderer.h"
#include "sample/films/ShadowPlay.h"
#include "sample/levels/Bonuses.h"
#include "sample/levels/LarkCages.h"
#include "sample/levels/valleys/Mill.h"
#include "sample/levels/valleys/Story.h"
#include "sample/levels/valleys/Talk.h"
#include "sample/levels/valleys/Valleys.h"
#include "sample/props/Furniture.h"
#include "sample/props/Layout.h"
#include "sample/props/Ledges.h"
#include "script/cinematics/CKPlayVideoCinematicBloc.h"
#include "showcase/CKHkShowSoundSource.h"

#include <algorithm>

namespace
{
struct Spot
{
    f32 m_fAlong; // the road
    f32 m_fAside;
    u32 m_ui32Steps = 0; // to be climbed
};

// Saved games know them by their name, and each cage by its place among the others.
struct Row
{
    const char* m_szName;
    std::vector<Spot> m_aSpots;
    Place m_Landmark; // they wind round it once they are free, so far from it, and then fly along its z
    f32 m_fRound;
};

std::vector<Row> GetRows()
{
    const Road& rRoad = GetRoad();
    const auto in = [&](Valley a_eValley, f32 a_fX) { return rRoad.FindAlong(a_eValley, a_fX); };
    const auto awayFrom = [](const Place& a_rPlace, Valley a_eValley) {
        return Place{a_rPlace.m_vPoint, GetValley(a_eValley).m_fHeading};
    };
    const f32 lane = Lane().m_fMouth, avenue = rRoad.GetPass(k_Lakeside);
    return {{"village larks",
             {{lane - 4.2f, 3.3f},
              {in(k_Village, -5.0f), 5.5f},
              {in(k_Village, -25.0f), 4.6f, 1},
              {lane + Lane::k_fLength + 5.0f, 2.3f}},
             awayFrom(GetBellTower(), k_Village),
             6.0f},
            {"field larks",
             {{in(k_Fields, -23.0f), -2.6f}, {in(k_Fields, -17.0f), -5.6f, 2}, {in(k_Fields, 20.5f), -2.6f}},
             awayFrom(GetValley(k_Fields), k_Fields),
             9.0f},
            {"lakeside larks",
             {{in(k_Lakeside, -27.0f), 2.3f}, {in(k_Lakeside, 21.1f), -4.6f, 1}},
             awayFrom(GetValley(k_Lakeside), k_Lakeside),
             9.0f},
            {"avenue larks",
             {{avenue - 15.0f, 2.3f}, {avenue, -2.3f}, {avenue + 15.0f, 2.3f}},
             rRoad.At(avenue + 18.0f).At(0, 0, 90),
             5.0f}};
}

// One sees the lark through it, and that nobody jumps over it.
Model MakeTrellis(f32 a_fWidth, f32 a_fHeight)
{
    constexpr f32 k_fField = 0.7f, k_fPost = 0.14f;
    constexpr CKVector3 k_vLath = {0, 0.035f, 0};
    const f32 half = 0.5f * (a_fWidth - k_fPost);
    Model trellis;
    for (const f32 x : {-half, 0.0f, half})
        trellis.AddBeam(k_Planks, {x, -0.3f, 0}, {x, a_fHeight + 0.1f, 0}, k_fPost);
    for (const f32 y : {0.1f, a_fHeight})
        trellis.AddBeam(k_Planks, {-half, y, 0}, {half, y, 0}, 0.09f);
    for (f32 from = k_fField - a_fHeight; from < 2.0f * half; from += k_fField)
    {
        const f32 low = std::max(from, 0.0f), high = std::min(from + a_fHeight, 2.0f * half);
        for (const f32 side : {-1.0f, 1.0f})
        {
            const CKVector3 vLow = {side * (low - half), low - from, 0}, vHigh = {side * (high - half), high - from, 0};
            trellis.AddCloth(k_Planks, {vLow - k_vLath, vLow + k_vLath, vHigh + k_vLath, vHigh - k_vLath});
        }
    }
    trellis.AddSolidBox({}, {a_fWidth, a_fHeight, 0.2f});
    return trellis;
}

class Larks
{
public:
    explicit Larks(Workshop& a_rShop) : m_rShop(a_rShop) {}

    void Add();

private:
    Place PutBoxes(const Spot& a_rSpot);
    void PutPurses(const Place& a_rCrook);
    std::vector<CKVector3> MakeFlight(const Row& a_rRow, std::vector<Spot> a_aSpots) const;
    void TellOfFilm(CKQ4GameBirdCluster& a_rAll);
    void ShowSong(CKQ4GameBirdCluster& a_rAll);
    void SingForEver(CKQ4GameBirdCluster& a_rAll);

    Workshop& m_rShop;
    SampleLevel& m_rLevel = m_rShop.m_rLevel;
    const Land& m_rLand = m_rShop.m_Stage.m_Land;
    LarkCages m_Cages{m_rShop};
    Scripts m_Scripts{m_rLevel};
    CKTriggerDomain& m_rDomain = m_Scripts.AddDomain();
};

// Each step is lower than any jump, and a trellis stops whoever comes up them and runs or strikes on. The lowest one
// lies before it. Answers the place on top.
Place Larks::PutBoxes(const Spot& a_rSpot)
{
    constexpr f32 k_fStep = 0.6f, k_fWidth = 3.8f, k_fTread = 1.5f;
    Place foot = m_rLand.Drop(GetRoad().Beside(a_rSpot.m_fAlong, a_rSpot.m_fAside));
    for (u32 i = 0; i < a_rSpot.m_ui32Steps; ++i)
    {
        const f32 z = i == 0 ? 0.0f : 0.5f * k_fWidth + k_fTread * (f32(i) - 0.5f);
        m_rShop.m_Stage.Put(MakeBlock({0, 0, z},
                                      {k_fWidth, k_fStep * f32(a_rSpot.m_ui32Steps - i), i == 0 ? k_fWidth : k_fTread},
                                      0, k_Boards),
                            foot);
    }
    foot.m_vPoint += k_vUpwards * (k_fStep * f32(a_rSpot.m_ui32Steps));
    if (a_rSpot.m_ui32Steps == 0)
        return foot;
    constexpr f32 k_fOverJumps = 2.8f;
    Model placed;
    placed.Add(GiveWay(MakeTrellis(k_fWidth, k_fOverJumps)), foot.At(0, 0.12f - 0.5f * k_fWidth));
    m_rShop.m_Stage.Put(std::move(placed));
    return foot;
}

// What the thief has dropped.
void Larks::PutPurses(const Place& a_rCrook)
{
    constexpr f32 k_fRound = 1.25f;
    std::vector<CKVector3> avPurses;
    for (const f32 turn : {-110.0f, -55.0f, 0.0f, 55.0f, 110.0f})
        avPurses.push_back(a_rCrook.Around(turn, k_fRound).m_vPoint);
    PutBonuses(m_rShop.m_Stage, CKQ4GameManager::k_TenCoins, avPurses);
}

// Over the cages first.
std::vector<CKVector3> Larks::MakeFlight(const Row& a_rRow, std::vector<Spot> a_aSpots) const
{
    constexpr f32 k_fOverCage = 5.0f;
    std::ranges::sort(a_aSpots, {}, &Spot::m_fAlong);
    std::vector<CKVector3> avOver;
    for (const Spot& rSpot : a_aSpots)
        avOver.push_back(m_rLand.Drop(GetRoad().Beside(rSpot.m_fAlong, rSpot.m_fAside).m_vPoint) +
                         k_vUpwards * k_fOverCage);
    return LarkCages::FlyRound(std::move(avOver), m_rLand.Drop(a_rRow.m_Landmark), a_rRow.m_fRound);
}

// Of the one for half of them, when there is nothing else to say. The last one is shown.
void Larks::TellOfFilm(CKQ4GameBirdCluster& a_rAll)
{
    constexpr i32 k_i32Half = 6;
    constexpr f32 k_fLater = 10.0f;
    CKTimeCounter& rLater = m_Scripts.AddTimer(k_fLater, 30); // until he has said it once
    m_Scripts.AddTrigger(m_rDomain)
        .When(m_Cages.m_rGroup.m_Events)
        .If(a_rAll, CKQ4GameBirdCluster::k_CagedBirds, CKComparator::k_Equal, k_i32Half)
        .Send(rLater, CKCounterBase::k_MsgRunReset);
    ScriptTrigger news = m_Scripts.AddTrigger(m_rDomain);
    news.When(rLater.m_PeriodEvents);
    m_rShop.m_aWhenBuilt.push_back( // the enemies are made later
        [&rLevel = m_rLevel, news]() mutable
        { news.If(*rLevel.m_pGameManager->m_pEnemyGroup, CKGrpQ4Enemy::k_IsAlert, false); });
    KeepOutOfScenes(m_rShop, news);
    for (CKDetectorEvent* pBusy : {&m_Scripts.AddZone(GetMillGrounds(m_rLand)), &m_Scripts.AddZone(Gully::GetZone())})
        news.If(*pBusy, CKDetectorEvent::k_ui32IsOccupied, false);
    news.Send(*AddLarkNews(m_rLevel.m_Speech), CKSekens::k_MessagePlay);
}

// Once the last of them has been seen off. In a scene it can be skipped.
void Larks::ShowSong(CKQ4GameBirdCluster& a_rAll)
{
    SceneDraft scene(m_rLevel);
    auto& rSong = scene.Add<CKPlayVideoCinematicBloc>();
    CKVideoPlayerBase* pFilm = m_rShop.m_rWorld.AddFilm("FILMS\\LARKS.MKV", MakeLarksFilm());
    pFilm->m_ui32Flags |= CKVideoPlayerBase::k_MuteEffects;
    rSong.m_aItems = {{.m_pPlayer = pFilm, .m_bSkippable = true}};
    rSong.m_fFadeTime = 0.6f;
    rSong.m_pFade = m_rLevel.New<CColorizedScreenFx>();
    m_rLevel.m_pGraphic->m_pRenderer->AddUpdateManager(*rSong.m_pFade);
    scene.Begin({rSong});
    scene.End(rSong);
    m_Scripts.AddTrigger(m_rDomain).When(a_rAll.m_EndEvents).Send(scene.m_rScene, CKCinematicScene::k_MessageStart);
}

// Once all are free.
void Larks::SingForEver(CKQ4GameBirdCluster& a_rAll)
{
    constexpr f32 k_fApart = 32.0f, k_fHeight = 7.0f;
    ScriptTrigger begins = m_Scripts.AddTrigger(m_rDomain), goesOn = m_Scripts.AddTrigger(m_rDomain);
    begins.When(a_rAll.m_EndEvents);
    goesOn.When(m_rLevel.m_pGameManager->m_StartEvents).If(a_rAll, CKQ4GameBirdCluster::k_IsAllFreed);
    for (f32 along = 0.0f; along < GetRoad().GetLength(); along += k_fApart)
    {
        CKHkBase& rLark =
            m_rShop.m_Sounds.AddFreeLark(m_rLand.Drop(GetRoad().At(along).m_vPoint) + k_vUpwards * k_fHeight);
        begins.Send(rLark, k_MsgSwitchOn);
        goesOn.Send(rLark, k_MsgSwitchOn);
    }
}

void Larks::Add()
{
    constexpr CKVector3 k_vEarshot = {9.0f, 6.0f, 9.0f};
    CKQ4GameBirdCluster& rAll = m_Cages.AddCluster("larks", {u"Larks of the valleys", u"Alouettes des vallées"},
                                                   {u"They sing the evening in", u"Elles chantent le soir"});
    for (const Row& rRow : GetRows())
    {
        BirdZone zone = {.m_szName = rRow.m_szName,
                         .m_pCluster = &rAll,
                         .m_avFlight = MakeFlight(rRow, rRow.m_aSpots),
                         .m_ui32Look = 1,
                         .m_vEarshot = k_vEarshot};
        for (const Spot& rSpot : rRow.m_aSpots)
        {
            const Place crook = PutBoxes(rSpot);
            zone.m_aCages.push_back(m_Cages.PutCrook(crook, rSpot.m_ui32Steps > 0));
            PutPurses(crook);
        }
        m_Cages.AddZone(zone);
    }
    TellOfFilm(rAll);
    ShowSong(rAll);
    SingForEver(rAll);
    AddCompass(m_rShop, m_Cages.m_rGroup);

    // Orla learns it in the opening. Whoever has seen that in an older game has to catch up.
    m_Scripts.AddTrigger(m_Scripts.AddDomain(*m_rLevel.m_pGameStructure, GetStoryTask(m_rLevel, k_Opening), true))
        .When(m_rLevel.m_pGameManager->m_StartEvents)
        .Send(*m_rLevel.m_pGameManager, k_MsgTeachFirstMove);
}
} // namespace

void AddLarks(Workshop& a_rShop)
{
    Larks(a_rShop).Add();
}
