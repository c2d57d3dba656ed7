#include "core/CKBodyIo.h"

#include "core/CKClassRegistry.h"

#include <algorithm>
#include <cassert>
#include <cstdio>
#include <mutex>
#include <set>

namespace
{
// Platform data inside bodies: type, size of the payload, and a number that no other data start with.
struct ChunkHeader
{
    u32 m_ui32Type = 0;
    u32 m_ui32Size = 0;
    u32 m_ui32Magic = k_ui32Magic;

    static constexpr u32 k_ui32Magic = 0x4B48434B;
};

// Damage is told once per class, or a broken file would say the same ten thousand times.
void Report(CKFullClassId a_ClassId, const char* a_szWhat)
{
    static std::mutex s_Mutex;
    static std::set<std::pair<CKFullClassId, const char*>> s_Told;
    std::lock_guard lock(s_Mutex);
    if (!s_Told.emplace(a_ClassId, a_szWhat).second)
        return;
    if (a_ClassId != 0)
        std::fprintf(stderr, "data of class %u/%u: %s\n", GetCategoryOf(a_ClassId), GetClassIdOf(a_ClassId), a_szWhat);
    else
        std::fprintf(stderr, "data file: %s\n", a_szWhat);
}

void Report(const CKBaseObject* a_pObject, const char* a_szWhat)
{
    Report(a_pObject ? a_pObject->GetFullClassId() : 0, a_szWhat);
}
} // namespace

CKBodyIo CKBodyIo::Read(std::span<const u8> a_aBytes, CKRefReader* a_pRefs, CKLoadContext a_eContext, u32 a_ui32Origin)
{
    CKBodyIo io(Direction::Read, a_eContext, a_ui32Origin);
    io.m_pStart = io.m_pCursor = a_aBytes.data();
    io.m_pEnd = a_aBytes.data() + a_aBytes.size();
    io.m_pReader = a_pRefs;
    return io;
}

CKBodyIo CKBodyIo::Write(std::vector<u8>& a_raBytes, CKRefWriter* a_pRefs, CKLoadContext a_eContext, u32 a_ui32Origin)
{
    CKBodyIo io(Direction::Write, a_eContext, a_ui32Origin);
    io.m_paBytes = &a_raBytes;
    io.m_pWriter = a_pRefs;
    return io;
}

CKBodyIo CKBodyIo::Collect(CKRefCollector& a_rCollector, CKLoadContext a_eContext)
{
    CKBodyIo io(Direction::Collect, a_eContext);
    io.m_pCollector = &a_rCollector;
    return io;
}

void CKBodyIo::MarkDamaged(const char* a_szWhat)
{
    m_bDamaged = true;
    Report(m_pObject, a_szWhat);
}

// Nobody can tell where the next field begins, so the rest of the body or chunk reads as zeros.
void CKBodyIo::GiveUp(const char* a_szWhat)
{
    m_pCursor = m_pEnd;
    MarkDamaged(a_szWhat);
}

void CKBodyIo::WriteBytes(const void* a_pBytes, std::size_t a_Size)
{
    const u8* pBytes = static_cast<const u8*>(a_pBytes);
    m_paBytes->insert(m_paBytes->end(), pBytes, pBytes + a_Size);
}

void CKBodyIo::Text(std::string& a_rText, std::size_t a_MaxLength)
{
    i16 i16Length = static_cast<i16>(std::min<std::size_t>(a_rText.size(), k_LongestText));
    Field(i16Length);
    if (!IsReading())
    {
        if (a_rText.size() > k_LongestText)
            MarkDamaged("a text is too long");
        Raw(a_rText.data(), static_cast<std::size_t>(i16Length));
        return;
    }
    std::size_t length = i16Length > 0 ? static_cast<std::size_t>(i16Length) : 0;
    if (length > GetBytesLeft())
    {
        GiveUp("announces a longer text than there can be");
        length = 0;
    }
    a_rText.assign(reinterpret_cast<const char*>(m_pCursor), std::min(length, a_MaxLength));
    m_pCursor += length;
}

CKBaseObject* CKBodyIo::ReadReference()
{
    CKObjectRef ref = k_ui32NullRef;
    if (GetBytesLeft() < sizeof(ref))
    {
        GiveUp("ends too early");
        return nullptr;
    }
    Field(ref);
    if (ref == k_ui32NullRef)
        return nullptr;
    if (ref == k_ui32UidRef)
    {
        CKUniqueId uid;
        Field(uid);
        return m_pReader ? m_pReader->FindUidObject(uid) : nullptr;
    }
    return m_pReader ? m_pReader->ResolveRef(ref, m_eContext) : nullptr;
}

