// Corner B: a ring of sand with a plate for each kind of fight. Until somebody calls one, straw men wait to be struck.
// A bottle at the way in makes a whirlwind of two heroes.

#include "authoring/Offers.h"
#include "authoring/Scripts.h"
#include "enemies/CKFightMessages.h"
#include "enemies/CKGrpPoolSquad.h"
#include "enemies/CKQ4EnemyCpnt.h"
#include "engine/CKMessages.h"
#include "fx/signs/CKCounterFx.h"
#include "levelobjects/CKHkHeroActivator.h"
#include "sample/levels/ChaffFights.h"
#include "sample/levels/ElderFizz.h"
#include "sample/levels/grounds/Grounds.h"
#include "sample/props/Furniture.h"
#include "sample/props/Signs.h"
#include "showcase/CKHkShowDisplay.h"

#include <span>

namespace
{
constexpr f32 k_fRadius = 7.2f;

class FightingRing
{
public:
    FightingRing(Workshop& a_rShop, const Place& a_rMiddle) : m_rShop(a_rShop), m_rMiddle(a_rMiddle) {}

    void AddSand();
    void AddFights();

private:
    using Enemy = CKHkQ4Enemy;
    using Rules = CKQ4FightZoneCpnt;

    CKGrpFightZone& AddZone(std::vector<FightSide> a_aWho, Rules::Kind a_eKind = Rules::k_PlainZone);
    CKGrpFightZone& AddStrawMen(CKGrpPoolSquad& a_rRakes);
    void AddPlates(CKGrpFightZone& a_rStrawMen);
    void HushDuringFights(Scripts& a_rScripts, CKTriggerDomain& a_rDomain,
                          std::span<CKHkHeroActivator* const> a_apOffers, const CKGrpFightZone& a_rStrawMen);

