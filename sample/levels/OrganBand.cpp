#include "sample/levels/OrganBand.h"

#include "audio/CKMusicPlayList.h"
#include "audio/CKSrvMusic.h"
#include "authoring/Scripts.h"
#include "enemies/CKFightMessages.h"
#include "enemies/CKGrpPoolSquad.h"
#include "enemies/CKQ4EnemyCpnt.h"
#include "engine/CKMessages.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/particles/CKParticlesSequencerCpnt.h"
#include "levelobjects/CKHkParticlesSequencer.h"
#include "levelobjects/CKHkQ4SoundActivator.h"
#include "sample/levels/ChaffFights.h"
#include "sample/sound/OrganSounds.h"

#include <algorithm>

namespace
{
using Organ = CKHkQ4SoundActivator;

// While it is played, the music of the place is silent. One zone asks for that; another one ends it.
void HushMusic(Workshop& a_rShop, Organ& a_rOrgan, const CKVector3& a_vPlace)
{
    constexpr f32 k_fEverywhere = 500.0f, k_fAMoment = 0.3f;
    SampleLevel& rLevel = a_rShop.m_rLevel;
    Scripts scripts(rLevel);
    CKMusicPlayList* pHush = AddHush(rLevel);
    std::vector<CKDetectorMusic*>& rapZones = rLevel.GetService<CKSrvMusic>()->m_apDetectors;
    const auto addZone = [&]() -> CKDetectorMusic&
    {
        scripts.AddMusicZone({a_vPlace, k_fEverywhere}, *pHush);
        std::rotate(rapZones.begin(), rapZones.end() - 1, rapZones.end()); // the first one is heard
        rapZones.front()->m_ui32Flags &= ~(CKDetectorBase::k_Active | CKDetectorBase::k_ActiveAtStart);
        return *rapZones.front();
    };
    CKDetectorMusic &rHushes = addZone(), &rEnds = addZone();
    rEnds.m_ui32Mode = CKDetectorMusic::k_StopPriorityLevel;
    rEnds.m_ui32Number = pHush->m_ui8Priority;
    CKTimeCounter& rMoment = scripts.AddTimer(k_fAMoment);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    scripts.AddTrigger(rDomain).When(a_rOrgan.m_StartEvents).Send(rHushes, CKDetectorBase::k_MsgSwitchOn);
    scripts.AddTrigger(rDomain)
        .When(a_rOrgan.m_EndEvents)
        .When(a_rOrgan.m_SolvedEvents)
        .Send(rHushes, CKDetectorBase::k_MsgSwitchOff)
        .Send(rEnds, CKDetectorBase::k_MsgSwitchOn)
        .Send(rMoment, CKCounterBase::k_MsgRunReset);
    scripts.AddTrigger(rDomain).WhenScripted(rMoment.m_EndEvents).Send(rEnds, CKDetectorBase::k_MsgSwitchOff);
}
} // namespace

CKGrpFightZone& AddOrganBand(Workshop& a_rShop, Organ& a_rOrgan, const Place& a_rPlace,
                             std::span<const Place> a_aEntrances)
{
    constexpr u32 k_ui32Players = 6;
    constexpr f32 k_fTimeToThink = 4.0f;
    SampleLevel& rLevel = a_rShop.m_rLevel;
    ChaffFights& rChaff = a_rShop.GetChaff();
    CKGrpPoolSquad& rPool = rChaff.AddPool(CKHkQ4Enemy::k_Rake, k_ui32Players);
    rPool.m_apTuningComponents.front()->m_pBonus = nullptr; // there is no end of them
    FightPlan plan = {.m_Place = a_rShop.m_Stage.m_Land.Drop(a_rPlace),
                      .m_fRadius = 9.0f,
                      .m_aWho = {{.m_pPool = &rPool, .m_i16Count = -1, .m_ui8AtOnce = 4, .m_fEntersAfter = 0.4f}},
                      .m_aEntrances = {},
                      .m_eView = CKFightSpawnPoint::k_Always,
                      .m_eWhen = FightPlan::When::Called,
                      .m_eKind = CKQ4FightZoneCpnt::k_MusicZone};
    for (const Place& rEntrance : a_aEntrances)
        plan.m_aEntrances.push_back(a_rShop.m_Stage.m_Land.Drop(rEntrance));
    CKGrpFightZone& rZone = rChaff.AddFight(plan);
    rZone.m_pComponent->m_ui32MaxAttackers = 1;
    rZone.m_pComponent->m_fAttackInterval = k_fTimeToThink;
    rZone.m_pComponent->m_bSecondAlert = false; // friends would strike wrong notes

    Scripts scripts(rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    scripts.AddTrigger(rDomain).When(a_rOrgan.m_StartEvents).Send(rZone, k_MsgArm, true);
    scripts.AddTrigger(rDomain).When(a_rOrgan.m_EndEvents).When(a_rOrgan.m_SolvedEvents).Send(rZone, k_MsgBreakOff);
    scripts.AddTrigger(rDomain).When(rZone.m_StopEvents).Send(a_rOrgan, k_MsgSetStart); // whoever played has left
    HushMusic(a_rShop, a_rOrgan, a_rPlace.m_vPoint);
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
