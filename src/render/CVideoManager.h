#pragma once

// Knows all films and which of them play.

#include "core/CKBaseObject.h"

class CVideoManager : public CKClass<CVideoManager, CKBaseObject, 13, 39>
{
public:
    void PauseAll() {} // and remembers which
    void ResumeAll() {}
};
