// What is seen and heard of a cart.

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "contests/CKHkChar.h"
#include "contests/CKHkVarnithGameChar.h"
#include "core/CKApproach.h"
#include "fx/Chance.h"
#include "hero/CKHeroAccess.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/CGeometry.h"
#include "render/CSGHotSpot.h"

#include <algorithm>
#include <cmath>

using Race = CKHkVarnithGameChar;

// By who stands on it.
void CKHkChar::ChooseModel(u8 a_ui8Hero)
{
    constexpr std::array<u8, 12> k_aui8Models = {5, 1, 2, 1, 5, 1, 3, 0, 1, 4, 5, 5};
    m_pModel = &m_aModels[k_aui8Models[a_ui8Hero % k_aui8Models.size()]];
    const auto showCart = [](const Model& a_rModel, bool a_bOn)
    {
        for (CNode* pNode : {a_rModel.m_pCart, a_rModel.m_apWheels[0], a_rModel.m_apWheels[1]})
            if (pNode)
                pNode->SetHidden(!a_bOn);
    };
    for (const Model& rModel : m_aModels)
        showCart(rModel, false);
    showCart(*m_pModel, true);
    const auto hang = [](CSGHotSpot* a_pSpot, CNode* a_pNode)
    {
        if (a_pSpot && a_pNode)
            a_pSpot->AttachNode(*a_pNode);
    };
    for (const u32 side : {0, 1})
    {
        hang(m_pModel->m_apHubs[side], m_pModel->m_apWheels[side]);
        hang(m_pModel->m_apLamps[side], m_apSceneNodes[k_FirstLight + side]);
    }
    const auto take = [&](CKContestFigure& a_rFigure, CNode* a_pNode)
    {
        a_rFigure = {};
        a_rFigure.m_pNode = a_pNode;
        a_rFigure.m_pClips = m_apClips[a_ui8Hero];
    };
    take(m_Cart, m_pModel->m_pFigure);
    take(m_Pole, m_apTeam[0]);
    for (u32 i = 0; i < m_aPonies.size(); ++i)
        take(m_aPonies[i], m_apTeam[i + 1]);
}

// --- Clips

u8 CKHkChar::PickClip() const
{
    constexpr f32 k_fSteers = 0.2f;
    switch (m_eState)
    {
    case State::Waits:
        return m_pRace->IsRolling() || m_bFinished ? k_Steer : k_Stand;
    case State::Jumps:
    case State::Vaults:
        return k_Jump;
    case State::IsBumped:
        return k_Bumped;
    case State::Attacks:
        return k_Attack;
    case State::Recovers:
        return k_Recover;
    case State::Wrecked:
        return k_ThrownOff;
    case State::Drives:
        break;
    }
    const f32 steering = m_Input.m_fSteering;
    return std::abs(steering) < k_fSteers ? k_Steer : steering > 0.0f ? k_LeanLeft : k_LeanRight;
}

u8 CKHkChar::PickDriverClip() const
{
    if (IsVaulting() && m_pRace->IsInSecondCounterShot())
        return k_Attack;
    switch (m_eDriver)
    {
    case Driver::Whips:
        return k_Whip;
    case Driver::Lashes:
        return k_Lash;
    case Driver::IsLashed:
        return k_Whipped;
    case Driver::Rides:
        break;
    }
    return PickClip();
}

