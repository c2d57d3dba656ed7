#include "showcase/CKHkShowCage.h"

#include "camera/CKSrvCamera.h"
#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "core/CKUtils.h"
#include "engine/CKLocText.h"
#include "engine/CKLocTextAccessor.h"
#include "engine/CKMessages.h"
#include "fx/CKSrvFx.h"
#include "fx/effects/CKExplosionFx.h"
#include "game/CKQ4GameManager.h"
#include "game/progress/CKQ4GameBirdZone.h"
#include "game/progress/CKQ4Player.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHeroAccess.h"
#include "render/CKBoundingVolumeBase.h"
#include "render/CNode.h"
#include "script/speech/CKSekens.h"
#include "script/speech/CKSrvSekensor.h"
#include "showcase/CKHkShowLark.h"
#include "world/CKSrvCollision.h"
#include "world/CKVolumeMask.h"

#include <algorithm>
#include <cmath>
#include <numeric>

static const CKClassDescriptor<CKHkShowCage> s_Descriptor;

void CKHkShowCage::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pDoor, m_pBody, m_vFloor, m_pLark, m_pZone, m_ui32Number, m_pBlowFx, m_pPrompt, m_pNews);
}

void CKHkShowCage::OnLevelStart()
{
    if (!m_pNode || !m_pLark)
        return;
    m_Rest = m_pNode->m_Frame.m_Modelling;
    m_fTime = 10.0f * RandFraction(); // no two sway alike
    SetOpen(!IsLarkCaged());
}

i32 CKHkShowCage::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    auto* pRequest = a_ui16Message == k_MsgGetPrompt ? a_rPayload.GetRecord<CKPromptRequest>() : nullptr;
    if (!pRequest || !m_pPrompt)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    pRequest->m_pPrompt = const_cast<CKLocText*>(m_pPrompt->GetText(0));
    return k_Handled;
}

void CKHkShowCage::Update(const CKTimer& a_rTimer)
{
    if (!m_pNode || !m_pLark || !a_rTimer.IsRunning())
        return;
    m_fTime = std::fmod(m_fTime + a_rTimer.FrameTime(), 600.0f);
    m_fOpened += a_rTimer.FrameTime();
    if (m_bOpen == IsLarkCaged()) // a saved game has been loaded
        SetOpen(!m_bOpen);
    if (!m_bOpen)
        OfferItself(a_rTimer.FrameTime());
    if (!m_bOpen)
        FeelBlows();
    Pose();
}

bool CKHkShowCage::IsLarkCaged() const
{
    return m_pZone && m_ui32Number < m_pZone->m_CurrentBirdStates.size() &&
           m_pZone->m_CurrentBirdStates[m_ui32Number] != 0;
}

void CKHkShowCage::SetOpen(bool a_bOpen)
{
    constexpr f32 k_fLongAgo = 60.0f;
    m_bOpen = a_bOpen;
    m_fOpened = k_fLongAgo;
    if (m_bOpen)
        Pages().m_pSrvCollision->DisableTargetVolume(m_pBody);
    else
        Pages().m_pSrvCollision->EnableTargetVolume(m_pBody);
    Pose();
    if (m_bOpen)
        m_pLark->SitOnPerch();
}

void CKHkShowCage::FeelBlows()
{
    for (const CKContactAccessorBase* pContact : Pages().m_pSrvCollision->GetContacts(m_pBody))
        if (const CKBoundingVolumeBase& rOther = *pContact->GetOther(m_pBody);
            pContact->IsActive() && rOther.m_ui16VolumeMask & VolumeMask::k_Attacks)
            return Open(rOther.GetWorldPosition(), pContact->GetPoint());
}

