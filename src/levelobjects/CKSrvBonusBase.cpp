#include "levelobjects/CKSrvBonusBase.h"

#include "core/CKYellowPages.h"

CKSrvBonusBase::CKSrvBonusBase()
{
    Pages().m_pSrvBonusBase = this;
}

CKSrvBonusBase::~CKSrvBonusBase()
{
    Pages().m_pSrvBonusBase = nullptr;
}
