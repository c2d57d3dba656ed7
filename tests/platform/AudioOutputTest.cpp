#include "authoring/Tones.h"
#include "platform/audio/Output.h"
#include "platform/audio/StreamFile.h"
#include "tests/support/EngineBox.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <dlfcn.h>
#include <gtest/gtest.h>

#include <atomic>
#include <filesystem>
#include <fstream>

using namespace audio;

// Speakers that the test can take away. These stand before the library's own functions.
static std::atomic<bool> s_bSpeakersGone = false;
static std::atomic<u32> s_ui32DevicesStarted = 0; // speakers, and what stands in for them

extern "C" ALCdevice* alcOpenDevice(const ALCchar* a_szName)
{
    static const auto s_pOpen = reinterpret_cast<decltype(&alcOpenDevice)>(dlsym(RTLD_NEXT, "alcOpenDevice"));
    return s_bSpeakersGone ? nullptr : s_pOpen(a_szName);
}

extern "C" ALCcontext* alcCreateContext(ALCdevice* a_pDevice, const ALCint* a_pAttributes)
{
    static const auto s_pCreate = reinterpret_cast<decltype(&alcCreateContext)>(dlsym(RTLD_NEXT, "alcCreateContext"));
    ++s_ui32DevicesStarted;
    return s_pCreate(a_pDevice, a_pAttributes);
}

extern "C" void alcGetIntegerv(ALCdevice* a_pDevice, ALCenum a_eWhat, ALCsizei a_Size, ALCint* a_pValues)
{
    static const auto s_pGet = reinterpret_cast<decltype(&alcGetIntegerv)>(dlsym(RTLD_NEXT, "alcGetIntegerv"));
    s_pGet(a_pDevice, a_eWhat, a_Size, a_pValues);
    if (a_eWhat == ALC_CONNECTED && s_bSpeakersGone)
        *a_pValues = ALC_FALSE;
}

namespace
{

constexpr u32 k_ui32Rate = Output::k_ui32LoopbackRate;

std::shared_ptr<Wave> MakeWave(f64 a_fFrequency, f64 a_fSeconds, u32 a_ui32Rate = k_ui32Rate)
{
    auto pWave = std::make_shared<Wave>();
    pWave->m_ui32Rate = a_ui32Rate;
    pWave->m_aSamples = MakeTone(a_fFrequency, a_fSeconds, a_ui32Rate);
    return pWave;
}

std::shared_ptr<const std::filesystem::path> Share(const std::filesystem::path& a_rPath)
{
    return std::make_shared<const std::filesystem::path>(a_rPath);
}

struct Heard
{
    f32 m_fLeft = 0.0f; // loudest sample
    f32 m_fRight = 0.0f;
    f32 m_fStep = 0.0f; // largest from one sample to the next
    u32 m_ui32Waves = 0;
};

class AudioOutputTest : public testing::Test
{
protected:
    void SetUp() override { ASSERT_TRUE(m_Output.Open(Output::Kind::Loopback)); }

    Heard Listen(f32 a_fSeconds)
    {
        std::vector<f32> samples(std::size_t(a_fSeconds * k_ui32Rate) * 2);
        m_Output.Render(samples);
        Heard heard;
        for (std::size_t i = 0; i < samples.size(); i += 2)
        {
            heard.m_fLeft = std::max(heard.m_fLeft, std::abs(samples[i]));
            heard.m_fRight = std::max(heard.m_fRight, std::abs(samples[i + 1]));
            heard.m_fStep = std::max(heard.m_fStep, std::abs(samples[i] - m_fLast));
            heard.m_ui32Waves += m_fLast < 0.0f && samples[i] >= 0.0f;
            m_fLast = samples[i];
        }
        return heard;
    }

    std::filesystem::path WriteStream(std::span<const std::vector<i16>> a_aClips, u16 a_ui16Channels = 1)
    {
        const std::filesystem::path path = m_Folder.m_Path / "AudioOutputTest.rws";
        EXPECT_TRUE(StreamFile::Write(path, k_ui32Rate, a_ui16Channels, a_aClips));
        return path;
    }

