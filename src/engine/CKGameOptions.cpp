#include "engine/CKGameOptions.h"

#include "core/CKBodyIo.h"

#include <cmath>

namespace
{
template <std::size_t N>
using Padding = std::array<u8, N>;

bool IsSound(const CKGameOptions& a_rOptions)
{
    for (const f32 fValue :
         {a_rOptions.m_fEffectsVolume, a_rOptions.m_fSpeechVolume, a_rOptions.m_fMusicVolume, a_rOptions.m_fGamma})
        if (!std::isfinite(fValue))
            return false;
    return a_rOptions.m_i32Language >= 0 &&
           static_cast<u32>(a_rOptions.m_i32SpeakerMode) < CKGameOptions::k_aui32SpeakerModes.size() &&
           static_cast<u32>(a_rOptions.m_i32Aspect) < CKGameOptions::k_AspectCount;
}
} // namespace

void CKGameOptions::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_i32Language, m_bSubtitles);
    a_rIo.Unused<Padding<3>>();
    a_rIo.Fields(m_i32SpeakerMode, m_i32Aspect, m_fEffectsVolume, m_fSpeechVolume, m_fMusicVolume, m_bVibration,
                 m_bGameFlag1, m_bGameFlag2);
    a_rIo.Unused<Padding<1>>();
    a_rIo.Fields(m_i32ScreenShiftX, m_i32ScreenShiftY, m_bQuietSave);
    a_rIo.Unused<Padding<3>>();
    a_rIo.Fields(m_fGamma, m_i32ScreenWidth, m_i32ScreenHeight, m_i32ScreenDepth, m_ui32AntiAliasing,
                 m_PadGuid1.m_aui8Bytes, m_PadGuid2.m_aui8Bytes);
    if (a_rIo.IsReading() && !IsSound(*this))
        a_rIo.MarkDamaged("has options that can't be");
}
