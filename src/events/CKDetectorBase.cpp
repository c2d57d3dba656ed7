#include "events/CKDetectorBase.h"

#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKStateRecord.h"
#include "engine/CKLevel.h"
#include "events/CKCallbackDescriptor.h"
#include "events/CKDetectedMovable.h"
#include "render/CMultiGeometry.h"

#include <utility>

static const CKClassDescriptor<CKDetectorBase> s_Descriptor;

void CKDetectorBase::Unload()
{
    m_pShape = nullptr;
    m_pFollowed = nullptr;
}

void CKDetectorBase::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_ui32Flags, m_pShape, m_pFollowed, m_ui32Sector);
    if (!a_rIo.IsReading())
        return;
    SetActive(false); // it forgets who was there
    SetActive(m_ui32Flags & k_ActiveAtStart);
}

void CKDetectorBase::Notify(u32 a_ui32Kind)
{
    if (a_ui32Kind == 0)
        SetActive(m_ui32Flags & k_ActiveAtStart);
}

i32 CKDetectorBase::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (a_ui16Message != k_MsgSwitchOn && a_ui16Message != k_MsgSwitchOff)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    SetActive(a_ui16Message == k_MsgSwitchOn);
    return k_Handled;
}

i32 CKDetectorBase::ApplyState(const CKStateRecord& a_rState)
{
    if (a_rState.m_ui32Kind != k_ui32SwitchState || a_rState.m_ui32Value > 1)
        return 0;
    SetActive(a_rState.m_ui32Value == 0);
    return 1;
}

i32 CKDetectorBase::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    if (a_ui32Kind != 0 || a_rDescriptor.m_ui32Number != k_ui32IsActive)
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    a_rDescriptor.SetBoolCallback<&CKDetectorBase::IsActive>();
    return 0;
}

// Switched on again, it reports those who are inside as coming.
void CKDetectorBase::SetActive(bool a_bActive)
{
    m_ui32Flags = a_bActive ? m_ui32Flags | k_Active : m_ui32Flags & ~(k_Active | k_Results);
    m_bWasInside = m_bWasInside && a_bActive;
}

void CKDetectorBase::BeginAnew()
{
    m_bWasInside = m_ui32Flags & k_Inside;
    ClearResults();
}

bool CKDetectorBase::Contains(const CKVector3& a_vPoint) const
{
    return m_pShape && m_pShape->Contains(a_vPoint);
}

bool CKDetectorBase::Evaluate()
{
    if (!IsActive())
        return false;
    const bool bWasInside = m_ui32Flags & k_Inside, bWasBefore = std::exchange(m_bWasInside, false);
    ClearResults();
    if (!Pages().m_pLevel->IsSectorLoaded(static_cast<i32>(m_ui32Sector)) || !m_pShape || !m_pFollowed)
        return false;
    if (m_pShape->m_ui8ShapeVariant == CMultiGeometry::k_Crossing)
        m_ui32Flags |= FindCrossings();
    else if (IsOccupied())
        m_ui32Flags |= bWasInside ? k_Inside : k_Inside | k_Entered;
    else if (bWasInside || bWasBefore)
        m_ui32Flags |= k_Exited;
    return true;
}

u32 CKDetectorBase::FindCrossings() const
{
    u32 ui32Results = 0;
    for (const CKDetectedMovable::Entry& rEntry : m_pFollowed->m_aEntries)
    {
        if (!rEntry.Counts())
            continue;
        const CKVector3 vNow = rEntry.GetPosition();
        if (m_pShape->IsCrossedBy(rEntry.m_vPosition, vNow))
            ui32Results |= k_Entered;
        if (m_pShape->IsCrossedBy(vNow, rEntry.m_vPosition))
            ui32Results |= k_Exited;
    }
    return ui32Results;
}

bool CKDetectorBase::IsOccupied() const
{
    const bool bNeedsAll = m_ui32Flags & k_NeedsAll;
    bool bAnybody = false;
    for (const CKDetectedMovable::Entry& rEntry : m_pFollowed->m_aEntries)
    {
        if (!rEntry.Counts())
            continue;
        bAnybody = true;
        if (m_pShape->Contains(rEntry.GetPosition()) != bNeedsAll)
            return !bNeedsAll;
    }
    return bNeedsAll && bAnybody;
}
