#include "core/CKFileStream.h"

#include <limits>

bool CKFileStream::Open(const std::filesystem::path& a_rPath, CKStreamAccess a_eAccess)
{
    static constexpr platform::FileMode k_aeModes[] = {platform::FileMode::Read, platform::FileMode::Create,
                                                       platform::FileMode::Update};
    if (!m_File.Open(a_rPath, k_aeModes[static_cast<u8>(a_eAccess)]))
        return false;
    u64 ui64Size = m_File.GetSize();
    if (ui64Size > std::numeric_limits<i32>::max())
    {
        m_File.Close();
        return false;
    }
    Start(static_cast<i32>(ui64Size), a_eAccess);
    return true;
}

i32 CKFileStream::Close()
{
    i32 i32Flushed = m_File.IsOpen() ? Flush() : 0;
    return m_File.Close() ? i32Flushed : -1;
}

i32 CKFileStream::TransferBlock(const u8* a_pSource, u8* a_pDestination, i32 a_i32Offset, i32 a_i32Count)
{
    u64 ui64Offset = static_cast<u64>(a_i32Offset);
    std::size_t count = static_cast<std::size_t>(a_i32Count);
    return static_cast<i32>(a_pSource
                                ? m_File.Write(ui64Offset, std::as_bytes(std::span(a_pSource, count)))
                                : m_File.Read(ui64Offset, std::as_writable_bytes(std::span(a_pDestination, count))));
}
