#include "sample/sound/Music.h"

#include <cmath>
#include <sstream>

namespace
{
constexpr u32 k_ui32StepsInBar = 6;
constexpr i32 k_i32Octave = 12; // keys are counted in semitones, from the C of octave 0

f32 GetPitch(i32 a_i32Key)
{
    constexpr i32 k_i32A4 = 4 * k_i32Octave + 9;
    return 440.0f * std::exp2(f32(a_i32Key - k_i32A4) / k_i32Octave);
}

// Within its octave, of a name like "F#".
i32 GetKey(std::string_view a_sName)
{
    return i32(std::string_view("C D EF G A B").find(a_sName[0])) + (a_sName.substr(1).starts_with('#') ? 1 : 0);
}

class Band
{
public:
    explicit Band(const Score& a_rScore, u32 a_ui32Channels = 2, f32 a_fAround = 1.0f);
    audio::Wave Play();
    audio::Wave PlayLoop();

    static constexpr u32 k_ui32LeadInBars = 2;

private:
    static constexpr f32 k_fRingOut = 1.6f;

    void PlayPiece();
    void PlayBar(const Score::Bar& a_rBar, Score::Instrument a_pLead);
    void PlayChord(std::string_view a_sChord);
    void PlayMelody(const char* a_szMelody, Score::Instrument a_pLead);

    const Score& m_rScore;
    const f32 m_fBarTime;
    Tape m_Tape;
    f32 m_fTime = 0.0f; // at the start of the bar
};

// With so much of the lead-in and the ring-out around it.
Band::Band(const Score& a_rScore, u32 a_ui32Channels, f32 a_fAround)
    : m_rScore(a_rScore)
    , m_fBarTime(a_rScore.m_fStep * k_ui32StepsInBar)
    , m_Tape(m_fBarTime * f32(a_rScore.m_aBars.size() * a_rScore.m_apLeads.size()) +
                 a_fAround * (m_fBarTime * f32(k_ui32LeadInBars) + k_fRingOut),
             a_ui32Channels)
{
}

audio::Wave Band::Play()
{
    for (u32 i = 0; i < k_ui32LeadInBars; ++i)
        PlayBar({m_rScore.m_aBars[0].m_szChord, ""}, nullptr);
    PlayPiece();
    m_Tape.AddRoom(0.45f);
    return m_Tape.Finish(0.6f);
}

audio::Wave Band::PlayLoop()
{
    PlayPiece();
    return m_Tape.Finish(0.6f);
}

void Band::PlayPiece()
{
    for (const Score::Instrument pLead : m_rScore.m_apLeads)
        for (const Score::Bar& rBar : m_rScore.m_aBars)
            PlayBar(rBar, pLead);
}

void Band::PlayBar(const Score::Bar& a_rBar, Score::Instrument a_pLead)
{
    PlayChord(a_rBar.m_szChord);
    PlayMelody(a_rBar.m_szMelody, a_pLead);
    m_fTime += m_fBarTime;
}

void Band::PlayChord(std::string_view a_sChord)
{
    constexpr i32 k_i32HighestRoot = 7; // those above G are played an octave lower
    const i32 key = GetKey(a_sChord);
    const i32 root = key + (key > k_i32HighestRoot ? 2 : 3) * k_i32Octave;
    const i32 ai32Chord[] = {0, a_sChord.ends_with('m') ? 3 : 4, 7};
    m_Tape.Add(PlayHarp(GetPitch(root - k_i32Octave), m_fBarTime), m_fTime, 0.5f);
    for (u32 step = 0; step < k_ui32StepsInBar; ++step)
    {
        const i32 note = m_rScore.m_aui8Harp[step];
        const f32 pitch = GetPitch(root + note / 3 * k_i32Octave + ai32Chord[note % 3]);
        const f32 start = f32(step) * m_rScore.m_fStep;
        m_Tape.Add(PlayHarp(pitch, m_fBarTime - start), m_fTime + start, step == 0 ? 0.36f : 0.28f,
                   -0.7f + 0.12f * f32(note));
    }
}

struct Note
{
    f32 m_fStart; // in steps of the bar
    f32 m_fSteps;
    std::string m_sName; // "F#4"
};

std::vector<Note> ReadMelody(const char* a_szMelody)
{
    std::istringstream notes(a_szMelody);
    std::vector<Note> aNotes;
    f32 start = 0.0f;
    for (std::string sNote; notes >> sNote;)
    {
        const std::size_t colon = std::min(sNote.find(':'), sNote.size());
        const f32 steps = colon < sNote.size() ? f32(sNote.back() - '0') : 1.0f;
        if (sNote[0] != '-')
            aNotes.push_back({start, steps, sNote.substr(0, colon)});
        start += steps;
    }
    return aNotes;
}

void Band::PlayMelody(const char* a_szMelody, Score::Instrument a_pLead)
{
    for (const auto& [start, steps, sName] : ReadMelody(a_szMelody))
    {
        const f32 pitch = GetPitch(GetKey(sName) + (sName.back() - '0') * k_i32Octave);
        m_Tape.Add(a_pLead(pitch, m_rScore.m_fStep * steps), m_fTime + m_rScore.m_fStep * start,
                   start == 0.0f ? 0.9f : 0.76f, 0.3f);
    }
}
} // namespace

