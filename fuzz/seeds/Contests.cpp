// The sports contests, each with all that it can know, and two heroes who take part.

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "authoring/HeroTeam.h"
#include "camera/CKCamera.h"
#include "contests/CKHkVarnithGameHammer.h"
#include "contests/CKHkVarnithGameJavelin.h"
#include "contests/CKHkVarnithGameJump.h"
#include "contests/CKHkVarnithGameRace.h"
#include "contests/CKHkVarnithGameRope.h"
#include "fuzz/SeedLevel.h"
#include "fuzz/SeedLinks.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/signs/CKInputIconFx.h"
#include "mechanisms/CKGrpMecaBase.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "script/speech/CKSekensLauncherCpnt.h"

namespace
{
class ContestSeeds : public SeedLevel
{
public:
    using SeedLevel::SeedLevel;

    template <class Contest>
    void AddContest();
};
const SeedScene s_aScenes[] = {
    {"long jump", &ContestSeeds::AddContest<CKHkVarnithGameJump>},
    {"race", &ContestSeeds::AddContest<CKHkVarnithGameRace>},
    {"tug", &ContestSeeds::AddContest<CKHkVarnithGameRope>},
    {"hammer", &ContestSeeds::AddContest<CKHkVarnithGameHammer>},
    {"javelin", &ContestSeeds::AddContest<CKHkVarnithGameJavelin>},
};

template <class Contest>
void ContestSeeds::AddContest()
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
}
} // namespace
