#pragma once

// How far the game has come: where it goes on, and what is done of all that it lists. Every profile keeps one.

#include "engine/CKGameDataBase.h"

#include <array>
#include <vector>

class CKGameSpawnPoint;
class CKGameStructureBase;

class CKGameState : public CKClass<CKGameState, CKGameDataBase, 12, 203>
{
public:
    enum Flag : u32
    {
        k_SaveSpawnPoint = 1 << 2,
    };
    enum List : u8
    {
        k_Levels,
        k_Modules,
        k_Items,
        k_Sekens,
        k_ListCount // lists of derived classes go on from here, for TransferSavedStates
    };
    struct Entry
    {
        void Reset() { m_ui8State = 0; }

        CKGameDataBase* m_pObject = nullptr;
        u8 m_ui8State = 0; // 1: done
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    void RegisterForSave(CKLoadContext a_eSave) override;
    bool IsActive() const override;

    virtual void CaptureStates(); // from the running game
    virtual void RestoreStates(); // into it
    virtual void ClearStates();
    // Both list the same objects: they are profiles of one game.
    virtual void CopyFrom(const CKGameState& a_rOther);
    u32 CountDoneModules() const; // those that count for the player's progress

    CKGameStructureBase* m_pOwner = nullptr;
    CKGameSpawnPoint* m_pSpawnPoint = nullptr;
    std::array<std::vector<Entry>, k_ListCount> m_aLists;
    CKBaseObject* m_pExtra = nullptr;

protected:
    void TransferData(CKBodyIo& a_rIo) override;
    void TransferLevelData(CKBodyIo& a_rIo) override;
    void ResetData() override;
    void ReleaseLevelData() override;
};
