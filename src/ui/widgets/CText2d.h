#pragma once

// A text in front of the scene.

#include "ui/widgets/CTextPart2d.h"

class CText2d : public CKClass<CText2d, CWidget2dBase, 13, 23>, public CTextPart2d
{
public:
    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;

    void SetLocText(const CKLocText* a_pText) override;
    void SetString(std::u16string_view a_sText) override;

    void OnNotify(CEvent2d& a_rEvent) override { CTextPart2d::OnNotify(IsVisible(), a_rEvent); }
    void Show() override;
    void Hide() override;
    CRect2d GetRect() const override { return CTextPart2d::GetRect(*this); }
    void ScaleBy(const CKVector2& a_vFactor) override { ScaleBox(a_vFactor); }
    void Render(const CKTimer& a_rTimer) override;
    void SetAlpha(u8 a_ui8Alpha) override;
    CTextPart2d* GetText() override { return this; }

    // While the trigger is visible, the other text shows what this one is told to.
    CText2d* m_pAlternate = nullptr;
    CWidget2dBase* m_pTrigger = nullptr;

private:
    CTextPart2d& GetShownPart();
};
