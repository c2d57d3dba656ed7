#pragma once

// A short sound of a level: in the world, following a node, or panned.

#include "audio/CKVolumeFade.h"
#include "core/CKBaseObject.h"
#include "core/CKMath.h"
#include "platform/audio/Output.h"

class CKSoundDictionary;
class CSGMovable;

class CKSound : public CKClass<CKSound, CKBaseObject, 12, 242>
{
public:
    enum Flag : u32
    {
        k_PanMode = 0x1,
        k_Loop = 0x2,
        k_MultiVoice = 0x40, // playing again leaves the voices that play
    };

    ~CKSound() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void ReleaseLinks() override;

    void Play(f32 a_fStart = 0.0f); // seconds into the sound
    void Stop(bool a_bImmediate);   // else fades out
    bool IsPlaying() const;         // also while it fades out, or has lost a loop's voice to louder sounds
    bool HasVoices() const { return !m_aVoices.empty(); }

    void SetLoop(bool a_bOn); // off: a playing voice ends with its pass
    void SetVolume(f32 a_fVolume);
    void SetPitch(f32 a_fFactor); // of the sample's own rate

    void SetPosition(const CKVector3& a_rvPosition); // ignored in pan mode
    void AttachToNode(CSGMovable* a_pNode);          // follows it; null: stays where it is
    void SetMinDistance(f32 a_fDistance);
    void SetMaxDistance(f32 a_fDistance);
    void SetPanMode(bool a_bOn); // heard without a place; recentres the pan
    void SetPan(f32 a_fPan);     // -1 left to 1 right

    std::shared_ptr<const audio::Wave> GetSampleData() const; // null: there is nothing to play

    // For the sound manager
    void Update(f32 a_fSeconds);
    bool DropFinishedVoices(); // true: none is left
    void Freeze();
    void Unfreeze();

    u32 m_ui32Flags = 0;
    f32 m_fVolume = 1.0f;
    f32 m_fPitch = 1.0f;
    f32 m_fPitchVariation = 0.0f; // each voice differs by up to this
    f32 m_fFadeOutTime = 0.0f;
    f32 m_fMinDistance = 5.0f;
    f32 m_fMaxDistance = 60.0f;
    u8 m_ui8Priority = 0; // higher ones take the voices of lower ones
    CKSoundDictionary* m_pDictionary = nullptr;
    u32 m_ui32Wave = 0;

private:
    struct Voice
    {
        audio::VoiceId m_Id = 0;
        f32 m_fPitchOffset = 0.0f;
        CKVolumeFade m_Fade{1.0f};
        bool m_bFadingOut = false;
        bool m_bFrozen = false;
    };

    bool GoesOn(const Voice& a_rVoice) const;
    bool HasFinished(const Voice& a_rVoice) const;
    audio::VoiceSettings GetSettings(const Voice& a_rVoice) const;
    void ApplyToVoices();
    void StopVoices();

    std::vector<Voice> m_aVoices;
    CSGMovable* m_pNode = nullptr;
    CKVector3 m_vPosition;
    f32 m_fPan = 0.0f;
};
