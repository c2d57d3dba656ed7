#pragma once

// 8-bit texts (Latin-1) and the 16-bit texts of the localisation, both with a terminator. What is written into a buffer
// is cut to fit and terminated.

#include "core/CKTypes.h"

#include <cstdarg>
#include <span>
#include <string>
#include <string_view>

// The key of named values: byte i of the name, XORed into byte i mod 4.
constexpr u32 HashName(std::string_view a_sName)
{
    u32 hash = 0;
    for (std::size_t i = 0; i < a_sName.size(); ++i)
        hash ^= static_cast<u32>(static_cast<u8>(a_sName[i])) << (i % 4 * 8);
    return hash;
}

// What follows the last backslash, else the last slash, else the whole path.
const char* GetFileNamePart(const char* a_pPath);
// The folder, in lower case and with its last backslash, of the program that a command line starts. False if none.
bool GetExeFolder(std::string_view a_sCommandLine, std::string& a_rsFolder);

void CopyStringBounded(std::span<char> a_aTo, const char* a_pFrom);
void FormatBounded(std::span<char> a_aTo, const char* a_pFormat, ...) __attribute__((format(printf, 2, 3)));
void VFormatBounded(std::span<char> a_aTo, const char* a_pFormat, va_list a_Arguments);

std::size_t WStrLen(const char16_t* a_pText);
const char16_t* WStrChr(const char16_t* a_pText, char16_t a_Character); // null if there is none
i32 WStrCompare(const char16_t* a_pA, const char16_t* a_pB);            // -1, 0 or 1
void WStrCopy(std::span<char16_t> a_aTo, const char16_t* a_pFrom);
void WStrCat(std::span<char16_t> a_aTo, const char16_t* a_pFrom);
void WStrToAnsi(std::span<char> a_aTo, const char16_t* a_pFrom);
void AnsiToWStr(std::span<char16_t> a_aTo, const char* a_pFrom);
// Up to 255 characters; returns how many.
std::size_t FormatWide(std::span<char16_t> a_aTo, const char* a_pFormat, ...) __attribute__((format(printf, 2, 3)));
// Replaces every occurrence, from left to right.
void WStrReplace(std::span<char16_t> a_aText, const char* a_pSearch, const char* a_pReplacement);
