#include "game/hud/CKQ4InGameInterfaceRight.h"

#include "core/CKClass.h"
#include "core/CKUtils.h"
#include "core/CKYellowPages.h"
#include "game/CKQ4GameManager.h"
#include "game/hud/HudParts.h"
#include "hero/CKGrpQ4Hero.h"
#include "levelobjects/projectiles/CKProjectileAccessor.h"
#include "levelobjects/projectiles/CKProjectileTypeBase.h"
#include "render/CGeometry.h"
#include "render/CMaterial.h"
#include "render/CNode.h"
#include "render/CViewManager.h"
#include "render/TextureIo.h"
#include "ui/movie/CKFlashObjectBase.h"

#include <algorithm>
#include <cmath>

static const CKClassDescriptor<CKQ4InGameInterfaceRight> s_Descriptor;

CKQ4InGameInterfaceRight::CKQ4InGameInterfaceRight()
    : CKClass(CKMenuCounts{.m_ui32BoundObjects = k_BoundCount,
                           .m_ui32OutMessages = k_OutCount,
                           .m_ui32InMessages = k_InCount,
                           .m_aui32Markers = {1, 1}},
              u8(1), k_GaugeParts, k_ComboParts)
{
}

void CKQ4InGameInterfaceRight::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_Gauge);
    a_rIo.Reversed(m_apTextures);
    a_rIo.Fields(m_pCoinLauncher, m_ui32LauncherParameter, m_aui32ComboMilestones, m_aui32ComboRewards);
}

void CKQ4InGameInterfaceRight::ResetLayout()
{
    Super::ResetLayout();
    m_Animations.m_MarkerGroups[k_GaugeRaised].m_bClearAfterFrame = true;
}

void CKQ4InGameInterfaceRight::Update(CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Enter)
        Reset();
    if (a_ePhase != CKStatePhase::Update)
        return;
    UpdateFights(HasArrived(k_GaugeIsThere));
    PaintGauge();
    const CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    if (m_bMoneyShown && !m_bMultiplierShown && rGame.m_fPanelShowTime <= 0.0f)
    {
        m_bMoneyShown = false;
        Send(k_HideMoney);
    }
    UpdateMoney(GetFrameTime());
    if (m_bMultiplierShown)
        WriteNumber(*this, k_MultiplierText, rGame.m_ui32CoinMultiplier);
}

void CKQ4InGameInterfaceRight::Reset()
{
    LendGauge(false);
    ResetFights();
    m_bMoneyShown = m_bMultiplierShown = false;
    m_ui32Displayed = CKQ4GameManager::Get()->GetMoney();
    m_ui32CoinsToSend = 0;
    m_vCoinTarget.reset();
    m_fCoinTimer = m_fRoll = 0.0f;
}

void CKQ4InGameInterfaceRight::LendGauge(bool a_bToGrip)
{
    if (std::exchange(m_bGaugeLent, a_bToGrip) == a_bToGrip)
        return;
    a_bToGrip ? m_Gauge.Show() : m_Gauge.Hide();
}

// It keeps its colour while it fades out.
void CKQ4InGameInterfaceRight::PaintGauge()
{
    const auto* pBar = GetBoundObject<CNode>(k_Gauge);
    CMaterial* pMaterial = pBar && pBar->m_pFirstGeometry ? pBar->m_pFirstGeometry->m_pMaterial : nullptr;
    if (!pMaterial || !pMaterial->GetTexture() || !m_apTextures[1] || !m_Gauge.IsShown() ||
        std::exchange(m_bGaugePainted, m_bGaugeLent) == m_bGaugeLent)
        return;
    gfx::Ref<gfx::Texture> pOther = pMaterial->GetTexture();
    pMaterial->SetTexture(std::exchange(m_apTextures[1], std::move(pOther)));
}

void CKQ4InGameInterfaceRight::ShowMoney()
{
    if (!std::exchange(m_bMoneyShown, true))
        Send(k_ShowMoney);
    UpdateMoney(0.0f);
}

void CKQ4InGameInterfaceRight::AnnounceMoney()
{
    m_fCoinTimer = CKQ4GameManager::Get()->m_HudRules.m_fMoneyShowTime;
}

void CKQ4InGameInterfaceRight::ShowSpending(u32 a_ui32Amount, std::optional<CKVector3> a_vWhere)
{
    m_vCoinTarget = a_vWhere;
    m_ui32CoinsToSend += a_ui32Amount;
    AnnounceMoney();
}

