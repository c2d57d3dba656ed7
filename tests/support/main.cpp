#include <gtest/gtest.h>

// The thread sanitizer doesn't see the locks inside these libraries.
extern "C" const char* __tsan_default_suppressions()
{
    return "race:libopenal.so\nrace:libpulse\nrace:swrast_dri.so\n";
}

int main(int argc, char** argv)
{
    testing::InitGoogleTest(&argc, argv);
    return RUN_ALL_TESTS();
}
