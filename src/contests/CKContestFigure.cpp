#include "contests/CKContestFigure.h"

#include "platform/gfx/Clip.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"

#include <algorithm>
#include <cmath>

void CKContestFigure::Play(u32 a_ui32Clip, f32 a_fFade)
{
    const gfx::Clip* pClip = m_pClips ? m_pClips->GetEntry(a_ui32Clip) : nullptr;
    m_fTime = 0.0f;
    m_fLength = pClip ? pClip->m_fDuration : 0.0f;
    auto* pFigure = CastTo<CAnimatedNode>(m_pNode);
    if (!pFigure || !pClip)
        return;
    if (a_fFade > 0.0f)
        pFigure->PlayAnimation(pClip, CAnimBlendDriver::k_FromFrozenPose, a_fFade);
    else
        pFigure->SetAnimationNow(pClip);
}

bool CKContestFigure::Advance(f32 a_fSeconds, bool a_bStaysAtEnd)
{
    constexpr f32 k_fBeforeEnd = 0.001f; // there it would begin again
    const f32 before = m_fTime, half = 0.5f * m_fLength;
    m_fTime += a_fSeconds;
    if (auto* pFigure = CastTo<CAnimatedNode>(m_pNode))
        pFigure->SetAnimationTime(a_bStaysAtEnd ? std::min(m_fTime, std::max(m_fLength - k_fBeforeEnd, 0.0f))
                                                : m_fTime);
    return half > 0.0f && std::floor(before / half) < std::floor(m_fTime / half);
}

void SpanNode(CNode* a_pNode, const CKVector3& a_vFrom, const CKVector3& a_vTo, f32 a_fLength)
{
    constexpr f32 k_fShortest = 0.01f;
    if (!a_pNode)
        return;
    CKVector3 vWay = a_vTo - a_vFrom;
    const f32 distance = NormalizeVector3(vWay);
    a_pNode->SetHidden(distance < k_fShortest || a_fLength <= 0.0f);
    if (a_pNode->IsHidden())
        return;
    a_pNode->ResetMatrix();
    a_pNode->SetPosition(a_vFrom);
    a_pNode->AlignAtAxisWithRight(vWay, k_vWorldUp);
    a_pNode->ScaleLocalXYZ(1.0f, 1.0f, distance / a_fLength);
}
