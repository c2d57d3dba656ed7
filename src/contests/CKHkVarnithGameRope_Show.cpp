// What is seen and heard of the rope.

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "contests/CKHkVarnithGameRope.h"
#include "core/CKUtils.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKHeroAccess.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"

#include <algorithm>

// He wins, or falls in, in the middle of his clip.
void CKHkVarnithGameRope::Animate(u32 a_ui32Player, f32 a_fSeconds)
{
    constexpr std::array<f32, 3> k_afDecided = {0.42f, 0.74f, 0.62f}; // by family
    Side& rSide = m_aSides[a_ui32Player];
    const bool bEnds = rSide.m_eState == State::Wins || rSide.m_eState == State::FallsIn;
    if (rSide.m_eShown != rSide.m_eState)
    {
        rSide.m_eShown = rSide.m_eState;
        m_Heroes.Play(a_ui32Player, u32(rSide.m_eState) + (a_ui32Player == 0 ? k_ClipCount : 0));
        if (rSide.m_eState == State::IsPulled)
        {
            EmitAt(m_apEffects[k_SlipDust], m_Heroes.GetPoint(a_ui32Player));
            Grunt(a_ui32Player);
        }
    }
    else
        m_Heroes.Advance(a_ui32Player, a_fSeconds, bEnds);
    if (rSide.m_eState == State::IsPulled && m_Heroes.IsClipOver(a_ui32Player))
        rSide.m_eState = State::Pulls;
    if (bEnds && !rSide.m_bDone && m_Heroes.GetClipTime(a_ui32Player) >= k_afDecided[m_Heroes.GetFamily(a_ui32Player)])
        CheerAndSplash(a_ui32Player);
}

void CKHkVarnithGameRope::CheerAndSplash(u32 a_ui32Player)
{
    constexpr u32 k_ui32Forearm = 5;
    m_aSides[a_ui32Player].m_bDone = true;
    if (m_aSides[a_ui32Player].m_eState == State::Wins)
    {
        PlayRopeClip(k_Slack);
        StopListSound(m_pSounds, k_Crowd);
        return Comment();
    }
    EmitAt(m_apEffects[k_HandSplash], m_Heroes.GetAnchor(a_ui32Player, k_ui32Forearm));
    EmitAt(m_apEffects[k_BodySplash], m_Heroes.GetPoint(a_ui32Player));
    if (CKSound* pSplash = GetListItem(m_pSounds, k_Splash))
        pSplash->SetPosition(m_Heroes.GetPoint(a_ui32Player));
    PlayListSound(m_pSounds, k_Splash);
}

void CKHkVarnithGameRope::Grunt(u32 a_ui32Player)
{
    const u32 sound = k_FirstGrunt + m_Heroes.GetFamily(a_ui32Player);
    if (CKSound* pGrunt = GetListItem(m_pSounds, sound))
        pGrunt->SetPosition(m_Heroes.GetPoint(a_ui32Player));
    PlayListSound(m_pSounds, sound, 1.0f + m_fGruntPitch * (1.0f - 2.0f * RandFraction()));
}

void CKHkVarnithGameRope::Comment()
{
    const bool bEventGame = Game().IsEventGame();
    if (m_Heroes.AreForTwo())
        bEventGame ? m_Voice.SayOneOf({1, 2, 4, 6}) : m_Voice.SayOneOf({0, 1, 2, 3, 4, 5, 6});
    else if (m_aSides[0].m_eState == State::Wins)
        bEventGame ? m_Voice.SayOneOf({1, 2}) : m_Voice.SayOneOf({0, 1, 2});
    else
        bEventGame ? m_Voice.SayOneOf({4, 6}) : m_Voice.SayOneOf({3, 4, 5, 6});
}

// --- The rope

void CKHkVarnithGameRope::PlayRopeClip(RopeClip a_eClip)
{
    constexpr f32 k_fFade = 0.2f;
    m_eRopeClip = a_eClip;
    m_Rope.Play(a_eClip, a_eClip == k_Taut ? 0.0f : k_fFade);
}

// The fore one, and the other. At the end he only holds the rope with the lower one.
std::pair<CKVector3, CKVector3> CKHkVarnithGameRope::FindHands(u32 a_ui32Player) const
{
    constexpr u32 k_ui32LeftHand = 15, k_ui32RightHand = 16;
    CKVector3 vFore = m_Heroes.GetAnchor(a_ui32Player, k_ui32LeftHand);
    CKVector3 vRear = m_Heroes.GetAnchor(a_ui32Player, k_ui32RightHand);
    const bool bOver = m_aSides[a_ui32Player].m_eState >= State::Wins;
    if (bOver ? vFore.y > vRear.y : std::abs(vFore.x - m_vCentre.x) > std::abs(vRear.x - m_vCentre.x))
        std::swap(vFore, vRear);
    return {vFore, bOver ? vFore : vRear};
}

void CKHkVarnithGameRope::LayOutRope()
{
    const auto [vFirstFore, vFirstRear] = FindHands(0);
    const auto [vSecondFore, vSecondRear] = FindHands(1);
    SpanNode(m_apPieces[k_Middle], vSecondFore, vFirstFore, m_fPieceLength);
    SpanNode(m_apPieces[k_FirstEnd], vFirstFore, vFirstRear, m_fPieceLength);
    SpanNode(m_apPieces[k_SecondEnd], vSecondFore, vSecondRear, m_fEndLength);
    CNode* pRibbon = m_apPieces[k_Ribbon];
    if (!pRibbon || m_aSides[0].m_eState >= State::Wins)
        return;
    pRibbon->SetHidden(false);
    pRibbon->SetRotation({0, 0, 1}, 180.0f);
    pRibbon->SetPosition({m_vCentre.x + GetLead(), m_vRibbon.y, m_vRibbon.z});
}

void CKHkVarnithGameRope::ShowView()
{
    const f32 ribbon = m_vCentre.x + GetLead();
    if (std::abs(m_fViewX - ribbon) > m_fViewSlack)
        m_fViewX = ribbon;
    m_View.Show({m_fViewX, m_vEye.y, m_vEye.z}, {m_fViewX, m_vTarget.y, m_vTarget.z});
}
