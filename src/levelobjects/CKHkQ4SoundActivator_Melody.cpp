#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "core/CKShapes.h"
#include "core/CKUtils.h"
#include "core/CKYellowPages.h"
#include "fx/CKSrvFx.h"
#include "fx/effects/CKExplosionFx.h"
#include "game/CKQ4GameManager.h"
#include "game/hud/CKQ4InGameSoundActivator.h"
#include "hero/CKHeroAccess.h"
#include "levelobjects/CKHkQ4SoundActivator.h"
#include "levelobjects/CKSrvBonusBase.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "script/speech/CKSekensLauncherCpnt.h"

#include <algorithm>
#include <array>
#include <utility>

// How a melody goes: it speaks, heroes play, the whole melody sounds, and the next one begins.

static u32 GetGroup(u8 a_ui8Note)
{
    return (a_ui8Note - 1u) / CKHkQ4SoundActivator::k_ui32Groups;
}

std::size_t CKHkQ4SoundActivator::GetLength() const
{
    return m_Melody < m_aMelodies.size() ? m_aMelodies[m_Melody].m_aui8Notes.size() : 0;
}

u32 CKHkQ4SoundActivator::GetNoteGroup(std::size_t a_Index) const
{
    return m_eStage == Stage::Input && a_Index < GetLength() ? GetGroup(m_aMelodies[m_Melody].m_aui8Notes[a_Index])
                                                             : k_ui32Groups;
}

CKQ4InGameSoundActivator* CKHkQ4SoundActivator::GetDisplay() const
{
    const CKQ4GameManager* pGame = CKQ4GameManager::Get();
    const u32 place = m_pArmedHero ? Display::k_EventSoundActivatorLeft + m_ui8Player : u32(Display::k_SoundActivator);
    return pGame ? pGame->GetHud<CKQ4InGameSoundActivator>(place) : nullptr;
}

// --- The beginning

void CKHkQ4SoundActivator::StartSequence(CKMelodyListener* a_pListener, CKHeroAccess* a_pHero)
{
    if (IsRunning())
    {
        m_bRestarts = m_eStage == Stage::Input;
        return;
    }
    if (m_aMelodies.empty())
        return;
    m_Melody %= m_aMelodies.size();
    m_pListener = a_pListener;
    m_pArmedHero = a_pHero;
    EnterEnemyGroup();
    m_eStage = Stage::Intro;
    m_bIntroWaits = !a_pListener;
    m_fInputTimer = m_fInputTime;
    m_ui32Played = 0;
    if (m_ui8MelodiesLeft == 0)
        m_ui8MelodiesLeft = 1;
    Animate(k_StartClip, k_PartStartClip);
    PlayListSound(m_pSounds, k_StartSound);
    m_StartEvents.Send(this);
    if (m_pListener)
        BeginMelody();
    else if (!m_bSpeechWaits)
        SpeakIntro();
}

void CKHkQ4SoundActivator::SpeakIntro()
{
    if (std::exchange(m_bIntroWaits, false) && m_i8Speaker >= 0 && m_pSpeech)
        m_pSpeech->PlaySekens(u32(2 * m_aMelodies.size()) + u32(m_i8Speaker));
}

void CKHkQ4SoundActivator::UpdateIntro()
{
    if (m_bIntroWaits || !m_bClipEnds)
        return;
    BeginMelody();
    LoopListSound(m_pSounds, k_WaitSound);
}

void CKHkQ4SoundActivator::BeginMelody()
{
    ResetInput();
    m_eStage = Stage::Prelude;
    if (m_pSpeech)
        m_pSpeech->PlaySekens(u32(2 * m_Melody));
}

void CKHkQ4SoundActivator::ResetInput()
{
    m_ui32Played = 0;
    m_fInputTimer = m_fInputTime;
    m_OtherNotes.reset();
    m_bNotePlays = m_bNoteWrong = false;
    if (m_bRestarts)
        Animate(k_OtherNoteClip, k_PartRestartClip, 0.05f);
    else
        Animate(k_NoteClip, k_PartLoopClip);
}

