#include "authoring/PenLetters.h"

#include "authoring/Ease.h"

#include <algorithm>
#include <cmath>
#include <map>

namespace
{
using Stroke = std::vector<CKVector2>;

Stroke Arc(CKVector2 a_vCentre, CKVector2 a_vRadii, f32 a_fFromDegrees, f32 a_fToDegrees)
{
    constexpr u32 k_ui32Steps = 20;
    Stroke arc;
    for (u32 i = 0; i <= k_ui32Steps; ++i)
    {
        const f32 angle = std::lerp(a_fFromDegrees, a_fToDegrees, f32(i) / k_ui32Steps) * k_fTwoPi / 360.0f;
        arc.push_back({a_vCentre.x + a_vRadii.x * std::cos(angle), a_vCentre.y - a_vRadii.y * std::sin(angle)});
    }
    return arc;
}

Stroke Dot(f32 a_fX, f32 a_fY)
{
    return {{a_fX, a_fY}, {a_fX, a_fY}};
}

using Letters = std::map<char16_t, PenLetter>;

Letters MakeCapitals()
{
    const Stroke stem = {{0, 0}, {0, 1}};
    const Stroke round = Arc({0.48f, 0.5f}, {0.48f, 0.5f}, 0, 360);
    return {
        {u'A', {0.8f, {{{0, 1}, {0.4f, 0}, {0.8f, 1}}, {{0.14f, 0.68f}, {0.66f, 0.68f}}}}},
        {u'B',
         {0.58f,
          {{{0.25f, 0}, {0, 0}, {0, 1}, {0.3f, 1}},
           Arc({0.25f, 0.24f}, {0.24f, 0.24f}, 90, -90),
           {{0, 0.48f}, {0.3f, 0.48f}},
           Arc({0.3f, 0.74f}, {0.28f, 0.26f}, 90, -90)}}},
        {u'C', {0.8f, {Arc({0.48f, 0.5f}, {0.48f, 0.5f}, 48, 312)}}},
        {u'D', {0.76f, {{{0.28f, 0}, {0, 0}, {0, 1}, {0.28f, 1}}, Arc({0.28f, 0.5f}, {0.48f, 0.5f}, 90, -90)}}},
        {u'E', {0.5f, {{{0.5f, 0}, {0, 0}, {0, 1}, {0.5f, 1}}, {{0, 0.5f}, {0.42f, 0.5f}}}}},
        {u'F', {0.5f, {{{0.5f, 0}, {0, 0}, {0, 1}}, {{0, 0.5f}, {0.42f, 0.5f}}}}},
        {u'G', {0.94f, {Arc({0.48f, 0.5f}, {0.48f, 0.5f}, 48, 356), {{0.94f, 0.54f}, {0.56f, 0.54f}}}}},
        {u'H', {0.7f, {stem, {{0.7f, 0}, {0.7f, 1}}, {{0, 0.5f}, {0.7f, 0.5f}}}}},
        {u'I', {0.0f, {stem}}},
        {u'J', {0.4f, {{{0.4f, 0}, {0.4f, 0.72f}}, Arc({0.2f, 0.72f}, {0.2f, 0.28f}, 0, -165)}}},
        {u'K', {0.6f, {stem, {{0.56f, 0}, {0, 0.6f}}, {{0.2f, 0.4f}, {0.6f, 1}}}}},
        {u'L', {0.5f, {{{0, 0}, {0, 1}, {0.5f, 1}}}}},
        {u'M', {0.86f, {{{0, 1}, {0, 0}, {0.43f, 0.68f}, {0.86f, 0}, {0.86f, 1}}}}},
        {u'N', {0.72f, {{{0, 1}, {0, 0}, {0.72f, 1}, {0.72f, 0}}}}},
        {u'O', {0.96f, {round}}},
        {u'P',
         {0.54f,
          {{{0.27f, 0}, {0, 0}, {0, 1}}, Arc({0.27f, 0.27f}, {0.27f, 0.27f}, 90, -90), {{0, 0.54f}, {0.27f, 0.54f}}}}},
        {u'Q', {0.96f, {round, {{0.6f, 0.72f}, {0.92f, 1.06f}}}}},
        {u'R',
         {0.6f,
          {{{0.27f, 0}, {0, 0}, {0, 1}},
           Arc({0.27f, 0.27f}, {0.27f, 0.27f}, 90, -90),
           {{0, 0.54f}, {0.27f, 0.54f}, {0.6f, 1}}}}},
        {u'S', {0.58f, {Arc({0.3f, 0.24f}, {0.27f, 0.24f}, 35, 270), Arc({0.29f, 0.74f}, {0.29f, 0.26f}, 90, -150)}}},
        {u'T', {0.7f, {{{0, 0}, {0.7f, 0}}, {{0.35f, 0}, {0.35f, 1}}}}},
        {u'U',
         {0.7f, {{{0, 0}, {0, 0.65f}}, Arc({0.35f, 0.65f}, {0.35f, 0.35f}, 180, 360), {{0.7f, 0.65f}, {0.7f, 0}}}}},
        {u'V', {0.76f, {{{0, 0}, {0.38f, 1}, {0.76f, 0}}}}},
        {u'W', {1.08f, {{{0, 0}, {0.27f, 1}, {0.54f, 0.1f}, {0.81f, 1}, {1.08f, 0}}}}},
        {u'X', {0.7f, {{{0, 0}, {0.7f, 1}}, {{0.7f, 0}, {0, 1}}}}},
        {u'Y', {0.7f, {{{0, 0}, {0.35f, 0.5f}, {0.7f, 0}}, {{0.35f, 0.5f}, {0.35f, 1}}}}},
        {u'Z', {0.66f, {{{0, 0}, {0.64f, 0}, {0, 1}, {0.66f, 1}}}}},
    };
}

void AddDigitsAndMarks(Letters& a_raLetters)
{
    a_raLetters.merge(Letters{
        {u'0', {0.64f, {Arc({0.32f, 0.5f}, {0.32f, 0.5f}, 0, 360)}}},
        {u'1', {0.2f, {{{0, 0.2f}, {0.2f, 0}, {0.2f, 1}}}}},
        {u'2', {0.58f, {Arc({0.28f, 0.28f}, {0.28f, 0.28f}, 170, -30), {{0.52f, 0.42f}, {0, 1}, {0.58f, 1}}}}},
        {u'3', {0.56f, {Arc({0.27f, 0.24f}, {0.25f, 0.24f}, 150, -90), Arc({0.27f, 0.74f}, {0.29f, 0.26f}, 90, -150)}}},
        {u'4', {0.66f, {{{0.5f, 1}, {0.5f, 0}, {0, 0.7f}, {0.66f, 0.7f}}}}},
        {u'5', {0.56f, {{{0.5f, 0}, {0.08f, 0}, {0.04f, 0.47f}}, Arc({0.27f, 0.68f}, {0.29f, 0.32f}, 140, -150)}}},
        {u'6', {0.6f, {{{0.46f, 0}, {0.05f, 0.55f}}, Arc({0.3f, 0.7f}, {0.3f, 0.3f}, 0, 360)}}},
        {u'7', {0.56f, {{{0, 0}, {0.56f, 0}, {0.18f, 1}}}}},
        {u'8', {0.58f, {Arc({0.29f, 0.24f}, {0.24f, 0.24f}, 0, 360), Arc({0.29f, 0.74f}, {0.29f, 0.26f}, 0, 360)}}},
        {u'9', {0.6f, {Arc({0.3f, 0.3f}, {0.3f, 0.3f}, 0, 360), {{0.55f, 0.45f}, {0.14f, 1}}}}},
        {u' ', {0.3f, {}}},
        {u'\u00A0', {0.3f, {}}},
        {u'.', {0.0f, {Dot(0, 1)}}},
        {u',', {0.08f, {{{0.08f, 0.98f}, {0, 1.16f}}}}},
        {u':', {0.0f, {Dot(0, 0.4f), Dot(0, 1)}}},
        {u'!', {0.0f, {{{0, 0}, {0, 0.68f}}, Dot(0, 1)}}},
        {u'?',
         {0.5f, {Arc({0.25f, 0.25f}, {0.25f, 0.25f}, 160, -60), {{0.375f, 0.466f}, {0.25f, 0.7f}}, Dot(0.25f, 1)}}},
        {u'\'', {0.0f, {{{0, 0}, {0, 0.2f}}}}},
        {u'-', {0.3f, {{{0, 0.55f}, {0.3f, 0.55f}}}}},
        {u'/', {0.4f, {{{0.4f, 0}, {0, 1}}}}},
        {u'\u2190', {0.9f, {{{0.9f, 0.5f}, {0, 0.5f}}, {{0.36f, 0.14f}, {0, 0.5f}, {0.36f, 0.86f}}}}},
        {u'\u2191', {0.72f, {{{0.36f, 1}, {0.36f, 0.1f}}, {{0, 0.46f}, {0.36f, 0.1f}, {0.72f, 0.46f}}}}},
        {u'\u2192', {0.9f, {{{0, 0.5f}, {0.9f, 0.5f}}, {{0.54f, 0.14f}, {0.9f, 0.5f}, {0.54f, 0.86f}}}}},
        {u'\u2193', {0.72f, {{{0.36f, 0}, {0.36f, 0.9f}}, {{0, 0.54f}, {0.36f, 0.9f}, {0.72f, 0.54f}}}}},
    });
}

void AddAccents(Letters& a_raLetters)
{
    constexpr f32 k_fFoot = -0.16f;
    constexpr f32 k_fTop = -0.32f;
    const Stroke acute = {{-0.06f, k_fFoot}, {0.1f, k_fTop}};
    const Stroke grave = {{0.06f, k_fFoot}, {-0.1f, k_fTop}};
    const Stroke roof = {{-0.15f, k_fFoot}, {0, k_fTop}, {0.15f, k_fFoot}};
    const Stroke left = Dot(-0.13f, -0.22f);
    const Stroke right = Dot(0.13f, -0.22f);
    const Stroke tail = {{0.04f, 1}, {0.09f, 1.1f}, {0, 1.2f}, {-0.06f, 1.18f}};
    const std::tuple<char16_t, char16_t, std::vector<Stroke>> aAccented[] = {
        {u'\u00C0', u'A', {grave}},       {u'\u00C2', u'A', {roof}},        {u'\u00C4', u'A', {left, right}},
        {u'\u00C7', u'C', {tail}},        {u'\u00C8', u'E', {grave}},       {u'\u00C9', u'E', {acute}},
        {u'\u00CA', u'E', {roof}},        {u'\u00CB', u'E', {left, right}}, {u'\u00CE', u'I', {roof}},
        {u'\u00CF', u'I', {left, right}}, {u'\u00D4', u'O', {roof}},        {u'\u00D6', u'O', {left, right}},
        {u'\u00D9', u'U', {grave}},       {u'\u00DB', u'U', {roof}},        {u'\u00DC', u'U', {left, right}},
    };
    for (const auto& [cLetter, cBase, aMarks] : aAccented)
    {
        PenLetter letter = a_raLetters.at(cBase);
        for (Stroke mark : aMarks)
        {
            for (CKVector2& rvPoint : mark)
                rvPoint.x += letter.m_fWidth * 0.5f;
            letter.m_aStrokes.push_back(std::move(mark));
        }
        a_raLetters[cLetter] = std::move(letter);
    }
}

const Letters& GetLetters()
{
    static const Letters s_Letters = []
    {
        Letters letters = MakeCapitals();
        AddDigitsAndMarks(letters);
        AddAccents(letters);
        return letters;
    }();
    return s_Letters;
}
} // namespace

