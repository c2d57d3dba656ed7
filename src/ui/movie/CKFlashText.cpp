#include "ui/movie/CKFlashText.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKFlashText> s_Descriptor;

void CKFlashText::Unload() {}
void CKFlashText::TransferBody(CKBodyIo& a_rIo) {}
void CKFlashText::AfterLoad(CKLoadContext a_eContext) {}
void CKFlashText::SetText(std::u16string_view a_sText) {}
void CKFlashText::SetTextA(std::string_view a_sText) {}
void CKFlashText::SetLocText(const CKLocText* a_pText) {}
void CKFlashText::SetFontIndex(i32 a_i32Font) {}
void CKFlashText::Refresh() {}
void CKFlashText::ApplySize() {}
void CKFlashText::Reset() {}
bool CKFlashText::GetPlacement(CFlashPlacement& a_rPlacement) const
{
    return false;
}
