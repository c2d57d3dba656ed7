#include "authoring/PushBlocks.h"

#include "authoring/Copies.h"
#include "authoring/Ease.h"
#include "authoring/PathMap.h"
#include "authoring/Scenery.h"
#include "authoring/stage/Solids.h"
#include "core/CKQuaternion.h"
#include "mechanisms/CKGrpMecaBase.h"
#include "mechanisms/push/CKHkPushObstacle.h"
#include "mechanisms/push/CKHkPushStack.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/CKAnmKeyFrameController.h"
#include "render/CSGHotSpot.h"
#include "render/CSGRootNode.h"
#include "showcase/CShowObstacles.h"
#include "world/CDynamicGround.h"

#include <algorithm>
#include <cmath>

namespace
{
using Group = CKGrpPushStack;

constexpr f32 k_fAway = 0.85f; // of everybody's feet from the middle of the block
constexpr u32 k_ui32Bones = 1 + Group::k_SpotCount;

// What the rig does at a time from 0 to 1: where the block is, how it leans, and where the hero is.
struct RigPose
{
    CKVector3 m_vBlock = {};
    CKVector3 m_vLean = {}; // degrees
    CKVector3 m_vHero = {};
};
using RigMotion = std::function<RigPose(f32)>;

gfx::Clip MakeRigClip(f32 a_fSeconds, const RigMotion& a_rGetPose)
{
    constexpr u32 k_ui32Steps = 24;
    constexpr f32 k_afHeadings[] = {0.0f, 90.0f, -90.0f, 180.0f}; // they face the block
    constexpr CKVector3 k_avPlaces[] = {{0, 0, -k_fAway}, {-k_fAway, 0, 0}, {k_fAway, 0, 0}, {0, 0, k_fAway}};
    gfx::Clip clip;
    clip.m_fDuration = a_fSeconds;
    clip.m_fRadius = 4.0f;
    clip.m_aTracks.resize(k_ui32Bones);
    clip.m_aTracks[0].push_back({});
    for (u32 i = 0; i <= k_ui32Steps; ++i)
    {
        const f32 phase = f32(i) / f32(k_ui32Steps), time = phase * a_fSeconds;
        const RigPose pose = a_rGetPose(phase);
        gfx::KeyFrame block = {{}, pose.m_vBlock};
        QuatFromEulerDegrees(block.rotation, pose.m_vLean);
        clip.m_aTracks[1].push_back({time, block});
        for (u32 spot = 0; spot < std::size(k_avPlaces); ++spot)
        {
            gfx::KeyFrame key = {{}, k_avPlaces[spot] + (spot == 0 ? pose.m_vHero : CKVector3())};
            QuatFromEulerDegrees(key.rotation, {0, k_afHeadings[spot], 0});
            clip.m_aTracks[2 + spot].push_back({time, key});
        }
    }
    return clip;
}

// Up, over, and down onto whatever is there.
RigMotion MakeLift(const CKVector3& a_vWay, f32 a_fBlocks)
{
    return [=](f32 a_fPhase)
    {
        const f32 up = Ease(0.0f, 0.55f, a_fPhase), over = Ease(0.5f, 0.92f, a_fPhase);
        const f32 height = a_fBlocks + 0.12f - 0.08f * Ease(0.9f, 1.0f, a_fPhase);
        const f32 rock = 5.0f * std::sin(2.0f * k_fTwoPi * a_fPhase) * (1.0f - over);
        return RigPose{a_vWay * over + k_vUpwards * (height * up), {a_vWay.z * rock, 0, -a_vWay.x * rock}};
    };
}

std::vector<gfx::Clip> MakeRigClips()
{
    constexpr CKVector3 k_avWays[] = {{0, 0, 1}, {0, 0, -1}, {1, 0, 0}, {-1, 0, 0}}; // as the clips are listed
    constexpr f32 k_fFollows = 0.35f;                                                // a hero who heaves and lets it go
    constexpr f32 k_fOneUp = 1.2f, k_fTwoUp = 1.6f;
    std::vector<gfx::Clip> aClips(Group::k_RigClipCount);
    for (u32 i = 0; i < 4; ++i)
    {
        const CKVector3 vWay = k_avWays[i];
        const bool bAside = i >= 2, bBack = i == 1;
        const auto lean = [=](f32 a_fDegrees) { return CKVector3{vWay.z * a_fDegrees, 0, -vWay.x * a_fDegrees}; };
        const auto move = [=](f32 a_fPhase) {
            return RigPose{vWay * GetPushed(a_fPhase), {}, vWay * GetPushed(a_fPhase)};
        };
        const auto heave = [=](f32 a_fPhase)
        {
            const f32 way = Ease(0.12f, 0.95f, a_fPhase);
            return RigPose{vWay * way,
                           {},
                           bBack    ? vWay * way
                           : bAside ? CKVector3()
                                    : vWay * std::min(way, k_fFollows)};
        };
        // It tips as soon as most of it is over the edge.
        const auto over = [=](f32 a_fPhase)
        {
            RigPose pose = heave(a_fPhase);
            const f32 tips = Ease(0.62f, 1.0f, a_fPhase);
            pose.m_vLean = lean(13.0f * tips);
            pose.m_vBlock.y = -0.1f * tips;
            return pose;
        };
        const auto strain = [=](f32 a_fPhase)
        {
            const f32 force = std::sin(k_fPi * a_fPhase);
            const f32 shake = 0.5f * std::sin(5.0f * k_fTwoPi * a_fPhase);
            return RigPose{vWay * (0.02f * force), lean(force * (2.2f + shake)), vWay * (0.02f * force)};
        };
        aClips[Group::k_MoveRig + i] = MakeRigClip(k_fPushSeconds, move);
        aClips[Group::k_HeaveRig + i] = MakeRigClip(k_fPushSeconds, heave);
        aClips[Group::k_StrainRig + i] = MakeRigClip(k_fPushSeconds, strain);
        if (bAside)
        {
            aClips[Group::k_AsideAloneRig + i - 2] = MakeRigClip(k_fPushSeconds, heave);
            aClips[Group::k_AsideOverRig + i - 2] = MakeRigClip(k_fPushSeconds, over);
        }
        if (i == 0)
            aClips[Group::k_PushOverRig] = MakeRigClip(k_fPushSeconds, over);
        if (!bBack) // ahead, to -x, to +x
        {
            const u32 first = Group::k_TeamRig + (i == 0 ? 0 : i == 3 ? 2 : 4);
            aClips[first] = MakeRigClip(k_fOneUp, MakeLift(vWay, 1.0f));
            aClips[first + 1] = MakeRigClip(k_fTwoUp, MakeLift(vWay, 2.0f));
        }
    }
    for (gfx::Clip& rClip : aClips)
        if (rClip.m_aTracks.empty())
            rClip = MakeRigClip(1.0f, [](f32) { return RigPose(); });
    return aClips;
}

CAnimatedNode& AddRig(CKLevelDraft& a_rLevel)
{
    std::array<gfx::Hierarchy::Node, k_ui32Bones> aBones;
    for (u32 i = 0; i < k_ui32Bones; ++i)
        aBones[i] = {i32(i), i > 0, i > 0 && i + 1 < k_ui32Bones};
    auto& rRig = *a_rLevel.New<CAnimatedNode>();
    a_rLevel.m_pSceneRoot->AddChild(rRig);
    rRig.CreateSkeleton(aBones);
    ConnectPlayer(a_rLevel, rRig);
    rRig.SetFlags(CAnimatedNode::k_AlwaysAnimated, true);
    return rRig;
}
} // namespace

