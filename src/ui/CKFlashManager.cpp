#include "ui/CKFlashManager.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKFlashManager> s_Descriptor;

CKFlashManager::CKFlashManager()
{
    Pages().SetFlashManager(this);
}

CKFlashManager::~CKFlashManager()
{
    Pages().SetFlashManager(nullptr);
}
