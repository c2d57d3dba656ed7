#pragma once

// The middle of the adventure's display: enemies left, notices, what a hero can do here, and where the heroes are who
// aren't seen.

#include "platform/gfx/Texture.h"
#include "ui/menu/CKMenuInterfaceBase.h"

#include <string_view>

class CKHeroAccess;
class CKLocText;
class CWidget2dBase;

class CKQ4InGameInterfaceCenter : public CKClass<CKQ4InGameInterfaceCenter, CKMenuInterfaceBase, 12, 357>
{
public:
    enum Bound : u8
    {
        k_FirstPrompt,
        k_SecondPrompt,
        k_BoundCount
    };
    enum Out : u8
    {
        k_ShowEnemyCount = 1,
        k_HideEnemyCount,
        k_EnemyCountChanged,
        k_EnemyCountText,
        k_ShowPrompt,
        k_HidePrompt,
        k_ShowNotice,
        k_HideNotice,
        k_NoticeTitle,
        k_NoticeDetail,
        k_OutCount
    };
    static constexpr std::size_t k_HeroCount = 2;

    CKQ4InGameInterfaceCenter();
    void TransferBody(CKBodyIo& a_rIo) override;
    void ResetLayout() override;
    bool ResumeFlash(bool a_bResume) override;
    void Update(CKStatePhase a_ePhase, u8 a_ui8Other) override;

    void ShowEnemyCount();
    void ShowNotice(const CKLocText* a_pTitle, std::u16string_view a_sDetail); // nothing without a title
    bool IsNoticeShown() const { return m_bNoticeShown; }
    void ShowPrompt(u32 a_ui32Player, const CKLocText& a_rPrompt);
    void HidePrompt(u32 a_ui32Player);

    // Behind the scenery; his marker follows a little later.
    bool IsHeroHidden(u8 a_ui8Player) const { return a_ui8Player < k_HeroCount && m_abMarkerShown[a_ui8Player]; }

    // Distances in halves of the picture's height.
    std::array<CWidget2dBase*, k_HeroCount> m_apHeroMarkers = {};
    std::array<CWidget2dBase*, k_HeroCount> m_apHeroArrows = {};
    f32 m_fEdgeRatio = 0.0f; // a hero who is this much farther from the middle than the corners still counts as seen
    f32 m_fFadeRatio = 0.0f; // and after as much again his marker is opaque
    f32 m_fPortraitInset = 0.0f;
    f32 m_fArrowOffset = 0.0f;
    u8 m_ui8MarkerAlpha = 0; // of the marker over his head
    f32 m_fMarkerDelay = 0.0f;
    f32 m_fHeadOffset = 0.0f;
    f32 m_fNoticeTime = 0.0f;
    std::array<gfx::Ref<gfx::Texture>, k_HeroCount> m_apPortraits;

private:
    void UpdateEnemyCount();
    void UpdateNotice(f32 a_fSeconds);
    void HideMarkers();
    void UpdateMarkers(f32 a_fSeconds);
    bool PointOutwards(const CKHeroAccess& a_rHero, u32 a_ui32Player); // false: he is in the picture
    void MarkHidden(const CKHeroAccess& a_rHero, u32 a_ui32Player, f32 a_fSeconds);
    void ShowPortrait(const CKHeroAccess& a_rHero, u32 a_ui32Player, CKVector2 a_vPixels, u8 a_ui8Alpha);

    bool m_bEnemyCountShown = false;
    std::array<bool, k_BoundCount> m_abPrompts = {}; // the players who have one
    bool m_bNoticeShown = false;
    f32 m_fNoticeLeft = 0.0f;
    std::array<bool, k_HeroCount> m_abMarkerShown = {};
    std::array<f32, k_HeroCount> m_afMarkerTimers = {}; // left until it is shown
};
