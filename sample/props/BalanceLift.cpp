#include "sample/props/BalanceLift.h"

#include "levelobjects/CKHkQ4StepPlatformAirlock.h"
#include "render/CNode.h"
#include "sample/levels/Workshop.h"
#include "sample/props/Layout.h"
#include "sample/props/Ledges.h"
#include "sample/props/Rocks.h"
#include "sample/props/Signs.h"
#include "sample/sound/Noises.h"
#include "sample/sound/People.h"
#include "script/speech/CKSekensLauncherCpnt.h"
#include "showcase/CKHkShowDiveHelp.h"

namespace
{
constexpr f32 k_fDepth = 2.4f, k_fTop = 0.08f, k_fHalf = 0.5f * k_fBalancePan;

// On a side, for whoever looks up at it: the star on top can't be seen from the ground. And a band for each step.
// Neither is seen from within: the view may look through there.
Model MakeMarksOnSide()
{
    constexpr f32 k_fRays = 8.0f, k_fReach = 0.62f, k_fWaist = 0.3f, k_fMiddle = -0.42f;
    constexpr f32 k_fBand = k_fHalf - 0.03f;
    Model marks;
    for (const f32 y : {-0.8f, -1.6f})
        marks.AddQuad({Stuff::Plain, k_Yellow}, {{{-k_fBand, y + 0.05f, k_fBand},
                                                  {-k_fBand, y - 0.05f, k_fBand},
                                                  {k_fBand, y - 0.05f, k_fBand},
                                                  {k_fBand, y + 0.05f, k_fBand}}});
    const auto at = [](f32 a_fTurn, f32 a_fFar)
    {
        const CKVector3 vWay = GetBearing(a_fTurn * 360.0f / k_fRays) * a_fFar;
        return CKVector3{vWay.x, k_fMiddle + vWay.z, k_fHalf + 0.01f};
    };
    for (f32 i = 0.0f; i < k_fRays; ++i)
    {
        const CKVector3 vTip = at(i, k_fReach);
        marks.AddTriangle({Stuff::Plain, Rgb(0xFFE070)}, {at(0, 0), at(i + 0.5f, k_fWaist), vTip});
        marks.AddTriangle({Stuff::Plain, Rgb(0xFFE070)}, {at(0, 0), vTip, at(i - 0.5f, k_fWaist)});
    }
    return marks;
}

// As high as it travels, so that nobody gets below it.
Model MakePan()
{
    const f32 height = k_fDepth + k_fTop;
    Model pan;
    pan.AddBox(k_Planks, {0, -k_fDepth, 0}, {k_fBalancePan - 0.1f, height - 0.06f, k_fBalancePan - 0.1f});
    pan.AddBox(k_Turf, {0, k_fTop - 0.1f, 0}, {k_fBalancePan - 0.3f, 0.1f, k_fBalancePan - 0.3f});
    for (const f32 side : {-1.0f, 1.0f})
        for (const f32 end : {-1.0f, 1.0f})
        {
            const CKVector3 vCorner = {side * (k_fHalf - 0.08f), 0, end * (k_fHalf - 0.08f)};
            pan.AddBox(k_Timber, vCorner - k_vUpwards * k_fDepth, {0.2f, height + 0.02f, 0.2f});
        }
    for (const f32 side : {-1.0f, 1.0f})
    {
        const f32 y = k_fTop - 0.06f, edge = side * (k_fHalf - 0.04f);
        AddStripes(pan, {-k_fHalf, y, edge}, {k_fHalf, y, edge});
        AddStripes(pan, {edge, y, -k_fHalf}, {edge, y, k_fHalf});
    }
    for (const f32 turn : {0.0f, 90.0f, 180.0f, 270.0f})
        pan.Add(MakeMarksOnSide(), Place{{}, turn});
    pan.AddPlatform({0, -k_fDepth, 0}, {k_fBalancePan, height, k_fBalancePan});
    return pan;
}

// A star that lies on it.
Model MakeLight()
{
    constexpr ::Finish k_Shine = {Stuff::Glow, Rgb(0xFFF0A0)};
    constexpr f32 k_fRays = 8.0f, k_fReach = 0.42f * k_fBalancePan, k_fWaist = 0.44f * k_fReach;
    Model light;
    const f32 y = k_fTop + 0.03f;
    for (f32 i = 0.0f; i < k_fRays; ++i)
    {
        const auto at = [=](f32 a_fTurn, f32 a_fFar)
        { return GetBearing((i + a_fTurn) * 360.0f / k_fRays) * a_fFar + k_vUpwards * y; };
        light.AddTriangle(k_Shine, {CKVector3{0, y, 0}, at(0.0f, k_fReach), at(0.5f, k_fWaist)});
        light.AddTriangle(k_Shine, {CKVector3{0, y, 0}, at(0.5f, k_fWaist), at(1.0f, k_fReach)});
    }
    return light;
}

// By CKHkQ4StepPlatformAirlock::Hint.
CKSekensLauncherCpnt* AddAdvice(SampleLevel& a_rLevel)
{
    constexpr f32 k_fSoon = 4.0f, k_fLater = 20.0f;
    const auto say = [&](const Person& a_rWho, const Words& a_raWords, const SpeechRules& a_rRules) {
        return a_rLevel.m_Speech.Add({{{a_rWho, a_raWords}}}, a_rRules);
    };
    auto* pAdvice = a_rLevel.New<CKSekensLauncherCpnt>();
    pAdvice->m_apSekens = {
        say(k_Orla,
            {u"The star was dark! It blinks twice,\\nand then it shines for long.",
             u"L'étoile était éteinte ! Elle clignote deux fois,\\npuis elle brille longtemps."},
            {.m_fCoolDown = k_fSoon}),
        say(k_Orla,
            {u"When the star shines, we both jump, jump again\\nat once, and dive with #$5#!",
             u"Quand l'étoile brille, ensemble : on saute,\\non ressaute aussitôt, et on plonge avec #$5# !"},
            {.m_fCoolDown = k_fLater})};
    return pAdvice;
}

void AddHelp(Workshop& a_rShop, CKHkQ4StepPlatformAirlock& a_rBalance, const Place& a_rUpper)
{
    const auto say = [&](const Words& a_raWords) {
        return a_rShop.m_rLevel.m_Speech.Add({{{k_Orla, a_raWords}}}, {.m_fCoolDown = 5.0f});
    };
    auto& rHelp = *a_rShop.m_rLevel.AddActor<CKHkShowDiveHelp>();
    rHelp.m_Where = {a_rUpper.m_vPoint, k_fBalancePan};
    rHelp.m_pText =
        a_rShop.m_rWorld.AddText({u"#$2# #$2# fast, then #$5#: dive", u"#$2# #$2# vite, puis #$5# : plonger"});
    rHelp.m_pNoDiveWords = say({u"Only the second jump ends in a dive!\\nTap #$2# twice, fast, and then #$5#.",
                                u"On ne plonge qu'au deuxième saut !\\nTape deux fois vite #$2#, puis #$5#."});
    rHelp.m_pBesideWords = say({u"That was beside the box! Climb onto it,\\nand dive from up there.",
                                u"C'était à côté de la caisse ! Monte dessus,\\net plonge de là-haut."});
    rHelp.m_pLift = &a_rBalance;
    rHelp.m_pFriendWords =
        say({u"One alone is too light! The other one has to\\ndive onto the star as well, and quickly!",
             u"Seul, on est trop léger ! L'autre doit aussi\\nplonger sur l'étoile, et vite !"});
}

void PutCollar(Stage& a_rStage, const Place& a_rPlace)
{
    constexpr f32 k_fWide = 0.3f, k_fHigh = 0.1f;
    Model collar, placed;
    for (const f32 side : {-1.0f, 1.0f})
    {
        const f32 edge = side * (k_fHalf + 0.5f * k_fWide);
        collar.AddBox(k_Masonry, {0, -0.4f, edge}, {k_fBalancePan + 2.0f * k_fWide, 0.4f + k_fHigh, k_fWide});
        collar.AddBox(k_Masonry, {edge, -0.4f, 0}, {k_fWide, 0.4f + k_fHigh, k_fBalancePan});
    }
    placed.Add(collar, a_rPlace);
    a_rStage.Put(std::move(placed));
}
} // namespace

