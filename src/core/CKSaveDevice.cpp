#include "core/CKSaveDevice.h"

#include "core/CKFileManager.h"
#include "core/CKYellowPages.h"
#include "platform/File.h"
#include "platform/Process.h"

#include <algorithm>
#include <array>
#include <limits>
#include <utility>

namespace
{
// Appends zeros up to the size and returns to the start.
bool FillUp(CKStream& a_rFile, i32 a_i32Size)
{
    static constexpr std::array<u8, 8192> k_aZeros = {};
    a_rFile.Seek(0, CKSeekFrom::End);
    while (a_rFile.Tell() < a_i32Size)
    {
        i32 i32Count = std::min(a_i32Size - a_rFile.Tell(), i32(k_aZeros.size()));
        if (a_rFile.Write(k_aZeros.data(), i32Count) != i32Count)
            return false;
    }
    return a_rFile.Flush() == 0 && a_rFile.Seek(0) == 0;
}
} // namespace

bool CKSaveDevice::Init(const std::filesystem::path& a_rFile)
{
    m_DocumentsFolder = platform::GetDocumentsFolder(a_rFile);
    m_FilePath = m_DocumentsFolder / a_rFile;
    return !m_DocumentsFolder.empty();
}

u32 CKSaveDevice::GetFreeSpace() const
{
    std::error_code error;
    std::filesystem::space_info space = std::filesystem::space(m_DocumentsFolder, error);
    if (error)
        return k_ui32UnknownSpace;
    return static_cast<u32>(std::min<u64>(space.available / 1024, std::numeric_limits<u32>::max()));
}

bool CKSaveDevice::CreateFolders() const
{
    std::error_code error;
    std::filesystem::create_directories(m_FilePath.parent_path(), error);
    return FoldersExist();
}

bool CKSaveDevice::FoldersExist() const
{
    std::error_code error;
    return std::filesystem::is_directory(m_FilePath.parent_path(), error);
}

CKStream* CKSaveDevice::OpenFile(CKStreamAccess a_eAccess, i32 a_i32Size)
{
    if (a_eAccess == CKStreamAccess::Read)
        return Pages().m_pFileManager->OpenPath(m_FilePath, a_eAccess);
    return OpenDraft(a_eAccess, a_i32Size);
}

CKStream* CKSaveDevice::OpenDraft(CKStreamAccess a_eAccess, i32 a_i32Size)
{
    RemoveDraft(); // of a save that never ended
    std::error_code error;
    if (a_eAccess == CKStreamAccess::Write || std::filesystem::copy_file(m_FilePath, GetDraftPath(), error))
        m_pDraft = Pages().m_pFileManager->OpenPath(GetDraftPath(), a_eAccess);
    if (!m_pDraft || !FillUp(*m_pDraft, a_i32Size))
        DiscardFile(m_pDraft);
    return m_pDraft;
}

i32 CKSaveDevice::CloseFile(CKStream* a_pFile)
{
    if (!a_pFile || a_pFile != m_pDraft)
        return Pages().m_pFileManager->Close(a_pFile);
    if (Pages().m_pFileManager->Close(std::exchange(m_pDraft, nullptr)) == 0 &&
        platform::ReplaceFile(GetDraftPath(), m_FilePath))
        return 0;
    RemoveDraft();
    return -1;
}

void CKSaveDevice::DiscardFile(CKStream* a_pFile)
{
    if (a_pFile == m_pDraft)
    {
        m_pDraft = nullptr;
        RemoveDraft();
    }
    Pages().m_pFileManager->Close(a_pFile);
}

std::filesystem::path CKSaveDevice::GetDraftPath() const
{
    return std::filesystem::path(m_FilePath) += ".new";
}

void CKSaveDevice::RemoveDraft() const
{
    std::error_code error;
    std::filesystem::remove(GetDraftPath(), error);
}

bool CKSaveDevice::KeepCopy() const
{
    std::error_code error;
    for (i32 i = 1; !error; ++i)
    {
        const auto copy = std::filesystem::path(m_FilePath) += ".old" + std::to_string(i);
        if (std::filesystem::copy_file(m_FilePath, copy, std::filesystem::copy_options::skip_existing, error))
            return true;
    }
    return false;
}

bool CKSaveDevice::HasFile() const
{
    std::error_code error;
    return std::filesystem::file_size(m_FilePath, error) >= sizeof(CKUniqueId) && !error;
}

bool CKSaveDevice::ReadFileId(CKUniqueId& a_rId)
{
    CKStream* pFile = OpenFile(CKStreamAccess::Read);
    if (!pFile)
        return false;
    bool bRead = pFile->Read(&a_rId, sizeof(a_rId)) == sizeof(a_rId);
    return CloseFile(pFile) == 0 && bRead;
}
