#include "world/CKPathStepCpnt.h"

#include "core/CKBodyIo.h"
#include "core/CKClass.h"

#include <algorithm>

static const CKClassDescriptor<CKPathStepCpnt> s_Descriptor;

void CKPathStepCpnt::TransferBody(CKBodyIo& a_rIo)
{
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Counted<u32>(m_afSteps);
}

u32 CKPathStepCpnt::CountStepsInRange(f32 a_fFrom, f32 a_fTo) const
{
    return static_cast<u32>(
        std::ranges::count_if(m_afSteps, [=](f32 a_fStep) { return a_fFrom <= a_fStep && a_fStep < a_fTo; }));
}
