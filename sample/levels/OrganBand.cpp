#include "sample/levels/OrganBand.h"

#include "authoring/Beacons.h"
#include "authoring/Enemies.h"
#include "authoring/Scripts.h"
#include "enemies/CKFightMessages.h"
#include "enemies/CKGrpPoolSquad.h"
#include "enemies/CKQ4EnemyCpnt.h"
#include "engine/CKMessages.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/particles/CKParticlesSequencerCpnt.h"
#include "levelobjects/CKHkParticlesSequencer.h"
#include "levelobjects/CKHkQ4SoundActivator.h"
#include "sample/figures/HeroEffects.h"
#include "sample/levels/ChaffFights.h"
#include "sample/sound/Noises.h"
#include "sample/sound/OrganSounds.h"
#include "sample/ui/FairIcons.h"
#include "world/CKMarkerBeacon.h"

using Organ = CKHkQ4SoundActivator;

CKGrpFightZone& AddOrganBand(Workshop& a_rShop, Organ& a_rOrgan, const Place& a_rPlace)
{
    constexpr u32 k_ui32Players = 6;
    constexpr u32 k_ui32Blows = 1; // a second one would be the next note, and a wrong one
    // No blow reaches two of them, nor one beside the way to another, and one look finds all, from the left like the
    // pipes.
    constexpr f32 k_fFromPlace = 5.8f, k_fArc = -240.0f;
    constexpr f32 k_fEntersAfter = 4.0f; // whoever strikes on, or still stands there, doesn't strike the next one too
    constexpr f32 k_fTarget = 1.4f;      // from high above, a step more or less isn't seen, nor where exactly he looks
    SampleLevel& rLevel = a_rShop.m_rLevel;
    ChaffFights& rChaff = a_rShop.GetChaff();
    CKGrpPoolSquad& rPool = rChaff.AddPool(CKHkQ4Enemy::k_Rake, k_ui32Players);
    CKQ4EnemyCpnt& rPlayer = *rPool.m_apTuningComponents.front();
    rPlayer.m_ui32HitPoints = k_ui32Blows;
    rPlayer.m_pBonus = nullptr;       // there is no end of them
    rPlayer.m_afAttackRanges.fill(0); // whoever looks for a colour doesn't look out for blows
    for (CKHkBase* pMember : rPool.GetMemberList())
        WidenTarget(static_cast<CKHkQ4Enemy&>(*pMember), k_fTarget);

    // Each colour has its place, whoever comes back first: it is all that this place's squad has.
    const FightSide player = {.m_pPool = &rPool,
                              .m_i16Count = -1,
                              .m_ui8AtOnce = 1,
                              .m_fDistance = k_fFromPlace,
                              .m_fEntersAfter = k_fEntersAfter};
    FightPlan plan = {.m_Place = a_rShop.m_Stage.m_Land.Drop(a_rPlace),
                      .m_fRadius = 9.0f,
                      .m_aWho = std::vector(Organ::k_ui32Groups, player),
                      .m_eWhen = FightPlan::When::Called,
                      .m_bStay = true,
                      .m_fArc = k_fArc,
                      .m_eKind = CKQ4FightZoneCpnt::k_MusicZone};
    CKGrpFightZone& rZone = rChaff.AddFight(plan);
    rZone.m_pComponent->m_bSecondAlert = false; // friends would strike wrong notes
    rZone.m_pComponent->m_bSharesPerSquad = true;
    for (u32 i = 0; i < Organ::k_ui32Groups; ++i)
    {
        CKQ4FightZoneCpnt::StateShares aui8Shares = {};
        aui8Shares[i] = 100;
        rZone.m_pComponent->m_aSquadShares.push_back({rZone.m_apSquads[i], aui8Shares});
    }

    Scripts scripts(rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    scripts.AddTrigger(rDomain).When(a_rOrgan.m_StartEvents).When(a_rOrgan.m_RestartEvents).Send(rZone, k_MsgArm, true);
    scripts.AddTrigger(rDomain).When(a_rOrgan.m_EndEvents).When(a_rOrgan.m_SolvedEvents).Send(rZone, k_MsgBreakOff);
    // Whoever played has left. It hears that only while it listens, so it is told until it does.
    constexpr f32 k_fToldAgain = 0.5f;
    CKTimeCounter& rPause = scripts.AddTimer(k_fToldAgain);
    scripts.AddTrigger(rDomain)
        .When(rZone.m_StopEvents)
        .When(rPause.m_EndEvents)
        .If(a_rOrgan, Organ::k_ui32IsRunning)
        .Send(a_rOrgan, k_MsgSetStart)
        .Send(rPause, CKCounterBase::k_MsgRunReset);
    scripts.AddTrigger(rDomain).When(rZone.m_StartEvents).Send(rPause, CKCounterBase::k_MsgStopReset);
    scripts.AddTrigger(rDomain)
        .When(a_rOrgan.m_MelodyEvents)
        .Send(*AddConfetti(rLevel, std::span(k_aNoteColours).first(Organ::k_ui32Groups),
                           a_rShop.m_Sounds.AddList({MakeFlourish()}, 9.0f, 60.0f)),
              CKExplosionFxData::k_MsgPlay, AddMark(rLevel, {plan.m_Place.ToWorld({0, 2.2f, 1.5f})}));
    PlayMusicWhile(rLevel, *AddHush(rLevel), a_rOrgan, Organ::k_ui32IsRunning); // else the place's would drown it
    return rZone;
}

void LightLampsByMelody(Workshop& a_rShop, Organ& a_rOrgan,
                        std::initializer_list<std::span<CParticlesNodeFx* const>> a_aRows)
{
    using Action = CKParticleSequence::Action;
    SampleLevel& rLevel = a_rShop.m_rLevel;
    auto& rLamps = *rLevel.AddActor<CKHkParticlesSequencer>();
    rLamps.m_pSequencer = rLevel.New<CKParticlesSequencerCpnt>();
    const std::size_t melodies = a_aRows.begin()->size();
    for (std::size_t i = 0; i < melodies; ++i)
    {
        CKParticleSequence& rSequence = rLamps.m_pSequencer->m_aSequences.emplace_back();
        rSequence.m_bLoop = true;
        rSequence.m_fLength = 1.0f;
        rSequence.m_aKeys.emplace_back();
        for (const auto& rRow : a_aRows)
            for (CParticlesNodeFx* pLamp : rRow.first(i + 1))
                rSequence.m_aEmitters.push_back({pLamp, {Action::Start}, pLamp->m_Frame.m_Modelling});
    }
    for (const auto& rRow : a_aRows)
        rLamps.m_pSequencer->m_apNodes.insert(rLamps.m_pSequencer->m_apNodes.end(), rRow.begin(), rRow.end());

    Scripts scripts(rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    CKIntegerCounter& rHeard = scripts.AddCounter(0, i32(melodies), 0);
    for (i32 i = 0; i < i32(melodies); ++i) // before it is counted
        scripts.AddTrigger(rDomain)
            .When(a_rOrgan.m_MelodyEvents)
            .If(rHeard, CKIntegerCounter::k_Value, CKComparator::k_Equal, i)
            .Send(rLamps, CKHkParticlesSequencer::k_MsgPlay, i + 1);
    scripts.AddTrigger(rDomain).When(a_rOrgan.m_MelodyEvents).Send(rHeard, CKCounterBase::k_MsgAdd, 1);
}
