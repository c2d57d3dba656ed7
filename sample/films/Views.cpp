#include "sample/films/Views.h"

#include "authoring/Ease.h"
#include "authoring/Icons.h"
#include "authoring/PenLetters.h"
#include "authoring/Photographer.h"
#include "authoring/Pictures.h"
#include "authoring/Plates.h"
#include "authoring/World.h"
#include "sample/levels/valleys/ValleyLand.h"
#include "sample/sound/Studio.h"

#include <thread>

namespace
{
constexpr i32 k_i32Valleys = 1; // the level
constexpr i32 k_i32Width = 960;
constexpr i32 k_i32Height = 540;
constexpr u32 k_ui32Loss = 23;

// A point of a valley, or of the pass behind it: along the road there, and aside.
struct Spot
{
    Valley m_eValley;
    bool m_bInPass;
    CKVector2 m_vPlace;
    f32 m_fHeight; // above the ground
};
struct View
{
    Spot m_Eye;
    Spot m_Subject;
    f32 m_fFieldOfView;
    Views::Texts m_Texts;
};

const View k_aViews[Views::k_ui32Count] = {
    {{k_Village, false, {-17, -2}, 5.0f},
     {k_Village, false, {6, 6}, 3.0f},
     66,
     {{u"The square", u"La place"},
      {u"Everybody is here.\\nOnly the evening is late.", u"Tout le monde est là.\\nSeul le soir est en retard."},
      {u"Corvund gathers where the water plays,\\nand waits for a bell.",
       u"Corvund se réunit près de l'eau\\net attend une cloche."}}},
    {{k_Village, false, {0, -5}, 1.8f},
     {k_Village, false, {1, 4}, 2.4f},
     62,
     {{u"The fountain", u"La fontaine"},
      {u"I threw a penny in and wished.\\nNow I want my penny back.",
       u"J'ai jeté un sou et fait un vœu.\\nMaintenant, je veux mon sou."},
      {u"Whoever wins the Varnith\\nis carried round it once.",
       u"Qui gagne le Varnith\\nen fait le tour, porté par tous."}}},
    {{k_Village, false, {-3, 6}, 1.7f},
     {k_Village, false, {-2, 12.5f}, 1.7f},
     60,
     {{u"The market", u"Le marché"},
      {u"The pumpkins are so large this year\\nthat two of them have names.",
       u"Les citrouilles sont si grosses\\nque deux d'entre elles ont un nom."},
      {u"Plums, pumpkins, and the latest news\\nabout the hammer.",
       u"Des prunes, des citrouilles, et les\\ndernières nouvelles du marteau."}}},
    {{k_Village, false, {6, 3}, 1.6f},
     {k_Village, false, {13.3f, 11.7f}, 7.5f},
     70,
     {{u"The clock tower", u"La tour de l'horloge"},
      {u"It is five to evening.\\nIt has been for hours.", u"Il est presque le soir.\\nDepuis des heures."},
      {u"Pell lives up there, by the bell\\nthat he can't strike.",
       u"Pell habite là-haut, près de la cloche\\nqu'il ne peut pas sonner."}}},
    {{k_Village, false, {10, -1.5f}, 2.0f},
     {k_Village, false, {24, -6}, 4.0f},
     66,
     {{u"The lane", u"La ruelle"},
      {u"Three plates, one gate, and I\\nhave run up and down all day.",
       u"Trois plaques, une porte, et moi\\nqui cours depuis ce matin."},
      {u"The gate opens for those who are quick.", u"La porte s'ouvre à ceux qui sont rapides."}}},
    {{k_Village, false, {-10, 12}, 3.0f},
     {k_Village, false, {0, -54}, 8.0f},
     40,
     {{u"The castle", u"Le château"},
      {u"Nobody lives in it. The stairs, they say.", u"Personne n'y habite. À cause des escaliers."},
      {u"The road runs round its hill,\\nand so does the last trial.",
       u"La route fait le tour de sa colline,\\net la dernière épreuve aussi."}}},
    {{k_Village, true, {-9, -0.5f}, 1.8f},
     {k_Village, true, {8, 0.5f}, 4.5f},
     70,
     {{u"The hollow way", u"Le chemin creux"},
      {u"Something rustled. It was me.", u"Ça a bruissé. C'était moi."},
      {u"Here the Chaff wait, and wave.", u"Ici, les épouvantails attendent\\net font signe."}}},
    {{k_Fields, false, {-12, -9}, 3.2f},
     {k_Fields, false, {6, 12}, 5.0f},
     60,
     {{u"The mill", u"Le moulin"},
      {u"Orla says hello. She is busy.", u"Orla te salue. Elle est occupée."},
      {u"Orla grinds the corn of three valleys,\\nand has never lost a race to the wind.",
       u"Orla moud le blé de trois vallées\\net court plus vite que le vent."}}},
    {{k_Fields, false, {-14, -12}, 2.5f},
     {k_Fields, false, {4, 4}, 3.0f},
     60,
     {{u"The lupins", u"Les lupins"},
      {u"You can smell them on this card.\\nTry it!", u"On les sent sur cette carte.\\nEssaie !"},
      {u"In this light they stay blue\\nuntil somebody rings for the night.",
       u"Dans cette lumière, ils restent bleus\\njusqu'à ce qu'on sonne la nuit."}}},
    {{k_Fields, false, {-14, 2}, 2.0f},
     {k_Fields, false, {-23, 8}, 0.6f},
     55,
     {{u"The pasture", u"Le pré"},
      {u"Seven sheep. I counted them\\nand woke up here.",
       u"Sept moutons. Je les ai comptés\\net me suis réveillé ici."},
      {u"They, too, would like to go to sleep.", u"Eux aussi aimeraient dormir."}}},
    {{k_Fields, false, {15, -1}, 2.5f},
     {k_Fields, false, {23, 7}, 1.2f},
     60,
     {{u"The haystacks", u"Les meules de foin"},
      {u"Softer than they look.\\nThe pitchfork wasn't.", u"Plus douces qu'elles n'en ont l'air.\\nPas la fourche."},
      {u"At the festival people leap into them,\\nas far as they can.",
       u"À la fête, on saute dedans,\\nle plus loin possible."}}},
    {{k_Fields, false, {10, 6}, 2.0f},
     {k_Fields, false, {18, -10}, 2.0f},
     60,
     {{u"The farm", u"La ferme"},
      {u"There was soup. There is none now.", u"Il y avait de la soupe. Il n'y en a plus."},
      {u"The blue door is always open.\\nIt has been stuck for years.",
       u"La porte bleue est toujours ouverte.\\nElle est coincée depuis des années."}}},
    {{k_Fields, true, {10, 0}, 2.0f},
     {k_Fields, true, {-4, 0}, 4.0f},
     70,
     {{u"The gorge", u"La gorge"},
      {u"I said hello, and was answered\\nmore politely than at home.",
       u"J'ai dit bonjour, et la réponse\\nétait plus polie qu'à la maison."},
      {u"Now and then the ground trembles.\\nNobody knows who is down there.",
       u"Parfois, le sol tremble.\\nNul ne sait qui est là-dessous."}}},
    {{k_Lakeside, true, {-22, 0.3f}, 1.8f},
     {k_Lakeside, true, {-8, 0}, 3.0f},
     66,
     {{u"The avenue", u"L'avenue"},
      {u"It snows pink. Bring a broom.", u"Il neige du rose. Apporte un balai."},
      {u"Here the larks nest who sing\\nthe evening in.", u"Ici nichent les alouettes\\nqui chantent le soir."}}},
    {{k_Lakeside, false, {-30, -1}, 4.0f},
     {k_Lakeside, false, {5, 6}, 2.0f},
     60,
     {{u"The lakeside", u"Le bord du lac"},
      {u"The lanterns are up, the cakes are cut.\\nWhere are you?",
       u"Les lanternes sont là, les gâteaux aussi.\\nOù es-tu ?"},
      {u"Nine trials are held by the water,\\nas soon as it is dark.",
       u"Neuf épreuves ont lieu près de l'eau,\\ndès qu'il fait nuit."}}},
    {{k_Lakeside, false, {6, 8}, 2.0f},
     {k_Lakeside, false, {60, 46}, 13.0f},
     56,
     {{u"The balloon", u"Le ballon"},
      {u"I can see your house from up here.\\nYou left the window open.",
       u"D'ici, je vois ta maison.\\nTu as laissé la fenêtre ouverte."},
      {u"It went up to look for the moon,\\nand is still looking.",
       u"Il est monté chercher la lune,\\net il la cherche encore."}}},
};

CKVector3 Find(const Spot& a_rSpot)
{
    static const Land s_Land(GetLieOfValleys);
    const Road& rRoad = GetRoad();
    const Place place = a_rSpot.m_bInPass
                            ? rRoad.Beside(rRoad.GetPass(a_rSpot.m_eValley) + a_rSpot.m_vPlace.x, a_rSpot.m_vPlace.y)
                            : GetValley(a_rSpot.m_eValley).At(a_rSpot.m_vPlace.x, a_rSpot.m_vPlace.y);
    return s_Land.Drop(place.m_vPoint) + k_vUpwards * a_rSpot.m_fHeight;
}

// The rectangle of the picture fills the other one.
void CopyScaled(const gfx::Image& a_rFrom, const PixelRect& a_rPart, gfx::Image& a_rTo, const PixelRect& a_rPlace)
{
    const f32 scaleX = (a_rPart.m_fRight - a_rPart.m_fLeft) / (a_rPlace.m_fRight - a_rPlace.m_fLeft);
    const f32 scaleY = (a_rPart.m_fBottom - a_rPart.m_fTop) / (a_rPlace.m_fBottom - a_rPlace.m_fTop);
    constexpr i32 k_i32One = 256; // whole numbers are quicker
    for (i32 y = i32(a_rPlace.m_fTop); y < i32(a_rPlace.m_fBottom); ++y)
    {
        const f32 row = std::clamp(a_rPart.m_fTop + (f32(y) - a_rPlace.m_fTop + 0.5f) * scaleY - 0.5f, 0.0f,
                                   f32(a_rFrom.m_i32Height) - 1.01f);
        const i32 down = i32((row - std::floor(row)) * k_i32One);
        for (i32 x = i32(a_rPlace.m_fLeft); x < i32(a_rPlace.m_fRight); ++x)
        {
            const f32 column = std::clamp(a_rPart.m_fLeft + (f32(x) - a_rPlace.m_fLeft + 0.5f) * scaleX - 0.5f, 0.0f,
                                          f32(a_rFrom.m_i32Width) - 1.01f);
            const i32 right = i32((column - std::floor(column)) * k_i32One);
            const CKColour* pUpper = &a_rFrom.At(i32(column), i32(row));
            const CKColour* pLower = pUpper + a_rFrom.m_i32Width;
            const auto mix = [&](u8 CKColour::*a_pPart)
            {
                const i32 upper = pUpper[0].*a_pPart * (k_i32One - right) + pUpper[1].*a_pPart * right;
                const i32 lower = pLower[0].*a_pPart * (k_i32One - right) + pLower[1].*a_pPart * right;
                return u8((upper * (k_i32One - down) + lower * down) / (k_i32One * k_i32One));
            };
            a_rTo.At(x, y) = {mix(&CKColour::r), mix(&CKColour::g), mix(&CKColour::b)};
        }
    }
}

// White paper on a dark desk, and a postmark. What is read lies below it.
gfx::Image PaintPostCard(const gfx::Image& a_rPhoto)
{
    constexpr CKColour k_Ink = {70, 60, 96, 255};
    gfx::Image picture(k_i32Width, k_i32Height);
    for (i32 y = 0; y < k_i32Height; ++y)
        for (i32 x = 0; x < k_i32Width; ++x)
            picture.At(x, y) = Shade({84, 56, 40, 255}, 0.7f + 0.35f * GetNoise(x / 12, y + x / 160 * 37, 4, 1024));
    const PixelRect card = {140, 16, 820, 428};
    for (f32 soft = 12.0f; soft > 0.0f; soft -= 3.0f)
        FillRound(picture, card.Shrink(-soft).Move(6), 10 + soft, {20, 10, 8, 50});
    FillRound(picture, card, 6, {250, 244, 230, 255});
    const PixelRect photo = {160, 36, 800, 396};
    CopyScaled(a_rPhoto, {0, 0, f32(k_i32Width), f32(k_i32Height)}, picture, photo);

    // The stamp shows a penny.
    IconPainter penny(64);
    penny.LayBody(Disc({}, 0.84f), {244, 192, 64, 255});
    penny.LayBody(Star({0, -0.02f}, 0.52f), {252, 216, 104, 255}, 0.05f);
    const PixelRect stamp = {704, 50, 784, 146};
    FillRound(picture, stamp, 3, {250, 244, 230, 255});
    FillRound(picture, stamp.Shrink(6), 1, {196, 72, 60, 255});
    for (i32 y = 0; y < 64; ++y)
        for (i32 x = 0; x < 64; ++x)
            LayColour(picture.At(712 + x, 66 + y), penny.GetPicture().At(x, y),
                      f32(penny.GetPicture().At(x, y).a) / 255.0f);

    const IconShape ring =
        Join(Cut(Disc({690, 140}, 44), Disc({690, 140}, 40)), Cut(Disc({690, 140}, 27), Disc({690, 140}, 25)));
    for (i32 y = 60; y < 200; ++y)
        for (i32 x = 560; x < 740; ++x)
        {
            const f32 wave = std::fmod(f32(y) + 3.0f * std::sin(f32(x) * 0.11f), 14.0f);
            const bool bWave = x < 640 && y > 110 && y < 172 && wave < 3.0f;
            const f32 cover = bWave ? 1.0f : std::clamp(0.5f - ring({f32(x), f32(y)}), 0.0f, 1.0f);
            LayColour(picture.At(x, y), k_Ink, 0.75f * cover);
        }
    return picture;
}

CKColour MakeDusk(CKColour a_Colour)
{
    const f32 glow = Ease(190.0f, 245.0f, f32(std::min(a_Colour.r, a_Colour.g)) - f32(a_Colour.b) * 0.25f);
    const Tint day = Tint{f32(a_Colour.r), f32(a_Colour.g), f32(a_Colour.b)} * (1.0f / 255.0f);
    return ToColour(MixVector3(Filter(day, {0.38f, 0.34f, 0.62f}), Filter(day, {0.9f, 0.62f, 0.5f}), glow));
}
} // namespace

