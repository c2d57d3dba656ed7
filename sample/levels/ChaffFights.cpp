#include "sample/levels/ChaffFights.h"

#include "audio/CKMusicPlayList.h"
#include "audio/CKSrvMusic.h"
#include "authoring/Enemies.h"
#include "authoring/Projectiles.h"
#include "authoring/Scripts.h"
#include "authoring/stage/Solids.h"
#include "enemies/CKGrpPoolSquad.h"
#include "enemies/CKGrpQ4Enemy.h"
#include "enemies/CKQ4EnemyCpnt.h"
#include "engine/CKLocTextAccessor.h"
#include "engine/CKMessages.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKGrpHeroBase.h"
#include "levelobjects/projectiles/CKProjectileTypeBallisticPFX.h"
#include "levelobjects/projectiles/CKSandal.h"
#include "render/CNode.h"
#include "render/CSGRootNode.h"
#include "sample/levels/Bonuses.h"
#include "sample/props/Chaff.h"
#include "script/speech/CKSekens.h"
#include "showcase/CKHkShowFightHelp.h"
#include "showcase/CKHkShowFightLesson.h"
#include "showcase/CKHkShowMover.h"
#include "showcase/CKHkShowViewer.h"

#include <algorithm>
#include <cstdio>

ChaffFights::ChaffFights(Workshop& a_rShop)
    : m_rShop(a_rShop)
    , m_rEnemies(*a_rShop.m_rLevel.NewGroup<CKGrpQ4Enemy>())
    , m_Chaff(a_rShop.m_rLevel, a_rShop.m_Sounds)
{
    a_rShop.m_rLevel.m_pGameManager->m_pEnemyGroup = &m_rEnemies;
    AddEnemyHits(m_rEnemies);
    a_rShop.m_aWhenBuilt.push_back(
        [&rLevel = a_rShop.m_rLevel, &rEnemies = m_rEnemies]
        {
            for (const std::string& rsFault : FindFightFaults(rLevel, rEnemies))
                std::fprintf(stderr, "%s\n", rsFault.c_str());
        });
}

CKGrpPoolSquad& ChaffFights::AddPool(CKHkQ4Enemy::Type a_eType, u32 a_ui32Count,
                                     std::initializer_list<u32> a_aui32Variants)
{
    constexpr f32 k_fTimeToGrab = 5.0f; // whoever is dizzy
    constexpr u32 k_ui32Guard = 2;      // a leap smashes it, and so does the third blow
    constexpr u32 k_ui32InBarrel = 4;   // hit points of who has hidden there
    CKProjectileAccessor* pHats =
        a_eType == CKHkQ4Enemy::k_Giant ? nullptr : NameProjectiles(m_rShop.m_rLevel, m_rShop.m_Shots.GetHats());
    std::vector<CKHkEnemyBase*> apEnemies;
    while (apEnemies.size() < a_ui32Count)
    {
        CKHkQ4Enemy& rEnemy = m_Chaff.Add(a_eType);
        rEnemy.m_pDeathLauncher = pHats;
        apEnemies.push_back(&rEnemy);
    }
    const bool bRich = a_eType != CKHkQ4Enemy::k_Rake && a_eType != CKHkQ4Enemy::k_Thrower;
    CKBonusData* pPockets =
        AddBonusData(m_rShop.m_rLevel, {{CKQ4GameManager::k_Coin, 2, 4, k_ThrownAround},
                                        {CKQ4GameManager::k_HealthPoint, bRich, 2, k_ThrownAround}});
    std::vector<CKQ4EnemyCpnt*> apTunings;
    for (const u32 variant : a_aui32Variants)
    {
        CKQ4EnemyCpnt& rTuning = *apTunings.emplace_back(&m_Chaff.AddTuning(a_eType, variant));
        rTuning.m_pBonus = pPockets;
        rTuning.m_fStunDuration = k_fTimeToGrab;
        if (a_eType == CKHkQ4Enemy::k_Barrel)
            rTuning.m_ui32HitPoints = k_ui32InBarrel;
        if (a_eType != CKHkQ4Enemy::k_Giant)
            rTuning.m_ui32GuardPoints = k_ui32Guard;
        if (a_eType == CKHkQ4Enemy::k_Thrower)
            LetThrow(m_rShop.m_rLevel, rTuning, m_rShop.m_Shots.GetTurnips());
    }
    return AddEnemyPool(m_rShop.m_rLevel, m_rEnemies, apEnemies, std::move(apTunings));
}

