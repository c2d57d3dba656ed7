#include "contests/CKArenaPillar.h"

#include "camera/CKSrvCamera.h"
#include "core/CKMessage.h"
#include "core/CKYellowPages.h"
#include "engine/CKMessages.h"
#include "fx/Chance.h"
#include "mechanisms/CKHkEnemyTarget.h"
#include "render/CNode.h"
#include "world/CCollisionMeshBase.h"

#include <algorithm>

void CKArenaPillar::Assemble() const
{
    constexpr CKVector3 k_vTarget = {0.0f, 0.0f, 0.2f}, k_vShaft = {0.0f, -10.5f, -1.2f};
    const std::pair<CNode*, CKVector3> aParts[] = {{m_pTarget ? m_pTarget->m_pNode : nullptr, k_vTarget},
                                                   {m_pShaft, k_vShaft}};
    for (const auto& [pPart, vPlace] : aParts)
    {
        if (!m_pTarget || !m_pNode || !pPart || pPart == m_pNode)
            continue;
        m_pNode->AddChild(*pPart);
        pPart->ResetMatrix();
        pPart->SetPosition(vPlace);
    }
    if (m_pShaft)
        m_pShaft->SetHidden(!m_pTarget);
}

void CKArenaPillar::Reset()
{
    m_ePhase = Phase::Waiting;
    m_fLeft = RandAround(m_fDelay, m_fDelaySpread);
    SetThere(false);
}

void CKArenaPillar::Hide()
{
    m_ePhase = Phase::Waiting;
    SetThere(false);
}

void CKArenaPillar::SetThere(bool a_bThere) const
{
    if (m_pNode)
        m_pNode->SetHidden(!a_bThere);
    if (m_pMesh)
        m_pMesh->SetEnabled(a_bThere);
    if (m_pTarget)
        SendMessage(*m_pTarget, a_bThere ? k_MsgSwitchOn : k_MsgSwitchOff);
}

CKVector3 CKArenaPillar::GetTargetPoint() const
{
    return m_pTarget && m_pTarget->m_pNode ? m_pTarget->m_pNode->GetWorldPosition() : m_vPlace;
}

// On the far side, in the middle of the picture. If all are near, the farthest one.
CKVector3 CKArenaPillar::FindPlace() const
{
    constexpr f32 k_fFacesCamera = -0.4f;
    const CKSrvCamera& rCamera = *Pages().m_pSrvCamera;
    const CKVector3 vView = rCamera.GetCameraDirection();
    const auto getAlong = [&](const CKVector3& a_vWay)
    {
        CKVector3 vWay = a_vWay;
        NormalizeVector3(vWay);
        return DotVector3(vWay, vView);
    };
    const CKVector3* pBest = nullptr;
    for (const CKVector3& vPlace : m_avPlaces)
        if (getAlong(m_vCentre - vPlace) < k_fFacesCamera &&
            (!pBest || getAlong(vPlace - rCamera.m_vEye) > getAlong(*pBest - rCamera.m_vEye)))
            pBest = &vPlace;
    return pBest ? *pBest
                 : *std::ranges::max_element(m_avPlaces, {},
                                             [&](const CKVector3& a_vPlace)
                                             { return DistanceVector3(a_vPlace, rCamera.m_vEye); });
}

void CKArenaPillar::Rise()
{
    m_vPlace = FindPlace();
    m_ePhase = Phase::Rising;
    m_fLeft += m_fMoveTime;
    CKVector3 vFacing = m_vCentre - m_vPlace;
    vFacing.y = 0.0f;
    if (m_pNode && NormalizeVector3(vFacing) > 0.0f)
    {
        m_pNode->ResetMatrix();
        m_pNode->AlignAtAxisWithRight(vFacing, k_vWorldUp);
    }
    ShowAt(0.0f);
    SetThere(true);
    m_pTarget->EnableVolume();
}

void CKArenaPillar::ShowAt(f32 a_fUp)
{
    if (m_pNode)
        m_pNode->SetPosition(m_vPlace - k_vWorldUp * ((1.0f - a_fUp) * m_fTravel));
}

void CKArenaPillar::Sink()
{
    if (m_pTarget)
        m_pTarget->DisableVolume();
    if (m_ePhase == Phase::Rising || m_ePhase == Phase::Standing)
        GoDown();
}

void CKArenaPillar::GoDown()
{
    m_fLeft = m_ePhase == Phase::Rising ? std::max(m_fMoveTime - m_fLeft, 0.0f) : m_fMoveTime;
    m_ePhase = Phase::Sinking;
}

void CKArenaPillar::Advance(f32 a_fSeconds)
{
    if (!m_pTarget)
        return;
    m_fLeft -= a_fSeconds;
    const f32 moved = m_fMoveTime > 0.0f ? std::clamp(m_fLeft / m_fMoveTime, 0.0f, 1.0f) : 0.0f;
    switch (m_ePhase)
    {
    case Phase::Waiting:
        if (m_fLeft <= 0.0f)
            Rise();
        return;
    case Phase::Rising:
        ShowAt(1.0f - moved);
        if (m_fLeft > 0.0f)
            return;
        m_vPlace.y = m_vCentre.y;
        ShowAt(1.0f);
        m_fLeft += m_fStandTime;
        m_ePhase = Phase::Standing;
        return;
    case Phase::Standing:
        if (m_fLeft <= 0.0f)
            GoDown();
        return;
    case Phase::Sinking:
        ShowAt(moved);
        if (m_fLeft <= 0.0f)
            Reset();
    }
}
