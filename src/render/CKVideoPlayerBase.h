#pragma once

// Plays one film of the game, on the screen or into a texture of the scene. A film that is missing or broken is left
// out: its player says so once, and ends as it would have after the last frame.

#include "core/CKBaseObject.h"
#include "events/CKEventList.h"
#include "render/CDrawMode.h"

#include <atomic>
#include <memory>
#include <optional>
#include <string>

class CKVideoSegment;
namespace video
{
class Film;
}

class CKVideoPlayerBase : public CKClass<CKVideoPlayerBase, CKBaseObject, 13, 40>
{
public:
    enum Flag : u32
    {
        // From the game file
        k_KeepWorld = 1 << 4,
        k_KeepOverlays = 1 << 5,
        k_ToTexture = 1 << 6,
        k_Loop = 1 << 10,
        k_KeepAspect = 1 << 11,
        k_KeepStreams = 1 << 12, // music and speech go on, in place of the film's own sound
        k_InMemory = 1 << 17,    // such a film sounds with its first track only
        k_MuteEffects = 1 << 18,
        k_HasAlpha = 1 << 21,
        k_LinearFilter = 1 << 22, // of the texture
        k_FitHeight = 1 << 23,    // with k_KeepAspect: rather lose the sides than have bars above and below

        k_Playing = 1 << 0,
        k_Paused = 1 << 1,
        k_Ended = 1 << 13,
        k_Unmanaged = 1 << 14, // the loading screen's: it leaves the rest of the engine alone
        k_Cinematic = 1 << 20, // set before each Play: the world is frozen meanwhile, and the film can be skipped
    };
    enum RunFlag : u32
    {
        k_PausedByClock = 1 << 0,
        k_ReadError = 1 << 1,
        k_NothingCopied = 1 << 2,
        k_FrameDue = 1 << 3,
        k_ShowOverlays = 1 << 6, // these two are for the game to set, after the start
        k_ShowWorld = 1 << 7,
    };
    // It obeys these. The first two also tell the game manager, with the player as their value, what it has done.
    enum Message : u16
    {
        k_MessagePlay = 0x2501,
        k_MessageStop = 0x2502,
        k_MessageGotoFrame = 0x2504,
    };
    static constexpr u32 k_ui32Opaque = 255;

    CKVideoPlayerBase();
    ~CKVideoPlayerBase() override;

    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void RegisterForSave(CKLoadContext a_eSave) override;
    void Unload() override;
    void ReleaseLinks() override { Unload(); }
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;
    const CKUniqueId* GetUid() const override { return &m_Uid; }
    void SetUid(const CKUniqueId& a_rUid) override { m_Uid = a_rUid; }

    // Frames count from 1. These answer 1, or 0 when the film is left out.
    i32 Play(u32 a_ui32Frame = 1, CKVideoSegment* a_pSegment = nullptr); // in place of what plays on the screen
    i32 StartAt(u32 a_ui32Frame);                                        // beside it
    i32 Prepare();                                                       // opens it ahead of time
    void Pause();
    void Resume();
    void Stop();
    void ReopenForLanguage();

    // The next Update jumps.
    void RequestGotoFrame(u32 a_ui32Frame) { m_JumpTarget = a_ui32Frame; }
    void RequestGotoKeyFrame(u32 a_ui32Near);
    void AttachSegment(CKVideoSegment& a_rSegment);

    // Once for each picture, in this order.
    void Update();
    void Advance(const CKTimer& a_rTimer);
    void Draw();

    bool HasFlag(u32 a_ui32Flags) const { return (m_ui32Flags & a_ui32Flags) != 0; } // any of them
    bool IsPlaying() const { return HasFlag(k_Playing); }                            // also while it is paused
    bool IsPaused() const { return HasFlag(k_Paused); }
    bool IsTexturePlayer() const { return HasFlag(k_ToTexture) && IsManaged(); }
    u32 GetCurrentFrame() const; // 0 unless it plays
    u32 GetFrameCount() const;   // all bits set unless it is open
    f32 GetFrameRate() const;
    f32 GetCurrentTime() const;
    static f32 GetBlockingFrameTime() { return 0.02f; } // what the game moves by while a film holds its clock

    void SetOpacity(u32 a_ui32Opacity);
    void SetTextureFilter(bool a_bLinear);

    std::atomic<u32> m_ui32Flags = 0; // Flag; the loading screen's thread changes them while a level is read
    u32 m_ui32RunFlags = 0;           // RunFlag
    std::string m_sFileName;          // below the data root
    u32 m_ui32Opacity = k_ui32Opaque;
    CDrawMode m_eBlendMode = CDrawMode::Opaque;
    f32 m_fAspectRatio = 0.75f; // height / width, as shown with k_KeepAspect
    CKVideoSegment* m_pSegment = nullptr;

    // Of the loaded level:
    CKEventList m_EndEvents;
    gfx::Ref<gfx::Texture> m_pTargetTexture;

protected:
    virtual std::unique_ptr<video::Film> Open() const = 0;
    virtual void SetVolumes(video::Film& a_rFilm) const = 0; // to what the options say now
    virtual void DrawFrame(gfx::Raster& a_rFrame) const = 0;

private:
    bool IsManaged() const { return !HasFlag(k_Unmanaged); }
    void SetFlag(u32 a_ui32Flags, bool a_bOn);
    void SetSegment(CKVideoSegment* a_pSegment);
    void Complain(const char* a_szWhat);

    void SilenceGame() const;
    void Close();
    void Reopen();
    void AnnounceEnd();
    void CreateRaster();
    void DestroyRaster();

    bool UpdateSkip();
    void HideWhatIsBehind() const;
    void RecoverFromReadError();
    bool TryReopen(u32 a_ui32Frame);
    bool FollowClock(const CKTimer& a_rTimer);
    bool PassFrame();
    void CopyFrame();

    CKUniqueId m_Uid;
    std::unique_ptr<video::Film> m_pFilm; // null while it is closed, or given up
    gfx::Ref<gfx::Raster> m_pRaster;      // null for a film without pictures
    std::optional<u32> m_JumpTarget;
    std::optional<u32> m_UpdatesSinceSkip;
    std::optional<u32> m_FailedFrame; // where the last read error was
    bool m_bComplained = false;
};
