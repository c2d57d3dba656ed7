#include "mechanisms/CKHkPressionStone.h"

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "core/CKApproach.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "core/CKYellowPages.h"
#include "enemies/CKGrpEnemyBase.h"
#include "enemies/CKHkEnemyBase.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "mechanisms/CKGrpMecaBase.h"
#include "render/CNode.h"
#include "world/CCollisionMeshBase.h"
#include "world/CKSrvPathFinding.h"

#include <algorithm>

// Who stands on it, and what becomes of it.

void CKHkPressionStone::Update(const CKTimer& a_rTimer)
{
    if (!m_pNode || std::exchange(m_bBeginsToFeel, false))
        return;
    const f32 seconds = a_rTimer.FrameTime();
    FindPresserHero();
    if (UpdateLook(seconds))
        return;
    const bool bStaysDown = m_bPressed && (m_bLocked || (m_bHeldDown && !(m_ui32Flags & k_SpringsBack)));
    if (!bStaysDown)
    {
        m_pPresserEnemy = FindPresserEnemy();
        m_pPresserMeca = FindPresserMeca();
        m_pLastMeca = m_pPresserMeca ? m_pPresserMeca : m_pLastMeca;
        const bool bSinks = m_bLocked || (m_bHeldDown && !m_bPressed);
        bSinks || m_pPresserHero || m_pPresserEnemy || m_pPresserMeca ? Sink(seconds) : Rise(seconds);
    }
    UpdateBlocking();
}

void CKHkPressionStone::Sink(f32 a_fSeconds)
{
    if (m_fDepth != m_fPressedDepth)
    {
        m_fDepth = MoveTowards(m_fDepth, m_fPressedDepth, a_fSeconds * m_fPressSpeed);
        PlaceButton();
    }
    if (m_fDepth == m_fPressedDepth)
        OnDown();
}

void CKHkPressionStone::OnDown()
{
    m_bHeldDown = true;
    if (!std::exchange(m_bPressed, true))
    {
        m_bReleaseTold = m_bLeftTold = false;
        if (CKSound* pSound = GetListItem(m_pSounds, 0))
            pSound->Play();
        if (m_ui32Flags & k_HandsControlOver)
            HandControlOver();
        m_PressedEvents.Send(this);
    }
    if (m_ui32Flags & k_HoldsFollower)
        HoldFollower();
    TellWhoPresses();
}

void CKHkPressionStone::HandControlOver()
{
    CKGrpHeroBase* pHeroes = CKGrpHeroBase::Get();
    if (!m_pPresserHero || !m_pPresserHero->IsControlled() || !pHeroes)
        return;
    const u8 from = m_pPresserHero->GetHeroIndex();
    const u8 to = pHeroes->CanSwitchToHero(m_ui8HandoverSlot) ? m_ui8HandoverSlot : pHeroes->FindNextHero(from);
    if (to != from && pHeroes->GetHero(to))
        pHeroes->SwitchControl(from, to);
}

void CKHkPressionStone::HoldFollower()
{
    if (!m_pPresserHero || m_pPresserHero->IsControlled() || m_pPresserHero->GetOwner() == this || m_pHolder ||
        !m_bBlockingWanted)
        return;
    if (m_pPresserHero->AttachToOwner(*this, CKHeroAccess::k_AttachIdle))
        Park(*m_pPresserHero);
}

void CKHkPressionStone::Park(CKHeroAccess& a_rFollower)
{
    a_rFollower.SetPlacementOwnerDriven(false);
    a_rFollower.SetMovementOwnerDriven(false);
    a_rFollower.SetTurningLocked(true);
    a_rFollower.SetFollowerHold(true);
}

void CKHkPressionStone::TellWhoPresses()
{
    const Presser ePresser = m_pPresserHero    ? Presser::Hero
                             : m_pPresserEnemy ? Presser::Enemy
                             : m_pPresserMeca  ? Presser::Thing
                                               : m_ePresser;
    if (std::exchange(m_ePresser, ePresser) == ePresser)
        return;
    if (ePresser != Presser::Hero)
        return (ePresser == Presser::Enemy ? m_EnemyEvents : m_MecaEvents).Send(this);
    if (m_ui32Flags & k_StopsHero && m_pPresserHero->GetOwner() != this &&
        m_pPresserHero->AttachToOwner(*this, CKHeroAccess::k_AttachIdle))
    {
        m_pPresserHero->SetMovementOwnerDriven(true);
        m_pPresserHero->SetOwnerSpeed(0.0f);
        m_pPresserHero->SetWantedSpeed(0.0f);
        m_pPresserHero->DetachFromOwner();
    }
    m_HeroEvents.Send(this);
}

// Whoever has jumped up from it hasn't left it yet.
void CKHkPressionStone::Rise(f32 a_fSeconds)
{
    if (IsLastThingThere())
        return;
    const bool bThingLeft = std::exchange(m_pLastMeca, nullptr) != nullptr;
    if (!std::exchange(m_bReleaseTold, true))
        m_ReleasedEvents.Send(this);
    if (!m_bLeftTold && (bThingLeft || (m_pLastHero && m_pLastHero->GetGroundObject() != m_apKeyObjects[0])))
    {
        m_bLeftTold = true;
        m_LeftEvents.Send(this);
    }
    m_ePresser = Presser::None;
    m_bPressed = m_bHeldDown = false;
    if (m_fDepth == 0.0f)
        return;
    m_fDepth = MoveTowards(m_fDepth, 0.0f, a_fSeconds * m_fRiseSpeed);
    PlaceButton();
}

// --- Heroes

bool CKHkPressionStone::MayPress(const CKHeroAccess& a_rHero) const
{
    return m_ui32Flags & k_FeelsHeroes && m_ui16HeroMask >> a_rHero.GetHeroIndex() & 1;
}

