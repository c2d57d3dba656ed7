#include "authoring/Icons.h"
#include "contests/CKHkVarnithGameHammer.h"
#include "sample/films/ContestFilms.h"
#include "sample/films/FilmActor.h"
#include "sample/props/Clapper.h"

#include <cmath>

using namespace figure;

namespace
{
using Hammer = CKHkVarnithGameHammer;

constexpr f32 k_fSeconds = 9.0f;
constexpr f32 k_fTakes = 0.7f, k_fLifts = 1.2f, k_fWhirls = 1.8f, k_fHolds = 4.3f, k_fLetsGo = 5.3f, k_fFlies = 5.7f,
              k_fHits = 6.3f; // when

// Four of them, clockwise from the top.
gfx::Image PaintArrow(u32 a_ui32Way, bool a_bDown)
{
    constexpr CKColour k_Linen = {250, 244, 230, 255}, k_Gold = {248, 196, 72, 255}, k_Ink = {74, 56, 48, 255};
    const f32 turn = 0.5f * k_fPi * f32(a_ui32Way);
    const auto point = [=](f32 a_fAside, f32 a_fAhead)
    {
        return CKVector2{std::cos(turn) * a_fAside + std::sin(turn) * a_fAhead,
                         std::cos(turn) * a_fAhead - std::sin(turn) * a_fAside};
    };
    IconPainter button(96);
    button.LayBody(Box({}, {0.74f, 0.74f}, 0.2f), a_bDown ? k_Gold : k_Linen, 0.08f);
    button.Lay(Bar(point(0, -0.36f), point(0, 0.34f), 0.09f), k_Ink);
    for (const f32 side : {-0.32f, 0.32f})
        button.Lay(Bar(point(side, 0.06f), point(0, 0.4f), 0.09f), k_Ink);
    return button.GetPicture();
}

gfx::Image PaintGong()
{
    constexpr CKColour k_Timber = {140, 98, 66, 255}, k_Brass = {236, 178, 70, 255}, k_Red = {216, 68, 52, 255},
                       k_Gold = {252, 208, 96, 255};
    IconPainter gong(256);
    for (const f32 side : {-0.78f, 0.78f})
        gong.LayBody(Bar({side, -0.9f}, {side, 0.86f}, 0.06f), k_Timber, 0.02f);
    gong.LayBody(Bar({-0.86f, 0.84f}, {0.86f, 0.84f}, 0.07f), k_Timber, 0.02f);
    gong.LayBody(Disc({}, 0.66f), k_Brass, 0.03f);
    gong.Lay(Cut(Disc({}, 0.5f), Disc({}, 0.42f)), k_Red);
    gong.LayBody(Disc({}, 0.2f), k_Gold, 0.02f);
    return gong.GetPicture();
}

class Throw
{
public:
    void operator()(f32 a_fTime, gfx::Image& a_rPicture);

private:
    void ShowThrower(f32 a_fTime);
    void ShowButtons(f32 a_fTime);
    void ShowGong(f32 a_fTime);
    void AddClapper(const CKVector3& a_vMiddle, const CKVector3& a_vAlong);

