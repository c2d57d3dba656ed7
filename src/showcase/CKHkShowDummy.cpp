#include "showcase/CKHkShowDummy.h"

#include "core/CKAngles.h"
#include "core/CKApproach.h"
#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "core/CKYellowPages.h"
#include "enemies/CKGrpEnemyBase.h"
#include "engine/CKMessages.h"
#include "fx/CKSrvFx.h"
#include "fx/effects/CKExplosionFx.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "hero/CKHitRecords.h"
#include "input/CKVibrationData.h"
#include "render/CAnimatedNode.h"
#include "render/CKBoundingVolumeBase.h"
#include "render/CSGHotSpot.h"
#include "render/CSGRootNode.h"
#include "world/CKGroundProbe.h"
#include "world/CKSrvCollision.h"
#include "world/CKVolumeMask.h"

#include <algorithm>

static const CKClassDescriptor<CKHkShowDummy> s_Descriptor;

namespace
{
constexpr f32 k_fLying = k_fPi * 0.47f;
constexpr f32 k_fGravity = 18.0f;
constexpr f32 k_fHeight = 1.7f;
} // namespace

CKHkShowDummy::CKHkShowDummy()
    : m_States(*this,
               []
               {
                   static constexpr CKStateSwitch<CKHkShowDummy>::Handler k_aStates[] = {
                       &CKHkShowDummy::Stand, &CKHkShowDummy::Strike, &CKHkShowDummy::BeHeld, &CKHkShowDummy::Fly,
                       &CKHkShowDummy::Lie};
                   return std::span(k_aStates);
               }())
{
}

void CKHkShowDummy::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pBody, m_pFist, m_pBack, m_fStrikePause, m_ui32Strength, m_pBlowFx);
}

void CKHkShowDummy::Activate()
{
    if (CKGrpEnemyBase* pGroup = CKGrpEnemyBase::Get())
        pGroup->RegisterActive(this);
}

void CKHkShowDummy::Deactivate()
{
    if (CKGrpEnemyBase* pGroup = CKGrpEnemyBase::Get())
        pGroup->UnregisterActive(this);
}

void CKHkShowDummy::OnLevelStart()
{
    if (m_pNode)
    {
        m_pNode->UpdateWorldMatrix();
        m_vHome = m_pNode->GetWorldPosition();
        m_vHomeFacing = m_pNode->GetWorldMatrix().at;
    }
    if (auto* pFigure = CastTo<CAnimatedNode>(m_pNode))
        pFigure->SetWatched(true); // nobody is hit by what he doesn't see
    OnLevelRestart();
}

void CKHkShowDummy::OnLevelRestart()
{
    m_pHolder = m_pThrower = nullptr;
    m_pThrowTarget = nullptr;
    if (m_pNode && m_pNode->m_pParent != Pages().m_pSceneRoot)
        Pages().m_pSceneRoot->AddChild(*m_pNode);
    m_vPosition = m_vHome;
    m_vFacing = m_vHomeFacing;
    m_vLean = m_vLeanSpeed = m_vVelocity = {};
    m_fLift = 0.0f;
    m_Attackers.Clear();
    m_ui32HitPoints = m_ui32Strength;
    m_ui32BlowsTaken = 0;
    m_States.SwitchTo(k_Stands);
    PlaceNode();
    Pages().m_pSrvCollision->EnableTargetVolume(m_pBody);
}

void CKHkShowDummy::Update(const CKTimer& a_rTimer)
{
    const f32 time = a_rTimer.FrameTime();
    m_fStateTime += time;
    FeelBlows(time);
    m_States.Update(a_rTimer);
    Sway(time);
    PlaceNode();
}

// --- What heroes ask

