#pragma once

// Base of every group: a list of game objects, a list of child groups, and the bundle that updates the members.
// A group owns neither.

#include "engine/CKHkBase.h"
#include "engine/CKSiblings.h"

class CKBundle;

class CKGrpBase : public CKClass<CKGrpBase, CKSectorObjectBase, 4, 0>
{
public:
    enum GroupFlag : u32
    {
        k_Closed = 1 << 3,        // takes no new members
        k_MembersLocked = 1 << 4, // lets no member go
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    void CheckLinks() override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void RegisterForSave(CKLoadContext a_eSave) override; // hands the save on to child groups and members
    void Unload() override;                               // forgets child groups and members
    void OnHold() override;
    void OnRelease() override;

    CKSiblings<CKHkBase> GetMemberList() const { return CKSiblings<CKHkBase>(m_pFirstMember); }
    CKSiblings<CKGrpBase> GetChildGroups() const { return CKSiblings<CKGrpBase>(m_pFirstChildGroup); }

    // Class of the groups that this one hangs under; -1 for the root.
    virtual i32 GetParentClassId() const { return 1; }
    // Members stand still together with such a group.
    virtual bool HoldsMembers() const { return false; }
    // A top group decides alone what it accepts; any other also asks the groups above it, up to a top group.
    virtual bool IsTopGroup() const { return false; }
    virtual bool AcceptMember(const CKSectorObjectBase* a_pObject) const;
    virtual bool CanAddMember(const CKSectorObjectBase* a_pObject) const { return true; }
    bool AcceptsInHierarchy(const CKSectorObjectBase* a_pObject) const;

    // The core manager moves objects between groups and calls these. The newest member stands first.
    virtual void AddMember(CKHkBase* a_pMember);
    virtual void RemoveMember(CKHkBase* a_pMember);
    virtual void OnMemberAdded(CKHkBase* a_pMember) {}
    virtual void OnMemberRemoved(CKHkBase* a_pMember) {}
    virtual void AttachObject(CKBaseObject* a_pObject) {}
    virtual void DetachObject(CKBaseObject* a_pObject) {}

    // For levels that are made by code: files hold the finished links. The group becomes the last child.
    void AddChildGroup(CKGrpBase* a_pGroup);

    // Only the group's own lists change: for those that come and go with a sector. Whoever is linked stands first.
    void LinkMember(CKHkBase* a_pMember);
    void UnlinkMember(CKHkBase* a_pMember);
    void LinkChildGroup(CKGrpBase* a_pGroup); // if it names this one as its parent
    void UnlinkChildGroup(CKGrpBase* a_pGroup);

    CKGrpBase* m_pFirstChildGroup = nullptr;
    CKGrpBase* m_pParentGroup = nullptr;
    CKBaseObject* m_pReservedLink = nullptr; // stored in level files, used by nobody
    CKBundle* m_pBundle = nullptr;
    CKHkBase* m_pFirstMember = nullptr;

private:
    void DropForeignChildren();
};

// What all groups that exist derive from.
class CKGrpTreeBase : public CKClass<CKGrpTreeBase, CKGrpBase, k_ui32AbstractCategory, 5>
{
};
