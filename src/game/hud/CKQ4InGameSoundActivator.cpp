#include "game/hud/CKQ4InGameSoundActivator.h"

#include "core/CKClass.h"
#include "render/TextureIo.h"

static const CKClassDescriptor<CKQ4InGameSoundActivator> s_Descriptor;
static const CKClassDescriptor<CKQ4InGameSoundActivatorYDLeft> s_Left;
static const CKClassDescriptor<CKQ4InGameSoundActivatorYDRight> s_Right;

CKQ4InGameSoundActivator::CKQ4InGameSoundActivator()
    : CKClass({.m_ui32BoundObjects = k_BoundCount, .m_ui32OutMessages = k_OutCount, .m_ui32InMessages = k_InCount})
{
}

void CKQ4InGameSoundActivator::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_fFarScale, m_fNearScale, m_fCentreScale, m_fNoteSpacing, m_fNearGap, m_fCentreGap, m_ui8DimAlpha,
                 m_fStartSpeed, m_fProgressSpeed, m_fEndSpeed);
    a_rIo.Unused<u8>();
    a_rIo.Reversed(m_apNoteTextures);
}

void CKQ4InGameSoundActivator::SetNoteSequence(std::span<const u8>) {}

void CKQ4InGameSoundActivator::SetNoteProgress(u32) {}

void CKQ4InGameSoundActivator::ShowEnd() {}

void CKQ4InGameSoundActivator::Hide() {}
