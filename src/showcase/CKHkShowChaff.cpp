#include "showcase/CKHkShowChaff.h"

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "core/CKAngles.h"
#include "core/CKApproach.h"
#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "core/CKYellowPages.h"
#include "enemies/CKGrpEnemyBase.h"
#include "fx/CKSrvFx.h"
#include "fx/effects/CKExplosionFx.h"
#include "fx/shadow/CKShadowCpnt.h"
#include "fx/shadow/CKSrvShadow.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "hero/CKHitRecords.h"
#include "levelobjects/CKBonusData.h"
#include "levelobjects/CKSrvBonusBase.h"
#include "render/CNode.h"
#include "world/CKSrvCollision.h"

#include <algorithm>
#include <cmath>

static const CKClassDescriptor<CKHkShowChaff> s_Descriptor;

namespace
{
constexpr f32 k_fLeash = 13.0f; // from where he has landed
constexpr std::size_t k_HopSound = 0, k_LeapSound = 1;

// Up and down again, while the share goes from 0 to 1.
constexpr f32 Arc(f32 a_fShare)
{
    return 4.0f * a_fShare * (1.0f - a_fShare);
}
} // namespace

void CKHkShowChaff::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_vLanding, m_pStraw, m_pHat, m_pBurstFx, m_pSounds, m_pLoot, m_pCure, m_CureEvents, m_pShadow);
}

void CKHkShowChaff::OnLevelStart()
{
    Super::OnLevelStart();
    m_ShadowInfo.m_ui8Flags = CKShadowCasterInfo::k_FindGround | CKShadowCasterInfo::k_BelowNode;
    Pages().m_pSrvShadow->AddCaster(m_pShadow, m_pNode, m_ShadowInfo);
}

void CKHkShowChaff::OnLevelRestart()
{
    Super::OnLevelRestart();
    Hide();
}

void CKHkShowChaff::Hide()
{
    m_ePart = Part::Hides;
    m_pBeatenBy = nullptr;
    m_ui32HitPoints = m_ui32Strength;
    m_vPosition = m_vHome;
    m_fHop = m_fDazed = 0.0f;
    Pages().m_pSrvCollision->DisableVolume(m_pBody);
    for (CNode* pNode : {m_pNode, m_pStraw, m_pHat})
        if (pNode)
            pNode->SetHidden(true);
}

void CKHkShowChaff::ComeOut()
{
    if (!IsHiding() || !m_pNode)
        return;
    m_ePart = Part::Leaps;
    m_fTime = 0.0f;
    m_vFacing = GetLevelWay(m_vHome, m_vLanding);
    m_pNode->SetHidden(false);
    Leap();
}

void CKHkShowChaff::Update(const CKTimer& a_rTimer)
{
    m_fTime += a_rTimer.FrameTime();
    if (m_ePart == Part::Leaps)
        return Leap();
    if (m_ePart == Part::FellApart)
        return ShowRemains();
    if (m_ePart == Part::Hides)
        return;
    m_fDazed = std::max(m_fDazed - a_rTimer.FrameTime(), 0.0f);
    if (m_States.m_ui8Current != k_Stands)
    {
        constexpr f32 k_fSinking = 3.0f;
        m_fHop = 0.0f;
        m_fLift = MoveTowards(m_fLift, 0.0f, k_fSinking * a_rTimer.FrameTime());
    }
    Super::Update(a_rTimer);
    if (m_States.m_ui8Current != k_Lies)
        return;
    if (m_ui32HitPoints == 0)
        FallApart();
    else if (!IsWithinDistanceXZ(m_vPosition, m_vLanding, k_fLeash)) // thrown to where nobody gets
    {
        const u32 ui32HitPoints = m_ui32HitPoints;
        OnLevelRestart();
        m_ui32HitPoints = ui32HitPoints;
    }
}

