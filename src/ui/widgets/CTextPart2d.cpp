// A text's data, and how it is drawn.

#include "ui/widgets/CTextPart2d.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "engine/CKLocTextAccessor.h"
#include "engine/CLocManager.h"
#include "platform/gfx/Font.h"
#include "ui/CManager2d.h"

#include <algorithm>

namespace
{
constexpr u32 k_ui32BrushChunk = 0x1A2;
} // namespace

void CTextPart2d::Release()
{
    m_vBox = {};
    m_fFontSize = 1.0f;
    m_fLineSpacing = 0.0f;
    m_i32Font = k_i32NoFont;
    m_Color = m_HighlightColor = m_DrawnColor = {255, 255, 255, 255};
    m_eHJustify = k_JustifyLeft;
    m_eVJustify = k_JustifyTop;
    m_fScrollInterval = 0.0f;
    m_pTextSource = nullptr;
    m_pLocText = nullptr;
    m_bFitted = false;
    m_bFromSource = false;
    m_sSource.clear();
    SetShown({});
}

void CTextPart2d::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Unused<CLocManager*>(); // which has the named values
    a_rIo.Fields(m_vBox);
    a_rIo.Unused(m_ui32VisibleLines);
    a_rIo.Fields(m_sSource);
    a_rIo.Unused(m_i32Font);
    a_rIo.Chunk(k_ui32BrushChunk, [](CKBodyIo&) {});
    a_rIo.Fields(m_i32Font);
    a_rIo.Unused(std::array{GetLineHeight(), 0.0f}); // and the width of a space
    a_rIo.Fields(m_Color, m_HighlightColor, m_fFontSize, m_fLineSpacing, m_eHJustify, m_eVJustify, m_bFitted,
                 m_fScrollInterval);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pTextSource);
    if (!a_rIo.IsReading())
        return;
    m_DrawnColor = m_Color;
    m_sSource.resize(std::min(m_sSource.size(), k_LongestText));
    m_pLocText = nullptr;
    m_bFromSource = m_pTextSource;
    SetShown({});
}

void CTextPart2d::OnNotify(bool a_bVisible, CEvent2d& a_rEvent)
{
    switch (a_rEvent.m_eKind)
    {
    case CEvent2d::k_FontRemoved:
        if (m_i32Font == a_rEvent.m_i32Font)
            m_i32Font = k_i32NoFont;
        break;
    case CEvent2d::k_IsFontUsed:
        a_rEvent.m_bFontUsed |= m_i32Font == a_rEvent.m_i32Font;
        break;
    case CEvent2d::k_FontsLoaded:
    case CEvent2d::k_Layout:
    case CEvent2d::k_TextsChanged:
        if (a_bVisible)
            BuildLines();
        break;
    default:
        break;
    }
}

void CTextPart2d::SetLocText(const CKLocText* a_pText)
{
    if (a_pText && a_pText == GetLocText() && !m_aWords.empty())
        return;
    m_bFromSource = false;
    m_pLocText = a_pText;
    m_bFitted = false;
    if (!a_pText)
        m_sSource.clear();
    SetShown(a_pText ? a_pText->GetText() : u"");
}

void CTextPart2d::SetString(std::u16string_view a_sText)
{
    const bool same = !GetLocText() && !m_aWords.empty() && m_sSource == a_sText;
    m_bFromSource = false;
    m_pLocText = nullptr;
    if (same) // many are told their text in every frame
        return;
    m_sSource = a_sText;
    m_bFitted = false;
    SetShown(m_sSource);
}

void CTextPart2d::SetStringA(std::string_view a_sText)
{
    std::array<char16_t, k_LongestText + 1> acText = {};
    if (a_sText.size() > k_LongestText)
        return SetString(std::u16string(a_sText.begin(), a_sText.end())); // which says so
    std::transform(a_sText.begin(), a_sText.end(), acText.begin(), [](char a_c) { return char16_t(u8(a_c)); });
    SetString({acText.data(), a_sText.size()});
}

const CKLocText* CTextPart2d::GetLocText() const
{
    return m_bFromSource && m_pTextSource ? m_pTextSource->GetText(0) : m_pLocText;
}

