#pragma once

// What the nodes and the transitions of the path graph share: a box, and flags through which mechanisms shut them.

#include "core/CKBodyIo.h"

#include <atomic>

class CKPFGraphElement : public CKClass<CKPFGraphElement, CKBaseObject, k_ui32AbstractCategory, 600>
{
public:
    enum Flag : u32
    {
        k_Closed = 1 << 0, // transitions only
        k_Passable = 1 << 2,
    };

    void TransferBody(CKBodyIo& a_rIo) override
    {
        if (a_rIo.IsIn(CKLoadContext::Level))
            a_rIo.Fields(m_ui32Flags, m_Box);
    }
    void AfterLoad(CKLoadContext a_eContext) override { m_bPresent = true; }
    void Unload() override
    {
        m_bPresent = false;
        m_Box = {};
    }

    // False while its sector is away or being read by the worker: no other field may be looked at then.
    bool IsPresent() const { return m_bPresent; }
    bool IsPassable() const { return m_ui32Flags & k_Passable; }
    void SetPassable(bool a_bPassable) // nothing while it isn't present
    {
        if (m_bPresent)
            m_ui32Flags = a_bPassable ? m_ui32Flags | k_Passable : m_ui32Flags & ~k_Passable;
    }

    u32 m_ui32Flags = k_Passable;
    CKBox m_Box;

private:
    std::atomic<bool> m_bPresent = false;
};
