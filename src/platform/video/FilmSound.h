#pragma once

#include "platform/MediaTrack.h"
#include "platform/audio/Output.h"

namespace video
{

// The sound tracks of a film that are heard. The output's own thread decodes them, whatever the game is busy with.
class FilmSound
{
public:
    struct Track
    {
        u32 m_ui32Number = 0; // counts the film's sound tracks from 0; one that it lacks stays silent
        f32 m_fVolume = 1.0f;
    };
    // In seconds of the file. Tracks are cut or filled with silence to end with the pictures.
    struct Stretch
    {
        f64 m_fFrom = 0.0;
        f64 m_fEnd = 0.0;
        std::optional<f64> m_Repeat; // from here, over and over
    };

    FilmSound(audio::Output& a_rOutput, const platform::MediaSource& a_rSource, std::span<const Track> a_aTracks,
              const Stretch& a_rStretch);
    ~FilmSound();
    FilmSound(const FilmSound&) = delete;
    FilmSound& operator=(const FilmSound&) = delete;

    void SetVolume(const Track& a_rTrack);
    void Pause(bool a_bPaused);
    // How many seconds have been heard, if that has changed since the last question.
    std::optional<f64> GetProgress();

private:
    struct Stream
    {
        u32 m_ui32Track;
        audio::StreamId m_Id;
    };

    audio::Output& m_rOutput;
    std::vector<Stream> m_aStreams;
    f64 m_fHeard = 0.0;
};

} // namespace video
