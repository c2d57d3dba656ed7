#include "showcase/CKHkShowOpeningFilm.h"

#include "core/CKClass.h"
#include "engine/CKGameVideo.h"
#include "render/CKVideoPlayerBase.h"
#include "script/CKSrvCinematic.h"

static const CKClassDescriptor<CKHkShowOpeningFilm> s_Descriptor;

void CKHkShowOpeningFilm::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pFilm);
}

void CKHkShowOpeningFilm::Update(const CKTimer&)
{
    if (!m_pFilm || !m_pFilm->m_pVideo || m_pFilm->IsDone())
        return;
    m_pFilm->SetDone(true);
    m_pFilm->m_pVideo->m_ui32Flags |= CKVideoPlayerBase::k_Cinematic;
    if (m_pFilm->m_pVideo->Play() == 1)
        Pages().m_pSrvCinematic->m_pPlayingVideoBloc = this;
}
