#pragma once

// Watches a zone of a level for the heroes. The service asks it once a frame, unless its owner does.

#include "core/CKBaseObject.h"
#include "core/CKMath.h"

class CKDetectedMovable;
class CMultiGeometry;

class CKDetectorBase : public CKClass<CKDetectorBase, CKBaseObject, 12, 156>
{
public:
    enum Flag : u32
    {
        k_Entered = 1 << 1, // a crossing: passed in its direction
        k_Inside = 1 << 2,
        k_Exited = 1 << 3, // passed the other way
        k_Results = k_Entered | k_Inside | k_Exited,
        k_Active = 1 << 4,
        k_ActiveAtStart = 1 << 5,
        k_AskedByOwner = 1 << 8,
        k_NeedsAll = 1 << 10, // everybody who is followed must be inside
    };
    enum Result : u32 // of this frame
    {
        k_HasEntered,
        k_IsInside,
        k_HasExited,
        k_ResultCount,
    };
    enum Message : u16
    {
        k_MsgSwitchOn = 0x1100,
        k_MsgSwitchOff = 0x1101,
    };
    static constexpr u32 k_ui32SwitchState = 50000; // for the game's progress: 0 on, 1 off
    static constexpr u32 k_ui32IsActive = 2;        // a condition for scripts

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void Notify(u32 a_ui32Kind) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    i32 ApplyState(const CKStateRecord& a_rState) override;
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;

    // Looks who is there. False: it is switched off, or its sector is away.
    virtual bool Evaluate();
    bool HasResult(u32 a_ui32Result) const { return IsActive() && m_ui32Flags & k_Entered << a_ui32Result; }

    bool IsActive() const { return m_ui32Flags & k_Active; }
    void SetActive(bool a_bActive);
    void ClearResults() { m_ui32Flags &= ~k_Results; }
    void BeginAnew(); // at a restart: whoever is still inside enters again, and else he has left
    bool Contains(const CKVector3& a_vPoint) const; // the shape alone, switched on or not

    u32 m_ui32Flags = k_Active | k_ActiveAtStart;
    CMultiGeometry* m_pShape = nullptr;
    CKDetectedMovable* m_pFollowed = nullptr;
    u32 m_ui32Sector = 0;

private:
    u32 FindCrossings() const;
    bool IsOccupied() const;

    bool m_bWasInside = false; // before the restart
};
