#pragma once

// A stream over a device that is slow in small pieces: it keeps one block in memory. Whole blocks pass it by.

#include "core/CKStream.h"

#include <vector>

class CKBlockStream : public CKStream
{
public:
    i32 Read(void* a_pBytes, i32 a_i32Count) override;
    i32 Write(const void* a_pBytes, i32 a_i32Count) override;
    i32 Tell() const override { return m_i32Position; }
    i32 GetSize() const override { return m_i32Size; }
    i32 Flush() override;

protected:
    explicit CKBlockStream(i32 a_i32BlockSize) : m_i32BlockSize(a_i32BlockSize) {}

    void Start(i32 a_i32Size, CKStreamAccess a_eAccess);
    void MoveTo(i32 a_i32Position) override { m_i32Position = a_i32Position; }

    // Moves bytes between the device and memory: from the source, or to the destination when there is no source.
    // Answers how many.
    virtual i32 TransferBlock(const u8* a_pSource, u8* a_pDestination, i32 a_i32Offset, i32 a_i32Count) = 0;

private:
    i32 Move(const u8* a_pSource, u8* a_pDestination, i32 a_i32Count);
    bool LoadBlock();

    std::vector<u8> m_aBlock;
    const i32 m_i32BlockSize;
    i32 m_i32Position = 0;
    i32 m_i32BlockIndex = -1; // -1: none is cached
    i32 m_i32Size = 0;
    bool m_bWritable = false;
    bool m_bDirty = false; // the cached block holds changes
};
