#pragma once

// Something to do in a level, and what it changes there once it is done.

#include "engine/CKGameDataBase.h"

#include <vector>

class CKGameLevel;
class CKTriggerSynchro;

class CKGameModule : public CKClass<CKGameModule, CKGameDataBase, 12, 205>
{
public:
    // A state record for an object of the level: one value before, one once it is done.
    struct Change
    {
        void TransferBody(CKBodyIo& a_rIo);

        CKBaseObject* m_pObject = nullptr;
        u32 m_ui32Kind = 0;
        u32 m_ui32FirstValue = 0;
        u32 m_ui32SecondValue = 0;
    };
    enum Message : u16
    {
        k_SetDone = 0x200,
    };
    static constexpr u32 k_ui32IsDone = 2; // a condition for scripts

    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;
    void AfterLoad(CKLoadContext a_eContext) override;

    bool IsActive() const override;
    void ApplyData() override;
    virtual void ApplyFirstValues() { ApplyValues(&Change::m_ui32FirstValue); }
    virtual void ApplySecondValues() { ApplyValues(&Change::m_ui32SecondValue); }
    // The level's scripts for before and after follow.
    void UpdateTriggerDomains();
    void SetTriggerSynchro(CKTriggerSynchro* a_pTriggerSynchro) { m_pTriggerSynchro = a_pTriggerSynchro; }

    bool IsTarget() const { return IsResident() && m_bCounted; }

    CKGameLevel* m_pOwner = nullptr;
    bool m_bCounted = false; // for the player's progress
    std::vector<Change> m_aChanges;

protected:
    void TransferData(CKBodyIo& a_rIo) override;
    void TransferLevelData(CKBodyIo& a_rIo) override;
    void ResetData() override;
    void ReleaseLevelData() override;

private:
    void ApplyValues(u32 Change::*a_pValue) const;

    CKTriggerSynchro* m_pTriggerSynchro = nullptr; // while the level is loaded
};