const Views::Texts& Views::GetTexts(u32 a_ui32View)
{
    return k_aViews[a_ui32View].m_Texts;
}

// A few plucked notes for each view, none like the next.
std::vector<audio::Wave> Views::MakeMusic(u32 a_ui32Views, f32 a_fSeconds) const
{
    constexpr f32 k_afScale[] = {196.0f, 220.0f, 246.9f, 293.7f, 329.6f, 392.0f, 440.0f, 493.9f, 587.3f};
    constexpr u32 k_ui32Notes = 9;
    constexpr f32 k_fStep = 0.32f;
    if (m_rWorld.m_eDetail != World::Detail::Fine)
        return {};
    Tape tape(a_fSeconds * f32(a_ui32Views), 1);
    Dice dice(17);
    for (u32 view = 0; view < a_ui32Views; ++view)
    {
        const f32 start = a_fSeconds * f32(view) + 0.1f;
        i32 key = i32(dice.Roll(2.0f, 7.0f));
        tape.Add(PlayLute(k_afScale[dice.OneIn(2) ? 0 : 3] * 0.5f, 2.5f), start, 0.7f);
        for (u32 note = 0; note < k_ui32Notes; ++note)
        {
            if (note % 3 != 2 || dice.OneIn(2))
                tape.Add(PlayHarp(k_afScale[key], 1.2f), start + k_fStep * f32(note), 0.6f);
            key = std::clamp(key + i32(dice.Roll(-2.5f, 3.5f)), 0, i32(std::size(k_afScale)) - 1);
        }
    }
    return {tape.Finish(0.5f)};
}