bool CKHkPressionStone::StandsOnIt(const CKHeroAccess& a_rHero) const
{
    constexpr f32 k_fModelIsElsewhere = 0.32f, k_fNear = 0.5f;
    if (!MayPress(a_rHero) || a_rHero.IsSuspended())
        return false;
    // What moves his model may have taken it to the stone, while he himself still counts as being where he was.
    if (a_rHero.IsAnimationOwnerDriven() && a_rHero.m_pNode &&
        !IsWithinDistance(a_rHero.GetPosition(), a_rHero.m_pNode->GetWorldPosition(), k_fModelIsElsewhere))
        return IsWithinDistance(a_rHero.m_pNode->GetWorldPosition(), m_pNode->GetWorldPosition(), k_fNear);
    return m_apKeyObjects[0] && a_rHero.GetStandingObject() == m_apKeyObjects[0];
}

void CKHkPressionStone::FindPresserHero()
{
    if (m_pPresserHero && m_pPresserHero->IsControlled() && m_pPresserHero->GetOwner() == this)
        m_pPresserHero->DetachFromOwner(); // somebody has switched to him
    if (m_pPresserHero && StandsOnIt(*m_pPresserHero))
    {
        m_pLastHero = m_pPresserHero;
        return;
    }
    OnHeroLeaves();
    const CKGrpHeroBase* pHeroes = CKGrpHeroBase::Get();
    if (!pHeroes)
        return;
    const auto heroes = pHeroes->GetAllHeroes();
    const auto found = std::find_if(heroes.rbegin(), heroes.rend(),
                                    [this](const CKHeroAccess* a_pHero) { return StandsOnIt(*a_pHero); });
    if (found == heroes.rend())
        m_bIgnoresHeroes = false;
    else if (!m_bIgnoresHeroes)
        m_pLastHero = m_pPresserHero = *found;
}

void CKHkPressionStone::OnHeroLeaves()
{
    CKHeroAccess* pHero = std::exchange(m_pPresserHero, nullptr);
    if (pHero && pHero->GetOwner() == this)
        pHero->DetachFromOwner();
}

// --- Others

const CKBaseObject* CKHkPressionStone::FindPresserEnemy() const
{
    const CKGrpEnemyBase* pEnemies = m_ui32Flags & k_FeelsEnemies ? CKGrpEnemyBase::Get() : nullptr;
    if (!m_apKeyObjects[0] || !pEnemies)
        return nullptr;
    for (const CKHkEnemyBase* pEnemy : pEnemies->GetActiveEnemies())
        if (pEnemy->m_pSquad && pEnemy->GetGround() == m_apKeyObjects[0])
            return pEnemy;
    return nullptr;
}

bool CKHkPressionStone::IsThingNear(const CKHkMecaBase& a_rThing) const
{
    return a_rThing.m_pNode &&
           IsWithinDistance(a_rThing.m_pNode->GetWorldPosition(), m_pNode->GetWorldPosition(), m_fMecaRadius);
}

const CKHkMecaBase* CKHkPressionStone::FindPresserMeca() const
{
    const bool bNeedsKey = m_ui32Flags & k_NeedsKey;
    const CKGrpMecaBase* pGroup = m_ui32Flags & k_FeelsThings ? CKGrpMecaBase::Get() : nullptr;
    if (!pGroup || (bNeedsKey && !m_apKeyObjects[0]))
        return nullptr;
    const auto presses = [&](const CKHkMecaBase* a_pMeca)
    {
        return a_pMeca != this && (!bNeedsKey || a_pMeca->GetKey() == m_apKeyObjects[0]) &&
               (m_fMecaRadius == 0.0f || IsThingNear(*a_pMeca));
    };
    const auto found = std::ranges::find_if(pGroup->m_apActiveMecas, presses);
    return found != pGroup->m_apActiveMecas.end() ? *found : nullptr;
}

// What is lifted a little, or pushed to its rim, keeps it down.
bool CKHkPressionStone::IsLastThingThere() const
{
    const CKGrpMecaBase* pGroup = m_pLastMeca ? CKGrpMecaBase::Get() : nullptr;
    return pGroup && std::ranges::count(pGroup->m_apActiveMecas, m_pLastMeca) != 0 && IsThingNear(*m_pLastMeca);
}

// --- Followers go round it, unless they are to stand on it.

void CKHkPressionStone::UpdateBlocking()
{
    constexpr f32 k_fShare = 0.75f, k_fMoved = 0.01f;
    const bool bFollowerOnIt = m_pPresserHero && !m_pPresserHero->IsControlled();
    const bool bIsUp = m_ui32Flags & k_SpringsBack || !m_bPressed;
    const bool bBlocks =
        m_ui32Flags & k_BlocksCells && m_bBlockingWanted && m_pNode && (m_pHolder || (bIsUp && !bFollowerOnIt));
    const CKVector3 vPlace = m_pNode ? m_pNode->GetWorldPosition() : m_vBlockedPos;
    CKSrvPathFinding& rGraph = *Pages().m_pSrvPathFinding;
    if (m_bCellsBlocked && (!bBlocks || !IsWithinDistance(vPlace, m_vBlockedPos, k_fMoved)))
    {
        rGraph.BlockPathAreaAt(m_vBlockedPos, k_fShare * m_fBlockSize, false);
        m_bCellsBlocked = false;
    }
    if (!bBlocks || m_bCellsBlocked)
        return;
    m_vBlockedPos = vPlace;
    m_bCellsBlocked = true;
    rGraph.BlockPathAreaAt(m_vBlockedPos, k_fShare * m_fBlockSize, true);
}
