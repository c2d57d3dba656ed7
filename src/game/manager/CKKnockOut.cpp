#include "game/manager/CKKnockOut.h"

#include "audio/CKMusicPlayList.h"
#include "audio/CKSrvMusic.h"
#include "camera/CKCamera.h"
#include "camera/CKSrvCamera.h"
#include "core/CKBodyIo.h"
#include "core/CKMessage.h"
#include "core/CKTimer.h"
#include "core/CKYellowPages.h"
#include "fx/CKFxBase.h"
#include "fx/CKFxDataBase.h"
#include "fx/CKSrvFx.h"
#include "hero/CKHeroAccess.h"
#include "render/CAnimationDictionary.h"
#include "render/CColorizedScreenFx.h"
#include "render/CNode.h"
#include "script/speech/CKSrvSekensor.h"

#include <algorithm>
#include <utility>

void CKKnockOut::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_apEntryClips, m_pEntryPlayList, m_fEntrySkipTime, m_fEntryDuration, m_pEntryCameraA,
                 m_fEntryCameraAccel, m_fEntryCameraMaxSpeed, m_fEntryCameraTurnRate, m_apEntryFxData,
                 m_fEntryFallDuration, m_pEntryCameraB, m_pEntryOverlay, m_pEntryOverlayFx);
}

static void TakeHero(CKBaseObject& a_rOwner, CKHeroAccess& a_rHero)
{
    a_rHero.AttachToOwner(a_rOwner, CKHeroAccess::k_AttachAlways);
    a_rHero.SetPlacementOwnerDriven(true);
    a_rHero.SetMovementOwnerDriven(true);
    a_rHero.SetInvulnerable(a_rOwner, true);
    a_rHero.SetCollisionVolumesRemoved(true);
    a_rHero.SetSparedByKillingGround(true);
    a_rHero.SetSparedBySwallowingGround(true);
    a_rHero.SetContactStepDisabled(true);
}

void CKKnockOut::Begin(CKBaseObject& a_rOwner, CKHeroAccess& a_rHero, Cause a_eCause)
{
    m_pHero = &a_rHero;
    m_eCause = a_eCause;
    m_fTime = m_fSpeed = 0.0f;
    TakeHero(a_rOwner, a_rHero);
    if (Pages().m_pSrvSekensor)
        SendMessage(*Pages().m_pSrvSekensor, CKSrvSekensor::k_MessageStop);
    if (CKSrvMusic* pMusic = Pages().m_pSrvMusic; pMusic && m_pEntryPlayList)
    {
        pMusic->ForgetKeptPlayLists();
        pMusic->RequestPlayList(m_pEntryPlayList, CKSrvMusic::k_AtOnce);
    }
    if (a_eCause == k_Beaten)
    {
        ShowFrom(a_rOwner, m_pEntryCameraA, 1.0f, 2.0f);
        for (std::size_t i = 0; i < m_apEffects.size(); ++i)
            m_apEffects[i] =
                Pages().m_pSrvFx ? Pages().m_pSrvFx->AcquireEffect(m_apEntryFxData[i], &a_rOwner) : nullptr;
        return;
    }
    ShowFrom(a_rOwner, m_pEntryCameraB, 0.5f, 1.0f);
    a_rHero.SetShadowHidden(true);
    a_rHero.SetAnimationOwnerDriven(true);
    if (const CAnimationDictionary* pClips = m_apEntryClips[a_rHero.GetHeroIndex() % k_HeroCount])
        a_rHero.SetOwnerAnimationNow(pClips->GetEntry(0));
    if (m_pEntryOverlay && m_pEntryOverlayFx)
    {
        m_pEntryOverlay->StartFromData(*m_pEntryOverlayFx);
        m_pEntryOverlay->SetOn(true);
    }
}

// From behind him.
void CKKnockOut::ShowFrom(CKBaseObject& a_rOwner, CKCamera* a_pCamera, f32 a_fDistance, f32 a_fHeight) const
{
    CKSrvCamera* pService = Pages().m_pSrvCamera;
    if (!pService || !a_pCamera)
        return;
    const CKVector3 vHero = m_pHero->GetPosition();
    a_pCamera->m_v3Eye = vHero + k_vWorldUp * a_fHeight - m_pHero->GetDirection() * a_fDistance;
    a_pCamera->m_v3TargetPoint = vHero;
    a_pCamera->m_fRoll = 0.0f;
    pService->m_Holders.Set(a_rOwner, true);
    if (pService->m_pCurrentCamera != a_pCamera)
        pService->RequestCamera(a_pCamera);
}

bool CKKnockOut::Update(const CKTimer& a_rTimer, bool a_bSkip)
{
    if (!m_pHero)
        return false;
    if (!a_rTimer.IsRunning())
        return true;
    m_fTime += a_rTimer.FrameTime();
    if (m_fTime >= (m_eCause == k_Beaten ? m_fEntryDuration : m_fEntryFallDuration) ||
        (a_bSkip && m_fTime > m_fEntrySkipTime))
        return false;
    if (m_eCause == k_Swallowed)
        SinkHero(a_rTimer.FrameTime());
    else
        RaiseCamera(a_rTimer.FrameTime());
    return true;
}

void CKKnockOut::RaiseCamera(f32 a_fSeconds)
{
    if (!m_pEntryCameraA)
        return;
    const f32 before = m_fSpeed;
    m_fSpeed = std::min(m_fSpeed + m_fEntryCameraAccel * a_fSeconds, m_fEntryCameraMaxSpeed);
    m_pEntryCameraA->m_v3Eye.y += (before + m_fSpeed) * 0.5f * a_fSeconds;
    m_pEntryCameraA->m_fRoll = std::clamp(m_pEntryCameraA->m_fRoll + m_fEntryCameraTurnRate * a_fSeconds,
                                          -CKCamera::k_fMostRoll, CKCamera::k_fMostRoll);
}

void CKKnockOut::SinkHero(f32 a_fSeconds)
{
    constexpr f32 k_fAcceleration = 2.0f; // m/s²
    const f32 before = m_fSpeed;
    m_fSpeed += k_fAcceleration * a_fSeconds;
    CKVector3 vPlace = m_pHero->m_pNode->GetPosition();
    vPlace.y -= (before + m_fSpeed) * 0.5f * a_fSeconds;
    m_pHero->m_pNode->SetPosition(vPlace);
    if (m_pEntryCameraB)
        m_pEntryCameraB->m_v3TargetPoint = vPlace;
    m_pHero->AdvanceOwnerAnimationTime(a_fSeconds);
}

void CKKnockOut::End(CKBaseObject& a_rOwner)
{
    CKHeroAccess* pHero = std::exchange(m_pHero, nullptr);
    if (!pHero)
        return;
    if (pHero->GetOwner() == &a_rOwner)
        pHero->DetachFromOwner();
    if (Pages().m_pSrvCamera)
        Pages().m_pSrvCamera->m_Holders.Set(a_rOwner, false);
    if (Pages().m_pSrvMusic && m_pEntryPlayList)
        Pages().m_pSrvMusic->ReleasePlayList(m_pEntryPlayList);
    for (CKFxBase*& rpEffect : m_apEffects)
        if (CKFxBase* pEffect = std::exchange(rpEffect, nullptr); pEffect && pEffect->m_pOwner == &a_rOwner)
            pEffect->Stop();
    if (m_pEntryOverlay)
        m_pEntryOverlay->SetOn(false);
}
