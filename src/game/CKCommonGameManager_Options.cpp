// The game's part of the options: the display and the players' pads.

#include "core/CKYellowPages.h"
#include "game/CKCommonGameManager.h"
#include "input/CKInput.h"
#include "render/CKGraphic.h"
#include "render/CViewManager.h"

#include <algorithm>

namespace
{
void TakeVideoMode(CKGameOptions& a_rOptions, i32 a_i32Index)
{
    Pages().m_pGraphic->GetVideoModeInfo(a_i32Index, a_rOptions.m_i32ScreenWidth, a_rOptions.m_i32ScreenHeight,
                                         a_rOptions.m_i32ScreenDepth);
}

std::optional<i32> FindVideoMode(const CKGameOptions& a_rOptions)
{
    for (i32 i = Pages().m_pGraphic->GetLastVideoModeIndex(); i-- > 0;)
    {
        CKGameOptions mode;
        TakeVideoMode(mode, i);
        if (mode.m_i32ScreenWidth == a_rOptions.m_i32ScreenWidth &&
            mode.m_i32ScreenHeight == a_rOptions.m_i32ScreenHeight &&
            mode.m_i32ScreenDepth == a_rOptions.m_i32ScreenDepth)
            return i;
    }
    return std::nullopt;
}

void ApplyGamma(CKGameOptions& a_rOptions)
{
    if (!Pages().m_pViewManager->SetGamma(a_rOptions.m_fGamma + 1.0f - CKGameOptions::k_fNeutralGamma))
        a_rOptions.m_fGamma = CKGameOptions::k_fNeutralGamma;
}

void ValidateAntiAliasing(CKGameOptions& a_rOptions)
{
    CKGraphic& rGraphic = *Pages().m_pGraphic;
    u32& rui32Level = a_rOptions.m_ui32AntiAliasing;
    rui32Level = std::min(rui32Level, rGraphic.GetAntiAliasingLevelCount() - 1);
    if (!rGraphic.SetAntiAliasing(rui32Level != 0, rui32Level))
        rui32Level = 0;
}

void TakePadAssignments(CKGameOptions& a_rOptions)
{
    a_rOptions.m_PadGuid1 = Pages().m_pInput->GetOwnPadGuid(0);
    a_rOptions.m_PadGuid2 = Pages().m_pInput->GetOwnPadGuid(1);
}

// A key that changes another option goes on doing so while it is held.
void ApplyPadAssignments(CKGameOptions& a_rOptions)
{
    CKInput& rInput = *Pages().m_pInput;
    const bool bSame =
        rInput.GetOwnPadGuid(0) == a_rOptions.m_PadGuid1 && rInput.GetOwnPadGuid(1) == a_rOptions.m_PadGuid2;
    rInput.AssignPadByGuid(0, a_rOptions.m_PadGuid1);
    rInput.AssignPadByGuid(1, a_rOptions.m_PadGuid2);
    TakePadAssignments(a_rOptions);
    if (!bSame)
        rInput.ClearInputStates();
}
} // namespace

void CKCommonGameManager::FillDefaultGameOptions(CKGameOptions& a_rOptions)
{
    ResetPadDefaults(a_rOptions);
    ResetDisplayDefaults(a_rOptions);
}

void CKCommonGameManager::ResetPadDefaults(CKGameOptions& a_rOptions)
{
    CKInput& rInput = *Pages().m_pInput;
    for (u32 player = 0; player < k_ui32InputPlayerCount; ++player)
        rInput.RestoreDefaultKeys(player);
    rInput.EnumeratePads();
    a_rOptions.m_PadGuid1 = rInput.GetEnumeratedPadGuid(0);
    a_rOptions.m_PadGuid2 = rInput.GetEnumeratedPadGuid(1);
}

void CKCommonGameManager::ResetDisplayDefaults(CKGameOptions& a_rOptions)
{
    a_rOptions.m_fGamma = CKGameOptions::k_fNeutralGamma;
    a_rOptions.m_ui32AntiAliasing = 0;
    if (Pages().m_pGraphic->IsFullScreen())
        TakeVideoMode(a_rOptions, GetDefaultVideoMode());
}

// The one in which the game has started.
i32 CKCommonGameManager::GetDefaultVideoMode()
{
    if (!m_i32DisplayModeIndex)
        m_i32DisplayModeIndex = Pages().m_pGraphic->GetCurrentVideoModeIndex();
    return *m_i32DisplayModeIndex;
}

void CKCommonGameManager::ApplyGameOptions(CKGameOptions& a_rOptions, bool)
{
    ApplyGamma(a_rOptions);
    ApplyVideoMode(a_rOptions);
    ValidateAntiAliasing(a_rOptions);
    ApplyPadAssignments(a_rOptions);
}

// Or the next change of any option would take the pad away again.
void CKCommonGameManager::OnPadAdded(u32)
{
    TakePadAssignments(m_Options.m_Current);
    TakePadAssignments(m_Options.m_Edited);
}

void CKCommonGameManager::ApplyVideoMode(CKGameOptions& a_rOptions)
{
    CKGraphic& rGraphic = *Pages().m_pGraphic;
    if (!rGraphic.IsFullScreen())
        return;
    const i32 i32Index = FindVideoMode(a_rOptions).value_or(GetDefaultVideoMode());
    if (i32Index != rGraphic.GetCurrentVideoModeIndex())
        rGraphic.SetVideoMode(i32Index);
    TakeVideoMode(a_rOptions, rGraphic.GetCurrentVideoModeIndex());
}
