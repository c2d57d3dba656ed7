#include "levelobjects/CKGrpBonus.h"

#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "engine/CKUpdateOrder.h"
#include "levelobjects/CKGrpBonusPool.h"
#include "levelobjects/CKHkBasicBonus.h"

static const CKClassDescriptor<CKGrpBonus> s_Descriptor;

CKGrpBonus::CKGrpBonus()
{
    m_ui32Priority = k_GroupBonuses;
}

template <class Function>
void CKGrpBonus::ForPools(Function a_Function) const
{
    for (CKGrpBase* pGroup : GetChildGroups())
        if (auto* pPool = CastTo<CKGrpBonusPool>(pGroup))
            a_Function(*pPool);
}

bool CKGrpBonus::AcceptMember(const CKSectorObjectBase* a_pObject) const
{
    return IsA<CKHkBonusBase>(a_pObject) && CanAddMember(a_pObject);
}

i32 CKGrpBonus::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (a_ui16Message != k_MsgFreeze && a_ui16Message != k_MsgUnfreeze)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    ForPools([&](CKGrpBonusPool& a_rPool) { a_rPool.SetFrozen(a_ui16Message == k_MsgFreeze); });
    return k_Handled;
}

void CKGrpBonus::OnLevelStart()
{
    ForPools([](CKGrpBonusPool& a_rPool) { a_rPool.OnPoolLevelStart(); });
}

void CKGrpBonus::OnLevelRestart()
{
    ForPools([](CKGrpBonusPool& a_rPool) { a_rPool.OnPoolLevelRestart(); });
}

void CKGrpBonus::OnLevelStop()
{
    ForPools([](CKGrpBonusPool& a_rPool) { a_rPool.OnPoolLevelStop(); });
}

void CKGrpBonus::Update(const CKTimer& a_rTimer)
{
    ForPools([&](CKGrpBonusPool& a_rPool) { a_rPool.UpdatePool(a_rTimer); });
}

CKGrpBonusPool* CKGrpBonus::FindPool(u32 a_ui32Kind) const
{
    for (CKGrpBase* pGroup : GetChildGroups())
        if (auto* pPool = CastTo<CKGrpBonusPool>(pGroup);
            pPool && pPool->m_ui32Kind == a_ui32Kind && !pPool->IsDisabled())
            return pPool;
    return nullptr;
}

CKHkBasicBonus* CKGrpBonus::TakeBonus(u32 a_ui32Kind, const CKVector3& a_vPlace, bool a_bPlaySound) const
{
    CKGrpBonusPool* pPool = FindPool(a_ui32Kind);
    return pPool ? pPool->TakeBonus(a_vPlace, a_bPlaySound) : nullptr;
}

bool CKGrpBonus::HasFreeBonus(u32 a_ui32Kind) const
{
    const CKGrpBonusPool* pPool = FindPool(a_ui32Kind);
    return pPool && pPool->HasFreeBonus();
}