void CTextPart2d::BuildLines()
{
    const CKLocText* pText = GetLocText();
    SetShown(pText ? std::u16string_view(pText->GetText()) : m_sSource);
    if (m_bFitted)
        FitToText();
}

void CTextPart2d::SetColor(CKColour a_Color)
{
    m_Color = m_DrawnColor = a_Color;
}

bool CTextPart2d::SetFont(i32 a_i32Font)
{
    const bool there = Pages().m_pManager2d->GetFont(a_i32Font);
    m_i32Font = there ? a_i32Font : k_i32NoFont;
    Layout();
    return there;
}

void CTextPart2d::SetFontSize(f32 a_fSize)
{
    m_fFontSize = a_fSize;
    if (m_bFitted)
        FitToText();
    else
        Layout();
}

void CTextPart2d::SetBoxSize(const CKVector2& a_vBox)
{
    m_bFitted = false;
    m_vBox = a_vBox;
    Layout();
}

void CTextPart2d::ScaleBox(const CKVector2& a_vFactor)
{
    SetBoxSize({m_vBox.x * a_vFactor.x, m_vBox.y * a_vFactor.y});
}

void CTextPart2d::FitToText()
{
    m_vBox = Measure();
    m_eHJustify = k_JustifyCentre;
    m_eVJustify = k_JustifyMiddle;
    m_bFitted = true;
    Layout();
}

CRect2d CTextPart2d::GetRect(const CWidget2dBase& a_rPlace) const
{
    return AlignRect(a_rPlace.m_vPosition, {m_vBox.x / Pages().m_pManager2d->m_fAspect, m_vBox.y}, a_rPlace.m_eHAlign,
                     a_rPlace.m_eVAlign);
}

void CTextPart2d::Draw(const CWidget2dBase& a_rPlace, const CKTimer& a_rTimer)
{
    const gfx::Font* pFont = Pages().m_pManager2d->GetFont(m_i32Font);
    if (!pFont)
        return;
    if (!AreKeysTrue())
        BuildLines();

    // Words turn together around the first one.
    static std::vector<gfx::Font::Line> s_aPieces; // keeps its room
    s_aPieces.clear();
    CKVector2 vFirst;
    std::size_t highlight = 0;
    for (const Word& rWord : m_aWords)
    {
        if (rWord.m_bHidden || rWord.m_ui16Line - m_ui32FirstLine >= m_ui32VisibleLines)
            continue;
        if (s_aPieces.empty())
            vFirst = rWord.m_vPosition;
        const bool highlighted =
            highlight < m_aui16Highlights.size() && m_aui16Highlights[highlight] == rWord.m_ui16Begin;
        highlight += highlighted;
        s_aPieces.push_back(
            {GetWord(rWord), rWord.m_vPosition - vFirst, highlighted ? m_HighlightColor : m_DrawnColor});
    }

    const CRect2d box = AlignRect({}, m_vBox, a_rPlace.m_eHAlign, a_rPlace.m_eVAlign);
    gfx::Canvas& rCanvas = gfx::GetCanvas();
    rCanvas.Push();
    rCanvas.Translate(a_rPlace.m_vPosition.x * Pages().m_pManager2d->m_fAspect, a_rPlace.m_vPosition.y);
    rCanvas.Scale(a_rPlace.m_vScale.x, a_rPlace.m_vScale.y);
    rCanvas.Translate(box.m_fLeft + vFirst.x, box.m_fTop + vFirst.y + f32(m_ui32FirstLine) * GetLineStep());
    rCanvas.Rotate(a_rPlace.m_fAngle);
    pFont->Draw(s_aPieces, GetLineHeight());
    rCanvas.Pop();
    Scroll(a_rTimer.m_afFrameTime[CKTimer::k_UnscaledTime]);
}

void CTextPart2d::Scroll(f32 a_fSeconds)
{
    m_fScrollTimer -= a_fSeconds;
    if (m_fScrollTimer >= 0.0f || !(m_fScrollInterval > 0.0f))
        return;
    m_fScrollTimer = m_fScrollInterval;
    if (m_ui32LineCount > m_ui32VisibleLines + m_ui32FirstLine)
        ++m_ui32FirstLine;
}
