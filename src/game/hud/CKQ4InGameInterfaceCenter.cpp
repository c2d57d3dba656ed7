#include "game/hud/CKQ4InGameInterfaceCenter.h"

#include "core/CKClass.h"
#include "render/TextureIo.h"
#include "ui/widgets/CWidget2dBase.h"

static const CKClassDescriptor<CKQ4InGameInterfaceCenter> s_Descriptor;

CKQ4InGameInterfaceCenter::CKQ4InGameInterfaceCenter()
    : CKClass({.m_ui32BoundObjects = k_BoundCount, .m_ui32OutMessages = k_OutCount, .m_ui32InMessages = 8})
{
}

void CKQ4InGameInterfaceCenter::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_fEdgeRatio, m_fFadeRatio, m_fPortraitInset, m_fArrowOffset, m_ui8MarkerAlpha, m_fMarkerDelay,
                 m_fHeadOffset, m_fNoticeTime);
    for (std::size_t i = k_HeroCount; i-- > 0;)
        a_rIo.Fields(m_apHeroMarkers[i], m_apHeroArrows[i]);
    a_rIo.Reversed(m_apPortraits);
}

void CKQ4InGameInterfaceCenter::ShowEnemyCount() {}

void CKQ4InGameInterfaceCenter::ShowNotice(const CKLocText*, std::u16string_view) {}

void CKQ4InGameInterfaceCenter::ShowPromptFirst(const CKLocText*) {}

void CKQ4InGameInterfaceCenter::ShowPromptSecond(const CKLocText*) {}

void CKQ4InGameInterfaceCenter::HidePrompt(u32) {}