audio::Wave Perform(const Score& a_rScore)
{
    return Band(a_rScore).Play();
}

std::vector<f32> GetBeats(const Score& a_rScore, f32 a_fGap)
{
    std::vector<f32> afBeats;
    f32 bar = f32(Band::k_ui32LeadInBars);
    for (std::size_t lead = 0; lead < a_rScore.m_apLeads.size(); ++lead)
        for (const Score::Bar& rBar : a_rScore.m_aBars)
        {
            for (const Note& rNote : ReadMelody(rBar.m_szMelody))
                if (const f32 time = (bar * f32(k_ui32StepsInBar) + rNote.m_fStart) * a_rScore.m_fStep;
                    afBeats.empty() || time >= afBeats.back() + a_fGap)
                    afBeats.push_back(time);
            ++bar;
        }
    return afBeats;
}

audio::Wave PerformLoop(const Score& a_rScore)
{
    return Band(a_rScore, 1, 0.0f).PlayLoop();
}

Score ComposeJig()
{
    return {.m_fStep = 0.235f,
            .m_aui8Harp = {0, 2, 3, 4, 3, 2},
            .m_apLeads = {PlayLute, PlayFlute},
            .m_aBars = {{"G", "D5:2 B4 G4:2 B4"},
                        {"C", "C5:2 E5 G5:2 E5"},
                        {"G", "D5:2 B4 G4 A4 B4"},
                        {"D", "A4:5 -"},
                        {"G", "D5:2 B4 G4:2 B4"},
                        {"C", "C5 D5 E5 G5:2 E5"},
                        {"D", "D5 C5 B4 A4:2 F#4"},
                        {"G", "G4:4 B4 D5"},
                        {"Em", "E5:2 F#5 G5:2 E5"},
                        {"Bm", "F#5:2 D5 B4:3"},
                        {"C", "E5:2 D5 C5 D5 E5"},
                        {"D", "D5:3 A4:2 C5"},
                        {"G", "B4:2 D5 G5:2 F#5"},
                        {"C", "E5:2 G5 E5 D5 C5"},
                        {"D", "A4 B4 C5 D5:2 A4"},
                        {"G", "G4:6"}}};
}

Score ComposeWaltz()
{
    return {.m_fStep = 0.31f,
            .m_aui8Harp = {0, 2, 4, 3, 5, 3},
            .m_apLeads = {PlayFlute},
            .m_aBars = {{"Em", "B4:3 A4 G4:2"},
                        {"C", "E5:4 D5 C5"},
                        {"G", "B4:3 C5 D5:2"},
                        {"D", "A4:5 -"},
                        {"Em", "G4:2 B4:2 E5:2"},
                        {"C", "G5:3 F#5 E5:2"},
                        {"Am", "C5:2 E5:2 A4:2"},
                        {"Bm", "B4:5 -"},
                        {"C", "E5:3 F#5 G5:2"},
                        {"G", "D5:4 B4:2"},
                        {"Am", "C5:3 B4 A4:2"},
                        {"Em", "B4:4 G4 -"},
                        {"C", "E4:2 G4:2 C5:2"},
                        {"Am", "E5:3 D5 C5:2"},
                        {"D", "A4:2 D5:2 F#5:2"},
                        {"Em", "E5:6"}}};
}

Score ComposeBrawl()
{
    return {.m_fStep = 0.165f,
            .m_aui8Harp = {0, 3, 2, 0, 3, 4},
            .m_apLeads = {PlayLute, PlayFlute},
            .m_aBars = {{"Em", "E4 E4 B4 E4 E4 G4"},
                        {"Em", "F#4 G4 A4 B4:2 -"},
                        {"D", "D4 D4 A4 D4 D4 F#4"},
                        {"D", "E4 F#4 G4 A4:2 -"},
                        {"Em", "E5 D5 B4 G4 B4 D5"},
                        {"C", "C5 B4 G4 E4 G4 B4"},
                        {"D", "A4:2 F#4 D4 F#4 A4"},
                        {"Bm", "B4:3 -:3"},
                        {"Em", "E5:2 E5 D5 E5 G5"},
                        {"G", "D5:2 B4 G4 B4 D5"},
                        {"C", "E5:2 C5 G4 C5 E5"},
                        {"Bm", "F#5:2 D5 B4:2 D5"},
                        {"Em", "G5 F#5 E5 B4 E5 G5"},
                        {"C", "E5 D5 C5 G4:2 C5"},
                        {"D", "D5 C5 A4 F#4 A4 D5"},
                        {"Em", "E5:4 -:2"}}};
}

