#pragma once

// A player's profile. The game manager keeps one that is played, one for each save slot, and a copy.

#include "core/CKBaseObject.h"

class CKGameState;

class CKPlayerBase : public CKClass<CKPlayerBase, CKBaseObject, 12, 96>
{
public:
    static constexpr u8 k_ui8FileOwned = 0;

    void TransferBody(CKBodyIo& a_rIo) override;
    void RegisterForSave(CKLoadContext a_eSave) override;

    // Whether the slot is used stays as it is.
    virtual void CopyFrom(const CKPlayerBase& a_rOther);
    virtual void Reset();
    // Brings the profile up to what the running game has reached.
    virtual void UpdateProfile();

    u32 m_ui32StoredLevels = 0; // bit n: the state of level n is stored
    bool m_bUsed = false;
    CKGameState* m_pProfileData = nullptr;
    f32 m_fPlayTime = 0.0f; // seconds
};

// The profile of a game that stores nothing of its own.
class CKDefaultPlayer : public CKClass<CKDefaultPlayer, CKPlayerBase, 12, 97>
{
};
