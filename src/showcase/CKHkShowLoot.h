#pragma once

// Things that spring out of something, and after a moment fly to whoever leads the heroes: pennies, apples.

#include "core/CKMath.h"
#include "engine/CKHkBase.h"
#include "events/CKEventList.h"
#include "game/CKQ4GameManager.h"

#include <vector>

class CKSound;

class CKHkShowLoot : public CKClass<CKHkShowLoot, CKHkBase, 2, 431>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void OnLevelStart() override { OnLevelRestart(); }
    void OnLevelRestart() override;
    void Update(const CKTimer& a_rTimer) override;

    void Spring(const CKVector3& a_vFrom, u32 a_ui32Count); // as many as there are left

    std::vector<CNode*> m_apPieces;
    u8 m_ui8Bonus = CKQ4GameManager::k_Coin; // each of them
    CKSound* m_pSound = nullptr;             // as one is taken
    CKEventList m_SprungEvents;

private:
    struct Flight
    {
        CKVector3 m_vPlace;
        CKVector3 m_vVelocity;
        f32 m_fGround = 0.0f;
        f32 m_fTime = -1.0f; // below 0: it doesn't fly
    };
    bool Fly(Flight& a_rFlight, f32 a_fFrameTime) const; // false: it has arrived

    std::vector<Flight> m_aFlights;
};