// No two ponies gallop in step, and none staggers like another.
void CKHkChar::Animate(f32 a_fSeconds)
{
    constexpr f32 k_fFade = 0.1f, k_fApart = 0.1f, k_fLatestStagger = 0.2f;
    const u8 ui8Clip = PickClip(), ui8DriverClip = PickDriverClip();
    const auto staysAtEnd = [](u8 a_ui8Clip)
    { return a_ui8Clip == k_Jump || a_ui8Clip == k_Bumped || a_ui8Clip == k_Recover || a_ui8Clip >= k_Lash; };
    const bool bNew = m_ui8Clip != ui8Clip;
    m_ui8Clip = ui8Clip;
    const u32 cart = u32(Column::Cart) * k_ClipCount + ui8Clip, pony = u32(Column::Ponies) * k_ClipCount + ui8Clip;
    for (CKContestFigure* pFigure : {&m_Cart, &m_Pole})
        if (bNew)
            pFigure->Play(cart, k_fFade);
        else
            pFigure->Advance(a_fSeconds, staysAtEnd(ui8Clip));
    for (u32 i = 0; i < m_aPonies.size(); ++i)
    {
        if (bNew)
            m_aPonies[i].Play(pony, k_fFade);
        const f32 begins = ui8Clip == k_Bumped ? k_fLatestStagger * RandFraction() : k_fApart * f32(i);
        m_aPonies[i].Advance(bNew ? begins : a_fSeconds, staysAtEnd(ui8Clip));
    }
    CKContestHeroes& rHeroes = m_pRace->GetHeroes();
    if (m_ui8DriverClip != ui8DriverClip || (bNew && ui8DriverClip == ui8Clip))
        rHeroes.Play(m_ui8Player, ui8DriverClip, k_fFade);
    else
        rHeroes.Advance(m_ui8Player, a_fSeconds, staysAtEnd(ui8DriverClip));
    m_ui8DriverClip = ui8DriverClip;
    if (!bNew && (m_eState == State::IsBumped || m_eState == State::Recovers) && m_Cart.IsClipOver())
        Enter(State::Drives);
}

// --- Places

void CKHkChar::PlaceAll(f32 a_fSeconds)
{
    constexpr f32 k_fYaw = 1.5f, k_fTilt = 9.0f; // degrees for each metre a second; after a bump
    constexpr f32 k_fLean = 0.25f;               // for each degree of its way over the other one
    constexpr CKVector3 k_vAhead = {0, 0, 1}, k_vAcross = {1, 0, 0};
    if (CNode* pCart = m_pModel->m_pCart)
    {
        pCart->ResetMatrix();
        pCart->SetPosition(m_vCart);
        if (IsVaulting())
            pCart->RotateInPlace(k_vAhead, m_fVaultSide * k_fLean * m_fVault);
        else
        {
            pCart->RotateAboutPoint(k_vWorldUp, Confine(m_fCartSpeed * k_fYaw, -m_fMostYaw, m_fMostYaw),
                                    m_vCart + k_vWorldUp * m_fPivotHeight);
            if (m_eState == State::IsBumped)
                pCart->RotateInPlace(k_vAhead, m_fBumpSide * k_fTilt * std::max(1.0f - 2.0f * m_fSinceBump, 0.0f));
        }
        pCart->UpdateWorldMatrix();
    }
    for (u32 i = 0; i < m_apTeam.size(); ++i)
        if (CAnimatedNode* pNode = m_apTeam[i])
            pNode->SetPosition(m_vPoint + m_avTeam[i]);
    if (m_pRace->IsRolling())
        m_fWheels = std::fmod(m_fWheels + a_fSeconds * m_fWheelSpeed * 60.0f, 360.0f);
    for (CNode* pWheel : m_pModel->m_apWheels)
        if (pWheel)
            pWheel->SetRotation(k_vAcross, m_fWheels);
    for (const u32 light : {0, 1})
        if (CNode* pLight = m_apSceneNodes[k_FirstLight + light])
            pLight->SetHidden(!IsWrecked());
    PlaceDriver();
    StretchStraps();
    ShowGlow(a_fSeconds);
    for (const u32 sound : {k_Hooves, k_Scrape, k_Wheels})
        if (CKSound* pSound = GetListItem(m_pSounds, sound))
            pSound->SetPosition(sound == k_Hooves ? m_vPoint : m_vCart);
}

