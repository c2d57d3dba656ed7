#include "sample/levels/trials/Dial.h"

#include "contests/CKContestDial.h"
#include "render/CNode.h"
#include "render/CSGRootNode.h"
#include "sample/levels/trials/Shore.h"
#include "sample/props/Palette.h"
#include "sample/sound/Noises.h"

#include <algorithm>
#include <cmath>

namespace
{
// A quarter of a ring: green in its middle, where the best angle is.
Model MakeDial()
{
    constexpr u32 k_ui32Fields = 18;
    constexpr f32 k_fInner = 1.75f, k_fOuter = 2.05f;
    const auto getPoint = [](u32 a_ui32Field, f32 a_fRadius)
    {
        const f32 turn = f32(a_ui32Field) / f32(k_ui32Fields) * 0.5f * k_fPi;
        return CKVector3{0, std::sin(turn) * a_fRadius, std::cos(turn) * a_fRadius};
    };
    Model dial;
    for (u32 i = 0; i < k_ui32Fields; ++i)
    {
        const u32 off = std::max(i, k_ui32Fields - 1 - i) - k_ui32Fields / 2;
        const Tint& rTint = off < 2 ? k_Green : off < 5 ? k_Yellow : k_Red;
        dial.AddCloth({Stuff::Plain, rTint}, {getPoint(i, k_fInner), getPoint(i, k_fOuter), getPoint(i + 1, k_fOuter),
                                              getPoint(i + 1, k_fInner)});
    }
    return dial;
}
} // namespace

void AddDial(Shore& a_rShore, CKContestDial& a_rDial)
{
    const Place place = {{0, 1.0f, 0}, -90.0f}; // it is lit as it stands there
    Model needle;
    needle.AddBeam(k_Timber, {0, 0, 0.5f}, {0, 0, 1.9f}, 0.07f);
    needle.AddBeam(k_Gold, {0, 0, 1.5f}, {0, 0, 2.2f}, 0.13f);
    CSGBranch& rRoot = *a_rShore.m_Shop.m_rLevel.m_pSceneRoot;
    a_rDial = {a_rShore.m_Shop.m_Stage.AddMovable(MakeDial(), rRoot, place),
               a_rShore.m_Shop.m_Stage.AddMovable(std::move(needle), rRoot, place)};
    a_rDial.Hide();
}

audio::Wave MakeDrumRoll(f32 a_fSeconds)
{
    const audio::Wave stroke = MakeThud(0.12f, 130.0f, 0.8f);
    audio::Wave roll;
    roll.m_ui32Rate = stroke.m_ui32Rate;
    roll.m_aSamples.resize(std::size_t(a_fSeconds * f32(stroke.m_ui32Rate)));
    for (f32 time = 0.0f; time < a_fSeconds; time += std::lerp(0.1f, 0.06f, time / a_fSeconds))
    {
        const f32 volume = std::lerp(0.3f, 0.9f, time / a_fSeconds);
        const std::size_t first = std::size_t(time * f32(stroke.m_ui32Rate));
        for (std::size_t i = 0; i < stroke.m_aSamples.size() && first + i < roll.m_aSamples.size(); ++i)
        {
            i16& ri16Sample = roll.m_aSamples[first + i];
            ri16Sample = i16(std::clamp(f32(ri16Sample) + volume * f32(stroke.m_aSamples[i]), -32767.0f, 32767.0f));
        }
    }
    return roll;
}
