#include "fuzz/SeedLinks.h"

#include "core/CKBodyIo.h"
#include "core/CKYellowPages.h"
#include "tests/support/EngineBox.h"

#include <algorithm>

namespace
{
// Finds references by reading bodies: only there somebody asks for an object.
class Linker : private CKRefReader, private CKRefWriter
{
public:
    explicit Linker(const std::vector<CKBaseObject*>& a_rapObjects) : m_apObjects(a_rapObjects) {}
    void Link(CKBaseObject& a_rObject);

private:
    static constexpr CKObjectRef k_Nobody = 0xFFFF;

    CKBaseObject* ResolveRef(CKObjectRef a_Ref, CKLoadContext) override
    {
        m_bAsked = m_bAsked || a_Ref == k_Nobody;
        return a_Ref < m_apObjects.size() ? m_apObjects[a_Ref] : nullptr;
    }
    CKBaseObject* FindUidObject(const CKUniqueId&) override { return nullptr; }
    CKObjectRef GetObjectRef(const CKBaseObject* a_pObject, CKLoadContext) override
    {
        const auto place = std::ranges::find(m_apObjects, a_pObject);
        if (place == m_apObjects.end())
            m_apObjects.push_back(const_cast<CKBaseObject*>(a_pObject));
        return CKObjectRef(place - m_apObjects.begin());
    }
    bool Read(CKBaseObject& a_rObject)
    {
        CKBodyIo io = CKBodyIo::Read(m_aBody, this, CKLoadContext::Level);
        a_rObject.TransferBody(io);
        return !io.IsDamaged();
    }
    bool Try(CKBaseObject& a_rObject, std::size_t a_Place, CKObjectRef a_Ref)
    {
        std::memcpy(&m_aBody[a_Place], &a_Ref, sizeof(a_Ref));
        return Read(a_rObject);
    }

    std::vector<CKBaseObject*> m_apObjects;
    std::vector<u8> m_aBody;
    bool m_bAsked = false;
};

void Linker::Link(CKBaseObject& a_rObject)
{
    m_aBody.clear();
    CKBodyIo io = CKBodyIo::Write(m_aBody, this, CKLoadContext::Level);
    a_rObject.TransferBody(io);
    for (std::size_t place = 0; place + sizeof(CKObjectRef) <= m_aBody.size(); ++place)
    {
        m_bAsked = false;
        if (std::memcmp(&m_aBody[place], &k_ui32NullRef, sizeof(k_ui32NullRef)) != 0)
            continue;
        Try(a_rObject, place, k_Nobody);
        const std::size_t count = m_bAsked ? m_apObjects.size() : 0;
        const std::size_t first = place * 31 % m_apObjects.size(); // not everywhere the same one
        std::size_t tries = 0;
        while (tries < count && !Try(a_rObject, place, CKObjectRef((first + tries) % count)))
            ++tries;
        if (tries == count)
            Try(a_rObject, place, k_ui32NullRef);
        else
            place += sizeof(CKObjectRef) - 1;
    }
}
} // namespace

void LinkToEachOther(const std::vector<CKBaseObject*>& a_rapObjects, const std::vector<CKBaseObject*>& a_rapPlaced)
{
    const CKYellowPages before = Pages();
    {
        const EngineBox engine; // some ask it for something when they are read
        std::vector<CKBaseObject*> apAll = a_rapObjects;
        apAll.insert(apAll.end(), a_rapPlaced.begin(), a_rapPlaced.end());
        Linker linker(apAll);
        for (CKBaseObject* pObject : a_rapObjects)
            linker.Link(*pObject);
    }
    Pages() = before;
}
