#include "script/speech/CKSekensElement.h"

#include "core/CKClass.h"
#include "engine/CKLocText.h"
#include "script/speech/CKSekens.h"

#include <cmath>

static const CKClassDescriptor<CKSekensBlock> s_Block;
static const CKClassDescriptor<CKSekensMarker> s_Marker;

void CKSekensElementBase::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_fTime, m_pSekens);
    if (a_rIo.IsReading() && !std::isfinite(m_fTime))
    {
        a_rIo.MarkDamaged("has no time");
        m_fTime = 0.0f;
    }
    m_bDone = false;
}

void CKSekensBlock::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pText, m_fRemaining, m_bInterruptible, m_bEntry);
}
