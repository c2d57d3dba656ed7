#include "ui/widgets/CText2d.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CText2d> s_Descriptor;

void CText2d::Unload()
{
    Release();
    Super::Unload();
}

void CText2d::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    CTextPart2d::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pAlternate, m_pTrigger);
}

void CText2d::AfterLoad(CKLoadContext a_eContext) {}
void CText2d::SetLocText(const CKLocText* a_pText) {}
void CText2d::SetString(std::u16string_view a_sText) {}
void CText2d::Show() {}
void CText2d::Hide() {}
void CText2d::Render(const CKTimer& a_rTimer) {}
void CText2d::SetAlpha(u8 a_ui8Alpha) {}
