#include "sample/levels/trials/LakeStage.h"

#include "authoring/PathMap.h"
#include "authoring/Scripts.h"
#include "enemies/CKFightMessages.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHkQ4Hero.h"
#include "sample/figures/HeroLooks.h"
#include "sample/levels/ChaffFights.h"
#include "sample/props/Furniture.h"
#include "sample/props/Palette.h"
#include "sample/sound/People.h"
#include "showcase/CKHkShowAvoided.h"

#include <cmath>

namespace
{
constexpr f32 k_fTop = 1.6f, k_fBase = -0.6f; // above the water
constexpr f32 k_fToStage = 24.0f;             // from the middle of the sand

// Of straw, all along the rim, behind ropes: nobody falls off unawares, only whoever jumps twice.
void AddBundles(Model& a_rFloor)
{
    constexpr u32 k_ui32Places = 16;
    constexpr CKVector3 k_vSize = {3.42f, 0.5f, 0.55f}, k_vTie = {0.14f, 0.53f, 0.61f};
    Model bundle;
    bundle.AddBox({Stuff::Plain, Rgb(0xDCB45C)}, {}, k_vSize);
    for (const f32 side : {-0.3f, 0.3f})
        bundle.AddBox({Stuff::Plain, Rgb(0x8C5C3C)}, {side * k_vSize.x, 0, 0}, k_vTie);
    bundle.AddPlatform({}, k_vSize);
    constexpr f32 k_fRopes = 2.3f, k_fIn = -0.5f * k_vSize.z - 0.05f, k_fHalf = 0.5f * k_vSize.x;
    bundle.AddBeam(k_Timber, {k_fHalf, 0, k_fIn}, {k_fHalf, k_fRopes, k_fIn}, 0.1f);
    for (const f32 height : {1.1f, 1.65f, 2.2f})
        bundle.AddBeam({Stuff::Plain, Rgb(0xE8D8B0)}, {-k_fHalf, height, k_fIn}, {k_fHalf, height, k_fIn}, 0.05f);
    bundle.AddSolidBox({0, 0, k_fIn}, {k_vSize.x, k_fRopes, 0.1f});
    for (u32 i = 0; i < k_ui32Places; ++i)
    {
        const f32 bearing = 360.0f * f32(i) / k_ui32Places;
        a_rFloor.Add(bundle,
                     Place{GetBearing(bearing) * (k_fStageRadius - 0.5f * k_vSize.z) + k_vUpwards * (k_fTop - k_fBase),
                           bearing});
    }
}

// Planks side by side, with straw on them, and lanterns all around.
Model MakeFloor(Dice& a_rDice)
{
    constexpr u32 k_ui32Planks = 24, k_ui32Corners = 24, k_ui32Posts = 12;
    constexpr f32 k_fWidth = 2.0f * k_fStageRadius / f32(k_ui32Planks), k_fThick = 0.22f, k_fUp = k_fTop - k_fBase;
    Model floor;
    for (u32 i = 0; i < k_ui32Planks; ++i)
    {
        const f32 x = (f32(i) + 0.5f) * k_fWidth - k_fStageRadius;
        const f32 length = 2.0f * std::sqrt(k_fStageRadius * k_fStageRadius - x * x);
        const Finish plank = {Stuff::Wood, i % 3 == 0 ? Rgb(0xC49868) : i % 3 == 1 ? Rgb(0xB88C5C) : Rgb(0xCCA474)};
        floor.AddBox(plank, {x, k_fUp - k_fThick, 0}, {k_fWidth - 0.03f, k_fThick, length});
    }
    floor.AddTurned(k_Timber, {}, {{k_fStageRadius - 0.3f, k_fUp - 0.1f}, {0.0f, k_fUp - 0.1f}}, 24); // below the gaps
    floor.AddTurned(k_Timber, {},
                    {{k_fStageRadius - 0.1f, k_fUp - 0.5f},
                     {k_fStageRadius + 0.06f, k_fUp - 0.5f},
                     {k_fStageRadius + 0.06f, k_fUp + 0.015f},
                     {k_fStageRadius - 0.22f, k_fUp + 0.015f}},
                    36);
    floor.AddTurned({{}, Rgb(0x8C5C3C)}, {0, k_fUp + 0.002f, 0},
                    {{1.9f, 0.0f}, {1.9f, 0.012f}, {1.7f, 0.012f}, {1.7f, 0.0f}}, 28);
    for (u32 i = 0; i < k_ui32Posts; ++i)
        floor.AddTurned(k_Timber,
                        GetBearing(360.0f * f32(i) / k_ui32Posts) * (k_fStageRadius - 0.4f) + k_vUpwards * -3.0f,
                        {{0.24f, 0.0f}, {0.2f, k_fUp + 2.8f}}, 7);
    for (u32 i = 0; i < k_ui32Posts; ++i)
        floor.Add(MakeLantern(Rgb(0xFFDC88)),
                  Place{GetBearing(360.0f * (f32(i) + 0.5f) / k_ui32Posts) * (k_fStageRadius + 0.3f) +
                        k_vUpwards * (k_fUp + 0.1f)});
    for (u32 i = 0; i < 40; ++i)
    {
        const CKVector3 v = GetBearing(a_rDice.Roll(0.0f, 360.0f)) * a_rDice.Roll(1.0f, k_fStageRadius - 0.7f);
        floor.AddBeam({Stuff::Plain, Rgb(0xE8C468)}, v + k_vUpwards * (k_fUp + 0.02f),
                      v + k_vUpwards * (k_fUp + 0.03f) + GetBearing(a_rDice.Roll(0.0f, 360.0f)) * 0.5f, 0.04f);
    }
    Model::Solid& rSolid = floor.m_aSolids.emplace_back();
    for (u32 i = 0; i < k_ui32Corners; ++i)
        rSolid.m_avOutline.push_back(GetBearing(360.0f * f32(i) / k_ui32Corners) * k_fStageRadius);
    rSolid.m_fHeight = k_fUp;
    rSolid.m_afTops.assign(k_ui32Corners, k_fUp);
    AddBundles(floor);
    return floor;
}
} // namespace