    // A file of the usual kind: a header before the samples.
    std::filesystem::path WriteWav(const std::vector<i16>& a_aSamples)
    {
        const u32 size = u32(a_aSamples.size() * sizeof(i16));
        const u32 header[] = {0x46464952, 36 + size,      0x45564157, 0x20746D66, 16,
                              0x00010001,                                                // "RIFF" "WAVE" "fmt "
                              k_ui32Rate, 2 * k_ui32Rate, 0x00100002, 0x61746164, size}; // "data"
        const std::filesystem::path path = m_Folder.m_Path / "AudioOutputTest.wav";
        std::ofstream(path, std::ios::binary)
            .write(reinterpret_cast<const char*>(header), sizeof(header))
            .write(reinterpret_cast<const char*>(a_aSamples.data()), size);
        return path;
    }

    const TempFolder m_Folder{"AudioOutputTest"};
    Output m_Output;
    f32 m_fLast = 0.0f;
};

const VoiceSettings k_Flat = {.m_bPlaced = false};

} // namespace

TEST_F(AudioOutputTest, PitchFollowsTheRates)
{
    struct Case
    {
        u32 m_ui32Rate;
        f32 m_fFactor;
        u32 m_ui32Waves;
    };
    for (const Case& test : {Case{48000, 1.0f, 480}, Case{24000, 1.0f, 480}, Case{48000, 1.5f, 720}})
    {
        VoiceSettings settings = k_Flat;
        settings.m_fRateFactor = test.m_fFactor;
        settings.m_bLoop = true;
        const VoiceId voice = m_Output.PlayVoice(MakeWave(480.0f, 1.0f, test.m_ui32Rate), settings);
        EXPECT_NEAR(Listen(1.0f).m_ui32Waves, test.m_ui32Waves, 1);
        m_Output.StopVoice(voice);
        Listen(0.1f);
    }
}

TEST_F(AudioOutputTest, PlacesAndPans)
{
    // Looks along z from a point off the origin; its right axis points to the listener's left.
    CKMatrix listener;
    listener.position = {100.0f, 0.0f, 0.0f};
    m_Output.SetListener(listener);
    const VoiceId voice = m_Output.PlayVoice(MakeWave(480.0f, 1.0f), {.m_bLoop = true});

    const auto hear = [&](CKVector3 a_vPosition)
    {
        m_Output.ChangeVoice(voice, {.m_bLoop = true, .m_vPosition = a_vPosition});
        Listen(0.1f);
        return Listen(0.1f);
    };
    const Heard near = hear({104.0f, 0.0f, 0.0f});
    EXPECT_GT(near.m_fLeft, 0.5f);
    EXPECT_LT(near.m_fRight, 0.01f);
    EXPECT_GT(hear({96.0f, 0.0f, 0.0f}).m_fRight, 0.5f);
    EXPECT_NEAR(hear({110.0f, 0.0f, 0.0f}).m_fLeft, near.m_fLeft / 2.0f, 0.01f);
    EXPECT_GT(hear({159.0f, 0.0f, 0.0f}).m_fLeft, 0.0f);
    EXPECT_EQ(hear({160.0f, 0.0f, 0.0f}).m_fLeft, 0.0f);

    for (const f32 pan : {-1.0f, 0.0f, 1.0f})
    {
        m_Output.ChangeVoice(voice, {.m_fPan = pan, .m_bPlaced = false, .m_bLoop = true});
        Listen(0.1f);
        const Heard heard = Listen(0.1f);
        EXPECT_NEAR(heard.m_fRight - heard.m_fLeft, pan * near.m_fLeft, 0.01f);
    }
}

