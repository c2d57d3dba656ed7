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
CKVector3 GetPoint(f32 a_fDegrees, f32 a_fRadius)
{
    const f32 turn = a_fDegrees * k_fDegreesToRadians;
    return {0, std::sin(turn) * a_fRadius, std::cos(turn) * a_fRadius};
}

// A quarter of a ring: green in its middle, where the best angle is.
Model MakeDial(f32 a_fTilt, f32 a_fSize, f32 a_fRed)
{
    constexpr u32 k_ui32Fields = 18;
    constexpr f32 k_fField = 90.0f / f32(k_ui32Fields);
    const f32 inner = 1.75f * a_fSize, outer = 2.05f * a_fSize;
    const auto getPoint = [a_fTilt](u32 a_ui32Field, f32 a_fRadius)
    { return GetPoint(a_fTilt + k_fField * f32(a_ui32Field), a_fRadius); };
    Model dial;
    for (u32 i = 0; i < k_ui32Fields; ++i)
    {
        const u32 off = std::max(i, k_ui32Fields - 1 - i) - k_ui32Fields / 2;
        const Tint& rTint = off < 2 ? k_Green : f32(off) * k_fField < a_fRed ? k_Yellow : k_Red;
        dial.AddCloth({Stuff::Plain, rTint},
                      {getPoint(i, inner), getPoint(i, outer), getPoint(i + 1, outer), getPoint(i + 1, inner)});
    }
    return dial;
}
} // namespace

void AddDial(Shore& a_rShore, CKContestDial& a_rDial, f32 a_fTilt, f32 a_fSize, f32 a_fRed)
{
    const Place place = {{0, 1.0f, 0}, -90.0f}; // it is lit as it stands there
    const CKVector3 vPoint = GetPoint(a_fTilt, a_fSize),
                    vNeedle = {vPoint.y, 0, vPoint.z}; // its y axis is the viewer's
    Model needle;
    const auto addBeam = [&](const Finish& a_rFinish, f32 a_fFrom, f32 a_fTo, f32 a_fWidth)
    { needle.AddBeam(a_rFinish, vNeedle * a_fFrom, vNeedle * a_fTo, a_fWidth * a_fSize); };
    addBeam(k_Timber, 0.5f, 1.9f, 0.07f);
    addBeam(k_Gold, 1.5f, 2.2f, 0.13f);
    CSGBranch& rRoot = *a_rShore.m_Shop.m_rLevel.m_pSceneRoot;
    a_rDial = {a_rShore.m_Shop.m_Stage.AddMovable(MakeDial(a_fTilt, a_fSize, a_fRed), rRoot, place),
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
