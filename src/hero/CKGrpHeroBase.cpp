#include "hero/CKGrpHeroBase.h"

#include "camera/CKSrvCamera.h"
#include "core/CKClass.h"
#include "core/CKYellowPages.h"
#include "enemies/CKGrpEnemyBase.h"
#include "engine/CKGameManagerBase.h"
#include "engine/CKUpdateOrder.h"
#include "hero/CKHkHeroBase.h"
#include "render/CNode.h"

#include <algorithm>
#include <limits>

CKGrpHeroBase::CKGrpHeroBase()
{
    m_ui32Priority = k_GroupHeroes;
}

CKGrpHeroBase* CKGrpHeroBase::Get()
{
    const CKGameManagerBase* pGame = Pages().m_pGameManager;
    return CastTo<CKGrpHeroBase>(pGame ? pGame->m_pHeroGroup : nullptr);
}

void CKGrpHeroBase::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_ui8Mode);
    a_rIo.Counted<u8>(m_apHeroes);
    a_rIo.Fields(m_pLinkRef);
    for (std::vector<CNode*>* pNodes : {&m_apHeroNodes, &m_apDetectNodesB, &m_apDetectNodesC})
    {
        if (!a_rIo.IsReading())
            pNodes->resize(m_apHeroes.size());
        a_rIo.Elements(*pNodes, m_apHeroes.size());
    }
    a_rIo.Fields(m_aEventLists, m_pPromptObject);
    a_rIo.Fields(m_fSwitchDelay, m_fPlayersReach, m_fCameraCutDistance, m_fCameraBlendTime, m_fFormationRadiusLevel,
                 m_fSlotKeepBias, m_fMaxPointHeightDiff, m_fMaxPointDistance, m_fAutoFocusDistance, m_fAutoFocusHeight,
                 m_fAutoFocusDelay, m_fSwitchRepeatDelay);
    a_rIo.Fields(m_ui16AutoFocusAngle, m_ui16FormationAngle, m_ui16PlacementExcludeMask, m_ui8PointsPerHero);
}

void CKGrpHeroBase::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    if (a_eContext != CKLoadContext::Level)
        return;
    const u32 slots = GetHeroSlotCount(); // whatever the file has
    m_apHeroes.resize(slots);
    for (u32 i = 0; i < slots; ++i)
        if (m_apHeroes[i] && (m_apHeroes[i]->m_ui8HeroIndex != i || m_apHeroes[i]->m_pHeroGroup != this))
            m_apHeroes[i] = nullptr;
    for (std::vector<CNode*>* pNodes : {&m_apHeroNodes, &m_apDetectNodesB, &m_apDetectNodesC})
        pNodes->resize(slots);
    for (std::vector<CKHeroAccess*>* pHeroes : {&m_apControlledHeroes, &m_apOtherHeroes, &m_apAllHeroes})
        pHeroes->reserve(slots);
    m_Formation.Init(slots, m_ui8PointsPerHero);
}

void CKGrpHeroBase::Unload()
{
    Super::Unload();
    for (std::vector<CKHeroAccess*>* pHeroes : {&m_apControlledHeroes, &m_apOtherHeroes, &m_apAllHeroes})
        pHeroes->clear();
    m_apHeroes.clear();
}

void CKGrpHeroBase::OnLevelStart()
{
    OnLevelRestart();
}

void CKGrpHeroBase::OnLevelRestart()
{
    ResetGroup();
    RebuildHeroLists();
}

// Before anybody begins anew, and may lock them again.
void CKGrpHeroBase::OnRestartBegin()
{
    Super::OnRestartBegin();
    m_InputLockers.Clear();
    m_SwitchLockers.Clear();
    m_AutoFocusLockers.Clear();
}

// Zones look before the first update.
void CKGrpHeroBase::PrepareEvent()
{
    Super::PrepareEvent();
    TellZonesRoles();
}

void CKGrpHeroBase::OnSectorUnloaded(u32 a_ui32Sector)
{
    Super::OnSectorUnloaded(a_ui32Sector);
    m_InputLockers.ForgetSector(a_ui32Sector);
    m_SwitchLockers.ForgetSector(a_ui32Sector);
    m_AutoFocusLockers.ForgetSector(a_ui32Sector);
}

void CKGrpHeroBase::ResetGroup()
{
    m_ui32HeroFlags = 0;
    m_ui8LeaderIndex = k_ui8NoSlot;
    m_ui8SwitchFrom = m_ui8SwitchTo = 0;
    m_ui8SelectedControlled = m_ui8SelectedOther = 0;
    m_fSwitchDelayNow = m_fSwitchDelay;
    m_fSwitchStartTime = m_fLastSwitchTime = m_fHeldBackPressTime = k_fNoTime;
    m_fHeldBackTime = 0.0f;
    m_pForcedFocusNode = nullptr;
    m_ui8ActiveEventHero = 0;
    m_ui8SecondEventHero = 1;
    m_fFormationRadius = m_fFormationRadiusLevel;
    m_Formation.Reset();
    m_Pair.Reset();
}

