#pragma once

// Where things lie on this machine. Only one file is compiled with it, so that all others come from the compiler's
// cache in a second working copy.

#include <string>

std::string GetTestData(const char* a_szName);

extern const char* const k_szSources;
extern const char* const k_szMakeSample;
extern const char* const k_szSharedWorld; // the folder that it fills for all tests
