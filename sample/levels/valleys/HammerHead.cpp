// The hammer's head: on the mill's gallery. One gets there from wall to wall beside the granary, over its roof, and by
// a ferry behind the mill. Whoever falls off that lands on a shed, from which the roof can be caught.

#include "authoring/Cameras.h"
#include "authoring/Scripts.h"
#include "authoring/stage/Solids.h"
#include "camera/CKCameraSector.h"
#include "camera/CKCameraTrackBase.h"
#include "engine/CKMessages.h"
#include "mechanisms/CKHkPlatform.h"
#include "render/CSGRootNode.h"
#include "sample/levels/valleys/Mill.h"
#include "sample/levels/valleys/Story.h"
#include "sample/levels/valleys/Valleys.h"
#include "sample/props/Buildings.h"
#include "sample/props/Ferry.h"
#include "sample/props/Furniture.h"
#include "sample/props/Hammer.h"
#include "sample/props/Layout.h"
#include "sample/props/Ledges.h"
#include "showcase/CKHkShowMover.h"
#include "world/CCollisionMeshBase.h"

namespace
{
// From above, with the mill in the middle: its front is at z > 0, and the granary at x > 0.
struct Area
{
    CKVector3 GetFoot(f32 a_fHeight = 0.0f) const
    {
        return {0.5f * (m_fLeft + m_fRight), a_fHeight, 0.5f * (m_fBack + m_fFront)};
    }
    CKVector3 GetSize(f32 a_fHeight) const { return {m_fRight - m_fLeft, a_fHeight, m_fFront - m_fBack}; }

    f32 m_fLeft, m_fRight, m_fBack, m_fFront;
};

constexpr u16 k_ui16Ledge = CCollisionMeshBase::k_MarkedLedge;
constexpr f32 k_fTop = k_fMillGallery, k_fBack = -2.2f, k_fFront = 1.6f;
constexpr f32 k_fShaftLeft = 7.95f, k_fShaftRight = 10.05f, k_fSetBack = 0.12f; // of each wall behind the one below
constexpr Area k_Granary = {2.45f, k_fShaftLeft - 2.0f * k_fSetBack, k_fBack, k_fFront};
constexpr f32 k_fDockInner = 3.4f, k_fDockOuter = 6.4f, k_fDockBack = -6.4f;
constexpr f32 k_fBoard = 2.3f, k_fLane = -3.8f; // there is room beside it to catch the roof
constexpr f32 k_fAtTower = 1.5f;                // floors reach into its round wall, or somebody would fall between them

class MillClimb
{
public:
    explicit MillClimb(Workshop& a_rShop) : m_rShop(a_rShop) {}

    void AddGranary();
    void AddShaft();
    void AddViews();
    void AddGallery();
    void AddShed();
    void AddRailings();

private:
    void AddHatch(const CKVector3& a_vFrom, const CKVector3& a_vTo);
    // For whoever is in a box that stands askew to the mill: these are its corners farthest to the left and right.
    struct View
    {
        CKVector3 m_vEye;
        CKVector3 m_vTarget;
        CKVector3 m_vLeft;
        CKVector3 m_vRight;
        f32 m_fBlendTime;
        u8 m_ui8Priority = 0;
    };

    void AddView(const View& a_rView);
    void Put(const Model& a_rModel) { m_rShop.m_Stage.Put(a_rModel, m_Mill); }

