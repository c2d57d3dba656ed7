#include "platform/File.h"

#include "platform/LetterCase.h"

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <string>
#include <utility>

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace platform
{

namespace
{

bool IsSeparator(char a_c)
{
    return a_c == '/' || a_c == '\\';
}

// The entry's name as the folder has it; as given when there is none. Of several, the first in the alphabet.
std::string FindEntry(const std::filesystem::path& a_rFolder, std::string_view a_sName)
{
    std::error_code error;
    if (std::filesystem::exists(a_rFolder / a_sName, error))
        return std::string(a_sName);
    std::string found;
    for (std::filesystem::directory_iterator it(a_rFolder.empty() ? "." : a_rFolder, error), end; !error && it != end;
         it.increment(error))
    {
        std::string name = it->path().filename().string();
        if (EqualWithoutCase(name, a_sName) && (found.empty() || name < found))
            found = std::move(name);
    }
    return found.empty() ? std::string(a_sName) : found;
}

template <typename Step>
std::size_t Transfer(std::size_t a_Size, Step a_Step)
{
    std::size_t done = 0;
    while (done < a_Size)
    {
        const ssize_t count = a_Step(done);
        if (count > 0)
            done += std::size_t(count);
        else if (count == 0 || errno != EINTR)
            break;
    }
    return done;
}

// Waits until a file or folder is on the disk.
bool Synchronise(const std::filesystem::path& a_rPath)
{
    const i32 descriptor = open(a_rPath.c_str(), O_RDONLY | O_CLOEXEC);
    if (descriptor < 0)
        return false;
    const bool bOnDisk = fsync(descriptor) == 0;
    return close(descriptor) == 0 && bOnDisk;
}

} // namespace

std::filesystem::path ResolveName(std::string_view a_sFolder, std::string_view a_sName)
{
    while (a_sFolder.size() > 1 && IsSeparator(a_sFolder.back()))
        a_sFolder.remove_suffix(1);
    std::filesystem::path path(a_sFolder);
    if (a_sFolder.empty() && !a_sName.empty() && IsSeparator(a_sName.front()))
        path = "/";

    while (!a_sName.empty())
    {
        const std::size_t length = std::min(a_sName.find_first_of("/\\"), a_sName.size());
        const std::string_view part = a_sName.substr(0, length);
        a_sName.remove_prefix(std::min(length + 1, a_sName.size()));
        if (part == "..")
            return {};
        if (!part.empty() && part != ".")
            path /= FindEntry(path, part);
    }
    return path;
}

bool ReplaceFile(const std::filesystem::path& a_rNew, const std::filesystem::path& a_rOld)
{
    if (!Synchronise(a_rNew) || std::rename(a_rNew.c_str(), a_rOld.c_str()) != 0)
        return false;
    Synchronise(a_rOld.parent_path()); // not every file system can
    return true;
}

File::File(File&& a_rOther) noexcept : m_i32Descriptor(std::exchange(a_rOther.m_i32Descriptor, -1)) {}

File& File::operator=(File&& a_rOther) noexcept
{
    std::swap(m_i32Descriptor, a_rOther.m_i32Descriptor);
    return *this;
}

bool File::Open(const std::filesystem::path& a_rPath, FileMode a_eMode)
{
    Close();
    const i32 flags = a_eMode == FileMode::Read     ? O_RDONLY
                      : a_eMode == FileMode::Create ? O_RDWR | O_CREAT | O_TRUNC
                                                    : O_RDWR;
    m_i32Descriptor = open(a_rPath.c_str(), flags | O_CLOEXEC, 0666);
    struct stat status;
    if (IsOpen() && (fstat(m_i32Descriptor, &status) != 0 || S_ISDIR(status.st_mode)))
        Close();
    return IsOpen();
}

bool File::Close()
{
    const i32 descriptor = std::exchange(m_i32Descriptor, -1);
    return descriptor < 0 || close(descriptor) == 0;
}

std::size_t File::Read(u64 a_ui64Offset, std::span<std::byte> a_aData)
{
    return Transfer(a_aData.size(),
                    [&](std::size_t a_Done) {
                        return pread(m_i32Descriptor, a_aData.data() + a_Done, a_aData.size() - a_Done,
                                     off_t(a_ui64Offset + a_Done));
                    });
}

std::size_t File::Write(u64 a_ui64Offset, std::span<const std::byte> a_aData)
{
    return Transfer(a_aData.size(),
                    [&](std::size_t a_Done) {
                        return pwrite(m_i32Descriptor, a_aData.data() + a_Done, a_aData.size() - a_Done,
                                      off_t(a_ui64Offset + a_Done));
                    });
}

u64 File::GetSize() const
{
    struct stat status;
    return fstat(m_i32Descriptor, &status) == 0 ? u64(status.st_size) : 0;
}

} // namespace platform
