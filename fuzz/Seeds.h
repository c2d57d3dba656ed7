#pragma once

#include "fuzz/Archive.h"

#include <map>

// Where the objects of a seed lie. A file may hold classes that no writer would put there.
enum class Home : u8
{
    Level,
    Sector,      // what the sample world would put there; it refers to the level's objects, and they to it
    WholeSector, // also what only the level refers to: cameras, paths and the like
    Game,        // the level's objects once more in the game file
};
constexpr Home k_aeHomes[] = {Home::Level, Home::Sector, Home::WholeSector, Home::Game};

// Small sound worlds for the fuzzer to start from, by name. Between them they hold every class that a file can create,
// and every kind of chunk. No engine may run meanwhile.
std::map<std::string, Archive> MakeSeeds(Home a_eHome);
