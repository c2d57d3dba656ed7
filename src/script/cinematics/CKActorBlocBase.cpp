#include "script/cinematics/CKActorBlocBase.h"

#include "core/CKBits.h"
#include "core/CKYellowPages.h"
#include "fx/shadow/CKShadowCasterInfo.h"
#include "render/CNode.h"
#include "script/cinematics/CKCinematicSceneData.h"
#include "world/CDynamicGround.h"
#include "world/CKGroundProbe.h"
#include "world/CKSrvCollision.h"

#include <algorithm>

void CKActorBlocBase::OnStart()
{
    if (CNode* pActor = GetActorNode())
        BeginActing(*pActor);
    else
        Finish();
}

void CKActorBlocBase::OnUpdate(const CKTimer& a_rTimer)
{
    if (CNode* pActor = GetActorNode())
        Act(*pActor, a_rTimer);
    else
        Finish();
}

CKGroundHit CKActorBlocBase::FindGround(const CKVector3& a_vPoint)
{
    constexpr CKCollisionFilter k_Filter = {0.5f, 1.2f};
    CKGroundHit hit;
    Pages().m_pSrvCollision->FindGroundBelowPoints(k_Filter, &hit, &a_vPoint, 1);
    return hit;
}

CKVector3 CKActorBlocBase::PutOnFirmGround(const CKVector3& a_vPoint, const CKGroundHit& a_rGround)
{
    return IsA<CDynamicGround>(a_rGround.m_pMesh) ? a_vPoint : GetGroundHitPoint(a_rGround, a_vPoint);
}

void CKActorBlocBase::TurnActor(CNode& a_rActor, CKMatrix a_Facing) const
{
    SetMatrixPosition(a_Facing, a_rActor.GetPosition());
    ScaleMatrixAxesXYZ(a_Facing, m_ActorScale.y, m_ActorScale.z, m_ActorScale.x);
    a_rActor.SetModellingMatrix(a_Facing);
}

void CKActorBlocBase::ShowShadow(const CKVector3& a_vFeet, const CKGroundHit& a_rGround) const
{
    constexpr f32 k_fUnknownHeight = 0.2f;
    CKShadowCasterInfo* pShadow = m_pActor->m_pShadowCaster;
    if (!pShadow)
        return;
    pShadow->m_vPoint = GetGroundHitPoint(a_rGround, a_vFeet);
    pShadow->m_vNormal = k_vWorldUp;
    pShadow->m_fHeight = k_fUnknownHeight;
    const CCollisionMeshBase* pMesh = a_rGround.m_pMesh;
    if (pMesh)
    {
        a_rGround.GetWorldNormal(pShadow->m_vNormal);
        pShadow->m_fHeight = std::max(0.0f, a_vFeet.y - pShadow->m_vPoint.y);
    }
    const bool bNone = pMesh && pMesh->m_ui16Flags & CCollisionMeshBase::k_NoShadow;
    SetBitInByte(pShadow->m_ui8Flags, 4, bNone); // k_NoShadow
}
