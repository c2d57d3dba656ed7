#pragma once

// How an object's fields lie in a file. A class lists them once, in its TransferBody, and the same list reads a body,
// writes it, and collects the objects that it refers to.
//
// Reading never leaves the body: what is missing or can't be true (a count larger than the bytes left, a reference to
// an object of another class) reads as zeros and marks the data as damaged. So does writing a list or a text that
// couldn't be read again.

#include "core/CKBaseObject.h"
#include "core/CKMath.h"

#include <array>
#include <cstring>
#include <limits>
#include <span>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

// A reference in a file: the full class id in bits 0-16, above it the index among the file's objects of that class.
using CKObjectRef = u32;

constexpr CKObjectRef k_ui32NullRef = 0xFFFFFFFF;
constexpr CKObjectRef k_ui32UidRef = 0xFFFFFFFD; // a unique id follows
constexpr u32 k_ui32RefIndexShift = 17;
constexpr u32 k_ui32RefIndexCount = 1 << (32 - k_ui32RefIndexShift);

// Null for an index that doesn't fit.
constexpr CKObjectRef MakeObjectRef(CKFullClassId a_ClassId, u32 a_ui32Index)
{
    return a_ui32Index < k_ui32RefIndexCount ? a_ClassId | a_ui32Index << k_ui32RefIndexShift : k_ui32NullRef;
}
constexpr CKFullClassId GetClassOfRef(CKObjectRef a_Ref)
{
    return a_Ref & ((1 << k_ui32RefIndexShift) - 1);
}
constexpr u32 GetIndexOfRef(CKObjectRef a_Ref)
{
    return a_Ref >> k_ui32RefIndexShift;
}

// Turns references into objects. The context tells which file's objects they count.
class CKRefReader
{
public:
    virtual CKBaseObject* ResolveRef(CKObjectRef a_Ref, CKLoadContext a_eContext) = 0;
    virtual CKBaseObject* FindUidObject(const CKUniqueId& a_rUid) = 0;

protected:
    ~CKRefReader() = default;
};

class CKRefWriter
{
public:
    // k_ui32UidRef for an object that is known by its unique id.
    virtual CKObjectRef GetObjectRef(const CKBaseObject* a_pObject, CKLoadContext a_eContext) = 0;

protected:
    ~CKRefWriter() = default;
};

class CKRefCollector
{
public:
    virtual void CollectRef(CKBaseObject& a_rObject) = 0;

protected:
    ~CKRefCollector() = default;
};

// Records whose bytes in memory are their bytes in files. Others of that kind specialise this beside their definition.
template <class T>
inline constexpr bool k_bPlainInFile = (std::is_arithmetic_v<T> && !std::is_same_v<T, bool>) || std::is_enum_v<T>;
template <>
inline constexpr bool k_bPlainInFile<CKVector2> = true;
template <>
inline constexpr bool k_bPlainInFile<CKVector3> = true;
template <>
inline constexpr bool k_bPlainInFile<CKQuaternion> = true;
template <>
inline constexpr bool k_bPlainInFile<CKBox> = true;
template <>
inline constexpr bool k_bPlainInFile<CKSphere> = true;
template <>
inline constexpr bool k_bPlainInFile<CKColour> = true;
template <>
inline constexpr bool k_bPlainInFile<CKColourF> = true;
template <>
inline constexpr bool k_bPlainInFile<CKUniqueId> = true;

class CKBodyIo
{
public:
    // Reads a file or save block that lies in memory. The origin is the position of the first byte in its stream.
    static CKBodyIo Read(std::span<const u8> a_aBytes, CKRefReader* a_pRefs, CKLoadContext a_eContext,
                         u32 a_ui32Origin = 0);
    // Appends to a buffer.
    static CKBodyIo Write(std::vector<u8>& a_raBytes, CKRefWriter* a_pRefs, CKLoadContext a_eContext,
                          u32 a_ui32Origin = 0);
    // Moves no bytes: hands every object that is referred to to the collector, and sets counts to what their lists
    // hold.
    static CKBodyIo Collect(CKRefCollector& a_rCollector, CKLoadContext a_eContext);

