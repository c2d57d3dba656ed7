#pragma once

// All pools of bonuses that a level has, below this group.

#include "core/CKMath.h"
#include "engine/CKGrpBase.h"

class CKGrpBonusPool;
class CKHkBasicBonus;

class CKGrpBonus : public CKClass<CKGrpBonus, CKGrpTreeBase, 4, 92>
{
public:
    enum Message : u16 // uncollected bonuses stop growing old, and go on
    {
        k_MsgFreeze = 0xE00,
        k_MsgUnfreeze = 0xE01,
    };

    CKGrpBonus();
    bool AcceptMember(const CKSectorObjectBase* a_pObject) const override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    void OnLevelStart() override;
    void OnLevelRestart() override;
    void OnLevelStop() override;
    void Update(const CKTimer& a_rTimer) override;

    CKHkBasicBonus* TakeBonus(u32 a_ui32Kind, const CKVector3& a_vPlace, bool a_bPlaySound) const; // null: none is left
    bool HasFreeBonus(u32 a_ui32Kind) const;

private:
    template <class Function>
    void ForPools(Function a_Function) const;
    CKGrpBonusPool* FindPool(u32 a_ui32Kind) const; // that isn't disabled
};
