#include "levelobjects/collectibles/CKGrpQ4BurriedBonus.h"

#include "camera/CKCameraBeacon.h"
#include "camera/CKQuakeCameraLauncher.h"
#include "camera/CKSrvCamera.h"
#include "core/CKClass.h"
#include "core/CKClock.h"
#include "core/CKMessage.h"
#include "core/CKShapes.h"
#include "core/CKUtils.h"
#include "core/CKYellowPages.h"
#include "engine/CKLevel.h"
#include "engine/CKSector.h"
#include "fx/CKSrvFx.h"
#include "fx/Chance.h"
#include "fx/effects/CKExplosionFx.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "hero/CKHitRecords.h"
#include "levelobjects/collectibles/CKBurriedBonusCpnt.h"
#include "render/CKBoundingVolumeBase.h"
#include "render/CNode.h"
#include "script/speech/CKSekensLauncherCpnt.h"
#include "world/CKSrvBeacon.h"
#include "world/CKSrvPathFinding.h"
#include "world/CKVolumeMask.h"

#include <algorithm>
#include <cmath>
#include <limits>

static const CKClassDescriptor<CKGrpQ4BurriedBonus> s_Descriptor;

void CKGrpQ4BurriedBonus::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_fPopHeight, m_fDigRadius, m_fDigMissRadius, m_fRevealTime, m_fRevealTimeSpread, m_fBlockSize,
                 m_fLaunchSpeed, m_fLaunchUp, m_fLaunchSpread, m_pBreakFx, m_pSparkFx, m_pDirtFx, m_pDigFx, m_pTrapFx,
                 m_pQuake, m_fQuakeRadius);
    a_rIo.Counted<u32>(m_apKinds);
    a_rIo.Counted<u32>(m_avPopCurve);
    a_rIo.Fields(m_pTrapNode, m_pTrapExplosion, m_pTrapCamera, m_RevealEvents, m_TrapEvents, m_pSekensLauncher);
}

void CKGrpQ4BurriedBonus::Unload()
{
    Super::Unload();
    m_apKinds.clear();
    m_avPopCurve.clear();
}

i32 CKGrpQ4BurriedBonus::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    constexpr f32 k_fThrow = 10.0f;
    if (a_ui16Message != k_MsgGetHit)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    auto* pHit = a_rPayload.GetRecord<CKHitQuery>();
    if (!pHit)
        return k_BadPayload;
    pHit->m_fSpeed = pHit->m_fVerticalSpeed = pHit->m_fBrakeFactor = k_fThrow;
    pHit->m_vSource = pHit->m_pVolume ? pHit->m_pVolume->GetWorldPosition() : CKVector3();
    pHit->m_ui8Damage = 1;
    return k_Handled;
}

// --- Phases

void CKGrpQ4BurriedBonus::OnLevelStart()
{
    Super::OnLevelStart();
    EndTrap();
    m_fDigCooldown = 0.0f;
}

void CKGrpQ4BurriedBonus::OnLevelRestart()
{
    Super::OnLevelRestart();
    EndTrap();
    const CKLevel& rLevel = *Pages().m_pLevel;
    for (const CKSector* p = rLevel.GetNextLoadedSector(nullptr); p; p = rLevel.GetNextLoadedSector(p))
        FillSector(p->m_ui16Index);
}

void CKGrpQ4BurriedBonus::OnLevelStop()
{
    Super::OnLevelStop();
    EndTrap();
}

void CKGrpQ4BurriedBonus::OnSectorLoaded(u32 a_ui32Sector)
{
    Super::OnSectorLoaded(a_ui32Sector);
    FillSector(a_ui32Sector);
    RequestRefresh();
}

void CKGrpQ4BurriedBonus::OnSectorUnloaded(u32 a_ui32Sector)
{
    Super::OnSectorUnloaded(a_ui32Sector);
    EndTrap();
}

