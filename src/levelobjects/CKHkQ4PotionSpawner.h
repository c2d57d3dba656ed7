#pragma once

// Puts a potion where it stands, and another one a while after somebody has drunk it. There is none while one works.

#include "events/CKEventList.h"
#include "mechanisms/CKHkMecaBase.h"

class CKHkBasicBonus;
class CKSoundList;

class CKHkQ4PotionSpawner : public CKClass<CKHkQ4PotionSpawner, CKHkMecaBase, 2, 127>
{
public:
    enum SpawnerFlag : u32
    {
        k_SpawnsAtOnce = 1 << 4, // with each visit
        k_Armed = 1 << 5,
        k_Respawns = 1 << 6,
    };
    enum Sound : u32
    {
        k_Appears,
        k_IsThere, // as long as it is
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    // k_MsgSwitchOn arms it, or not, by its value; k_MsgSwitchOff puts a potion there.
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    void SetEnabled(bool a_bEnabled) override { SetArmed(a_bEnabled); }
    void Notify(u32 a_ui32Kind) override { SetFlags(k_Armed, true); }
    void OnLevelStart() override { m_pBonus = nullptr; }
    void OnLevelRestart() override;
    void Activate() override;
    void Deactivate() override;
    void Update(const CKTimer& a_rTimer) override;

    void Spawn();
    void Despawn();
    void SetArmed(bool a_bArmed);
    bool HasPotion() const { return m_pBonus != nullptr; }

    // --- From the level's file
    CKSoundList* m_pSounds = nullptr;
    CKVector3 m_vPosition;
    f32 m_fRespawnDelay = 20.0f;
    CKEventList m_SpawnEvents;

private:
    bool IsStillThere() const;

    CKHkBasicBonus* m_pBonus = nullptr;
    f32 m_fRespawnTimer = 0.0f;
};
