// Whoever is knocked out on the hill begins again where he has last come by: before each fight, and where much lies
// behind him.

#include "authoring/Scripts.h"
#include "game/progress/CKQ4GameSpawnPoint.h"
#include "sample/levels/hill/Hill.h"
#include "sample/levels/hill/HillSignposts.h"
#include "sample/levels/valleys/Chapters.h"

void AddHillRestarts(Workshop& a_rShop)
{
    constexpr f32 k_fAhead = 1.5f, k_fHalfWidth = 0.5f * (Hill::k_fOuter - Hill::k_fInner), k_fHalfHeight = 5.0f;
    struct Restart
    {
        const char* m_szName;
        u32 m_ui32Start; // neither ever changes
        f32 m_fAlong;
        const Words& m_raTitle;
        CKVector2 m_vBeside = {}; // aside and ahead of there
    };
    const Words aHill = {u"The castle hill", u"La colline du château"};
    const Restart aRestarts[] = {
        {"hill camp", 5, 50.0f, aHill},
        {"hill store", 6, 126.0f, aHill},
        {k_szBeforeCourt, 7, 257.0f, k_aCastleCourt},
        {k_szBehindCastle, 9, 161.0f, k_aBehindCastle},
        {"hill chapel", 10, 213.0f, k_aBehindCastle},
        {"hill fire", 11, 68.0f, aHill, {-5.1f, 1.2f}}, // the barrels lie behind him
    };
    Scripts scripts(a_rShop.m_rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    for (const auto& [szName, start, along, raTitle, vBeside] : aRestarts)
    {
        const Place way = a_rShop.m_Stage.m_Land.Drop(GetHillWay(along));
        const CKVector3 vHalf = k_vUpwards * k_fHalfHeight;
        const CKBox across = MakeBoxBetween(way.At(-k_fHalfWidth, -k_fAhead).m_vPoint - vHalf,
                                            way.At(k_fHalfWidth, k_fAhead).m_vPoint + vHalf);
        scripts.AddTrigger(rDomain)
            .When(scripts.AddZone(across).m_EnteredEvents)
            .Send(a_rShop.AddStart(szName, start, raTitle, way.At(vBeside.x, vBeside.y)),
                  CKGameSpawnPoint::k_MakeCurrent);
    }
    constexpr f32 k_fBeforePlate = 4.5f;
    a_rShop.AddStart("hill ride", 8, k_aCastleCourt,
                     GetPlateToRide().At(0, k_fBeforePlate, 180.0f)); // and who comes back
}

// What bars the way up to there has been done.
void AddHillChapters(Workshop& a_rShop)
{
    const CKGameLevel& rHill = *a_rShop.m_rLevel.m_pEntry;
    std::vector<CKGameModule*> apDone;
    const auto addDone = [&](std::initializer_list<const char*> a_aszTasks)
    {
        for (const char* szTask : a_aszTasks)
            apDone.push_back(*std::ranges::find(rHill.m_Modules, szTask, &CKGameModule::m_sName));
    };
    const auto giveTo = [&](const char* a_szStart)
    {
        GiveProgressOfValleys(a_rShop.m_rWorld,
                              **std::ranges::find(rHill.m_SpawnPoints, a_szStart, &CKGameSpawnPoint::m_sName), apDone);
    };
    addDone({"castle hill cart", "castle hill gate", "castle hill camp", "castle hill loft", "castle hill pumpkin",
             "castle hill store"});
    giveTo(k_szBehindCastle);
    addDone({"castle hill bridge", "castle hill saw", "castle hill chapel"});
    giveTo(k_szBeforeCourt);
}