void CKGrpQ4BurriedBonus::Update(const CKTimer& a_rTimer)
{
    Super::Update(a_rTimer);
    m_fDigCooldown = std::max(m_fDigCooldown - a_rTimer.FrameTime(), 0.0f);
    FeelDives();
    if (m_Trap)
        MoveTrap(a_rTimer.FrameTime());
}

void CKGrpQ4BurriedBonus::FeelDives()
{
    m_avDigs.clear();
    const CKGrpHeroBase* pHeroes = m_fDigCooldown <= 0.0f ? CKGrpHeroBase::Get() : nullptr;
    if (!pHeroes)
        return;
    for (const CKHeroAccess* pHero : pHeroes->GetControlledHeroes())
        if (pHero->HasDiveLanded())
            m_avDigs.push_back(pHero->GetGroundPosition());
}

f32 CKGrpQ4BurriedBonus::GetDigDistance(const CKVector3& a_vSpot) const
{
    f32 nearest = std::numeric_limits<f32>::max();
    for (const CKVector3& vDig : m_avDigs)
        nearest = std::min(nearest, DistanceVector3(vDig, a_vSpot));
    return nearest;
}

// --- What lies where

const CKBurriedBonusCpnt* CKGrpQ4BurriedBonus::FindKind(const CKBeaconRef& a_rSpot) const
{
    constexpr u32 k_ui32KindBits = 0xF;
    const auto place = Pages().m_pSrvBeacon->FindPlace(a_rSpot);
    return place ? GetListItem(m_apKinds, place->m_ui8Value & k_ui32KindBits) : nullptr;
}

static u32 GetFullState(const CKBurriedBonusCpnt& a_rKind)
{
    return a_rKind.m_bBuried ? u32(CKGrpQ4BurriedBonus::k_Buried) : 0u;
}

void CKGrpQ4BurriedBonus::FillSector(u32 a_ui32Sector) const
{
    CKSrvBeacon& rBeacons = *Pages().m_pSrvBeacon;
    rBeacons.ForBeaconsInSector(k_ui8BeaconKind, a_ui32Sector,
                                [&](const CKBeaconRef& a_rSpot)
                                {
                                    if (const CKBurriedBonusCpnt* pKind = FindKind(a_rSpot))
                                        rBeacons.SetState(a_rSpot, GetFullState(*pKind));
                                });
}

// Whole seconds. Spots have room for about four years of them.
constexpr u32 k_ui32ClockTurn = 100'000'000, k_ui32ClockShift = 2;

static u32 ReadClock()
{
    return u32(Pages().m_pClock->GetTimer().m_afTime[CKTimer::k_GameTime]) % k_ui32ClockTurn;
}

// After a while there is something again.
bool CKGrpQ4BurriedBonus::CanPlaceAt(const CKBeaconRef& a_rBeacon)
{
    constexpr u32 k_ui32Empty = 60;
    CKSrvBeacon& rBeacons = *Pages().m_pSrvBeacon;
    const CKBurriedBonusCpnt* pKind = FindKind(a_rBeacon);
    const u32 ui32State = rBeacons.GetState(a_rBeacon);
    if (!pKind || !(ui32State & k_Taken))
        return pKind;
    if ((ReadClock() + k_ui32ClockTurn - (ui32State >> k_ui32ClockShift)) % k_ui32ClockTurn <= k_ui32Empty)
        return false;
    rBeacons.SetState(a_rBeacon, GetFullState(*pKind));
    RefreshBeacon(a_rBeacon);
    return true;
}

void CKGrpQ4BurriedBonus::RefreshBeacon(const CKBeaconRef& a_rBeacon)
{
    const CKSrvBeacon& rBeacons = *Pages().m_pSrvBeacon;
    if (FindKind(a_rBeacon) && (rBeacons.GetState(a_rBeacon) & (k_Taken | k_Buried)) == 0)
        Pages().m_pSrvPathFinding->BlockPathAreaAt(rBeacons.FindPlace(a_rBeacon)->m_vPosition, m_fBlockSize, true);
}

