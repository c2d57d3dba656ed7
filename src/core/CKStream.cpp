#include "core/CKStream.h"

#include <algorithm>
#include <cstdarg>
#include <cstdio>

i32 CKStream::Seek(i32 a_i32Offset, CKSeekFrom a_eFrom)
{
    i64 i64Target = a_i32Offset;
    if (a_eFrom == CKSeekFrom::Position)
        i64Target += Tell();
    else if (a_eFrom == CKSeekFrom::End)
        i64Target = i64(GetSize()) - a_i32Offset;
    if (i64Target < 0 || i64Target > GetSize())
        return -1;
    MoveTo(static_cast<i32>(i64Target));
    return 0;
}

i32 CKStream::ReadString(std::string& a_rText, i32 a_i32MaxLength)
{
    a_rText.clear();
    i16 i16Length = 0;
    i32 i32Count = Read(&i16Length, sizeof(i16Length));
    if (i32Count != sizeof(i16Length) || i16Length <= 0)
        return i32Count;
    a_rText.resize(static_cast<std::size_t>(i16Length));
    i32 i32Length = Read(a_rText.data(), i16Length);
    a_rText.resize(static_cast<std::size_t>(a_i32MaxLength < 0 ? i32Length : std::min(i32Length, a_i32MaxLength)));
    return i32Count + i32Length;
}

i32 CKStream::WriteWideString(const char16_t* a_szText)
{
    u32 ui32Length = a_szText ? static_cast<u32>(std::char_traits<char16_t>::length(a_szText)) : 0xFFFFFFFF;
    i32 i32Count = Write(&ui32Length, sizeof(ui32Length));
    return a_szText ? i32Count + Write(a_szText, static_cast<i32>(ui32Length * sizeof(char16_t))) : i32Count;
}

i32 CKStream::WriteText(std::string_view a_sText)
{
    std::string text;
    for (char c : a_sText)
        text += c == '\n' ? std::string_view("\r\n") : std::string_view(&c, 1);
    return Write(text.data(), static_cast<i32>(text.size()));
}

i32 CKStream::Printf(const char* a_szFormat, ...)
{
    std::va_list arguments;
    va_start(arguments, a_szFormat);
    std::va_list again;
    va_copy(again, arguments);
    std::string text(static_cast<std::size_t>(std::max(std::vsnprintf(nullptr, 0, a_szFormat, arguments), 0)), '\0');
    std::vsnprintf(text.data(), text.size() + 1, a_szFormat, again);
    va_end(again);
    va_end(arguments);
    return Write(text.data(), static_cast<i32>(text.size()));
}
