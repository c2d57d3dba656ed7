#pragma once

// Who speaks, and whether it can be read too.

#include "core/CKBaseObject.h"

class CKLocText;

class CKSrvSekensorBase : public CKSrvBase
{
public:
    static CKSrvSekensorBase* Get(); // null while the engine doesn't run

    virtual const CKLocText* GetCurrentLineText() const = 0; // null while nobody speaks
    virtual void SetSubtitlesEnabled(bool a_bEnabled) = 0;
};
