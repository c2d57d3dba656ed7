#pragma once

// The file that a stream plays.

#include "core/CKBaseObject.h"

#include <string>

class CKStreamWave : public CKClass<CKStreamWave, CKBaseObject, 12, 362>
{
public:
    void SetFileName(const std::string& a_sFileName) { m_sFileName = a_sFileName; } // opens nothing

    std::string m_sFileName; // below the data root
};
