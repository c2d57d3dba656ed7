#include "sample/films/FilmActor.h"

#include "authoring/Icons.h"
#include "sample/figures/HeroClips.h"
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

ContestClips TakeHeroClips()
{
    const HeroClips aClips = MakeHeroClips(k_Slim);
    return {aClips.begin(), aClips.end()};
}

FilmButtons::FilmButtons()
{
    constexpr CKColour k_Linen = {250, 244, 230, 255}, k_Gold = {248, 196, 72, 255}, k_Ink = {74, 56, 48, 255};
    for (u32 i = 0; i < m_aPictures.size(); ++i)
    {
        const bool bDown = i % 2 == 1;
        const f32 y = bDown ? -0.1f : 0.06f;
        const IconShape aSigns[] = {
            Disc({0, y}, 0.3f), Star({0, y}, 0.38f),
            Join(Bar({-0.3f, y}, {0.32f, y}, 0.08f),
                 Join(Bar({-0.3f, y}, {-0.05f, y + 0.25f}, 0.08f), Bar({-0.3f, y}, {-0.05f, y - 0.25f}, 0.08f)))};
        IconPainter button(128);
        button.Lay(Box({0, -0.16f}, {0.72f, 0.66f}, 0.2f), k_Ink);
        button.LayBody(Box({0, y}, {0.7f, 0.64f}, 0.2f), bDown ? k_Gold : k_Linen, 0.06f);
        button.Lay(aSigns[i / 2], k_Ink);
        m_aPictures[i] = button.GetPicture();
    }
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
