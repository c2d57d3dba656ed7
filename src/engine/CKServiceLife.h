#pragma once

// Passes phases and frames on to the bundles of the level, and switches game objects on and off.

#include "core/CKBaseObject.h"

class CKBundle;
class CKSectorObjectBase;

class CKServiceLife : public CKClass<CKServiceLife, CKSrvBase, 1, 1>
{
public:
    enum LifeState : i32
    {
        k_Running,
        k_Frozen,
        k_Stopped,
    };

    CKServiceLife();
    ~CKServiceLife() override;

    i32 Init() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void CheckLinks() override;
    void RegisterForSave(CKLoadContext a_eSave) override;
    void Unload() override;

    // Birth or death happen at once while the level runs, otherwise with its next start. The bundle is that of the
    // object's group.
    void SetObjectActive(CKSectorObjectBase* a_pObject, bool a_bActive, CKBundle* a_pBundle);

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

    // For the bundles of sectors, and of levels that are made by code. Higher priorities are updated first, equal ones
    // in the order of their coming.
    void AddBundle(CKBundle* a_pBundle);
    void RemoveBundle(CKBundle* a_pBundle);

    CKBundle* m_pFirstBundle = nullptr; // linked through m_pNextUpdate
    i32 m_i32LifeState = k_Stopped;

private:
    template <class Function>
    void ForEach(Function a_Function);
};
