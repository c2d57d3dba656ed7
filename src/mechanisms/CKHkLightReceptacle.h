#pragma once

// A lock that light opens. Its segments light up one after the other while a ray aims at it.

#include "mechanisms/CKHkLightBase.h"

#include <vector>

class CKBoundingVolumeBase;
class CKSoundList;
class CParticlesNodeFx;

class CKHkLightReceptacle : public CKClass<CKHkLightReceptacle, CKHkLightBase, 2, 4>
{
public:
    struct Segment
    {
        void TransferBody(CKBodyIo& a_rIo);

        CNode* m_pNode = nullptr;
        f32 m_fSoundSetting = 1.0f; // its pitch
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    void Notify(u32 a_ui32Kind) override;
    void OnLevelStart() override { OnLevelRestart(); }
    void OnLevelRestart() override;
    void Update(const CKTimer& a_rTimer) override;
    void Activate() override;
    void Deactivate() override;
    void AttachSounds(CNode* a_pNode) override;
    void SetEnabled(bool a_bDone) override;

    // --- From the level's file
    CNode* m_pLitNode = nullptr;
    std::vector<Segment> m_aSegments;
    bool m_bFadeSegments = false;
    f32 m_fFadeSpeed = 1.0f;
    CKBoundingVolumeBase* m_pVolume = nullptr;
    u8 m_ui8EnableBits = 2;           // whether it shines by itself: bit 0 at first, bit 1 once it is done
    CKSoundList* m_pSounds = nullptr; // each segment; it hums
    CParticlesNodeFx* m_pLitFxBurst = nullptr;
    CParticlesNodeFx* m_pLitFx1 = nullptr;
    CParticlesNodeFx* m_pLitFx2 = nullptr;
    CParticlesNodeFx* m_pLitFx3 = nullptr;
    f32 m_fFxHeight = 0.0f;

private:
    i32 TakeLight(const CKLightContact& a_rContact);
    void LightUp(CKHkLightBase* a_pSource);
    void GoOut();
    void ShowLight(bool a_bOn);
    void Begin();

    bool m_bAccepting = true;
    bool m_bLitMark = false; // by what has been done in the game, without a ray
    CKHkLightBase* m_pSource = nullptr;
};