i32 CKHkShowDummy::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (a_ui16Message == k_MsgGetTargetPoint)
        if (auto* pAim = a_rPayload.GetRecord<CKAimRequest>())
        {
            pAim->m_vPoint = m_vPosition + k_vWorldUp;
            return k_Handled;
        }
    if (a_ui16Message == k_MsgGetHit)
        if (auto* pHit = a_rPayload.GetRecord<CKHitQuery>())
        {
            pHit->m_fSpeed = 5.0f;
            pHit->m_fVerticalSpeed = 4.0f;
            pHit->m_fBrakeFactor = 1.0f;
            pHit->m_vSource = m_vPosition;
            pHit->m_ui8Damage = 1;
            return k_Handled;
        }
    if (a_ui16Message == k_MsgDescribeHit)
        if (auto* pHit = a_rPayload.GetRecord<CKHitRecord>(); pHit && GetFighter())
        {
            GetFighter()->DescribeAttack(*pHit, m_pHolder ? HeroAttack::None : HeroAttack::Throw);
            if (!m_pHolder)
                m_vVelocity *= 0.3f; // the other one has the rest
            return k_Handled;
        }
    return Super::HandleMessage(a_ui16Message, a_rPayload);
}

CKHeroAccess* CKHkShowDummy::GetFighter() const
{
    return m_pHolder ? m_pHolder : m_States.m_ui8Current == k_Flies ? m_pThrower : nullptr;
}

bool CKHkShowDummy::IsTargetable() const
{
    return !(m_ui32Flags & k_OutOfPlay) && !m_pHolder && m_States.m_ui8Current <= k_Strikes;
}

f32 CKHkShowDummy::GetCollisionRadius() const
{
    return m_pBody ? m_pBody->m_fRadius : 0.0f;
}

// --- In somebody's hands, and out of them

CKHeroAccess* CKHkShowDummy::SetHolder(CKHeroAccess& a_rHero)
{
    if (!m_pHolder)
        m_States.SwitchTo(k_IsHeld);
    return Super::SetHolder(a_rHero);
}

void CKHkShowDummy::ClearHolder(const CKHeroAccess& a_rHero)
{
    const bool bLetsGo = m_pHolder == &a_rHero;
    Super::ClearHolder(a_rHero);
    if (!bLetsGo)
        return;
    ResetPositionFromNode(false);
    m_vVelocity = {};
    m_States.SwitchTo(m_ui32Flags & k_Lifted ? k_Flies : k_Stands);
}

void CKHkShowDummy::SetStrikesWhileCarried(bool a_bOn)
{
    m_bStrikesOthers = a_bOn;
}

void CKHkShowDummy::OnThrownAtTarget(CKHeroAccess& a_rThrower, CKBaseObject* a_pTarget)
{
    Super::OnThrownAtTarget(a_rThrower, a_pTarget);
    const auto* pTarget = CastTo<CKHkBase>(a_pTarget);
    const CKVector3 vWay =
        pTarget && pTarget->m_pNode ? pTarget->m_pNode->GetWorldPosition() - m_vPosition : a_rThrower.GetDirection();
    constexpr f32 k_fSpeed = 12.0f;
    const f32 time = std::max(LengthVector3(FlattenXZ(vWay)) / k_fSpeed, 0.1f);
    m_vVelocity = vWay * (1.0f / time) + k_vWorldUp * (0.5f * k_fGravity * time);
    m_States.SwitchTo(k_Flies);
}

void CKHkShowDummy::OnThrownInDirection(CKHeroAccess& a_rThrower, const CKVector3& a_vDirection)
{
    Super::OnThrownInDirection(a_rThrower, a_vDirection);
    m_vVelocity = m_vKnockbackDir * 9.0f + k_vWorldUp * 3.0f;
    m_States.SwitchTo(k_Flies);
}

