#include "tests/support/Folders.h"

const char* const k_szSources = SOURCES;
const char* const k_szMakeSample = MAKE_SAMPLE;
const char* const k_szSharedWorld = SHARED_WORLD;

std::string GetTestData(const char* a_szName)
{
    return std::string(TEST_DATA "/") + a_szName;
}
