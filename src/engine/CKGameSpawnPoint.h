#pragma once

// A place where a level can be entered.

#include "core/CKMath.h"
#include "engine/CKGameDataItemBase.h"
#include "engine/CKLevel.h"
#include "events/CKEventList.h"
#include "world/CKBeaconRef.h"

class CKGameLevel;
class CKGameStructureBase;
class CKLocText;

class CKGameSpawnPoint : public CKClass<CKGameSpawnPoint, CKGameDataItemBase, 12, 198>
{
public:
    enum Message : u16
    {
        k_MakeCurrent = 0x202,
        k_GoThere = 0x203,
        k_MakeCurrentAndSave = 0x204,
    };
    enum PlaceFlag : u32 // in m_ui32Flags
    {
        k_KeepsProgress = 1 << 2, // of the level that one leaves for it, as a save would
        k_SavesQuietly = 1 << 3,  // over the player's own game without a question
    };
    static constexpr u32 k_ui32IsCurrent = 3; // a condition for scripts

    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;

    CKGameLevel* GetLevel() const;
    CKVector3 GetPosition() const; // the beacon's; zero without one
    bool HasBeacon() const { return !m_Beacon.IsNone(); }
    // The heroes arrive: its effect and its events. True when its sector is loaded.
    virtual bool Trigger();

    i32 m_i32Sector = CKLevel::k_i32NoSector;
    CKLocText* m_pTitle = nullptr; // what the player calls it
    // While the level is loaded:
    CKBeaconRef m_Beacon;
    CKBaseObject* m_pFxData = nullptr; // the level's own glow, usually
    CKEventList m_Events;

protected:
    void TransferData(CKBodyIo& a_rIo) override;
    void TransferLevelData(CKBodyIo& a_rIo) override;
    void ReleaseLevelData() override;
    virtual void PlayArrival() {} // its effect

private:
    CKGameStructureBase* GetStructure() const;
    bool IsCurrent() const;
};
