#include "authoring/Sculptor.h"
#include "sample/films/ContestFilms.h"
#include "sample/films/FilmActor.h"

#include <cmath>

using namespace figure;

namespace
{
constexpr f32 k_fSeconds = 7.0f;
constexpr f32 k_fTakes = 0.9f, k_fHolds = 1.5f, k_fThrows = 2.2f;  // a frog
constexpr f32 k_fComes = 2.9f, k_fLands = 3.7f, k_fAnswers = 4.9f; // and the squib that they send back
constexpr f32 k_fFlight = 0.9f, k_fNet = 0.9f, k_fAcross = 2.6f, k_fRadius = 0.3f, k_fBefore = 0.62f;

// Both of radius 1.
gfx::Ref<gfx::Mesh> MakeFrog()
{
    constexpr CKColour k_Skin = {96, 176, 64, 255}, k_Belly = {236, 230, 164, 255}, k_Ink = {32, 32, 40, 255};
    Sculptor frog;
    frog.AddEgg(k_Skin, {}, {0.95f, 0.82f, 0.98f}, 12);
    frog.AddEgg(k_Belly, {0, -0.2f, 0.16f}, {0.82f, 0.72f, 0.88f}, 12);
    for (const f32 side : {-1.0f, 1.0f})
    {
        frog.AddEgg(k_Skin, {side * 0.46f, 0.7f, 0.4f}, {0.32f, 0.32f, 0.32f});
        frog.AddEgg(k_Ink, {side * 0.54f, 0.78f, 0.6f}, {0.17f, 0.17f, 0.17f});
        frog.AddEgg(k_Skin, {side * 0.84f, -0.45f, -0.2f}, {0.3f, 0.36f, 0.56f});
    }
    return frog.GetMesh();
}

gfx::Ref<gfx::Mesh> MakeSquib()
{
    constexpr CKColour k_Red = {216, 68, 52, 255}, k_Gold = {248, 204, 84, 255};
    Sculptor squib;
    squib.AddEgg(k_Red, {}, {0.94f, 0.94f, 0.94f}, 12);
    squib.AddEgg(k_Gold, {}, {1.0f, 0.2f, 1.0f}, 12);
    squib.AddEgg(k_Gold, {0, 1.1f, 0}, {0.2f, 0.3f, 0.2f});
    return squib.GetMesh();
}

class Swap
{
public:
    void operator()(f32 a_fTime, gfx::Image& a_rPicture);

private:
    void AddBall(const gfx::Mesh& a_rMesh, f32 a_fAhead, f32 a_fUp, f32 a_fRoll);
    void Throw(const gfx::Mesh& a_rMesh, f32 a_fFrom, f32 a_fTo, f32 a_fShare);
    void ShowNet();

    FilmActor m_Actor{0, TakeHeroClips()};
    FigurePainter m_Painter;
    const FilmButtons m_Buttons;
    const gfx::Ref<gfx::Mesh> m_pFrog = MakeFrog();
    const gfx::Ref<gfx::Mesh> m_pSquib = MakeSquib();
};

void Swap::AddBall(const gfx::Mesh& a_rMesh, f32 a_fAhead, f32 a_fUp, f32 a_fRoll)
{
    m_Painter.AddShadow(a_fAhead, 0.0f, a_fUp);
    CKMatrix place;
    MakeAxisRotation(place, k_AxisX, a_fRoll);
    ScaleMatrixAxes(place, k_fRadius);
    SetMatrixPosition(place, {0, a_fUp + k_fRadius, a_fAhead});
    m_Painter.Add(a_rMesh, place);
}

void Swap::Throw(const gfx::Mesh& a_rMesh, f32 a_fFrom, f32 a_fTo, f32 a_fShare)
{
    constexpr f32 k_fHigh = 1.5f;
    AddBall(a_rMesh, std::lerp(a_fFrom, a_fTo, a_fShare), 4.0f * k_fHigh * a_fShare * (1.0f - a_fShare),
            5.0f * a_fShare);
}

void Swap::ShowNet()
{
    constexpr f32 k_fHigh = 0.85f, k_fHalf = 0.03f;
    m_Painter.DrawBlock({-0.9f, 0, k_fNet - k_fHalf}, {0.9f, k_fHigh, k_fNet + k_fHalf}, {224, 206, 160, 255},
                        {216, 68, 52, 255});
}

void Swap::operator()(f32 a_fTime, gfx::Image& a_rPicture)
{
    constexpr u32 k_ui32Run = 12, k_ui32Stand = 33, k_ui32Kick = 51;
    constexpr f32 k_fStart = -2.5f, k_fStand = -0.9f;
    ShowNet();
    const bool bKicks =
        (a_fTime >= k_fThrows && a_fTime < k_fThrows + 0.4f) || (a_fTime >= k_fAnswers && a_fTime < k_fAnswers + 0.4f);
    const f32 ahead = std::lerp(k_fStart, k_fStand, std::min(a_fTime / k_fHolds, 1.0f));
    if (a_fTime < k_fHolds)
        m_Actor.Take(k_ui32Run, a_fTime, true);
    else if (bKicks)
        m_Actor.Take(k_ui32Kick, a_fTime < k_fAnswers ? a_fTime - k_fThrows : a_fTime - k_fAnswers);
    else
        m_Actor.Take(k_ui32Stand, a_fTime, true);
    m_Actor.Paint(m_Painter, ahead);

    const f32 mine = k_fStand + k_fBefore;
    const f32 taken = std::lerp(k_fStart, k_fStand, k_fTakes / k_fHolds) + k_fBefore; // where the frog lay
    if (a_fTime < k_fThrows)
        AddBall(*m_pFrog, std::max(taken, ahead + k_fBefore), 0.0f, 3.0f * std::max(0.0f, ahead + k_fBefore - taken));
    else
        Throw(*m_pFrog, mine, k_fAcross, std::min((a_fTime - k_fThrows) / k_fFlight, 1.0f));
    if (a_fTime >= k_fAnswers)
        Throw(*m_pSquib, mine, k_fAcross - 0.7f, std::min((a_fTime - k_fAnswers) / k_fFlight, 1.0f));
    else if (a_fTime >= k_fComes)
        Throw(*m_pSquib, k_fAcross, mine, std::min((a_fTime - k_fComes) / (k_fLands - k_fComes), 1.0f));

    const bool bHolds =
        (a_fTime >= k_fHolds && a_fTime < k_fThrows) || (a_fTime >= k_fLands + 0.5f && a_fTime < k_fAnswers);
    if (a_fTime >= k_fTakes && (a_fTime < k_fThrows + 0.3f || (a_fTime >= k_fLands && a_fTime < k_fAnswers + 0.3f)))
        m_Painter.DrawIcon(m_Buttons.Get(FilmButtons::k_Disc, bHolds), {0.3f, 0.17f}, 0.3f);
    m_Painter.Finish(a_rPicture);
}
} // namespace

video::FilmDraft MakeFrogFilm()
{
    return FilmScene<Swap>(k_fSeconds);
}
