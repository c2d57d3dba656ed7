#pragma once

// Knows the folders of the program and opens everything that is read or written. Any thread may call it.

#include "core/CKStream.h"

#include <filesystem>
#include <memory>
#include <vector>

class CKSaveDevice;

class CKFileManager
{
public:
    enum class Root : u8
    {
        Exe, // the program's own folder
        Data,
    };

    CKFileManager();
    ~CKFileManager();

    // These end in a slash.
    const std::string& GetExeFolder() const { return m_sExeFolder; }
    const std::string& GetDataRoot() const { return m_sDataRoot; }
    void SetDataRoot(const std::string& a_sFolder);

    // Names are spelled as in the game's data: backslashes, any letter case, with or without the root in front. A name
    // that leads out of the root finds nothing.
    bool ReadWholeFile(std::string_view a_sName, std::vector<u8>& a_raBytes, Root a_eRoot = Root::Data) const;
    bool Exists(std::string_view a_sName, Root a_eRoot = Root::Data) const;
    std::filesystem::path ResolvePath(std::string_view a_sName, Root a_eRoot = Root::Data) const;

    // Null when it can't be opened. Close also destroys the stream; 0 on success, otherwise some of what was written is
    // lost.
    CKStream* Open(std::string_view a_sName, CKStreamAccess a_eAccess, Root a_eRoot = Root::Data) const;
    CKStream* OpenPath(const std::filesystem::path& a_rPath, CKStreamAccess a_eAccess) const;
    i32 Close(CKStream* a_pStream) const;

    std::unique_ptr<CKSaveDevice> m_pSaveDevice;

private:
    std::string m_sExeFolder;
    std::string m_sDataRoot;
};
