#include "levelobjects/CKHkQ4StepPlatformAirlock.h"

#include "audio/CKSoundList.h"
#include "core/CKApproach.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKTimer.h"
#include "engine/CKMessages.h"
#include "events/CKCallbackDescriptor.h"
#include "hero/CKHeroAccess.h"
#include "mechanisms/HeldHeroes.h"
#include "render/CNode.h"
#include "render/NodeAlpha.h"
#include "script/speech/CKSekensLauncherCpnt.h"
#include "world/CCollisionMeshBase.h"

#include <algorithm>
#include <cmath>

static const CKClassDescriptor<CKHkQ4StepPlatformAirlock> s_Descriptor;

constexpr u32 GetOther(u32 a_ui32Pan)
{
    return 1 - a_ui32Pan;
}

void CKHkQ4StepPlatformAirlock::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_pSounds, m_apNodes, m_pSignal, m_apGrounds, m_i32Steps, m_bBounceOnRise, m_bBounceOnSink,
                 m_bBounceOnLeave, m_bBounceOnArrive, m_bDisabledAUp, m_bEnabledAUp, m_ui8HeroesNeeded, m_fAccel,
                 m_fMaxSpeed, m_fFullDepth, m_fSyncWindow, m_fSignalDelay, m_fSignalTime, m_fFadeTime, m_fBlinkTime,
                 m_fBlinkGap);
    a_rIo.Counted<u32>(m_Bounce.m_aKeys);
    a_rIo.Fields(m_aFullDepthEvents, m_aSinkEvents, m_aStepEvents, m_aLastStepEvents, m_NoSignalEvents, m_pHints);
}

void CKHkQ4StepPlatformAirlock::AttachSounds(CNode* a_pNode)
{
    AttachSoundsToNode(m_pSounds, a_pNode);
}

const CKBaseObject* CKHkQ4StepPlatformAirlock::GetKeyAt(u32 a_ui32Index) const
{
    return a_ui32Index < k_PanCount ? m_apGrounds[a_ui32Index] : nullptr;
}

bool CKHkQ4StepPlatformAirlock::IsComplete() const
{
    return m_apNodes[0] && m_apNodes[1] && m_apGrounds[0] && m_apGrounds[1] && m_i32Steps > 0;
}

// --- What it is told, and asked

i32 CKHkQ4StepPlatformAirlock::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    switch (a_ui16Message)
    {
    case k_MsgHeroRelease:
        if (auto* pHero = a_rPayload.GetObject<CKHeroAccess>())
            LetGo(*pHero);
        return k_Handled;
    case k_MsgSinkA:
    case k_MsgSinkB:
    {
        const u32 pan = a_ui16Message == k_MsgSinkA ? 0 : 1;
        SendDown(pan);
        SendUp(GetOther(pan));
        return k_Handled;
    }
    case k_MsgRaiseBoth:
        m_bLinked = false;
        SendUp(0);
        SendUp(1);
        return k_Handled;
    case k_MsgHalt:
        for (Pan& rPan : m_aPans)
            rPan.m_eWay = Way::None;
        return k_Handled;
    case k_MsgIgnoreHeroes:
        m_bHeedsHeroes = false;
        return k_Handled;
    }
    return Super::HandleMessage(a_ui16Message, a_rPayload);
}

i32 CKHkQ4StepPlatformAirlock::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    switch (a_ui32Kind == 0 ? a_rDescriptor.m_ui32Number : 0)
    {
    case k_StepOfA:
        a_rDescriptor.SetIntCallback<&CKHkQ4StepPlatformAirlock::GetStepOfA>();
        return 0;
    case k_StepOfB:
        a_rDescriptor.SetIntCallback<&CKHkQ4StepPlatformAirlock::GetStepOfB>();
        return 0;
    case k_IsADown:
        a_rDescriptor.SetBoolCallback<&CKHkQ4StepPlatformAirlock::IsADown>();
        return 0;
    case k_IsBDown:
        a_rDescriptor.SetBoolCallback<&CKHkQ4StepPlatformAirlock::IsBDown>();
        return 0;
    }
    return Super::BindAction(a_rDescriptor, a_ui32Kind);
}

// --- Its level and its sector. How far the pans are down outlives the scenery.

// At a restart they go on from where they were nearly.
void CKHkQ4StepPlatformAirlock::Notify(u32 a_ui32Kind)
{
    if (a_ui32Kind == 0)
        SetEnabled(false);
    else
        SetUpper(m_aPans[0].m_i32Step > m_i32Steps / 2 ? 1 : 0);
}

