#pragma once

// Puts the heroes of the sample world somewhere and counts what is drawn behind them.

#include "authoring/stage/Land.h"
#include "camera/CKSrvCamera.h"
#include "engine/CKLoadingManager.h"
#include "engine/CKServiceManager.h"
#include "engine/app/CKAppConfig.h"
#include "events/CKSrvTrigger.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHeroAccess.h"
#include "render/CKGraphic.h"
#include "render/CRenderer.h"
#include "tests/sample/SharedWorld.h"
#include "tests/support/DrawCount.h"
#include "tests/support/EngineBox.h"
#include "tests/support/Hands.h"
#include "tests/support/SaveSlots.h"
#include "tests/support/WrittenWorld.h"

class ViewCostBase : public testing::Test
{
protected:
    ViewCostBase(const std::string& a_rName, i32 a_i32Level, const Land::Shape& a_rShape)
        : m_Data(a_rName), m_Land(a_rShape)
    {
        LinkSampleWorld(m_Data.m_Path);
        m_Engine.emplace(CKFullClassId(0), platform::Size{64, 36});
        Pages().m_pAppConfig->m_GameStateId = {u32(a_i32Level), 1, 3, 0};
        StartWrittenWorld(m_Data.m_Path);
        Pages().m_pManager2d->m_pMessageBox = &m_Box;
        Wait(8);
        TapKey(platform::Key::S); // before the tour sets out
        Wait(8);
    }

    static void StopScripts() // nothing happens on the way
    {
        std::erase(Pages().m_pServiceManager->m_aActive, Pages().m_pSrvTrigger);
        Pages().m_pSrvCamera->m_apSectors.clear();
    }
    void Wait(u32 a_ui32Frames)
    {
        for (u32 i = 0; i < a_ui32Frames; ++i)
        {
            Pages().m_pGraphic->m_pRenderer->m_ui32Flags |= CRenderer::k_SkipScene;
            m_Engine->StepFrame(1.0 / 16.0);
            Pages().m_pLoadingManager->WaitForStreaming();
        }
    }
    void PutHeroes(const Place& a_rPlace)
    {
        const CKGrpHeroBase& rTeam = *CKQ4GameManager::Get()->GetHeroGroup();
        constexpr CKVector2 k_avSpots[] = {{0, 0}, {1.1f, -0.9f}, {-1.1f, -0.9f}};
        for (u32 i = 0; i < std::size(k_avSpots); ++i)
            rTeam.GetHero(i)->PlaceAt(m_Land.Drop(a_rPlace.At(k_avSpots[i].x, k_avSpots[i].y)).m_vPoint,
                                      GetBearing(a_rPlace.m_fHeading));
        Wait(3);
    }
    // With the heroes there, who look that way.
    virtual DrawCount Look(const Place& a_rPlace)
    {
        PutHeroes(a_rPlace);
        CKSrvCamera& rView = *Pages().m_pSrvCamera;
        rView.m_pCurrentCamera->Enter(rView, nullptr); // behind the leader
        Wait(1);
        const DrawCount before = DrawCount::Get();
        m_Engine->StepFrame();
        const DrawCount after = DrawCount::Get();
        return {after.m_ui32Draws - before.m_ui32Draws, after.m_ui32Triangles - before.m_ui32Triangles};
    }
    void ExpectCheap(const Place& a_rPlace, u32 a_ui32MostDraws, u32 a_ui32MostTriangles)
    {
        const DrawCount cost = Look(a_rPlace);
        const CKVector3& v = a_rPlace.m_vPoint;
        EXPECT_LE(cost.m_ui32Draws, a_ui32MostDraws) << v.x << ", " << v.z << " towards " << a_rPlace.m_fHeading;
        EXPECT_LE(cost.m_ui32Triangles, a_ui32MostTriangles)
            << v.x << ", " << v.z << " towards " << a_rPlace.m_fHeading;
    }

    const TempFolder m_Data;
    const Land m_Land;
    AgreeingBox m_Box;
    std::optional<EngineBox> m_Engine;
};
