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

    void AddGallows();
    CKHkPlatform& AddBoard();
    void AddBars(const CKVector3& a_vEnd, const CKVector3& a_vOut);

    const CKVector3& GetWay() const { return m_vWay; }

private:
    Model MakeBoard() const;
    Model MakeBar() const;
    // Stops whoever comes from the side that it faces.
    CCollisionMeshBase* AddWall(CCollisionMeshBase* a_pWall, const CKVector3& a_vMiddle, const CKVector3& a_vFacing);
    CCollisionMeshBase* AddWallOnBoard(const CKVector3& a_vOut);
    CKHkShowMover* AddBar(CSGBranch& a_rParent, const Place& a_rPlace, CCollisionMeshBase* a_pWall);

    Stage& m_rStage;
    SampleLevel& m_rLevel = m_rStage.m_rLevel;
    const Place m_Place;
    const CKVector3 m_vFrom, m_vTo;
    const f32 m_fHalf;
    const CKVector3 m_vWay = GetUnit(m_vTo - m_vFrom);
    const CKVector3 m_vSide = CrossVector3(m_vWay, k_vUpwards); // to the right
    CNode* m_pBoard = nullptr;
};

void FerryMaker::AddGallows()
{
    const CKVector3 vBeam = k_vUpwards * k_fRope, vOut = m_vWay * 1.2f;
    const CKVector3 vSide = m_vSide * (m_fHalf + 0.45f); // clear of the ledges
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
    constexpr f32 k_fSpeed = 0.9f, k_fHalt = 3.5f, k_fRamp = 0.3f;
    const CKVector3 vFrom = m_Place.ToWorld(m_vFrom);
    CKHkPlatform& rFerry =
        AddPlatform(m_rStage, {vFrom, m_Place.m_fHeading}, MakeBoard(), m_Place.ToWorld(m_vTo) - vFrom);
    m_pBoard = rFerry.m_pNode;
    for (const f32 side : {-1.0f, 1.0f})
        rFerry.m_apMeshes.push_back(AddWallOnBoard(m_vSide * side));
    rFerry.SetModes(CKHkPlatform::Mode::BackAndForth, CKHkPlatform::Mode::BackAndForth);
    rFerry.m_fForwardSpeed = rFerry.m_fBackwardSpeed = k_fSpeed;
    rFerry.m_fAccelDistance = rFerry.m_fBrakeDistance = k_fRamp;
    rFerry.m_fEndPause = k_fHalt;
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

// One on the board, and one before it.
void FerryMaker::AddBars(const CKVector3& a_vEnd, const CKVector3& a_vOut)
{
    constexpr f32 k_fGap = 0.12f, k_fNear = 0.3f;
    const CKVector3 vEdge = a_vEnd + a_vOut * (m_fHalf + k_fGap);
    CCollisionMeshBase* pWall = m_rLevel.NewGround(*m_rLevel.m_pLevel->GetSector(0));
    AddWall(pWall, m_Place.ToWorld(vEdge), TransformVector(m_Place.GetMatrix(), a_vOut))->BuildIndex();
    CKHkShowMover* const apBars[] = {
        AddBar(*m_pBoard, {a_vOut * m_fHalf, 0}, AddWallOnBoard(a_vOut)),
        AddBar(*m_rLevel.m_pSceneRoot, {m_Place.ToWorld(vEdge), m_Place.m_fHeading}, pWall)};
    Model posts;
    for (const f32 side : {-m_fHalf, m_fHalf})
    {
        const CKVector3 vFoot = vEdge + m_vSide * side;
        posts.AddBeam(k_Planks, vFoot - k_vUpwards * 0.1f, vFoot + k_vUpwards * (k_fRail + 0.1f), 0.12f);
    }
    m_rStage.Put(posts, m_Place);

    Scripts scripts(m_rLevel);
    CKDetectorEvent& rHalt = scripts.AddZone(CKSphere{m_Place.ToWorld(a_vEnd), k_fNear});
    scripts.WatchOnly(rHalt, *m_pBoard);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    ScriptTrigger halts = scripts.AddTrigger(rDomain), leaves = scripts.AddTrigger(rDomain);
    halts.When(rHalt.m_EnteredEvents);
    leaves.When(rHalt.m_ExitedEvents);
    for (CKHkShowMover* pBar : apBars)
    {
        halts.Send(*pBar, k_MsgSwitchOn);
        leaves.Send(*pBar, k_MsgSwitchOff);
    }
}
} // namespace

CKHkPlatform& AddFerry(Stage& a_rStage, const Place& a_rPlace, const CKVector3& a_vFrom, const CKVector3& a_vTo,
                       f32 a_fSize)
{
    FerryMaker ferry(a_rStage, a_rPlace, a_vFrom, a_vTo, a_fSize);
    ferry.AddGallows();
    CKHkPlatform& rPlatform = ferry.AddBoard();
    ferry.AddBars(a_vFrom, -ferry.GetWay());
    ferry.AddBars(a_vTo, ferry.GetWay());
    return rPlatform;
}