    bool IsReading() const { return m_eDirection == Direction::Read; }
    bool IsWriting() const { return m_eDirection == Direction::Write; }
    bool IsCollecting() const { return m_eDirection == Direction::Collect; }
    CKLoadContext GetContext() const { return m_eContext; }
    bool IsIn(CKLoadContext a_eContext) const { return m_eContext == a_eContext; }

    // Numbers, bools (a byte), vectors, ids, arrays, texts, references (pointers to objects), and records that have a
    // TransferBody of their own. An 8-bit text is a 16-bit length and its bytes, a 16-bit text a 32-bit length.
    // What comes from the platform has a function TransferBody(CKBodyIo&, record&) in one of the rooms.
    template <class... T>
    void Fields(T&... a_rFields)
    {
        (Field(a_rFields), ...);
    }

    // The count stands elsewhere in the body. A count that can't be true becomes 0, and so does the rest of the body.
    template <class List, class Count>
    void Elements(List& a_rList, Count&& a_rCount);
    template <class Count, class List>
    void Counted(List& a_rList);
    // Each element by a function (CKBodyIo&, element&).
    template <class List, class Count, class Function>
    void Records(List& a_rList, Count&& a_rCount, Function a_Function);
    template <class Count, class List, class Function>
    void CountedRecords(List& a_rList, Function a_Function);
    // All elements that the list has, last one first.
    template <class List>
    void Reversed(List& a_rList);

    // A value that nobody uses.
    template <class T>
    void Unused(T a_Value = {})
    {
        Field(a_Value);
    }
    void Raw(void* a_pBytes, std::size_t a_Size);
    // A reference in a field of a base class where only objects of class T may stand.
    template <class T, class Base>
    void ReferenceAs(Base*& a_rpObject)
    {
        T* pObject = static_cast<T*>(a_rpObject);
        Reference(pObject);
        a_rpObject = pObject;
    }
    // An 8-bit text cut to a length.
    void Text(std::string& a_rText, std::size_t a_MaxLength);

    // A block of platform data with a header. Reading skips other chunks up to it; a miss answers false and puts the
    // position back. Writing calls the function always: a caller that has nothing to store leaves the chunk out.
    template <class Function>
    bool Chunk(u32 a_ui32Type, Function a_Function);

    // The object's body behind the position of its end. Reading goes on there, whatever the class has read.
    void Body(CKBaseObject& a_rObject);
    static constexpr std::size_t k_LeastBodySize = sizeof(u32);
    // Passes over the body of an object that doesn't exist, and says so once per class. 0: the class isn't known.
    void SkipBody(CKFullClassId a_ClassId);

    // In bytes from the start of the stream.
    u32 Tell() const;
    void Seek(u32 a_ui32Position);
    // Up to the end of the body or chunk.
    std::size_t GetBytesLeft() const { return static_cast<std::size_t>(m_pEnd - m_pCursor); }

    // Something couldn't be true, in this body or an earlier one.
    bool IsDamaged() const { return m_bDamaged; }
    void MarkDamaged(const char* a_szWhat);

private:
    enum class Direction : u8
    {
        Read,
        Write,
        Collect
    };
    struct ChunkFrame
    {
        const u8* m_pOuterEnd = nullptr;
        std::size_t m_Start = 0;
    };

    static constexpr std::size_t k_LongestText = 0x7FFF;

    CKBodyIo(Direction a_eDirection, CKLoadContext a_eContext, u32 a_ui32Origin = 0)
        : m_eDirection(a_eDirection), m_eContext(a_eContext), m_ui32Origin(a_ui32Origin)
    {
    }

    template <class T>
    void Field(T& a_rField);
    template <class T>
    void Reference(T*& a_rpObject);
    template <class List, class Count>
    bool MatchCount(List& a_rList, Count&& a_rCount);
    template <class List, class Count>
    bool ResizeToCount(List& a_rList, Count&& a_rCount);
    template <class List, class Count>
    bool CheckCount(const List& a_rList, Count&& a_rCount);
    template <class T>
    static constexpr std::size_t GetLeastSize();

    void GiveUp(const char* a_szWhat);
    const u8* ReadBodyEnd();
    CKBaseObject* ReadReference();
    void WriteReference(const CKBaseObject* a_pObject);
    void WriteBytes(const void* a_pBytes, std::size_t a_Size);
    bool EnterChunk(u32 a_ui32Type, ChunkFrame& a_rFrame);
    void LeaveChunk(const ChunkFrame& a_rFrame);