// With all that hangs from it: there may be many, and none is large.
static void LimitTree(CSGLeaf& a_rNode)
{
    constexpr f32 k_fFarthest = 60.0f;
    if (auto* pNode = CastTo<CNode>(&a_rNode))
        Scenery::LimitSight(*pNode, k_fFarthest);
    if (auto* pFigure = CastTo<CAnimatedNode>(&a_rNode))
        for (CSGLeaf* pPart = pFigure->m_pFirstBoneChild; pPart; pPart = pPart->m_pNextSibling)
            LimitTree(*pPart);
    if (auto* pBranch = CastTo<CSGBranch>(&a_rNode))
        for (CSGLeaf* pPart = pBranch->m_pFirstChild; pPart; pPart = pPart->m_pNextSibling)
            LimitTree(*pPart);
}

f32 GetPushed(f32 a_fPhase)
{
    constexpr f32 k_fPulse = 0.55f;
    return a_fPhase - k_fPulse * std::sin(2.0f * k_fTwoPi * a_fPhase) / (2.0f * k_fTwoPi);
}

CKGrpPushStack& AddPushGroup(CKLevelDraft& a_rLevel, const PushGear& a_rGear)
{
    Group& rGroup = *a_rLevel.NewGroup<Group>(a_rLevel.m_pMecas);
    rGroup.m_pRigClips = AddDictionary(a_rLevel, MakeRigClips());
    rGroup.m_apHeroClips = a_rGear.m_apHeroClips;
    rGroup.m_afHeroHeights.resize(a_rGear.m_apHeroClips.size());
    for (std::size_t i = 0; i < a_rGear.m_apHeroClips.size(); ++i)
    {
        CAnimatedNode& rRig = *rGroup.m_apHeroRigs.emplace_back(&AddRig(a_rLevel));
        for (u32 spot = 0; spot < Group::k_SpotCount; ++spot)
        {
            auto* pSpot = rGroup.m_aapSpots[spot].emplace_back(a_rLevel.New<CSGHotSpot>());
            pSpot->m_pOwner = &rRig;
            pSpot->m_ui8Bone = u8(1 + spot);
        }
    }
    rGroup.m_pGrabIconData = a_rGear.m_pGrabIcon;
    rGroup.m_pTeamIconData = a_rGear.m_pTeamIcon;
    rGroup.m_pDustFx = a_rGear.m_pDust;
    rGroup.m_pSounds = a_rGear.m_pCalls;
    rGroup.m_pIndicatorNode = a_rGear.m_pSign;
    return rGroup;
}

