#include "audio/CKStreamGroup.h"

#include "audio/CKStreamObject.h"

#include <algorithm>

static constexpr f32 k_fDuckLevel = 0.8f; // a group that is quieter already stays as it is
static constexpr f32 k_fDuckTime = 0.5f;  // seconds, down and up

void CKStreamGroup::SetVolume(f32 a_fVolume)
{
    m_fVolume = std::clamp(a_fVolume, 0.0f, 1.0f);
    m_Level.Set(m_bDucked ? std::min(k_fDuckLevel, m_fVolume) : m_fVolume);
}

void CKStreamGroup::Duck(bool a_bRestart)
{
    if (a_bRestart)
        m_Level.Set(m_fVolume);
    m_bDucked = true;
    m_Level.GoTo(std::min(k_fDuckLevel, m_fVolume), k_fDuckTime);
}

void CKStreamGroup::Unduck()
{
    m_bDucked = false;
    m_Level.GoTo(m_fVolume, k_fDuckTime);
}

void CKStreamGroup::SetChannelCount(u32 a_ui32Count)
{
    if (a_ui32Count == m_aChannels.size() || a_ui32Count == 0)
        return;
    StopAll();
    m_aChannels.assign(a_ui32Count, {});
}

CKStreamChannel& CKStreamGroup::TakeChannel()
{
    const auto best = std::min_element(
        m_aChannels.begin(), m_aChannels.end(),
        [](const auto& a_rLeft, const auto& a_rRight)
        {
            const auto rank = [](const CKStreamChannel& a_rChannel)
            { return a_rChannel.m_pStream && !a_rChannel.m_pStream->IsStopped() ? a_rChannel.m_ui32Order : 0; };
            return rank(a_rLeft) < rank(a_rRight);
        });
    if (best->m_pStream)
        best->m_pStream->Stop(false);
    best->m_ui32Order = ++m_ui32Plays;
    return *best;
}

void CKStreamGroup::Update(f32 a_fSeconds, bool a_bSuspended)
{
    m_Level.Update(a_fSeconds);
    for (const CKStreamChannel& channel : m_aChannels)
        if (channel.m_pStream)
            channel.m_pStream->Update(a_fSeconds, m_Level.Get(), a_bSuspended);
}

void CKStreamGroup::Freeze()
{
    for (const CKStreamChannel& channel : m_aChannels)
        if (channel.m_pStream)
            channel.m_pStream->Freeze(true);
}

void CKStreamGroup::Unfreeze()
{
    for (const CKStreamChannel& channel : m_aChannels)
        if (channel.m_pStream)
            channel.m_pStream->Freeze(false);
}

void CKStreamGroup::StopAll()
{
    for (const CKStreamChannel& channel : m_aChannels)
        if (channel.m_pStream)
            channel.m_pStream->Stop(false);
}
