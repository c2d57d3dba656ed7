#pragma once

// A level that a test drafts and then sees through its file. The camera stands at the origin and looks along z.

#include "authoring/CKLevelDraft.h"
#include "authoring/Shapes.h"
#include "core/CKClock.h"
#include "core/CKFileManager.h"
#include "engine/CKLoadingManager.h"
#include "render/CGeometry.h"
#include "render/CKGraphic.h"
#include "render/CNode.h"
#include "render/CSGRootNode.h"
#include "render/CViewManager.h"
#include "tests/support/EngineBox.h"

#include <gtest/gtest.h>

class SceneFixture : public testing::Test
{
protected:
    static constexpr CKColour k_Nothing = {0, 0, 90, 255};

    // A white square of one metre that faces the camera.
    static gfx::Ref<gfx::Mesh> MakeSquare(gfx::Ref<gfx::Texture> a_pTexture = nullptr)
    {
        ShapeBuilder shape(std::move(a_pTexture));
        shape.AddPicture({}, 1.0f, 1.0f);
        shape.GetMesh()->m_ui32Flags = 0;
        return shape.GetMesh();
    }
    template <class Geometry = CGeometry>
    Geometry* NewSquare()
    {
        auto* pGeometry = Draft().New<Geometry>();
        pGeometry->m_pAtomic = std::make_unique<gfx::Atomic>();
        pGeometry->m_pAtomic->m_pMesh = MakeSquare();
        pGeometry->RecomputeBoundingSphere();
        return pGeometry;
    }
    template <class Node = CNode>
    Node* AddSquare(const CKVector3& a_vPlace)
    {
        auto* pNode = Draft().New<Node>();
        pNode->m_pFirstGeometry = NewSquare();
        pNode->SetPosition(a_vPlace);
        Root().AddChild(*pNode);
        return pNode;
    }

    CKLevelDraft& Draft() { return *m_Draft; }
    CSGRootNode& Root() { return *m_Draft->m_pSceneRoot; }

    // The draft is gone afterwards. Links that no draft would survive are taken back once it is written.
    void Load(const std::function<void()>& a_TakeBack = [] {})
    {
        Pages().m_pFileManager->SetDataRoot(m_Data.m_Path.string());
        CKWorldWriter writer(m_Data.m_Path);
        ASSERT_TRUE(m_Draft->Write(writer, 1));
        a_TakeBack();
        m_Draft.reset();
        ASSERT_EQ(Pages().m_pLoadingManager->ImportKLevel(1), 1);
        m_Box.m_Config.m_BackColor = k_Nothing;
        Pages().m_pViewManager->SetClearColor(k_Nothing);
        Pages().m_pGraphic->RestartRenderer();
        Pages().m_pClock->Run();
    }
    template <class T>
    static T& Get(u32 a_ui32Index = 0)
    {
        return *static_cast<T*>(Pages().m_pLoadingManager->GetObjectByIndex(
            GetCategoryOf(T::k_FullClassId), GetClassIdOf(T::k_FullClassId), a_ui32Index));
    }

    void Step(u32 a_ui32Frames = 1)
    {
        while (a_ui32Frames-- > 0)
            m_Box.StepFrame();
    }
    // What the last picture shows at a place of the world.
    testing::AssertionResult Shows(const CKVector3& a_vPlace, CKColour a_Want) const
    {
        CKVector2 vPixel;
        Pages().m_pViewManager->ProjectToScreen(a_vPlace, vPixel, true);
        const CKColour got = m_Box.GetPicture().At(i32(vPixel.x), i32(vPixel.y));
        if (std::max({std::abs(got.r - a_Want.r), std::abs(got.g - a_Want.g), std::abs(got.b - a_Want.b)}) <= 2)
            return testing::AssertionSuccess();
        return testing::AssertionFailure() << "shows " << +got.r << " " << +got.g << " " << +got.b;
    }

    EngineBox m_Box;
    const TempFolder m_Data{"SceneFixture"};
    std::optional<CKLevelDraft> m_Draft{std::in_place};
};