ShoreLayout GetStageLayout()
{
    return {.m_vHalf = {15.0f, 8.0f},
            .m_fToLake = 180.0f,
            .m_Start = {},
            .m_afStands = {-7.4f, 0.0f, 7.4f},
            .m_fToPond = k_fToStage,
            .m_fPond = k_fStageRadius + 5.0f,
            .m_bSeenFromAbove = true};
}

Place AddLakeStage(Shore& a_rShore)
{
    const CKVector3 vStage = a_rShore.At(0, k_fToStage).m_vPoint;
    Dice dice(57);
    Model floor;
    floor.Add(MakeFloor(dice), Place{{vStage.x, k_fBase, vStage.z}});
    a_rShore.m_Shop.m_Stage.Put(std::move(floor));
    return {{vStage.x, k_fTop, vStage.z}};
}

void EndPathsAtRopes(SampleLevel& a_rLevel, const Place& a_rMiddle)
{
    constexpr f32 k_fRopes = k_fStageRadius - 0.8f, k_fLake = k_fStageRadius + 3.0f, k_fHalfCell = 0.5f;
    PathMap(a_rLevel).CloseWhere(
        [&](const CKVector3& a_vCell)
        {
            const CKVector3 vOut = a_vCell - a_rMiddle.m_vPoint;
            return std::hypot(std::abs(vOut.x) + k_fHalfCell, std::abs(vOut.z) + k_fHalfCell) > k_fRopes &&
                   std::hypot(vOut.x, vOut.z) < k_fLake;
        });
}

void StartOnStage(Workshop& a_rShop, const Place& a_rMiddle, f32 a_fAside)
{
    CKGrpQ4Hero& rHeroes = *a_rShop.m_rLevel.m_pGameManager->GetHeroGroup();
    rHeroes.m_fPlayersReach = 0.0f; // nobody is held back
    StartFaceToFace(a_rShop, a_rMiddle.m_vPoint, a_fAside);
}

