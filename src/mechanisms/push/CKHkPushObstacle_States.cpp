#include "audio/CKSoundList.h"
#include "camera/CKQuakeCameraLauncher.h"
#include "core/CKMessage.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "core/CKYellowPages.h"
#include "engine/CKMessages.h"
#include "fx/CKSrvFx.h"
#include "fx/effects/CKExplosionFx.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "game/CKCommonGameManager.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "input/CKInput.h"
#include "input/CKVibrationData.h"
#include "mechanisms/push/CKPushGone.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/CKBoundingVolumeBase.h"
#include "world/CKPFCellGrid.h"
#include "world/CKSrvPathFinding.h"

#include <algorithm>
#include <cmath>

// Where the block is, and how it gets there.

namespace
{
constexpr CKPFPassability k_Anybody = {.m_ui32Flags = CKPFPassability::k_Kinds | CKPFPassability::k_Moves |
                                                      CKPFPassability::k_AvoidsBlocked};
constexpr f32 k_fDeep = 0.5f; // what it doesn't go down
constexpr f32 k_fKnee = 0.6f;
} // namespace

// --- Its place

CKVector3 CKHkPushObstacle::GetPlace(i8 a_i8CellX, i8 a_i8CellZ) const
{
    return m_v3Start + CKVector3{f32(a_i8CellX), 0.0f, f32(a_i8CellZ)} * CKPFCellGrid::GetCellSize();
}

void CKHkPushObstacle::Place(const CKVector3& a_vPlace)
{
    for (CNode* pNode : {m_pStandingNode, m_pAnchorNode, m_pFallenNode})
        if (pNode)
        {
            pNode->SetPosition(a_vPlace);
            pNode->UpdateWorldMatrix();
        }
    for (CCollisionMeshBase* pMesh : {m_pMainMesh, m_pUpperMesh, m_pFallenMesh})
        if (pMesh)
            pMesh->UpdateFromNode();
}

void CKHkPushObstacle::ShowAs(bool a_bFallen, bool a_bSolid)
{
    m_pStandingNode->SetHidden(a_bFallen || m_bHidden);
    if (m_pFallenNode)
        m_pFallenNode->SetHidden(!a_bFallen || m_bHidden);
    const bool bSolid = a_bSolid && !m_bHidden, bStands = bSolid && !a_bFallen, bLies = bSolid && a_bFallen;
    for (const auto& [pMesh, bOn] : {std::pair(m_pMainMesh, bStands), {m_pUpperMesh, bStands}, {m_pFallenMesh, bLies}})
        if (pMesh && bool(pMesh->m_ui16Flags & CCollisionMeshBase::k_Enabled) != bOn)
            pMesh->SetEnabled(bOn);
}

CKVector3 CKHkPushObstacle::GetHalfSize() const
{
    const CKVector3& vAt = m_pStandingNode->GetWorldMatrix().at;
    const bool bTurned = std::abs(vAt.x) > std::abs(vAt.z);
    const f32 half = 0.5f * CKPFCellGrid::GetCellSize();
    return {half * f32(bTurned ? m_ui8SizeZ : m_ui8SizeX), 0.5f * m_fHeight,
            half * f32(bTurned ? m_ui8SizeX : m_ui8SizeZ)};
}

CKBox CKHkPushObstacle::GetFallenBox() const
{
    const f32 size = CKPFCellGrid::GetCellSize();
    const CKMatrix& rPlace = m_pStandingNode->GetWorldMatrix();
    const CKVector3 vMiddle = TransformPoint(rPlace, {size * f32(m_i8FallOffsetX), 0.0f, size * f32(m_i8FallOffsetZ)});
    const CKVector3 vHalf =
        TransformVector(rPlace, {0.5f * size * f32(m_ui8FallSizeX), 0.0f, 0.5f * size * f32(m_ui8FallSizeZ)});
    const CKVector3 avCorners[] = {vMiddle - vHalf, vMiddle + vHalf + k_vWorldUp * m_fHeight};
    CKBox box;
    GrowBoxByPoints(box, avCorners, 2);
    return box;
}

