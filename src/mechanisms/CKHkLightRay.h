#pragma once

// A ray of light, along the up axis of its node. It comes from a lamp, from the sun, or from a mirror.

#include "mechanisms/CKHkLightBase.h"

class CAnimatedNode;
class CAnimationDictionary;

class CKHkLightRay : public CKClass<CKHkLightRay, CKHkLightBase, 2, 3>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    void Notify(u32 a_ui32Kind) override;
    void OnLevelStart() override { OnLevelRestart(); }
    void OnLevelRestart() override;
    void Update(const CKTimer& a_rTimer) override;
    void Activate() override;
    void Deactivate() override;
    void SetEnabled(bool a_bDone) override;

    void SwitchOn();
    void SwitchOff();
    CKHkLightBase* GetAimedElement() const { return m_pAimedElement; }
    f32 GetLength() const;

    // --- From the level's file. Either beam has a clip in which it is as many metres long as seconds have passed.
    CAnimationDictionary* m_pBeamAnim = nullptr;
    CAnimationDictionary* m_pHitBeamAnim = nullptr;
    CNode* m_pHitBeamNode = nullptr; // in place of the other beam while it lights something
    u8 m_ui8EnableBits = 0;          // whether it is on: bit 0 at first, bit 1 once the game's progress says so
    u8 m_ui8MaxAlpha = 254;

private:
    void ResetRayState();
    CKVector3 GetPointAt(f32 a_fLength) const;
    f32 ComputeFreeBeam();
    void Trace();
    void LeaveLitElement();
    bool TellOwner(const CKVector3* a_pPoint);
    void ShowBeams(f32 a_fSeconds);
    void Stretch(CNode* a_pBeam, f32 a_fLength) const;
    void ShowMotes(f32 a_fLength);

    CKHkLightBase* m_pLitElement = nullptr; // that it has told
    f32 m_fAimTime = 0.0f;                  // since when it aims at that
    CKHkLightBase* m_pAimedElement = nullptr;
    bool m_bAccepted = false;
    f32 m_fFreeBeamFade = 0.0f;
    f32 m_fHitBeamFade = 0.0f;
};
