// The options: their defaults, their editing, and how they reach the managers.

#include "engine/CKOptionsEditor.h"

#include "audio/CKSoundManager.h"
#include "audio/CKSrvSekensorBase.h"
#include "core/CKBodyIo.h"
#include "core/CKYellowPages.h"
#include "engine/CKCoreManager.h"
#include "engine/CKGameManagerBase.h"
#include "engine/CLocManager.h"
#include "input/CKInput.h"
#include "render/CKGraphic.h"
#include "render/CViewManager.h"

#include <algorithm>
#include <cmath>

namespace
{
// The next or the one before, in a circle.
i32 Cycle(i32 a_i32Index, i32 a_i32Count, bool a_bBackwards)
{
    if (a_bBackwards)
        return a_i32Index > 0 ? a_i32Index - 1 : std::max(a_i32Count - 1, 0);
    return a_i32Index + 1 < a_i32Count ? a_i32Index + 1 : 0;
}

void TakeSpeakerMode(CKGameOptions& a_rOptions, u32 a_ui32DeviceMode)
{
    const auto& raModes = CKGameOptions::k_aui32SpeakerModes;
    if (const auto mode = std::ranges::find(raModes, a_ui32DeviceMode); mode != raModes.end())
        a_rOptions.m_i32SpeakerMode = static_cast<i32>(mode - raModes.begin());
}

void ApplySound(CKGameOptions& a_rOptions)
{
    CKSoundManager& rSound = *Pages().m_pSoundManager;
    rSound.SetVolumes(1.0f, a_rOptions.m_fMusicVolume, a_rOptions.m_fSpeechVolume, a_rOptions.m_fEffectsVolume);
    rSound.m_AudioDevice.SetSpeakerMode(CKGameOptions::k_aui32SpeakerModes[u32(a_rOptions.m_i32SpeakerMode)]);
    TakeSpeakerMode(a_rOptions, rSound.m_AudioDevice.GetSpeakerMode());
}

f32 GetRatio(i32 a_i32Width, i32 a_i32Height)
{
    return a_i32Height != 0 ? static_cast<f32>(a_i32Width) / static_cast<f32>(a_i32Height) : 0.0f;
}

// To a thousandth.
bool HasAspect(f32 a_fRatio, i32 a_i32Aspect)
{
    const auto isSame = [=](f32 a_fOther)
    { return std::lround(a_fRatio * 1000.0f) == std::lround(a_fOther * 1000.0f); };
    if (a_i32Aspect == CKGameOptions::k_OtherAspect)
        return std::ranges::none_of(CKGameOptions::k_afAspectRatios, isSame);
    return isSame(CKGameOptions::k_afAspectRatios[a_i32Aspect]);
}
} // namespace

void CKOptionsEditor::FillDefaults(bool a_bWithLanguage)
{
    const CKGameOptions defaults;
    CKGameOptions& rOptions = m_Edited;
    m_rGame.FillDefaultGameOptions(rOptions);
    if (a_bWithLanguage)
        rOptions.m_i32Language = Pages().m_pLocManager->GetDefaultLanguage();
    rOptions.m_bSubtitles = defaults.m_bSubtitles;
    TakeSpeakerMode(rOptions, CKAudioDevice::k_ui32DefaultSpeakerMode);
    rOptions.m_i32Aspect = GetAspectIndex(rOptions.m_i32ScreenWidth, rOptions.m_i32ScreenHeight);
    rOptions.m_fEffectsVolume = defaults.m_fEffectsVolume;
    rOptions.m_fSpeechVolume = defaults.m_fSpeechVolume;
    rOptions.m_fMusicVolume = defaults.m_fMusicVolume;
    rOptions.m_bVibration = rOptions.m_bGameFlag1 = rOptions.m_bGameFlag2 = false;
    rOptions.m_i32ScreenShiftX = rOptions.m_i32ScreenShiftY = 0;
    rOptions.m_bQuietSave = defaults.m_bQuietSave;
}

void CKOptionsEditor::SetDefaults(bool a_bWithLanguage)
{
    FillDefaults(a_bWithLanguage);
    m_Current = m_Edited;
}

void CKOptionsEditor::ApplyDefaults(bool a_bWithLanguage)
{
    SetDefaults(a_bWithLanguage);
    ApplyCurrent();
}

// What a manager doesn't accept is replaced in the options by what it has kept.
void CKOptionsEditor::Apply(CKGameOptions& a_rOptions, bool a_bFinal)
{
    Pages().m_pCoreManager->SetLanguage(static_cast<u32>(a_rOptions.m_i32Language), 0);
    if (CKSrvSekensorBase* pSekensor = CKSrvSekensorBase::Get())
        pSekensor->SetSubtitlesEnabled(a_rOptions.m_bSubtitles);
    ApplySound(a_rOptions);
    if (a_bFinal)
    {
        a_rOptions.m_i32Language = Pages().m_pLocManager->m_ui16Language; // a preview may pass one that is missing
        Pages().m_pInput->SetVibrationEnabled(a_rOptions.m_bVibration);
        a_rOptions.m_bVibration = Pages().m_pInput->IsVibrationEnabled();
    }
    Pages().m_pGraphic->SetScreenSize(a_rOptions.m_i32ScreenShiftX, a_rOptions.m_i32ScreenShiftY);
    Pages().m_pGraphic->GetScreenSize(a_rOptions.m_i32ScreenShiftX, a_rOptions.m_i32ScreenShiftY);
    m_rGame.ApplyGameOptions(a_rOptions, a_bFinal);
    Pages().m_pViewManager->SetAspectRatio(CKGameOptions::k_afAspectRatios[a_rOptions.m_i32Aspect]);
}

