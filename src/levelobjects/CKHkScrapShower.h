#pragma once

// While heroes are in its zone, things fall from above: a shadow grows on the ground, a sound rises, and then something
// comes down just there.

#include "events/CKEventList.h"
#include "fx/shadow/CKShadowCasterInfo.h"
#include "mechanisms/CKHkMecaBase.h"

#include <array>
#include <vector>

class CKDetectorBase;
class CKHeroAccess;
class CKScrapShowerCpnt;
class CKSoundList;

class CKHkScrapShower : public CKClass<CKHkScrapShower, CKHkMecaBase, 2, 73>
{
public:
    enum ShowerFlag : u32 // in the object's flags
    {
        k_AroundPoint = 1 << 3, // not around the hero
        k_Armed = 1 << 4,
        k_Dropping = 1 << 5,
        k_DropsAtOnce = 1 << 6,
        k_HeroIsThere = 1 << 7,
    };
    static constexpr u32 k_ui32IsHeroThere = 155; // a condition for scripts
    struct Delay
    {
        f32 m_fLeast = 0.0f;
        f32 m_fMost = 0.0f;
    };
    struct Range // at the start and the end of the warning
    {
        f32 At(f32 a_fShare) const { return m_fStart + (m_fEnd - m_fStart) * a_fShare; }

        f32 m_fStart = 1.0f;
        f32 m_fEnd = 1.0f;
    };

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void Notify(u32 a_ui32Kind) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;
    void OnLevelStart() override;
    void OnLevelRestart() override;
    void Activate() override;
    void Deactivate() override;
    void SetEnabled(bool a_bEnabled) override;
    void Update(const CKTimer& a_rTimer) override;

    f32 m_fDropHeight = 12.0f;
    f32 m_fFallSpeed = 12.0f;
    std::vector<Delay> m_aDelays = {{0.8f, 2.0f}}; // one after the other, over and over
    f32 m_fWarnTime = 1.4f;                        // up to the landing; nothing comes if the fall takes longer
    f32 m_fLeadChance = 40.0f;                     // percent: aims at where the hero will be
    f32 m_fSpread = 3.0f;
    Range m_ShadowSize = {0.3f, 1.6f};
    Range m_Volume = {0.1f, 1.0f};
    Range m_Pitch = {1.0f, 1.0f};
    u8 m_ui8Damage = 1;
    std::array<f32, 3> m_afHit = {3.0f, 3.0f, 1.0f}; // speed, speed up, brake
    CKScrapShowerCpnt* m_pComponent = nullptr;
    CKDetectorBase* m_pZone = nullptr; // that is asked by its owner
    CKVector3 m_vFixedPoint;           // k_AroundPoint
    CKVector2 m_vFixedSpread;
    CKEventList m_EnterEvents;
    CKEventList m_LeaveEvents;
    CKSoundList* m_pSounds = nullptr;
    bool m_bArmedWhenDisabled = false;
    bool m_bArmedWhenEnabled = true;

private:
    bool IsHeroThere() const { return m_ui32Flags & k_HeroIsThere; }
    void DrawDelay();
    void WatchZone();
    void BeginDrop();
    void ContinueDrop(f32 a_fSeconds);
    void EndDrop();
    void Throw();
    bool FindLandingPoint();
    CKVector3 ChoosePoint(const CKHeroAccess& a_rHero, CKVector3& a_rvCentre) const;
    const CKHeroAccess* ChooseHero() const;

    CKShadowCasterInfo m_Shadow;
    i32 m_i32Shadow = -1;
    f32 m_fDelay = 0.0f;
    std::size_t m_NextDelay = 0;
    f32 m_fDropTime = 0.0f;
    bool m_bThrown = false;
};
