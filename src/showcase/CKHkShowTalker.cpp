#include "showcase/CKHkShowTalker.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "engine/CKGameModule.h"
#include "engine/CKLocText.h"
#include "engine/CKMessages.h"
#include "render/CAnimatedNode.h"
#include "script/CKSrvCinematic.h"
#include "script/speech/CKSekens.h"
#include "script/speech/CKSrvSekensor.h"
#include "showcase/Visitors.h"

#include <algorithm>
#include <cmath>
#include <string_view>

static const CKClassDescriptor<CKHkShowTalker> s_Descriptor;

void CKHkShowTalker::Advice::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_pTask, m_pSekens);
}

void CKHkShowTalker::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_pSpeaker, m_pSekens, m_pNews, m_fRadius);
    a_rIo.Counted<u32>(m_aAdvice);
}

void CKHkShowTalker::Deactivate()
{
    Super::Deactivate();
    Pages().m_pSrvSekensor->Stop(m_pSaid);
}

i32 CKHkShowTalker::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (a_ui16Message != k_MsgSwitchOn)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    m_bHasNews = m_pNews;
    return k_Handled;
}

void CKHkShowTalker::OnLevelStart()
{
    constexpr f32 k_fUntilBright = 3.0f;
    m_fQuiet = k_fUntilBright;
}

void CKHkShowTalker::Update(const CKTimer& a_rTimer)
{
    if (!m_pNode)
        return;
    m_fQuiet -= std::min(a_rTimer.FrameTime(), m_fQuiet);
    if (m_fQuiet == 0.0f)
        CallWhoeverIsNear();

    constexpr f32 k_fShut = 0.1f;
    constexpr f32 k_fQuickness = 25.0f; // a second
    m_fOpening += (GetOpening() - m_fOpening) * (1.0f - std::exp(-k_fQuickness * a_rTimer.FrameTime()));
    m_pNode->SetScale(1.0f, std::lerp(k_fShut, 1.0f, m_fOpening), 1.0f);
    ShowWhoSpeaks();
}

// Nobody looks through him meanwhile.
void CKHkShowTalker::ShowWhoSpeaks() const
{
    for (CSGBranch* pParent = m_pNode->m_pParent; pParent; pParent = pParent->m_pParent)
        if (auto* pFigure = CastTo<CAnimatedNode>(pParent))
            return pFigure->SetWatched(m_pSpeaker && m_pSpeaker->IsSpeaking());
}

// Nobody talks to a back that is far away, or into a scene.
void CKHkShowTalker::CallWhoeverIsNear()
{
    if (Pages().m_pSrvCinematic->HidesHud())
        return;
    constexpr f32 k_fEarshot = 3.0f; // in radii
    const f32 distance = GetDistanceToVisitors(m_pNode->GetWorldPosition());
    if (distance < m_fRadius)
    {
        m_pSaid = ChooseWords();
        Pages().m_pSrvSekensor->RequestPlay(m_pSaid);
    }
    else if (distance > k_fEarshot * m_fRadius)
        Pages().m_pSrvSekensor->Stop(m_pSaid);
}

CKSekens* CKHkShowTalker::ChooseWords() const
{
    const auto advice =
        std::ranges::find_if(m_aAdvice, [](const Advice& r) { return r.m_pTask && !r.m_pTask->IsDone(); });
    if (advice != m_aAdvice.end())
        return advice->m_pSekens;
    return m_bHasNews ? m_pNews : m_pSekens;
}

// Voices take about the same time for every letter.
f32 CKHkShowTalker::GetOpening() const
{
    const CKSekens* pSpeaking = Pages().m_pSrvSekensor->GetSpeaking();
    const f32 share = pSpeaking && m_pSpeaker && m_pSpeaker->IsSpeaking() ? pSpeaking->GetSpokenShare() : 0.0f;
    if (share <= 0.0f || share >= 1.0f)
        return 0.0f;
    const std::u16string_view sText = pSpeaking->GetCurrentLineText()->GetText();
    const char16_t letter = sText.empty() ? u' ' : sText[std::size_t(share * f32(sText.size()))];
    const bool bVowel = std::u16string_view(u"aeiouyAEIOUY").find(letter) != sText.npos || letter > 0x7F;
    return bVowel ? 1.0f : letter == u' ' ? 0.0f : 0.3f;
}