const PenLetter* FindPenLetter(char16_t a_cLetter)
{
    const auto letter = GetLetters().find(a_cLetter);
    return letter == GetLetters().end() ? nullptr : &letter->second;
}

std::u16string GetPenLetters()
{
    std::u16string sLetters;
    for (const auto& [cLetter, letter] : GetLetters())
        sLetters += cLetter;
    return sLetters;
}

void DrawPenLine(gfx::Image& a_rInk, CKVector2 a_vFrom, CKVector2 a_vTo, f32 a_fRadius)
{
    const f32 dx = a_vTo.x - a_vFrom.x;
    const f32 dy = a_vTo.y - a_vFrom.y;
    const f32 reach = a_fRadius + 1.0f;
    const i32 left = std::max(i32(std::min(a_vFrom.x, a_vTo.x) - reach), 0);
    const i32 top = std::max(i32(std::min(a_vFrom.y, a_vTo.y) - reach), 0);
    const i32 right = std::min(i32(std::max(a_vFrom.x, a_vTo.x) + reach) + 1, a_rInk.m_i32Width);
    const i32 bottom = std::min(i32(std::max(a_vFrom.y, a_vTo.y) + reach) + 1, a_rInk.m_i32Height);
    for (i32 y = top; y < bottom; ++y)
        for (i32 x = left; x < right; ++x)
        {
            const CKVector2 v = {f32(x) - a_vFrom.x, f32(y) - a_vFrom.y};
            const f32 along = std::clamp((v.x * dx + v.y * dy) / std::max(dx * dx + dy * dy, 1e-6f), 0.0f, 1.0f);
            const f32 distance = std::hypot(v.x - dx * along, v.y - dy * along);
            u8& rui8Alpha = a_rInk.At(x, y).a;
            rui8Alpha = std::max(rui8Alpha, u8(255.0f * Ease(reach, reach - 1.6f, distance)));
        }
}

void DrawPenLetter(gfx::Image& a_rInk, const PenLetter& a_rLetter, CKVector2 a_vCorner, f32 a_fSize, f32 a_fPen)
{
    for (const Stroke& rStroke : a_rLetter.m_aStrokes)
        for (std::size_t i = 1; i < rStroke.size(); ++i)
            DrawPenLine(a_rInk, a_vCorner + rStroke[i - 1] * a_fSize, a_vCorner + rStroke[i] * a_fSize, a_fPen);
}

void WritePenLine(gfx::Image& a_rInk, std::u16string_view a_sText, f32 a_fTop, f32 a_fSize, f32 a_fGap, f32 a_fPen)
{
    f32 width = -a_fGap;
    for (const char16_t cLetter : a_sText)
        width += FindPenLetter(cLetter)->m_fWidth * a_fSize + a_fGap;
    f32 left = (f32(a_rInk.m_i32Width) - width) / 2.0f;
    for (const char16_t cLetter : a_sText)
    {
        const PenLetter& rLetter = *FindPenLetter(cLetter);
        DrawPenLetter(a_rInk, rLetter, {left, a_fTop}, a_fSize, a_fPen);
        left += rLetter.m_fWidth * a_fSize + a_fGap;
    }
}
