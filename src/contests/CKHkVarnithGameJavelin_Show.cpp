// What is seen and heard of the javelin.

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "contests/CKHkVarnithGameJavelin.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/signs/CKInputIconFx.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKHeroAccess.h"
#include "input/CKSrvInput.h"
#include "render/CNode.h"
#include "render/CSGHotSpot.h"
#include "render/NodeAlpha.h"

#include <algorithm>
#include <cmath>

f32 CKHkVarnithGameJavelin::GetDistance(const CKVector3& a_vPoint) const
{
    return DotVector3(a_vPoint - m_vStart, m_vDirection);
}

f32 CKHkVarnithGameJavelin::GetWay() const
{
    return GetDistance(m_Heroes.GetAnchor(GetPlayer(), 0));
}

void CKHkVarnithGameJavelin::PlayClip(u32 a_ui32Clip, f32 a_fFade)
{
    m_ui32Clip = a_ui32Clip;
    m_Heroes.Play(GetPlayer(), a_ui32Clip, a_fFade);
}

void CKHkVarnithGameJavelin::PlayJudge(JudgeClip a_eClip, f32 a_fFade)
{
    m_ui8JudgeClip = a_eClip;
    m_fJudgeWay = 0.0f;
    m_Judge.Play(a_eClip, a_fFade);
}

CKVector3 CKHkVarnithGameJavelin::GetJudgeWay() const
{
    CKVector3 vWay = -m_vJudgeOffset;
    NormalizeVector3(vWay);
    return vWay;
}

// Also of what happens out there: one listens beside the thrower.
void CKHkVarnithGameJavelin::PlaceSound(u32 a_ui32Sound) const
{
    if (CKSound* pSound = GetListItem(m_pSounds, a_ui32Sound))
        pSound->SetPosition(m_Heroes.GetPoint(GetPlayer()));
}

void CKHkVarnithGameJavelin::PlaySound(u32 a_ui32Sound) const
{
    PlaceSound(a_ui32Sound);
    PlayListSound(m_pSounds, a_ui32Sound);
}

// --- Buttons. All blocks follow whose turn it is.

void CKHkVarnithGameJavelin::ShowIcons(u32 a_ui32Row)
{
    constexpr std::array<u32, k_ThrowRow> k_aui32Blocks = {CKSrvInput::k_Javelin, CKSrvInput::k_Javelin + 1,
                                                           CKSrvInput::k_Javelin + 2, CKSrvInput::k_Run};
    m_aIcons[a_ui32Row].Show(*this, k_aui32Blocks[a_ui32Row], m_aapIconData[a_ui32Row],
                             {m_vIconRow, m_fIconSize, m_fIconSpacing, true});
    m_aIcons[a_ui32Row].SetPlayer(GetPlayer());
}

void CKHkVarnithGameJavelin::ShowThrowIcon()
{
    m_aIcons[k_ThrowRow].Show(*this, CKSrvInput::k_EventButton, {&m_pThrowIcon, 1},
                              {m_vThrowIcon, m_fIconSize, m_fIconSpacing, true});
    m_aIcons[k_ThrowRow].SetPlayer(GetPlayer());
}

// Of what he could reach at best.
void CKHkVarnithGameJavelin::ShowSpeed()
{
    const f32 whole = std::max(m_fHighestSpeed + 5.0f * m_fWarmBonus, 1.0f);
    Game().SetPlayerGauges(GetGauges(), m_fSpeed / whole, m_fMostSpeed / whole);
}

void CKHkVarnithGameJavelin::ShowDial()
{
    constexpr f32 k_fLift = 0.7f;
    const f32 range = std::max(GetSteepestAngle() - GetLowestAngle(), 1.0f);
    m_Dial.Show(m_Heroes.GetPoint(GetPlayer()) + k_vWorldUp * k_fLift, m_vDirection, m_vAimEye,
                (m_fAngle - GetLowestAngle()) / range, m_fDialScale);
}

void CKHkVarnithGameJavelin::ShowRings()
{
    for (const Gate& rGate : std::span(m_aGates).first(m_ui32GateCount))
    {
        m_pRings->AddTrailParticle(rGate.m_vRing);
        for (const CKVector3& rvDecoy : rGate.m_avDecoys)
            if (m_pDecoys)
                m_pDecoys->AddTrailParticle(rvDecoy);
    }
}

// --- The javelin

void CKHkVarnithGameJavelin::HideFigures()
{
    m_Dial.Hide();
    SetChildrenAlpha(m_pFlash, 0, true);
    if (m_Judge.m_pNode)
        m_Judge.m_pNode->SetHidden(true);
}

void CKHkVarnithGameJavelin::TidyUp()
{
    HideFigures();
    PutJavelinBack();
    HangOn(m_Javelin.m_pNode ? m_Javelin.m_pNode->m_pParent : nullptr);
}

void CKHkVarnithGameJavelin::HangOn(CSGBranch* a_pParent)
{
    for (CNode* pNode : {m_pFlash, static_cast<CNode*>(m_pSparks)})
        if (pNode && a_pParent)
            a_pParent->AddChild(*pNode);
}