void CKHkQ4StepPlatformAirlock::SetEnabled(bool a_bEnabled)
{
    SetUpper((a_bEnabled ? m_bEnabledAUp : m_bDisabledAUp) ? 0 : 1);
}

void CKHkQ4StepPlatformAirlock::SetUpper(u32 a_ui32Pan)
{
    for (u32 pan = 0; pan < k_PanCount; ++pan)
    {
        Pan& rPan = m_aPans[pan];
        rPan.m_i32Step = pan == a_ui32Pan ? 0 : m_i32Steps;
        rPan.m_fDepth = rPan.m_fTarget = GetDepth(rPan.m_i32Step);
        rPan.m_eWay = Way::None;
    }
}

f32 CKHkQ4StepPlatformAirlock::GetDepth(i32 a_i32Step) const
{
    return a_i32Step >= m_i32Steps ? m_fFullDepth : f32(a_i32Step) * m_fFullDepth / f32(m_i32Steps);
}

void CKHkQ4StepPlatformAirlock::OnLevelStart()
{
    OnLevelRestart();
}

void CKHkQ4StepPlatformAirlock::OnLevelRestart()
{
    Reset();
    if (!IsDormant() && IsComplete())
        PlaceNodes();
}

void CKHkQ4StepPlatformAirlock::OnHold()
{
    Super::OnHold();
    LetFriendsGo();
    m_eMode = Mode::Waiting;
    StopListSound(m_pSounds, k_MovingSound);
}

void CKHkQ4StepPlatformAirlock::Reset()
{
    constexpr f32 k_fTolerance = 0.01f;
    LetFriendsGo();
    m_pDriver = nullptr;
    m_eMode = Mode::Waiting;
    m_i8Pan = k_i8NoPan;
    m_fSpeed = m_fSyncTime = 0.0f;
    m_bHeedsHeroes = true;
    for (Pan& rPan : m_aPans)
    {
        rPan.m_fDepth = rPan.m_fTarget;
        rPan.m_eWay = Way::None;
        rPan.m_ui8Heroes = 0;
        rPan.m_bBounces = false;
        rPan.m_fBounce = 0.0f;
    }
    m_bLinked = std::abs(m_aPans[0].m_fDepth + m_aPans[1].m_fDepth - m_fFullDepth) < k_fTolerance;
    StopSignal();
    StopListSound(m_pSounds, k_MovingSound);
}

void CKHkQ4StepPlatformAirlock::Activate()
{
    Super::Activate();
    if (!IsComplete())
        return;
    Reset();
    for (u32 pan = 0; pan < k_PanCount; ++pan)
    {
        m_aPans[pan].m_vRest = m_apNodes[pan]->GetPosition();
        m_apGrounds[pan]->SetEnabled(true);
    }
    PlaceNodes();
}

void CKHkQ4StepPlatformAirlock::Deactivate()
{
    Super::Deactivate();
    Reset();
    if (!IsComplete())
        return;
    if (m_pSignal)
        m_apNodes[0]->AddChild(*m_pSignal);
    for (u32 pan = 0; pan < k_PanCount; ++pan)
    {
        m_apNodes[pan]->SetPosition(m_aPans[pan].m_vRest);
        m_apGrounds[pan]->SetEnabled(false);
    }
}

// --- Frame by frame

void CKHkQ4StepPlatformAirlock::Update(const CKTimer& a_rTimer)
{
    if (!IsComplete() || !a_rTimer.IsRunning())
        return;
    const f32 seconds = a_rTimer.FrameTime();
    switch (m_eMode)
    {
    case Mode::Waiting:
        Wait();
        break;
    case Mode::Gathering:
        Gather();
        break;
    case Mode::Stomping:
        Stomp(seconds);
        break;
    }
    const bool bMoves = IsMoving() || m_aPans[0].m_bBounces || m_aPans[1].m_bBounces;
    MovePans(seconds);
    UpdateSignal(seconds);
    UpdateBounces(seconds);
    if (bMoves)
        PlaceNodes();
}

void CKHkQ4StepPlatformAirlock::PlaceNodes()
{
    for (u32 pan = 0; pan < k_PanCount; ++pan)
    {
        const Pan& rPan = m_aPans[pan];
        m_apNodes[pan]->SetPosition(rPan.m_vRest + k_vWorldUp * (rPan.m_fBounce - rPan.m_fDepth));
        m_apNodes[pan]->UpdateWorldMatrix();
        m_apGrounds[pan]->UpdateFromNode();
    }
}

