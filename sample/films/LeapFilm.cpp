#include "authoring/stage/Place.h"
#include "contests/CKHkVarnithGameJump.h"
#include "sample/figures/ContestClips.h"
#include "sample/figures/HeroLooks.h"
#include "sample/films/ContestFilms.h"
#include "sample/films/FigurePainter.h"

#include <cmath>

using namespace figure;

namespace
{
using Jump = CKHkVarnithGameJump;

constexpr u32 k_ui32Rate = 20;
constexpr f32 k_fSeconds = 8.0f;
constexpr f32 k_fOnBoard = 2.4f, k_fLeaps = 3.9f, k_fFlaps = 4.6f, k_fLands = 5.7f; // when
constexpr f32 k_fRunSpeed = 4.5f, k_fWidth = 5.4f, k_fHeight = 0.8f;                // of the flight

// A quarter of a ring, green in its middle, with a needle: 0 along the ground, 1 upright.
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

class Leap
{
public:
    Leap()
    {
        constexpr u32 k_ui32Entrant = 0;
        const HeroLook& rLook = GetEntrantLook(k_ui32Entrant);
        m_pBody = MakeBody(rLook.m_Look);
        Reshape(*m_pBody, rLook.m_Build);
        for (gfx::Clip& rClip : m_aClips)
            Fit(rClip, rLook.m_Build);
    }
    void operator()(u32 a_ui32Frame, gfx::Image& a_rPicture);

private:
    void Take(u32 a_ui32Clip, f32 a_fTime, bool a_bLoops);
    void DrawGround(f32 a_fView);

    ContestClips m_aClips = MakeLeapClips();
    gfx::Ref<gfx::Mesh> m_pBody;
    std::vector<gfx::Hierarchy::Node> m_aNodes = MakeSkeleton();
    gfx::Hierarchy m_Skeleton{m_aNodes};
    FigurePainter m_Painter;
    const std::array<gfx::Image, 4> m_aButtons = {PaintButton(true, false), PaintButton(true, true),
                                                  PaintButton(false, false), PaintButton(false, true)};
};

void Leap::Take(u32 a_ui32Clip, f32 a_fTime, bool a_bLoops)
{
    const gfx::Clip& rClip = m_aClips[a_ui32Clip];
    gfx::Interpolator pose(k_BoneCount);
    pose.SetClip(&rClip);
    pose.SetTime(a_bLoops ? std::fmod(a_fTime, rClip.m_fDuration) : std::min(a_fTime, rClip.m_fDuration));
    m_Skeleton.UpdateMatrices(pose);
}

// As far as it is seen from there: marks along the way, the board at 0, and straw.
void Leap::DrawGround(f32 a_fView)
{
    constexpr CKColour k_Linen = {248, 240, 224, 255}, k_Side = {176, 132, 60, 255}, k_Straw = {228, 188, 96, 255},
                       k_Red = {216, 68, 52, 255};
    constexpr f32 k_fBack = -4.5f, k_fAhead = 5.0f;
    for (f32 mark = -20.0f; mark < -1.0f; mark += 2.0f)
        if (const f32 z = mark - a_fView; z > k_fBack && z < k_fAhead)
            m_Painter.DrawBlock({-0.9f, 0, z}, {0.9f, 0.01f, z + 0.08f}, k_Linen, k_Linen);
    if (const f32 z = 0.35f - a_fView; z < k_fAhead)
        m_Painter.DrawBlock({-1.1f, 0, std::max(z, k_fBack)}, {1.1f, 0.06f, k_fAhead + 1.0f}, k_Side, k_Straw);
    if (const f32 z = -a_fView; z > k_fBack && z < k_fAhead)
        m_Painter.DrawBlock({-0.9f, 0, z - 0.2f}, {0.9f, 0.05f, z + 0.2f}, k_Red, k_Linen);
}

void Leap::operator()(u32 a_ui32Frame, gfx::Image& a_rPicture)
{
    const f32 time = f32(a_ui32Frame - 1) / k_ui32Rate;
    const f32 flight = std::clamp((time - k_fLeaps) / (k_fLands - k_fLeaps), 0.0f, 1.0f);
    const f32 place = time < k_fOnBoard ? (time - k_fOnBoard) * k_fRunSpeed : flight * k_fWidth;
    const f32 height = 4.0f * k_fHeight * flight * (1.0f - flight);
    const f32 view = place + 0.6f;
    if (time < k_fOnBoard)
        Take(Jump::k_FastRun, time * k_fRunSpeed / 7.0f, true);
    else if (time < k_fLeaps)
        Take(Jump::k_TakeOff, time - k_fOnBoard, false);
    else if (time < k_fLands)
    {
        const f32 flap = time - k_fFlaps;
        flap > 0.0f && flap < 0.6f ? Take(Jump::k_Flap, 0.5f * flap, false) : Take(Jump::k_Fly, time, true);
    }
    else if (time < k_fLands + 0.5f)
        Take(Jump::k_Land, time - k_fLands, false);
    else
        Take(Jump::k_Joy, time - k_fLands - 0.5f, false);

    DrawGround(view);
    m_Painter.AddShadow(place - view, 0.0f, height);
    m_Painter.AddFigure(*m_pBody, m_Skeleton,
                        [&](CKVector3& a_rvPoint, CKVector3&) {
                            a_rvPoint += CKVector3{0, height, place - view};
                        });
    constexpr CKVector2 k_vButton = {0.8f, 0.17f};
    if (time < k_fOnBoard)
        m_Painter.DrawIcon(m_aButtons[a_ui32Frame / 2 % 2], k_vButton, 0.3f);
    else if (time < k_fLeaps) // the needle is in the middle when he lets go
    {
        m_Painter.DrawIcon(m_aButtons[3], k_vButton, 0.3f);
        const f32 swing = 0.5f + (k_fLeaps - time) / (k_fLeaps - k_fOnBoard) * 1.5f;
        m_Painter.DrawIcon(PaintDial(std::abs(swing - 2.0f * std::round(0.5f * swing))), {0.56f, 0.2f}, 0.36f);
    }
    else if (time > k_fFlaps - 0.3f && time < k_fFlaps + 0.4f)
        m_Painter.DrawIcon(m_aButtons[time < k_fFlaps ? 0 : 1], k_vButton, 0.3f);
    m_Painter.Finish(a_rPicture);
}
} // namespace

video::FilmDraft MakeLeapFilm()
{
    return {.m_i32Width = FigurePainter::k_i32Width,
            .m_i32Height = FigurePainter::k_i32Height,
            .m_ui32Rate = k_ui32Rate,
            .m_ui32FrameCount = u32(k_fSeconds * k_ui32Rate),
            .m_Paint = [pLeap = std::make_shared<Leap>()](u32 a_ui32Frame, gfx::Image& a_rPicture)
            { (*pLeap)(a_ui32Frame, a_rPicture); }};
}
