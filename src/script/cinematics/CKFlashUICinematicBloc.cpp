#include "script/cinematics/CKFlashUICinematicBloc.h"

#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "input/CKInput.h"
#include "input/CKInputActions.h"
#include "script/CKSrvCinematic.h"
#include "script/cinematics/CKCinematicScene.h"
#include "script/speech/CKSekens.h"
#include "script/speech/CKSrvSekensor.h"
#include "ui/movie/CKFlashMessage.h"
#include "ui/movie/CKFlashUI.h"

#include <algorithm>
#include <utility>

static const CKClassDescriptor<CKFlashUICinematicBloc> s_Descriptor;

void CKFlashUICinematicBloc::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_eStage, m_pSekens, m_pInterface, m_pOpen, m_pReady, m_pClose, m_pClosed);
}

void CKFlashUICinematicBloc::AfterLoad(CKLoadContext a_eContext)
{
    if (a_eContext == CKLoadContext::Level && m_pInterface)
        m_pInterface->Rewind(true);
}

void CKFlashUICinematicBloc::OnStart()
{
    m_eStage = Stage::Opens;
    m_bPlaysOn = false;
    if (!m_pInterface)
        return;
    m_pInterface->Start(true);
    ShowInterface();
    if (m_pOpen)
        m_pOpen->Send();
    CKInput& rInput = *Pages().m_pInput;
    const CKFlashUICinematicBloc* pOther = FindOther(nullptr);
    m_bMenuControlsBefore = pOther ? pOther->m_bMenuControlsBefore : rInput.IsControlGroupEnabled(k_MenuControls);
    rInput.EnableControlGroup(k_MenuControls, HasFlag(k_TakesMenuControls));
}

void CKFlashUICinematicBloc::OnUpdate(const CKTimer&)
{
    if (m_pInterface)
        ShowInterface();
    if (m_eStage == Stage::Opens && !IsAwaited(m_pReady))
        Speak();
    else if (m_eStage == Stage::Speaks && (!m_pSekens || m_pSekens->IsIdle()))
    {
        if (Pages().m_pSrvSekensor->IsCurrentMarked()) // another step has taken over
            return Finish();
        Close();
    }
    if (m_eStage == Stage::Closes && !IsAwaited(m_pClosed))
        Finish();
}

i32 CKFlashUICinematicBloc::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (a_ui16Message != CKFlashMessageIn::k_ui16Message)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    const auto* pMessage = a_rPayload.GetObject<CKFlashMessageIn>();
    if (!IsActive() || !pMessage)
        return k_Handled;
    if (m_eStage == Stage::Opens && pMessage == m_pReady)
        Speak();
    else if (pMessage == m_pReady || (m_eStage == Stage::Closes && pMessage == m_pClosed))
    {
        m_bPlaysOn = pMessage == m_pReady; // again: for another step
        Finish();
    }
    return k_Handled;
}

void CKFlashUICinematicBloc::Speak()
{
    m_eStage = Stage::Speaks;
    if (!m_pSekens)
        return;
    constexpr u32 k_ui32Flags = CKSekens::k_Marked | CKSekens::k_HidesHotSpots;
    m_pSekens->m_ui32Flags &= ~k_ui32Flags;
    m_pSekens->m_ui32Flags |= HasFlag(k_HiddenLikeSubtitles) ? k_ui32Flags : u32(CKSekens::k_Marked);
    Pages().m_pSrvSekensor->RequestPlay(m_pSekens);
    if (m_pSekens->IsIdle()) // refused
        m_pSekens->m_ui32Flags &= ~k_ui32Flags;
}

void CKFlashUICinematicBloc::Close()
{
    m_eStage = Stage::Closes;
    if (m_pClose)
        m_pClose->Send();
}

void CKFlashUICinematicBloc::Stop()
{
    if (!IsActive())
        return;
    if (m_eStage != Stage::Closes)
    {
        Close();
        StopSpeaking();
    }
    if (!IsAwaited(m_pClosed))
        Super::Stop();
}

void CKFlashUICinematicBloc::OnEnd(End a_eEnd)
{
    if (a_eEnd == End::Aborted)
        StopSpeaking();
    if (!m_pInterface)
        return;
    if (!m_bPlaysOn && !FindOther(m_pInterface))
        m_pInterface->Stop(true);
    if (!FindOther(nullptr))
        Pages().m_pInput->EnableControlGroup(k_MenuControls, m_bMenuControlsBefore);
}

void CKFlashUICinematicBloc::OnSceneEnd()
{
    if (std::exchange(m_bPlaysOn, false) && m_pInterface && m_pInterface->IsPlaying() && !FindOther(m_pInterface))
        m_pInterface->Stop(true);
}

void CKFlashUICinematicBloc::StopSpeaking()
{
    if (m_pSekens)
        Pages().m_pSrvSekensor->Stop(m_pSekens);
}

void CKFlashUICinematicBloc::Pause()
{
    if (!m_pInterface || !m_pInterface->IsPlaying())
        return;
    m_pInterface->SetFlag(CKFlashUI::k_Paused, true);
    m_pInterface->HideHotSpots();
    m_pInterface->Hold();
}

void CKFlashUICinematicBloc::Resume()
{
    if (!m_pInterface || !m_pInterface->HasFlag(CKFlashUI::k_Held))
        return;
    m_pInterface->Unhold();
    ShowInterface();
}

void CKFlashUICinematicBloc::ShowInterface()
{
    const bool bHidden = HasFlag(k_HiddenLikeSubtitles) && !Pages().m_pSrvSekensor->HasSubtitles();
    m_pInterface->SetFlag(CKFlashUI::k_Paused, bHidden);
    if (bHidden)
        m_pInterface->HideHotSpots();
}

bool CKFlashUICinematicBloc::IsAwaited(const CKFlashMessageIn* a_pMessage) const
{
    return a_pMessage && m_pInterface && a_pMessage->m_pOwner == m_pInterface && m_pInterface->IsReady() &&
           m_pInterface->IsPlaying() && std::ranges::count(m_pInterface->m_apListeners, this) != 0;
}

const CKFlashUICinematicBloc* CKFlashUICinematicBloc::FindOther(const CKFlashUI* a_pInterface) const
{
    for (const CKCinematicScene* pScene : Pages().m_pSrvCinematic->m_apScenes)
        if (pScene && pScene->IsPlaying())
            for (const CKCinematicNodeBase* pNode : pScene->GetActiveNodes())
            {
                const auto* pOther = CastTo<CKFlashUICinematicBloc>(pNode);
                if (pOther && pOther != this && pOther->IsActive() && pOther->m_pInterface &&
                    (!a_pInterface || pOther->m_pInterface == a_pInterface))
                    return pOther;
            }
    return nullptr;
}