TEST_F(AudioOutputTest, LoopsWithoutAClick)
{
    const auto pWave = MakeWave(480.0f, 0.1f);
    const VoiceId voice = m_Output.PlayVoice(pWave, {.m_bPlaced = false, .m_bLoop = true});
    const Heard first = Listen(0.09f);
    const Heard later = Listen(1.0f);
    EXPECT_LE(later.m_fStep, first.m_fStep * 1.01f);
    EXPECT_NEAR(later.m_ui32Waves, 480, 1);

    m_Output.ChangeVoice(voice, k_Flat); // ends with this pass
    EXPECT_TRUE(m_Output.IsVoicePlaying(voice));
    Listen(0.15f);
    EXPECT_FALSE(m_Output.IsVoicePlaying(voice));
}

TEST_F(AudioOutputTest, PausesAndStopsWithoutAClick)
{
    const std::vector<i16> clips[] = {MakeTone(50.0, 1.0)};
    const StreamId stream = m_Output.OpenStream(Share(WriteStream(clips)), 0, 0.0, true, 0.5f);
    const VoiceId voice = m_Output.PlayVoice(MakeWave(50.0, 1.0), {.m_fVolume = 0.5f, .m_bLoop = true});
    const auto tone = Listen(0.105f); // ends on a crest
    // Early versions of the library spread a change of volume over a round of mixing, later ones over 64 samples.
    const bool bSteep = std::string_view(alGetString(AL_VERSION)).find("ALSOFT 1.1") == std::string_view::npos;
    const f32 smooth = 1.5f * tone.m_fStep + (bSteep ? tone.m_fLeft / 64.0f : 0.0f);
    for (const bool bPaused : {true, false})
    {
        m_Output.PauseStream(stream, bPaused);
        m_Output.PauseVoice(voice, bPaused);
        EXPECT_LT(Listen(0.1f).m_fStep, smooth);
        EXPECT_EQ(Listen(0.1f).m_fLeft == 0.0f, bPaused);
    }
    m_Output.CloseStream(stream);
    m_Output.StopVoice(voice);
    m_Output.ReleaseWaves();
    EXPECT_LT(Listen(0.1f).m_fStep, smooth);
    EXPECT_EQ(Listen(0.1f).m_fLeft, 0.0f);
}

TEST_F(AudioOutputTest, VoicesGiveWayByPriorityThenLoudness)
{
    const auto pWave = MakeWave(480.0f, 0.5f);
    std::vector<VoiceId> voices;
    for (u32 i = 0; i < Output::k_ui32VoiceCount; ++i)
        voices.push_back(m_Output.PlayVoice(
            pWave, {.m_fVolume = i == 5 ? 0.1f : 0.5f, .m_bPlaced = false, .m_ui8Priority = u8(i == 3 ? 1 : 2)}));
    EXPECT_EQ(m_Output.PlayVoice(pWave, k_Flat), 0u);
    EXPECT_NE(m_Output.PlayVoice(pWave, {.m_bPlaced = false, .m_ui8Priority = 1}), 0u);
    EXPECT_FALSE(m_Output.IsVoicePlaying(voices[3]));
    EXPECT_NE(m_Output.PlayVoice(pWave, {.m_bPlaced = false, .m_ui8Priority = 2}), 0u);
    EXPECT_FALSE(m_Output.IsVoicePlaying(voices[5]));
    EXPECT_TRUE(m_Output.IsVoicePlaying(voices[6]));

    Listen(0.6f);
    EXPECT_NE(m_Output.PlayVoice(pWave, k_Flat), 0u);
}

TEST_F(AudioOutputTest, StreamsPlayOneClipAndTellWhatIsHeard)
{
    const std::vector<i16> clips[] = {MakeTone(480.0f, 1.0f), MakeTone(960.0f, 4.0f), MakeTone(480.0f, 1.0f)};
    const StreamId stream = m_Output.OpenStream(Share(WriteStream(clips)), 1, 0.5, false, 1.0f);
    EXPECT_EQ(m_Output.GetStreamPosition(stream), 0.0);
    EXPECT_NEAR(Listen(1.0f).m_ui32Waves, 960, 2);
    EXPECT_NEAR(m_Output.GetStreamPosition(stream), 1.5, 0.001);

    m_Output.PauseStream(stream, true);
    Listen(0.1f);
    EXPECT_EQ(Listen(0.5f).m_fLeft, 0.0f);
    EXPECT_NEAR(m_Output.GetStreamPosition(stream), 1.52, 0.005); // it took that long to die away
    m_Output.PauseStream(stream, false);

    EXPECT_NEAR(Listen(2.4f).m_ui32Waves, 2304, 2);
    EXPECT_FALSE(m_Output.HasStreamEnded(stream));
    EXPECT_NEAR(m_Output.GetStreamTimeLeft(stream), 0.08, 0.005);
    Listen(0.2f);
    EXPECT_TRUE(m_Output.HasStreamEnded(stream));
    EXPECT_NEAR(m_Output.GetStreamPosition(stream), 4.0, 0.001);
    EXPECT_EQ(Listen(0.5f).m_fLeft, 0.0f);
}