void CKQ4InGameInterfaceRight::ShowMultiplier()
{
    ShowMoney();
    m_bMultiplierShown = true;
    Send(k_ShowMultiplier);
    WriteNumber(*this, k_MultiplierText, CKQ4GameManager::Get()->m_ui32CoinMultiplier);
}

void CKQ4InGameInterfaceRight::HideMultiplier()
{
    m_bMultiplierShown = false;
    Send(k_HideMultiplier);
}

// The contests have scores instead.
void CKQ4InGameInterfaceRight::UpdateMoney(f32 a_fSeconds)
{
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    if (const CKGrpQ4Hero* pHeroes = rGame.GetHeroGroup(); pHeroes && pHeroes->IsEventMode())
        return;
    WriteNumber(*this, k_MoneyText, m_ui32Displayed);
    if (m_fCoinTimer > 0.0f && m_bMoneyShown)
        m_fCoinTimer -= a_fSeconds;
    else if (m_fCoinTimer > 0.0f)
    {
        rGame.KeepPanelsShown();
        ShowMoney();
    }
    else if (m_ui32CoinsToSend > 0)
        SendCoin();
    RollCounter(a_fSeconds);
}

void CKQ4InGameInterfaceRight::RollCounter(f32 a_fSeconds)
{
    constexpr f32 k_fCoinsASecond = 60.0f;
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    const u32 ui32Money = rGame.GetMoney();
    m_fRoll = ui32Money == m_ui32Displayed ? 0.0f : m_fRoll + a_fSeconds * k_fCoinsASecond;
    const u32 steps = static_cast<u32>(m_fRoll);
    if (steps == 0)
        return;
    m_fRoll -= f32(steps);
    m_ui32Displayed = ui32Money > m_ui32Displayed ? m_ui32Displayed + std::min(steps, ui32Money - m_ui32Displayed)
                                                  : m_ui32Displayed - std::min(steps, m_ui32Displayed - ui32Money);
    rGame.KeepPanelsShown();
    if (!std::exchange(m_bMoneyShown, true))
        Send(k_ShowMoney);
}

namespace
{
// In front of the camera. The place goes from 0 to 1, from the lower left corner of the picture.
CKVector3 GetPointInView(CKVector2 a_vPlace)
{
    constexpr f32 k_fDistance = 5.0f;
    const CKVector2 vPicture = Pages().m_pViewManager->GetPictureSize();
    const CKRay ray =
        Pages().m_pViewManager->ScreenPointToRay({a_vPlace.x * vPicture.x, (1.0f - a_vPlace.y) * vPicture.y});
    CKVector3 vWay = ray.m_vDirection;
    NormalizeVector3(vWay);
    return ray.m_vOrigin + vWay * k_fDistance;
}

CKProjectileTypeBase* GetCoins(const CKProjectileAccessor* a_pLauncher)
{
    return a_pLauncher ? a_pLauncher->m_pType : nullptr;
}
} // namespace

void CKQ4InGameInterfaceRight::SendCoin()
{
    CKProjectileTypeBase* pCoins = GetCoins(m_pCoinLauncher);
    CFlashPlacement counter;
    if (pCoins && m_vCoinTarget && m_OutMessages[k_MoneyPlace] && m_OutMessages[k_MoneyPlace]->GetPlacement(counter))
    {
        CKProjectileLaunch launch;
        launch.m_vStart = GetPointInView(counter.m_vPosition);
        launch.m_pOwner = this;
        launch.m_ui32Attack = m_ui32LauncherParameter;
        pCoins->LaunchToPoint(launch, *m_vCoinTarget);
    }
    --m_ui32CoinsToSend;
    AnnounceMoney();
    CKQ4GameManager::Get()->KeepPanelsShown();
}

// Towards the middle of the picture.
void CKQ4InGameInterfaceRight::LaunchCoins(u32 a_ui32Count, CKVector2 a_vFrom)
{
    const f32 side = a_vFrom.x <= 0.5f ? 1.0f : -1.0f;
    CKProjectileLaunch launch;
    launch.m_vStart = GetPointInView(a_vFrom);
    launch.m_pOwner = this;
    launch.m_ui32Attack = m_ui32LauncherParameter;
    if (CKProjectileTypeBase* pCoins = GetCoins(m_pCoinLauncher))
        for (u32 i = 0; i < a_ui32Count; ++i)
        {
            const f32 angle = RandFraction() * k_fPi * 0.5f;
            pCoins->LaunchToScreenPoint(launch, {std::cos(angle) * 3.0f * side, std::sin(angle) * 0.5f});
        }
    AnnounceMoney();
    CKQ4GameManager::Get()->KeepPanelsShown();
}
