#include "fuzz/Archive.h"

#include "core/CKBodyIo.h"
#include "platform/File.h"

#include <algorithm>
#include <fstream>

namespace
{
void TransferFiles(CKBodyIo a_Io, std::vector<Archive::File>& a_raFiles)
{
    a_Io.CountedRecords<u8>(a_raFiles,
                            [](CKBodyIo& r, Archive::File& a_rFile)
                            {
                                r.Fields(a_rFile.m_sName);
                                r.Counted<u32>(a_rFile.m_aBytes);
                            });
}
} // namespace

std::string_view Archive::File::GetKind() const
{
    constexpr std::pair<const char*, const char*> k_aKindByName[] = {{"GAME.KWN", "game"}, {"LOC", "texts"},
                                                                     {"/STR", "sector"},   {"/LVL", "level"},
                                                                     {".MKV", "film"},     {k_szSaveName, "save"}};
    for (const auto& [szPart, szKind] : k_aKindByName)
        if (m_sName.find(szPart) != m_sName.npos)
            return szKind;
    return "sound";
}

Archive Archive::Unpack(std::span<const u8> a_aBytes)
{
    Archive archive;
    TransferFiles(CKBodyIo::Read(a_aBytes, nullptr, CKLoadContext::Game), archive.m_aFiles);
    return archive;
}

std::vector<u8> Archive::Pack() const
{
    std::vector<u8> aBytes;
    std::vector<File> aFiles = m_aFiles;
    TransferFiles(CKBodyIo::Write(aBytes, nullptr, CKLoadContext::Game), aFiles);
    return aBytes;
}

Archive Archive::ReadFolder(const std::filesystem::path& a_rFolder)
{
    Archive archive;
    for (const auto& rEntry : std::filesystem::recursive_directory_iterator(a_rFolder))
        if (rEntry.is_regular_file())
            archive.m_aFiles.push_back({rEntry.path().lexically_relative(a_rFolder), ReadBytes(rEntry.path())});
    std::ranges::sort(archive.m_aFiles, {}, &File::m_sName);
    return archive;
}

void Archive::WriteFolder(const std::filesystem::path& a_rFolder) const
{
    for (const File& rFile : m_aFiles)
        if (const std::filesystem::path path = platform::ResolveName(a_rFolder.string(), rFile.m_sName); !path.empty())
            WriteBytes(path, rFile.m_aBytes);
}

std::vector<u8> ReadBytes(const std::filesystem::path& a_rPath)
{
    std::ifstream file(a_rPath, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

void WriteBytes(const std::filesystem::path& a_rPath, std::span<const u8> a_aBytes)
{
    std::error_code error;
    std::filesystem::create_directories(a_rPath.parent_path(), error);
    std::ofstream(a_rPath, std::ios::binary)
        .write(reinterpret_cast<const char*>(a_aBytes.data()), std::ssize(a_aBytes));
}
