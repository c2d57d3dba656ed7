#include "contests/CKInputRow.h"

#include "core/CKYellowPages.h"
#include "fx/CKSrvFx.h"
#include "fx/signs/CKInputIconFx.h"
#include "input/CKSrvInput.h"

#include <algorithm>
#include <utility>

void CKInputRow::Show(CKBaseObject& a_rOwner, u32 a_ui32Block, std::span<CKInputIconFxData* const> a_apIcons,
                      const Layout& a_rLayout)
{
    Hide(a_rOwner);
    m_pBlock = Pages().m_pSrvInput ? Pages().m_pSrvInput->GetBlock(a_ui32Block) : nullptr;
    if (!m_pBlock)
        return;
    m_pBlock->Activate();
    u8 ui8Steps = 0;
    m_pBlock->CountSteps(ui8Steps);
    m_Layout = a_rLayout;
    m_Count = std::min({std::size_t(ui8Steps), a_apIcons.size(), k_MostIcons});
    for (std::size_t i = 0; i < m_Count; ++i)
    {
        CKInputIconFxData* pData = a_apIcons[i];
        if (!pData || !Pages().m_pSrvFx)
            continue;
        pData->m_bOnScreen = a_rLayout.m_bOnScreen;
        if (a_rLayout.m_fSize > 0.0f)
            pData->m_vSize = pData->m_vFarSize = {a_rLayout.m_fSize, a_rLayout.m_fSize};
        CKInputIconNodeFx* pIcon = m_apIcons[i] = Pages().m_pSrvFx->Take<CKInputIconNodeFx>(pData, &a_rOwner);
        if (!pIcon)
            continue;
        pIcon->m_pInputBlock = m_pBlock;
        pIcon->m_i32Step = m_Count == 1 ? CKInputIconNodeFx::k_i32CurrentStep : static_cast<i32>(i);
        pIcon->SetPositionWithOffset(GetPlace(i));
    }
}

CKVector3 CKInputRow::GetPlace(std::size_t a_Icon) const
{
    const f32 fromMiddle = f32(a_Icon) - 0.5f * f32(m_Count - 1);
    return m_Layout.m_vMiddle + CKVector3{fromMiddle * m_Layout.m_fSpacing, 0, 0};
}

void CKInputRow::SetPlayer(u32 a_ui32Player)
{
    m_bInTurns = true;
    if (m_pBlock)
        m_pBlock->SetPlayer(a_ui32Player == 0);
}

void CKInputRow::MoveTo(const CKVector3& a_vMiddle)
{
    m_Layout.m_vMiddle = a_vMiddle;
    for (std::size_t i = 0; i < m_Count; ++i)
        if (m_apIcons[i])
            m_apIcons[i]->SetPositionWithOffset(GetPlace(i));
}

void CKInputRow::Hide(const CKBaseObject& a_rOwner)
{
    for (CKInputIconNodeFx*& rpIcon : m_apIcons)
        if (CKInputIconNodeFx* pIcon = std::exchange(rpIcon, nullptr))
            pIcon->ReleaseAndStop(&a_rOwner);
    m_Count = 0;
    CKInputBlockSequential* pBlock = std::exchange(m_pBlock, nullptr);
    if (!pBlock)
        return;
    pBlock->Deactivate();
    if (std::exchange(m_bInTurns, false))
        pBlock->SetPlayer(true);
}

u32 CKInputRow::TakePresses()
{
    if (!m_pBlock)
        return 0;
    const f32 presses = m_pBlock->GetProgress() * m_pBlock->GetActiveFactor();
    m_pBlock->SetProgress(0.0f);
    return static_cast<u32>(presses);
}

bool CKInputRow::IsHeld() const
{
    return m_pBlock && m_pBlock->HasSucceeded();
}
