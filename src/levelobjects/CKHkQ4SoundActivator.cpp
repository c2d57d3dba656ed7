#include "levelobjects/CKHkQ4SoundActivator.h"

#include "audio/CKSoundList.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "core/CKUtils.h"
#include "enemies/CKGrpQ4Enemy.h"
#include "engine/CKLocText.h"
#include "engine/CKLocTextAccessor.h"
#include "engine/CKMessages.h"
#include "events/CKCallbackDescriptor.h"
#include "fx/CKSrvFx.h"
#include "fx/signs/CKInputIconFx.h"
#include "game/CKQ4GameManager.h"
#include "game/hud/CKQ4InGameSoundActivator.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "levelobjects/CKBonusData.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/CSGHotSpot.h"
#include "script/speech/CKSekensLauncherCpnt.h"
#include "world/CCollisionMeshBase.h"

#include <algorithm>
#include <utility>

static const CKClassDescriptor<CKHkQ4SoundActivator> s_Descriptor;

// Its place in the level: who is offered it, who carries its notes, and what becomes of it. The melodies are in the
// other file.

void CKHkQ4SoundActivator::Melody::TransferBody(CKBodyIo& a_rIo)
{
    constexpr u8 k_ui8LastNote = 16;
    u8 length = u8(std::min<std::size_t>(m_aui8Notes.size(), 255));
    a_rIo.Fields(length);
    a_rIo.Elements(m_aui8Notes, length);
    a_rIo.Elements(m_afDelays, length);
    for (u8& rNote : m_aui8Notes)
        rNote = std::clamp<u8>(rNote, 1, k_ui8LastNote);
}

void CKHkQ4SoundActivator::UnloadMecaData()
{
    m_aMelodies.clear();
}

void CKHkQ4SoundActivator::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    u8 melodies = u8(std::min<std::size_t>(m_aMelodies.size(), 255));
    a_rIo.Fields(m_pSecondPart, m_pClips, m_pPartClips, m_pCollision, m_pSounds, m_pSuccessFx, m_pReward, melodies,
                 m_ui8MelodiesToWin);
    a_rIo.Elements(m_aMelodies, melodies);
    a_rIo.Fields(m_pSpeech, m_fInputTime, m_fRadius, m_StartEvents, m_RestartEvents, m_MelodyEvents, m_EndEvents,
                 m_SolvedEvents, m_pMarker, m_pInputIcon, m_pPrompts, m_bSpeechWaits, m_fRearmDelay);
    std::erase_if(m_aMelodies, [](const Melody& r) { return r.m_aui8Notes.empty(); }); // nobody could play it
}

i32 CKHkQ4SoundActivator::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    if (a_ui32Kind != 0 || a_rDescriptor.m_ui32Number != k_ui32IsRunning)
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    a_rDescriptor.SetBoolCallback<&CKHkQ4SoundActivator::IsRunning>();
    return 0;
}

i32 CKHkQ4SoundActivator::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    switch (a_ui16Message)
    {
    case k_MsgHeroGrab:
    case k_MsgSwitchOn:
    {
        const auto* pHero = a_ui16Message == k_MsgHeroGrab ? a_rPayload.GetObject<CKHeroAccess>() : nullptr;
        m_i8Speaker = pHero ? i8(pHero->GetHeroIndex() & 1) : i8(-1);
        StartSequence(nullptr, nullptr);
        return k_Handled;
    }
    case k_MsgSwitchOff:
        if (!IsRunning() || m_eStage == Stage::MelodyEnd)
        {
            Complete();
            return k_Handled;
        }
        StopListSound(m_pSounds, k_WaitSound);
        m_ui8MelodiesLeft = 0;
        m_eStage = Stage::MelodyEnd;
        Animate(k_SolvedClip, k_PartSolvedClip, 0.05f);
        return k_Handled;
    case k_MsgStart:
    {
        const bool bPlayed = IsRunning();
        GiveUp();
        m_bSolved = true;
        ShowFigure(false);
        if (bPlayed)
            m_EndEvents.Send(this);
        return k_Handled;
    }
    case k_MsgStop:
        m_bRestarts = m_eStage == Stage::Input;
        SpeakIntro();
        return k_Handled;
    case k_MsgSetEnd:
        SpeakIntro();
        return k_Handled;
    case k_MsgSetStart:
        m_fInputTimer = 0.0f;
        SpeakIntro();
        return k_Handled;
    case k_MsgGetPrompt:
        if (auto* pRequest = a_rPayload.GetRecord<CKPromptRequest>(); pRequest && m_pPrompts)
        {
            pRequest->m_pPrompt = const_cast<CKLocText*>(m_pPrompts->GetText(IsRunning()));
            return k_Handled;
        }
        return k_NotHandled;
    default:
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    }
}

// --- Phases

void CKHkQ4SoundActivator::Notify(u32 a_ui32Kind)
{
    Super::Notify(a_ui32Kind);
    m_bSolved = false;
}

void CKHkQ4SoundActivator::OnLevelStart()
{
    m_pIcon = nullptr;
    m_ui8MelodiesLeft = m_ui8MelodiesToWin;
    OnLevelRestart();
}

// What it has heard still counts.
void CKHkQ4SoundActivator::OnLevelRestart()
{
    GiveUp();
    HidePrompt();
    m_Melody = 0;
    m_fRearmTimer = -1.0f;
    m_i8Speaker = -1;
    if (IsDormant())
        return;
    Animate(k_IdleClip, k_PartIdleClip);
    ShowFigure(true);
}

