#include "events/CKComparator.h"

#include "core/CKClass.h"
#include "events/CKComparedData.h"

static const CKClassDescriptor<CKComparator> s_Descriptor;

namespace
{
template <class T>
bool Compare(CKComparator::Operator a_eOperator, T a_First, T a_Second)
{
    switch (a_eOperator)
    {
    case CKComparator::k_LessOrEqual:
        return a_First <= a_Second;
    case CKComparator::k_Less:
        return a_First < a_Second;
    case CKComparator::k_GreaterOrEqual:
        return a_First >= a_Second;
    case CKComparator::k_Greater:
        return a_First > a_Second;
    case CKComparator::k_Equal:
        return a_First == a_Second;
    case CKComparator::k_NotEqual:
        return a_First != a_Second;
    default:
        return false;
    }
}
} // namespace

void CKComparator::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_apOperands);
}

bool CKComparator::Evaluate() const
{
    const auto [pFirst, pSecond] = m_apOperands;
    if (!pFirst || !pSecond)
        return false;
    const Operator eOperator = GetOperator();
    if (pFirst->GetType() == CKScriptValue::k_Int)
        return Compare(eOperator, pFirst->GetInt(), pSecond->GetInt());
    if (pFirst->GetType() == CKScriptValue::k_Float)
        return Compare(eOperator, pFirst->GetFloat(), pSecond->GetFloat());

    const bool bEqual = pFirst->GetType() == CKScriptValue::k_Bool
                            ? pFirst->GetBool() == pSecond->GetBool()
                            : pFirst->m_Constant.m_pObject == pSecond->m_Constant.m_pObject;
    return eOperator == k_Equal ? bEqual : eOperator == k_NotEqual && !bEqual;
}

void CKComparator::ConsumeEvents()
{
    for (CKComparedData* pOperand : m_apOperands)
        if (pOperand)
            pOperand->m_bFired = false;
}

void CKComparator::OnActivate()
{
    for (CKComparedData* pOperand : m_apOperands)
        if (pOperand && !pOperand->m_bStaysFired)
            pOperand->m_bFired = false;
}
