#include "sample/films/FilmActor.h"

#include "sample/figures/HeroLooks.h"

#include <cmath>

using namespace figure;

FilmActor::FilmActor(u32 a_ui32Entrant, ContestClips a_aClips) : m_aClips(std::move(a_aClips))
{
    const HeroLook& rLook = GetEntrantLook(a_ui32Entrant);
    m_pBody = MakeBody(rLook.m_Look);
    Reshape(*m_pBody, rLook.m_Build);
    for (gfx::Clip& rClip : m_aClips)
        Fit(rClip, rLook.m_Build);
}

void FilmActor::Take(u32 a_ui32Clip, f32 a_fTime, bool a_bLoops)
{
    const gfx::Clip& rClip = m_aClips[a_ui32Clip];
    gfx::Interpolator pose(k_BoneCount);
    pose.SetClip(&rClip);
    pose.SetTime(a_bLoops ? std::fmod(a_fTime, rClip.m_fDuration) : std::min(a_fTime, rClip.m_fDuration));
    m_Skeleton.UpdateMatrices(pose);
}

void FilmActor::Paint(FigurePainter& a_rPainter, f32 a_fAhead, f32 a_fHeight) const
{
    a_rPainter.AddShadow(a_fAhead, 0.0f, a_fHeight);
    Paint(a_rPainter, [&](CKVector3& a_rvPoint, CKVector3&) { a_rvPoint += CKVector3{0, a_fHeight, a_fAhead}; });
}

gfx::Image PaintDial(f32 a_fNeedle)
{
    constexpr i32 k_i32Size = 128;
    constexpr CKColour k_Red = {216, 68, 52, 255}, k_Yellow = {248, 196, 64, 255}, k_Green = {72, 160, 104, 255},
                       k_Ink = {74, 56, 48, 255};
    gfx::Image dial(k_i32Size, k_i32Size);
    for (i32 y = 0; y < k_i32Size; ++y)
        for (i32 x = 0; x < k_i32Size; ++x)
        {
            const f32 right = f32(x) / k_i32Size, up = 1.0f - f32(y) / k_i32Size;
            const f32 radius = std::hypot(right, up), turn = std::atan2(up, right) / (0.5f * k_fPi);
            const f32 off = std::abs(turn - 0.5f);
            CKColour colour = {0, 0, 0, 0};
            if (radius > 0.72f && radius < 0.95f)
                colour = off < 0.1f ? k_Green : off < 0.28f ? k_Yellow : k_Red;
            if (radius < 0.98f && std::abs(turn - a_fNeedle) * radius < 0.028f)
                colour = k_Ink;
            dial.At(x, y) = colour;
        }
    return dial;
}
