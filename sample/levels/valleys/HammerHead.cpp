// The hammer's head: on the mill's gallery. One gets there from wall to wall beside the granary, over its roof, and by
// a ferry behind the mill. Whoever falls off that lands on a shed, from which the roof can be caught.

#include "authoring/Cameras.h"
#include "camera/CKCameraSector.h"
#include "camera/CKCameraTrackBase.h"
#include "sample/levels/valleys/Mill.h"
#include "sample/levels/valleys/Story.h"
#include "sample/levels/valleys/Valleys.h"
#include "sample/props/Buildings.h"
#include "sample/props/Ferry.h"
#include "sample/props/Furniture.h"
#include "sample/props/Hammer.h"
#include "sample/props/Ledges.h"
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

class MillClimb
{
public:
    explicit MillClimb(Workshop& a_rShop) : m_rShop(a_rShop) {}

    void AddGranary();
    void AddShaft();
    void AddViews();
    void AddGallery();
    void AddShed();

private:
    // For whoever is above a spot. Its box stands askew to the mill, and reaches farthest along the mill's axes.
    struct View
    {
        CKVector3 m_vEye;
        CKVector3 m_vTarget;
        CKVector3 m_vFoot;
        f32 m_fReach;
        f32 m_fHeight;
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
    const f32 afPieces[] = {k_Granary.m_fLeft, k_fDockInner, k_fDockOuter, k_Granary.m_fRight};
    for (std::size_t i = 1; i < std::size(afPieces); ++i) // the dock's edge is one of them, and no wall parts them
    {
        const Area piece = {afPieces[i - 1], afPieces[i], k_fBack, k_fFront};
        granary.AddPlatform(piece.GetFoot(), piece.GetSize(k_fTop), k_ui16Ledge);
    }
    granary.AddBox(k_Planks, k_Granary.GetFoot(k_fTop - 0.14f), k_Granary.GetSize(0.14f));
    const auto addStripes = [&](f32 a_fX, f32 a_fZ, f32 a_fToX, f32 a_fToZ) {
        AddStripes(granary, {a_fX, k_fTop - 0.07f, a_fZ}, {a_fToX, k_fTop - 0.07f, a_fToZ});
    };
    addStripes(k_Granary.m_fRight, k_fBack, k_Granary.m_fRight, k_fFront);
    addStripes(k_Granary.m_fLeft, k_fFront, k_Granary.m_fRight, k_fFront);
    granary.Add(MakeDeck({k_fDockInner, k_fDockOuter, k_fDockBack, k_fBack}, k_ui16Ledge), Place());
    addStripes(k_fDockInner, k_fDockBack, k_fDockInner, k_fBack);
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
    const CKVector3 vFoot = m_Mill.ToWorld(a_rView.m_vFoot);
    const CKVector3 vReach = {a_rView.m_fReach, 0, a_rView.m_fReach};
    CKCameraSector& rSector = *AddFixedCamera(m_rShop.m_rLevel, m_Mill.ToWorld(a_rView.m_vEye), vFoot - vReach,
                                              vFoot + vReach + k_vUpwards * a_rView.m_fHeight, 1.2f);
    rSector.m_ui8Priority = a_rView.m_ui8Priority;
    CKCameraTrackBase& rCamera = *rSector.m_apCameras.front();
    rCamera.m_ui32Flags = CKCameraTrackBase::k_KeepsTarget;
    rCamera.m_v3TargetPoint = m_Mill.ToWorld(a_rView.m_vTarget);
    rCamera.m_Lens = m_rShop.MakeLens(53.0f);
}

// From the front, where one sees both walls. The first one stands still from the gate to the roof, so that nothing
// turns under whoever jumps, and so high that from every edge the stick leads to the other wall, and not along this
// one. The other one keeps clear of the mill's sails.
void MillClimb::AddViews()
{
    AddView({{9.0f, 7.0f, 10.8f}, {9.0f, 2.9f, 0}, {9.0f, -1.0f, 0.4f}, 2.6f, k_fTop + 3.5f, 1});
    AddView({{8.6f, 9.6f, 6.8f}, {6.3f, k_fTop + 0.5f, -3.0f}, {5.0f, k_fTop - 1.8f, -1.9f}, 4.2f, 5.5f});
}

// On the mill's other side. Nobody catches its edges from below.
void MillClimb::AddGallery()
{
    Model gallery = MakeDeck({-k_fDockOuter, -k_fDockInner, k_fDockBack, k_fBack}, 0);
    gallery.Add(MakeDeck({-k_fDockOuter, -k_fDockInner, k_fBack, k_fFront}, 0), Place());
    gallery.Add(MakeDeck({-k_fDockInner, -k_Granary.m_fLeft, k_fBack, k_fFront}, 0), Place());
    Put(gallery);
    constexpr f32 k_fHalt = k_fDockInner - 0.85f, k_fLane = -3.7f; // there is room beside it to catch the roof
    AddFerry(m_rShop.m_Stage, m_Mill, {k_fHalt, k_fTop, k_fLane}, {-k_fHalt, k_fTop, k_fLane});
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
    Put(shed);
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
    AddPiece(a_rShop, k_HammerHead, MakeHammerHead(), {u"The hammer's head", u"La t\u00EAte du marteau"},
             climb.m_Mill.ToWorld({-0.5f * (k_fDockInner + k_fDockOuter), k_fTop + 1.0f, 0.2f}));
}
