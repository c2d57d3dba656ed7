#pragma once

#include "core/CKYellowPages.h"
#include "engine/CKLocText.h"
#include "script/speech/CKSekens.h"
#include "script/speech/CKSrvSekensor.h"

#include <string_view>

// Just now.
inline bool IsSaid(std::u16string_view a_sBeginning)
{
    const CKSekens* pWords = Pages().m_pSrvSekensor->GetSpeaking();
    return pWords && std::u16string_view(pWords->GetCurrentLineText()->GetText()).starts_with(a_sBeginning);
}
