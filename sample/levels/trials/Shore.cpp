#include "sample/levels/trials/Shore.h"

#include "authoring/Beacons.h"
#include "authoring/Cameras.h"
#include "authoring/stage/Lake.h"
#include "camera/CKCamera.h"
#include "camera/CKCameraSector.h"
#include "engine/CKMessages.h"
#include "fx/signs/CKInputIconFx.h"
#include "game/progress/CKQ4GameSpawnPoint.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHkQ4Hero.h"
#include "input/CKSrvInput.h"
#include "render/CSGRootNode.h"
#include "sample/props/Evening.h"
#include "sample/props/Festival.h"
#include "sample/props/Furniture.h"
#include "sample/props/Layout.h"
#include "sample/props/Particles.h"
#include "sample/props/Plants.h"
#include "sample/props/Signs.h"
#include "script/speech/CKSekensLauncherCpnt.h"
#include "showcase/CKHkShowButton.h"
#include "showcase/CKHkShowEvening.h"

namespace
{
constexpr f32 k_fLevel = 0.9f; // of the sand
constexpr f32 k_fBeach = 2.5f; // from there to the water
constexpr Person k_Silent = {k_Ansa.m_szName, nullptr};

// Hills on one side, the lake on the other.
Setting MakeSetting(const ShoreLayout& a_rLayout)
{
    constexpr Hour k_Evening = {{0.62f, 0.3f, 0.72f}, {0.92f, 0.56f, 0.22f}, {0.6f, 0.58f, 0.8f}, Rgb(0xF6CCA4)};
    const CKMatrix frame = Place{{}, a_rLayout.m_fToLake}.GetMatrix();
    const CKVector2 vHalf = a_rLayout.m_vHalf;
    const auto getKnot = [=, a_rLayout = a_rLayout](const CKVector3& a_vPoint) -> Land::Knot
    {
        const CKVector3 v = InverseTransformPoint(frame, a_vPoint);
        const f32 bays = 2.2f * GetRoughness(v, 24.0f, 2) * Ease(vHalf.x - 5.0f, vHalf.x + 9.0f, std::abs(v.x));
        const f32 shore = vHalf.y + k_fBeach + 0.0009f * v.x * v.x + bays - v.z; // below 0 in the water
        const f32 inland =
            std::hypot(std::max(std::abs(v.x) - vHalf.x - 9.0f, 0.0f), std::max(-v.z - vHalf.y - 5.0f, 0.0f));
        const f32 rolling = Ease(0.0f, 40.0f, inland) * (7.0f + 5.0f * GetRoughness(v, 25.0f, 2));
        const f32 dry = k_fLevel + rolling * Ease(0.0f, 25.0f, shore) + std::max(GetFarHills(v), -0.5f);
        const f32 height = std::min(dry, std::max(shore * 0.24f, -4.0f));
        const f32 leeway = std::min(vHalf.x + 0.6f - std::abs(v.x), vHalf.y + 0.6f - std::abs(v.z));
        constexpr f32 k_fNoPath = 0.5f; // nobody finds his way there by himself
        const f32 pond = a_rLayout.m_fPond - std::hypot(v.x, v.z - a_rLayout.m_fToPond);
        return {.m_fHeight = height, .m_fLeeway = std::max(leeway, std::min(pond, k_fNoPath))};
    };
    Hour hour = k_Evening;
    hour.m_vToSun = TransformVector(frame, hour.m_vToSun);
    return {Land(getKnot), hour};
}
} // namespace

Shore::Shore(World& a_rWorld, SampleLevel& a_rLevel, ShoreLayout a_Layout)
    : m_Layout(std::move(a_Layout)), m_Frame{{}, m_Layout.m_fToLake}, m_Shop(a_rWorld, a_rLevel, MakeSetting(m_Layout))
{
    AddEventPlaces(a_rWorld, a_rLevel);
    m_Shop.AddEntrants(m_Layout.m_Start);
    AddSand();
    AddLanterns();
    AddCamp();
    AddWaterfront();
    AddStands();
}

