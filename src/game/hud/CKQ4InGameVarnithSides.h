#pragma once

// The sides of a contest's display, one for each player: gauges, portraits, score and multiplier.

#include "game/hud/CKContestGauges.h"
#include "platform/gfx/Texture.h"
#include "ui/menu/CKMenuInterfaceBase.h"

#include <string_view>

// What both have.
class CKQ4ContestPanel : public CKMenuInterfaceBase
{
public:
    enum Bound : u8
    {
        k_Gauges,
        k_Portrait,
        k_SecondPortrait, // beside the score
        k_SideBoundCount
    };
    enum Out : u8
    {
        k_ShowGauges = 1,
        k_HideGauges,
    };
    enum ScoreOut : u8 // counted from the side's first one
    {
        k_ShowScore,
        k_HideScore,
        k_ScoreChanged,
        k_ScoreText,
        k_ShowMultiplier,
        k_HideMultiplier,
        k_MultiplierText,
        k_ScoreOutCount
    };

    CKQ4ContestPanel(CKMenuCounts a_Counts, u8 a_ui8Player, u8 a_ui8FirstScoreOut);
    void Update(CKStatePhase a_ePhase, u8 a_ui8Other) override;

    void SendScore(ScoreOut a_eMessage) { Send(GetOut(a_eMessage)); }
    void SetScore(u32 a_ui32Score);
    void SetScoreText(std::u16string_view a_sText);
    void ClearScore() { SetScoreText({}); }
    void SetMultiplier(u32 a_ui32Multiplier);
    u32 GetOut(ScoreOut a_eMessage) const { return u32(m_ui8FirstScoreOut) + a_eMessage; } // its place in the table

    CKContestGauges m_Gauges;

protected:
    void ShowCharacter(u32 a_ui32Bound, u32 a_ui32Player) const;

private:
    const u8 m_ui8Player;
    const u8 m_ui8FirstScoreOut;
};

class CKQ4InGameVarnithLeft : public CKClass<CKQ4InGameVarnithLeft, CKQ4ContestPanel, 12, 451>
{
public:
    enum Bound : u8
    {
        k_PortraitGauges = k_SideBoundCount,
        k_GaugePortrait,
        k_BoundCount
    };
    enum Out : u8
    {
        k_ShowPortraitGauges = 3,
        k_HidePortraitGauges,
    };
    static constexpr u8 k_ui8FirstScoreOut = 7;

    CKQ4InGameVarnithLeft();
    void TransferBody(CKBodyIo& a_rIo) override;
    void Update(CKStatePhase a_ePhase, u8 a_ui8Other) override;

    void SetGaugePortrait(u32 a_ui32Player) { m_ui32GaugePlayer = a_ui32Player; }

    CKContestGauges m_PortraitGauges; // of whose turn it is
    std::array<gfx::Ref<gfx::Texture>, 4> m_apTextures;

private:
    u32 m_ui32GaugePlayer = 0;
};

class CKQ4InGameVarnithRight : public CKClass<CKQ4InGameVarnithRight, CKQ4ContestPanel, 12, 452>
{
public:
    static constexpr u8 k_ui8FirstScoreOut = 4;

    CKQ4InGameVarnithRight();
    void TransferBody(CKBodyIo& a_rIo) override;

    std::array<gfx::Ref<gfx::Texture>, 2> m_apTextures;
};
