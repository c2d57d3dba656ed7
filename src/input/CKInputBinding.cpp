#include "input/CKInputBinding.h"

#include <iterator>

u8 CKInputBinding::GetFilterLevel() const
{
    constexpr u8 k_ui8StickFilter = 64;
    constexpr u8 k_ui8TriggerFilter = 30;
    if (m_eKind != k_PadHalfAxis)
        return 0;
    return platform::PadAxis(m_ui16Code / 2) < platform::PadAxis::LeftTrigger ? k_ui8StickFilter : k_ui8TriggerFilter;
}

u16 CKInputBinding::GetGlyph(u32 a_ui32Variant) const
{
    constexpr u16 k_aui16FirstGlyphs[] = {0xE100, 0xE000, 0xE040, 0xE080}; // by kind
    if (m_eKind >= std::size(k_aui16FirstGlyphs))
        return k_ui16NoGlyph;
    return u16(k_aui16FirstGlyphs[m_eKind] + 2 * m_ui16Code + (a_ui32Variant == 1));
}
