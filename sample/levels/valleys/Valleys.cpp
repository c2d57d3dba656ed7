// Three valleys on a late afternoon. Each is a sector, and the sectors change in the passes.

#include "sample/levels/valleys/Valleys.h"

#include "authoring/stage/Lake.h"
#include "sample/levels/Bonuses.h"
#include "sample/levels/Levels.h"
#include "sample/levels/hill/HillSignposts.h"
#include "sample/levels/valleys/Chapters.h"
#include "sample/levels/valleys/Mill.h"
#include "sample/levels/valleys/StageWagon.h"
#include "sample/levels/valleys/Story.h"
#include "sample/props/Layout.h"

namespace
{
// Behind either pass, and the whole floor for whoever doesn't come by the road.
std::vector<CKSphere> GetAirlocks(Valley a_eValley)
{
    // How far along the road from a pass, and how large. The second one catches an eye that has swung wide of the
    // first.
    constexpr std::pair<f32, f32> k_aAirlocks[] = {{8.0f, 5.0f}, {17.0f, 8.0f}};
    const Road& rRoad = GetRoad();
    const f32 entry = rRoad.GetPass(Valley((a_eValley + k_ValleyCount - 1) % k_ValleyCount));
    std::vector<CKSphere> aPlaces = {{GetValley(a_eValley).m_vPoint, 23.0f}};
    for (const auto& [distance, radius] : k_aAirlocks)
        for (f32 along : {entry + distance, rRoad.GetPass(a_eValley) - distance})
            aPlaces.push_back({rRoad.At(along).m_vPoint, radius});
    return aPlaces;
}

// Along the road and around the valleys: wherever an eye may be.
std::vector<CKVector3> FindLookouts(const Land& a_rLand)
{
    constexpr f32 k_fEyeHeight = 3.8f;
    std::vector<CKVector3> avEyes;
    const auto add = [&](const Place& a_rPlace)
    { avEyes.push_back(a_rLand.Drop(a_rPlace.m_vPoint) + k_vUpwards * k_fEyeHeight); };
    for (f32 along = 0.0f; along < GetRoad().GetLength(); along += 3.5f)
        add(GetRoad().Beside(along, 1.0f));
    for (u32 i = 0; i < k_ValleyCount; ++i)
        for (f32 turn = 0.0f; turn < 360.0f; turn += 30.0f)
            add(GetValley(Valley(i)).Around(turn, 26.0f));
    for (f32 turn = 0.0f; turn < 360.0f; turn += 60.0f)
        add(GetMillYard().Around(turn, 9.0f));
    for (f32 x : {-6.0f, 0.0f, 6.0f, 12.0f})
        for (f32 z : {-8.0f, 7.0f})
        {
            add(GetMill().At(x, z));
            avEyes.back().y += k_fMillGallery;
        }
    for (const CKVector3& v : {CKVector3{1.2f, 12.0f, 18.0f}, {1.2f, 12.0f, 27.0f}, {7.6f, 15.3f, 19.0f}}) // its roofs'
        avEyes.push_back(a_rLand.Drop(GetMill()).ToWorld(v));
    for (f32 z = 4.0f; z < Gully::k_fEnd; z += 5.0f)
        add(Gully::GetPlace().At(0, z));
    avEyes.back().y += 3.0f; // on the rock at its end
    return avEyes;
}

// In a pass, any valley may be away.
bool IsInPass(const CKVector3& a_vEye)
{
    constexpr f32 k_fLoadedFromPass = 7.0f; // by then the eye has been in an airlock for about a second
    const Road& rRoad = GetRoad();
    bool bInPass = false;
    for (u32 i = 0; i < k_ValleyCount; ++i)
        bInPass |= IsWithinDistanceXZ(a_vEye, rRoad.At(rRoad.GetPass(Valley(i))).m_vPoint, k_fLoadedFromPass);
    return bInPass;
}

Setting MakeSetting()
{
    Setting setting = {Land(GetLieOfValleys)};
    setting.m_FindSector = FindValley;
    for (u32 i = 0; i < k_ValleyCount; ++i)
        setting.m_aSectors.push_back({GetAirlocks(Valley(i)), {}});
    for (const CKVector3& vEye : FindLookouts(setting.m_Land))
        for (u32 i = 0; i < k_ValleyCount; ++i)
            if (FindValley(vEye) != i || IsInPass(vEye))
                setting.m_aSectors[i].m_avLookouts.push_back(vEye);
    return setting;
}
} // namespace

void PutRoadFence(Stage& a_rStage, f32 a_fFrom, f32 a_fTo, f32 a_fAside)
{
    std::vector<CKVector3> avCorners;
    for (f32 along = a_fFrom; along <= a_fTo; along += 2.1f)
        avCorners.push_back(GetRoad().Beside(along, a_fAside).m_vPoint);
    PutFence(a_rStage, avCorners);
}

void PutPennyTrail(Stage& a_rStage, f32 a_fFrom, f32 a_fTo, f32 a_fGap)
{
    std::vector<CKVector3> avPlaces;
    for (f32 along = a_fFrom; along < a_fTo; along += a_fGap)
        avPlaces.push_back(a_rStage.m_Land.Drop(GetRoad().At(along)).m_vPoint);
    PutBonuses(a_rStage, CKQ4GameManager::k_Coin, avPlaces);
}

void FillValleys(World& a_rWorld, SampleLevel& a_rLevel)
{
    Workshop shop(a_rWorld, a_rLevel, MakeSetting());
    a_rWorld.AddStart(a_rLevel, Stage::GetSectorNumber(k_Village), "village")->m_pTitle =
        a_rWorld.AddText({u"The village", u"Le village"});
    AddStoryTasks(a_rWorld, a_rLevel);
    for (auto pAdd : {AddVillage, AddFields, AddLakeside, AddTrialsDesk, AddHammerHead, AddMillYard, AddHammerShaft,
                      AddHammerRibbon, AddTour, AddSavePlaces})
        pAdd(shop);
    OpenTrialsDesk(shop);
    AddSignpostToHill(shop);
    for (auto pAdd : {AddLarks, AddWilds, AddLaneGate, AddGranaryGate, AddStepsToShaft, AddOpening, AddBrawl,
                      AddGorgeFight, AddEveningBell, AddStageWagon, AddHints, AddWays})
        pAdd(shop);
    AddBonuses(shop);
    AddChapters(a_rWorld, shop);
    AddFeast(shop);
    GiveProgressOfValleys(a_rWorld, *a_rLevel.m_pEntry->m_SpawnPoints.back()); // of the feast
    shop.Finish();
    KeepOutOfWagon(shop);
    KeepVillagersOffTheRoad(shop);
    JoinGullyPaths(shop);
    AddLake(a_rLevel, shop.m_Stage.m_Land, GetValley(k_Lakeside), shop.m_Stage.m_Setting.m_Hour.m_vToSun);
    constexpr f32 k_fEarshot = 36.0f;
    shop.m_Sounds.AddMusic(ComposeJig(), {GetValley(k_Village).m_vPoint, k_fEarshot});
    shop.m_Sounds.AddMusic(ComposeWaltz(), {GetValley(k_Lakeside).m_vPoint, k_fEarshot});
}
