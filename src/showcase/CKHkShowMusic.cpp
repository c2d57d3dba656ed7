#include "showcase/CKHkShowMusic.h"

#include "audio/CKMusicPlayList.h"
#include "audio/CKSrvMusic.h"
#include "core/CKClass.h"

static const CKClassDescriptor<CKHkShowMusic> s_Descriptor;

void CKHkShowMusic::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pPlayList);
}

void CKHkShowMusic::OnDeath()
{
    Pages().m_pSrvMusic->ReleasePlayList(m_pPlayList);
}

void CKHkShowMusic::Update(const CKTimer&)
{
    Pages().m_pSrvMusic->RequestPlayList(m_pPlayList, CKSrvMusic::k_CrossFade);
}
