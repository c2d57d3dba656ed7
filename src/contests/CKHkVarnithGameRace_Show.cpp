// What is seen and heard of the race.

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "contests/CKHkVarnithGameRace.h"
#include "core/CKApproach.h"
#include "core/CKUtils.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/signs/CKInputIconFx.h"
#include "hero/CKHeroAccess.h"
#include "input/CKSrvInput.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/CKAnmKeyFrameController.h"
#include "render/CKBlenderController.h"

#include <algorithm>
#include <utility>

void CKHkVarnithGameRace::PlaceRunner(u32 a_ui32Player)
{
    const Runner& rRunner = m_aRunners[a_ui32Player];
    m_Heroes.Place(a_ui32Player, GetPlaceAt(a_ui32Player, rRunner.m_fDistance) + k_vWorldUp * rRunner.m_fHeight,
                   m_vDirection);
}

// --- The figures

// What he plays is from now on the race's lowest layer.
void CKHkVarnithGameRace::TakeFigure(u32 a_ui32Player)
{
    Layers& rLayers = m_aLayers[a_ui32Player];
    CKHeroAccess* pHero = m_Heroes.Get(a_ui32Player);
    CAnimBlendDriver* pBase = pHero ? pHero->GetNodeTransform() : nullptr;
    auto* pNode = pBase ? CastTo<CAnimatedNode>(pHero->m_pNode) : nullptr;
    const Figure* pFigure = pNode ? &m_aFigures[pHero->GetHeroIndex() % m_aFigures.size()] : nullptr;
    if (rLayers.m_pFormerRoot || !pFigure || !pFigure->m_pRoot || pFigure->m_apLayers.size() < k_LayerCount)
        return;
    rLayers.m_pFormerRoot = pNode->m_pController;
    rLayers.m_pFormerBase = pBase->m_pBlender;
    pNode->SetController(pFigure->m_pRoot);
    pBase->Init(pFigure->m_apLayers[k_BaseLayer]);
    rLayers.m_Duel.Init(pFigure->m_apLayers[k_DuelLayer]);
    rLayers.m_Jostle.Init(pFigure->m_apLayers[k_JostleLayer]);
}

void CKHkVarnithGameRace::GiveFigureBack(u32 a_ui32Player)
{
    const Layers layers = std::exchange(m_aLayers[a_ui32Player], {});
    CKHeroAccess* pHero = layers.m_pFormerRoot ? m_Heroes.Get(a_ui32Player) : nullptr;
    if (!pHero)
        return;
    if (auto* pNode = CastTo<CAnimatedNode>(pHero->m_pNode))
        pNode->SetController(layers.m_pFormerRoot);
    pHero->GetNodeTransform()->Init(layers.m_pFormerBase);
}

const gfx::Clip* CKHkVarnithGameRace::FindClip(u32 a_ui32Player, u32 a_ui32Clip, u32 a_ui32Column) const
{
    const CKHeroAccess* pHero = m_Heroes.Get(a_ui32Player);
    const CAnimationDictionary* pClips = pHero ? GetListItem(m_Heroes.m_apClips, pHero->GetHeroIndex()) : nullptr;
    return pClips ? pClips->GetAnimation(a_ui32Clip, a_ui32Column) : nullptr;
}

void CKHkVarnithGameRace::PlayClip(u32 a_ui32Player, u32 a_ui32Clip)
{
    m_aRunners[a_ui32Player].m_i32Clip = i32(a_ui32Clip);
    m_Heroes.Play(a_ui32Player, a_ui32Clip);
    if (m_eState == State::Duel)
        m_aLayers[a_ui32Player].m_Duel.SetAnimationNow(FindClip(a_ui32Player, a_ui32Clip));
}

void CKHkVarnithGameRace::Animate(u32 a_ui32Player, f32 a_fSeconds)
{
    Runner& rRunner = m_aRunners[a_ui32Player];
    if (m_eState == State::FinalStretch && rRunner.m_bDived)
        GetUp(a_ui32Player);
    else if (m_eState != State::Result && rRunner.m_i32Clip >= 0 && m_Heroes.IsClipOver(a_ui32Player))
        rRunner.m_i32Clip = -1;
    const i32 clip = rRunner.m_i32Clip;
    const f32 sprint = std::max(m_fSprintSpeed, m_fJogSpeed + 1.0f);
    const bool bRuns = clip < 0 && rRunner.m_fSpeed > 0.0f;
    const bool bStep =
        bRuns ? m_Heroes.Run(
                    a_ui32Player,
                    std::array<CKContestHeroes::Gait, 3>{{{k_Jog, 4.0f}, {k_FastRun, m_fJogSpeed}, {k_Sprint, sprint}}},
                    rRunner.m_fSpeed, a_fSeconds)
              : m_Heroes.Advance(a_ui32Player, a_fSeconds, clip >= k_FirstShoves) && clip >= k_Jog && clip <= k_Sprint;
    if (bStep)
        PlayFor(a_ui32Player, k_FirstStep + m_Heroes.GetFamily(a_ui32Player));
    if (CParticlesNodeFx* pDust = m_apEffects[a_ui32Player]; pDust && rRunner.m_fSpeed > 0.0f && a_fSeconds > 0.0f)
        pDust->AddTrailParticle(m_Heroes.GetPoint(a_ui32Player));
}

