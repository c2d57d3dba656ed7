#include "engine/CKSavingManager.h"

#include "core/CKClass.h"
#include "core/CKStream.h"
#include "engine/CKGameLoop.h"
#include "engine/CKLoadingManager.h"
#include "engine/CKSaveSeal.h"

#include <algorithm>
#include <cstdio>
#include <utility>

static const CKClassDescriptor<CKSavingManager> s_Descriptor;

static i32 WriteWithin(CKStream& a_rStream, const std::vector<u8>& a_raBytes, i32 a_i32SizeLimit)
{
    const i32 i32Size = static_cast<i32>(a_raBytes.size());
    if (i32Size <= a_i32SizeLimit)
        return a_rStream.Write(a_raBytes.data(), i32Size) == i32Size;
    std::fprintf(stderr, "saved data: %d bytes, %d are possible\n", i32Size, a_i32SizeLimit);
    return 0;
}

i32 CKSavingManager::Save(CKStream& a_rStream, CKLoadContext a_eSave, i32 a_i32SizeLimit)
{
    std::vector<u8> aBytes;
    return WriteObjects(aBytes, a_eSave, static_cast<u32>(a_rStream.Tell())) &&
           WriteWithin(a_rStream, aBytes, a_i32SizeLimit);
}

i32 CKSavingManager::SaveSealed(CKStream& a_rStream, CKLoadContext a_eSave, i32 a_i32SizeLimit)
{
    std::vector<u8> aBytes;
    if (!WriteObjects(aBytes, a_eSave, static_cast<u32>(a_rStream.Tell())))
        return 0;
    const std::size_t place = aBytes.size();
    CKSaveSeal seal;
    seal.m_ui32LevelFile = a_eSave == CKLoadContext::LevelState ? Pages().m_pLoadingManager->GetLevelChecksum() : 0;
    seal.m_Order = m_SavedOrder;
    CKBodyIo io = CKBodyIo::Write(aBytes, this, a_eSave);
    io.Fields(seal);
    CKSaveSeal::Close(aBytes, place);
    if (const auto room = static_cast<std::size_t>(a_i32SizeLimit); aBytes.size() > room && place <= room)
        aBytes.resize(place); // the data alone fit
    if (const auto half = static_cast<std::size_t>(a_i32SizeLimit) / 2; aBytes.size() <= half)
    {
        const std::vector<u8> aCopy = aBytes;
        aBytes.resize(half);
        aBytes.insert(aBytes.end(), aCopy.begin(), aCopy.end());
    }
    return !io.IsDamaged() && WriteWithin(a_rStream, aBytes, a_i32SizeLimit);
}

bool CKSavingManager::WriteObjects(std::vector<u8>& a_raBytes, CKLoadContext a_eSave, u32 a_ui32Origin)
{
    m_eSave = a_eSave;
    m_SavedOrder = {};
    Pages().m_pGameLoop->RegisterForSave(a_eSave);

    CKBodyIo io = CKBodyIo::Write(a_raBytes, this, a_eSave, a_ui32Origin);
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
        return false;
    }
    return !io.IsDamaged();
}

std::vector<u8> CKSavingManager::WriteBody(CKBaseObject& a_rObject, CKLoadContext a_eSave)
{
    std::vector<u8> aBytes;
    m_eSave = a_eSave;
    CKBodyIo::Write(aBytes, this, a_eSave).Body(a_rObject);
    m_eSave = CKLoadContext::None;
    return aBytes;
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
