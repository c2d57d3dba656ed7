#include "mechanisms/CKHkFoldawayBridge.h"

#include "audio/CKSoundList.h"
#include "core/CKApproach.h"
#include "core/CKClass.h"
#include "render/CNode.h"

#include <algorithm>

static const CKClassDescriptor<CKHkFoldawayBridge> s_Descriptor;

void CKHkFoldawayBridge::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_fFoldStiffness, m_fFoldDamping, m_fFoldEpsilon, m_fFoldMaxOffset, m_fFoldHeight);
}

void CKHkFoldawayBridge::PoseParts(u32 a_ui32Segment, bool a_bOpen)
{
    PlacePlate(a_ui32Segment, a_bOpen ? m_fFoldHeight : 0.0f);
    SetPartMeshesEnabled(a_ui32Segment, a_bOpen);
}

void CKHkFoldawayBridge::BeginParts(bool a_bOpen)
{
    m_fFoldSpeed = 0.0f;
    m_fFoldPos = a_bOpen ? 0.0f : m_fFoldHeight;
    if (a_bOpen)
        PlayListSound(m_pSounds, k_PartSound);
}

bool CKHkFoldawayBridge::MoveParts(bool a_bOpen, f32 a_fTime)
{
    const f32 goal = a_bOpen ? m_fFoldHeight : 0.0f;
    m_fFoldSpeed += (m_fFoldStiffness * (goal - m_fFoldPos) - m_fFoldDamping * m_fFoldSpeed) * a_fTime;
    const f32 reach = std::abs(m_fFoldMaxOffset);
    m_fFoldPos = Confine(m_fFoldPos + m_fFoldSpeed * a_fTime, goal - reach, goal + reach);
    const bool bWeak = !(m_fFoldStiffness > 0.0f) || !(m_fFoldDamping > 0.0f); // it would never come to rest
    const bool bThere =
        bWeak || (std::abs(m_fFoldSpeed) <= m_fFoldEpsilon && std::abs(m_fFoldPos - goal) <= m_fFoldEpsilon);
    if (bThere)
        m_fFoldPos = goal;
    PlacePlate(GetSegment(), m_fFoldPos);
    return bThere;
}

void CKHkFoldawayBridge::PlacePlate(u32 a_ui32Segment, f32 a_fHeight)
{
    if (const Part* pPart = GetPart(a_ui32Segment, 0); pPart && pPart->m_pNode)
        pPart->m_pNode->SetPosition({0.0f, a_fHeight, 0.0f});
}
