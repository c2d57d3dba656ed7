#pragma once

// Base of the objects that describe the game's progress, and of its texts. The game file creates most of them, and the
// files of the levels add what belongs to each level.

#include "core/CKBaseObject.h"

#include <string>

class CKGameDataBase : public CKClass<CKGameDataBase, CKBaseObject, 12, 204>
{
public:
    enum Flag : u32
    {
        k_Resident = 1 << 0, // keeps its data when a level goes; the others read them again from each level's file
        k_Done = 1 << 1,
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    void ReleaseLinks() override { ResetData(); }
    void Unload() override;
    const CKUniqueId* GetUid() const override { return &m_Uid; }
    void SetUid(const CKUniqueId& a_rUid) override { m_Uid = a_rUid; }

    bool IsResident() const { return (m_ui32Flags & k_Resident) != 0; }
    virtual bool IsDone() const { return (m_ui32Flags & k_Done) != 0; }
    void SetDone(bool a_bDone) { m_ui32Flags = a_bDone ? m_ui32Flags | k_Done : m_ui32Flags & ~k_Done; }

    virtual bool IsActive() const { return false; } // it belongs to the loaded level
    virtual void ApplyData() {}                     // brings the loaded level up to what has been done

    std::string m_sName; // for the people who make the game
    u32 m_ui32Flags = 0;

protected:
    // The two parts of the body, each class after its base: the object's data, and what the loaded level adds.
    virtual void TransferData(CKBodyIo& a_rIo) {}
    virtual void TransferLevelData(CKBodyIo& a_rIo) {}
    // Give up what these parts brought.
    virtual void ResetData() { m_ui32Flags &= ~k_Resident; }
    virtual void ReleaseLevelData() {}

private:
    CKUniqueId m_Uid;
};
