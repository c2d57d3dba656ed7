// What films and scripts tell the game, ask of it, and have it ask.

#include "core/CKMessage.h"
#include "core/CKYellowPages.h"
#include "engine/CKGameSpawnPoint.h"
#include "engine/CKGameStructureBase.h"
#include "engine/CKLocText.h"
#include "events/CKCallbackDescriptor.h"
#include "game/CKCommonGameManager.h"
#include "game/CKGameMessages.h"
#include "render/CKVideoPlayerBase.h"
#include "script/CKSrvCinematic.h"
#include "ui/CManager2d.h"

#include <utility>

i32 CKCommonGameManager::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (a_ui16Message >= k_MsgFirstQuestion && a_ui16Message <= k_MsgLastQuestion)
        return AskForScript(a_ui16Message - k_MsgFirstQuestion, a_rPayload.GetObject<CKLocText>());
    const auto* pFilm = a_rPayload.GetObject<CKVideoPlayerBase>();
    const bool bOnScreen = pFilm && !pFilm->HasFlag(CKVideoPlayerBase::k_ToTexture);
    switch (a_ui16Message)
    {
    case k_MsgSceneStarts:
        if (Pages().m_pSrvCinematic->HidesHud())
            m_Screens.ShowDisplays(false);
        return k_Handled;
    case CKVideoPlayerBase::k_MessagePlay:
        if (bOnScreen && GetPhase() == k_Play)
            m_Screens.ShowDisplays(false);
        return k_Handled;
    case CKVideoPlayerBase::k_MessageStop:
        if (bOnScreen)
            m_pGameStructure->MarkVideoSeen(pFilm);
        return k_Handled;
    case k_MsgSaveHere:
        if (auto* pPlace = a_rPayload.GetObject<CKGameSpawnPoint>())
            m_pGameStructure->SetCurrentSpawnPoint(pPlace);
        RequestSaveIfAllowed(true, false);
        return k_NotHandled; // others may save something as well
    case k_MsgKnockOutHero:
        SetEntrySequence(0, 0);
        return k_Handled;
    default:
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    }
}

// Answers go out with the next frame, by the place of their button.
i32 CKCommonGameManager::AskForScript(u32 a_ui32Kind, const CKLocText* a_pText)
{
    using enum CFlashMessageBox2d::Type;
    using enum CFlashMessageBox2d::Answer;
    constexpr std::pair<CFlashMessageBox2d::Type, CFlashMessageBox2d::Answer> k_aKinds[] = {
        {k_Notice, k_Ok},
        {k_OneButton, k_Ok},
        {k_OkCancel, k_Ok},
        {k_YesNo, k_Yes},
        {k_RetryCancel, k_Retry},
        {k_YesNoCancel, k_Yes},
        {k_AbortRetryIgnore, k_Abort},
        {k_OkCancel, k_Cancel},
        {k_YesNo, k_No},
        {k_RetryCancel, k_Cancel},
        {k_YesNoCancel, k_No},
        {k_AbortRetryIgnore, k_Retry},
        {k_YesNoCancel, k_Cancel},
        {k_AbortRetryIgnore, k_Ignore}};
    if (!a_pText)
        return k_Handled;
    const auto& [eType, ePreselected] = k_aKinds[a_ui32Kind];
    m_LastAnswer.reset();
    Pages().m_pManager2d->m_pMessageBox->ShowMessage(a_pText->m_sText, eType, ePreselected, nullptr,
                                                     CFlashMessageBox2d::k_fNoTimeLimit, true);
    if (m_LastAnswer)
        m_abScriptAnswers[*m_LastAnswer % m_abScriptAnswers.size()] = true;
    return k_Handled;
}

void CKCommonGameManager::OnQuestionAnswered(u32 a_ui32Button)
{
    m_LastAnswer = a_ui32Button;
}

void CKCommonGameManager::SendAnswers()
{
    const auto abAnswers = std::exchange(m_abScriptAnswers, {});
    for (std::size_t i = 0; i < abAnswers.size(); ++i)
        if (abAnswers[i])
            m_aAnswerEvents[i].Send(this);
}

i32 CKCommonGameManager::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    enum Value : u32
    {
        k_DirectionReleased = 1100,
        k_Nothing = 1101,
    };
    const bool bMine = a_ui32Kind == 0;
    if (bMine && a_rDescriptor.m_ui32Number == k_DirectionReleased)
        a_rDescriptor.SetBoolCallback<&CKCommonGameManager::IsButtonReleased>();
    else if (bMine && a_rDescriptor.m_ui32Number == k_Nothing)
        a_rDescriptor.SetIntCallback<&CKCommonGameManager::GetNothing>();
    else
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    return 0;
}

// The input tells each direction that the first player holds, in every frame.
void CKCommonGameManager::OnInputAction(u32 a_ui32Kind, u32 a_ui32Command)
{
    constexpr u32 k_ui32FirstDirection = 8;
    const u32 ui32Direction = a_ui32Command - k_ui32FirstDirection;
    if (a_ui32Kind == 0 && ui32Direction < k_ui32DirectionCount)
        m_ui8HeldDirections |= u8(1u << ui32Direction);
}

bool CKCommonGameManager::IsButtonReleased(u32 a_ui32Direction) const
{
    return a_ui32Direction < k_ui32DirectionCount &&
           (m_ui8LastHeldDirections & ~m_ui8HeldDirections) >> a_ui32Direction & 1;
}
