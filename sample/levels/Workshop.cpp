#include "sample/levels/Workshop.h"

#include "authoring/Beacons.h"
#include "authoring/Cameras.h"
#include "authoring/Lights.h"
#include "authoring/Sculptor.h"
#include "camera/CKCameraFollow.h"
#include "camera/CKCameraSector.h"
#include "camera/CKSrvCamera.h"
#include "engine/CKLocTextAccessor.h"
#include "fx/screen/CKFilterFx.h"
#include "levelobjects/projectiles/CKProjectileTypeTargetLock.h"
#include "render/CSGRootNode.h"
#include "sample/figures/FigurePaint.h"
#include "sample/figures/HeroFigures.h"
#include "sample/levels/ChaffFights.h"
#include "sample/props/Particles.h"
#include "showcase/CKHkShowAvoided.h"
#include "showcase/CKHkShowLesson.h"
#include "showcase/CKHkShowTalker.h"

Workshop::Workshop(World& a_rWorld, SampleLevel& a_rLevel, Setting a_Setting)
    : m_rWorld(a_rWorld)
    , m_rLevel(a_rLevel)
    , m_Stage(a_rLevel, a_rWorld.m_eDetail, std::move(a_Setting))
    , m_Figures(a_rLevel)
    , m_Sounds(a_rWorld, a_rLevel)
    , m_Effects(a_rLevel)
    , m_Shots(m_Stage, m_Sounds)
{
    m_Effects.AddSun(m_Stage.m_Setting.m_Hour.m_vToSun);
}

Workshop::~Workshop() = default;

ChaffFights& Workshop::GetChaff()
{
    if (!m_pChaff)
        m_pChaff = std::make_unique<ChaffFights>(*this);
    return *m_pChaff;
}

CKCameraLens Workshop::MakeLens(f32 a_fFieldOfView) const
{
    return {.m_fFieldOfView = a_fFieldOfView,
            .m_fFarPlane = 750.0f,
            .m_Fog = {.m_Color = ToColour(m_Stage.m_Setting.m_Hour.m_Haze), .m_fDensity = 0.003f}};
}

static void AddLesson(World& a_rWorld, SampleLevel& a_rLevel)
{
    a_rLevel.AddActor<CKHkShowLesson>()->m_pPrompts =
        a_rWorld.AddTexts(a_rLevel, {{u"#$12# #$10# #$13# #$11# Run, Joss!", u"#$12# #$10# #$13# #$11# Cours, Joss !"},
                                     {u"#$2# Jump", u"#$2# Sauter"},
                                     {u"#$12# #$10# #$13# #$11# Run, Orla!", u"#$12# #$10# #$13# #$11# Cours, Orla !"},
                                     {u"#$2# Jump   #$8# Play Orla", u"#$2# Sauter   #$8# Jouer Orla"},
                                     {u"#$2# Jump   #$8# Play Joss", u"#$2# Sauter   #$8# Jouer Joss"},
                                     {u"#$2# Up   #$4# Let go", u"#$2# Monter   #$4# Lâcher"}});
}

void Workshop::AddHeroes(const Place& a_rStart)
{
    constexpr CKVector2 k_avPlaces[] = {{0, 0}, {-1.7f, 0}, {1.7f, 0}}; // nobody hides the leader from the camera
    HeroTeam team(m_rLevel);
    HeroFigures figures(m_rLevel, m_Sounds);
    auto& rEntry = static_cast<CKQ4GameSpawnPoint&>(*m_rLevel.m_pEntry->m_SpawnPoints.front());
    for (std::size_t i = 0; i < std::size(k_avPlaces); ++i)
    {
        const Place place = m_Stage.m_Land.Drop(a_rStart.At(k_avPlaces[i].x, k_avPlaces[i].y));
        const CKHkQ4Hero& rHero = figures.Add(team, place.m_vPoint, place.m_fHeading);
        rEntry.m_aStartBeacons[i] = AddBeacon(m_rLevel, place.m_vPoint, place.m_fHeading);
        rEntry.m_aStartRecords[i] = rHero.m_StartRecord;
        m_rLevel.AddActor<CKHkShowAvoided>()->m_pNode = rHero.m_pNode;
    }
    rEntry.m_Beacon = rEntry.m_aStartBeacons[0];
    team.m_rGroup.m_pPromptObject =
        m_rWorld.AddTexts(m_rLevel, {{u"Joss, wait for Orla!", u"Joss, attendez Orla !"},
                                     {u"Orla, wait for Joss!", u"Orla, attendez Joss !"},
                                     {u"Joss, catch up with Orla!", u"Joss, rejoignez Orla !"},
                                     {u"Orla, catch up with Joss!", u"Orla, rejoignez Joss !"},
                                     {u"Stay together!", u"Restez ensemble !"}});
    team.m_rGroup.m_pVolleyLauncher = &m_Shots.GetVolley();
    BeginWith(team.m_rGroup);
    AddLesson(m_rWorld, m_rLevel);
}

