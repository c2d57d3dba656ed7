#include "contests/CKHkVarnithGameJump.h"
#include "sample/films/ContestFilms.h"
#include "sample/films/FilmActor.h"

#include <cmath>

using namespace figure;

namespace
{
using Jump = CKHkVarnithGameJump;

constexpr f32 k_fSeconds = 8.0f;
constexpr f32 k_fOnBoard = 2.4f, k_fLeaps = 3.9f, k_fFlaps = 4.6f, k_fLands = 5.7f; // when
constexpr f32 k_fRunSpeed = 4.5f, k_fWidth = 5.4f, k_fHeight = 0.8f;                // of the flight

class Leap
{
public:
    void operator()(f32 a_fTime, gfx::Image& a_rPicture);

private:
    void DrawGround(f32 a_fView);

    FilmActor m_Actor{0, MakeLeapClips()};
    FigurePainter m_Painter;
    const FilmButtons m_Buttons;
};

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

void Leap::operator()(f32 a_fTime, gfx::Image& a_rPicture)
{
    const f32 flight = std::clamp((a_fTime - k_fLeaps) / (k_fLands - k_fLeaps), 0.0f, 1.0f);
    const f32 place = a_fTime < k_fOnBoard ? (a_fTime - k_fOnBoard) * k_fRunSpeed : flight * k_fWidth;
    const f32 view = place + 0.6f;
    if (a_fTime < k_fOnBoard)
        m_Actor.Take(Jump::k_FastRun, a_fTime * k_fRunSpeed / 7.0f, true);
    else if (a_fTime < k_fLeaps)
        m_Actor.Take(Jump::k_TakeOff, a_fTime - k_fOnBoard);
    else if (a_fTime < k_fLands)
    {
        const f32 flap = a_fTime - k_fFlaps;
        flap > 0.0f && flap < 0.6f ? m_Actor.Take(Jump::k_Flap, 0.5f * flap) : m_Actor.Take(Jump::k_Fly, a_fTime, true);
    }
    else if (a_fTime < k_fLands + 0.5f)
        m_Actor.Take(Jump::k_Land, a_fTime - k_fLands);
    else
        m_Actor.Take(Jump::k_Joy, a_fTime - k_fLands - 0.5f);

    DrawGround(view);
    m_Actor.Paint(m_Painter, place - view, 4.0f * k_fHeight * flight * (1.0f - flight));
    constexpr CKVector2 k_vButton = {0.8f, 0.17f};
    if (a_fTime < k_fOnBoard)
        m_Painter.DrawIcon(m_Buttons.Tap(FilmButtons::k_Disc, a_fTime), k_vButton, 0.3f);
    else if (a_fTime < k_fLeaps) // the needle is in the middle when he lets go
    {
        m_Painter.DrawIcon(m_Buttons.Get(FilmButtons::k_Star, true), k_vButton, 0.3f);
        const f32 swing = 0.5f + (k_fLeaps - a_fTime) / (k_fLeaps - k_fOnBoard) * 1.5f;
        m_Painter.DrawIcon(PaintDial(std::abs(swing - 2.0f * std::round(0.5f * swing))), {0.56f, 0.2f}, 0.36f);
    }
    else if (a_fTime > k_fFlaps - 0.3f && a_fTime < k_fFlaps + 0.4f)
        m_Painter.DrawIcon(m_Buttons.Get(FilmButtons::k_Star, a_fTime >= k_fFlaps), k_vButton, 0.3f);
    m_Painter.Finish(a_rPicture);
}
} // namespace

video::FilmDraft MakeLeapFilm()
{
    return FilmScene<Leap>(k_fSeconds);
}
