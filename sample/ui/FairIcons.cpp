#include "sample/ui/FairIcons.h"

#include "authoring/Icons.h"

#include <array>

namespace
{
constexpr CKColour k_Ink = {62, 38, 34, 255};
constexpr CKColour k_Linen = {248, 236, 212, 255};
constexpr CKColour k_Gold = {244, 192, 64, 255};
constexpr CKColour k_Shine = {255, 255, 255, 150};

// --- Notes

IconShape NoteHead(CKVector2 a_vMiddle)
{
    return Bar(a_vMiddle - CKVector2{0.07f, 0.03f}, a_vMiddle + CKVector2{0.07f, 0.03f}, 0.15f);
}

// One with its stem.
IconShape NoteShape(CKVector2 a_vHead, f32 a_fStem)
{
    const CKVector2 vFoot = a_vHead + CKVector2{0.18f, 0.05f};
    return Join(NoteHead(a_vHead), Bar(vFoot, vFoot + CKVector2{0.0f, a_fStem}, 0.045f));
}

// Each kind can be told by its form as well as by its colour.
IconShape NoteSign(u32 a_ui32Kind)
{
    const IconShape single = NoteShape({-0.1f, -0.34f}, 0.72f);
    const CKVector2 vTop = {0.08f, 0.43f};
    const IconShape flag = Bar(vTop, vTop + CKVector2{0.24f, -0.26f}, 0.06f);
    switch (a_ui32Kind)
    {
    case 0:
        return single;
    case 1:
        return Join(single, flag);
    case 2:
        return Join(Join(single, flag), Bar(vTop + CKVector2{0.0f, -0.24f}, vTop + CKVector2{0.24f, -0.5f}, 0.06f));
    case 3:
        return Join(Join(NoteShape({-0.36f, -0.32f}, 0.62f), NoteShape({0.2f, -0.26f}, 0.62f)),
                    Bar({-0.18f, 0.33f}, {0.38f, 0.39f}, 0.08f));
    default:
        return Join(Bar({-0.2f, -0.2f}, {0.2f, 0.2f}, 0.07f), Bar({-0.2f, 0.2f}, {0.2f, -0.2f}, 0.07f));
    }
}

// --- Those who watch

struct SpectatorLook
{
    CKColour m_Skin;
    CKColour m_Hair;
    CKColour m_Coat;
    CKColour m_Hat; // transparent: none
    bool m_bBeard = false;
};
constexpr std::array<SpectatorLook, k_ui32SpectatorKinds> k_aLooks = {
    {{{244, 200, 160, 255}, {148, 84, 44, 255}, {196, 72, 60, 255}, {232, 196, 104, 255}},
     {{224, 168, 124, 255}, {60, 44, 40, 255}, {72, 132, 152, 255}, {0, 0, 0, 0}, true},
     {{248, 208, 172, 255}, {228, 176, 80, 255}, {104, 148, 76, 255}, {0, 0, 0, 0}},
     {{180, 120, 84, 255}, {44, 32, 32, 255}, {232, 168, 64, 255}, {88, 64, 108, 255}},
     {{244, 196, 156, 255}, {216, 212, 204, 255}, {124, 80, 120, 255}, {92, 116, 68, 255}, true},
     {{236, 180, 140, 255}, {180, 72, 36, 255}, {88, 104, 164, 255}, {0, 0, 0, 0}}}};

void LayFace(IconPainter& a_rPainter, const SpectatorLook& a_rLook)
{
    constexpr CKVector2 k_vHead = {0.0f, 0.1f};
    a_rPainter.LayBody(Disc(k_vHead + CKVector2{0.0f, 0.06f}, 0.42f), a_rLook.m_Hair, 0.045f);
    a_rPainter.LayBody(Disc(k_vHead + CKVector2{0.0f, -0.05f}, 0.35f), a_rLook.m_Skin, 0.03f);
    const IconShape fringe = Common(Disc(k_vHead + CKVector2{0.0f, -0.02f}, 0.38f), Box({0.0f, 0.42f}, {0.5f, 0.16f}));
    a_rPainter.Lay(fringe, a_rLook.m_Hair);
    if (a_rLook.m_bBeard)
        a_rPainter.LayBody(Common(Disc(k_vHead + CKVector2{0.0f, -0.08f}, 0.38f), Box({0.0f, -0.24f}, {0.5f, 0.16f})),
                           a_rLook.m_Hair, 0.0f);
    for (const f32 side : {-1.0f, 1.0f})
        a_rPainter.Lay(Bar({side * 0.14f - 0.05f, 0.1f}, {side * 0.14f, 0.15f}, 0.025f), k_Ink);
    for (const f32 side : {-1.0f, 1.0f}) // laughing eyes
        a_rPainter.Lay(Bar({side * 0.14f + 0.05f, 0.1f}, {side * 0.14f, 0.15f}, 0.025f), k_Ink);
    a_rPainter.Lay(Common(Disc({0.0f, -0.04f}, 0.17f), Box({0.0f, -0.14f}, {0.3f, 0.1f})), {152, 56, 52, 255});
    if (a_rLook.m_Hat.a == 0)
        return;
    a_rPainter.LayBody(Box({0.0f, 0.62f}, {0.28f, 0.2f}, 0.14f), a_rLook.m_Hat, 0.045f);
    a_rPainter.LayBody(Bar({-0.42f, 0.45f}, {0.42f, 0.45f}, 0.06f), a_rLook.m_Hat, 0.045f);
}
} // namespace

