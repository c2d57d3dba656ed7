#include "core/CKText.h"

#include <algorithm>
#include <cstdio>
#include <cstring>

const char* GetFileNamePart(const char* a_pPath)
{
    const char* separator = std::strrchr(a_pPath, '\\');
    separator = separator ? separator : std::strrchr(a_pPath, '/');
    return separator ? separator + 1 : a_pPath;
}

bool GetExeFolder(std::string_view a_sCommandLine, std::string& a_rsFolder)
{
    std::string line(a_sCommandLine);
    std::transform(line.begin(), line.end(), line.begin(), [](char c) { return c >= 'A' && c <= 'Z' ? c + 32 : c; });
    std::string program =
        line.starts_with('"') ? line.substr(1, line.find('"', 1) - 1) : line.substr(0, line.find(".exe"));
    std::size_t separator = program.rfind('\\');
    if (separator == std::string::npos)
        return false;
    a_rsFolder = program.substr(0, separator + 1);
    return true;
}

// Characters of one width into a buffer of the other or the same; returns how many.
template <class To, class From>
static std::size_t CopyBounded(std::span<To> a_aTo, const From* a_pFrom)
{
    if (a_aTo.empty())
        return 0;
    std::size_t i = 0;
    for (; i + 1 < a_aTo.size() && a_pFrom[i]; ++i)
        a_aTo[i] = static_cast<To>(static_cast<std::make_unsigned_t<From>>(a_pFrom[i]));
    a_aTo[i] = 0;
    return i;
}

void CopyStringBounded(std::span<char> a_aTo, const char* a_pFrom)
{
    CopyBounded(a_aTo, a_pFrom);
}

void VFormatBounded(std::span<char> a_aTo, const char* a_pFormat, va_list a_Arguments)
{
    std::vsnprintf(a_aTo.data(), a_aTo.size(), a_pFormat, a_Arguments);
}

void FormatBounded(std::span<char> a_aTo, const char* a_pFormat, ...)
{
    va_list arguments;
    va_start(arguments, a_pFormat);
    VFormatBounded(a_aTo, a_pFormat, arguments);
    va_end(arguments);
}

std::size_t WStrLen(const char16_t* a_pText)
{
    return std::u16string_view(a_pText).size();
}

const char16_t* WStrChr(const char16_t* a_pText, char16_t a_Character)
{
    std::size_t position = std::u16string_view(a_pText).find(a_Character);
    return position == std::u16string_view::npos ? nullptr : a_pText + position;
}

i32 WStrCompare(const char16_t* a_pA, const char16_t* a_pB)
{
    i32 order = std::u16string_view(a_pA).compare(a_pB);
    return (order > 0) - (order < 0);
}

void WStrCopy(std::span<char16_t> a_aTo, const char16_t* a_pFrom)
{
    CopyBounded(a_aTo, a_pFrom);
}

void WStrCat(std::span<char16_t> a_aTo, const char16_t* a_pFrom)
{
    auto end = std::find(a_aTo.begin(), a_aTo.end(), u'\0');
    CopyBounded(a_aTo.subspan(end - a_aTo.begin()), a_pFrom);
}

void WStrToAnsi(std::span<char> a_aTo, const char16_t* a_pFrom)
{
    CopyBounded(a_aTo, a_pFrom);
}

void AnsiToWStr(std::span<char16_t> a_aTo, const char* a_pFrom)
{
    CopyBounded(a_aTo, a_pFrom);
}

std::size_t FormatWide(std::span<char16_t> a_aTo, const char* a_pFormat, ...)
{
    char text[256] = {};
    va_list arguments;
    va_start(arguments, a_pFormat);
    VFormatBounded(text, a_pFormat, arguments);
    va_end(arguments);
    return CopyBounded(a_aTo, text);
}

void WStrReplace(std::span<char16_t> a_aText, const char* a_pSearch, const char* a_pReplacement)
{
    auto widen = [](const char* a_pNarrow)
    {
        std::u16string wide(std::strlen(a_pNarrow) + 1, u'\0');
        wide.resize(CopyBounded(std::span(wide), a_pNarrow));
        return wide;
    };
    const std::u16string search = widen(a_pSearch);
    const std::u16string replacement = widen(a_pReplacement);
    if (search.empty())
        return;
    std::u16string text(a_aText.begin(), std::find(a_aText.begin(), a_aText.end(), u'\0'));
    for (std::size_t i = text.find(search); i != std::u16string::npos; i = text.find(search, i + replacement.size()))
        text.replace(i, search.size(), replacement);
    WStrCopy(a_aText, text.c_str());
}
