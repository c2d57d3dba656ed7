#pragma once

// Knows all films and which of them play.

#include "render/CGraphicSubManagerBase.h"

class CKVideoPlayerBase;

class CVideoManager : public CKClass<CVideoManager, CGraphicSubManagerBase, 13, 39>
{
public:
    CVideoManager();
    ~CVideoManager() override;
    u8 IsFileOwned() const override { return 0; }

    void PauseAll() {} // and remembers which
    void ResumeAll() {}
    void PausePlaying() {}
    void ResumePlaying() {}
    void StopAll() {}
    bool HasLetterboxedVideo() const { return false; } // one that leaves black bars
    void OnLanguageChanged(u32 a_ui32Value, u32 a_ui32Unused) {}

    void PlayLoadingVideo() {}
    // These run on the loading screen's thread.
    bool HasLoadingVideo() const { return false; }
    void UpdateLoadingVideo(const CKTimer& a_rTimer) {}
    void StopLoadingVideo() {}

    CKVideoPlayerBase* m_pLoadingPlayer = nullptr; // plays the film of the loading screen; null: there is none
};
