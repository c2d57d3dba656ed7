#include "mechanisms/CKHkLightBase.h"

#include "core/CKBodyIo.h"
#include "core/CKClock.h"
#include "core/CKMessage.h"
#include "core/CKTimer.h"
#include "core/CKYellowPages.h"
#include "engine/CKMessages.h"
#include "events/CKCallbackDescriptor.h"
#include "mechanisms/CKLightMecaCpnt.h"
#include "render/CNode.h"
#include "render/CSGHotSpot.h"

void CKHkLightBase::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_ui8LightFlags, m_fBeamWidth, m_fAimRadius, m_fMaxLength, m_fLightDelay, m_pLightCpnt,
                     m_pAimHotSpot, m_pExitHotSpot, m_pLinked, m_OnEvents, m_OffEvents);
}

i32 CKHkLightBase::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    if (a_ui32Kind == 0 && a_rDescriptor.m_ui32Number == k_ui32IsOn)
        a_rDescriptor.SetBoolCallback<&CKHkLightBase::IsOn>();
    else if (a_ui32Kind == 0 && a_rDescriptor.m_ui32Number == k_ui32IsLit)
        a_rDescriptor.SetBoolCallback<&CKHkLightBase::IsLit>();
    else
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    return 0;
}

void CKHkLightBase::ResetLightState()
{
    m_fHitTime = 0.0f;
    m_bHit = false;
    SetLightFlag(k_Lit, false);
}

void CKHkLightBase::Activate()
{
    Super::Activate();
    ResetLightState();
    if (m_pLightCpnt && m_ui8LightFlags & k_CanBeLit)
        m_pLightCpnt->AddElement(*this);
}

void CKHkLightBase::Deactivate()
{
    Super::Deactivate();
    if (m_pLightCpnt)
        m_pLightCpnt->RemoveElement(*this);
}

void CKHkLightBase::MarkHit(f32 a_fTime)
{
    m_fHitTime = a_fTime;
    m_bHit = true;
}

CKVector3 CKHkLightBase::GetAimSpot() const
{
    CKVector3 vPoint = m_pNode ? m_pNode->GetWorldPosition() : CKVector3();
    if (m_pAimHotSpot)
        m_pAimHotSpot->GetWorldPosition(vPoint);
    return vPoint;
}

bool CKHkLightBase::IsReachedBy(const CKHkLightBase& a_rRay) const
{
    return DistanceVector3(a_rRay.m_v3BeamEnd, GetAimSpot()) <= m_fAimRadius;
}

void CKHkLightBase::TellDropped(CKHkLightBase& a_rRay)
{
    CKLightContact contact = {CKLightContact::Kind::Leaves, this};
    SendRecord(a_rRay, k_MsgSwitchOn, contact);
}

void CKHkLightBase::PlaceRay(const CKHkLightBase& a_rRay, const CKVector3& a_vPoint, const CKVector3& a_vWay)
{
    CNode& rBeam = *a_rRay.m_pNode;
    CKMatrix place;
    if (!MakeFrameFromUp(place, a_vWay, k_vWorldUp))
        MakeFrameFromUp(place, a_vWay, {1.0f, 0.0f, 0.0f});
    ScaleMatrixAxesXYZ(place, a_rRay.m_fBeamWidth, 1.0f, a_rRay.m_fBeamWidth);
    place.position = a_vPoint;
    if (rBeam.m_pParent)
    {
        CKMatrix inverse;
        InvertMatrix(inverse, rBeam.m_pParent->GetWorldMatrix());
        MultiplyMatrices(place, place, inverse);
    }
    rBeam.SetModellingMatrix(place);
    rBeam.UpdateWorldMatrix();
}

f32 CKHkLightBase::GetNow()
{
    return Pages().m_pClock->GetTimer().m_afTime[CKTimer::k_GameTime];
}
