#include "authoring/Speech.h"

#include "authoring/World.h"
#include "engine/CKWorldFiles.h"
#include "game/progress/CKGameSekens.h"
#include "platform/File.h"
#include "platform/audio/StreamFile.h"
#include "script/speech/CKSekensElement.h"
#include "script/speech/CKSekensLauncherCpnt.h"

CKSekens* Speech::Add(const std::vector<SpokenRun>& a_raRuns, const SpeechRules& a_rRules)
{
    auto* pSekens = m_rLevel.New<CKSekens>();
    pSekens->m_i32TextBox = 0;
    pSekens->m_eChoice = a_rRules.m_eChoice;
    pSekens->m_ui32Flags = a_rRules.m_ui32Flags;
    pSekens->m_ui32CoolDown = m_rWorld.GetSpeechTime(a_rRules.m_fCoolDown);
    pSekens->m_ui32Silence = m_rWorld.GetSpeechTime(a_rRules.m_fSilence);
    pSekens->m_ui32ClipBase = u32(m_aLanguages[0].m_aClips.size());
    for (const SpokenRun& raRun : a_raRuns)
    {
        for (const SpokenLine& rLine : raRun)
            AddElement(*pSekens, rLine, &rLine == &raRun.front());
        for (std::size_t i = 0; i < m_aLanguages.size(); ++i)
        {
            Language& rLanguage = m_aLanguages[i];
            rLanguage.m_aClips.push_back(Record(raRun, i, rLanguage.m_Timings[pSekens]));
        }
    }
    for (Language& rLanguage : m_aLanguages) // who is only read needs no silence either
        if (!rLanguage.m_Timings[pSekens].m_bHasAudio)
            for (std::size_t i = pSekens->m_ui32ClipBase; i < rLanguage.m_aClips.size(); ++i)
                rLanguage.m_aClips[i].clear();
    if (a_rRules.m_szOnce)
        KeepInSavedGames(*pSekens, a_rRules.m_szOnce);
    m_rLevel.GetService<CKSrvSekensor>()->AddSekens(pSekens);
    return pSekens;
}

CKSekensLauncherCpnt* Speech::AddLines(std::initializer_list<SpokenLine> a_aLines, const SpeechRules& a_rRules)
{
    auto* pLauncher = m_rLevel.New<CKSekensLauncherCpnt>();
    for (const SpokenLine& rLine : a_aLines)
        pLauncher->m_apSekens.push_back(Add({{rLine}}, a_rRules));
    return pLauncher;
}

CKLocSpeaker* Speech::GetSpeaker(const Person& a_rWho) const
{
    return m_rWorld.GetSpeaker(a_rWho.m_szName);
}

void Speech::AddElement(CKSekens& a_rSekens, const SpokenLine& a_rLine, bool a_bEntry)
{
    if (!a_rLine.m_Who.m_szName)
        a_rSekens.m_apElements.push_back(m_rLevel.New<CKSekensMarker>());
    else
    {
        CKStdText* pText = m_rWorld.AddText(a_rLine.m_aWords);
        pText->m_pSpeaker = GetSpeaker(a_rLine.m_Who);
        auto* pLine = m_rLevel.New<CKSekensBlock>();
        pLine->m_pText = pText;
        pLine->m_fTime = a_rLine.m_fPause;
        pLine->m_bInterruptible = a_rLine.m_bInterruptible;
        pLine->m_bEntry = a_bEntry;
        a_rSekens.m_apElements.push_back(pLine);
    }
    a_rSekens.m_apElements.back()->m_pSekens = &a_rSekens;
}

// The lines of a run follow each other in one clip.
Speech::Clip Speech::Record(const SpokenRun& a_raLines, std::size_t a_Language, CKSekensTiming& a_rTiming)
{
    Clip clip;
    const u8 ui8Clip = a_rTiming.m_aui8Clips.empty() ? 0 : u8(a_rTiming.m_aui8Clips.back() + 1);
    for (const SpokenLine& rLine : a_raLines)
    {
        audio::Wave voice;
        if (rLine.m_Who.m_pSay)
            voice = rLine.m_Who.m_pSay(rLine.m_aWords[a_Language]);
        clip.insert(clip.end(), voice.m_aSamples.begin(), voice.m_aSamples.end());
        if (rLine.m_Who.m_szName)
            clip.resize(clip.size() + std::size_t(std::max(rLine.m_fPause, 0.0f) * k_ui32Rate));
        a_rTiming.m_bHasAudio |= !voice.m_aSamples.empty();
        a_rTiming.m_afDurations.push_back(f32(voice.m_aSamples.size()) / k_ui32Rate);
        a_rTiming.m_afVolumes.push_back(1.0f);
        a_rTiming.m_aui8Clips.push_back(ui8Clip);
        ++a_rTiming.m_ui8Count;
    }
    return clip;
}

void Speech::KeepInSavedGames(CKSekens& a_rSekens, const char* a_szName)
{
    auto* pItem = m_rWorld.NewGameData<CKGameSekens>(a_szName);
    pItem->m_pSekens = &a_rSekens;
    pItem->m_pOwner = m_rLevel.m_pEntry;
    m_rLevel.m_pEntry->m_Sekens.push_back(pItem);
    m_rLevel.m_Contents.m_apObjects.push_back(pItem);
    a_rSekens.m_ui32Flags |= CKSekens::k_Once;
}

void Speech::SetLanguage(std::size_t a_Language)
{
    for (const auto& [pSekens, timing] : m_aLanguages[a_Language].m_Timings)
        pSekens->m_Timing = timing;
}

bool Speech::WriteClips() const
{
    for (std::size_t i = 0; i < m_aLanguages.size(); ++i)
    {
        const std::vector<Clip>& raClips = m_aLanguages[i].m_aClips;
        if (raClips.empty())
            continue;
        const std::filesystem::path path =
            platform::ResolveName(m_rWorld.m_Folder.string(), GetSpeechFileName(u32(i), m_rLevel.m_i32Number));
        std::filesystem::create_directories(path.parent_path());
        if (!audio::StreamFile::Write(path, k_ui32Rate, 1, raClips))
            return false;
    }
    return true;
}