// Others may stand so near that they share a cell.
void CKGrpQ4BurriedBonus::OpenWay(const CKVector3& a_vSpot, f32 a_fHalfSize)
{
    Pages().m_pSrvPathFinding->BlockPathAreaAt(a_vSpot, a_fHalfSize, false);
    RequestRefresh();
}

void CKGrpQ4BurriedBonus::OnRevealed(const CKVector3& a_vSpot)
{
    Pages().m_pSrvPathFinding->BlockPathAreaAt(a_vSpot, m_fBlockSize, true);
    if (m_pQuake && GetDigDistance(a_vSpot) < m_fQuakeRadius)
        m_pQuake->Launch();
    m_RevealEvents.Send(this);
    Speak(k_RevealSpeech);
}

void CKGrpQ4BurriedBonus::OnSunk(const CKBeaconRef& a_rSpot, const CKVector3& a_vSpot)
{
    Pages().m_pSrvBeacon->SetState(a_rSpot, k_Buried);
    OpenWay(a_vSpot, m_fBlockSize);
}

bool CKGrpQ4BurriedBonus::OnOpened(const CKBeaconRef& a_rSpot, const CKVector3& a_vSpot, const CKHeroAccess& a_rHero)
{
    constexpr f32 k_fPause = 0.2f;
    m_fDigCooldown = k_fPause;
    Pages().m_pSrvBeacon->SetState(a_rSpot, k_Taken | ReadClock() << k_ui32ClockShift);
    OpenWay(a_vSpot, m_fBlockSize);
    Burst(m_pBreakFx, a_vSpot, false);
    Speak(k_OpenedSpeech + a_rHero.GetHeroIndex() % 2);
    const CKBurriedBonusCpnt* pKind = FindKind(a_rSpot);
    return pKind && RandChance(pKind->m_fTrapChance) && StartTrap(a_vSpot, *pKind);
}

// --- The trap. It is seen and heard for a while before it bursts.

f32 CKGrpQ4BurriedBonus::GetTrapReach() const
{
    return std::max(m_pBreakFx ? m_pBreakFx->m_fMaxRadius : 0.0f, m_fBlockSize);
}

bool CKGrpQ4BurriedBonus::StartTrap(const CKVector3& a_vSpot, const CKBurriedBonusCpnt& a_rKind)
{
    constexpr f32 k_fLeastDecel = 1.0f; // or it would never come down
    if (!m_pTrapNode || m_Trap)
        return false;
    m_Trap = {a_vSpot, a_rKind.m_fTrapSpeed, std::max(k_fLeastDecel, a_rKind.m_fTrapDecel), a_rKind.m_fTrapSpin};
    m_pTrapNode->SetPosition(a_vSpot);
    m_pTrapNode->AlignUpAxisWithRight(k_vWorldUp, -Pages().m_pSrvCamera->GetCameraDirection());
    m_pTrapNode->SetHidden(false);
    Pages().m_pSrvPathFinding->BlockPathAreaAt(a_vSpot, GetTrapReach(), true);
    if (m_pTrapCamera && m_pTrapCamera->m_pNode)
    {
        m_pTrapNode->AddChild(*m_pTrapCamera->m_pNode);
        m_pTrapCamera->SetActive(true);
    }
    if (m_pTrapFx)
    {
        m_pTrapNode->AddChild(*m_pTrapFx);
        m_pTrapFx->SetHidden(false);
    }
    m_TrapEvents.Send(this);
    return true;
}

