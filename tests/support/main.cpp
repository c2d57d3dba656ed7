#include <gtest/gtest.h>

// The thread sanitizer doesn't see the locks inside these libraries.
extern "C" const char* __tsan_default_suppressions()
{
    return "race:libopenal.so\nrace:libpulse\nrace:swrast_dri.so\n";
}

// The address sanitizer guesses where the thread-local data of libraries lie that are loaded at run time. A wrong guess
// crashes its search for leaks.
extern "C" const char* __asan_default_options()
{
    return "intercept_tls_get_addr=0";
}

int main(int argc, char** argv)
{
    testing::InitGoogleTest(&argc, argv);
    return RUN_ALL_TESTS();
}