void LeaveVeil(const CNode& a_rBlock, f32 a_fThins, f32 a_fSlimmer)
{
    const CKVector3 vSides = {a_fSlimmer, 0.0f, a_fSlimmer};
    for (CGeometry* p = a_rBlock.m_pFirstGeometry; p; p = p->m_pNextGeometry)
        if (auto* pShown = CastTo<CShowObstacles>(p))
            for (CShowObstacles::Obstacle& r : pShown->m_aObstacles)
            {
                r.m_bStays = false;
                r.m_bLeavesFoot = true;
                r.m_fThins = a_fThins;
                for (CKBox& rBox : r.m_aBoxes)
                    rBox = {rBox.maximum - vSides, rBox.minimum + vSides};
            }
}

static void HollowSides(CCollisionMeshBase& a_rMesh, f32 a_fDepth)
{
    const std::size_t sides = a_rMesh.m_aEdges.size();
    for (std::size_t i = 0; i < sides; ++i)
    {
        CCollisionMeshBase::Edge half = a_rMesh.m_aEdges[i];
        const CKVector3 vMiddle =
            MixVector3(a_rMesh.m_aVertices[half.m_ui16A], a_rMesh.m_aVertices[half.m_ui16B], 0.5f);
        half.m_ui16A = a_rMesh.m_aEdges[i].m_ui16B = u16(a_rMesh.m_aVertices.size());
        a_rMesh.m_aVertices.push_back(vMiddle - GetUnit(FlattenXZ(vMiddle)) * a_fDepth);
        a_rMesh.m_aEdges.push_back(half);
    }
    a_rMesh.BuildIndex();
}

CKHkPushStack& AddPushBlock(Stage& a_rStage, CKGrpPushStack& a_rGroup, const Place& a_rPlace, PushDraft a_Draft)
{
    auto& rBlock = *a_rStage.m_rLevel.New<CKHkPushStack>();
    AddPushBlock(a_rStage, a_rGroup, rBlock, a_rPlace, std::move(a_Draft));
    return rBlock;
}