HonoursPlace Shore::GetHonoursPlace() const
{
    constexpr f32 k_fFromMiddle = 2.2f; // of a stand, where no lamp is behind them
    const f32 stand = std::ranges::min(m_Layout.m_afStands, {}, [](f32 a_fAlong) { return std::abs(a_fAlong); });
    return {m_rStage.m_Land.Drop(At(stand + k_fFromMiddle, 1.6f - m_Layout.m_vHalf.y))};
}

CKInputIconFxData* Shore::AddButton(GameAction::Id a_eAction, f32 a_fSize) const
{
    CKInputIconFxData* pButton = AddInputIcon(m_Shop.m_rLevel, a_eAction);
    pButton->m_bProjected = true;
    pButton->m_vSize = pButton->m_vFarSize = {a_fSize, a_fSize};
    return pButton;
}

void Shore::PutSlab(const ::Finish& a_rFinish, f32 a_fX, f32 a_fZ, const CKVector3& a_vSize)
{
    Model box;
    box.AddBox(a_rFinish, {0, -0.1f, 0}, a_vSize);
    m_rStage.Put(box, Place{{a_fX, 0, a_fZ}});
}

void Shore::Finish()
{
    AddDusk();
    AddTrees(); // wherever there is room
    m_Shop.Finish();
    m_rStage.m_pSky->SetHidden(m_Layout.m_bSeenFromAbove);
    AddLake(m_Shop.m_rLevel, m_rStage.m_Land, m_Frame, m_rStage.m_Setting.m_Hour.m_vToSun);
    AddEventScripts(m_Shop.m_rWorld, m_Shop.m_rLevel);
    m_Shop.m_Sounds.AddMusic(ComposeFair(), {{}, 500.0f}); // everywhere
}

// The bell has rung before anybody comes.
void Shore::AddDusk()
{
    constexpr f32 k_fGlow = 0.6f; // long strings would become one bright band
    SampleLevel& rLevel = m_Shop.m_rLevel;
    CKHkShowEvening& rEvening = AddEvening(m_Shop, false);
    rEvening.m_fSeconds = 0.0f;
    rEvening.m_ShadeColour = {46, 66, 40, 255}; // who competes has to be seen
    for (CKSphere& rLamp : rEvening.m_aLamps)
        rLamp.radius *= k_fGlow;
    Scripts scripts(rLevel);
    scripts.AddTrigger(scripts.AddDomain()).When(rLevel.m_pGameManager->m_StartEvents).Send(rEvening, k_MsgSwitchOn);
}

void PrepareContest(const Workshop& a_rShop, CKHkVarnithGameBase& a_rContest, u32 a_ui32Event, const CKVector3& a_vEye,
                    const CKVector3& a_vTarget)
{
    constexpr CKVector3 k_vAnywhere = {1000, 1000, 1000};
    SampleLevel& rLevel = a_rShop.m_rLevel;
    rLevel.m_pGameManager->m_Contests.m_apEvents[a_ui32Event] = &a_rContest;
    CKCamera* pBefore =
        CastTo<CKCamera>(AddFixedCamera(rLevel, a_vEye, -k_vAnywhere, k_vAnywhere, 0.0f)->m_apCameras.front());
    CKCamera* pView = a_rContest.m_View.m_pCamera = rLevel.New<CKCamera>();
    for (CKCamera* pCamera : {pBefore, pView})
    {
        pCamera->m_v3Eye = a_vEye;
        pCamera->m_v3TargetPoint = a_vTarget;
        pCamera->m_ui32Flags = CKCamera::k_SmoothEye | CKCamera::k_SmoothTarget;
        pCamera->m_Lens = a_rShop.MakeLens(50.0f);
    }
}

void AddComments(const Workshop& a_rShop, CKHkVarnithGameBase& a_rContest, std::span<const Words> a_aComments)
{
    SampleLevel& rLevel = a_rShop.m_rLevel;
    auto* pLauncher = a_rContest.m_Voice.m_pLauncher = rLevel.New<CKSekensLauncherCpnt>();
    for (const Words& rWords : a_aComments)
        pLauncher->m_apSekens.push_back(rLevel.m_Speech.Add({{{k_Ansa, rWords}}}));
}

