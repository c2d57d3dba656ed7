#include "ui/widgets/CButton2dBase.h"

#include "ui/CScene2d.h"

void CButton2dBase::Hide()
{
    Super::Hide();
    Deselect();
}

void CButton2dBase::SelectInGroup()
{
    if (!IsVisible())
        return;
    m_ui8Flags |= k_Selected;
    for (CWidget2dBase* pOther = m_pOwner ? m_pOwner->GetFirstWidget() : nullptr; pOther; pOther = pOther->m_pNext)
        if (CButton2dBase* pButton = CastTo<CButton2dBase>(pOther);
            pButton && pButton != this && pButton->m_eKind == k_GroupButton)
            pButton->Deselect();
}
