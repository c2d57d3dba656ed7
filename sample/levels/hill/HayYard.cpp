// The hay yard on the toll road. What is too high for a jump is reached from a bale, and what is higher still from one
// that a friend has helped to lift. Up there, levers open the doors.

#include "authoring/Scripts.h"
#include "camera/CKCameraSector.h"
#include "engine/CKMessages.h"
#include "game/progress/CKQ4GameModule.h"
#include "levelobjects/CKHkHeroActivator.h"
#include "mechanisms/CKHkDoor.h"
#include "mechanisms/push/CKHkPushStack.h"
#include "sample/levels/DoorScene.h"
#include "sample/levels/hill/Hill.h"
#include "sample/props/Furniture.h"
#include "sample/props/HayBales.h"
#include "sample/props/Layout.h"
#include "sample/props/Ledges.h"
#include "sample/props/Lever.h"
#include "sample/props/PlankDoor.h"
#include "sample/props/Ruins.h"
#include "script/cinematics/CKCinematicScene.h"
#include "script/speech/CKSekens.h"
#include "script/speech/CKSrvSekensor.h"
#include "showcase/CKHkShowHint.h"

#include <array>

namespace
{
constexpr f32 k_fNear = -21.0f, k_fMiddle = -14.5f, k_fFar = -8.5f; // z of its border and of the two walls
constexpr f32 k_fAtLedges = 40.0f, k_fToFence = 3.4f;               // x, and from there
constexpr f32 k_fFrame = 0.5f * k_fPlankDoorWidth + 1.0f;
// Hands reach 4.1 above the ground that somebody jumps from, and 3.3 when he jumps twice in a hurry. From a bale nobody
// has to take care, and who jumps best needs none.
constexpr f32 k_fLow = 3.7f, k_fStep = 1.0f, k_fStair = 2.0f, k_fHigh = 5.7f;
constexpr f32 k_fFirstRow = -17.5f, k_fSecondRow = -12.5f; // along which the bales are pushed
constexpr f32 k_fAtFirstMark = k_fAtLedges - 0.5f, k_fAtSecondMark = k_fAtLedges - 1.5f;
constexpr f32 k_fLedge = k_fAtLedges + 0.5f * k_fToFence, k_fSecond = 0.5f * (k_fMiddle + k_fFar);
constexpr Place k_FirstGate = {{Hill::k_fWay, 0, k_fMiddle}, 180.0f},
                k_SecondGate = {{Hill::k_fWay, 0, k_fFar}, 180.0f};

// A door in a wall across the terrace, which is higher where somebody climbs beside it. Nobody jumps over it, but from
// the ledge he may get onto it: there it is closed up to some height above the yard. The room around the doorway leaves
// the bales their ground.
CKHkDoor& PutWall(Workshop& a_rShop, const Place& a_rGate, f32 a_fRoomAside, f32 a_fBesideLedge, f32 a_fClosed,
                  u32 a_ui32Seed)
{
    constexpr f32 k_fWall = 4.2f, k_fFooting = 1.0f, k_fThick = 1.3f, k_fOutOfReach = 12.0f;
    constexpr f32 k_fLintel = k_fPlankDoorHeight + k_fFooting;
    Dice dice(a_ui32Seed);
    const f32 x = a_rGate.m_vPoint.x, z = a_rGate.m_vPoint.z;
    for (const auto& [from, to, height] : {std::tuple(Hill::k_fInner - 0.5f, x - k_fFrame, k_fWall),
                                           {x + k_fFrame, Hill::k_fOuter - 0.4f, a_fBesideLedge}})
        a_rShop.m_Stage.Put(GiveWay(MakeRampart({from, Hill::k_fYards, z}, {to, Hill::k_fYards, z}, height, dice)));
    for (const auto& [from, to, top] :
         {std::tuple(Hill::k_fInner, x + k_fFrame, k_fOutOfReach), {x + k_fFrame, Hill::k_fOuter, a_fClosed}})
    {
        Model air;
        air.AddSolidBox({0.5f * (from + to), Hill::k_fYards + k_fLintel, z}, {to - from, top - k_fLintel, k_fThick});
        a_rShop.m_Stage.m_aSolids.emplace_back(std::move(air.m_aSolids.front())).m_bGivesWay = true;
    }
    return AddPlankDoor(a_rShop, a_rGate, a_fRoomAside);
}

// Where a bale is needed: as striped as what one climbs to from there.
void PutMark(Stage& a_rStage, f32 a_fX, f32 a_fZ)
{
    constexpr f32 k_fHalf = 0.5f, k_fStraw = 1.5f;
    const Place place = {{a_fX, 0, a_fZ}};
    Model mark;
    for (const f32 side : {-k_fHalf, k_fHalf})
    {
        AddStripes(mark, {-k_fHalf, 0, side}, {k_fHalf, 0, side});
        AddStripes(mark, {side, 0, -k_fHalf}, {side, 0, k_fHalf});
    }
    a_rStage.Put(mark, place);
    a_rStage.m_Ground.AddPatch(
        {.m_Place = place, .m_vSize = {k_fStraw, k_fStraw}, .m_Tint = Rgb(0xE8D088), .m_fRounding = 0.3f});
}

// The yards' view sees the doors from the side: so one hangs before each.
void HangLantern(Stage& a_rStage, f32 a_fWall)
{
    constexpr f32 k_fOver = k_fPlankDoorHeight + 0.5f, k_fBefore = 0.8f;
    const CKVector3 vWall = {Hill::k_fWay + 0.5f * k_fPlankDoorWidth + 0.3f, Hill::k_fYards + k_fOver, a_fWall};
    const CKVector3 vHook = vWall - CKVector3{0, 0, k_fBefore};
    Model lantern;
    lantern.AddBeam(k_Timber, vWall, vHook - CKVector3{0, 0, 0.1f}, 0.1f);
    lantern.Add(MakeLantern(k_Candlelight), Place{vHook});
    a_rStage.Put(std::move(lantern));
}

// Up to the walls, so that nobody falls down between them.
void PutLedges(Stage& a_rStage)
{
    constexpr f32 k_fDeep = 4.7f;
    const auto put = [&](const Model& a_rModel, f32 a_fX, f32 a_fZ) { a_rStage.Put(a_rModel, Place{{a_fX, 0, a_fZ}}); };
    put(MakeLedge({}, {k_fToFence, k_fLow, 3.9f}), k_fLedge, -17.05f);
    // Whoever jumps onto the bale from the way finds a wall behind it, and stays on top.
    constexpr f32 k_fPier = -16.95f, k_fPierDeep = k_fMiddle - k_fPier;
    put(MakeBlock({}, {1.0f, k_fLow - 0.8f, k_fPierDeep}, 0, {k_Masonry, k_Masonry}), k_fAtLedges - 0.5f,
        k_fPier + 0.5f * k_fPierDeep);
    // Beside the tall bale's place one gets up by a stair, with one jump at a time. It leaves room on both sides for
    // whoever helps to lift, and is of boards: from above, stone before stone looks like one wall. Behind the bale
    // there is a wall again.
    constexpr f32 k_fBaleDeep = 1.9f, k_fStairDeep = 0.5f * (k_fDeep - k_fBaleDeep), k_fWallDeep = 0.7f;
    put(MakeBlock({}, {1.0f, k_fHigh - 0.8f, k_fWallDeep}, 0, {k_Masonry, k_Masonry}), k_fAtLedges - 0.5f,
        k_fSecond - 0.5f * (k_fDeep - k_fWallDeep));
    f32 z = k_fSecond - 0.5f * k_fDeep;
    for (const auto& [wide, deep, height] :
         {std::tuple(1.0f, k_fBaleDeep, k_fStep), {1.0f, k_fStairDeep, k_fStair}, {2.6f, k_fStairDeep, k_fStep}})
    {
        put(MakeBlock({}, {wide, height, deep}, 0, k_Boards), k_fAtLedges - 0.5f * wide, z + 0.5f * deep);
        z += deep;
    }
    put(MakeLedge({}, {k_fToFence, k_fHigh, k_fDeep}), k_fLedge, k_fSecond);
}

// Two yards one behind the other. Each has a door, a lever that opens it, and a bale to get up there.
class HayYards
{
public:
    HayYards(Workshop& a_rShop, HayBales& a_rBales);

