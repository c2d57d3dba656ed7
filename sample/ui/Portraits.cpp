#include "sample/ui/Portraits.h"

#include "authoring/Icons.h"
#include "authoring/Pictures.h"
#include "authoring/World.h"
#include "engine/CKLocTextAccessor.h"
#include "sample/figures/HeroLooks.h"

using namespace figure;

namespace
{
constexpr i32 k_i32Size = 256;
constexpr CKColour k_Ink = {62, 38, 34, 255};
constexpr f32 k_fLine = 0.035f;

void LayFace(IconPainter& a_rFace, const Look& a_rLook)
{
    const CKColour blush = {228, 120, 96, 90};
    a_rFace.LayBody(Join(Disc({-0.5f, -0.04f}, 0.09f), Disc({0.5f, -0.04f}, 0.09f)), a_rLook.m_Skin, k_fLine);
    a_rFace.LayBody(Join(Disc({0, 0.04f}, 0.48f), Disc({0, -0.12f}, 0.43f)), a_rLook.m_Skin, k_fLine);
    if (a_rLook.m_bBeard)
        a_rFace.LayBody(Cut(Disc({0, -0.12f}, 0.47f), Disc({0, 0.17f}, 0.43f)), a_rLook.m_Hair, k_fLine * 0.7f);
    for (const f32 side : {-1.0f, 1.0f})
    {
        a_rFace.Lay(Disc({side * 0.3f, -0.14f}, 0.09f), blush, 0.08f);
        a_rFace.Lay(Bar({side * 0.17f, -0.02f}, {side * 0.17f, 0.07f}, 0.058f), k_Ink);
        a_rFace.Lay(Disc({side * 0.17f - 0.02f, 0.07f}, 0.022f), {255, 255, 255, 255});
        a_rFace.Lay(Bar({side * 0.11f, 0.2f}, {side * 0.24f, 0.19f}, 0.022f), Shade(a_rLook.m_Hair, 0.8f));
    }
    a_rFace.Lay(Disc({0, -0.08f}, 0.055f), Shade(a_rLook.m_Skin, 0.86f), 0.02f);
    a_rFace.Lay(Common(Cut(Disc({0, -0.1f}, 0.17f), Disc({0, -0.07f}, 0.155f)), Box({0, -0.28f}, {0.2f, 0.13f})),
                {150, 60, 52, 255});
}

// Hair that is seen behind the face.
void LayBackHair(IconPainter& a_rFace, const Look& a_rLook)
{
    if (a_rLook.m_eHead == Head::Bun)
        a_rFace.LayBody(Disc({0, 0.66f}, 0.2f), a_rLook.m_Hair, k_fLine);
    if (a_rLook.m_eHead == Head::Plaits)
        for (const f32 side : {-1.0f, 1.0f})
            for (const f32 y : {-0.62f, -0.42f, -0.2f})
                a_rFace.LayBody(Disc({side * (0.56f - 0.05f * y), y}, 0.14f), a_rLook.m_Hair, k_fLine);
    a_rFace.LayBody(Disc({0, 0.1f}, 0.56f), a_rLook.m_Hair, k_fLine);
}

void LayHeadgear(IconPainter& a_rFace, const Look& a_rLook)
{
    const auto above = [](f32 a_fY) { return Box({0, a_fY + 0.5f}, {1.0f, 0.5f}); };
    const CKColour straw = {240, 204, 112, 255};
    switch (a_rLook.m_eHead)
    {
    case Head::Cap:
        a_rFace.LayBody(Common(Disc({0, 0.14f}, 0.57f), above(0.3f)), a_rLook.m_Trim, k_fLine);
        a_rFace.LayBody(Bar({-0.48f, 0.3f}, {0.48f, 0.3f}, 0.075f), Shade(a_rLook.m_Trim, 1.2f), k_fLine);
        break;
    case Head::StrawHat:
        a_rFace.LayBody(Common(Disc({0, 0.3f}, 0.42f), above(0.36f)), straw, k_fLine);
        a_rFace.LayBody(Bar({-0.38f, 0.42f}, {0.38f, 0.42f}, 0.07f), a_rLook.m_Trim, k_fLine);
        a_rFace.LayBody(Bar({-0.7f, 0.3f}, {0.7f, 0.3f}, 0.075f), straw, k_fLine);
        break;
    default: // a parting
        a_rFace.LayBody(
            Common(Cut(Disc({0, 0.1f}, 0.54f), Join(Disc({0.3f, -0.12f}, 0.44f), Disc({-0.3f, -0.12f}, 0.44f))),
                   above(0.1f)),
            a_rLook.m_Hair, k_fLine * 0.7f);
        break;
    }
}

gfx::Image PaintPortrait(const HeroLook& a_rHero)
{
    const Look& rLook = a_rHero.m_Look;
    const f32 girth = a_rHero.m_Build.m_vSize.x;
    const IconShape frame = Disc({}, 0.93f);
    IconPainter face(k_i32Size);
    face.Lay(frame, {168, 208, 224, 255});
    face.Lay(Common(frame, Disc({0, -1.9f}, 1.6f)), {150, 192, 104, 255}); // a hill
    LayBackHair(face, rLook);
    face.LayBody(Join(Disc({0, -1.06f}, 0.6f * girth), Box({0, -1.0f}, {0.5f * girth, 0.3f}, 0.2f)), rLook.m_Tunic,
                 k_fLine);
    face.LayBody(Bar({-0.22f, -0.56f}, {0.22f, -0.56f}, 0.12f), rLook.m_Trim, k_fLine);
    LayFace(face, rLook);
    LayHeadgear(face, rLook);
    face.KeepOnly(frame);
    face.Lay(Cut(Disc({}, 0.97f), Disc({}, 0.87f)), k_Ink);
    face.Lay(Cut(Disc({}, 0.95f), Disc({}, 0.89f)), {232, 184, 80, 255});
    return face.GetPicture();
}

gfx::Image Fade(gfx::Image a_Picture)
{
    for (i32 y = 0; y < a_Picture.m_i32Height; ++y)
        for (i32 x = 0; x < a_Picture.m_i32Width; ++x)
        {
            CKColour& r = a_Picture.At(x, y);
            const f32 light = (0.3f * f32(r.r) + 0.59f * f32(r.g) + 0.11f * f32(r.b)) / 255.0f;
            r = {u8(110.0f + 84.0f * light), u8(96.0f + 80.0f * light), u8(84.0f + 72.0f * light), r.a};
        }
    return a_Picture;
}

template <class Function>
std::array<gfx::Image, k_ui32EntrantCount> PaintAll(Function a_Paint)
{
    std::array<gfx::Image, k_ui32EntrantCount> aPictures;
    for (u32 i = 0; i < k_ui32EntrantCount; ++i)
        aPictures[i] = a_Paint(i);
    return aPictures;
}
} // namespace

