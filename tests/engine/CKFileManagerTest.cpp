#include "core/CKFileManager.h"

#include "core/CKSaveDevice.h"
#include "core/CKYellowPages.h"
#include "engine/app/CKAppConfig.h"
#include "tests/support/TempFolder.h"

#include <gtest/gtest.h>

#include <fstream>

TEST(CKFileManagerTest, FindsNamesOfTheDataBelowTheRootOnly)
{
    TempFolder folder("CKFileManagerTest");
    std::filesystem::create_directories(folder.m_Path / "data/LVL003");
    std::ofstream(folder.m_Path / "data/LVL003/STR03_05.KWN") << "sector";
    std::ofstream(folder.m_Path / "secret") << "secret";
    CKFileManager files;
    files.SetDataRoot((folder.m_Path / "data").string());

    struct Case
    {
        std::string m_sName;
        bool m_bFound;
    };
    for (const Case& rCase : {
             Case{"LVL003\\str03_05.kwn", true},
             Case{files.GetDataRoot() + "LVL003/STR03_05.KWN", true},
             Case{"LVL003", false}, // a folder
             Case{"", false},
             Case{"..\\secret", false},
             Case{files.GetDataRoot() + "../secret", false},
             Case{(folder.m_Path / "secret").string(), false},
             Case{"\\LVL003\\STR03_05.KWN", false},
             Case{"C:\\secret", false},
         })
    {
        std::vector<u8> aBytes;
        EXPECT_EQ(rCase.m_bFound, files.Exists(rCase.m_sName)) << rCase.m_sName;
        EXPECT_EQ(rCase.m_bFound, files.ReadWholeFile(rCase.m_sName, aBytes)) << rCase.m_sName;
        EXPECT_EQ(rCase.m_bFound ? "sector" : "", std::string(aBytes.begin(), aBytes.end()));
        CKStream* pStream = files.Open(rCase.m_sName, CKStreamAccess::Read);
        EXPECT_EQ(rCase.m_bFound, pStream != nullptr) << rCase.m_sName;
        EXPECT_EQ(0, files.Close(pStream));
    }
    EXPECT_EQ(nullptr, files.Open("..\\new", CKStreamAccess::Write));
    EXPECT_FALSE(std::filesystem::exists(folder.m_Path / "new"));
}

TEST(CKSaveDeviceTest, KeepsOneFileBelowItsFolders)
{
    TempFolder folder("CKSaveDeviceTest");
    setenv("GAME_DOCUMENTS", folder.m_Path.c_str(), 1);
    CKAppConfig config;
    config.m_szPublisher = "Publisher";
    config.m_szClassName = "Some Title";
    config.m_szShortName = "Title";
    CKSaveDevice device;
    EXPECT_TRUE(device.Init(config.GetSaveFileName()));
    unsetenv("GAME_DOCUMENTS");
    const std::filesystem::path file = folder.m_Path / "Publisher/Some Title/Title.sav";

    CKUniqueId id;
    EXPECT_FALSE(device.FoldersExist());
    EXPECT_FALSE(device.ReadFileId(id));
    EXPECT_EQ(nullptr, device.OpenFile(CKStreamAccess::Write, 100));
    std::ofstream(folder.m_Path / "Publisher") << "in the way";
    EXPECT_FALSE(device.CreateFolders());
    std::filesystem::remove(folder.m_Path / "Publisher");
    EXPECT_TRUE(device.CreateFolders());
    EXPECT_TRUE(device.CreateFolders());

    CKStream* pStream = device.OpenFile(CKStreamAccess::Write, 12'300);
    ASSERT_NE(nullptr, pStream);
    EXPECT_EQ(0, pStream->Tell());
    const CKUniqueId written(1, 2, 3, 4);
    pStream->Write(&written, sizeof(written));
    EXPECT_FALSE(device.HasFile());
    EXPECT_EQ(0, device.CloseFile(pStream));
    EXPECT_EQ(12'300u, std::filesystem::file_size(file));
    EXPECT_TRUE(device.ReadFileId(id));
    EXPECT_EQ(written, id);

    std::filesystem::resize_file(file, 15); // cut off by a crash: it can be saved into all the same
    EXPECT_FALSE(device.ReadFileId(id));
    pStream = device.OpenFile(CKStreamAccess::Update, 12'300);
    ASSERT_NE(nullptr, pStream);
    EXPECT_EQ(0, pStream->Seek(12'299));
    EXPECT_EQ(0, device.CloseFile(pStream));
    EXPECT_GT(device.GetFreeSpace(), 0u);
}
