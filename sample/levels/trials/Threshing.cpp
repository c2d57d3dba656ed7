// Threshing Floor: a round stage of planks on the lake. The Chaff drop in, and whoever stays up there wins.

#include "authoring/Scripts.h"
#include "authoring/stage/Solids.h"
#include "contests/CKHkVarnithGameArena.h"
#include "enemies/CKFightMessages.h"
#include "enemies/CKGrpPoolSquad.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHkQ4Hero.h"
#include "mechanisms/CKHkEnemyTarget.h"
#include "render/CNode.h"
#include "render/CSGRootNode.h"
#include "sample/levels/ChaffFights.h"
#include "sample/levels/Levels.h"
#include "sample/levels/trials/Shore.h"
#include "sample/props/BallGame.h"
#include "sample/props/Palette.h"
#include "showcase/CKHkShowAvoided.h"
#include "world/CDynamicGround.h"

#include <cmath>

namespace
{
using Arena = CKHkVarnithGameArena;

constexpr f32 k_fRadius = 9.0f, k_fTop = 1.6f, k_fBase = -0.6f; // above the water
constexpr f32 k_fToStage = 24.0f;                               // from the middle of the sand
constexpr f32 k_fTarget = 2.2f;                                 // above the stage

// Planks side by side, with straw on them.
Model MakeFloor(Dice& a_rDice)
{
    constexpr u32 k_ui32Planks = 24, k_ui32Corners = 24, k_ui32Posts = 12;
    constexpr f32 k_fWidth = 2.0f * k_fRadius / f32(k_ui32Planks), k_fThick = 0.22f, k_fUp = k_fTop - k_fBase;
    Model floor;
    for (u32 i = 0; i < k_ui32Planks; ++i)
    {
        const f32 x = (f32(i) + 0.5f) * k_fWidth - k_fRadius;
        const f32 length = 2.0f * std::sqrt(k_fRadius * k_fRadius - x * x);
        const Finish plank = {Stuff::Wood, i % 3 == 0 ? Rgb(0xC49868) : i % 3 == 1 ? Rgb(0xB88C5C) : Rgb(0xCCA474)};
        floor.AddBox(plank, {x, k_fUp - k_fThick, 0}, {k_fWidth - 0.03f, k_fThick, length});
    }
    floor.AddTurned(k_Timber, {},
                    {{k_fRadius - 0.1f, k_fUp - 0.5f},
                     {k_fRadius + 0.06f, k_fUp - 0.5f},
                     {k_fRadius + 0.06f, k_fUp + 0.015f},
                     {k_fRadius - 0.22f, k_fUp + 0.015f}},
                    36);
    floor.AddTurned({{}, k_Red}, {0, k_fUp + 0.002f, 0}, {{1.9f, 0.0f}, {1.9f, 0.012f}, {1.7f, 0.012f}, {1.7f, 0.0f}},
                    28);
    for (u32 i = 0; i < k_ui32Posts; ++i)
        floor.AddTurned(k_Timber, GetBearing(360.0f * f32(i) / k_ui32Posts) * (k_fRadius - 0.4f) + k_vUpwards * -3.0f,
                        {{0.24f, 0.0f}, {0.2f, k_fUp + 2.8f}}, 7);
    for (u32 i = 0; i < 40; ++i)
    {
        const CKVector3 v = GetBearing(a_rDice.Roll(0.0f, 360.0f)) * a_rDice.Roll(1.0f, k_fRadius - 0.7f);
        floor.AddBeam({Stuff::Plain, Rgb(0xE8C468)}, v + k_vUpwards * (k_fUp + 0.02f),
                      v + k_vUpwards * (k_fUp + 0.03f) + GetBearing(a_rDice.Roll(0.0f, 360.0f)) * 0.5f, 0.04f);
    }
    Model::Solid& rSolid = floor.m_aSolids.emplace_back();
    for (u32 i = 0; i < k_ui32Corners; ++i)
        rSolid.m_avOutline.push_back(GetBearing(360.0f * f32(i) / k_ui32Corners) * k_fRadius);
    rSolid.m_fHeight = k_fUp;
    rSolid.m_afTops.assign(k_ui32Corners, k_fUp);
    return floor;
}

// A post that comes up through the planks, with a target at its top.
void AddPillar(Workshop& a_rShop, Arena& a_rContest, const CKVector3& a_vMiddle)
{
    constexpr f32 k_fRing = 6.6f, k_fShaft = 10.5f, k_fBehind = 1.2f;
    CSGRootNode& rRoot = *a_rShop.m_rLevel.m_pSceneRoot;
    CKArenaPillar& rPillar = a_rContest.m_Pillar;
    CKHkEnemyTarget& rTarget = BallGame(a_rShop).AddDisc({a_vMiddle}, 200);
    rTarget.m_bBallMode = false;
    rPillar.m_pTarget = &rTarget;
    Model shaft;
    shaft.AddTurned(k_Timber, {0, k_fShaft - 3.2f, k_fBehind - 0.35f}, {{0.34f, 0.0f}, {0.3f, 3.1f}, {0.0f, 3.4f}}, 9);
    shaft.AddBeam(k_Iron, {0, k_fShaft, k_fBehind - 0.4f}, {0, k_fShaft, k_fBehind + 0.3f}, 0.12f);
    rPillar.m_pShaft = a_rShop.m_Stage.AddMovable(std::move(shaft), rRoot, {a_vMiddle});
    rPillar.m_pNode = a_rShop.m_Stage.AddMovable({}, rRoot, {a_vMiddle});
    Model body;
    body.AddPlatform({0, -3.0f, -0.35f}, {0.7f, 3.2f, 0.7f});
    rPillar.m_pMesh = AddMovingPlatform(a_rShop.m_rLevel, *rPillar.m_pNode, body.m_aSolids.front());
    rPillar.m_vCentre = a_vMiddle + k_vUpwards * k_fTarget;
    for (u32 i = 0; i < rPillar.m_avPlaces.size(); ++i)
        rPillar.m_avPlaces[i] = rPillar.m_vCentre + GetBearing(45.0f * f32(i)) * k_fRing;
}

// They come as long as it lasts.
void AddChaff(Workshop& a_rShop, Arena& a_rContest, const Place& a_rMiddle)
{
    using Enemy = CKHkQ4Enemy;
    ChaffFights& rChaff = a_rShop.GetChaff();
    FightPlan plan = {
        .m_Place = a_rMiddle,
        .m_fRadius = k_fRadius - 0.6f,
        .m_aWho = {{.m_pPool = &rChaff.AddPool(Enemy::k_Rake, 7, {0, 1}), .m_i16Count = -1, .m_ui8AtOnce = 5},
                   {.m_pPool = &rChaff.AddPool(Enemy::k_Barrel, 2, {0}),
                    .m_i16Count = -1,
                    .m_ui8AtOnce = 1,
                    .m_fEntersAfter = 8.0f}},
        .m_eEntry = EnemyAppearance::FromAbove,
        .m_eView = CKFightSpawnPoint::k_Always,
        .m_eWhen = FightPlan::When::Called,
        .m_eKind = CKQ4FightZoneCpnt::k_ArenaZone};
    for (f32 turn = 30.0f; turn < 360.0f; turn += 60.0f)
        plan.m_aEntrances.push_back(a_rMiddle.Around(turn, 5.4f));
    CKGrpFightZone& rFight = rChaff.AddFight(plan);
    rFight.m_pComponent->m_pArena = &a_rContest;
    Scripts scripts(a_rShop.m_rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    scripts.AddTrigger(rDomain).When(a_rContest.m_Started).Send(rFight, k_MsgArm, true);
    scripts.AddTrigger(rDomain).When(a_rContest.m_Over).Send(rFight, k_MsgArm, false);
    for (const CKHkHeroBase* pHero : a_rShop.m_rLevel.m_pGameManager->GetHeroGroup()->m_apHeroes)
        a_rShop.m_rLevel.AddActor<CKHkShowAvoided>()->m_pNode = pHero->m_pNode;
}

void AddWords(const Shore& a_rShore, Arena& a_rContest)
{
    const Words k_aComments[Arena::k_CommentCount] = {
        {u"That is how one threshes!", u"Voil\u00E0 comment on bat le bl\u00E9 !"},
        {u"Straw everywhere!\\nSomebody has to sweep that up.", u"De la paille partout !\\nIl faudra balayer."},
        {u"Your rival has the better arm.\\nStrike!", u"Votre rival a le bras plus s\u00FBr.\\nFrappez !"},
        {u"Don't let them crowd you!", u"Ne vous laissez pas serrer !"},
        {u"Splash! That was the edge.", u"Plouf ! C'\u00E9tait le bord."},
        {u"Nobody has held the floor like that\\nsince my grandmother.",
         u"Personne n'a tenu l'aire ainsi\\ndepuis ma grand-m\u00E8re."},
        {u"The Chaff are packing up already!", u"Les \u00E9pouvantails plient bagage !"},
        {u"The straw is laughing at you.\\nLaugh back!", u"La paille se moque de vous.\\nRiez plus fort !"},
        {u"A target stands on the post.\\nThrow one at it!", u"Une cible est sur le poteau.\\nLancez-en un !"},
    };
    a_rShore.AddComments(a_rContest, k_aComments);
}
} // namespace

void FillThreshing(World& a_rWorld, SampleLevel& a_rLevel)
{
    Shore shore(a_rWorld, a_rLevel,
                {.m_vHalf = {15.0f, 8.0f},
                 .m_fToLake = 180.0f,
                 .m_Start = {},
                 .m_afStands = {-7.4f, 0.0f, 7.4f},
                 .m_fToPond = k_fToStage,
                 .m_fPond = k_fRadius + 5.0f});
    const CKVector3 vStage = shore.At(0, k_fToStage).m_vPoint;
    const Place middle = {{vStage.x, k_fTop, vStage.z}};
    const CKVector3 vEye = middle.m_vPoint + CKVector3{0, 8.6f, -17.0f},
                    vTarget = middle.m_vPoint + CKVector3{0, 0.5f, 1.5f};
    Dice dice(57);
    Model floor;
    floor.Add(MakeFloor(dice), Place{{vStage.x, k_fBase, vStage.z}});
    shore.m_Shop.m_Stage.Put(std::move(floor));
    auto& rContest = shore.AddContest<Arena>(Arena::k_Arena, vEye, vTarget);
    rContest.m_vFallPoint = middle.m_vPoint - k_vUpwards;
    for (u32 attack = 0; attack < rContest.m_aui16Points.size(); ++attack)
        rContest.m_aui16Points[attack] = attack == 0                   ? 0
                                         : attack <= 3                 ? 2
                                         : attack <= 8                 ? 5
                                         : attack >= 16 && attack < 23 ? 6
                                         : attack >= 23 && attack < 27 ? 4
                                                                       : 0;
    AddPillar(shore.m_Shop, rContest, middle.m_vPoint);
    AddChaff(shore.m_Shop, rContest, middle);
    AddWords(shore, rContest);
    shore.Finish();
}