// Whoever finds his way goes round them.
void CKHkPushObstacle::HoldCells()
{
    const CKVector3 vHalf = GetHalfSize(), vPlace = GetPlace(m_i8CellX, m_i8CellZ), vFrom = m_bSteps ? m_vFrom : vPlace;
    const CKVector3 vTeam = m_bReady ? GetWay() * -CKPFCellGrid::GetCellSize() : CKVector3();
    const CKVector3 avCorners[] = {vPlace - vHalf, vPlace + vHalf, vFrom + vTeam - vHalf, vFrom + vTeam + vHalf};
    CKBox box;
    GrowBoxByPoints(box, avCorners, 4);
    box.minimum.y = vPlace.y;
    HoldCells(box);
}

void CKHkPushObstacle::HoldCells(const CKBox& a_rBox)
{
    constexpr f32 k_fInside = 0.3f;
    FreeCells();
    CKSrvPathFinding* pGraph = Pages().m_pSrvPathFinding;
    if (!pGraph)
        return;
    const f32 height = a_rBox.minimum.y + k_fInside;
    m_HeldCells = {{a_rBox.maximum.x - k_fInside, height, a_rBox.maximum.z - k_fInside},
                   {a_rBox.minimum.x + k_fInside, height, a_rBox.minimum.z + k_fInside}};
    m_bHoldsCells = true;
    pGraph->MarkCellsInRectangle(CKPFPosition::k_ui16NoNode, m_HeldCells.minimum, m_HeldCells.maximum, true);
}

void CKHkPushObstacle::FreeCells()
{
    if (std::exchange(m_bHoldsCells, false) && Pages().m_pSrvPathFinding)
        Pages().m_pSrvPathFinding->MarkCellsInRectangle(CKPFPosition::k_ui16NoNode, m_HeldCells.minimum,
                                                        m_HeldCells.maximum, false);
}

bool CKHkPushObstacle::FindGround(CKVector3& a_rvPoint) const
{
    const Gone gone(*this);
    const CKVector3 vStart = a_rvPoint + k_vWorldUp * std::max(m_fGroundTolerance, k_fDeep);
    CKGroundHit hit;
    Pages().m_pSrvCollision->FindGroundBelowPoints({}, &hit, &vStart, 1);
    if (hit.m_ui32Status == CKGroundHit::k_None || hit.m_pMesh->m_ui16StateFlags & CCollisionMeshBase::k_Bottomless)
        return false;
    CKVector3 vGround;
    hit.GetWorldPoint(vGround);
    a_rvPoint.y = vGround.y;
    return true;
}

// Into the cells before it. It keeps its height.
bool CKHkPushObstacle::CanStep() const
{
    constexpr f32 k_fRadius = 0.2f, k_fAlmost = 0.1f;
    constexpr i8 k_i8Farthest = 100;
    const f32 size = CKPFCellGrid::GetCellSize();
    const CKVector3 vWay = GetWay(), vAcross = CrossVector3(k_vWorldUp, vWay), vHalf = GetHalfSize();
    const CKVector3 vMiddle = GetPlace(m_i8CellX, m_i8CellZ);
    const f32 ahead = std::abs(DotVector3(vHalf, vWay)), aside = std::abs(DotVector3(vHalf, vAcross));
    if (std::max(std::abs(m_i8CellX), std::abs(m_i8CellZ)) >= k_i8Farthest)
        return false;
    const CKGrpHeroBase* pTeam = CKGrpHeroBase::Get();
    const CKSrvPathFinding& rGraph = *Pages().m_pSrvPathFinding;
    for (f32 across = 0.5f * size - aside; across < aside; across += size)
    {
        const CKVector3 vLast = vMiddle + vWay * (ahead - 0.5f * size) + vAcross * across;
        CKVector3 vCell = vLast + vWay * size;
        if (!FindGround(vCell) || vCell.y > vMiddle.y + m_fGroundTolerance ||
            (!m_pFallenNode && vCell.y < vMiddle.y - k_fDeep))
            return false;
        CKPFPosition place = {vCell + k_vWorldUp * k_fAlmost};
        if (rGraph.LocateNode(place) && !rGraph.IsWalkable(place, k_Anybody))
            return false;
        const Gone gone(*this);
        MoveStepResult result;
        const CKVector3 vKnee = k_vWorldUp * k_fKnee, vEnd = {vCell.x, vLast.y, vCell.z};
        if (Pages().m_pSrvCollision->MoveSegmentWithSlide(result, k_fRadius, vLast + vKnee, vEnd + vKnee) !=
            MoveStepResult::k_Free)
            return false;
        if (m_ui8Options & k_SolidWhenToppled || !pTeam)
            continue;
        for (CKHeroAccess* pHero : pTeam->GetAllHeroes())
        {
            const CKVector3 vOffset = pHero->GetPosition() - vCell;
            if (IsInTeam(*pHero) || std::abs(vOffset.x) >= 0.5f * size || std::abs(vOffset.z) >= 0.5f * size ||
                vOffset.y <= -k_fDeep || vOffset.y >= m_fHeight)
                continue;
            pHero->KeepFollowing();
            return false;
        }
    }
    return true;
}

