#pragma once

// A file in memory: writes objects and reads them into copies of their own, references among them included. Reading
// again reads into the same copies, as a sector's second visit does.

#include "core/CKBodyIo.h"

#include <vector>

class ObjectFile : private CKRefReader, private CKRefWriter, private CKRefCollector
{
public:
    // References to objects outside the list become null.
    explicit ObjectFile(std::vector<CKBaseObject*> a_apObjects, CKLoadContext a_eContext = CKLoadContext::Level);
    ~ObjectFile();
    ObjectFile(const ObjectFile&) = delete;
    ObjectFile& operator=(const ObjectFile&) = delete;

    // Bodies in the order of the list, then their links and AfterLoad. False: the bytes didn't fit the field lists.
    bool Read();

    template <class T>
    T& GetCopy(const T& a_rOriginal) const
    {
        return static_cast<T&>(*m_apCopies.at(FindIndex(&a_rOriginal)));
    }

    std::vector<u8> m_aBytes;
    std::vector<CKBaseObject*> m_apRefs; // whatever the objects refer to, as collected

private:
    CKBaseObject* ResolveRef(u32 a_ui32Ref, CKLoadContext) override;
    CKBaseObject* FindUidObject(const CKUniqueId&) override { return nullptr; }
    u32 GetObjectRef(const CKBaseObject* a_pObject, CKLoadContext) override;
    void CollectRef(CKBaseObject& a_rObject) override { m_apRefs.push_back(&a_rObject); }
    std::size_t FindIndex(const CKBaseObject* a_pOriginal) const;

    std::vector<CKBaseObject*> m_apOriginals;
    std::vector<CKBaseObject*> m_apCopies;
    CKLoadContext m_eContext;
};
