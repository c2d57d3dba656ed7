#include "hero/CKHkQ4Hero.h"

#include "core/CKAngles.h"
#include "core/CKMessage.h"
#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "enemies/CKGrpEnemyBase.h"
#include "enemies/CKHkQ4Enemy.h"
#include "engine/CKMessages.h"
#include "game/CKQ4GameManager.h"
#include "game/progress/CKQ4Player.h"
#include "hero/CKGrpQ4Hero.h"
#include "input/CKInput.h"
#include "input/CKSrvInput.h"
#include "levelobjects/CKGrpQ4LevelPotion.h"
#include "levelobjects/CKHkHeroActivator.h"
#include "mechanisms/CKGrpMecaBase.h"
#include "mechanisms/CKHkEnemyTarget.h"
#include "render/CKBoundingVolumeBase.h"
#include "render/CNode.h"
#include "world/CKSrvCollision.h"
#include "world/CKVolumeMask.h"

#include <algorithm>

// Whom he fights, what his player wants of him, and what he has learned.

// The cosine of the angle to either side.
static f32 GetAperture(f32 a_fDegrees)
{
    return std::cos(a_fDegrees * 0.5f * k_fDegreesToRadians);
}

// --- Enemies. Only those in the picture count.

CKHkQ4Enemy* CKHkQ4Hero::FindEnemy(const TargetSearch& a_rSearch) const
{
    struct Found
    {
        CKHkQ4Enemy* m_pEnemy;
        CKVector3 m_vWay;
        f32 m_fAlignment;
        f32 m_fDistanceSq;
    };
    const CKGrpEnemyBase* pEnemies = CKGrpEnemyBase::Get();
    if (!pEnemies)
        return nullptr;
    const CKVector3& vOrigin = a_rSearch.m_pOrigin ? *a_rSearch.m_pOrigin : m_vPosition;
    const CKVector3& vDirection = a_rSearch.m_pDirection ? *a_rSearch.m_pDirection : m_vWantedDirection;
    const f32 cone = GetAperture(a_rSearch.m_ui16Angle);

    std::array<Found, CKGrpEnemyBase::k_MostActive> aFound;
    std::size_t count = 0;
    const Found* pBest = nullptr;
    for (CKHkEnemyBase* pActive : pEnemies->GetActiveEnemies())
    {
        auto* pEnemy = CastTo<CKHkQ4Enemy>(pActive);
        if (!pEnemy || !IsPossibleTarget(*pEnemy, a_rSearch))
            continue;
        const CKVector3& vPlace = pEnemy->m_pNode->GetWorldPosition();
        const CKVector3 vWay = GetLevelWay(m_vPosition, vPlace);
        const Found found = {pEnemy, vWay, DotVector3(vWay, vDirection),
                             LengthSquaredVector3(FlattenXZ(vPlace - vOrigin))};
        if (found.m_fDistanceSq >= a_rSearch.m_fRadius * a_rSearch.m_fRadius || found.m_fAlignment < cone)
            continue;
        const Found& rFound = aFound[count++] = found;
        const bool bBetter = pBest && (a_rSearch.m_bClosest ? rFound.m_fDistanceSq < pBest->m_fDistanceSq
                                                            : rFound.m_fAlignment > pBest->m_fAlignment);
        if (!pBest || bBetter)
            pBest = &rFound;
    }
    if (!pBest)
        return nullptr;

    // Of those that stand one behind the other, the first one.
    const CKVector3 vBest = pBest->m_vWay;
    const f32 refine = GetAperture(m_FightTuning.m_ui16TargetRefineAngle);
    for (std::size_t i = 0; i < count; ++i)
        if (aFound[i].m_fDistanceSq < pBest->m_fDistanceSq && DotVector3(aFound[i].m_vWay, vBest) > refine)
            pBest = &aFound[i];
    return pBest->m_pEnemy;
}

bool CKHkQ4Hero::IsPossibleTarget(const CKHkQ4Enemy& a_rEnemy, const TargetSearch& a_rSearch) const
{
    constexpr u8 k_ui8SkippedType = 1;
    if (!a_rEnemy.m_pNode || !a_rEnemy.IsInPicture() || !a_rEnemy.IsTargetable() || a_rEnemy.m_pHolder == this ||
        (a_rSearch.m_bGrabbableOnly && !a_rEnemy.CanBeGrabbed()) ||
        (a_rSearch.m_bSkipType1 && a_rEnemy.m_ui8Type == k_ui8SkippedType))
        return false;
    if (a_rSearch.m_bSkipOthersTargets)
        for (const CKHeroAccess* pHero : m_pHeroGroup->GetAllHeroes())
            if (pHero != this && pHero->Self().m_pCandidateTarget == &a_rEnemy)
                return false;
    return true;
}

CKBaseObject* CKHkQ4Hero::FindTarget(f32 a_fRadius, u16 a_ui16Angle) const
{
    return FindEnemy({.m_fRadius = a_fRadius, .m_ui16Angle = a_ui16Angle});
}