void CKBodyIo::WriteReference(const CKBaseObject* a_pObject)
{
    CKObjectRef ref = a_pObject && m_pWriter ? m_pWriter->GetObjectRef(a_pObject, m_eContext) : k_ui32NullRef;
    const CKUniqueId* pUid = ref == k_ui32UidRef ? a_pObject->GetUid() : nullptr;
    if (ref == k_ui32UidRef && !pUid)
        ref = k_ui32NullRef;
    WriteBytes(&ref, sizeof(ref));
    if (pUid)
        WriteBytes(pUid, sizeof(*pUid));
}

bool CKBodyIo::EnterChunk(u32 a_ui32Type, ChunkFrame& a_rFrame)
{
    ChunkHeader header;
    if (IsReading())
    {
        const u8* pBefore = m_pCursor;
        while (GetBytesLeft() >= sizeof(header))
        {
            std::memcpy(&header, m_pCursor, sizeof(header));
            if (header.m_ui32Magic != ChunkHeader::k_ui32Magic || header.m_ui32Size > GetBytesLeft() - sizeof(header))
                break;
            m_pCursor += sizeof(header);
            if (header.m_ui32Type == a_ui32Type)
            {
                a_rFrame.m_pOuterEnd = std::exchange(m_pEnd, m_pCursor + header.m_ui32Size);
                return true;
            }
            m_pCursor += header.m_ui32Size;
        }
        m_pCursor = pBefore;
        return false;
    }
    if (IsWriting())
    {
        header.m_ui32Type = a_ui32Type;
        WriteBytes(&header, sizeof(header));
        a_rFrame.m_Start = m_paBytes->size();
    }
    return true;
}

void CKBodyIo::LeaveChunk(const ChunkFrame& a_rFrame)
{
    if (IsReading())
    {
        m_pCursor = m_pEnd;
        m_pEnd = a_rFrame.m_pOuterEnd;
    }
    else if (IsWriting())
    {
        u32 ui32Size = static_cast<u32>(m_paBytes->size() - a_rFrame.m_Start);
        std::memcpy(m_paBytes->data() + a_rFrame.m_Start - sizeof(ChunkHeader) + offsetof(ChunkHeader, m_ui32Size),
                    &ui32Size, sizeof(ui32Size));
    }
}

// Null when the body can't end where it says.
const u8* CKBodyIo::ReadBodyEnd()
{
    u32 ui32End = 0;
    Field(ui32End);
    if (ui32End >= Tell() && ui32End - m_ui32Origin <= static_cast<std::size_t>(m_pEnd - m_pStart))
        return m_pStart + (ui32End - m_ui32Origin);
    MarkDamaged("a body ends outside the file");
    return nullptr;
}

void CKBodyIo::Body(CKBaseObject& a_rObject)
{
    const CKBaseObject* pOuter = std::exchange(m_pObject, &a_rObject);
    if (IsReading())
    {
        const u8* pOuterEnd = m_pEnd;
        const u8* pBodyEnd = ReadBodyEnd();
        if (pBodyEnd)
            m_pEnd = pBodyEnd;
        a_rObject.TransferBody(*this);
        if (pBodyEnd && m_pCursor != m_pEnd)
            Report(m_pObject, "a body is longer than what is read of it");
        if (pBodyEnd)
            m_pCursor = m_pEnd;
        m_pEnd = pOuterEnd;
    }
    else if (IsWriting())
    {
        std::size_t start = m_paBytes->size();
        Unused<u32>();
        a_rObject.TransferBody(*this);
        u32 ui32End = Tell();
        std::memcpy(m_paBytes->data() + start, &ui32End, sizeof(ui32End));
    }
    else
        a_rObject.TransferBody(*this);
    m_pObject = pOuter;
}

void CKBodyIo::SkipBody(CKFullClassId a_ClassId)
{
    assert(IsReading());
    Report(a_ClassId, "there is no such object, so its data are passed over");
    const u8* pBodyEnd = ReadBodyEnd();
    m_pCursor = pBodyEnd ? pBodyEnd : m_pEnd;
}

u32 CKBodyIo::Tell() const
{
    if (IsReading())
        return m_ui32Origin + static_cast<u32>(m_pCursor - m_pStart);
    return IsWriting() ? m_ui32Origin + static_cast<u32>(m_paBytes->size()) : 0;
}

void CKBodyIo::Seek(u32 a_ui32Position)
{
    assert(IsReading());
    m_pCursor =
        m_pStart + std::min<std::size_t>(a_ui32Position - m_ui32Origin, static_cast<std::size_t>(m_pEnd - m_pStart));
}
