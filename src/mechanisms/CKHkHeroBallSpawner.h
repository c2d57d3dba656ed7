#pragma once

// A machine that makes balls. A blow drives the ready one out, at a price perhaps, and the next one is made. Balls that
// fly may aim at it.

#include "events/CKEventList.h"
#include "mechanisms/CKHeroBallSpawnerCpnt.h"
#include "mechanisms/CKHkMecaBase.h"

class CAnimatedNode;
class CAnimationDictionary;
class CCollisionMeshBase;
class CKBoundingVolumeBase;
class CKHeroAccess;
class CKInputIconNodeFx;
class CKSekensLauncherCpnt;
class CKSoundList;
class CSGHotSpot;

class CKHkHeroBallSpawner : public CKClass<CKHkHeroBallSpawner, CKHkMecaBase, 2, 91>
{
public:
    enum SpawnerFlag : u32 // in the object's flags
    {
        k_LifeStartsWithFirstHero = 1 << 3, // of its balls
        k_WorksWhenUndone = 1 << 4,         // as the game's progress says
        k_WorksWhenDone = 1 << 5,
        k_Ready = 1 << 6, // the ball can be struck out
        k_Works = 1 << 7,
    };
    enum Clip : u32
    {
        k_ReadyClip,
        k_StruckClip, // takes the first hot spot so far out that the ball is let go
        k_EmptyClip,
        k_ClosingClip,
        k_ProducingClip,
    };
    static constexpr u32 k_ui32IsPlaying = 155; // a condition: heroes dribble one of its balls

    void TransferBody(CKBodyIo& a_rIo) override;
    void Notify(u32 a_ui32Kind) override { SetFlags(k_Works, true); }
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;
    void OnLevelStart() override;
    void OnLevelRestart() override;
    void Update(const CKTimer& a_rTimer) override;
    void Activate() override;
    void Deactivate() override;
    void AttachSounds(CNode* a_pNode) override;
    void SetEnabled(bool a_bDone) override;

    void ShowHint(u32 a_ui32Player); // what a blow costs
    bool IsPlaying() const { return m_ui32Played != 0; }
    bool IsReady() const { return m_ui32Flags & k_Ready; }
    CKHkHeroBall* GetBall() const { return m_pBall; } // inside

    // --- From the level's file
    std::vector<CSGHotSpot*> m_ppHotSpots; // where balls appear; they follow the first
    CCollisionMeshBase* m_pMesh = nullptr;
    CKHeroBallSpawnerCpnt* m_pCpnt = nullptr;
    CAnimationDictionary* m_pAnimSet = nullptr; // Clip
    CKSoundList* m_pSounds = nullptr;
    CKBoundingVolumeBase* m_pVolume = nullptr;
    CKSekensLauncherCpnt* m_pSekens = nullptr;
    CKEventList m_evPlayStarted;
    CKEventList m_evPlayStopped;
    CKEventList m_evClosed;
    f32 m_fIdlePeriod = 5.0f; // after which it may close by itself
    f32 m_fIdleChance = 0.0f;
    f32 m_fBallLife = 0.0f;
    f32 m_fBallStartRadius = 0.45f;
    f32 m_fBallEndRadius = 0.45f;
    f32 m_fBallLiveRadius = 0.45f;
    f32 m_fNoPlayDelay = 3.0f;
    f32 m_fRevealTime = 0.5f;  // in the clip that makes a ball
    f32 m_fPointHeight = 1.0f; // of the sparkle above it
    u8 m_ui8Price = 0;

private:
    enum Sound : u32
    {
        k_StruckSound,
        k_CloseSound,
        k_RefusedSound,
        k_ProduceSound,
    };

    CAnimatedNode* GetMachine() const;
    bool IsIn(Clip a_eClip) const;
    void Play(Clip a_eClip, f32 a_fStart = 0.0f);
    void Empty();
    void SwitchOff();
    void CountPlayed(f32 a_fSeconds);
    void FeelBlows();
    void TakeBlow(const CKBoundingVolumeBase& a_rBy);
    void GuideBall();
    void LetGo();
    void OfferBall();
    void ReleaseIcon();
    void Advance(f32 a_fSeconds);
    void ProduceBall();
    void IdleAway(f32 a_fSeconds);

    CKHkHeroBall* m_pBall = nullptr;
    std::vector<CKHkHeroBall*> m_apSpawned;
    u32 m_ui32Played = 0;
    f32 m_fNoPlayTimer = -1.0f; // not running
    f32 m_fIdleClock = 0.0f;
    CKInputIconNodeFx* m_pIcon = nullptr;
};
