#include "ui/widgets/CTextPart2d.h"

#include "core/CKClass.h"

void CTextPart2d::Release() {}
void CTextPart2d::TransferBody(CKBodyIo& a_rIo) {}
void CTextPart2d::OnNotify(bool a_bVisible, CEvent2d& a_rEvent) {}
void CTextPart2d::SetLocText(const CKLocText* a_pText) {}
void CTextPart2d::SetString(std::u16string_view a_sText) {}
void CTextPart2d::SetStringA(std::string_view a_sText) {}
void CTextPart2d::BuildLines() {}
void CTextPart2d::SetColor(CKColour a_Color) {}
bool CTextPart2d::SetFont(i32 a_i32Font)
{
    return false;
}
void CTextPart2d::SetFontSize(f32 a_fSize) {}
void CTextPart2d::SetBoxSize(const CKVector2& a_vBox) {}
void CTextPart2d::ScaleBox(const CKVector2& a_vFactor) {}
void CTextPart2d::FitToText() {}
CKVector2 CTextPart2d::Measure() const
{
    return {};
}
CRect2d CTextPart2d::GetRect(const CWidget2dBase& a_rPlace) const
{
    return {};
}
void CTextPart2d::Draw(const CWidget2dBase& a_rPlace, const CKTimer& a_rTimer) {}
