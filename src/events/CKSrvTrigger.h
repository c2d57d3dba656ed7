#pragma once

// Once per frame, asks the triggers that have been woken whether their conditions hold.

#include "core/CKBaseObject.h"
#include "events/CKTriggerPool.h"

#include <vector>

class CKComparedData;
class CKTriggerDomain;

class CKSrvTrigger : public CKClass<CKSrvTrigger, CKSrvBase, 1, 18>
{
public:
    CKSrvTrigger();
    ~CKSrvTrigger() override;

    void TransferBody(CKBodyIo& a_rIo) override;
    void Unload() override;

    void OnLevelStart() override;
    void OnLevelRestart() override;
    void OnLevelStop() override;
    void Update(const CKTimer& a_rTimer) override;

    // The event is forgotten again after the next pass over the triggers.
    void QueueEvent(CKComparedData* a_pEvent) { m_apQueue.push_back(a_pEvent); }

    CKTriggerDomain* m_pRootDomain = nullptr;
    CKTriggerPool m_Pool;
    // Counted while a level is collected for writing, and stored in it.
    u32 m_ui32CollectedActions = 0;
    u32 m_ui32CollectedEvents = 0;

private:
    std::vector<CKComparedData*> m_apQueue;
};
