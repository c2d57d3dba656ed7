#pragma once

// Gives a level its music, and sounds that come from places.

#include "core/CKMath.h"
#include "sample/sound/Music.h"

#include <optional>
#include <vector>

class CKHkShowSoundSource;
class CKMusicPlayList;
class CKSound;
class CKSoundDictionary;
class CKSoundList;
class CNode;
class SampleLevel;
class World;

// Only one of a level may have music or speech.
class Sounds
{
public:
    Sounds(World& a_rWorld, SampleLevel& a_rLevel);

    // Over and over, for whoever is there, and goes on until he comes to a place with another one.
    void AddMusic(const Score& a_rPiece, const CKSphere& a_rPlace);

    void AddSplashing(const CKVector3& a_vPlace);
    void AddBird(const CKVector3& a_vPlace); // each has songs of its own
    CKSoundList* AddLark();                  // of a few that all larks know
    // It sings these once it is switched on.
    CKHkShowSoundSource& AddFreeLark(const CKVector3& a_vPlace);

    // Those of one animal, as CKHkMovableCharacter counts them.
    CKSoundList* AddSheep();
    CKSoundList* AddSwallow();

    CKMusicPlayList* AddLastingMusic(const Score& a_rPiece); // wherever he is, once somebody asks for it
    CKMusicPlayList* AddKnockOut();                          // for a hero who is down

    // Important ones, which may overlap.
    CKSoundList* AddList(std::vector<audio::Wave> a_aWaves, f32 a_fMinDistance, f32 a_fMaxDistance);
    CKSoundList* Copy(const CKSoundList& a_rSounds); // for another thing of the kind: each is heard where it is

    CKSoundList* AddBang();  // for whoever explodes
    CKSoundList* AddBell();  // of a tower, struck three times
    CKSound* AddFind();      // of something precious
    CKSoundList* AddCreak(); // of a gate
    CKSoundList* AddMenuMusic();
    CKSoundList* AddContestCalls();           // by ContestMessage
    CKSoundList* AddCrowd();                  // a roar for each wave, then five cheers
    CKSoundList* AddButtons();                // focus, refusal, press: of wood
    CKSoundList* AddDoor();                   // slides, and stops
    CKSoundList* AddPlatform();               // starts, moves, and stops
    CKSoundList* AddCoins();                  // change hands
    CKSoundList* AddBlow();                   // that lands
    CKSoundList* AddPlate();                  // goes down
    CKSoundList* AddChaff();                  // a post on the ground, a leap
    CKSoundList* AddStraw();                  // that flies apart
    CKSoundList* AddPuff();                   // of air that bursts out
    CKSoundList* AddHay();                    // the same of a heap, and a blow into it
    CKSoundList* AddChaffVoice(u8 a_ui8Type); // of one enemy, as he counts them
    CKSoundList* AddWhirlwind();              // its start, coming, end, wind and lightning
    CKSoundList* AddHero(f32 a_fPitch);       // what one is heard doing, as his group counts it; 1: a slim man

private:
    CKMusicPlayList* AddPlayList(audio::Wave a_Piece);
    CKHkShowSoundSource* AddSource(const CKVector3& a_vPlace);
    CKSound* AddSound(CKSoundList& a_rList, audio::Wave a_Wave, f32 a_fMinDistance, f32 a_fMaxDistance);
    CKSound* AddSound(CKSoundList& a_rList, u32 a_ui32Wave, f32 a_fMinDistance, f32 a_fMaxDistance);
    CKSoundList* AddMoving(bool a_bStarts);
    std::string AddStream(const char* a_szKind, audio::Wave a_Wave); // answers the name of its file

    World& m_rWorld;
    SampleLevel& m_rLevel;
    CKSoundDictionary* const m_pDictionary;
    u32 m_ui32Streams = 0;
    std::optional<u32> m_ui32LarkSongs; // the first one's number in the dictionary
};