CKVector3 Views::GetPlace(u32 a_ui32View)
{
    return Find(k_aViews[a_ui32View].m_Eye);
}

// A sketch has none: whoever writes its films looks at no level.
void Views::TakePhotos()
{
    if (m_rWorld.m_eDetail != World::Detail::Fine)
    {
        m_aPhotos.assign(k_ui32Count, gfx::Image(k_i32Width, k_i32Height, {160, 190, 150, 255}));
        return;
    }
    const Photographer photographer(m_rWorld.GetLevel(k_i32Valleys), k_LateAfternoon);
    m_aPhotos.resize(k_ui32Count);
    const u32 cores = std::max(std::thread::hardware_concurrency(), 1u);
    std::vector<std::jthread> aHelpers;
    for (u32 core = 0; core < cores; ++core)
        aHelpers.emplace_back(
            [&, core]
            {
                for (u32 i = core; i < k_ui32Count; i += cores)
                    m_aPhotos[i] = photographer.Take(
                        {Find(k_aViews[i].m_Eye), Find(k_aViews[i].m_Subject), k_aViews[i].m_fFieldOfView}, k_i32Width,
                        k_i32Height);
            });
}

const gfx::Image& Views::GetPhoto(u32 a_ui32View)
{
    std::call_once(m_Taken, [&] { TakePhotos(); }); // two films show them
    return m_aPhotos[a_ui32View];
}

