#include "sample/figures/ChaffMeshes.h"
#include "sample/films/ContestFilms.h"
#include "sample/films/FilmActor.h"
#include "sample/films/MoveFilm.h"

#include <algorithm>
#include <array>
#include <cmath>

using namespace figure;

namespace
{
constexpr f32 k_fSeconds = 6.0f;
constexpr std::array<f32, 3> k_afBlows = {0.6f, 0.95f, 1.3f}; // when
constexpr f32 k_fGrabs = 2.2f, k_fHolds = 2.5f, k_fThrows = 3.1f, k_fLetsGo = 3.4f, k_fFalls = 4.2f;
constexpr f32 k_fStand = -0.7f, k_fStraw = 0.15f, k_fEdge = 1.2f;

// One blow after the other, and over the edge with him.
class Thresh
{
public:
    void operator()(f32 a_fTime, gfx::Image& a_rPicture);

private:
    void ShowHero(f32 a_fTime);
    void ShowStrawMan(f32 a_fTime);

    FilmActor m_Actor{0, TakeHeroClips()};
    FigurePainter m_Painter;
    const FilmButtons m_Buttons;
    const gfx::Ref<gfx::Mesh> m_pStrawMan = MakeStrawMan();
    const gfx::Ref<gfx::Mesh> m_pStars = MakeChaffThings(0).front().m_pMesh;
};

void Thresh::ShowHero(f32 a_fTime)
{
    constexpr u32 k_ui32Stand = 33, k_ui32FirstBlow = 34, k_ui32Grab = 56, k_ui32Hold = 57, k_ui32Throw = 59;
    constexpr f32 k_fBlow = 0.35f;
    const auto blow = std::ranges::find_if(k_afBlows, [=](f32 a_fBegins)
                                           { return a_fTime >= a_fBegins && a_fTime < a_fBegins + k_fBlow; });
    if (blow != k_afBlows.end())
        m_Actor.Take(k_ui32FirstBlow + u32(blow - k_afBlows.begin()), a_fTime - *blow);
    else if (a_fTime < k_fGrabs || a_fTime > k_fThrows + 0.5f)
        m_Actor.Take(k_ui32Stand, a_fTime, true);
    else if (a_fTime < k_fHolds)
        m_Actor.Take(k_ui32Grab, a_fTime - k_fGrabs);
    else if (a_fTime < k_fThrows)
        m_Actor.Take(k_ui32Hold, a_fTime - k_fHolds, true);
    else
        m_Actor.Take(k_ui32Throw, a_fTime - k_fThrows);
    m_Actor.Paint(m_Painter, k_fStand);
}

void Thresh::ShowStrawMan(f32 a_fTime)
{
    constexpr f32 k_fMiddle = 0.8f, k_fFar = 2.2f;
    f32 lean = 0.0f;
    for (const f32 begins : k_afBlows)
        if (const f32 since = a_fTime - begins - 0.15f; since > 0.0f)
            lean += 0.45f * std::exp(-5.0f * since) * std::sin(15.0f * since);
    const f32 flight = std::clamp((a_fTime - k_fLetsGo) / (k_fFalls - k_fLetsGo), 0.0f, 1.0f);
    if (flight >= 1.0f)
        return;
    lean += 4.0f * flight;
    const CKVector3 vMiddle = {0, k_fMiddle + 3.2f * flight * (0.75f - flight), std::lerp(k_fStraw, k_fFar, flight)};
    m_Painter.AddShadow(vMiddle.z, 0.0f, vMiddle.y - k_fMiddle);
    CKMatrix place;
    MakeAxisRotation(place, k_AxisX, lean);
    SetMatrixPosition(place, vMiddle);
    m_Painter.Add(*m_pStrawMan, place);
    if (a_fTime < k_afBlows.back() + 0.2f || a_fTime > k_fLetsGo)
        return;
    constexpr f32 k_fSpin = 5.25f, k_fOverHead = 1.75f; // dizzy, so he can be grabbed
    MakeAxisRotation(place, k_AxisY, k_fSpin * a_fTime);
    SetMatrixPosition(place, {0, k_fOverHead, k_fStraw});
    m_Painter.Add(*m_pStars, place);
}

void Thresh::operator()(f32 a_fTime, gfx::Image& a_rPicture)
{
    constexpr CKColour k_Boards = {176, 122, 76, 255}, k_Water = {74, 136, 162, 255};
    m_Painter.DrawBlock({-1.2f, 0, k_fEdge}, {1.2f, 0.04f, k_fEdge + 1.7f}, k_Boards, k_Water);
    ShowHero(a_fTime);
    ShowStrawMan(a_fTime);
    constexpr CKVector2 k_vButton = {0.3f, 0.17f};
    if (a_fTime > k_afBlows.front() - 0.2f && a_fTime < k_afBlows.back() + 0.3f)
        m_Painter.DrawIcon(m_Buttons.Tap(FilmButtons::k_Disc, a_fTime), k_vButton, 0.3f);
    else if (a_fTime > k_fGrabs - 0.3f && a_fTime < k_fThrows + 0.2f)
        m_Painter.DrawIcon(
            m_Buttons.Get(FilmButtons::k_Star, a_fTime > k_fGrabs && (a_fTime < k_fHolds || a_fTime > k_fThrows)),
            k_vButton, 0.3f);
    m_Painter.Finish(a_rPicture);
}
} // namespace

video::FilmDraft MakeThreshFilm()
{
    return FilmScene<Thresh>(k_fSeconds);
}
