#include "authoring/Ease.h"
#include "authoring/Sculptor.h"
#include "contests/CKHkChar.h"
#include "sample/figures/AnimalParts.h"
#include "sample/films/ContestFilms.h"
#include "sample/films/FilmActor.h"

#include <cmath>

using namespace figure;

namespace
{
using Chariot = CKHkChar;

constexpr f32 k_fSeconds = 8.0f;
constexpr f32 k_fPush = 1.2f, k_fLeap = 3.2f, k_fCatch = 5.6f, k_fFalls = 6.6f; // when
constexpr f32 k_fSize = 0.62f, k_fFloor = 0.6f;

gfx::Ref<gfx::Mesh> MakeTub(CKColour a_Paint)
{
    constexpr CKColour k_Wood = {150, 102, 62, 255}, k_Gold = {244, 196, 80, 255};
    Sculptor tub;
    tub.AddColumn(a_Paint, {{1.3f, 0.62f}, {0.62f, 0.58f}, {0.5f, 0.5f}, {0.5f, 0.0f}}, {}, 1.2f);
    tub.AddColumn(k_Gold, {{1.36f, 0.63f}, {1.28f, 0.66f}, {1.26f, 0.62f}}, {}, 1.2f);
    for (const f32 side : {-1.0f, 1.0f})
        tub.AddShape(
            k_Wood, {{0.05f, 0.0f}, {0.05f, 0.55f}, {-0.05f, 0.55f}, {-0.05f, 0.0f}},
            [=](const CKVector3& v) {
                return CKVector3{side * 0.72f + v.y, 0.56f - v.x, v.z - 0.1f};
            },
            14);
    return tub.GetMesh();
}

class Team
{
public:
    Team(u32 a_ui32Entrant, CKColour a_Paint, CKColour a_Coat)
        : m_Driver(a_ui32Entrant, MakeDriverClips())
        , m_pTub(MakeTub(a_Paint))
        , m_Pony(animal::MakePony(a_Coat, {250, 244, 230, 255}, a_Paint))
    {
    }
    void Paint(FigurePainter& a_rPainter, u32 a_ui32Clip, f32 a_fTime, const CKVector3& a_vPlace);

private:
    FilmActor m_Driver;
    gfx::Ref<gfx::Mesh> m_pTub;
    animal::Parts m_Pony;
    gfx::Hierarchy m_Skeleton{m_Pony.m_aBones};
};

void Team::Paint(FigurePainter& a_rPainter, u32 a_ui32Clip, f32 a_fTime, const CKVector3& a_vPlace)
{
    constexpr u32 k_ui32Gallop = 1;
    const auto moveBy = [&](const CKVector3& a_vAt)
    { return [=](CKVector3& a_rvPoint, CKVector3&) { a_rvPoint = (a_rvPoint + a_vAt) * k_fSize + a_vPlace; }; };
    const gfx::Clip& rGallop = m_Pony.m_aClips[k_ui32Gallop];
    for (const f32 x : {0.36f, -0.36f})
    {
        gfx::Interpolator pose(u32(m_Pony.m_aBones.size()));
        pose.SetClip(&rGallop);
        pose.SetTime(std::fmod(0.7f * a_fTime + 0.1f * (1.0f + x), rGallop.m_fDuration));
        m_Skeleton.UpdateMatrices(pose);
        a_rPainter.AddFigure(*m_Pony.m_pMesh, m_Skeleton, moveBy({x, 0, 2.2f}));
    }
    a_rPainter.Add(*m_pTub,
                   [&](u32, CKVector3& a_rvPoint, CKVector3&) {
                       a_rvPoint = a_rvPoint * k_fSize + a_vPlace + CKVector3{0, 0.03f * std::sin(25.0f * a_fTime), 0};
                   });
    const bool bLoops = a_ui32Clip < Chariot::k_Jump || a_ui32Clip == Chariot::k_Attack;
    m_Driver.Take(a_ui32Clip, a_fTime, bLoops);
    m_Driver.Paint(a_rPainter, moveBy({0, k_fFloor, -0.15f}));
}

class Ride
{
public:
    void operator()(f32 a_fTime, gfx::Image& a_rPicture);

private:
    Team m_Near{0, {220, 66, 50, 255}, {250, 226, 178, 255}};
    Team m_Far{8, {62, 122, 204, 255}, {206, 210, 228, 255}};
    FigurePainter m_Painter;
};

// Lean on the other one, parry his leap, and catch what flies.
void Ride::operator()(f32 a_fTime, gfx::Image& a_rPicture)
{
    constexpr f32 k_fLane = 1.0f;
    const auto lasts = [=](f32 a_fFrom, f32 a_fSeconds)
    { return a_fTime >= a_fFrom && a_fTime < a_fFrom + a_fSeconds; };
    const f32 push = Ease(k_fPush - 0.5f, k_fPush, a_fTime) - Ease(k_fPush + 0.5f, k_fPush + 1.2f, a_fTime);
    const f32 leap = std::clamp((a_fTime - k_fLeap) / 0.9f, 0.0f, 1.0f), up = std::sin(k_fPi * leap);
    const CKVector3 vNear = {-k_fLane + 0.55f * push, 1.3f * up, -0.75f};
    const CKVector3 vFar = {k_fLane + 0.4f * push - 1.1f * up, 0.15f * up, -0.75f};
    for (f32 mark = std::fmod(-6.0f * a_fTime, 1.5f) - 4.5f; mark < 5.0f; mark += 1.5f)
        m_Painter.DrawBlock({-0.05f, 0, mark}, {0.05f, 0.01f, mark + 0.5f}, {236, 222, 190, 255}, {236, 222, 190, 255});
    for (const f32 x : {vNear.x, vFar.x})
        m_Painter.AddShadow(-0.6f + 0.0f * x, 0.0f, 0.0f);
    const bool bStruck = lasts(k_fPush, 0.6f) || lasts(k_fFalls, 0.6f);
    m_Far.Paint(m_Painter,
                bStruck                ? u32(Chariot::k_Bumped)
                : lasts(k_fLeap, 0.6f) ? u32(Chariot::k_Jump)
                                       : u32(Chariot::k_Steer),
                bStruck ? a_fTime - (a_fTime < k_fLeap ? k_fPush : k_fFalls) : a_fTime, vFar);
    m_Near.Paint(m_Painter,
                 lasts(k_fLeap - 0.9f, 0.9f) ? u32(Chariot::k_Attack)
                 : push > 0.1f               ? u32(Chariot::k_LeanLeft)
                                             : u32(Chariot::k_Steer),
                 a_fTime, vNear);
    if (lasts(k_fCatch - 0.9f, k_fFalls - k_fCatch + 0.9f))
    {
        Sculptor pumpkin;
        const f32 thrown = std::clamp((a_fTime - k_fCatch) / (k_fFalls - k_fCatch), 0.0f, 1.0f);
        const CKVector3 vPlace = MixVector3({-0.2f, 1.8f, 1.2f}, vFar + CKVector3{0, 1.2f, 0}, thrown) +
                                 CKVector3{0, 0.7f * std::sin(k_fPi * thrown), 0};
        pumpkin.AddEgg({248, 136, 32, 255}, vPlace, {0.24f, 0.2f, 0.24f});
        m_Painter.Add(*pumpkin.GetMesh(), CKMatrix());
    }
    m_Painter.Finish(a_rPicture);
}
} // namespace

video::FilmDraft MakeRideFilm()
{
    return FilmScene<Ride>(k_fSeconds);
}
