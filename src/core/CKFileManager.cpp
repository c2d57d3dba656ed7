#include "core/CKFileManager.h"

#include "core/CKFileStream.h"
#include "core/CKMemoryStream.h"
#include "core/CKSaveDevice.h"
#include "platform/Process.h"

#include <limits>

namespace
{
bool IsSeparator(char a_c)
{
    return a_c == '/' || a_c == '\\';
}

template <class Stream, class Target>
CKStream* OpenStream(Target& a_rTarget, CKStreamAccess a_eAccess)
{
    auto pStream = std::make_unique<Stream>();
    return pStream->Open(a_rTarget, a_eAccess) ? pStream.release() : nullptr;
}
} // namespace

CKFileManager::CKFileManager()
    : m_pSaveDevice(std::make_unique<CKSaveDevice>()), m_sExeFolder(platform::GetExecutableFolder().string() + '/')
{
}

CKFileManager::~CKFileManager() = default;

void CKFileManager::SetDataRoot(const std::string& a_sFolder)
{
    m_sDataRoot = a_sFolder;
    if (!m_sDataRoot.empty() && !IsSeparator(m_sDataRoot.back()))
        m_sDataRoot += '/';
}

std::filesystem::path CKFileManager::ResolvePath(std::string_view a_sName, Root a_eRoot) const
{
    const std::string& sRoot = a_eRoot == Root::Exe ? m_sExeFolder : m_sDataRoot;
    if (a_sName.starts_with(sRoot))
        a_sName.remove_prefix(sRoot.size());
    bool bAbsolute = a_sName.empty() || IsSeparator(a_sName.front()) || a_sName.find(':') != a_sName.npos;
    return bAbsolute ? std::filesystem::path() : platform::ResolveName(sRoot, a_sName);
}

bool CKFileManager::Exists(std::string_view a_sName, Root a_eRoot) const
{
    std::error_code error;
    return std::filesystem::is_regular_file(ResolvePath(a_sName, a_eRoot), error);
}

bool CKFileManager::ReadWholeFile(std::string_view a_sName, std::vector<u8>& a_raBytes, Root a_eRoot) const
{
    platform::File file;
    if (!file.Open(ResolvePath(a_sName, a_eRoot), platform::FileMode::Read) ||
        file.GetSize() > std::numeric_limits<i32>::max())
        return false;
    a_raBytes.resize(file.GetSize());
    return file.Read(0, std::as_writable_bytes(std::span(a_raBytes))) == a_raBytes.size();
}

CKStream* CKFileManager::Open(std::string_view a_sName, CKStreamAccess a_eAccess, Root a_eRoot) const
{
    return OpenPath(ResolvePath(a_sName, a_eRoot), a_eAccess);
}

CKStream* CKFileManager::OpenPath(const std::filesystem::path& a_rPath, CKStreamAccess a_eAccess) const
{
    return OpenStream<CKFileStream>(a_rPath, a_eAccess);
}

i32 CKFileManager::Close(CKStream* a_pStream) const
{
    std::unique_ptr<CKStream> pStream(a_pStream);
    return pStream ? pStream->Close() : 0;
}
