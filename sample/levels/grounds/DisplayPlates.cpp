// A plate for each thing that the displays tell.

#include "audio/CKMusicPlayList.h"
#include "authoring/Effects.h"
#include "authoring/Signs.h"
#include "authoring/Sprites.h"
#include "fx/signs/CKInputIconFx.h"
#include "levelobjects/CKHkQ4DDR.h"
#include "render/CKVideoPlayerBase.h"
#include "sample/films/FilmArt.h"
#include "sample/levels/grounds/Grounds.h"
#include "sample/props/Furniture.h"
#include "sample/props/Signs.h"
#include "sample/sound/Noises.h"
#include "sample/ui/FairIcons.h"
#include "showcase/CKHkShowDisplay.h"

namespace
{
using Show = CKHkShowDisplay;

struct DisplayPlate
{
    Show::Deed m_eDeed;
    f32 m_fInterval; // seconds
    u32 m_ui32Ring;
};
constexpr DisplayPlate k_aPlates[] = {
    {Show::k_Hearts, 1.2f, 0xE04048},  {Show::k_Spending, 3.0f, 0xB87838}, {Show::k_Holding, 60.0f, 0xE88838},
    {Show::k_Hanging, 9.0f, 0x88C0E8}, {Show::k_Fight, 0.8f, 0x804070},    {Show::k_Stock, 1.0f, 0xE8C468},
    {Show::k_Prompt, 60.0f, 0xF0E8D8}, {Show::k_Crowd, 6.0f, 0x80C8A0},
};

// Directions that suit a tune: each differs from the one before, most of the time.
void AddSteps(CKHkQ4DDR::Chart& a_rChart, const Score& a_rScore)
{
    Dice dice(7);
    a_rChart.m_afBeats = GetBeats(a_rScore);
    while (a_rChart.m_aui8Directions.size() < a_rChart.m_afBeats.size())
        a_rChart.m_aui8Directions.push_back(u8(dice.Roll(0.0f, 3.99f)));
}

CKHkQ4DDR* AddDance(Workshop& a_rShop)
{
    SampleLevel& rLevel = a_rShop.m_rLevel;
    auto* pDance = rLevel.AddMeca<CKHkQ4DDR>();
    pDance->m_fLaneLength = 0.34f;
    pDance->m_afRatingLimits = {0.04f, 0.08f, 0.13f, 0.2f};
    for (std::size_t i = 0; i < pDance->m_apArrows.size(); ++i)
    {
        CKInputIconFxData* pArrow = pDance->m_apArrows[i] = AddInputIcon(rLevel, GameAction::k_Hit);
        const std::string sName = "UiStep" + std::to_string(i);
        pArrow->m_pTexture = rLevel.AddTexture(sName.c_str(), PaintStep(DanceStep(i)));
        pArrow->m_vSize = pArrow->m_vFarSize = {0.105f, 0.105f};
    }
    pDance->m_pRatings = a_rShop.m_rWorld.AddTexts(rLevel, {{u"Perfect!", u"Parfait !"},
                                                            {u"Great!", u"Super !"},
                                                            {u"Good!", u"Bien !"},
                                                            {u"Not bad", u"Pas mal"},
                                                            {u"Missed!", u"Raté !"}});
    for (const Score& rScore : {ComposeJig(), ComposeBrawl()})
    {
        CKMusicPlayList* pMusic = a_rShop.m_Sounds.AddLastingMusic(rScore);
        pMusic->m_ui8Priority = 3; // whatever else is going on
        pDance->m_apPlayLists.push_back(pMusic);
        CKHkQ4DDR::Chart& rChart = pDance->m_aCharts.emplace_back();
        rChart.m_pTrack = pMusic->m_apTracks.front();
        AddSteps(rChart, rScore);
    }
    pDance->m_pSounds = a_rShop.m_Sounds.AddList(
        {MakeChime(1568.0f, 1), MakeThud(0.2f, 130.0f, 0.6f), MakeThud(0.3f, 90.0f, 0.6f)}, 1.0f, 1000.0f);

    // Light under the mark, with another pattern and colour after a step.
    using Film = CKVideoPlayerBase;
    const gfx::Ref<gfx::Texture> pLight = rLevel.AddTexture("UiDance", gfx::Image(96, 96, {0, 0, 0, 0}));
    pDance->m_pVideo = a_rShop.m_rWorld.AddFilm("FILMS\\DANCE.MKV", MakeDanceFilm());
    pDance->m_pVideo->m_ui32Flags = Film::k_ToTexture | Film::k_LinearFilter | Film::k_KeepWorld |
                                    Film::k_KeepOverlays | Film::k_KeepStreams | Film::k_Loop;
    pDance->m_pVideo->m_pTargetTexture = pLight;
    rLevel.m_Contents.m_apObjects.push_back(pDance->m_pVideo);
    pDance->m_pFloor = AddFxNode(
        rLevel, {.m_pMesh = MakeSign(SignSide::Front), .m_pTexture = pLight, .m_eDrawMode = CDrawMode::Additive});
    pDance->m_vScale = {0.24f, 0.24f, 1.0f};
    pDance->m_aColours = {{232, 96, 120, 255}, {96, 176, 232, 255}, {248, 200, 88, 255}, {136, 208, 120, 255}};
    return pDance;
}

// On both sides of the stage, from the way in; then there is room in front of its benches.
CKVector2 GetPlateOffset(u32 a_ui32Plate)
{
    constexpr u32 k_ui32AtSides = 8;
    constexpr f32 k_fSpacing = 2.6f;
    const u32 inFront = a_ui32Plate - k_ui32AtSides;
    if (a_ui32Plate < k_ui32AtSides)
        return {a_ui32Plate % 2 == 0 ? 5.2f : -5.2f, 7.0f - k_fSpacing * f32(a_ui32Plate / 2)};
    return {k_fSpacing * (f32(inFront % 3) - 1.0f), 7.0f - k_fSpacing * f32(inFront / 3)};
}
} // namespace

