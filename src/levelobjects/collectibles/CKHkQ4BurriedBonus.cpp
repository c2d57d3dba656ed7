#include "levelobjects/collectibles/CKHkQ4BurriedBonus.h"

#include "audio/CKSoundList.h"
#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "core/CKYellowPages.h"
#include "enemies/CKGrpEnemyBase.h"
#include "engine/CKGameManagerBase.h"
#include "engine/CKMessages.h"
#include "fx/Chance.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "levelobjects/CKGrpBonus.h"
#include "levelobjects/CKHkBasicBonus.h"
#include "levelobjects/collectibles/CKBurriedBonusCpnt.h"
#include "levelobjects/collectibles/CKGrpQ4BurriedBonus.h"
#include "render/CKBoundingVolumeBase.h"
#include "render/CNode.h"
#include "world/CCollisionMeshBase.h"
#include "world/CKSrvBeacon.h"
#include "world/CKSrvCollision.h"
#include "world/CKVolumeMask.h"

#include <algorithm>
#include <cmath>

static const CKClassDescriptor<CKHkQ4BurriedBonus> s_Descriptor;

static constexpr f32 k_fBetweenBlows = 0.25f, k_fBetweenHints = 2.0f;

void CKHkQ4BurriedBonus::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pVisual, m_pCollisionMesh, m_pHitVolume, m_pSoundList);
}

CKGrpQ4BurriedBonus* CKHkQ4BurriedBonus::GetSacks() const
{
    return CastTo<CKGrpQ4BurriedBonus>(m_pGroup);
}

void CKHkQ4BurriedBonus::AttachSounds(CNode* a_pNode)
{
    AttachSoundsToNode(m_pSoundList, a_pNode);
    if (m_pVisual && a_pNode)
        a_pNode->AddChild(*m_pVisual);
    if (m_pHitVolume && a_pNode)
        a_pNode->AddChild(*m_pHitVolume);
    if (m_pCollisionMesh)
        m_pCollisionMesh->Follow(a_pNode);
}

// --- It comes and goes with the view

void CKHkQ4BurriedBonus::OnBirth()
{
    const CKGrpQ4BurriedBonus* pSacks = GetSacks();
    const auto spot = Pages().m_pSrvBeacon->FindPlace(m_Beacon);
    m_pKind = pSacks && spot && m_pNode ? pSacks->FindKind(m_Beacon) : nullptr;
    if (!m_pKind)
        return;
    Super::OnBirth();
    m_vSpot = spot->m_vPosition;
    m_fHeightFactor = std::lerp(0.95f, 1.3f, RandFraction());
    m_fHintTimer = k_fBetweenHints * RandFraction();
    m_fHitCooldown = 0.0f;
    m_eStep = Pages().m_pSrvBeacon->GetState(m_Beacon) & CKGrpQ4BurriedBonus::k_Buried ? Step::Buried : Step::Lies;
    m_fTimer = m_pKind->m_fShowTime;
    CKMatrix place;
    MakeFrameFromAt(place, spot->m_vDirection, k_vWorldUp);
    SetMatrixPosition(place, m_vSpot);
    m_pNode->SetModellingMatrix(place);
    if (m_pVisual)
    {
        m_pVisual->ResetMatrix();
        for (const CKVector3& vAxis : {CKVector3{1, 0, 0}, {0, 1, 0}, {0, 0, 1}}) // no two lie alike
            m_pVisual->RotateInPlace(vAxis, 360.0f * RandFraction());
    }
    if (m_pHitVolume)
    {
        m_pHitVolume->m_pOwner = this;
        m_pHitVolume->m_fRadius = std::max(pSacks->m_fBlockSize, 0.001f);
        m_pHitVolume->SetPosition({0.0f, pSacks->m_fBlockSize, 0.0f});
    }
    SetThere(!IsBuried());
}