CKHkQ4StepPlatformAirlock& AddBalanceLift(Workshop& a_rShop, const Place& a_rUpper, const Place& a_rLower)
{
    CKSoundList* pSounds =
        a_rShop.m_Sounds.AddList({MakeRolling(), MakeThud(0.4f, 90.0f, 0.7f), MakeThud(0.2f, 130.0f, 0.3f),
                                  MakeChime(990.0f, 2), MakeChime(660.0f, 1)},
                                 4.0f, 45.0f);
    for (const Place* pPlace : {&a_rUpper, &a_rLower})
        PutCollar(a_rShop.m_Stage, *pPlace);
    CKHkQ4StepPlatformAirlock& rBalance =
        AddBalance(a_rShop.m_Stage, a_rUpper, a_rLower,
                   {.m_Pan = GiveWay(MakePan()), // or whoever stands before it has the eye over his hat
                    .m_Light = MakeLight(),
                    .m_fDepth = k_fDepth,
                    .m_pSounds = pSounds});
    ShineThroughNight(*rBalance.m_pSignal);
    rBalance.m_pHints = AddAdvice(a_rShop.m_rLevel);
    rBalance.m_fSyncWindow = 6.0f; // whoever was late hears that it is his turn, and has time for it
    rBalance.m_fSignalDelay = 0.5f;
    rBalance.m_fSignalTime = 30.0f; // two jumps and a dive take some time
    AddHelp(a_rShop, rBalance, a_rUpper);
    a_rShop.m_aWhenBuilt.push_back([&] { JoinPans(a_rShop.m_rLevel, rBalance); });
    return rBalance;
}
