// The last fight: the court of the castle, in three waves. A giant comes with the last one.

#include "authoring/Scripts.h"
#include "enemies/CKGrpPoolSquad.h"
#include "enemies/CKQ4EnemyCpnt.h"
#include "sample/levels/DoorScene.h"
#include "sample/levels/hill/Hill.h"
#include "sample/levels/hill/HillFights.h"
#include "sample/levels/hill/HillLand.h"
#include "script/cinematics/CKCinematicScene.h"

constexpr f32 k_fNotice = 13.5f; // from the middle to the gateway: his friend may hold him back there

// Each wave is counted for itself: somebody says how many are still to come.
static void CountWaves(HillFights& a_rFights, CKTriggerDomain& a_rWhile, const Place& a_rMiddle)
{
    constexpr f32 k_fAgain = 60.0f;
    const Words aaCalls[] = {
        {u"They come in three waves!\\nThese are the first ones.",
         u"Ils viennent en trois vagues !\\nVoici la première."},
        {u"The second wave!\\nAfter this one, there is one more.", u"La deuxième vague !\\nIl en reste une après."},
        {u"The third wave, the last one!\\nAnd a giant leads it.",
         u"La troisième vague, la dernière !\\nUn géant la mène."},
    };
    SampleLevel& rLevel = a_rFights.m_Chaff.m_rShop.m_rLevel;
    const auto addCall = [&](std::size_t a_Wave) {
        return rLevel.m_Speech.Add({{{k_Pell, aaCalls[a_Wave]}}}, {.m_fCoolDown = k_fAgain});
    };
    Scripts scripts(rLevel);
    // The first ones have their camp there, whether anybody comes or not.
    scripts.AddTrigger(a_rWhile)
        .When(scripts.AddZone(CKSphere{a_rMiddle.m_vPoint, k_fNotice}).m_EnteredEvents)
        .If(*a_rFights.m_apWaves[0], CKGrpFightZone::k_IsArmed)
        .Send(*addCall(0), CKSekens::k_MessagePlay);
    for (std::size_t i = 1; i < std::size(aaCalls); ++i)
        scripts.AddTrigger(a_rWhile)
            .WhenScripted(a_rFights.m_apWaves[i]->m_StartEvents)
            .Send(*addCall(i), CKSekens::k_MessagePlay);
}

