#include "engine/CKLocText.h"

#include "core/CKClass.h"
#include "core/CKText.h"
#include "script/speech/CKSrvSekensor.h"

static const CKClassDescriptor<CKLocText> s_LocText;
static const CKClassDescriptor<CKStdText> s_StdText;
static const CKClassDescriptor<CKTrcText> s_TrcText;
static const CKClassDescriptor<CKLocSpeaker> s_LocSpeaker;

void CKLocText::CopyText(std::span<char16_t> a_aTo) const
{
    WStrCopy(a_aTo, GetText());
}

void CKStdText::TransferData(CKBodyIo& a_rIo)
{
    Super::TransferData(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Game))
        a_rIo.Fields(m_pSpeaker);
}

bool CKLocSpeaker::IsSpeaking() const
{
    const CKSrvSekensor* pSpeech = Pages().m_pSrvSekensor;
    const CKStdText* pLine = pSpeech ? CastTo<CKStdText>(pSpeech->GetCurrentLineText()) : nullptr;
    return pLine && pLine->m_pSpeaker == this;
}
