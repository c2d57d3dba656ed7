// The hammer's head: on the mill's gallery. One gets there from wall to wall beside the granary, over its roof, and by
// a ferry before the mill. Whoever falls off that lands on a shed, from which the roof can be caught. All of it lies
// before the mill and is seen from there: whoever holds "left" goes on from the gate to the straw.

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
constexpr f32 k_fDockInner = 3.4f, k_fDockOuter = 6.4f, k_fDockFront = 6.4f;
constexpr f32 k_fBoard = 2.3f, k_fLane = 3.8f; // there is room beside it to catch the roof
constexpr f32 k_fAtTower = 1.5f;               // floors reach into its round wall, or somebody would fall between them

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

    CKCameraSector& AddView(const View& a_rView);
    void AddViewOfWayOn();
    void Put(const Model& a_rModel) { m_rShop.m_Stage.Put(a_rModel, m_Mill); }

    Workshop& m_rShop;

public:
    const Place m_Mill = m_rShop.m_Stage.m_Land.Drop(GetMill());
};

// Boards on posts, without walls below.
Model MakeDeck(const Area& a_rArea, u16 a_ui16Surface)
{
    constexpr f32 k_fThickness = 0.25f, k_fInset = 0.2f, k_fSunk = 1.6f; // where the knoll falls away
    const f32 foot = k_fTop - k_fThickness;
    Model deck;
    deck.AddPlatform(a_rArea.GetFoot(foot), a_rArea.GetSize(k_fThickness), a_ui16Surface);
    deck.AddBox(k_Planks, a_rArea.GetFoot(k_fTop - 0.12f), a_rArea.GetSize(0.12f));
    for (const f32 x : {a_rArea.m_fLeft + k_fInset, a_rArea.m_fRight - k_fInset})
    {
        deck.AddBeam(k_Timber, {x, foot, a_rArea.m_fBack}, {x, foot, a_rArea.m_fFront}, 0.2f);
        for (const f32 z : {a_rArea.m_fBack + k_fInset, a_rArea.m_fFront - k_fInset})
            deck.AddBeam(k_Timber, {x, -k_fSunk, z}, {x, foot, z}, 0.2f);
    }
    return deck;
}

// Its roof is boarded, and leads on to the dock before it.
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
    granary.Add(MakeDeck({k_fDockInner, k_fDockOuter, k_fFront, k_fDockFront}, k_ui16Ledge), Place());
    addStripes(k_fDockInner, k_fFront, k_fDockInner, k_fDockFront);
    constexpr Area k_BelowDock = {k_fDockInner - 0.1f, k_fDockOuter + 0.1f, k_fFront - 0.3f, k_fFront};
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

CKCameraSector& MillClimb::AddView(const View& a_rView)
{
    CKCameraSector& rSector =
        *AddFixedCamera(m_rShop.m_rLevel, m_Mill.ToWorld(a_rView.m_vEye), m_Mill.ToWorld(a_rView.m_vLeft),
                        m_Mill.ToWorld(a_rView.m_vRight), a_rView.m_fBlendTime);
    rSector.m_ui8Priority = a_rView.m_ui8Priority;
    CKCameraTrackBase& rCamera = *rSector.m_apCameras.front();
    rCamera.m_ui32Flags = CKCameraTrackBase::k_KeepsTarget;
    rCamera.m_v3TargetPoint = m_Mill.ToWorld(a_rView.m_vTarget);
    rCamera.m_Lens = m_rShop.MakeLens(53.0f);
    return rSector;
}

// All look from the front. Up to the gallery, nothing turns: "left" always leads on, or to the next wall.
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
    // Who waits before the mill is seen from farther back.
    View withFriend = shaft;
    withFriend.m_vEye = {4.6f, 9.5f, 18.0f};
    withFriend.m_vTarget = {4.6f, 2.2f, 0};
    withFriend.m_ui8Priority = 0;
    AddView(withFriend);
    AddView(shaft);
    AddView(inShaft);
    // Over the roof, the board and the gallery, and for whoever has fallen onto the shed. It looks straight at them,
    // too: who jumps askew hardly catches an edge. From so high that no rail hides the way onto the board.
    const View roof = {{1.2f, 16.5f, 15.0f},
                       {1.2f, k_fTop - 0.5f, 1.5f},
                       {-12.2f, k_fTop - 0.3f, 1.6f},
                       {12.2f, k_fHigh, 1.6f},
                       1.6f,
                       2};
    View shed = roof;
    shed.m_vLeft = {-7.5f, k_fTop - 2.4f, 4.5f};
    shed.m_vRight = {7.5f, k_fHigh, 4.5f};
    AddView(roof);
    AddView(shed);
    // From the side where one leaps down, so that the straw and the way on are seen before.
    AddView({{7.6f, k_fTop + 10.3f, 19.0f},
             {-7.8f, 4.2f, 9.0f},
             {-14.2f, k_fTop - 0.3f, 5.0f},
             {-2.2f, k_fHigh, 5.0f},
             1.4f,
             4});
    AddViewOfWayOn();
}

