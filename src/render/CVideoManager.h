#pragma once

// Knows all films and which of them play, and silences the game's own sound for them.

#include "render/CGraphicSubManagerBase.h"

#include <vector>

class CKVideoPlayerBase;

class CVideoManager : public CKClass<CVideoManager, CGraphicSubManagerBase, 13, 39>
{
public:
    static constexpr u8 k_ui8FileOwned = 0;

    CVideoManager();
    ~CVideoManager() override;

    void TransferBody(CKBodyIo& a_rIo) override;
    void Unload() override;
    void ReleaseLinks() override;

    // These go to every player that plays.
    void Update(const CKTimer& a_rTimer) override;
    void QueueForRender(const CRenderView& a_rView, f32 a_fMaxDistanceSq) override;
    void Draw(const CKTimer& a_rTimer) override;
    void PausePlaying();
    void ResumePlaying();
    void StopAll();

    void PauseAll(); // those that aren't paused, and only they go on with ResumeAll
    void ResumeAll();
    void OnLanguageChanged(u32 a_ui32Value, u32 a_ui32Unused);

    bool IsAnyVideoPlaying() const { return FindOnScreen(); } // on the screen, not in a texture
    void StopFirstPlayingVideo();
    bool HasLetterboxedVideo() const; // one that leaves black bars

    void PlayLoadingVideo();
    bool HasLoadingVideo() const { return m_pLoadingPlayer; }
    // These two run on the loading screen's thread.
    void UpdateLoadingVideo(const CKTimer& a_rTimer);
    void StopLoadingVideo();

    // For the players.
    void AddPlayer(CKVideoPlayerBase& a_rPlayer);
    void RemovePlayer(CKVideoPlayerBase& a_rPlayer);
    void SuspendStreams(); // music and speech, until as many calls have released them
    void ReleaseStreams();
    static void MuteEffects();
    static void UnmuteEffects();

    std::vector<CKVideoPlayerBase*> m_apPlayList;      // all films of the game
    CKVideoPlayerBase* m_pLoadingPlayer = nullptr;     // plays the film of the loading screen; null: there is none
    CGraphicSubManagerBase* m_pLinkedEffect = nullptr; // is switched off when all films are stopped

private:
    template <class Operation, class... T>
    void SendToPlaying(Operation a_Operation, const T&... a_rArguments);
    CKVideoPlayerBase* FindOnScreen() const;

    std::vector<CKVideoPlayerBase*> m_apPlaying; // in the order in which they began
    std::vector<CKVideoPlayerBase*> m_apPaused;
    u32 m_ui32Suspensions = 0;
};
