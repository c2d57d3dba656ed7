#pragma once

// What the bird cages of one place share: the record that remembers them, and the way that their birds take.

#include "core/CKMath.h"
#include "engine/CKHkBase.h"
#include "events/CKEventList.h"

class CKFlaggedPath;
class CKPathStepCpnt;
class CKQ4GameBirdCluster;
class CKQ4GameBirdZone;

class CKHkQ4BirdZone : public CKClass<CKHkQ4BirdZone, CKHkBase, 2, 119>
{
public:
    enum ZoneFlag : u32
    {
        k_Refills = 1 << 3,    // whenever its sector comes: it has no record
        k_SecondLook = 1 << 4, // of its cages
        k_AllFree = 1 << 5,
    };
    enum Condition : u32 // for scripts
    {
        k_IsAllFree = 2,
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;

    bool Refills() const { return m_ui32Flags & k_Refills; }
    u32 GetLook() const { return m_ui32Flags & k_SecondLook ? 1 : 0; }
    bool IsAllFree() const { return m_ui32Flags & k_AllFree; }
    void SetAllFree(bool a_bFree) { m_ui32Flags = a_bFree ? m_ui32Flags | k_AllFree : m_ui32Flags & ~k_AllFree; }
    CKQ4GameBirdZone* FindRecord() const; // null for one that refills
    bool IsInHintBox(const CKVector3& a_vPoint) const;

    CKVector3 m_vBoxCentre; // where somebody hears of the cages
    CKVector3 m_vBoxHalfSize;
    CKUniqueId m_RecordUid;
    CKQ4GameBirdCluster* m_pCluster = nullptr; // null: they count for none
    CKFlaggedPath* m_pMainPath = nullptr;
    CKPathStepCpnt* m_pPathSteps = nullptr; // where birds on the main path change their speed
    CKEventList m_Events;                   // the last bird is free
};