void CKHkQ4SoundActivator::UpdatePrelude()
{
    if (m_pSpeech && !m_pSpeech->IsSekensIdle(u32(2 * m_Melody)))
        return;
    StopListSound(m_pSounds, k_WaitSound);
    m_eStage = Stage::Input;
    std::array<u8, CKQ4InGameSoundActivator::k_LongestSequence> aui8Groups = {};
    const std::size_t length = std::min(GetLength(), aui8Groups.size());
    for (std::size_t i = 0; i < length; ++i)
        aui8Groups[i] = u8(GetNoteGroup(i));
    if (CKQ4InGameSoundActivator* pNotes = GetDisplay())
        pNotes->SetNoteSequence(std::span(aui8Groups).first(length));
}

// --- Heroes play

void CKHkQ4SoundActivator::OnNoteInput(u32 a_ui32Group, bool a_bOther, const CKVector3& a_vPlace, CKHeroAccess* a_pHero)
{
    if (!a_pHero || a_ui32Group >= k_ui32Groups)
        return;
    if (m_pArmedHero && a_pHero != m_pArmedHero)
        return; // he plays for somebody else
    m_pLastHero = a_pHero;
    if (!m_pArmedHero && !a_pHero->IsControlled())
        return;
    m_i8Speaker = i8(a_pHero->GetHeroIndex() & 1);
    const u32 other = a_bOther ? u32(k_OtherNotes) : 0;
    const u32 any = a_ui32Group * k_ui32Groups + other + (u32(RandInt()) * k_ui32Groups >> 15);
    if (m_eStage != Stage::Input || m_ui32Played >= GetLength())
        return PlaySoundAt(any, a_vPlace);
    if (a_ui32Group != GetCurrentGroup())
    {
        if (m_bNotePlays)
            return;
        m_bNotePlays = m_bNoteWrong = true;
        PlayListSound(m_pSounds, k_WrongSound);
        return PlaySoundAt(any, a_vPlace);
    }
    const u32 note = m_aMelodies[m_Melody].m_aui8Notes[m_ui32Played] - 1u + other;
    m_OtherNotes[m_ui32Played] = a_bOther;
    ++m_ui32Played;
    PlayListSound(m_pSounds, k_RightSound);
    PlaySoundAt(note, a_vPlace);
    HopWithNote();
    if (m_pListener)
        m_pListener->OnNoteHit(*this);
    CKQ4InGameSoundActivator* pNotes = GetDisplay();
    if (m_ui32Played < GetLength())
    {
        m_bNotePlays = true;
        m_bNoteWrong = false;
        if (pNotes)
            pNotes->SetNoteProgress(m_ui32Played);
        return;
    }
    m_eStage = Stage::Playback;
    m_fPlayTimer = -1.0f;
    m_ui32Played = 0;
    m_ui8MelodiesLeft = m_bSolved ? 1 : u8(std::max(m_ui8MelodiesLeft - 1, 0));
    if (pNotes)
        pNotes->ShowEnd();
    m_MelodyEvents.Send(this);
    if (m_pListener)
        m_pListener->OnSequenceCompleted(*this);
}

void CKHkQ4SoundActivator::UpdateInput(f32 a_fSeconds)
{
    if (m_bNotePlays && (!m_pLastHero || m_pLastHero->IsAnimationEnding(a_fSeconds)))
    {
        m_bNotePlays = false;
        if (std::exchange(m_bNoteWrong, false))
            Miss();
    }
    if (m_bRestarts)
    {
        ResetInput();
        m_bRestarts = false;
        if (CKQ4InGameSoundActivator* pNotes = GetDisplay())
            pNotes->ShowEnd();
        m_RestartEvents.Send(this);
    }
    if (m_fInputTimer <= 0.0f)
        Fail();
}

void CKHkQ4SoundActivator::Miss()
{
    CKQ4InGameSoundActivator* pNotes = GetDisplay();
    if (!m_pListener)
    {
        ResetInput();
        if (pNotes)
            pNotes->ShowEnd();
        return;
    }
    m_ui32Played -= std::min<u32>(m_ui8MissPenalty, m_ui32Played);
    if (pNotes)
        pNotes->SetNoteProgress(m_ui32Played);
    if (m_i8Speaker >= 0 && m_pSpeech)
        m_pSpeech->PlaySekens(u32(2 * m_aMelodies.size()) + 2 + u32(m_i8Speaker));
    m_pListener->OnNoteMissed(*this);
}