void CKHkShowCage::Open(const CKVector3& a_vFrom, const CKVector3& a_vWhere)
{
    m_bOpen = true;
    m_fOpened = m_fStruck = 0.0f;
    m_vSwingAxis = CrossVector3(k_vWorldUp, FlattenXZ(m_Rest.position - a_vFrom));
    if (NormalizeVector3(m_vSwingAxis) == 0.0f)
        m_vSwingAxis = m_Rest.right;
    Pages().m_pSrvCollision->DisableTargetVolume(m_pBody);
    CKSrvFx* pEffects = Pages().m_pSrvFx;
    if (auto* pBlow = pEffects ? pEffects->Take<CKExplosionNodeFx>(m_pBlowFx, this) : nullptr)
    {
        pBlow->SetPosition(a_vWhere, this);
        pBlow->Start(this);
        pBlow->Release(this);
    }
    m_pLark->LetOut();

    std::vector<u8>& raui8Birds = m_pZone->m_CurrentBirdStates;
    raui8Birds[m_ui32Number] = 0;
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    rGame.OnBirdCageOpened(*m_pZone->GetUid(), std::accumulate(raui8Birds.begin(), raui8Birds.end(), 0u), nullptr);
    constexpr u32 k_ui32Purses = 5; // lie in the straw
    for (u32 i = 0; i < k_ui32Purses; ++i)
        rGame.OnBonusCollected(CKBeaconRef(), nullptr, 0, CKQ4GameManager::k_TenCoins);
    const CKQ4Player::BirdCounts larks = rGame.GetCurrentPlayer()->GetCageBirdCounts();
    if (m_pNews && (2 * larks.m_ui32Freed == larks.m_ui32Total || larks.m_ui32Freed == larks.m_ui32Total))
        Pages().m_pSrvSekensor->RequestPlay(m_pNews);
}

// Whoever stands near enough to be asked needn't aim, and the blow may carry him away.
void CKHkShowCage::OfferItself(f32 a_fFrameTime)
{
    constexpr f32 k_fNear = 2.8f, k_fNearOnLevel = 3.3f, k_fLevel = 1.3f;
    constexpr f32 k_fSwing = 0.15f; // seconds, until a blow lands
    auto* pGame = CKQ4GameManager::Get();
    const CKGrpQ4Hero* pHeroes = pGame ? pGame->GetHeroGroup() : nullptr;
    if (!pHeroes || !m_pPrompt)
        return;
    const CKVector3 vHere = m_pBody->GetWorldPosition();
    const auto apHeroes = pHeroes->GetControlledHeroes();
    for (u32 player = 0; player < apHeroes.size(); ++player)
    {
        const CKVector3 vHero = apHeroes[player]->GetPosition() + k_vWorldUp;
        const bool bOnLevel = std::abs(vHero.y - vHere.y) < k_fLevel; // or he has to get up there first
        if (DistanceVector3(vHero, vHere) >= (bOnLevel ? k_fNearOnLevel : k_fNear))
            continue;
        pGame->ClaimHeroForInteraction(*this, CKHeroAccess::k_AttachIdle, player);
        if (m_fStruck == 0.0f && apHeroes[player]->IsHitPressed())
        {
            m_fStruck = k_fSwing;
            m_vStriker = vHero;
        }
    }
    if (m_fStruck > 0.0f && (m_fStruck -= a_fFrameTime) <= 0.0f)
        Open(m_vStriker, vHere);
}

// It sways in the wind, jerks when the lark flutters, and swings wide after a blow.
void CKHkShowCage::Pose()
{
    constexpr f32 k_fWind = 3.0f, k_fFlutter = 2.5f, k_fBlow = 38.0f, k_fDoor = 125.0f; // degrees
    CKMatrix pose = m_Rest;
    const f32 flutter = m_bOpen ? 0.0f : std::max(std::sin(1.1f * m_fTime), 0.0f) * std::sin(17.0f * m_fTime);
    RotateMatrixInPlace(pose, m_Rest.at, k_fWind * std::sin(1.7f * m_fTime) + k_fFlutter * flutter);
    RotateMatrixInPlace(pose, m_Rest.right, k_fWind * 0.7f * std::sin(1.3f * m_fTime + 1.0f));
    if (m_bOpen)
        RotateMatrixInPlace(pose, m_vSwingAxis, k_fBlow * std::exp(-0.9f * m_fOpened) * std::sin(4.6f * m_fOpened));
    m_pNode->SetModellingMatrix(pose);
    m_pNode->SetHidden(
        !IsWithinDistanceXZ(m_Rest.position, Pages().m_pSrvCamera->GetTargetPosition(), CKHkShowLark::k_fInSight));
    if (m_pDoor) // it bounces
        m_pDoor->SetRotation(
            k_vWorldUp, m_bOpen ? k_fDoor * (1.0f - std::exp(-3.0f * m_fOpened) * std::cos(9.0f * m_fOpened)) : 0.0f);
    if (m_bOpen)
        return;
    CKMatrix perch = pose;
    SetMatrixPosition(perch, TransformPoint(pose, m_vFloor));
    m_pLark->SitInCage(perch);
}
