#pragma once

// Says a line now and then, while the music makes way. Its node is the mouth, which moves with what is heard.

#include "audio/CKStreamObject.h"
#include "audio/CKStreamWave.h"
#include "engine/CKHkBase.h"

#include <vector>

class CKHkShowCrier : public CKClass<CKHkShowCrier, CKHkBase, 2, 372>
{
public:
    static constexpr f32 k_fOpeningStep = 0.025f; // seconds

    void TransferBody(CKBodyIo& a_rIo) override;
    void OnBirth() override { m_fPauseLeft = m_fFirstPause; }
    void OnDeath() override { FallSilent(); }
    void Deactivate() override { FallSilent(); }
    void Update(const CKTimer& a_rTimer) override;

    CKStreamWave m_Line;
    std::vector<u8> m_aui8Openings; // of the mouth, step by step through the line; 255 is wide open
    f32 m_fFirstPause = 4.0f;       // seconds
    f32 m_fPause = 55.0f;
    f32 m_fMusicShare = 0.4f; // what is left of the music meanwhile

private:
    void Speak();
    void FallSilent();
    void MoveMouth();

    CKStreamObject m_Stream;
    f32 m_fPauseLeft = 0.0f;
    bool m_bSpeaking = false;
};