void CKHkQ4SoundActivator::Fail()
{
    StopListSound(m_pSounds, k_WaitSound);
    PlayListSound(m_pSounds, k_FailureSound);
    if (CKQ4InGameSoundActivator* pNotes = GetDisplay())
        pNotes->Hide();
    LeaveEnemyGroup();
    m_eStage = Stage::Failure;
    AnimateFailure();
}

// --- And it plays along

void CKHkQ4SoundActivator::UpdatePlayback(f32 a_fSeconds)
{
    CKQ4InGameSoundActivator* pNotes = GetDisplay();
    const Melody& rMelody = m_aMelodies[m_Melody];
    if (m_ui32Played > GetLength()) // it speaks
    {
        if (m_pSpeech && !m_pSpeech->IsSekensIdle(u32(2 * m_Melody + 1)))
            return;
        m_eStage = Stage::MelodyEnd;
        const bool bLast = m_ui8MelodiesLeft == 0;
        return Animate(bLast ? k_SolvedClip : k_MelodyClip, bLast ? k_PartSolvedClip : k_PartMelodyClip, 0.05f);
    }
    if (pNotes && pNotes->IsRewinding())
        return;
    const f32 due = m_ui32Played == 0 ? 0.0f : rMelody.m_afDelays[m_ui32Played - 1];
    m_fPlayTimer += a_fSeconds;
    if (m_fPlayTimer < due)
        return;
    m_fPlayTimer -= due; // so that it keeps the time
    if (m_ui32Played < GetLength())
    {
        const u32 other = m_OtherNotes[m_ui32Played] ? u32(k_OtherNotes) : 0;
        PlaySoundAt(rMelody.m_aui8Notes[m_ui32Played] - 1u + other, m_pNode->GetWorldPosition());
        if (pNotes)
            pNotes->SetNoteProgress(m_ui32Played);
    }
    else
    {
        if (m_pSpeech)
            m_pSpeech->PlaySekens(u32(2 * m_Melody + 1));
        if (pNotes)
            pNotes->Hide();
    }
    ++m_ui32Played;
}

void CKHkQ4SoundActivator::EndMelody()
{
    if (m_ui8MelodiesLeft == 0)
        return Complete();
    if (m_bSolved)
    {
        ThrowReward();
        m_SolvedEvents.Send(this);
        if (CKQ4InGameSoundActivator* pNotes = GetDisplay())
            pNotes->Hide();
        LeaveEnemyGroup();
        m_eStage = Stage::Failure;
        return AnimateFailure();
    }
    m_Melody = (m_Melody + 1) % m_aMelodies.size();
    BeginMelody();
}

void CKHkQ4SoundActivator::Complete()
{
    GiveUp();
    m_bSolved = true;
    if (CKSrvFx* pEffects = Pages().m_pSrvFx)
        if (auto* pSuccess = pEffects->Take<CKExplosionNodeFx>(m_pSuccessFx, this))
        {
            pSuccess->SetPosition(m_pNode->GetWorldPosition(), this);
            pSuccess->Start(this);
            pSuccess->Release(this);
        }
    PlayListSound(m_pSounds, k_SolvedSound);
    ShowFigure(false);
    m_fRearmTimer = std::max(m_fRearmDelay, 0.001f);
}

void CKHkQ4SoundActivator::ThrowReward()
{
    if (!m_pReward || !Pages().m_pSrvBonusBase)
        return;
    const CKMatrix& rPlace = m_pNode->GetWorldMatrix();
    Pages().m_pSrvBonusBase->SpawnBonuses(*m_pReward, rPlace.position + k_vWorldUp * 4.0f, rPlace.at,
                                          rPlace.position + rPlace.at * 2.0f);
}

// --- What is seen and heard

CAnimatedNode* CKHkQ4SoundActivator::GetFigure() const
{
    return CastTo<CAnimatedNode>(m_pNode);
}

static const gfx::Clip* GetClip(const CAnimationDictionary* a_pClips, u32 a_ui32Clip)
{
    return a_pClips ? a_pClips->GetEntry(a_ui32Clip) : nullptr;
}