void NameWhoFalls(Workshop& a_rShop, const Place& a_rMiddle)
{
    constexpr CKVector3 k_vLow = {-k_fStageRadius - 4.0f, -8.0f, -k_fStageRadius - 4.0f},
                        k_vHigh = {k_fStageRadius + 4.0f, -0.5f, k_fStageRadius + 4.0f};
    constexpr f32 k_fRead = 1.2f;                          // seconds
    constexpr SpeechRules k_ToItsEnd = {.m_ui32Flags = 0}; // comments on the lead wait
    Scripts scripts(a_rShop.m_rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    u32 entrant = 0;
    for (const CKHkHeroBase* pHero : a_rShop.m_rLevel.m_pGameManager->GetHeroGroup()->m_apHeroes)
    {
        const Words& raName = figure::GetEntrantName(entrant++);
        CKSekens* pWords = a_rShop.m_rLevel.m_Speech.Add(
            {{{k_Ansa,
               {u"Splash! " + raName[0] + u" is out!", u"Plouf ! " + raName[1] + u" ne joue plus !"},
               k_fRead}}},
            k_ToItsEnd);
        CKDetectorEvent& rWater = scripts.AddZone(CKBox{a_rMiddle.m_vPoint + k_vHigh, a_rMiddle.m_vPoint + k_vLow});
        scripts.WatchOnly(rWater, *pHero->m_pNode);
        scripts.AddTrigger(rDomain).When(rWater.m_EnteredEvents).Send(*pWords, CKSekens::k_MessagePlay);
    }
}

ChaffFights& GetStageChaff(Workshop& a_rShop)
{
    ChaffFights& rChaff = a_rShop.GetChaff();
    rChaff.m_Chaff.m_Coat = {70, 66, 76, 255};
    return rChaff;
}

CKGrpFightZone& AddStageFight(Workshop& a_rShop, const Place& a_rMiddle, std::vector<FightSide> a_aWho,
                              CKQ4FightZoneCpnt::Kind a_eKind, CKEventList& a_rBegins, CKEventList& a_rEnds)
{
    FightPlan plan = {.m_Place = a_rMiddle,
                      .m_fRadius = k_fStageRadius - 0.6f,
                      .m_aWho = std::move(a_aWho),
                      .m_eEntry = EnemyAppearance::FromAbove,
                      .m_eView = CKFightSpawnPoint::k_Always,
                      .m_eWhen = FightPlan::When::Called,
                      .m_bStay = a_eKind == CKQ4FightZoneCpnt::k_MusicZone, // or notes would crowd round the heroes
                      .m_eKind = a_eKind};
    const std::size_t sides = plan.m_aWho.size();
    if (plan.m_bStay) // each drops onto his own place: nobody walks past the others
        for (std::size_t i = 0; i < sides; ++i)
            plan.m_aEntrances.push_back(a_rMiddle.Around(360.0f * f32(i) / f32(sides), plan.m_aWho[i].m_fDistance));
    else
        for (f32 turn = 30.0f; turn < 360.0f; turn += 60.0f)
            plan.m_aEntrances.push_back(a_rMiddle.Around(turn, 5.4f));
    for (const CKHkHeroBase* pHero : a_rShop.m_rLevel.m_pGameManager->GetHeroGroup()->m_apHeroes)
        a_rShop.m_rLevel.AddActor<CKHkShowAvoided>()->m_pNode = pHero->m_pNode;
    CKGrpFightZone& rFight = a_rShop.GetChaff().AddFight(plan);
    for (std::size_t i = 0; plan.m_bStay && i < sides; ++i)
    {
        rFight.m_apSquads[i]->m_aui8SpawnPointFlags.resize(sides);
        rFight.m_apSquads[i]->m_aui8SpawnPointFlags[i] = 1;
    }
    Scripts scripts(a_rShop.m_rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    scripts.AddTrigger(rDomain).When(a_rBegins).Send(rFight, k_MsgArm, true);
    scripts.AddTrigger(rDomain).When(a_rEnds).Send(rFight, k_MsgArm, false);
    return rFight;
}
