#include "hero/CKHkHeroBase.h"

#include "core/CKShapes.h"
#include "engine/CKMessages.h"
#include "hero/CKGrpHeroBase.h"
#include "render/CNode.h"

#include <algorithm>

// The layer that decides what his hands do, and the rows that all heroes have.

void CKHkHeroBase::RunActionLayer()
{
    if (m_Flags.Has(HeroMode::Attached) && !m_Flags.Has(HeroAction::OwnerAllowsActions))
    {
        EndAction();
        return;
    }
    PreActionLayer();
    if (m_ActionLayer.Choose(*this))
        m_Flags.Set(HeroAction::RowChanged);
    m_ActionLayer.Update(*this);
}

void CKHkHeroBase::EndAction()
{
    m_ActionLayer.Stop(*this);
    m_eAct = HeroAct::Idle;
}

bool CKHkHeroBase::MayAct() const
{
    return !m_Flags.HasAny(HeroState::KnockedBack, HeroBehaviour::Hanging, HeroSystem::EdgeStop, HeroMode::Sliding);
}

void CKHkHeroBase::ActionIdle(CKStatePhase a_ePhase)
{
    if (a_ePhase == CKStatePhase::Enter)
        m_eAct = HeroAct::Idle;
}

// --- What a blow aims at

// Where the target wants to be met.
bool CKHkHeroBase::GetTargetPoint(CKBaseObject* a_pTarget, CKVector3& a_rvPoint) const
{
    const auto* pObject = CastTo<CKHkBase>(a_pTarget);
    if (!pObject)
        return false;
    CKAimRequest aim;
    if (pObject->m_pNode)
        aim.m_vPoint = pObject->m_pNode->GetWorldPosition();
    if (SendRecord(*a_pTarget, k_MsgGetTargetPoint, aim) != k_Handled && !pObject->m_pNode)
        return false;
    a_rvPoint = aim.m_vPoint;
    return true;
}

void CKHkHeroBase::Push(const CKHeroMotion& a_rMotion)
{
    m_fSpeed = a_rMotion.m_fSpeed;
    m_fVerticalSpeed = a_rMotion.m_fVerticalSpeed;
    m_ForcedSlide = {.m_vDirection = m_vDirection,
                     .m_vWantedDirection = m_vDirection,
                     .m_fBrake = a_rMotion.m_fBrake,
                     .m_fTurnRate = f32(m_Tuning.m_ui16ActionTurnRate),
                     .m_bFollowGround = true};
}

void CKHkHeroBase::PushTowards(CKBaseObject* a_pTarget, const CKHeroMotion& a_rMotion)
{
    Push(a_rMotion);
    if (a_pTarget)
        FaceTarget(a_pTarget);
    else
        m_ForcedSlide.m_vDirection = m_ForcedSlide.m_vWantedDirection = m_vWantedDirection;
}

void CKHkHeroBase::FaceTarget(CKBaseObject* a_pTarget)
{
    CKVector3 vWay = m_vDirection;
    if (CKVector3 vPoint; GetTargetPoint(a_pTarget, vPoint))
    {
        vWay = FlattenXZ(vPoint - m_vPosition);
        NormalizeVector3(vWay);
    }
    m_ForcedSlide.m_vDirection = m_ForcedSlide.m_vWantedDirection = vWay;
}

// --- A row of strikes. Each one follows the last if the button is pressed towards its end.

bool CKHkHeroBase::IsComboWanted() const
{
    return GetNow() - m_fComboInputTime < m_Tuning.m_fComboWindow;
}

bool CKHkHeroBase::CanComboAttack()
{
    if (!m_Options.m_bCanFight || !MayAct() || m_Flags.HasAny(HeroState::InAir, HeroAux::ActionsDisabled))
        return false;
    if (m_i8ComboStep >= 0)
        return !ClipEnds() || (IsComboWanted() && (m_pCandidateTarget || !m_Flags.Has(HeroAction::OwnerAllowsActions)));
    const bool bPressed =
        m_Options.m_bAltAttackInput ? m_Flags.Has(HeroSystem::HitReleased) : m_Flags.Has(HeroMode::HitPressed);
    return bPressed || m_Flags.HasAny(HeroAux::Attacks, HeroAction::ComboRequested);
}

