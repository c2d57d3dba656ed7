#pragma once

// A wooden bridge that unfolds out of a bank.

#include "authoring/Bridges.h"

class Workshop;

struct Footbridge
{
    BridgeDraft::Parts m_eParts = BridgeDraft::Parts::Wings;
    f32 m_fWidth = 1.9f;
    u32 m_ui32Segments = 3;
    f32 m_fSegment = 1.4f;
    f32 m_fHaste = 1.0f;
    f32 m_fOntoBanks = 0.0f; // as for JoinBridge
};

// At the brink, looking across. Friends use it, too.
CKHkBridgeBase& AddFootbridge(Workshop& a_rShop, const Place& a_rBrink, const Footbridge& a_rBridge);