    Direction m_eDirection;
    bool m_bDamaged = false;
    CKLoadContext m_eContext;
    u32 m_ui32Origin;
    const u8* m_pCursor = nullptr; // reading
    const u8* m_pEnd = nullptr;
    const u8* m_pStart = nullptr;
    const CKBaseObject* m_pObject = nullptr; // whose body is being read
    std::vector<u8>* m_paBytes = nullptr;    // writing
    CKRefReader* m_pReader = nullptr;
    CKRefWriter* m_pWriter = nullptr;
    CKRefCollector* m_pCollector = nullptr;
};

inline void CKBodyIo::Raw(void* a_pBytes, std::size_t a_Size)
{
    if (m_eDirection == Direction::Read)
    {
        if (a_Size <= GetBytesLeft()) [[likely]]
        {
            std::memcpy(a_pBytes, m_pCursor, a_Size);
            m_pCursor += a_Size;
            return;
        }
        std::memset(a_pBytes, 0, a_Size);
        GiveUp("ends too early");
    }
    else if (m_eDirection == Direction::Write)
        WriteBytes(a_pBytes, a_Size);
}

namespace CKBodyIoDetail
{
template <class T>
inline constexpr bool k_bArray = false;
template <class T, std::size_t N>
inline constexpr bool k_bArray<std::array<T, N>> = true;

template <class Count>
concept Settable = std::is_lvalue_reference_v<Count> && !std::is_const_v<std::remove_reference_t<Count>>;

template <class T>
concept HasBody = requires(T& a_rRecord, CKBodyIo& a_rIo)
{
    a_rRecord.TransferBody(a_rIo);
};

template <class T>
concept HasBodyFunction = requires(T& a_rRecord, CKBodyIo& a_rIo)
{
    TransferBody(a_rIo, a_rRecord);
};
} // namespace CKBodyIoDetail

template <class T>
void CKBodyIo::Field(T& a_rField)
{
    if constexpr (k_bPlainInFile<T>)
        Raw(&a_rField, sizeof(T));
    else if constexpr (std::is_same_v<T, CKMatrix>)
    {
        if (IsWriting())
            UpdateMatrixFlags(a_rField); // readers rely on them
        Raw(&a_rField, sizeof(T));
    }
    else if constexpr (std::is_same_v<T, bool>)
    {
        u8 ui8Value = a_rField;
        Raw(&ui8Value, 1);
        if (IsReading())
            a_rField = ui8Value != 0;
    }
    else if constexpr (std::is_pointer_v<T>)
        Reference(a_rField);
    else if constexpr (CKBodyIoDetail::k_bArray<T>)
    {
        if constexpr (k_bPlainInFile<typename T::value_type>)
            Raw(a_rField.data(), sizeof(T));
        else
            for (auto& rElement : a_rField)
                Field(rElement);
    }
    else if constexpr (std::is_same_v<T, std::string>)
        Text(a_rField, k_LongestText);
    else if constexpr (std::is_same_v<T, std::u16string>)
    {
        if (GetBytesLeft() >= 4 && std::memcmp(m_pCursor, &k_ui32NullRef, 4) == 0) // no text at all
        {
            m_pCursor += 4;
            a_rField.clear();
        }
        else
            Counted<u32>(a_rField);
    }
    else if constexpr (CKBodyIoDetail::HasBodyFunction<T>)
        TransferBody(*this, a_rField);
    else
    {
        static_assert(CKBodyIoDetail::HasBody<T>, "no file form is known for this type");
        a_rField.TransferBody(*this);
    }
}

template <class T>
void CKBodyIo::Reference(T*& a_rpObject)
{
    if (IsReading())
    {
        CKBaseObject* pObject = ReadReference();
        if constexpr (std::is_same_v<T, CKBaseObject>)
            a_rpObject = pObject;
        else
        {
            a_rpObject = CastTo<T>(pObject);
            if (pObject && !a_rpObject)
                MarkDamaged("refers to an object of another class");
        }
    }
    else if (IsWriting())
        WriteReference(a_rpObject);
    else if (a_rpObject)
        m_pCollector->CollectRef(*a_rpObject);
}

