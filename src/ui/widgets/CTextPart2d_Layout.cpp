// From a text to words on lines.

#include "core/CKYellowPages.h"
#include "engine/CLocManager.h"
#include "game/CKQ4GameManager.h"
#include "game/manager/SharedPages.h"
#include "input/CKInput.h"
#include "platform/gfx/Font.h"
#include "ui/CManager2d.h"
#include "ui/widgets/CTextPart2d.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace
{
constexpr char16_t k_cNoGlyph = u'?';

void AppendText(std::u16string& a_rsTo, std::string_view a_sText)
{
    a_rsTo.append(a_sText.begin(), a_sText.end());
}

void AppendNumber(std::u16string& a_rsTo, i64 a_i64Number)
{
    char acDigits[24];
    const auto end = std::to_chars(std::begin(acDigits), std::end(acDigits), a_i64Number).ptr;
    a_rsTo.append(acDigits, end);
}

void AppendValue(std::u16string& a_rsTo, std::u16string_view a_sName)
{
    const std::string sName(a_sName.begin(), a_sName.end());
    const CLocManager* pValues = Pages().m_pLocManager;
    if (const i32 value = pValues ? pValues->FindValue(sName.c_str()) : -1; value >= 0)
        AppendNumber(a_rsTo, pValues->GetValue(value));
}

char16_t FindGlyph(u32 a_ui32SetHash, u32 a_ui32Action, u32 a_ui32Variant)
{
    const CKInput* pInput = Pages().m_pInput;
    return pInput ? pInput->GetActionIconGlyph(a_ui32SetHash, a_ui32Action, a_ui32Variant) : k_cNoGlyph;
}

// Reads what a tag is made of.
class TagReader
{
public:
    explicit TagReader(std::u16string_view a_sText) : m_sText(a_sText) {}

    bool Skip(char16_t a_c)
    {
        if (m_Read == m_sText.size() || m_sText[m_Read] != a_c)
            return false;
        ++m_Read;
        return true;
    }
    bool Read(u32& a_rui32Number)
    {
        const std::size_t begin = m_Read;
        for (a_rui32Number = 0; m_Read < m_sText.size() && m_sText[m_Read] >= u'0' && m_sText[m_Read] <= u'9'; ++m_Read)
            a_rui32Number = a_rui32Number * 10 + (m_sText[m_Read] - u'0');
        return m_Read != begin;
    }
    std::size_t GetLength() const { return m_Read; }

private:
    std::u16string_view m_sText;
    std::size_t m_Read = 0;
};
} // namespace

void CTextPart2d::SetShown(std::u16string_view a_sText)
{
    m_sShown.clear();
    if (a_sText.size() <= k_LongestText)
        m_sShown = a_sText;
    else
    {
        AppendText(m_sShown, "-TEXT TOO BIG- max : ");
        AppendNumber(m_sShown, i64(k_LongestText));
        AppendText(m_sShown, ", found : ");
        AppendNumber(m_sShown, i64(a_sText.size()));
    }
    SubstituteValues();
    SubstituteIcons();
    SplitWords();
    Layout();
}

void CTextPart2d::SubstituteValues()
{
    m_aui16Highlights.clear();
    std::size_t end = 0;
    std::size_t begin = m_sShown.find(u'%');
    m_sScratch.clear();
    while (begin != std::u16string::npos)
    {
        const std::size_t close = m_sShown.find(u'%', begin + 1);
        if (close == std::u16string::npos)
            break;
        m_sScratch.append(m_sShown, end, begin - end);
        const std::size_t place = m_sScratch.size();
        AppendValue(m_sScratch, std::u16string_view(m_sShown).substr(begin + 1, close - begin - 1));
        if (m_sScratch.size() != place)
            m_aui16Highlights.push_back(u16(place));
        end = close + 1;
        begin = m_sShown.find(u'%', end);
    }
    m_sScratch.append(m_sShown, end);
    std::swap(m_sShown, m_sScratch);
}

// "#$key#" is the picture of an action's key, and follows what the player uses; "#£_set_group_action_#" stays as it is.
void CTextPart2d::SubstituteIcons()
{
    m_aIcons.clear();
    m_sScratch.clear();
    auto highlight = m_aui16Highlights.begin();
    for (std::size_t i = 0; i < m_sShown.size();)
    {
        if (highlight != m_aui16Highlights.end() && *highlight == i)
            *highlight++ = u16(m_sScratch.size());
        const std::u16string_view sRest = std::u16string_view(m_sShown).substr(i);
        if (const std::size_t length = AppendKeys(sRest))
        {
            i += length;
            continue;
        }
        TagReader tag(sRest);
        u32 set = 0;
        u32 group = 0;
        u32 action = 0;
        const bool bTag = tag.Skip(u'#') && tag.Skip(u'\u00A3') && tag.Skip(u'_') && tag.Read(set) && tag.Skip(u'_') &&
                          tag.Read(group) && tag.Skip(u'_') && tag.Read(action) && tag.Skip(u'_') && tag.Skip(u'#');
        m_sScratch += bTag ? FindGlyph(set, action, 0) : sRest.front();
        i += bTag ? tag.GetLength() : 1;
    }
    std::swap(m_sShown, m_sScratch);
}