gfx::Image Views::MakeSmall(u32 a_ui32View)
{
    constexpr i32 k_i32SmallWidth = 256;
    gfx::Image small(k_i32SmallWidth, k_i32SmallWidth * 9 / 16, {160, 190, 150, 255});
    if (m_rWorld.m_eDetail == World::Detail::Fine)
        CopyScaled(GetPhoto(a_ui32View), {0, 0, f32(k_i32Width), f32(k_i32Height)}, small,
                   {0, 0, f32(small.m_i32Width), f32(small.m_i32Height)});
    return small;
}

video::FilmDraft Views::MakePostCards(const std::shared_ptr<Views>& a_pViews)
{
    constexpr u32 k_ui32Rate = 5; // they stand still
    const auto paint = [pViews = a_pViews, card = gfx::Image()](u32 a_ui32Frame, gfx::Image& a_rPicture) mutable
    {
        if ((a_ui32Frame - 1) % k_ui32CardFrames == 0)
            card = PaintPostCard(pViews->GetPhoto((a_ui32Frame - 1) / k_ui32CardFrames));
        a_rPicture = card;
    };
    return {.m_i32Width = k_i32Width,
            .m_i32Height = k_i32Height,
            .m_ui32Rate = k_ui32Rate,
            .m_ui32FrameCount = k_ui32Count * k_ui32CardFrames,
            .m_ui32KeyFrameDistance = k_ui32CardFrames,
            .m_ui32Loss = k_ui32Loss,
            .m_Paint = paint,
            .m_aSoundTracks = a_pViews->MakeMusic(k_ui32Count, f32(k_ui32CardFrames) / k_ui32Rate)};
}

