#pragma once

// A picture that is one button of a group, and has another colour while it is selected.

#include "ui/widgets/CBillboardPart2d.h"
#include "ui/widgets/CButton2dBase.h"

class CBillboardButton2d : public CKClass<CBillboardButton2d, CButton2dBase, 13, 25>, public CBillboardPart2d
{
public:
    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;

    void SetColor(CKColour a_Color) override; // while it isn't selected
    void SetSelectedColor(CKColour a_Color);
    void SelectInGroup() override;
    void Deselect() override;

    void OnNotify(CEvent2d& a_rEvent) override;
    CRect2d GetRect() const override { return CBillboardPart2d::GetRect(*this); }
    void ScaleBy(const CKVector2& a_vFactor) override { ScaleSize(a_vFactor); }
    void Render(const CKTimer& a_rTimer) override;
    CBillboardPart2d* GetPicture() override { return this; }

private:
    CKColour m_SelectedColor = {0, 0, 0, 0};
};
