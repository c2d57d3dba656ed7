#include "game/hud/CKQ4InGameInterfaceLeft.h"

#include "core/CKClass.h"
#include "render/TextureIo.h"

static const CKClassDescriptor<CKQ4InGameInterfaceLeft> s_Descriptor;

CKQ4InGameInterfaceLeft::CKQ4InGameInterfaceLeft()
    : CKClass({.m_ui32BoundObjects = k_BoundCount,
               .m_ui32OutMessages = k_OutCount,
               .m_ui32InMessages = k_InCount,
               .m_aui32Markers = {5, 5, 1, 1, 1, 1}})
{
}

void CKQ4InGameInterfaceLeft::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_fHeartSpacing, m_fHeartGap, m_fCurrentHeartScale, m_fHeartScale, m_fHeartScaleSpeed,
                     m_aGaugeSettings, m_fGaugeWidth, m_fGaugeIconScale, m_aPotionSettings, m_fPotionPictureScale,
                     m_aSpecialSettings, m_fSpecialWidth, m_fSpecialIconScale, m_apTextures);
}

void CKQ4InGameInterfaceLeft::ShowHealth(bool, bool) {}

void CKQ4InGameInterfaceLeft::PopUpGauge() {}

void CKQ4InGameInterfaceLeft::ShowGauge() {}

void CKQ4InGameInterfaceLeft::HideGauge() {}

void CKQ4InGameInterfaceLeft::ShowSpecialItem() {}

void CKQ4InGameInterfaceLeft::ShowSpecialGauge() {}

void CKQ4InGameInterfaceLeft::HideSpecialGauge() {}

void CKQ4InGameInterfaceLeft::SetSpecialGauge(f32, bool) {}

void CKQ4InGameInterfaceLeft::ShowPotion() {}

void CKQ4InGameInterfaceLeft::HidePotion() {}

void CKQ4InGameInterfaceLeft::WriteComboCount() {}

void CKQ4InGameInterfaceLeft::ShowStock() {}

void CKQ4InGameInterfaceLeft::HideStock() {}

void CKQ4InGameInterfaceLeft::AddStock() {}

void CKQ4InGameInterfaceLeft::RemoveStock() {}
