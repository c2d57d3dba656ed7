// What a hero says and does at a beacon, and on his way there.

#include "core/CKShapes.h"
#include "core/CKUtils.h"
#include "hero/CKHeroAccess.h"
#include "levelobjects/guides/CKHkLinkedBeacon.h"
#include "levelobjects/guides/CKLinkedBeaconSeq.h"
#include "platform/gfx/Clip.h"
#include "render/CAnimBlendDriver.h"
#include "script/speech/CKSekensLauncherCpnt.h"

#include <utility>

static constexpr u32 k_ui32Speech = 0; // of a launcher

// On his way he has a clip for each of these.
enum WayStep : i32
{
    k_SetsOff,
    k_Walks,
    k_ComesNear,
};

const CKLinkedBeaconSeq* CKHkLinkedBeacon::GetSequence() const
{
    return m_i32Sequence == k_i32First ? m_pFirstSequence
                                       : GetListItem(m_apSequences, static_cast<std::size_t>(m_i32Sequence));
}

void CKHkLinkedBeacon::StartSequence(i32 a_i32Index)
{
    m_i32Sequence = a_i32Index;
    m_fSequenceTime = 0.0f;
    m_bSequenceOver = m_bWaitsToSpeak = false;
    EndSteps();
    const CKLinkedBeaconSeq* pSequence = GetSequence();
    CKSekensLauncherCpnt* pSpeech = pSequence && pSequence->HasSpeech() ? pSequence->m_pSpeech : nullptr;
    if (m_pSpeech && m_pSpeech->IsSekensIdle(k_ui32Speech)) // else he finishes his line
        StopSpeech();
    if (pSpeech)
    {
        m_pSpeech = pSpeech;
        pSpeech->PlaySekens(k_ui32Speech);
    }
    if (!pSequence)
        return;
    if (ActsOnHisWay())
        PlayStep(pSequence->GetClip(k_SetsOff) ? k_SetsOff : k_Walks);
    else if (a_i32Index != k_i32First)
    {
        m_bWaitsToSpeak = pSpeech && !pSequence->m_bDoesNotWait && !pSpeech->IsSekensCurrent(k_ui32Speech);
        if (!m_bWaitsToSpeak && !pSequence->m_aSteps.empty())
            PlayStep(0);
    }
}

void CKHkLinkedBeacon::NextSequence()
{
    m_bCountedOver = true;
    const i32 i32Queued = std::exchange(m_i32Queued, k_i32None);
    const i32 i32Next = i32Queued != k_i32None ? i32Queued : m_i32Sequence + 1;
    if (i32Next < static_cast<i32>(m_apSequences.size()))
        StartSequence(i32Next);
    else if (Has(k_Repeats) && !m_apSequences.empty())
        StartSequence(0);
    else
        Leave(HandOn::Next);
}

void CKHkLinkedBeacon::UpdateSequence()
{
    if (m_bSequenceOver)
    {
        if (m_bArrived)
            NextSequence();
        return;
    }
    m_bSequenceOver = PlaySequence();
    if (!m_bSequenceOver)
        m_bCountedOver = false;
    else if (GetSequence())
        m_SequenceEndEvents.Send(this);
}

bool CKHkLinkedBeacon::PlaySequence()
{
    const CKLinkedBeaconSeq* pSequence = GetSequence();
    if (!pSequence)
        return true;
    if (m_pSpeech && !m_bWaitsToSpeak && m_pSpeech->IsSekensIdle(k_ui32Speech))
    {
        if (pSequence->m_bLoops && pSequence->HasSpeech())
            m_pSpeech->PlaySekens(k_ui32Speech);
        else
            m_pSpeech = nullptr;
    }
    if (pSequence->m_bLoops && pSequence->m_fTimeLimit > 0.0f && m_fSequenceTime >= pSequence->m_fTimeLimit)
    {
        StopSpeech();
        return true;
    }
    if (ActsOnHisWay())
        return PlayWay();
    if (m_bWaitsToSpeak)
    {
        m_pSpeech->PlaySekens(k_ui32Speech);
        m_bWaitsToSpeak = !m_pSpeech->IsSekensCurrent(k_ui32Speech);
        if (!m_bWaitsToSpeak && !pSequence->m_aSteps.empty())
            PlayStep(0);
        return false;
    }
    return (!m_bStepsRun || PlaySteps(*pSequence)) && !pSequence->m_bLoops && !m_pSpeech;
}

