#pragma once

// Keeps one object of every service class for the whole run. Each level names those that it uses, and their order:
// frames and phases reach only these, the active ones.

#include "core/CKBaseObject.h"

#include <vector>

class CKServiceManager : public CKClass<CKServiceManager, CKManagerBase, 0, 1>
{
public:
    i32 Init(CKAppConfig& a_rConfig) override;
    void Shutdown() override;

    // Active or not; null for an unknown class.
    CKSrvBase* FindService(u32 a_ui32ClassId) const;
    const std::vector<CKSrvBase*>& GetServices() const { return m_aServices; }

    void TransferBody(CKBodyIo& a_rIo) override;
    void RegisterForSave(CKLoadContext a_eSave) override;

    void Notify(u32 a_ui32Kind) override;
    void OnLevelStart() override;
    void OnLevelRestart() override;
    void OnRestartBegin() override;
    void PrepareEvent() override;
    void OnStopBegin() override;
    void OnLevelStop() override;
    void Freeze() override;
    void Unfreeze() override;
    void Update(const CKTimer& a_rTimer) override;
    void OnSectorLoadedEarly(u32 a_ui32Sector) override;
    void OnSectorLoaded(u32 a_ui32Sector) override;
    void OnSectorUnloaded(u32 a_ui32Sector) override;
    void OnSectorUnloadedLate(u32 a_ui32Sector) override;
    void OnFirstFrame() override;

    std::vector<CKSrvBase*> m_aActive; // what a level file stores

private:
    std::vector<CKSrvBase*> m_aServices; // by class id
};