void AddCourtFight(HillFights& a_rFights)
{
    const Land& rLand = a_rFights.m_Chaff.m_rShop.m_Stage.m_Land;
    const Place middle = rLand.Drop(Place{{0, 0, -5.5f}, -90.0f}); // whoever comes from the gateway looks this way
    const Place beforeKeep = rLand.Drop(Place{{1.0f, 0, -1.5f}, 180.0f});
    constexpr f32 k_fRest = 8.0f; // after each turnip, or nobody gets near them
    const u8 ui8Batter = a_rFights.m_Chaff.AddBatter(a_rFights.m_rRakes);
    CKQ4EnemyCpnt& rBatting = *a_rFights.m_rRakes.m_apTuningComponents[ui8Batter];
    rBatting.m_aAttacks.back().m_fCooldown = k_fRest;
    // Nobody has to chase the last one for long, and round the keep: he stays near, and so does what he bats.
    constexpr f32 k_fNear = 4.2f, k_fRange = 6.0f, k_fSpeed = 6.6f;
    rBatting.m_Move.m_fJogSpeed = 2.4f;
    rBatting.m_afEngageDistances[CKEnemyAttackEntry::k_ui8Throws] = k_fNear;
    rBatting.m_afAttackRanges[CKEnemyAttackEntry::k_ui8Throws] = k_fRange;
    rBatting.m_aAttacks.back().m_fLaunchSpeed = k_fSpeed;
    CKQ4EnemyCpnt& rThrowing = *a_rFights.m_rThrowers.m_apTuningComponents.front();
    rThrowing.m_aAttacks.back().m_fCooldown = k_fRest;
    for (CKQ4EnemyCpnt* pSlow : {&rBatting, &rThrowing}) // from across the court they run, or one has to look for them
    {
        pSlow->m_Move.m_fRunSpeed = 4.5f;
        pSlow->m_Move.m_fRunDistance = 7.0f;
    }
    // He leads the last wave. Only a long row of blows makes him dizzy; whoever strikes slowly needs half a minute.
    CKQ4EnemyCpnt& rGiant = *a_rFights.m_rGiants.m_apTuningComponents.front();
    rGiant.m_ui32HitPoints = 32;
    rGiant.m_fStunThreshold = 16.0f;
    const std::vector<FightSide> aaWho[] = {
        {{.m_pPool = &a_rFights.m_rRakes, .m_i16Count = 4, .m_ui8AtOnce = 3},
         {.m_pPool = &a_rFights.m_rBarrels, .m_i16Count = 1, .m_ui8AtOnce = 1}},
        {{.m_pPool = &a_rFights.m_rBarrels, .m_i16Count = 2, .m_ui8AtOnce = 1}, // two would leave the others no time
         {.m_pPool = &a_rFights.m_rThrowers, .m_i16Count = 2, .m_ui8AtOnce = 1, .m_fDistance = 5.0f},
         {.m_pPool = &a_rFights.m_rRakes,
          .m_i16Count = 3,
          .m_ui8AtOnce = 1,
          .m_ui8Tuning = ui8Batter,
          .m_fDistance = 4.5f}},
        {{.m_pPool = &a_rFights.m_rGiants, .m_i16Count = 1, .m_ui8AtOnce = 1},
         {.m_pPool = &a_rFights.m_rRakes, .m_i16Count = 3, .m_ui8AtOnce = 2}},
    };
    std::vector<FightPlan> aWaves;
    for (const std::vector<FightSide>& raWho : aaWho)
    {
        FightPlan& rWave = aWaves.emplace_back(FightPlan{.m_Place = middle,
                                                         .m_fRadius = 12.5f,
                                                         .m_aWho = raWho,
                                                         .m_fNotice = k_fNotice,
                                                         .m_eKind = CKQ4FightZoneCpnt::k_CountZone});
        rWave.m_eWhen = aWaves.size() == 1 ? FightPlan::When::Camped : FightPlan::When::Called;
        if (aWaves.size() > 1)
        {
            rWave.m_Place = beforeKeep;
            rWave.m_pMeeting =
                &AddGlance(a_rFights.m_Chaff.m_rShop, {.m_Eye = beforeKeep.At(0.0f, 23.0f), // over the heroes
                                                       .m_fEyeHeight = 9.5f,
                                                       .m_Target = beforeKeep,
                                                       .m_fSeconds = 2.6f});
        }
        for (const CKVector3& v : {CKVector3{11.5f, 0, -11.5f}, {11.5f, 0, 1.0f}, {-11.5f, 0, 1.5f}, {-4.0f, 0, 4.0f}})
            rWave.m_aEntrances.push_back(rLand.Drop(Place{v}.Facing(middle.m_vPoint)));
    }
    constexpr f32 k_fDoor = 4.4f; // from the keep's middle
    CKTriggerDomain& rToDo = a_rFights.AddFight({.m_szTask = "castle hill court",
                                                 .m_Around = {{33.0f, 32.0f, 20.0f}, {-33.0f, 14.5f, -20.0f}},
                                                 .m_Net = rLand.Drop(Place{k_vKeep, 180.0f}.At(0, k_fDoor)),
                                                 .m_vNet = {3.2f, 3.6f}},
                                                aWaves);
    constexpr f32 k_fWalls = Hill::k_fCourtSize, k_fHigh = 14.0f; // nobody is out of their reach in a corner
    for (CKGrpFightZone* pWave : a_rFights.m_apWaves)
        pWave->m_ZoneBox = {{k_fWalls, Hill::k_fCourt + k_fHigh, k_fWalls},
                            {-k_fWalls, Hill::k_fCourt - 1.0f, -k_fWalls}};
    CountWaves(a_rFights, rToDo, middle);
    const Place basket = rLand.Drop(Place{k_vBasketToBeacon});
    Scripts(a_rFights.m_Chaff.m_rShop.m_rLevel)
        .AddTrigger(rToDo)
        .WhenScripted(a_rFights.m_apWaves.back()->m_StopEvents)
        .If(*a_rFights.m_apWaves.back(), CKGrpFightZone::k_Left, CKComparator::k_Equal, 0)
        .Send(AddGlance(a_rFights.m_Chaff.m_rShop, {.m_Eye = rLand.Drop(Place{{2.6f, 0, -4.4f}}),
                                                    .m_fEyeHeight = 4.2f,
                                                    .m_Target = basket,
                                                    .m_fTargetHeight = 0.9f,
                                                    .m_fSeconds = 3.0f}),
              CKCinematicScene::k_MessageStart);
    constexpr u32 k_ui32Second = 1, k_ui32Throwers = 1; // blows at who stands there with his basket never hurt him
    a_rFights.AddHint(
        rToDo, k_ui32Second, k_ui32Throwers,
        *a_rFights.m_Chaff.m_rShop.m_rLevel.m_Speech.Add(
            {{{k_Orla,
               {u"Their baskets guard them as they stand!\\nRun at one, and strike him as he walks.",
                u"Immobiles, leurs paniers les gardent !\\nCours sur l'un et frappe-le quand il marche."}}}}));
}
