#pragma once

// Gives a level its music, sounds that come from its nodes, and people who speak.

#include "sample/sound/Music.h"

#include <string_view>

class CKHkShowCrier;
class CKHkShowMusic;
class CKHkShowSoundSource;
class CKSound;
class CKSoundDictionary;
class CNode;
class SampleLevel;
class World;

// Once for each level. Pitches are hertz.
class Sounds
{
public:
    Sounds(World& a_rWorld, SampleLevel& a_rLevel);

    // Over and over, one piece fading into the next, while the object is switched on and none of a higher priority.
    CKHkShowMusic* AddMusic(std::span<const Score> a_aPieces, u8 a_ui8Priority = 0);

    CKHkShowSoundSource* AddSplashing(CNode* a_pNode);
    CKHkShowSoundSource* AddBird(CNode* a_pNode); // each has songs of its own
    CKHkShowSoundSource* AddChime(CNode* a_pNode, f32 a_fPitch = 392.0f, u32 a_ui32Strokes = 3);

    // Says the text now and then. The mouth is a node that is modelled wide open.
    CKHkShowCrier* AddCrier(CNode* a_pMouth, std::string_view a_sText, f32 a_fPitch = 150.0f);

private:
    CKHkShowSoundSource* AddSource(CNode* a_pNode);
    CKSound* AddSound(CKHkShowSoundSource& a_rSource, audio::Wave a_Wave, f32 a_fMinDistance, f32 a_fMaxDistance);
    std::string AddStream(const char* a_szKind, audio::Wave a_Wave); // answers the name of its file

    World& m_rWorld;
    SampleLevel& m_rLevel;
    CKSoundDictionary* const m_pDictionary;
    u32 m_ui32Streams = 0;
};
