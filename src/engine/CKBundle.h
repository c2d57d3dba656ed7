#pragma once

// Updates a group and its members: the group first, then the members that are switched on, higher priorities first.
// Members may be added, removed and switched while the bundle goes through them.

#include "engine/CKSectorObjectBase.h"

class CKGrpBase;

class CKBundle : public CKClass<CKBundle, CKUpdatableBase, 12, 3>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void RegisterForSave(CKLoadContext a_eSave) override;
    void Unload() override; // forgets the members

    void SetOwner(CKGrpBase* a_pGroup);
    // Among equal priorities the newest comes first. A dead member goes to the second list.
    void AddMember(CKSectorObjectBase* a_pObject);
    void RemoveMember(CKSectorObjectBase* a_pObject);
    // Moves a game object to the list of those that are switched on or off; the caller then changes its flag.
    void MoveMember(CKSectorObjectBase* a_pObject, bool a_bActive);

    // Birth and death of the group and all members that are switched on.
    void ActivateMembers();
    void DeactivateMembers();

    // Each phase reaches the group, then every member once, whether switched on or off.
    void Notify(u32 a_ui32Kind) override;
    void OnLevelStart() override;
    void OnLevelRestart() override;
    void OnRestartBegin() override;
    void PrepareEvent() override;
    void OnLevelStop() override;
    void Freeze() override;
    void Unfreeze() override;
    void OnSectorLoaded(u32 a_ui32Sector) override;
    void OnSectorUnloaded(u32 a_ui32Sector) override;
    void Update(const CKTimer& a_rTimer) override;

    CKGrpBase* m_pOwner = nullptr;
    CKSectorObjectBase* m_pActiveHead = nullptr;   // linked through m_pNextUpdate
    CKSectorObjectBase* m_pInactiveHead = nullptr; // last switched off first

private:
    struct Broadcast;
    struct UpdatePass;

    template <class Function>
    void ForEach(Function a_Function);
    void InsertActive(CKSectorObjectBase* a_pObject);
    void InsertInactive(CKSectorObjectBase* a_pObject);
    void Unlink(CKSectorObjectBase*& a_rpHead, CKSectorObjectBase* a_pObject);
    void Unlink(CKSectorObjectBase* a_pObject);

    Broadcast* m_pBroadcast = nullptr; // those under way, innermost first
    UpdatePass* m_pUpdatePass = nullptr;
};