// From any place, around the loop, and from files whose samples are plain.
TEST_F(AudioOutputTest, StreamsKeepEverySample)
{
    constexpr u32 k_ui32Seconds = 3;
    std::vector<i16> clips[3];
    for (u32 i = 0; i < std::size(clips); ++i)
        for (u32 j = 0; j < 2 * (k_ui32Seconds * k_ui32Rate + 7 * i + 1); ++j)
            clips[i].push_back(i16((i + 1) * 9000 * std::sin(j * 0.01 * (1 + i + j % 2)) + j * 7919 % 256));
    const auto path = WriteStream(clips, 2);
    EXPECT_LT(std::filesystem::file_size(path), 3 * clips[0].size() * sizeof(i16) * 7 / 10);

    const auto plain = m_Folder.m_Path / "plain.rws";
    std::ofstream file(plain, std::ios::binary);
    const auto put = [&](const auto* a_pData, std::size_t a_Size)
    { file.write(reinterpret_cast<const char*>(a_pData), std::streamsize(a_Size)); };
    put("CKST", 4);
    const u32 aui32Header[] = {k_ui32Rate, 2 | std::size(clips) << 16};
    put(aui32Header, sizeof(aui32Header));
    u32 aui32Clip[2] = {};
    for (const auto& raClip : clips)
    {
        aui32Clip[1] = u32(raClip.size() / 2);
        put(aui32Clip, sizeof(aui32Clip));
        aui32Clip[0] += aui32Clip[1];
    }
    for (const auto& raClip : clips)
        put(raClip.data(), raClip.size() * sizeof(i16));
    file.close();

    for (const auto& rPath : {path, plain})
    {
        StreamFile stream;
        ASSERT_TRUE(stream.Open(rPath));
        for (const auto& [ui32Clip, ui32First] :
             {std::pair(0u, 0u), {2u, 0u}, {1u, 70001u}, {1u, 4096u}, {0u, 143990u}})
        {
            ASSERT_TRUE(stream.Seek(ui32Clip, (ui32First + 0.5) / k_ui32Rate));
            std::vector<i16> aHeard;
            for (u32 ui32Pass = 0; ui32Pass < 2; ++ui32Pass, stream.Seek(ui32Clip, 0.0))
                for (std::array<i16, 9600> aBlock; const u32 ui32Read = stream.Read(aBlock);)
                    aHeard.insert(aHeard.end(), aBlock.begin(), aBlock.begin() + 2 * ui32Read);
            std::vector<i16> aExpected(clips[ui32Clip].begin() + 2 * ui32First, clips[ui32Clip].end());
            aExpected.insert(aExpected.end(), clips[ui32Clip].begin(), clips[ui32Clip].end());
            EXPECT_TRUE(aHeard == aExpected) << rPath << ", " << ui32Clip << " from " << ui32First;
        }
    }
}