bool CKHkLinkedBeacon::PlayWay()
{
    const bool bEnds = m_fStepTime >= GetClipTime();
    const bool bNear = m_bArrived || IsWithinDistanceXZ(GetHero()->GetPosition(), m_vPosition, m_fThirdClipRadius);
    if (m_i32Step == k_SetsOff && bEnds)
    {
        if (std::exchange(m_bTurns, false))
            StartMove();
        PlayStep(bNear ? k_ComesNear : k_Walks);
    }
    else if (m_i32Step == k_Walks && bNear)
        PlayStep(k_ComesNear);
    else if (m_i32Step == k_Walks && m_ui8WalkLoops != 0 && m_fStepTime >= f32(m_ui8WalkLoops) * GetClipTime())
        EndSteps();
    else if (m_i32Step == k_ComesNear && bEnds)
    {
        EndSteps();
        return m_bArrived;
    }
    return false;
}

bool CKHkLinkedBeacon::PlaySteps(const CKLinkedBeaconSeq& a_rSequence)
{
    const i32 i32Count = static_cast<i32>(a_rSequence.m_aSteps.size());
    if (a_rSequence.m_ui8Mode == CKLinkedBeaconSeq::k_ClipOfLine)
    {
        const i32 i32Line = m_pSpeech ? m_pSpeech->GetCurrentLine(k_ui32Speech) : m_i32Step;
        if (i32Line >= 0 && i32Line != m_i32Step)
            PlayStep(i32Line);
        if (!m_pSpeech)
            EndSteps();
        return !m_bStepsRun;
    }
    const CKLinkedBeaconSeq::Step& rStep = a_rSequence.m_aSteps[static_cast<std::size_t>(m_i32Step)];
    if (m_fStepTime < (rStep.m_bTimed && rStep.m_fSeconds > 0.0f ? rStep.m_fSeconds : GetClipTime()))
        return false;
    if (m_i32Step + 1 < i32Count)
        PlayStep(m_i32Step + 1);
    else if (a_rSequence.m_bLoops)
        PlayStep(0);
    else
        EndSteps();
    return !m_bStepsRun;
}

void CKHkLinkedBeacon::PlayStep(i32 a_i32Step)
{
    constexpr f32 k_fFade = 0.2f;
    m_i32Step = a_i32Step;
    m_fStepTime = 0.0f;
    m_bStepsRun = true;
    const gfx::Clip* pClip = GetSequence()->GetClip(a_i32Step);
    CKHeroAccess* pHero = GetHero();
    if (!Has(k_LeadsHim) || !pHero || pHero->GetOwner() != this)
        return;
    pHero->SetAnimationOwnerDriven(pClip);
    if (pClip)
        pHero->PlayOwnerAnimation(pClip, CAnimBlendDriver::k_FromFrozenPose, k_fFade);
}

void CKHkLinkedBeacon::EndSteps()
{
    m_bStepsRun = false;
    CKHeroAccess* pHero = GetHero();
    if (pHero && pHero->GetOwner() == this)
        pHero->SetAnimationOwnerDriven(false);
}

f32 CKHkLinkedBeacon::GetClipTime() const
{
    const CKLinkedBeaconSeq* pSequence = GetSequence();
    const gfx::Clip* pClip = pSequence ? pSequence->GetClip(m_i32Step) : nullptr;
    return pClip ? pClip->m_fDuration : 0.0f;
}

void CKHkLinkedBeacon::StopSpeech()
{
    if (CKSekensLauncherCpnt* pSpeech = std::exchange(m_pSpeech, nullptr))
        pSpeech->StopSekens(k_ui32Speech, true);
    m_bWaitsToSpeak = false;
}
