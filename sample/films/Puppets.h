#pragma once

// A theatre of shadows: a lit sheet, and puppets between it and the lamp.

#include "authoring/FilmWriter.h"
#include "authoring/PenLetters.h"

#include <cmath>
#include <memory>

namespace theatre
{
constexpr i32 k_i32Width = 960;
constexpr i32 k_i32Height = 540;
constexpr u32 k_ui32Rate = 25;
constexpr f32 k_fFloor = 452.0f; // where puppets stand
constexpr f32 k_fHills = 0.6f;   // how much they darken the sheet

CKColour Mix(CKColour a_From, CKColour a_To, f32 a_fShare);

// What stands before the lamp; the alpha is the shadow.
class Shadows
{
public:
    void Draw(CKVector2 a_vFrom, CKVector2 a_vTo, f32 a_fRadius) { DrawPenLine(m_Ink, a_vFrom, a_vTo, a_fRadius); }
    template <class Height>
    void DrawGround(Height a_GetHeight, f32 a_fShade = 1.0f)
    {
        for (i32 x = 0; x < k_i32Width; ++x)
        {
            const f32 top = a_GetHeight(f32(x));
            for (i32 y = std::max(i32(top), 0); y < k_i32Height; ++y)
                m_Ink.At(x, y).a = std::max(m_Ink.At(x, y).a, u8(255.0f * a_fShade * std::min(f32(y + 1) - top, 1.0f)));
        }
    }
    f32 GetShade(std::size_t a_Pixel) const { return f32(m_Ink.m_aPixels[a_Pixel].a) / 255.0f; }

private:
    gfx::Image m_Ink{k_i32Width, k_i32Height, {0, 0, 0, 0}};
};

// Paper with the lamp behind it. Near puppets are black, far ones only darken it.
class Sheet
{
public:
    Sheet(CKColour a_Middle, CKColour a_Edge);
    void Show(const Shadows& a_rFar, const Shadows& a_rNear, f32 a_fLight, gfx::Image& a_rPicture) const;

    gfx::Image m_Paper{k_i32Width, k_i32Height};
};

// Made of sticks, like real ones.
struct Puppet
{
    enum class Hat : u8
    {
        Cap,
        Bun,
        Brim,
        None,
    };

    CKVector2 At(f32 a_fAhead, f32 a_fUp) const { return m_vFeet + CKVector2{m_fAhead * a_fAhead, -a_fUp} * m_fSize; }
    CKVector2 Draw(Shadows& a_rShadows) const; // answers where the hand is

    CKVector2 m_vFeet = {};
    f32 m_fSize = 150.0f;
    f32 m_fAhead = 1.0f;  // -1: to the left
    f32 m_fSteps = 0.0f;  // a whole number is one of two steps
    f32 m_fArm = 0.0f;    // degrees from hanging, forwards
    f32 m_fBelly = 0.08f; // half as thick
    Hat m_eHat = Hat::None;
};

void DrawTower(Shadows& a_rShadows, f32 a_fX, f32 a_fBelfry);
void DrawBell(Shadows& a_rShadows, CKVector2 a_vTop, f32 a_fSwing);
void DrawTree(Shadows& a_rShadows, CKVector2 a_vFoot, f32 a_fSize, f32 a_fBend);
void Shine(CKVector2 a_vLamp, f32 a_fReach, f32 a_fLight, gfx::Image& a_rPicture); // a warm light, with a bright middle

// The sheet is painted with the first frame: most who make the sample world need no films.
template <class Painter>
video::FilmDraft MakeFilm(f32 a_fSeconds, audio::Wave a_Music)
{
    const auto paint = [pPainter = std::shared_ptr<const Painter>()](u32 a_ui32Frame, gfx::Image& a_rPicture) mutable
    {
        if (!pPainter)
            pPainter = std::make_shared<Painter>();
        (*pPainter)(a_ui32Frame, a_rPicture);
    };
    return {.m_i32Width = k_i32Width,
            .m_i32Height = k_i32Height,
            .m_ui32Rate = k_ui32Rate,
            .m_ui32FrameCount = u32(a_fSeconds * k_ui32Rate),
            .m_Paint = paint,
            .m_aSoundTracks = {std::move(a_Music)}};
}
} // namespace theatre