    Workshop& m_rShop;

public:
    const Place m_Mill = m_rShop.m_Stage.m_Land.Drop(GetMill());
};

// Boards on posts, without walls below.
Model MakeDeck(const Area& a_rArea, u16 a_ui16Surface)
{
    constexpr f32 k_fThickness = 0.25f, k_fInset = 0.2f;
    const f32 foot = k_fTop - k_fThickness;
    Model deck;
    deck.AddPlatform(a_rArea.GetFoot(foot), a_rArea.GetSize(k_fThickness), a_ui16Surface);
    deck.AddBox(k_Planks, a_rArea.GetFoot(k_fTop - 0.12f), a_rArea.GetSize(0.12f));
    for (const f32 x : {a_rArea.m_fLeft + k_fInset, a_rArea.m_fRight - k_fInset})
    {
        deck.AddBeam(k_Timber, {x, foot, a_rArea.m_fBack}, {x, foot, a_rArea.m_fFront}, 0.2f);
        for (const f32 z : {a_rArea.m_fBack + k_fInset, a_rArea.m_fFront - k_fInset})
            deck.AddBeam(k_Timber, {x, -0.4f, z}, {x, foot, z}, 0.2f);
    }
    return deck;
}

// Its roof is boarded, and leads on to the gallery behind the mill.
void MillClimb::AddGranary()
{
    Model granary;
    granary.Add(MakeGranary({k_Granary.m_fRight - k_Granary.m_fLeft, k_fFront - k_fBack}), Place{k_Granary.GetFoot()});
    const f32 afPieces[] = {k_fAtTower, k_fDockInner, k_fDockOuter, k_Granary.m_fRight};
    for (std::size_t i = 1; i < std::size(afPieces); ++i) // the dock's edge is one of them, and no wall parts them
    {
        const Area piece = {afPieces[i - 1], afPieces[i], k_fBack, k_fFront};
        granary.AddPlatform(piece.GetFoot(), piece.GetSize(k_fTop), k_ui16Ledge);
    }
    constexpr Area k_Roof = {k_fAtTower, k_Granary.m_fRight, k_fBack, k_fFront};
    granary.AddBox(k_Planks, k_Roof.GetFoot(k_fTop - 0.14f), k_Roof.GetSize(0.14f));
    const auto addStripes = [&](f32 a_fX, f32 a_fZ, f32 a_fToX, f32 a_fToZ) {
        AddStripes(granary, {a_fX, k_fTop - 0.07f, a_fZ}, {a_fToX, k_fTop - 0.07f, a_fToZ});
    };
    addStripes(k_Granary.m_fRight, k_fBack, k_Granary.m_fRight, k_fFront);
    granary.Add(MakeDeck({k_fDockInner, k_fDockOuter, k_fDockBack, k_fBack}, k_ui16Ledge), Place());
    addStripes(k_fDockInner, k_fDockBack, k_fDockInner, k_fBack);
    constexpr Area k_BelowDock = {k_fDockInner - 0.1f, k_fDockOuter + 0.1f, k_fBack, k_fBack + 0.3f};
    granary.AddSolidBox(k_BelowDock.GetFoot(), k_BelowDock.GetSize(k_fTop - 0.3f)); // the roof has no wall there
    Put(granary);
}

// Each edge is higher than the one across, and only to be reached from there. They run on into the back wall and the
// posts, or whoever moves along them would turn the corner and hang outside.
void MillClimb::AddShaft()
{
    constexpr f32 k_fLowest = 2.4f, k_fRise = 0.65f, k_fDepth = 0.32f, k_fPost = 0.45f, k_fPostDepth = 0.7f;
    constexpr f32 k_fSillFront = k_fFront - 0.3f, k_fProud = 0.07f; // of the posts, before the walls beside them
    const auto putSill = [&](f32 a_fFace, f32 a_fSide, f32 a_fHeight)
    {
        const f32 inner = a_fFace + a_fSide * k_fDepth;
        const Area sill = {std::min(a_fFace, inner), std::max(a_fFace, inner), k_fBack, k_fSillFront};
        Put(MakeLedge(sill.GetFoot(), sill.GetSize(a_fHeight), {k_Planks, k_Planks}));
    };
    putSill(k_fShaftLeft, -1.0f, k_fLowest);
    putSill(k_fShaftRight, 1.0f, k_fLowest + k_fRise);
    putSill(k_fShaftLeft - k_fSetBack, -1.0f, k_fLowest + 2.0f * k_fRise);
    // From a box, one catches the right one as well.
    constexpr f32 k_fBox = 0.7f;
    Put(MakeBlock({k_fShaftRight - 0.5f * k_fBox, 0, 0.2f}, {k_fBox, k_fRise, 1.5f}, 0, {k_Planks, k_Planks}));

    const Area loft = {k_fShaftRight + k_fSetBack, 12.6f, k_fBack, k_fFront};
    const f32 height = k_fLowest + 3.0f * k_fRise;
    Model tower = MakeLedge(loft.GetFoot(), loft.GetSize(height), {k_Planks, k_Planks});
    for (const f32 x : {loft.m_fLeft + 0.1f, loft.m_fRight - 0.05f})
        tower.AddBeam(k_Timber, {x, -0.3f, k_fFront + 0.03f}, {x, height - 0.1f, k_fFront + 0.03f}, 0.22f);
    for (const f32 low : {0.3f, 2.3f})
    {
        tower.AddBeam(k_Timber, {loft.m_fLeft, low, k_fFront + 0.03f}, {loft.m_fRight, low, k_fFront + 0.03f}, 0.16f);
        tower.AddBeam(k_Timber, {loft.m_fLeft + 0.1f, low, k_fFront + 0.02f},
                      {loft.m_fRight - 0.1f, low + 1.9f, k_fFront + 0.02f}, 0.12f);
    }
    Put(tower);

    // Nobody gets in by another way.
    Model frame;
    const Area back = {k_fShaftLeft - 0.5f, k_fShaftRight + 0.5f, k_fBack, k_fBack + 0.5f};
    frame.AddBox(k_Planks, back.GetFoot(-0.3f), back.GetSize(k_fTop + 0.7f));
    frame.AddSolidBox(back.GetFoot(), back.GetSize(k_fTop + 0.4f));
    for (const f32 side : {-1.0f, 1.0f})
    {
        const f32 middle = 0.5f * (k_fShaftLeft + k_fShaftRight);
        const CKVector3 vFoot = {middle + side * 0.5f * (k_fGranaryGateWidth + k_fPost), 0,
                                 k_fFront - 0.5f * k_fPostDepth};
        frame.AddBox(k_Timber, vFoot + CKVector3{0, -0.3f, k_fProud}, {k_fPost, k_fTop + 0.3f, k_fPostDepth});
        frame.AddSolidBox(vFoot, {k_fPost, k_fTop, k_fPostDepth});
    }
    Put(frame);
    m_rShop.m_Stage.m_Ground.AddPatch({m_Mill.At(9.0f, 0.2f), {3.0f, 6.5f}, Rgb(0xE0BC70), 1.0f});
}

void MillClimb::AddView(const View& a_rView)
{
    CKCameraSector& rSector =
        *AddFixedCamera(m_rShop.m_rLevel, m_Mill.ToWorld(a_rView.m_vEye), m_Mill.ToWorld(a_rView.m_vLeft),
                        m_Mill.ToWorld(a_rView.m_vRight), a_rView.m_fBlendTime);
    rSector.m_ui8Priority = a_rView.m_ui8Priority;
    CKCameraTrackBase& rCamera = *rSector.m_apCameras.front();
    rCamera.m_ui32Flags = CKCameraTrackBase::k_KeepsTarget;
    rCamera.m_v3TargetPoint = m_Mill.ToWorld(a_rView.m_vTarget);
    rCamera.m_Lens = m_rShop.MakeLens(53.0f);
}

// In each one, the stick leads on when it is pushed ahead or to the next wall, and all keep clear of the sails.
void MillClimb::AddViews()
{
    constexpr f32 k_fHigh = k_fTop + 5.0f;
    // From the front, where one sees both walls. It stands still from the gate to the roof, so that nothing turns under
    // whoever jumps, and so high that from every edge the stick leads to the other wall, and not along this one. As
    // long as one of two friends is in there, it shows the other one on the roof as well.
    const View shaft = {
        {9.0f, 7.0f, 10.8f}, {9.0f, 2.9f, 0}, {5.3f, -1.0f, 0.4f}, {12.7f, k_fTop + 2.5f, 0.4f}, 1.2f, 1};
    View inShaft = shaft;
    inShaft.m_vRight.y = k_fTop - 0.3f;
    inShaft.m_ui8Priority = 3;
    AddView(shaft);
    AddView(inShaft);
    // From behind, over the roof, the board and the gallery: nothing turns while one is up there, nor for whoever has
    // fallen onto the shed. It leaves out the shaft, or it would turn back and forth while a friend still climbs.
    const View roof = {{11.0f, 12.0f, -12.5f},
                       {1.2f, k_fTop, -1.4f},
                       {-11.0f, k_fTop - 0.3f, -2.5f},
                       {10.2f, k_fHigh, -0.4f},
                       1.6f,
                       2};
    View shed = roof;
    shed.m_vLeft = {-9.0f, k_fTop - 2.4f, -5.0f};
    shed.m_vRight = {9.0f, k_fHigh, -5.0f};
    AddView(roof);
    AddView(shed);
    // Nearer and from the same side, for whoever takes the hammer's head: his keys go on meaning the same.
    AddView({{3.9f, k_fTop + 6.0f, -9.6f},
             {-4.4f, k_fTop, -0.4f},
             {-11.2f, k_fTop - 0.3f, 0.4f},
             {0.0f, k_fHigh, 0.4f},
             1.4f,
             4});
}

// On the mill's other side. Nobody catches its edges from below.
void MillClimb::AddGallery()
{
    Model gallery = MakeDeck({-k_fDockOuter, -k_fDockInner, k_fDockBack, k_fBack}, 0);
    gallery.Add(MakeDeck({-k_fDockOuter, -k_fDockInner, k_fBack, k_fFront}, 0), Place());
    gallery.Add(MakeDeck({-k_fDockInner, -k_fAtTower, k_fBack, k_fFront}, 0), Place());
    Put(GiveWay(std::move(gallery))); // or it would hide whoever has leapt off it
    constexpr f32 k_fHalt = k_fDockInner - 0.5f * k_fBoard - 0.05f;
    // Its posts stand behind it as one sees it from the roof.
    AddFerry(m_rShop.m_Stage, m_Mill, {-k_fHalt, k_fTop, k_fLane}, {k_fHalt, k_fTop, k_fLane}, k_fBoard).m_pSounds =
        m_rShop.m_Sounds.AddPlatform();
}

void MillClimb::AddShed()
{
    constexpr Area k_Shed = {-4.4f, 4.4f, -7.0f, k_fBack};
    constexpr f32 k_fHeight = 2.95f; // nobody gets onto it from the ground, and one can jump below the ferry
    Model shed = MakeBlock(k_Shed.GetFoot(), k_Shed.GetSize(k_fHeight), 0, {k_Planks, k_Straw});
    for (f32 x = k_Shed.m_fLeft; x < k_Shed.m_fRight + 0.1f; x += 2.2f)
        shed.AddBeam(k_Timber, {x, -0.3f, k_Shed.m_fBack - 0.03f}, {x, k_fHeight, k_Shed.m_fBack - 0.03f}, 0.2f);
    for (const f32 z : {k_Shed.m_fBack, k_Shed.m_fFront})
        shed.AddBeam(k_Straw, {k_Shed.m_fLeft - 0.2f, k_fHeight - 0.12f, z},
                     {k_Shed.m_fRight + 0.2f, k_fHeight - 0.12f, z}, 0.34f);
    // Between its roof and the gallery, before the gap beside the tower.
    constexpr Area k_Wall = {k_Shed.m_fLeft, -k_fAtTower, k_fBack, k_fBack + 0.2f};
    shed.AddBox(k_Planks, k_Wall.GetFoot(), k_Wall.GetSize(k_fTop - 0.2f));
    shed.AddSolidBox(k_Wall.GetFoot(), k_Wall.GetSize(k_fTop - 0.2f));
    Put(shed);
}

// Rails that sink while somebody is on the shed below, until he has climbed up there.
void MillClimb::AddHatch(const CKVector3& a_vFrom, const CKVector3& a_vTo)
{
    constexpr f32 k_fRail = 0.86f, k_fReach = 1.9f, k_fMoment = 0.8f;
    SampleLevel& rLevel = m_rShop.m_rLevel;
    const CKVector3 vMiddle = (a_vFrom + a_vTo) * 0.5f, vHalf = (a_vTo - a_vFrom) * 0.5f;
    Model rails, wall, placed;
    for (const f32 height : {0.42f, k_fRail})
        rails.AddBeam(k_Planks, k_vUpwards * height - vHalf, k_vUpwards * height + vHalf, 0.085f);
    wall.AddSolidBox(vMiddle, {0.2f, k_fRail, 2.0f * std::abs(vHalf.z)});
    placed.Add(wall, m_Mill);
    auto* pHatch = rLevel.AddActor<CKHkShowMover>();
    pHatch->m_pNode = m_rShop.m_Stage.AddMovable(std::move(rails), *rLevel.m_pSceneRoot,
                                                 {m_Mill.ToWorld(vMiddle), m_Mill.m_fHeading});
    pHatch->m_vWay = k_vUpwards * (-k_fRail - 0.05f);
    pHatch->m_fSeconds = 0.3f;
    pHatch->m_pBarrier = AddBarrier(rLevel, placed.m_aSolids.front());

    Scripts scripts(rLevel);
    CKDetectorEvent& rBelow = scripts.AddZone(CKSphere{m_Mill.ToWorld(vMiddle - CKVector3{1.6f, 1.4f, 0}), k_fReach});
    CKTimeCounter& rMoment = scripts.AddTimer(k_fMoment);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    scripts.AddTrigger(rDomain)
        .When(rBelow.m_EnteredEvents)
        .Send(*pHatch, k_MsgSwitchOn)
        .Send(rMoment, CKCounterBase::k_MsgStopReset);
    scripts.AddTrigger(rDomain).When(rBelow.m_ExitedEvents).Send(rMoment, CKCounterBase::k_MsgRunReset);
    scripts.AddTrigger(rDomain).When(rMoment.m_PeriodEvents).Send(*pHatch, k_MsgSwitchOff);
}

// Wherever a step aside would cost the whole way up. Past the hammer's head, one leaps down into the straw.
void MillClimb::AddRailings()
{
    constexpr f32 k_fInset = 0.12f, k_fLongestField = 2.2f, k_fWayDown = -3.7f, k_fHeapSize = 2.6f;
    constexpr f32 k_fLeft = -k_fDockOuter + k_fInset, k_fRight = k_fDockOuter - k_fInset;
    constexpr f32 k_fRear = k_fDockBack + k_fInset, k_fFore = k_fFront - k_fInset;
    const auto putRailing = [&](std::initializer_list<CKVector2> a_avCorners)
    {
        const auto getPoint = [](const CKVector2& a_v) { return CKVector3{a_v.x, k_fTop, a_v.y}; };
        CKVector3 vPost = getPoint(*a_avCorners.begin());
        for (const CKVector2* p = a_avCorners.begin() + 1; p != a_avCorners.end(); ++p)
        {
            const CKVector3 vFrom = getPoint(p[-1]), vTo = getPoint(*p);
            const f32 fields = std::ceil(DistanceXZ(vFrom, vTo) / k_fLongestField);
            for (f32 field = 1.0f; field <= fields; ++field)
            {
                const CKVector3 vNext = MixVector3(vFrom, vTo, field / fields);
                Put(MakeFence(std::exchange(vPost, vNext), vNext));
            }
        }
        Put(MakeFence(vPost, vPost));
    };
    putRailing({{k_Granary.m_fLeft, k_fFore}, {k_Granary.m_fRight - k_fInset, k_fFore}});
    putRailing({{k_Granary.m_fRight - k_fInset, k_fBack + k_fInset},
                {k_fRight, k_fBack + k_fInset},
                {k_fRight, k_fRear},
                {k_fDockInner + k_fInset, k_fRear}});
    // Towards the board, there is one opening on either side. Whoever has missed it climbs up beside it.
    constexpr f32 k_fEdge = k_fDockInner + k_fInset, k_fHalfLane = 0.5f * k_fBoard;
    for (const f32 side : {-1.0f, 1.0f})
        putRailing({{side * k_fAtTower, k_fBack + k_fInset},
                    {side * k_fEdge, k_fBack + k_fInset},
                    {side * k_fEdge, k_fLane + k_fHalfLane}});
    putRailing({{-k_fEdge, k_fLane - k_fHalfLane}, {-k_fEdge, k_fRear}, {k_fLeft, k_fRear}, {k_fLeft, k_fFore}});
    AddHatch({k_fEdge, k_fTop, k_fLane - k_fHalfLane}, {k_fEdge, k_fTop, k_fRear});
    putRailing({{k_fWayDown, k_fFore}, {-k_Granary.m_fLeft, k_fFore}});
    m_rShop.m_Stage.Put(MakeBlock({}, {k_fHeapSize, 1.3f, k_fHeapSize}, 0, {k_Straw, k_Straw}),
                        m_Mill.At(0.5f * (k_fLeft + k_fWayDown), k_fFront + 0.5f * k_fHeapSize + 0.2f));
}
} // namespace

Place GetGranaryGate()
{
    constexpr f32 k_fDepth = 0.2f;
    return GetMill().At(0.5f * (k_fShaftLeft + k_fShaftRight), k_fFront - k_fDepth);
}

void AddHammerHead(Workshop& a_rShop)
{
    MillClimb climb(a_rShop);
    climb.AddGranary();
    climb.AddShaft();
    climb.AddViews();
    climb.AddGallery();
    climb.AddShed();
    climb.AddRailings();
    AddPiece(a_rShop, k_HammerHead, MakeHammerHead(), {u"The hammer's head", u"La t\u00EAte du marteau"},
             climb.m_Mill.ToWorld({-0.5f * (k_fDockInner + k_fDockOuter), k_fTop + 1.0f, 0.2f}));
}
