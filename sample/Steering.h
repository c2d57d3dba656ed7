#pragma once

// Somebody whom a player steers. The level needs ground under the node: see GroundMap.h.

#include "sample/World.h"
#include "showcase/CKHkShowSteered.h"

inline CKHkShowSteered* AddSteered(SampleLevel& a_rLevel, CNode* a_pNode, u8 a_ui8Player = 0)
{
    auto* pSteered = a_rLevel.AddActor<CKHkShowSteered>();
    pSteered->m_pNode = a_pNode;
    pSteered->m_vStart = a_pNode->GetPosition();
    pSteered->m_ui8Player = a_ui8Player;
    return pSteered;
}