static void PlayClip(CAnimatedNode* a_pFigure, const gfx::Clip* a_pClip, f32 a_fFade, f32 a_fStart = 0.0f)
{
    if (a_pFigure && a_pClip)
        a_pFigure->PlayAnimation(a_pClip, CAnimBlendDriverBase::k_FromFrozenPose, a_fFade, a_fStart);
}

static bool Plays(const CAnimatedNode& a_rFigure, const gfx::Clip* a_pClip)
{
    return a_pClip && a_rFigure.GetAnimation() == a_pClip;
}

void CKHkQ4SoundActivator::Animate(u32 a_ui32Clip, u32 a_ui32PartClip, f32 a_fFade)
{
    PlayClip(GetFigure(), GetClip(m_pClips, a_ui32Clip), a_fFade);
    PlayClip(m_pSecondPart, GetClip(m_pPartClips, a_ui32PartClip), a_fFade);
}

void CKHkQ4SoundActivator::HopWithNote()
{
    CAnimatedNode* pFigure = GetFigure();
    if (const gfx::Clip* pHop = GetClip(m_pClips, k_NoteClip); pFigure && !Plays(*pFigure, pHop))
        PlayClip(pFigure, pHop, 0.05f);
}

void CKHkQ4SoundActivator::AnimateFailure()
{
    constexpr f32 k_fFade = 0.3f, k_fBeforeEnd = 0.01f;
    const gfx::Clip* pStart = GetClip(m_pPartClips, k_PartStartClip);
    PlayClip(GetFigure(), GetClip(m_pClips, k_FailureClip), k_fFade);
    PlayClip(m_pSecondPart, pStart, k_fFade, pStart ? pStart->m_fDuration - k_fBeforeEnd : 0.0f);
}

// After each note it waits again. What has no clip is over at once.
void CKHkQ4SoundActivator::MoveFigure(f32 a_fSeconds)
{
    CAnimatedNode* pFigure = GetFigure();
    m_bClipEnds = !pFigure || !pFigure->GetAnimation() || pFigure->IsAnimationEnding(a_fSeconds);
    if (!pFigure)
        return;
    const bool bNote =
        Plays(*pFigure, GetClip(m_pClips, k_NoteClip)) || Plays(*pFigure, GetClip(m_pClips, k_OtherNoteClip));
    if (m_bClipEnds && bNote)
        PlayClip(pFigure, GetClip(m_pClips, k_LoopClip), 0.0f);
    else
        pFigure->AdvanceAnimationTime(a_fSeconds);
}

void CKHkQ4SoundActivator::MoveSecondPart(f32 a_fSeconds)
{
    if (!m_pSecondPart)
        return;
    const gfx::Clip* pLoop = GetClip(m_pPartClips, k_PartLoopClip);
    const f32 now = m_pSecondPart->GetAnimationLocalTime();
    if (m_eStage == Stage::Failure)
        return m_pSecondPart->SetAnimationTime(std::max(now - a_fSeconds, 0.0f));
    if (m_eStage == Stage::Input && Plays(*m_pSecondPart, pLoop))
    {
        const f32 done = f32(m_ui32Played) / f32(GetLength());
        return m_pSecondPart->SetAnimationTime(now + std::clamp(done - now, -a_fSeconds, a_fSeconds));
    }
    if (m_pSecondPart->IsAnimationEnding(a_fSeconds) &&
        (Plays(*m_pSecondPart, GetClip(m_pPartClips, k_PartStartClip)) ||
         Plays(*m_pSecondPart, GetClip(m_pPartClips, k_PartRestartClip))))
        return PlayClip(m_pSecondPart, pLoop, 0.0f);
    if (!Plays(*m_pSecondPart, pLoop)) // which shows how much is done
        m_pSecondPart->AdvanceAnimationTime(a_fSeconds);
}

void CKHkQ4SoundActivator::PlaySoundAt(u32 a_ui32Sound, const CKVector3& a_vPlace) const
{
    if (CKSound* pSound = GetListItem(m_pSounds, a_ui32Sound))
    {
        pSound->SetPosition(a_vPlace);
        pSound->Play();
    }
}
