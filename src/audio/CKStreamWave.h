#pragma once

// The file that a stream plays.

#include "core/CKBaseObject.h"

#include <filesystem>
#include <memory>
#include <string>

class CKStreamWave : public CKClass<CKStreamWave, CKBaseObject, 12, 362>
{
public:
    void SetFileName(const std::string& a_sFileName) { m_sFileName = a_sFileName; } // opens nothing

    std::shared_ptr<const std::filesystem::path> FindFile(); // looks for each name once

    std::string m_sFileName; // below the data root

private:
    std::string m_sFoundName;
    std::shared_ptr<const std::filesystem::path> m_pFile;
};