CKHkQ4Enemy* CKHkQ4Hero::FindFreeFoe(f32 a_fRadius) const
{
    return FindEnemy({.m_fRadius = a_fRadius, .m_bClosest = true, .m_bSkipOthersTargets = true, .m_bSkipType1 = true});
}

// --- What he runs up to. Whatever can be struck answers who looks for a target.

bool CKHkQ4Hero::CanStrike(CKBaseObject& a_rObject) const
{
    if (const auto* pEnemy = CastTo<CKHkQ4Enemy>(&a_rObject))
        return IsPossibleTarget(*pEnemy, {});
    CKAimCount count;
    return SendRecord(a_rObject, k_MsgCanBeTargeted, count) == k_Handled && count.m_ui8Count != 0;
}

bool CKHkQ4Hero::HasGoalAhead() const
{
    constexpr f32 k_fAhead = 90.0f, k_fStep = 1.4f, k_fSteps = 3.0f;
    const f32 height = m_Tuning.m_fStandingHeight, below = m_Flags.Has(HeroState::InAir) ? 2.0f * height : height;
    const CKVector3 vMiddle = m_vPosition + k_vWorldUp * (0.5f * height);
    const auto canStrike = [&](const CKBoundingVolumeBase* a_pVolume)
    {
        CKBaseObject* pOwner = a_pVolume->m_pOwner;
        const CKVector3 vApart = a_pVolume->GetWorldPosition() - vMiddle;
        const f32 radius = a_pVolume->m_fRadius;
        CKVector3 vPoint;
        return pOwner && a_pVolume->m_ui8VolumeKind != VolumeKind::k_Hero && vApart.y <= height + radius &&
               vApart.y >= -below - radius && LengthVector3(FlattenXZ(vApart)) <= k_fStep * k_fSteps + radius &&
               CanStrike(*pOwner) && GetTargetPoint(pOwner, vPoint) &&
               DotVector3(GetLevelWay(m_vPosition, vPoint), m_vWantedDirection) >= GetAperture(k_fAhead);
    };
    const auto offersItself = [this](const CKHkMecaBase* a_pMeca)
    {
        const auto* pOffer = CastTo<CKHkHeroActivator>(a_pMeca);
        for (f32 step = 0.0f; pOffer && step <= k_fSteps; ++step)
            if (pOffer->OffersAt(m_vPosition + m_vWantedDirection * (k_fStep * step)))
                return true;
        return false;
    };
    const CKGrpMecaBase* pMecas = CKGrpMecaBase::Get();
    return std::ranges::any_of(Pages().m_pSrvCollision->GetVolumes(), canStrike) ||
           (pMecas && std::ranges::any_of(pMecas->m_apActiveMecas, offersItself));
}

// What a carried enemy can be thrown at.
CKBaseObject* CKHkQ4Hero::FindThrowAimTarget() const
{
    const CKGrpMecaBase* pMecas = CKGrpMecaBase::Get();
    if (!pMecas)
        return nullptr;
    CKBaseObject* pBest = nullptr;
    i32 bestPriority = 1;
    f32 bestAlignment = -1.0f;
    for (CKHkMecaBase* pMeca : pMecas->m_apActiveMecas)
    {
        auto* pTarget = CastTo<CKHkEnemyTarget>(pMeca);
        if (!pTarget || !pTarget->m_pNode || !pTarget->m_pNode->IsInPicture())
            continue;
        const i32 priority = pTarget->TestPoint(this, m_vPosition);
        const f32 alignment =
            DotVector3(GetLevelWay(m_vPosition, pTarget->m_pNode->GetWorldPosition()), m_vWantedDirection);
        if (alignment <= GetAperture(m_FightTuning.m_ui16ThrowAngle) || priority < bestPriority ||
            (priority == bestPriority && alignment <= bestAlignment))
            continue;
        pBest = pMeca;
        bestPriority = priority;
        bestAlignment = alignment;
    }
    return pBest;
}

CKHkHeroBase* CKHkQ4Hero::GetPartner() const
{
    CKHeroAccess* pPartner = m_pHeroGroup->GetHero(m_ui8HeroIndex == 0 ? 1 : 0);
    return pPartner ? &pPartner->Self() : nullptr;
}

// Both must be near, the enemy and who has dropped him.
CKHkQ4Enemy* CKHkQ4Hero::FindPartnerThrownEnemy() const
{
    constexpr std::size_t k_BodyVolume = 1;
    const CKGrpEnemyBase* pEnemies = CKGrpEnemyBase::Get();
    const CKHkHeroBase* pPartner = GetPartner();
    if (m_pHeroGroup->IsEventMode() || !pEnemies || !pPartner || pPartner->m_apCollisionVolumes.size() <= k_BodyVolume)
        return nullptr;
    const auto isNear = [this](const CSGLeaf* a_pNode)
    { return a_pNode && DistanceXZ(a_pNode->GetWorldPosition(), m_vPosition) < m_FightTuning.m_fCatchDistance; };
    for (CKHkEnemyBase* pActive : pEnemies->GetActiveEnemies())
        if (auto* pEnemy = CastTo<CKHkQ4Enemy>(pActive);
            pEnemy && pEnemy->m_ui32Flags & CKHkQ4Enemy::k_Dropped && pEnemy->m_pThrower == pPartner)
            return isNear(pEnemy->m_pNode) && isNear(pPartner->m_apCollisionVolumes[k_BodyVolume]) ? pEnemy : nullptr;
    return nullptr;
}

