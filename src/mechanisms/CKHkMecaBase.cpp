#include "mechanisms/CKHkMecaBase.h"

#include "core/CKGameManagerBase.h"
#include "core/CKStateRecord.h"
#include "core/CKYellowPages.h"
#include "mechanisms/CKGrpMecaBase.h"

namespace
{
CKGrpMecaBase* GetMecaGroup()
{
    return Pages().m_pGameManager ? Pages().m_pGameManager->m_pMecaGroup : nullptr;
}
} // namespace

i32 CKHkMecaBase::ApplyState(const CKStateRecord& a_rState)
{
    constexpr u32 k_ui32Enabled = 1;
    if (a_rState.m_ui32Kind != k_ui32Enabled)
        return 0;
    SetEnabled(a_rState.m_ui32Value == 1);
    return 1;
}

void CKHkMecaBase::Activate()
{
    if (CKGrpMecaBase* pGroup = GetMecaGroup())
        pGroup->AddActiveMeca(this);
}

void CKHkMecaBase::Deactivate()
{
    if (CKGrpMecaBase* pGroup = GetMecaGroup())
        pGroup->RemoveActiveMeca(this);
}
