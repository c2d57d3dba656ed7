// What flies out of the things that a cart runs over: a whip, a basket, and something heavy.

#include "audio/CKSoundList.h"
#include "contests/CKHkChar.h"
#include "contests/CKHkVarnithGameChar.h"
#include "core/CKYellowPages.h"
#include "fx/CKSrvFx.h"
#include "fx/Chance.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/signs/CKInputIconFx.h"
#include "render/CNode.h"
#include "render/CSGHotSpot.h"
#include "render/NodeAlpha.h"

#include <algorithm>
#include <cmath>

static constexpr CKVector3 k_vAcross = {1, 0, 0};

// --- Their life

void CKHkVarnithGameChar::SetPromptState(u32 a_ui32Prompt, PromptState a_eState, const CKVector3* a_pvPoint)
{
    FlyingPrompt& rPrompt = m_aPrompts[a_ui32Prompt];
    CNode* pNode = m_apPromptNodes[a_ui32Prompt];
    rPrompt.m_eState = a_eState;
    HideSign(rPrompt);
    if (m_eShot <= Shot::Prompt && a_eState != PromptState::Caught) // the others belong to the view alone
        SetRaceState(a_eState == PromptState::Flies ? Shot::Prompt : Shot::Race);
    if (a_eState == PromptState::None || a_eState == PromptState::Released)
        m_fWantedBasketAlpha = 0.0f;
    if (a_eState == PromptState::Flies)
        rPrompt.m_ui8Sign = DrawSign();
    if (a_eState == PromptState::Caught)
        GetCatchPoint(rPrompt.m_vPoint);
    if (a_eState == PromptState::Released && a_pvPoint)
        rPrompt.m_vPoint = *a_pvPoint;
    if (!pNode)
        return;
    pNode->SetHidden(a_eState == PromptState::None);
    if (a_eState != PromptState::None && (a_eState != PromptState::Released || a_pvPoint))
        pNode->SetRotation(k_vAcross, 0.0f);
    if (a_eState == PromptState::Flies && a_pvPoint)
        pNode->SetPosition(*a_pvPoint);
    if (a_ui32Prompt == k_Basket)
        pNode->SetUniformScale(m_fBasketScale);
}

void CKHkVarnithGameChar::UpdatePrompts(f32 a_fSeconds)
{
    SetChildrenAlpha(m_apPromptNodes[k_Basket], u8(m_fBasketAlpha));
    m_fBasketAlpha = std::max(m_fBasketAlpha - a_fSeconds * m_fBasketFadeRate, m_fWantedBasketAlpha);
    for (u32 i = 0; i < k_PromptCount; ++i)
    {
        const FlyingPrompt& rPrompt = m_aPrompts[i];
        const bool bClipOver = rPrompt.m_ui8Clip == PickPromptClip(i) && rPrompt.m_Figure.IsClipOver();
        switch (rPrompt.m_eState)
        {
        case PromptState::Flies:
        case PromptState::FliesOff:
            Fly(i, a_fSeconds);
            break;
        case PromptState::Released:
            if (i == k_Missile)
                Throw(a_fSeconds);
            else if (i == k_Basket && bClipOver)
                SetPromptState(i, PromptState::None);
            break;
        case PromptState::Bursts:
            if (bClipOver)
                SetPromptState(i, PromptState::Released);
            break;
        case PromptState::None:
        case PromptState::Caught:
            break;
        }
    }
}

// In an arc, towards the carts.
void CKHkVarnithGameChar::Fly(u32 a_ui32Prompt, f32 a_fSeconds)
{
    constexpr f32 k_fSpin = 360.0f;
    FlyingPrompt& rPrompt = m_aPrompts[a_ui32Prompt];
    rPrompt.m_fTime += a_fSeconds;
    CKVector3 vPoint = GetPromptPosition(a_ui32Prompt);
    vPoint.y = m_vStart.y + std::sin(rPrompt.m_fTime * m_fBobSpeed) * m_fBobHeight;
    vPoint.z -= a_fSeconds * m_fPromptSpeed;
    if (CNode* pNode = m_apPromptNodes[a_ui32Prompt])
    {
        pNode->SetPosition(vPoint);
        if (a_ui32Prompt == k_Missile)
            pNode->RotateInPlace(k_vAcross, a_fSeconds * k_fSpin);
    }
    m_fMissileSpeed = a_ui32Prompt == k_Missile ? m_fThrowSpeed : m_fMissileSpeed;
    if (vPoint.y <= m_vStart.y)
        SetPromptState(a_ui32Prompt, PromptState::None);
    else if (rPrompt.m_eState == PromptState::Flies)
        ShowSign(a_ui32Prompt);
}

bool CKHkVarnithGameChar::GetMissileAim(f32& a_rfX) const
{
    a_rfX = m_aPrompts[k_Missile].m_vPoint.x;
    return m_aPrompts[k_Missile].m_eState == PromptState::Released;
}

