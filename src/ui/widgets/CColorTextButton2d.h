#pragma once

// A text that is one button of a group, and has another colour while it is selected.

#include "ui/widgets/CButton2dBase.h"
#include "ui/widgets/CTextPart2d.h"

class CColorTextButton2d : public CKClass<CColorTextButton2d, CButton2dBase, 13, 12>, public CTextPart2d
{
public:
    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;

    void SetColor(CKColour a_Color) override; // while it isn't selected
    void SetSelectedColor(CKColour a_Color);
    void SelectInGroup() override;
    void Deselect() override;

    void OnNotify(CEvent2d& a_rEvent) override { CTextPart2d::OnNotify(IsVisible(), a_rEvent); }
    void Show() override;
    CRect2d GetRect() const override { return CTextPart2d::GetRect(*this); }
    void ScaleBy(const CKVector2& a_vFactor) override { ScaleBox(a_vFactor); }
    void Render(const CKTimer& a_rTimer) override;
    CTextPart2d* GetText() override { return this; }

private:
    CKColour m_SelectedColor = {0, 0, 0, 0};
};
