#include "mechanisms/CKHkEnemyTarget.h"

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "camera/CKCameraBeacon.h"
#include "core/CKAngles.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKShapes.h"
#include "core/CKStateRecord.h"
#include "core/CKTimer.h"
#include "core/CKYellowPages.h"
#include "enemies/CKHkQ4Enemy.h"
#include "engine/CKMessages.h"
#include "events/CKCallbackDescriptor.h"
#include "events/CKDetectorBase.h"
#include "fx/signs/CKCounterFx.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "levelobjects/CKBonusData.h"
#include "levelobjects/CKSrvBonusBase.h"
#include "mechanisms/CKGrpMecaBase.h"
#include "mechanisms/CKHkHeroBall.h"
#include "render/CKBoundingVolumeBase.h"
#include "render/CNode.h"
#include "render/CSGSectorRoot.h"
#include "script/speech/CKSekensLauncherCpnt.h"
#include "world/CKContactAccessorBase.h"
#include "world/CKSrvCollision.h"

#include <algorithm>
#include <cmath>

static const CKClassDescriptor<CKHkEnemyTarget> s_Descriptor;

void CKHkEnemyTarget::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_ui8SpinTurns, m_ui8MaxHitPoints, m_fTestAngle, m_fTestDistance, m_fSpinSpeed, m_pVolume,
                     m_pSounds, m_pFrontNode, m_evHit, m_evHitAfter, m_evDestroyed, m_pCounterFx, m_pCameraBeacon,
                     m_pSekens, m_bStartEnabled, m_pBonusData, m_bBallMode, m_ui8EnemyStateMask);
}

i32 CKHkEnemyTarget::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    switch (a_ui16Message)
    {
    case k_MsgContacts:
        TakeContacts(a_rPayload);
        break;
    case k_MsgGetAimPointCount:
        if (auto* pCount = a_rPayload.GetRecord<CKAimCount>())
            pCount->m_ui8Count = m_ui32Flags & k_CanBeHit ? 1 : 0;
        break;
    case k_MsgGetAimPoint:
        return AnswerAim(a_rPayload);
    case k_MsgKickedAt:
        if (auto* pBall = a_rPayload.GetObject<CKHkHeroBall>(); pBall && m_pNode)
            pBall->SetAimPoint(m_pNode->GetWorldPosition());
        break;
    case k_MsgSetDamage:
        m_ui8HitPoints = u8(std::clamp(m_ui8MaxHitPoints - a_rPayload.GetValue().m_i32, 0, i32(m_ui8MaxHitPoints)));
        break;
    case k_MsgGetDamage:
        if (auto* pDamage = a_rPayload.GetRecord<CKDamageRequest>())
            pDamage->m_ui32Damage = IsBeaten() ? 0 : u32(m_ui8MaxHitPoints - m_ui8HitPoints);
        break;
    case k_MsgSwitchOn:
        SetFlags(k_CanBeHit, true);
        break;
    case k_MsgSwitchOff:
        if (!(m_ui32Flags & k_CanBeHit))
            break;
        SetFlags(k_CanBeHit, false);
        ReleaseCounter();
        SetBeacon(false);
        StopListSound(m_pSounds, 0);
        break;
    case k_MsgMakeWhole:
        SetFlags(k_Beaten, false);
        m_ui8HitPoints = m_ui8MaxHitPoints;
        break;
    case k_MsgShowCounter:
        SetFlags(k_MayShowCounter, true);
        break;
    case k_MsgHideCounter:
        SetFlags(k_MayShowCounter, false);
        ReleaseCounter();
        SetBeacon(false);
        break;
    default:
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    }
    return k_Handled;
}

i32 CKHkEnemyTarget::ApplyState(const CKStateRecord& a_rState)
{
    SetFlags(k_Beaten, a_rState.m_ui32Value == 1);
    return 1;
}

i32 CKHkEnemyTarget::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    if (a_ui32Kind == 0 && a_rDescriptor.m_ui32Number == k_IsBeaten)
        a_rDescriptor.SetBoolCallback<&CKHkEnemyTarget::IsBeaten>();
    else if (a_ui32Kind == 0 && a_rDescriptor.m_ui32Number == k_HitsLeft)
        a_rDescriptor.SetIntCallback<&CKHkEnemyTarget::GetHitsLeft>();
    else
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    return 0;
}

// --- Its level and its sector

