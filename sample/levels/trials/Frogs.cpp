// Frog Swap: two pools with a fishing net between them, frogs stuffed with straw, and squibs.

#include "audio/CKSoundList.h"
#include "authoring/Sprites.h"
#include "authoring/stage/Solids.h"
#include "contests/CKHkVarnithGameFrog.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/signs/CKInputIconFx.h"
#include "render/CKOBB.h"
#include "sample/levels/Levels.h"
#include "sample/levels/trials/Bursts.h"
#include "sample/levels/trials/Shore.h"
#include "sample/props/BallGame.h"
#include "sample/props/BlastParts.h"
#include "sample/props/Blasts.h"
#include "sample/props/Palette.h"
#include "sample/props/Signs.h"
#include "sample/sound/Noises.h"
#include "showcase/CKHkShowBallHelp.h"

namespace
{
using Frogs = CKHkVarnithGameFrog;

constexpr f32 k_fPool = 4.0f, k_fNet = 1.0f, k_fDepth = 0.14f; // half its side; heights
constexpr u32 k_ui32Frogs = 8, k_ui32Squibs = 3;

// --- What is thrown, of radius 1

Model MakeFrog()
{
    constexpr Finish k_Skin = {Stuff::Plain, Rgb(0x58A83C)}, k_Belly = {Stuff::Plain, Rgb(0xE8E4A0)},
                     k_Eye = {Stuff::Plain, Rgb(0x202028)};
    Model frog;
    frog.AddEgg(k_Skin, {0, 0.02f, 0}, {0.95f, 0.8f, 0.98f}, 12);
    frog.AddEgg(k_Belly, {0, -0.14f, 0.08f}, {0.84f, 0.74f, 0.93f}, 12);
    for (const f32 side : {-1.0f, 1.0f})
    {
        frog.AddEgg(k_Skin, {side * 0.46f, 0.68f, 0.42f}, {0.3f, 0.3f, 0.3f}, 8);
        frog.AddEgg(k_Linen, {side * 0.5f, 0.74f, 0.56f}, {0.21f, 0.21f, 0.21f}, 8);
        frog.AddEgg(k_Eye, {side * 0.52f, 0.77f, 0.71f}, {0.11f, 0.12f, 0.1f}, 6);
        frog.AddEgg(k_Skin, {side * 0.86f, -0.42f, -0.3f}, {0.3f, 0.36f, 0.56f}, 8); // its legs
        frog.AddEgg(k_Skin, {side * 0.72f, -0.66f, 0.5f}, {0.24f, 0.14f, 0.34f}, 6);
    }
    return frog;
}

Model MakeSquib()
{
    constexpr Finish k_Paper = {Stuff::Plain, k_Red};
    Model squib;
    squib.AddEgg(k_Paper, {}, {0.94f, 0.94f, 0.94f}, 12);
    squib.AddTurned(k_Gold, {}, {{0.9f, -0.2f}, {0.99f, -0.14f}, {0.99f, 0.14f}, {0.9f, 0.2f}}, 14);
    squib.AddTurned(k_Gold, {0, 0.78f, 0}, {{0.42f, 0.0f}, {0.32f, 0.2f}, {0.0f, 0.22f}}, 8);
    squib.AddBeam(k_Linen, {0, 0.95f, 0}, {0.2f, 1.3f, 0.1f}, 0.1f);
    squib.AddEgg({Stuff::Glow, k_Yellow}, {0.22f, 1.36f, 0.11f}, {0.14f, 0.14f, 0.14f}, 6);
    return squib;
}

void FitThrown(Workshop& a_rShop, CKHkHeroBall& a_rBall, Model a_Look, const CKSoundList& a_rSounds)
{
    a_rBall.m_fStartRadius = a_rBall.m_fLiveRadius = a_rBall.m_fEndRadius = 0.35f;
    a_rBall.m_fGravity = 15.0f;
    a_rBall.m_fKickAngleMin = 70.0f; // a short one gets over from close by, a long one from anywhere else
    a_rBall.m_fKickAngleMax = 60.0f;
    a_rBall.m_fKickSpeedMin = 8.0f;
    a_rBall.m_fKickSpeedMax = 12.5f;
    a_rBall.m_fChargeTime = 0.6f;
    a_rBall.m_fControlAngle = 180.0f; // whoever turns keeps it
    a_rBall.m_fFollowFactor = 12.0f;
    a_rBall.m_fAimMaxDist = 0.0f;   // it flies straight ahead
    a_rBall.m_fRestitution = 0.55f; // it hops back from the boards: none stays in a corner for long
    a_rBall.m_fGroundFriction = 1.5f;
    a_rBall.m_ui32Flags |= CKHkHeroBall::k_FollowersDribble | CKHkHeroBall::k_WaitsForRelease;
    FitBall(a_rShop, a_rBall, std::move(a_Look), {0, 1, 0});
    a_rBall.m_pSounds = a_rShop.m_Sounds.Copy(a_rSounds);
}

void AddBalls(Shore& a_rShore, Frogs& a_rContest)
{
    Workshop& rShop = a_rShore.m_Shop;
    SampleLevel& rLevel = rShop.m_rLevel;
    const CKSoundList& rCroaks = *rShop.m_Sounds.AddList(
        {MakeSpeech("ra.", 210.0f), MakePlop(0.25f, 14), MakePlop(0.4f, 30), MakePlop(0.4f, 30)}, 9.0f, 60.0f);
    for (u32 i = 0; i < k_ui32Frogs; ++i)
        FitThrown(rShop, *a_rContest.m_apFrogs.emplace_back(rLevel.AddMeca<CKHkFrogBall>()), MakeFrog(), rCroaks);
    const CKSoundList& rBangs = *rShop.m_Sounds.AddList(
        {MakeWhoosh(0.3f, 700.0f), MakePlop(0.25f, 14), MakeBang(), MakeWhoosh(0.5f, 400.0f)}, 12.0f, 90.0f);
    CKSoundList* pHisses = rShop.m_Sounds.AddList({MakeWhoosh(0.5f, 5000.0f)}, 14.0f, 60.0f);
    for (u32 i = 0; i < k_ui32Squibs; ++i)
    {
        CKHkCrapombeBall& rSquib = *a_rContest.m_apBombs.emplace_back(rLevel.AddMeca<CKHkCrapombeBall>());
        FitThrown(rShop, rSquib, MakeSquib(), rBangs);
        rSquib.m_pBeepSounds = rShop.m_Sounds.Copy(*pHisses);
        rSquib.m_pShellFx = AddBurst(rLevel, {{1.0f, 0.8f, 0.3f, 1.0f}, 16, 4.0f, 0.12f, 0.5f, 4.0f, 0.8f});
        rSquib.m_ColorStart = rSquib.m_ColorEnd = {255, 214, 70, 255};
        rSquib.m_fShellSizeFactor = 0.5f; // seen from above
    }
}

// --- The two pools

Model MakeFishingNet(f32 a_fLength)
{
    constexpr Finish k_Cord = {Stuff::Plain, Rgb(0xE0CC98)};
    constexpr f32 k_fMesh = 0.34f;
    const f32 half = 0.5f * a_fLength;
    Model net;
    for (f32 start = -half - k_fNet; start < half; start += k_fMesh)
        for (const f32 side : {1.0f, -1.0f})
        {
            const f32 from = std::max(start, -half), to = std::min(start + k_fNet, half);
            if (from < to)
                net.AddBeam(k_Cord, {0, from - start, side * from}, {0, to - start, side * to}, 0.03f);
        }
    for (const f32 z : {-half, half})
        net.AddTurned(k_Timber, {0, -0.3f, z}, {{0.09f, 0.0f}, {0.08f, k_fNet + 0.5f}, {0.0f, k_fNet + 0.56f}}, 7);
    net.AddBeam(k_Cord, {0, k_fNet, -half}, {0, k_fNet, half}, 0.07f);
    constexpr f32 k_fCorks = 0.8f;
    u32 count = 0;
    for (f32 z = k_fCorks - half; z < half - 0.2f; z += k_fCorks, ++count)
        net.AddEgg({Stuff::Plain, count % 2 ? k_Red : k_Linen.m_Tint}, {0, k_fNet, z}, {0.1f, 0.08f, 0.14f}, 7);
    net.AddSolidBox({}, {0.14f, k_fNet, a_fLength});
    return net;
}

// Water that one wades in, with leaves on it and boards around.
Model MakePool(Dice& a_rDice)
{
    constexpr f32 k_fBoards = 0.16f;
    Model pool;
    pool.AddBox({Stuff::Plain, Rgb(0x4C98A8)}, {0, k_fDepth - 0.4f, 0}, {2.0f * k_fPool, 0.4f, 2.0f * k_fPool});
    for (u32 i = 0; i < 26; ++i)
    {
        const f32 radius = a_rDice.Roll(0.16f, 0.34f), reach = k_fPool - 0.5f;
        const CKVector3 v = {a_rDice.Spread(reach), k_fDepth + 0.004f, a_rDice.Spread(reach)};
        pool.AddTurned({Stuff::Plain, Rgb(i % 3 ? 0x6CA848 : 0x88B858)}, v, {{radius, 0.0f}, {0.0f, 0.006f}}, 8);
    }
    for (const f32 side : {-1.0f, 1.0f})
    {
        const f32 edge = side * (k_fPool + 0.5f * k_fBoards);
        pool.AddBox(k_Planks, {edge, -0.1f, 0}, {k_fBoards, 0.45f, 2.0f * (k_fPool + k_fBoards)});
        pool.AddBox(k_Planks, {0, -0.1f, edge}, {2.0f * k_fPool, 0.45f, k_fBoards});
    }
    return pool;
}

// Nobody gets out, and nothing.
void AddBorder(Shore& a_rShore, const CKVector3& a_vMiddle)
{
    constexpr f32 k_fHeight = 6.0f, k_fThick = 0.5f;
    const f32 length = 2.0f * k_fPool;
    Model walls;
    for (const f32 side : {-1.0f, 1.0f})
    {
        walls.AddSolidBox(a_vMiddle + CKVector3{side * (length + 0.5f * k_fThick), -0.5f, 0},
                          {k_fThick, k_fHeight, length + 2.0f * k_fThick});
        walls.AddSolidBox(a_vMiddle + CKVector3{0, -0.5f, side * (k_fPool + 0.5f * k_fThick)},
                          {2.0f * length, k_fHeight, k_fThick});
    }
    for (const Model::Solid& rWall : walls.m_aSolids)
        AddBarrier(a_rShore.m_Shop.m_rLevel, rWall);
}

CKVector3 AddPools(Shore& a_rShore, Frogs& a_rContest)
{
    constexpr f32 k_fReach = 5.0f; // above the highest throw
    Workshop& rShop = a_rShore.m_Shop;
    Dice dice(35);
    CKVector3 vMiddle;
    for (u32 player = 0; player < 2; ++player)
    {
        CKBallPool& rPool = a_rContest.m_aPools[player];
        rPool.m_vMiddle = rShop.m_Stage.Put(MakePool(dice), Place{{player == 0 ? k_fPool : -k_fPool, 0, 0}}).m_vPoint;
        rPool.m_vHalf = {k_fPool, k_fReach, k_fPool};
        rPool.m_pBox = rShop.m_rLevel.New<CKOBB>();
        vMiddle += rPool.m_vMiddle * 0.5f;
    }
    rShop.m_Stage.Put(MakeFishingNet(2.0f * k_fPool + 0.3f), Place{});
    AddBorder(a_rShore, vMiddle);
    a_rContest.m_SplashZone = {rShop.m_rLevel.New<CKOBB>(), vMiddle, {2.0f * k_fPool + 1.0f, k_fReach, k_fPool + 1.0f}};
    return vMiddle;
}

void AddEffects(SampleLevel& a_rLevel, Frogs& a_rContest)
{
    a_rContest.m_pSplashFx = AddBurst(a_rLevel, {{0.84f, 0.94f, 1.0f, 0.85f}, 14, 2.6f, 0.1f, 0.5f, 9.0f, 0.5f});
    a_rContest.m_pExplosionFx = AddExplosion(a_rLevel, nullptr, 2.2f);
    constexpr f32 k_fShoves = 0.7f; // the frogs around it; nobody is thrown into a corner
    a_rContest.m_pExplosionFx->m_fMaxRadius = k_fShoves;
    a_rContest.m_pExplosionFx->FindShockWave()->m_fMaxRadius = 0.0f;
    BlastMaker spout(a_rLevel, BlastVariant::Crash, k_ui32Squibs);
    spout.AddCloud(AddCloudSource(a_rLevel, {.m_pTexture = a_rLevel.AddTexture("drop", PaintDrop()),
                                             .m_fLife = 0.9f,
                                             .m_fLifeVariation = 0.3f,
                                             .m_StartColour = {0.86f, 0.95f, 1.0f, 0.9f},
                                             .m_EndColour = {0.86f, 0.95f, 1.0f, 0.0f}}),
                   MakeBurst(40, 6.0f, 0.2f, 0.05f, 5.0f));
    spout.m_rData.m_fMaxRadius = 0.0f;
    a_rContest.m_pSecondFx = &spout.m_rData;
}

// Nothing else tells the key while one plays, nor how long to hold it.
void AddHelp(const Shore& a_rShore, const Frogs& a_rContest, const CKVector3& a_vNet)
{
    using Help = CKHkShowBallHelp;
    constexpr f32 k_fKey = 0.06f; // of the picture
    const Workshop& rShop = a_rShore.m_Shop;
    auto& rHelp = *rShop.m_rLevel.AddActor<CKHkShowBallHelp>();
    rHelp.m_apBalls.assign(a_rContest.m_apFrogs.begin(), a_rContest.m_apFrogs.end());
    rHelp.m_apBalls.insert(rHelp.m_apBalls.end(), a_rContest.m_apBombs.begin(), a_rContest.m_apBombs.end());
    rHelp.m_vNetTop = a_vNet + k_vUpwards * k_fNet;
    const auto tell = [&](Help::Advice a_eAdvice, const Words& a_rWords)
    { rHelp.m_apAdvice[a_eAdvice] = rShop.m_rWorld.AddText(a_rWords); };
    tell(Help::k_FetchBall, {u"Run into a squib, or a frog", u"Foncez : pétard ou grenouille"});
    tell(Help::k_FaceNet, {u"Face the net, some steps away", u"Face au filet, à quelques pas"});
    tell(Help::k_Hold, {u"Hold #$3#...", u"Tenez #$3#..."});
    tell(Help::k_LetGo, {u"Let go!", u"Lâchez !"});
    rHelp.m_pKey = a_rShore.AddButton(GameAction::k_Hit, k_fKey); // whoever sees it has a ball
    rHelp.m_pKey->m_vOffset = k_vUpwards * 0.9f;
}

void AddWords(const Shore& a_rShore, Frogs& a_rContest)
{
    const Words k_aComments[Frogs::k_CommentCount] = {
        {u"Hop, hop!\\nThat's how frogs travel.", u"Hop là !\\nVoilà comment une grenouille voyage."},
        {u"Frogs here, frogs there!\\nWho can still count them?",
         u"Grenouilles ici, grenouilles là !\\nQui les compte encore ?"},
        {u"So many frogs at home?\\nSend them across!", u"Tant de grenouilles chez vous ?\\nDe l'autre côté !"},
        {u"What an arm!\\nThe frogs have learned to fly.", u"Quel bras !\\nLes grenouilles savent voler."},
        {u"They like it at your place.\\nThat is the trouble.",
         u"Elles se plaisent chez vous.\\nC'est bien le malheur."},
    };
    a_rShore.AddComments(a_rContest, k_aComments);
}
} // namespace

