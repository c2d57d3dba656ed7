#pragma once

// A level with a team of three on ground of the test's own making, or with the twelve of an event. One player drives
// the first hero.

#include "authoring/Copies.h"
#include "authoring/GroundMap.h"
#include "authoring/HeroTeam.h"
#include "core/CKClass.h"
#include "core/CKFileManager.h"
#include "engine/CKGameLoop.h"
#include "engine/CKLoadingManager.h"
#include "engine/CKSector.h"
#include "game/CKQ4GameManager.h"
#include "mechanisms/CKGrpMecaBase.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/CNode.h"
#include "render/CSGRootNode.h"
#include "tests/support/EngineBox.h"
#include "world/CKMeshKluster.h"

#include <gtest/gtest.h>

class HeroBox : public EngineBox
{
public:
    explicit HeroBox(bool a_bForEvent = false) : EngineBox(CKQ4GameManager::k_FullClassId), m_Team(m_Draft, a_bForEvent)
    {
        m_rManager.m_pHeroGroup = &m_Team.m_rGroup;
        m_rManager.m_pMecaGroup = m_Draft.m_pMecas;
        m_Draft.m_Contents.m_apObjects.push_back(&m_rManager);
        for (u32 i = 0; i < m_Team.m_rGroup.GetHeroSlotCount(); ++i)
        {
            CNode& rModel = *m_Draft.New<CNode>();
            rModel.SetPosition({static_cast<f32>(i) * 2.0f, 0.0f, 0.0f});
            m_Draft.m_pSceneRoot->AddChild(rModel);
            m_Team.AddHero(rModel);
        }
    }
    ~HeroBox() { Loop().OnLevelStop(); }

    void AddGround(const GroundMap& a_rMap, f32 a_fWallHeight = 8.0f)
    {
        auto* pMesh = m_Draft.New<CCollisionMeshBase>();
        a_rMap.Build(*pMesh, a_fWallHeight);
        m_Draft.m_pLevel->GetSector(0)->m_pMeshKlusters->m_apMeshes.push_back(pMesh);
    }

    // All that he does takes 0.3 s, but for climbing up.
    void GiveClips(u32 a_ui32Slot)
    {
        auto& rClips = *m_Draft.New<CAnimationDictionary>();
        rClips.m_ui32Rows = CKGrpQ4Hero::k_i32ClipCount;
        for (u32 i = 0; i < rClips.m_ui32Rows; ++i)
        {
            gfx::Clip clip;
            clip.m_fDuration = i == 89 ? 0.7f : 0.3f;
            clip.m_aTracks = {{{}}};
            rClips.m_aui32References.push_back(AddLoneClip(m_Draft, std::move(clip)));
        }
        auto& rFigure = *m_Draft.New<CAnimatedNode>();
        rFigure.CreateSkeleton(std::vector<gfx::Hierarchy::Node>(1));
        CKHkHeroBase& rHero = *m_Team.m_rGroup.m_apHeroes[a_ui32Slot];
        rHero.m_Options.m_bIdleVariants = false;
        rHero.m_pNode->AddChild(rFigure);
        m_Team.GiveClips(static_cast<CKHkQ4Hero&>(rHero), rFigure, rClips);
    }

    // Writes the level and plays it, up to the end of its first frame.
    void Start()
    {
        Pages().m_pFileManager->SetDataRoot(m_Data.m_Path.string());
        CKWorldWriter writer(m_Data.m_Path);
        ASSERT_TRUE(m_Draft.Write(writer, 1));
        ASSERT_EQ(1, Pages().m_pLoadingManager->ImportKLevel(1));
        Loop().OnLevelStart();
        StepFrame();
    }
    void Play(f64 a_fSeconds, f64 a_fFrame = k_fFrameTime)
    {
        for (f64 left = a_fSeconds; left > a_fFrame * 0.5; left -= a_fFrame)
            StepFrame(a_fFrame);
    }

    // Of the level that plays, once it has started.
    CKGrpQ4Hero& GetGroup() { return *static_cast<CKGrpQ4Hero*>(Pages().m_pGameManager->m_pHeroGroup); }
    CKHkQ4Hero& GetHero(u32 a_ui32Slot = 0) { return *static_cast<CKHkQ4Hero*>(GetGroup().m_apHeroes[a_ui32Slot]); }

    CKLevelDraft m_Draft;
    HeroTeam m_Team;
    CKQ4GameManager& m_rManager = *m_Draft.New<CKQ4GameManager>();

private:
    const TempFolder m_Data{"HeroBox"}; // sectors are read as he walks
};