void AddPushBlock(Stage& a_rStage, CKGrpPushStack& a_rGroup, CKHkPushStack& a_rBlock, const Place& a_rPlace,
                  PushDraft a_Draft)
{
    SampleLevel& rLevel = a_rStage.m_rLevel;
    const Place cell = {
        {std::floor(a_rPlace.m_vPoint.x) + 0.5f, a_rPlace.m_vPoint.y, std::floor(a_rPlace.m_vPoint.z) + 0.5f},
        90.0f * std::round(a_rPlace.m_fHeading / 90.0f)};
    a_rGroup.AddMember(&a_rBlock);
    a_rBlock.m_pGroup = &a_rGroup;
    Model top;
    top.AddPlatform({}, {a_Draft.m_fWidth, a_Draft.m_fHeight, a_Draft.m_fWidth});
    top.m_aSolids.front().m_bGivesWay = true; // or whoever pushes it towards the eye would draw that close to him
    a_Draft.m_Model.m_aSolids = top.m_aSolids;
    a_rBlock.m_pNode = a_Draft.m_pNode;
    if (!a_rBlock.m_pNode)
        a_rBlock.m_pNode = a_rStage.AddMovable(std::move(a_Draft.m_Model),
                                               a_rStage.GetRoot(cell.ToWorld({0, a_Draft.m_fHeight, 0})), cell);
    constexpr f32 k_fHidesWhole = 1.5f, k_fBeside = 0.35f; // whoever holds it there, or is about to jump onto it
    LeaveVeil(*a_rBlock.m_pNode, a_Draft.m_fHeight > k_fHidesWhole ? 0.8f : 0.5f, k_fBeside);
    a_rBlock.m_pNode->SetModellingMatrix(cell.GetMatrix());
    LimitTree(*a_rBlock.m_pNode);
    a_rBlock.m_ui32Sector = u32(std::max(a_rBlock.m_pNode->GetSectorNumber(), 0));
    a_rBlock.m_ui32Flags |= CKHkPushStack::k_HeldByButton | a_Draft.m_ui32Flags;
    a_rBlock.m_v3HomePosition = a_rBlock.m_v3SolvedPosition = cell.m_vPoint;
    a_rBlock.m_v3RightHint = cell.GetMatrix().right;

    a_rBlock.m_pCollisionMesh = AddMovingPlatform(rLevel, *a_rBlock.m_pNode, top.m_aSolids.front());
    if (a_Draft.m_fHollow > 0.0f)
        HollowSides(*a_rBlock.m_pCollisionMesh, a_Draft.m_fHollow);
    auto* pTop = rLevel.New<CSGHotSpot>();
    pTop->m_pOwner = a_rBlock.m_pNode;
    pTop->m_vPosition = k_vUpwards * a_Draft.m_fHeight;
    a_rBlock.m_pLinkedObject = pTop;
    a_rBlock.m_pSounds = a_Draft.m_pSounds;
    a_rBlock.m_fTopHeight = a_Draft.m_fHeight;
    a_rBlock.m_pPromptSet = a_Draft.m_pPrompts;
    a_rBlock.m_pSekensLauncher = a_Draft.m_pWords;
    a_rBlock.m_pMoveFx = a_Draft.m_pTrail;
    a_rBlock.m_pImpactFx = a_rBlock.m_pAppearFx = a_Draft.m_pPuff;
}

// Wheels go on by whole spokes with every cell.
static gfx::Clip MakeRollingClip(std::span<const CKVector3> a_avAxles, f32 a_fRadius)
{
    constexpr f32 k_fSpokes = 36.0f;
    const f32 turn = k_fSpokes * std::round(k_fRadiansToDegrees / (a_fRadius * k_fSpokes));
    gfx::Clip clip;
    clip.m_fDuration = k_fPushSeconds;
    clip.m_fRadius = 4.0f;
    clip.m_aTracks.resize(1 + a_avAxles.size());
    clip.m_aTracks[0].push_back({});
    for (std::size_t i = 0; i < a_avAxles.size(); ++i)
        for (const f32 phase : {0.0f, 0.5f, 1.0f})
        {
            gfx::KeyFrame key = {{}, a_avAxles[i]};
            QuatFromEulerDegrees(key.rotation, {phase * turn, 0, 0});
            clip.m_aTracks[1 + i].push_back({phase * k_fPushSeconds, key});
        }
    return clip;
}

