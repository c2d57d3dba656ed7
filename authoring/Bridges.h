#pragma once

// Bridges that slide out of a bank, segment by segment.

#include "authoring/stage/Stage.h"

class CKHkBridgeBase;
class CKPFGraphTransition;
class CKSoundList;

struct BridgeDraft
{
    enum class Parts : u8
    {
        Wings,  // two on each segment hang from its middle, and swing up
        Plates, // one on each comes up
    };
    static constexpr f32 k_fPlateRise = 0.3f;

    Parts m_eParts = Parts::Wings;
    u32 m_ui32Segments = 3;
    f32 m_fLength = 1.6f; // of each
    // They lie behind the place, from z = -length to 0, and carry on their first solid. A wing lies on the side of x;
    // a plate and what bears it lie as low as it rises.
    Model m_Segment = {};
    Model m_Part = {};
    CKSoundList* m_pSounds = nullptr; // parts, a segment that slides, the last one that rises
};

// At the brink, looking across. The bank has to hide it.
CKHkBridgeBase& AddBridge(Stage& a_rStage, const Place& a_rBrink, const BridgeDraft& a_rDraft);
// Friends cross it, too. Once the level has paths on both banks. Where these end before the brink, its own way reaches
// so far onto them.
void JoinBridge(SampleLevel& a_rLevel, CKHkBridgeBase& a_rBridge, const Place& a_rBrink, f32 a_fWidth,
                f32 a_fOntoBanks = 0.0f);
// The same for a deck that always lies there, so wide and so long, of which so much lies on either bank. Answers the
// ways onto it at the brink and at its end.
std::array<CKPFGraphTransition*, 2> JoinDeck(SampleLevel& a_rLevel, const Place& a_rBrink, const CKVector2& a_vSize,
                                             f32 a_fOntoBanks = 0.0f);
