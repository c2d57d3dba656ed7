#include "showcase/CKHkShowButton.h"

#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "engine/CKMessages.h"
#include "fx/CKSrvFx.h"
#include "fx/signs/CKInputIconFx.h"
#include "input/CKSrvInput.h"
#include "script/speech/CKSekens.h"
#include "script/speech/CKSrvSekensor.h"

#include <utility>

static const CKClassDescriptor<CKHkShowButton> s_Descriptor;

void CKHkShowButton::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_ui32Block, m_pKey, m_vPlace, m_apWords);
}

i32 CKHkShowButton::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (a_ui16Message != k_MsgSwitchOn)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    m_bOn = true;
    return k_Handled;
}

void CKHkShowButton::Freeze()
{
    m_Button.Forget();
    m_bPaused = true;
}

void CKHkShowButton::Update(const CKTimer&)
{
    const CKInputBlockSequential* pBlock = Pages().m_pSrvInput->GetBlock(m_ui32Block);
    if (!pBlock || !pBlock->IsActive())
    {
        m_Button.Forget();
        return m_bSeen ? SwitchOff() : void();
    }
    const bool bHeld = m_Button.Hear(pBlock->HasSucceeded()) == CKContestButton::Grip::Held;
    if (!m_bOn)
        return;
    m_bSeen = true;
    if (!m_pIcon && m_pKey)
        ShowKey(*pBlock);
    if (bHeld)
        Say(k_LetGo);
    else if (m_eWords == k_Silence || m_bPaused) // whoever has let go waits for what comes of it
        Say(k_Hold);
    m_bPaused = false;
}

void CKHkShowButton::ShowKey(const CKInputBlockSequential& a_rBlock)
{
    m_pKey->m_bOnScreen = true;
    m_pIcon = Pages().m_pSrvFx->Take<CKInputIconNodeFx>(m_pKey, this);
    if (!m_pIcon)
        return;
    m_pIcon->m_pInputBlock = &a_rBlock;
    m_pIcon->SetPositionWithOffset(m_vPlace);
}

void CKHkShowButton::Say(Words a_eWords)
{
    const Words eBefore = std::exchange(m_eWords, a_eWords);
    if (eBefore == a_eWords)
        return;
    if (eBefore != k_Silence)
        Pages().m_pSrvSekensor->Stop(m_apWords[eBefore]);
    if (a_eWords != k_Silence)
        Pages().m_pSrvSekensor->RequestPlay(m_apWords[a_eWords]);
}

void CKHkShowButton::SwitchOff()
{
    m_bOn = m_bSeen = false;
    Say(k_Silence);
    if (CKInputIconNodeFx* pIcon = std::exchange(m_pIcon, nullptr))
        pIcon->ReleaseAndStop(this);
}
