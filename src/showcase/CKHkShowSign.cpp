#include "showcase/CKHkShowSign.h"

#include "camera/CKSrvCamera.h"
#include "core/CKClass.h"
#include "fx/CKSrvFx.h"
#include "fx/effects/CKFireBallFx.h"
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
    if (!m_pSign)
        m_pSign = Pages().m_pSrvFx->Take(m_pFxData, this);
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
    if (auto* pCursor = CastTo<CKTargetCursorNodeFx>(m_pSign))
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
