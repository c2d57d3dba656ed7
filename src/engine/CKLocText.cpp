#include "engine/CKLocText.h"

#include "audio/CKSrvSekensorBase.h"
#include "core/CKClass.h"
#include "core/CKText.h"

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
    const CKSrvSekensorBase* pSpeech = CKSrvSekensorBase::Get();
    const CKStdText* pLine = pSpeech ? CastTo<CKStdText>(pSpeech->GetCurrentLineText()) : nullptr;
    return pLine && pLine->m_pSpeaker == this;
}
