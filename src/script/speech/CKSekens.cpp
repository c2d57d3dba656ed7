// What a speech sequence is, and what others ask of it.

#include "script/speech/CKSekens.h"

#include "core/CKClass.h"
#include "core/CKClock.h"
#include "events/CKCallbackDescriptor.h"
#include "script/speech/CKSekensElement.h"
#include "script/speech/CKSrvSekensor.h"
#include "ui/CManager2d.h"
#include "ui/CScene2d.h"
#include "ui/widgets/CTextPart2d.h"

static const CKClassDescriptor<CKSekens> s_Descriptor;

void CKSekens::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::LevelTexts))
        a_rIo.Fields(m_Timing, m_ui32ClipBase);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Counted<u32>(m_apElements);
    a_rIo.Fields(m_i32TextBox);
    for (const u32 ui32Flag : {k_Skippable, k_Interruptible, k_Once, k_Background})
    {
        bool bSet = HasFlag(ui32Flag);
        a_rIo.Fields(bSet);
        m_ui32Flags = bSet ? m_ui32Flags | ui32Flag : m_ui32Flags & ~ui32Flag;
    }
    a_rIo.Fields(m_ui32CoolDown, m_ui32Silence, m_EndEvents, m_StartEvents, m_eChoice, m_Uid);
    if (a_rIo.IsReading())
        std::erase(m_apElements, nullptr);
}

void CKSekens::AfterLoad(CKLoadContext a_eContext)
{
    if (a_eContext != CKLoadContext::Level)
        return;
    SetExternallyDriven(false);
    ShowText(false);
    m_aui32Candidates.reserve(m_apElements.size());
    m_Stream.Reset();
    m_Stream.m_pWave = &Pages().m_pSrvSekensor->m_Wave;
}

void CKSekens::Unload()
{
    m_Stream.Reset();
    m_apElements.clear();
    m_aui32Candidates.clear();
    m_Timing.Free();
    m_i32Current = m_i32TextBox = k_i32None;
}

// The clock begins anew.
void CKSekens::Notify(u32)
{
    m_fReplayTime = -1.0f;
    ShowText(false);
}

i32 CKSekens::HandleMessage(u16 a_ui16Message, const CKMessagePayload&)
{
    CKSrvSekensor& rService = *Pages().m_pSrvSekensor;
    if (a_ui16Message == k_MessagePlay)
        rService.RequestPlay(this);
    else if (a_ui16Message == k_MessageStop)
        rService.Stop(this);
    else
        return 1;
    return 0;
}

i32 CKSekens::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    if (a_ui32Kind != 0 || a_rDescriptor.m_ui32Number != k_ui32IsCurrent)
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    a_rDescriptor.SetBoolCallback<&CKSekens::IsCurrent>();
    return 0;
}

bool CKSekens::IsCurrent() const
{
    return Pages().m_pSrvSekensor->GetCurrent() == this;
}

bool CKSekens::IsIdle() const
{
    return !IsCurrent() && Pages().m_pSrvSekensor->GetQueued() != this;
}

bool CKSekens::IsDone() const
{
    return !IsCurrent() || MayBeInterrupted();
}

bool CKSekens::MayBeInterrupted() const
{
    const CKSekensBlock* pLine = GetLine();
    return HasFlag(k_Interruptible) && (!pLine || pLine->IsInterruptible());
}

i32 CKSekens::GetCurrentLine() const
{
    return GetLine() ? m_i32Current : k_i32None;
}

const CKLocText* CKSekens::GetCurrentLineText() const
{
    const CKSekensBlock* pLine = GetLine();
    return pLine ? pLine->GetLineText() : nullptr;
}

void CKSekens::SetExternallyDriven(bool a_bDriven)
{
    SetBit(m_ui32Flags, 3, a_bDriven);
    if (a_bDriven)
        m_fReplayTime = -1.0f;
    else
        m_pVideo = nullptr;
}

void CKSekens::AttachVideo(CKVideoPlayerBase& a_rPlayer)
{
    if (!IsIdle())
        return;
    SetExternallyDriven(true);
    m_pVideo = &a_rPlayer;
}

CWidget2dBase* CKSekens::GetTextBox() const
{
    const CManager2d* pManager = Pages().m_pManager2d;
    if (m_i32TextBox < 0 || !pManager || !pManager->m_pSceneD)
        return nullptr;
    CWidget2dBase* pWidget = pManager->m_pSceneD->GetWidget(u32(m_i32TextBox));
    return pWidget && pWidget->GetText() ? pWidget : nullptr;
}

void CKSekens::ShowText(bool a_bShow)
{
    CWidget2dBase* pBox = GetTextBox();
    if (pBox && a_bShow)
        pBox->Show();
    else if (pBox)
        pBox->Hide();
}

void CKSekens::WriteText() const
{
    CWidget2dBase* pBox = GetTextBox();
    if (!pBox)
        return;
    CTextPart2d& rText = *pBox->GetText();
    if (const CKLocText* pLine = GetCurrentLineText())
        rText.SetLocText(pLine);
    else
        rText.SetString(u"");
}