    Workshop& m_rShop;
    SampleLevel& m_rLevel = m_rShop.m_rLevel;
    const Place& m_rMiddle;
    ChaffFights& m_Chaff = m_rShop.GetChaff();
    std::vector<CKGrpFightZone*> m_apZones;
};

void FightingRing::AddSand()
{
    Stage& rStage = m_rShop.m_Stage;
    rStage.m_Ground.AddPatch({.m_Place = m_rMiddle,
                              .m_vSize = {2.0f * k_fRadius, 2.0f * k_fRadius},
                              .m_Tint = Rgb(0xE8CC90),
                              .m_fRounding = k_fRadius});
    // Low logs all round, but for the way in.
    constexpr f32 k_fLog = 15.0f;
    const CKVector3 vHalf = CKVector3{1, 0, 0} * (k_fRadius * std::tan(0.5f * k_fLog * k_fDegreesToRadians));
    Model log;
    log.AddBeam(k_Timber, k_vUpwards * 0.06f - vHalf, k_vUpwards * 0.06f + vHalf, 0.2f);
    for (f32 turn = 30.0f; turn <= 330.0f; turn += k_fLog)
        rStage.Put(log, m_rMiddle.Around(turn, k_fRadius));
}

// They drop into the ring, where everybody sees them.
CKGrpFightZone& FightingRing::AddZone(std::vector<FightSide> a_aWho, Rules::Kind a_eKind)
{
    FightPlan plan = {.m_Place = m_rMiddle,
                      .m_fRadius = k_fRadius + 2.0f,
                      .m_aWho = std::move(a_aWho),
                      .m_eEntry = EnemyAppearance::FromAbove,
                      .m_eView = CKFightSpawnPoint::k_Always,
                      .m_eWhen = FightPlan::When::Called,
                      .m_eKind = a_eKind};
    for (const f32 turn : {60.0f, 130.0f, 200.0f, 270.0f})
        plan.m_aEntrances.push_back(m_rMiddle.Around(turn, 5.0f));
    return *m_apZones.emplace_back(&m_Chaff.AddFight(plan));
}

// They only take blows, and many of them.
CKGrpFightZone& FightingRing::AddStrawMen(CKGrpPoolSquad& a_rRakes)
{
    constexpr u32 k_ui32HitPoints = 60;
    CKQ4EnemyCpnt& rPatient = m_Chaff.m_Chaff.AddTuning(Enemy::k_Rake, 0, false);
    rPatient.m_ui32HitPoints = k_ui32HitPoints;
    rPatient.m_fKnockbackFactor = 0.3f; // they come back, but whoever doesn't yield at all is struck twice by a blow
    a_rRakes.m_apTuningComponents.push_back(&rPatient);
    FightPlan plan = {.m_Place = m_rMiddle,
                      .m_fRadius = k_fRadius + 2.0f,
                      .m_aWho = {{.m_pPool = &a_rRakes,
                                  .m_i16Count = -1,
                                  .m_ui8AtOnce = 4,
                                  .m_ui8Tuning = static_cast<u8>(a_rRakes.m_apTuningComponents.size() - 1),
                                  .m_fDistance = 4.2f}},
                      .m_eWhen = FightPlan::When::Called,
                      .m_bStay = true};
    return *m_apZones.emplace_back(&m_Chaff.AddFight(plan));
}

// Whoever stands on one reads what it calls, and strikes to call it. Then the others are silent until the fight is won,
// or everybody has left the corner. The straw men come by themselves to whoever finds nobody there.
void FightingRing::AddPlates(CKGrpFightZone& a_rStrawMen)
{
    struct Plate
    {
        CKVector2 m_vPlace;
        u32 m_ui32Ring;
        Words m_aWords;
    };
    const Plate aPlates[] = {
        {{-3.4f, 8.2f}, 0xD83C3C, {u"#$3# Six with rakes", u"#$3# Six râteaux"}},
        {{-5.8f, 8.2f}, 0xF0B838, {u"#$3# Count down ten", u"#$3# Dix à compter"}},
        {{-8.2f, 8.2f}, 0x4888D0, {u"#$3# Against time", u"#$3# Contre la montre"}},
        {{5.9f, 8.2f}, 0xA860C0, {u"#$3# Four colours", u"#$3# Quatre couleurs"}},
        {{8.3f, 8.2f}, 0x703838, {u"#$3# The giant", u"#$3# Le géant"}},
        {{-9.6f, 5.8f}, 0xE8E0D0, {u"#$3# Shields", u"#$3# Boucliers"}},
        {{9.7f, 5.8f}, 0xC8A050, {u"#$3# Straw men", u"#$3# Hommes de paille"}},
    };
    Scripts scripts(m_rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    std::vector<CKHkHeroActivator*> apOffers;
    for (std::size_t i = 0; i < m_apZones.size(); ++i)
    {
        const Plate& rPlate = aPlates[i];
        const Place place =
            m_rShop.m_Stage.Put(MakePlate(Rgb(rPlate.m_ui32Ring)), m_rMiddle.At(rPlate.m_vPlace.x, rPlate.m_vPlace.y));
        CKHkHeroActivator& rOffer = *apOffers.emplace_back(
            &AddOffer(m_rLevel, {place.m_vPoint, k_fPlateRadius}, m_rShop.m_rWorld.AddText(rPlate.m_aWords)));
        rOffer.m_ui32Flags |= CKHkHeroActivator::k_WatchesAfterRestart;
        ScriptTrigger called = scripts.AddTrigger(rDomain).When(rOffer.m_ActivateEvents);
        if (m_apZones[i] != &a_rStrawMen)
            called.Send(a_rStrawMen, k_MsgArm, false);
        called.Send(*m_apZones[i], k_MsgArm, true);
    }
    HushDuringFights(scripts, rDomain, apOffers, a_rStrawMen);

    ScriptTrigger idle =
        scripts.AddTrigger(rDomain).When(scripts.AddZone(CKSphere{m_rMiddle.m_vPoint, k_fRadius}).m_EnteredEvents);
    for (CKGrpFightZone* pZone : m_apZones)
        idle.If(*pZone, CKGrpFightZone::k_IsArmed, false);
    idle.Send(a_rStrawMen, k_MsgArm, true);
}

// Whoever is thrown onto another plate doesn't call off his fight.
void FightingRing::HushDuringFights(Scripts& a_rScripts, CKTriggerDomain& a_rDomain,
                                    std::span<CKHkHeroActivator* const> a_apOffers, const CKGrpFightZone& a_rStrawMen)
{
    for (CKGrpFightZone* pZone : m_apZones)
    {
        ScriptTrigger over =
            a_rScripts.AddTrigger(a_rDomain).WhenScripted(pZone->m_StopEvents).Send(*pZone, k_MsgArm, false);
        if (pZone == &a_rStrawMen)
            continue;
        ScriptTrigger begun = a_rScripts.AddTrigger(a_rDomain).WhenScripted(pZone->m_StartEvents);
        for (CKHkHeroActivator* pOffer : a_apOffers)
        {
            begun.Send(*pOffer, k_MsgSwitchOff);
            over.Send(*pOffer, k_MsgSwitchOn);
        }
    }
}

void FightingRing::AddFights()
{
    CKGrpPoolSquad &rRakes = m_Chaff.AddPool(Enemy::k_Rake, 6, {0, 1, 2}),
                   &rBarrels = m_Chaff.AddPool(Enemy::k_Barrel, 2, {0, 1}),
                   &rThrowers = m_Chaff.AddPool(Enemy::k_Thrower, 4, {0}),
                   &rGiants = m_Chaff.AddPool(Enemy::k_Giant, 1, {1});
    AddZone({{.m_pPool = &rRakes}}, Rules::k_AlertZone);
    AddZone({{.m_pPool = &rRakes, .m_i16Count = 8}, {.m_pPool = &rBarrels, .m_i16Count = 2, .m_ui8AtOnce = 1}},
            Rules::k_CountZone);
    const CKGrpFightZone& rTimed = AddZone({{.m_pPool = &rThrowers, .m_fDistance = 5.0f}}, Rules::k_TimedZone);
    rTimed.m_pComponent->m_pTimedSquad = rTimed.m_apSquads.front(); // each who is beaten in time stops it
    rTimed.m_pComponent->m_pGauge = AddCounter(m_rLevel, 1.0f);
    rTimed.m_pComponent->m_pGauge->m_fHeightOffset = 2.3f; // over the one who has seen somebody
    AddZone({{.m_pPool = &rRakes, .m_i16Count = 12, .m_ui8AtOnce = 4}}, Rules::k_MusicZone);
    AddZone({{.m_pPool = &rGiants, .m_i16Count = 1, .m_ui8AtOnce = 1},
             {.m_pPool = &rRakes, .m_i16Count = 4, .m_ui8AtOnce = 2}});
    AddZone({{.m_pPool = &rRakes, .m_ui8AtOnce = 2, .m_ui8Tuning = 1},
             {.m_pPool = &rBarrels, .m_i16Count = 4, .m_ui8AtOnce = 1, .m_ui8Tuning = 1}});
    AddPlates(AddStrawMen(rRakes));

    auto& rSchool = *m_rLevel.AddActor<CKHkShowDisplay>();
    rSchool.m_Plate = {m_rMiddle.m_vPoint, k_fRadius + 3.0f};
    rSchool.m_eDeed = CKHkShowDisplay::k_AllMoves;
}
} // namespace

void AddFightingRing(Workshop& a_rShop, const Place& a_rMiddle)
{
    FightingRing ring(a_rShop, a_rMiddle);
    ring.AddSand();
    ring.AddFights();
    AddElderFizz(a_rShop, a_rMiddle.At(3.4f, 7.9f));
}
