#include "game/hud/CKQ4InGameInterfaceHola.h"

#include "audio/CKSoundList.h"
#include "core/CKClass.h"
#include "render/TextureIo.h"
#include "ui/widgets/CWidget2dBase.h"

static const CKClassDescriptor<CKQ4InGameInterfaceHola> s_Descriptor;

CKQ4InGameInterfaceHola::CKQ4InGameInterfaceHola() : CKClass(CKMenuCounts{}) {}

void CKQ4InGameInterfaceHola::WaveMode::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_fRiseRate, m_fSinkRate, m_fLaunchInterval, m_ui32Launches);
}

void CKQ4InGameInterfaceHola::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_aui8SideLimits, m_fTiltJitter, m_fDriftSpeed, m_aWaveModes);
    for (std::vector<CWidget2dBase*>& rapSpectators : m_aapSpectators)
        a_rIo.Counted<u32>(rapSpectators);
    a_rIo.Counted<u32>(m_apTextures);
    a_rIo.Fields(m_pSounds);
}

void CKQ4InGameInterfaceHola::StartWave(u32) {}