// In a high arc, so that the other hero can jump for him.
void CKHkShowDummy::OnDroppedOn(CKHeroAccess& a_rThrower, CKBaseObject* a_pObject)
{
    Super::OnDroppedOn(a_rThrower, a_pObject);
    m_ui32Flags &= ~k_Lifted; // he feels the blow that catches him
    constexpr f32 k_fUp = 9.0f;
    const auto* pHero = CastTo<CKHeroAccess>(a_pObject);
    const CKVector3 vWay = pHero ? FlattenXZ(pHero->GetPosition() - m_vPosition) : CKVector3();
    m_vVelocity = vWay * (k_fGravity / (2.0f * k_fUp)) + k_vWorldUp * k_fUp;
    m_States.SwitchTo(k_Flies);
}

// Out of the fight, until he gets up again. From in front of a hero he is flung away; a whirlwind lets him fly on.
void CKHkShowDummy::EnterReleasedState()
{
    CKVector3 vThrow = m_pHolder ? m_vVelocity : CKVector3();
    if (m_pHolder && !(m_ui32Flags & k_Lifted))
        vThrow = m_pHolder->GetDirection() * 8.0f + k_vWorldUp * 4.0f;
    Super::EnterReleasedState();
    m_ui32Flags &= ~k_Released;
    m_vVelocity = vThrow;
    m_States.SwitchTo(k_Flies);
}

// --- Blows

void CKHkShowDummy::FeelBlows(f32 a_fFrameTime)
{
    for (const CKContactAccessorBase* pContact : Pages().m_pSrvCollision->GetContacts(m_pBody))
    {
        const CKBoundingVolumeBase& rOther = *pContact->GetOther(m_pBody);
        CKHitRecord hit = {.m_pVictim = this};
        if (pContact->IsActive() && rOther.m_pOwner && rOther.m_ui16VolumeMask & VolumeMask::k_Attacks &&
            !(m_ui32Flags & k_Lifted) && m_Attackers.Add(&rOther, rOther.m_pOwner) && DescribeBlow(rOther, hit))
        {
            ShowBlow(hit, pContact->GetPoint());
            const auto* pOwner = CastTo<CKHkBase>(rOther.m_pOwner);
            TakeBlow(hit, pOwner && pOwner->m_pNode ? pOwner->m_pNode->GetWorldPosition() : rOther.GetWorldPosition());
        }
    }
    m_Attackers.Update(a_fFrameTime);
}

// A blast has a number of its own; whoever owns it may long be doing something else.
bool CKHkShowDummy::DescribeBlow(const CKBoundingVolumeBase& a_rVolume, CKHitRecord& a_rHit)
{
    auto* pHero = a_rVolume.m_ui32Runtime != 0 ? CastTo<CKHeroAccess>(a_rVolume.m_pOwner) : nullptr;
    if (!pHero)
        return SendRecord(*a_rVolume.m_pOwner, k_MsgDescribeHit, a_rHit) == k_Handled &&
               a_rHit.m_eAttack != HeroAttack::None;
    pHero->DescribeAttack(a_rHit, static_cast<HeroAttack>(a_rVolume.m_ui32Runtime));
    return true;
}

// Seen, heard and felt at once.
void CKHkShowDummy::ShowBlow(const CKHitRecord& a_rHit, const CKVector3& a_vWhere)
{
    CKSrvFx* pEffects = Pages().m_pSrvFx;
    auto* pBlow = pEffects ? pEffects->Take<CKExplosionNodeFx>(m_pBlowFx, this) : nullptr;
    if (!pBlow)
        return;
    const auto* pHero = CastTo<CKHeroAccess>(a_rHit.m_pAttacker);
    m_pBlowFx->SetPad(pHero && pHero->IsControlled() ? pHero->GetControllingPlayer() : CKVibrationData::k_ui8NoPad);
    pBlow->SetPosition(a_vWhere, this);
    pBlow->Start(this);
    pBlow->Release(this);
}