void CKGrpQ4BurriedBonus::MoveTrap(f32 a_fSeconds)
{
    const CKVector3 vStart = m_Trap->m_vStart;
    const f32 climb = (m_Trap->m_fSpeed - 0.5f * m_Trap->m_fDecel * a_fSeconds) * a_fSeconds;
    m_Trap->m_fSpeed -= m_Trap->m_fDecel * a_fSeconds;
    m_pTrapNode->SetPosition(m_pTrapNode->GetPosition() + k_vWorldUp * climb);
    m_pTrapNode->RotateInPlace(k_vWorldUp, m_Trap->m_fSpin * a_fSeconds);
    if (m_pTrapNode->GetPosition().y >= vStart.y)
        return;
    EndTrap();
    Burst(m_pTrapExplosion, vStart, true);
}

void CKGrpQ4BurriedBonus::EndTrap()
{
    if (m_pTrapNode)
        m_pTrapNode->SetHidden(true);
    if (m_pTrapFx)
        m_pTrapFx->SetHidden(true);
    if (m_pTrapCamera)
        m_pTrapCamera->SetActive(false);
    if (m_Trap)
        OpenWay(m_Trap->m_vStart, GetTrapReach());
    m_Trap.reset();
}

// --- What is seen, heard and felt

f32 CKGrpQ4BurriedBonus::GetPopHeight(f32 a_fTime, f32 a_fDuration) const
{
    const f32 share = a_fDuration > 0.0f ? a_fTime / a_fDuration : 1.0f;
    const auto next = std::ranges::find_if(m_avPopCurve, [=](const CKVector2& v) { return v.x >= share; });
    if (m_avPopCurve.empty())
        return m_fPopHeight;
    if (next == m_avPopCurve.end())
        return m_fPopHeight * m_avPopCurve.back().y;
    if (next == m_avPopCurve.begin())
        return next->x == share || m_avPopCurve.size() == 1 ? m_fPopHeight * next->y : 0.0f;
    const CKVector2 &vFrom = *(next - 1), &vTo = *next;
    return m_fPopHeight * std::lerp(vFrom.y, vTo.y, (share - vFrom.x) / (vTo.x - vFrom.x));
}

void CKGrpQ4BurriedBonus::Burst(CKExplosionFxData* a_pBlast, const CKVector3& a_vPlace, bool a_bHurts)
{
    auto* pBurst = Pages().m_pSrvFx->Take<CKExplosionNodeFx>(a_pBlast, this);
    if (!pBurst)
        return;
    pBurst->SetPosition(a_vPlace, this);
    if (a_bHurts)
    {
        pBurst->SetVolumeOwner(this, this);
        pBurst->SetVolumeKind(VolumeKind::k_Thing, this);
        pBurst->SetVolumeMask(VolumeMask::k_HurtsHeroes, this);
    }
    pBurst->Start(this);
    pBurst->Release(this);
}

void CKGrpQ4BurriedBonus::AddSpark(const CKVector3& a_vPoint) const
{
    if (m_pSparkFx)
        m_pSparkFx->AddTrailParticle(a_vPoint);
}

void CKGrpQ4BurriedBonus::AddDirtRing(const CKVector3& a_vSpot) const
{
    constexpr u32 k_ui32Points = 12;
    constexpr f32 k_fWidth = 1.25f, k_fAbove = 0.1f;
    for (u32 i = 0; m_pDirtFx && i < k_ui32Points; ++i)
    {
        const f32 angle = k_fTwoPi * f32(i) / k_ui32Points, radius = m_fBlockSize * k_fWidth;
        m_pDirtFx->AddTrailParticle(a_vSpot + CKVector3{std::cos(angle) * radius, k_fAbove, std::sin(angle) * radius});
    }
}

void CKGrpQ4BurriedBonus::AddDigMark(const CKVector3& a_vSpot) const
{
    if (m_pDigFx)
        m_pDigFx->AddTrailParticle(a_vSpot);
}

void CKGrpQ4BurriedBonus::Speak(u32 a_ui32Speech) const
{
    if (m_pSekensLauncher && !m_pSekensLauncher->IsSekensActive(a_ui32Speech))
        m_pSekensLauncher->PlaySekens(a_ui32Speech);
}
