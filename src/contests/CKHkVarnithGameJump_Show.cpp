// What is seen and heard of the long jump.

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "camera/CKCamera.h"
#include "contests/CKHkVarnithGameJump.h"
#include "fx/signs/CKInputIconFx.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKHeroAccess.h"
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
    constexpr std::array<u32, k_LeapRow> k_aui32Blocks = {CKSrvInput::k_Hop, CKSrvInput::k_Hop + 1,
                                                          CKSrvInput::k_Hop + 2, CKSrvInput::k_Run};
    CKInputRow& rRow = m_aIcons[a_ui32Row];
    rRow.Show(*this, k_aui32Blocks[a_ui32Row], m_aapIconData[a_ui32Row],
              {m_vIconRow, m_fIconSize, m_fIconSpacing, true});
    rRow.SetPlayer(GetPlayer());
}

// Beside the runner.
void CKHkVarnithGameJump::ShowLeapButton(std::span<CKInputIconFxData* const> a_apIcons)
{
    m_aIcons[k_LeapRow].Show(*this, CKSrvInput::k_EventButton, a_apIcons, {});
    m_aIcons[k_LeapRow].SetPlayer(GetPlayer());
}

void CKHkVarnithGameJump::TidyUp()
{
    m_Dial.Hide();
    HideMarks();
}

// --- Marks

// Where he stands.
void CKHkVarnithGameJump::ShowMark(CNode* a_pMark) const
{
    constexpr f32 k_fClear = 0.05f; // of the ground
    if (!a_pMark)
        return;
    a_pMark->SetPosition(m_vFlight + k_vWorldUp * k_fClear);
    a_pMark->SetHidden(false);
}

void CKHkVarnithGameJump::HideMarks()
{
    for (CNode* pMark : {m_pMarkFx, m_pRecordFx})
        if (pMark)
            pMark->SetHidden(true);
}

void CKHkVarnithGameJump::ShowDial()
{
    const f32 range = std::max(GetSteepestAngle() - GetLowestAngle(), 1.0f);
    m_Dial.Show(m_Heroes.GetPoint(GetPlayer()), m_vRunDir, m_vCamAngleEye, (m_fAngle - GetLowestAngle()) / range);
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
    if (m_ui32Clip != k_Flap || m_HopCurve.m_aKeys.empty())
        return;
    constexpr f32 k_fSlowest = 0.05f;
    m_SlowMotion.Begin(std::max(m_HopCurve.Evaluate(m_Heroes.GetClipShare(GetPlayer())), k_fSlowest));
}

// --- The view

void CKHkVarnithGameJump::ShowView(f32 a_fSeconds)
{
    const CKVector3 vHero = m_Heroes.GetPoint(GetPlayer());
    switch (m_eState)
    {
    case State::Waits:
        return m_View.Show(m_vCamStart, vHero + k_vWorldUp * m_fCamHeight, -f32(m_ui8CamTilt), true);
    case State::Runs:
        return m_View.ShowRunUp({.m_vEye = m_vCamStart,
                                 .m_vDirection = m_vRunDir,
                                 .m_fFollows = m_fBoardDistance - std::abs(GetDistance(m_vCamStart)) - m_fCamStop,
                                 .m_fLeadStart = m_fCamDistStart,
                                 .m_fLeadLine = m_fCamDistBoard,
                                 .m_fHeight = m_fCamHeight,
                                 .m_fRoll = f32(m_ui8CamTilt)},
                                vHero, GetDistance(vHero) / std::max(m_fBoardDistance, 1.0f), m_fSpeed * a_fSeconds);
    case State::Aims:
        return m_View.Show(vHero + m_vCamAngleEye, vHero + k_vWorldUp * m_fCamAngleTarget);
    case State::Flies:
    {
        const CKHeroAccess* pHero = m_Heroes.Get(GetPlayer());
        const f32 radius = pHero ? pHero->GetCollisionRadius() : 0.0f;
        return m_View.Show(vHero + CKVector3{-m_vRunDir.z, radius, m_vRunDir.x} * m_fCamSide,
                           vHero + k_vWorldUp * m_fCamFlightTarget);
    }
    case State::Landed:
    case State::Failed:
        return m_View.Stay();
    }
}
