// What is seen and heard of the race.

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "contests/CKHkVarnithGameRace.h"
#include "core/CKApproach.h"
#include "core/CKClock.h"
#include "core/CKYellowPages.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/signs/CKInputIconFx.h"
#include "input/CKSrvInput.h"

#include <algorithm>

void CKHkVarnithGameRace::PlaceRunner(u32 a_ui32Player)
{
    const CKVector3 vWay = m_vDirection * m_aRunners[a_ui32Player].m_fDistance;
    m_Heroes.Place(a_ui32Player, GetStart(a_ui32Player) + vWay, m_vDirection);
}

void CKHkVarnithGameRace::PlayClip(u32 a_ui32Player, u32 a_ui32Clip)
{
    m_aRunners[a_ui32Player].m_i32Clip = i32(a_ui32Clip);
    m_Heroes.Play(a_ui32Player, a_ui32Clip);
}

void CKHkVarnithGameRace::Animate(u32 a_ui32Player, f32 a_fSeconds)
{
    Runner& rRunner = m_aRunners[a_ui32Player];
    const bool bStays = m_eState == State::Result || m_eState == State::Waits || rRunner.m_fSpeed <= 0.0f;
    if (rRunner.m_i32Clip >= 0 && m_Heroes.IsClipOver(a_ui32Player) && m_eState != State::Result)
        rRunner.m_i32Clip = -1;
    if (rRunner.m_i32Clip >= 0 || bStays)
    {
        m_Heroes.Advance(a_ui32Player, a_fSeconds, m_eState == State::Result || rRunner.m_i32Clip >= 0);
        return;
    }
    if (Run(a_ui32Player, a_fSeconds))
        PlayFor(a_ui32Player, k_FirstStep + m_Heroes.GetFamily(a_ui32Player));
    if (CParticlesNodeFx* pDust = m_apEffects[a_ui32Player]; pDust && a_fSeconds > 0.0f)
        pDust->AddTrailParticle(m_Heroes.GetPoint(a_ui32Player));
}

// Shoulder to shoulder they lean over to each other, more and more until one of them shoves.
bool CKHkVarnithGameRace::Run(u32 a_ui32Player, f32 a_fSeconds)
{
    constexpr f32 k_fLeansOver = 0.4f; // seconds
    const f32 sprint = std::max(m_fSprintSpeed, m_fJogSpeed + 1.0f);
    Runner& rRunner = m_aRunners[a_ui32Player];
    const f32 speed = rRunner.m_fSpeed, step = a_fSeconds / k_fLeansOver;
    rRunner.m_fLeans = Confine(rRunner.m_fLeans + (m_eState == State::Duel ? step : -step), 0.0f, m_fJostle);
    if (rRunner.m_fLeans <= 0.0f)
        return m_Heroes.Run(
            a_ui32Player,
            std::array<CKContestHeroes::Gait, 3>{{{k_Jog, 4.0f}, {k_FastRun, m_fJogSpeed}, {k_Sprint, sprint}}}, speed,
            a_fSeconds);
    const u32 jostle = a_ui32Player == 0 ? k_JostleLeft : k_JostleRight;
    return m_Heroes.Run(a_ui32Player,
                        std::array<CKContestHeroes::Gait, 2>{
                            {{k_Sprint, speed - rRunner.m_fLeans}, {jostle, speed - rRunner.m_fLeans + 1.0f}}},
                        speed, a_fSeconds);
}

void CKHkVarnithGameRace::PlayFor(u32 a_ui32Player, u32 a_ui32Sound) const
{
    CKSound* pSound = GetListItem(m_apPlayerSounds[a_ui32Player], a_ui32Sound);
    if (!pSound)
        return;
    pSound->SetPosition(m_Heroes.GetPoint(a_ui32Player));
    pSound->Play();
}

