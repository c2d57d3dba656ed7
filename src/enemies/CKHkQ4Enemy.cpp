#include "enemies/CKHkQ4Enemy.h"

#include "core/CKClass.h"
#include "hero/CKHeroAccess.h"
#include "render/CNode.h"

static const CKClassDescriptor<CKHkQ4Enemy> s_Descriptor;

CKHeroAccess* CKHkQ4Enemy::SetHolder(CKHeroAccess& a_rHero)
{
    if (!m_pHolder)
        m_pHolder = &a_rHero;
    return m_pHolder;
}

void CKHkQ4Enemy::ClearHolder(const CKHeroAccess& a_rHero)
{
    if (m_pHolder != &a_rHero)
        return;
    m_pHolder = nullptr;
    m_ui32Flags &= ~k_HolderAnimates;
}

void CKHkQ4Enemy::SetHeldAnimationDriven(bool a_bOn)
{
    if (m_pHolder)
        m_ui32Flags = a_bOn ? m_ui32Flags | k_HolderAnimates : m_ui32Flags & ~k_HolderAnimates;
}

void CKHkQ4Enemy::OnLiftedByHolder(const CKHeroAccess& a_rHero)
{
    if (m_pHolder == &a_rHero)
        m_ui32Flags |= k_Lifted;
}

void CKHkQ4Enemy::ResetPositionFromNode(bool a_bTrail)
{
    if (m_pNode)
        m_vPosition = m_pNode->GetWorldMatrix().position;
}

void CKHkQ4Enemy::OnThrownAtTarget(CKHeroAccess& a_rThrower, CKBaseObject* a_pTarget)
{
    LeaveHolder(a_rThrower, k_Thrown, a_pTarget);
}

void CKHkQ4Enemy::OnThrownInDirection(CKHeroAccess& a_rThrower, const CKVector3& a_vDirection)
{
    LeaveHolder(a_rThrower, k_Thrown, nullptr);
    m_vKnockbackDir = a_vDirection;
    NormalizeVector3(m_vKnockbackDir);
}

void CKHkQ4Enemy::OnDroppedOn(CKHeroAccess& a_rThrower, CKBaseObject* a_pObject)
{
    LeaveHolder(a_rThrower, k_Dropped, a_pObject);
}

void CKHkQ4Enemy::EnterReleasedState()
{
    if (m_pHolder)
        m_pHolder->ReleaseActionTarget(this);
    m_ui32Flags |= k_Released | k_OutOfPlay;
}

void CKHkQ4Enemy::LeaveHolder(CKHeroAccess& a_rThrower, u32 a_ui32Flag, CKBaseObject* a_pTarget)
{
    if (m_pHolder)
        m_pHolder->ReleaseActionTarget(this); // which clears it
    m_ui32Flags |= a_ui32Flag;
    m_pThrower = &a_rThrower;
    m_pThrowTarget = a_pTarget;
}
