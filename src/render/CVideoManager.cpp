#include "render/CVideoManager.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CVideoManager> s_Descriptor;

CVideoManager::CVideoManager()
{
    Pages().SetVideoManager(this);
}

CVideoManager::~CVideoManager()
{
    Pages().SetVideoManager(nullptr);
}
