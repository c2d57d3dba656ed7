#include "mechanisms/CKHkFixedMirror.h"

#include "audio/CKSoundList.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKTimer.h"
#include "core/CKYellowPages.h"
#include "engine/CKMessages.h"
#include "mechanisms/CKHkLightRay.h"
#include "render/CKBoundingVolumeBase.h"
#include "render/CNode.h"
#include "render/CSGHotSpot.h"
#include "render/NodeAlpha.h"
#include "world/CKSrvCollision.h"

#include <algorithm>

static const CKClassDescriptor<CKHkFixedMirror> s_Descriptor;

void CKGlowKey::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_fTime, m_fAlpha);
}

f32 GetGlow(const std::vector<CKGlowKey>& a_raKeys, f32 a_fTime)
{
    const auto next = std::ranges::upper_bound(a_raKeys, a_fTime, {}, &CKGlowKey::m_fTime);
    if (next == a_raKeys.begin())
        return 1.0f;
    const CKGlowKey& rLast = *(next - 1);
    if (next == a_raKeys.end())
        return rLast.m_fAlpha;
    return std::lerp(rLast.m_fAlpha, next->m_fAlpha, (a_fTime - rLast.m_fTime) / (next->m_fTime - rLast.m_fTime));
}

void CKHkFixedMirror::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_aReflections[0].m_pRay, m_aReflections[1].m_pRay, m_fMaxIncidence, m_pVolume, m_pReservedRef,
                 m_pGlowNode, m_pTarget);
    a_rIo.Counted<u32>(m_pGlowKeys);
    a_rIo.Fields(m_fReservedValue, m_pSounds);
}

i32 CKHkFixedMirror::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    const auto* pContact = a_ui16Message == k_MsgSwitchOn ? a_rPayload.GetRecord<CKLightContact>() : nullptr;
    if (!pContact || !pContact->m_pSender)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    if (pContact->m_eKind != CKLightContact::Kind::Leaves)
        return TakeLight(*pContact);
    LoseLight(*pContact->m_pSender);
    return k_Handled;
}

// --- Its level and its sector

void CKHkFixedMirror::OnLevelRestart()
{
    Super::OnLevelRestart();
    if (!IsDormant())
        Darken();
}

void CKHkFixedMirror::Activate()
{
    Super::Activate();
    Darken();
    if (!m_pNode || !m_pVolume)
        return;
    m_pNode->AddChild(*m_pVolume);
    Pages().m_pSrvCollision->EnableVolume(m_pVolume);
}

void CKHkFixedMirror::Deactivate()
{
    Super::Deactivate();
    while (CKHkLightBase* pSource = m_aReflections[0].m_pSource)
        LoseLight(*pSource);
    Darken();
    Pages().m_pSrvCollision->DisableVolume(m_pVolume);
    if (m_pNode && m_pVolume)
        m_pNode->RemoveChild(*m_pVolume);
}

void CKHkFixedMirror::Darken()
{
    for (Reflection& rReflection : m_aReflections)
    {
        if (CKHkLightBase* pSource = std::exchange(rReflection.m_pSource, nullptr))
            TellDropped(*pSource);
        if (rReflection.m_pRay)
            rReflection.m_pRay->SwitchOff();
    }
    SetLightFlag(k_Lit, false);
    if (m_pGlowNode)
        m_pGlowNode->SetHidden(true);
}

void CKHkFixedMirror::AttachSounds(CNode* a_pNode)
{
    AttachSoundsToNode(m_pSounds, a_pNode);
}

// --- Light comes and goes

void CKHkFixedMirror::MarkHit(f32 a_fTime)
{
    Super::MarkHit(a_fTime);
    PlayListSound(m_pSounds, 0);
    if (!m_pGlowNode)
        return;
    m_pGlowNode->SetHidden(false);
    SetChildrenAlpha(m_pGlowNode, 0);
}

// The cosine of the angle at which it comes in.
f32 CKHkFixedMirror::GetIncidence(const CKHkLightBase& a_rRay) const
{
    const CKMatrix& rMirror = m_pNode->GetWorldMatrix();
    CKVector3 vWay = a_rRay.m_pNode->GetWorldMatrix().up, vNormal = rMirror.at;
    NormalizeVector3(vWay);
    NormalizeVector3(vNormal);
    return -DotVector3(vWay, vNormal);
}