video::FilmDraft Views::MakeJourney(const std::shared_ptr<Views>& a_pViews)
{
    constexpr u32 k_ui32Rate = 12; // it moves slowly
    constexpr i32 k_i32FilmWidth = 640;
    constexpr i32 k_i32FilmHeight = 360;
    constexpr f32 k_fNear = 0.76f; // of the photograph's width
    const auto paint = [pViews = a_pViews](u32 a_ui32Frame, gfx::Image& a_rPicture)
    {
        const u32 view = (a_ui32Frame - 1) / k_ui32JourneyFrames;
        const f32 time = f32((a_ui32Frame - 1) % k_ui32JourneyFrames) / f32(k_ui32JourneyFrames - 1);
        const bool bEvening = view == k_ui32Count;
        const f32 way = view % 2 == 0 ? time : 1.0f - time; // nearer, or back
        const f32 share = std::lerp(1.0f, k_fNear, way);
        const CKVector2 vFree = {k_i32Width * (1.0f - share), k_i32Height * (1.0f - share)};
        const CKVector2 vCorner = {vFree.x * (view % 4 < 2 ? 0.7f : 0.3f), vFree.y * 0.55f};
        CopyScaled(pViews->GetPhoto(bEvening ? 0 : view),
                   {vCorner.x, vCorner.y, vCorner.x + k_i32Width * share, vCorner.y + k_i32Height * share}, a_rPicture,
                   {0, 0, k_i32FilmWidth, k_i32FilmHeight});
        const f32 light = Ease(0.0f, 0.08f, time) * Ease(1.0f, 0.92f, time);
        if (bEvening || light < 1.0f)
            for (CKColour& rPixel : a_rPicture.m_aPixels)
                rPixel = Shade(bEvening ? MakeDusk(rPixel) : rPixel, light);
    };
    return {.m_i32Width = k_i32FilmWidth,
            .m_i32Height = k_i32FilmHeight,
            .m_ui32Rate = k_ui32Rate,
            .m_ui32FrameCount = (k_ui32Count + 1) * k_ui32JourneyFrames,
            .m_ui32KeyFrameDistance = k_ui32JourneyFrames,
            .m_ui32Loss = k_ui32Loss,
            .m_Paint = paint,
            .m_aSoundTracks = a_pViews->MakeMusic(k_ui32Count + 1, f32(k_ui32JourneyFrames) / k_ui32Rate)};
}
