#include "ui/widgets/CButton2dBase.h"

void CButton2dBase::Hide()
{
    Super::Hide();
    Deselect();
}

void CButton2dBase::SelectInGroup() {}