gfx::Image PaintNote(u32 a_ui32Kind)
{
    IconPainter note;
    note.LayBody(Disc({}, 0.86f), k_aNoteColours[a_ui32Kind]);
    const IconShape sign = NoteSign(a_ui32Kind);
    note.Lay(Grow(sign, 0.05f), {62, 38, 34, 150});
    note.Lay(sign, k_Linen);
    note.Lay(Bar({-0.56f, 0.4f}, {-0.34f, 0.62f}, 0.045f), k_Shine);
    return note.GetPicture();
}

gfx::Image PaintStep(DanceStep a_eStep)
{
    constexpr std::array<CKColour, std::size_t(DanceStep::Count)> k_aColours = {
        {{236, 168, 56, 255}, {72, 144, 196, 255}, {214, 72, 64, 255}, {104, 168, 72, 255}}};
    constexpr CKVector2 k_avWays[] = {{0, 1}, {0, -1}, {-1, 0}, {1, 0}};
    const CKVector2 vWay = k_avWays[std::size_t(a_eStep)];
    const CKVector2 vAside = {-vWay.y, vWay.x};
    const CKVector2 vTip = vWay * 0.56f;
    const IconShape head = Join(Bar(vTip, vTip - vWay * 0.48f + vAside * 0.48f, 0.13f),
                                Bar(vTip, vTip - vWay * 0.48f - vAside * 0.48f, 0.13f));
    IconPainter step;
    step.LayBody(Box({}, {0.88f, 0.88f}, 0.3f), k_aColours[std::size_t(a_eStep)]);
    step.LayBody(Join(head, Bar(vTip, vWay * -0.52f, 0.13f)), k_Linen, 0.05f);
    return step.GetPicture();
}

gfx::Image PaintStepRing()
{
    IconPainter ring;
    const IconShape edge = Cut(Box({}, {0.9f, 0.9f}, 0.34f), Box({}, {0.74f, 0.74f}, 0.22f));
    ring.Lay(Box({}, {0.8f, 0.8f}, 0.26f), {40, 26, 22, 130});
    ring.LayBody(edge, k_Gold, 0.04f);
    return ring.GetPicture();
}

gfx::Image PaintSpectator(u32 a_ui32Kind)
{
    constexpr i32 k_i32Size = 192;
    const SpectatorLook& rLook = k_aLooks[a_ui32Kind];
    const f32 raised = a_ui32Kind % 2 == 0 ? 0.0f : 0.12f;
    IconPainter spectator(k_i32Size);
    for (const f32 side : {-1.0f, 1.0f})
    {
        const CKVector2 vHand = {side * 0.74f, 0.5f + side * raised};
        spectator.LayBody(Bar({side * 0.36f, -0.62f}, vHand - CKVector2{side * 0.03f, 0.12f}, 0.13f), rLook.m_Coat,
                          0.045f);
        spectator.LayBody(Disc(vHand, 0.14f), rLook.m_Skin, 0.045f);
    }
    spectator.LayBody(Join(Disc({0.0f, -0.92f}, 0.6f), Box({0.0f, -1.1f}, {0.6f, 0.4f})), rLook.m_Coat, 0.045f);
    LayFace(spectator, rLook);
    return spectator.GetPicture();
}
