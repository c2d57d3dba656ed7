// make_sample FOLDER writes the sample world there.

#include "authoring/World.h"

#include <cstdio>

int main(int a_i32Count, char** a_ppArguments)
{
    if (a_i32Count != 2)
    {
        std::fputs("usage: make_sample FOLDER\n", stderr);
        return 2;
    }
    World world(a_ppArguments[1], World::Detail::Fine);
    Topic::AddAll(world);
    return world.Write() && world.WriteFilms() ? 0 : 1;
}
