#pragma once

// A heap of hay that covers something. A whirlwind carries it off, and a few blows scatter it. Switched off, it is
// gone.

#include "events/CKEventList.h"
#include "mechanisms/CKHkMecaBase.h"
#include "world/CKTimedContacts.h"

class CKBoundingVolumeBase;
class CKExplosionFxData;
class CParticlesNodeFx;

class CKHkShowHay : public CKClass<CKHkShowHay, CKHkMecaBase, 2, 437>
{
public:
    static constexpr u32 k_ui32IsThere = 100; // a condition for scripts

    void TransferBody(CKBodyIo& a_rIo) override;
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;
    void SetEnabled(bool a_bEnabled) override; // at once
    void OnLevelStart() override { SetBodySolid(); }
    void OnLevelRestart() override { SetBodySolid(); }
    void Activate() override;
    void Update(const CKTimer& a_rTimer) override;

    CKBoundingVolumeBase* m_pBody = nullptr; // hangs from the node
    CParticlesNodeFx* m_pStalks = nullptr;   // fly about while it is carried off
    CKExplosionFxData* m_pBlowFx = nullptr;  // where a blow lands
    u32 m_ui32Strength = 3;                  // blows
    CKEventList m_GoneEvents;

    bool IsThere() const { return m_ui32BlowsLeft > 0; }

private:
    void FeelBlows(f32 a_fFrameTime);
    void FeelWhirlwind();
    void SetBodySolid();
    void Pose();

    CKTimedContacts m_Attackers;
    u32 m_ui32BlowsLeft = 1;
    f32 m_fGone = 0.0f; // 1: it has been carried off
    f32 m_fSize = 1.0f;
    CKVector3 m_vWhirl; // where it is drawn to
    CKMatrix m_Rest;
};