void CKHkEnemyTarget::OnLevelStart()
{
    m_ui8HitPoints = m_ui8MaxHitPoints;
    m_fBeaconTimer = 0.0f;
    SetFlags(k_CanBeHit, m_bStartEnabled);
    SetFlags(k_MayShowCounter, true);
    if (!m_pCounterFx)
        return;
    m_pCounterFx->m_fMaximum = m_ui8MaxHitPoints;
    m_pCounterFx->SetValue(m_ui8MaxHitPoints);
}

void CKHkEnemyTarget::OnLevelRestart()
{
    Super::OnLevelRestart();
    m_ui8HitPoints = m_ui8MaxHitPoints;
    if (IsDormant())
        return;
    m_fCounterTimer = m_fBeaconTimer = 0.0f;
    SetBeacon(false);
    m_pLastHitter = nullptr;
    SetUpright();
    SetFlags(k_HitLastFrame | k_AskedByBall, false);
    SetFlags(k_MayShowCounter, true);
}

void CKHkEnemyTarget::Activate()
{
    Super::Activate();
    if (!m_pNode)
        return;
    m_fCounterTimer = 0.0f;
    m_pLastHitter = nullptr;
    m_v3RestAt = m_pNode->m_Frame.m_Modelling.at;
    SetFlags(k_HitLastFrame | k_AskedByBall, false);
    SetFlags(k_MayShowCounter, true);
    SetUpright();
    SetBeacon(false);
    if (m_pVolume)
        m_pNode->AddChildKeepWorld(*m_pVolume);
    EnableVolume();
    if (!m_pFrontNode || !m_pNode->m_pParent)
        return;
    m_pNode->m_pParent->AddChild(*m_pFrontNode);
    m_pFrontNode->SetModellingMatrix(m_pNode->m_Frame.m_Modelling);
}

void CKHkEnemyTarget::Deactivate()
{
    Super::Deactivate();
    SetUpright();
    DisableVolume();
    if (m_pVolume && Pages().m_pGlobalSectorRoot)
        Pages().m_pGlobalSectorRoot->AddChildKeepWorld(*m_pVolume);
    ReleaseCounter();
    SetBeacon(false);
}

void CKHkEnemyTarget::AttachSounds(CNode* a_pNode)
{
    AttachSoundsToNode(m_pSounds, a_pNode);
}

void CKHkEnemyTarget::SetUpright()
{
    m_fSpin = 0.0f;
    if (m_pNode)
        m_pNode->AlignUpAxisWithRight(k_vWorldUp, m_v3RestAt);
}

// --- Who may aim at it, and where

i32 CKHkEnemyTarget::TestPoint(const CKHkBase* a_pAsker, const CKVector3& a_vPosition)
{
    constexpr i32 k_i32Best = 4, k_i32Beaten = 1;
    if (!(m_ui32Flags & k_CanBeHit) || !m_pNode || (m_pDetector && !m_pDetector->HasResult(CKDetectorBase::k_IsInside)))
        return 0;
    const CNode& rFront = m_pFrontNode ? *m_pFrontNode : *m_pNode;
    CKVector3 vWay = FlattenXZ(a_vPosition - m_pNode->GetWorldPosition());
    if (NormalizeVector3(vWay) > m_fTestDistance ||
        DotVector3(vWay, rFront.GetWorldMatrix().at) <= std::cos(m_fTestAngle * 0.5f * k_fDegreesToRadians))
        return 0;
    const auto* pHero = CastTo<const CKHeroAccess>(a_pAsker);
    if (pHero && m_pSekens && ((m_ui32Flags & k_AskedByBall) != 0) == m_bBallMode)
        m_pSekens->PlaySekens(std::min(pHero->GetHeroIndex() + 1u, 2u));
    return IsBeaten() ? k_i32Beaten : k_i32Best;
}

i32 CKHkEnemyTarget::AnswerAim(const CKMessagePayload& a_rPayload)
{
    auto* pAim = a_rPayload.GetRecord<CKAimRequest>();
    if (!pAim || !m_pVolume || !m_pNode)
        return k_BadPayload;
    const auto* pBall = CastTo<CKHkHeroBall>(pAim->m_pAsker);
    pAim->m_vPoint = m_pVolume->GetWorldPosition();
    if (!pBall)
        return k_Handled;
    constexpr f32 k_fBefore = 1.5f; // of its face; the sign lies there
    const CKVector3 vFacing = CrossVector3(m_pNode->GetWorldMatrix().right, k_vWorldUp);
    const CKVector3 vBall = GetLevelWay(m_pNode->GetWorldPosition(), pBall->GetPosition());
    pAim->m_vPoint += vFacing * (k_fBefore * DotVector3(vFacing, vBall));
    SetFlags(k_AskedByBall, true);
    const i32 answer = TestPoint(pBall->GetController(), pBall->GetPosition());
    SetFlags(k_AskedByBall, false);
    return answer == 0 ? k_Refused : k_Handled;
}