void CKHkQ4SoundActivator::Activate()
{
    Super::Activate();
    m_fRearmTimer = -1.0f;
    Animate(k_IdleClip, k_PartIdleClip);
    ShowFigure(true);
}

void CKHkQ4SoundActivator::Deactivate()
{
    Super::Deactivate();
    GiveUp();
    HidePrompt();
}

// Solved, it has gone. After a return or a restart it can be played again, and only its marker tells of it.
void CKHkQ4SoundActivator::ShowFigure(bool a_bShown)
{
    if (m_pNode)
        m_pNode->SetHidden(!a_bShown);
    if (m_pCollision)
        m_pCollision->SetEnabled(a_bShown);
    if (m_pMarker)
        m_pMarker->SetHidden(!m_bSolved);
    if (!a_bShown)
        HidePrompt();
}

// --- Whose notes the enemies carry

void CKHkQ4SoundActivator::EnterEnemyGroup()
{
    m_ui8Player = !m_pArmedHero ? 0 : m_pArmedHero->IsControlled() ? m_pArmedHero->GetControllingPlayer() & 1 : 1;
    CKGrpQ4Enemy* pEnemies = CKGrpQ4Enemy::Get();
    if (!pEnemies)
        return;
    CKHkQ4SoundActivator*& rpPlaying = pEnemies->m_apSoundActivators[m_ui8Player];
    if (CKHkQ4SoundActivator* pOther = std::exchange(rpPlaying, this); pOther && pOther != this)
        pOther->GiveUp();
    rpPlaying = this;
}

void CKHkQ4SoundActivator::LeaveEnemyGroup()
{
    if (CKGrpQ4Enemy* pEnemies = CKGrpQ4Enemy::Get())
        for (CKHkQ4SoundActivator*& rpPlaying : pEnemies->m_apSoundActivators)
            if (rpPlaying == this)
                rpPlaying = nullptr;
}

void CKHkQ4SoundActivator::GiveUp()
{
    if (!IsRunning())
        return;
    if (CKQ4InGameSoundActivator* pNotes = GetDisplay())
        pNotes->Hide();
    StopListSound(m_pSounds, k_WaitSound);
    LeaveEnemyGroup();
    m_eStage = Stage::Idle;
    m_bRestarts = m_bNotePlays = m_bNoteWrong = m_bIntroWaits = false;
    m_ui32Played = 0;
    m_pArmedHero = m_pLastHero = nullptr;
    m_pListener = nullptr;
}

// --- Whoever stands there is offered it

void CKHkQ4SoundActivator::OfferToHeroes()
{
    auto* pGame = CastTo<CKCommonGameManager>(Pages().m_pGameManager);
    const CKGrpHeroBase* pHeroes = CKGrpHeroBase::Get();
    const bool bBusy = m_eStage == Stage::Prelude || m_eStage == Stage::Playback;
    const CKHeroAccess* pWho = nullptr; // whose button its sign shows: it stays with him
    if (pGame && pHeroes && m_pNode && !m_pNode->IsHidden() && !bBusy)
        for (const CKHeroAccess* pHero : pHeroes->GetControlledHeroes())
        {
            const u8 player = pHero->GetControllingPlayer();
            if (DistanceVector3(pHero->GetPosition(), m_pNode->GetWorldPosition()) < m_fRadius &&
                pGame->ClaimHeroForInteraction(*this, CKHeroAccess::k_AttachAlways, player) &&
                (!pWho || (m_pIcon && m_pIcon->m_ui32Player == player)))
                pWho = pHero;
        }
    if (!pWho)
        return HidePrompt();
    if (!m_pIcon && m_pInputIcon && Pages().m_pSrvFx)
        m_pIcon = Pages().m_pSrvFx->Take<CKInputIconNodeFx>(m_pInputIcon, this);
    if (!m_pIcon)
        return;
    m_pIcon->m_ui32Player = pWho->GetControllingPlayer();
    m_pIcon->PlaceAtMatrix(m_pNode->GetWorldMatrix());
}

void CKHkQ4SoundActivator::HidePrompt()
{
    if (CKInputIconNodeFx* pIcon = std::exchange(m_pIcon, nullptr))
        pIcon->ReleaseAndStop(this);
}

void CKHkQ4SoundActivator::Update(const CKTimer& a_rTimer)
{
    if (!a_rTimer.IsRunning())
        return;
    const f32 time = a_rTimer.FrameTime();
    if (m_fRearmTimer > 0.0f && (m_fRearmTimer -= time) <= 0.0f)
        m_SolvedEvents.Send(this);
    OfferToHeroes();
    MoveFigure(time);
    MoveSecondPart(time);
    switch (m_eStage)
    {
    case Stage::Idle:
        return;
    case Stage::Intro:
        return UpdateIntro();
    case Stage::Prelude:
        return UpdatePrelude();
    case Stage::Input:
        return UpdateInput(time);
    case Stage::Playback:
        return UpdatePlayback(time);
    case Stage::MelodyEnd:
        if (m_bClipEnds)
            EndMelody();
        return;
    case Stage::Failure:
        if (m_bClipEnds)
        {
            GiveUp();
            m_Melody = 0;
            Animate(k_IdleClip, k_PartIdleClip);
            m_EndEvents.Send(this);
        }
        return;
    }
}
