#pragma once

// The root of a level's tree of groups. It has no members of its own.

#include "engine/CKGrpBase.h"

class CKGroupRoot : public CKClass<CKGroupRoot, CKGrpTreeBase, 4, 1>
{
public:
    void RegisterForSave(CKLoadContext a_eSave) override;

    i32 GetParentClassId() const override { return -1; }
    bool IsTopGroup() const override { return true; }
    bool CanAddMember(const CKSectorObjectBase*) const override { return false; }
};
