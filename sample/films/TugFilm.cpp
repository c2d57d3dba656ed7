#include "authoring/Sculptor.h"
#include "authoring/stage/Place.h"
#include "contests/CKHkVarnithGameRope.h"
#include "sample/films/ContestFilms.h"
#include "sample/films/FilmActor.h"

#include <cmath>

using namespace figure;

namespace
{
using Rope = CKHkVarnithGameRope;

constexpr f32 k_fSeconds = 7.0f;
constexpr f32 k_fBegins = 0.5f, k_fNewButton = 2.6f, k_fFalls = 4.8f; // when

// One who pulls to the left, or to the right.
struct Puller
{
    Puller(u32 a_ui32Entrant, f32 a_fSide) : m_fSide(a_fSide), m_Actor(a_ui32Entrant, MakeTugClips()) {}
    void Take(u32 a_ui32Clip, f32 a_fTime, bool a_bLoops)
    {
        m_Actor.Take(a_ui32Clip + (m_fSide < 0.0f ? u32(Rope::k_ClipCount) : 0), a_fTime, a_bLoops);
    }
    CKVector3 ToWorld(const CKVector3& v) const { return {-m_fSide * v.x, v.y, m_fAhead - m_fSide * v.z}; }
    CKVector3 GetHand(Bone a_eBone) const { return ToWorld(m_Actor.GetBone(a_eBone).position); }

    const f32 m_fSide; // -1: on the left
    f32 m_fAhead = 0.0f;
    FilmActor m_Actor;
};

gfx::Ref<gfx::Mesh> MakeRope()
{
    Sculptor rope;
    for (u32 i = 0; i < 24; ++i)
        rope.AddShape(
            i % 2 ? CKColour{246, 226, 176, 255} : CKColour{176, 130, 78, 255},
            {{f32(i + 1) / 24.0f, 0.04f}, {f32(i) / 24.0f, 0.04f}},
            [](const CKVector3& v) {
                return CKVector3{v.x, -v.z, v.y};
            },
            6);
    return rope.GetMesh();
}

class Tug
{
public:
    void operator()(f32 a_fTime, gfx::Image& a_rPicture);

private:
    void AddPuller(const Puller& a_rPuller);
    void AddRope(const CKVector3& a_vFrom, const CKVector3& a_vTo);

    Puller m_Left{0, -1.0f};
    Puller m_Right{2, 1.0f};
    FigurePainter m_Painter;
    const gfx::Ref<gfx::Mesh> m_pRope = MakeRope();
    const FilmButtons m_Buttons;
};

// Nobody is seen below the water.
void Tug::AddPuller(const Puller& a_rPuller)
{
    constexpr f32 k_fWater = 0.05f;
    a_rPuller.m_Actor.Paint(
        m_Painter,
        [&](CKVector3& a_rvPoint, CKVector3& a_rvNormal)
        {
            a_rvPoint = a_rPuller.ToWorld(a_rvPoint);
            a_rvPoint.y = std::max(a_rvPoint.y, k_fWater);
            a_rvNormal = {-a_rPuller.m_fSide * a_rvNormal.x, a_rvNormal.y, -a_rPuller.m_fSide * a_rvNormal.z};
        });
}

void Tug::AddRope(const CKVector3& a_vFrom, const CKVector3& a_vTo)
{
    m_Painter.Add(*m_pRope,
                  [&](u32, CKVector3& a_rvPoint, CKVector3&) {
                      a_rvPoint = MixVector3(a_vFrom, a_vTo, a_rvPoint.z) + CKVector3{a_rvPoint.x, a_rvPoint.y, 0};
                  });
}

void Tug::operator()(f32 a_fTime, gfx::Image& a_rPicture)
{
    constexpr CKColour k_Boards = {176, 122, 76, 255}, k_Water = {74, 136, 162, 255};
    const f32 lead = -0.95f * Ease(k_fBegins, k_fFalls, a_fTime);
    m_Left.m_fAhead = lead - 1.05f;
    m_Right.m_fAhead = lead + 1.45f;
    const bool bOver = a_fTime >= k_fFalls;
    if (a_fTime < k_fBegins)
    {
        m_Left.Take(Rope::k_Stand, a_fTime, true);
        m_Right.Take(Rope::k_Stand, a_fTime, true);
    }
    else
    {
        m_Left.Take(bOver ? Rope::k_Win : Rope::k_Pull, bOver ? a_fTime - k_fFalls : a_fTime - k_fBegins, !bOver);
        m_Right.Take(bOver ? Rope::k_FallIn : Rope::k_BePulled, bOver ? a_fTime - k_fFalls : a_fTime - k_fBegins,
                     !bOver);
    }
    m_Painter.DrawBlock({-1.5f, 0, -0.5f}, {1.5f, 0.05f, 0.5f}, k_Boards, k_Water);
    for (const Puller* pPuller : {&m_Left, &m_Right})
    {
        m_Painter.AddShadow(pPuller->m_fAhead, 0.0f, 0.0f);
        AddPuller(*pPuller);
    }
    const CKVector3 vLeft = m_Left.GetHand(bOver ? k_LeftHand : k_RightHand);
    AddRope(vLeft, m_Right.GetHand(k_RightHand));
    if (a_fTime >= k_fBegins && !bOver)
    {
        const auto eSign = a_fTime < k_fNewButton ? FilmButtons::k_Disc : FilmButtons::k_Star;
        m_Painter.DrawIcon(m_Buttons.Tap(eSign, a_fTime), {0.5f, 0.17f}, 0.3f);
    }
    m_Painter.Finish(a_rPicture);
}
} // namespace

video::FilmDraft MakeTugFilm()
{
    return FilmScene<Tug>(k_fSeconds);
}

// Two who look forward to it.
gfx::Image MakeEventPicture()
{
    FigurePainter painter;
    for (Puller puller : {Puller(0, -1.0f), Puller(1, 1.0f)})
    {
        puller.m_fAhead = 0.8f * puller.m_fSide;
        puller.Take(Rope::k_Win, 0.75f, false);
        painter.AddShadow(puller.m_fAhead, 0.0f, 0.2f);
        puller.m_Actor.Paint(painter,
                             [&](CKVector3& a_rvPoint, CKVector3& a_rvNormal)
                             {
                                 a_rvPoint = puller.ToWorld(a_rvPoint);
                                 a_rvNormal = puller.ToWorld(a_rvNormal) - CKVector3{0, 0, puller.m_fAhead};
                             });
    }
    gfx::Image picture(FigurePainter::k_i32Width, FigurePainter::k_i32Height);
    painter.Finish(picture);
    return picture;
}
