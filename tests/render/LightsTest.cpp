#include "authoring/Lights.h"

#include "core/CKTimer.h"
#include "render/CKGraphic.h"
#include "render/CLightComponent.h"
#include "render/CLightManager.h"
#include "render/CLightSet.h"
#include "render/CRenderer.h"
#include "render/CSGLight.h"
#include "tests/render/SceneFixture.h"

namespace
{
constexpr CKColour k_Red = {200, 0, 0, 255};
constexpr CKColour k_Green = {0, 100, 0, 255};
constexpr CKColour k_Black = {0, 0, 0, 255};
constexpr CKBox k_Unit = {{1, 1, 1}, {0, 0, 0}};

using LightsTest = SceneFixture;
} // namespace

TEST_F(LightsTest, SetsMixTheirLights)
{
    struct Light
    {
        CKColour m_Colour;
        f32 m_fReach; // along x, through the set's box
        u32 m_ui32Priority = 0;
    };
    const struct
    {
        const char* m_szWhat;
        std::vector<Light> m_aLights;
        CKColour m_Want;
        CKBox m_Box = k_Unit;
    } aCases[] = {
        {"half covered", {{k_Red, 0.5f}}, {100, 0, 0, 255}},
        {"half as strong", {{{200, 0, 0, 128}, 1}}, {100, 0, 0, 255}},
        {"out of reach", {{k_Red, -0.5f}}, k_Black},
        {"equals are averaged by weight", {{k_Red, 1}, {k_Green, 0.5f}}, {133, 33, 0, 255}},
        {"a higher one hides", {{k_Green, 1, 9}, {k_Red, 1}}, k_Green},
        {"as far as it reaches", {{k_Green, 0.25f, 3}, {k_Red, 1}}, {150, 25, 0, 255}},
        {"a box without a volume", {{k_Red, 0.5f}}, {100, 0, 0, 255}, {{1, 0, 1}, {0, 0, 0}}},
    };
    for (const auto& rCase : aCases)
    {
        CLightSet& rSet = *AddLightSet(Draft(), &rCase.m_Box);
        rSet.UpdateBox();
        for (const Light& rLight : rCase.m_aLights)
        {
            CSGLight& rNode = *AddLight(Draft(), Root(), {}, rLight.m_ui32Priority, rLight.m_Colour);
            rNode.m_WorldBox = {{rLight.m_fReach, 2, 2}, {-1, -1, -1}};
            rSet.AddLight(rNode);
        }
        rSet.Evaluate();
        EXPECT_EQ(rSet.m_apLights[0]->m_Color, rCase.m_Want) << rCase.m_szWhat;
        EXPECT_EQ(rSet.GetFlatColor().r, rCase.m_Want.r) << rCase.m_szWhat << ": black lights don't count";
        EXPECT_EQ(rSet.m_apLights[4]->m_vVector, (CKVector3{0, 1, 0})) << rCase.m_szWhat;
    }
}

TEST_F(LightsTest, ColourWhatStandsUnderThem)
{
    constexpr CKBox k_Around = {{0.5f, 0.5f, 0.5f}, {-0.5f, -0.5f, -0.5f}};
    constexpr CKVector3 k_vLeft = {2, 0, 6}, k_vRight = {-2, 0, 6};
    CNode* pWalker = AddSquare(k_vLeft);
    CLightSet* pSet = AddLightSet(Draft(), &k_Around, pWalker);
    LightWith(*pWalker, pSet);
    AddLight(Draft(), Root(), {{9, 9, 9}, {0, -9, 0}}, 0, k_Red)->m_LightSets = {pSet};
    CSGLight* pSecond = AddLight(Draft(), Root(), {{0, 9, 9}, {-9, -9, 0}}, 0, k_Green, k_Red, {0, 3, 4});
    pSecond->m_LightSets = {pSet};
    pSecond->m_ui32SetSlot = 1; // two directional lights
    Load();
    CNode& rWalker = Get<CNode>();

    Step();
    EXPECT_TRUE(Shows(k_vLeft, k_Red));
    rWalker.SetPosition(k_vRight);
    Step(2);
    EXPECT_TRUE(Shows(k_vRight, {160, 80, 0, 255}));
    rWalker.m_pFirstGeometry->SetFlags(CGeometry::k_FlatLight, true);
    Step();
    EXPECT_TRUE(Shows(k_vRight, {100, 50, 0, 255}));
    CLightSet& rSet = Get<CLightSet>();
    rSet.m_ui32Flags = CLightSet::k_FollowsCamera;
    Pages().m_pViewManager->m_pCameraNode->SetPosition({0, 0, 1});
    Step(2);
    EXPECT_EQ(rSet.m_WorldBox.maximum.z, k_Around.maximum.z + 1);
    rSet.m_ui32Sector = 2;
    Step();
    EXPECT_TRUE(Shows(k_vRight, k_Black)) << "a set of another sector";
}

TEST_F(LightsTest, ColoursRunThroughTheirGradient)
{
    CycleColours(*AddLight(Draft(), Root(), k_Unit, 0, {}), std::array{k_Red, k_Green}, 1.0f);
    Load();
    CLightComponent& rComponent = *Get<CSGLight>().m_apComponents[0];
    CKTimer timer;
    timer.m_afFrameTime[CKTimer::k_GameTime] = 0.375f;
    for (CKColour want : {CKColour{50, 75, 0, 255}, {100, 50, 0, 255}, k_Red})
    {
        rComponent.Update(timer);
        EXPECT_EQ(rComponent.m_Color, want);
    }
}
