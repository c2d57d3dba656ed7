#pragma once

// A yard with caged birds, three heroes and a compass. Another yard beside it comes and goes.

#include "authoring/BirdCages.h"
#include "authoring/GroundMap.h"
#include "authoring/HeroTeam.h"
#include "authoring/PathMap.h"
#include "camera/CKSrvCamera.h"
#include "core/CKClock.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "engine/CKCoreManager.h"
#include "engine/CKGameLoop.h"
#include "engine/CKLevel.h"
#include "engine/CKLoadingManager.h"
#include "engine/CKSector.h"
#include "game/progress/CKQ4Player.h"
#include "hero/CKGrpQ4Hero.h"
#include "levelobjects/collectibles/CKGrpQ4BirdCage.h"
#include "levelobjects/collectibles/CKHkQ4Bird.h"
#include "levelobjects/collectibles/CKHkQ4BirdCage.h"
#include "levelobjects/collectibles/CKHkQ4BirdZone.h"
#include "levelobjects/collectibles/CKHkQ4Compass.h"
#include "mechanisms/CKGrpMecaBase.h"
#include "render/CAnimatedNode.h"
#include "render/CKBoundingSphere.h"
#include "render/CSGRootNode.h"
#include "tests/levelobjects/Fist.h"
#include "tests/support/EngineBox.h"
#include "tests/support/WrittenWorld.h"
#include "world/CKMeshKluster.h"
#include "world/CKSrvBeacon.h"
#include "world/CKSrvCollision.h"
#include "world/CKSrvPathFinding.h"
#include "world/CKVolumeMask.h"

class CageYard
{
public:
    static constexpr u32 k_ui32Yard = 1, k_ui32NextYard = 2; // sectors
    static constexpr u32 k_ui32Cages = 5, k_ui32Pieces = 12;

    // Each list of cages is a zone. The first one has a name.
    explicit CageYard(const std::vector<std::vector<BirdCage>>& a_raaZones)
    {
        World world(m_Data.m_Path);
        SampleLevel& rLevel = world.AddLevel(1, "yard");
        for (u32 i = 0; i < 2; ++i)
            rLevel.AddAirlock(*rLevel.NewSector(), {{-90, 90, -90}, {-95, 85, -95}}); // nobody ever gets there
        world.AddStart(rLevel, k_ui32Yard, "yard");
        AddHeroes(rLevel);
        CKGrpQ4BirdCage& rGroup = AddGroup(rLevel);
        CKQ4GameBirdCluster& rBirds = AddBirdCluster(world, rLevel, rGroup, "birds");
        for (const std::vector<BirdCage>& raCages : a_raaZones)
        {
            const bool bKept = &raCages == a_raaZones.data();
            AddBirdZone(world, rLevel, rGroup,
                        {bKept ? "yard birds" : nullptr, bKept ? &rBirds : nullptr, raCages, {{0, 3, 0}, {0, 6, 30}}});
        }
        auto& rCompass = *rLevel.AddMeca<CKHkQ4Compass>();
        rCompass.m_pNode = AddNode(rLevel);
        rCompass.m_pBirdGroup = &rGroup;
        rCompass.m_fHeadingJitter = 0.0f;
        EXPECT_TRUE(world.Write());
        Begin();
    }

    void Begin()
    {
        m_Engine.Restart(CKFullClassId(0));
        StartWrittenWorld(m_Data.m_Path);
        Play(0.5);
    }
    void Play(f64 a_fSeconds, f64 a_fFrame = EngineBox::k_fFrameTime)
    {
        for (f64 left = a_fSeconds; left > a_fFrame * 0.5; left -= Pages().m_pClock->GetTimer().FrameTime())
            m_Engine.StepFrame(a_fFrame); // at high rates the engine waits
    }
    void GoTo(u32 a_ui32Sector)
    {
        Pages().m_pLevel->RequestSector(i32(a_ui32Sector), true);
        m_Engine.StepFrame();
    }