    void TellOfBale();
    void TellOfTallBale();
    void TellWhereToStand();
    void AddViews();
    void TellHowToClimb();
    void OpenDoors();

private:
    CKHkHeroActivator& AddYardLever(const CKVector3& a_vPlace, const Words& a_raWords, f32 a_fSize = 1.0f) const
    {
        return AddLever(m_rShop, {a_vPlace + k_vUpwards * Hill::k_fYards, 180.0f}, a_raWords, a_fSize);
    }
    CKDetectorEvent& AddZone(f32 a_fFrom, f32 a_fTo);
    CKDetectorEvent& AddBaleZone(u32 a_ui32Yard, f32 a_fLow, f32 a_fHigh, f32 a_fFromX);

    Workshop& m_rShop;
    SampleLevel& m_rLevel = m_rShop.m_rLevel;
    Scripts m_Scripts{m_rLevel};
    std::array<CKHkDoor*, 2> m_apDoors; // by yard, like what follows
    std::array<CKHkHeroActivator*, 2> m_apLevers;
    std::array<CKHkPushStack*, 2> m_apBales;
    std::array<CKDetectorEvent*, 2> m_apStands = {}; // it is where one climbs from it
    std::array<CKTimeCounter*, 2> m_apPatience = {}; // with whoever doesn't climb it then
    CKQ4GameModule& m_rTask;
    CKTriggerDomain& m_rAlways = m_Scripts.AddDomain();
    CKTriggerDomain& m_rToDo;
};

HayYards::HayYards(Workshop& a_rShop, HayBales& a_rBales)
    : m_rShop(a_rShop)
    , m_apDoors{&PutWall(a_rShop, k_FirstGate, -1.0f, 7.2f, 12.0f, 111),
                &PutWall(a_rShop, k_SecondGate, -2.0f, 5.3f, 5.3f, 112)}
    , m_rTask(*a_rShop.m_rWorld.AddTask(a_rShop.m_rLevel, "castle hill loft"))
    , m_rToDo(m_Scripts.AddDomain(*a_rShop.m_rLevel.m_pGameStructure, m_rTask))
{
    constexpr u32 k_ui32Enabled = 1;
    constexpr f32 k_fSeenFromBelow = 1.4f; // and in reach of whoever has just climbed up
    const Words open = {u"#$3# Open the door", u"#$3# Ouvrir la porte"};
    const Words home = {u"#$3# Put the bales back", u"#$3# Ranger les bottes"};
    Stage& rStage = a_rShop.m_Stage;
    for (const f32 wall : {k_fMiddle, k_fFar})
        HangLantern(rStage, wall);
    PutLedges(rStage);
    m_apLevers = {&AddYardLever({42.0f, k_fLow, -16.4f}, open, k_fSeenFromBelow),
                  &AddYardLever({42.0f, k_fHigh, -11.0f}, open, k_fSeenFromBelow)};
    // So far before the stripes that the yard's view sees these behind them.
    m_apBales = {&a_rBales.Add(Place{{34.5f, Hill::k_fYards, k_fFirstRow}}),
                 &a_rBales.AddTall(Place{{33.5f, Hill::k_fYards, k_fSecondRow}})};
    PutMark(rStage, k_fAtFirstMark, k_fFirstRow);
    PutMark(rStage, k_fAtSecondMark, k_fSecondRow);
    // Where nobody stands who wants to take hold of a bale: both are done with the same key.
    for (const CKVector3& v : {CKVector3{30.2f, 0, -19.6f}, {30.2f, 0, -9.7f}})
        a_rBales.BringHome(AddYardLever(v, home), m_apBales);
    for (CKHkDoor* pDoor : m_apDoors)
        m_rTask.m_aChanges.push_back({pDoor, k_ui32Enabled, 0, 1});
    for (CKHkHeroActivator* pLever : m_apLevers)
        EndWith(m_rTask, *pLever);
    a_rShop.m_aWhenBuilt.push_back(
        [&rStage]
        {
            for (const auto& [from, to] : {std::pair(k_fNear, k_fMiddle - 0.5f), {k_fMiddle + 0.5f, k_fFar - 0.5f}})
                AddPushField(rStage, {{Hill::k_fOuter - Hill::k_fMargin, Hill::k_fYards, to},
                                      {Hill::k_fInner + Hill::k_fMargin, Hill::k_fYards, from}});
        });
}

CKDetectorEvent& HayYards::AddZone(f32 a_fFrom, f32 a_fTo)
{
    return m_Scripts.AddZone(
        CKBox{{Hill::k_fOuter, Hill::k_fYards + 2.0f, a_fTo}, {Hill::k_fInner, Hill::k_fYards - 1.0f, a_fFrom}});
}

CKDetectorEvent& HayYards::AddBaleZone(u32 a_ui32Yard, f32 a_fLow, f32 a_fHigh, f32 a_fFromX)
{
    const CKHkPushStack& rBale = *m_apBales[a_ui32Yard];
    const CKVector3 vHome = rBale.m_v3HomePosition;
    CKDetectorEvent& rZone = m_Scripts.AddZone(CKBox{{k_fAtLedges, Hill::k_fYards + a_fHigh, vHome.z + 0.4f},
                                                     {a_fFromX - 0.4f, Hill::k_fYards + a_fLow, vHome.z - 0.4f}});
    m_Scripts.WatchOnly(rZone, *rBale.m_pNode);
    return rZone;
}

// Each word is said while it is true: where the bale stands decides.
void HayYards::TellOfBale()
{
    CKDetectorEvent &rIsIn = AddZone(k_fNear, k_fMiddle - 0.8f), &rStands = AddBaleZone(0, -0.4f, 0.4f, k_fAtFirstMark);
    CKTimeCounter& rToPush = AddYardHint(
        m_rShop, m_rToDo, rIsIn.m_EnteredEvents, *m_apDoors[0],
        {u"The lever is up there! Run against the bale, hold #$3#,\\nand it goes wherever you run: onto the stripes!",
         u"Le levier est là-haut ! Cours contre la botte, tiens #$3#,\\net elle te suit partout : sur les rayures !"},
        &rStands, false);
    m_Scripts.AddTrigger(m_rToDo)
        .When(m_apBales[0]->m_aEvents[CKHkPushStack::k_MoveEvent]) // they are at it
        .Send(rToPush, CKCounterBase::k_MsgRunReset);
    m_apStands[0] = &rStands;
    m_apPatience[0] = &AddYardHint(m_rShop, m_rToDo, rStands.m_EnteredEvents, *m_apDoors[0],
                                   {u"Now onto the bale!\\nFrom there your hands reach the striped edge.",
                                    u"Maintenant, monte sur la botte !\\nDe là, on atteint le bord rayé."},
                                   &rStands);

    // Whoever has been there needs no word of the way.
    CKQ4GameModule& rFound = *m_rShop.m_rWorld.AddTask(m_rLevel, "castle hill yard");
    m_Scripts.AddTrigger(m_Scripts.AddDomain(*m_rLevel.m_pGameStructure, rFound))
        .When(rIsIn.m_EnteredEvents)
        .Send(rFound, CKGameModule::k_SetDone, true);
}

void HayYards::TellOfTallBale()
{
    CKDetectorEvent& rAllAreOver = AddZone(k_fMiddle + 0.8f, k_fFar); // only then one sees that bale
    rAllAreOver.m_ui32Flags |= CKDetectorBase::k_NeedsAll;
    CKDetectorEvent &rStands = AddBaleZone(1, -0.4f, k_fStep + 0.4f, k_fAtSecondMark),
                    &rIsUp = AddBaleZone(1, k_fStep - 0.4f, k_fStep + 0.4f, k_fAtSecondMark + 1.0f);
    CKTimeCounter& rToPush =
        AddYardHint(m_rShop, m_rToDo, rAllAreOver.m_EnteredEvents, *m_apDoors[1],
                    {u"Higher still! Push the tall bale over the stripes,\\nthen lift it onto the step: we'll help.",
                     u"Encore plus haut ! Poussons la grande botte\\nsur les rayures, puis levons-la à deux."},
                    &rStands, false);
    m_Scripts.AddTrigger(m_rToDo)
        .When(m_apBales[1]->m_aEvents[CKHkPushStack::k_MoveEvent])
        .Send(rToPush, CKCounterBase::k_MsgRunReset);
    AddYardHint(
        m_rShop, m_rToDo, rStands.m_EnteredEvents, *m_apDoors[1],
        {u"It takes two! Hold on to it, then tap #$3# fast\\nand keep tapping: with a friend's help, up it goes.",
         u"À deux ! Tiens-la, puis tape vite #$3#\\nsans t'arrêter : avec l'aide d'un ami, elle monte."},
        &rIsUp, false);
    m_apStands[1] = &rIsUp;
    m_apPatience[1] =
        &AddYardHint(m_rShop, m_rToDo, rIsUp.m_EnteredEvents, *m_apDoors[1],
                     {u"Now up the steps beside it, and onto the bale!\\nFrom there your hands reach the striped edge.",
                      u"Maintenant, par les marches, monte sur la botte !\\nDe là, on atteint le bord rayé."},
                     &rIsUp);
}

// Whoever runs against a bale's corner slips past, until he has pushed it once.
void HayYards::TellWhereToStand()
{
    constexpr f32 k_fNearBale = 1.9f;
    CKLocText* pText = m_rShop.m_rWorld.AddText({u"Run against the bale", u"Cours contre la botte"});
    for (CKHkPushStack* pBale : m_apBales)
    {
        auto& rHint = *m_rLevel.AddActor<CKHkShowHint>();
        rHint.m_Where = {pBale->m_v3HomePosition, k_fNearBale};
        rHint.m_pText = pText;
        m_Scripts.AddTrigger(m_rAlways).When(pBale->m_aEvents[CKHkPushStack::k_MoveEvent]).Send(rHint, k_MsgSwitchOff);
    }
}

// Into the first yard as one comes along the way. In the second one, whoever climbs has the ledge right before him.
void HayYards::AddViews()
{
    CKCameraSector* const apViews[] = {
        &AddHillYardView(m_rShop, k_fNear - 0.5f, k_fMiddle, {35.4f, 7.2f, -28.0f}, {35.4f, 0.5f, -17.0f}),
        &AddHillYardView(m_rShop, k_fMiddle, k_fFar, {28.2f, 6.6f, k_fSecond}, {38.0f, 1.3f, k_fSecond})};
    CKDetectorEvent& rIsInYards = m_Scripts.AddZone(CKBox{{Hill::k_fOuter, Hill::k_fYards + k_fHigh + 3.0f, k_fFar},
                                                          {Hill::k_fInner, Hill::k_fYards - 1.0f, k_fNear}});
    for (CKCameraSector* pView : apViews) // one sees the last door open, too
        ShowUntilDone(m_rShop, *pView, m_rTask).If(rIsInYards, CKDetectorEvent::k_ui32IsOccupied, false);
}

// Whoever stands on a bale that is where it is needed.
void HayYards::TellHowToClimb()
{
    constexpr CKVector3 k_vHalf = {1.0f, 0.4f, 0.5f};
    CKSekens* pHowTo = m_rLevel.m_Speech.Add({{{k_Orla,
                                                {u"Jump with #$2#, and again when you are at the top:\\n"
                                                 u"your hands catch the striped edge.",
                                                 u"Saute avec #$2#, et encore une fois tout en haut :\\n"
                                                 u"tes mains attrapent le bord rayé."}}}},
                                             {.m_fCoolDown = 25.0f});
    const std::pair<f32, f32> aTops[] = {{1.0f, k_fFirstRow}, {k_fStep + 2.0f, k_fSecondRow}};
    for (u32 yard = 0; yard < std::size(aTops); ++yard)
    {
        const auto [height, z] = aTops[yard];
        const CKVector3 vTop = {k_fAtLedges - 0.5f, Hill::k_fYards + height + 0.3f, z};
        m_Scripts.AddTrigger(m_rToDo)
            .When(m_Scripts.AddZone(CKBox{vTop + k_vHalf, vTop - k_vHalf}).m_EnteredEvents)
            .If(*m_apDoors[yard], CKHkDoor::k_ui32IsClosed)
            .If(*m_apStands[yard], CKDetectorEvent::k_ui32IsOccupied)
            .Send(*m_apPatience[yard], CKCounterBase::k_MsgRunReset) // he needs no word of the bale any more
            .Send(*m_rLevel.GetService<CKSrvSekensor>(), CKSrvSekensor::k_MessageStop)
            .Send(*pHowTo, CKSekens::k_MessagePlay);
    }
}

// Whoever has got over a wall lets his friends in as well.
void HayYards::OpenDoors()
{
    const std::pair<Place, CKVector2> aScenes[] = {{k_FirstGate, {1.2f, 5.0f}}, {k_SecondGate, {0.6f, 4.4f}}};
    CKDetectorEvent* const apBeyond[] = {&AddZone(k_fMiddle + 0.8f, k_fFar - 0.8f),
                                         &AddZone(k_fFar + 0.8f, k_fFar + 3.0f)};
    for (u32 yard = 0; yard < std::size(aScenes); ++yard)
    {
        CKHkDoor& rDoor = *m_apDoors[yard];
        CKHkHeroActivator& rLever = *m_apLevers[yard];
        const auto& [gate, vEye] = aScenes[yard];
        m_Scripts.AddTrigger(m_rAlways)
            .When(rLever.m_ActivateEvents)
            .Send(AddDoorScene(m_rShop, rDoor, gate, vEye, true), CKCinematicScene::k_MessageStart)
            .Send(rLever, k_MsgSwitchOff);
        m_Scripts.AddTrigger(m_rAlways)
            .When(apBeyond[yard]->m_EnteredEvents)
            .Send(rDoor, CKHkDoor::k_MsgOpen)
            .Send(rLever, k_MsgSwitchOff);
    }
    m_Scripts.AddTrigger(m_rAlways).When(m_apDoors[1]->m_evOpened).Send(m_rTask, CKGameModule::k_SetDone, true);
}
} // namespace

void AddHayYard(Workshop& a_rShop, HayBales& a_rBales)
{
    HayYards yards(a_rShop, a_rBales);
    yards.TellOfBale();
    yards.TellOfTallBale();
    yards.TellWhereToStand();
    yards.AddViews();
    yards.TellHowToClimb();
    yards.OpenDoors();
}
