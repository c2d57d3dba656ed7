#pragma once

// What there is to do and to find in one level, and where it can be entered.

#include "engine/CKGameDataBase.h"
#include "engine/CKGameDataList.h"

class CKGameDataItemBase;
class CKGameModule;
class CKGameSpawnPoint;
class CKGameStructureBase;
class CKVideoPlayerBase;

class CKGameLevel : public CKClass<CKGameLevel, CKGameDataBase, 12, 353>
{
public:
    static constexpr i32 k_i32NoNumber = -1;

    void RegisterForSave(CKLoadContext a_eSave) override;

    bool IsActive() const override;
    void ApplyData() override;
    virtual void MarkAllDone();
    void StartCinematicOnce(); // on the player's first visit

    CKGameDataItemBase* FindItemOf(const CKBaseObject* a_pObject) const; // null when there is none
    void MarkSekensDone(const CKBaseObject* a_pSekens);

    u32 CountResidentModules(std::optional<bool> a_bResident = {}) const;
    // Of the resident modules that count for the player's progress: all, and those done.
    u32 CountResidentWithTarget() const;
    u32 CountActiveTargets() const;

    CKGameStructureBase* m_pOwner = nullptr;
    i32 m_i32LevelNumber = k_i32NoNumber;
    CKUniqueId m_LevelUid; // of the CKLevel that is described here
    std::vector<CKGameModule*> m_Modules;
    std::vector<CKGameSpawnPoint*> m_SpawnPoints;
    std::vector<CKGameDataItemBase*> m_Items;
    std::vector<CKGameDataItemBase*> m_Sekens; // what has been said
    CKVideoPlayerBase* m_pLoadingVideo = nullptr;
    CKBaseObject* m_pOpeningCinematic = nullptr; // while the level is loaded

protected:
    void TransferData(CKBodyIo& a_rIo) override;
    void TransferLevelData(CKBodyIo& a_rIo) override;
    void ResetData() override;
    void ReleaseLevelData() override;

private:
    template <class Function>
    void ForEachList(Function a_Function);
    template <class Function>
    void ForEachTask(Function a_Function);
};