TEST_F(AudioOutputTest, DamageInAStreamIsSilentAndWhatFollowsComesInTime)
{
    const std::vector<i16> clips[] = {MakeTone(480.0f, 1.0f)};
    const auto path = WriteStream(clips);
    const auto size = std::filesystem::file_size(path);
    std::fstream(path, std::ios::binary | std::ios::in | std::ios::out)
        .seekp(std::streamoff(size / 2))
        .write("\xFF\0", 2);
    const auto read = [&]
    {
        StreamFile stream;
        std::vector<i16> aHeard(clips[0].size() + 1);
        EXPECT_TRUE(stream.Open(path) && stream.Seek(0, 0.0));
        EXPECT_EQ(stream.Read(aHeard), clips[0].size());
        return aHeard;
    };
    const std::vector<i16> aHeard = read();
    u32 ui32Damaged = 0;
    for (std::size_t i = 0; i < clips[0].size(); ++i)
        if (aHeard[i] != clips[0][i])
        {
            EXPECT_EQ(aHeard[i], 0);
            ++ui32Damaged;
        }
    EXPECT_GT(ui32Damaged, 0u);
    EXPECT_LE(ui32Damaged, k_ui32FlacBlock);

    std::filesystem::resize_file(path, size / 2);
    EXPECT_EQ(read().back(), 0);
}

TEST_F(AudioOutputTest, StreamsLoopWithoutAClick)
{
    const std::vector<i16> clips[] = {MakeTone(480.0f, 0.25f)};
    for (const std::filesystem::path& path : {WriteStream(clips), WriteWav(clips[0])})
    {
        const StreamId stream = m_Output.OpenStream(Share(path), 0, 0.0, true, 1.0f);
        const Heard first = Listen(0.2f);
        const Heard later = Listen(5.0f);
        EXPECT_LE(later.m_fStep, first.m_fStep * 1.01f) << path;
        EXPECT_NEAR(later.m_ui32Waves, 2400, 2) << path;
        EXPECT_NEAR(m_Output.GetStreamPosition(stream), 0.2, 0.001) << path;
        m_Output.CloseStream(stream);
        Listen(0.1f);
    }
}

TEST_F(AudioOutputTest, StereoKeepsItsSides)
{
    const std::vector<i16> tone = MakeTone(480.0, 0.5);
    std::vector<i16> left(2 * tone.size());
    for (std::size_t i = 0; i < tone.size(); ++i)
        left[2 * i] = tone[i];
    auto pWave = std::make_shared<Wave>();
    pWave->m_ui32Channels = 2;
    pWave->m_aSamples = left;

    for (const bool bStream : {true, false})
    {
        if (bStream)
            m_Output.OpenStream(Share(WriteStream({&left, 1}, 2)), 0, 0.0, false, 1.0f);
        else
            m_Output.PlayVoice(pWave, k_Flat);
        const Heard heard = Listen(0.6f);
        EXPECT_NEAR(heard.m_ui32Waves, 240, 1);
        EXPECT_GT(heard.m_fLeft, 0.5f);
        EXPECT_EQ(heard.m_fRight, 0.0f);
    }
}

TEST_F(AudioOutputTest, OtherSoundFilesAreOneClip)
{
    const StreamId stream = m_Output.OpenStream(Share(WriteWav(MakeTone(480.0f, 2.0f))), 0, 0.75, false, 1.0f);
    EXPECT_NEAR(Listen(1.0f).m_ui32Waves, 480, 1);
    EXPECT_NEAR(m_Output.GetStreamPosition(stream), 1.75, 0.001);
    Listen(0.3f);
    EXPECT_TRUE(m_Output.HasStreamEnded(stream));
    EXPECT_NEAR(m_Output.GetStreamPosition(stream), 2.0, 0.001);
}

TEST_F(AudioOutputTest, WhatCantBeReadIsSilenceThatGoesOn)
{
    const std::vector<i16> clips[] = {MakeTone(480.0f, 0.25f)};
    for (const auto& [path, clip] :
         {std::pair(std::filesystem::path("none.rws"), 0u), std::pair(WriteStream(clips), 7u)})
    {
        const StreamId stream = m_Output.OpenStream(Share(path), clip, 2.0, false, 1.0f);
        EXPECT_EQ(Listen(10.0f).m_fLeft, 0.0f);
        EXPECT_NEAR(m_Output.GetStreamPosition(stream), 12.0, 0.001);
        m_Output.CloseStream(stream);
    }
}