void FillFrogs(World& a_rWorld, SampleLevel& a_rLevel)
{
    Shore shore(a_rWorld, a_rLevel,
                {.m_vHalf = {15.0f, 8.0f},
                 .m_fToLake = 180.0f,
                 .m_Start = {},
                 .m_afStands = {-7.4f, 0.0f, 7.4f},
                 .m_bSeenFromLake = true,
                 .m_bSeenFromAbove = true});
    constexpr CKVector3 k_vEye = {0, 9.6f, -13.7f}, k_vTarget = {0, 0.6f, -1.1f}; // the ponds lie above the hints
    const CKVector3 vGround = shore.m_Shop.m_Stage.m_Land.Drop(Place{}).m_vPoint;
    auto& rContest = shore.AddContest<Frogs>(Frogs::k_Balls, vGround + k_vEye, vGround + k_vTarget);
    rContest.m_ui8FrogsInPlay =
        k_ui32Frogs - 1; // with the squibs, as many for either side; one waits for an empty pool
    const CKVector3 v = AddPools(shore, rContest);
    constexpr CKVector3 k_vLean = {1.2f, 0, 0}; // towards the first player
    rContest.m_vEye = v + k_vEye + k_vLean * 0.5f;
    rContest.m_vTarget = v + k_vTarget + k_vLean * 0.5f;
    rContest.m_vEyeWay = rContest.m_vTargetWay = k_vLean;
    rContest.m_fDropHeight = v.y + 2.5f;
    rContest.m_Opponent.m_fPickHeight = v.y + 1.2f;
    rContest.m_Opponent.m_aRows[0] = {0.7f, 0.3f, 1.0f, 30.0f}; // on the lowest difficulty most throws fall short
    rContest.m_Opponent.m_aRows[1] = {0.14f, 0.86f, 0.2f, 13.0f};
    rContest.m_fWaterLevel = v.y + k_fDepth;
    StartFaceToFace(shore.m_Shop, v, k_fPool);
    AddBalls(shore, rContest);
    AddHelp(shore, rContest, v);
    AddEffects(a_rLevel, rContest);
    AddWords(shore, rContest);
    shore.Announce(rContest.m_Started, {u"All that lies beyond the net\\ncounts for you!",
                                        u"Tout ce qui est au-delà du filet\\ncompte pour vous !"});
    shore.Finish();
}
