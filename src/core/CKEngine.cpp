#include "core/CKEngine.h"

#include "core/CKClassRegistry.h"
#include "core/CKCoreManager.h"
#include "core/CKFileManager.h"
#include "core/CKYellowPages.h"

void InitCoreOnce()
{
    if (CKYellowPages::Get())
        return;
    static CKYellowPages s_Pages;
    static CKClassRegistry s_Registry;
    CKYellowPages::SetInstance(&s_Pages);
    s_Pages.SetClassRegistry(&s_Registry);
    static CKCoreManager s_CoreManager;
    s_Pages.SetCoreManager(&s_CoreManager);
    static CKFileManager s_FileManager;
    s_Pages.SetFileManager(&s_FileManager);
}
