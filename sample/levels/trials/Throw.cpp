// Clapper Throw: a bell's clapper, a gong on wheels, and a long meadow for it to roll away.

#include "authoring/Cameras.h"
#include "contests/CKHkVarnithGameHammer.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/signs/CKInputIconFx.h"
#include "sample/figures/ContestClips.h"
#include "sample/levels/Levels.h"
#include "sample/levels/trials/Bursts.h"
#include "sample/levels/trials/Shore.h"
#include "sample/levels/trials/ThrowThings.h"
#include "sample/props/Furniture.h"
#include "sample/props/Palette.h"
#include "sample/props/Plants.h"
#include "sample/props/Signs.h"
#include "sample/sound/Noises.h"
#include "sample/sound/Studio.h"

namespace
{
using Hammer = CKHkVarnithGameHammer;

constexpr f32 k_fStart = 52.0f, k_fTarget = 30.0f, k_fMeadow = 80.0f, k_fLine = 2.5f; // along -x

// A ring of stones to whirl in, the line, and a meadow with a pennant for every ten metres.
void AddField(Shore& a_rShore)
{
    Stage& rStage = a_rShore.m_Shop.m_Stage;
    rStage.m_Ground.AddPatch({.m_Place = rStage.m_Land.Drop(Place{{k_fStart, 0, 0}}),
                              .m_vSize = {5.4f, 5.4f},
                              .m_Tint = Rgb(0xC8B49C),
                              .m_fRounding = 2.7f});
    rStage.m_Ground.AddPatch(
        {.m_Place = rStage.m_Land.Drop(Place{{k_fStart - k_fTarget - 0.5f * k_fMeadow + 2.0f, 0, 0}}),
         .m_vSize = {k_fMeadow + 6.0f, 10.4f},
         .m_Tint = Rgb(0x8CB050),
         .m_fRounding = 2.0f});
    a_rShore.PutSlab({Stuff::Plain, k_Red}, k_fStart - k_fLine - 0.25f, 0, {0.14f, 0.125f, 4.4f});
    for (f32 x = 10.0f; x <= k_fMeadow; x += 10.0f)
    {
        const f32 place = k_fStart - k_fTarget - x;
        a_rShore.PutSlab(k_Linen, place, 0, {0.12f, 0.115f, 9.4f});
        for (const f32 z : {-5.4f, 5.4f})
            rStage.Put(MakeFlagpole(1.2f + 0.02f * x, k_aFeastColours[u32(0.1f * x) % std::size(k_aFeastColours)]),
                       Place{{place, 0, z}});
    }
}

// Where all come down that fall short of the gong: so low that one sees it.
void AddNettles(Stage& a_rStage)
{
    constexpr u32 k_ui32Stalks = 70;
    constexpr f32 k_fNearest = 11.5f, k_fFarthest = 18.5f, k_fAside = 3.0f;
    Dice dice(5);
    a_rStage.m_Ground.AddPatch(
        {.m_Place = a_rStage.m_Land.Drop(Place{{k_fStart - 0.5f * (k_fNearest + k_fFarthest), 0, 0}}),
         .m_vSize = {k_fFarthest - k_fNearest + 1.0f, 2.0f * k_fAside + 1.0f},
         .m_Tint = Rgb(0x7C9848),
         .m_fRounding = 2.0f});
    for (u32 i = 0; i < k_ui32Stalks; ++i)
    {
        const CKVector3 vPlace = {k_fStart - dice.Roll(k_fNearest, k_fFarthest), 0, dice.Spread(k_fAside)};
        a_rStage.Put(MakeTuft({Stuff::Wheat, MixVector3(Rgb(0x4C8838), Rgb(0x78A848), dice.Roll())}, 0.9f, 0.45f),
                     Place{vPlace, dice.Spread(90.0f)}, dice.Roll(0.7f, 1.1f));
    }
}

void AddWords(Shore& a_rShore, Hammer& a_rContest)
{
    // One may follow another of the same throw, so none of them denies what the others say. Strength is praised however
    // well it was aimed.
    const Words k_aComments[Hammer::k_CommentCount] = {
        {u"What arms!\\nThe gong is still trembling.", u"Quels bras !\\nLe gong en tremble encore."},
        {u"Full strength, and let go on green:\\nthat's how records are made!",
         u"Toute la force, et lâcher au vert :\\nc'est ainsi qu'on bat les records !"},
        {u"As strong as an ox!\\nNow let go on green, too.", u"Fort comme un bœuf !\\nReste à lâcher au vert."},
        {u"What a swing!\\nThey hear the gong across the lake.", u"Quel élan !\\nOn entend le gong jusqu'au lac."},
        {u"That's not enough yet.\\nOnce more, with feeling!",
         u"Ça ne suffit pas encore.\\nRecommencez, avec du cœur !"},
        {u"Not quite, my friend!\\nIt takes a full bar, and the green.",
         u"Pas tout à fait !\\nIl faut la barre pleine, et le vert."},
        {u"Mind your heads!\\nLet go on green, not on red.", u"Attention aux têtes !\\nLâchez au vert, pas au rouge."},
        {u"It lies in the nettles.\\nWhirl faster, let go on green!",
         u"Il est dans les orties.\\nTournez plus vite, lâchez au vert !"},
        {u"Not far enough, my friend!\\nGrab the clapper, whirl like the wind!",
         u"Pas assez loin, mon ami !\\nPrenez le battant, tournez comme le vent !"},
    };
    a_rShore.AddComments(a_rContest, k_aComments);
    a_rShore.AddPrompts(a_rContest, {{u"#$2# Take the clapper", u"#$2# Prendre le battant"}});
    a_rShore.Announce(
        a_rContest.m_aEvents[Hammer::k_Foul],
        {u"Over the red line!\\nDon't hold it for so long.", u"Au-delà de la ligne !\\nTenez moins longtemps."},
        Shore::k_ToTheEnd);
    a_rShore.ExplainButton({&a_rContest.m_aEvents[Hammer::k_Whirls]},
                           {u"Round and round! When the bar is full,\\nhold #$2#, and let go on the green.",
                            u"Tournez ! Quand la barre est pleine,\\ntenez #$2#, et lâchez dans le vert."},
                           {u"You hold it! Now let go on the green.", u"C'est tenu ! Lâchez dans le vert."});
}

// Low, with a shimmer that comes a moment after the blow.
audio::Wave MakeGongSound()
{
    constexpr f32 k_fSeconds = 5.0f, k_fPitch = 92.0f, k_fSwell = 0.25f;
    Take body(std::size_t(k_fSeconds * k_ui32StudioRate)), shimmer = body;
    for (const f32 ratio : {1.0f, 1.006f, 1.48f, 1.97f, 2.52f})
        AddPartial(body, k_fPitch * ratio, 1.0f / ratio, 0.7f * ratio);
    for (const f32 ratio : {3.14f, 3.17f, 4.07f, 4.6f, 5.43f, 5.47f, 6.9f, 8.2f})
        AddPartial(shimmer, k_fPitch * ratio, 0.3f, 1.1f + 0.16f * ratio);
    for (std::size_t i = 0; i < shimmer.size(); ++i)
        shimmer[i] *= 0.2f + 0.8f * std::min(f32(i) / (k_fSwell * k_ui32StudioRate), 1.0f);
    Tape tape(k_fSeconds, 1);
    tape.Add(body, 0.0f);
    tape.Add(shimmer, 0.0f);
    return tape.Finish(0.95f);
}

// Now!
audio::Wave MakePing()
{
    constexpr f32 k_fSeconds = 0.8f;
    Take ping(std::size_t(k_fSeconds * k_ui32StudioRate));
    for (const auto& [pitch, volume] : {std::pair{1320.0f, 1.0f}, {1980.0f, 0.5f}, {3960.0f, 0.2f}})
        AddPartial(ping, pitch, volume, 5.0f);
    Tape tape(k_fSeconds, 1);
    tape.Add(ping, 0.0f);
    return tape.Finish(0.4f);
}

CKSoundList* AddSounds(Sounds& a_rSounds)
{
    std::vector<audio::Wave> aWaves(Hammer::k_SoundCount);
    aWaves[Hammer::k_Ticking] = MakePing();
    aWaves[Hammer::k_Whoosh] = MakeWhoosh(0.4f, 500.0f);
    aWaves[Hammer::k_Shout] = MakeSpeech("haa.", 140.0f);
    aWaves[Hammer::k_Flight] = MakeWhoosh(0.9f, 1500.0f);
    aWaves[Hammer::k_Thud] = MakeThud(0.4f, 80.0f, 0.7f);
    aWaves[Hammer::k_Gong] = MakeGongSound();
    return a_rSounds.AddList(std::move(aWaves), 12.0f, 140.0f);
}

void AddEffects(SampleLevel& a_rLevel, Hammer& a_rContest)
{
    constexpr CKColourF k_Gold = {1.0f, 0.84f, 0.4f, 1.0f}, k_Spark = {1.0f, 0.96f, 0.8f, 1.0f},
                        k_Earth = {0.62f, 0.54f, 0.34f, 0.9f};
    a_rContest.m_pSpinFx = AddBurst(a_rLevel, {k_Spark, 25, 3.2f, 0.08f, 0.6f, 0.5f, 0.25f});
    a_rContest.m_pSpinFx->m_ui8PerEmission = 1;
    a_rContest.m_apHitFx = {AddBurst(a_rLevel, {k_Gold, 50, 9.0f, 0.16f, 1.0f, 6.0f, 0.9f}),
                            AddBurst(a_rLevel, {k_Spark, 30, 5.0f, 0.3f, 0.4f, 0.0f, 0.9f})};
    a_rContest.m_pMissFx = AddBurst(a_rLevel, {k_Earth, 60, 6.0f, 0.4f, 1.4f, 9.0f, 0.5f});
}
} // namespace

