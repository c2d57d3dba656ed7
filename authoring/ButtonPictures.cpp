// Keys, pad buttons and mouse as a text shows them: "Press [E]".

#include "authoring/FontWriter.h"
#include "authoring/OutlineFont.h"
#include "authoring/PenLetters.h"
#include "authoring/Plates.h"
#include "input/CKInputBinding.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

using platform::Key;
using platform::MouseButton;
using platform::PadAxis;
using platform::PadButton;

namespace
{
constexpr CKColour k_Cap = {248, 240, 224, 255};
constexpr CKColour k_Side = {176, 140, 104, 255};
constexpr CKColour k_Ink = {64, 44, 36, 255};
constexpr CKColour k_Gold = {240, 192, 72, 255};

class ButtonPainter
{
public:
    ButtonPainter(const std::filesystem::path& a_rFont, u32 a_ui32Size)
        : m_i32Size(i32(a_ui32Size)), m_Large(a_rFont, a_ui32Size * 17 / 20), m_Small(a_rFont, a_ui32Size / 2)
    {
    }

    // A cap that lies on its side's edge, and goes down when it is pressed. Round ones are a pad's.
    void Add(CKInputBinding a_Binding, std::u16string_view a_sLabel, bool a_bRound = false, CKColour a_Colour = k_Cap)
    {
        const bool wide = a_sLabel.size() > 1;
        const OutlineFont& rFont = wide ? m_Small : m_Large;
        const i32 lineHeight = wide ? m_i32Size / 2 : m_i32Size * 17 / 20;
        const bool byPen = a_sLabel.back() >= u'\u2190' || a_sLabel == u"Q"; // the font's looks like a 0
        const PenLetter* pDrawn = a_sLabel == u"I" ? &m_Barred : byPen ? FindPenLetter(a_sLabel.back()) : nullptr;
        if (pDrawn)
            a_sLabel.remove_suffix(1);
        const f32 drawnSize = f32(lineHeight) * 0.5f;
        const i32 letters = rFont.GetWidth(a_sLabel);
        const i32 text = letters + (pDrawn ? i32(pDrawn->m_fWidth * drawnSize) : 0);
        const i32 width = std::max(m_i32Size, text + m_i32Size / 2);
        for (u32 pressed = 0; pressed < 2; ++pressed)
        {
            const f32 size = f32(m_i32Size);
            const f32 down = pressed ? 0.07f * size : 0.0f;
            const f32 radius = a_bRound ? 0.4f * size : 0.16f * size;
            const PixelRect whole = {0.06f * size, 0.1f * size, f32(width) - 0.06f * size, 0.98f * size};
            const PixelRect side = whole.Shrink(2);
            PixelRect top = side.Move(down);
            top.m_fBottom = 0.86f * size + down;
            gfx::Image picture(width, m_i32Size, {255, 255, 255, 0});
            FillRound(picture, whole, radius, k_Ink);
            FillRound(picture, side, radius - 2, k_Side);
            FillRound(picture, top, radius - 2, pressed ? k_Gold : a_Colour);
            gfx::Image ink(width, m_i32Size, {0, 0, 0, 0});
            const i32 line = i32(0.48f * size + down) - lineHeight / 2;
            const i32 left = (width - text) / 2;
            rFont.Draw(ink, a_sLabel, left, line);
            if (pDrawn)
                DrawPenLetter(ink, *pDrawn, {f32(left + letters), f32(line) + drawnSize * 0.5f}, drawnSize,
                              0.05f * size);
            for (std::size_t i = 0; i < ink.m_aPixels.size(); ++i)
                LayColour(picture.m_aPixels[i], k_Ink, f32(ink.m_aPixels[i].a) / 255.0f);
            m_aPictures.push_back({a_Binding.GetGlyph(pressed), std::move(picture)});
        }
    }

