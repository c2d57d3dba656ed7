#pragma once

// The manager of everything that is heard.

#include "audio/CKAudioDevice.h"
#include "core/CKBaseObject.h"

class CKSoundManager : public CKClass<CKSoundManager, CKManagerBase, 0, 3>
{
public:
    CKAudioDevice m_AudioDevice;
};