// Each reader finds his own keys, unless they look like those of the one before. For two, those in a row stay together.
std::size_t CTextPart2d::AppendKeys(std::u16string_view a_sText)
{
    constexpr std::size_t k_LongestRow = 8;
    std::array<u32, k_LongestRow> aui32Keys;
    std::size_t count = 0;
    std::size_t end = 0;
    for (std::size_t next = 0; count < k_LongestRow && next <= a_sText.size(); next = end + 1)
    {
        TagReader tag(a_sText.substr(next));
        if ((next > 0 && a_sText[end] != u' ') || !tag.Skip(u'#') || !tag.Skip(u'$') || !tag.Read(aui32Keys[count]) ||
            !tag.Skip(u'#'))
            break;
        ++count;
        end = next + tag.GetLength();
    }

    std::array<std::array<char16_t, k_LongestRow>, k_ui32InputPlayerCount> aacRows = {};
    std::size_t rows = 0;
    for (u32 player = 0; player < k_ui32InputPlayerCount && count > 0; ++player)
    {
        std::array<char16_t, k_LongestRow> acKeys = {};
        for (std::size_t i = 0; i < count; ++i)
        {
            acKeys[i] = FindKey(aui32Keys[i], player);
            m_aIcons.push_back({aui32Keys[i], player, acKeys[i]});
        }
        if (acKeys[0] != 0 && (rows == 0 || acKeys != aacRows[rows - 1]))
            aacRows[rows++] = acKeys;
    }
    for (std::size_t row = 0; row < rows; ++row)
    {
        if (row > 0)
            m_sScratch += count > 1 ? u"\\e/ " : u"/";
        for (std::size_t i = 0; i < count; ++i)
            (m_sScratch += i == 0 ? u"" : rows > 1 ? u"\\e" : u" ") += aacRows[row][i];
    }
    return end;
}

bool CTextPart2d::IsFor(u32 a_ui32Player, u32 a_ui32Key) const
{
    const CKQ4GameManager* pGame = CKQ4GameManager::Get();
    if (!pGame || m_ui32Reader < k_ui32InputPlayerCount)
        return a_ui32Player == (pGame ? m_ui32Reader : 0);
    const bool bForAll = m_ui32Reader == k_ui32Everybody || IsForBoth(*pGame);
    return bForAll && a_ui32Key < GameAction::k_RowSize ? a_ui32Player <= u32(pGame->HasSecondPlayer())
                                                        : a_ui32Player == pGame->GetMenuDriver();
}

char16_t CTextPart2d::FindKey(u32 a_ui32Key, u32 a_ui32Player) const
{
    if (!IsFor(a_ui32Player, a_ui32Key))
        return 0;
    const CKInput* pInput = Pages().m_pInput;
    const std::optional<CKInputIconFrame> frame = pInput ? pInput->GetInputIconFrame(a_ui32Key) : std::nullopt;
    if (!frame)
        return k_cNoGlyph;
    const auto* pGame = CastTo<CKCommonGameManager>(Pages().m_pGameManager);
    const u32 action = pGame ? pGame->MapIconAction(*frame, a_ui32Player) : frame->m_ui32Action;
    return FindGlyph(frame->m_ui32SetHash, action, frame->m_ui32Variant);
}

bool CTextPart2d::AreKeysTrue() const
{
    return std::ranges::all_of(m_aIcons, [this](const Icon& a_rIcon)
                               { return FindKey(a_rIcon.m_ui32Key, a_rIcon.m_ui32Player) == a_rIcon.m_cGlyph; });
}

void CTextPart2d::SplitWords()
{
    m_aWords.clear();
    if (m_sShown.empty())
        return;
    std::size_t begin = 0;
    const auto endWord = [&](std::size_t a_End, std::size_t a_Separator) -> Word&
    {
        Word& rWord = m_aWords.emplace_back();
        rWord.m_ui16Begin = u16(begin);
        rWord.m_ui16Length = u16(a_End - begin);
        begin = a_End + a_Separator;
        return rWord;
    };
    for (std::size_t i = 0; i < m_sShown.size(); ++i)
    {
        const char16_t next = i + 1 < m_sShown.size() ? m_sShown[i + 1] : 0;
        if (m_sShown[i] == u' ')
            endWord(i, 1);
        else if (m_sShown[i] == u'\\' && next == u'n')
            endWord(i++, 2).m_bEndsLine = true;
        else if (m_sShown[i] == u'\\' && next == u'e')
            endWord(i++, 2).m_bGlued = true;
    }
    endWord(m_sShown.size(), 0);
}

