#include "enemies/CKHkQ4Enemy.h"

#include "camera/CKCameraBeacon.h"
#include "core/CKClass.h"
#include "hero/CKHeroAccess.h"
#include "platform/gfx/Texture.h"
#include "render/CNode.h"
#include "render/TextureIo.h"
#include "render/curves/CKQuakeCpntUpdater.h"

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

std::span<const CKHkQ4Enemy::States::Handler> CKHkQ4Enemy::GetStates()
{
    return {};
}

CKHkQ4Enemy::CKHkQ4Enemy() : m_States(*this, GetStates()) {}

void CKHkQ4Enemy::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pQuake, m_pBeacon, m_Formation, m_pTintTexture, m_pDeathLauncher);
}

void CKHkQ4Enemy::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
}

i32 CKHkQ4Enemy::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    return Super::HandleMessage(a_ui16Message, a_rPayload);
}

void CKHkQ4Enemy::Update(const CKTimer& a_rTimer)
{
    Super::Update(a_rTimer);
}

void CKHkQ4Enemy::OnSectorUnloaded(u32 a_ui32Sector)
{
    Super::OnSectorUnloaded(a_ui32Sector);
}

void CKHkQ4Enemy::Spawn()
{
    Super::Spawn();
}

void CKHkQ4Enemy::PlaceAt(const CKVector3& a_vPosition, const CKVector3& a_vDirection, EnemyAppearance a_eHow)
{
    Super::PlaceAt(a_vPosition, a_vDirection, a_eHow);
}

void CKHkQ4Enemy::Despawn()
{
    Super::Despawn();
}

void CKHkQ4Enemy::ResetDefaults()
{
    Super::ResetDefaults();
}

bool CKHkQ4Enemy::CommitPosition()
{
    return Super::CommitPosition();
}
