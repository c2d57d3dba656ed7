#include "mechanisms/CKHkLightRay.h"

#include "core/CKApproach.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKTimer.h"
#include "core/CKYellowPages.h"
#include "engine/CKMessages.h"
#include "mechanisms/CKLightMecaCpnt.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/NodeAlpha.h"
#include "world/CKSrvCollision.h"

#include <algorithm>

static const CKClassDescriptor<CKHkLightRay> s_Descriptor;

void CKHkLightRay::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pBeamAnim, m_pHitBeamAnim, m_pHitBeamNode, m_ui8EnableBits, m_ui8MaxAlpha);
}

i32 CKHkLightRay::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    switch (a_ui16Message)
    {
    case k_MsgSwitchOn:
        if (const auto* pContact = a_rPayload.GetRecord<CKLightContact>())
        {
            if (pContact->m_eKind == CKLightContact::Kind::Leaves && pContact->m_pSender == m_pLitElement)
            {
                m_pLitElement = nullptr;
                m_bAccepted = false;
            }
            return k_Handled;
        }
        return k_NotHandled;
    case k_MsgStart:
        SwitchOn();
        return k_Handled;
    case k_MsgStop:
        IsOn() ? SwitchOff() : m_OffEvents.Send(this);
        return k_Handled;
    default:
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    }
}

void CKHkLightRay::SwitchOn()
{
    SetLightFlag(k_On, true);
    if (m_pLinked)
        m_pLinked->SetLightFlag(k_On, true);
    m_OnEvents.Send(this);
}

// Everything has changed here before others hear of it: light may have come round in a ring.
void CKHkLightRay::SwitchOff()
{
    if (!IsOn())
        return;
    SetLightFlag(k_On, false);
    if (m_pLinked)
        m_pLinked->SetLightFlag(k_On, false);
    m_pAimedElement = nullptr;
    LeaveLitElement();
    m_OffEvents.Send(this);
}

void CKHkLightRay::SetEnabled(bool a_bDone)
{
    SetLightFlag(k_On, !m_pLinked && m_ui8EnableBits >> (a_bDone ? 1 : 0) & 1);
}

void CKHkLightRay::Notify(u32 a_ui32Kind)
{
    Super::Notify(a_ui32Kind);
    SetEnabled(false);
}

void CKHkLightRay::ResetRayState()
{
    m_pLitElement = m_pAimedElement = nullptr;
    m_bAccepted = false;
    m_fFreeBeamFade = m_fHitBeamFade = 0.0f;
}

void CKHkLightRay::OnLevelRestart()
{
    Super::OnLevelRestart();
    ResetRayState();
}

void CKHkLightRay::Activate()
{
    Super::Activate();
    ResetRayState();
    if (auto* pBeam = CastTo<CAnimatedNode>(m_pNode); pBeam && m_pBeamAnim)
        pBeam->SetAnimationNow(m_pBeamAnim->GetAnimation(0, 0));
    if (auto* pBeam = CastTo<CAnimatedNode>(m_pHitBeamNode); pBeam && m_pHitBeamAnim)
        pBeam->SetAnimationNow(m_pHitBeamAnim->GetAnimation(0, 0));
}

void CKHkLightRay::Deactivate()
{
    Super::Deactivate();
    LeaveLitElement();
    if (m_pNode && !(m_ui8LightFlags & k_StaysVisible))
        m_pNode->SetHidden(true);
    if (m_pHitBeamNode)
        m_pHitBeamNode->SetHidden(true);
    if (m_pLightCpnt)
        m_pLightCpnt->ReleaseFogBox(*this);
}

// --- What it lights

void CKHkLightRay::Update(const CKTimer& a_rTimer)
{
    if (!m_pNode || !m_pLightCpnt || !a_rTimer.IsRunning())
        return;
    m_pNode->UpdateWorldMatrix();
    if (IsOn())
        Trace();
    else
        m_v3BeamEnd = GetPointAt(m_fMaxLength);
    ShowBeams(a_rTimer.FrameTime());
}

f32 CKHkLightRay::GetLength() const
{
    return std::min(DistanceVector3(m_pNode->GetWorldPosition(), m_v3BeamEnd), m_fMaxLength);
}

CKVector3 CKHkLightRay::GetPointAt(f32 a_fLength) const
{
    const CKMatrix& rBeam = m_pNode->GetWorldMatrix();
    CKVector3 vWay = rBeam.up;
    NormalizeVector3(vWay);
    return rBeam.position + vWay * a_fLength;
}

f32 CKHkLightRay::ComputeFreeBeam()
{
    const CKVector3 &vFrom = m_pNode->GetWorldPosition(), vWay = GetPointAt(m_fMaxLength) - vFrom;
    const CKSrvCollision& rCollision = *Pages().m_pSrvCollision;
    f32 share = 1.0f;
    if (CKRayHit hit; rCollision.RayCast(vFrom, vWay, hit))
        share = std::min(share, hit.m_fDistance);
    if (CKEdgeHit edge; rCollision.CastSegmentAgainstEdges(vFrom, vWay, 0.0f, 0.0f, edge))
        share = std::min(share, edge.m_fFraction);
    m_v3BeamEnd = GetPointAt(share * m_fMaxLength);
    return share * m_fMaxLength;
}

