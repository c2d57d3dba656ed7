#include "game/menus/records/CKQ4MenuRecordName.h"

#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "game/CKQ4GameManager.h"
#include "ui/widgets/CKInterfaceButton.h"
#include "ui/widgets/CText2d.h"

#include <algorithm>

static const CKClassDescriptor<CKQ4MenuRecordName> s_Descriptor;

CKQ4MenuRecordName::CKQ4MenuRecordName()
    : CKClass({.m_ui8Screen = Screen::k_RecordName, .m_ui32BoundObjects = k_BoundCount})
{
}

void CKQ4MenuRecordName::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Unused<std::array<u32, 6>>();
    a_rIo.Fields(m_fLeastScale, m_fMostScale);
    a_rIo.Unused<f32>();
    a_rIo.Fields(m_fPulseSpeed);
}

void CKQ4MenuRecordName::Update(CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Enter)
        Enter();
    else if (a_ePhase == CKStatePhase::Update)
        Pulse();
}

void CKQ4MenuRecordName::Enter()
{
    m_ui32Cursor = 0;
    m_fScale = m_fMostScale;
    m_bGrows = true;
    const CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    const CKEventResults& rResults = rGame.m_EventWay.GetResults();
    ShowPortrait(*this, k_Portrait, rResults.GetEntry().m_ui8Character);
    ShowPlayerMarks(*this, k_FirstMark, rGame.GetPlayerCount() < 2 ? k_ui32InputPlayerCount : rResults.GetPlayer());
    ShowLetters();
}

void CKQ4MenuRecordName::ShowLetters() const
{
    const std::u16string& rsName = CKQ4GameManager::Get()->m_EventWay.GetSignature();
    for (u32 i = 0; i < k_ui32SignatureLength; ++i)
        if (CText2d* pLetter = GetBoundObject<CText2d>(k_FirstLetter + i))
            pLetter->SetString({&rsName[i], 1});
}

void CKQ4MenuRecordName::Pulse()
{
    m_fScale += (m_bGrows ? m_fPulseSpeed : -m_fPulseSpeed) * GetFrameTime();
    if (m_fScale >= m_fMostScale)
        m_bGrows = false;
    else if (m_fScale <= m_fLeastScale)
        m_bGrows = true;
    m_fScale = std::max(std::min(m_fScale, m_fMostScale), m_fLeastScale);
    for (u32 i = 0; i < k_ui32SignatureLength; ++i)
        if (CText2d* pLetter = GetBoundObject<CText2d>(k_FirstLetter + i))
            pLetter->m_vScale = CKVector2{1.0f, 1.0f} * (i == m_ui32Cursor ? m_fScale : m_fLeastScale);
}

void CKQ4MenuRecordName::OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase)
{
    if (a_ePhase != k_AfterRequest)
        return;
    CKEventWay& rWay = CKQ4GameManager::Get()->m_EventWay;
    const bool bPressed = a_ui8State == CKInterfaceButton::k_Pressed;
    if (a_ui8Widget != k_Done)
    {
        const u32 ui32Button = a_ui8Widget - k_FirstBack;
        if (ui32Button >= 2 * k_ui32SignatureLength || a_ui8State < CKInterfaceButton::k_Focused)
            return;
        m_ui32Cursor = ui32Button / 2;
        if (!bPressed)
            return;
        char16_t& rcLetter = rWay.GetSignature()[m_ui32Cursor];
        rcLetter = StepLetter(rcLetter, ui32Button % 2 != 0);
        ShowLetters();
    }
    else if (bPressed)
    {
        rWay.SignRecord();
        CloseAndGoTo(Screen::k_Record);
    }
}
