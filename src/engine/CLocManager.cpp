#include "engine/CLocManager.h"

#include "core/CKClass.h"
#include "core/CKText.h"
#include "engine/CKLocText.h"
#include "platform/Process.h"
#include "render/CManager2dBase.h"

#include <algorithm>
#include <string_view>
#include <utility>

static const CKClassDescriptor<CLocManager> s_Descriptor;

namespace
{
constexpr i32 k_i32English = 1;
constexpr std::pair<const char*, i32> k_aLanguageCodes[] = {{"fr", 0}, {"en", 1}, {"de", 2}, {"es", 3}, {"ja", 4},
                                                            {"it", 5}, {"pt", 6}, {"nl", 7}, {"th", 8}};
constexpr std::u16string_view k_sDefaultText = u"-NO TRC DEFINED-";

i32 GetSystemLanguageCode()
{
    const std::string sLanguage = platform::GetSystemLanguage();
    const auto* pCode = std::ranges::find(k_aLanguageCodes, sLanguage, &std::pair<const char*, i32>::first);
    return pCode != std::end(k_aLanguageCodes) ? pCode->second : k_i32English;
}

// In files the terminator counts, and 0 is no text.
u32 GetLengthInFile(std::u16string_view a_sText)
{
    return a_sText.empty() ? 0 : static_cast<u32>(a_sText.size() + 1);
}

// False: there is no text.
bool TransferText(CKBodyIo& a_rIo, std::u16string& a_rsText)
{
    u32 ui32Length = GetLengthInFile(a_rsText);
    a_rIo.Fields(ui32Length);
    if (a_rIo.IsReading())
    {
        a_rIo.Elements(a_rsText, ui32Length);
        a_rsText.resize(WStrLen(a_rsText.c_str()));
    }
    else
        a_rIo.Raw(a_rsText.data(), ui32Length * sizeof(char16_t));
    return ui32Length != 0;
}
} // namespace

CLocManager::CLocManager() : m_i32SystemLanguage(GetSystemLanguageCode()) {}

void CLocManager::ReleaseLinks()
{
    OnLanguageUnloading();
    m_Texts.clear();
    m_TextMap.clear();
    m_NamedValues.clear();
}

void CLocManager::OnLanguageUnloading()
{
    for (CKLocText* pText : m_Texts)
        if (pText)
            pText->m_sText.clear();
    for (const auto& [ui32Id, pText] : m_TextMap)
        if (pText)
            pText->m_sText.clear();
    m_DefaultText.m_sText.clear();
}

void CLocManager::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Game))
        TransferLists(a_rIo);
    else if (a_rIo.IsIn(CKLoadContext::GlobalTexts))
        TransferLanguage(a_rIo);
}

void CLocManager::TransferLists(CKBodyIo& a_rIo)
{
    a_rIo.CountedRecords<u32>(m_NamedValues, [](CKBodyIo& a_rIo, NamedValue& a_rValue)
                              { a_rIo.Fields(a_rValue.m_i32Value, a_rValue.m_ui32NameHash); });
    a_rIo.Counted<u32>(m_Texts);
    std::vector<std::pair<u32, CKLocText*>> aTextIds(m_TextMap.begin(), m_TextMap.end());
    a_rIo.CountedRecords<u32>(aTextIds, [](CKBodyIo& a_rIo, std::pair<u32, CKLocText*>& a_rText)
                              { a_rIo.Fields(a_rText.first, a_rText.second); });
    for (const auto& [ui32Id, pText] : aTextIds)
        m_TextMap[ui32Id] = pText;
}

void CLocManager::TransferLanguage(CKBodyIo& a_rIo)
{
    a_rIo.Counted<u16>(m_ai32LanguageCodes);
    m_i32AudioLanguage.resize(m_ai32LanguageCodes.size(), -1);
    a_rIo.Elements(m_i32AudioLanguage, m_ai32LanguageCodes.size());

    std::u16string sText;
    u32 ui32Characters = 0;
    for (const CKLocText* pText : m_Texts)
        ui32Characters += pText ? GetLengthInFile(pText->m_sText) : 0;
    a_rIo.Fields(ui32Characters);
    for (CKLocText* pText : m_Texts)
        TransferText(a_rIo, pText ? pText->m_sText : sText);

    if (a_rIo.IsReading())
        m_DefaultText.m_sText = k_sDefaultText;
    TransferProgramTexts(a_rIo);
}

// A text that the language lacks is the default text.
void CLocManager::TransferProgramTexts(CKBodyIo& a_rIo)
{
    const auto isOwn = [](const CKLocText* a_pText) { return a_pText && a_pText->m_sText != k_sDefaultText; };
    u32 ui32Characters = 0;
    for (const auto& [ui32Id, pText] : m_TextMap)
        ui32Characters += isOwn(pText) ? GetLengthInFile(pText->m_sText) : 0;
    a_rIo.Fields(ui32Characters);
    for (const auto& [ui32Key, pKeyText] : m_TextMap) // a file has as many, in any order
    {
        u32 ui32Id = ui32Key;
        std::u16string sText = isOwn(pKeyText) ? pKeyText->m_sText : u"";
        a_rIo.Fields(ui32Id);
        const bool bOwn = TransferText(a_rIo, sText);
        const auto text = m_TextMap.find(ui32Id);
        if (a_rIo.IsReading() && text != m_TextMap.end() && text->second)
            text->second->m_sText = bOwn ? sText : k_sDefaultText;
    }
}

const CKLocText* CLocManager::GetText(u32 a_ui32Id) const
{
    const auto text = m_TextMap.find(a_ui32Id);
    return text != m_TextMap.end() && text->second ? text->second : &m_DefaultText;
}

i32 CLocManager::FindValue(const char* a_szName) const
{
    if (!a_szName)
        return -1;
    const auto value = std::ranges::find(m_NamedValues, HashName(a_szName), &NamedValue::m_ui32NameHash);
    return value != m_NamedValues.end() ? static_cast<i32>(value - m_NamedValues.begin()) : -1;
}

i32 CLocManager::GetValue(i32 a_i32Index) const
{
    return HasValue(a_i32Index) ? m_NamedValues[static_cast<u32>(a_i32Index)].m_i32Value : 0;
}

bool CLocManager::SetValue(i32 a_i32Index, i32 a_i32Value)
{
    if (!HasValue(a_i32Index))
        return false;
    i32& ri32Value = m_NamedValues[static_cast<u32>(a_i32Index)].m_i32Value;
    if (std::exchange(ri32Value, a_i32Value) != a_i32Value && CManager2dBase::Get())
        CManager2dBase::Get()->OnTextsChanged();
    return true;
}

u16 CLocManager::GetDefaultLanguage() const
{
    for (const i32 i32Code : {m_i32SystemLanguage, k_i32English})
        for (std::size_t i = m_ai32LanguageCodes.size(); i-- > 0;)
            if (m_ai32LanguageCodes[i] == i32Code)
                return static_cast<u16>(i);
    return 0;
}

u16 CLocManager::MapAudioLanguage(u16 a_ui16Language) const
{
    const i32 i32Mapped = a_ui16Language < m_i32AudioLanguage.size() ? m_i32AudioLanguage[a_ui16Language] : -1;
    return i32Mapped >= 0 && i32Mapped < GetLanguageCount() ? static_cast<u16>(i32Mapped) : a_ui16Language;
}
