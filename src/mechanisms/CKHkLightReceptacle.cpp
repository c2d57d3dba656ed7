#include "mechanisms/CKHkLightReceptacle.h"

#include "audio/CKSoundList.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKTimer.h"
#include "core/CKYellowPages.h"
#include "engine/CKMessages.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "render/CKBoundingVolumeBase.h"
#include "render/CNode.h"
#include "render/NodeAlpha.h"
#include "world/CKSrvCollision.h"

#include <algorithm>

static const CKClassDescriptor<CKHkLightReceptacle> s_Descriptor;

void CKHkLightReceptacle::Segment::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_pNode, m_fSoundSetting);
}

void CKHkLightReceptacle::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_pLitNode);
    a_rIo.Counted<u8>(m_aSegments);
    a_rIo.Fields(m_bFadeSegments, m_fFadeSpeed, m_pVolume, m_ui8EnableBits, m_pSounds, m_pLitFxBurst, m_pLitFx1,
                 m_pLitFx2, m_pLitFx3, m_fFxHeight);
}

i32 CKHkLightReceptacle::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    switch (a_ui16Message)
    {
    case k_MsgSwitchOn:
        if (const auto* pContact = a_rPayload.GetRecord<CKLightContact>())
            return TakeLight(*pContact);
        return k_NotHandled;
    case k_MsgStart:
        m_bAccepting = true;
        return k_Handled;
    case k_MsgStop:
        m_bAccepting = m_bLitMark = false;
        GoOut();
        return k_Handled;
    default:
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    }
}

// Done once, it shines at every visit, and tells nobody.
void CKHkLightReceptacle::SetEnabled(bool a_bDone)
{
    m_bLitMark = m_ui8EnableBits >> (a_bDone ? 1 : 0) & 1;
}

void CKHkLightReceptacle::Notify(u32 a_ui32Kind)
{
    Super::Notify(a_ui32Kind);
    SetEnabled(false);
}

// --- Its level and its sector

void CKHkLightReceptacle::Begin()
{
    m_bAccepting = true;
    m_pSource = nullptr;
    SetLightFlag(k_Lit, m_bLitMark);
    ShowLight(m_bLitMark);
}

void CKHkLightReceptacle::OnLevelRestart()
{
    Super::OnLevelRestart();
    if (!IsDormant())
        Begin();
}

void CKHkLightReceptacle::Activate()
{
    Super::Activate();
    if (!m_pNode)
        return;
    for (CParticlesNodeFx* pNode : {m_pLitFxBurst, m_pLitFx1, m_pLitFx2, m_pLitFx3})
        if (pNode)
            pNode->SetPosition(k_vWorldUp * m_fFxHeight);
    Begin();
    if (m_pVolume)
        m_pNode->AddChild(*m_pVolume);
    Pages().m_pSrvCollision->EnableVolume(m_pVolume);
}

void CKHkLightReceptacle::Deactivate()
{
    Super::Deactivate();
    ShowLight(false);
    Pages().m_pSrvCollision->DisableVolume(m_pVolume);
    if (m_pNode && m_pVolume)
        m_pNode->RemoveChild(*m_pVolume);
}

void CKHkLightReceptacle::AttachSounds(CNode* a_pNode)
{
    AttachSoundsToNode(m_pSounds, a_pNode);
}

// --- Light comes and goes

i32 CKHkLightReceptacle::TakeLight(const CKLightContact& a_rContact)
{
    if (IsLit() && (m_bLitMark || m_ui8LightFlags & k_LitForGood))
        return k_Handled;
    if (a_rContact.m_eKind == CKLightContact::Kind::Leaves)
    {
        if (m_pSource && a_rContact.m_pSender == m_pSource)
            GoOut();
        return k_Handled;
    }
    const bool bAnyway = a_rContact.m_eKind == CKLightContact::Kind::ArrivesAnyway;
    if (m_pSource || !m_bAccepting || !a_rContact.m_pSender || (!bAnyway && !IsReachedBy(*a_rContact.m_pSender)))
        return bAnyway && m_bAccepting ? k_Handled : k_NotHandled;
    LightUp(a_rContact.m_pSender);
    return k_Handled;
}

void CKHkLightReceptacle::LightUp(CKHkLightBase* a_pSource)
{
    m_pSource = a_pSource;
    SetLightFlag(k_Lit, true);
    if (m_pLitFxBurst)
        m_pLitFxBurst->StartBurst();
    ShowLight(true);
    PlayListSound(m_pSounds, 0);
    m_OnEvents.Send(this);
}

void CKHkLightReceptacle::GoOut()
{
    const bool bWasLit = IsLit();
    m_pSource = nullptr;
    ResetLightState();
    ShowLight(false);
    if (bWasLit)
        m_OffEvents.Send(this);
}

void CKHkLightReceptacle::ShowLight(bool a_bOn)
{
    for (CParticlesNodeFx* pNode : {m_pLitFx1, m_pLitFx2, m_pLitFx3})
        if (pNode)
            pNode->SetEmitting(a_bOn);
    if (a_bOn)
        LoopListSound(m_pSounds, 1);
    else
        StopListSound(m_pSounds, 1);
}

void CKHkLightReceptacle::Update(const CKTimer& a_rTimer)
{
    if (!a_rTimer.IsRunning())
        return;
    if (m_pLitNode)
        m_pLitNode->SetHidden(!IsLit());
    const f32 step = m_fLightDelay / f32(std::max<std::size_t>(m_aSegments.size(), 1));
    const f32 hit = GetNow() - m_fHitTime;
    for (std::size_t i = 0; i < m_aSegments.size(); ++i)
    {
        const Segment& rSegment = m_aSegments[i];
        const bool bShown = IsLit() || (m_bHit && hit >= f32(i) * step);
        if (!rSegment.m_pNode)
            continue;
        if (m_bFadeSegments && bShown && step > 0.0f)
        {
            const f32 share = std::clamp((hit / step - f32(i)) * m_fFadeSpeed, 0.0f, 1.0f);
            SetChildrenAlpha(rSegment.m_pNode, u8(255.0f * share));
        }
        if (bShown && rSegment.m_pNode->IsHidden() && !IsLit())
            PlayListSound(m_pSounds, 0, rSegment.m_fSoundSetting);
        rSegment.m_pNode->SetHidden(!bShown);
    }
}