bool CKHkPushObstacle::IsAtEdge() const
{
    const CKVector3 vWay = GetWay(), vMiddle = GetPlace(m_i8CellX, m_i8CellZ);
    const f32 ahead = std::abs(DotVector3(GetHalfSize(), vWay)) + 0.5f * CKPFCellGrid::GetCellSize();
    CKVector3 vGround = vMiddle + vWay * ahead;
    return FindGround(vGround) && vGround.y < vMiddle.y - k_fDeep;
}

// Whoever has got in its way is shoved along. A player's hero whom something holds up is crushed; friends find room.
void CKHkPushObstacle::MakeRoom(const CKBox& a_rBox, const CKVector3& a_vWay, bool a_bCrushes)
{
    constexpr f32 k_fAbove = 0.2f, k_fBefore = 0.02f, k_fThin = 0.1f;
    const CKGrpHeroBase* pTeam = CKGrpHeroBase::Get();
    for (CKHeroAccess* pHero : pTeam ? pTeam->GetAllHeroes() : std::span<CKHeroAccess* const>())
    {
        const CKVector3 vHero = pHero->GetPosition();
        if (IsInTeam(*pHero) || pHero->IsSuspended() || !IsPointInBox(a_rBox, vHero))
            continue;
        if (CKBaseObject* pOwner = pHero->GetOwner())
            SendMessage(*pOwner, k_MsgHeroRelease, pHero);
        if (pHero->GetOwner())
            continue;
        const CKVector3 vMiddle = MixVector3(a_rBox.minimum, a_rBox.maximum, 0.5f);
        const f32 ahead = 0.5f * std::abs(DotVector3(a_rBox.maximum - a_rBox.minimum, a_vWay)) + k_fBefore;
        CKVector3 vAhead = vHero + a_vWay * (ahead - DotVector3(vHero - vMiddle, a_vWay));
        // What lies before the cells that the block will cover.
        const CKVector3 vGoal = GetPlace(m_i8CellX, m_i8CellZ);
        const f32 beyond = std::abs(DotVector3(GetHalfSize(), a_vWay)) + 0.5f * CKPFCellGrid::GetCellSize();
        const CKVector3 vBeyond = vHero + a_vWay * (beyond - DotVector3(vHero - vGoal, a_vWay));
        const CKSrvPathFinding& rGraph = *Pages().m_pSrvPathFinding;
        CKPFPosition place = {vBeyond + k_vWorldUp * k_fAbove};
        const auto isWayFree = [&]
        {
            const Gone gone(*this);
            MoveStepResult result;
            const CKVector3 vKnee = k_vWorldUp * k_fKnee;
            return Pages().m_pSrvCollision->MoveSegmentWithSlide(result, k_fThin, vHero + vKnee, vAhead + vKnee) ==
                   MoveStepResult::k_Free;
        };
        const bool bFree = a_vWay != CKVector3() && rGraph.LocateNode(place) &&
                           rGraph.IsWalkable(place, pHero->GetPathAgent()) && FindGround(vAhead) && isWayFree();
        if (bFree)
            pHero->PlaceAt(vAhead, pHero->GetDirection());
        else if (pHero->IsControlled() && a_bCrushes)
            Crush(*pHero);
        else if (CKPFPosition hero = {vHero + k_vWorldUp * k_fAbove}; rGraph.LocateNode(hero))
            pHero->PlaceAt(rGraph.PutOnGround(rGraph.GetPathEnd(hero, k_Anybody)).m_vPoint, pHero->GetDirection());
    }
}

