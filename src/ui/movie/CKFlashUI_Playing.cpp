// How an interface plays: its states, a frame, and its place in the picture.

#include "core/CKMessage.h"
#include "core/CKTimer.h"
#include "core/CKYellowPages.h"
#include "engine/CKSector.h"
#include "input/CKInput.h"
#include "input/CKInputActions.h"
#include "ui/CManager2d.h"
#include "ui/movie/CFlashHotSpot.h"
#include "ui/movie/CKFlashEvents.h"
#include "ui/movie/CKFlashManager.h"
#include "ui/movie/CKFlashMessage.h"
#include "ui/movie/CKFlashUI.h"

#include <algorithm>

void CKFlashUI::SetFlag(u32 a_ui32Flag, bool a_bOn)
{
    m_ui32Flags = a_bOn ? m_ui32Flags | a_ui32Flag : m_ui32Flags & ~a_ui32Flag;
}

void CKFlashUI::SetState(u32 a_ui32State)
{
    m_ui32Flags = (m_ui32Flags & ~k_StateMask) | a_ui32State;
}

bool CKFlashUI::IsLoaded() const
{
    return m_pSector && m_pSector->IsCurrent();
}

bool CKFlashUI::IsReady() const
{
    return IsLoaded() && m_pMovie && m_pMovie->m_bVisible;
}

void CKFlashUI::Start(bool a_bVisible)
{
    if (!IsLoaded() || IsPlaying())
        return;
    Rewind(!a_bVisible);
    SetState(k_Playing);
    SetFlag(k_OneActionAFrame, false);
    if (m_pMovie)
        m_pMovie->Start();
}

void CKFlashUI::Stop(bool a_bHide)
{
    PostMessage(m_i32ResetMessage);
    Rewind(a_bHide);
    SetState(k_Stopped);
}

void CKFlashUI::ResetToIdle()
{
    PostMessage(m_i32ResetMessage);
    HideHotSpots();
}

void CKFlashUI::Rewind(bool a_bHide)
{
    if (!m_pMovie)
        return;
    m_pMovie->m_bVisible = !a_bHide;
    HideHotSpots();
}

void CKFlashUI::HideHotSpots()
{
    for (CFlashHotSpot* pHotSpot : m_apHotSpots)
        pHotSpot->SetHidden(true);
}

void CKFlashUI::PostMessage(i32 a_i32Button)
{
    if (IsLoaded() && m_pMovie)
        m_pMovie->Press(a_i32Button);
}

void CKFlashUI::Update(const CKTimer& a_rTimer)
{
    constexpr f32 k_fFixedStep = 0.02f;
    constexpr f32 k_fLongestStep = 0.1f; // also of the widgets on it, or they would come apart
    if (!IsReady())
        return HideHotSpots();
    if (IsPlaying())
    {
        ReadMenuInput();
        const f32 step = std::min(a_rTimer.m_afFrameTime[CKTimer::k_UnscaledTime], k_fLongestStep);
        m_pMovie->Advance(HasFlag(k_FixedStep) ? k_fFixedStep : step);
        DispatchIncomingMessages();
    }
    if (HasFlag(k_Paused) || !IsReady())
        return HideHotSpots();
    for (CFlashHotSpot* pHotSpot : m_apHotSpots)
        pHotSpot->Place();
}

// While a message box is open, it alone hears the keys.
void CKFlashUI::ReadMenuInput()
{
    if (Pages().m_pFlashManager->m_bModal && !HasFlag(k_OwnDriver | k_ModalInput))
        return;
    const CKInputActionMap& rActions = *Pages().m_pInput->GetActionMap(k_MenuControls);
    for (u32 i = 0; i < m_ai32ActionMessages.size(); ++i)
        if (m_ai32ActionMessages[i] != k_i32NoMessage && rActions.GetActionState(i) != 0)
        {
            PostMessage(m_ai32ActionMessages[i]);
            if (HasFlag(k_OneActionAFrame))
                break;
        }
}

void CKFlashUI::QueueIncomingMessage(i32 a_i32Call)
{
    const auto message = std::ranges::find(m_apMessagesIn, a_i32Call, &CKFlashMessageIn::m_i32Label);
    if (message != m_apMessagesIn.end())
        m_apCalled.push_back(*message);
}

void CKFlashUI::DispatchIncomingMessages()
{
    for (CKFlashMessageIn* pMessage : m_apCalled)
    {
        for (CKBaseObject* pListener : m_apListeners)
            SendMessage(*pListener, CKFlashMessageIn::k_ui16Message, pMessage);
        for (CKFlashEventBase* pReaction : pMessage->m_apReactions)
            if (pReaction)
                pReaction->Fire();
    }
    m_apCalled.clear();
}

void CKFlashUI::Render(const CKTimer&)
{
    if (!IsReady() || HasFlag(k_Paused))
        return;
    gfx::Canvas& rCanvas = gfx::GetCanvas();
    rCanvas.Push();
    rCanvas.SetIdentity();
    rCanvas.Scale(m_fScale, m_fScale);
    rCanvas.Translate(m_vOffset.x, m_vOffset.y);
    m_pMovie->Draw();
    rCanvas.Pop();
}

// The stage is as high as the picture.
void CKFlashUI::Layout()
{
    if (!m_pMovie)
        return;
    const f32 aspect = Pages().m_pManager2d->m_fAspect;
    const CKVector2 vStage = m_pMovie->m_vSize;
    m_fScale = 1.0f / vStage.y;
    m_vOffset = {(aspect * vStage.y - vStage.x) * 0.5f * f32(m_eHAnchor), vStage.y};
    RefreshTexts();
}

bool CKFlashUI::GetPlacement(const gfx::Movie::Object& a_rObject, f32 a_fRight, CFlashPlacement& a_rPlacement) const
{
    const auto isNear = [](f32 a_f) { return a_f >= -0.3f && a_f <= 1.3f; };
    if (!IsLoaded() || !m_pMovie)
        return false;
    const CKVector2 vScale = gfx::Movie::GetScale(a_rObject);
    const CKVector2 vPlace = gfx::Movie::GetPlace(a_rObject) + CKVector2{a_fRight * vScale.x, 0.0f} + m_vOffset;
    a_rPlacement.m_vPosition = {vPlace.x * m_fScale / Pages().m_pManager2d->m_fAspect, vPlace.y * m_fScale};
    a_rPlacement.m_vSize = vScale * (m_fScale * m_pMovie->m_vSize.y);
    return isNear(a_rPlacement.m_vPosition.x) && isNear(a_rPlacement.m_vPosition.y);
}