bool CKHkEnemyTarget::GetAimPoint(CKMatrix& a_rMatrix)
{
    constexpr f32 k_fBefore = 0.5f, k_fSize = 1.3f;
    if (!m_pNode)
        return false;
    a_rMatrix.right = m_pNode->GetWorldMatrix().right;
    a_rMatrix.up = k_vWorldUp;
    a_rMatrix.at = CrossVector3(a_rMatrix.right, k_vWorldUp);
    a_rMatrix.position = m_pNode->GetWorldPosition() + a_rMatrix.at * k_fBefore;
    ScaleMatrixAxes(a_rMatrix, k_fSize);
    return true;
}

// --- Hits

void CKHkEnemyTarget::EnableVolume()
{
    Pages().m_pSrvCollision->EnableTargetVolume(m_pVolume);
}

void CKHkEnemyTarget::DisableVolume()
{
    Pages().m_pSrvCollision->DisableTargetVolume(m_pVolume);
}

void CKHkEnemyTarget::TakeContacts(const CKMessagePayload& a_rPayload)
{
    const auto* pContacts = a_rPayload.GetRecord<CKContactList>();
    if (!pContacts || !m_pVolume)
        return;
    for (const CKContactAccessorBase* pContact : *pContacts)
    {
        auto* pBall = pContact->IsActive() ? CastTo<CKHkHeroBall>(pContact->GetOther(m_pVolume)->m_pOwner) : nullptr;
        if (!pBall || !pBall->IsInPlay())
            continue;
        if (!m_bBallMode)
        {
            pBall->Pop();
            continue;
        }
        Hit(*pBall);
        pBall->SetHidden(true);
    }
}

bool CKHkEnemyTarget::Counts(const CKBaseObject& a_rHitter) const
{
    if (const auto* pEnemy = CastTo<const CKHkQ4Enemy>(&a_rHitter))
        return m_ui8EnemyStateMask >> std::min(pEnemy->m_ui32LightState, 7u) & 1;
    return m_bBallMode;
}

void CKHkEnemyTarget::Hit(CKBaseObject& a_rHitter)
{
    constexpr f32 k_fHeardWell = 40.0f, k_fHeard = 80.0f;
    if (!(m_ui32Flags & k_CanBeHit) || (m_bBallMode && IsA<CKHkQ4Enemy>(&a_rHitter)))
        return;
    SetFlags(k_HitLastFrame, false);
    if (m_pLastHitter == &a_rHitter)
        return;
    m_pLastHitter = &a_rHitter;
    if (const f32 whole = f32(m_ui8SpinTurns) * k_fTwoPi; whole > 0.0f)
        m_fSpin = std::fmod(m_fSpin, whole) + whole;
    if (CKSound* pSound = GetListItem(m_pSounds, 0))
    {
        pSound->SetMaxDistance(k_fHeard);
        pSound->SetMinDistance(k_fHeardWell);
        pSound->Play();
    }
    const bool bCounts = Counts(a_rHitter);
    if (!(m_ui32Flags & k_Beaten))
    {
        m_evHit.Send(this);
        if (bCounts && m_ui8HitPoints != 0)
            LoseHitPoint();
    }
    else if (bCounts)
    {
        m_evHitAfter.Send(this);
        ThrowBonuses();
    }
}

void CKHkEnemyTarget::LoseHitPoint()
{
    constexpr f32 k_fCounterStays = 2.5f;
    if (m_pSekens)
        m_pSekens->PlaySekens(0);
    if (--m_ui8HitPoints != 0)
        return;
    SetFlags(k_Beaten, true);
    SetBeacon(false);
    m_fCounterTimer = k_fCounterStays;
    m_evDestroyed.Send(this);
}

void CKHkEnemyTarget::ThrowBonuses()
{
    if (!m_pBonusData || !Pages().m_pSrvBonusBase)
        return;
    CKVector3 vFront = FlattenXZ((m_pFrontNode ? m_pFrontNode : m_pNode)->GetWorldMatrix().at);
    NormalizeVector3(vFront);
    const CKVector3 vStart = m_pNode->GetWorldPosition() + vFront;
    Pages().m_pSrvBonusBase->SpawnBonuses(*m_pBonusData, vStart, vFront, vStart + vFront * 3.0f);
}

