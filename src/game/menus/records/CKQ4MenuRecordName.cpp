#include "game/menus/records/CKQ4MenuRecordName.h"

#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "game/CKQ4GameManager.h"
#include "game/menus/records/CKQ4MenuRecord.h"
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
    {
        if (!IsClosing())
            ReadKeyboard();
        Pulse();
    }
}

static std::u16string GetFirstLetters(std::u16string a_sName)
{
    a_sName.resize(k_ui32SignatureLength, u'A');
    return a_sName;
}

void CKQ4MenuRecordName::Enter()
{
    m_ui32Cursor = m_ui32Typed = 0;
    m_fScale = m_fMostScale;
    m_bGrows = true;
    const CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    const CKEventResults& rResults = rGame.m_EventWay.GetResults();
    const auto* pTable = CastTo<CKQ4MenuRecord>(rGame.GetMenu(Screen::k_Record));
    m_ui32Player = pTable ? pTable->GetSigner() : 0;
    m_sName = GetFirstLetters(rResults.GetSignature(m_ui32Player));
    ShowPortrait(*this, k_Portrait, rResults.GetEntry(m_ui32Player).m_ui8Character);
    ShowPlayerMarks(*this, k_FirstMark, rGame.GetPlayerCount() < 2 ? k_ui32InputPlayerCount : m_ui32Player);
    ShowLetters();
}

void CKQ4MenuRecordName::ShowLetters() const
{
    for (u32 i = 0; i < k_ui32SignatureLength; ++i)
        if (CText2d* pLetter = GetBoundObject<CText2d>(k_FirstLetter + i))
            pLetter->SetString({&m_sName[i], 1});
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

bool CKQ4MenuRecordName::IsTyping() const
{
    return IsLetterTyped();
}

void CKQ4MenuRecordName::ReadKeyboard()
{
    const char16_t cLetter = TakeTypedLetter();
    if (cLetter == 0)
        return;
    m_Focus.MoveAll(k_Done);
    if (cLetter == k_cErase)
        m_ui32Typed -= m_ui32Typed > 0;
    else if (m_ui32Typed < k_ui32SignatureLength)
        m_sName[m_ui32Typed++] = cLetter;
    m_ui32Cursor = std::min(m_ui32Typed, k_ui32SignatureLength - 1);
    ShowLetters();
}

// Whoever has only looked at them keeps his whole name.
void CKQ4MenuRecordName::Sign()
{
    CKEventWay& rWay = CKQ4GameManager::Get()->m_EventWay;
    if (m_sName != GetFirstLetters(rWay.GetResults().GetSignature(m_ui32Player)))
        rWay.SignRecord(m_ui32Player, m_sName);
}

void CKQ4MenuRecordName::OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase)
{
    if (a_ePhase != k_AfterRequest)
        return;
    const bool bPressed = a_ui8State == CKInterfaceButton::k_Pressed;
    if (a_ui8Widget != k_Done)
    {
        const u32 ui32Button = a_ui8Widget - k_FirstBack;
        if (ui32Button >= 2 * k_ui32SignatureLength || a_ui8State < CKInterfaceButton::k_Focused)
            return;
        m_ui32Cursor = m_ui32Typed = ui32Button / 2;
        if (!bPressed)
            return;
        m_sName[m_ui32Cursor] = StepLetter(m_sName[m_ui32Cursor], ui32Button % 2 != 0);
        ShowLetters();
    }
    else if (bPressed)
    {
        Sign();
        CloseAndGoTo(Screen::k_Record);
    }
}