void FillThrow(World& a_rWorld, SampleLevel& a_rLevel)
{
    Shore shore(a_rWorld, a_rLevel,
                {.m_vHalf = {64.0f, 7.0f},
                 .m_fToLake = 180.0f,
                 .m_Start = {{k_fStart, 0, 0}, -90.0f},
                 .m_afStands = {-60.1f, -52.7f, -45.3f, -15.0f, -7.6f, 30.0f}});
    const CKVector3 v = shore.m_Shop.m_Stage.m_Land.Drop(CKVector3{k_fStart, 0, 0});
    const CKVector3 vEye = v + CKVector3{-0.9f, 2.3f, -6.9f}, vTarget = v + CKVector3{-1.4f, 1.7f, 0};
    auto& rContest = shore.AddContest<Hammer>(CKHkVarnithGameBase::k_Hammer, vEye, vTarget);
    rContest.m_vStart = v;
    rContest.m_vWaitEye = vEye;
    rContest.m_vWaitTarget = vTarget;
    rContest.m_vFlightEye = v + CKVector3{1.0f, 2.8f, -6.2f}; // along the way of the gong
    rContest.m_vFlightOffset = {-3.0f, -0.4f, 0};             // ahead, where it is
    rContest.m_vLandEye = v + CKVector3{-21.5f, 3.8f, -0.6f};
    rContest.m_vLandTarget = v + CKVector3{-40.0f, 1.3f, 0.6f}; // past the judge, to where the gong stands
    rContest.m_fLandHold = 1.4f;
    rContest.m_fLandSpeed = 30.0f;
    rContest.m_fCurveScale = 2.1f; // a wild throw hits the frame, and then the judge
    rContest.m_fFoulLine = v.x - k_fLine;
    rContest.m_fDrift = 1.0f; // time to wait for the green
    rContest.m_aRows = {Hammer::Row{40, 20, 26, 3.8f, 15, 60}, Hammer::Row{68, 120, 16, 3.4f, 20, 65},
                        Hammer::Row{73, 126, 16, 3.4f, 19, 65}};
    rContest.m_pQuake = MakeJolt(a_rLevel, 0.5f, 0.5f);
    rContest.m_pButtonIcon = shore.AddButton(GameAction::k_Jump, 0.075f);
    rContest.m_pButtonIcon->m_vOffset = {0.75f, -0.05f, 2.2f}; // where no prompt covers it
    rContest.m_pSpinIcon = shore.AddButton(GameAction::k_Up, 0.12f);
    rContest.m_pSpinIcon->m_vOffset = {-0.4f, 0, 0}; // clear of the gauges
    rContest.m_Heroes.m_apClips = AddContestClips(a_rLevel, figure::MakeThrowClips());
    rContest.m_pSounds = AddSounds(shore.m_Shop.m_Sounds);
    AddField(shore);
    AddNettles(shore.m_Shop.m_Stage);
    AddThrowThings(shore, rContest);
    AddWords(shore, rContest);
    AddEffects(a_rLevel, rContest);
    shore.Finish();
}
