#include "showcase/CKHkShowGait.h"

#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "fx/shadow/CKSrvShadow.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"

#include <algorithm>

static const CKClassDescriptor<CKHkShowGait> s_Descriptor;

constexpr f32 k_fWalkingSpeed = 0.35f; // from these speeds on
constexpr f32 k_fRunningSpeed = 2.6f;
constexpr f32 k_fKeepsGait = 0.75f; // down to this part of its speed, so that clips don't flicker
constexpr f32 k_fSmoothing = 16.0f; // per second
constexpr f32 k_fFadeTime = 0.25f;
constexpr f32 k_fFirstWave = 0.6f; // seconds after it has stopped
constexpr f32 k_fNextWave = 12.0f;

void CKHkShowGait::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pClips, m_pShadow, m_fWalkStride, m_fRunStride);
}

void CKHkShowGait::Activate()
{
    m_ShadowInfo.m_ui8Flags = CKShadowCasterInfo::k_FindGround | CKShadowCasterInfo::k_BelowNode;
    Pages().m_pSrvShadow->AddCaster(m_pShadow, m_pNode, m_ShadowInfo);
    CAnimatedNode* pFigure = CastTo<CAnimatedNode>(m_pNode);
    if (!pFigure || !m_pClips)
        return;
    StandAt(pFigure->GetPosition());
    pFigure->SetAnimationNow(m_pClips->GetEntry(k_Idle));
}

void CKHkShowGait::OnRelease()
{
    CAnimatedNode* pFigure = CastTo<CAnimatedNode>(m_pNode);
    if (!pFigure || !m_pClips)
        return;
    StandAt(pFigure->GetPosition());
    FadeTo(*pFigure, k_Idle);
}

void CKHkShowGait::StandAt(const CKVector3& a_vPlace)
{
    m_vLastPlace = a_vPlace;
    m_fSpeed = 0.0f;
    m_fUntilWave = k_fFirstWave;
    m_eMove = k_Idle;
}

void CKHkShowGait::Deactivate()
{
    Pages().m_pSrvShadow->RemoveCaster(m_ShadowInfo);
}

CKShadowCasterInfo* CKHkShowGait::GetComponent(CKFullClassId a_FullId)
{
    return a_FullId == CKShadowCpnt::k_FullClassId ? &m_ShadowInfo : Super::GetComponent(a_FullId);
}

void CKHkShowGait::Update(const CKTimer& a_rTimer)
{
    CAnimatedNode* pFigure = CastTo<CAnimatedNode>(m_pNode);
    const f32 frameTime = a_rTimer.FrameTime();
    if (!pFigure || !m_pClips || frameTime <= 0.0f)
        return;
    const f32 distance = LengthVector3(FlattenXZ(pFigure->GetPosition() - m_vLastPlace));
    m_vLastPlace = pFigure->GetPosition();
    m_fSpeed += (distance / frameTime - m_fSpeed) * std::min(1.0f, k_fSmoothing * frameTime);
    m_fUntilWave = IsGait(m_eMove) ? k_fFirstWave : m_fUntilWave - frameTime;

    if (const Move eMove = ChooseMove(*pFigure); eMove != m_eMove)
        FadeTo(*pFigure, eMove);
    const f32 stride = m_eMove == k_Run ? m_fRunStride : m_fWalkStride;
    pFigure->AdvanceAnimationTime(IsGait(m_eMove) ? distance / stride * pFigure->GetAnimationDuration() : frameTime);
}

CKHkShowGait::Move CKHkShowGait::ChooseMove(const CAnimatedNode& a_rFigure) const
{
    if (m_fSpeed > k_fRunningSpeed * (m_eMove == k_Run ? k_fKeepsGait : 1.0f))
        return k_Run;
    if (m_fSpeed > k_fWalkingSpeed * (IsGait(m_eMove) ? k_fKeepsGait : 1.0f))
        return k_Walk;
    if (m_eMove == k_Wave)
        return a_rFigure.IsAnimationEnding(k_fFadeTime) ? k_Idle : k_Wave;
    return m_fUntilWave <= 0.0f ? k_Wave : k_Idle;
}

void CKHkShowGait::FadeTo(CAnimatedNode& a_rFigure, Move a_eMove)
{
    constexpr f32 k_fFeetTogether = 0.25f; // of a gait's clip
    // From one gait to the other the same foot stays ahead.
    f32 phase = 0.0f;
    if (IsGait(a_eMove))
        phase =
            IsGait(m_eMove) ? a_rFigure.GetAnimationLocalTime() / a_rFigure.GetAnimationDuration() : k_fFeetTogether;
    // Legs that have stopped mustn't walk on while they fade.
    const bool stops = IsGait(m_eMove) && !IsGait(a_eMove);
    const gfx::Clip* pClip = m_pClips->GetEntry(a_eMove);
    a_rFigure.PlayAnimation(pClip, stops ? CAnimBlendDriver::k_FromFrozenPose : CAnimBlendDriver::k_FromRunningClip,
                            k_fFadeTime);
    a_rFigure.SetAnimationTime(phase * a_rFigure.GetAnimationDuration());
    m_eMove = a_eMove;
    if (a_eMove == k_Wave)
        m_fUntilWave = k_fNextWave;
}