void StartFaceToFace(const Workshop& a_rShop, const CKVector3& a_vMiddle, f32 a_fAside)
{
    for (CKGameSpawnPoint* pPlace : a_rShop.m_rLevel.m_pEntry->m_SpawnPoints)
        for (const u32 player : {0, 1})
        {
            const f32 side = player == 0 ? 1.0f : -1.0f;
            static_cast<CKQ4GameSpawnPoint*>(pPlace)->m_aStartBeacons[player] =
                AddBeacon(a_rShop.m_rLevel, a_vMiddle + CKVector3{side * a_fAside, 0, 0}, -90.0f * side);
        }
}

void Shore::Announce(CKEventList& a_rEvents, const Words& a_rWords, const SpeechRules& a_rRules) const
{
    CKSekens* pWords = m_Shop.m_rLevel.m_Speech.Add({{{k_Ansa, a_rWords}}}, a_rRules);
    Scripts scripts(m_Shop.m_rLevel);
    scripts.AddTrigger(scripts.AddDomain()).When(a_rEvents).Send(*pWords, CKSekens::k_MessagePlay);
}

void Shore::Show(ScriptTrigger a_Trigger, const Words& a_rWords, f32 a_fSeconds) const
{
    CKSekens* pWords = m_Shop.m_rLevel.m_Speech.Add({{{k_Silent, a_rWords, a_fSeconds}}}, k_ToTheEnd);
    a_Trigger.Send(*pWords, CKSekens::k_MessagePlay);
}

std::vector<CKEventList*> Shore::WatchArrivals(const CKBox& a_rWhere) const
{
    SampleLevel& rLevel = m_Shop.m_rLevel;
    Scripts scripts(rLevel);
    std::vector<CKEventList*> apArrivals;
    for (const CKHkHeroBase* pHero : rLevel.m_pGameManager->GetHeroGroup()->m_apHeroes)
    {
        CKDetectorEvent& rZone = scripts.AddZone(a_rWhere);
        scripts.WatchOnly(rZone, *pHero->m_pNode);
        apArrivals.push_back(&rZone.m_EnteredEvents);
    }
    return apArrivals;
}

void Shore::AddPrompts(CKHkVarnithGameBase& a_rContest, std::initializer_list<Words> a_aPrompts) const
{
    a_rContest.m_pPrompts = m_Shop.m_rWorld.AddTexts(m_Shop.m_rLevel, a_aPrompts);
}

CKHkShowButton& Shore::ExplainButton(const std::vector<CKEventList*>& a_rapFrom, const Words& a_rHold,
                                     const Words& a_rLetGo) const
{
    constexpr f32 k_fLongest = 60.0f;
    SampleLevel& rLevel = m_Shop.m_rLevel;
    auto& rButton = *rLevel.AddActor<CKHkShowButton>();
    rButton.m_ui32Block = CKSrvInput::k_EventButton;
    rButton.m_apWords = {rLevel.m_Speech.Add({{{k_Silent, a_rHold, k_fLongest}}}),
                         rLevel.m_Speech.Add({{{k_Silent, a_rLetGo, k_fLongest}}})};
    Scripts scripts(rLevel);
    ScriptTrigger trigger = scripts.AddTrigger(scripts.AddDomain());
    for (CKEventList* pFrom : a_rapFrom)
        trigger.When(*pFrom);
    trigger.Send(rButton, k_MsgSwitchOn);
    return rButton;
}

void Shore::AddSand()
{
    m_rStage.m_Ground.AddPatch({.m_Place = m_rStage.m_Land.Drop(m_Frame),
                                .m_vSize = m_Layout.m_vHalf * 2.0f,
                                .m_Tint = Rgb(0xE8CC94),
                                .m_fRounding = 5.0f});
}

