#include "core/CKYellowPages.h"
#include "fx/CKSrvFx.h"
#include "fx/signs/CKInputIconFx.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHkQ4Hero.h"
#include "input/CKInputBlock.h"

// The buttons that make both heroes a whirlwind, in a row on the screen, and then the one that drives it on.

void CKGrpQ4Hero::UpdateSpinIcons()
{
    const auto* pFirst = CastTo<CKHkQ4Hero>(GetHero(0));
    const CKInputBlockSequential* pSteps = pFirst && CanBothSpin() ? pFirst->m_pInputBlockA : nullptr;
    u8 count = 0;
    if (pSteps)
        pSteps->CountSteps(count);
    f32 x = m_fIconX - m_fIconSpacing * (f32(count / 2) - (count % 2 == 0 ? 0.5f : 0.0f));
    for (std::size_t i = 0; i < m_apShownStepIcons.size(); ++i, x += m_fIconSpacing)
        ShowIcon(m_apShownStepIcons[i], m_apStepIcons[i], i < count ? pSteps : nullptr, static_cast<i32>(i), x);
    ShowIcon(m_pShownBoostIcon, m_pBoostIcon, pFirst && AreBothTwisting() ? pFirst->m_pInputBlockB : nullptr,
             CKInputIconNodeFx::k_i32CurrentStep, m_fIconX);
}

// Without a block there is none.
void CKGrpQ4Hero::ShowIcon(CKInputIconNodeFx*& a_rpIcon, CKFxDataBase* a_pData, const CKInputBlockSequential* a_pBlock,
                           i32 a_i32Step, f32 a_fX)
{
    auto* pData = CastTo<CKInputIconFxData>(a_pData);
    if (!a_pBlock || !pData || !Pages().m_pSrvFx)
    {
        if (a_rpIcon)
            a_rpIcon->ReleaseAndStop(this);
        a_rpIcon = nullptr;
        return;
    }
    pData->m_bOnScreen = true;
    pData->m_vSize = pData->m_vFarSize = {m_fIconSize, m_fIconSize};
    if (!a_rpIcon)
        a_rpIcon = Pages().m_pSrvFx->Take<CKInputIconNodeFx>(pData, this);
    if (!a_rpIcon)
        return;
    a_rpIcon->m_pInputBlock = a_pBlock;
    a_rpIcon->m_i32Step = a_i32Step;
    a_rpIcon->SetPositionWithOffset({a_fX, m_fIconY, 0.0f});
}
