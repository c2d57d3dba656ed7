#include "contests/CKHkVarnithGameJavelin.h"
#include "sample/films/ContestFilms.h"
#include "sample/films/FilmActor.h"
#include "sample/props/BargePole.h"

#include <cmath>

using namespace figure;

namespace
{
using Javelin = CKHkVarnithGameJavelin;

constexpr f32 k_fSeconds = 9.0f;
constexpr f32 k_fReaches = 1.6f, k_fTakes = 2.1f, k_fRuns = 2.4f, k_fAims = 4.2f, k_fThrows = 5.2f, k_fReleases = 5.4f,
              k_fFlies = 5.7f; // when
constexpr f32 k_fWayToLine = (k_fAims - k_fRuns) * 3.6f;

class Throw
{
public:
    void operator()(f32 a_fTime, gfx::Image& a_rPicture);

private:
    void ShowThrower(f32 a_fTime);
    void ShowFlight(f32 a_fTime);

    FilmActor m_Actor{0, MakePoleClips()};
    FigurePainter m_Painter;
    const FilmButtons m_Buttons;
    const gfx::Ref<gfx::Mesh> m_pPole = MakeBargePole();
    const gfx::Image m_Wreath = PaintWreath(true);
};

void Throw::ShowThrower(f32 a_fTime)
{
    constexpr CKColour k_Linen = {248, 240, 224, 255}, k_Red = {216, 68, 52, 255};
    constexpr std::pair<f32, Javelin::Clip> k_aClips[] = {
        {k_fReleases, Javelin::k_Release}, {k_fThrows, Javelin::k_Swing}, {k_fAims, Javelin::k_Aim},
        {k_fRuns, Javelin::k_RunUp},       {k_fTakes, Javelin::k_Take},   {k_fReaches, Javelin::k_Reach}};
    const f32 way = std::clamp((a_fTime - k_fRuns) * 3.6f, 0.0f, k_fWayToLine) +
                    std::clamp(a_fTime - k_fAims, 0.0f, k_fReleases - k_fAims) * 0.7f;
    u32 clip = Javelin::k_WarmUp + std::min(u32(a_fTime / 0.32f), 4u);
    f32 since = a_fTime;
    for (const auto& [begins, eClip] : k_aClips)
        if (a_fTime >= begins)
        {
            clip = eClip;
            since = a_fTime - begins;
            break;
        }
    const bool bLoops = clip < Javelin::k_Reach || clip == Javelin::k_RunUp || clip == Javelin::k_Aim;
    m_Actor.Take(clip, clip == Javelin::k_Aim ? 0.25f * since : since, bLoops);

    const f32 view = way + 0.5f;
    for (f32 mark = 0.0f; mark < k_fWayToLine + 1.0f; mark += 2.0f)
        if (const f32 z = mark - view; z > -4.5f && z < 5.0f)
            m_Painter.DrawBlock({-0.9f, 0, z}, {0.9f, 0.01f, z + 0.08f}, k_Linen, k_Linen);
    if (const f32 z = k_fWayToLine + 1.6f - view; z < 5.0f)
        m_Painter.DrawBlock({-0.9f, 0, z}, {0.9f, 0.03f, z + 0.5f}, k_Red, k_Red);
    m_Actor.Paint(m_Painter, way - view);
    CKMatrix pole;
    if (a_fTime < k_fTakes) // beside him, upright
    {
        RotateMatrixInPlace(pole, {1, 0, 0}, -90.0f);
        SetMatrixPosition(pole, {-0.46f, 0.0f, 0.28f + way - view});
    }
    else
    {
        pole = m_Actor.GetBone(k_RightHand);
        SetMatrixPosition(pole, pole.position - pole.up * 0.06f - pole.at * k_fBargeGrip + CKVector3{0, 0, way - view});
    }
    if (a_fTime < k_fReleases)
        m_Painter.Add(*m_pPole, pole);

    constexpr CKVector2 k_vButton = {0.8f, 0.17f};
    if (a_fTime < k_fReaches)
        for (u32 i = 0; i < 5; ++i)
            m_Painter.DrawIcon(
                m_Buttons.Get(i % 2 ? FilmButtons::k_Disc : FilmButtons::k_Star, a_fTime > 0.32f * f32(i) + 0.2f),
                {0.26f + 0.12f * f32(i), 0.15f}, 0.2f);
    else if (a_fTime > k_fRuns && a_fTime < k_fAims)
        m_Painter.DrawIcon(m_Buttons.Tap(FilmButtons::k_Disc, a_fTime), k_vButton, 0.3f);
    else if (a_fTime >= k_fAims && a_fTime < k_fThrows) // the needle is in the middle when he lets go
    {
        m_Painter.DrawIcon(m_Buttons.Get(FilmButtons::k_Star, true), k_vButton, 0.3f);
        m_Painter.DrawIcon(PaintDial(0.5f * (a_fTime - k_fAims) / (k_fThrows - k_fAims)), {0.56f, 0.2f}, 0.36f);
    }
}

// Through two wreaths, which pass by.
void Throw::ShowFlight(f32 a_fTime)
{
    const f32 share = (a_fTime - k_fFlies) / (k_fSeconds - k_fFlies);
    for (const f32 at : {0.32f, 0.72f})
        if (const f32 x = 0.5f + 2.4f * (at - share); x > -0.2f && x < 1.2f)
            m_Painter.DrawIcon(m_Wreath, {x, 0.42f}, 0.62f);
    CKMatrix pole;
    RotateMatrixInPlace(pole, {0, 1, 0}, 180.0f);
    RotateMatrixInPlace(pole, {1, 0, 0}, 22.0f - 44.0f * share);
    SetMatrixPosition(pole, CKVector3{0, 1.6f, 0.4f} - pole.at * k_fBargeGrip);
    m_Painter.Add(*m_pPole, pole);
}

void Throw::operator()(f32 a_fTime, gfx::Image& a_rPicture)
{
    a_fTime < k_fFlies ? ShowThrower(a_fTime) : ShowFlight(a_fTime);
    m_Painter.Finish(a_rPicture);
}
} // namespace

video::FilmDraft MakePoleFilm()
{
    return FilmScene<Throw>(k_fSeconds);
}
