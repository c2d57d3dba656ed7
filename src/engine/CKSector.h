#pragma once

// A part of a level that is loaded as a whole: its scene, what stands in it, and the ways out.

#include "core/CKBaseObject.h"
#include "core/CKMath.h"
#include "events/CKEventList.h"

#include <vector>

class CKBeaconKluster;
class CKMeshKluster;
class CKSas;
class CKSectorDetector;
class CSGSectorRoot;

class CKSector : public CKClass<CKSector, CKBaseObject, 12, 4>
{
public:
    enum Flag : u16
    {
        k_Current = 1 << 0,      // loaded, in the scene and announced
        k_NotAnnounced = 1 << 1, // since the level has started
        k_NotRestarted = 1 << 2, // nor since it was restarted, but before
    };
    enum Message : u16
    {
        k_MsgRequest = 0x1200,
        k_MsgRequestAndWait = 0x1201,
    };
    static constexpr u32 k_ui32CurrentValue = 5; // asked for by scripts

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;

    bool IsCurrent() const { return m_ui16Flags & k_Current; }
    void SetCurrent(bool a_bCurrent);
    // The sector that is needed at this place; CKLevel::k_i32NoSector where no airlock is.
    i32 FindTriggerSector(const CKVector3& a_vPosition) const;

    void OnLevelStart();
    void OnLevelRestart();
    void OnAnnounced();

    // For the sector's klusters.
    void OnSectorLoadedEarly();
    void OnSectorUnloadedLate();
    void UpdateObjects(const CKTimer& a_rTimer);

    void FireStreamingEvents() const { m_StreamingEvents.Send(this); }
    void FireCurrentEvents() const { m_CurrentEvents.Send(this); }

    u16 m_ui16Index = 0xFFFF;
    u16 m_ui16Flags = k_NotAnnounced;
    CSGSectorRoot* m_pSceneRoot = nullptr;
    std::vector<CKSas*> m_apAirlocks;
    CKBox m_Bounds;
    CKMeshKluster* m_pMeshKlusters = nullptr; // the first of each list
    CKBeaconKluster* m_pBeaconKlusters = nullptr;
    CKEventList m_StreamingEvents; // when it begins to load
    CKEventList m_CurrentEvents;   // when it has become current
    CKSectorDetector* m_pDetectors = nullptr;
    CKBaseObject* m_pLastRef = nullptr;
};
