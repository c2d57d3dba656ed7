#include "game/hud/CKQ4InGameInterfaceLeft.h"

#include "core/CKClass.h"
#include "core/CKClock.h"
#include "enemies/CKGrpQ4Enemy.h"
#include "game/CKQ4GameManager.h"
#include "game/hud/HudParts.h"
#include "hero/CKGrpQ4Hero.h"
#include "render/CNode.h"
#include "render/TextureIo.h"
#include "ui/widgets/CBillboard2d.h"

#include <algorithm>

static const CKClassDescriptor<CKQ4InGameInterfaceLeft> s_Descriptor;

// Texture of the first quarter.
constexpr u32 k_ui32FillTextures = 0;
constexpr u32 k_ui32FrameTextures = 10;

CKHeart CKHeart::Get(u32 a_ui32Place, u32 a_ui32Health, u32 a_ui32Maximum)
{
    const auto getShare = [=](u32 a_ui32Of)
    {
        const u32 before = a_ui32Place * k_ui8Quarters;
        return static_cast<u8>(std::clamp<u32>(a_ui32Of, before, before + k_ui8Quarters) - before);
    };
    const u32 filled = (a_ui32Health + k_ui8Quarters - 1) / k_ui8Quarters;
    const bool bCurrent = a_ui32Place + 1 == filled;
    const bool bBehind = a_ui32Place >= filled;
    return {getShare(a_ui32Health), getShare(a_ui32Maximum),
            static_cast<u8>((filled > 0 && (bCurrent || bBehind)) + bBehind), bCurrent};
}

CKQ4InGameInterfaceLeft::CKQ4InGameInterfaceLeft()
    : CKClass(CKMenuCounts{.m_ui32BoundObjects = k_BoundCount,
                           .m_ui32OutMessages = k_OutCount,
                           .m_ui32InMessages = k_InCount,
                           .m_aui32Markers = {5, 5, 1, 1, 1, 1}},
              u8(0), k_GaugeParts, k_ComboParts)
    , m_Special(*this, k_SpecialParts)
{
}

void CKQ4InGameInterfaceLeft::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_fHeartSpacing, m_fHeartGap, m_fCurrentHeartScale, m_fHeartScale, m_fHeartScaleSpeed, m_Gauge,
                     m_aPotionSettings, m_fPotionPictureScale, m_Special, m_apTextures);
}

void CKQ4InGameInterfaceLeft::ResetLayout()
{
    Super::ResetLayout();
    for (u32 i = 0; i < m_Animations.m_MarkerGroups.size(); ++i)
        m_Animations.m_MarkerGroups[i].m_bClearAfterFrame = i < k_GaugeIconBack;
}

void CKQ4InGameInterfaceLeft::Update(CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Enter)
        Reset();
    if (a_ePhase != CKStatePhase::Update)
        return;
    UpdateFights(HasArrived(k_GaugeIsThere));
    UpdateHearts();
    UpdateSpecial();
}

void CKQ4InGameInterfaceLeft::Reset()
{
    ResetFights();
    m_Special.Reset();
    m_eBeat = Beat::None;
    m_bHealthShown = m_bHealthIsThere = m_bSpecialInUse = m_bStockShown = false;
    SetBoundScale(*this, k_PotionPicture, m_fPotionPictureScale);
    m_aHeartScales.fill({m_fHeartScale, m_fHeartScaleSpeed, m_fHeartScale});
}

// --- Hearts

void CKQ4InGameInterfaceLeft::ShowHealth(bool a_bLost, bool a_bGained)
{
    RefreshHearts();
    if (!std::exchange(m_bHealthShown, true))
        Send(k_ShowHealth);
    if (!a_bLost && !a_bGained)
        return;
    m_eBeat = a_bGained ? Beat::Gained : Beat::Lost;
    if (m_bHealthIsThere)
        BeatCurrentHeart();
}

void CKQ4InGameInterfaceLeft::RefreshHearts()
{
    const CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    for (u32 i = 0; i < k_ui8HeartCount; ++i)
        ShowHeart(i, CKHeart::Get(i, rGame.GetHealth(), rGame.GetHealthMaximum()));
}

void CKQ4InGameInterfaceLeft::ShowHeart(u32 a_ui32Place, const CKHeart& a_rHeart)
{
    const f32 x = f32(a_ui32Place) * m_fHeartSpacing + f32(a_rHeart.m_ui8GapsBefore) * m_fHeartGap;
    m_aHeartScales[a_ui32Place].target = a_rHeart.m_bCurrent ? m_fCurrentHeartScale : m_fHeartScale;
    const auto show = [&](u32 a_ui32Bound, u32 a_ui32FirstTexture, u8 a_ui8Quarters)
    {
        ShowBound(*this, a_ui32Bound, a_ui8Quarters > 0);
        if (auto* pPicture = GetBoundObject<CBillboard2d>(a_ui32Bound); pPicture && a_ui8Quarters > 0)
            pPicture->SetTexture(m_apTextures[a_ui32FirstTexture + a_ui8Quarters - 1]);
        SetBoundOffset(m_BoundObjects[a_ui32Bound], {x, GetBoundOffset(m_BoundObjects[a_ui32Bound]).y});
        if (CKMenuWidgetAnim* pAnim = FindBoundAnim(*this, a_ui32Bound); pAnim && !a_rHeart.m_bCurrent)
            pAnim->m_bWobbleOn = false;
        else if (pAnim && !pAnim->m_bWobbleOn)
            pAnim->StartWobble();
    };
    show(k_HeartFills + a_ui32Place, k_ui32FillTextures, std::min(a_rHeart.m_ui8Full, a_rHeart.m_ui8Room));
    show(k_HeartFrames + a_ui32Place, k_ui32FrameTextures, a_rHeart.m_ui8Room);
}

