#pragma once

// What is said in a level: spoken lines with their subtitles, in every language.
//
//     rLevel.m_Speech.Add({{{k_Ansa, {u"The gate is shut!", u"La porte est ferm\u00E9e !"}},
//                           {k_Tobin, {u"Again?", u"Encore ?"}}}});
//
// Several runs, each a list of lines, are said one at a time: each start of the sequence takes another one.

#include "authoring/Words.h"
#include "platform/audio/Output.h"
#include "script/speech/CKSekens.h"

#include <map>
#include <string_view>

class CKLocSpeaker;
class CKSekensLauncherCpnt;
class SampleLevel;
class World;

struct Person
{
    const char* m_szName;                               // one for the whole world
    audio::Wave (*m_pSay)(std::u16string_view a_sText); // null: his lines are read, in sequences where nobody is heard
};

// A line, or without a person a marker, which scenes wait for.
struct SpokenLine
{
    static constexpr f32 k_fUntilPressed = -1.0f;

    Person m_Who = {};
    Words m_aWords = {};
    f32 m_fPause = 0.35f;         // seconds; a line without voice is shown for so long
    bool m_bInterruptible = true; // if the sequence is
};
using SpokenRun = std::vector<SpokenLine>;

struct SpeechRules
{
    CKSekens::Choice m_eChoice = CKSekens::k_InOrder; // of the runs
    f32 m_fCoolDown = 0.0f;                           // seconds from one start to the next
    f32 m_fSilence = 0.0f;                            // that it needs before; above 0 it never interrupts anybody
    u32 m_ui32Flags = CKSekens::k_Interruptible;      // those of a file
    const char* m_szOnce = nullptr;                   // it is said once in a game, and this is its name in saved games
};

// Of one level.
class Speech
{
public:
    static constexpr u32 k_ui32Rate = 24000; // of all voices

    Speech(World& a_rWorld, SampleLevel& a_rLevel) : m_rWorld(a_rWorld), m_rLevel(a_rLevel) {}

    CKSekens* Add(const std::vector<SpokenRun>& a_raRuns, const SpeechRules& a_rRules = {});
    // Of an object that says them by their numbers, each when it is time for it.
    CKSekensLauncherCpnt* AddLines(std::initializer_list<SpokenLine> a_aLines, const SpeechRules& a_rRules = {});

    CKLocSpeaker* GetSpeaker(const Person& a_rWho) const;

    // For the world, when it is written.
    void SetLanguage(std::size_t a_Language);
    bool WriteClips() const;

private:
    using Clip = std::vector<i16>; // a run
    struct Language
    {
        std::map<CKSekens*, CKSekensTiming> m_Timings;
        std::vector<Clip> m_aClips;
    };

    void AddElement(CKSekens& a_rSekens, const SpokenLine& a_rLine, bool a_bEntry);
    static Clip Record(const SpokenRun& a_raLines, std::size_t a_Language, CKSekensTiming& a_rTiming);
    void KeepInSavedGames(CKSekens& a_rSekens, const char* a_szName);

    World& m_rWorld;
    SampleLevel& m_rLevel;
    std::array<Language, std::size(k_ai32LanguageCodes)> m_aLanguages;
};