// Damaged options are not taken over.
void CKOptionsEditor::TransferBody(CKBodyIo& a_rIo)
{
    i32 i32Language = Pages().m_pLocManager->m_ui16Language;
    CKGameOptions options = m_Current;
    a_rIo.Fields(i32Language, options);
    if (!a_rIo.IsReading() || a_rIo.IsDamaged())
        return;
    m_i32SavedLanguage = i32Language;
    m_Current = options;
}

void CKOptionsEditor::BeginEditing()
{
    m_Edited = m_Current;
    m_Snapshot = m_Current;
    Pages().m_pInput->SetVibrationEnabled(true); // so that switching it on can be felt
}

void CKOptionsEditor::ResetEdited()
{
    FillDefaults(false);
    Preview();
}

void CKOptionsEditor::Commit()
{
    m_Current = m_Edited;
    ApplyCurrent();
}

void CKOptionsEditor::CycleLanguage(bool a_bBackwards)
{
    i32& ri32Language = m_Edited.m_i32Language;
    ri32Language = Cycle(ri32Language, Pages().m_pLocManager->GetLanguageCount(), a_bBackwards);
    Preview();
}

void CKOptionsEditor::CycleSpeakerMode(bool a_bBackwards)
{
    i32& ri32Mode = m_Edited.m_i32SpeakerMode;
    ri32Mode = Cycle(ri32Mode, CKGameOptions::k_aui32SpeakerModes.size(), a_bBackwards);
    Preview();
}

// Without any suitable mode it ends where it began.
void CKOptionsEditor::CycleAspect(bool a_bBackwards)
{
    i32& ri32Aspect = m_Edited.m_i32Aspect;
    for (i32 i = 0; i < CKGameOptions::k_AspectCount; ++i)
    {
        ri32Aspect = Cycle(ri32Aspect, CKGameOptions::k_AspectCount, a_bBackwards);
        if (FindDisplayMode(false, 0, ri32Aspect))
            return;
    }
}

// Both players may have no pad, but not the same one.
void CKOptionsEditor::CyclePadAssignment(CKGameOptions::PadGuid& a_rMine, CKGameOptions::PadGuid& a_rOther,
                                         bool a_bBackwards)
{
    CKInput& rInput = *Pages().m_pInput;
    rInput.EnumeratePads();
    const i32 i32OtherChoice = rInput.FindEnumeratedPad(a_rOther) + 1;
    i32 i32Choice = rInput.FindEnumeratedPad(a_rMine) + 1;
    do
        i32Choice = Cycle(i32Choice, rInput.GetPadChoiceCount(), a_bBackwards);
    while (i32Choice == i32OtherChoice && i32Choice != 0);
    a_rMine = rInput.GetEnumeratedPadGuid(i32Choice - 1);
    a_rOther = rInput.GetEnumeratedPadGuid(i32OtherChoice - 1);
}

void CKOptionsEditor::ToggleVibration()
{
    constexpr u32 k_ui32Key = 0;
    constexpr u32 k_ui32WeakMotor = 1;
    constexpr f32 k_fSeconds = 0.25f;
    Toggle(m_Edited.m_bVibration);
    if (m_Edited.m_bVibration)
        Pages().m_pInput->StartTimedVibration(&m_rGame, k_ui32Key, 0, k_ui32WeakMotor, 255, k_fSeconds);
    else
        Pages().m_pInput->StopVibration(&m_rGame, k_ui32Key);
}

void CKOptionsEditor::Toggle(bool& a_rbOption)
{
    a_rbOption = !a_rbOption;
    Preview();
}

void CKOptionsEditor::Shift(i32& a_ri32Shift, i32 a_i32Steps)
{
    constexpr i32 k_i32StepPixels = 2;
    a_ri32Shift += a_i32Steps * k_i32StepPixels;
    Preview();
}

std::optional<i32> CKOptionsEditor::FindDisplayMode(bool a_bBackwards, i32 a_i32Start, i32 a_i32Aspect)
{
    constexpr i32 k_i32TrueColour = 32;
    const CKGraphic& rGraphic = *Pages().m_pGraphic;
    for (i32 i = a_i32Start; i >= 0 && i < rGraphic.GetLastVideoModeIndex(); i += a_bBackwards ? -1 : 1)
    {
        i32 i32Width = 0;
        i32 i32Height = 0;
        i32 i32Depth = 0;
        rGraphic.GetVideoModeInfo(i, i32Width, i32Height, i32Depth);
        if (i32Depth == k_i32TrueColour && i32Width > CKGraphic::k_i32WidestTooSmall &&
            HasAspect(GetRatio(i32Width, i32Height), a_i32Aspect))
            return i;
    }
    return std::nullopt;
}

i32 CKOptionsEditor::GetAspectIndex(i32 a_i32Width, i32 a_i32Height)
{
    const f32* pRatios = CKGameOptions::k_afAspectRatios;
    return static_cast<i32>(
        std::find(pRatios, pRatios + CKGameOptions::k_OtherAspect, GetRatio(a_i32Width, a_i32Height)) - pRatios);
}