// --- Frame by frame

void CKHkEnemyTarget::Update(const CKTimer& a_rTimer)
{
    if (!m_pNode || !a_rTimer.IsRunning())
        return;
    const f32 seconds = a_rTimer.FrameTime();
    if (!(m_ui32Flags & k_CanBeHit))
    {
        if (m_fSpin > 0.0f)
            SetUpright();
        return;
    }
    UpdateBeacon(seconds);
    UpdateCounter(seconds);
    if (m_fSpin > 0.0f)
        Spin(seconds);
    ForgetHitter();
}

void CKHkEnemyTarget::SetBeacon(bool a_bOn)
{
    if (m_pCameraBeacon)
        m_pCameraBeacon->SetActive(a_bOn);
}

bool CKHkEnemyTarget::IsPlayedWith() const
{
    if (!m_bBallMode)
        return CKGrpHeroBase::Get() && CKGrpHeroBase::Get()->IsAnyHeroCarrying();
    const CKGrpMecaBase* pMecas = CKGrpMecaBase::Get();
    return pMecas && std::ranges::any_of(pMecas->m_apActiveMecas,
                                         [](CKHkMecaBase* a_pMeca)
                                         {
                                             const auto* pBall = CastTo<CKHkHeroBall>(a_pMeca);
                                             return pBall && pBall->IsDribbled();
                                         });
}

void CKHkEnemyTarget::UpdateBeacon(f32 a_fSeconds)
{
    constexpr f32 k_fStays = 0.2f;
    if (!m_pCameraBeacon)
        return;
    if (!IsBeaten() && m_ui32Flags & k_MayShowCounter && IsPlayedWith())
    {
        m_fBeaconTimer = k_fStays;
        SetBeacon(true);
    }
    else if (m_fBeaconTimer > 0.0f && (m_fBeaconTimer -= a_fSeconds) <= 0.0f)
        SetBeacon(false);
}

void CKHkEnemyTarget::ReleaseCounter()
{
    if (m_pCounterFx)
        m_pCounterFx->ReleaseNode();
}

void CKHkEnemyTarget::UpdateCounter(f32 a_fSeconds)
{
    constexpr f32 k_fAbove = 1.5f, k_fBefore = 1.5f;
    if (m_fCounterTimer > 0.0f && (m_fCounterTimer -= a_fSeconds) <= 0.0f)
        ReleaseCounter();
    if (m_pDetector)
        m_pDetector->Evaluate();
    const bool bAlone = m_pDetector && !m_pDetector->HasResult(CKDetectorBase::k_IsInside);
    if (bAlone && m_ui8HitPoints != 0)
        m_ui8HitPoints = m_ui8MaxHitPoints;
    if (!m_pCounterFx)
        return;
    if (bAlone)
        ReleaseCounter();
    else if (!IsBeaten() && m_ui32Flags & k_MayShowCounter)
        m_pCounterFx->AcquireNode();
    m_pCounterFx->SetValue(f32(IsBeaten() ? m_ui8MaxHitPoints : m_ui8MaxHitPoints - m_ui8HitPoints));
    const CNode& rFront = m_pFrontNode ? *m_pFrontNode : *m_pNode;
    m_pCounterFx->m_vPosition =
        m_pNode->GetWorldPosition() + k_vWorldUp * k_fAbove + rFront.GetWorldMatrix().at * k_fBefore;
}

// Head over heels, slower and slower.
void CKHkEnemyTarget::Spin(f32 a_fSeconds)
{
    constexpr f32 k_fSlowest = 0.1f;
    const f32 share = m_fSpin / (f32(std::max<u8>(m_ui8SpinTurns, 1)) * k_fTwoPi);
    const f32 step = a_fSeconds * m_fSpinSpeed * std::max(share, k_fSlowest);
    m_pNode->RotateInPlace(m_pNode->GetWorldMatrix().right, step * k_fRadiansToDegrees);
    m_fSpin -= step;
    if (m_fSpin <= 0.0f || step <= 0.0f)
        SetUpright();
}

// Who still touches it is heard in every frame, and counts once.
void CKHkEnemyTarget::ForgetHitter()
{
    if (!m_pLastHitter)
        return;
    if (m_ui32Flags & k_HitLastFrame)
        m_pLastHitter = nullptr;
    SetFlags(k_HitLastFrame, m_pLastHitter);
}