void CKGrpHeroBase::Update(const CKTimer&)
{
    const CKGrpEnemyBase* pEnemies = CKGrpEnemyBase::Get();
    SetFlag(k_EnemiesAlert, pEnemies && pEnemies->IsZoneAlert());
    RebuildHeroLists();
    if (!(m_ui32HeroFlags & k_Started))
        FocusLeader();
    m_Formation.PlaceFollowers(*this);
    UpdateSwitching();
    UpdateSpeechChannels();
    m_ui32HeroFlags = (m_ui32HeroFlags | k_Started) & ~k_HeldInView;
}

// --- Who there is

void CKGrpHeroBase::RebuildHeroLists()
{
    for (std::vector<CKHeroAccess*>* pHeroes : {&m_apControlledHeroes, &m_apOtherHeroes, &m_apAllHeroes})
        pHeroes->clear();
    m_ui32ControlledCount = 0;
    for (CKHkHeroBase* pHero : m_apHeroes)
    {
        if (!pHero)
            continue;
        m_apAllHeroes.push_back(pHero);
        if (!pHero->IsControlled())
            m_apOtherHeroes.push_back(pHero);
        else if (m_ui32ControlledCount++ < k_MostControlled)
            m_apControlledHeroes.push_back(pHero);
    }
    std::ranges::sort(m_apControlledHeroes, {}, &CKHeroAccess::GetControllingPlayer);
    m_ui32HeroFlags |= k_ListsBuilt;
}

CKHeroAccess* CKGrpHeroBase::GetHero(u32 a_ui32Slot) const
{
    return a_ui32Slot < m_apHeroes.size() ? m_apHeroes[a_ui32Slot] : nullptr;
}

const CKHeroAccess* CKGrpHeroBase::FindNearestPlayer(const CKVector3& a_vPoint) const
{
    const CKHeroAccess* pNearest = nullptr;
    f32 nearest = std::numeric_limits<f32>::max();
    for (const CKHeroAccess* pHero : m_apControlledHeroes)
        if (const f32 distance = DistanceVector3(pHero->GetPosition(), a_vPoint);
            distance < nearest && !pHero->IsSuspended())
        {
            nearest = distance;
            pNearest = pHero;
        }
    return pNearest;
}

CKHeroAccess* CKGrpHeroBase::GetLeader() const
{
    return GetHero(m_ui8LeaderIndex);
}

CNode* CKGrpHeroBase::GetLeaderNode() const
{
    return GetHeroNode(m_ui8LeaderIndex);
}

CNode* CKGrpHeroBase::GetHeroNode(u32 a_ui32Slot) const
{
    return a_ui32Slot < m_apHeroNodes.size() ? m_apHeroNodes[a_ui32Slot] : nullptr;
}

bool CKGrpHeroBase::IsAnyHeroCarrying() const
{
    return std::ranges::any_of(m_apHeroes, [](const CKHkHeroBase* pHero)
                               { return pHero && pHero->m_Flags.Has(HeroAction::Carries); });
}

// --- Locks

void CKGrpHeroBase::SetFlag(HeroFlag a_eFlag, bool a_bOn)
{
    m_ui32HeroFlags = a_bOn ? m_ui32HeroFlags | a_eFlag : m_ui32HeroFlags & ~a_eFlag;
}

bool CKGrpHeroBase::IsHeroSwitchLocked() const
{
    return m_ui32HeroFlags & k_SwitchLockedByScript || !m_SwitchLockers.IsEmpty();
}

void CKGrpHeroBase::SetHeroSwitchLocked(CKBaseObject& a_rWho, bool a_bLocked)
{
    if (a_bLocked)
        CancelSwitch();
    m_SwitchLockers.Set(a_rWho, a_bLocked);
}

void CKGrpHeroBase::SetInputLocked(CKBaseObject& a_rWho, bool a_bLocked)
{
    m_InputLockers.Set(a_rWho, a_bLocked);
}

void CKGrpHeroBase::SetAutoFocusDisabled(CKBaseObject& a_rWho, bool a_bDisabled)
{
    m_AutoFocusLockers.Set(a_rWho, a_bDisabled);
}

bool CKGrpHeroBase::IsAutoFocusDisabled() const
{
    return m_ui32HeroFlags & (k_AutoFocusOffByScript | k_AutoFocusOffByRide) || !m_AutoFocusLockers.IsEmpty();
}

void CKGrpHeroBase::SetCameraFocusHero(u8 a_ui8Slot)
{
    m_pForcedFocusNode = GetHeroNode(a_ui8Slot);
}

void CKGrpHeroBase::SendEventList(u32 a_ui32List)
{
    m_aEventLists[a_ui32List].Send(this);
}
