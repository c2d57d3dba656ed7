#pragma once

// The left side of the adventure's display: hearts, the first player's gauges and combo, potion, volley stock.

#include "game/hud/CKBarGaugeSetting.h"
#include "platform/gfx/Texture.h"
#include "ui/menu/CKMenuInterfaceBase.h"

class CKQ4InGameInterfaceLeft : public CKClass<CKQ4InGameInterfaceLeft, CKMenuInterfaceBase, 12, 358>
{
public:
    static constexpr u8 k_ui8HeartCount = 6;
    enum Bound : u8
    {
        k_HeartFills = 0,
        k_HeartFrames = k_ui8HeartCount,
        k_Gauge = 2 * k_ui8HeartCount,
        k_PotionBar,
        k_SpecialBar,
        k_GaugeIcon,
        k_PotionPicture,
        k_SpecialIcon,
        k_BoundCount
    };
    enum Out : u8
    {
        k_HeartPlace = 5,
        k_GaugePlace = 6,
        k_SpecialPlace = 8,
        k_ShowHealth,
        k_HideHealth,
        k_ShowGauge,
        k_HideGauge,
        k_ShowPotion,
        k_HidePotion,
        k_ShowSpecial,
        k_HideSpecial,
        k_ShowCombo,
        k_HideCombo,
        k_ComboChanged,
        k_ComboText,
        k_ShowStock,
        k_HideStock,
        k_StockChanged,
        k_StockLowered,
        k_StockText,
        k_OutCount
    };
    enum In : u8
    {
        k_HealthIsThere = 7,
        k_GaugeIsThere = 9,
        k_InCount = 14
    };
    enum Markers : u8
    {
        k_HeartGained,
        k_HeartLost,
        k_GaugeRaised,
        k_SpecialCollected,
        k_GaugeIconBack,
        k_SpecialIconBack,
    };

    CKQ4InGameInterfaceLeft();
    void TransferBody(CKBodyIo& a_rIo) override;

    void ShowHealth(bool a_bLost, bool a_bGained);
    void PopUpGauge(); // for an upgrade
    void ShowGauge();
    void HideGauge();
    void ShowSpecialItem();
    void ShowSpecialGauge();
    void HideSpecialGauge();
    void SetSpecialGauge(f32 a_fRatio, bool a_bLow);
    void ShowPotion();
    void HidePotion();
    void WriteComboCount();
    void ShowStock();
    void HideStock();
    void AddStock();
    void RemoveStock();

    f32 m_fHeartSpacing = 0.0f;
    f32 m_fHeartGap = 0.0f; // beside the one that is being filled
    f32 m_fCurrentHeartScale = 1.0f;
    f32 m_fHeartScale = 1.0f;
    f32 m_fHeartScaleSpeed = 1.0f;
    std::array<CKBarGaugeSetting, 2> m_aGaugeSettings; // fill, frame
    f32 m_fGaugeWidth = 0.0f;                          // of its place in the movie
    f32 m_fGaugeIconScale = 1.0f;
    std::array<CKBarGaugeSetting, 2> m_aPotionSettings;
    f32 m_fPotionPictureScale = 1.0f;
    std::array<CKBarGaugeSetting, 2> m_aSpecialSettings;
    f32 m_fSpecialWidth = 0.0f;
    f32 m_fSpecialIconScale = 1.0f;
    std::array<gfx::Ref<gfx::Texture>, 14> m_apTextures; // 0: hearts of 1 to 4 quarters; 10: their frames
};
