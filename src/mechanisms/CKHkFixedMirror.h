#pragma once

// A mirror that passes light on: two rays at the same time.

#include "mechanisms/CKHkLightBase.h"

#include <array>
#include <vector>

class CKBoundingVolumeBase;
class CKHkLightRay;
class CKSoundList;

// How bright something is, by the share of its time.
struct CKGlowKey
{
    void TransferBody(CKBodyIo& a_rIo);

    f32 m_fTime = 0.0f;
    f32 m_fAlpha = 1.0f;
};
f32 GetGlow(const std::vector<CKGlowKey>& a_raKeys, f32 a_fTime);

class CKHkFixedMirror : public CKClass<CKHkFixedMirror, CKHkLightBase, 2, 5>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void UnloadMecaData() override { m_pGlowKeys.clear(); }
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    void OnLevelStart() override { OnLevelRestart(); }
    void OnLevelRestart() override;
    void Update(const CKTimer& a_rTimer) override;
    void Activate() override;
    void Deactivate() override;
    void AttachSounds(CNode* a_pNode) override;
    void MarkHit(f32 a_fTime) override;

    // --- From the level's file
    struct Reflection
    {
        CKHkLightRay* m_pRay = nullptr;
        CKHkLightBase* m_pSource = nullptr; // the ray that it reflects
    };
    std::array<Reflection, 2> m_aReflections;
    f32 m_fMaxIncidence = 75.0f; // degrees from its normal
    CKBoundingVolumeBase* m_pVolume = nullptr;
    CKBaseObject* m_pReservedRef = nullptr; // kept from the file
    CNode* m_pGlowNode = nullptr;
    CKHkLightBase* m_pTarget = nullptr; // where the first ray goes, wherever it comes from
    std::vector<CKGlowKey> m_pGlowKeys;
    f32 m_fReservedValue = 0.5f;
    CKSoundList* m_pSounds = nullptr; // a ray has come; it is passed on

private:
    i32 TakeLight(const CKLightContact& a_rContact);
    void LoseLight(CKHkLightBase& a_rSource);
    void Darken();
    bool IsInFront(const CKHkLightBase& a_rRay) const;
    f32 GetIncidence(const CKHkLightBase& a_rRay) const;
    void Reflect(Reflection& a_rReflection, const CKHkLightBase* a_pTarget);
    void UpdateGlow();
};
