#pragma once

// Music and speech, which are played from files.

#include "audio/CKStreamGroup.h"

#include <array>
#include <string_view>

class CKStreamManager
{
public:
    // "Speech" and "Musics"; null for any other name.
    CKStreamGroup* FindGroup(std::string_view a_sName);
    f32 GetMusicVolume() { return FindGroup("Musics")->GetVolume(); }
    f32 GetSpeechVolume() { return FindGroup("Speech")->GetVolume(); }

    void Update(f32 a_fSeconds);
    void Freeze();
    void Unfreeze();
    void StopAll();

    bool m_bSuspended = false; // silent; what plays keeps its place

private:
    std::array<CKStreamGroup, 2> m_aGroups = {CKStreamGroup("Speech", 1), CKStreamGroup("Musics", 2)};
};
