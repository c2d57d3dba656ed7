// What the pages are made of.

#include "authoring/Pictures.h"
#include "authoring/Plates.h"
#include "sample/sound/Sounds.h"
#include "sample/ui/Icons.h"
#include "sample/ui/Screens.h"

namespace
{
constexpr CKColour k_Paper = {248, 240, 224, 255};
constexpr CKColour k_Timber = {124, 86, 60, 255};
constexpr CKColour k_DarkTimber = {88, 58, 42, 255};
constexpr CKColour k_Gold = {240, 192, 72, 255};
constexpr CKColour k_Ink = {72, 48, 38, 255};
constexpr i32 k_i32Size = 256;

// Boards with a long grain.
CKColour GetTimber(CKColour a_Colour, i32 a_i32X, i32 a_i32Y)
{
    const f32 grain =
        GetNoise(a_i32X / 8 + 7, a_i32Y, 4, k_i32Size) * 0.6f + GetNoise(a_i32X, a_i32Y, 16, k_i32Size) * 0.4f;
    return Shade(a_Colour, 0.86f + grain * 0.28f);
}

// Lighter above, darker below.
void FillBoard(gfx::Image& a_rPicture, const PixelRect& a_rRect, f32 a_fRadius, CKColour a_Colour)
{
    FillRound(a_rPicture, a_rRect, a_fRadius, k_Ink);
    FillRound(a_rPicture, a_rRect.Shrink(3), a_fRadius - 3, Shade(a_Colour, 1.35f));
    const PixelRect face = {a_rRect.m_fLeft + 4, a_rRect.m_fTop + 8, a_rRect.m_fRight - 4, a_rRect.m_fBottom - 4};
    for (i32 y = 0; y < a_rPicture.m_i32Height; ++y)
        for (i32 x = 0; x < a_rPicture.m_i32Width; ++x)
            LayColour(a_rPicture.At(x, y), GetTimber(a_Colour, x, y), GetRoundCover(face, a_fRadius - 4, x, y));
}

gfx::Image PaintPage()
{
    gfx::Image page(k_i32Size, k_i32Size, {72, 48, 38, 0});
    const PixelRect whole = {2, 2, k_i32Size - 2, k_i32Size - 2};
    FillBoard(page, whole, 30, k_Timber);
    const PixelRect paper = whole.Shrink(26);
    FillRound(page, paper.Shrink(-3), 15, {40, 26, 22, 150}); // lies a little deeper
    for (i32 y = 0; y < k_i32Size; ++y)
        for (i32 x = 0; x < k_i32Size; ++x)
        {
            // Threads across and along; the frame's shadow falls on the upper edge.
            const f32 weave = GetNoise(x, y / 4, 2, k_i32Size) + GetNoise(x / 4 + 50, y, 2, k_i32Size);
            const f32 shadow = Ease(0.0f, 14.0f, f32(y) - paper.m_fTop) * 0.14f;
            LayColour(page.At(x, y), Shade(k_Paper, 0.83f + shadow + weave * 0.025f), GetRoundCover(paper, 12, x, y));
        }
    return page;
}

gfx::Image PaintHeader()
{
    gfx::Image header(k_i32Size, k_i32Size, {72, 48, 38, 0});
    const PixelRect whole = {2, 2, k_i32Size - 2, k_i32Size - 2};
    FillBoard(header, whole, 34, k_DarkTimber);
    const PixelRect line = whole.Shrink(22);
    for (i32 y = 0; y < k_i32Size; ++y)
        for (i32 x = 0; x < k_i32Size; ++x)
            LayColour(header.At(x, y), k_Gold, GetRoundCover(line, 16, x, y) - GetRoundCover(line.Shrink(5), 11, x, y));
    return header;
}

// White, for the colours of the button's states.
gfx::Image PaintButton()
{
    gfx::Image button(512, 80, {255, 255, 255, 0});
    const PixelRect whole = {2, 2, 510, 78};
    FillRound(button, whole, 26, {150, 128, 110, 255});
    FillRound(button, {4, 4, 508, 72}, 24, {255, 255, 255, 255});
    return button;
}

// White, for the colour of whoever shows it.
gfx::Image PaintArrow()
{
    constexpr i32 k_i32ArrowSize = 64;
    gfx::Image arrow(k_i32ArrowSize, k_i32ArrowSize, {255, 255, 255, 0});
    for (i32 y = 0; y < k_i32ArrowSize; ++y)
        for (i32 x = 0; x < k_i32ArrowSize; ++x)
        {
            const f32 half = (60.0f - f32(x)) * 0.5f; // of its height there
            const f32 inside = std::min(half - std::abs(f32(y) - 31.5f), f32(x) - 4.0f);
            arrow.At(x, y).a = u8(std::clamp(inside, 0.0f, 1.0f) * 255.0f);
        }
    return arrow;
}

gfx::Image PaintPointer()
{
    constexpr i32 k_i32PointerSize = 64;
    gfx::Image pointer(k_i32PointerSize, k_i32PointerSize, {72, 48, 38, 0});
    const auto cover = [](f32 a_fX, f32 a_fY, f32 a_fRim) // a dart that points up and left
    {
        const auto getSide = [](f32 a_fAlong, f32 a_fAcross)
        {
            const f32 side = (a_fAcross - 0.4f * a_fAlong) * 0.93f;
            const f32 notch = 28.0f - a_fAcross + (28.0f - a_fAlong) * 0.125f;
            return std::pair{side, notch};
        };
        const auto [upper, upperNotch] = getSide(a_fX, a_fY);
        const auto [left, leftNotch] = getSide(a_fY, a_fX);
        return std::clamp(std::min({upper, left, std::max(upperNotch, leftNotch)}) - a_fRim, 0.0f, 1.0f);
    };
    for (i32 y = 0; y < k_i32PointerSize; ++y)
        for (i32 x = 0; x < k_i32PointerSize; ++x)
        {
            LayColour(pointer.At(x, y), k_Ink, cover(f32(x), f32(y), 0.0f));
            LayColour(pointer.At(x, y), k_Gold, cover(f32(x), f32(y), 5.0f));
        }
    return pointer;
}
} // namespace

ScreenLook MakeLook(World& a_rWorld, SampleLevel& a_rLevel)
{
    const auto add = [&](const char* a_szName, const gfx::Image& a_rPicture)
    {
        gfx::Ref<gfx::Texture> pTexture = a_rLevel.AddTexture(a_szName, a_rPicture);
        pTexture->m_eAddressU = pTexture->m_eAddressV = gfx::Address::Clamp;
        return pTexture;
    };
    return {.m_pPage = add("UiPage", PaintPage()),
            .m_pHeader = add("UiHeader", PaintHeader()),
            .m_pButton = add("UiButton", PaintButton()),
            .m_pArrow = add("UiArrow", PaintArrow()),
            .m_pPointer = add("UiPointer", PaintPointer()),
            .m_pBarRoom = add("UiBarRoom", PaintBarRoom()),
            .m_Text = k_Ink,
            .m_FocusedText = {56, 34, 26, 255},
            .m_Title = k_Gold,
            .m_Button = {232, 216, 188, 255},
            .m_Focus = k_Gold,
            .m_pButtonSounds = Sounds(a_rWorld, a_rLevel).AddButtons()};
}
