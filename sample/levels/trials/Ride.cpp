// Night Ride: round the castle hill, in two carts.

#include "sample/levels/trials/Ride.h"

#include "authoring/Cameras.h"
#include "authoring/Copies.h"
#include "authoring/Effects.h"
#include "authoring/Scripts.h"
#include "authoring/Sprites.h"
#include "camera/CKCamera.h"
#include "contests/CKHkChar.h"
#include "contests/CKHkCheers.h"
#include "core/CKQuaternion.h"
#include "engine/CKMessages.h"
#include "fx/effects/CKExplosionFx.h"
#include "fx/effects/CKSparkFx.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/particles/CKParticlesCpnt.h"
#include "fx/particles/CKSrvFxParticlesAccessor.h"
#include "fx/screen/CKBlurFx.h"
#include "fx/signs/CKInputIconFx.h"
#include "render/CAnimatedNode.h"
#include "render/CPostRenderingFx.h"
#include "render/CSGHotSpot.h"
#include "render/CSGRootNode.h"
#include "sample/levels/Levels.h"
#include "sample/levels/trials/Bursts.h"
#include "sample/levels/trials/Shore.h"
#include "sample/props/Blasts.h"
#include "sample/props/Buildings.h"
#include "sample/props/Evening.h"
#include "sample/props/Furniture.h"
#include "sample/props/Palette.h"
#include "sample/props/Signs.h"
#include "sample/props/StarRockets.h"
#include "sample/sound/Noises.h"
#include "script/speech/CKSekens.h"
#include "showcase/CKHkShowEvening.h"
#include "showcase/CKHkShowRideHelp.h"