    static CKQ4GameManager& Game() { return *CKQ4GameManager::Get(); }
    static CKHeroAccess& Hero(u32 a_ui32Slot) { return *Game().GetHeroGroup()->GetHero(a_ui32Slot); }
    template <class T>
    static T& Get(std::size_t a_Index = 0)
    {
        return static_cast<T&>(
            *Pages().m_pLoadingManager->GetObjectsOfFile(T::k_FullClassId, CKLevelFile::Level)[a_Index]);
    }
    static CKGrpQ4BirdCage& Cages() { return Get<CKGrpQ4BirdCage>(); }

    void Strike(const CKVector3& a_vPoint, f64 a_fFrame = EngineBox::k_fFrameTime)
    {
        constexpr f64 k_fBlow = 0.35;
        const Fist fist(Hero(0), a_vPoint);
        Play(k_fBlow, a_fFrame);
    }

    const TempFolder m_Data{"CageYard"};
    EngineBox m_Engine{0};

private:
    static CNode* AddNode(SampleLevel& a_rLevel) { return a_rLevel.m_Scenery.AddNode(*a_rLevel.m_pSceneRoot, {}); }
    static void AddHeroes(SampleLevel& a_rLevel)
    {
        auto* pGround = a_rLevel.NewGround(*a_rLevel.m_pLevel->GetSector(0));
        GroundMap(60, 60, 1.0f, {-30, 0, -30}).Build(*pGround);
        PathMap(a_rLevel).AddArea({-30, 0, -30}, {30, 4, 30});
        HeroTeam team(a_rLevel);
        for (u32 i = 0; i < 3; ++i)
        {
            CNode* pModel = AddNode(a_rLevel);
            pModel->SetPosition({f32(i) * 2.0f, 0, -6});
            team.AddHero(*pModel);
        }
        a_rLevel.m_pGameManager->m_pHeroGroup = &team.m_rGroup;
    }
    static CKGrpQ4BirdCage& AddGroup(SampleLevel& a_rLevel)
    {
        auto& rGroup = *a_rLevel.NewGroup<CKGrpQ4BirdCage>(a_rLevel.m_pMecas);
        rGroup.m_MemberPool.m_pReference = &rGroup;
        rGroup.m_bDistanceLimited = rGroup.m_bNearestFirst = true;
        ShapeBuilder wicker;
        wicker.AddBlock({-0.3f, 0, -0.3f}, {0.3f, 0.5f, 0.3f}, 1.0f);
        for (u32 i = 0; i < k_ui32Pieces; ++i)
        {
            CNode* pPiece = rGroup.m_aPieces[0].m_apItems.emplace_back(AddNode(a_rLevel));
            a_rLevel.m_Scenery.AddGeometry(*pPiece, wicker);
            auto* pVolume = a_rLevel.New<CKBoundingSphere>();
            pVolume->m_fRadius = 0.2f;
            pVolume->m_ui8VolumeKind = VolumeKind::k_Thing;
            a_rLevel.m_pSceneRoot->AddChild(*pVolume);
            rGroup.m_Volumes.m_apItems.push_back(pVolume);
            auto* pBird = a_rLevel.New<CAnimatedNode>();
            a_rLevel.m_pSceneRoot->AddChild(*pBird);
            rGroup.m_BirdNodes.m_apItems.push_back(pBird);
        }
        for (u32 i = 0; i < k_ui32Cages; ++i)
            rGroup.m_MemberPool.m_apItems.push_back(AddMember<CKHkQ4BirdCage>(a_rLevel, rGroup));
        for (u32 i = 0; i < 3; ++i)
            rGroup.m_FreedBirds.m_apItems.push_back(AddMember<CKHkQ4Bird>(a_rLevel, rGroup));
        return rGroup;
    }
    template <class T>
    static T* AddMember(SampleLevel& a_rLevel, CKGrpQ4BirdCage& a_rGroup)
    {
        T* pMember = a_rLevel.New<T>();
        pMember->m_pGroup = &a_rGroup;
        pMember->m_pNode = AddNode(a_rLevel);
        pMember->m_ui32Flags |= CKSectorObjectBase::k_Dead;
        a_rGroup.AddMember(pMember);
        return pMember;
    }
};
