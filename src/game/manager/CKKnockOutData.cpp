#include "game/manager/CKKnockOutData.h"

#include "audio/CKMusicPlayList.h"
#include "core/CKBodyIo.h"
#include "render/CColorizedScreenFx.h"

void CKKnockOutData::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_apEntryClips, m_pEntryPlayList, m_fEntrySkipTime, m_fEntryDuration, m_pEntryCameraA,
                 m_fEntryCameraAccel, m_fEntryCameraMaxSpeed, m_fEntryCameraTurnRate, m_apEntryFxData,
                 m_fEntryFallDuration, m_pEntryCameraB, m_pEntryOverlay, m_pEntryOverlayFx);
}
