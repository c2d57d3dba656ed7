#include "core/CKMemoryStream.h"

#include "core/CKGrowBuffer.h"

#include <algorithm>
#include <cstring>
#include <limits>

bool CKMemoryStream::Open(CKGrowBuffer& a_rBuffer, CKStreamAccess a_eAccess)
{
    if (!a_rBuffer.GetData())
        return false;
    m_pBuffer = &a_rBuffer;
    m_i32Position = 0;
    m_bWritable = a_eAccess != CKStreamAccess::Read;
    return a_eAccess != CKStreamAccess::Write || a_rBuffer.SetSize(0);
}

i32 CKMemoryStream::Close()
{
    m_pBuffer = nullptr;
    return 0;
}

i32 CKMemoryStream::GetSize() const
{
    return m_pBuffer ? m_pBuffer->GetSize() : 0;
}

i32 CKMemoryStream::Read(void* a_pBytes, i32 a_i32Count)
{
    i32 i32Count = std::min(a_i32Count, GetSize() - m_i32Position);
    if (i32Count <= 0)
        return 0;
    std::memcpy(a_pBytes, m_pBuffer->GetData() + m_i32Position, static_cast<std::size_t>(i32Count));
    m_i32Position += i32Count;
    return i32Count;
}

i32 CKMemoryStream::Write(const void* a_pBytes, i32 a_i32Count)
{
    if (!m_pBuffer || !m_bWritable || a_i32Count > std::numeric_limits<i32>::max() - m_i32Position)
        return 0;
    m_pBuffer->Reserve(m_i32Position + a_i32Count);
    i32 i32Count = std::min(a_i32Count, m_pBuffer->GetCapacity() - m_i32Position);
    if (i32Count <= 0)
        return 0;
    std::memcpy(m_pBuffer->GetData() + m_i32Position, a_pBytes, static_cast<std::size_t>(i32Count));
    m_i32Position += i32Count;
    m_pBuffer->SetSize(std::max(m_pBuffer->GetSize(), m_i32Position));
    return i32Count;
}

i32 CKMemoryStream::WriteText(std::string_view a_sText)
{
    return Write(a_sText.data(), static_cast<i32>(a_sText.size()));
}
