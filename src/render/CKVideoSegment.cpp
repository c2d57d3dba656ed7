#include "render/CKVideoSegment.h"

#include "core/CKClass.h"
#include "render/CKVideoPlayerBase.h"

#include <algorithm>

static const CKClassDescriptor<CKVideoSegment> s_Descriptor;

void CKVideoSegment::TransferBody(CKBodyIo& a_rIo)
{
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_ui32StartFrame, m_ui32JumpFrame, m_ui32LoopFrame, m_ui32EndFrame, m_pPlayer, m_eDefaultEndMode);
    if (a_rIo.IsReading())
        Reset();
}

void CKVideoSegment::Reset()
{
    m_bIdle = true;
    m_eEndMode = k_PauseAtEnd;
}

i32 CKVideoSegment::Play(EndMode a_eMode)
{
    if (!m_bIdle || !m_pPlayer)
        return 0;
    m_eEndMode = a_eMode == k_DefaultEndMode ? m_eDefaultEndMode : a_eMode;
    m_bIdle = false;
    if (!m_pPlayer->IsPlaying())
        return m_pPlayer->Play(m_ui32StartFrame, this);
    m_pPlayer->Resume();
    m_pPlayer->AttachSegment(*this);
    return 1;
}

bool CKVideoSegment::IsAtJump() const
{
    const u32 ui32Frame = m_pPlayer->GetCurrentFrame();
    return (ui32Frame == m_ui32JumpFrame && m_ui32LoopFrame != m_ui32JumpFrame) ||
           (ui32Frame == m_ui32EndFrame && m_eEndMode == k_Loop);
}

bool CKVideoSegment::Step()
{
    const u32 ui32Frame = m_pPlayer->GetCurrentFrame();
    const u32 ui32Furthest = std::max(m_ui32JumpFrame, m_ui32EndFrame);
    if (IsAtJump())
        m_pPlayer->RequestGotoKeyFrame(m_ui32LoopFrame);
    else if (ui32Frame == m_ui32EndFrame && m_eEndMode == k_StopAtEnd)
        return true;
    else if (ui32Frame == m_ui32EndFrame && m_eEndMode == k_PauseAtEnd)
    {
        MarkIdle();
        m_pPlayer->Pause();
    }
    else if (ui32Frame > ui32Furthest)
    {
        m_pPlayer->RequestGotoFrame(ui32Furthest);
        m_bIdle = false;
    }
    return false;
}
