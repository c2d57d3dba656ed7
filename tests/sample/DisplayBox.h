#pragma once

// A level with all displays of the sample world, and nothing else to be seen.

#include "authoring/HeroTeam.h"
#include "engine/CKGameLoop.h"
#include "engine/CKLoadingManager.h"
#include "fx/signs/CKInputIconFx.h"
#include "game/CKQ4GameManager.h"
#include "render/CNode.h"
#include "render/CSGRootNode.h"
#include "sample/props/Signs.h"
#include "sample/ui/Screens.h"
#include "tests/support/EngineBox.h"
#include "tests/support/WrittenWorld.h"
#include "ui/CManager2d.h"
#include "ui/movie/CKFlashText.h"
#include "world/CKBeaconRef.h"

#include <gtest/gtest.h>

class DisplayBox : public testing::Test
{
protected:
    void Start(bool a_bHeroes = false)
    {
        {
            World world(m_Data.m_Path);
            SampleLevel& rLevel = world.AddLevel(1, "stage");
            world.AddStart(rLevel, 0, "stage");
            if (a_bHeroes)
                AddHeroes(rLevel);
            Screens screens(world, rLevel, MakeLook(world, rLevel));
            AddAdventureDisplays(screens);
            AddContestDisplays(screens);
            AddMusicDisplays(screens);
            AddCrowdDisplay(screens);
            AddGameTexts(world, rLevel);
            CKInputIconFxData* pStep = AddInputIcon(rLevel, GameAction::k_Hit);
            pStep->m_pTexture = rLevel.AddTexture("step", gfx::Image(8, 8, {255, 255, 255, 255}));
            pStep->m_vSize = {0.1f, 0.1f};
            ASSERT_TRUE(world.Write());
        }
        m_Engine.emplace(CKFullClassId(0));
        StartWrittenWorld(m_Data.m_Path);
        Pages().m_pManager2d->m_pMessageBox = &Pages().m_pManager2d->m_StandInBox; // nobody is there to answer
        Wait(0.2f);
    }
    static void AddHeroes(SampleLevel& a_rLevel)
    {
        HeroTeam team(a_rLevel);
        for (u32 i = 0; i < 3; ++i)
        {
            CNode& rModel = *a_rLevel.New<CNode>();
            a_rLevel.m_pSceneRoot->AddChild(rModel);
            team.AddHero(rModel);
        }
        a_rLevel.m_pGameManager->m_pHeroGroup = &team.m_rGroup;
    }

    static CKQ4GameManager& Game() { return *CKQ4GameManager::Get(); }
    template <class T>
    static T& Get(Display::Place a_ePlace)
    {
        return *Game().GetHud<T>(a_ePlace);
    }
    static CKInputIconFxData* GetStep() // an arrow for those who dance
    {
        constexpr CKFullClassId k_Class = CKInputIconFxData::k_FullClassId;
        return static_cast<CKInputIconFxData*>(
            Pages().m_pLoadingManager->GetObjectByIndex(GetCategoryOf(k_Class), GetClassIdOf(k_Class), 0));
    }
    static const std::u16string& Read(const CKMenuInterfaceBase& a_rDisplay, u32 a_ui32Text)
    {
        return a_rDisplay.GetText(a_ui32Text)->m_apObjects[0]->m_Text->m_sText;
    }
    static void Collect(CKQ4GameManager::BonusKind a_eKind)
    {
        Game().OnBonusCollected(CKBeaconRef(), nullptr, 0, a_eKind);
    }
    void Wait(f32 a_fSeconds)
    {
        for (f32 time = 0.0f; time < a_fSeconds; time += f32(EngineBox::k_fFrameTime))
            m_Engine->StepFrame();
    }
    // Pixels that differ clearly.
    static u32 CountChanges(const gfx::Image& a_rA, const gfx::Image& a_rB)
    {
        u32 count = 0;
        for (i32 y = 0; y < a_rA.m_i32Height; ++y)
            for (i32 x = 0; x < a_rA.m_i32Width; ++x)
            {
                const CKColour& a = a_rA.At(x, y);
                const CKColour& b = a_rB.At(x, y);
                count += std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b) > 90;
            }
        return count;
    }

    const TempFolder m_Data{"DisplayBox"};
    std::optional<EngineBox> m_Engine;
};