void CKHkQ4BurriedBonus::OnDeath()
{
    Super::OnDeath();
    if (!m_pKind)
        return;
    SetThere(false);
    StopListSound(m_pSoundList, k_Sinks);
    const bool bTaken = Pages().m_pSrvBeacon->GetState(m_Beacon) & CKGrpQ4BurriedBonus::k_Taken;
    if (m_pKind->m_bBuried && !IsBuried() && !bTaken)
        GetSacks()->OnSunk(m_Beacon, m_vSpot);
    m_pKind = nullptr;
}

void CKHkQ4BurriedBonus::SetThere(bool a_bThere) const
{
    m_pNode->SetHidden(!a_bThere);
    if (m_pCollisionMesh)
        m_pCollisionMesh->SetEnabled(a_bThere);
    if (a_bThere)
        Pages().m_pSrvCollision->EnableTargetVolume(m_pHitVolume);
    else
        Pages().m_pSrvCollision->DisableTargetVolume(m_pHitVolume);
}

void CKHkQ4BurriedBonus::Update(const CKTimer& a_rTimer)
{
    if (!m_pKind)
        return;
    if (IsBuried())
        return WaitBelow(a_rTimer.FrameTime());
    m_fHitCooldown -= a_rTimer.FrameTime();
    if (!FeelBlow() && m_pKind->m_bBuried)
        ComeAndGo(a_rTimer.FrameTime());
}

// --- Down there

void CKHkQ4BurriedBonus::WaitBelow(f32 a_fSeconds)
{
    constexpr f32 k_fEnemyNear = 2.0f;
    const CKGrpQ4BurriedBonus& rSacks = *GetSacks();
    const CKGrpEnemyBase* pEnemies = CKGrpEnemyBase::Get();
    TellOfHeap(a_fSeconds);
    const f32 distance = rSacks.GetDigDistance(m_vSpot);
    if (distance >= rSacks.m_fDigMissRadius)
        return;
    if (distance < rSacks.m_fDigRadius && RandChance(m_pKind->m_fRevealChance) &&
        !(pEnemies && pEnemies->IsMemberNearXZ(m_vSpot, k_fEnemyNear)))
        PopUp();
    else
        rSacks.AddDigMark(m_vSpot);
}

void CKHkQ4BurriedBonus::TellOfHeap(f32 a_fSeconds)
{
    constexpr f32 k_fNear = 4.0f;
    m_fHintTimer -= a_fSeconds;
    if (m_fHintTimer > 0.0f)
        return;
    m_fHintTimer = k_fBetweenHints;
    const auto isNear = [this](const CKHeroAccess* a_pHero)
    { return IsWithinDistance(a_pHero->GetPosition(), m_vSpot, k_fNear); };
    const CKGrpHeroBase* pHeroes = CKGrpHeroBase::Get();
    if (pHeroes && std::ranges::any_of(pHeroes->GetControlledHeroes(), isNear))
        GetSacks()->Speak(CKGrpQ4BurriedBonus::k_NearbySpeech);
}

// --- Up here

void CKHkQ4BurriedBonus::PopUp()
{
    CKGrpQ4BurriedBonus& rSacks = *GetSacks();
    Pages().m_pSrvBeacon->SetState(m_Beacon, 0);
    m_eStep = Step::Rises;
    m_fPopDuration = m_fTimer = std::max(RandAround(rSacks.m_fRevealTime, rSacks.m_fRevealTimeSpread), 0.0f);
    m_fHitCooldown = k_fBetweenBlows; // the dive's own blast doesn't open it
    SetHeight(0.0f);
    SetThere(true);
    PlayListSound(m_pSoundList, k_PopsUp);
    rSacks.OnRevealed(m_vSpot);
}

void CKHkQ4BurriedBonus::SetHeight(f32 a_fTime)
{
    const CKGrpQ4BurriedBonus& rSacks = *GetSacks();
    const f32 height = rSacks.GetPopHeight(a_fTime, m_fPopDuration) * m_fHeightFactor - rSacks.m_fPopHeight;
    m_pNode->SetPosition(m_vSpot + k_vWorldUp * height);
    rSacks.AddDirtRing(m_vSpot);
}

