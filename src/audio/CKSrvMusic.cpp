#include "audio/CKSrvMusic.h"

#include "audio/CKMusicPlayList.h"
#include "audio/CKSoundManager.h"
#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "core/CKUtils.h"
#include "events/CKDetectorMusic.h"

#include <algorithm>
#include <utility>

static const CKClassDescriptor<CKSrvMusic> s_Descriptor;

i32 CKSrvMusic::Init()
{
    Pages().m_pSrvMusic = this;
    return 1;
}

void CKSrvMusic::Shutdown()
{
    Pages().m_pSrvMusic = nullptr;
}

void CKSrvMusic::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Counted<u32>(m_apPlayLists);
    a_rIo.Counted<u32>(m_apDetectors);
}

void CKSrvMusic::Unload()
{
    if (CKMusicPlayList* pList = std::exchange(m_pCurrent, nullptr)) // it goes with the level, so this can't wait
        pList->Stop(true);
    ForgetKeptPlayLists();
    m_apPlayLists.clear();
    m_apDetectors.clear();
}

void CKSrvMusic::Update(const CKTimer& a_rTimer)
{
    if (!a_rTimer.IsRunning())
        return;
    AskDetectors();
    PlayHighest(m_ui8WaitingOption);
    if (m_pCurrent)
        m_pCurrent->Update();
}

// Those of the sector that comes and goes know better than those that are always there.
void CKSrvMusic::AskDetectors()
{
    m_bChangedThisUpdate = false;
    for (const bool bAlwaysThere : {false, true})
        for (CKDetectorMusic* pDetector : m_apDetectors)
            if (!m_bChangedThisUpdate && pDetector && (pDetector->m_ui32Sector == 0) == bAlwaysThere)
                pDetector->Evaluate();
}

CKMusicPlayList* CKSrvMusic::GetPlayList(u32 a_ui32Index) const
{
    return GetListItem(m_apPlayLists, a_ui32Index);
}

void CKSrvMusic::RequestPlayList(CKMusicPlayList* a_pList, u8 a_ui8Option)
{
    if (!a_pList)
        return;
    m_apKept[std::min<u32>(a_pList->m_ui8Priority, k_ui32LevelCount - 1)] = a_pList;
    PlayHighest(a_ui8Option);
}

void CKSrvMusic::ReleasePlayList(CKMusicPlayList* a_pList)
{
    std::replace(m_apKept.begin(), m_apKept.end(), a_pList, static_cast<CKMusicPlayList*>(nullptr));
    PlayHighest(k_CrossFade);
}

void CKSrvMusic::StopPriorityLevel(u32 a_ui32Level, u8 a_ui8Option)
{
    if (a_ui32Level >= k_ui32LevelCount)
        return;
    m_apKept[a_ui32Level] = nullptr;
    PlayHighest(a_ui8Option);
}

void CKSrvMusic::ForgetKeptPlayLists()
{
    m_apKept = {};
    PlayHighest(k_CrossFade);
}

void CKSrvMusic::PlayHighest(u8 a_ui8Option)
{
    const auto highest = std::find_if(m_apKept.rbegin(), m_apKept.rend(), [](const auto* a_pList) { return a_pList; });
    CKMusicPlayList* pNext = highest == m_apKept.rend() ? nullptr : *highest;
    if (pNext == m_pCurrent)
        return;
    if (Pages().m_pSoundManager->m_StreamManager.m_bSuspended)
    {
        m_ui8WaitingOption = a_ui8Option;
        return;
    }
    const bool bFade = a_ui8Option == k_CrossFade;
    if (m_pCurrent)
        m_pCurrent->Stop(bFade);
    m_pCurrent = pNext;
    if (m_pCurrent)
        m_pCurrent->Play(bFade);
}
