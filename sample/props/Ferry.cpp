#include "sample/props/Ferry.h"

#include "authoring/Scripts.h"
#include "authoring/stage/Mechanisms.h"
#include "authoring/stage/Solids.h"
#include "engine/CKMessages.h"
#include "mechanisms/CKHkPlatform.h"
#include "render/CSGRootNode.h"
#include "sample/props/Ledges.h"
#include "showcase/CKHkShowMover.h"
#include "world/CDynamicGround.h"
#include "world/CKMeshKluster.h"

namespace
{
constexpr f32 k_fThickness = 0.2f, k_fRope = 3.1f, k_fRail = 0.85f;

class FerryMaker
{
public:
    FerryMaker(Stage& a_rStage, const Place& a_rPlace, const CKVector3& a_vFrom, const CKVector3& a_vTo, f32 a_fSize)
        : m_rStage(a_rStage), m_Place(a_rPlace), m_vFrom(a_vFrom), m_vTo(a_vTo), m_fHalf(0.5f * a_fSize)
    {
    }

    void AddGallows(bool a_bPostsOnLeft);
    CKHkPlatform& AddBoard();
    void AddEnds();

private:
    struct End
    {
        CKVector3 m_vHalt;
        CKVector3 m_vOut;
        u32 m_ui32IsHere; // conditions and messages of the board
        u16 m_ui16Leave;
        CKEventList* m_pHalts;                // where it rests
        CKDetectorEvent* m_pAboard = nullptr; // somebody is on it here, or
        CKDetectorEvent* m_pDeck = nullptr;   // comes to it
        CKTimeCounter* m_pLeaves = nullptr;   // its bars are up already
    };

    Model MakeBoard() const;
    Model MakeBar() const;
    // Stops whoever comes from the side that it faces.
    CCollisionMeshBase* AddWall(CCollisionMeshBase* a_pWall, const CKVector3& a_vMiddle, const CKVector3& a_vFacing);
    CCollisionMeshBase* AddWallOnBoard(const CKVector3& a_vOut);
    CKHkShowMover* AddBar(CSGBranch& a_rParent, const Place& a_rPlace, CCollisionMeshBase* a_pWall);
    void AddZones(End& a_rEnd);
    void AddBars(const End& a_rEnd);
    void AddRides(const End& a_rEnd);
    ScriptTrigger LeaveEmpty(const End& a_rEnd);

