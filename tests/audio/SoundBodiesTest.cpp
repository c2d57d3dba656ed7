#include "audio/CKSekensTiming.h"
#include "audio/CKSound.h"
#include "audio/CKSoundDictionary.h"
#include "core/CKBodyIo.h"

#include <gtest/gtest.h>

static void Transfer(std::vector<u8>& a_raBytes, CKBaseObject& a_rFrom, CKBaseObject& a_rTo)
{
    CKBodyIo write = CKBodyIo::Write(a_raBytes, nullptr, CKLoadContext::Level);
    a_rFrom.TransferBody(write);
    CKBodyIo read = CKBodyIo::Read(a_raBytes, nullptr, CKLoadContext::Level);
    a_rTo.TransferBody(read);
    EXPECT_FALSE(read.IsDamaged());
    EXPECT_EQ(read.GetBytesLeft(), 0u);
}

TEST(SoundBodies, DictionaryHoldsSamples)
{
    // Two sounds: one of two frames in stereo, an empty one in mono.
    std::vector<u8> bytes = {2, 0,    0, 0,                                                    //
                             1, 0x7D, 0, 0, 2, 2, 0, 0, 0, 1, 0, 0xFF, 0xFF, 3, 0, 0xFD, 0xFF, //
                             0, 0x7D, 0, 0, 1, 0, 0, 0, 0};
    CKSoundDictionary dictionary;
    CKBodyIo read = CKBodyIo::Read(bytes, nullptr, CKLoadContext::Level);
    dictionary.TransferBody(read);
    ASSERT_FALSE(read.IsDamaged());
    ASSERT_EQ(dictionary.m_apWaves.size(), 2u);
    EXPECT_EQ(dictionary.m_apWaves[0]->m_ui32Rate, 32001u);
    EXPECT_EQ(dictionary.m_apWaves[0]->m_ui32Channels, 2u);
    EXPECT_EQ(dictionary.m_apWaves[0]->m_aSamples, (std::vector<i16>{1, -1, 3, -3}));

    std::vector<u8> written;
    CKSoundDictionary copy;
    Transfer(written, dictionary, copy);
    EXPECT_EQ(written, bytes);

    // Long sounds take less room.
    constexpr u32 k_ui32Frames = 10000;
    audio::Wave wave = {24000, 2, {}};
    for (u32 i = 0; i < 2 * k_ui32Frames; ++i)
        wave.m_aSamples.push_back(i16(i % 200 * 100 - 9000));
    dictionary.m_apWaves = {std::make_shared<audio::Wave>(wave)};
    written.clear();
    Transfer(written, dictionary, copy);
    EXPECT_TRUE(*copy.m_apWaves.at(0) == wave);
    EXPECT_LT(written.size(), k_ui32Frames * 2);

    // Half a megabyte that asks for more than a gigabyte.
    std::vector<u8> greedy = {1, 0, 0, 0, 0x80, 0xBB, 0, 0, 0x81, 0, 0, 3, 0};
    greedy.resize(greedy.size() + 34 + 4 * 0x30000);
    read = CKBodyIo::Read(greedy, nullptr, CKLoadContext::Level);
    copy.TransferBody(read);
    EXPECT_TRUE(read.IsDamaged());

    // More frames than there are bytes, and a sound with three channels.
    for (const auto& [offset, value] : {std::pair(10, 0xFF), std::pair(8, 3)})
    {
        std::vector<u8> damaged = bytes;
        damaged[std::size_t(offset)] = u8(value);
        read = CKBodyIo::Read(damaged, nullptr, CKLoadContext::Level);
        CKSoundDictionary().TransferBody(read);
        EXPECT_TRUE(read.IsDamaged());
    }
}

TEST(SoundBodies, SoundAndTimingKeepTheirFields)
{
    CKSound sound;
    sound.m_ui32Flags = CKSound::k_Loop;
    sound.m_fVolume = 0.25f;
    sound.m_fPitch = 1.5f;
    sound.m_ui32Wave = 3;
    std::vector<u8> bytes;
    CKSound copy;
    Transfer(bytes, sound, copy);
    EXPECT_EQ(bytes.size(), 7 * 4 + 1 + 2 * 4u);
    EXPECT_EQ(bytes[10], 0xC0); // the rate factor follows the volume
    EXPECT_EQ(copy.m_fPitch, 1.5f);
    EXPECT_EQ(copy.m_ui32Wave, 3u);

    const std::vector<u8> timingBytes = {2, 1, 0, 0, 0x80, 0x3F, 0, 0, 0, 0x40, 0, 0, 0, 0x3F, 0, 0, 0x80, 0x3F, 7, 8};
    CKSekensTiming timing;
    CKBodyIo read = CKBodyIo::Read(timingBytes, nullptr, CKLoadContext::LevelTexts);
    timing.TransferBody(read);
    EXPECT_TRUE(timing.m_bHasAudio);
    EXPECT_EQ(timing.m_afDurations, (std::vector<f32>{1.0f, 2.0f}));
    EXPECT_EQ(timing.m_afVolumes, (std::vector<f32>{0.5f, 1.0f}));
    EXPECT_EQ(timing.m_aui8Clips, (std::vector<u8>{7, 8}));
}
