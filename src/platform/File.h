#pragma once

#include "core/CKTypes.h"

#include <cstddef>
#include <filesystem>
#include <span>
#include <string_view>

namespace platform
{

// Finds the file that the game's data call a_sName, below a_sFolder (the whole name when that is empty). Backslashes
// separate folders too; a part that doesn't exist as written is looked for in other letter case. Answers the path to
// create when there is no such file, and an empty one for a name that climbs out with "..".
std::filesystem::path ResolveName(std::string_view a_sFolder, std::string_view a_sName);

// Puts a file in the place of another one of its folder. Whenever the power fails, one of the two is there, whole.
bool ReplaceFile(const std::filesystem::path& a_rNew, const std::filesystem::path& a_rOld);

enum class FileMode : u8
{
    Read,
    Create, // new and empty; can be read as well
    Update, // existing, read and write
};

// An open file without a buffer: streams keep their own.
class File
{
public:
    File() = default;
    File(File&& a_rOther) noexcept;
    File& operator=(File&& a_rOther) noexcept;
    ~File() { Close(); }

    bool Open(const std::filesystem::path& a_rPath, FileMode a_eMode); // refuses folders
    bool Close();                                                      // false: what was written may not have arrived
    bool IsOpen() const { return m_i32Descriptor >= 0; }

    std::size_t Read(u64 a_ui64Offset, std::span<std::byte> a_aData); // short at the end
    std::size_t Write(u64 a_ui64Offset, std::span<const std::byte> a_aData);
    u64 GetSize() const;

private:
    i32 m_i32Descriptor = -1;
};

} // namespace platform