    FilmActor m_Actor{2, MakeThrowClips()};
    FigurePainter m_Painter;
    const FilmButtons m_Buttons;
    const std::array<gfx::Image, 4> m_aArrows = {PaintArrow(0, false), PaintArrow(1, false), PaintArrow(2, false),
                                                 PaintArrow(3, false)};
    const std::array<gfx::Image, 4> m_aPressed = {PaintArrow(0, true), PaintArrow(1, true), PaintArrow(2, true),
                                                  PaintArrow(3, true)};
    const gfx::Image m_Gong = PaintGong();
    const gfx::Ref<gfx::Mesh> m_pClapper = MakeClapper();
};

void Throw::AddClapper(const CKVector3& a_vMiddle, const CKVector3& a_vAlong)
{
    CKMatrix place;
    MakeFrameFromAt(place, a_vAlong, k_vWorldUp);
    SetMatrixPosition(place, a_vMiddle);
    m_Painter.Add(*m_pClapper, place);
}

void Throw::ShowThrower(f32 a_fTime)
{
    constexpr f32 k_fAhead = -0.9f, k_fTurn = 0.6f;
    const f32 whirled = a_fTime - k_fWhirls;
    if (a_fTime < k_fTakes)
        m_Actor.Take(Hammer::k_Wait, a_fTime);
    else if (a_fTime < k_fLifts)
        m_Actor.Take(Hammer::k_PickUp, a_fTime - k_fTakes);
    else if (a_fTime < k_fWhirls)
        m_Actor.Take(Hammer::k_GetReady, a_fTime - k_fLifts);
    else if (a_fTime < k_fLetsGo) // faster and faster, and round to where he lets go
        m_Actor.Take(Hammer::k_Spin, k_fTurn * (0.5f * whirled + whirled * whirled * (5.5f / 14.44f)), true);
    else if (a_fTime < k_fFlies)
        m_Actor.Take(Hammer::k_Release, a_fTime - k_fLetsGo);
    else
        m_Actor.Take(Hammer::k_Watch, a_fTime - k_fFlies, true);
    m_Actor.Paint(m_Painter, k_fAhead);

    const CKVector3 vHands = (m_Actor.GetBone(k_LeftHand).position + m_Actor.GetBone(k_RightHand).position) * 0.5f;
    CKVector3 vOut = {vHands.x, a_fTime < k_fWhirls ? -0.5f : -0.1f, vHands.z};
    NormalizeVector3(vOut);
    const CKVector3 vFrom = {0, 0, k_fAhead};
    if (a_fTime < k_fLifts)
        AddClapper(CKVector3{0, 0.2f, 1.35f} + vFrom, {0, 0, 1});
    else if (a_fTime < k_fFlies)
        AddClapper(vHands + vOut * Hammer::k_fShaft + vFrom, vOut);
}

void Throw::ShowButtons(f32 a_fTime)
{
    constexpr CKVector2 k_vButton = {0.84f, 0.17f};
    if (a_fTime < k_fTakes)
        m_Painter.DrawIcon(m_Buttons.Get(FilmButtons::k_Star, a_fTime > 0.4f), k_vButton, 0.3f);
    else if (a_fTime > k_fWhirls && a_fTime < k_fHolds) // each that is due
    {
        const f32 steps = (a_fTime - k_fWhirls) * 6.0f;
        const u32 step = u32(steps) % 4;
        m_Painter.DrawIcon(steps - std::floor(steps) > 0.5f ? m_aPressed[step] : m_aArrows[step], k_vButton, 0.3f);
    }
    else if (a_fTime > k_fHolds && a_fTime < k_fLetsGo) // the needle comes into the middle, and he lets go
    {
        m_Painter.DrawIcon(m_Buttons.Get(FilmButtons::k_Star, true), k_vButton, 0.3f);
        const f32 left = (k_fLetsGo - a_fTime) / (k_fLetsGo - k_fHolds);
        if (left < 0.5f)
            m_Painter.DrawIcon(PaintDial(0.5f + 0.4f * left), {0.6f, 0.2f}, 0.36f);
    }
}

// It swings, and rolls away.
void Throw::ShowGong(f32 a_fTime)
{
    const f32 hit = std::max(a_fTime - k_fHits, 0.0f);
    const f32 away = hit * hit * 0.35f;
    const f32 shake = hit > 0.0f ? 0.02f * std::sin(40.0f * hit) / (1.0f + 3.0f * hit) : 0.0f;
    const f32 size = 1.2f / (1.0f + 1.6f * away), feet = 0.62f + 0.31f * size;
    m_Painter.DrawIcon(m_Gong, {0.5f + shake, feet - 0.45f * size}, size);
    if (hit == 0.0f)
    {
        const f32 flight = (a_fTime - k_fFlies) / (k_fHits - k_fFlies);
        AddClapper({0, 0.6f + 0.6f * flight, -2.4f + 2.4f * flight},
                   {std::sin(14.0f * flight), 0, std::cos(14.0f * flight)});
    }
}

void Throw::operator()(f32 a_fTime, gfx::Image& a_rPicture)
{
    if (a_fTime < k_fFlies)
        ShowThrower(a_fTime);
    else
        ShowGong(a_fTime);
    ShowButtons(a_fTime);
    m_Painter.Finish(a_rPicture);
}
} // namespace

video::FilmDraft MakeThrowFilm()
{
    return FilmScene<Throw>(k_fSeconds);
}
