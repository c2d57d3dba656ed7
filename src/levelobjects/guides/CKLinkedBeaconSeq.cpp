#include "levelobjects/guides/CKLinkedBeaconSeq.h"

#include "core/CKClass.h"
#include "render/CAnimationDictionary.h"
#include "script/speech/CKSekensLauncherCpnt.h"

static const CKClassDescriptor<CKLinkedBeaconSeq> s_Descriptor;

void CKLinkedBeaconSeq::Unload()
{
    m_aSteps.clear();
    m_pSpeech = nullptr;
    m_pClips = nullptr;
}

void CKLinkedBeaconSeq::Step::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_bTimed, m_fSeconds);
}

void CKLinkedBeaconSeq::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    u32 count = static_cast<u32>(m_aSteps.size());
    a_rIo.Fields(m_bLoops, m_fTimeLimit, count, m_ui8Mode, m_bDoesNotWait);
    a_rIo.Elements(m_aSteps, count);
    a_rIo.Fields(m_pSpeech, m_pClips);
}

bool CKLinkedBeaconSeq::HasSpeech() const
{
    return m_pSpeech && m_pSpeech->HasSekens(0);
}

const gfx::Clip* CKLinkedBeaconSeq::GetClip(i32 a_i32Step) const
{
    return m_pClips && a_i32Step >= 0 ? m_pClips->GetEntry(static_cast<u32>(a_i32Step)) : nullptr;
}
