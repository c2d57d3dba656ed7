#pragma once

// The one file that holds all saved games. It lies in the user's documents folder, below two folders of its own.

#include "core/CKStream.h"
#include "core/CKUniqueId.h"

#include <filesystem>

class CKSaveDevice
{
public:
    static constexpr u32 k_ui32UnknownSpace = 0x0FFFFFFF;

    virtual ~CKSaveDevice() = default;

    // False when the user has no documents folder.
    bool Init();

    // What a medium that can be taken out would answer.
    virtual bool HasMediaChanged() const { return false; }
    virtual bool IsPresent() const { return true; }
    virtual bool IsBusy() const { return false; }
    virtual bool IsWritable() const { return true; }
    virtual bool BeginFileAccess(CKStream& a_rFile) { return true; }
    virtual bool EndFileAccess(CKStream& a_rFile) { return true; }

    // In KiB; k_ui32UnknownSpace when the system doesn't tell.
    virtual u32 GetFreeSpace() const;
    bool IsFreeSpaceAtMost(u32 a_ui32Space) const { return GetFreeSpace() <= a_ui32Space; }

    bool CreateFolders() const;
    bool FoldersExist() const;

    // Null when it can't be opened. A file opened for writing is filled up with zeros to the size.
    CKStream* OpenFile(CKStreamAccess a_eAccess, i32 a_i32Size = 0) const;
    i32 CloseFile(CKStream* a_pFile) const; // 0 on success
    // The id at the start of the file; false when there is none.
    bool ReadFileId(CKUniqueId& a_rId) const;

private:
    std::filesystem::path m_DocumentsFolder;
    std::filesystem::path m_FilePath;
};
