#pragma once

// A world of one place of the game, which is quick to make. Its story has all tasks, and none is done.

#include "sample/levels/valleys/Story.h"

#include <gtest/gtest.h>

#include <functional>

// The function adds what is there and finishes the level.
inline void WriteLonePlace(const std::filesystem::path& a_rFolder, Setting a_Setting,
                           const std::function<void(Workshop& a_rShop)>& a_rFill)
{
    World world(a_rFolder);
    SampleLevel& rLevel = world.AddLevel(1, "place");
    world.AddStart(rLevel, 0, "place");
    AddStoryTasks(world, rLevel);
    Workshop shop(world, rLevel, std::move(a_Setting));
    a_rFill(shop);
    ASSERT_TRUE(world.Write());
}
