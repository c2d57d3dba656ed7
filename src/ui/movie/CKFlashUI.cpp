// What an interface holds, and how it binds to its movie.

#include "ui/movie/CKFlashUI.h"

#include "audio/CKSoundList.h"
#include "core/CKClass.h"
#include "engine/CKSector.h"
#include "ui/movie/CFlashHotSpot.h"
#include "ui/movie/CKFlashAnimation.h"
#include "ui/movie/CKFlashMessage.h"
#include "ui/movie/CKFlashText.h"
#include "ui/movie/MovieIo.h"

#include <algorithm>
#include <strings.h>

static const CKClassDescriptor<CKFlashUI> s_Descriptor;

CKFlashUI::CKFlashUI()
{
    m_ai32ActionMessages.fill(k_i32NoMessage);
}

CKFlashUI::~CKFlashUI() = default;

void CKFlashUI::Unload()
{
    const auto release = [](auto& a_rapElements)
    {
        for (std::size_t i = a_rapElements.size(); i-- > 0;)
            a_rapElements[i]->Reset();
        a_rapElements.clear();
    };
    release(m_apAnimations);
    release(m_apTexts);
    release(m_apMessagesIn);
    release(m_apMessagesOut);
    m_apListeners.clear();
    m_apHotSpots.clear();
    m_apCalled.clear();
    m_pSoundList = nullptr;
    m_pTimeSource = nullptr;
    m_pSector = nullptr;
    m_i32ResetMessage = k_i32NoMessage;
    m_ai32ActionMessages.fill(k_i32NoMessage);
    m_pMovie.reset();
}

void CKFlashUI::TransferBody(CKBodyIo& a_rIo)
{
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Counted<u32>(m_apAnimations);
    a_rIo.Counted<u32>(m_apTexts);
    a_rIo.Counted<u32>(m_apMessagesIn);
    a_rIo.Counted<u32>(m_apMessagesOut);
    a_rIo.Counted<u32>(m_apListeners);
    a_rIo.Fields(m_pSoundList, m_ui32Flags);
    a_rIo.Counted<u32>(m_apHotSpots);
    u32 applyFonts = m_bApplyFonts;
    a_rIo.Fields(m_ai32ActionMessages, m_i32ResetMessage, m_pTimeSource, m_pMovie, applyFonts, m_pSector, m_eHAnchor);
    if (!a_rIo.IsReading())
        return;
    m_bApplyFonts = applyFonts != 0;
    SetFlag(k_Paused, false);
    const auto dropMissing = [](auto&... a_rapElements) { (std::erase(a_rapElements, nullptr), ...); };
    dropMissing(m_apAnimations, m_apTexts, m_apMessagesIn, m_apMessagesOut, m_apListeners, m_apHotSpots);
}

void CKFlashUI::AfterLoad(CKLoadContext a_eContext)
{
    if (a_eContext != CKLoadContext::Level)
        return;
    BindLabels();
    if (m_bApplyFonts)
        ApplyFonts();
    Layout();
    SetFlag(k_StateMask, false);
}

void CKFlashUI::BindLabels()
{
    const auto own = [this](const auto&... a_rapElements)
    {
        const auto take = [this](CKFlashObjectBase* a_pElement) { a_pElement->m_pOwner = this; };
        (std::ranges::for_each(a_rapElements, take), ...);
    };
    own(m_apAnimations, m_apTexts, m_apMessagesIn, m_apMessagesOut);
    if (!m_pMovie)
        return;
    for (CKFlashAnimation* pAnimation : m_apAnimations)
        for (CKFlashAnimation::Entry& rEntry : pAnimation->m_aEntries)
            rEntry.m_pObject = m_pMovie->FindObject(rEntry.m_sName);
    for (CKFlashMessageIn* pMessage : m_apMessagesIn)
        pMessage->m_i32Label = m_pMovie->FindCall(pMessage->m_sName);
    for (CKFlashMessageOut* pMessage : m_apMessagesOut)
        pMessage->m_i32Label = m_pMovie->FindButton(pMessage->m_sName);
    for (CKFlashText* pText : m_apTexts)
        pText->m_apObjects.clear();
    BindTexts(m_pMovie->m_Stage);
    m_pMovie->m_fnCall = [this](i32 a_i32Call) { QueueIncomingMessage(a_i32Call); };
}

void CKFlashUI::BindTexts(gfx::Movie::Object& a_rObject)
{
    if (a_rObject.m_Text)
    {
        const auto text =
            std::ranges::find_if(m_apTexts, [&](const CKFlashText* a_pText)
                                 { return strcasecmp(a_pText->m_sName.c_str(), a_rObject.m_sName.c_str()) == 0; });
        if (text != m_apTexts.end())
            (*text)->m_apObjects.push_back(&a_rObject);
    }
    for (gfx::Movie::Object& rChild : a_rObject.m_aChildren)
        BindTexts(rChild);
}

void CKFlashUI::ApplyFonts()
{
    for (CKFlashText* pText : m_apTexts)
        pText->ApplyFont();
}

void CKFlashUI::RefreshTexts()
{
    for (CKFlashText* pText : m_apTexts)
        pText->Refresh();
}
