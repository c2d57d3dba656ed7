#include "authoring/Sculptor.h"
#include "authoring/stage/Place.h"
#include "contests/CKHkVarnithGameRope.h"
#include "sample/figures/ContestClips.h"
#include "sample/figures/HeroLooks.h"
#include "sample/films/ContestFilms.h"
#include "sample/films/FigurePainter.h"

#include <cmath>

using namespace figure;

namespace
{
using Rope = CKHkVarnithGameRope;

constexpr u32 k_ui32Rate = 20;
constexpr f32 k_fSeconds = 7.0f;
constexpr f32 k_fBegins = 0.5f, k_fNewButton = 2.6f, k_fFalls = 4.8f; // when

// One who pulls to the left, or to the right.
struct Puller
{
    Puller(u32 a_ui32Entrant, f32 a_fSide) : m_fSide(a_fSide), m_aClips(MakeTugClips())
    {
        const HeroLook& rLook = GetEntrantLook(a_ui32Entrant);
        m_pBody = MakeBody(rLook.m_Look);
        Reshape(*m_pBody, rLook.m_Build);
        for (gfx::Clip& rClip : m_aClips)
            Fit(rClip, rLook.m_Build);
    }
    void Take(u32 a_ui32Clip, f32 a_fTime, bool a_bLoops)
    {
        const gfx::Clip& rClip = m_aClips[a_ui32Clip + (m_fSide < 0.0f ? u32(Rope::k_ClipCount) : 0)];
        gfx::Interpolator pose(k_BoneCount);
        pose.SetClip(&rClip);
        pose.SetTime(a_bLoops ? std::fmod(a_fTime, rClip.m_fDuration) : std::min(a_fTime, rClip.m_fDuration));
        m_Skeleton.UpdateMatrices(pose);
    }
    CKVector3 ToWorld(const CKVector3& v) const { return {-m_fSide * v.x, v.y, m_fAhead - m_fSide * v.z}; }
    CKVector3 GetHand(Bone a_eBone) const { return ToWorld(m_Skeleton.m_aMatrices[a_eBone].position); }

    const f32 m_fSide; // -1: on the left
    f32 m_fAhead = 0.0f;
    ContestClips m_aClips;
    gfx::Ref<gfx::Mesh> m_pBody;
    std::vector<gfx::Hierarchy::Node> m_aNodes = MakeSkeleton();
    gfx::Hierarchy m_Skeleton{m_aNodes};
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
    void operator()(u32 a_ui32Frame, gfx::Image& a_rPicture);

private:
    void AddPuller(const Puller& a_rPuller);
    void AddRope(const CKVector3& a_vFrom, const CKVector3& a_vTo);

    Puller m_Left{0, -1.0f};
    Puller m_Right{2, 1.0f};
    FigurePainter m_Painter;
    const gfx::Ref<gfx::Mesh> m_pRope = MakeRope();
    const std::array<gfx::Image, 4> m_aButtons = {PaintButton(true, false), PaintButton(true, true),
                                                  PaintButton(false, false), PaintButton(false, true)};
};

// Nobody is seen below the water.
void Tug::AddPuller(const Puller& a_rPuller)
{
    constexpr f32 k_fWater = 0.05f;
    m_Painter.AddFigure(
        *a_rPuller.m_pBody, a_rPuller.m_Skeleton,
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

void Tug::operator()(u32 a_ui32Frame, gfx::Image& a_rPicture)
{
    constexpr CKColour k_Boards = {176, 122, 76, 255}, k_Water = {74, 136, 162, 255};
    const f32 time = f32(a_ui32Frame - 1) / k_ui32Rate;
    const f32 lead = -0.95f * Ease(k_fBegins, k_fFalls, time);
    m_Left.m_fAhead = lead - 1.05f;
    m_Right.m_fAhead = lead + 1.45f;
    const bool bOver = time >= k_fFalls;
    if (time < k_fBegins)
    {
        m_Left.Take(Rope::k_Stand, time, true);
        m_Right.Take(Rope::k_Stand, time, true);
    }
    else
    {
        m_Left.Take(bOver ? Rope::k_Win : Rope::k_Pull, bOver ? time - k_fFalls : time - k_fBegins, !bOver);
        m_Right.Take(bOver ? Rope::k_FallIn : Rope::k_BePulled, bOver ? time - k_fFalls : time - k_fBegins, !bOver);
    }
    m_Painter.DrawBlock({-1.5f, 0, -0.5f}, {1.5f, 0.05f, 0.5f}, k_Boards, k_Water);
    for (const Puller* pPuller : {&m_Left, &m_Right})
    {
        m_Painter.AddShadow(pPuller->m_fAhead, 0.0f, 0.0f);
        AddPuller(*pPuller);
    }
    const CKVector3 vLeft = m_Left.GetHand(bOver ? k_LeftHand : k_RightHand);
    AddRope(vLeft, m_Right.GetHand(k_RightHand));
    if (time >= k_fBegins && !bOver)
    {
        const u32 sign = time < k_fNewButton ? 0 : 2;
        m_Painter.DrawIcon(m_aButtons[sign + a_ui32Frame / 2 % 2], {0.5f, 0.17f}, 0.3f);
    }
    m_Painter.Finish(a_rPicture);
}
} // namespace

video::FilmDraft MakeTugFilm()
{
    return {.m_i32Width = FigurePainter::k_i32Width,
            .m_i32Height = FigurePainter::k_i32Height,
            .m_ui32Rate = k_ui32Rate,
            .m_ui32FrameCount = u32(k_fSeconds * k_ui32Rate),
            .m_Paint = [pTug = std::make_shared<Tug>()](u32 a_ui32Frame, gfx::Image& a_rPicture)
            { (*pTug)(a_ui32Frame, a_rPicture); }};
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
        painter.AddFigure(*puller.m_pBody, puller.m_Skeleton,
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
