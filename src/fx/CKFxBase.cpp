#include "fx/CKFxBase.h"

void CKFxBase::Release(const CKBaseObject* a_pOwner)
{
    if (!IsReservedBy(a_pOwner))
        return;
    SetFxFlags(k_Reserved, false);
    m_pOwner = nullptr;
    if (!IsIdle())
        OnReleased();
}

void CKFxBase::ReleaseAndStop(const CKBaseObject* a_pOwner)
{
    if (!IsReservedBy(a_pOwner))
        return;
    SetFxFlags(k_Reserved, false);
    Stop();
    m_pOwner = nullptr;
}

void CKFxBase::Reserve(CKFxDataBase* a_pFxData, CKBaseObject* a_pOwner)
{
    SetFxFlags(k_Reserved, true);
    m_pFxData = a_pFxData;
    m_pOwner = a_pOwner;
    Prepare();
}

void CKFxBase::Reset()
{
    m_ui8FxFlags = k_Idle;
    m_pOwner = nullptr;
}

void CKFxBase::AttachData(CKFxDataBase* a_pFxData, CKBaseObject* a_pOwner)
{
    m_pFxData = a_pFxData;
    m_pOwner = a_pOwner;
}
