// What has been pulled for good may sell something: the player holds the button, and unit after unit is paid.

#include "audio/CKSoundList.h"
#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "fx/CKSrvFx.h"
#include "fx/effects/CKExplosionFx.h"
#include "fx/signs/CKCounterFx.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHeroAccess.h"
#include "mechanisms/CKHkBar.h"
#include "render/CAnimatedNode.h"
#include "render/CKBoundingVolumeBase.h"
#include "render/CNode.h"
#include "world/CKSrvCollision.h"

#include <algorithm>

bool CKHkBar::AcceptsGrab() const
{
    const CKQ4GameManager* pGame = CKQ4GameManager::Get();
    return pGame && pGame->GetMoney() != 0;
}

void CKHkBar::ShowSelling(bool a_bOn) const
{
    for (CNode* pNode : {m_pFrameNode, m_pRopeNode, m_pHandleNode, m_pAnimNode})
        if (pNode)
            pNode->SetHidden(a_bOn);
    if (m_pPrizeNode && m_pNode)
    {
        m_pPrizeNode->SetHidden(!a_bOn);
        m_pPrizeNode->SetModellingMatrix(m_pNode->m_Frame.m_Modelling);
    }
    if (a_bOn)
        Pages().m_pSrvCollision->DisableVolume(m_pGrabVolume);
    else
        Pages().m_pSrvCollision->EnableVolume(m_pGrabVolume);
}

void CKHkBar::SetSelling(bool a_bOn)
{
    if (!IsDormant()) // else it is shown when its sector comes
        ShowSelling(a_bOn);
    if (a_bOn)
    {
        const bool bWasSelling = std::exchange(m_eState, State::Selling) == State::Selling;
        m_ePull = Pull::AtRest;
        m_fPullProgress = m_fPayTimer = 0.0f;
        if (!bWasSelling)
            m_aEvents[k_ForSaleEvent].Send(this);
        return;
    }
    if (Holds())
        m_pHero->DetachFromOwner();
    ResetRuntime();
    SetBarClip(IsPulled() ? k_PulledClip : k_PullClip, m_fPullProgress);
    constexpr f32 k_fBeforeEnd = 0.001f; // at its end, a clip would begin anew
    if (auto* pModel = CastTo<CAnimatedNode>(m_pAnimNode); pModel && IsPulled())
        pModel->SetAnimationTime(pModel->GetAnimationDuration() - k_fBeforeEnd);
    if (m_pCounterDisplay)
        m_pCounterDisplay->ReleaseNode();
    HidePrompt();
}

void CKHkBar::Finish()
{
    Release();
    CKSrvFx* pEffects = Pages().m_pSrvFx;
    if (auto* pBlast = pEffects ? pEffects->Take<CKExplosionNodeFx>(m_pFinishFx, this) : nullptr)
    {
        pBlast->SetPosition(m_pNode->GetWorldPosition() + m_pNode->GetWorldMatrix().up * m_fRewardHeight, this);
        pBlast->Start(this);
        pBlast->Release(this);
    }
    PlayListSound(m_pSounds, k_FinishSound);
    StopListSound(m_pSounds, k_RopeSound);
    m_ui32UnitsLeft = m_ui32UnitCount;
    const bool bWasPulled = IsPulled();
    HidePrompt();
    HidePumpIcon();
    SetSelling(true);
    if (bWasPulled)
        m_aEvents[k_OverEvent].Send(this);
}

// Whoever stands there is offered it.
CKHeroAccess* CKHkBar::FindBuyer()
{
    const CKGrpHeroBase* pTeam = CKGrpHeroBase::Get();
    auto* pGame = CastTo<CKCommonGameManager>(Pages().m_pGameManager);
    const CNode& rPrize = m_pPrizeNode ? *m_pPrizeNode : *m_pNode;
    CKHeroAccess* pBuyer = nullptr;
    if (pTeam && pGame)
        for (CKHeroAccess* pHero : pTeam->GetControlledHeroes())
            if (!pHero->GetOwner() && DistanceVector3(pHero->GetPosition(), rPrize.GetWorldPosition()) < m_fPayRadius)
            {
                pGame->ClaimHeroForInteraction(*this, CKHeroAccess::k_AttachIdle, pHero->GetControllingPlayer());
                if (!pBuyer || pHero == m_pHero)
                    pBuyer = pHero;
            }
    return pBuyer;
}

void CKHkBar::UpdateSelling(f32 a_fTime)
{
    CKHeroAccess* pBuyer = FindBuyer();
    if (pBuyer)
    {
        if (m_pCounterDisplay)
            m_pCounterDisplay->AcquireNode();
        ShowPrompt(m_pUsedPromptIcon, *pBuyer);
        Speak(*pBuyer, k_ForSaleSpeech);
        m_bPays = m_bPays && pBuyer->GetHitHeldTime() > 0.0f;
    }
    else
    {
        if (m_pCounterDisplay)
            m_pCounterDisplay->ReleaseNode();
        HidePrompt();
        m_bPays = false;
    }
    PlaceCounter();
    if (!m_bPays && m_ui32UnitsLeft != 0)
    {
        m_fPayTimer = m_fPayPeriod; // the first one is taken at once
        return;
    }
    m_fPayTimer += a_fTime;
    if (m_ui32UnitsLeft != 0 && m_fPayTimer >= m_fPayPeriod)
        TakeUnit();
    else if (m_ui32UnitsLeft == 0 && m_fPayTimer >= m_fRewardDelay)
        GiveReward();
}

void CKHkBar::TakeUnit()
{
    m_fPayTimer = 0.0f;
    CKQ4GameManager* pGame = CKQ4GameManager::Get();
    const bool bPaid = pGame && pGame->SpendMoney(1, m_pNode->GetWorldPosition());
    PlayListSound(m_pSounds, bPaid ? k_PaySound : k_RefusedSound);
    if (bPaid)
        --m_ui32UnitsLeft;
    else
        m_bPays = false;
}

void CKHkBar::GiveReward()
{
    PlayListSound(m_pSounds, k_SoldSound);
    const CNode& rPrize = m_pPrizeNode ? *m_pPrizeNode : *m_pNode;
    if (m_pRewardNode)
    {
        m_pRewardNode->SetPosition(rPrize.GetWorldPosition() + rPrize.GetWorldMatrix().up * m_fRewardHeight);
        m_pRewardNode->SetHidden(false);
    }
    SetSelling(false);
    m_aEvents[k_SoldEvent].Send(this);
}

void CKHkBar::PlaceCounter()
{
    if (!m_pCounterDisplay)
        return;
    const CKMatrix& rPlace = m_pNode->GetWorldMatrix();
    m_pCounterDisplay->m_vPosition = rPlace.position + rPlace.up * m_fCounterHeight + rPlace.at * m_fCounterDistance;
    m_pCounterDisplay->SetValue(f32(m_ui32UnitsLeft));
}
