#pragma once

// The right side of the adventure's display: money and its multiplier, the second player's gauge and combo.

#include "game/hud/CKBarGaugeSetting.h"
#include "platform/gfx/Texture.h"
#include "ui/menu/CKMenuInterfaceBase.h"

class CKProjectileAccessor;

class CKQ4InGameInterfaceRight : public CKClass<CKQ4InGameInterfaceRight, CKMenuInterfaceBase, 12, 359>
{
public:
    enum Bound : u8
    {
        k_Gauge,
        k_GaugeIcon,
        k_BoundCount
    };
    enum Out : u8
    {
        k_GaugePlace = 2,
        k_ShowGauge,
        k_HideGauge,
        k_ShowMoney,
        k_HideMoney,
        k_MoneyText,
        k_MoneyPlace,
        k_ShowMultiplier,
        k_HideMultiplier,
        k_MultiplierText,
        k_ShowCombo,
        k_HideCombo,
        k_ComboChanged,
        k_ComboText,
        k_OutCount
    };
    enum In : u8
    {
        k_GaugeIsThere = 7,
        k_InCount
    };
    static constexpr std::size_t k_MilestoneCount = 6;

    CKQ4InGameInterfaceRight();
    void TransferBody(CKBodyIo& a_rIo) override;

    void ShowMoney();
    void ShowSpending(u32 a_ui32Amount, const CKVector3& a_vWhere); // its coins fly there
    void ShowMoneyShort();
    void ShowMultiplier();
    void HideMultiplier();
    void LaunchCoins(u32 a_ui32Count, CKVector2 a_vFrom); // a place in the picture
    void PopUpGauge();                                    // for an upgrade
    void ShowGauge();
    void HideGauge();
    void WriteComboCount();

    std::array<CKBarGaugeSetting, 2> m_aGaugeSettings; // fill, frame
    f32 m_fGaugeWidth = 0.0f;
    f32 m_fGaugeIconScale = 1.0f;
    std::array<gfx::Ref<gfx::Texture>, 2> m_apTextures;
    CKBaseObject* m_pCoinLauncher = nullptr;
    u32 m_ui32LauncherParameter = 0;
    std::array<u32, k_MilestoneCount> m_aui32ComboMilestones = {}; // knock-outs in a row
    std::array<u32, k_MilestoneCount> m_aui32ComboRewards = {};    // coins for them
};