// The fewest bytes that an element can take in a file: what a count is checked against.
template <class T>
constexpr std::size_t CKBodyIo::GetLeastSize()
{
    if constexpr (k_bPlainInFile<T> || std::is_same_v<T, CKMatrix>)
        return sizeof(T);
    else if constexpr (std::is_pointer_v<T> || std::is_same_v<T, std::u16string>)
        return 4;
    else if constexpr (std::is_same_v<T, std::string>)
        return 2;
    else
        return 1;
}

// False: there are no elements to transfer.
template <class List, class Count>
bool CKBodyIo::MatchCount(List& a_rList, Count&& a_rCount)
{
    return IsReading() ? ResizeToCount(a_rList, std::forward<Count>(a_rCount))
                       : CheckCount(a_rList, std::forward<Count>(a_rCount));
}

template <class List, class Count>
bool CKBodyIo::ResizeToCount(List& a_rList, Count&& a_rCount)
{
    const std::size_t count = static_cast<std::size_t>(a_rCount);
    bool bGood = count <= GetBytesLeft() / GetLeastSize<typename List::value_type>();
    if constexpr (CKBodyIoDetail::k_bArray<List>)
        bGood = bGood && count <= a_rList.size();
    else
        a_rList.resize(bGood ? count : 0);
    if (bGood)
        return true;
    GiveUp("announces more elements than there can be");
    if constexpr (CKBodyIoDetail::Settable<Count>)
        a_rCount = 0;
    return false;
}

template <class List, class Count>
bool CKBodyIo::CheckCount(const List& a_rList, Count&& a_rCount)
{
    if constexpr (CKBodyIoDetail::Settable<Count> && !CKBodyIoDetail::k_bArray<List>)
    {
        using Number = std::remove_reference_t<Count>;
        if (IsCollecting())
            a_rCount = static_cast<Number>(a_rList.size());
        if (a_rList.size() > static_cast<std::size_t>(std::numeric_limits<Number>::max()))
            MarkDamaged("a list is too long for its count");
    }
    const bool bGood = static_cast<std::size_t>(a_rCount) <= a_rList.size();
    if (!bGood && IsWriting())
        MarkDamaged("a list is shorter than its count");
    return bGood;
}

template <class List, class Count>
void CKBodyIo::Elements(List& a_rList, Count&& a_rCount)
{
    using Value = typename List::value_type;
    if (!MatchCount(a_rList, std::forward<Count>(a_rCount)))
        return;
    std::size_t count = static_cast<std::size_t>(a_rCount);
    if constexpr (k_bPlainInFile<Value>)
    {
        if (count != 0)
            Raw(a_rList.data(), count * sizeof(Value));
    }
    else
        for (std::size_t i = 0; i < count; ++i)
            Field(a_rList[i]);
}

template <class Count, class List>
void CKBodyIo::Counted(List& a_rList)
{
    Count count = static_cast<Count>(a_rList.size());
    Field(count);
    Elements(a_rList, count);
}

template <class List, class Count, class Function>
void CKBodyIo::Records(List& a_rList, Count&& a_rCount, Function a_Function)
{
    if (!MatchCount(a_rList, std::forward<Count>(a_rCount)))
        return;
    std::size_t count = static_cast<std::size_t>(a_rCount);
    for (std::size_t i = 0; i < count; ++i)
        a_Function(*this, a_rList[i]);
}

template <class Count, class List, class Function>
void CKBodyIo::CountedRecords(List& a_rList, Function a_Function)
{
    Count count = static_cast<Count>(a_rList.size());
    Field(count);
    Records(a_rList, count, a_Function);
}

template <class List>
void CKBodyIo::Reversed(List& a_rList)
{
    for (std::size_t i = a_rList.size(); i-- > 0;)
        Field(a_rList[i]);
}

template <class Function>
bool CKBodyIo::Chunk(u32 a_ui32Type, Function a_Function)
{
    ChunkFrame frame;
    if (!EnterChunk(a_ui32Type, frame))
        return false;
    a_Function(*this);
    LeaveChunk(frame);
    return true;
}
