#include "events/CKCombiner.h"

#include "core/CKClass.h"
#include "core/CKLastFirst.h"
#include "events/CKScriptTree.h"

static const CKClassDescriptor<CKCombiner> s_Descriptor;

void CKCombiner::Unload()
{
    ReleaseChildren(m_apChildren);
}

void CKCombiner::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    if (a_rIo.IsReading())
        ReleaseChildren(m_apChildren);
    TransferLastFirst<u32>(a_rIo, m_apChildren);
    if (a_rIo.IsReading())
        ClaimChildren<CKConditionBase>(*this, m_apChildren);
}

void CKCombiner::CheckLinks()
{
    CutDeepChildren<CKConditionBase>(*this, m_apChildren);
}

bool CKCombiner::Evaluate() const
{
    switch (GetOperator())
    {
    case k_NotAll:
        return Count(false, 1) != 0;
    case k_Any:
        return Count(true, 1) != 0;
    case k_None:
        return Count(true, 1) == 0;
    case k_ExactlyOne:
        return Count(true, 2) == 1;
    case k_NotExactlyOne:
        return Count(true, 2) != 1;
    case k_All:
    default:
        return Count(false, 1) == 0;
    }
}

u32 CKCombiner::Count(bool a_bTrue, u32 a_ui32Enough) const
{
    u32 ui32Count = 0;
    for (const CKConditionBase* pChild : m_apChildren)
        if (pChild->Evaluate() == a_bTrue && ++ui32Count == a_ui32Enough)
            break;
    return ui32Count;
}

void CKCombiner::ConsumeEvents()
{
    for (CKConditionBase* pChild : m_apChildren)
        pChild->ConsumeEvents();
}

void CKCombiner::OnActivate()
{
    for (CKConditionBase* pChild : m_apChildren)
        pChild->OnActivate();
}