CKHkPushObstacle& AddHeavyBlock(Stage& a_rStage, const Place& a_rPlace, HeavyDraft a_Draft)
{
    constexpr f32 k_fGap = 0.1f;
    constexpr u32 k_ui32Clips[] = {Group::k_MoveClip, Group::k_HoldClip, Group::k_HeroClipCount - 2};
    SampleLevel& rLevel = a_rStage.m_rLevel;
    const f32 wide = a_Draft.m_ui8Wide, deep = a_Draft.m_ui8Long;
    const f32 heading = 90.0f * std::round(a_rPlace.m_fHeading / 90.0f);
    const bool bTurned = std::abs(std::remainder(heading, 180.0f)) > 45.0f;
    const auto snap = [](f32 a_f, f32 a_fCells)
    {
        const f32 offset = 0.5f * std::fmod(a_fCells, 2.0f);
        return std::round(a_f - offset) + offset;
    };
    const Place middle = {{snap(a_rPlace.m_vPoint.x, bTurned ? deep : wide), a_rPlace.m_vPoint.y,
                           snap(a_rPlace.m_vPoint.z, bTurned ? wide : deep)},
                          heading};
    auto& rBlock = *rLevel.AddMeca<CKHkPushObstacle>();
    const gfx::Clip rolling = MakeRollingClip(a_Draft.m_avAxles, a_Draft.m_fWheel);
    CAnimatedNode* pNode = a_rStage.AddJointed(std::move(a_Draft.m_aModels),
                                               a_rStage.GetRoot(middle.ToWorld({0, a_Draft.m_fHeight, 0})), middle);
    rBlock.m_pNode = rBlock.m_pStandingNode = pNode;
    LimitTree(*pNode);
    rBlock.m_pBodyClips = AddDictionary(rLevel, {rolling});
    Model body;
    body.AddPlatform({}, {wide - k_fGap, a_Draft.m_fHeight, deep - k_fGap});
    rBlock.m_pMainMesh = AddMovingPlatform(rLevel, *pNode, body.m_aSolids.front());
    rBlock.m_ui8SizeX = a_Draft.m_ui8Wide;
    rBlock.m_ui8SizeZ = a_Draft.m_ui8Long;
    rBlock.m_fHeight = a_Draft.m_fHeight;
    rBlock.m_ui8WhenUndone = CKHkPushObstacle::k_FirstSide * (a_Draft.m_bBothWays ? 3 : 1);

    auto* pAnchor = rLevel.New<CNode>();
    rLevel.m_pSceneRoot->AddChild(*pAnchor);
    pAnchor->SetModellingMatrix(middle.GetMatrix());
    rBlock.m_pAnchorNode = pAnchor;
    const std::size_t heroes = a_Draft.m_apHeroClips.size();
    for (u32 side = 0; side < rBlock.m_aapSpots.size(); ++side)
    {
        rBlock.m_aapSpots[side].resize(heroes);
        const f32 way = side == 0 ? 1.0f : -1.0f;
        for (std::size_t i = 0; i < heroes && side < 2; ++i)
        {
            auto* pSpot = rBlock.m_aapSpots[side][i] = rLevel.New<CSGHotSpot>();
            pSpot->m_pOwner = pAnchor;
            const f32 across = heroes > 1 ? f32(i) / f32(heroes - 1) - 0.5f : 0.0f;
            pSpot->m_vPosition = {across * (wide - 1.0f), 0.0f, -way * 0.5f * (deep + 1.0f)};
            QuatFromEulerDegrees(pSpot->m_qRotation, {0, side == 0 ? 0.0f : 180.0f, 0});
        }
    }
    for (CAnimationDictionary* pClips : a_Draft.m_apHeroClips)
    {
        auto* pOwn = rBlock.m_apHeroClips.emplace_back(rLevel.New<CAnimationDictionary>());
        pOwn->m_ui32Rows = u32(std::size(k_ui32Clips));
        for (const u32 clip : k_ui32Clips)
            pOwn->m_aui32References.push_back(pClips->m_aui32References[clip]);
    }
    rBlock.m_pIconData = a_Draft.m_pIcon;
    rBlock.m_pSounds = a_Draft.m_pSounds;
    rBlock.m_pStrainDustFx = a_Draft.m_pDust;
    return rBlock;
}

void AddPushField(Stage& a_rStage, const CKBox& a_rField)
{
    constexpr u16 k_ui16Land = 0;
    constexpr f32 k_fAbove = 0.1f, k_fHeadroom = 6.0f, k_fElbowRoom = 0.05f, k_fRunUp = 1.0f, k_fStep = 0.2f;
    PathMap map(a_rStage.m_rLevel);
    const auto& rapNodes = a_rStage.m_rLevel.GetService<CKSrvPathFinding>()->m_apNodes;
    const u16 before = u16(rapNodes.size());
    const u16 field =
        map.AddArea(a_rField.minimum + k_vUpwards * k_fAbove, a_rField.maximum + k_vUpwards * k_fHeadroom);
    const CKBox box = rapNodes[field]->m_Box;
    const auto isIn = [](const CKBox& a_rBox, const CKVector3& a_vCell) {
        return IsPointInBox(a_rBox, {a_vCell.x, a_rBox.maximum.y, a_vCell.z});
    };
    map.CloseWhereIn(field,
                     [&](const CKVector3& a_vCell)
                     {
                         return std::ranges::any_of(a_rStage.m_aSolids, [&](const Model::Solid& r)
                                                    { return r.Contains(a_vCell, k_fElbowRoom); });
                     });
    map.CloseWhereIn(k_ui16Land, [&](const CKVector3& a_vCell) { return isIn(box, a_vCell); });
    map.Join(k_ui16Land, field, CKPFPassability::k_Walk, k_fRunUp);
    for (u16 node = 1; node < before; ++node)
    {
        const CKBox& rOther = rapNodes[node]->m_Box;
        if (!BoxesTouch(rOther, box))
            continue;
        const bool bLevel = rOther.minimum.y < box.minimum.y + k_fStep; // the room around a door
        if (bLevel)
            map.CloseWhereIn(field, [&](const CKVector3& a_vCell) { return isIn(rOther, a_vCell); });
        map.Join(field, node, bLevel ? CKPFPassability::k_Walk : CKPFPassability::k_Jump,
                 bLevel ? k_fRunUp : 2.0f * k_fRunUp);
    }
}