// First his hat is seen over what he hides behind.
void CKHkShowChaff::Leap()
{
    constexpr f32 k_fPeeks = 0.55f, k_fFlies = 0.7f, k_fHeight = 1.9f, k_fCrouch = 1.1f;
    const f32 rises = std::min(m_fTime / k_fPeeks, 1.0f);
    const f32 flies = std::clamp((m_fTime - k_fPeeks) / k_fFlies, 0.0f, 1.0f);
    if (flies > 0.0f && m_vPosition == m_vHome)
        PlaySound(k_LeapSound);
    m_vPosition = MixVector3(m_vHome, m_vLanding, flies);
    m_fLift = k_fHeight * Arc(flies) - k_fCrouch * (1.0f - rises) * (1.0f - rises);
    m_vLean = m_vFacing * (flies > 0.0f ? 0.9f * (flies - 0.45f) : 0.0f);
    PlaceNode();
    if (flies < 1.0f)
        return;
    m_ePart = Part::Fights;
    m_fLift = m_fStateTime = 0.0f;
    m_vLeanSpeed = m_vFacing * 3.0f;
    Pages().m_pSrvCollision->EnableTargetVolume(m_pBody);
    PlaySound(k_HopSound);
}

void CKHkShowChaff::PlaySound(std::size_t a_Index) const
{
    if (CKSound* pSound = GetListItem(m_pSounds, a_Index))
    {
        pSound->SetPosition(m_vPosition);
        pSound->Play();
    }
}

// --- In the fight

// Those whom somebody drives come first.
const CKHeroAccess* CKHkShowChaff::FindFoe() const
{
    constexpr f32 k_fFollowers = 1.7f;
    const auto* pHeroes = CKGrpHeroBase::Get();
    const CKHeroAccess* pBest = nullptr;
    f32 best = k_fLeash * k_fFollowers;
    if (pHeroes)
        for (const CKHeroAccess* pHero : pHeroes->GetAllHeroes())
        {
            const f32 distance =
                DistanceXZ(pHero->GetPosition(), m_vPosition) * (pHero->IsControlled() ? 1.0f : k_fFollowers);
            if (distance < best && IsWithinDistanceXZ(pHero->GetPosition(), m_vLanding, k_fLeash))
            {
                best = distance;
                pBest = pHero;
            }
        }
    return pBest;
}

CKVector3 CKHkShowChaff::GetElbowRoom() const
{
    constexpr f32 k_fRoom = 1.5f;
    CKVector3 vAway;
    for (const CKHkEnemyBase* pOther : CKGrpEnemyBase::Get()->GetActiveEnemies())
        if (const f32 distance = DistanceXZ(pOther->m_vPosition, m_vPosition); pOther != this && distance < k_fRoom)
            vAway += GetLevelWay(pOther->m_vPosition, m_vPosition) * (1.0f - distance / k_fRoom);
    return vAway;
}

// In hops, up to whoever he is after; without anybody, back.
void CKHkShowChaff::Walk(f32 a_fFrameTime)
{
    constexpr f32 k_fHopTime = 0.48f, k_fOnGround = 0.3f, k_fHeight = 0.34f, k_fSpeed = 4.4f, k_fTurn = 6.0f;
    constexpr f32 k_fReach = 1.35f, k_fElbow = 0.3f;
    const CKHeroAccess* pFoe = FindFoe();
    const CKVector3 vGoal = pFoe ? pFoe->GetPosition() : m_vLanding;
    if (!m_bFights)
        m_fStateTime = 0.0f; // he doesn't strike
    if (m_fDazed > 0.0f)
        return;
    TurnTowards(vGoal - m_vPosition, k_fTurn * a_fFrameTime);
    const f32 distance = DistanceXZ(vGoal, m_vPosition);
    if (m_fHop == 0.0f && m_bFights && distance < k_fReach + k_fElbow)
        return;
    m_fHop += a_fFrameTime / k_fHopTime;
    if (m_fHop >= 1.0f)
    {
        m_fHop = m_fLift = 0.0f;
        m_vLeanSpeed += m_vFacing * 1.4f;
        return PlaySound(k_HopSound);
    }
    if (m_fHop < k_fOnGround)
        return;
    m_fLift = k_fHeight * Arc((m_fHop - k_fOnGround) / (1.0f - k_fOnGround));
    if (!m_bFights)
        return;
    const CKVector3 vAhead = distance > k_fReach ? GetLevelWay(m_vPosition, vGoal) : CKVector3();
    m_vVelocity = (vAhead + GetElbowRoom()) * k_fSpeed;
}