// From the straw through the yard to the gorge, for whoever comes down from the gallery.
void MillClimb::AddViewOfWayOn()
{
    constexpr f32 k_fReach = 9.5f; // whichever way they leap
    constexpr CKVector3 k_vLanding = {-4.5f, -1.0f, 11.0f};
    CKCameraSector& rSector = AddView({{10.0f, 5.0f, 12.0f},
                                       {-14.0f, 0.0f, 13.3f},
                                       {k_vLanding.x - k_fReach, -4.0f, k_vLanding.z},
                                       {k_vLanding.x + k_fReach, k_fTop - 0.3f, k_vLanding.z},
                                       1.2f,
                                       1});
    rSector.m_apCameras.front()->m_ui32Flags |= CKCameraTrackBase::k_WaitsForKeys;
    rSector.SetActive(false);
    Scripts scripts(m_rShop.m_rLevel);
    CKDetectorEvent& rGallery = scripts.AddZone(CKSphere{m_Mill.ToWorld({-5.0f, k_fTop + 1.0f, 4.4f}), 2.4f});
    CKDetectorEvent& rAround = scripts.AddZone(CKSphere{m_Mill.ToWorld({-4.5f, 1.5f, 9.5f}), 12.5f}); // of both
    CKTriggerDomain& rDomain = scripts.AddDomain();
    scripts.AddTrigger(rDomain).When(rGallery.m_EnteredEvents).Send(rSector, k_MsgSwitchOn);
    scripts.AddTrigger(rDomain)
        .When(rAround.m_ExitedEvents)
        .If(rAround, CKDetectorEvent::k_ui32IsOccupied, false)
        .Send(rSector, k_MsgSwitchOff);
}

// On the mill's other side. Nobody catches its edges from below.
void MillClimb::AddGallery()
{
    Model gallery = MakeDeck({-k_fDockOuter, -k_fDockInner, k_fFront, k_fDockFront}, 0);
    gallery.Add(MakeDeck({-k_fDockOuter, -k_fDockInner, k_fBack, k_fFront}, 0), Place());
    gallery.Add(MakeDeck({-k_fDockInner, -k_fAtTower, k_fBack, k_fFront}, 0), Place());
    Put(GiveWay(std::move(gallery))); // or it would hide whoever has leapt off it
    constexpr f32 k_fHalt = k_fDockInner - 0.5f * k_fBoard - 0.05f;
    constexpr bool k_bPostsBehindIt = true; // as one sees it
    AddFerry(m_rShop.m_Stage, m_Mill, {-k_fHalt, k_fTop, k_fLane}, {k_fHalt, k_fTop, k_fLane}, k_fBoard,
             k_bPostsBehindIt)
        .m_pSounds = m_rShop.m_Sounds.AddPlatform();
}

