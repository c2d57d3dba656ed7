// What is seen and heard of the hammer throw.

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "contests/CKHkVarnithGameHammer.h"
#include "core/CKApproach.h"
#include "game/CKQ4GameManager.h"
#include "input/CKSrvInput.h"
#include "render/CNode.h"

#include <algorithm>
#include <cmath>

CKVector3 CKHkVarnithGameHammer::GetPoint(Thing a_eThing) const
{
    const CNode* pNode = m_aThings[a_eThing].m_pNode;
    return pNode ? pNode->GetPosition() : m_vStart;
}

void CKHkVarnithGameHammer::Put(Thing a_eThing, const CKVector3& a_vPoint, f32 a_fHeading)
{
    CNode* pNode = m_aThings[a_eThing].m_pNode;
    if (!pNode)
        return;
    pNode->ResetMatrix();
    pNode->SetPosition(a_vPoint);
    pNode->SetRotation(k_vWorldUp, a_fHeading);
}

void CKHkVarnithGameHammer::PlayClip(Thing a_eThing, u8 a_ui8Clip, f32 a_fFade)
{
    m_aui8Clips[a_eThing] = a_ui8Clip;
    m_aThings[a_eThing].Play(a_ui8Clip, a_fFade);
}

void CKHkVarnithGameHammer::ResetThings()
{
    constexpr CKVector3 k_avPlaces[] = {{0, 0, 0}, {-30, 5.5f, 0}, {-31, 0, 2}, {-34, 0, -3}};
    constexpr f32 k_afHeadings[] = {-90.0f, 90.0f, 180.0f, 0.0f};
    for (const Thing eThing : {k_Missile, k_Target, k_Judge, k_Friend})
    {
        Put(eThing, m_vStart + k_avPlaces[eThing], k_afHeadings[eThing]);
        PlayClip(eThing, 0, 0.0f);
    }
    m_Dial.Hide();
    SetTicking(false);
}

void CKHkVarnithGameHammer::TidyUp()
{
    m_eState = State::Waits;
    m_bStarted = m_bEnded = false;
    ResetThings();
}

void CKHkVarnithGameHammer::PlaySound(u32 a_ui32Sound, const CKVector3& a_vPoint) const
{
    if (CKSound* pSound = GetListItem(m_pSounds, a_ui32Sound))
        pSound->SetPosition(a_vPoint);
    PlayListSound(m_pSounds, a_ui32Sound);
}

// --- The hammer

// Once he has it, it swings outwards, the faster he turns the higher.
void CKHkVarnithGameHammer::HoldHammer()
{
    constexpr u32 k_ui32LeftHand = 15, k_ui32RightHand = 16;
    CNode* pHammer = m_aThings[k_Missile].m_pNode;
    if (!pHammer || m_eState < State::GetsReady || m_eState == State::Watches)
        return;
    m_Heroes.Pose(GetPlayer(), u32(m_eState)); // or it would trail behind his hands, the more the faster he turns
    const CKVector3 vHands =
        (m_Heroes.GetAnchor(GetPlayer(), k_ui32LeftHand) + m_Heroes.GetAnchor(GetPlayer(), k_ui32RightHand)) * 0.5f;
    CKVector3 vOut = vHands - m_Heroes.GetPoint(GetPlayer());
    vOut.y = 0.0f;
    if (NormalizeVector3(vOut) < 0.01f)
        vOut = {-1, 0, 0};
    vOut.y = m_eState < State::Spins ? -1.0f : 0.6f * GetPower() - 0.4f;
    NormalizeVector3(vOut);
    pHammer->ResetMatrix();
    pHammer->SetPosition(vHands + vOut * k_fShaft);
    pHammer->AlignAtAxisWithRight(vOut, k_vWorldUp);
}

void CKHkVarnithGameHammer::TurnHammer(const CKVector3& a_vAxis, u32 a_ui32Sixtieths)
{
    if (CNode* pHammer = m_aThings[k_Missile].m_pNode)
        pHammer->RotateInPlace(a_vAxis, m_fFlightSpin * f32(a_ui32Sixtieths));
}

