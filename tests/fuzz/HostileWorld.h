#pragma once

// Two levels of the sample's game, which a test spoils before they are written, and then plays.

#include "authoring/World.h"
#include "core/CKFileManager.h"
#include "engine/CKLoadingManager.h"
#include "render/CSGRootNode.h"
#include "tests/support/EngineBox.h"

#include <gtest/gtest.h>

#include <optional>

class HostileWorld : public testing::Test
{
protected:
    HostileWorld() { m_World->AddStart(m_rFirst, 0, "start"); }

    // The drafts are gone after these two.
    void Write()
    {
        EXPECT_TRUE(m_World->Write());
        m_World.reset();
    }
    void Start(u32 a_ui32Frames = 3)
    {
        if (m_World)
            Write();
        m_Engine.emplace(0, platform::Size{32, 24});
        Pages().m_pFileManager->SetDataRoot(m_Data.m_Path.string());
        ASSERT_EQ(Loader().LoadGameFile(), 1);
        Game().StartGame();
        Run(a_ui32Frames);
    }
    void Run(u32 a_ui32Frames = 3)
    {
        for (u32 i = 0; i < a_ui32Frames; ++i)
            m_Engine->StepFrame(1.0 / 32.0);
    }
    void GoToSecondLevel()
    {
        Game().RequestLevel(2);
        Run();
        EXPECT_EQ(Game().m_i32NumCurrentLevel, 2);
    }

    static CKGameManagerBase& Game() { return *Pages().m_pGameManager; }
    static CKLoadingManager& Loader() { return *Pages().m_pLoadingManager; }
    template <class T>
    static T* Get(u32 a_ui32Index = 0)
    {
        return CastTo<T>(
            Loader().GetObjectByIndex(GetCategoryOf(T::k_FullClassId), GetClassIdOf(T::k_FullClassId), a_ui32Index));
    }

    // To the first level's own file.
    template <class T>
    T* Add()
    {
        T* pObject = m_rFirst.New<T>();
        m_rFirst.m_Contents.m_apObjects.push_back(pObject);
        return pObject;
    }
    template <class Node = CNode>
    Node* AddNode()
    {
        Node* pNode = m_rFirst.New<Node>();
        m_rFirst.m_pSceneRoot->AddChild(*pNode);
        return pNode;
    }

    const TempFolder m_Data{"HostileWorld"};
    std::optional<World> m_World{m_Data.m_Path};
    SampleLevel& m_rFirst = m_World->AddLevel(1, "first");
    SampleLevel& m_rSecond = m_World->AddLevel(2, "second");
    std::optional<EngineBox> m_Engine;
};