void CKHkLightRay::Trace()
{
    m_pAimedElement = m_pLightCpnt->FindAimedElement(*this, ComputeFreeBeam());
    if (!m_pAimedElement)
    {
        if (m_pLitElement)
            TellOwner(nullptr);
        return LeaveLitElement();
    }
    CKHkLightBase& rElement = *m_pAimedElement;
    const CKVector3 vPoint = rElement.GetAimSpot();
    m_v3BeamEnd = GetPointAt(DistanceVector3(m_pNode->GetWorldPosition(), vPoint));
    if (&rElement != m_pLitElement)
    {
        LeaveLitElement();
        m_pLitElement = &rElement;
        m_fAimTime = GetNow();
        if (!rElement.IsLit())
            rElement.MarkHit(GetNow());
        return;
    }
    const bool bWaits = GetNow() - m_fAimTime < rElement.m_fLightDelay;
    if (bWaits || (rElement.IsLit() && m_bAccepted))
    {
        if (rElement.IsLit())
            TellOwner(&vPoint);
        return;
    }
    CKLightContact contact = {CKLightContact::Kind::Arrives, this};
    const i32 answer = SendRecord(rElement, k_MsgSwitchOn, contact);
    m_bAccepted = answer == k_Handled;
    if (TellOwner(&vPoint) || answer != k_NotHandled)
        return;
    contact.m_eKind = CKLightContact::Kind::ArrivesAnyway;
    m_bAccepted = SendRecord(rElement, k_MsgSwitchOn, contact) == k_Handled;
}

void CKHkLightRay::LeaveLitElement()
{
    CKHkLightBase* pElement = std::exchange(m_pLitElement, nullptr);
    m_bAccepted = false;
    if (!pElement)
        return;
    if (!pElement->IsLit())
    {
        pElement->m_bHit = false;
        pElement->m_fHitTime = 0.0f;
    }
    CKLightContact contact = {CKLightContact::Kind::Leaves, this};
    SendRecord(*pElement, k_MsgSwitchOn, contact);
}

// The mirror comes round to it, whether it is lit or not.
bool CKHkLightRay::TellOwner(const CKVector3* a_pPoint)
{
    CKLightLanding landing = {a_pPoint};
    return m_pLinked && SendRecord(*m_pLinked, k_MsgSwitchOff, landing) == k_Handled;
}

// --- What is seen of it

void CKHkLightRay::ShowBeams(f32 a_fSeconds)
{
    const bool bHits = m_pAimedElement && m_pHitBeamNode;
    const auto fade = [&](f32& a_rfFade, bool a_bShown)
    {
        a_rfFade = std::clamp(a_rfFade + (a_bShown ? a_fSeconds : -a_fSeconds), 0.0f, 1.0f);
        if (m_ui8LightFlags & k_NoBeam)
            a_rfFade = 0.0f;
    };
    fade(m_fFreeBeamFade, IsOn() && !bHits);
    fade(m_fHitBeamFade, IsOn() && bHits);
    if (!IsOn())
        m_pLightCpnt->ReleaseFogBox(*this);
    else
    {
        const f32 length = GetLength();
        Stretch(m_pNode, length);
        if (m_pHitBeamNode)
        {
            m_pHitBeamNode->SetModellingMatrix(m_pNode->GetWorldMatrix());
            Stretch(m_pHitBeamNode, length);
        }
        ShowMotes(length);
    }
    for (const auto& [pNode, share] : {std::pair(m_pNode, m_fFreeBeamFade), {m_pHitBeamNode, m_fHitBeamFade}})
        if (pNode)
        {
            pNode->SetHidden(share == 0.0f);
            SetChildrenAlpha(pNode, u8(f32(m_ui8MaxAlpha) * share));
        }
}

void CKHkLightRay::Stretch(CNode* a_pBeam, f32 a_fLength) const
{
    CKMatrix place = a_pBeam->m_Frame.m_Modelling;
    OrthonormalizeMatrix(place);
    ScaleMatrixAxesXYZ(place, m_fBeamWidth, 1.0f, m_fBeamWidth);
    a_pBeam->SetModellingMatrix(place);
    if (auto* pBeam = CastTo<CAnimatedNode>(a_pBeam))
        pBeam->SetAnimationTime(Confine(a_fLength, 0.0f, pBeam->GetAnimationDuration()));
}

// They drift along a box whose `at` is the ray.
void CKHkLightRay::ShowMotes(f32 a_fLength)
{
    constexpr f32 k_fBox = 150.0f; // metres, of the node that all rays share
    const CKMatrix& rBeam = m_pNode->GetWorldMatrix();
    CKVector3 vWay = rBeam.up;
    NormalizeVector3(vWay);
    CKMatrix box;
    if (!MakeFrameFromAt(box, vWay, k_vWorldUp))
        MakeFrameFromAt(box, vWay, {1.0f, 0.0f, 0.0f});
    ScaleMatrixAxesXYZ(box, m_fBeamWidth, m_fBeamWidth, 1.0f);
    box.position = rBeam.position + vWay * (0.5f * a_fLength);
    m_pLightCpnt->AssignFogBox(*this, box, a_fLength / k_fBox);
}
