#pragma once

// A picture in front of the scene.

#include "ui/widgets/CBillboardPart2d.h"

class CBillboard2d : public CKClass<CBillboard2d, CWidget2dBase, 13, 15>, public CBillboardPart2d
{
public:
    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;

    void OnNotify(CEvent2d& a_rEvent) override;
    CRect2d GetRect() const override { return CBillboardPart2d::GetRect(*this); }
    void ScaleBy(const CKVector2& a_vFactor) override { ScaleSize(a_vFactor); }
    void Render(const CKTimer& a_rTimer) override;
    void SetAlpha(u8 a_ui8Alpha) override;
    CBillboardPart2d* GetPicture() override { return this; }

    CWidget2dBase* m_pVisibilityMaster = nullptr; // this one is shown and hidden with it
};
