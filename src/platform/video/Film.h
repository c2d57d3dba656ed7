#pragma once

#include "platform/video/FilmSound.h"

struct SwsContext;

namespace video
{

// A film that is being played: frames at an even rate, counted from 1, and a clock that follows the sound. Whoever
// shows it waits until a frame is due, decodes it, copies it unless it is late already, and goes on to the next.
class Film
{
public:
    struct Settings
    {
        bool m_bInMemory = false; // the whole file is read at once
        bool m_bLoop = false;     // the sound begins again without a gap
        std::vector<FilmSound::Track> m_aSoundTracks = {};
    };

    // Paused at its first frame. Null for a file that is missing, or has neither pictures nor sound.
    static std::unique_ptr<Film> Open(const std::filesystem::path& a_rPath, Settings a_Settings,
                                      audio::Output& a_rOutput);
    ~Film();

    bool HasPictures() const { return m_i32Width > 1 || m_i32Height > 1; }
    i32 GetWidth() const { return m_i32Width; }
    i32 GetHeight() const { return m_i32Height; }
    f64 GetFrameRate() const { return m_fRate; }
    u32 GetFrameCount() const { return m_ui32FrameCount; } // where the file is vague, exact only at the last frame
    u32 GetFrame() const { return m_ui32Frame; }
    u32 CountSoundTracks() const { return m_Track.CountTracks(platform::MediaTrack::Kind::Sound); }
    bool HasReadError() const { return m_bReadError; }

    void SetVolume(u32 a_ui32SoundTrack, f32 a_fVolume); // of one that is heard
    void Pause(bool a_bPaused);
    bool IsFrameDue();
    void DecodeFrame();
    bool ShouldSkip() const; // the next one was due as well
    // Scaled to that size; rows from the top, without gaps.
    bool CopyFrame(CKColour* a_pPixels, i32 a_i32Width, i32 a_i32Height);
    void NextFrame(); // the first comes after the last

    u32 FindKeyFrame(u32 a_ui32Near); // a jump there is quickest
    void GotoFrame(u32 a_ui32Frame);  // which is due at once

private:
    Film(Settings a_Settings, audio::Output& a_rOutput);

    bool OpenTrack();
    f64 GetTimeOf(u32 a_ui32Frame) const { return m_fFirstTime + (a_ui32Frame - 1) / m_fRate; }
    u32 GetFrameAt(f64 a_fTime) const;
    void CorrectFrameCount();
    void StartClock();
    void AdvanceClock();

    Settings m_Settings;
    audio::Output& m_rOutput;
    platform::MediaSource m_Source;
    platform::MediaTrack m_Track; // the pictures; of a film without any, the sound, which only tells its length
    i32 m_i32Width = 1;
    i32 m_i32Height = 1;
    f64 m_fRate = 25.0;
    f64 m_fFirstTime = 0.0;
    u32 m_ui32FrameCount = 1;

    u32 m_ui32Frame = 1;
    bool m_bMustSeek = false; // the track stands somewhere else
    bool m_bReadError = false;
    AVFrame* m_pPicture;
    AVFrame* m_pConverted;
    SwsContext* m_pConverter = nullptr;

    bool m_bPaused = true;
    std::optional<FilmSound> m_Sound; // while the clock runs: from the first question after a jump
    u32 m_ui32SoundFrameCount = 0;    // the length that it was given
    f64 m_fClock = 0.0;               // seconds since then
    u32 m_ui32FramesPassed = 0;
    i64 m_i64LastLook = 0; // nanoseconds
};

} // namespace video