CKQ4GameSpawnPoint& Workshop::AddStart(const char* a_szName, u32 a_ui32Number, const Words& a_raTitle,
                                       const Place& a_rStart)
{
    constexpr f32 k_afAside[] = {0.0f, -1.7f, 1.7f};
    const Setting& rSetting = m_Stage.m_Setting;
    const i32 sector = rSetting.m_FindSector ? Stage::GetSectorNumber(rSetting.m_FindSector(a_rStart.m_vPoint)) : 0;
    CKQ4GameSpawnPoint& rStart = *m_rWorld.AddStart(m_rLevel, sector, a_szName, a_ui32Number);
    rStart.m_bMarkedStart = false;
    rStart.m_pTitle = m_rWorld.AddText(a_raTitle);
    rStart.m_aStartRecords =
        static_cast<const CKQ4GameSpawnPoint&>(*m_rLevel.m_pEntry->m_SpawnPoints.front()).m_aStartRecords;
    for (std::size_t i = 0; i < std::size(k_afAside); ++i)
        rStart.m_aStartBeacons[i] =
            AddBeacon(m_rLevel, m_Stage.m_Land.Drop(a_rStart.At(k_afAside[i], 0)).m_vPoint, a_rStart.m_fHeading);
    rStart.m_Beacon = rStart.m_aStartBeacons[0];
    return rStart;
}

void Workshop::BeginWith(CKGrpHeroBase& a_rTeam)
{
    CKQ4GameManager& rGame = *m_rLevel.m_pGameManager;
    rGame.m_pHeroGroup = &a_rTeam;
    rGame.m_KnockOut.m_apEntryFxData[0] = m_Effects.AddFilter({24, 16, 32, 255}, rGame.m_KnockOut.m_fEntryDuration);
    rGame.m_KnockOut.m_pEntryPlayList = m_Sounds.AddKnockOut();
    AddCameras();
}

void Workshop::AddEntrants(const Place& a_rStart)
{
    HeroTeam team(m_rLevel, true);
    HeroFigures figures(m_rLevel, m_Sounds);
    for (u32 i = 0; i < team.m_rGroup.GetHeroSlotCount(); ++i)
        figures.Add(team, m_Stage.m_Land.Drop(a_rStart.m_vPoint), a_rStart.m_fHeading);
    constexpr f32 k_afAside[] = {1.2f, -1.2f, 0.0f};
    std::array<CKBeaconRef, std::size(k_afAside)> aBeacons;
    for (std::size_t i = 0; i < aBeacons.size(); ++i)
        aBeacons[i] =
            AddBeacon(m_rLevel, m_Stage.m_Land.Drop(a_rStart.At(k_afAside[i], 0)).m_vPoint, a_rStart.m_fHeading);
    for (CKGameSpawnPoint* pPlace : m_rLevel.m_pEntry->m_SpawnPoints)
    {
        auto& rPlace = static_cast<CKQ4GameSpawnPoint&>(*pPlace);
        rPlace.m_Beacon = aBeacons[0];
        rPlace.m_aStartBeacons = aBeacons;
        rPlace.m_aStartRecords[1].m_bHoldsPosition = true;
        rPlace.m_aStartRecords[2].m_bSuspended = true;
    }
    team.m_rGroup.m_pPromptObject = m_rWorld.AddText({u"Stay together!", u"Restez ensemble !"}); // to who is held back
    BeginWith(team.m_rGroup);
}