Score ComposeSerenade()
{
    return {.m_fStep = 0.27f,
            .m_aui8Harp = {0, 3, 1, 4, 2, 5},
            .m_apLeads = {PlayLute, PlayFlute},
            .m_aBars = {{"G", "D5:3 G5:3"},
                        {"C", "E5:2 G5:2 E5:2"},
                        {"G", "D5:3 B4 D5:2"},
                        {"D", "A4:5 -"},
                        {"Em", "G4:2 B4:2 E5:2"},
                        {"Am", "C5:3 E5:3"},
                        {"D", "F#5:2 E5 D5 A4:2"},
                        {"G", "B4:5 -"},
                        {"C", "E5:3 G5:3"},
                        {"G", "D5:2 B4:2 G4:2"},
                        {"Am", "A4:2 C5:2 E5:2"},
                        {"G", "D5:6"}}};
}

Score ComposeFair()
{
    return {.m_fStep = 0.2f,
            .m_aui8Harp = {0, 3, 4, 2, 3, 4},
            .m_apLeads = {PlayLute, PlayFlute},
            .m_aBars = {{"D", "A4 D5 E5 F#5:2 D5"},   {"G", "B4 D5 E5 G5:2 D5"},
                        {"D", "A4 D5 E5 F#5 E5 D5"},  {"A", "C#5:3 E5:2 -"},
                        {"D", "A4 D5 E5 F#5:2 D5"},   {"G", "G5 F#5 E5 D5:2 B4"},
                        {"Em", "G4 B4 D5 E5 D5 B4"},  {"A", "A4:4 -:2"},
                        {"Bm", "D5:3 F#5:3"},         {"G", "G5:2 F#5 D5:2 B4"},
                        {"D", "A4:3 F#5:3"},          {"A", "E5:2 D5 C#5:3"},
                        {"Bm", "D5:3 F#5:3"},         {"Em", "G5:2 F#5 E5 D5 B4"},
                        {"A", "C#5 D5 E5 A5:2 G5"},   {"D", "F#5:5 -"},
                        {"G", "B4:2 B4 D5:2 -"},      {"D", "A4:2 A4 D5:2 -"},
                        {"Em", "G4 A4 B4 E5 D5 B4"},  {"A", "C#5:2 A4 E5:2 -"},
                        {"G", "B4:2 D5 G5:2 F#5"},    {"F#m", "F#5:2 E5 C#5:2 A4"},
                        {"A", "E5 D5 C#5 E5 F#5 E5"}, {"D", "D5:4 -:2"}}};
}

Score ComposeGallop()
{
    return {.m_fStep = 0.185f,
            .m_aui8Harp = {0, 0, 3, 2, 2, 4}, // hooves
            .m_apLeads = {PlayFlute, PlayLute},
            .m_aBars = {
                {"Am", "A4:2 C5 E5:2 C5"}, {"Am", "A4 B4 C5 A4:3"},  {"Dm", "D5:2 E5 F5:2 D5"},  {"E", "E5:2 D5 B4:3"},
                {"Am", "A4:2 C5 E5:2 C5"}, {"F", "F5:2 E5 C5:2 A4"}, {"Dm", "D5 C5 B4 A4:2 F4"}, {"E", "G#4:3 B4:3"},
                {"C", "G4:2 C5 E5:3"},     {"G", "D5:2 B4 G4:3"},    {"Am", "A4:2 C5 E5:2 D5"},  {"Em", "B4:5 -"},
                {"F", "A4:2 C5 F5:3"},     {"C", "E5:2 D5 C5:3"},    {"Dm", "F5 E5 D5 A4:2 D5"}, {"E", "E5:3 -:3"},
                {"Am", "E5:2 E5 -:2 C5"},  {"F", "C5:2 C5 -:2 A4"},  {"Dm", "A4:2 D5 F5 E5 D5"}, {"E", "G#4:2 B4 E5:3"},
                {"Am", "A5:2 G5 E5:2 C5"}, {"F", "F5:2 E5 C5:2 A4"}, {"E", "B4 C5 D5 E5:2 G#4"}, {"Am", "A4:4 -:2"}}};
}

Score ComposeLull()
{
    return {.m_fStep = 0.3f,
            .m_aui8Harp = {0, 3, 4, 5, 4, 3},
            .m_apLeads = {PlayFlute},
            .m_aBars = {{"G", "D5:3 B4:3"},
                        {"Em", "G4:4 B4:2"},
                        {"C", "E5:3 D5 C5:2"},
                        {"D", "A4:5 -"},
                        {"G", "B4:2 D5:2 G5:2"},
                        {"C", "E5:4 C5:2"},
                        {"Am", "C5:2 B4:2 A4:2"},
                        {"D", "D5:4 -:2"}}};
}
