#include "authoring/Ease.h"
#include "contests/CKHkVarnithGameRace.h"
#include "sample/films/ContestFilms.h"
#include "sample/films/FilmActor.h"

#include <cmath>

using namespace figure;

namespace
{
using Race = CKHkVarnithGameRace;

constexpr f32 k_fSeconds = 8.0f;
constexpr f32 k_fGo = 0.7f, k_fDuel = 2.4f, k_fShove = 3.4f, k_fDive = 5.2f, k_fStops = 5.9f; // when
constexpr f32 k_fSpeed = 4.6f, k_fLine = (k_fStops - k_fGo) * k_fSpeed - 0.4f;

class Dash
{
public:
    void operator()(f32 a_fTime, gfx::Image& a_rPicture);

private:
    static u32 GetClip(bool a_bFirst, f32 a_fTime, f32& a_rfSince);
    void DrawTrack(f32 a_fView);

    // The one who shows it is nearer to the viewer, and has the other one on his left.
    FilmActor m_First{0, MakeDashClips()};
    FilmActor m_Second{2, MakeDashClips()};
    FigurePainter m_Painter;
    const FilmButtons m_Buttons;
};

u32 Dash::GetClip(bool a_bFirst, f32 a_fTime, f32& a_rfSince)
{
    const auto begin = [&](f32 a_fBegins, u32 a_ui32Clip)
    {
        a_rfSince = a_fTime - a_fBegins;
        return a_ui32Clip;
    };
    if (a_fTime < k_fGo)
        return begin(0.0f, Race::k_Crouch);
    if (a_fTime >= k_fStops)
        return begin(k_fStops, a_bFirst ? Race::k_Joy : Race::k_Sorrow);
    if (a_bFirst && a_fTime >= k_fDive)
        return begin(k_fDive, Race::k_DiveClip);
    if (a_fTime >= k_fShove && a_fTime < k_fShove + 0.6f)
        return begin(k_fShove, a_bFirst ? Race::k_FirstShoves : Race::k_SecondIsShoved);
    return begin(0.0f, Race::k_Sprint);
}

void Dash::DrawTrack(f32 a_fView)
{
    constexpr CKColour k_Linen = {248, 240, 224, 255}, k_Red = {216, 68, 52, 255};
    for (f32 mark = 0.0f; mark < k_fLine; mark += 2.0f)
        if (const f32 z = mark - a_fView; z > -5.0f && z < 5.0f)
            m_Painter.DrawBlock({-0.05f, 0, z}, {0.05f, 0.01f, z + 1.2f}, k_Linen, k_Linen);
    if (const f32 z = k_fLine - a_fView; z < 5.0f)
        m_Painter.DrawBlock({-1.8f, 0, z}, {1.8f, 0.02f, z + 0.16f}, k_Red, k_Red);
}

void Dash::operator()(f32 a_fTime, gfx::Image& a_rPicture)
{
    constexpr f32 k_fLane = 0.95f;
    const f32 way = std::clamp(a_fTime - k_fGo, 0.0f, k_fStops - k_fGo) * k_fSpeed;
    const f32 behind = 2.3f * Ease(k_fShove, k_fShove + 0.9f, a_fTime);
    const f32 view = way + 0.2f;
    DrawTrack(view);
    for (const bool bFirst : {false, true})
    {
        FilmActor& rActor = bFirst ? m_First : m_Second;
        f32 since = 0.0f;
        const u32 clip = GetClip(bFirst, a_fTime, since);
        const bool bRuns = clip == Race::k_Sprint;
        rActor.Take(clip, bRuns ? 0.55f * since : since, bRuns);
        const CKVector3 vPlace = {bFirst ? -k_fLane : k_fLane, 0, way - view - (bFirst ? 0.0f : behind)};
        rActor.Paint(m_Painter, [&](CKVector3& a_rvPoint, CKVector3&) { a_rvPoint += vPlace; });
    }
    constexpr CKVector2 k_vButton = {0.8f, 0.17f};
    if (a_fTime > k_fDuel + 0.3f && a_fTime < k_fShove + 0.3f)
        m_Painter.DrawIcon(m_Buttons.Get(FilmButtons::k_Arrow, a_fTime > k_fShove - 0.1f), k_vButton, 0.3f);
    else if (a_fTime > k_fDive - 0.5f && a_fTime < k_fDive + 0.4f)
        m_Painter.DrawIcon(m_Buttons.Get(FilmButtons::k_Star, a_fTime > k_fDive - 0.1f), k_vButton, 0.3f);
    else if (a_fTime > k_fGo && a_fTime < k_fDive)
        m_Painter.DrawIcon(m_Buttons.Tap(FilmButtons::k_Disc, a_fTime), k_vButton, 0.3f);
    m_Painter.Finish(a_rPicture);
}
} // namespace

video::FilmDraft MakeDashFilm()
{
    return FilmScene<Dash>(k_fSeconds);
}
