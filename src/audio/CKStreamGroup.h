#pragma once

// Streams of one kind, with a volume of their own: music or speech. Each plays in one of a few channels.

#include "audio/CKVolumeFade.h"
#include "platform/audio/Output.h"

class CKStreamObject;

struct CKStreamChannel
{
    CKStreamObject* m_pStream = nullptr;
    audio::StreamId m_Id = 0; // 0 until the next update opens it
    u32 m_ui32Order = 0;      // counts the plays
};

class CKStreamGroup
{
public:
    CKStreamGroup(const char* a_szName, u32 a_ui32ChannelCount) : m_sName(a_szName), m_aChannels(a_ui32ChannelCount) {}

    const std::string& GetName() const { return m_sName; }

    f32 GetVolume() const { return m_fVolume; }
    void SetVolume(f32 a_fVolume);
    void Duck(bool a_bRestart); // quieter while someone speaks; restart: from the full volume
    void Unduck();

    void SetChannelCount(u32 a_ui32Count); // stops what plays when the count changes
    CKStreamChannel& TakeChannel();        // a free one, else the oldest

    void Update(f32 a_fSeconds, bool a_bSuspended);
    void Freeze();
    void Unfreeze();
    void StopAll();

private:
    std::string m_sName;
    std::vector<CKStreamChannel> m_aChannels;
    u32 m_ui32Plays = 0;
    f32 m_fVolume = 1.0f;
    CKVolumeFade m_Level{1.0f}; // what is heard of the volume
    bool m_bDucked = false;
};
