#include "audio/CKStreamWave.h"

#include "core/CKClass.h"
#include "core/CKFileManager.h"

static const CKClassDescriptor<CKStreamWave> s_Descriptor;

std::shared_ptr<const std::filesystem::path> CKStreamWave::FindFile()
{
    if (!m_pFile || m_sFoundName != m_sFileName)
    {
        m_sFoundName = m_sFileName;
        m_pFile = std::make_shared<const std::filesystem::path>(Pages().m_pFileManager->ResolvePath(m_sFileName));
    }
    return m_pFile;
}
