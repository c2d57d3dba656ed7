#pragma once

// Caged larks, wherever a level wants them: their cages, pools, effects and sounds. And the compass that finds them,
// once the level has heroes.
//
//     LarkCages larks(shop);
//     larks.AddZone({"mill larks", &cluster, {larks.PutCrook(foot)}, larks.FlyRound({vOverTheCage}, mill, 9.0f), 1});

#include "authoring/BirdCages.h"
#include "sample/levels/Workshop.h"

class LarkCages
{
public:
    explicit LarkCages(Workshop& a_rShop);

    // What the game calls those that are free, and says once all of them are.
    CKQ4GameBirdCluster& AddCluster(const char* a_szName, const Words& a_raFreed, const Words& a_raEndNotice);
    CKHkQ4BirdZone& AddZone(const BirdZone& a_rZone); // its look fits the cages below

    // The place isn't dropped. Those of a zone are all of one kind.
    BirdCage PutCrook(const Place& a_rFoot, bool a_bOnSolid = false) const; // look 1, one lark
    BirdCage PutStack(const Place& a_rFoot, u32 a_ui32Larks, bool a_bOnSolid = false) const;

    // From there up around a landmark, which stands on its place, and away along its z until nobody sees them.
    static std::vector<CKVector3> FlyRound(std::vector<CKVector3> a_avFrom, const Place& a_rLandmark, f32 a_fRadius);

    CKGrpQ4BirdCage& m_rGroup;

private:
    void AddPools();
    void AddCages();
    void AddFreedBirds();
    void AddEffects();

    Workshop& m_rShop;
    SampleLevel& m_rLevel = m_rShop.m_rLevel;
};

void AddCompass(Workshop& a_rShop, CKGrpQ4BirdCage& a_rCages);