// --- His player

void CKHkQ4Hero::LatchFightInputs()
{
    const auto isPressed = [this](GameAction::Id a_eAction) { return m_aui8Input[a_eAction] != 0; };
    const bool bAims = isPressed(GameAction::k_Aim);
    if (bAims && !m_Flags.Has(HeroFight::AimPressed))
        m_Flags.Clear(HeroFight::SpinUsed);
    m_Flags.Set(HeroFight::GrabPressed, isPressed(GameAction::k_Grab));
    m_Flags.Set(HeroFight::AttackPressed, IsSpecialPressed());
    m_Flags.Set(HeroFight::AimPressed, bAims);
    m_Flags.Set(HeroFight::CallPressed, isPressed(GameAction::k_CallHero));
    m_Flags.Set(HeroFight::TargetPressed, isPressed(GameAction::k_Target));

    const bool bLocked = m_pHeroGroup->IsInputLocked();
    const auto hasSucceeded = [=](const CKInputBlockSequential* a_pBlock)
    { return !bLocked && a_pBlock && a_pBlock->HasSucceeded(); };
    m_Flags.Set(HeroFightState::SpinInput, hasSucceeded(m_pInputBlockA));
    m_Flags.Set(HeroFightState::BoostInput, hasSucceeded(m_pInputBlockB));
    const auto getStick = [this](GameAction::Id a_eFirst, GameAction::Id a_eSecond)
    { return static_cast<i16>(m_aui8Input[a_eFirst] - m_aui8Input[a_eSecond]); };
    m_i16CursorStickX = getStick(GameAction::k_CursorLeft, GameAction::k_CursorRight);
    m_i16CursorStickY = getStick(GameAction::k_CursorUp, GameAction::k_CursorDown);

    const CKInputActionMap& rActions = *Pages().m_pInput->GetActionMap(k_GameControls);
    const auto getHeldTime = [&](GameAction::Id a_eAction)
    { return bLocked ? 0.0f : rActions.GetActionHeldTime(GameAction::GetIndex(a_eAction, m_ui8PlayerSlot)); };
    m_fAimHeldTime = getHeldTime(GameAction::k_Aim);
    m_fTwisterHeldTime = getHeldTime(GameAction::k_Special);
    m_fCursorHeldTime = getHeldTime(GameAction::k_Target);
    m_fPreviousAssistHeldTime = bLocked ? 0.0f : m_fAssistHeldTime;
    m_fAssistHeldTime = getHeldTime(GameAction::k_CallHero);
}

// --- What he can do

bool CKHkQ4Hero::IsFightMoveLearned(FightMove a_eMove) const
{
    const CKQ4GameManager* pGame = CKQ4GameManager::Get();
    if ((!IsControlled() && m_pHeroGroup->IsEventMode()) || (pGame && pGame->IsEventGame()))
        return true;
    const CKQ4Player* pPlayer = pGame ? pGame->GetCurrentPlayer() : nullptr;
    return pPlayer && pPlayer->m_ui16MovesLearned >> static_cast<u32>(a_eMove) & 1;
}

bool CKHkQ4Hero::IsPotionActive()
{
    const CKQ4GameManager* pGame = CKQ4GameManager::Get();
    return pGame && pGame->m_pPotionGroup && pGame->m_pPotionGroup->IsActive();
}

bool CKHkQ4Hero::KnowsTwister() const
{
    return IsFightMoveLearned(FightMove::Twister) ||
           (IsPotionActive() && CKQ4GameManager::Get()->m_pPotionGroup->m_bGrantsTwister);
}

bool CKHkQ4Hero::CanStartTwister(bool a_bWhileTwisting) const
{
    constexpr u8 k_ui8CompanionSlot = 2;
    if (m_eAct == HeroAct::TwisterStart || m_eAct == HeroAct::Twister)
        return a_bWhileTwisting;
    if (m_Flags.HasAny(HeroState::KnockedBack, HeroBehaviour::Hanging, HeroMode::Sliding, HeroMode::GroundSlips,
                       HeroMode::GroundKills, HeroMode::GroundHurts, HeroAux::ActionsDisabled,
                       HeroSystem::GroundSwallows) ||
        IsHeld() || m_pHeroGroup->IsEventMode() || !KnowsTwister() || m_ui8HeroIndex == k_ui8CompanionSlot ||
        (m_pHeroOwner && !IsA<CKGrpQ4LevelPotion>(m_pHeroOwner)))
        return false;
    return IsPotionActive();
}
