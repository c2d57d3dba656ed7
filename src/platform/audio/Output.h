#pragma once

#include "core/CKMath.h"
#include "platform/audio/Reader.h"

#include <array>
#include <condition_variable>
#include <mutex>
#include <optional>
#include <string>
#include <thread>

namespace audio
{

// A short sound, held in memory.
struct Wave
{
    u32 m_ui32Rate = 48000;
    u32 m_ui32Channels = 1; // one or two, interleaved
    std::vector<i16> m_aSamples;

    bool operator==(const Wave&) const = default;
};

struct VoiceSettings
{
    f32 m_fVolume = 1.0f;
    f32 m_fRateFactor = 1.0f;
    f32 m_fPan = 0.0f;     // -1 left, 1 right; for a voice without a place
    bool m_bPlaced = true; // sounds from a point of the world
    bool m_bLoop = false;
    u8 m_ui8Priority = 0; // a voice gives way to its equals and betters
    CKVector3 m_vPosition = {};
    f32 m_fMinDistance = 5.0f;  // full volume up to here
    f32 m_fMaxDistance = 60.0f; // silent from here on
};

using VoiceId = u32; // 0 is none; an id is never used again
using StreamId = u32;

// The sound device with all that plays on it: voices from a pool for short sounds, and streams, which a thread of its
// own reads ahead. Without speakers, or while they are gone, everything plays on in silence.
// What is stopped or paused dies away within one round of mixing, so that it doesn't click.
class Output
{
public:
    enum class Kind : u8
    {
        Speakers,
        Loopback // the caller takes the samples, and time goes on only by that
    };
    // What the player listens with. Older versions of the library only tell headphones from the rest.
    enum class Layout : u8
    {
        Automatic,
        Headphones,
        Four,
        Stereo,
        FivePointOne,
        SevenPointOne
    };

    static constexpr u32 k_ui32VoiceCount = 32;
    static constexpr u32 k_ui32LoopbackRate = 48000;

    Output();
    ~Output();
    Output(const Output&) = delete;
    Output& operator=(const Output&) = delete;

    bool Open(Kind a_eKind);
    void Close();
    void Render(std::span<f32> a_aStereo); // loopback only
    void RestartDevice();                  // loopback only: as if the speakers had gone and come back

    // While the speakers sleep, everything stays where it is and costs no processor time.
    void SetAsleep(bool a_bAsleep);
    void SetMasterVolume(f32 a_fVolume);
    void SetLayout(Layout a_eLayout); // what plays goes on
    void SetListener(const CKMatrix& a_rPose);

    // 0 when every voice has a higher priority.
    VoiceId PlayVoice(std::shared_ptr<const Wave> a_pWave, const VoiceSettings& a_rSettings, f32 a_fStart = 0.0f);
    // The same, but 0 also while it couldn't be heard, and when only voices as loud as this one could give way.
    VoiceId PlayVoiceIfHeard(std::shared_ptr<const Wave> a_pWave, const VoiceSettings& a_rSettings);
    void ChangeVoice(VoiceId a_Voice, const VoiceSettings& a_rSettings);
    void PauseVoice(VoiceId a_Voice, bool a_bPaused);
    void StopVoice(VoiceId a_Voice);
    bool IsVoicePlaying(VoiceId a_Voice) const; // a paused voice still plays
    void ReleaseWaves();                        // forgets the waves of silent voices