void CKHkShowDummy::TakeBlow(const CKHitRecord& a_rHit, const CKVector3& a_vFrom)
{
    constexpr f32 k_fThrows = 3.0f;
    constexpr f32 k_fLeastThrow = 5.0f;
    constexpr u32 k_ui32Down = 4; // the way that the hardest blows go
    constexpr f32 k_fSway = 1.8f;
    ++m_ui32BlowsTaken;
    m_ui32HitPoints -= std::min<u32>(a_rHit.m_ui16Damage, m_ui32HitPoints);
    m_vKnockbackDir = FlattenXZ(m_vPosition - a_vFrom);
    if (NormalizeVector3(m_vKnockbackDir) == 0.0f)
        m_vKnockbackDir = -m_vFacing;
    m_vLeanSpeed += m_vKnockbackDir * (k_fSway * a_rHit.m_fKnockBackSpeed);
    if (m_pHolder)
        return;
    const bool bThrown =
        a_rHit.m_fStrength >= k_fThrows || a_rHit.m_ui32Direction == k_ui32Down || m_ui32HitPoints == 0;
    const f32 speed = bThrown ? std::max(a_rHit.m_fKnockBackSpeed, k_fLeastThrow) : 0.5f * a_rHit.m_fKnockBackSpeed;
    m_vVelocity = m_vKnockbackDir * speed;
    if (!bThrown)
        return;
    m_vVelocity.y = 0.6f * speed;
    m_States.SwitchTo(k_Flies);
}

// --- What he does

u8 CKHkShowDummy::Stand(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Enter)
    {
        SetBodyMask(VolumeMask::k_Solid | VolumeMask::k_Touches);
        m_ui32Flags &= ~(k_Thrown | k_Dropped | k_Lifted | k_OutOfPlay);
        m_pThrower = nullptr;
        m_pThrowTarget = nullptr;
        m_vUprightLean = {};
        m_fStateTime = 0.0f;
    }
    if (a_ePhase != CKStatePhase::Update)
        return k_Stands;
    Walk(a_pTimer->FrameTime());
    Slide(a_pTimer->FrameTime());
    const CKHeroAccess* pHero = FindHeroAhead();
    if (!pHero || m_fStrikePause <= 0.0f)
        return k_Stands;
    TurnTowards(pHero->GetPosition() - m_vPosition, 2.0f * a_pTimer->FrameTime());
    return m_fStateTime >= m_fStrikePause ? k_Strikes : k_Stands;
}

// He leans back, which warns, and comes down.
u8 CKHkShowDummy::Strike(const CKTimer*, CKStatePhase a_ePhase, u8)
{
    constexpr f32 k_fWarning = 0.5f;
    constexpr f32 k_fEnd = 0.8f;
    CKSrvCollision& rCollision = *Pages().m_pSrvCollision;
    switch (a_ePhase)
    {
    case CKStatePhase::Enter:
        m_fStateTime = 0.0f;
        m_vUprightLean = m_vFacing * -0.5f;
        break;
    case CKStatePhase::Update:
        if (m_fStateTime >= k_fWarning)
        {
            m_vUprightLean = m_vFacing * 0.6f;
            rCollision.EnableVolume(m_pFist);
        }
        break;
    case CKStatePhase::Leave:
        rCollision.DisableVolume(m_pFist);
        break;
    }
    return m_fStateTime < k_fEnd ? k_Strikes : k_Stands;
}

// In front of the hero; lifted, he rises over his head, and hangs there by himself.
u8 CKHkShowDummy::BeHeld(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8)
{
    constexpr f32 k_fReach = 0.8f;
    constexpr f32 k_fLiftSpeed = 5.0f, k_fPullSpeed = 12.0f;
    if (a_ePhase == CKStatePhase::Enter)
    {
        SetBodyMask(0);
        m_ui32Flags &= ~(k_Thrown | k_Dropped | k_Lifted);
        m_vUprightLean = {};
        m_vVelocity = {};
    }
    if (a_ePhase != CKStatePhase::Update || !m_pHolder)
        return k_IsHeld;
    if (m_pHolder->GetAct() == HeroAct::Twister)
    {
        Whirl(a_pTimer->FrameTime());
        return k_IsHeld;
    }
    SetBodyMask(m_bStrikesOthers ? VolumeMask::k_Attacks : 0);
    if (m_ui32Flags & k_Lifted)
        m_vPosition = MoveTowards(m_vPosition, m_pHolder->GetPosition() + k_vWorldUp * m_pHolder->GetStandingHeight(),
                                  k_fLiftSpeed * a_pTimer->FrameTime());
    else
        m_vPosition = MoveTowards(m_vPosition, m_pHolder->GetPosition() + m_pHolder->GetDirection() * k_fReach,
                                  k_fPullSpeed * a_pTimer->FrameTime());
    m_vFacing = -m_pHolder->GetDirection();
    return k_IsHeld;
}

