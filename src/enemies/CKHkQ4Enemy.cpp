#include "enemies/CKHkQ4Enemy.h"

#include "camera/CKCameraBeacon.h"
#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "core/CKUtils.h"
#include "core/CKYellowPages.h"
#include "enemies/CKGrpFightZone.h"
#include "enemies/CKGrpQ4Enemy.h"
#include "engine/CKMessages.h"
#include "hero/CKHeroAccess.h"
#include "levelobjects/projectiles/CKProjectileAccessor.h"
#include "render/CCloneManager.h"
#include "render/CKBoundingVolumeBase.h"
#include "render/CKGraphic.h"
#include "render/CNode.h"
#include "render/CRenderer.h"
#include "render/TextureIo.h"
#include "render/curves/CKQuakeCpntUpdater.h"
#include "world/CKSrvPathFinding.h"

#include <algorithm>

static const CKClassDescriptor<CKHkQ4Enemy> s_Descriptor;

// All of them can do that.
static constexpr u8 k_ui8Jumps =
    CKPFPassability::k_Jump | CKPFPassability::k_DoubleJump | CKPFPassability::k_TripleJump | CKPFPassability::k_Drop;

CKHkQ4Enemy::CKHkQ4Enemy() : m_States(*this, GetStates()) {}

void CKHkQ4Enemy::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pQuake, m_pBeacon, m_Formation, m_pTintTexture, m_pDeathLauncher);
}

void CKHkQ4Enemy::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    if (m_pTintTexture)
        Pages().m_pGraphic->m_pRenderer->m_pCloneManager->ResetInstanceValues(m_pTintTexture.Get());
}

// What is switched off with its sector may be gone when he asks for it.
void CKHkQ4Enemy::OnSectorUnloaded(u32 a_ui32Sector)
{
    Super::OnSectorUnloaded(a_ui32Sector);
    if (a_ui32Sector == 0)
        return;
    const auto isThere = [=](const CKBaseObject* a_pObject)
    {
        const auto* pObject = CastTo<CKSectorObjectBase>(a_pObject);
        return !pObject || pObject->m_ui32Sector != a_ui32Sector;
    };
    if (!isThere(m_pThrowTarget))
        m_pThrowTarget = nullptr;
    if (!isThere(m_pLastAttacker))
        m_pLastAttacker = nullptr;
    m_Attackers.Clear();
}

// --- From the pool, and back

void CKHkQ4Enemy::ResetDefaults()
{
    Super::ResetDefaults();
    m_Run = {};
    m_Run.m_vSlotPosition = m_vPosition;
    m_Attackers.Clear();
    m_pHolder = m_pThrower = m_pTargetHero = nullptr;
    m_pThrowTarget = m_pLastAttacker = nullptr;
    m_Formation.m_bTakesNoSlot = false;
    CKPFPassability& rAgent = m_PathFinding.m_Passability;
    rAgent.SetMoves(rAgent.GetMoves() | k_ui8Jumps);
}

void CKHkQ4Enemy::Spawn()
{
    constexpr u32 k_ui32Base = u32(k_Asleep) | k_Released | k_OutOfPlay | k_DeathHandled | k_Fell | k_OffGraph;
    Super::Spawn();
    m_ui32Flags &= k_ui32Base;
    const CKQ4EnemyCpnt& rTuning = GetTuning();
    if (m_ui8Type != k_Thrower && rTuning.m_ui32Variant == (IsBarrel() ? 0u : 1u))
        m_ui32Flags |= k_Armoured;
    m_ui32HitPoints = rTuning.m_ui32HitPoints;
    m_ui32GuardPoints = rTuning.m_ui32GuardPoints;
    m_Run.m_fVoicePitch = rTuning.m_fLowestPitch + (rTuning.m_fHighestPitch - rTuning.m_fLowestPitch) * RandFraction();
    m_Run.m_fDecisionTimer = rTuning.m_fDecisionPeriod * RandFraction();
    SetLightState();
    SelectAnimationBases();
    SetupTypeVisuals();
    PlayAnimation(m_Run.m_ui8MainClips, 0.0f);
    for (const std::size_t group : {k_SolidVolumes, k_BodyVolumes, k_StruckVolumes})
        EnableVolumeGroup(group);
    SetBeaconActive(false);
}

