#pragma once

// Whether sound files can be read, as the level and the speech ask it. The sound output reads streams on a thread of
// its own and plays silence for what it can't read, so nobody ever has to wait.

#include "core/CKTypes.h"

constexpr u32 GetAudioFileSystemStatus()
{
    return 0; // 3 to 7 would be problems that the player is told about
}
constexpr bool IsAudioFileSystemStatus3To7()
{
    return GetAudioFileSystemStatus() >= 3 && GetAudioFileSystemStatus() <= 7;
}