// Of a duel's two buttons, only the right one is seen.
void CKHkVarnithGameRace::ShowButtons(u32 a_ui32Row)
{
    constexpr std::array<u32, 12> k_aui32Blocks = {
        CKSrvInput::k_Run,      CKSrvInput::k_Run + 1,  CKSrvInput::k_Dive,     CKSrvInput::k_Dive + 2,
        CKSrvInput::k_Dive + 4, CKSrvInput::k_Dive + 1, CKSrvInput::k_Dive + 3, CKSrvInput::k_Dive + 5,
        CKSrvInput::k_Duel,     CKSrvInput::k_Duel + 2, CKSrvInput::k_Duel + 1, CKSrvInput::k_Duel + 3};
    const bool bHidden = a_ui32Row >= k_DuelRow && a_ui32Row % 2 != m_ui32DuelSide;
    const auto& rapData = m_aapIconData[a_ui32Row];
    m_aIcons[a_ui32Row].Show(*this, k_aui32Blocks[a_ui32Row], {rapData.data(), bHidden ? 0 : rapData.size()},
                             {m_avIconPlaces[a_ui32Row], m_fIconSize, m_fIconSpacing, true});
}

void CKHkVarnithGameRace::ShowView()
{
    const CKVector3 vUp = k_vWorldUp * m_fTargetHeight;
    switch (m_eState)
    {
    case State::Waits:
        return ShowRunners(m_vOrigin + vUp - m_vStartEye);
    case State::FalseStart:
        return m_View.Show(m_vStartEye + m_vDirection * 6.0f + m_avLanes[m_ui32Offender] * m_fLaneScale,
                           m_vOrigin + vUp);
    case State::Runs:
    case State::Duel:
        return ShowRunners(vUp - m_vFollowOffset);
    case State::FinalStretch:
        return ShowFinish();
    case State::Result:
        if (m_aRunners[0].m_fFinish > 0.0f)
        {
            const f32 middle = 0.5f * (m_aRunners[0].m_fDistance + m_aRunners[1].m_fDistance);
            return m_View.Show(m_vResultEye, m_vOrigin + m_vDirection * middle + vUp, 0.0f, true);
        }
        const CKVector3 vInnocent = GetStart(1 - m_ui32Offender);
        return m_View.Show(vInnocent + m_vDirection + m_vFollowOffset + vUp, vInnocent + vUp);
    }
}

// As soon as both are near it stands still, and sees them until they have come to rest.
void CKHkVarnithGameRace::ShowFinish()
{
    constexpr f32 k_fSeen = 8.5f; // metres before the line
    const f32 last = std::min(m_aRunners[0].m_fDistance, m_aRunners[1].m_fDistance);
    if (last < m_fLength - k_fSeen)
        return ShowRunners(k_vWorldUp * m_fTargetHeight - m_vFollowOffset);
    ShowTrack(m_vFinishTarget - m_vFinishEye, {m_fLength - k_fSeen, m_fLength + k_fEnd}, true);
}

void CKHkVarnithGameRace::ShowRunners(const CKVector3& a_vWay)
{
    const f32 lag = 0.2f * Pages().m_pClock->m_fTimeScale; // seconds that the view is behind
    const auto getDistance = [lag](const Runner& a_rRunner)
    { return a_rRunner.m_fDistance + a_rRunner.m_fSpeed * lag; };
    ShowTrack(a_vWay, {getDistance(m_aRunners[0]), getDistance(m_aRunners[1])}, false);
}

// Whoever is there on either lane is wholly seen, above the buttons and below the clock.
void CKHkVarnithGameRace::ShowTrack(const CKVector3& a_vWay, const std::array<f32, 2>& a_afDistances, bool a_bCut)
{
    constexpr CKContestView::Margins k_Free = {0.9f, -0.15f, 0.7f};
    constexpr f32 k_fTall = 2.0f, k_fReach = 0.8f;
    std::array<CKVector3, 8> avPoints;
    auto it = avPoints.begin();
    for (const u32 player : {0, 1})
        for (const f32 along : {-k_fReach, k_fReach})
            for (const f32 height : {0.0f, k_fTall})
                *it++ = GetStart(player) + k_vWorldUp * height + m_vDirection * (a_afDistances[player] + along);
    m_View.ShowAll(avPoints, a_vWay, k_Free, a_bCut);
}