void CKHkQ4Enemy::PlaceAt(const CKVector3& a_vPosition, const CKVector3& a_vDirection, EnemyAppearance a_eHow)
{
    constexpr f32 k_fSpread = 0.1f;
    const auto scatter = [] { return k_fSpread * (2.0f * RandFraction() - 1.0f); };
    CKVector3 vPosition = a_vPosition;
    vPosition.x += scatter();
    vPosition.z += scatter();
    Super::PlaceAt(vPosition, a_vDirection, a_eHow);
    m_Run.m_vSlotPosition = m_Formation.m_vPosition;
    m_Run.m_vSlotDirection = FlattenXZ(m_Formation.m_vDirection);
    m_Run.m_ui32SlotGait = m_Formation.m_ui32Flags & CKFormationRecord::k_ui32GaitBits;
    m_eAppearance = a_eHow;
    m_ui32Flags &= ~k_OffGraph;
    if (a_eHow == EnemyAppearance::WalksIn)
        m_ui32Flags |= k_OffGraph;
    else if (a_eHow != EnemyAppearance::FromAbove)
    {
        StandOnGraph();
        CommitPosition();
    }
    SyncNode();
    for (const CKEnemyVolume& rVolume : m_aVolumes) // or they would still touch somebody where he was last
        if (rVolume.m_pVolume)
            rVolume.m_pVolume->UpdateWorldMatrix();
    m_States.SwitchTo(k_Appear);
}

void CKHkQ4Enemy::Despawn()
{
    ReleaseFromHolder();
    m_States.SwitchTo(k_ui8NoState);
    SetBeaconActive(false);
    if (m_pQuake)
        m_pQuake->Stop();
    for (std::size_t group = 0; group < m_aVolumeGroups.size(); ++group)
        DisableVolumeGroup(group);
    Super::Despawn();
}

// --- What heroes ask

CKHeroAccess* CKHkQ4Enemy::GetStriker() const
{
    const auto* pThrown = CastTo<CKHkQ4Enemy>(m_pLastAttacker);
    if (!pThrown)
        return CastTo<CKHeroAccess>(m_pLastAttacker);
    return pThrown->m_pHolder ? pThrown->m_pHolder : pThrown->m_pThrower;
}

bool CKHkQ4Enemy::IsTargetable() const
{
    const u8 ui8State = GetState();
    const bool bAway = ui8State == k_Appear || (ui8State >= k_Held && ui8State <= k_Removed) || ui8State == k_Fall;
    return !bAway && ui8State < k_StateCount && !(m_ui32Flags & k_OutOfPlay);
}

// Only who is dizzy.
bool CKHkQ4Enemy::CanBeGrabbed() const
{
    return m_Run.m_fStunAccum >= GetTuning().m_fStunThreshold && m_ui8Type != k_Thrower && !m_pHolder &&
           (GetState() == k_HitReact || GetState() == k_Stunned);
}

bool CKHkQ4Enemy::IsGuarding() const
{
    const u32 ui32Variant = GetTuning().m_ui32Variant;
    const bool bArmoured = m_ui32Flags & k_Armoured;
    switch (m_ui8Type)
    {
    case k_Rake:
    case k_Giant:
        if (ui32Variant != 1 || !bArmoured)
            return false;
        break;
    case k_Barrel:
    case k_LargeBarrel:
        if (ui32Variant == 0 && !bArmoured)
            return false;
        break;
    default:
        if (IsApproaching())
            return true;
        break;
    }
    const u8 ui8Code = m_Run.m_Move.m_ui8Code;
    const bool bWalks = ui8Code == CKMoveState::k_Walks || ui8Code == CKMoveState::k_Runs;
    return !bWalks && (GetState() == k_Move || GetState() == k_Guard);
}

f32 CKHkQ4Enemy::GetCollisionRadius() const
{
    const auto aBody = GetVolumeGroup(k_BodyVolumes);
    return !aBody.empty() && aBody.front().m_pVolume ? aBody.front().m_pVolume->m_fRadius : 0.0f;
}