    Stage& m_rStage;
    SampleLevel& m_rLevel = m_rStage.m_rLevel;
    const Place m_Place;
    const CKVector3 m_vFrom, m_vTo;
    const f32 m_fHalf;
    const CKVector3 m_vWay = GetUnit(m_vTo - m_vFrom);
    const CKVector3 m_vSide = CrossVector3(m_vWay, k_vUpwards); // to the right
    CNode* m_pBoard = nullptr;
    CKHkPlatform* m_pFerry = nullptr;
    Scripts m_Scripts{m_rLevel};
    CKTriggerDomain& m_rDomain = m_Scripts.AddDomain();
};

void FerryMaker::AddGallows(bool a_bPostsOnLeft)
{
    const CKVector3 vBeam = k_vUpwards * k_fRope, vOut = m_vWay * 1.2f;
    const CKVector3 vSide = m_vSide * ((a_bPostsOnLeft ? -1.0f : 1.0f) * (m_fHalf + 0.45f)); // clear of the ledges
    Model gallows;
    gallows.AddBeam(k_Timber, m_vFrom - vOut + vBeam, m_vTo + vOut + vBeam, 0.2f);
    for (const CKVector3& vEnd : {m_vFrom - vOut, m_vTo + vOut})
    {
        const CKVector3 vTop = vEnd + vBeam - k_vUpwards * 0.15f, vPost = vTop + vSide;
        gallows.AddBeam(k_Timber, vTop - vSide * 0.2f, vTop + vSide * 1.15f, 0.17f);
        gallows.AddBeam(k_Timber, {vPost.x, -0.3f, vPost.z}, vPost, 0.19f);
        gallows.AddBeam(k_Timber, vPost - k_vUpwards * 0.8f, vTop + vSide * 0.35f, 0.13f);
    }
    m_rStage.Put(gallows, m_Place);
}

Model FerryMaker::MakeBoard() const
{
    const CKVector3 vSize = {2.0f * m_fHalf, k_fThickness, 2.0f * m_fHalf};
    Model board;
    board.AddBox(k_Planks, k_vUpwards * -k_fThickness, vSize);
    board.AddPlatform(k_vUpwards * -k_fThickness, vSize);
    for (const f32 side : {-m_fHalf, m_fHalf})
    {
        const CKVector3 vFore = m_vWay * m_fHalf + m_vSide * side, vRear = m_vWay * -m_fHalf + m_vSide * side;
        const CKVector3 vEnd = m_vWay * side, vAcross = m_vSide * m_fHalf, vLow = k_vUpwards * -0.08f;
        AddStripes(board, vEnd - vAcross + vLow, vEnd + vAcross + vLow);
        for (const f32 height : {0.5f * k_fRail, k_fRail})
            board.AddBeam(k_Planks, vRear + k_vUpwards * height, vFore + k_vUpwards * height, 0.07f);
        for (const CKVector3& vCorner : {vFore, vRear})
        {
            board.AddBeam(k_Planks, vCorner, vCorner + k_vUpwards * (k_fRail + 0.1f), 0.1f);
            board.AddBeam(k_Linen, vCorner, k_vUpwards * k_fRope, 0.045f);
        }
    }
    return board;
}

CCollisionMeshBase* FerryMaker::AddWall(CCollisionMeshBase* a_pWall, const CKVector3& a_vMiddle,
                                        const CKVector3& a_vFacing)
{
    const CKVector3 vHalf = CrossVector3(a_vFacing, k_vUpwards) * m_fHalf;
    const u16 first = u16(a_pWall->m_aVertices.size());
    a_pWall->m_aVertices.insert(a_pWall->m_aVertices.end(), {a_vMiddle - vHalf, a_vMiddle + vHalf});
    a_pWall->m_aEdges.push_back({first, u16(first + 1), k_fRail, k_fRail});
    return a_pWall;
}

CCollisionMeshBase* FerryMaker::AddWallOnBoard(const CKVector3& a_vOut)
{
    auto* pWall = m_rLevel.New<CDynamicGround>();
    m_rLevel.m_pLevel->GetSector(0)->m_pMeshKlusters->m_apMeshes.push_back(pWall);
    AddWall(pWall, a_vOut * m_fHalf, -a_vOut)->BuildIndex();
    pWall->Follow(m_pBoard);
    return pWall;
}

CKHkPlatform& FerryMaker::AddBoard()
{
    constexpr f32 k_fSpeed = 1.2f, k_fRamp = 0.3f;
    const CKVector3 vFrom = m_Place.ToWorld(m_vFrom);
    CKHkPlatform& rFerry =
        AddPlatform(m_rStage, {vFrom, m_Place.m_fHeading}, MakeBoard(), m_Place.ToWorld(m_vTo) - vFrom);
    rFerry.m_fStartFraction = 1.0f;
    m_pFerry = &rFerry;
    m_pBoard = rFerry.m_pNode;
    for (const f32 side : {-1.0f, 1.0f})
        rFerry.m_apMeshes.push_back(AddWallOnBoard(m_vSide * side));
    rFerry.m_fForwardSpeed = rFerry.m_fBackwardSpeed = k_fSpeed;
    rFerry.m_fAccelDistance = rFerry.m_fBrakeDistance = k_fRamp;
    return rFerry;
}

// Across the way, from one side to the other.
Model FerryMaker::MakeBar() const
{
    constexpr u32 k_ui32Stripes = 7;
    Model bar;
    const CKVector3 vStripe = m_vSide * (2.0f * m_fHalf / f32(k_ui32Stripes));
    CKVector3 vFrom = m_vSide * -m_fHalf + k_vUpwards * (k_fRail - 0.05f);
    for (u32 i = 0; i < k_ui32Stripes; ++i, vFrom += vStripe)
        bar.AddBeam({Stuff::Wood, i % 2 == 0 ? k_Red : k_Linen.m_Tint}, vFrom, vFrom + vStripe, 0.09f);
    return bar;
}

CKHkShowMover* FerryMaker::AddBar(CSGBranch& a_rParent, const Place& a_rPlace, CCollisionMeshBase* a_pWall)
{
    auto* pBar = m_rLevel.AddActor<CKHkShowMover>();
    pBar->m_pNode = m_rStage.AddMovable(MakeBar(), a_rParent, a_rPlace);
    pBar->m_vWay = {0, -k_fRail - 0.05f, 0}; // into the boards
    pBar->m_fSeconds = 0.35f;
    pBar->m_pBarrier = a_pWall;
    return pBar;
}

// Whoever stands before the bars isn't aboard, and whoever comes with the board is so before it halts.
void FerryMaker::AddZones(End& a_rEnd)
{
    constexpr f32 k_fLeaving = 0.4f, k_fDeck = 2.2f;
    const auto addZone = [&](f32 a_fOut, f32 a_fRadius) -> CKDetectorEvent*
    {
        const CKVector3 vCentre = a_rEnd.m_vHalt + a_rEnd.m_vOut * a_fOut + k_vUpwards * 0.3f;
        return &m_Scripts.AddZone(CKSphere{m_Place.ToWorld(vCentre), a_fRadius});
    };
    a_rEnd.m_pAboard = addZone(-0.26f * m_fHalf, 1.48f * m_fHalf);
    a_rEnd.m_pDeck = addZone(m_fHalf + k_fDeck + 0.1f, k_fDeck);
    a_rEnd.m_pLeaves = &m_Scripts.AddTimer(k_fLeaving);
}

// One on the board, and one before it. Their walls meet where the board ends: nobody is ever between them.
void FerryMaker::AddBars(const End& a_rEnd)
{
    constexpr f32 k_fGap = 0.12f, k_fStripe = 0.13f;
    const CKVector3 vEnd = a_rEnd.m_vHalt + a_rEnd.m_vOut * m_fHalf, vEdge = vEnd + a_rEnd.m_vOut * k_fGap;
    CCollisionMeshBase* pWall = m_rLevel.NewGround(*m_rLevel.m_pLevel->GetSector(0));
    AddWall(pWall, m_Place.ToWorld(vEnd), TransformVector(m_Place.GetMatrix(), a_rEnd.m_vOut))->BuildIndex();
    CKHkShowMover* const apBars[] = {
        AddBar(*m_pBoard, {a_rEnd.m_vOut * m_fHalf, 0}, AddWallOnBoard(a_rEnd.m_vOut)),
        AddBar(*m_rLevel.m_pSceneRoot, {m_Place.ToWorld(vEdge), m_Place.m_fHeading}, pWall)};
    Model doorstep;
    const CKVector3 vAcross = m_vSide * m_fHalf;
    for (const CKVector3& vFoot : {vEdge - vAcross, vEdge + vAcross})
        doorstep.AddBeam(k_Planks, vFoot - k_vUpwards * 0.1f, vFoot + k_vUpwards * (k_fRail + 0.1f), 0.12f);
    for (const f32 row : {1.0f, 2.0f, 3.0f, 4.0f, 5.0f, 6.0f}) // a mat that is seen from afar
    {
        const CKVector3 vRow = vEdge + a_rEnd.m_vOut * (row * k_fStripe) - k_vUpwards * 0.04f;
        AddStripes(doorstep, vRow - vAcross, vRow + vAcross);
    }
    m_rStage.Put(doorstep, m_Place);

    ScriptTrigger opens = m_Scripts.AddTrigger(m_rDomain), closes = m_Scripts.AddTrigger(m_rDomain),
                  isAway = m_Scripts.AddTrigger(m_rDomain);
    opens.If(*m_pFerry, a_rEnd.m_ui32IsHere)
        .If(*a_rEnd.m_pLeaves, CKTimeCounter::k_IsRunning, false)
        .If(*a_rEnd.m_pLeaves, CKTimeCounter::k_HasNoLoops);
    closes.If(*a_rEnd.m_pLeaves, CKTimeCounter::k_IsRunning);
    isAway.If(*m_pFerry, a_rEnd.m_ui32IsHere, false).Send(*a_rEnd.m_pLeaves, CKCounterBase::k_MsgStopReset);
    for (CKHkShowMover* pBar : apBars)
    {
        opens.Send(*pBar, k_MsgSwitchOn);
        closes.Send(*pBar, k_MsgSwitchOff);
        isAway.Send(*pBar, k_MsgSwitchOff);
    }
}

// It takes whoever has stepped on here, and waits a moment for a friend who comes, too.
void FerryMaker::AddRides(const End& a_rEnd)
{
    constexpr f32 k_fMoment = 0.8f, k_fPatience = 2.0f;
    CKTimeCounter& rMoment = m_Scripts.AddTimer(k_fMoment);
    CKTimeCounter& rPatience = m_Scripts.AddTimer(k_fPatience);
    m_Scripts.AddTrigger(m_rDomain)
        .When(a_rEnd.m_pAboard->m_EnteredEvents)
        .If(*m_pFerry, a_rEnd.m_ui32IsHere)
        .Send(rMoment, CKCounterBase::k_MsgRunReset)
        .Send(rPatience, CKCounterBase::k_MsgRunReset);
    m_Scripts.AddTrigger(m_rDomain)
        .When(a_rEnd.m_pDeck->m_InsideEvents)
        .If(rMoment, CKTimeCounter::k_IsRunning)
        .If(rPatience, CKTimeCounter::k_IsRunning)
        .Send(rMoment, CKCounterBase::k_MsgRunReset);
    m_Scripts.AddTrigger(m_rDomain)
        .When(rMoment.m_PeriodEvents)
        .When(rPatience.m_PeriodEvents)
        .If(*m_pFerry, a_rEnd.m_ui32IsHere)
        .If(*a_rEnd.m_pAboard, CKDetectorEvent::k_ui32IsOccupied)
        .If(*a_rEnd.m_pLeaves, CKTimeCounter::k_IsRunning, false)
        .Send(*a_rEnd.m_pLeaves, CKCounterBase::k_MsgRunReset);
    if (a_rEnd.m_pHalts) // whoever has leapt aboard before, and stays
        m_Scripts.AddTrigger(m_rDomain).When(*a_rEnd.m_pHalts).Send(rPatience, CKCounterBase::k_MsgRunReset);
    m_Scripts.AddTrigger(m_rDomain).When(a_rEnd.m_pLeaves->m_PeriodEvents).Send(*m_pFerry, a_rEnd.m_ui16Leave);
}

ScriptTrigger FerryMaker::LeaveEmpty(const End& a_rEnd)
{
    return m_Scripts.AddTrigger(m_rDomain)
        .If(*m_pFerry, a_rEnd.m_ui32IsHere)
        .If(*a_rEnd.m_pAboard, CKDetectorEvent::k_ui32IsOccupied, false)
        .If(*a_rEnd.m_pLeaves, CKTimeCounter::k_IsRunning, false)
        .If(*a_rEnd.m_pLeaves, CKTimeCounter::k_HasNoLoops)
        .Send(*a_rEnd.m_pLeaves, CKCounterBase::k_MsgRunReset);
}

// Empty, it goes to whoever waits, and rests at its second end.
void FerryMaker::AddEnds()
{
    End first = {m_vFrom, -m_vWay, CKHkPlatform::k_IsAtStart, CKHkPlatform::k_MsgToEnd, nullptr};
    End second = {m_vTo, m_vWay, CKHkPlatform::k_IsAtEnd, CKHkPlatform::k_MsgToStart, &m_pFerry->m_EndEvents};
    for (End* pEnd : {&first, &second})
    {
        AddZones(*pEnd);
        AddBars(*pEnd);
        AddRides(*pEnd);
    }
    LeaveEmpty(first).If(*second.m_pDeck, CKDetectorEvent::k_ui32IsOccupied);
    LeaveEmpty(first).If(*first.m_pDeck, CKDetectorEvent::k_ui32IsOccupied, false);
    LeaveEmpty(second)
        .If(*second.m_pDeck, CKDetectorEvent::k_ui32IsOccupied, false)
        .If(*first.m_pDeck, CKDetectorEvent::k_ui32IsOccupied);
}
} // namespace

CKHkPlatform& AddFerry(Stage& a_rStage, const Place& a_rPlace, const CKVector3& a_vFrom, const CKVector3& a_vTo,
                       f32 a_fSize, bool a_bPostsOnLeft)
{
    FerryMaker ferry(a_rStage, a_rPlace, a_vFrom, a_vTo, a_fSize);
    ferry.AddGallows(a_bPostsOnLeft);
    CKHkPlatform& rPlatform = ferry.AddBoard();
    ferry.AddEnds();
    return rPlatform;
}
