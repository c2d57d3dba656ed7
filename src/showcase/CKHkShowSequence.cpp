#include "showcase/CKHkShowSequence.h"

#include "core/CKClass.h"
#include "fx/particles/CKParticlesSequencerCpnt.h"

static const CKClassDescriptor<CKHkShowSequence> s_Descriptor;

void CKHkShowSequence::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pSequencer);
}

void CKHkShowSequence::OnLevelRestart()
{
    Super::OnLevelRestart();
    End();
}

void CKHkShowSequence::Begin()
{
    if (m_pSequencer && !m_pSequencer->IsPlaying())
        m_pSequencer->PlaySequence(0);
}

void CKHkShowSequence::Continue(const CKTimer& a_rTimer)
{
    if (m_pSequencer)
        m_pSequencer->Update(a_rTimer);
}

void CKHkShowSequence::End()
{
    if (m_pSequencer)
        m_pSequencer->StopAll();
}
