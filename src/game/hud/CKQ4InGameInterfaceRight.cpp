#include "game/hud/CKQ4InGameInterfaceRight.h"

#include "core/CKClass.h"
#include "render/TextureIo.h"

static const CKClassDescriptor<CKQ4InGameInterfaceRight> s_Descriptor;

CKQ4InGameInterfaceRight::CKQ4InGameInterfaceRight()
    : CKClass({.m_ui32BoundObjects = k_BoundCount,
               .m_ui32OutMessages = k_OutCount,
               .m_ui32InMessages = k_InCount,
               .m_aui32Markers = {1, 1}})
{
    for (CKBarGaugeSetting& rSetting : m_aGaugeSettings)
        rSetting.m_bFromRight = true;
}

void CKQ4InGameInterfaceRight::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_aGaugeSettings, m_fGaugeWidth, m_fGaugeIconScale);
    a_rIo.Reversed(m_apTextures);
    a_rIo.Fields(m_pCoinLauncher, m_ui32LauncherParameter, m_aui32ComboMilestones, m_aui32ComboRewards);
}

void CKQ4InGameInterfaceRight::ShowMoney() {}

void CKQ4InGameInterfaceRight::ShowSpending(u32, const CKVector3&) {}

void CKQ4InGameInterfaceRight::ShowMoneyShort() {}

void CKQ4InGameInterfaceRight::ShowMultiplier() {}

void CKQ4InGameInterfaceRight::HideMultiplier() {}

void CKQ4InGameInterfaceRight::LaunchCoins(u32, CKVector2) {}

void CKQ4InGameInterfaceRight::PopUpGauge() {}

void CKQ4InGameInterfaceRight::ShowGauge() {}

void CKQ4InGameInterfaceRight::HideGauge() {}

void CKQ4InGameInterfaceRight::WriteComboCount() {}
