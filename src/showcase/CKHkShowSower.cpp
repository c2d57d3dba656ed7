#include "showcase/CKHkShowSower.h"

#include "core/CKClass.h"
#include "core/CKYellowPages.h"
#include "levelobjects/CKBonusData.h"
#include "levelobjects/CKSrvBonusBase.h"

static const CKClassDescriptor<CKHkShowSower> s_Descriptor;

void CKHkShowSower::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pBonuses, m_vFrom, m_vDirection);
}

void CKHkShowSower::Begin()
{
    if (m_pBonuses && Pages().m_pSrvBonusBase)
        Pages().m_pSrvBonusBase->SpawnBonusesAt(*m_pBonuses, m_vFrom, m_vDirection);
}