i32 CKHkQ4Enemy::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    switch (a_ui16Message)
    {
    case k_MsgGetTargetPoint:
        if (auto* pAim = a_rPayload.GetRecord<CKAimRequest>())
        {
            pAim->m_vPoint = m_vPosition + k_vWorldUp;
            return k_Handled;
        }
        return k_BadPayload;
    case k_MsgCanBeTargeted:
        if (!a_rPayload.GetRecord<CKAimCount>())
            return k_BadPayload;
        return IsTargetable() ? k_Handled : k_Refused;
    case k_MsgGetHit:
        if (auto* pHit = a_rPayload.GetRecord<CKHitQuery>())
            return DescribeOwnBlow(*pHit) ? k_Handled : k_NotHandled;
        return k_BadPayload;
    case k_MsgDescribeHit: // whoever is swung strikes like the hero who swings him
        if (auto* pHit = a_rPayload.GetRecord<CKHitRecord>(); pHit && m_pHolder)
        {
            m_pHolder->DescribeAttack(*pHit);
            return k_Handled;
        }
        return k_NotHandled;
    case k_MsgSendGroupEvent:
        if (const CKGrpQ4Enemy* pGroup = CKGrpQ4Enemy::Get())
            pGroup->SendZoneEvent(CKGrpQ4Enemy::k_EnemyEvent);
        return k_Handled;
    default:
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    }
}

bool CKHkQ4Enemy::DescribeOwnBlow(CKHitQuery& a_rHit) const
{
    a_rHit.m_vSource = m_vPosition;
    const CKGrpEnemyBase* pGroup = CKGrpEnemyBase::Get();
    // What he has thrown strikes as it was meant, whatever he is doing by now.
    const u32 thrown = a_rHit.m_pVolume && a_rHit.m_pVolume->IsPooledVolume() ? a_rHit.m_pVolume->m_ui32Runtime : 0;
    if (thrown == 0 && GetState() == k_LetGo)
    {
        const auto& [speed, brake, up] = GetTuning().m_afReleasedHit;
        a_rHit.m_fSpeed = speed;
        a_rHit.m_fVerticalSpeed = up;
        a_rHit.m_fBrakeFactor = brake;
        return true;
    }
    const CKEnemyAttackEntry* pAttack = GetAttack();
    const i32 hit = thrown != 0 ? i32(thrown) - 1 : pAttack ? pAttack->m_i32HitDefinition : -1;
    const CKEnemyHitDefinition* pHit = pGroup ? pGroup->GetHitDefinition(hit) : nullptr;
    if (pHit)
        pHit->Describe(a_rHit);
    return pHit != nullptr;
}

// --- What his group asks

void CKHkQ4Enemy::SetLightState()
{
    static constexpr CKColour k_aLamps[] = {
        {180, 18, 0, 255}, {0, 120, 255, 255}, {1, 151, 7, 255}, {255, 250, 0, 255}, {85, 90, 71, 255}};
    const CKGrpQ4Enemy* pGroup = CKGrpQ4Enemy::Get();
    const CKQ4FightZoneCpnt* pRules = pGroup ? pGroup->GetZone() : nullptr;
    const bool bLit = pRules && (pRules->m_ui32Kind == CKQ4FightZoneCpnt::k_MusicZone ||
                                 (pRules->m_ui32Kind == CKQ4FightZoneCpnt::k_LightZone && pRules->m_bLightStates));
    m_ui32LightState = bLit && m_ui8Type != k_Thrower ? pGroup->ChooseLightState(*this) : k_ui32NoLight;
    if (m_ui32LightState > k_ui32NoLight)
        m_ui32LightState = k_ui32NoLight;
    if (m_pTintTexture && m_ui8Type != k_Thrower)
        Pages().m_pGraphic->m_pRenderer->m_pCloneManager->SetInstanceValue(GetModel(), m_pTintTexture.Get(),
                                                                           k_aLamps[m_ui32LightState]);
}

void CKHkQ4Enemy::SetBeaconActive(bool a_bOn)
{
    if (m_pBeacon)
        m_pBeacon->SetActive(a_bOn);
}

void CKHkQ4Enemy::UpdateBeaconForLightState(u32 a_ui32LightState)
{
    if (m_ui32LightState == k_ui32NoLight)
        return;
    const u8 ui8State = GetState();
    const bool bBusy = ui8State == k_HitReact || (ui8State >= k_Held && ui8State <= k_Removed);
    if (m_ui32LightState == a_ui32LightState)
        SetBeaconActive(!bBusy);
    else if (!IsEngaged())
        SetBeaconActive(false);
}

const CKQ4EnemyCpnt& CKHkQ4Enemy::GetTuning() const
{
    static const CKQ4EnemyCpnt s_Usual; // for who has none
    return m_pTuning ? *m_pTuning : s_Usual;
}
