#include "mechanisms/CKLightMecaCpnt.h"

#include "core/CKClass.h"
#include "core/CKYellowPages.h"
#include "fx/nodes/CFogBoxNodeFx.h"
#include "mechanisms/CKHkLightBase.h"
#include "render/CNode.h"
#include "world/CKSrvCollision.h"

#include <algorithm>
#include <ranges>

static const CKClassDescriptor<CKLightMecaCpnt> s_Descriptor;

void CKLightMecaCpnt::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    for (FogSlot& rSlot : m_aFogSlots | std::views::reverse)
        a_rIo.Fields(rSlot.m_pFogBox);
    a_rIo.Fields(m_pEndMarker, m_ui32Setting, m_bInertia, m_bFreeAim);
}

void CKLightMecaCpnt::Init()
{
    m_ppElements.clear();
    m_pEndMarkerUser = nullptr;
    for (FogSlot& rSlot : m_aFogSlots)
        rSlot.m_pUser = nullptr;
}

void CKLightMecaCpnt::AddElement(CKHkLightBase& a_rElement)
{
    RemoveElement(a_rElement);
    m_ppElements.push_back(&a_rElement);
}

void CKLightMecaCpnt::RemoveElement(CKHkLightBase& a_rElement)
{
    std::erase(m_ppElements, &a_rElement);
}

CKHkLightBase* CKLightMecaCpnt::FindAimedElement(const CKHkLightBase& a_rRay, f32 a_fLength) const
{
    const CKSrvCollision& rCollision = *Pages().m_pSrvCollision;
    const CKVector3& vFrom = a_rRay.m_pNode->GetWorldPosition();
    CKVector3 vWay = a_rRay.m_pNode->GetWorldMatrix().up;
    NormalizeVector3(vWay);
    CKHkLightBase* pFound = nullptr;
    for (CKHkLightBase* pElement : m_ppElements | std::views::reverse)
    {
        const CKVector3 vPoint = pElement->GetAimSpot();
        const f32 distance = DistanceVector3(vFrom, vPoint);
        const bool bComesFromIt = pElement == a_rRay.m_pLinked || distance <= pElement->m_fAimRadius;
        if (bComesFromIt || distance > a_fLength || (pFound && distance == a_fLength) ||
            DistanceVector3(vFrom + vWay * distance, vPoint) > pElement->m_fAimRadius)
            continue;
        CKRayHit hit;
        CKEdgeHit edge;
        if (rCollision.RayCast(vFrom, vPoint - vFrom, hit) ||
            rCollision.CastSegmentAgainstEdges(vFrom, vPoint - vFrom, 0.0f, 0.0f, edge))
            continue;
        a_fLength = distance;
        pFound = pElement;
    }
    return pFound;
}

// --- What is seen of rays

void CKLightMecaCpnt::AssignFogBox(const CKHkLightBase& a_rUser, const CKMatrix& a_rPlace, f32 a_fLength)
{
    auto slot = std::ranges::find(m_aFogSlots, &a_rUser, &FogSlot::m_pUser);
    if (slot == m_aFogSlots.end())
        slot = std::ranges::find(m_aFogSlots, nullptr, &FogSlot::m_pUser);
    if (slot == m_aFogSlots.end())
        return;
    slot->m_pUser = &a_rUser;
    if (slot->m_pFogBox)
        slot->m_pFogBox->PlaceBox(&a_rUser, a_rPlace, a_fLength);
}

void CKLightMecaCpnt::ReleaseFogBox(const CKHkLightBase& a_rUser)
{
    const auto slot = std::ranges::find(m_aFogSlots, &a_rUser, &FogSlot::m_pUser);
    if (slot == m_aFogSlots.end())
        return;
    if (slot->m_pFogBox)
        slot->m_pFogBox->RemoveBox(&a_rUser);
    slot->m_pUser = nullptr;
}

void CKLightMecaCpnt::ShowEndMarker(const CKHkLightBase& a_rUser, const CKMatrix& a_rPlace)
{
    if (!m_pEndMarkerUser)
        m_pEndMarkerUser = &a_rUser;
    if (!m_pEndMarker)
        return;
    m_pEndMarker->SetHidden(false);
    m_pEndMarker->SetModellingMatrix(a_rPlace);
}

void CKLightMecaCpnt::HideEndMarker(const CKHkLightBase& a_rUser)
{
    if (m_pEndMarkerUser != &a_rUser)
        return;
    m_pEndMarkerUser = nullptr;
    if (m_pEndMarker)
        m_pEndMarker->SetHidden(true);
}
