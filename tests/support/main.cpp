#include <gtest/gtest.h>

#include <cstdlib>

int main(int argc, char** argv)
{
    // Without a screen and speakers, whatever the machine has.
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    setenv("ALSOFT_DRIVERS", "null", 0);
    setenv("LP_NUM_THREADS", "0", 0); // on a busy machine each picture would wait for eight more threads
    testing::InitGoogleTest(&argc, argv);
    return RUN_ALL_TESTS();
}
