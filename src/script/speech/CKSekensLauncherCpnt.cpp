#include "script/speech/CKSekensLauncherCpnt.h"

#include "core/CKClass.h"
#include "core/CKUtils.h"
#include "script/speech/CKSekens.h"
#include "script/speech/CKSrvSekensor.h"

static const CKClassDescriptor<CKSekensLauncherCpnt> s_Descriptor;

void CKSekensLauncherCpnt::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Counted<u32>(m_apSekens);
}

CKSekens* CKSekensLauncherCpnt::GetSekens(u32 a_ui32Index) const
{
    return GetListItem(m_apSekens, a_ui32Index);
}

bool CKSekensLauncherCpnt::PlaySekens(u32 a_ui32Index)
{
    CKSekens* pSekens = GetSekens(a_ui32Index);
    Pages().m_pSrvSekensor->RequestPlay(pSekens);
    return !pSekens || !pSekens->IsIdle();
}

void CKSekensLauncherCpnt::StopSekens(u32 a_ui32Index, bool a_bNow)
{
    CKSrvSekensor& rService = *Pages().m_pSrvSekensor;
    if (a_bNow)
        rService.Stop(GetSekens(a_ui32Index));
    else
        rService.StopAtEndOfLine(GetSekens(a_ui32Index));
}

bool CKSekensLauncherCpnt::IsSekensIdle(u32 a_ui32Index) const
{
    return !IsSekensActive(a_ui32Index);
}

bool CKSekensLauncherCpnt::IsSekensActive(u32 a_ui32Index) const
{
    const CKSekens* pSekens = GetSekens(a_ui32Index);
    return pSekens && !pSekens->IsIdle();
}

bool CKSekensLauncherCpnt::IsSekensCurrent(u32 a_ui32Index) const
{
    const CKSekens* pSekens = GetSekens(a_ui32Index);
    return pSekens && pSekens->IsCurrent();
}

bool CKSekensLauncherCpnt::IsSekensDone(u32 a_ui32Index) const
{
    const CKSekens* pSekens = GetSekens(a_ui32Index);
    return !pSekens || pSekens->IsDone();
}

i32 CKSekensLauncherCpnt::GetCurrentLine(u32 a_ui32Index) const
{
    return IsSekensCurrent(a_ui32Index) ? GetSekens(a_ui32Index)->GetCurrentLine() : CKSekens::k_i32None;
}
