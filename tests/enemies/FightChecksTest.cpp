#include "tests/enemies/FightBox.h"

namespace
{
struct Case
{
    const char* m_szFault; // part of the only new complaint; null: there is none
    void (*m_pSpoil)(CKGrpFightZone& a_rZone, CKGrpPoolSquad& a_rPool);
};

TEST(FightChecks, TellWhatWouldGoWrong)
{
    FightBox box;
    std::size_t known = 0;
    for (const Case& rCase :
         std::initializer_list<Case>{
             {nullptr, [](CKGrpFightZone&, CKGrpPoolSquad&) {}},
             {"wait in the pool",
              [](CKGrpFightZone&, CKGrpPoolSquad&a_rPool) { a_rPool.RemoveMember(a_rPool.m_pFirstMember); }},
             {"no numbers", [](CKGrpFightZone&a_rZone, CKGrpPoolSquad&) { a_rZone.m_aTypes[0].m_ui8TuningIndex = 1; }},
             {"no end", [](CKGrpFightZone&a_rZone, CKGrpPoolSquad&) { a_rZone.m_aTypes[0].m_i16Max = -1; }},
             {"too far", [](CKGrpFightZone&, CKGrpPoolSquad&a_rPool)
              { a_rPool.m_apTuningComponents[0]->m_afAttackRanges[0] = 1.0f; }},
             {"gets on from",
              [](CKGrpFightZone&a_rZone, CKGrpPoolSquad&) { a_rZone.m_aSpawnPoints[0].m_vPosition.y = 9.0f; }},
             {"eyes", [](CKGrpFightZone&a_rZone, CKGrpPoolSquad&) { a_rZone.m_aSpawnPoints.resize(1); }},
             {nullptr, [](CKGrpFightZone&a_rZone, CKGrpPoolSquad&) { a_rZone.m_bAutoArm = true; }},
             {"together", [](CKGrpFightZone&a_rZone, CKGrpPoolSquad&) { a_rZone.m_bAutoArm = true; }},
         })
    {
        CKGrpPoolSquad& rPool = box.AddPool(4);
        rPool.m_apTuningComponents[0]->m_aAttacks.emplace_back();
        FightPlan plan{.m_fRadius = 15.0f,
                       .m_aWho = {{.m_pPool = &rPool}},
                       .m_eWhen = FightPlan::When::Called,
                       .m_eKind = CKQ4FightZoneCpnt::k_CountZone};
        for (const f32 turn : {45.0f, 135.0f, 225.0f, 315.0f})
            plan.m_aEntrances.push_back(Place().Around(turn, 13.0f));
        rCase.m_pSpoil(box.AddFight(plan), rPool);

        const std::vector<std::string> asFaults = FindFightFaults(box.m_Draft, box.m_rEnemies);
        const char* szFault = rCase.m_szFault ? rCase.m_szFault : "none";
        EXPECT_EQ(asFaults.size(), known + (rCase.m_szFault ? 1 : 0)) << szFault;
        const std::string sLast = asFaults.size() > known ? asFaults.back() : "none";
        EXPECT_NE(sLast.find(szFault), std::string::npos) << sLast;
        known = asFaults.size();
    }
}
} // namespace