// Somebody else moves his node, and he turns over and over.
void CKHkShowDummy::Whirl(f32 a_fFrameTime)
{
    constexpr f32 k_fTurns = 9.0f;
    const CKVector3 vBefore = m_vPosition;
    ResetPositionFromNode(false);
    if (a_fFrameTime > 0.0f)
        m_vVelocity = (m_vPosition - vBefore) * (1.0f / a_fFrameTime);
    RotateAboutY(m_vFacing, k_fTurns * a_fFrameTime);
    m_vUprightLean = m_vFacing * k_fLying;
}

u8 CKHkShowDummy::Fly(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Enter)
    {
        SetBodyMask(m_pThrower ? VolumeMask::k_Attacks : 0);
        CKVector3 vWay = FlattenXZ(m_vVelocity);
        if (NormalizeVector3(vWay) != 0.0f)
            m_vUprightLean = vWay * k_fLying;
    }
    if (a_ePhase == CKStatePhase::Leave)
        m_bStrikesOthers = false;
    return a_ePhase != CKStatePhase::Update || Slide(a_pTimer->FrameTime()) ? k_Flies : k_Lies;
}

u8 CKHkShowDummy::Lie(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8)
{
    constexpr f32 k_fRest = 1.5f;
    if (a_ePhase == CKStatePhase::Enter)
    {
        SetBodyMask(0);
        m_fStateTime = 0.0f;
        if (m_vUprightLean == CKVector3())
            m_vUprightLean = m_vFacing * -k_fLying;
    }
    if (a_ePhase != CKStatePhase::Update)
        return k_Lies;
    Slide(a_pTimer->FrameTime());
    if (m_fStateTime < k_fRest)
        return k_Lies;
    Recover();
    return k_Stands;
}

void CKHkShowDummy::TurnTowards(const CKVector3& a_vWay, f32 a_fMost)
{
    if (FlattenXZ(a_vWay) != CKVector3())
        RotateAboutY(m_vFacing, std::clamp(WrapAngleSigned(GetHeadingDelta(m_vFacing, a_vWay)), -a_fMost, a_fMost));
}

void CKHkShowDummy::SetBodyMask(u16 a_ui16Mask)
{
    if (m_pBody)
        m_pBody->m_ui16VolumeMask = a_ui16Mask;
}

// --- How he moves

void CKHkShowDummy::Sway(f32 a_fFrameTime)
{
    constexpr f32 k_fStiffness = 90.0f;
    constexpr f32 k_fDamping = 7.0f;
    constexpr f32 k_fLongestStep = 1.0f / 120.0f;
    for (f32 left = a_fFrameTime; left > 0.0f; left -= k_fLongestStep)
    {
        const f32 step = std::min(left, k_fLongestStep);
        m_vLeanSpeed += ((m_vUprightLean - m_vLean) * k_fStiffness - m_vLeanSpeed * k_fDamping) * step;
        m_vLean += m_vLeanSpeed * step;
    }
}

