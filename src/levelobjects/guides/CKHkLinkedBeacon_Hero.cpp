// A beacon takes a hero, brings him there and lets him go.

#include "audio/CKSoundList.h"
#include "camera/CKCameraSector.h"
#include "camera/CKSrvCamera.h"
#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "fx/CKSrvFx.h"
#include "fx/signs/CKInputIconFx.h"
#include "hero/CKHeroAccess.h"
#include "levelobjects/guides/CKHkLinkedBeacon.h"
#include "levelobjects/guides/CKLinkedBeaconSeq.h"
#include "mechanisms/CKGrpMecaBase.h"
#include "mechanisms/HeldHeroes.h"
#include "render/CNode.h"
#include "script/speech/CKSekensLauncherCpnt.h"
#include "world/CKSrvPathFinding.h"

static constexpr u32 k_ui32ArrivalSound = 0;

bool CKHkLinkedBeacon::Engage()
{
    CKHeroAccess* pHero = GetHero();
    if (!m_bArmed || m_bEngaged || !pHero || !Serves(*pHero) || !IsInView() || !OutranksOthers())
        return false;
    if (Has(k_LeadsHim))
    {
        if (IsA<CKHkLinkedBeacon>(pHero->GetOwner()) || !pHero->AttachToOwner(*this, CKHeroAccess::k_AttachUnlessBusy))
            return false;
        pHero->SetMovementOwnerDriven(true);
    }
    m_bEngaged = true;
    m_bEngagesNext = m_bMayEnter = m_bCountedOver = false;
    m_bArrived = !Has(k_LeadsHim);
    m_i32Queued = k_i32None;
    m_fStayTime = 0.0f;
    if (m_pCameraSector)
        m_pCameraSector->SetActive(true);
    m_EngageEvents.Send(this);
    StartSequence(m_bArrived ? 0 : k_i32First);
    if (!m_bArrived)
        SetOff();
    return true;
}

bool CKHkLinkedBeacon::IsInView() const
{
    constexpr f32 k_fBody = 1.0f;
    return !Has(k_OnlyInView) ||
           Pages().m_pSrvCamera->TestSphereInFrustum({m_vPosition, k_fBody}) != CKSrvCamera::k_Outside;
}

bool CKHkLinkedBeacon::OutranksOthers()
{
    const CKGrpMecaBase* pMecas = CKGrpMecaBase::Get();
    if (m_ui8Priority == 0 || !pMecas)
        return true;
    const auto engaged = [this](CKHkMecaBase* a_pMeca)
    {
        auto* pBeacon = CastTo<CKHkLinkedBeacon>(a_pMeca);
        return pBeacon && pBeacon != this && pBeacon->m_bEngaged ? pBeacon : nullptr;
    };
    for (CKHkMecaBase* pMeca : pMecas->m_apActiveMecas)
        if (const CKHkLinkedBeacon* pOther = engaged(pMeca); pOther && pOther->m_ui8Priority > m_ui8Priority)
            return false;
    for (CKHkMecaBase* pMeca : pMecas->m_apActiveMecas)
        if (CKHkLinkedBeacon* pOther = engaged(pMeca);
            pOther && pOther->m_ui8Priority != 0 && pOther->m_ui8Priority < m_ui8Priority)
            pOther->Release();
    return true;
}

void CKHkLinkedBeacon::TakeOver()
{
    const CKHeroAccess* pHero = GetHero();
    if (m_bEngaged || !m_bArmed || !pHero)
        return;
    if (auto* pOther = CastTo<CKHkLinkedBeacon>(pHero->GetOwner()))
    {
        m_bEngagesNext = true; // if he has to finish his line there
        pOther->Release();
    }
    Engage();
}

void CKHkLinkedBeacon::Leave(HandOn a_eHandOn)
{
    m_eHandOn = a_eHandOn;
    Release();
}

void CKHkLinkedBeacon::Release()
{
    constexpr u32 k_ui32Speech = 0;
    if (m_bEngaged)
    {
        m_bLeaving = m_pSpeech && !m_pSpeech->IsSekensIdle(k_ui32Speech) && !m_pSpeech->IsSekensDone(k_ui32Speech);
        if (m_bLeaving)
            return m_pSpeech->StopSekens(k_ui32Speech, false);
        LetGo();
        m_bArmed = m_bArmed && !Has(k_Once);
        m_ReleaseEvents.Send(this);
    }
    const HandOn eHandOn = std::exchange(m_eHandOn, HandOn::None);
    if (eHandOn != HandOn::None)
        HandHimOn(eHandOn == HandOn::Next ? &CKHkLinkedBeacon::m_pNextBeacon : &CKHkLinkedBeacon::m_pPrevBeacon);
}

void CKHkLinkedBeacon::GiveUp()
{
    m_AbortEvents.Send(this);
    ReleaseAtOnce();
}

void CKHkLinkedBeacon::ReleaseAtOnce()
{
    m_eHandOn = HandOn::None;
    StopSpeech();
    Release();
}

void CKHkLinkedBeacon::LetGo()
{
    if (!m_bEngaged)
        return;
    m_bEngaged = m_bArrived = m_bLeaving = m_bEngagesNext = false;
    StopSpeech();
    if (CKHeroAccess* pHero = GetHero())
        LetHeroGo(*pHero, *this);
    if (m_pCameraSector)
        m_pCameraSector->SetActive(false);
    StopListSound(m_pSounds, k_ui32ArrivalSound);
    ShowIcon(false);
}

void CKHkLinkedBeacon::Disarm()
{
    if (m_bEngaged)
    {
        m_AbortEvents.Send(this);
        Release();
    }
    m_bArmed = false;
}

