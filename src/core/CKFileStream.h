#pragma once

// An open file.

#include "core/CKBlockStream.h"
#include "platform/File.h"

class CKFileStream : public CKBlockStream
{
public:
    CKFileStream() : CKBlockStream(k_i32BlockSize) {}
    ~CKFileStream() override { CKFileStream::Close(); }

    // Refuses folders and files of 2 GiB and more. Writing creates a missing file.
    bool Open(const std::filesystem::path& a_rPath, CKStreamAccess a_eAccess);
    i32 Close() override;

protected:
    i32 TransferBlock(const u8* a_pSource, u8* a_pDestination, i32 a_i32Offset, i32 a_i32Count) override;

private:
    static constexpr i32 k_i32BlockSize = 0x20000;

    platform::File m_File;
};
