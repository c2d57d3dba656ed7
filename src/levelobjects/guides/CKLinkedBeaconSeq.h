#pragma once

// What a hero says and does at a linked beacon.

#include "core/CKBaseObject.h"

#include <vector>

class CAnimationDictionary;
class CKSekensLauncherCpnt;
namespace gfx
{
struct Clip;
}

class CKLinkedBeaconSeq : public CKClass<CKLinkedBeaconSeq, CKBaseObject, 12, 296>
{
public:
    struct Step
    {
        void TransferBody(CKBodyIo& a_rIo);

        bool m_bTimed = false; // it lasts as long as it says, not as its clip does
        f32 m_fSeconds = 0.0f;
    };
    enum Mode : u8
    {
        k_ClipsInTurn,
        k_ClipOfLine, // that is being said
    };
    // Of the sequence that a beacon begins with, the mode tells where he turns before he sets off.
    enum Turn : u8
    {
        k_TurnToBeacon = 1,
        k_TurnToPath,
        k_TurnToLookPoint,
    };

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;

    bool HasSpeech() const;
    const gfx::Clip* GetClip(i32 a_i32Step) const;

    bool m_bLoops = false;
    f32 m_fTimeLimit = 0.0f; // of one that loops; 0: none
    std::vector<Step> m_aSteps;
    u8 m_ui8Mode = k_ClipsInTurn;
    bool m_bDoesNotWait = false; // its clips begin before anything is said
    CKSekensLauncherCpnt* m_pSpeech = nullptr;
    CAnimationDictionary* m_pClips = nullptr;
};