// Up, and down where the other one was.
void CKHkVarnithGameChar::Throw(f32 a_fSeconds)
{
    const FlyingPrompt& rPrompt = m_aPrompts[k_Missile];
    CKVector3 vPoint = GetPromptPosition(k_Missile);
    vPoint.y += a_fSeconds * m_fMissileSpeed;
    if (m_fMissileSpeed > 0.0f && vPoint.y > m_fThrowHeight)
    {
        SetRaceSoundPlaying(k_MissileFalls, true);
        m_fMissileSpeed = -std::max(m_fFallSpeed, 1.0f);
        vPoint = {rPrompt.m_vPoint.x, m_fThrowHeight, rPrompt.m_vPoint.z};
    }
    if (CNode* pNode = m_apPromptNodes[k_Missile])
        pNode->SetPosition(vPoint);
    if (m_fMissileSpeed > 0.0f)
        return;
    bool bHits = false;
    if (vPoint.y < rPrompt.m_vPoint.y && IsComplete())
        for (CKHkChar* pChariot : m_apChariots)
            if (const f32 side = vPoint.x - pChariot->GetPoint().x; std::abs(side) < m_fObstacleHalfWidth)
            {
                pChariot->Damage(CKHkChar::k_ByMissile);
                pChariot->Bump(side >= 0.0f ? 1.0f : -1.0f);
                bHits = true;
            }
    if (bHits)
    {
        StartRaceExplosion(k_MissileBlast, vPoint);
        PlayRaceSound(k_MissileHits, vPoint);
    }
    else if (vPoint.y > m_vStart.y)
        return;
    SetRaceSoundPlaying(k_MissileFalls, false);
    SetPromptState(k_Missile, PromptState::None);
}

void CKHkVarnithGameChar::ClearPrompts()
{
    for (u32 i = 0; i < k_PromptCount; ++i)
    {
        m_aPrompts[i].m_eState = PromptState::None;
        HideSign(m_aPrompts[i]);
        if (m_apPromptNodes[i])
            m_apPromptNodes[i]->SetHidden(true);
    }
    if (m_eShot == Shot::Prompt)
        SetRaceState(Shot::Race);
    SetRaceSoundPlaying(k_WhipWhirls, false);
    SetRaceSoundPlaying(k_MissileFalls, false);
    m_fBasketAlpha = m_fWantedBasketAlpha = 0.0f;
}

// --- Signs

// One that no other prompt shows.
u8 CKHkVarnithGameChar::DrawSign() const
{
    std::array<u8, 4> aui8Free = {};
    u32 ui32Count = 0;
    for (u8 sign = 1; sign <= aui8Free.size(); ++sign)
        if (std::ranges::find(m_aPrompts, sign, &FlyingPrompt::m_ui8Sign) == m_aPrompts.end())
            aui8Free[ui32Count++] = sign;
    return aui8Free[u32(RandInt()) * ui32Count / (k_i32RandMax + 1)];
}

// Over the cart of each who may catch it, and beside what flies.
void CKHkVarnithGameChar::ShowSign(u32 a_ui32Prompt)
{
    constexpr f32 k_fHeight = 4.0f, k_fBeside = 1.7f; // below the gauges
    FlyingPrompt& rPrompt = m_aPrompts[a_ui32Prompt];
    const bool bWaits = std::ranges::any_of(
        m_aPrompts, [&](const FlyingPrompt& a_rOther)
        { return a_rOther.m_eState == PromptState::Flies && a_rOther.m_fTime > rPrompt.m_fTime; }); // its place
    const f32 thing = GetPromptPosition(a_ui32Prompt).x;
    for (u32 player = 0; player < (m_Heroes.AreForTwo() ? 2u : 1u); ++player)
    {
        CKInputIconFxData* pData = m_apIcons[4 * player + rPrompt.m_ui8Sign - 1];
        if (!pData || !Pages().m_pSrvFx)
            continue;
        pData->m_ui32Player = player;
        CKInputIconNodeFx*& rpIcon = rPrompt.m_apIcons[player];
        if (!rpIcon)
            rpIcon = Pages().m_pSrvFx->Take<CKInputIconNodeFx>(pData, this);
        if (!rpIcon)
            continue;
        const f32 cart = m_apChariots[player]->GetCartPoint().x, aside = cart - thing;
        const f32 x = std::abs(aside) < k_fBeside ? thing + std::copysign(k_fBeside, aside) : cart;
        rpIcon->SetPositionWithOffset({x, m_vStart.y + k_fHeight, m_vStart.z});
        rpIcon->SetHidden(bWaits);
    }
}

void CKHkVarnithGameChar::HideSign(FlyingPrompt& a_rPrompt)
{
    for (CKInputIconNodeFx*& rpIcon : a_rPrompt.m_apIcons)
        if (CKInputIconNodeFx* pIcon = std::exchange(rpIcon, nullptr))
            pIcon->ReleaseAndStop(this);
    a_rPrompt.m_ui8Sign = 0;
}

