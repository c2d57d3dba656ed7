#include "script/cinematics/CKPlaySoundCinematicBloc.h"

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "core/CKClass.h"
#include "render/CNode.h"
#include "script/cinematics/CKCinematicScene.h"

static const CKClassDescriptor<CKPlaySoundCinematicBloc> s_Descriptor;

void CKPlaySoundCinematicBloc::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_i32Sound, m_fVolume, m_fPitch);
}

CKSound* CKPlaySoundCinematicBloc::GetSound() const
{
    return m_pScene && m_i32Sound >= 0 ? GetListItem(m_pScene->m_pSounds, static_cast<u32>(m_i32Sound)) : nullptr;
}

void CKPlaySoundCinematicBloc::OnStart()
{
    CKSound* pSound = GetSound();
    if (!pSound || IsActorMissing())
        return Finish();
    if (m_pActor)
        pSound->AttachToNode(GetActorNode());
    pSound->SetVolume(m_fVolume);
    pSound->SetPitch(m_fPitch);
    pSound->SetLoop(HasFlag(k_Loop));
    pSound->Play();
}

void CKPlaySoundCinematicBloc::OnUpdate(const CKTimer&)
{
    const CKSound* pSound = GetSound();
    if (!pSound || IsActorMissing() || (!HasFlag(k_Loop) && !pSound->HasVoices()))
        Finish();
}

// A short one is heard to its end when the scene breaks off.
void CKPlaySoundCinematicBloc::OnEnd(End a_eEnd)
{
    CKSound* pSound = GetSound();
    if (pSound && (a_eEnd != End::Aborted || HasFlag(k_Loop)))
        pSound->Stop(false);
}