void CKHkVarnithGameJavelin::PutJavelinBack()
{
    DropFromHand();
    m_bLaunched = m_bLanded = false;
    PlaceJavelin(m_vStart, -m_vDirection);
    m_Javelin.Play(k_Rests, 0.0f);
}

void CKHkVarnithGameJavelin::TakeInHand()
{
    const CKHeroAccess* pHero = m_Heroes.Get(GetPlayer());
    CSGHotSpot* pGrip = pHero ? pHero->GetAnchor(CKHeroAccess::k_ui32GripAnchor) : nullptr;
    CNode* pJavelin = m_Javelin.m_pNode;
    if (!pGrip || !pJavelin || !pJavelin->m_pParent)
        return;
    m_pHome = pJavelin->m_pParent;
    pGrip->AttachNode(*pJavelin);
    m_Javelin.Play(k_InHand, 0.0f);
}

void CKHkVarnithGameJavelin::DropFromHand()
{
    if (CSGBranch* pHome = std::exchange(m_pHome, nullptr); pHome && m_Javelin.m_pNode)
        pHome->AddChild(*m_Javelin.m_pNode);
}

void CKHkVarnithGameJavelin::PlaceJavelin(const CKVector3& a_vPoint, const CKVector3& a_vMotion)
{
    CNode* pJavelin = m_Javelin.m_pNode;
    if (!pJavelin)
        return;
    CKVector3 vBack = -a_vMotion;
    if (NormalizeVector3(vBack) > 0.0f)
    {
        pJavelin->ResetMatrix();
        pJavelin->AlignAtAxisWithRight(vBack, k_vWorldUp);
    }
    pJavelin->SetPosition(a_vPoint);
}

// --- The view

CKVector3 CKHkVarnithGameJavelin::GetOrbitEye(const CKVector3& a_vMiddle) const
{
    const f32 turn = m_fOrbit * k_fDegreesToRadians;
    const CKVector3 vWay = m_vDirection * std::cos(turn) + GetAside() * std::sin(turn);
    CKVector3 vEye = a_vMiddle + vWay * m_fOrbitDistance;
    vEye.y = m_fOrbitHeight;
    return vEye;
}

void CKHkVarnithGameJavelin::ShowView(f32 a_fSeconds)
{
    const CKVector3 vHero = m_Heroes.GetPoint(GetPlayer()), vUp = k_vWorldUp * m_fTargetHeight;
    switch (m_eState)
    {
    case State::Waits:
        return m_View.Show(GetOrbitEye(m_vStart), m_vStart + vUp, 0.0f, true);
    case State::WarmsUp:
    {
        const f32 time = std::max(GetRow(m_aRows).m_fWarmUpTime, 0.1f);
        m_fOrbit += f32(m_i8OrbitEnd - m_i8OrbitStart) * a_fSeconds / time;
        return m_View.Show(GetOrbitEye(vHero), vHero + vUp);
    }
    case State::Takes:
        return m_View.Show(m_vRunUpEye, vHero + m_vDirection * m_fLeadAtStart + vUp, -f32(m_ui8RunUpRoll));
    case State::Runs:
        return m_View.ShowRunUp({.m_vEye = m_vRunUpEye,
                                 .m_vDirection = m_vDirection,
                                 .m_fFollows = m_fRunUp - std::abs(GetDistance(m_vRunUpEye)) - m_fRunUpMargin,
                                 .m_fLeadStart = m_fLeadAtStart,
                                 .m_fLeadLine = m_fLeadAtLine,
                                 .m_fHeight = m_fTargetHeight,
                                 .m_fRoll = f32(m_ui8RunUpRoll)},
                                vHero, GetWay() / std::max(m_fRunUp, 1.0f), m_fSpeed * a_fSeconds);
    case State::Aims:
        return m_View.Show(vHero + m_vAimEye, vHero);
    case State::Throws:
        if (!m_bFoul)
            return m_View.Stay();
        [[fallthrough]];
    case State::Failed:
        return m_View.Show(vHero + m_vFoulEye, vHero + vUp);
    case State::Flies: // from behind, wherever it is steered
    {
        constexpr f32 k_fLowest = 0.3f; // above the ground, which it leaves steeply
        const CNode* pJavelin = m_Javelin.m_pNode;
        const CKMatrix axes = pJavelin ? pJavelin->m_Frame.m_Modelling : CKMatrix();
        CKVector3 vEye = m_vJavelin + TransformVector(axes, m_vFlightEye);
        vEye.y = std::max(vEye.y, m_vStart.y + k_fLowest);
        return m_View.Show(vEye, m_vJavelin - axes.at * m_fFlightLook, 0.0f, true);
    }
    case State::Lands:
    {
        const bool bArrives = m_fTime <= m_fSteeredTime + a_fSeconds;
        const CKVector3 vEnd = m_vLanding + m_vLandingEyeEnd;
        m_vEye = bArrives || !m_bLanded ? m_vLanding + m_vLandingEye
                                        : MoveTowards(m_vEye, vEnd, m_fLandingEyeSpeed * a_fSeconds);
        const CKVector3 vJavelin = m_vJavelin + GetAside() * m_fAside;
        return m_View.Show(m_vEye, vJavelin + k_vWorldUp * m_fLandingTarget, 0.0f, !m_bLanded);
    }
    }
}