bool CKHkVarnithGameChar::CheckPromptPress(std::span<const bool> a_abSigns, u32& a_rui32Prompt) const
{
    for (u32 i = 0; i < k_PromptCount; ++i)
        if (m_aPrompts[i].m_eState == PromptState::Flies && m_aPrompts[i].m_ui8Sign > 0 &&
            a_abSigns[m_aPrompts[i].m_ui8Sign - 1u])
        {
            a_rui32Prompt = i;
            return true;
        }
    return false;
}

bool CKHkVarnithGameChar::FindFlyingPrompt(f32 a_fDelay, u32& a_rui32Prompt) const
{
    for (u32 i = 0; i < k_PromptCount; ++i)
        if (m_aPrompts[i].m_eState == PromptState::Flies && (a_fDelay == 0.0f || m_aPrompts[i].m_fTime > a_fDelay))
        {
            a_rui32Prompt = i;
            return true;
        }
    return false;
}

// --- Places and looks

CKVector3 CKHkVarnithGameChar::GetPromptPosition(u32 a_ui32Prompt) const
{
    const CNode* pNode = m_apPromptNodes[a_ui32Prompt];
    return pNode ? pNode->GetPosition() : m_vStart;
}

void CKHkVarnithGameChar::SetPromptMatrix(u32 a_ui32Prompt, const CKMatrix& a_rMatrix)
{
    CNode* pNode = m_apPromptNodes[a_ui32Prompt];
    if (!pNode)
        return;
    pNode->SetModellingMatrix(a_rMatrix);
    pNode->UpdateWorldMatrix();
}

bool CKHkVarnithGameChar::GetCatchPoint(CKVector3& a_rvPoint) const
{
    return m_pCatchPoint && m_pCatchPoint->GetWorldPosition(a_rvPoint);
}

void CKHkVarnithGameChar::StretchLash(const CKVector3& a_vFrom, f32 a_fShare)
{
    constexpr f32 k_fShortest = 0.01f;
    constexpr CKVector3 k_vHint = {0, 0, 1};
    CNode* pNode = m_apPromptNodes[k_Whip];
    if (!pNode)
        return;
    const CKVector3 vFar = m_aPrompts[k_Whip].m_vPoint;
    CKVector3 vWay = vFar - a_vFrom;
    const f32 distance = NormalizeVector3(vWay);
    pNode->ResetMatrix();
    pNode->SetPosition(MixVector3(vFar, a_vFrom, a_fShare));
    if (distance > 0.0f && pNode->AlignUpAxisWithRight(vWay, k_vHint))
        pNode->ScaleLocalXYZ(1.0f, std::max(a_fShare * distance / std::max(m_fLashLength, k_fShortest), k_fShortest),
                             1.0f);
}

void CKHkVarnithGameChar::EmitChips()
{
    const CKVector3 vSpread = {m_fChipSpread, m_fChipSpread, m_fChipSpread};
    for (u32 i = 0; m_pChips && i < m_ui8ChipCount; ++i)
        m_pChips->StartBurst(RandAround(GetPromptPosition(k_Basket), vSpread));
}

u8 CKHkVarnithGameChar::PickPromptClip(u32 a_ui32Prompt) const
{
    enum Clip : u8
    {
        k_Held,
        k_InAir,
        k_Used,
        k_Ends
    };
    constexpr std::array<u8, 6> k_aui8WhipClips = {k_InAir, k_InAir, k_Held, k_Used, k_Ends, k_InAir};
    const FlyingPrompt& rPrompt = m_aPrompts[a_ui32Prompt];
    if (a_ui32Prompt == k_Whip)
        return k_aui8WhipClips[u8(rPrompt.m_eState)];
    if (rPrompt.m_eState == PromptState::Caught)
        return rPrompt.m_ui8Clip;
    return rPrompt.m_eState == PromptState::Flies ? 0 : 1;
}

void CKHkVarnithGameChar::AnimatePrompts(f32 a_fSeconds)
{
    constexpr f32 k_fFade = 0.1f;
    for (u32 i = 0; i < m_apPromptClips.size(); ++i)
    {
        FlyingPrompt& rPrompt = m_aPrompts[i];
        if (rPrompt.m_eState == PromptState::None)
            continue;
        const u8 ui8Clip = PickPromptClip(i);
        if (ui8Clip != rPrompt.m_ui8Clip || rPrompt.m_Figure.m_pNode != m_apPromptNodes[i])
        {
            rPrompt.m_ui8Clip = ui8Clip;
            rPrompt.m_Figure.m_pNode = m_apPromptNodes[i];
            rPrompt.m_Figure.m_pClips = m_apPromptClips[i];
            rPrompt.m_Figure.Play(ui8Clip, k_fFade);
        }
        else if (rPrompt.m_eState != PromptState::Caught)
            rPrompt.m_Figure.Advance(a_fSeconds);
    }
}