TEST_F(AudioOutputTest, PlaysOnWithAnotherDevice)
{
    const std::vector<i16> clips[] = {MakeTone(480.0f, 2.0f)};
    const StreamId stream = m_Output.OpenStream(Share(WriteStream(clips)), 0, 0.0, false, 0.5f);
    const VoiceId voice = m_Output.PlayVoice(MakeWave(960.0f, 1.0f), k_Flat, 0.4f);
    Listen(0.25f);
    m_Output.RestartDevice();
    EXPECT_TRUE(m_Output.IsVoicePlaying(voice));
    EXPECT_GT(Listen(0.25f).m_fLeft, 0.4f); // both
    EXPECT_NEAR(m_Output.GetStreamPosition(stream), 0.5, 0.001);
    Listen(0.15f);
    EXPECT_FALSE(m_Output.IsVoicePlaying(voice));
    EXPECT_NEAR(Listen(1.0f).m_ui32Waves, 480, 1);
}

// There, one ear hears also what is at the other side.
TEST_F(AudioOutputTest, HeadphonesAreHeardAtOnceAndWithEveryDevice)
{
    m_Output.PlayVoice(MakeWave(480.0f, 1.0f), {.m_bLoop = true, .m_vPosition = {4.0f, 0.0f, 0.0f}});
    const auto isFarEarSilent = [&]
    {
        Listen(0.1f);
        const Heard heard = Listen(0.1f);
        EXPECT_GT(std::max(heard.m_fLeft, heard.m_fRight), 0.3f);
        return std::min(heard.m_fLeft, heard.m_fRight) < 0.01f;
    };
    EXPECT_TRUE(isFarEarSilent());
    m_Output.SetLayout(Output::Layout::Headphones);
    EXPECT_FALSE(isFarEarSilent());
    m_Output.RestartDevice();
    EXPECT_FALSE(isFarEarSilent());
    m_Output.SetLayout(Output::Layout::Stereo);
    EXPECT_TRUE(isFarEarSilent());
}

// The one test with the audio thread and a clock of its own.
TEST(AudioOutputThread, StreamsWithoutHelp)
{
    Output output;
    ASSERT_TRUE(output.Open(Output::Kind::Speakers));
    const std::vector<i16> clips[] = {MakeTone(480.0f, 0.3f)};
    const TempFolder folder("AudioOutputThread");
    const std::filesystem::path path = folder.m_Path / "AudioOutputThread.rws";
    ASSERT_TRUE(StreamFile::Write(path, k_ui32Rate, 1, clips));
    const StreamId stream = output.OpenStream(Share(path), 0, 0.0, false, 1.0f);
    const VoiceId voice = output.PlayVoice(MakeWave(480.0f, 0.1f), {.m_bLoop = true});
    f64 last = 0.0;
    while (!output.HasStreamEnded(stream))
    {
        const f64 now = output.GetStreamPosition(stream);
        EXPECT_GE(now, last);
        last = now;
        output.SetStreamVolume(stream, 0.5f);
        output.SetListener({});
        std::this_thread::yield();
    }
    EXPECT_TRUE(output.IsVoicePlaying(voice));
    EXPECT_NEAR(output.GetStreamPosition(stream), 0.3, 0.001);
}

TEST(AudioOutputThread, FindsSpeakersThatAreBusyAtFirstAndLostLater)
{
    TestTime time;
    const u32 before = s_ui32DevicesStarted;
    s_bSpeakersGone = true;
    Output output;
    ASSERT_TRUE(output.Open(Output::Kind::Speakers));
    const VoiceId voice = output.PlayVoice(MakeWave(480.0f, 0.1f), {.m_bLoop = true});
    for (u32 started = 2; started <= 4; ++started) // found, lost, found
    {
        s_bSpeakersGone = !s_bSpeakersGone;
        while (s_ui32DevicesStarted < before + started)
            time.SleepMs(100);
    }
    EXPECT_TRUE(output.IsVoicePlaying(voice));
}
