#pragma once

// Whoever has started a cinematic film: he decides whether it may be skipped, and goes on while the world is frozen.

#include "core/CKBaseObject.h"

class CKVideoPlayerBase;

class CKSrvCinematicBase : public CKSrvBase
{
public:
    static CKSrvCinematicBase& Get();

    virtual void ForgetVideo() = 0; // another film starts
    virtual bool ConfirmVideoSkip(CKVideoPlayerBase& a_rPlayer) const = 0;
    virtual void SkipVideo() = 0; // and play the next one
    virtual void UpdatePlayingVideo() = 0;
};