// --- The pans. Linked, the one that sinks takes the other one up.

void CKHkQ4StepPlatformAirlock::SendDown(u32 a_ui32Pan)
{
    Pan& rPan = m_aPans[a_ui32Pan];
    rPan.m_i32Step = m_i32Steps;
    rPan.m_fTarget = m_fFullDepth;
    rPan.m_eWay = Way::Down;
}

void CKHkQ4StepPlatformAirlock::SendUp(u32 a_ui32Pan)
{
    Pan& rPan = m_aPans[a_ui32Pan];
    rPan.m_i32Step = 0;
    rPan.m_fTarget = 0.0f;
    rPan.m_eWay = m_bLinked ? Way::None : Way::Up;
}

void CKHkQ4StepPlatformAirlock::PushDown(u32 a_ui32Pan)
{
    Pan& rPan = m_aPans[a_ui32Pan];
    Pan& rOther = m_aPans[GetOther(a_ui32Pan)];
    if (rPan.m_i32Step >= m_i32Steps)
        return Bounce(a_ui32Pan);
    rPan.m_eWay = Way::Down;
    rOther.m_eWay = Way::None;
    rPan.m_fTarget = GetDepth(++rPan.m_i32Step);
    if (m_bLinked)
    {
        rOther.m_i32Step = m_i32Steps - rPan.m_i32Step;
        rOther.m_fTarget = m_fFullDepth - rPan.m_fTarget;
    }
    m_aStepEvents[a_ui32Pan].Send(this);
}

void CKHkQ4StepPlatformAirlock::MovePans(f32 a_fSeconds)
{
    if (!IsMoving())
        return StopListSound(m_pSounds, k_MovingSound);
    LoopListSound(m_pSounds, k_MovingSound);
    const bool bSinks = m_aPans[0].m_eWay == Way::Down || m_aPans[1].m_eWay == Way::Down;
    const f32 before = m_fSpeed;
    m_fSpeed = MoveTowards(m_fSpeed, m_fMaxSpeed, (bSinks ? 2.0f : 1.0f) * m_fAccel * a_fSeconds);
    const f32 way = 0.5f * (before + m_fSpeed) * a_fSeconds;
    for (u32 pan = 0; pan < k_PanCount; ++pan)
        MovePan(pan, way);
}

void CKHkQ4StepPlatformAirlock::MovePan(u32 a_ui32Pan, f32 a_fWay)
{
    Pan& rPan = m_aPans[a_ui32Pan];
    if (rPan.m_eWay == Way::None)
        return;
    const bool bSinks = rPan.m_eWay == Way::Down;
    if (bSinks && rPan.m_fDepth == 0.0f)
        m_aSinkEvents[a_ui32Pan].Send(this);
    rPan.m_fDepth = MoveTowards(rPan.m_fDepth, rPan.m_fTarget, a_fWay);
    if (bSinks && m_bLinked)
        m_aPans[GetOther(a_ui32Pan)].m_fDepth = m_fFullDepth - rPan.m_fDepth;
    if (rPan.m_fDepth == rPan.m_fTarget)
        Arrive(a_ui32Pan);
}

void CKHkQ4StepPlatformAirlock::Arrive(u32 a_ui32Pan)
{
    Pan& rPan = m_aPans[a_ui32Pan];
    const u32 other = GetOther(a_ui32Pan);
    const bool bSank = std::exchange(rPan.m_eWay, Way::None) == Way::Down;
    m_fSpeed = 0.0f;
    if (bSank)
        PlayListSound(m_pSounds, k_StopSound);
    if (bSank ? m_bBounceOnSink : m_bBounceOnRise)
        Bounce(a_ui32Pan);
    if (m_bLinked && (bSank ? m_bBounceOnRise : m_bBounceOnSink))
        Bounce(other);

    const f32 otherEnd = bSank ? 0.0f : m_fFullDepth;
    const bool bAtEnd = rPan.m_fDepth == (bSank ? m_fFullDepth : 0.0f);
    if (bAtEnd && m_aPans[other].m_eWay != Way::Up && m_aPans[other].m_fDepth == otherEnd)
        m_bLinked = true;
    if (bSank && bAtEnd)
        m_aFullDepthEvents[a_ui32Pan].Send(this);
    else if (bSank && rPan.m_i32Step == m_i32Steps - 1)
        m_aLastStepEvents[a_ui32Pan].Send(this);
}

// --- A pan bounces, and what it is linked to the other way.