const gfx::Image& GetPortrait(u32 a_ui32Entrant)
{
    static const auto s_aPortraits = PaintAll([](u32 a_ui32) { return PaintPortrait(GetEntrantLook(a_ui32)); });
    return s_aPortraits[a_ui32Entrant];
}

const gfx::Image& GetFadedPortrait(u32 a_ui32Entrant)
{
    static const auto s_aPortraits = PaintAll([](u32 a_ui32) { return Fade(GetPortrait(a_ui32)); });
    return s_aPortraits[a_ui32Entrant];
}

gfx::Image PaintNobody()
{
    IconPainter sign(k_i32Size);
    sign.Lay(Disc({}, 0.93f), {214, 196, 164, 255});
    const IconShape person = Join(Disc({0, 0.16f}, 0.34f), Disc({0, -0.92f}, 0.62f));
    sign.Lay(Common(Disc({}, 0.93f), person), {176, 152, 122, 255});
    sign.Lay(Join(Bar({-0.2f, 0.16f}, {0.2f, 0.16f}, 0.06f), Bar({0, -0.04f}, {0, 0.36f}, 0.06f)),
             {248, 240, 224, 255});
    sign.Lay(Cut(Disc({}, 0.97f), Disc({}, 0.87f)), k_Ink);
    sign.Lay(Cut(Disc({}, 0.95f), Disc({}, 0.89f)), {232, 184, 80, 255});
    return sign.GetPicture();
}

void AddEntrants(World& a_rWorld, SampleLevel& a_rLevel)
{
    CKQ4GameManager& rGame = *a_rLevel.m_pGameManager;
    rGame.m_pCharacterNames = a_rLevel.New<CKLocTextAccessor>();
    for (u32 i = 0; i < k_ui32EntrantCount; ++i)
    {
        rGame.m_pCharacterNames->m_apTexts.push_back(a_rWorld.AddText(GetEntrantName(i)));
        const std::string sName = "UiEntrant" + std::to_string(i);
        rGame.m_HudRules.m_apCharacterPortraits[i] = a_rLevel.AddTexture(sName.c_str(), GetPortrait(i));
    }
}