void CKQ4InGameInterfaceLeft::BeatCurrentHeart()
{
    const Beat eBeat = std::exchange(m_eBeat, Beat::None);
    if (eBeat == Beat::None)
        return;
    const u32 health = CKQ4GameManager::Get()->GetHealth();
    const u32 current = std::min<u32>((std::max(health, 1u) - 1) / CKHeart::k_ui8Quarters, k_ui8HeartCount - 1);
    for (const u32 bound : {k_HeartFills + current, k_HeartFrames + current})
        if (CKMenuWidgetAnim* pAnim = FindBoundAnim(*this, bound))
            pAnim->StartPulse();
    AddMarker(*this, eBeat == Beat::Gained ? k_HeartGained : k_HeartLost, k_HeartPlace,
              GetBoundOffset(m_BoundObjects[k_HeartFills + current]));
}

void CKQ4InGameInterfaceLeft::UpdateHearts()
{
    const CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    if (HasArrived(k_HealthIsThere))
    {
        m_bHealthIsThere = m_bHealthShown;
        BeatCurrentHeart();
    }
    const CKGrpQ4Hero* pHeroes = rGame.GetHeroGroup();
    if (rGame.IsFightOn())
    {
        if (!pHeroes || !pHeroes->IsEventMode())
            ShowHealth(false, false);
    }
    else if (m_bHealthShown && rGame.m_fPanelShowTime <= 0.0f)
    {
        m_bHealthShown = m_bHealthIsThere = false;
        Send(k_HideHealth);
    }
    for (u32 i = 0; i < k_ui8HeartCount; ++i)
    {
        const f32 scale = ApproachValue(m_aHeartScales[i], GetFrameTime());
        SetBoundScale(*this, k_HeartFills + i, scale);
        SetBoundScale(*this, k_HeartFrames + i, scale);
    }
}

// --- The special gauge

void CKQ4InGameInterfaceLeft::ShowSpecialItem()
{
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    const f32 before = rGame.m_fSpecialCapacity;
    rGame.RaiseSpecialGaugeLevel();
    m_Special.Show();
    if (const f32 full = rGame.m_HudRules.GetSpecialFullScale(); full > 0.0f)
        m_Special.Sparkle(0.5f * (before + rGame.m_fSpecialCapacity) / full);
}

void CKQ4InGameInterfaceLeft::ShowSpecialGauge()
{
    m_bSpecialInUse = true;
    m_Special.Show();
}

void CKQ4InGameInterfaceLeft::HideSpecialGauge()
{
    m_bSpecialInUse = false;
    m_Special.Hide();
}

void CKQ4InGameInterfaceLeft::UpdateSpecial()
{
    const CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    if (!m_bSpecialInUse && rGame.m_fPanelShowTime <= 0.0f)
        m_Special.Hide();
    m_Special.Update(GetFrameTime(), rGame.GetHeroOfPlayer(0), m_bSpecialInUse);
}

// --- Potion and stock

void CKQ4InGameInterfaceLeft::ShowPotion()
{
    ShowBound(*this, k_PotionPicture, true);
    Send(k_ShowPotion);
    if (CKMenuWidgetAnim* pAnim = FindBoundAnim(*this, k_PotionPicture))
        pAnim->StartWobble();
}

void CKQ4InGameInterfaceLeft::HidePotion()
{
    Send(k_HidePotion);
    if (CKMenuWidgetAnim* pAnim = FindBoundAnim(*this, k_PotionPicture))
        pAnim->m_bWobbleOn = false;
}

void CKQ4InGameInterfaceLeft::SetPotion(f32 a_fLeft)
{
    m_aPotionSettings[0].Fill(GetBoundObject<CNode>(k_PotionBar), a_fLeft, false);
}

void CKQ4InGameInterfaceLeft::ShowStock(u32 a_ui32Count)
{
    WriteNumber(*this, k_StockText, a_ui32Count);
    if (!std::exchange(m_bStockShown, true))
        Send(k_ShowStock);
}

void CKQ4InGameInterfaceLeft::HideStock()
{
    if (std::exchange(m_bStockShown, false))
        Send(k_HideStock);
}

void CKQ4InGameInterfaceLeft::PulseStock(bool a_bLowered)
{
    Send(k_StockChanged);
    if (a_bLowered)
        Send(k_StockLowered);
}