void AddDisplayPlates(Workshop& a_rShop, const Place& a_rMiddle)
{
    CKLocTextAccessor* const pPrompt =
        a_rShop.m_rWorld.AddTexts(a_rShop.m_rLevel, {{u"#$4# Open for %PRICE%", u"#$4# Ouvrir pour %PRICE%"}}); // grab
    u32 count = 0;
    const auto add = [&](const DisplayPlate& a_rPlate)
    {
        const CKVector2 vOffset = GetPlateOffset(count++);
        const Place plate =
            a_rShop.m_Stage.Put(MakePlate(Rgb(a_rPlate.m_ui32Ring)), a_rMiddle.At(vOffset.x, vOffset.y));
        auto* pShow = a_rShop.m_rLevel.AddActor<Show>();
        pShow->m_Plate = {plate.m_vPoint, k_fPlateRadius};
        pShow->m_fInterval = a_rPlate.m_fInterval;
        pShow->m_eDeed = a_rPlate.m_eDeed;
        return pShow;
    };
    for (const DisplayPlate& rPlate : k_aPlates)
        add(rPlate)->m_pPrompt = pPrompt;
    constexpr f32 k_fOnce = 1e6f;
    Show& rDance = *add({Show::k_Switch, k_fOnce, 0xE878A8});
    rDance.m_pSwitched = AddDance(a_rShop);
    rDance.m_pPrompt = a_rShop.m_rWorld.AddTexts( // arrows stand for the buttons of a pad that lie there
        a_rShop.m_rLevel, {{u"A dance for two players", u"Une danse pour deux joueurs"},
                           {u"#$4#^ #$2#v #$3#< #$5#>", u"#$4#^ #$2#v #$3#< #$5#>"}});
}