void CKHkVarnithGameHammer::Whoosh()
{
    const f32 turns = m_Heroes.CountClips(GetPlayer());
    const bool bEarly = turns - std::floor(turns) < m_fWhooshPoint;
    if (bEarly || !m_bWhooshDue)
    {
        m_bWhooshDue = bEarly;
        return;
    }
    m_bWhooshDue = false;
    if (CKSound* pSound = GetListItem(m_pSounds, k_Whoosh))
        pSound->SetPosition(m_Heroes.GetPoint(GetPlayer()));
    PlayListSound(m_pSounds, k_Whoosh, std::lerp(m_fWhooshLow, m_fWhooshHigh, GetPower()));
}

// --- Buttons

void CKHkVarnithGameHammer::ShowButton(std::span<CKInputIconFxData* const> a_apIcons)
{
    constexpr CKVector3 k_vFromStart = {-2, 1, -3};
    m_aIcons[k_ButtonRow].Show(*this, CKSrvInput::k_EventButton, a_apIcons, {m_vStart + k_vFromStart});
    m_aIcons[k_ButtonRow].SetPlayer(GetPlayer());
}

void CKHkVarnithGameHammer::ShowSpinIcon()
{
    constexpr CKVector3 k_vFromStart = {-1, 3, -1};
    m_aIcons[k_SpinRow].Show(*this, CKSrvInput::k_HammerSpin, {&m_pSpinIcon, 1}, {m_vStart + k_vFromStart});
    m_aIcons[k_SpinRow].SetPlayer(GetPlayer());
}

// It is seen, and ticks, while he may let go.
void CKHkVarnithGameHammer::ShowDial()
{
    SetTicking(IsAimed());
    IsAimed() ? PlaceDial() : m_Dial.Hide();
}

void CKHkVarnithGameHammer::PlaceDial() const
{
    constexpr CKVector3 k_vFromStart = {-2.2f, 0.2f, 0}, k_vAhead = {-1, 0, 0};
    constexpr f32 k_fScale = 3.0f;
    m_Dial.Show(m_vStart + k_vFromStart, k_vAhead, m_vWaitEye - m_vWaitTarget, 0.5f + m_fAngle / 90.0f, k_fScale);
}

void CKHkVarnithGameHammer::SetTicking(bool a_bOn)
{
    if (std::exchange(m_bTicks, a_bOn) == a_bOn)
        return;
    if (CKSound* pTicking = GetListItem(m_pSounds, k_Ticking))
        pTicking->Stop(a_bOn); // at once, or it would fade out first and not begin again
    if (a_bOn)
        LoopListSound(m_pSounds, k_Ticking);
}

// --- The view

void CKHkVarnithGameHammer::ShowView(f32 a_fSeconds)
{
    constexpr f32 k_fTiltSpeed = 30.0f, k_fMostTilt = 80.0f;
    f32 tilt = 0.0f;
    switch (m_eView)
    {
    case View::Thrower:
        m_vEye = m_vWaitEye;
        m_vTarget = {m_vWaitTarget.x, m_vWaitTarget.y, m_Heroes.GetPoint(GetPlayer()).z};
        break;
    case View::Hammer:
        m_vEye = m_vFlightEye;
        if (m_eFlight != Flight::Hit)
            m_vTarget = GetPoint(k_Missile) + m_vFlightOffset;
        else
            tilt = m_fShake * m_fPrecision * 90.0f;
        break;
    case View::Judge:
        m_vEye = MoveTowards(m_vEye, m_vLandEye, m_fLandSpeed * a_fSeconds);
        m_vTarget = MoveTowards(m_vTarget, m_vLandTarget, m_fLandSpeed * a_fSeconds);
        tilt = m_fLandTilt;
        break;
    }
    m_fTilt = std::clamp(MoveTowards(m_fTilt, tilt, k_fTiltSpeed * a_fSeconds), -k_fMostTilt, k_fMostTilt);
    m_View.Show(m_vEye, m_vTarget, m_fTilt, m_eState == State::Waits || m_eFlight == Flight::InAir);
}
