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
    m_pListener = a_pListener;
    m_pArmedHero = a_pHero;
    EnterEnemyGroup();
    m_eStage = Stage::Intro;
    m_bIntroWaits = true;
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

void CKHkQ4SoundActivator::UpdateIntro(f32 a_fSeconds)
{
    if (!m_bIntroWaits && HasEnded(a_fSeconds))
        BeginMelody();
}

void CKHkQ4SoundActivator::BeginMelody()
{
    ResetInput();
    m_eStage = Stage::Prelude;
    if (m_pSpeech)
        m_pSpeech->PlaySekens(u32(2 * m_Melody));
    LoopListSound(m_pSounds, k_WaitSound);
}

void CKHkQ4SoundActivator::ResetInput()
{
    m_ui32Played = 0;
    m_fInputTimer = m_fInputTime;
    m_ui32OtherNotes = 0;
    m_bNotePlays = m_bNoteWrong = false;
    if (m_bRestarts)
        Animate(k_OtherNoteClip, k_PartProgressClip, 0.05f);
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
    m_pLastHero = a_pHero;
    if (m_pArmedHero ? a_pHero != m_pArmedHero : !a_pHero->IsControlled())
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
    if (a_bOther && m_ui32Played < 32)
        m_ui32OtherNotes |= 1u << m_ui32Played;
    ++m_ui32Played;
    PlayListSound(m_pSounds, k_RightSound);
    PlaySoundAt(note, a_vPlace);
    Animate(k_NoteClip, k_PartProgressClip, 0.05f);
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
    PlayListSound(m_pSounds, k_FailureSound);
    if (CKQ4InGameSoundActivator* pNotes = GetDisplay())
        pNotes->Hide();
    LeaveEnemyGroup();
    m_eStage = Stage::Failure;
    Animate(k_FailureClip, k_PartStartClip, 0.3f);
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
        const u32 other = m_ui32Played < 32 && m_ui32OtherNotes >> m_ui32Played & 1 ? u32(k_OtherNotes) : 0;
        PlaySoundAt(rMelody.m_aui8Notes[m_ui32Played] - 1u + other, m_pNode->GetWorldPosition());
        Animate(k_NoteClip, k_PartProgressClip, 0.05f);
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
        return Animate(k_FailureClip, k_PartStartClip, 0.3f);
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
    ShowSolved(true);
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

static void PlayClip(CAnimatedNode* a_pFigure, const CAnimationDictionary* a_pClips, u32 a_ui32Clip, f32 a_fFade)
{
    const gfx::Clip* pClip = a_pClips ? a_pClips->GetEntry(a_ui32Clip) : nullptr;
    if (a_pFigure && pClip)
        a_pFigure->PlayAnimation(pClip, CAnimBlendDriverBase::k_FromFrozenPose, a_fFade);
}

void CKHkQ4SoundActivator::Animate(u32 a_ui32Clip, u32 a_ui32PartClip, f32 a_fFade)
{
    PlayClip(GetFigure(), m_pClips, a_ui32Clip, a_fFade);
    PlayClip(m_pSecondPart, m_pPartClips, a_ui32PartClip, a_fFade);
}

// Without a clip at once.
bool CKHkQ4SoundActivator::HasEnded(f32 a_fSeconds) const
{
    const CAnimatedNode* pFigure = GetFigure();
    return !pFigure || !m_pClips || !pFigure->GetAnimation() || pFigure->IsAnimationEnding(a_fSeconds);
}

void CKHkQ4SoundActivator::PlaySoundAt(u32 a_ui32Sound, const CKVector3& a_vPlace) const
{
    if (CKSound* pSound = GetListItem(m_pSounds, a_ui32Sound))
    {
        pSound->SetPosition(a_vPlace);
        pSound->Play();
    }
}
