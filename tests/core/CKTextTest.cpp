#include "core/CKText.h"

#include <gtest/gtest.h>

TEST(CKText, NameHashes)
{
    EXPECT_EQ(HashName(""), 0u);
    EXPECT_EQ(HashName("abc"), 0x00636261u);
    EXPECT_EQ(HashName("abcde"), 0x64636204u);
    EXPECT_EQ(HashName("\xE9"), 0xE9u);
}

TEST(CKText, PathsAndProgramFolders)
{
    EXPECT_STREQ(GetFileNamePart("a/b\\c.txt"), "c.txt");
    EXPECT_STREQ(GetFileNamePart("a/b/c.txt"), "c.txt");
    EXPECT_STREQ(GetFileNamePart("c.txt"), "c.txt");
    EXPECT_STREQ(GetFileNamePart("a\\"), "");

    struct
    {
        const char *line, *folder; // null: none
    } cases[] = {
        {"\"C:\\Program Files\\Game\\Game.exe\" -x \"D:\\y\"", "c:\\program files\\game\\"},
        {"C:\\Game\\Game.EXE -path D:\\y", "c:\\game\\"},
        {"\"C:\\Game\\Game.exe", "c:\\game\\"},
        {"game.exe C:\\y", nullptr},
        {"", nullptr},
    };
    for (const auto& [line, folder] : cases)
    {
        std::string found;
        EXPECT_EQ(GetExeFolder(line, found), folder != nullptr) << line;
        EXPECT_EQ(found, folder ? folder : "") << line;
    }
}

TEST(CKText, WritesStayInTheirBuffer)
{
    char narrow[10];
    CopyStringBounded(narrow, "twelve chars");
    EXPECT_STREQ(narrow, "twelve ch");
    FormatBounded(narrow, "%d of %d", 12345, 67890);
    EXPECT_STREQ(narrow, "12345 of ");

    char16_t wide[8];
    WStrCopy(wide, u"abc");
    WStrCat(wide, u"defghijk");
    EXPECT_EQ(std::u16string(wide), u"abcdefg");
    WStrCat(wide, u"more");
    EXPECT_EQ(std::u16string(wide), u"abcdefg");
    EXPECT_EQ(FormatWide(wide, "%03d\xE9", 7), 4u);
    EXPECT_EQ(std::u16string(wide), u"007\u00E9");
    WStrCopy({wide, 0}, u"nothing");
    EXPECT_EQ(std::u16string(wide), u"007\u00E9");
    char16_t large[400];
    EXPECT_EQ(FormatWide(large, "%300d", 1), 255u);

    WStrToAnsi(narrow, u"\u00E9\u0141");
    EXPECT_STREQ(narrow, "\xE9\x41");
}

TEST(CKText, WideComparisons)
{
    EXPECT_EQ(WStrCompare(u"ab", u"abc"), -1);
    EXPECT_EQ(WStrCompare(u"abc", u"abc"), 0);
    EXPECT_EQ(WStrCompare(u"\u9000", u"abc"), 1);
    const char16_t* text = u"abcb";
    EXPECT_EQ(WStrChr(text, u'b'), text + 1);
    EXPECT_EQ(WStrChr(text, u'x'), nullptr);
}

TEST(CKText, ReplacingKeepsTheRest)
{
    struct
    {
        const char16_t* text;
        const char *search, *replacement;
        const char16_t* expected;
    } cases[] = {
        {u"c\u0153ur %1 %1", "%1", "12", u"c\u0153ur 12 12"},
        {u"aaa", "aa", "a", u"aa"},
        {u"aaa", "a", "aa", u"aaaaaa"},
        {u"aaa", "", "b", u"aaa"},
        {u"0123456789", "5", "five and more", u"01234five and m"},
    };
    for (const auto& [text, search, replacement, expected] : cases)
    {
        char16_t buffer[16];
        WStrCopy(buffer, text);
        WStrReplace(buffer, search, replacement);
        EXPECT_EQ(std::u16string(buffer), expected);
    }
}
