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

    // The file lies below the documents folder. False when the user has none.
    bool Init(const std::filesystem::path& a_rFile);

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

    // Null when it can't be opened. What is written goes into a draft beside the file, filled up with zeros to the
    // size, which takes the file's place when it is closed.
    CKStream* OpenFile(CKStreamAccess a_eAccess, i32 a_i32Size = 0);
    i32 CloseFile(CKStream* a_pFile);    // 0 on success; otherwise the file is as it was
    void DiscardFile(CKStream* a_pFile); // closes it and leaves the file as it was

    bool KeepCopy() const; // of the file, beside it and under a name of its own

    bool HasFile() const; // long enough to hold an id, whether it can be read or not
    // The id at the start of the file; false when there is none.
    bool ReadFileId(CKUniqueId& a_rId);

private:
    CKStream* OpenDraft(CKStreamAccess a_eAccess, i32 a_i32Size);
    std::filesystem::path GetDraftPath() const;
    void RemoveDraft() const;

    std::filesystem::path m_DocumentsFolder;
    std::filesystem::path m_FilePath;
    CKStream* m_pDraft = nullptr; // while it is open
};
