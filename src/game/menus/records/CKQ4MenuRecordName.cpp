#include "game/menus/records/CKQ4MenuRecordName.h"

#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "core/CKYellowPages.h"
#include "game/CKQ4GameManager.h"
#include "game/menus/records/RecordHolder.h"
#include "input/CKInput.h"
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

static constexpr std::u16string_view k_sLetters = u"ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789";

char16_t CKQ4MenuRecordName::StepLetter(char16_t a_cLetter, bool a_bForward)
{
    const std::size_t step = a_bForward ? 1 : k_sLetters.size() - 1;
    return k_sLetters[(k_sLetters.find(a_cLetter) + step) % k_sLetters.size()];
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

void CKQ4MenuRecordName::Enter()
{
    m_ui32Cursor = m_ui32Typed = 0;
    m_fScale = m_fMostScale;
    m_bGrows = true;
    const CKEventResults& rResults = CKQ4GameManager::Get()->m_EventWay.GetResults();
    m_sName = rResults.GetLastSignature();
    m_sName.resize(k_ui32LetterCount, u'A');
    ShowPortrait(*this, k_Portrait, rResults.GetEntry().m_ui8Character);
    const bool bAlone = CKQ4GameManager::Get()->GetPlayerCount() < 2;
    ShowPlayerMarks(*this, k_FirstMark, bAlone ? k_ui32InputPlayerCount : rResults.GetPlayer());
    ShowLetters();
}

void CKQ4MenuRecordName::ShowLetters() const
{
    for (u32 i = 0; i < k_ui32LetterCount; ++i)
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
    for (u32 i = 0; i < k_ui32LetterCount; ++i)
        if (CText2d* pLetter = GetBoundObject<CText2d>(k_FirstLetter + i))
            pLetter->m_vScale = CKVector2{1.0f, 1.0f} * (i == m_ui32Cursor ? m_fScale : m_fLeastScale);
}

static std::optional<platform::Key> FindNewLetter()
{
    const std::optional<platform::Key> key = Pages().m_pInput->FindNewKey();
    return key && k_sLetters.find(platform::GetCharacter(*key)) != k_sLetters.npos ? key : std::nullopt;
}

bool CKQ4MenuRecordName::HearsPlayKeys() const
{
    return !FindNewLetter();
}

// Some letters move the focus as well, or would press. It goes to where the name is ready.
void CKQ4MenuRecordName::ReadKeyboard()
{
    const std::optional<platform::Key> letter = FindNewLetter();
    if (!letter)
        return;
    Pages().m_pInput->m_Devices.IgnoreUntilReleased(*letter, 0, k_MenuControls);
    m_Focus.MoveAll(k_Done);
    m_sName[m_ui32Typed] = platform::GetCharacter(*letter);
    m_ui32Cursor = m_ui32Typed = (m_ui32Typed + 1) % k_ui32LetterCount;
    ShowLetters();
}

void CKQ4MenuRecordName::OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase)
{
    if (a_ePhase != k_AfterRequest)
        return;
    const bool bPressed = a_ui8State == CKInterfaceButton::k_Pressed;
    if (a_ui8Widget != k_Done)
    {
        const u32 ui32Button = a_ui8Widget - k_FirstBack;
        if (ui32Button >= 2 * k_ui32LetterCount || a_ui8State < CKInterfaceButton::k_Focused)
            return;
        m_ui32Cursor = ui32Button / 2;
        if (!bPressed)
            return;
        m_sName[m_ui32Cursor] = StepLetter(m_sName[m_ui32Cursor], ui32Button % 2 != 0);
        ShowLetters();
    }
    else if (bPressed)
    {
        Sign();
    }
}

// The table comes once, with the new records of both players.
void CKQ4MenuRecordName::Sign()
{
    CKEventWay& rWay = CKQ4GameManager::Get()->m_EventWay;
    rWay.SignRecord(m_sName);
    CKEventResults next = rWay.GetResults();
    const bool bOthersFollow = next.ShowNext() && next.IsNewRecord();
    CloseAndGoTo(bOthersFollow ? rWay.EndResult() : u8(Screen::k_Record));
}
