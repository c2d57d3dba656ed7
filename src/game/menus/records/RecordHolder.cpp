#include "game/menus/records/RecordHolder.h"

#include "game/CKQ4GameManager.h"
#include "ui/menu/CKMenuInterfaceBase.h"
#include "ui/widgets/CBillboard2d.h"

static constexpr std::u16string_view k_sLetters = u"ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789";

void ShowPortrait(const CKMenuInterfaceBase& a_rPage, u32 a_ui32Bound, u8 a_ui8Character)
{
    const auto& rapPortraits = CKQ4GameManager::Get()->m_HudRules.m_apCharacterPortraits;
    if (CBillboard2d* pPortrait = a_rPage.GetBoundObject<CBillboard2d>(a_ui32Bound))
        pPortrait->SetTexture(a_ui8Character < rapPortraits.size() ? rapPortraits[a_ui8Character] : nullptr);
}

void ShowPlayerMarks(const CKMenuInterfaceBase& a_rPage, u32 a_ui32FirstBound, u32 a_ui32Player)
{
    for (u32 i = 0; i < k_ui32InputPlayerCount; ++i)
        if (CWidget2dBase* pMark = a_rPage.GetBoundObject<CWidget2dBase>(a_ui32FirstBound + i))
            i == a_ui32Player ? pMark->Show() : pMark->Hide();
}

char16_t StepLetter(char16_t a_cLetter, bool a_bForward)
{
    const std::size_t step = a_bForward ? 1 : k_sLetters.size() - 1;
    return k_sLetters[(k_sLetters.find(a_cLetter) + step) % k_sLetters.size()];
}