namespace
{
using Race = CKHkVarnithGameChar;

// Plain land below the track, which nobody sees, and woods far away.
Setting MakeSetting()
{
    constexpr Hour k_Moonlight = {{-0.4f, 0.7f, -0.6f}, {0.56f, 0.56f, 0.6f}, {0.62f, 0.66f, 0.84f}, Rgb(0x8890C0)};
    const auto getKnot = [](const CKVector3& a_vPoint) -> Land::Knot
    {
        const f32 height = k_vRideStart.y - 0.6f + std::max(GetFarHills(a_vPoint), 0.0f);
        return {.m_fHeight = height, .m_fLeeway = 40.0f - std::abs(a_vPoint.x)};
    };
    return {Land(getKnot), k_Moonlight};
}

// What the carts roll on, between its two edges.
void AddBed(Stage& a_rStage)
{
    constexpr f32 k_fLength = 60.0f, k_fEdge = 1.0f;
    Model bed;
    bed.AddPlatform(k_vRideStart, {2.0f * Race::k_fHalfTrack + 2.0f, 0.0f, k_fLength});
    for (const f32 side : {-1.0f, 1.0f})
        bed.AddSolidBox(k_vRideStart + CKVector3{side * (Race::k_fHalfTrack + 0.5f * k_fEdge), 0, 0},
                        {k_fEdge, 3.0f, k_fLength});
    a_rStage.Put(std::move(bed));
}

// With the beacon that the riders go round.
void AddCastleHill(Stage& a_rStage)
{
    constexpr CKVector3 k_vBeacon = {0, 26.0f, 0};
    Model castle = MakeCastle();
    castle.AddEgg({Stuff::Glow, k_Candlelight}, k_vBeacon, {1.5f, 2.0f, 1.5f});
    castle.m_aLamps.push_back({k_vBeacon, 7.0f});
    castle.m_aSolids.clear();
    a_rStage.Put(castle, Place{{46.0f, 0, 230.0f}, 190.0f}, 1.6f);
}

void SetViews(Race& a_rRace)
{
    a_rRace.m_vStart = k_vRideStart;
    a_rRace.m_vEye = {0, 7, -15};
    a_rRace.m_vTarget = {0, 1, 8};
    a_rRace.m_vPromptEye = {0, 8, -20};
    a_rRace.m_vPromptTarget = {0, 2, 0};
    // At each parry; from far enough away for both carts, the one in the air, too.
    constexpr std::array<std::array<CKVector3, 2>, 3> k_aavEyes = {
        {{{{-3, 4, -18}, {3, 4, -18}}}, {{{0, 5, -19}, {0, 5, -19}}}, {{{3, 4, -18}, {-3, 4, -18}}}}};
    constexpr CKVector3 k_vBetween = {0, 3.5f, 0};
    for (std::size_t i = 0; i < k_aavEyes.size(); ++i)
        a_rRace.m_aCounterShots[i] = {k_aavEyes[i], {k_vBetween, k_vBetween}, 0.13f};
    a_rRace.m_avWreckOffsets = {CKVector3{-1, 6, -16}, CKVector3{1, 6, -16}};
    a_rRace.m_fClosingTime = 1.6f;
    a_rRace.m_avClosingEyes = {CKVector3{-4, 4.5f, -6}, CKVector3{4, 4.5f, -6}}; // right behind him, beside the other
    a_rRace.m_avClosingTargets = {CKVector3{-2.5f, 1, 8}, CKVector3{2.5f, 1, 8}};
}

void AddWords(Workshop& a_rShop, Race& a_rRace)
{
    const Words k_aComments[Race::k_CommentCount] = {
        {u"Red light, hard wood!\\nSteer round what lies there.", u"Feu rouge, bois dur !\\nContournez ce qui traîne."},
        {u"Your cart is losing boards!\\nKeep off the red lights!",
         u"Votre char perd ses planches !\\nÉvitez les feux rouges !"},
        {u"One wheel and a prayer!", u"Une roue et une prière !"},
        {u"Hardly a cart left over there!", u"En face, presque plus de char !"},
        {u"There goes all that fine paint!", u"Adieu, belle peinture !"},
        {u"You have more boards left!\\nHear it rattle over there.",
         u"Il vous reste plus de planches !\\nEn face, ça brinquebale."},
    };
    AddComments(a_rShop, a_rRace, k_aComments);
}

constexpr f32 k_fRead = 1.5f;

CKTimeCounter& SayAfter(SampleLevel& a_rLevel, CKEventList& a_rEvent, f32 a_fSeconds, const Words& a_rWords)
{
    Scripts scripts(a_rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    CKTimeCounter& rTimer = scripts.AddTimer(a_fSeconds);
    scripts.AddTrigger(rDomain).When(a_rEvent).Send(rTimer, CKCounterBase::k_MsgRunReset);
    scripts.AddTrigger(rDomain)
        .WhenScripted(rTimer.m_EndEvents)
        .Send(*a_rLevel.m_Speech.Add({{{k_Ansa, a_rWords, k_fRead}}}), CKSekens::k_MessagePlay);
    return rTimer;
}

// How one fights, one after the other: nobody reads much while he steers.
void AddHints(SampleLevel& a_rLevel, Race& a_rRace)
{
    const std::pair<f32, Words> k_aHints[] = {
        {0.1f, {u"#$10# #$11# Steer clear of red lights!", u"#$10# #$11# Évitez les feux rouges !"}},
        {3.5f,
         {u"Ram the other cart!\\n#$7# leaps to the left, #$9# to the right.",
          u"Foncez sur l'autre char !\\n#$7# saute à gauche, #$9# à droite."}},
        {11.5f,
         {u"When the other cart leaps at you,\\ntap #$3# before it is there!",
          u"Si l'autre char vous saute dessus,\\ntapez #$3# avant qu'il n'arrive !"}}};
    Scripts scripts(a_rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    for (const auto& [after, words] : k_aHints)
    {
        CKTimeCounter& rTimer = SayAfter(a_rLevel, a_rRace.m_aEvents[Race::k_Started], after, words);
        scripts.AddTrigger(rDomain).When(a_rRace.m_aEvents[Race::k_Over]).Send(rTimer, CKCounterBase::k_MsgStopReset);
    }
}

// All the rest is told when it comes.
void AddHelp(SampleLevel& a_rLevel, Race& a_rRace)
{
    using Help = CKHkShowRideHelp;
    auto& rHelp = *a_rLevel.AddActor<Help>();
    rHelp.m_pRace = &a_rRace;
    const auto tell = [&](u32 a_ui32Help, const Words& a_rWords)
    {
        const f32 silence = a_ui32Help < Help::k_ItemAhead ? 0.0f : 0.1f; // what flies doesn't wait for its turn
        rHelp.m_apWords[a_ui32Help] =
            a_rLevel.m_Speech.Add({{{k_Ansa, a_rWords, k_fRead}}},
                                  {.m_fSilence = silence, .m_ui32Flags = CKSekens::k_Interruptible | CKSekens::k_Once});
    };
    tell(Help::k_ItemAhead, {u"A green light! Drive into it:\\nsomething flies out that you can catch.",
                             u"Un feu vert ! Foncez dessus :\\nil en sort une chose à attraper."});
    tell(Help::k_FirstPrompt + u32(Race::k_Whip),
         {u"A whip! Press the key over your cart,\\nthen crack it with #$2#.",
          u"Un fouet ! Pressez la touche sur votre char,\\npuis claquez avec #$2#."});
    tell(Help::k_FirstPrompt + u32(Race::k_Basket),
         {u"A basket! Press the key over your cart:\\nit bursts, and counts 20 points in the end.",
          u"Un panier ! Pressez la touche sur votre char :\\nil éclate, et compte 20 points à la fin."});
    tell(Help::k_FirstPrompt + u32(Race::k_Missile),
         {u"A pumpkin! Press the key over your cart,\\nand it falls on the other one.",
          u"Une citrouille ! Pressez la touche sur votre char,\\net elle tombe sur l'autre."});
    tell(Help::k_SideBySide,
         {u"Side by side, hold #$5# and steer at the other cart:\\nshove it into the red lights!",
          u"Côte à côte, tenez #$5# et braquez vers l'autre char :\\npoussez-le dans les feux rouges !"});
    rHelp.m_apWords[Help::k_TooNear] =
        a_rLevel.m_Speech.Add({{{k_Ansa,
                                 {u"Too close to leap!\\nSteer away from the other cart first.",
                                  u"Trop près pour sauter !\\nÉloignez-vous d'abord de l'autre char."},
                                 k_fRead}}});
}

// What has just been decided. Who has won is said when he is seen: after the wreck.
void AddVerdicts(SampleLevel& a_rLevel, Race& a_rRace)
{
    constexpr f32 k_fAtOnce = 0.01f;
    const std::tuple<Race::EventListIndex, f32, Words> k_aVerdicts[] = {
        {Race::k_Countered, k_fAtOnce, {u"Parried!", u"Paré !"}},
        {Race::k_FirstWins, a_rRace.m_fWreckTime, {u"The red cart has won!", u"Le char rouge a gagné !"}},
        {Race::k_SecondWins, a_rRace.m_fWreckTime, {u"The blue cart has won!", u"Le char bleu a gagné !"}},
        {Race::k_Draw, k_fAtOnce, {u"One cart is as good as the other!", u"Les deux chars se valent !"}}};
    for (const auto& [eEvent, after, words] : k_aVerdicts)
        SayAfter(a_rLevel, a_rRace.m_aEvents[eEvent], after, words);
}

// While a parried cart flies over the other one.
CKBlurFxData* AddSlowMotionBlur(ScreenEffects& a_rEffects)
{
    CKBlurFxData* pBlur = a_rEffects.AddDizziness();
    pBlur->m_ui8BlurFlags = 0; // until it is stopped
    pBlur->m_pBlur->m_fOpacity = 0.35f;
    return pBlur;
}

// It stays behind while the carts roll on.
CParticlesNodeFx* AddWheelDust(SampleLevel& a_rLevel)
{
    auto pDust = std::make_unique<gfx::Emitter>(240);
    pDust->m_fLife = 0.65f;
    pDust->m_fLifeVariation = 0.2f;
    pDust->m_vBox = {0.3f, 0.1f, 0.3f};
    pDust->m_fSpeed = 11.0f;
    pDust->m_fSpeedVariation = 2.0f;
    pDust->m_vDirection = {0, 0.08f, -1.0f};
    pDust->m_vDirectionVariation = {0.12f, 0.06f, 0.0f};
    pDust->m_StartColour = {0.95f, 0.84f, 0.66f, 0.34f};
    pDust->m_EndColour = {0.8f, 0.78f, 0.8f, 0.0f};
    pDust->m_Sizes = {{0.25f, 0.25f}, {0.1f, 0.1f}, {1.3f, 1.3f}, {0.4f, 0.4f}};
    return AddBurstSource(a_rLevel, std::move(pDust), a_rLevel.AddTexture("puff", PaintPuff()))
        ->m_pTarget->m_pParticleNode;
}

void AddSounds(Sounds& a_rSounds, Race& a_rRace)
{
    std::vector<audio::Wave> aWaves(Race::k_SoundCount);
    aWaves[Race::k_SlowMotionBegins] = MakeWhoosh(0.9f, 300.0f);
    for (u32 i = 0; i < Race::k_PromptCount; ++i)
        aWaves[Race::k_FirstItem + i] = MakeChime(660.0f + 110.0f * f32(i), 3);
    aWaves[Race::k_WhipWhirls] = MakeWhoosh(0.5f, 1400.0f);
    aWaves[Race::k_MissileFalls] = MakeWhoosh(1.2f, 500.0f);
    aWaves[Race::k_MissileHits] = MakeThud(0.5f, 70.0f, 1.0f);
    a_rRace.m_pSounds = a_rSounds.AddList(std::move(aWaves), 14.0f, 120.0f);
}

// From the first frame on. Where the winner stands it is hardly dusk, or nobody would see him.
void AddNight(Workshop& a_rShop, const Place& a_rFeast)
{
    constexpr f32 k_fAround = 3.0f, k_fGlow = 0.4f;
    CKHkShowEvening& rNight = AddEvening(a_rShop, false);
    rNight.m_ShadeColour = {138, 130, 84, 255};
    rNight.m_pMusic = a_rShop.m_Sounds.AddLastingMusic(ComposeGallop());
    CKHkShowEvening& rFeast = AddEvening(a_rShop, false);
    rFeast.m_ShadeColour = {40, 52, 30, 255};
    rFeast.m_pSun = nullptr;
    rFeast.m_pMusic = a_rShop.m_Sounds.AddLastingMusic(ComposeJig());
    for (CKSphere& rLamp : rFeast.m_aLamps)
        rLamp.radius *= k_fGlow;
    rNight.m_fSeconds = rFeast.m_fSeconds = 0.0f;
    Scripts scripts(a_rShop.m_rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    CKDetectorEvent& rPlace = scripts.AddZone(CKSphere{a_rFeast.m_vPoint, k_fAround});
    scripts.AddTrigger(rDomain)
        .When(a_rShop.m_rLevel.m_pGameManager->m_StartEvents)
        .When(rPlace.m_ExitedEvents)
        .Send(rNight, k_MsgSwitchOn)
        .Send(rFeast, k_MsgSwitchOff);
    scripts.AddTrigger(rDomain).When(rPlace.m_EnteredEvents).Send(rNight, k_MsgSwitchOff).Send(rFeast, k_MsgSwitchOn);
}

// By the race's numbers: caught it lies still, in the air it whirls about its middle, and in a hand it goes on where
// the arm ends.
CAnimationDictionary* AddWhipClips(SampleLevel& a_rLevel, f32 a_fLength)
{
    constexpr u32 k_ui32Clips = 4, k_ui32InAir = 1, k_ui32InHand = 2, k_ui32Steps = 12;
    constexpr f32 k_fFromArm = -160.0f;
    std::vector<gfx::Clip> aClips(k_ui32Clips);
    for (u32 i = 0; i < k_ui32Clips; ++i)
    {
        gfx::Clip& rClip = aClips[i];
        rClip.m_fDuration = 0.8f;
        rClip.m_fRadius = a_fLength;
        rClip.m_aTracks.resize(2);
        for (u32 step = 0; step <= k_ui32Steps; ++step)
        {
            const f32 share = f32(step) / k_ui32Steps, turn = k_fTwoPi * share;
            gfx::KeyFrame key;
            if (i == k_ui32InAir)
            {
                key.translation = CKVector3{std::sin(turn), -std::cos(turn), 0} * (0.5f * a_fLength);
                QuatFromEulerDegrees(key.rotation, {0, 0, 360.0f * share});
            }
            if (i == k_ui32InHand)
                QuatFromEulerDegrees(key.rotation, {k_fFromArm, 0, 0});
            rClip.m_aTracks[0].push_back({share * rClip.m_fDuration, {}});
            rClip.m_aTracks[1].push_back({share * rClip.m_fDuration, key});
        }
    }
    return AddDictionary(a_rLevel, std::move(aClips));
}
} // namespace

void AddRidePrompts(Workshop& a_rShop, Race& a_rRace)
{
    SampleLevel& rLevel = a_rShop.m_rLevel;
    Model whip, basket, pumpkin;
    constexpr u32 k_ui32Parts = 10;
    for (u32 i = 0; i < k_ui32Parts; ++i) // thinner and thinner
    {
        const auto getPoint = [&](u32 a_ui32Part)
        {
            const f32 share = f32(a_ui32Part) / k_ui32Parts, curl = std::max(share - 0.2f, 0.0f) / 0.8f;
            return CKVector3{0.35f * std::sin(k_fTwoPi * curl), a_rRace.m_fLashLength * share, 0};
        };
        whip.AddBeam(i < 2 ? k_Timber : Finish{{}, Rgb(0xF0D090)}, getPoint(i), getPoint(i + 1),
                     0.2f - 0.012f * f32(i));
    }
    basket.AddTurned(k_Planks, {0, -0.4f, 0}, {{0.4f, 0}, {0.55f, 0.4f}, {0.5f, 0.55f}}, 10);
    for (u32 i = 0; i < 6; ++i) // boards
    {
        const CKVector3 vFoot = GetBearing(f32(i) * 60.0f) * 0.22f - k_vUpwards * 0.2f;
        basket.AddBeam({Stuff::Wood, i % 2 ? Rgb(0xF0C888) : Rgb(0xDCA864)}, vFoot, vFoot * 2.0f + k_vUpwards * 1.35f,
                       0.2f);
    }
    for (u32 i = 0; i < 10; ++i) // its ribs
        pumpkin.AddEgg({Stuff::Glow, i % 2 ? Rgb(0xF08020) : Rgb(0xFFAC48)}, GetBearing(f32(i) * 36.0f) * 0.42f,
                       {0.36f, 0.62f, 0.36f}, 8);
    pumpkin.AddBeam({Stuff::Glow, Rgb(0x78A840)}, {0, 0.5f, 0}, {0.12f, 0.95f, 0}, 0.16f);
    constexpr CKColour k_Glow = {255, 232, 150, 255};
    CAnimatedNode* pWhip = a_rShop.m_Stage.AddJointed({Model(), whip}, *rLevel.m_pSceneRoot, Place{k_vRideStart});
    ShineThroughNight(static_cast<CNode&>(*pWhip->m_pFirstBoneChild));
    a_rRace.m_apPromptNodes[Race::k_Whip] = pWhip;
    a_rRace.m_apPromptClips[Race::k_Whip] = AddWhipClips(rLevel, a_rRace.m_fLashLength);
    for (const u32 prompt : {Race::k_Basket, Race::k_Missile})
    {
        CNode* pNode = a_rRace.m_apPromptNodes[prompt] = a_rShop.m_Stage.AddMovable(
            prompt == Race::k_Basket ? basket : pumpkin, *rLevel.m_pSceneRoot, Place{k_vRideStart});
        ShineThroughNight(*pNode);
        const CKVector3 vMiddle;
        AddNightGlow(rLevel, *pNode, {&vMiddle, 1}, k_Glow, 2.2f);
    }
    for (CNode* pNode : a_rRace.m_apPromptNodes)
        pNode->SetHidden(true);
    auto* pTip = a_rRace.m_pCatchPoint = rLevel.New<CSGHotSpot>();
    pTip->m_pOwner = a_rRace.m_apPromptNodes[Race::k_Whip];
    pTip->m_ui8Bone = 1;
    pTip->m_vPosition = {0, a_rRace.m_fLashLength, 0};
    constexpr GameAction::Id k_aeSigns[] = {GameAction::k_CursorUp, GameAction::k_CursorDown, GameAction::k_CursorLeft,
                                            GameAction::k_CursorRight};
    constexpr f32 k_fSign = 0.13f; // of the picture
    for (u32 i = 0; i < a_rRace.m_apIcons.size(); ++i)
    {
        CKInputIconFxData* pIcon = a_rRace.m_apIcons[i] = AddInputIcon(rLevel, k_aeSigns[i % 4]);
        pIcon->m_bProjected = true; // no glow covers it
        pIcon->m_vSize = pIcon->m_vFarSize = {k_fSign, k_fSign};
    }
}

void AddRideEffects(Workshop& a_rShop, Race& a_rRace)
{
    SampleLevel& rLevel = a_rShop.m_rLevel;
    constexpr CKColourF k_Fire = {1.0f, 0.75f, 0.3f, 1.0f}, k_Splinter = {0.85f, 0.62f, 0.38f, 1.0f};
    constexpr CKColourF k_aPaint[] = {{1.0f, 0.4f, 0.3f, 1.0f}, {0.45f, 0.7f, 1.0f, 1.0f}};
    CParticlesNodeFx* const pSparks = AddBurst(rLevel, {k_Fire, 3, 5.0f, 0.07f, 0.35f, 9.0f, 0.8f});
    CParticlesNodeFx* const pStrong = AddBurst(rLevel, {k_Fire, 24, 8.0f, 0.11f, 0.6f, 9.0f, 0.9f});
    CParticlesNodeFx* const pSplinters = AddBurst(rLevel, {k_Splinter, 9, 7.0f, 0.26f, 0.9f, 12.0f, 0.8f});
    a_rRace.m_apEffects.fill(pSplinters);
    a_rRace.m_apEffects[Race::k_ScrapeSparks] = a_rRace.m_apEffects[Race::k_JumpSparks] = pSparks;
    for (const u32 effect : {Race::k_Counter, Race::k_AttackHelps, Race::k_DriverLands})
        a_rRace.m_apEffects[effect] = pStrong;
    for (const u32 player : {0, 1})
        a_rRace.m_apEffects[Race::k_FirstCaught + player] =
            AddBurst(rLevel, {k_aPaint[player], 50, 6.0f, 0.3f, 0.9f, 4.0f, 0.7f});
    a_rRace.m_apEffects[Race::k_AttackBegins] = AddStarBurst(rLevel, {1.0f, 0.86f, 0.4f, 1.0f}, 0.8f);
    a_rRace.m_apEffects[Race::k_AttackEnds] = nullptr;
    a_rRace.m_apEffects[Race::k_Dust] = AddWheelDust(rLevel);
    a_rRace.m_apEffects[Race::k_ShotHit] =
        AddBurst(rLevel, {{0.5f, 1.0f, 0.5f, 1.0f}, 30, 4.0f, 0.2f, 0.9f, -1.0f, 0.8f});
    a_rRace.m_pChips = AddBurst(rLevel, {{1.0f, 0.8f, 0.3f, 1.0f}, 3, 5.0f, 0.2f, 1.0f, 9.0f, 0.8f});
    a_rRace.m_apTrails.fill(AddSparkJet(rLevel, 0.3f));
    a_rRace.m_apExplosions = {AddCrash(rLevel, nullptr), AddExplosion(rLevel, a_rShop.m_Sounds.AddBang())};
    for (u32 i = 0; i < Race::k_QuakeCount; ++i)
        a_rRace.m_apQuakes[i] = MakeJolt(rLevel, 0.4f, i == Race::k_ItemQuake ? 0.4f : 1.2f);
}

static void AddCheers(Workshop& a_rShop, Race& a_rRace)
{
    constexpr CKColourF k_aFire[] = {{1.0f, 0.7f, 0.45f, 1.0f}, {0.65f, 0.9f, 1.0f, 1.0f}};
    SampleLevel& rLevel = a_rShop.m_rLevel;
    auto& rCheers = *rLevel.AddActor<CKHkCheers>();
    rCheers.m_pContest = &a_rRace;
    rCheers.m_pPrompt = a_rShop.m_rWorld.AddText({u"#$3# Cheer for your friend!", u"#$3# Acclamez votre ami !"});
    for (const u32 player : {0, 1})
        rCheers.m_apStars[player] = AddStarBurst(rLevel, k_aFire[player], 1.3f);
    rCheers.m_pSounds = a_rShop.m_Sounds.AddList({MakeCheer(1), MakeCheer(2), MakeCheer(3)}, 1.0f, 1000.0f);
}

void FillRide(World& a_rWorld, SampleLevel& a_rLevel)
{
    Workshop shop(a_rWorld, a_rLevel, MakeSetting());
    AddEventPlaces(a_rWorld, a_rLevel);
    shop.AddEntrants(Place{k_vRideStart});
    auto& rRace = *a_rLevel.AddMeca<Race>();
    SetViews(rRace);
    rRace.m_ui8CentreChance = 25; // no lane is free for long, those along the fences least of all
    rRace.m_ui8EdgeShiftChance = 30;
    rRace.m_fLashLength = 5.0f; // across half the road
    PrepareContest(shop, rRace, Race::k_Chariots, rRace.m_vEye, rRace.m_vTarget);
    const HonoursPlace feast = AddFeastGround(shop, Place{{0, 0, -75.0f}}); // behind all that is seen of the ride
    AddHonours(shop, rRace, feast);
    AddBed(shop.m_Stage);
    AddCastleHill(shop.m_Stage);
    AddRideTrack(shop, rRace);
    AddRideCarts(shop, rRace);
    AddRidePrompts(shop, rRace);
    AddRideEffects(shop, rRace);
    rRace.m_pSlowMotionFx = AddSlowMotionBlur(shop.m_Effects);
    AddWords(shop, rRace);
    AddHints(a_rLevel, rRace);
    AddHelp(a_rLevel, rRace);
    AddVerdicts(a_rLevel, rRace);
    AddSounds(shop.m_Sounds, rRace);
    AddNight(shop, feast.m_Middle);
    AddCheers(shop, rRace);
    shop.Finish();
    AddEventScripts(a_rWorld, a_rLevel);
}