bool CKHkShowDummy::Slide(f32 a_fFrameTime)
{
    constexpr f32 k_fStep = 0.3f;
    const bool bInAir = m_States.m_ui8Current == k_Flies;
    const f32 friction = m_States.m_ui8Current == k_Lies ? 25.0f : 9.0f;
    const CKVector3 vBefore = m_vVelocity;
    if (bInAir)
        m_vVelocity.y -= k_fGravity * a_fFrameTime;
    else
        m_vVelocity = MoveTowards(FlattenXZ(m_vVelocity), {}, friction * a_fFrameTime);
    CKVector3 vWanted = m_vPosition + (vBefore + m_vVelocity) * (0.5f * a_fFrameTime);

    const CKVector3 vRaise = k_vWorldUp * k_fStep;
    MoveStepResult result;
    if (Pages().m_pSrvCollision->MoveCircleWithSlide(result, GetCollisionRadius(), k_fHeight - k_fStep,
                                                     m_vPosition + vRaise, vWanted + vRaise) != MoveStepResult::k_Free)
    {
        vWanted.x = result.m_vPosition.x;
        vWanted.z = result.m_vPosition.z;
    }
    CKGroundHit ground;
    CKVector3 vGround = vWanted;
    const CKCollisionFilter filter = {.m_fTolerance1 = k_fStep + std::max(0.0f, m_vPosition.y - vWanted.y),
                                      .m_fTolerance2 = k_fHeight};
    if (!ProbeGround(ground, vGround, filter)) // he stays on the land
    {
        m_vVelocity = {};
        return false;
    }
    const bool bLands = m_vVelocity.y <= 0.0f && vWanted.y <= vGround.y;
    m_vPosition = !bInAir || bLands ? vGround : vWanted;
    return bInAir && !bLands;
}

void CKHkShowDummy::PlaceNode()
{
    if (!m_pNode)
        return;
    if (m_pNode->m_pParent != Pages().m_pSceneRoot)
        return LieInHands();
    CKMatrix place;
    MakeFrameFromAt(place, m_vFacing, k_vWorldUp);
    SetMatrixPosition(place, m_vPosition + k_vWorldUp * m_fLift);
    m_pNode->SetModellingMatrix(place);
    CKVector3 vAxis = CrossVector3(k_vWorldUp, m_vLean);
    if (const f32 lean = NormalizeVector3(vAxis); lean != 0.0f)
        m_pNode->RotateInPlace(vAxis, lean / k_fDegreesToRadians);
}

// Across them, whichever way they are turned.
void CKHkShowDummy::LieInHands()
{
    const CSGHotSpot* pGrip = m_pHolder ? m_pHolder->GetAnchor(CKHeroAccess::k_ui32GripAnchor) : nullptr;
    CKVector3 vGrip;
    if (!m_pNode->m_pParent || !pGrip || !pGrip->GetWorldPosition(vGrip))
        return;
    const CKVector3 vAcross = CrossVector3(k_vWorldUp, m_pHolder->GetDirection());
    CKMatrix place;
    MakeFrameFromUpByRight(place, vAcross, m_pHolder->GetDirection());
    SetMatrixPosition(place, vGrip - vAcross * (0.5f * k_fHeight));
    CKMatrix toHand;
    InvertMatrix(toHand, m_pNode->m_pParent->GetBoneWorldMatrix(m_pNode->m_ui8BoneIndex));
    CKMatrix inHand;
    MultiplyMatrices(inHand, place, toHand);
    m_pNode->SetModellingMatrix(inHand);
}

CKHeroAccess* CKHkShowDummy::FindHeroAhead() const
{
    constexpr f32 k_fReach = 2.0f;
    const auto* pHeroes = CKGrpHeroBase::Get();
    CKHeroAccess* pNearest = nullptr;
    f32 nearest = k_fReach;
    if (pHeroes)
        for (CKHeroAccess* pHero : pHeroes->GetAllHeroes())
            if (const f32 distance = DistanceXZ(pHero->GetPosition(), m_vPosition); distance < nearest)
            {
                nearest = distance;
                pNearest = pHero;
            }
    return pNearest;
}
