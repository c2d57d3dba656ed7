#pragma once

// The sides of a contest's display, one for each player: gauges, portraits, score and multiplier.

#include "game/hud/CKBarGaugeSetting.h"
#include "platform/gfx/Texture.h"
#include "ui/menu/CKMenuInterfaceBase.h"

#include <string_view>

class CKQ4InGameVarnithLeft : public CKClass<CKQ4InGameVarnithLeft, CKMenuInterfaceBase, 12, 451>
{
public:
    enum Bound : u8
    {
        k_Gauges,
        k_Portrait,
        k_SecondPortrait,
        k_PortraitGauges,
        k_GaugePortrait,
        k_BoundCount
    };
    enum Out : u8
    {
        k_ShowGauges = 1,
        k_HideGauges,
        k_ShowPortraitGauges,
        k_HidePortraitGauges,
        k_ShowScore = 7,
        k_HideScore,
        k_ScoreChanged,
        k_ScoreText,
        k_ShowMultiplier,
        k_HideMultiplier,
        k_MultiplierText,
        k_OutCount
    };

    CKQ4InGameVarnithLeft();
    void TransferBody(CKBodyIo& a_rIo) override;

    // Fractions: 0 to 1.
    void ShowGauges();
    void SetGauges(f32 a_fFirst, f32 a_fSecond);
    void HideGauges();
    void ShowPortraitGauges(bool a_bFirstPlayer);
    void SetPortraitGauges(f32 a_fFirst, f32 a_fSecond);
    void HidePortraitGauges();

    void SetScore(u32 a_ui32Score);
    void SetScoreText(std::u16string_view a_sText);
    void ClearScore() { SetScoreText({}); }
    void SetMultiplier(u32 a_ui32Multiplier);

    std::array<CKBarGaugeSetting, 2> m_aSettings;
    f32 m_fPortraitScale = 1.0f;
    std::array<CKBarGaugeSetting, 2> m_aPortraitGaugeSettings;
    f32 m_fGaugePortraitScale = 1.0f;
    std::array<gfx::Ref<gfx::Texture>, 4> m_apTextures;
};

class CKQ4InGameVarnithRight : public CKClass<CKQ4InGameVarnithRight, CKMenuInterfaceBase, 12, 452>
{
public:
    enum Bound : u8
    {
        k_Gauges,
        k_Portrait,
        k_SecondPortrait,
        k_BoundCount
    };
    enum Out : u8
    {
        k_ShowGauges = 1,
        k_HideGauges,
        k_ShowScore = 4,
        k_HideScore,
        k_ScoreChanged,
        k_ScoreText,
        k_ShowMultiplier,
        k_HideMultiplier,
        k_MultiplierText,
        k_OutCount
    };

    CKQ4InGameVarnithRight();
    void TransferBody(CKBodyIo& a_rIo) override;

    void ShowGauges();
    void SetGauges(f32 a_fFirst, f32 a_fSecond);
    void HideGauges();

    void SetScore(u32 a_ui32Score);
    void SetScoreText(std::u16string_view a_sText);
    void ClearScore() { SetScoreText({}); }
    void SetMultiplier(u32 a_ui32Multiplier);

    std::array<CKBarGaugeSetting, 2> m_aSettings;
    f32 m_fPortraitScale = 1.0f;
    std::array<gfx::Ref<gfx::Texture>, 2> m_apTextures;
};
