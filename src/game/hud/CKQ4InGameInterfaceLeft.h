#pragma once

// The left side of the adventure's display: hearts, the first player's gauges and combo, potion, volley stock.

#include "core/CKApproach.h"
#include "game/hud/CKQ4FightPanel.h"
#include "platform/gfx/Texture.h"

// What one of the hearts shows: it holds four quarters.
struct CKHeart
{
    static constexpr u8 k_ui8Quarters = 4;
    static CKHeart Get(u32 a_ui32Place, u32 a_ui32Health, u32 a_ui32Maximum);
    bool operator==(const CKHeart&) const = default;

    u8 m_ui8Full = 0;
    u8 m_ui8Room = 0;        // 0: there is no such heart
    u8 m_ui8GapsBefore = 0;  // around the one that is being filled
    bool m_bCurrent = false; // that one
};

class CKQ4InGameInterfaceLeft : public CKClass<CKQ4InGameInterfaceLeft, CKQ4FightPanel, 12, 358>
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

    static constexpr CKHudGauge::Parts k_GaugeParts = {k_Gauge,     k_GaugeIcon,   k_GaugePlace,   k_ShowGauge,
                                                       k_HideGauge, k_GaugeRaised, k_GaugeIconBack};
    static constexpr CKHudGauge::Parts k_SpecialParts = {k_SpecialBar,      k_SpecialIcon, k_SpecialPlace,
                                                         k_ShowSpecial,     k_HideSpecial, k_SpecialCollected,
                                                         k_SpecialIconBack, false,         true};
    static constexpr Combo k_ComboParts = {k_ShowCombo, k_HideCombo, k_ComboChanged, k_ComboText};

    CKQ4InGameInterfaceLeft();
    void TransferBody(CKBodyIo& a_rIo) override;
    void ResetLayout() override;
    void Update(CKStatePhase a_ePhase, u8 a_ui8Other) override;

    void ShowHealth(bool a_bLost, bool a_bGained);
    void ShowSpecialItem(); // and raises the level
    void ShowSpecialGauge();
    void HideSpecialGauge();
    void ShowPotion();
    void HidePotion();
    void SetPotion(f32 a_fLeft); // 0 to 1
    void ShowStock(u32 a_ui32Count);
    void HideStock();
    void PulseStock(bool a_bLowered);

    f32 m_fHeartSpacing = 0.0f;
    f32 m_fHeartGap = 0.0f; // beside the one that is being filled
    f32 m_fCurrentHeartScale = 1.0f;
    f32 m_fHeartScale = 1.0f;
    f32 m_fHeartScaleSpeed = 1.0f;
    std::array<CKBarGaugeSetting, 2> m_aPotionSettings;
    f32 m_fPotionPictureScale = 1.0f;
    CKHudGauge m_Special;                                // how long a hero can hold on to something
    std::array<gfx::Ref<gfx::Texture>, 14> m_apTextures; // 0: hearts of 1 to 4 quarters; 10: their frames

private:
    enum class Beat : u8
    {
        None,
        Lost,
        Gained,
    };

    void Reset();
    void RefreshHearts();
    void ShowHeart(u32 a_ui32Place, const CKHeart& a_rHeart);
    void BeatCurrentHeart();
    void UpdateHearts();
    void UpdateSpecial();

    std::array<CKApproach, k_ui8HeartCount> m_aHeartScales;
    Beat m_eBeat = Beat::None; // of the current heart, as soon as it is there
    bool m_bHealthShown = false;
    bool m_bHealthIsThere = false;
    bool m_bSpecialInUse = false;
    bool m_bStockShown = false;
};
