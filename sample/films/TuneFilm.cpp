#include "sample/films/ContestFilms.h"
#include "sample/films/FilmActor.h"
#include "sample/films/MoveFilm.h"
#include "sample/ui/FairIcons.h"

#include <algorithm>
#include <array>
#include <cmath>

using namespace figure;

namespace
{
constexpr f32 k_fSeconds = 5.0f;
constexpr std::array<f32, 2> k_afBlows = {0.9f, 2.9f}; // when
constexpr std::array<f32, 2> k_afMen = {0.0f, 1.75f};  // where
constexpr f32 k_fLands = 0.2f, k_fSetsOff = 1.6f, k_fArrives = 2.5f, k_fReach = 0.85f;

// The colours say whom he strikes next.
class Tune
{
public:
    void operator()(f32 a_fTime, gfx::Image& a_rPicture);

private:
    void ShowStrawMan(u32 a_ui32Man, f32 a_fTime);
    void ShowNotes(f32 a_fTime);

    FilmActor m_Actor{0, TakeHeroClips()};
    FigurePainter m_Painter;
    const std::array<gfx::Image, 2> m_aNotes = {PaintNote(0), PaintNote(2)};
    const gfx::Ref<gfx::Mesh> m_pStrawMan = MakeStrawMan();
};

// Struck, he flies off. Above his hat hangs his note.
void Tune::ShowStrawMan(u32 a_ui32Man, f32 a_fTime)
{
    constexpr f32 k_fMiddle = 0.8f, k_fFlight = 0.6f;
    const f32 flight = std::max((a_fTime - k_afBlows[a_ui32Man] - k_fLands) / k_fFlight, 0.0f);
    if (flight >= 1.0f)
        return;
    const CKVector3 vMiddle = {0, k_fMiddle + 2.0f * flight, k_afMen[a_ui32Man] + 1.8f * flight};
    m_Painter.AddShadow(vMiddle.z, 0.0f, vMiddle.y - k_fMiddle);
    CKMatrix place;
    MakeAxisRotation(place, k_AxisX, 5.0f * flight);
    SetMatrixPosition(place, vMiddle);
    m_Painter.Add(*m_pStrawMan, place);
    if (flight == 0.0f)
        m_Painter.DrawIcon(m_aNotes[a_ui32Man], {0.45f + 0.141f * k_afMen[a_ui32Man], 0.3f}, 0.15f);
}

void Tune::ShowNotes(f32 a_fTime)
{
    constexpr f32 k_fSmall = 0.16f, k_fLarge = 0.22f;
    const u32 played = a_fTime < k_afBlows[0] + k_fLands ? 0 : a_fTime < k_afBlows[1] + k_fLands ? 1 : 2;
    for (u32 i = 0; i < m_aNotes.size(); ++i)
        m_Painter.DrawIcon(m_aNotes[i], {0.12f + 0.12f * f32(i), 0.16f}, i == played ? k_fLarge : k_fSmall);
}

void Tune::operator()(f32 a_fTime, gfx::Image& a_rPicture)
{
    constexpr u32 k_ui32Run = 12, k_ui32Stand = 33, k_ui32Blow = 34;
    constexpr f32 k_fBlow = 0.35f;
    const f32 way = std::clamp((a_fTime - k_fSetsOff) / (k_fArrives - k_fSetsOff), 0.0f, 1.0f);
    const auto blow = std::ranges::find_if(k_afBlows, [=](f32 a_fBegins)
                                           { return a_fTime >= a_fBegins && a_fTime < a_fBegins + k_fBlow; });
    if (blow != k_afBlows.end())
        m_Actor.Take(k_ui32Blow, a_fTime - *blow);
    else
        m_Actor.Take(way > 0.0f && way < 1.0f ? k_ui32Run : k_ui32Stand, a_fTime, true);
    m_Actor.Paint(m_Painter, std::lerp(k_afMen[0], k_afMen[1], way) - k_fReach);
    for (const u32 man : {0, 1})
        ShowStrawMan(man, a_fTime);
    ShowNotes(a_fTime);
    m_Painter.Finish(a_rPicture);
}
} // namespace

video::FilmDraft MakeTuneFilm()
{
    return FilmScene<Tune>(k_fSeconds);
}
