#include "tests/support/ObjectFile.h"

#include "core/CKClassRegistry.h"

#include <algorithm>

ObjectFile::ObjectFile(std::vector<CKBaseObject*> a_apObjects, CKLoadContext a_eContext)
    : m_apOriginals(std::move(a_apObjects)), m_eContext(a_eContext)
{
    CKBodyIo collect = CKBodyIo::Collect(*this, m_eContext);
    for (CKBaseObject* pObject : m_apOriginals)
        collect.Body(*pObject);
    CKBodyIo write = CKBodyIo::Write(m_aBytes, this, m_eContext);
    for (CKBaseObject* pObject : m_apOriginals)
    {
        write.Body(*pObject);
        m_apCopies.push_back(static_cast<CKBaseObject*>(CreateObjectById(pObject->GetFullClassId())));
    }
}

ObjectFile::~ObjectFile()
{
    for (CKBaseObject* pCopy : m_apCopies)
        DestroyObject(pCopy);
}

bool ObjectFile::Read()
{
    CKBodyIo read = CKBodyIo::Read(m_aBytes, this, m_eContext);
    bool bFits = true;
    for (CKBaseObject* pCopy : m_apCopies)
    {
        u32 ui32End = 0;
        read.Fields(ui32End);
        pCopy->TransferBody(read);
        bFits = bFits && read.Tell() == ui32End;
    }
    for (CKBaseObject* pCopy : m_apCopies)
        pCopy->CheckLinks();
    for (CKBaseObject* pCopy : m_apCopies)
        pCopy->AfterLoad(m_eContext);
    return bFits && !read.IsDamaged();
}

CKBaseObject* ObjectFile::ResolveRef(u32 a_ui32Ref, CKLoadContext)
{
    return a_ui32Ref < m_apCopies.size() ? m_apCopies[a_ui32Ref] : nullptr;
}

u32 ObjectFile::GetObjectRef(const CKBaseObject* a_pObject, CKLoadContext)
{
    std::size_t index = FindIndex(a_pObject);
    return index < m_apOriginals.size() ? static_cast<u32>(index) : k_ui32NullRef;
}

std::size_t ObjectFile::FindIndex(const CKBaseObject* a_pOriginal) const
{
    return static_cast<std::size_t>(std::find(m_apOriginals.begin(), m_apOriginals.end(), a_pOriginal) -
                                    m_apOriginals.begin());
}
