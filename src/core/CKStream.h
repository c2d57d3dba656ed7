#pragma once

// Bytes of an open file or of a memory buffer, read and written at a position. The file manager opens and closes them.
// They know nothing of objects: CKBodyIo reads and writes those in memory.

#include "core/CKTypes.h"

#include <string>
#include <string_view>

enum class CKStreamAccess : u8
{
    Read,   // what exists
    Write,  // new and empty
    Update, // what exists, for reading and writing
};

enum class CKSeekFrom : u8
{
    Start,
    Position,
    End, // backwards: an offset of 4 is four bytes before the end
};

class CKStream
{
public:
    CKStream() = default;
    CKStream(const CKStream&) = delete;
    CKStream& operator=(const CKStream&) = delete;
    virtual ~CKStream() = default;

    // 0 on success; otherwise some of what was written is lost.
    virtual i32 Close() = 0;

    // Answer the bytes moved: fewer than asked for at the end of the data and after a failure.
    virtual i32 Read(void* a_pBytes, i32 a_i32Count) = 0;
    virtual i32 Write(const void* a_pBytes, i32 a_i32Count) = 0;

    // 0 on success. A target outside the data is refused and changes nothing.
    i32 Seek(i32 a_i32Offset, CKSeekFrom a_eFrom = CKSeekFrom::Start);
    virtual i32 Tell() const = 0;
    virtual i32 GetSize() const = 0;
    bool IsEof() const { return Tell() >= GetSize(); }
    virtual i32 Flush() { return 0; } // 0 on success

    // A signed 16-bit length and that many bytes; a negative length is an empty text. The text is cut to a length that
    // isn't negative; the stream passes over the rest. Answers the bytes read.
    i32 ReadString(std::string& a_rText, i32 a_i32MaxLength = -1);
    // A 32-bit length in units and the units; 0xFFFFFFFF alone for a null text. Answers the bytes written.
    i32 WriteWideString(const char16_t* a_szText);

    // Answer the bytes written. Text files end their lines with "\r\n", memory keeps the text as it is.
    virtual i32 WriteText(std::string_view a_sText);
    i32 Printf(const char* a_szFormat, ...) __attribute__((format(printf, 2, 3)));

protected:
    virtual void MoveTo(i32 a_i32Position) = 0; // 0 to the size
};