u8 ChaffFights::AddBatter(CKGrpPoolSquad& a_rRakes)
{
    constexpr f32 k_fSpeed = 9.0f, k_fRange = 13.0f; // it comes down between six and nine metres away
    const CKQ4EnemyCpnt& rOthers = *a_rRakes.m_apTuningComponents.front();
    CKQ4EnemyCpnt& rBatter = m_Chaff.AddTuning(CKHkQ4Enemy::k_Rake, 0);
    rBatter.m_aAttacks.resize(1); // he lunges at nobody
    LetThrow(m_rShop.m_rLevel, rBatter, m_rShop.m_Shots.GetTurnips());
    rBatter.m_aAttacks.back().m_fLaunchSpeed = k_fSpeed;
    rBatter.m_afAttackRanges[CKEnemyAttackEntry::k_ui8Throws] = k_fRange;
    rBatter.m_pBonus = rOthers.m_pBonus;
    rBatter.m_ui32HitPoints = rOthers.m_ui32HitPoints;
    a_rRakes.m_apTuningComponents.push_back(&rBatter);
    return static_cast<u8>(a_rRakes.m_apTuningComponents.size() - 1);
}

CKGrpFightZone& ChaffFights::AddFight(const FightPlan& a_rPlan)
{
    SampleLevel& rLevel = m_rShop.m_rLevel;
    if (!m_pViewer)
    {
        m_pViewer = rLevel.AddActor<CKHkShowViewer>();
        m_pViewer->m_pNode = rLevel.m_Scenery.AddNode(*rLevel.m_pSceneRoot, {});
        m_pViewer->m_bEnemiesGiveWay = m_Chaff.m_bGiveWay;
    }
    FightPlan plan = a_rPlan;
    plan.m_pViewer = m_pViewer;
    return ::AddFight(rLevel, m_rEnemies, static_cast<CKGrpHeroBase&>(*rLevel.m_pGameManager->m_pHeroGroup), plan);
}

CKHkShowMover& ChaffFights::AddNet(const Place& a_rWay, const CKVector2& a_vSize, CKQ4GameModule& a_rTask)
{
    constexpr u32 k_ui32Enabled = 1;
    constexpr f32 k_fTooHigh = 3.4f; // to jump over
    auto& rNet = *m_rShop.m_rLevel.AddActor<CKHkShowMover>();
    rNet.m_pNode = m_rShop.m_Stage.AddMovable(MakeNet(a_vSize), *m_rShop.m_rLevel.m_pSceneRoot,
                                              {a_rWay.ToWorld({0, a_vSize.y + 0.1f, 0}), a_rWay.m_fHeading});
    rNet.m_fHeight = 0.09f;
    rNet.m_fSeconds = 0.45f;
    Model barrier, placed;
    barrier.AddSolidBox({}, {a_vSize.x, k_fTooHigh, 0.4f});
    placed.Add(barrier, a_rWay);
    rNet.m_pBarrier = AddBarrier(m_rShop.m_rLevel, placed.m_aSolids.front());
    a_rTask.m_aChanges.push_back({&rNet, k_ui32Enabled, 1, 1});
    return rNet;
}

CKHkShowFightHelp& ChaffFights::AddHelp(const Words& a_raForWhomHeHolds, const Words& a_raAtFirst)
{
    auto& rHelp = *m_rShop.m_rLevel.AddActor<CKHkShowFightHelp>();
    rHelp.m_pPrompts =
        m_rShop.m_rWorld.AddTexts(m_rShop.m_rLevel, {{u"#$4# Grab the dizzy one!", u"#$4# Saisir l'étourdi !"},
                                                     a_raForWhomHeHolds,
                                                     {u"#$4# Throw him!", u"#$4# Le lancer !"},
                                                     {u"#$4# Throw him at the target!", u"#$4# Sur la cible !"},
                                                     {u"#$2#, then #$5#: at him!", u"#$2#, puis #$5# : sur lui !"}});
    if (!a_raAtFirst[0].empty())
        rHelp.m_pPrompts->m_apTexts.push_back(m_rShop.m_rWorld.AddText(a_raAtFirst));
    return rHelp;
}