std::u16string_view CTextPart2d::GetWord(const Word& a_rWord) const
{
    return std::u16string_view(m_sShown).substr(a_rWord.m_ui16Begin, a_rWord.m_ui16Length);
}

CKVector2 CTextPart2d::Measure() const
{
    const gfx::Font* pFont = Pages().m_pManager2d->GetFont(m_i32Font);
    if (!pFont)
        return {};
    const f32 height = GetLineHeight();
    const f32 space = pFont->GetWidth(u" ", height);
    f32 width = space;
    for (const Word& rWord : m_aWords)
        width += pFont->GetWidth(GetWord(rWord), height) + space;
    return {width, height * (1.0f + 2.0f * m_fLineSpacing)};
}

void CTextPart2d::Layout()
{
    m_ui32FirstLine = 0;
    m_fScrollTimer = m_fScrollInterval;
    m_ui32LineCount = 0;
    m_ui32VisibleLines = 0;
    const gfx::Font* pFont = Pages().m_pManager2d ? Pages().m_pManager2d->GetFont(m_i32Font) : nullptr;
    if (!pFont || !(GetLineStep() > 0.0f))
        return;
    const f32 gap = GetLineStep() - GetLineHeight();
    m_ui32VisibleLines = u32(std::clamp((m_vBox.y - gap) / GetLineStep(), 0.0f, 1000.0f) + 0.5f);
    for (std::size_t first = 0; first < m_aWords.size(); ++m_ui32LineCount)
        first = FillLine(*pFont, first, u16(m_ui32LineCount));
    JustifyLines();
}

// Answers the first word of the next line. One that fits on no line is hidden, and takes a line of its own.
std::size_t CTextPart2d::FillLine(const gfx::Font& a_rFont, std::size_t a_First, u16 a_ui16Line)
{
    constexpr f32 k_fTolerance = 0.0001f; // a box that has been fitted to its text holds it
    const f32 space = a_rFont.GetWidth(u" ", GetLineHeight());
    f32 x = space;
    std::size_t next = a_First;
    while (next < m_aWords.size())
    {
        Word& rWord = m_aWords[next];
        const f32 width = a_rFont.GetWidth(GetWord(rWord), GetLineHeight()) + space;
        const f32 end = x + width;
        const f32 glued = GetGluedWidth(a_rFont, next);
        const bool mayBreak = space + width + glued > m_vBox.x; // it would on every line
        rWord.m_ui16Line = a_ui16Line;
        rWord.m_bHidden = end + (mayBreak ? 0.0f : glued) > m_vBox.x + k_fTolerance;
        if (rWord.m_bHidden)
            break;
        rWord.m_vPosition = {x, -f32(a_ui16Line + 1) * GetLineStep()};
        x = end;
        ++next;
        if (rWord.m_bEndsLine)
            break;
    }
    JustifyLine(a_First, next, m_vBox.x - x);
    return std::max(next, a_First + 1);
}

f32 CTextPart2d::GetGluedWidth(const gfx::Font& a_rFont, std::size_t a_Word) const
{
    f32 width = 0.0f;
    for (std::size_t i = a_Word; m_aWords[i].m_bGlued && i + 1 < m_aWords.size(); ++i)
        width += a_rFont.GetWidth(GetWord(m_aWords[i + 1]), GetLineHeight()) + a_rFont.GetWidth(u" ", GetLineHeight());
    return width;
}

void CTextPart2d::JustifyLine(std::size_t a_First, std::size_t a_End, f32 a_fFree)
{
    for (std::size_t i = a_First; i < a_End; ++i)
        if (m_eHJustify == k_JustifyCentre)
            m_aWords[i].m_vPosition.x += a_fFree * 0.5f;
        else if (m_eHJustify == k_JustifyRight)
            m_aWords[i].m_vPosition.x += a_fFree;
        else if (m_eHJustify == k_JustifyBoth && a_End - a_First > 1)
            m_aWords[i].m_vPosition.x += a_fFree * f32(i - a_First) / f32(a_End - a_First - 1);
}

// What is higher than its box begins at the top, and scrolls.
void CTextPart2d::JustifyLines()
{
    const f32 gap = GetLineStep() - GetLineHeight();
    const f32 free = std::max(m_vBox.y - gap - f32(m_ui32LineCount) * GetLineStep(), 0.0f);
    for (Word& rWord : m_aWords)
        if (m_eVJustify == k_JustifyMiddle)
            rWord.m_vPosition.y -= free * 0.5f;
        else if (m_eVJustify == k_JustifyBottom)
            rWord.m_vPosition.y -= free;
        else if (m_eVJustify == k_JustifySpread && m_ui32LineCount > 1)
            rWord.m_vPosition.y -= free * rWord.m_ui16Line / f32(m_ui32LineCount - 1);
}
