#pragma once

#include "fuzz/Archive.h"

#include <map>

// Small sound worlds for the fuzzer to start from, by name. Between them they hold every class that a file can create,
// and every kind of chunk. No engine may run meanwhile.
std::map<std::string, Archive> MakeSeeds();
