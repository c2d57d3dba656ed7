// The sports contests, each with all that it can know, and two heroes who take part.

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "authoring/HeroTeam.h"
#include "camera/CKCamera.h"
#include "contests/CKHkChar.h"
#include "contests/CKHkVarnithGameArena.h"
#include "contests/CKHkVarnithGameChar.h"
#include "contests/CKHkVarnithGameFrog.h"
#include "contests/CKHkVarnithGameHammer.h"
#include "contests/CKHkVarnithGameJavelin.h"
#include "contests/CKHkVarnithGameJump.h"
#include "contests/CKHkVarnithGameMusicalFight.h"
#include "contests/CKHkVarnithGameRace.h"
#include "contests/CKHkVarnithGameRope.h"
#include "fuzz/SeedLevel.h"
#include "fuzz/SeedLinks.h"
#include "fx/effects/CKExplosionFx.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/signs/CKInputIconFx.h"
#include "mechanisms/CKGrpMecaBase.h"
#include "mechanisms/CKHkCrumblyZone.h"
#include "mechanisms/CKHkEnemyTarget.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/CKOBB.h"
#include "render/CSGHotSpot.h"
#include "script/speech/CKSekensLauncherCpnt.h"

namespace
{
class ContestSeeds : public SeedLevel
{
public:
    using SeedLevel::SeedLevel;

    template <class Contest>
    Contest& AddContest();
    template <class Contest>
    void AddAlone()
    {
        AddContest<Contest>();
    }
    void AddRide();
    void AddFrogs();
    void AddArena();
    void AddTune();
};
const SeedScene s_aScenes[] = {
    {"long jump", &ContestSeeds::AddAlone<CKHkVarnithGameJump>},
    {"race", &ContestSeeds::AddAlone<CKHkVarnithGameRace>},
    {"tug", &ContestSeeds::AddAlone<CKHkVarnithGameRope>},
    {"hammer", &ContestSeeds::AddAlone<CKHkVarnithGameHammer>},
    {"javelin", &ContestSeeds::AddAlone<CKHkVarnithGameJavelin>},
    {"ride", &ContestSeeds::AddRide},
    {"frogs", &ContestSeeds::AddFrogs},
    {"arena", &ContestSeeds::AddArena},
    {"tune", &ContestSeeds::AddTune},
};

template <class Contest>
Contest& ContestSeeds::AddContest()
{
    HeroTeam team(m_rLevel);
    m_rLevel.m_pGameManager->m_pHeroGroup = &team.m_rGroup;
    for (u32 i = 0; i < 2; ++i)
        team.AddHero(*AddNode());
    auto& rContest = *m_rLevel.New<Contest>();
    auto* pClips = m_rLevel.New<CAnimationDictionary>();
    pClips->m_aui32References = {0xFFFFFFFF};
    auto* pSounds = m_rLevel.New<CKSoundList>();
    pSounds->m_apSounds = {m_rLevel.New<CKSound>()};
    LinkToEachOther({&rContest}, {pClips, pSounds, AddNode(), AddSkinnedNode<CAnimatedNode>(),
                                  AddNode<CParticlesNodeFx>(), m_rLevel.New<CKCamera>(),
                                  m_rLevel.New<CKInputIconFxData>(), m_rLevel.New<CKSekensLauncherCpnt>()});
    m_rLevel.m_pMecas->AddMember(&rContest);
    m_rLevel.m_pGameManager->m_Contests.m_apEvents.fill(&rContest);
    return rContest;
}

// Two carts, a piece of track, and what lies on it.
void ContestSeeds::AddRide()
{
    auto& rRace = AddContest<CKHkVarnithGameChar>();
    auto* pClips = m_rLevel.New<CAnimationDictionary>();
    pClips->m_aui32References = {0xFFFFFFFF};
    for (CKHkChar*& rpChariot : rRace.m_apChariots)
        rpChariot = m_rLevel.AddMeca<CKHkChar>();
    for (const u32 player : {0, 1})
    {
        CKHkChar& rChariot = *rRace.m_apChariots[player];
        LinkToEachOther({&rChariot}, {pClips, AddNode(), AddSkinnedNode<CAnimatedNode>(), m_rLevel.New<CSGHotSpot>()});
        rChariot.m_pRace = &rRace;
        rChariot.m_pRival = rRace.m_apChariots[1 - player];
        rChariot.m_ui8Player = u8(player);
    }
    for (CKHkVarnithGameChar::Slot& rSlot : rRace.m_aSlots)
        rSlot = {{AddNode()}, {nullptr}};
    rRace.m_aui32Sequence.assign(20, 0);
    for (const u16 use : {1, 2})
    {
        auto& rObject = *m_rLevel.AddMeca<CKHkCrumblyZone>();
        rObject.m_pNode = rObject.m_pIntactNode = AddNode();
        rObject.m_ui16RaceUse = use;
        rRace.m_apObjects.push_back(&rObject);
    }
}

void ContestSeeds::AddArena()
{
    CKArenaPillar& rPillar = AddContest<CKHkVarnithGameArena>().m_Pillar;
    rPillar.m_pTarget = m_rLevel.AddMeca<CKHkEnemyTarget>();
    rPillar.m_pTarget->m_pNode = AddNode();
    rPillar.m_pShaft = AddNode();
}

void ContestSeeds::AddTune()
{
    auto& rGame = AddContest<CKHkVarnithGameMusicalFight>();
    for (CKHkQ4SoundActivator*& rpOrgan : rGame.m_apOrgans)
    {
        rpOrgan = m_rLevel.AddMeca<CKHkQ4SoundActivator>();
        rpOrgan->m_pNode = AddNode();
        rpOrgan->m_aMelodies = {{{1, 16}, {0.2f, 0.2f}}};
    }
}

void ContestSeeds::AddFrogs()
{
    auto& rGame = AddContest<CKHkVarnithGameFrog>();
    rGame.m_apFrogs = {m_rLevel.New<CKHkFrogBall>()};
    rGame.m_apBombs = {m_rLevel.New<CKHkCrapombeBall>()};
    for (CKHkHeroBall* pBall : std::initializer_list<CKHkHeroBall*>{rGame.m_apFrogs[0], rGame.m_apBombs[0]})
    {
        pBall->m_pNode = AddNode();
        m_rLevel.m_pMecas->AddMember(pBall);
    }
    rGame.m_SplashZone.m_pBox = m_rLevel.New<CKOBB>();
    rGame.m_pExplosionFx = m_rLevel.New<CKExplosionFxData>();
}
} // namespace
