#pragma once

// The clips of a kind of figure, by row and column. Who plays them knows what stands where.

#include "core/CKBaseObject.h"

#include <vector>

namespace gfx
{
struct Clip;
}

class CAnimationDictionary : public CKClass<CAnimationDictionary, CKBaseObject, 9, 1>
{
public:
    bool IsScenery() const override { return true; }
    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;

    // Column by column. Null where there is none.
    const gfx::Clip* GetEntry(u32 a_ui32Index) const
    {
        return a_ui32Index < m_pEntries.size() ? m_pEntries[a_ui32Index] : nullptr;
    }
    const gfx::Clip* GetAnimation(u32 a_ui32Row, u32 a_ui32Column) const
    {
        return a_ui32Row < m_ui32Rows ? GetEntry(a_ui32Column * m_ui32Rows + a_ui32Row) : nullptr;
    }

    u32 m_ui32Rows = 1;
    u32 m_ui32Columns = 1;
    std::vector<u32> m_aui32References; // as CAnimationManager counts clips
    std::vector<const gfx::Clip*> m_pEntries;
    u32 m_ui32Value = 0; // kept from the file, used by nobody
    u8 m_ui8Value = 0;
};