void CKHkQ4BurriedBonus::ComeAndGo(f32 a_fSeconds)
{
    m_fTimer -= a_fSeconds;
    const bool bOver = m_fTimer <= 0.0f;
    if (m_eStep == Step::Rises)
        SetHeight(m_fPopDuration - std::max(m_fTimer, 0.0f));
    else if (m_eStep == Step::Sinks && !bOver)
        SetHeight(m_fTimer);
    if (!bOver)
        return;
    if (m_eStep == Step::Rises)
    {
        m_eStep = Step::Lies;
        m_fTimer = m_pKind->m_fShowTime;
    }
    else if (m_eStep == Step::Lies)
    {
        m_eStep = Step::Sinks;
        m_fTimer = m_fPopDuration;
        StopListSound(m_pSoundList, k_PopsUp);
        PlayListSound(m_pSoundList, k_Sinks);
    }
    else
    {
        m_eStep = Step::Buried;
        SetThere(false);
        StopListSound(m_pSoundList, k_Sinks);
        GetSacks()->OnSunk(m_Beacon, m_vSpot);
    }
}

// As long as the same blow goes on, it counts once. Whoever else strikes it only makes it thud.
bool CKHkQ4BurriedBonus::FeelBlow()
{
    constexpr u16 k_ui16Blow = VolumeMask::k_Touches | VolumeMask::k_Attacks;
    for (const CKContactAccessorBase* pContact : Pages().m_pSrvCollision->GetContacts(m_pHitVolume))
    {
        const CKBoundingVolumeBase& rOther = *pContact->GetOther(m_pHitVolume);
        if (!pContact->IsActive() || (rOther.m_ui16VolumeMask & k_ui16Blow) != k_ui16Blow)
            continue;
        const bool bNew = m_fHitCooldown <= 0.0f;
        m_fHitCooldown = k_fBetweenBlows;
        if (!bNew)
            continue;
        GetSacks()->AddSpark(pContact->GetPoint());
        PlayListSound(m_pSoundList, k_Struck);
        if (const auto* pHero = CastTo<CKHeroAccess>(rOther.m_pOwner))
        {
            Open(*pHero);
            return true;
        }
    }
    return false;
}

void CKHkQ4BurriedBonus::Open(const CKHeroAccess& a_rHero)
{
    CKGrpQ4BurriedBonus& rSacks = *GetSacks();
    SetThere(false); // or bonuses would land on it
    if (rSacks.OnOpened(m_Beacon, m_vSpot, a_rHero))
        PlayListSound(m_pSoundList, k_Trap);
    else
        ThrowBonuses();
    rSacks.ReleaseMember(*this);
}

// They fly out in a ring.
void CKHkQ4BurriedBonus::ThrowBonuses() const
{
    const CKGrpQ4BurriedBonus& rSacks = *GetSacks();
    const auto* pBonuses = CastTo<CKGrpBonus>(Pages().m_pGameManager->m_pBonusGroup);
    if (!pBonuses || m_pKind->m_i32BonusKind < 0)
        return;
    const i32 i32More = std::max(m_pKind->m_ui8MaxBonus - m_pKind->m_ui8MinBonus, 0);
    const i32 i32Count = m_pKind->m_ui8MinBonus + (RandInt() * i32More >> 15);
    for (i32 i = 0; i < i32Count; ++i)
    {
        const f32 angle = k_fTwoPi * f32(i) / f32(i32Count);
        const f32 way = RandAround(rSacks.m_fLaunchSpeed, rSacks.m_fLaunchSpread);
        if (CKHkBasicBonus* pBonus = pBonuses->TakeBonus(u32(m_pKind->m_i32BonusKind), m_vSpot, true))
            pBonus->Launch({std::cos(angle) * way, rSacks.m_fLaunchUp, std::sin(angle) * way});
    }
}
