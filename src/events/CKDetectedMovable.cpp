#include "events/CKDetectedMovable.h"

#include "core/CKClass.h"
#include "render/CSGMovable.h"
#include "render/NodeLinks.h"

static const CKClassDescriptor<CKDetectedMovable> s_Descriptor;

void CKDetectedMovable::Entry::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_pNode, m_ui32Sector, m_bLive);
}

// The last picture's matrix won't do: somebody may have been moved since.
CKVector3 CKDetectedMovable::Entry::GetPosition() const
{
    m_pNode->UpdateWorldMatrix();
    return m_pNode->GetWorldPosition();
}

void CKDetectedMovable::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Counted<u32>(m_aEntries);
    std::erase_if(m_aEntries, [](const Entry& a_rEntry) { return !a_rEntry.m_pNode; }); // a damaged file
}

// Also where its sector is away, or another one's zones would go on watching who was followed there.
void CKDetectedMovable::StartTracking(const CSGMovable* a_pNode)
{
    for (Entry& rEntry : m_aEntries)
        if (rEntry.m_pNode == a_pNode && !std::exchange(rEntry.m_bLive, true))
            rEntry.m_vPosition = rEntry.GetPosition();
}

void CKDetectedMovable::StopTracking(const CSGMovable* a_pNode)
{
    for (Entry& rEntry : m_aEntries)
        if (rEntry.m_pNode == a_pNode)
            rEntry.m_bLive = false;
}

void CKDetectedMovable::NotePlaced(const CSGLeaf& a_rNode)
{
    for (Entry& rEntry : m_aEntries)
        if (IsOrHangsFrom(CastTo<CSGLeaf>(rEntry.m_pNode), &a_rNode))
            rEntry.m_vPosition = rEntry.GetPosition();
}

void CKDetectedMovable::RefreshPositions()
{
    for (Entry& rEntry : m_aEntries)
        if (rEntry.Counts())
            rEntry.m_vPosition = rEntry.GetPosition();
}

void CKDetectedMovable::EnableSector(u32 a_ui32Sector)
{
    for (Entry& rEntry : m_aEntries)
        if (rEntry.m_ui32Sector == a_ui32Sector)
        {
            rEntry.m_bEnabled = true;
            rEntry.m_vPosition = rEntry.GetPosition();
        }
}

void CKDetectedMovable::DisableSector(u32 a_ui32Sector)
{
    for (Entry& rEntry : m_aEntries)
        if (rEntry.m_ui32Sector == a_ui32Sector)
            rEntry.m_bEnabled = false;
}
