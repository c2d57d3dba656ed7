#pragma once

// A lamp with a bench, where the game is saved. When a player's hero stops on its platform, his friends come, too. They
// sit down, the lamp is lit, the game is saved, and they get up again. In a story it opens for whoever is near.

#include "events/CKEventList.h"
#include "mechanisms/CKHkMecaBase.h"

#include <vector>

class CAnimationDictionary;
class CCollisionMeshBase;
class CKAnmKeyFrameController;
class CKCameraTrackBase;
class CKGameSpawnPoint;
class CKHeroAccess;
class CKSavePointCpnt;
class CKSekensLauncherCpnt;
class CKSoundList;
class CSGBranch;
class CSGHotSpot;

class CKHkSavePoint : public CKClass<CKHkSavePoint, CKHkMecaBase, 2, 24>
{
public:
    enum Message : u16
    {
        k_MsgCallOff = 0x996, // friends who are still coming though the players have left
    };
    enum Sound : u32
    {
        k_LitSound,
        k_OpenSound, // a loop
    };
    enum LampClip : u32
    {
        k_LitClip, // ends as it is closed
        k_OpensClip,
        k_ClosesClip,
    };
    enum Hint : u32
    {
        k_LeaveHint,
        k_OpenHint,
    };
    enum class Phase : u8
    {
        Waiting,
        Gathering,
        Interrupted, // no player is there any more
        Saving,
        Leaving,
    };
    enum class Lamp : u8
    {
        Open,
        Opening,
        Closed,
        Closing, // and lit, before the game is saved
    };

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    void OnLevelStart() override { OnLevelRestart(); }
    void OnLevelRestart() override;
    void OnHold() override;
    void Activate() override;
    void Deactivate() override;
    void Update(const CKTimer& a_rTimer) override;
    void AttachSounds(CNode* a_pNode) override;

    Phase GetPhase() const { return m_ePhase; }
    Lamp GetLamp() const { return m_eLamp; }
    bool IsSeated(u32 a_ui32Hero) const;

    // --- From the level's file. Metres and seconds; lists are by hero.
    CSGBranch* m_pGlow = nullptr;                    // what hangs from it is seen while the lamp is open
    std::vector<CAnimationDictionary*> m_apSitAnims; // their first clips
    std::vector<CSGHotSpot*> m_apSeats;              // on the platform
    std::vector<CSGHotSpot*> m_apApproaches;         // beside it, from where friends jump up
    CAnimationDictionary* m_pAnims = nullptr;        // LampClip
    u32 m_ui32HeroMask = 0x3;
    CKSoundList* m_pSounds = nullptr;
    CCollisionMeshBase* m_pPlatform = nullptr;
    f32 m_fWalkTimeLimit = 6.0f; // then a friend is put there
    f32 m_fSealDelay = 0.5f;     // until the lamp is lit
    f32 m_fWakeRadius = 4.0f;
    f32 m_fJumpHeight = 1.2f; // of the curve's upper points
    f32 m_fJumpAngle1 = 30.0f;
    f32 m_fJumpAngle2 = 30.0f;
    f32 m_fJumpTime = 0.6f;
    f32 m_fCancelDelay = 1.0f; // friends come on for so long when no player is there any more
    u8 m_ui8MinAlpha = 0;      // of the glow
    CKEventList m_GatherEvents;
    CKEventList m_LeaveEvents;
    CKGameSpawnPoint* m_pSpawnPoint = nullptr; // where a saved game goes on; off the platform
    CKSavePointCpnt* m_pCpnt = nullptr;
    u8 m_ui8SeatsNeeded = 2;
    CKSekensLauncherCpnt* m_pHints = nullptr;
    bool m_bJumpOut = false;
    CKCameraTrackBase* m_pCamera = nullptr; // while the lamp is lit
    f32 m_fCameraBlend = 1.0f;

private:
    enum class Guest : u32
    {
        Seated,
        Walking,
        Stepping, // over the platform to his seat
        Jumping,
        AtSeat,
        SittingDown,
        LeftOut, // he can't come
        Away,
    };
    struct Part
    {
        Guest m_eGuest = Guest::Away;
        f32 m_fTime = 0.0f; // since he was called
    };

    // The lamp.
    bool HasShow() const; // it opens, and saves; otherwise it only lets them rest
    CKAnmKeyFrameController* GetPlayer() const;
    void PlayClip(LampClip a_eClip);
    void SetLampOpen(bool a_bOpen);
    void Light();
    void MoveLamp(f32 a_fSeconds);
    void SetGlowAlpha(u8 a_ui8Alpha);
    void MarkSeats() const;
    void BlockPath(bool a_bOn) const;
    void Reset();

    // Who comes.
    template <class Function>
    void ForGuests(Function a_Function); // (hero, part)
    Part* FindPart(const CKHeroAccess& a_rHero);
    bool IsOnPlatform(const CKHeroAccess& a_rHero) const;
    bool IsPlayerThere();
    bool IsAnybodyNear();
    bool MayGetUp() const;
    void Wait();
    void BeginGathering();
    void Gather(f32 a_fSeconds);
    void Interrupt(f32 a_fSeconds);
    void BeginLeaving();
    void Leave();
    void GiveViewBack();
    void EndPhase(); // everybody is free

    void Call(CKHeroAccess& a_rHero, Part& a_rPart);
    void Guide(CKHeroAccess& a_rHero, Part& a_rPart, bool a_bSitsDown, f32 a_fSeconds);
    void StepToSeat(CKHeroAccess& a_rHero, Part& a_rPart, f32 a_fLongest);
    void Jump(CKHeroAccess& a_rHero, const CKVector3& a_vEnd) const;
    void SitDown(CKHeroAccess& a_rHero, Part& a_rPart);
    void LetGo(CKHeroAccess& a_rHero, Part& a_rPart);

    Phase m_ePhase = Phase::Waiting;
    Lamp m_eLamp = Lamp::Closed;
    u8 m_ui8GlowAlpha = 255;
    f32 m_fWaitTime = 0.0f; // in this phase
    std::vector<Part> m_aParts;
};
