// Sounds, music and speech.

#include "audio/CKMusicPlayList.h"
#include "audio/CKMusicTrack.h"
#include "audio/CKSound.h"
#include "audio/CKSoundDictionary.h"
#include "audio/CKSoundList.h"
#include "authoring/Scripts.h"
#include "fuzz/Archive.h"
#include "fuzz/SeedLevel.h"
#include "platform/audio/StreamFile.h"
#include "render/CKGraphic.h"
#include "render/CRenderer.h"
#include "script/speech/CKSekensLauncherCpnt.h"
#include "showcase/CKHkShowSoundSource.h"
#include "showcase/CKHkShowTalker.h"
#include "ui/CManager2d.h"
#include "ui/CScene2d.h"
#include "ui/widgets/CText2d.h"

namespace
{
class AudioSeeds : public SeedLevel
{
public:
    using SeedLevel::SeedLevel;

    void AddSounds();
    void AddSpeech();
};
const SeedScene s_aScenes[] = {
    {"sounds", &AudioSeeds::AddSounds},
    {"speech", &AudioSeeds::AddSpeech},
};

void AudioSeeds::AddSounds()
{
    const std::vector<i16> aSamples = {0, 9000, 0, -9000, 0, 9000, 0, -9000};
    auto* pSound = Add<CKSound>();
    pSound->m_ui32Flags = CKSound::k_Loop;
    pSound->m_pDictionary = Add<CKSoundDictionary>();
    pSound->m_pDictionary->m_apWaves = {std::make_shared<audio::Wave>(audio::Wave{8000, 1, aSamples})};
    auto* pSource = m_rLevel.AddActor<CKHkShowSoundSource>();
    pSource->m_pNode = AddNode();
    (pSource->m_pSounds = Add<CKSoundList>())->m_apSounds = {pSound};

    constexpr char k_acWaveFile[] = "RIFF\x2C\0\0\0WAVEfmt \x10\0\0\0\1\0\1\0\x40\x1F\0\0\x80\x3E\0\0\2\0\x10\0"
                                    "data\x08\0\0\0\0\0\0\x20\0\0\0\xE0";
    WriteBytes(m_rWorld.m_Folder / "TUNE.WAV", {reinterpret_cast<const u8*>(k_acWaveFile), sizeof(k_acWaveFile) - 1});
    audio::StreamFile::Write(m_rWorld.m_Folder / "TUNE.SND", 8000, 2, std::array{aSamples, aSamples});

    auto* pList = Add<CKMusicPlayList>();
    pList->m_bLoop = true;
    for (const char* szName : {"TUNE.SND", "TUNE.WAV"})
        pList->m_apTracks.emplace_back(Add<CKMusicTrack>())->m_Wave.m_sFileName = szName;
    Scripts scripts(m_rLevel);
    scripts.Follow(*AddNode());
    scripts.AddMusicZone({k_vInView, 20.0f}, *pList);
}

void AudioSeeds::AddSpeech()
{
    constexpr Person k_Someone = {"someone", [](std::u16string_view) {
                                      return audio::Wave{Speech::k_ui32Rate, 1, {0, 9000, 0, -9000}};
                                  }};
    constexpr Person k_Mute = {"mute", nullptr};
    CScene2d* pScene = m_rLevel.m_pManager2d->m_pSceneD = Add<CScene2d>();
    pScene->AddWidget(*Add<CText2d>());
    auto* pLauncher = Add<CKSekensLauncherCpnt>();
    for (const Person& rWho : {k_Someone, k_Mute})
        pLauncher->m_apSekens.push_back(m_rLevel.m_Speech.Add(
            {{{rWho, {u"a", u"b"}, 0.01f}, {}, {rWho, {u"c", u"d"}, 0.01f}}, {{rWho, {u"e", u"f"}, 0.01f}}}));
    auto* pTalker = m_rLevel.AddActor<CKHkShowTalker>();
    pTalker->m_pNode = AddNode();
    pTalker->m_pSpeaker = m_rLevel.m_Speech.GetSpeaker(k_Someone);
    pTalker->m_pSekens = pLauncher->m_apSekens.front();
    pTalker->m_fRadius = 1000.0f;
}
} // namespace
