// How a selector reads and changes the options.

#include "core/CKClass.h"
#include "engine/CKLocText.h"
#include "game/CKCommonGameManager.h"
#include "game/GameText.h"
#include "input/CKInput.h"
#include "render/CKGraphic.h"
#include "ui/menu/CKMenuInterfaceBase.h"
#include "ui/widgets/CKInterfaceButtonDouble.h"

#include <cmath>

namespace
{
using Kind = CKInterfaceButtonDouble::OptionKind;
using Options = CKGameOptions;
using Editor = CKOptionsEditor;

struct Step
{
    f32 m_fShare; // of the values, up to the one that shows
    bool m_bDown;
};

struct Option
{
    i32 (*m_pRead)(Options& a_rOptions, f32 a_fValues) = nullptr; // answers a value's index; null: the first one
    void (*m_pWrite)(Editor& a_rEditor, Step a_Step) = nullptr;
    bool m_bGoesRound = false; // by itself, whatever values there are
};

i32 Round(f32 a_fValue)
{
    return static_cast<i32>(std::nearbyint(a_fValue));
}

f32 GetLastAntiAliasingLevel()
{
    return static_cast<f32>(Pages().m_pGraphic->GetAntiAliasingLevelCount() - 1);
}

CKCommonGameManager& GetGame()
{
    return *static_cast<CKCommonGameManager*>(Pages().m_pGameManager); // no other one shows menus
}

i32& EditedDisplayMode()
{
    return GetGame().m_i32EditedDisplayMode;
}

template <f32 Options::*Share>
constexpr Option k_Share = {[](Options& a_rOptions, f32 a_fValues) { return Round(a_fValues * (a_rOptions.*Share)); },
                            [](Editor& a_rEditor, Step a_Step)
                            {
                                a_rEditor.m_Edited.*Share = a_Step.m_fShare;
                                a_rEditor.Preview();
                            }};

template <bool Options::*Switch, void (Editor::*Toggle)()>
constexpr Option k_Switch = {[](Options& a_rOptions, f32) { return i32(!(a_rOptions.*Switch)); },
                             [](Editor& a_rEditor, Step) { (a_rEditor.*Toggle)(); }};

template <u32 Player>
constexpr Option k_Pad = {
    [](Options& a_rOptions, f32)
    {
        (Player == 0 ? a_rOptions.m_PadGuid1 : a_rOptions.m_PadGuid2) = Pages().m_pInput->GetPadGuid(Player);
        return 0;
    },
    [](Editor& a_rEditor, Step a_Step)
    {
        auto& rFirst = a_rEditor.m_Edited.m_PadGuid1;
        auto& rSecond = a_rEditor.m_Edited.m_PadGuid2;
        Editor::CyclePadAssignment(Player == 0 ? rFirst : rSecond, Player == 0 ? rSecond : rFirst, a_Step.m_bDown);
    },
    true};

i32 ReadAntiAliasing(Options& a_rOptions, f32 a_fValues)
{
    const f32 last = GetLastAntiAliasingLevel();
    return last > 0.0f ? Round(a_fValues * static_cast<f32>(a_rOptions.m_ui32AntiAliasing) / last) : 0;
}

void WriteAntiAliasing(Editor& a_rEditor, Step a_Step)
{
    a_rEditor.m_Edited.m_ui32AntiAliasing = static_cast<u32>(Round(GetLastAntiAliasingLevel() * a_Step.m_fShare));
    a_rEditor.Preview();
}

void WriteDisplayMode(Editor& a_rEditor, Step a_Step)
{
    i32& ri32Mode = EditedDisplayMode();
    if (ri32Mode >= 0)
        ri32Mode = Editor::FindDisplayMode(a_Step.m_bDown, ri32Mode + (a_Step.m_bDown ? -1 : 1),
                                           a_rEditor.m_Edited.m_i32Aspect)
                       .value_or(ri32Mode);
}

constexpr Option k_aOptions[] = {
    {},
    {nullptr, [](Editor& a_rEditor, Step a_Step) { a_rEditor.CycleLanguage(a_Step.m_bDown); }, true},
    k_Share<&Options::m_fGamma>,
    {ReadAntiAliasing, WriteAntiAliasing},
    k_Switch<&Options::m_bSubtitles, &Editor::ToggleSubtitles>,
    k_Switch<&Options::m_bVibration, &Editor::ToggleVibration>,
    {[](Options& a_rOptions, f32) { return a_rOptions.m_i32SpeakerMode; },
     [](Editor& a_rEditor, Step a_Step) { a_rEditor.CycleSpeakerMode(a_Step.m_bDown); }, true},
    k_Share<&Options::m_fMusicVolume>,
    k_Share<&Options::m_fSpeechVolume>,
    k_Share<&Options::m_fEffectsVolume>,
    k_Switch<&Options::m_bGameFlag1, &Editor::ToggleGameFlag1>,
    k_Switch<&Options::m_bGameFlag2, &Editor::ToggleGameFlag2>,
    {[](Options&, f32) { return EditedDisplayMode() = Pages().m_pGraphic->GetCurrentVideoModeIndex(); },
     WriteDisplayMode, true},
    {[](Options& a_rOptions, f32) { return a_rOptions.m_i32Aspect; },
     [](Editor& a_rEditor, Step a_Step) { a_rEditor.CycleAspect(a_Step.m_bDown); }, true},
    k_Pad<0>,
    k_Pad<1>,
};
static_assert(std::size(k_aOptions) == Kind::k_KindMask + 1);

std::u16string GetPadName(const Options::PadGuid& a_rGuid, const CKMenuInterfaceBase* a_pPage)
{
    const std::string sName = Pages().m_pInput->GetPadChoiceName(a_rGuid);
    if (sName == "_none" && a_pPage)
        return std::u16string(a_pPage->GetNoDeviceText());
    return std::u16string(sName.begin(), sName.end());
}

std::u16string GetDisplayModeName()
{
    if (EditedDisplayMode() < 0)
        return {};
    i32 i32Width = 0;
    i32 i32Height = 0;
    i32 i32Depth = 0;
    Pages().m_pGraphic->GetVideoModeInfo(EditedDisplayMode(), i32Width, i32Height, i32Depth);
    const std::string sName = std::to_string(i32Width) + "x" + std::to_string(i32Height);
    return std::u16string(sName.begin(), sName.end());
}

std::u16string GetSpeakerModeName(const Options& a_rOptions)
{
    const u32 ui32Mode = Options::k_aui32SpeakerModes[static_cast<u32>(a_rOptions.m_i32SpeakerMode)];
    const CKLocText* pText = GetGame().GetText(GameText::FirstSpeakers + ui32Mode);
    return pText ? pText->m_sText : std::u16string();
}
} // namespace

