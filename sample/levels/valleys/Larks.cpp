// The larks, which sing the evening in. A thief has caged them, and hung the cages all along the way.

#include "engine/CKLocTextAccessor.h"
#include "game/progress/CKQ4GameBirdCluster.h"
#include "game/progress/CKQ4GameBirdZone.h"
#include "render/CKAACylinder.h"
#include "render/CSGRootNode.h"
#include "sample/figures/HeroEffects.h"
#include "sample/levels/valleys/Talk.h"
#include "sample/levels/valleys/Valleys.h"
#include "sample/props/Birds.h"
#include "sample/props/Ledges.h"
#include "showcase/CKHkShowCage.h"
#include "showcase/CKHkShowLark.h"
#include "world/CKVolumeMask.h"

namespace
{
struct Spot
{
    f32 m_fAlong; // the road
    f32 m_fAside;
    u32 m_ui32Steps = 0; // to be climbed
};

// Saved games know them by their name, and each cage by its place among the others.
struct Zone
{
    const char* m_szName;
    std::vector<Spot> m_aSpots;
};

std::vector<Zone> GetZones()
{
    const Road& rRoad = GetRoad();
    const auto in = [&](Valley a_eValley, f32 a_fX) { return rRoad.FindAlong(a_eValley, a_fX); };
    const f32 lane = Lane().m_fMouth, avenue = rRoad.GetPass(k_Lakeside);
    return {{"village larks",
             {{lane - 4.2f, 3.3f},
              {in(k_Village, -5.0f), 5.5f},
              {in(k_Village, -25.0f), -4.6f, 1},
              {lane + Lane::k_fLength + 5.0f, 2.3f}}},
            {"field larks",
             {{in(k_Fields, -26.0f), -4.2f}, {in(k_Fields, -17.0f), -5.6f, 2}, {in(k_Fields, 24.0f), -4.0f}}},
            {"lakeside larks", {{in(k_Lakeside, -27.0f), 4.2f}, {in(k_Lakeside, 22.5f), -4.6f, 1}}},
            {"avenue larks", {{avenue - 15.0f, 2.3f}, {avenue, -2.3f}, {avenue + 15.0f, 2.3f}}}};
}

class Larks
{
public:
    explicit Larks(Workshop& a_rShop);

    void Add(CKQ4GameBirdZone& a_rZone, u32 a_ui32Number, const Spot& a_rSpot);

private:
    Place PutCrook(const Spot& a_rSpot);
    CKHkShowLark& AddLark(const CKVector3& a_vCage);
    CKBoundingVolumeBase& AddBody(CKHkShowCage& a_rCage);
    CKVector3 TakePerch(const CKVector3& a_vCage);

