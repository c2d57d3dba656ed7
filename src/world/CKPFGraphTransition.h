#pragma once

// Joins two nodes of the path graph, in both directions, at the cells whose centres lie in its box.

#include "world/CKPFGraphElement.h"
#include "world/CKPFPosition.h"

class CKPFGraphTransition : public CKClass<CKPFGraphTransition, CKPFGraphElement, 12, 601>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;

    bool IsOpen() const { return IsPresent() && IsPassable() && !(m_ui32Flags & k_Closed); }
    // Open or not: it is meant for the agent's kind, for a move that the agent can make, and wide enough.
    bool Accepts(const CKPFPassability& a_rAgent) const;
    // The simplest move that takes the agent across; 0 for none.
    u8 GetMove(const CKPFPassability& a_rAgent) const;
    // None for a node that it doesn't touch.
    u16 GetOtherNode(u16 a_ui16Node) const;
    bool Covers(const CKVector3& a_vPoint) const; // seen from above

    u16 m_ui16NodeA = CKPFPosition::k_ui16NoNode;
    u16 m_ui16NodeB = CKPFPosition::k_ui16NoNode;
    CKPFPassability m_Passability;
};
