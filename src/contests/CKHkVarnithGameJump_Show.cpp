// What is seen and heard of the long jump.

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "camera/CKCamera.h"
#include "contests/CKHkVarnithGameJump.h"
#include "core/CKYellowPages.h"
#include "fx/signs/CKInputIconFx.h"
#include "game/CKQ4GameManager.h"
#include "input/CKSrvInput.h"
#include "render/CNode.h"

#include <algorithm>
#include <cmath>

f32 CKHkVarnithGameJump::GetDistance(const CKVector3& a_vPoint) const
{
    return DotVector3(a_vPoint - m_vStart, m_vRunDir);
}

void CKHkVarnithGameJump::PlayClip(u32 a_ui32Clip, f32 a_fFade)
{
    m_ui32Clip = a_ui32Clip;
    m_Heroes.Play(GetPlayer(), a_ui32Clip, a_fFade);
}

void CKHkVarnithGameJump::PlaySound(u32 a_ui32Sound) const
{
    if (CKSound* pSound = GetListItem(m_pSounds, a_ui32Sound))
        pSound->SetPosition(m_Heroes.GetPoint(GetPlayer()));
    PlayListSound(m_pSounds, a_ui32Sound);
}

// --- Buttons. All blocks follow whose turn it is.

void CKHkVarnithGameJump::ShowIcons(u32 a_ui32Row)
{
    constexpr std::array<u32, k_RowCount> k_aui32Blocks = {
        CKSrvInput::k_Hop, CKSrvInput::k_Hop + 1, CKSrvInput::k_Hop + 2, CKSrvInput::k_Run, CKSrvInput::k_EventButton};
    CKInputRow& rRow = m_aIcons[a_ui32Row];
    rRow.Show(*this, k_aui32Blocks[a_ui32Row], m_aapIconData[a_ui32Row],
              {m_vIconRow, m_fIconSize, m_fIconSpacing, true});
    rRow.SetPlayer(GetPlayer());
}

// Beside the runner.
void CKHkVarnithGameJump::ShowLeapIcon()
{
    m_aIcons[k_LeapRow].Show(*this, CKSrvInput::k_EventButton, {&m_pJumpIconFx, 1}, {});
    m_aIcons[k_LeapRow].SetPlayer(GetPlayer());
}

void CKHkVarnithGameJump::TidyUp()
{
    HideMarkers();
    HideMarks();
}

// --- Marks

static void Hide(std::initializer_list<CNode*> a_apNodes)
{
    for (CNode* pNode : a_apNodes)
        if (pNode)
            pNode->SetHidden(true);
}

void CKHkVarnithGameJump::HideMarkers()
{
    Hide({m_pTakeoffMarker, m_pAngleMarker});
}

void CKHkVarnithGameJump::HideMarks()
{
    Hide({m_pMarkFx, m_pRecordFx});
}

// The needle lies along the run for the lowest angle, and stands upright for the steepest one.
void CKHkVarnithGameJump::ShowDial()
{
    constexpr f32 k_fNearer = 0.1f; // to the eye than the dial
    constexpr f32 k_fLift = 0.3f;
    const CKVector3 vMiddle = m_Heroes.GetPoint(GetPlayer()) + k_vWorldUp * k_fLift;
    CKVector3 vToEye = m_vCamAngleEye;
    vToEye.y = 0.0f;
    NormalizeVector3(vToEye);
    if (m_pTakeoffMarker)
    {
        m_pTakeoffMarker->SetHidden(false);
        m_pTakeoffMarker->SetPosition(vMiddle);
    }
    if (!m_pAngleMarker)
        return;
    const f32 range = std::max(GetSteepestAngle() - GetLowestAngle(), 1.0f);
    const f32 turn = (m_fAngle - GetLowestAngle()) / range * 90.0f * k_fDegreesToRadians;
    m_pAngleMarker->SetHidden(false);
    m_pAngleMarker->ResetMatrix();
    m_pAngleMarker->SetPosition(vMiddle + vToEye * k_fNearer);
    m_pAngleMarker->AlignAtAxisWithRight(m_vRunDir * std::cos(turn) + k_vWorldUp * std::sin(turn), vToEye);
}

// --- The flight

// A flap holds up the game as its curve says; between flaps he glides.
void CKHkVarnithGameJump::AnimateFlight(f32 a_fSeconds)
{
    m_Heroes.Advance(GetPlayer(), a_fSeconds, m_ui32Clip != k_Fly);
    if (m_ui32Clip != k_Fly && m_Heroes.IsClipOver(GetPlayer()))
    {
        if (m_ui32Clip == k_Flap)
            m_SlowMotion.Begin(GetFlightTimeScale());
        return PlayClip(k_Fly, 0.1f);
    }
    if (m_ui32Clip != k_Flap || m_aHopCurve.empty())
        return;
    constexpr f32 k_fSlowest = 0.05f;
    const f32 share = m_Heroes.GetClipShare(GetPlayer());
    const auto next = std::ranges::find_if(m_aHopCurve, [=](const CKVector2& v) { return v.x >= share; });
    f32 speed = m_aHopCurve.back().y;
    if (next == m_aHopCurve.begin())
        speed = next->y;
    else if (next != m_aHopCurve.end())
    {
        const CKVector2& vBefore = next[-1];
        speed = std::lerp(vBefore.y, next->y, (share - vBefore.x) / (next->x - vBefore.x));
    }
    m_SlowMotion.Begin(std::max(speed, k_fSlowest));
}

// --- The view

void CKHkVarnithGameJump::ShowView(f32 a_fSeconds)
{
    const CKVector3 vHero = m_Heroes.GetPoint(GetPlayer());
    const f32 tilt = std::min(f32(m_ui8CamTilt), 80.0f);
    const f32 share = GetDistance(vHero) / std::max(m_fBoardDistance, 1.0f);
    f32 roll = m_View.m_pCamera ? m_View.m_pCamera->m_fRoll : 0.0f;
    CKVector3 vTarget = vHero + k_vWorldUp * m_fCamFlightTarget;
    switch (m_eState)
    {
    case State::Waits:
        vTarget = vHero + k_vWorldUp * m_fCamHeight;
        roll = -tilt;
        break;
    case State::Runs:
    {
        const f32 reach = m_fBoardDistance - std::abs(GetDistance(m_vCamStart)) - m_fCamStop;
        const CKVector3 vEye = m_vEye + m_vRunDir * (m_fSpeed * a_fSeconds);
        if (DistanceVector3(vEye, m_vCamStart) < reach)
            m_vEye = vEye;
        const f32 lead = std::lerp(m_fCamDistStart, m_fCamDistBoard, share);
        vTarget = vHero + m_vRunDir * lead + k_vWorldUp * m_fCamHeight;
        roll = std::clamp(2.0f * tilt * share - tilt, -80.0f, 80.0f);
        break;
    }
    case State::Aims:
        m_vEye = vHero + m_vCamAngleEye;
        vTarget = vHero + k_vWorldUp * m_fCamAngleTarget;
        roll = 0.0f;
        break;
    case State::Flies:
    {
        constexpr f32 k_fShoulders = 0.4f; // half as wide as he is
        m_vEye = vHero + CKVector3{-m_vRunDir.z, k_fShoulders, m_vRunDir.x} * m_fCamSide;
        break;
    }
    case State::Landed:
        break;
    case State::Failed: // it stays
        return m_View.Show(m_vEye, m_vTarget);
    }
    m_vTarget = vTarget;
    if (m_View.m_pCamera)
        m_View.m_pCamera->m_fRoll = roll;
    m_View.Show(m_vEye, m_vTarget);
}
