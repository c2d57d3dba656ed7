#include "sample/films/Puppets.h"

#include "authoring/Pictures.h"

namespace theatre
{
CKColour Mix(CKColour a_From, CKColour a_To, f32 a_fShare)
{
    const auto mix = [=](u8 a_ui8From, u8 a_ui8To) { return u8(std::lerp(f32(a_ui8From), f32(a_ui8To), a_fShare)); };
    return {mix(a_From.r, a_To.r), mix(a_From.g, a_To.g), mix(a_From.b, a_To.b)};
}

Sheet::Sheet(CKColour a_Middle, CKColour a_Edge)
{
    constexpr i32 k_i32Grain = 1024;
    for (i32 y = 0; y < k_i32Height; ++y)
        for (i32 x = 0; x < k_i32Width; ++x)
        {
            const f32 away = std::hypot(f32(x) / k_i32Width - 0.5f, (f32(y) / k_i32Height - 0.46f) * 0.8f);
            m_Paper.At(x, y) =
                Shade(Mix(a_Middle, a_Edge, Ease(0.05f, 0.58f, away)), 0.94f + 0.12f * GetNoise(x, y, 4, k_i32Grain));
        }
}

void Sheet::Show(const Shadows& a_rFar, const Shadows& a_rNear, f32 a_fLight, gfx::Image& a_rPicture) const
{
    constexpr CKColour k_Near = {34, 18, 22};
    constexpr f32 k_fFarShade = 0.7f;
    for (std::size_t i = 0; i < a_rPicture.m_aPixels.size(); ++i)
    {
        const CKColour behind = Shade(m_Paper.m_aPixels[i], a_fLight * (1.0f - k_fFarShade * a_rFar.GetShade(i)));
        a_rPicture.m_aPixels[i] = Mix(behind, k_Near, 0.96f * a_rNear.GetShade(i));
    }
}

CKVector2 Puppet::Draw(Shadows& a_rShadows) const
{
    const f32 swing = 0.17f * std::sin(m_fSteps * k_fTwoPi);
    const auto draw = [&](CKVector2 a_vFrom, CKVector2 a_vTo, f32 a_fRadius)
    { a_rShadows.Draw(a_vFrom, a_vTo, a_fRadius * m_fSize); };
    for (const f32 side : {-1.0f, 1.0f})
    {
        const f32 lift = 0.05f * std::max(0.0f, side * std::cos(m_fSteps * k_fTwoPi)) * (swing != 0.0f);
        draw(At(0, 0.42f), At(side * swing, 0.03f + lift), 0.035f);
        draw(At(side * swing, 0.03f + lift), At(side * swing + 0.07f, 0.025f + lift), 0.03f);
    }
    draw(At(0, 0.44f), At(0.01f, 0.66f), m_fBelly);
    draw(At(0.03f, 0.88f), At(0.04f, 0.88f), 0.105f);
    draw(At(0.13f, 0.87f), At(0.16f, 0.86f), 0.018f); // nose
    if (m_eHat == Hat::Cap)
        draw(At(-0.08f, 0.97f), At(0.07f, 0.98f), 0.05f);
    else if (m_eHat == Hat::Bun)
        draw(At(-0.1f, 0.97f), At(-0.1f, 0.97f), 0.06f);
    else if (m_eHat == Hat::Brim)
    {
        draw(At(-0.17f, 0.96f), At(0.22f, 0.97f), 0.018f);
        draw(At(-0.03f, 1.04f), At(0.08f, 1.04f), 0.07f);
    }
    const f32 arm = m_fArm * k_fTwoPi / 360.0f;
    const CKVector2 vHand = At(0.02f + 0.32f * std::sin(arm), 0.7f - 0.32f * std::cos(arm));
    draw(At(0.02f, 0.7f), vHand, 0.03f);
    return vHand;
}

void DrawTower(Shadows& a_rShadows, f32 a_fX, f32 a_fBelfry)
{
    constexpr f32 k_fHalf = 62.0f, k_fRoom = 176.0f;
    for (f32 x = -k_fHalf + 8.0f; x < k_fHalf; x += 9.0f)
        a_rShadows.Draw({a_fX + x, a_fBelfry + 8.0f}, {a_fX + x, k_fFloor + 10.0f}, 8.0f);
    a_rShadows.Draw({a_fX - k_fHalf - 14.0f, a_fBelfry + 5.0f}, {a_fX + k_fHalf + 14.0f, a_fBelfry + 5.0f}, 5.0f);
    for (const f32 x : {-k_fHalf, k_fHalf})
        a_rShadows.Draw({a_fX + x, a_fBelfry}, {a_fX + x, a_fBelfry - k_fRoom}, 5.0f);
    for (f32 y = 0.0f; y < 74.0f; y += 4.0f)
    {
        const f32 half = (k_fHalf + 20.0f) * (1.0f - y / 76.0f);
        a_rShadows.Draw({a_fX - half, a_fBelfry - k_fRoom - y}, {a_fX + half, a_fBelfry - k_fRoom - y}, 3.0f);
    }
}

void DrawBell(Shadows& a_rShadows, CKVector2 a_vTop, f32 a_fSwing)
{
    for (f32 y = 0.0f; y < 56.0f; y += 3.0f)
    {
        const f32 half = 13.0f + 17.0f * Ease(8.0f, 56.0f, y);
        const f32 x = a_vTop.x + a_fSwing * y;
        a_rShadows.Draw({x - half, a_vTop.y + y}, {x + half, a_vTop.y + y}, 3.0f);
    }
}

void DrawTree(Shadows& a_rShadows, CKVector2 a_vFoot, f32 a_fSize, f32 a_fBend)
{
    const auto at = [&](f32 a_fX, f32 a_fUp) {
        return a_vFoot + CKVector2{a_fX + a_fBend * a_fUp * a_fUp, -a_fUp} * a_fSize;
    };
    a_rShadows.Draw(at(0, -0.1f), at(0, 0.6f), 0.045f * a_fSize);
    for (const CKVector2& v : {CKVector2{-0.14f, 0.66f}, CKVector2{0.15f, 0.7f}, CKVector2{0, 0.88f}})
        a_rShadows.Draw(at(v.x, v.y), at(v.x, v.y), 0.17f * a_fSize);
}

void Shine(CKVector2 a_vLamp, f32 a_fReach, f32 a_fLight, gfx::Image& a_rPicture)
{
    const auto add = [](u8 a_ui8, f32 a_f) { return u8(std::min(f32(a_ui8) + a_f, 255.0f)); };
    for (i32 y = std::max(i32(a_vLamp.y - a_fReach), 0); y < std::min(i32(a_vLamp.y + a_fReach), k_i32Height); ++y)
        for (i32 x = std::max(i32(a_vLamp.x - a_fReach), 0); x < std::min(i32(a_vLamp.x + a_fReach), k_i32Width); ++x)
        {
            const f32 away = std::hypot(f32(x) - a_vLamp.x, f32(y) - a_vLamp.y) / a_fReach;
            const f32 light = a_fLight * (0.5f * Ease(1.0f, 0.0f, away) + 0.9f * Ease(0.125f, 0.04f, away));
            CKColour& rPixel = a_rPicture.At(x, y);
            rPixel = {add(rPixel.r, light * 255.0f), add(rPixel.g, light * 176.0f), add(rPixel.b, light * 70.0f)};
        }
}
} // namespace theatre
