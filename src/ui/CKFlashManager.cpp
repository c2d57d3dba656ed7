#include "ui/CKFlashManager.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKFlashManager> s_Descriptor;

CKFlashManager::CKFlashManager()
{
    Pages().m_pFlashManager = this;
}

CKFlashManager::~CKFlashManager()
{
    Pages().m_pFlashManager = nullptr;
}
