#include "levelobjects/projectiles/CKProjectile.h"

#include "core/CKMessage.h"
#include "enemies/CKHkEnemyBase.h"
#include "engine/CKHkBase.h"
#include "engine/CKMessages.h"
#include "hero/CKHeroAccess.h"
#include "render/CNode.h"
#include "render/CSGHotSpot.h"

bool CKProjectileLock::IsTargetable() const
{
    CKAimCount aims;
    return m_pTarget && SendRecord(*m_pTarget, k_MsgCanBeTargeted, aims) == k_Handled && aims.m_ui8Count != 0;
}

CKVector3 CKProjectileLock::GetAim(CKBaseObject& a_rAsker) const
{
    constexpr f32 k_fChest = 1.0f;
    CKVector3 vSpot;
    if (m_pHotSpot && m_pHotSpot->GetWorldPosition(vSpot))
        return vSpot;
    const auto* pObject = CastTo<CKHkBase>(m_pTarget);
    CKAimRequest aim = {.m_ui8Index = m_ui8AimKey, .m_vPoint = {}, .m_pAsker = &a_rAsker};
    if (pObject && pObject->m_pNode)
        aim.m_vPoint = pObject->m_pNode->GetWorldPosition();
    if (IsA<CKHeroAccess>(m_pTarget))
        aim.m_vPoint.y += k_fChest;
    if (m_pTarget)
        SendRecord(*m_pTarget, k_MsgGetTargetPoint, aim);
    return aim.m_vPoint;
}

bool CKProjectileLock::IsGone() const
{
    const auto* pObject = CastTo<CKHkBase>(m_pTarget);
    return pObject && ((IsA<CKHkEnemyBase>(pObject) && pObject->m_ui32Flags & CKHkEnemyBase::k_OutOfPlay) ||
                       (pObject->m_pNode && pObject->m_pNode->IsHidden()));
}
