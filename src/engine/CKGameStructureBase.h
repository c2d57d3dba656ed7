#pragma once

// The top of the game's progress: its levels, the states of it that profiles keep, and where the game goes on.

#include "engine/CKGameDataList.h"

class CKGameLevel;
class CKGameManagerBase;
class CKGameModule;
class CKGameSpawnPoint;
class CKGameState;
class CKPlayerBase;
class CKTriggerSynchro;

class CKGameStructureBase : public CKClass<CKGameStructureBase, CKBaseObject, 12, 237>
{
public:
    static constexpr u8 k_ui8FileOwned = 0;

    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void RegisterForSave(CKLoadContext a_eSave) override;
    void ReleaseLinks() override;
    void Unload() override;

    void SetGameManager(CKGameManagerBase* a_pGameManager) { m_pGameManager = a_pGameManager; }
    CKGameLevel* GetCurrentLevel() const; // the loaded one; null when none of the list is

    virtual void SetCurrentSpawnPoint(CKGameSpawnPoint* a_pSpawnPoint);
    void GoToCurrentSpawnPoint(); // with the next frame, if there is one
    // Where a story begins: in the first level that isn't that of the menus.
    CKGameSpawnPoint* GetFirstPlace() const;
    virtual void RestorePlayerState(CKPlayerBase& a_rPlayer);

    virtual void UpdateLevels(); // everything in them is done
    virtual void ApplyCurrentLevel();
    void UpdateModuleTriggerDomains();

    // Whether the player has seen a film of a level's list. One that no level lists counts as seen.
    void MarkVideoSeen(const CKBaseObject* a_pVideo);
    bool IsVideoListed(const CKBaseObject* a_pVideo) const;
    bool IsVideoSeen(const CKBaseObject* a_pVideo) const;
    void MarkSekensDone(const CKBaseObject* a_pSekens); // in the loaded level

    u32 CountByResident(std::optional<bool> a_bResident = {}) const; // game states
    u32 CountLevelsByResident(std::optional<bool> a_bResident = {}) const;
    // Of all that counts for the player's progress: how much there is, and how much is done.
    u32 CountResidentWithTarget() const;
    u32 CountActiveTargets() const;

    CKGameSpawnPoint* m_pCurrentSpawnPoint = nullptr; // where the game goes on
    std::vector<CKGameLevel*> m_Levels;
    std::vector<CKGameState*> m_GameStates;
    CKGameState* m_pDefaultGameState = nullptr; // what the program starts with
    std::vector<CKTriggerSynchro*> m_Synchros;  // of the loaded level

private:
    void ChooseGameState();
    void LinkSynchros(bool a_bLink);
    u32 Sum(u32 (CKGameLevel::*a_pCount)() const) const;

    CKGameManagerBase* m_pGameManager = nullptr;
    bool m_bKeepSpawnPoint = false;
};
