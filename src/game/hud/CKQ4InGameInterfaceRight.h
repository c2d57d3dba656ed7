#pragma once

// The right side of the adventure's display: money and its multiplier, the second player's gauge and combo.

#include "game/hud/CKQ4FightPanel.h"
#include "platform/gfx/Texture.h"

#include <optional>

class CKProjectileAccessor;

class CKQ4InGameInterfaceRight : public CKClass<CKQ4InGameInterfaceRight, CKQ4FightPanel, 12, 359>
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
    enum Markers : u8
    {
        k_GaugeRaised,
        k_GaugeIconBack,
    };
    static constexpr CKHudGauge::Parts k_GaugeParts = {k_Gauge,     k_GaugeIcon,   k_GaugePlace,    k_ShowGauge,
                                                       k_HideGauge, k_GaugeRaised, k_GaugeIconBack, true};
    static constexpr Combo k_ComboParts = {k_ShowCombo, k_HideCombo, k_ComboChanged, k_ComboText};
    static constexpr std::size_t k_MilestoneCount = 6;

    CKQ4InGameInterfaceRight();
    void TransferBody(CKBodyIo& a_rIo) override;
    void ResetLayout() override;
    void Update(CKStatePhase a_ePhase, u8 a_ui8Other) override;

    void LendGauge(bool a_bToGrip); // of the second player, who has no other bar

    void ShowMoney();
    void AnnounceMoney();                                                   // it has changed: the counter follows
    void ShowSpending(u32 a_ui32Amount, std::optional<CKVector3> a_vWhere); // its coins fly there
    void ShowMultiplier();
    void HideMultiplier();
    void LaunchCoins(u32 a_ui32Count, CKVector2 a_vFrom); // a place in the picture

    std::array<gfx::Ref<gfx::Texture>, 2> m_apTextures; // the second one: of the gauge while it is lent, else its own
    CKProjectileAccessor* m_pCoinLauncher = nullptr;
    u32 m_ui32LauncherParameter = 0;
    std::array<u32, k_MilestoneCount> m_aui32ComboMilestones = {}; // knock-outs in a row
    std::array<u32, k_MilestoneCount> m_aui32ComboRewards = {};    // coins for them

private:
    void Reset();
    void PaintGauge();
    void UpdateMoney(f32 a_fSeconds);
    void SendCoin();
    void RollCounter(f32 a_fSeconds);

    bool m_bGaugePainted = false; // as lent
    bool m_bMoneyShown = false;
    bool m_bMultiplierShown = false;
    u32 m_ui32Displayed = 0;
    f32 m_fRoll = 0.0f;        // coins that the counter may still move on by
    u32 m_ui32CoinsToSend = 0; // of what has been spent
    std::optional<CKVector3> m_vCoinTarget;
    f32 m_fCoinTimer = 0.0f; // to the next one; it keeps the counter in sight
};
