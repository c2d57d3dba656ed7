// What is seen and heard of the race.

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "contests/CKHkVarnithGameRace.h"
#include "core/CKApproach.h"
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

void CKHkVarnithGameRace::ShowView(f32 a_fSeconds)
{
    const CKVector3 vUp = k_vWorldUp * m_fTargetHeight;
    switch (m_eState)
    {
    case State::Waits:
        return m_View.Show(m_vStartEye, m_vOrigin + vUp);
    case State::FalseStart:
        return m_View.Show(m_vStartEye + m_vDirection * 6.0f + m_avLanes[m_ui32Offender] * m_fLaneScale,
                           m_vOrigin + vUp);
    case State::Runs:
    case State::Duel:
        return FollowRunners(a_fSeconds);
    case State::FinalStretch:
        return m_View.Show(m_vFinishEye, m_vFinishTarget);
    case State::Result:
        if (m_aRunners[0].m_fFinish > 0.0f)
            return m_View.Show(m_vResultEye, m_vFinishTarget);
        const CKVector3 vInnocent = GetStart(1 - m_ui32Offender);
        return m_View.Show(vInnocent + m_vDirection + m_vFollowOffset + vUp, vInnocent + vUp);
    }
}

// From before the middle between both, and from farther away the more there is between them. Who is too far behind is
// left alone, unless he is the only player.
void CKHkVarnithGameRace::FollowRunners(f32 a_fSeconds)
{
    constexpr f32 k_fLag = 0.2f;       // seconds that the view is behind
    constexpr f32 k_fSeen = 2.0f;      // metres between them that are seen anyway
    constexpr f32 k_fFarthest = 14.0f; // between them
    constexpr f32 k_fFarther = 0.13f;  // of the usual distance, for each metre
    constexpr f32 k_fBack = 0.4f;      // of the way between them: who is ahead is nearer
    const u32 leader = m_aRunners[0].m_fDistance >= m_aRunners[1].m_fDistance ? 0 : 1;
    m_fViewTime -= a_fSeconds;
    if (m_fViewTime <= 0.0f || m_eState == State::Duel)
    {
        m_ui32Followed = leader;
        m_fViewTime = m_fViewInterval;
    }
    const Runner& rLeader = m_aRunners[leader];
    const f32 gap = rLeader.m_fDistance - m_aRunners[1 - leader].m_fDistance, shown = std::min(gap, k_fFarthest);
    const f32 back = k_fBack * shown + (IsComputer(leader) ? gap - shown : 0.0f);
    const CKVector3 vMiddle =
        GetStart(m_ui32Followed) + m_vDirection * (rLeader.m_fDistance + rLeader.m_fSpeed * k_fLag - back);
    const CKVector3 vAside = m_avLanes[1 - m_ui32Followed] * m_fLaneScale;
    const f32 farther = 1.0f + std::max(shown - k_fSeen, 0.0f) * k_fFarther;
    m_View.Show(vMiddle + m_vFollowOffset * farther + vAside,
                vMiddle + k_vWorldUp * m_fTargetHeight + (m_eState == State::Duel ? vAside : CKVector3()));
}
