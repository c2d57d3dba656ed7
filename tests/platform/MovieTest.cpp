#include "platform/gfx/Movie.h"

#include <gtest/gtest.h>

using gfx::Movie;

namespace
{

constexpr CKColour k_Clear = {255, 255, 255, 0};

// A panel that comes in from the left and goes up, and tells when it is there.
struct PanelMovie : Movie
{
    PanelMovie()
    {
        m_rPanel.m_Start = {.m_vPlace = {-1.0f, 0.0f}, .m_Colour = k_Clear};
        m_rPanel.m_aScenes = {
            {"Show", false, {{1.0f, {}}}, {{0.0f, "Coming"}, {1.0f, "There"}}},
            {"Hide", false, {{1.0f, {.m_vPlace = {0.0f, 1.0f}, .m_Colour = k_Clear}}}, {{1.0f, "Gone"}}},
        };
        m_rLabel.m_Start.m_vPlace = {0.25f, 0.0f};
        m_fnCall = [this](i32 a_i32Call)
        {
            for (const char* szName : {"Coming", "There", "Gone"})
                if (a_i32Call == FindCall(szName))
                    m_asCalls.push_back(szName);
        };
        Start();
    }
    void Press(const char* a_szButton) { Movie::Press(FindButton(a_szButton)); }
    f32 GetX() const { return GetPlace(m_rPanel).x; }

    Object& m_rPanel = m_Stage.AddChild("Panel");
    Object& m_rLabel = m_rPanel.AddChild("Label");
    std::vector<std::string> m_asCalls;
};

using Calls = std::vector<std::string>;

} // namespace

TEST(Movie, AButtonPressedInEveryFramePlaysItsSceneOnce)
{
    PanelMovie movie;
    for (i32 i = 0; i < 3; ++i)
    {
        movie.Press("Show");
        EXPECT_EQ(movie.m_asCalls.size(), i == 0 ? 0u : 1u) << "calls come with the time";
        movie.Advance(0.25f);
    }
    EXPECT_GT(movie.GetX(), -0.25f);
    movie.Advance(0.5f);
    EXPECT_EQ(movie.GetX(), 0.0f);
    EXPECT_EQ(movie.m_asCalls, (Calls{"Coming", "There"}));
}

TEST(Movie, ASceneCutsIntoAnotherWhereThatStands)
{
    PanelMovie movie;
    movie.Press("Show");
    movie.Advance(0.5f);
    EXPECT_FLOAT_EQ(movie.GetX(), -0.5f);
    movie.Press("Hide");
    movie.Advance(0.0f);
    EXPECT_FLOAT_EQ(movie.GetX(), -0.5f) << "no jump";
    movie.Advance(5.0f);
    EXPECT_EQ(Movie::GetPlace(movie.m_rPanel).y, 1.0f);
    EXPECT_EQ(movie.m_asCalls, (Calls{"Coming", "Gone"}));
}

TEST(Movie, ALongFrameLeavesOutNoCall)
{
    PanelMovie movie;
    movie.Press("Show");
    movie.Advance(60.0f);
    movie.Advance(60.0f);
    EXPECT_EQ(movie.m_asCalls, (Calls{"Coming", "There"}));
}

TEST(Movie, WhatHangsFromAHiddenObjectIsHidden)
{
    PanelMovie movie;
    EXPECT_FALSE(Movie::IsShown(movie.m_rLabel));
    EXPECT_EQ(Movie::GetPlace(movie.m_rLabel).x, -0.75f);
    movie.Press("Show");
    movie.Advance(1.0f);
    EXPECT_TRUE(Movie::IsShown(movie.m_rLabel));
}

TEST(Movie, ASceneWithoutAButtonRepeatsFromTheStart)
{
    Movie movie;
    Movie::Object& rLamp = movie.m_Stage.AddChild("Lamp");
    rLamp.m_aScenes = {{"", true, {{0.0f, {}}, {1.0f, {.m_vPlace = {1.0f, 0.0f}}}, {2.0f, {}}}, {{0.5f, "Tick"}}}};
    i32 i32Ticks = 0;
    movie.m_fnCall = [&](i32) { ++i32Ticks; };
    movie.Start();
    movie.Advance(0.25f);
    EXPECT_FLOAT_EQ(Movie::GetPlace(rLamp).x, 0.25f) << "evenly";
    movie.Advance(2.5f);
    EXPECT_FLOAT_EQ(Movie::GetPlace(rLamp).x, 0.75f);
    EXPECT_EQ(i32Ticks, 2);
}