CKHkShowFightLesson& ChaffFights::AddHelpWithWords()
{
    auto& rLesson = *m_rShop.m_rLevel.AddActor<CKHkShowFightLesson>();
    m_pLesson = &rLesson;
    rLesson.m_pPrompts = m_rShop.m_rWorld.AddTexts(
        m_rShop.m_rLevel, {{u"#$3# Strike!", u"#$3# Frapper !"},
                           {u"#$6# Spin against blows", u"#$6# Tourner pour parer"},
                           {u"Hold #$7# to aim a sheaf", u"Tenir #$7# : viser une gerbe"},
                           {u"#$14# #$16# #$15# #$17# Ring over them,\\nthen let go of #$7#!",
                            u"#$14# #$16# #$15# #$17# L'anneau sur eux,\\npuis lâcher #$7# !"}});
    // It comes after the lesson, and breaks into it.
    CKHkShowFightHelp& rHelp = AddHelp({u"#$5# Out with him!", u"#$5# Le jeter dehors !"});
    const auto addWords = [&](const Words& a_raWords) {
        return m_rShop.m_rLevel.m_Speech.Add({{{k_Orla, a_raWords}}}, {.m_ui32Flags = CKSekens::k_Once});
    };
    const auto add = [&](CKHkShowFightHelp::Help a_eWhen, const Words& a_raWords)
    { rHelp.m_apWords[a_eWhen] = addWords(a_raWords); };
    rHelp.m_pNotDizzyWords =
        addWords({u"Only those who see stars can be grabbed!\\nStrike one with #$3# until he does.",
                  u"On ne saisit que ceux qui voient des étoiles !\\nFrappes-en un avec #$3# jusque-là."});
    rHelp.m_pTooFarWords = addWords({u"Closer! Step right up to the one\\nwho sees stars, then press #$4#.",
                                     u"Plus près ! Va tout contre celui\\nqui voit des étoiles, puis #$4#."});
    add(CKHkShowFightHelp::k_Grab, {u"He sees stars! Grab him with #$4#,\\nthrow him out with #$5#, and he is beaten.",
                                    u"Il voit des étoiles ! Saisis-le avec #$4#,\\n"
                                    u"jette-le dehors avec #$5# : il est battu."});
    add(CKHkShowFightHelp::k_Lift, {u"With #$4# you lift him, and carry him\\nas long as there is honey in your pot.",
                                    u"Avec #$4#, tu le soulèves et tu le portes\\n"
                                    u"tant qu'il y a du miel dans ton pot."});
    add(CKHkShowFightHelp::k_Throw, {u"Throw him at the others!", u"Lance-le sur les autres !"});
    add(CKHkShowFightHelp::k_Leap, {u"He guards himself against blows!\\nJump, and down on him with #$5#.",
                                    u"Il se protège des coups !\\nSaute, et fonce sur lui avec #$5#."});
    return rLesson;
}

ScriptTrigger ChaffFights::TeachFrom(CKEventList& a_rBegins, CKGrpFightZone& a_rFight)
{
    Scripts scripts(m_rShop.m_rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    scripts.AddTrigger(rDomain).When(a_rFight.m_StopEvents).Send(*m_pLesson, k_MsgSwitchOff);
    return scripts.AddTrigger(rDomain).When(a_rBegins).Send(*m_pLesson, k_MsgSwitchOn);
}

void ChaffFights::AddMusic()
{
    CKMusicPlayList* pMusic = m_rShop.m_Sounds.AddLastingMusic(ComposeBrawl());
    pMusic->m_ui8Priority = 2; // before the evening's, which lasts as well
    PlayMusicWhile(m_rShop.m_rLevel, *pMusic, m_rEnemies, CKGrpQ4Enemy::k_IsAlert);
}

// One zone asks for it all the time. Another one ends it, and is gone before any other music is missed.
void PlayMusicWhile(SampleLevel& a_rLevel, CKMusicPlayList& a_rMusic, CKBaseObject& a_rObject, u32 a_ui32Value)
{
    constexpr f32 k_fEverywhere = 500.0f, k_fAMoment = 0.3f;
    Scripts scripts(a_rLevel);
    std::vector<CKDetectorMusic*>& rapZones = a_rLevel.GetService<CKSrvMusic>()->m_apDetectors;
    const auto addZone = [&]() -> CKDetectorMusic&
    {
        scripts.AddMusicZone({{}, k_fEverywhere}, a_rMusic);
        std::rotate(rapZones.begin(), rapZones.end() - 1, rapZones.end()); // the first one is heard
        rapZones.front()->m_ui32Flags &= ~(CKDetectorBase::k_Active | CKDetectorBase::k_ActiveAtStart);
        return *rapZones.front();
    };
    CKDetectorMusic &rPlays = addZone(), &rEnds = addZone();
    rEnds.m_ui32Mode = CKDetectorMusic::k_StopPriorityLevel;
    rEnds.m_ui32Number = a_rMusic.m_ui8Priority;
    CKTimeCounter& rMoment = scripts.AddTimer(k_fAMoment);
    CKTriggerDomain &rBefore = scripts.AddDomain(), &rMeanwhile = scripts.AddDomain();
    rMeanwhile.m_ui32Flags &= ~(CKTriggerDomain::k_Active | CKTriggerDomain::k_ActiveAtStart);
    scripts.AddTrigger(rBefore)
        .If(a_rObject, a_ui32Value)
        .Send(rPlays, CKDetectorBase::k_MsgSwitchOn)
        .Send(rMeanwhile, CKTriggerDomain::k_MsgActivate)
        .Send(rBefore, CKTriggerDomain::k_MsgDeactivate);
    scripts.AddTrigger(rMeanwhile)
        .If(a_rObject, a_ui32Value, false)
        .Send(rPlays, CKDetectorBase::k_MsgSwitchOff)
        .Send(rEnds, CKDetectorBase::k_MsgSwitchOn)
        .Send(rMoment, CKCounterBase::k_MsgRunReset)
        .Send(rBefore, CKTriggerDomain::k_MsgActivate)
        .Send(rMeanwhile, CKTriggerDomain::k_MsgDeactivate);
    scripts.AddTrigger(scripts.AddDomain())
        .WhenScripted(rMoment.m_EndEvents)
        .Send(rEnds, CKDetectorBase::k_MsgSwitchOff);
}