void Workshop::AddCameras()
{
    struct Set
    {
        CKSrvCamera::Set m_eSet;
        f32 m_fDistance;
        f32 m_fHeight;
        f32 m_fFieldOfView;
    };
    constexpr Set k_aSets[] = {
        {CKSrvCamera::k_CalmSet, 6.0f, 2.5f, 66.0f},      {CKSrvCamera::k_AlertSet, 6.4f, 3.3f, 66.0f},
        {CKSrvCamera::k_LargeHeroSet, 6.4f, 2.8f, 66.0f}, {CKSrvCamera::k_TwoPlayerAlertSet, 6.8f, 3.6f, 66.0f},
        {CKSrvCamera::k_TwisterSet, 9.0f, 5.0f, 68.0f},
    };
    std::vector<CKCameraTrackBase*>& rapCameras = m_rLevel.GetService<CKSrvCamera>()->m_apCameras;
    rapCameras.resize(CKSrvCamera::k_SetCount);
    for (const Set& rSet : k_aSets)
    {
        auto* pCamera = m_rLevel.New<CKCameraFollow>();
        pCamera->m_fDistance = rSet.m_fDistance;
        pCamera->m_fHeight = rSet.m_fHeight;
        pCamera->m_fLookHeight = 2.2f; // over his head, so that the picture has a sky
        pCamera->m_fBlendTime = 2.0f;
        if (rSet.m_eSet == CKSrvCamera::k_AlertSet || rSet.m_eSet == CKSrvCamera::k_TwoPlayerAlertSet)
            pCamera->m_ui32Flags = CKCameraTrackBase::k_Steady; // fighters run hither and thither
        pCamera->m_Lens = MakeLens(rSet.m_fFieldOfView);
        rapCameras[rSet.m_eSet] = pCamera;
    }
}

CKCameraSector& Workshop::AddFixedView(const CKVector3& a_vEye, const CKVector3& a_vSpot, f32 a_fRadius)
{
    CKBox box;
    SetBoxFromCentre(box, m_Stage.m_Land.Drop(a_vSpot), {a_fRadius, 5.0f, a_fRadius});
    CKCameraSector& rSector = *AddFixedCamera(m_rLevel, a_vEye, box.minimum, box.maximum, 2.0f);
    rSector.m_apCameras.front()->m_Lens = MakeLens();
    return rSector;
}

CKHkShowTalker* Workshop::AddTalker(CAnimatedNode& a_rFigure, const Person& a_rWho)
{
    constexpr CKVector3 k_vMouth = {0, 0.085f, 0.17f}; // from the neck
    Scenery& rScenery = m_rLevel.m_Scenery;
    auto* pHead = rScenery.New<CNode>();
    a_rFigure.AttachToBone(figure::k_Head, *pHead);
    Sculptor mouth;
    mouth.AddEgg({70, 20, 24, 255}, {}, {0.045f, 0.04f, 0.02f});
    auto* pTalker = m_rLevel.AddActor<CKHkShowTalker>();
    pTalker->m_pNode = rScenery.AddNode(*pHead, k_vMouth);
    rScenery.AddGeometry(*pTalker->m_pNode, mouth.GetMesh());
    figure::LetGiveWay(rScenery, *pTalker->m_pNode);
    pTalker->m_pSpeaker = m_rLevel.m_Speech.GetSpeaker(a_rWho);
    return pTalker;
}

void Workshop::Finish()
{
    for (const CKVector3& vChimney : m_Stage.m_avChimneys)
        AddChimneySmoke(m_rLevel, m_Stage.GetRoot(vChimney + k_vUpwards * k_fSmokeHeight), vChimney);
    m_Stage.Build();
    for (const auto& rBuilt : m_aWhenBuilt)
        rBuilt();
    AddLights();
}

// Whoever moves is lit like the things that don't.
void Workshop::AddLights()
{
    const Hour& rHour = m_Stage.m_Setting.m_Hour;
    ShineOnAll(m_rLevel, *m_rLevel.m_pSceneRoot);
    AddDaylight(m_rLevel, *m_rLevel.m_pSceneRoot, rHour.m_vToSun, ToColour(rHour.m_Sky), ToColour(rHour.m_Sun * 0.8f));
}
