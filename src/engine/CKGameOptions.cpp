#include "engine/CKGameOptions.h"

#include "core/CKBodyIo.h"

#include <cmath>

namespace
{
template <std::size_t N>
using Padding = std::array<u8, N>;

// Whatever no menu can have set stays as it was.
template <class T, class IsPossible>
void KeepPossible(T& a_rValue, T a_Before, IsPossible a_IsPossible)
{
    if (!a_IsPossible(a_rValue))
        a_rValue = a_Before;
}

void KeepPossible(CKGameOptions& a_rOptions, const CKGameOptions& a_rBefore)
{
    for (f32 CKGameOptions::*const pfValue : {&CKGameOptions::m_fEffectsVolume, &CKGameOptions::m_fSpeechVolume,
                                              &CKGameOptions::m_fMusicVolume, &CKGameOptions::m_fGamma})
        KeepPossible(a_rOptions.*pfValue, a_rBefore.*pfValue, [](f32 a_fValue) { return std::isfinite(a_fValue); });
    const auto isBelow = [](u32 a_ui32Count) { return [=](i32 a_i32Value) { return u32(a_i32Value) < a_ui32Count; }; };
    KeepPossible(a_rOptions.m_i32Language, a_rBefore.m_i32Language, isBelow(0x10000));
    KeepPossible(a_rOptions.m_i32SpeakerMode, a_rBefore.m_i32SpeakerMode,
                 isBelow(CKGameOptions::k_aui32SpeakerModes.size()));
    KeepPossible(a_rOptions.m_i32Aspect, a_rBefore.m_i32Aspect, isBelow(CKGameOptions::k_AspectCount));
}
} // namespace

void CKGameOptions::TransferBody(CKBodyIo& a_rIo)
{
    const CKGameOptions before = *this;
    a_rIo.Fields(m_i32Language, m_bSubtitles);
    a_rIo.Unused<Padding<3>>();
    a_rIo.Fields(m_i32SpeakerMode, m_i32Aspect, m_fEffectsVolume, m_fSpeechVolume, m_fMusicVolume, m_bVibration,
                 m_bGameFlag1, m_bGameFlag2);
    a_rIo.Unused<Padding<1>>();
    a_rIo.Fields(m_i32ScreenShiftX, m_i32ScreenShiftY, m_bQuietSave);
    a_rIo.Unused<Padding<3>>();
    a_rIo.Fields(m_fGamma, m_i32ScreenWidth, m_i32ScreenHeight, m_i32ScreenDepth, m_ui32AntiAliasing,
                 m_PadGuid1.m_aui8Bytes, m_PadGuid2.m_aui8Bytes);
    if (a_rIo.IsReading())
        KeepPossible(*this, before);
}