void CKHkPushObstacle::Crush(const CKHeroAccess& a_rHero)
{
    if (auto* pGame = CastTo<CKCommonGameManager>(Pages().m_pGameManager);
        pGame && pGame->GetPhase() != CKCommonGameManager::k_KnockOut)
        pGame->SetEntrySequence(0, a_rHero.GetHeroIndex());
}

// While its body comes down where it will lie.
void CKHkPushObstacle::CrushWhomItTouches()
{
    const CKBox box = GetFallenBox();
    for (const CKContactAccessorBase* pContact : Pages().m_pSrvCollision->GetContacts(m_pBodyVolume))
        if (const auto* pHero = CastTo<CKHeroAccess>(pContact->GetOther(m_pBodyVolume)->m_pOwner);
            pHero && pContact->IsActive() && pHero->IsControlled() && !IsInTeam(*pHero) &&
            IsPointInBox(box, pHero->GetPosition()))
            Crush(*pHero);
}

// --- What is seen of it

f32 CKHkPushObstacle::GetBodyClipTime(BodyClip a_eClip) const
{
    const gfx::Clip* pClip = m_pBodyClips ? m_pBodyClips->GetEntry(a_eClip) : nullptr;
    return pClip ? pClip->m_fDuration : 0.0f;
}

void CKHkPushObstacle::PlayBodyClip(BodyClip a_eClip)
{
    m_fStateTime = 0.0f;
    m_bImpact = false;
    if (auto* pBody = CastTo<CAnimatedNode>(m_pStandingNode); pBody && m_pBodyClips)
        pBody->SetAnimationNow(m_pBodyClips->GetEntry(a_eClip));
}

void CKHkPushObstacle::Impact()
{
    m_bImpact = true;
    if (!m_pRumble || !Pages().m_pInput)
        return;
    m_pRumble->m_pOwner = this;
    m_pRumble->m_fDuration = std::max(m_pRumble->m_fDuration, 0.0f);
    Pages().m_pInput->StartVibration(*m_pRumble);
}

// --- Its states

u8 CKHkPushObstacle::StateArrives(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Enter)
    {
        PlayBodyClip(k_ArriveClip);
        ShowAs(false, false);
        HoldCells();
    }
    if (a_ePhase != CKStatePhase::Update)
        return k_Arrives;
    m_fStateTime += a_pTimer->FrameTime();
    if (auto* pBody = CastTo<CAnimatedNode>(m_pStandingNode))
        pBody->AdvanceAnimationTime(a_pTimer->FrameTime());
    const bool bOver = m_fStateTime >= GetBodyClipTime(k_ArriveClip);
    if (!m_bImpact && (bOver || m_fStateTime >= m_fArrivalImpactTime))
    {
        Impact();
        PlayListSound(m_pSounds, k_ArriveSound);
        m_aEvents[k_ArrivedEvent].Send(this);
    }
    return bOver ? k_Waits : k_Arrives;
}

u8 CKHkPushObstacle::StateWaits(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Leave)
        HideIcon();
    if (a_ePhase == CKStatePhase::Enter)
    {
        PlayBodyClip(k_RestClip);
        ShowAs(false, true);
        PlayTeamClip(k_BraceClip);
        const CKVector3 vPlace = GetPlace(m_i8CellX, m_i8CellZ), vHalf = GetHalfSize();
        Place(vPlace);
        HoldCells();
        MakeRoom({vPlace + CKVector3{vHalf.x, m_fHeight - k_fDeep, vHalf.z}, vPlace - vHalf}, {}, false);
    }
    if (a_ePhase != CKStatePhase::Update)
        return k_Waits;
    const f32 seconds = a_pTimer->FrameTime();
    OfferToHeroes();
    TakePlaces(seconds);
    MoveTeam(seconds, seconds);
    if (m_fJoinDelay > 0.0f)
        return k_Waits;
    const Effort eEffort = Judge();
    return eEffort == Effort::Push     ? k_Moves
           : eEffort == Effort::Strain ? k_Strains
           : eEffort == Effort::Topple ? k_Topples
                                       : k_Waits;
}