// Behind the line he comes to rest as fast as he is.
void CKHkVarnithGameRace::GetUp(u32 a_ui32Player)
{
    constexpr f32 k_fFade = 0.25f, k_fIntoStride = 0.1f;
    Runner& rRunner = m_aRunners[a_ui32Player];
    if (rRunner.m_i32Clip == k_DiveClip)
    {
        if (!m_Heroes.IsClipOver(a_ui32Player))
            return;
        rRunner.m_i32Clip = k_FastRun;
        m_Heroes.Play(a_ui32Player, k_FastRun, k_fFade);
        m_Heroes.Advance(a_ui32Player, k_fIntoStride);
    }
    const u32 clip = rRunner.m_fSpeed <= 0.0f             ? k_Crouch
                     : rRunner.m_fSpeed <= m_fJogSpeed    ? k_Jog
                     : rRunner.m_fSpeed <= m_fSprintSpeed ? k_FastRun
                                                          : k_Sprint;
    if (rRunner.m_fFinish > 0.0f && i32(clip) != rRunner.m_i32Clip)
        PlayClip(a_ui32Player, clip);
}

// Shoulder to shoulder they lean over to each other, farther and farther, until the clip of a shove comes in.
void CKHkVarnithGameRace::ShowDuel(u32 a_ui32Player, const CKContestTime& a_rTime)
{
    constexpr f32 k_fShare = 0.1f; // more or less with each sixtieth
    Runner& rRunner = m_aRunners[a_ui32Player];
    Layers& rLayers = m_aLayers[a_ui32Player];
    const bool bLean = m_eState == State::Duel && m_i32DuelWinner < 0;
    const bool bShove = m_eState == State::Duel && rRunner.m_i32Clip >= 0;
    rRunner.m_fDuel = MoveTowards(rRunner.m_fDuel, bShove ? 1.0f : 0.0f, k_fShare * f32(a_rTime.m_ui32Sixtieths));
    const gfx::Clip* pJostle = bLean ? FindClip(a_ui32Player, k_Jostle, 1) : nullptr;
    const f32 length = pJostle ? pJostle->m_fDuration : 0.0f;
    if (length > 0.0f)
        rRunner.m_fLeans = std::min(rRunner.m_fLeans + 2.0f * a_rTime.m_fUnscaled / length, m_fJostle);
    rLayers.m_Jostle.SetBoth(pJostle, pJostle, 0.5f * length, a_ui32Player == 0 ? length : 0.0f, rRunner.m_fLeans);
    CKAnmKeyFrameController* pShove = rLayers.m_Duel.GetActiveController();
    if (!pShove)
        return;
    if (bShove)
        pShove->m_fTime += a_rTime.m_fUnscaled;
    if (auto* pMixer = CastTo<CKBlenderController>(rLayers.m_Duel.m_pBlender->m_pNext))
        pMixer->m_fBlend = rRunner.m_fDuel;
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

// --- The view

void CKHkVarnithGameRace::ShowView(f32 a_fSeconds)
{
    switch (m_eState)
    {
    case State::Waits:
        return m_View.Show(m_vStartEye, m_vOrigin);
    case State::FalseStart:
        return m_View.Show(m_vStartEye + m_vDirection * 6.0f + GetLane(m_ui32Offender), m_vOrigin);
    case State::Runs:
    case State::Duel:
        return FollowRunner(a_fSeconds);
    case State::FinalStretch:
        return m_View.Show(m_vFinishEye, m_vFinishTarget);
    case State::Result:
        if (m_ui32FalseStarts < k_ui32MostFalseStarts)
            return m_View.Show(m_vResultEye, m_vFinishTarget);
        const CKVector3 vInnocent = GetStart(1 - m_ui32Offender);
        return m_View.Show(vInnocent + m_vDirection + m_vFollowOffset + k_vWorldUp * m_fTargetHeight, vInnocent);
    }
}

// Whoever isn't behind, chosen anew now and then; in a duel at once.
void CKHkVarnithGameRace::FollowRunner(f32 a_fSeconds)
{
    const bool bDuel = m_eState == State::Duel;
    m_fFollowed -= a_fSeconds;
    if (bDuel || m_fFollowed <= 0.0f)
        m_ui32Followed = m_aRunners[0].m_fDistance < m_aRunners[1].m_fDistance ? 1 : 0;
    if (m_fFollowed <= 0.0f)
        m_fFollowed = m_fFollows;
    const CKVector3 vRunner = GetPlaceAt(m_ui32Followed, m_aRunners[m_ui32Followed].m_fDistance);
    const CKVector3 vOther = GetLane(1 - m_ui32Followed);
    m_View.Show(vRunner + vOther + m_vFollowOffset,
                vRunner + (bDuel ? vOther : CKVector3()) + k_vWorldUp * m_fTargetHeight);
}
