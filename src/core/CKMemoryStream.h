#pragma once

// Reads and writes a buffer that outlives it. The buffer grows with what is written.

#include "core/CKStream.h"

class CKGrowBuffer;

class CKMemoryStream : public CKStream
{
public:
    bool Open(CKGrowBuffer& a_rBuffer, CKStreamAccess a_eAccess); // false for a buffer without memory
    i32 Close() override;

    i32 Read(void* a_pBytes, i32 a_i32Count) override;
    i32 Write(const void* a_pBytes, i32 a_i32Count) override;
    i32 Tell() const override { return m_i32Position; }
    i32 GetSize() const override;
    i32 WriteText(std::string_view a_sText) override;

protected:
    void MoveTo(i32 a_i32Position) override { m_i32Position = a_i32Position; }

private:
    CKGrowBuffer* m_pBuffer = nullptr;
    i32 m_i32Position = 0;
    bool m_bWritable = false;
};