// On the platform; he turns to the one whom he whips.
void CKHkChar::PlaceDriver() const
{
    CKMatrix place;
    SetMatrixPosition(place, m_vCart);
    if (m_pModel->m_pFigure)
        m_pModel->m_pFigure->UpdateWorldMatrix();
    if (m_pModel->m_pPlatform)
        m_pModel->m_pPlatform->GetWorldMatrix(place);
    if (IsWhipping())
        RotateMatrixInPlace(place, k_vWorldUp, 90.0f * GetRivalSide());
    m_pRace->GetHeroes().Place(m_ui8Player, place);
}

void CKHkChar::StretchStraps() const
{
    constexpr f32 k_fSlack = 0.95f;
    for (u32 i = 0; i < k_StrapCount; ++i)
    {
        CNode* pStrap = m_apSceneNodes[k_FirstStrap + i];
        CKVector3 vFrom, vTo;
        if (pStrap && m_apSpots[2 * i] && m_apSpots[2 * i + 1] && m_apSpots[2 * i]->GetWorldPosition(vFrom) &&
            m_apSpots[2 * i + 1]->GetWorldPosition(vTo))
            SpanNode(pStrap, vFrom, vTo, i % 3 == 2 ? 1.0f : 1.0f / k_fSlack);
    }
}

// Out from where it was caught, and back into his hand. From then on it goes with that.
void CKHkChar::ShowWhip()
{
    const CKContestHeroes& rHeroes = m_pRace->GetHeroes();
    const CKVector3 vHand = rHeroes.GetAnchor(m_ui8Player, CKHeroAccess::k_ui32GripAnchor);
    const f32 half = 0.5f * m_pRace->m_fLashTime;
    if (m_fWhipTime < 2.0f * half)
        return m_pRace->StretchLash(vHand, 1.0f - std::abs(m_fWhipTime - half) / half);
    if (m_pRace->IsPromptCaught(Race::k_Whip))
    {
        m_pRace->SetPromptState(Race::k_Whip, Race::PromptState::Released);
        m_pRace->SetRaceSoundPlaying(Race::k_WhipWhirls, true);
    }
    CKMatrix hand;
    if (const CSGHotSpot* pHand = rHeroes.Get(m_ui8Player)->GetAnchor(CKHeroAccess::k_ui32GripAnchor);
        pHand && pHand->GetWorldMatrix(hand))
        m_pRace->SetPromptMatrix(Race::k_Whip, hand);
}

// It reddens while he is ready for a jump.
void CKHkChar::ShowGlow(f32 a_fSeconds)
{
    if (m_fGlow == m_fLeastGlow && m_fGlow == m_fShownGlow)
        return;
    m_fGlow = m_fShownGlow = std::max(m_fGlow - a_fSeconds * m_fGlowDecay * 256.0f, m_fLeastGlow);
    const u8 ui8Rest = u8(255.0f - std::clamp(m_fGlow, 0.0f, 255.0f) * 0.6f);
    if (m_pModel->m_pFigure)
        for (CGeometry* pPart = m_pModel->m_pFigure->m_pFirstGeometry; pPart; pPart = pPart->m_pNextGeometry)
            pPart->SetColor({255, ui8Rest, ui8Rest, 255});
}

CKVector3 CKHkChar::GetDriverPoint() const
{
    constexpr u32 k_ui32Hand = 4; // which goes with whoever is thrown off
    return m_pRace->GetHeroes().GetAnchor(m_ui8Player, k_ui32Hand);
}

CKVector3 CKHkChar::GetWheelPoint(f32 a_fSide) const
{
    return m_vCart + CKVector3{a_fSide * 0.5f * m_fLaneWidth, 0.4f, 0};
}

void CKHkChar::PlaySound(Sound a_eSound) const
{
    if (CKSound* pSound = GetListItem(m_pSounds, a_eSound))
        pSound->SetPosition(m_vCart);
    PlayListSound(m_pSounds, a_eSound);
}

void CKHkChar::StopSounds() const
{
    if (m_pSounds)
        for (CKSound* pSound : m_pSounds->m_apSounds)
            if (pSound)
                pSound->Stop(true);
}
