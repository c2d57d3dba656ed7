#include "ui/menu/CKMenuInterfaceBase.h"

#include "core/CKClass.h"

CKMenuInterfaceBase::CKMenuInterfaceBase(CKMenuCounts a_Counts)
    : m_BoundObjects(a_Counts.m_ui32BoundObjects)
    , m_OutMessages(a_Counts.m_ui32OutMessages)
    , m_InMessages(a_Counts.m_ui32InMessages)
    , m_ui8Screen(a_Counts.m_ui8Screen)
    , m_aArrived(a_Counts.m_ui32InMessages)
{
    for (const u32 ui32Markers : a_Counts.m_aui32Markers)
        m_Animations.m_MarkerGroups.emplace_back().m_aMarkers.resize(ui32Markers);
}

void CKMenuInterfaceBase::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
}

void CKMenuInterfaceBase::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
}

void CKMenuInterfaceBase::Unload() {}

void CKMenuInterfaceBase::Open() {}

void CKMenuInterfaceBase::Suspend(bool) {}

void CKMenuInterfaceBase::Resume() {}

void CKMenuInterfaceBase::Close() {}

void CKMenuInterfaceBase::ResetLayout() {}

void CKMenuInterfaceBase::SetActive(bool a_bActive)
{
    m_ui32Flags = a_bActive ? m_ui32Flags | k_Active : m_ui32Flags & ~k_Active;
}
