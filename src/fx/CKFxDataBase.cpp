#include "fx/CKFxDataBase.h"

#include "core/CKClass.h"
#include "fx/CKSrvFx.h"

void CKFxDataBase::TransferBody(CKBodyIo& a_rIo)
{
    constexpr u32 k_ui32Stamp = 0x02A4CA65;
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Unused<u32>(k_ui32Stamp);
    a_rIo.Fields(m_ui8Variant);
}

CKFxBase* CKFxDataBase::Play()
{
    return Pages().m_pSrvFx->AcquireEffect(this, this);
}

void CKFxDataBase::PlayHeld()
{
    StopHeld();
    m_pHeld = Pages().m_pSrvFx->Take(this, this);
}

void CKFxDataBase::StopHeld()
{
    if (m_pHeld)
        m_pHeld->ReleaseAndStop(this);
    m_pHeld = nullptr;
}