bool CKHkFixedMirror::IsInFront(const CKHkLightBase& a_rRay) const
{
    return GetIncidence(a_rRay) > std::cos(m_fMaxIncidence * k_fDegreesToRadians);
}

i32 CKHkFixedMirror::TakeLight(const CKLightContact& a_rContact)
{
    CKHkLightBase& rSource = *a_rContact.m_pSender;
    if (!m_pNode || !rSource.m_pNode || !IsInFront(rSource) ||
        (a_rContact.m_eKind == CKLightContact::Kind::Arrives && !IsReachedBy(rSource)))
        return k_NotHandled;
    const auto free =
        std::ranges::find_if(m_aReflections, [](const Reflection& r) { return r.m_pRay && !r.m_pSource; });
    if (free == m_aReflections.end())
        return k_Refused;
    free->m_pSource = &rSource;
    if (!IsLit())
        PlayListSound(m_pSounds, 1);
    SetLightFlag(k_Lit, true);
    if (m_pGlowNode)
        m_pGlowNode->SetHidden(false);
    free->m_pRay->SwitchOn();
    m_OnEvents.Send(this);
    return k_Handled;
}

// Of two, the first ray goes on with what is left.
void CKHkFixedMirror::LoseLight(CKHkLightBase& a_rSource)
{
    auto& [rFirst, rSecond] = m_aReflections;
    if (rFirst.m_pSource == &a_rSource)
        rFirst.m_pSource = std::exchange(rSecond.m_pSource, nullptr);
    else if (rSecond.m_pSource == &a_rSource)
        rSecond.m_pSource = nullptr;
    else
        return; // it only aimed at it
    TellDropped(a_rSource);
    if (!rFirst.m_pSource)
    {
        ResetLightState();
        if (m_pGlowNode)
            m_pGlowNode->SetHidden(true);
    }
    for (const Reflection& rReflection : m_aReflections)
        if (rReflection.m_pRay && !rReflection.m_pSource)
            rReflection.m_pRay->SwitchOff();
    if (!rFirst.m_pSource)
        m_OffEvents.Send(this);
}

// --- Frame by frame

void CKHkFixedMirror::Update(const CKTimer& a_rTimer)
{
    if (!m_pNode || !a_rTimer.IsRunning())
        return;
    Reflect(m_aReflections[0], m_pTarget);
    Reflect(m_aReflections[1], nullptr);
    UpdateGlow();
}

void CKHkFixedMirror::Reflect(Reflection& a_rReflection, const CKHkLightBase* a_pTarget)
{
    if (!a_rReflection.m_pRay || !a_rReflection.m_pRay->m_pNode || !a_rReflection.m_pSource)
        return;
    if (!IsInFront(*a_rReflection.m_pSource))
        return LoseLight(*a_rReflection.m_pSource);
    constexpr f32 k_fFlattest = 0.1f;
    const CKVector3 vSpot = GetAimSpot();
    CKVector3 vFrom = vSpot, vNormal = m_pNode->GetWorldMatrix().at;
    if (CKMatrix exit; m_pExitHotSpot && m_pExitHotSpot->GetWorldMatrix(exit))
    {
        vFrom = exit.position;
        vNormal = exit.up;
    }
    NormalizeVector3(vNormal);
    CKVector3 vWay = a_rReflection.m_pSource->m_pNode->GetWorldMatrix().up;
    if (a_pTarget)
        vWay = a_pTarget->GetAimSpot() - vSpot;
    else
        vWay -= vNormal * (2.0f * DotVector3(vWay, vNormal));
    NormalizeVector3(vWay);
    const f32 back = DistanceVector3(vSpot, vFrom) / std::max(GetIncidence(*a_rReflection.m_pSource), k_fFlattest);
    PlaceRay(*a_rReflection.m_pRay, vFrom - vWay * back, vWay);
}

void CKHkFixedMirror::UpdateGlow()
{
    if (!m_pGlowNode || m_pGlowNode->IsHidden())
        return;
    if (!m_bHit && !IsLit())
        return m_pGlowNode->SetHidden(true); // nobody aims at it any more
    const f32 share = m_fLightDelay > 0.0f ? std::min((GetNow() - m_fHitTime) / m_fLightDelay, 1.0f) : 1.0f;
    SetChildrenAlpha(m_pGlowNode, u8(254.0f * GetGlow(m_pGlowKeys, share)));
}
