#include "events/CKDetectorMusic.h"

#include "audio/CKSrvMusic.h"
#include "core/CKClass.h"

static const CKClassDescriptor<CKDetectorMusic> s_Descriptor;

void CKDetectorMusic::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_ui32Mode, m_ui32Number, m_ui8Option);
}

bool CKDetectorMusic::Evaluate()
{
    if (!Super::Evaluate())
        return false;
    if (!HasResult(k_IsInside))
        return true;
    CKSrvMusic& rMusic = *Pages().m_pSrvMusic;
    if (m_ui32Mode == k_PlayList)
        rMusic.RequestPlayList(rMusic.GetPlayList(m_ui32Number), m_ui8Option);
    else if (m_ui32Mode == k_StopPriorityLevel)
        rMusic.StopPriorityLevel(m_ui32Number, m_ui8Option);
    rMusic.m_bChangedThisUpdate = true;
    return true;
}