void CKHkPushObstacle::BeginStep(f32 a_fProgress)
{
    m_vWay = GetWay();
    m_vFrom = GetPlace(m_i8CellX, m_i8CellZ);
    m_i8CellX = i8(m_i8CellX + std::lround(m_vWay.x));
    m_i8CellZ = i8(m_i8CellZ + std::lround(m_vWay.z));
    m_fProgress = a_fProgress;
    m_bSteps = true;
    HoldCells();
    if (m_pMarkerNode)
        m_pMarkerNode->SetPosition(GetPlace(m_i8CellX, m_i8CellZ));
    m_aEvents[m_vWay.x < -0.5f   ? k_FromXEvent
              : m_vWay.x > 0.5f  ? k_ToXEvent
              : m_vWay.z < -0.5f ? k_FromZEvent
                                 : k_ToZEvent]
        .Send(this);
}

// It is hard to set moving, and slows down into its last cell.
u8 CKHkPushObstacle::StateMoves(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8)
{
    constexpr f32 k_fStarts = 0.4f, k_fEnds = 0.2f, k_fLeast = 0.1f, k_fLongestStep = 1.0f / 60.0f, k_fClip = 0.8f,
                  k_fBody = 0.35f;
    if (a_ePhase == CKStatePhase::Leave)
    {
        StopListSound(m_pSounds, k_MoveSound);
        m_bSteps = m_bChained = false;
        return k_Moves;
    }
    if (a_ePhase == CKStatePhase::Enter)
    {
        PlayTeamClip(k_PushClip);
        m_bChained = false;
        BeginStep(0.0f);
        return k_Moves;
    }
    const f32 size = CKPFCellGrid::GetCellSize();
    const f32 duration = m_aTeam.empty() ? k_fClip : std::max(m_aTeam.back().m_pHero->GetAnimationDuration(), k_fLeast);
    const bool bAtEnd = m_fProgress > size - k_fEnds;
    const Effort eNext = bAtEnd ? Judge() : Effort::Push;
    const bool bGoesOn = eNext == Effort::Push || eNext == Effort::Topple;
    f32 clip = 0.0f;
    for (f32 left = a_pTimer->FrameTime(); left > 0.0f; left -= k_fLongestStep)
    {
        const f32 step = std::min(left, k_fLongestStep);
        f32 advance = step;
        if (!m_bChained && m_fProgress < k_fStarts)
            advance = 2.5f * step * m_fProgress;
        else if (!bGoesOn)
            advance = 5.0f * step * (size - m_fProgress);
        advance = std::max(advance, k_fLeast * step);
        m_fProgress += advance * size / duration;
        clip += advance;
    }
    if (m_pStrainDustFx)
        m_pStrainDustFx->AddTrailParticle(m_pStandingNode->GetWorldPosition());
    if (m_pTrailFx && !(m_ui8Options & k_NoTrail))
        m_pTrailFx->AddTrailParticle(m_pStandingNode->GetWorldPosition());
    LoopListSound(m_pSounds, k_MoveSound);

    u8 next = k_Moves;
    if (m_fProgress >= size)
    {
        TakePlaces(a_pTimer->FrameTime());
        const Effort eEffort = Judge();
        m_bChained = eEffort == Effort::Push;
        if (m_bChained)
            BeginStep(m_fProgress - size);
        else
            next = eEffort == Effort::Strain ? k_Strains : eEffort == Effort::Topple ? k_Topples : k_Waits;
    }
    const CKVector3 vPlace = next == k_Moves ? m_vFrom + m_vWay * m_fProgress : GetPlace(m_i8CellX, m_i8CellZ);
    Place(vPlace);
    MoveTeam(a_pTimer->FrameTime(), clip);
    if (auto* pBody = CastTo<CAnimatedNode>(m_pStandingNode))
        pBody->AdvanceAnimationTime(clip);
    const CKVector3 vHalf = GetHalfSize(), vBefore = m_vWay * k_fBody;
    const CKVector3 avCorners[] = {vPlace - vHalf + vBefore, vPlace + vHalf + vBefore};
    CKBox box = {{vPlace.x, vPlace.y + m_fHeight - k_fDeep, vPlace.z}, vPlace - k_vWorldUp * k_fDeep};
    for (const CKVector3& v : avCorners)
    {
        box.maximum = {std::max(box.maximum.x, v.x), box.maximum.y, std::max(box.maximum.z, v.z)};
        box.minimum = {std::min(box.minimum.x, v.x), box.minimum.y, std::min(box.minimum.z, v.z)};
    }
    MakeRoom(box, m_vWay, true);
    return next;
}