void CKHkShowChaff::TakeBlow(const CKHitRecord& a_rHit, const CKVector3& a_vFrom)
{
    constexpr f32 k_fDaze = 0.7f;
    m_fDazed = k_fDaze;
    m_fStateTime = 0.0f; // he has to wind up anew
    m_fHop = m_fLift = 0.0f;
    Super::TakeBlow(a_rHit, a_vFrom);
    if (m_ui32HitPoints > 0)
        return;
    if (!m_pBeatenBy)
        m_pBeatenBy = CastTo<CKHeroAccess>(a_rHit.m_pAttacker);
    if (m_pHolder)
        EnterReleasedState();
}

// --- What is left of him

void CKHkShowChaff::FallApart()
{
    constexpr f32 k_fHurt = 0.75f; // of their hearts
    m_ePart = Part::FellApart;
    m_fTime = 0.0f;
    Pages().m_pSrvCollision->DisableVolume(m_pBody);
    m_pNode->SetHidden(true);
    if (CKSrvFx* pEffects = Pages().m_pSrvFx)
        if (auto* pBurst = pEffects->Take<CKExplosionNodeFx>(m_pBurstFx, this))
        {
            pBurst->SetPosition(m_vPosition + k_vWorldUp * 0.5f, this);
            pBurst->Start(this);
            pBurst->Release(this);
        }
    CKSrvBonusBase* pThrower = Pages().m_pSrvBonusBase;
    if (m_pLoot && pThrower)
        pThrower->SpawnBonusesAt(*m_pLoot, m_vPosition, m_vFacing);
    CKQ4GameManager* pGame = CKQ4GameManager::Get();
    if (pGame && m_pCure && pThrower && pGame->GetHealth() <= k_fHurt * f32(pGame->GetHealthMaximum()))
    {
        pThrower->SpawnBonusesAt(*m_pCure, m_vPosition, m_vFacing);
        m_CureEvents.Send(this);
    }
    if (pGame && m_pBeatenBy)
        pGame->OnEnemyKnockedOut(m_pBeatenBy->GetHeroIndex(), m_vPosition + k_vWorldUp);
    ShowRemains();
}

// The straw spreads, and the hat comes down on it a little later. After a while the wind has them.
void CKHkShowChaff::ShowRemains()
{
    constexpr f32 k_fSpreads = 0.22f, k_fStraw = 0.3f, k_fStart = 0.9f, k_fRise = 4.6f, k_fGravity = 13.0f;
    constexpr f32 k_fGoes = 8.0f, k_fGone = 8.5f;
    if (!m_pStraw || !m_pHat)
        return;
    for (CNode* pNode : {m_pStraw, m_pHat})
        pNode->SetHidden(m_fTime > k_fGone);
    if (m_fTime > k_fGone)
        return;
    CKMatrix place;
    MakeFrameFromAt(place, m_vFacing, k_vWorldUp);
    SetMatrixPosition(place, m_vPosition);
    CKMatrix straw = place;
    const f32 spread = std::min({m_fTime / k_fSpreads, (k_fGone - m_fTime) / (k_fGone - k_fGoes), 1.0f});
    ScaleMatrixAxesXYZ(straw, spread, 0.4f + 0.6f * spread, spread);
    m_pStraw->SetModellingMatrix(straw);

    const f32 height = k_fStart + (k_fRise - 0.5f * k_fGravity * m_fTime) * m_fTime;
    const bool bFlies = height > k_fStraw;
    place.position.y += std::max(height, k_fStraw * spread);
    if (!bFlies)
        ScaleMatrixAxes(place, spread);
    m_pHat->SetModellingMatrix(place);
    if (!bFlies)
        return;
    constexpr f32 k_fTurns = 620.0f; // degrees a second
    m_pHat->RotateInPlace(k_vWorldUp, k_fTurns * m_fTime);
    m_pHat->RotateInPlace(place.right, 25.0f * (height - k_fStraw));
}