    GlyphPictures m_aPictures;

private:
    const PenLetter m_Barred = {
        0.5f,
        {{{0, 0}, {0.5f, 0}}, {{0.25f, 0}, {0.25f, 1}}, {{0, 1}, {0.5f, 1}}}}; // a mere stem would look like a bar
    const i32 m_i32Size;
    const OutlineFont m_Large;
    const OutlineFont m_Small;
};

void AddKeys(ButtonPainter& a_rPainter)
{
    for (u16 i = 0; i < 26; ++i)
        a_rPainter.Add(Key(u16(Key::A) + i), std::u16string(1, char16_t(u'A' + i)));
    for (u16 i = 0; i < 10; ++i)
    {
        const std::u16string sDigit(1, char16_t(u'0' + (i + 1) % 10));
        a_rPainter.Add(Key(u16(Key::Digit1) + i), sDigit);
        a_rPainter.Add(Key(u16(Key::Numpad1) + i), u"Num " + sDigit);
    }
    for (u16 i = 0; i < 12; ++i)
        a_rPainter.Add(Key(u16(Key::F1) + i), i < 9 ? std::u16string{u'F', char16_t(u'1' + i)}
                                                    : std::u16string{u'F', u'1', char16_t(u'0' + i - 9)});
    const std::pair<Key, const char16_t*> aKeys[] = {
        {Key::Return, u"Enter"},
        {Key::Escape, u"Esc"},
        {Key::Backspace, u"Back"},
        {Key::Tab, u"Tab"},
        {Key::Space, u"Space"},
        {Key::Minus, u"-"},
        {Key::Equals, u"="},
        {Key::LeftBracket, u"["},
        {Key::RightBracket, u"]"},
        {Key::Backslash, u"\\"},
        {Key::Semicolon, u";"},
        {Key::Apostrophe, u"'"},
        {Key::Grave, u"`"},
        {Key::Comma, u","},
        {Key::Period, u"."},
        {Key::Slash, u"/"},
        {Key::CapsLock, u"Caps"},
        {Key::PrintScreen, u"Print"},
        {Key::ScrollLock, u"Scroll"},
        {Key::Pause, u"Pause"},
        {Key::Insert, u"Ins"},
        {Key::Home, u"Home"},
        {Key::PageUp, u"Pg Up"},
        {Key::Delete, u"Del"},
        {Key::End, u"End"},
        {Key::PageDown, u"Pg Dn"},
        {Key::NumLock, u"Num"},
        {Key::NumpadDivide, u"Num /"},
        {Key::NumpadMultiply, u"Num *"},
        {Key::NumpadMinus, u"Num -"},
        {Key::NumpadPlus, u"Num +"},
        {Key::NumpadEnter, u"Num Enter"},
        {Key::NumpadPeriod, u"Num ."},
        {Key::NonUsBackslash, u"<"},
        {Key::LeftControl, u"Ctrl"},
        {Key::LeftShift, u"Shift"},
        {Key::LeftAlt, u"Alt"},
        {Key::LeftSuper, u"Super"},
        {Key::RightControl, u"R Ctrl"},
        {Key::RightShift, u"R Shift"},
        {Key::RightAlt, u"Alt Gr"},
        {Key::RightSuper, u"R Super"},
        {Key::Right, u"\u2192"},
        {Key::Left, u"\u2190"},
        {Key::Down, u"\u2193"},
        {Key::Up, u"\u2191"},
    };
    for (const auto& [eKey, szLabel] : aKeys)
        a_rPainter.Add(eKey, szLabel);
}

void AddPad(ButtonPainter& a_rPainter)
{
    const std::tuple<PadButton, const char16_t*, CKColour> aButtons[] = {
        {PadButton::South, u"A", {176, 208, 120, 255}},
        {PadButton::East, u"B", {232, 136, 112, 255}},
        {PadButton::West, u"X", {136, 184, 224, 255}},
        {PadButton::North, u"Y", {240, 208, 112, 255}},
        {PadButton::Back, u"Back", k_Cap},
        {PadButton::Guide, u"Guide", k_Cap},
        {PadButton::Start, u"Start", k_Cap},
        {PadButton::LeftStick, u"LS", k_Cap},
        {PadButton::RightStick, u"RS", k_Cap},
        {PadButton::LeftShoulder, u"LB", k_Cap},
        {PadButton::RightShoulder, u"RB", k_Cap},
        {PadButton::Up, u"\u2191", k_Cap},
        {PadButton::Down, u"\u2193", k_Cap},
        {PadButton::Left, u"\u2190", k_Cap},
        {PadButton::Right, u"\u2192", k_Cap},
    };
    for (const auto& [eButton, szLabel, colour] : aButtons)
        a_rPainter.Add(eButton, szLabel, true, colour);
    const std::pair<PadAxis, std::array<const char16_t*, 2>> aAxes[] = {
        {PadAxis::LeftX, {u"L \u2190", u"L \u2192"}},  {PadAxis::LeftY, {u"L \u2191", u"L \u2193"}},
        {PadAxis::RightX, {u"R \u2190", u"R \u2192"}}, {PadAxis::RightY, {u"R \u2191", u"R \u2193"}},
        {PadAxis::LeftTrigger, {u"LT", u"LT"}},        {PadAxis::RightTrigger, {u"RT", u"RT"}},
    };
    for (const auto& [eAxis, aszLabels] : aAxes)
        for (u32 half = 0; half < 2; ++half)
            a_rPainter.Add({eAxis, half == 1}, aszLabels[half], true);
}

void AddMouse(ButtonPainter& a_rPainter)
{
    const std::pair<MouseButton, const char16_t*> aButtons[] = {{MouseButton::Left, u"Mouse L"},
                                                                {MouseButton::Middle, u"Mouse M"},
                                                                {MouseButton::Right, u"Mouse R"},
                                                                {MouseButton::Extra1, u"Mouse 4"},
                                                                {MouseButton::Extra2, u"Mouse 5"}};
    for (const auto& [eButton, szLabel] : aButtons)
        a_rPainter.Add(eButton, szLabel);
}
} // namespace

GlyphPictures DrawButtons(const std::filesystem::path& a_rLabelFont, u32 a_ui32Size)
{
    ButtonPainter painter(a_rLabelFont, a_ui32Size);
    AddKeys(painter);
    AddPad(painter);
    AddMouse(painter);
    return std::move(painter.m_aPictures);
}
