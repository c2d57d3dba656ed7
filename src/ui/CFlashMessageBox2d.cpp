#include "ui/CFlashMessageBox2d.h"

#include "core/CKLocText.h"
#include "core/CKText.h"

#include <cstdio>

CFlashMessageBox2d::Answer CFlashMessageBox2d::ShowLocMessage(const CKLocText* a_pText, Type a_eType, Answer, Condition,
                                                              f32)
{
    if (a_eType == k_YesNo)
        return k_Yes;
    char szText[256];
    WStrToAnsi(szText, a_pText ? a_pText->GetText() : u"");
    std::fprintf(stderr, "%s\n", szText);
    return k_Ok;
}
