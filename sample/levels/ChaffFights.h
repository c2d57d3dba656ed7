#pragma once

// The Chaff of a level: one group and one maker for all its fights, nets that bar a way, and music.
//
//     ChaffFights& rChaff = rShop.GetChaff();
//     rChaff.AddMusic();
//     CKGrpFightZone& rFight = rChaff.AddFight({.m_Place = place,
//                                               .m_aWho = {{.m_pPool = &rChaff.AddPool(CKHkQ4Enemy::k_Rake, 4)}},
//                                               .m_aEntrances = {behindRock, lane}});

#include "authoring/Fights.h"
#include "sample/figures/ChaffFigures.h"
#include "sample/levels/Workshop.h"

class CKHkShowFightHelp;
class CKHkShowFightLesson;
class CKHkShowMover;
class CKHkShowViewer;
class CKMusicPlayList;
class CKQ4GameModule;
class ScriptTrigger;

class ChaffFights
{
public:
    explicit ChaffFights(Workshop& a_rShop);

    // Each variant has its numbers, by its place in the list. They have pennies in their pockets, and some an apple.
    CKGrpPoolSquad& AddPool(CKHkQ4Enemy::Type a_eType, u32 a_ui32Count,
                            std::initializer_list<u32> a_aui32Variants = {0});
    // One of these rakes who bats turnips from afar, and is beaten like all others: throwers with baskets guard
    // themselves for as long as somebody hammers at them. His number among the pool's tunings.
    u8 AddBatter(CKGrpPoolSquad& a_rRakes);
    CKGrpFightZone& AddFight(const FightPlan& a_rPlan);

    // Drawn up over the way until a script lets it down with k_MsgSwitchOff; once the task is done, for good.
    CKHkShowMover& AddNet(const Place& a_rWay, const CKVector2& a_vSize, CKQ4GameModule& a_rTask);
    void AddMusic(); // wherever heroes are on guard
    // Each player is shown what helps him just now. Whoever holds somebody can lift him, or throw him out of the fight.
    CKHkShowFightHelp& AddHelp(const Words& a_raForWhomHeHolds, const Words& a_raAtFirst = {});
    // In the story, somebody says what that is good for, too. Answers a lesson for whoever has never fought. Until it
    // is switched on, it only tells what sheaves are for.
    CKHkShowFightLesson& AddHelpWithWords();
    // It goes on in this fight, from these events on; once there is one.
    ScriptTrigger TeachFrom(CKEventList& a_rBegins, CKGrpFightZone& a_rFight);

    Workshop& m_rShop;
    CKGrpQ4Enemy& m_rEnemies;
    ChaffMaker m_Chaff;

private:
    CKHkShowViewer* m_pViewer = nullptr; // of all fights
    CKHkShowFightLesson* m_pLesson = nullptr;
};

// Anywhere in the level, as long as a script could tell that this value of the object is true.
void PlayMusicWhile(SampleLevel& a_rLevel, CKMusicPlayList& a_rMusic, CKBaseObject& a_rObject, u32 a_ui32Value);
