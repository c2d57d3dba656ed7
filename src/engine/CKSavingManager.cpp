#include "engine/CKSavingManager.h"

#include "core/CKClass.h"
#include "core/CKStream.h"
#include "engine/CKGameLoop.h"
#include "engine/CKLoadingManager.h"

#include <algorithm>
#include <cstdio>
#include <utility>

static const CKClassDescriptor<CKSavingManager> s_Descriptor;

i32 CKSavingManager::Save(CKStream& a_rStream, CKLoadContext a_eSave, i32 a_i32SizeLimit)
{
    m_eSave = a_eSave;
    Pages().m_pGameLoop->RegisterForSave(a_eSave);

    std::vector<u8> aBytes;
    CKBodyIo io = CKBodyIo::Write(aBytes, this, a_eSave, static_cast<u32>(a_rStream.Tell()));
    io.Unused(static_cast<u32>(m_aObjects.size()));
    bool bAllKnown = true;
    for (CKBaseObject* pObject : m_aObjects)
    {
        bAllKnown = bAllKnown && GetObjectRef(pObject, a_eSave) != k_ui32NullRef;
        io.Fields(pObject);
        io.Body(*pObject);
    }
    m_aObjects.clear();
    m_eSave = CKLoadContext::None;

    if (a_eSave != CKLoadContext::LevelState && !bAllKnown)
    {
        std::fputs("saved data: the level doesn't list the game manager and the players\n", stderr);
        return 0;
    }
    i32 i32Size = static_cast<i32>(aBytes.size());
    if (i32Size > a_i32SizeLimit)
    {
        std::fprintf(stderr, "saved data: %d bytes, %d are possible\n", i32Size, a_i32SizeLimit);
        return 0;
    }
    return !io.IsDamaged() && a_rStream.Write(aBytes.data(), i32Size) == i32Size;
}

std::vector<CKBaseObject*> CKSavingManager::ListObjects(CKLoadContext a_eSave)
{
    m_eSave = a_eSave;
    m_bListing = true;
    Pages().m_pGameLoop->RegisterForSave(a_eSave);
    m_bListing = false;
    m_eSave = CKLoadContext::None;
    return std::exchange(m_aObjects, {});
}

void CKSavingManager::AddObject(CKBaseObject* a_pObject)
{
    if (IsSaveContext(m_eSave) && std::find(m_aObjects.begin(), m_aObjects.end(), a_pObject) == m_aObjects.end())
        m_aObjects.push_back(a_pObject);
}

u32 CKSavingManager::GetObjectRef(const CKBaseObject* a_pObject, CKLoadContext)
{
    return IsSaveContext(m_eSave) ? Pages().m_pLoadingManager->GetObjectRef(a_pObject) : k_ui32NullRef;
}
