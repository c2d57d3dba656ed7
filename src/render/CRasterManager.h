#pragma once

// The level's named textures that the program draws itself, and the translated ones.

#include "core/CKLoadContext.h"

class CKBodyIo;

class CRasterManager
{
public:
    void Release() {} // the level goes
    void TransferBody(CKBodyIo& a_rIo) {}
    void AfterLoad(CKLoadContext a_eContext) {}
    void RegisterForSave(CKLoadContext a_eSave) {}
};
