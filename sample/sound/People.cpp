#include "sample/sound/People.h"

#include "sample/sound/Noises.h"
#include "sample/sound/Studio.h"

#include <algorithm>

static_assert(k_ui32StudioRate == Speech::k_ui32Rate);

// The letters that a voice can read.
static char GetPlainLetter(char16_t a_Letter)
{
    constexpr std::u16string_view k_sFrom = u"àâéèêëîïôùûçœÀÉÊ?:;-'";
    constexpr std::string_view k_sTo = "aaeeeeiiouucoaee!,,  ";
    static_assert(k_sFrom.size() == k_sTo.size());
    if (const std::size_t found = k_sFrom.find(a_Letter); found != k_sFrom.npos)
        return k_sTo[found];
    return a_Letter >= u'A' && a_Letter <= u'Z' ? char(a_Letter - u'A' + 'a') : char(a_Letter);
}

audio::Wave SayAt(f32 a_fPitch, std::u16string_view a_sText)
{
    std::string sPlain;
    std::ranges::transform(a_sText, std::back_inserter(sPlain), GetPlainLetter);
    return MakeSpeech(sPlain, a_fPitch);
}

// His jaw claps.
audio::Wave SayWoodenly(std::u16string_view a_sText)
{
    constexpr std::size_t k_Step = k_ui32StudioRate / 4;
    audio::Wave speech = SayAt(420.0f, a_sText);
    const audio::Wave clap = MakeThud(0.05f, 900.0f, 0.6f);
    for (std::size_t start = 0; start + clap.m_aSamples.size() < speech.m_aSamples.size(); start += k_Step)
        for (std::size_t i = 0; i < clap.m_aSamples.size(); ++i)
        {
            i16& rSample = speech.m_aSamples[start + i];
            rSample = i16(std::clamp(rSample + clap.m_aSamples[i] / 2, -32767, 32767));
        }
    return speech;
}
