#pragma once

// Shows the way to the nearest cage with birds in it: the second hero holds out a hand, the companion hops onto it, and
// a needle turns above him. It lasts while a button is held, and may end in any frame.

#include "core/CKApproach.h"
#include "events/CKEventList.h"
#include "mechanisms/CKHkMecaBase.h"

class CAnimationDictionary;
class CKGrpQ4BirdCage;
class CKHeroAccess;
class CKSekensLauncherCpnt;
class CKSoundList;
class CParticlesNodeFx;

class CKHkQ4Compass : public CKClass<CKHkQ4Compass, CKHkMecaBase, 2, 77>
{
public:
    enum Condition : u32 // for scripts
    {
        k_IsVisible = 151,
    };
    enum CarrierClip : u32
    {
        k_TakesOut,
        k_HoldsOut, // until somebody has hopped on
        k_Holds,
    };
    enum RiderClip : u32
    {
        k_Rides,
        k_Lands,
    };
    enum Sound : u32
    {
        k_Beep,
        k_Placed,
        k_PutAway,
    };

    CKHkQ4Compass() { m_ui32Priority = 0xFFFFFFFF; }
    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;
    void AttachSounds(CNode* a_pNode) override;
    void OnLevelStart() override;
    void OnLevelRestart() override { SetVisible(false, true); }
    void OnLevelStop() override { SetVisible(false, true); }
    void Update(const CKTimer& a_rTimer) override;

    void SetVisible(bool a_bVisible, bool a_bAtOnce); // at once: without sound and sparkle
    bool IsVisible() const { return m_eStep != Step::Off; }

    // --- From the level's file
    u8 m_ui8AlphaInRange = 255;
    u8 m_ui8AlphaOutOfRange = 110;
    f32 m_fRange = 40.0f;
    f32 m_fBodyHeight = 1.0f; // of the needle, above the companion's feet
    f32 m_fFacingHeight = 1.25f;
    f32 m_fPulseRateFar = 0.45f;
    f32 m_fPulseRateNear = 3.6f;
    f32 m_fPulseRateEdge = 0.9f; // of the range
    f32 m_fPulseStart = 0.3f;    // a ring grows from here to its end
    f32 m_fPulseEnd = 1.2f;
    f32 m_fPulseFullFrom = 0.5f; // where it doesn't fade
    f32 m_fPulseFullTo = 0.9f;
    f32 m_fTiltSpeed = 3.0f; // radians
    f32 m_fTiltAcceleration = 8.0f;
    f32 m_fTurnSpeed = 6.0f;
    f32 m_fTurnDeceleration = 10.0f;
    f32 m_fTurnAcceleration = 12.0f;
    f32 m_fHeadingJitter = 0.05f;
    CKColour m_Colour;
    CNode* m_pFacingNode = nullptr; // turned to the camera
    CNode* m_pPulseNode = nullptr;
    CKSoundList* m_pSoundList = nullptr;
    CAnimationDictionary* m_pCarrierAnims = nullptr;
    CAnimationDictionary* m_pRiderAnims = nullptr;
    CKGrpQ4BirdCage* m_pBirdGroup = nullptr;
    CParticlesNodeFx* m_pPlaceFx = nullptr;
    CParticlesNodeFx* m_pVanishFx = nullptr;
    CKEventList m_Events;                              // it points
    CKSekensLauncherCpnt* m_pSekensLauncher = nullptr; // there is no cage any more

private:
    enum class Step : u8
    {
        Off,
        Gathering, // until the companion stands on the hand
        Pointing,
    };
    struct Team
    {
        explicit operator bool() const { return m_pCarrier && m_pRider; }

        CKHeroAccess* m_pCarrier = nullptr;
        CKHeroAccess* m_pRider = nullptr;
    };

    static Team GetTeam();
    void TakeOut(const Team& a_rTeam);
    void PutAway(bool a_bAtOnce);
    bool CanGoOn(const Team& a_rTeam) const;

    void CallRider(const Team& a_rTeam);
    void Gather(const Team& a_rTeam, f32 a_fFrameTime);
    void HopOn(const Team& a_rTeam);
    void StartPointing(const Team& a_rTeam);

    void Point(const Team& a_rTeam, f32 a_fFrameTime);
    void AdvanceClips(const Team& a_rTeam, f32 a_fFrameTime) const;
    void PlaceNodes(const CKVector3& a_vFeet);
    void TurnNeedle(const CKVector3* a_pWay, f32 a_fFrameTime);
    void Pulse(f32 a_fDistance, f32 a_fFrameTime);
    void Colour(CNode* a_pNode, u8 a_ui8Alpha) const;
    void SetNodesHidden(bool a_bHidden) const;

    Step m_eStep = Step::Off;
    bool m_bHopping = false;
    CKSmoothApproach m_Heading;
    CKApproachAccel m_Tilt; // from upright
    f32 m_fPulsePhase = 0.0f;
    bool m_bPulseBegins = false;
};