void CKHkHeroBase::ActionComboAttack(CKStatePhase a_ePhase)
{
    if (a_ePhase == CKStatePhase::Leave)
        return EndCombo();
    if (a_ePhase == CKStatePhase::Enter)
    {
        m_eAct = HeroAct::Combo;
        return;
    }

    const bool bOwned = m_Flags.Has(HeroAction::OwnerAllowsActions);
    const bool bAttacks = m_Flags.Has(HeroAux::Attacks);
    if (m_Flags.Has(HeroMode::HitPressed) || bAttacks || (bOwned && m_pCandidateTarget))
        m_fComboInputTime = GetNow();
    if (bOwned ? !m_pCandidateTarget : !bAttacks && !IsControlled())
        m_fComboInputTime = k_fNoTime;
    if (!ClipEnds() && m_i8ComboStep >= 0)
        return;

    m_i8ComboStep = static_cast<i8>((m_i8ComboStep + 1) % std::clamp<i32>(m_Tuning.m_ui8ComboLength, 1, 127));
    m_fComboInputTime = k_fNoTime;
    if (bOwned || IsControlled())
    {
        m_pActionTarget = m_pCandidateTarget;
        m_pComboAimTarget = m_pAimTarget;
    }
    else if (m_ui8FollowerAttackBudget != 0)
        --m_ui8FollowerAttackBudget;
    LungeInCombo();
}

void CKHkHeroBase::LungeInCombo()
{
    CKHeroMotion motion = m_Tuning.m_ComboMotion;
    if (!AreEnemiesAlert())
    {
        motion.m_fSpeed *= 0.5f;
        motion.m_fVerticalSpeed *= 0.5f;
    }
    PushTowards(m_pActionTarget ? m_pActionTarget : m_pComboAimTarget, motion);
}

void CKHkHeroBase::EndCombo()
{
    m_pActionTarget = m_pComboAimTarget = nullptr;
    m_i8ComboStep = -1;
    m_fSpeed = 0.0f;
    m_Flags.Set(HeroAction::AttackEnded);
}

// --- Down to the ground, out of his last jump

bool CKHkHeroBase::CanDiveAttack()
{
    const bool bDives = m_eAct == HeroAct::Dive;
    if (!m_Options.m_bCanDive || !MayAct() || m_Flags.Has(HeroAux::ActionsDisabled) ||
        !(bDives || m_Flags.Has(HeroState::InAir)))
        return false;
    if (bDives)
        return !ClipEnds() || IsRowAnimated(m_i16CurrentClip);
    const bool bAsked = m_Flags.HasAny(HeroAction::DiveRequested, HeroAction::SpecialPressed);
    return bAsked && IsInLastJump() && m_vPosition.y - m_vGroundPosition.y >= m_Tuning.m_fDiveMinHeight;
}

void CKHkHeroBase::ActionDiveAttack(CKStatePhase a_ePhase)
{
    switch (a_ePhase)
    {
    case CKStatePhase::Enter:
        m_eAct = HeroAct::Dive;
        PushTowards(m_pActionTarget, m_Tuning.m_DiveMotion);
        m_Flags.Set(HeroState::Busy);
        m_Flags.Set(HeroAction::DivesInAir);
        m_Flags.Set(HeroAction::Dives);
        m_Flags.Set(HeroAction::DiveBegan);
        break;
    case CKStatePhase::Update:
        m_Flags.Set(HeroAction::DiveLanded, m_Flags.Has(HeroState::Landed) && !m_Flags.Has(HeroAction::DiveBegan));
        break;
    case CKStatePhase::Leave:
        m_Flags.Set(HeroBehaviour::ActionLanded);
        m_Flags.Clear(HeroAction::DivesInAir, HeroAction::Dives, HeroState::Busy);
        m_pActionTarget = nullptr;
        break;
    }
}

// --- Struck himself

bool CKHkHeroBase::IsKnockedBack()
{
    return m_Flags.Has(HeroState::KnockedBack);
}

void CKHkHeroBase::ActionKnockedBack(CKStatePhase a_ePhase)
{
    if (a_ePhase == CKStatePhase::Enter)
        m_eAct = HeroAct::KnockedBack;
    if (a_ePhase != CKStatePhase::Update)
        HoldFeet(a_ePhase == CKStatePhase::Enter);
}

// His player can neither steer him nor let him jump.
void CKHkHeroBase::HoldFeet(bool a_bHeld)
{
    m_Flags.Set(HeroState::IgnoresWish, a_bHeld);
    m_Flags.Set(HeroState::Busy, a_bHeld);
}
