#pragma once

// A widget of which one in a group is selected.

#include "ui/widgets/CWidget2dBase.h"

class CButton2dBase : public CKClass<CButton2dBase, CWidget2dBase, 13, 11>
{
public:
    void Hide() override;

    virtual void SelectInGroup(); // and nobody else of its kind in its list; only when visible
    virtual void Deselect() { m_ui8Flags &= ~k_Selected; }
};