std::vector<Place> PutStand(Stage& a_rStage, const Place& a_rPlace, Dice& a_rDice)
{
    constexpr u32 k_ui32Abreast = 7, k_ui32Steps = 3;
    constexpr f32 k_fElbowRoom = 0.95f;
    const Place stand = a_rStage.Put(MakeStand(k_fElbowRoom * (f32(k_ui32Abreast) + 0.6f), k_ui32Steps), a_rPlace);
    std::vector<Place> aPlaces;
    for (u32 step = 0; step < k_ui32Steps; ++step)
        for (u32 i = 0; i < k_ui32Abreast; ++i)
        {
            const f32 x = (f32(i) - f32(k_ui32Abreast - 1) * 0.5f + (step % 2 ? 0.2f : -0.2f)) * k_fElbowRoom;
            const CKVector3 vFeet = k_vStandStep * f32(step) + CKVector3{x, k_vStandStep.y, 0};
            aPlaces.push_back({stand.ToWorld(vFeet), stand.m_fHeading + a_rDice.Spread(25.0f)});
        }
    return aPlaces;
}

void Shore::AddStands()
{
    std::vector<Place> aPlaces;
    for (const f32 along : m_Layout.m_afStands)
        for (const Place& rPlace : PutStand(m_rStage, At(along, -m_Layout.m_vHalf.y - 1.6f), m_Dice))
            aPlaces.push_back(rPlace);
    AddCrowd(m_rStage.m_rLevel, *m_rStage.m_rLevel.m_pSceneRoot, aPlaces,
             m_Layout.m_bCrowdIsFar || m_Layout.m_bSeenFromAbove);
}

// On poles with flags; none hangs where the players are seen from.
void Shore::AddStrings()
{
    constexpr f32 k_fHeight = 4.6f;
    std::vector<CKVector3> avTies;
    const CKVector2 vHalf = m_Layout.m_vHalf + CKVector2{1.0f, 1.0f};
    for (const CKVector2 vCorner : {CKVector2{-1, -1}, {-1, 1}, {-0.33f, 1}, {0.33f, 1}, {1, 1}})
        avTies.push_back(m_rStage
                             .Put(MakeFlagpole(k_fHeight + 0.8f, k_aFeastColours[avTies.size() % 5]),
                                  At(vCorner.x * vHalf.x, vCorner.y * vHalf.y))
                             .ToWorld({0, k_fHeight, 0}));
    for (std::size_t i = 0; i + 1 < avTies.size(); ++i)
        m_rStage.Put(MakeLanternString(avTies[i], avTies[i + 1]));
}

void Shore::AddLanterns()
{
    if (!m_Layout.m_bSeenFromLake)
        AddStrings();
    std::vector<CKVector3> avLamps;
    for (const f32 x : {-14.0f, 0.0f, 14.0f})
    {
        const CKVector3 vHook = PutLamp(m_rStage, At(x, -m_Layout.m_vHalf.y - 0.6f));
        avLamps.push_back(vHook - k_vUpwards * 0.35f);
    }
    AddLampGlow(m_rStage.m_rLevel, *m_rStage.m_rLevel.m_pSceneRoot, avLamps, {255, 196, 104, 255}, 1.5f);
}

// Beyond both ends of the sand.
void Shore::AddCamp()
{
    const f32 end = m_Layout.m_vHalf.x;
    if (!m_Layout.m_bSeenFromAbove)
    {
        const Place hearth = m_rStage.m_Land.Drop(At(-end - 6.0f, -5.0f));
        m_rStage.m_Ground.AddPatch({hearth, {6, 6}, Rgb(0xB89C70), 3});
        m_rStage.Adopt(*AddFire(m_rStage.m_rLevel, *m_rStage.m_rLevel.m_pSceneRoot, hearth.m_vPoint), 0.8f, 0.8f);
        for (const f32 turn : {110.0f, 230.0f})
            m_rStage.Put(MakeBench(), hearth.Around(turn, 2.3f));
    }
    m_rStage.Put(MakeTent(k_Blue), At(-end - 10.0f, -11.0f, 50), 1.15f);
    m_rStage.Put(MakeTent(k_Yellow), At(-end - 4.0f, -14.0f, 15));
    m_rStage.Put(MakeTent(k_Red), At(end + 5.0f, -12.0f, -30), 1.1f);
    m_rStage.Put(MakeTent(k_Green), At(end + 11.0f, -6.0f, -65));
    m_rStage.Put(MakeStall(k_Yellow, m_Dice), At(end + 4.5f, 2.0f, -90));
    m_rStage.Put(MakeStall(k_Red, m_Dice), At(-end - 4.5f, 3.5f, 90));
    for (const f32 side : {-1.0f, 1.0f})
    {
        m_rStage.Put(MakeHaystack(), At(side * (end - 2.5f), 1.8f - m_Layout.m_vHalf.y));
        m_rStage.Put(MakeBarrel(), At(side * (end - 4.4f), 1.1f - m_Layout.m_vHalf.y));
    }
}

