// make_sample FOLDER writes the sample world there. With --shared it writes a sketch of it, which all tests load, and
// only if the one that is there is older than this program.

#include "authoring/World.h"

#include <cstdio>
#include <future>
#include <string_view>

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

namespace
{
bool Write(const std::filesystem::path& a_rFolder, World::Detail a_eDetail)
{
    World world(a_rFolder, a_eDetail);
    Topic::AddAll(world);
    std::future<bool> films = std::async(std::launch::async, [&] { return world.WriteFilms(); });
    const bool bWritten = world.Write();
    return films.get() && bWritten;
}

// Several tests may ask for it at the same time.
bool Share(const std::filesystem::path& a_rFolder)
{
    std::filesystem::create_directories(a_rFolder.parent_path());
    const int lock = open((a_rFolder.string() + ".lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0644);
    if (lock < 0 || flock(lock, LOCK_EX) != 0)
        return false;
    const std::filesystem::path written = a_rFolder.string() + ".written";
    std::error_code error;
    const auto time = std::filesystem::last_write_time(written, error);
    if (!error && time > std::filesystem::last_write_time("/proc/self/exe"))
        return true;
    std::filesystem::remove(written);
    std::filesystem::remove_all(a_rFolder);
    return Write(a_rFolder, World::Detail::Sketch) && close(creat(written.c_str(), 0644)) == 0;
}
} // namespace

int main(int a_i32Count, char** a_ppArguments)
{
    if (a_i32Count == 3 && a_ppArguments[1] == std::string_view("--shared"))
        return Share(a_ppArguments[2]) ? 0 : 1;
    if (a_i32Count == 2 && a_ppArguments[1][0] != '-')
        return Write(a_ppArguments[1], World::Detail::Fine) ? 0 : 1;
    std::fputs("usage: make_sample [--shared] FOLDER\n", stderr);
    return 2;
}
