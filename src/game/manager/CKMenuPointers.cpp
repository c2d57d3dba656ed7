#include "game/manager/CKMenuPointers.h"

#include "core/CKBodyIo.h"
#include "input/CKInputDevices.h"
#include "ui/widgets/CWidget2dBase.h"

void CKMenuPointers::SetActive(u32 a_ui32Player, bool a_bActive)
{
    if (a_ui32Player < k_ui32InputPlayerCount)
        m_abActive[a_ui32Player] = a_bActive;
}

void CKMenuPointers::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_apPointers, m_apChoiceCursors);
}

void CKMenuPointers::Reset()
{
    m_abActive = {true, false};
    m_avPointers.fill(CKInputDevices::k_vOffScreen);
    Hide();
}

void CKMenuPointers::Hide()
{
    for (const auto& rapWidgets : {m_apPointers, m_apChoiceCursors})
        for (CWidget2dBase* pWidget : rapWidgets)
            if (pWidget)
                pWidget->Hide();
}

void CKMenuPointers::Place(u32 a_ui32Player, const CKVector2& a_vPlace)
{
    m_avPointers[a_ui32Player] = a_vPlace;
    if (CWidget2dBase* pPointer = m_apPointers[a_ui32Player])
    {
        pPointer->SetPosition(a_vPlace);
        pPointer->Show();
    }
}
