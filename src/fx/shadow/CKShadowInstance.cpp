#include "fx/shadow/CKShadowInstance.h"

#include "camera/CKSrvCamera.h"
#include "core/CKYellowPages.h"
#include "platform/gfx/Camera.h"
#include "render/CAnimatedClone.h"
#include "render/CGeometry.h"
#include "render/CMaterial.h"
#include "render/CViewManager.h"
#include "world/CKSrvCollision.h"

#include <algorithm>

constexpr f32 k_fOnGround = 0.05f; // up to this height a shadow has its full size

f32 CKShadowCaster::GetCameraDistance() const
{
    return DistanceVector3(m_pNode->GetWorldPosition(), Pages().m_pSrvCamera->m_vEye);
}

bool CKShadowCaster::IsNear() const
{
    return GetCameraDistance() < m_pShadow->m_fMaxDistance;
}

bool CKShadowCaster::IsDrawn() const
{
    return m_pShadow->m_bAlways || (m_pNode->IsInPicture() && IsNear());
}

CKShadowInstance::CKShadowInstance(const CKShadowCaster& a_rCaster) : m_Caster(a_rCaster)
{
    m_Colour.SetNow(a_rCaster.m_pShadow->m_Colour);
    m_Colour.SetAlphaNow(0);
}

bool CKShadowInstance::Update(f32 a_fFrameTime, f32 a_fLift, CKMatrix& a_rPlace, CKColour& a_rColour)
{
    const CKShadowCasterInfo& rInfo = *m_Caster.m_pInfo;
    if ((rInfo.m_ui8Flags & CKShadowCasterInfo::k_NoShadow) || !m_Caster.IsDrawn())
        return false;
    m_Caster.m_pNode->UpdateWorldMatrix(); // it has moved since the last picture
    if ((rInfo.m_ui8Flags & CKShadowCasterInfo::k_FindGround) && !FindGround())
        return false;

    Place(a_rPlace, a_fFrameTime);
    CKVector3 vToCamera = Pages().m_pSrvCamera->m_vEye - rInfo.m_vPoint;
    NormalizeVector3(vToCamera);
    SetMatrixPosition(a_rPlace, rInfo.m_vPoint + vToCamera * a_fLift);

    const CKShadowCpnt& rShadow = *m_Caster.m_pShadow;
    const f32 scale = rInfo.m_fHeight <= k_fOnGround
                          ? 1.0f
                          : std::max(1.0f - rInfo.m_fHeight / rShadow.m_fFadeHeight, rShadow.m_fLeastScale);
    ScaleMatrixAxesXYZ(a_rPlace, scale * rShadow.m_fWidth, scale * rShadow.m_fLength, 1.0f);
    Fade(a_fFrameTime, scale, a_rColour);
    return true;
}

// Also tells the caster's record where it is.
bool CKShadowInstance::FindGround()
{
    CKShadowCasterInfo& rInfo = *m_Caster.m_pInfo;
    if (rInfo.m_ui8Flags & CKShadowCasterInfo::k_BelowNode)
        rInfo.m_vPoint = m_Caster.m_pNode->GetWorldPosition();
    CKGroundHit hit;
    Pages().m_pSrvCollision->FindGroundBelowPoints({.m_fTolerance1 = 0.2f}, &hit, &rInfo.m_vPoint, 1);
    if (hit.m_ui32Status == CKGroundHit::k_None || (hit.m_pMesh->m_ui16Flags & CCollisionMeshBase::k_NoShadow))
        return false;
    hit.GetWorldPoint(rInfo.m_vPoint);
    if (!(rInfo.m_ui8Flags & CKShadowCasterInfo::k_KeepNormal))
        hit.GetWorldNormal(rInfo.m_vNormal);
    if (!(rInfo.m_ui8Flags & CKShadowCasterInfo::k_KeepHeight))
        rInfo.m_fHeight = hit.m_fDistance;
    return true;
}

// Flat on the slope, turned like the caster.
void CKShadowInstance::Place(CKMatrix& a_rPlace, f32 a_fFrameTime)
{
    CKVector3 vNormal = m_Caster.m_pInfo->m_vNormal;
    m_Normal.target = vNormal;
    m_Normal.speed = m_Caster.m_pShadow->m_fNormalSpeed;
    m_Normal.Advance(a_fFrameTime);
    if (m_Caster.m_pShadow->m_bSmoothNormal)
        vNormal = m_Normal.current;
    NormalizeVector3(vNormal);

    const CKMatrix& rFacing = m_Caster.m_pNode->m_Frame.m_Modelling;
    CKVector3 vAhead = rFacing.at;
    NormalizeVector3(vAhead);
    if (!MakeFrameFromAt(a_rPlace, vNormal, vAhead))
        MakeFrameFromAt(a_rPlace, vNormal, rFacing.up);
}

// Whoever gives way to what the view shows takes his shadow along. Those who may be about to strike keep it.
static f32 FindThinning(CNode& a_rNode)
{
    auto* pFigure = CastTo<CAnimatedNode>(&a_rNode);
    const CGeometry* pBody = pFigure && pFigure->m_pHierarchy ? pFigure->m_pFirstGeometry : nullptr;
    const bool bGivesWay = pBody && pBody->m_pMaterial && pBody->m_pMaterial->m_ui32Flags & CMaterial::k_GivesWay;
    if (!bGivesWay || pFigure->m_pHierarchy->m_bWatched || CastTo<CAnimatedClone>(pFigure))
        return 0.0f;
    return Pages().m_pViewManager->m_pMainCamera->FindThinning(pFigure->GetWorldPosition());
}

void CKShadowInstance::Fade(f32 a_fFrameTime, f32 a_fScale, CKColour& a_rColour)
{
    const CKShadowCpnt& rShadow = *m_Caster.m_pShadow;
    const f32 distance = m_Caster.GetCameraDistance();
    const bool far = distance > rShadow.m_fFadeDistance && rShadow.m_fMaxDistance > rShadow.m_fFadeDistance;
    m_Colour.m_Target = rShadow.m_Colour;
    if (far)
    {
        const f32 left = (rShadow.m_fMaxDistance - distance) / (rShadow.m_fMaxDistance - rShadow.m_fFadeDistance);
        m_Colour.m_Target.a = u8(f32(rShadow.m_Colour.a) * std::max(left, 0.0f));
    }
    m_Colour.m_fSpeed = rShadow.m_fColourSpeed;
    m_Colour.Advance(a_fFrameTime);
    a_rColour = m_Colour.GetColor();
    if (far)
        a_rColour.a = u8(f32(a_rColour.a) * a_fScale);
    a_rColour.a = u8(f32(a_rColour.a) * (1.0f - FindThinning(*m_Caster.m_pNode)));
}
