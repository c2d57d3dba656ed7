#include "core/CKBlockStream.h"

#include <algorithm>
#include <cstring>
#include <limits>

void CKBlockStream::Start(i32 a_i32Size, CKStreamAccess a_eAccess)
{
    m_i32Size = a_i32Size;
    m_bWritable = a_eAccess != CKStreamAccess::Read;
}

// Makes the block at the position the cached one.
bool CKBlockStream::LoadBlock()
{
    if (Flush() != 0)
        return false;
    m_aBlock.resize(static_cast<std::size_t>(m_i32BlockSize));
    i32 i32Index = m_i32Position / m_i32BlockSize;
    i32 i32Start = i32Index * m_i32BlockSize;
    i32 i32Count = std::min(m_i32BlockSize, m_i32Size - i32Start);
    bool bLoaded = i32Count == 0 || TransferBlock(nullptr, m_aBlock.data(), i32Start, i32Count) == i32Count;
    m_i32BlockIndex = bLoaded ? i32Index : -1;
    return bLoaded;
}

i32 CKBlockStream::Read(void* a_pBytes, i32 a_i32Count)
{
    return Move(nullptr, static_cast<u8*>(a_pBytes), std::min(a_i32Count, m_i32Size - m_i32Position));
}

i32 CKBlockStream::Write(const void* a_pBytes, i32 a_i32Count)
{
    i32 i32Room = m_bWritable ? std::numeric_limits<i32>::max() - m_i32Position : 0;
    return Move(static_cast<const u8*>(a_pBytes), nullptr, std::min(a_i32Count, i32Room));
}

// From the source, or to the destination when there is no source.
i32 CKBlockStream::Move(const u8* a_pSource, u8* a_pDestination, i32 a_i32Count)
{
    i32 i32Done = 0;
    while (i32Done < a_i32Count)
    {
        const u8* pSource = a_pSource ? a_pSource + i32Done : nullptr;
        u8* pDestination = a_pSource ? nullptr : a_pDestination + i32Done;
        i32 i32Offset = m_i32Position % m_i32BlockSize;
        i32 i32Count = std::min(a_i32Count - i32Done, m_i32BlockSize - i32Offset);
        bool bCached = m_i32Position / m_i32BlockSize == m_i32BlockIndex;
        if (!bCached && i32Count == m_i32BlockSize)
        {
            if (TransferBlock(pSource, pDestination, m_i32Position, i32Count) != i32Count)
                break;
        }
        else
        {
            if (!bCached && !LoadBlock())
                break;
            u8* pCached = m_aBlock.data() + i32Offset;
            std::memcpy(pSource ? pCached : pDestination, pSource ? pSource : pCached,
                        static_cast<std::size_t>(i32Count));
            m_bDirty |= pSource != nullptr;
        }
        i32Done += i32Count;
        m_i32Position += i32Count;
        m_i32Size = std::max(m_i32Size, m_i32Position);
    }
    return i32Done;
}

i32 CKBlockStream::Flush()
{
    if (!m_bDirty)
        return 0;
    i32 i32Start = m_i32BlockIndex * m_i32BlockSize;
    i32 i32Count = std::min(m_i32BlockSize, m_i32Size - i32Start);
    if (TransferBlock(m_aBlock.data(), nullptr, i32Start, i32Count) != i32Count)
        return -1; // the changes stay, so that closing reports them too
    m_bDirty = false;
    return 0;
}