// --- His way there

void CKHkLinkedBeacon::SetOff()
{
    const CKHeroAccess& rHero = *GetHero();
    m_fNearest = DistanceVector3(rHero.GetPosition(), m_vPosition);
    m_fNearestTime = 0.0f;
    m_bTurns = false;
    if (IsWithinDistanceXZ(rHero.GetPosition(), m_vPosition, m_fArrivalRadius))
        return Arrive();
    m_bTurns = ActsOnHisWay() && Has(k_TurnsFirst) && GetClipTime() > 0.0f;
    if (!m_bTurns)
        return StartMove();
    if (m_pFirstSequence->m_ui8Mode == CKLinkedBeaconSeq::k_TurnToPath)
        m_ui8Path = Pages().m_pSrvPathFinding->StartSearch(rHero.GetPathCell(), {m_vPosition}, rHero.GetPathAgent());
}

// Where he turns before he sets off.
CKVector3 CKHkLinkedBeacon::FindWay() const
{
    const CKVector3 vHero = GetHero()->GetPosition();
    CKVector3 vGoal = m_vPosition;
    if (m_pFirstSequence->m_ui8Mode == CKLinkedBeaconSeq::k_TurnToLookPoint)
        vGoal = m_vLookPoint;
    else if (m_pFirstSequence->m_ui8Mode == CKLinkedBeaconSeq::k_TurnToPath)
        Pages().m_pSrvPathFinding->NextWaypoint(m_ui8Path, vGoal, vHero);
    return vGoal - vHero;
}

bool CKHkLinkedBeacon::GoesStraight() const
{
    return (m_ui8MoveKind == k_Straight || m_ui8MoveKind == k_StraightThroughWalls) && m_fMoveSpeed > 0.0f;
}

void CKHkLinkedBeacon::StartMove()
{
    CKHeroAccess& rHero = *GetHero();
    if (m_ui8MoveKind == k_Placed)
        rHero.PlaceAt(m_vPosition, m_vDirection);
    else if (GoesStraight())
        rHero.StartOwnerMoveToPoint(m_vPosition, m_fMoveSpeed, m_ui8MoveKind == k_StraightThroughWalls);
    else
        rHero.StartOwnerPathMove(m_vPosition, m_vDirection, 0.0f, m_ui8MoveKind == k_WalksFacing);
}

void CKHkLinkedBeacon::MoveOn()
{
    constexpr f32 k_fLongest = 20.0f, k_fNearer = 0.5f;
    CKHeroAccess& rHero = *GetHero();
    if (const f32 distance = DistanceVector3(rHero.GetPosition(), m_vPosition); distance < m_fNearest - k_fNearer)
    {
        m_fNearest = distance;
        m_fNearestTime = m_fStayTime;
    }
    if (m_fStayTime - m_fNearestTime > k_fLongest) // something bars his way
        return GiveUp();
    if (m_bTurns && (!ActsOnHisWay() || m_bSequenceOver || m_i32Step != 0)) // he has set off, or does something else
    {
        m_bTurns = false;
        StartMove();
    }
    if (m_bTurns)
    {
        rHero.SetWantedSpeed(0.0f);
        return rHero.SetWantedDirection(FindWay());
    }
    const bool bThere =
        m_ui8MoveKind == k_Placed || (GoesStraight() ? rHero.UpdateOwnerMoveToPoint() : rHero.UpdateOwnerPathMove());
    if (bThere || IsWithinDistanceXZ(rHero.GetPosition(), m_vPosition, m_fArrivalRadius))
        Arrive();
}

void CKHkLinkedBeacon::Arrive()
{
    CKHeroAccess& rHero = *GetHero();
    m_bArrived = true;
    rHero.SetWantedSpeed(0.0f);
    rHero.SetOwnerSpeed(0.0f);
    if (Has(k_StandsFirm))
        rHero.SetStandsFirm(true);
    ShowIcon(true);
    AttachSoundsToNode(m_pSounds, rHero.m_pNode);
    PlayListSound(m_pSounds, k_ui32ArrivalSound);
    m_ArriveEvents.Send(this);
}

void CKHkLinkedBeacon::Face()
{
    CKHeroAccess& rHero = *GetHero();
    const CKHeroAccess* pPlayer = Has(k_LooksAtPlayer) && !Has(k_ForPlayers) ? FindNearestPlayer() : nullptr;
    const CKVector3 vWay = FlattenXZ(pPlayer ? pPlayer->GetPosition() - rHero.GetPosition() : m_vDirection);
    if (vWay != CKVector3())
        rHero.SetWantedDirection(vWay);
}

void CKHkLinkedBeacon::ShowIcon(bool a_bOn)
{
    if (!a_bOn)
    {
        if (CKInputIconNodeFx* pIcon = std::exchange(m_pIcon, nullptr))
            pIcon->ReleaseAndStop(this);
        return;
    }
    const CKHeroAccess& rHero = *GetHero();
    if (!m_pIcon && Pages().m_pSrvFx)
        m_pIcon = Pages().m_pSrvFx->Take<CKInputIconNodeFx>(m_pIconData, this);
    if (!m_pIcon)
        return;
    CKMatrix place;
    MakeFrameFromAt(place, m_vDirection, k_vWorldUp);
    SetMatrixPosition(place, m_vPosition);
    if (Has(k_IconFollowsHim) && rHero.m_pNode)
        place = rHero.m_pNode->GetWorldMatrix();
    if (rHero.IsControlled())
        m_pIcon->m_ui32Player = rHero.GetControllingPlayer();
    m_pIcon->PlaceAtMatrix(place);
}