    Workshop& m_rShop;
    SampleLevel& m_rLevel = m_rShop.m_rLevel;
    CKExplosionFxData* const m_pBlow = AddBlow(m_rLevel, m_rShop.m_Sounds, {232, 184, 104, 255});
    CKLocTextAccessor* const m_pPrompt = m_rLevel.New<CKLocTextAccessor>();
    CKSekens* const m_pNews = AddLarkNews(m_rLevel.m_Speech);
};

Larks::Larks(Workshop& a_rShop) : m_rShop(a_rShop)
{
    m_pPrompt->m_apTexts = {a_rShop.m_rWorld.AddText({u"#$3# Free the lark", u"#$3# Lib\u00E9rer l'alouette"})}; // hit
}

// On a stack of boxes, if it has to be climbed; the lowest one lies before it.
Place Larks::PutCrook(const Spot& a_rSpot)
{
    constexpr f32 k_fStep = 1.1f, k_fWidth = 3.2f; // nobody jumps right over it
    Stage& rStage = m_rShop.m_Stage;
    Place foot = rStage.m_Land.Drop(GetRoad().Beside(a_rSpot.m_fAlong, a_rSpot.m_fAside));
    for (u32 i = 0; i < a_rSpot.m_ui32Steps; ++i)
        rStage.Put(MakeBlock({0, 0, k_fWidth * f32(i)}, {k_fWidth, k_fStep * f32(a_rSpot.m_ui32Steps - i), k_fWidth}, 0,
                             k_Boards),
                   foot);
    foot.m_vPoint += k_vUpwards * (k_fStep * f32(a_rSpot.m_ui32Steps));
    Model crook;
    crook.Add(MakeCageCrook(), foot);
    if (a_rSpot.m_ui32Steps > 0)
        crook.m_aSolids.clear(); // it stands on one
    rStage.Put(std::move(crook));
    return foot;
}

// The highest one that is near and hasn't been taken.
CKVector3 Larks::TakePerch(const CKVector3& a_vCage)
{
    constexpr f32 k_fNear = 11.0f;
    std::vector<CKVector3>& ravPerches = m_rShop.m_Stage.m_avPerches;
    const auto getWorth = [&](const CKVector3& a_v)
    { return IsWithinDistanceXZ(a_v, a_vCage, k_fNear) ? a_v.y : -1000.0f; };
    const auto best = std::ranges::max_element(ravPerches, {}, getWorth);
    const CKVector3 vPerch = *best;
    ravPerches.erase(best);
    return vPerch;
}

CKHkShowLark& Larks::AddLark(const CKVector3& a_vCage)
{
    constexpr f32 k_fSize = 0.7f;
    Model lark, wings;
    lark.Add(MakeLark(), Place{}.GetMatrix(k_fSize));
    wings.Add(MakeLarkWings(), Place{}.GetMatrix(k_fSize));
    auto& rLark = *m_rLevel.AddActor<CKHkShowLark>();
    rLark.m_pNode = m_rShop.m_Stage.AddMovable(std::move(lark), *m_rLevel.m_pSceneRoot, {a_vCage});
    rLark.m_pWings = m_rShop.m_Stage.AddMovable(std::move(wings), *rLark.m_pNode, {{0, 0.24f * k_fSize, 0}});
    rLark.m_pSounds = m_rShop.m_Sounds.AddLark();
    rLark.m_vPerch = TakePerch(a_vCage);
    return rLark;
}

CKBoundingVolumeBase& Larks::AddBody(CKHkShowCage& a_rCage)
{
    auto& rBody = *m_rLevel.New<CKAACylinder>();
    rBody.m_fRadius = rBody.m_fCylinderRadius = 0.55f;
    rBody.m_fHalfHeight = 0.6f;
    rBody.m_ui8VolumeKind = VolumeKind::k_Thing;
    rBody.m_pOwner = &a_rCage;
    rBody.SetPosition(k_vCageMiddle);
    a_rCage.m_pNode->AddChild(rBody);
    return rBody;
}

void Larks::Add(CKQ4GameBirdZone& a_rZone, u32 a_ui32Number, const Spot& a_rSpot)
{
    const Place foot = PutCrook(a_rSpot);
    const Place hook = {foot.ToWorld(k_vCageHook), foot.m_fHeading};
    auto& rCage = *m_rLevel.AddActor<CKHkShowCage>();
    rCage.m_pNode = m_rShop.m_Stage.AddMovable(MakeCage(), *m_rLevel.m_pSceneRoot, hook);
    rCage.m_pDoor = m_rShop.m_Stage.AddMovable(MakeCageDoor(), *rCage.m_pNode, {k_vCageHinge});
    rCage.m_pBody = &AddBody(rCage);
    rCage.m_vFloor = k_vCageFloor + k_vUpwards * 0.03f;
    rCage.m_pLark = &AddLark(hook.m_vPoint);
    rCage.m_pZone = &a_rZone;
    rCage.m_ui32Number = a_ui32Number;
    rCage.m_pBlowFx = m_pBlow;
    rCage.m_pPrompt = m_pPrompt;
    rCage.m_pNews = m_pNews;
}
} // namespace

void AddLarks(Workshop& a_rShop)
{
    World& rWorld = a_rShop.m_rWorld;
    SampleLevel& rLevel = a_rShop.m_rLevel;
    auto& rAll = *rWorld.NewGameData<CKQ4GameBirdCluster>("larks");
    rAll.m_pEndNoticeText = rWorld.AddText({u"They sing the evening in", u"Elles chantent le soir"});
    static_cast<CKQ4GameStructure&>(*rWorld.m_GameManager.m_pGameStructure).m_BirdClusters.push_back(&rAll);
    Larks larks(a_rShop);
    for (const Zone& rZone : GetZones())
    {
        auto& rBirds = *rWorld.NewGameData<CKQ4GameBirdZone>(rZone.m_szName);
        rBirds.m_pOwner = rLevel.m_pEntry;
        rBirds.m_ui32BirdTotal = u32(rZone.m_aSpots.size());
        rBirds.m_InitialBirdStates.assign(rZone.m_aSpots.size(), 1);
        rLevel.m_pEntry->m_BirdZones.push_back(&rBirds);
        rAll.m_Cages.push_back(&rBirds);
        for (u32 i = 0; i < rZone.m_aSpots.size(); ++i)
            larks.Add(rBirds, i, rZone.m_aSpots[i]);
    }
}