void CKInterfaceButtonDouble::ReadOption()
{
    const Option& rOption = k_aOptions[GetOptionKind()];
    if (!rOption.m_pRead)
        return;
    const i32 i32Last = std::max(static_cast<i32>(m_aValues.size()) - 1, 0);
    const i32 i32Index =
        rOption.m_pRead(Pages().m_pGameManager->m_Options.m_Edited, static_cast<f32>(m_aValues.size()));
    m_ui8CurrentValue = static_cast<u8>(std::clamp(i32Index, 0, i32Last));
}

void CKInterfaceButtonDouble::WriteOption(bool a_bChanged)
{
    const Option& rOption = k_aOptions[GetOptionKind()];
    if (!rOption.m_pWrite || (!a_bChanged && !rOption.m_bGoesRound))
        return;
    const f32 share = static_cast<f32>(m_ui8CurrentValue) / static_cast<f32>(m_aValues.size());
    rOption.m_pWrite(Pages().m_pGameManager->m_Options, {share, m_bStepDown});
    if (GetOptionKind() == k_Aspect)
        ReadOption();
}

std::u16string CKInterfaceButtonDouble::GetOptionText() const
{
    const Options& rEdited = Pages().m_pGameManager->m_Options.m_Edited;
    switch (GetOptionKind())
    {
    case k_DisplayMode:
        return GetDisplayModeName();
    case k_SpeakerMode:
        return GetSpeakerModeName(rEdited);
    case k_FirstPad:
        return GetPadName(rEdited.m_PadGuid1, m_pOwnerMenu);
    case k_SecondPad:
        return GetPadName(rEdited.m_PadGuid2, m_pOwnerMenu);
    default:
        return {};
    }
}