    // A file that can't be read, and a clip that it doesn't hold, play as silence without an end.
    StreamId OpenStream(std::shared_ptr<const std::filesystem::path> a_pPath, u32 a_ui32Clip, f64 a_fStart,
                        bool a_bLoop, f32 a_fVolume);
    StreamId OpenStream(std::shared_ptr<Reader> a_pReader, f32 a_fVolume);
    void SetStreamVolume(StreamId a_Stream, f32 a_fVolume);
    void PauseStream(StreamId a_Stream, bool a_bPaused);
    void CloseStream(StreamId a_Stream);
    bool HasStreamEnded(StreamId a_Stream) const;   // also true of a closed one
    f64 GetStreamPosition(StreamId a_Stream) const; // seconds into the clip, as heard; 0 until it sounds
    f64 GetStreamTimeLeft(StreamId a_Stream) const; // seconds; endless until the end is read, two seconds ahead

private:
    struct Device;
    struct Stream;
    struct Voice
    {
        VoiceId m_Id = 0;
        u32 m_ui32Source = 0;
        u32 m_ui32Buffer = 0;
        std::shared_ptr<const Wave> m_pWave; // what the buffer holds
        VoiceSettings m_Settings;
        bool m_bPaused = false;
        std::optional<i64> m_TurnedDownAt; // in mixed time; the source has yet to be halted
        i32 m_i32State = 0;                // this and the next are kept only from one device to the other
        i32 m_i32Offset = 0;
    };

    // The audio thread (with a loopback device, whoever renders)
    void Run();
    void Sleep(std::unique_lock<std::mutex>& a_rLock);
    void WatchSpeakers();
    void RenderSilence();
    void Serve();
    void FillStream(Stream& a_rStream);

    // These take the lock
    std::shared_ptr<Stream> TakeFreshStream();
    StreamId AddStream(std::shared_ptr<Stream> a_pStream);

    // Under the lock
    void SwitchTo(std::unique_ptr<Device> a_pDevice);
    i32 GetSourceState(u32 a_ui32Source) const; // what a lost device was playing still plays
    void HaltTurnedDown(i64 a_i64Before);
    void HaltVoices(i64 a_i64Before);
    void HaltStreams(i64 a_i64Before);
    void NotePlace(Voice& a_rVoice);
    void NotePlace(Stream& a_rStream);
    void CreateSource(Voice& a_rVoice);
    void CreateSource(Stream& a_rStream);
    void LoadWave(Voice& a_rVoice);
    void ApplySettings(const Voice& a_rVoice);
    void TurnDown(Voice& a_rVoice);
    f32 GetLoudness(const VoiceSettings& a_rSettings) const;
    const Voice* FindVoice(VoiceId a_Voice) const;
    Voice* FindVoice(VoiceId a_Voice);
    Voice* ChooseVoice(const Wave& a_rWave, u8 a_ui8Priority, f32 a_fLoudness);
    VoiceId StartVoice(std::shared_ptr<const Wave> a_pWave, const VoiceSettings& a_rSettings, f32 a_fStart,
                       f32 a_fLoudness);
    void MakeFreshStreams();
    Stream* FindStream(StreamId a_Stream) const;
    void TurnDown(Stream& a_rStream);
    void UpdateHeard(Stream& a_rStream) const;
    void DropPlayedBlocks(Stream& a_rStream);
    void KeepPlaying(Stream& a_rStream);

    std::unique_ptr<Device> m_pDevice;

    // Held for every call to the sound library and for all that both threads touch; never while a file is read.
    mutable std::mutex m_Mutex;
    std::array<Voice, k_ui32VoiceCount> m_aVoices;
    std::vector<std::shared_ptr<Stream>> m_aStreams;
    std::vector<std::shared_ptr<Stream>> m_aFreshStreams; // made ahead: a frame that opens one takes no memory
    u32 m_ui32LastId = 0;
    CKMatrix m_Listener;
    f32 m_fMasterVolume = 1.0f;
    Layout m_eLayout = Layout::Automatic;

    std::thread m_Thread;
    std::vector<std::shared_ptr<Stream>> m_aBeingFilled; // the thread's own
    std::condition_variable m_Wake;
    bool m_bStreamAdded = false;
    bool m_bAsleep = false;
    bool m_bStopping = false;

    // While there are no speakers
    std::string m_sKnownDevices; // at the last attempt to open some
    i64 m_i64NextLook = 0;       // for others; nanoseconds, like the next ones
    i64 m_i64NextAttempt = 0;    // to open the same again
    i64 m_i64SilentUntil = 0;    // how far the silence has been played
};

} // namespace audio
