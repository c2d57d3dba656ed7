#include "core/CKCore.h"

#include "core/CKBlockPool.h"
#include "core/CKClassRegistry.h"
#include "core/CKFileManager.h"
#include "core/CKMemoryManager.h"
#include "core/CKYellowPages.h"

#include <memory>

namespace
{

// No constructor may rely on another static object: none has to exist yet.
struct CoreObjects
{
    CoreObjects()
    {
        CKYellowPages::SetInstance(&m_Pages);
        m_Pages.m_pClassRegistry = &m_ClassRegistry;
        m_pFileManager = std::make_unique<CKFileManager>();
        m_Pages.m_pFileManager = m_pFileManager.get();
    }
    ~CoreObjects() { CKYellowPages::SetInstance(nullptr); }

    CKYellowPages m_Pages;
    CKClassRegistry m_ClassRegistry;
    std::unique_ptr<CKFileManager> m_pFileManager;
};

constinit std::unique_ptr<CoreObjects> s_pCoreObjects;

} // namespace

void InitCore()
{
    if (CKYellowPages::Get())
        return;
    CreateMemoryManager();
    if (!k_bSystemHeap)
        GetMemoryManager().AddHeap(CKMemoryPool::k_ui32LargestRegion);
    InitBlockPools();
    s_pCoreObjects = std::make_unique<CoreObjects>();
}

void ShutdownCore()
{
    s_pCoreObjects.reset();
    GetMemoryManager().Release();
    DestroyMemoryManager();
}
