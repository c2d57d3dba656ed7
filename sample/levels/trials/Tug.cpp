// Ferrymen's Tug: a rope over a ditch full of water. Whoever is drawn over its edge falls in.

#include "contests/CKHkVarnithGameRope.h"
#include "fx/signs/CKInputIconFx.h"
#include "sample/figures/ContestClips.h"
#include "sample/levels/Levels.h"
#include "sample/levels/trials/Shore.h"
#include "sample/levels/trials/TugRope.h"
#include "sample/props/Palette.h"
#include "sample/props/Signs.h"
#include "sample/sound/Noises.h"

namespace
{
using Rope = CKHkVarnithGameRope;

// Boards around water that is level with the sand. Whoever still stands has one foot on land.
Model MakeDitch()
{
    constexpr CKVector2 k_vHalf = {0.38f, 1.9f};
    Model ditch;
    ditch.AddBox({Stuff::Plain, Rgb(0x3E7C90)}, {0, -0.1f, 0}, {2.0f * k_vHalf.x, 0.15f, 2.0f * k_vHalf.y});
    for (const f32 side : {-1.0f, 1.0f})
    {
        ditch.AddBox(k_Planks, {side * k_vHalf.x, -0.1f, 0}, {0.1f, 0.2f, 2.0f * k_vHalf.y + 0.1f});
        ditch.AddBox(k_Planks, {0, -0.1f, side * k_vHalf.y}, {2.0f * k_vHalf.x, 0.2f, 0.1f});
    }
    return ditch;
}

void AddWords(const Shore& a_rShore, Rope& a_rContest)
{
    const Words k_aComments[Rope::k_CommentCount] = {
        {u"The rope is yours!\\nAnd your feet are dry.", u"La corde est à vous !\\nEt vos pieds sont secs."},
        {u"What a pull!\\nSomebody has had a bath.", u"Quelle traction !\\nEn voilà un qui s'est baigné."},
        {u"In they go!\\nThe ducks are laughing.", u"Et plouf !\\nMême les canards rient."},
        {u"You're wet, my friend.\\nThat can be mended!", u"Vous voilà trempé.\\nÇa se répare !"},
        {u"Splash!\\nA towel, somebody, quick!", u"Plouf !\\nVite, une serviette !"},
        {u"The rope knows no pity.\\nSpit on your hands!", u"La corde est sans pitié.\\nCrachez dans vos mains !"},
        {u"The biggest splash of the day!", u"Le plus grand plouf de la journée !"},
    };
    a_rShore.AddComments(a_rContest, k_aComments);
}

CKSoundList* AddSounds(Sounds& a_rSounds)
{
    std::vector<audio::Wave> aWaves(Rope::k_SoundCount);
    aWaves[Rope::k_Crowd] = MakeRoar();
    for (u32 family = 0; family < 3; ++family)
        aWaves[Rope::k_FirstGrunt + family] = MakeSpeech("hu.", 150.0f - 25.0f * f32(family));
    aWaves[Rope::k_Splash] = MakePlop(0.9f, 160);
    return a_rSounds.AddList(std::move(aWaves), 9.0f, 80.0f);
}
} // namespace

void FillTug(World& a_rWorld, SampleLevel& a_rLevel)
{
    Shore shore(a_rWorld, a_rLevel,
                {.m_vHalf = {15.0f, 8.0f}, .m_fToLake = 180.0f, .m_Start = {}, .m_afStands = {-7.4f, 0.0f, 7.4f}});
    const Place ditch = shore.At(5.5f, -3.0f); // no lamp shines behind its buttons
    const CKVector3 v = shore.m_Shop.m_Stage.Put(MakeDitch(), ditch).m_vPoint;
    const CKVector3 vEye = v + CKVector3{0, 2.8f, -7.0f},
                    vTarget = v + CKVector3{0, 1.8f, 0}; // "Go!" stands above the keys
    auto& rContest = shore.AddContest<Rope>(Rope::k_Rope, vEye, vTarget);
    rContest.m_vCentre = v;
    rContest.m_vEye = vEye;
    rContest.m_vTarget = vTarget;
    rContest.m_vRibbon = v + CKVector3{0, 0.92f, 0};
    rContest.m_fViewSlack = 2.0f; // the ditch stays where it is, and one sees who gains ground
    rContest.m_fPullStep = 0.8f;  // whoever presses more often in a second moves the rope by 0.4 m
    rContest.m_ui8CloseDifference = 0;
    rContest.m_fTimeLimit = 30.0f;
    rContest.m_ui8GruntChance = 35;
    rContest.m_fGruntPitch = 0.1f;
    rContest.m_aOpponents = {{{0, 8, 1.7f}, {1, 12, 1.25f}, {4, 14, 0.22f}}};
    for (CKInputIconFxData*& rpButton : rContest.m_apButtons)
    {
        rpButton = shore.AddButton(GameAction::k_Hit, 0.12f);
        rpButton->m_vOffset = {0, 0.5f, 0}; // clear of their heads
    }
    rContest.m_Heroes.m_apClips = AddContestClips(a_rLevel, figure::MakeTugClips());
    rContest.m_pSounds = AddSounds(shore.m_Shop.m_Sounds);
    AddWords(shore, rContest);
    AddTugRope(shore.m_Shop, rContest);
    AddTugEffects(a_rLevel, rContest);
    shore.Finish();
}
