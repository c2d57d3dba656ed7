#include "enemies/CKPathStepCpnt.h"

#include "core/CKClass.h"

#include <algorithm>

static const CKClassDescriptor<CKPathStepCpnt> s_Descriptor;

void CKPathStepCpnt::TransferBody(CKBodyIo& a_rIo)
{
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Counted<u32>(m_afSteps);
    if (!a_rIo.IsReading())
        return;
    std::erase_if(m_afSteps, [](f32 a_fStep) { return a_fStep != a_fStep; });
    std::ranges::sort(m_afSteps);
}

u32 CKPathStepCpnt::CountStepsInRange(f32 a_fFrom, f32 a_fTo) const
{
    return a_fFrom < a_fTo ? CountStepsBefore(a_fTo) - CountStepsBefore(a_fFrom) : 0;
}

u32 CKPathStepCpnt::CountStepsBefore(f32 a_fDistance) const
{
    return static_cast<u32>(std::ranges::lower_bound(m_afSteps, a_fDistance) - m_afSteps.begin());
}
