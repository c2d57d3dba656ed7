#include "showcase/CKHkShowSign.h"

#include "camera/CKSrvCamera.h"
#include "core/CKClass.h"
#include "fx/CKSrvFx.h"
#include "fx/effects/CKFireBallFx.h"
#include "fx/signs/CKCounterFx.h"
#include "fx/signs/CKInputIconFx.h"
#include "fx/signs/CKTargetCursorFx.h"
#include "render/CNode.h"

#include <algorithm>

static const CKClassDescriptor<CKHkShowSign> s_Descriptor;

void CKHkShowSign::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_pFxData);
    a_rIo.Counted<u32>(m_apThings);
    std::erase(m_apThings, nullptr);
}

void CKHkShowSign::OnLevelRestart()
{
    Super::OnLevelRestart();
    m_pSign = nullptr;
    m_pShown = nullptr;
}

CNode* CKHkShowSign::FindNearest() const
{
    const auto getDistance = [](const CNode* a_pThing)
    { return DistanceVector3(a_pThing->GetWorldPosition(), Pages().m_pSrvCamera->GetTargetPosition()); };
    const auto nearest = std::ranges::min_element(m_apThings, {}, getDistance);
    return nearest != m_apThings.end() ? *nearest : nullptr;
}

void CKHkShowSign::Begin()
{
    if (auto* pCounter = CastTo<CKCounterFxData>(m_pFxData))
        Count(*pCounter);
    else if (!m_pSign)
        m_pSign = Pages().m_pSrvFx->Take(m_pFxData, this);
}

// One less every time, and again from the start.
void CKHkShowSign::Count(CKCounterFxData& a_rCounter)
{
    if (!m_pShown)
    {
        m_pShown = FindNearest();
        a_rCounter.SetTarget(FindNearest());
        a_rCounter.SetValue(a_rCounter.m_fMaximum);
        a_rCounter.AcquireNode();
    }
    else if (a_rCounter.GetFill() > 0.0f)
        a_rCounter.SubtractValue(1.0f);
    else
        a_rCounter.AddValue(a_rCounter.m_fMaximum);
}

void CKHkShowSign::Continue(const CKTimer& a_rTimer)
{
    CNode* pThing = FindNearest();
    if (!m_pSign || !pThing)
        return;
    pThing->UpdateWorldMatrix();
    const CKVector3 vPlace = pThing->GetWorldPosition();
    if (auto* pIcon = CastTo<CKInputIconNodeFx>(m_pSign))
        pIcon->SetPositionWithOffset(vPlace);
    else if (auto* pCursor = CastTo<CKTargetCursorNodeFx>(m_pSign))
    {
        if (pThing != m_pShown)
            pCursor->FadeIn(this);
        pCursor->SetPosition(vPlace, this);
    }
    else if (auto* pFire = CastTo<CKFireBallNodeFx>(m_pSign))
    {
        pFire->SetTarget(pThing, this);
        if (vPlace != m_vPlace)
            pFire->SetDirection(vPlace - m_vPlace, this);
    }
    m_pShown = pThing;
    m_vPlace = vPlace;
}

void CKHkShowSign::End()
{
    if (auto* pCounter = CastTo<CKCounterFxData>(m_pFxData))
        pCounter->ReleaseNode();
    else if (auto* pCursor = CastTo<CKTargetCursorNodeFx>(m_pSign))
        pCursor->FadeOutAndRelease(this);
    else if (auto* pFire = CastTo<CKFireBallNodeFx>(m_pSign))
    {
        pFire->FadeOut(this);
        pFire->Release(this);
    }
    else if (m_pSign)
        m_pSign->ReleaseAndStop(this);
    m_pSign = nullptr;
    m_pShown = nullptr;
}