void MillClimb::AddShed()
{
    constexpr Area k_Shed = {-4.4f, 4.4f, k_fFront, 7.0f};
    constexpr f32 k_fHeight = 2.95f; // nobody gets onto it from the ground, and one can jump below the ferry
    Model shed = MakeBlock(k_Shed.GetFoot(), k_Shed.GetSize(k_fHeight), 0, {k_Planks, k_Straw});
    shed.AddBox(k_Planks, k_Shed.GetFoot(-0.9f), k_Shed.GetSize(0.9f)); // where the knoll falls away
    for (f32 x = k_Shed.m_fLeft; x < k_Shed.m_fRight + 0.1f; x += 2.2f)
        shed.AddBeam(k_Timber, {x, -0.3f, k_Shed.m_fFront + 0.03f}, {x, k_fHeight, k_Shed.m_fFront + 0.03f}, 0.2f);
    for (const f32 z : {k_Shed.m_fBack, k_Shed.m_fFront})
        shed.AddBeam(k_Straw, {k_Shed.m_fLeft - 0.2f, k_fHeight - 0.12f, z},
                     {k_Shed.m_fRight + 0.2f, k_fHeight - 0.12f, z}, 0.34f);
    // Between its roof and the gallery, before the gap beside the tower.
    constexpr Area k_Wall = {k_Shed.m_fLeft, -k_fAtTower, k_fFront - 0.2f, k_fFront};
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
    constexpr CKVector3 k_vToShed = {-1.6f, -2.6f, 0}; // so low that nobody on the board opens them
    CKDetectorEvent& rBelow = scripts.AddZone(CKSphere{m_Mill.ToWorld(vMiddle + k_vToShed), k_fReach});
    CKTimeCounter& rMoment = scripts.AddTimer(k_fMoment);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    scripts.AddTrigger(rDomain)
        .When(rBelow.m_EnteredEvents)
        .Send(*pHatch, k_MsgSwitchOn)
        .Send(rMoment, CKCounterBase::k_MsgStopReset);
    scripts.AddTrigger(rDomain).When(rBelow.m_ExitedEvents).Send(rMoment, CKCounterBase::k_MsgRunReset);
    scripts.AddTrigger(rDomain).When(rMoment.m_PeriodEvents).Send(*pHatch, k_MsgSwitchOff);
}

// A heap so soft that feet sink into it.
static Model MakeStraw()
{
    constexpr f32 k_fRadius = 2.2f, k_fHeight = 1.6f, k_fSunk = 1.2f, k_fFirm = 1.1f;
    Model heap;
    heap.AddRound(k_Straw, 13, 6,
                  [](f32 a_fAround, f32 a_fUp)
                  {
                      const f32 tousled = 1.0f + 0.06f * std::sin(a_fAround * 5.0f * k_fTwoPi + 9.0f * a_fUp);
                      return GetBearing(360.0f * a_fAround) * (k_fRadius * std::sqrt(1.0f - a_fUp) * tousled) +
                             k_vUpwards * ((k_fHeight + k_fSunk) * a_fUp - k_fSunk);
                  });
    heap.AddPlatform({}, {1.3f * k_fRadius, k_fFirm, 1.3f * k_fRadius});
    return heap;
}

// Wherever a step aside would cost the whole way up. Past the hammer's head, one leaps down into the straw.
void MillClimb::AddRailings()
{
    constexpr f32 k_fInset = 0.12f, k_fLongestField = 2.2f, k_fWayDown = -4.2f;
    constexpr f32 k_fLeft = -k_fDockOuter + k_fInset, k_fRight = k_fDockOuter - k_fInset;
    constexpr f32 k_fRear = k_fBack + k_fInset, k_fFore = k_fFront - k_fInset, k_fFar = k_fDockFront - k_fInset;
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
    // Towards the board, there is one opening on either side. Whoever has missed it climbs up beside it.
    constexpr f32 k_fEdge = k_fDockInner + k_fInset, k_fHalfLane = 0.5f * k_fBoard;
    putRailing({{k_fAtTower, k_fRear}, {k_Granary.m_fRight - k_fInset, k_fRear}});
    putRailing({{k_Granary.m_fRight - k_fInset, k_fFore}, {k_fRight, k_fFore}, {k_fRight, k_fFar}, {k_fEdge, k_fFar}});
    for (const f32 side : {-1.0f, 1.0f})
        putRailing({{side * k_fAtTower, k_fFore}, {side * k_fEdge, k_fFore}, {side * k_fEdge, k_fLane - k_fHalfLane}});
    AddHatch({k_fEdge, k_fTop, k_fLane + k_fHalfLane}, {k_fEdge, k_fTop, k_fFar});
    putRailing({{k_fEdge, k_fLane + k_fHalfLane}, {k_fRight - 1.3f, k_fLane + k_fHalfLane}}); // so he finds the board
    putRailing({{-k_fEdge, k_fLane + k_fHalfLane}, {-k_fEdge, k_fFar}, {k_fWayDown, k_fFar}});
    putRailing({{k_fLeft, k_fFar}, {k_fLeft, k_fRear}, {-k_fAtTower, k_fRear}});
    m_rShop.m_Stage.Put(GiveWay(MakeStraw()), m_Mill.At(-6.9f, k_fDockFront + 2.6f));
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
    AddPiece(a_rShop, k_HammerHead, MakeHammerHead(), {u"The hammer's head", u"La tête du marteau"},
             {climb.m_Mill.ToWorld({-5.2f, k_fTop + 1.0f, k_fDockFront - 1.2f}), climb.m_Mill.m_fHeading});
}