// One that bounces already goes down again from where it is.
void CKHkQ4StepPlatformAirlock::Bounce(u32 a_ui32Pan)
{
    Pan& rPan = m_aPans[a_ui32Pan];
    PlayListSound(m_pSounds, k_BounceSound);
    if (!std::exchange(rPan.m_bBounces, true))
    {
        rPan.m_fBounceClock = rPan.m_fBounce = 0.0f;
        return;
    }
    for (std::size_t i = 1; i < m_Bounce.m_aKeys.size() && m_Bounce.m_aKeys[i].m_fTime < rPan.m_fBounceClock; ++i)
    {
        const auto [from, high] = m_Bounce.m_aKeys[i - 1];
        const auto [to, low] = m_Bounce.m_aKeys[i];
        if (high > low && high >= rPan.m_fBounce && rPan.m_fBounce >= low)
        {
            rPan.m_fBounceClock = std::lerp(from, to, (high - rPan.m_fBounce) / (high - low));
            return;
        }
    }
}

void CKHkQ4StepPlatformAirlock::UpdateBounces(f32 a_fSeconds)
{
    for (u32 pan = 0; pan < k_PanCount; ++pan)
    {
        Pan& rPan = m_aPans[pan];
        if (!rPan.m_bBounces)
            continue;
        rPan.m_fBounceClock += a_fSeconds;
        rPan.m_fBounce = m_Bounce.Evaluate(rPan.m_fBounceClock);
        rPan.m_bBounces = !m_Bounce.m_aKeys.empty() && rPan.m_fBounceClock < m_Bounce.m_aKeys.back().m_fTime;
        if (!m_aPans[GetOther(pan)].m_bBounces)
            m_aPans[GetOther(pan)].m_fBounce = -rPan.m_fBounce;
    }
}

// --- The light

void CKHkQ4StepPlatformAirlock::StartSignal(u32 a_ui32Pan)
{
    m_eSignal = Signal::Blinking;
    m_fSignalClock = 0.0f;
    if (!m_pSignal)
        return;
    m_apNodes[a_ui32Pan]->AddChild(*m_pSignal);
    SetChildrenAlpha(m_pSignal, 0);
    m_pSignal->SetHidden(false);
}

void CKHkQ4StepPlatformAirlock::StopSignal()
{
    m_eSignal = Signal::Off;
    m_fSignalClock = 0.0f;
    if (m_pSignal)
        m_pSignal->SetHidden(true);
}

void CKHkQ4StepPlatformAirlock::UpdateSignal(f32 a_fSeconds)
{
    constexpr f32 k_fFull = 254.0f;
    const f32 before = m_fSignalClock;
    const bool bWanted = m_eMode == Mode::Stomping && m_i8Pan != k_i8NoPan && !IsDown(u32(m_i8Pan));
    if (m_eSignal == Signal::Off && !bWanted)
        return;
    m_fSignalClock += a_fSeconds;
    switch (m_eSignal)
    {
    case Signal::Off:
        if (m_fSignalClock >= m_fSignalDelay)
            StartSignal(u32(m_i8Pan));
        break;
    case Signal::Blinking:
        Blink(before);
        break;
    case Signal::Lit:
    {
        const f32 edge = std::max(std::min(m_fSignalClock, m_fSignalTime - m_fSignalClock), 0.0f);
        SetChildrenAlpha(m_pSignal, u8(edge < m_fFadeTime ? k_fFull * edge / m_fFadeTime : k_fFull));
        if (m_fSignalClock >= m_fSignalTime)
            StopSignal();
        break;
    }
    }
}

void CKHkQ4StepPlatformAirlock::Blink(f32 a_fBefore)
{
    constexpr f32 k_fBright = 155.0f;
    const f32 period = m_fBlinkTime + m_fBlinkGap;
    if (m_fSignalClock > 2.0f * period || period <= 0.0f)
    {
        m_eSignal = Signal::Lit;
        m_fSignalClock = 0.0f;
        PlayListSound(m_pSounds, k_LitSound);
        return;
    }
    const f32 time = std::fmod(m_fSignalClock, period);
    if (a_fBefore == 0.0f || time < std::fmod(a_fBefore, period))
        PlayListSound(m_pSounds, k_BlinkSound);
    const bool bShines = time < m_fBlinkTime;
    SetChildrenAlpha(m_pSignal,
                     bShines ? u8(k_fBright * (1.0f - std::abs(std::cos(time / m_fBlinkTime * k_fPi)))) : u8(0));
}
