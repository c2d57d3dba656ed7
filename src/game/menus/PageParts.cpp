#include "game/menus/PageParts.h"

#include "core/CKText.h"
#include "core/CKYellowPages.h"
#include "engine/CKLocTextAccessor.h"
#include "game/CKQ4GameManager.h"
#include "game/progress/CKQ4Player.h"
#include "ui/CManager2d.h"
#include "ui/menu/CKMenuInterfaceBase.h"
#include "ui/widgets/CKWidgetLooks.h"
#include "ui/widgets/CText2d.h"

#include <array>

void ClearLine(const CKMenuInterfaceBase& a_rPage, u32 a_ui32Line)
{
    if (CText2d* pLine = a_rPage.GetBoundObject<CText2d>(a_ui32Line))
        pLine->SetStringA("---");
}

void WriteLine(const CKMenuInterfaceBase& a_rPage, u32 a_ui32Line, u32 a_ui32Number)
{
    CText2d* pLine = a_rPage.GetBoundObject<CText2d>(a_ui32Line);
    if (!pLine)
        return;
    std::array<char, 16> acNumber;
    FormatBounded(acNumber, "%u", a_ui32Number);
    pLine->SetStringA(acNumber.data());
}

void WriteLine(const CKMenuInterfaceBase& a_rPage, u32 a_ui32Line, const CKLocTextAccessor* a_pTexts, u32 a_ui32Text)
{
    CText2d* pLine = a_rPage.GetBoundObject<CText2d>(a_ui32Line);
    if (!pLine)
        return;
    const CKLocText* pText = a_pTexts ? a_pTexts->GetText(a_ui32Text) : nullptr;
    if (!pText)
        return pLine->SetStringA("No Text Defined");
    pLine->SetLocText(pText);
    pLine->BuildLines(); // also when it shows this text already
}

bool BuyOnPage(const CKLocTextAccessor* a_pTexts, u32 a_ui32Question, u32 a_ui32Price, const CKSoundList* a_pSounds)
{
    using Box = CFlashMessageBox2d;
    const CKLocText* pQuestion = a_pTexts ? a_pTexts->GetText(a_ui32Question) : nullptr;
    u32& rui32Money = CKQ4GameManager::Get()->GetCurrentPlayer()->m_ui32Money;
    if (!pQuestion || rui32Money < a_ui32Price ||
        Pages().m_pManager2d->m_pMessageBox->ShowLocMessage(pQuestion, Box::k_YesNo, Box::k_No) != Box::k_Yes)
        return false;
    PlayWidgetSound(a_pSounds, 0);
    rui32Money -= a_ui32Price;
    return true;
}