u8 CKHkPushObstacle::StateStrains(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Leave)
    {
        StopListSound(m_pSounds, k_StrainSound);
        return k_Strains;
    }
    if (a_ePhase == CKStatePhase::Enter)
    {
        PlayBodyClip(k_RestClip);
        Place(GetPlace(m_i8CellX, m_i8CellZ));
        HoldCells();
        PlayTeamClip(k_PushClip);
        if (IsTeamComplete())
            m_aEvents[k_StrainsEvent].Send(this);
        return k_Strains;
    }
    const f32 seconds = a_pTimer->FrameTime();
    m_fStateTime += seconds;
    TakePlaces(seconds);
    if (GetState() != k_Strains)
        return GetState(); // the team has gone
    MoveTeam(seconds, seconds);
    if (IsTeamComplete())
    {
        LoopListSound(m_pSounds, k_StrainSound);
        if (m_pStrainDustFx && !(m_ui8Options & k_NoDust))
            m_pStrainDustFx->AddTrailParticle(m_pStandingNode->GetWorldPosition());
    }
    const f32 clip = m_aTeam.empty() ? 0.0f : m_aTeam.back().m_pHero->GetAnimationDuration();
    return m_fStateTime >= std::min(m_fStrainTime, clip) ? k_Waits : k_Strains;
}

u8 CKHkPushObstacle::StateTopples(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8)
{
    const bool bTouches = m_ui8Options & k_SolidWhenToppled && m_pBodyVolume;
    if (a_ePhase == CKStatePhase::Leave)
    {
        Pages().m_pSrvCollision->DisableVolume(m_pBodyVolume);
        return k_Topples;
    }
    if (a_ePhase == CKStatePhase::Enter)
    {
        ShowAs(false, !bTouches);
        if (bTouches)
            Pages().m_pSrvCollision->EnableVolume(m_pBodyVolume);
        PlayBodyClip(k_ToppleClip);
        PlayTeamClip(k_FallClip);
        m_aEvents[k_TopplesEvent].Send(this);
        Place(GetPlace(m_i8CellX, m_i8CellZ));
        if (m_ui8Options & k_KeepsTeam)
            PlayListSound(m_pSounds, k_ToppleSound);
        return k_Topples;
    }
    const f32 seconds = a_pTimer->FrameTime();
    m_fStateTime += seconds;
    if (auto* pBody = CastTo<CAnimatedNode>(m_pStandingNode))
        pBody->AdvanceAnimationTime(seconds);
    for (std::size_t i = m_aTeam.size(); i-- > 0;)
        if (m_aTeam[i].m_pHero->IsAnimationEnding(seconds))
            DropPusher(i);
    MoveTeam(seconds, seconds);
    if (bTouches)
        CrushWhomItTouches();
    const bool bOver = m_fStateTime >= GetBodyClipTime(k_ToppleClip);
    if (!m_bImpact && (bOver || m_fStateTime >= m_fToppleImpactTime))
    {
        const CKBox box = GetFallenBox();
        CKVector3 vGround = MixVector3(box.minimum, box.maximum, 0.5f);
        FindGround(vGround);
        if (!bTouches)
            MakeRoom(box, {}, true);
        Impact();
        if (!(m_ui8Options & k_KeepsTeam))
            PlayListSound(m_pSounds, k_ToppleSound);
        if (m_pFallDustFx)
            m_pFallDustFx->StartBurst(vGround);
        if (m_pQuakeLauncher && m_ui8Options & k_ShakesView)
            m_pQuakeLauncher->Launch();
        if (auto* pBlast =
                Pages().m_pSrvFx ? Pages().m_pSrvFx->Take<CKExplosionNodeFx>(m_pImpactFxData, this) : nullptr)
        {
            pBlast->SetPosition(vGround, this);
            pBlast->Start(this);
            pBlast->Release(this);
        }
    }
    if (!bOver)
        return k_Topples;
    ReleaseTeam();
    ShowAs(true, true);
    HoldCells(GetFallenBox());
    m_aEvents[k_ToppledEvent].Send(this);
    return k_ui8NoState;
}
