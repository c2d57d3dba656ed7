#include "showcase/CKHkShowDuck.h"

#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKTimer.h"
#include "engine/CKMessages.h"
#include "render/CNode.h"

#include <algorithm>
#include <cmath>

static const CKClassDescriptor<CKHkShowDuck> s_Descriptor;

void CKHkShowDuck::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_vFrom, m_vTo, m_fSeconds);
}

i32 CKHkShowDuck::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    constexpr f32 k_fTips = 1.6f, k_fAimHeight = 0.5f;
    if (a_ui16Message == k_MsgProjectileHits)
    {
        m_fTipped = k_fTips;
        return k_Handled;
    }
    if (a_ui16Message == k_MsgCanBeTargeted)
        return m_fTipped > 0.0f ? k_Refused : k_Handled;
    auto* pAim = a_ui16Message == k_MsgGetTargetPoint ? a_rPayload.GetRecord<CKAimRequest>() : nullptr;
    if (!pAim || !m_pNode)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    pAim->m_vPoint = m_pNode->GetWorldPosition() + k_vWorldUp * k_fAimHeight;
    return k_Handled;
}

void CKHkShowDuck::Update(const CKTimer& a_rTimer)
{
    constexpr f32 k_fFlat = 85.0f, k_fFalls = 6.0f; // how fast it tips, and rights itself
    if (!m_pNode || !(m_fSeconds > 0.0f))
        return;
    m_fTipped = std::max(m_fTipped - a_rTimer.FrameTime(), 0.0f);
    if (m_fTipped == 0.0f)
        m_fTime = std::fmod(m_fTime + a_rTimer.FrameTime(), m_fSeconds);
    const f32 share = 0.5f - 0.5f * std::cos(k_fTwoPi * m_fTime / m_fSeconds);
    m_pNode->ResetMatrix();
    m_pNode->RotateInPlace({1, 0, 0}, -k_fFlat * std::min(k_fFalls * m_fTipped, 1.0f));
    m_pNode->SetPosition(MixVector3(m_vFrom, m_vTo, share));
}
