#pragma once

// Plays the sound of a film as it is decoded.

#include "platform/audio/Output.h"

class CKVideoChannel
{
public:
    CKVideoChannel(audio::Output& a_rOutput, u32 a_ui32Rate, u32 a_ui32Channels)
        : m_rOutput(a_rOutput)
        , m_pQueue(std::make_shared<audio::Queue>(a_ui32Rate, a_ui32Channels))
        , m_Stream(a_rOutput.OpenStream(m_pQueue, 1.0f))
    {
    }
    ~CKVideoChannel() { m_rOutput.CloseStream(m_Stream); }
    CKVideoChannel(const CKVideoChannel&) = delete;
    CKVideoChannel& operator=(const CKVideoChannel&) = delete;

    void Write(std::span<const i16> a_aSamples) { m_pQueue->Write(a_aSamples); }
    f64 GetPlayTime() const { return m_rOutput.GetStreamPosition(m_Stream); } // seconds heard
    f64 GetQueuedSeconds() const { return m_pQueue->GetWrittenSeconds() - GetPlayTime(); }
    void SetVolume(f32 a_fVolume) { m_rOutput.SetStreamVolume(m_Stream, a_fVolume); }
    void Pause(bool a_bPaused) { m_rOutput.PauseStream(m_Stream, a_bPaused); }

private:
    audio::Output& m_rOutput;
    std::shared_ptr<audio::Queue> m_pQueue;
    audio::StreamId m_Stream;
};