void Shore::AddWaterfront()
{
    const f32 beach = m_Layout.m_vHalf.y + k_fBeach;
    Model jetty;
    jetty.Add(MakeJetty(9.0f), Place{m_Frame.ToWorld({-9.0f, k_fLevel - 0.2f, beach - 1.0f}), m_Frame.m_fHeading});
    m_rStage.Put(std::move(jetty));
    for (u32 i = 0; i < 900; ++i) // reeds
    {
        const Place place = m_rStage.m_Land.Drop(
            At(m_Dice.Spread(45.0f), m_Dice.Roll(beach - 3.0f, beach + 6.0f), m_Dice.Spread(90.0f)));
        const CKVector3& v = place.m_vPoint;
        if (std::abs(v.y - Land::k_fWaterLevel) < 0.25f && GetSwell(v.x / 5.0f, v.z / 5.0f) > 0.05f)
            m_rStage.Put(MakeTuft({Stuff::Wheat, Rgb(0x98B050)}, 1.1f, 1.4f), place, m_Dice.Roll(0.7f, 1.2f));
    }
    const f32 out = m_Layout.m_fToPond + m_Layout.m_fPond;
    AddCircler(m_rStage, MakeBoat(k_Red), At(8, 36 + out), 10.0f, 1.2f);
    AddCircler(m_rStage, MakeBoat(k_Yellow), At(-34, 62 + out, 140), 18.0f, 1.5f);
    AddCircler(m_rStage, MakeBalloon(), {m_Frame.ToWorld({-62, 24, 40})}, 14.0f, 0.7f);
}

// A wood behind the stands, thick enough to hide where the land ends.
void Shore::AddTrees()
{
    constexpr u32 k_ui32Near = 150, k_ui32All = 900; // where there is room
    const f32 nearest = m_Layout.m_vHalf.x + 3.0f;
    for (u32 i = 0; i < (m_Layout.m_bSeenFromAbove ? k_ui32Near : k_ui32All); ++i)
    {
        const bool bNear = i < k_ui32Near;
        const f32 turn = m_Dice.Roll(0.0f, 360.0f);
        const f32 distance = m_Dice.Roll(bNear ? nearest : 60.0f, bNear ? nearest + 36.0f : 240.0f);
        const Place local = Place{{}, turn}.At(0, distance, m_Dice.Spread(180.0f));
        const Place place = At(local.m_vPoint.x, local.m_vPoint.z, local.m_fHeading);
        const CKVector3& v = place.m_vPoint;
        const bool bWooded = GetSwell(v.x / 22.0f, v.z / 22.0f) > (bNear ? -0.25f : 0.0f);
        if (!bWooded || local.m_vPoint.z > m_Layout.m_vHalf.y - 6.5f || m_rStage.m_Land.GetLeeway(v) > -3.0f ||
            m_rStage.m_Land.GetHeight(v) < 0.6f)
            continue;
        if (!bNear)
            m_rStage.Put(MakeFarTree(m_Dice), place, m_Dice.Roll(0.7f, 1.3f));
        else if (m_rStage.IsFree(v, 2.5f))
            m_rStage.Put(m_Dice.OneIn(4) ? MakePoplar(m_Dice) : MakeOak(m_Dice.Pick(k_aSummerLeaves), m_Dice, true),
                         place, m_Dice.Roll(0.8f, 1.2f));
    }
}
