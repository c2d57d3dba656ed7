#include "game/hud/CKQ4InGameVarnithSides.h"

#include "core/CKClass.h"
#include "render/TextureIo.h"

static const CKClassDescriptor<CKQ4InGameVarnithLeft> s_Left;
static const CKClassDescriptor<CKQ4InGameVarnithRight> s_Right;

CKQ4InGameVarnithLeft::CKQ4InGameVarnithLeft()
    : CKClass({.m_ui32BoundObjects = k_BoundCount, .m_ui32OutMessages = k_OutCount, .m_ui32InMessages = 10})
{
}

void CKQ4InGameVarnithLeft::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_aSettings, m_fPortraitScale, m_aPortraitGaugeSettings, m_fGaugePortraitScale);
    a_rIo.Reversed(m_apTextures);
}

void CKQ4InGameVarnithLeft::ShowGauges() {}

void CKQ4InGameVarnithLeft::SetGauges(f32, f32) {}

void CKQ4InGameVarnithLeft::HideGauges() {}

void CKQ4InGameVarnithLeft::ShowPortraitGauges(bool) {}

void CKQ4InGameVarnithLeft::SetPortraitGauges(f32, f32) {}

void CKQ4InGameVarnithLeft::HidePortraitGauges() {}

void CKQ4InGameVarnithLeft::SetScore(u32) {}

void CKQ4InGameVarnithLeft::SetScoreText(std::u16string_view) {}

void CKQ4InGameVarnithLeft::SetMultiplier(u32) {}

CKQ4InGameVarnithRight::CKQ4InGameVarnithRight()
    : CKClass({.m_ui32BoundObjects = k_BoundCount, .m_ui32OutMessages = k_OutCount, .m_ui32InMessages = 8})
{
    for (CKBarGaugeSetting& rSetting : m_aSettings)
        rSetting.m_bFromRight = true;
}

void CKQ4InGameVarnithRight::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_aSettings, m_fPortraitScale);
    a_rIo.Reversed(m_apTextures);
}

void CKQ4InGameVarnithRight::ShowGauges() {}

void CKQ4InGameVarnithRight::SetGauges(f32, f32) {}

void CKQ4InGameVarnithRight::HideGauges() {}

void CKQ4InGameVarnithRight::SetScore(u32) {}

void CKQ4InGameVarnithRight::SetScoreText(std::u16string_view) {}

void CKQ4InGameVarnithRight::SetMultiplier(u32) {}
