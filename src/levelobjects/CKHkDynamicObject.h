#pragma once

// Scenery that moves by itself: to and fro, around a point, about an axis, after the leading hero, or to an angle that
// somebody asks for. Speeds are even, or follow a curve.

#include "core/CKMath.h"
#include "engine/CKHkBase.h"
#include "events/CKEventList.h"

#include <array>

class CKCurve2DCpnt;

class CKHkDynamicObject : public CKClass<CKHkDynamicObject, CKHkBase, 2, 231>
{
public:
    enum ModeFlag : u32
    {
        k_Moves = 1 << 0, // to and fro
        k_Orbits = 1 << 1,
        k_Spins = 1 << 2,
        k_FacesLeader = 1 << 3,
        k_Turns = 1 << 4,      // when it is told
        k_OrbitTurns = 1 << 5, // it as well
        k_OrbitAxisInPose = 1 << 12,
        k_ComesBack = 1 << 13, // from the ends of its way
        k_JumpsBack = 1 << 14, // to the start
        k_MovesByCurve = 1 << 15,
        k_SpinsByCurve = 1 << 16,
        k_OrbitsByCurve = 1 << 17,
        k_TurnsByCurve = 1 << 18,
    };
    static constexpr u32 k_ui32SpinAxisShift = 6; // of an Axis, three bits
    static constexpr u32 k_ui32OrbitAxisShift = 9;
    enum Axis : u32
    {
        k_AxisRight,
        k_AxisUp,
        k_AxisAt,
    };
    enum Message : u16
    {
        k_MsgTurnTo = 0x496, // degrees
        k_MsgTurnBy = 0x497,
        k_MsgStopAll = 0x498,
        k_MsgMove = 0x499,
        k_MsgOrbit = 0x49A,
        k_MsgSpin = 0x49B,
        k_MsgTurn = 0x49C,
        k_MsgFaceLeader = 0x49D,
        k_MsgEndMove = 0x49E,
        k_MsgEndOrbit = 0x49F,
        k_MsgEndSpin = 0x4A0,
        k_MsgEndTurn = 0x4A1,
        k_MsgEndFacing = 0x4A2,
    };
    static constexpr u32 k_ui32Heading = 16; // a value for scripts, in degrees

    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void Notify(u32 a_ui32Kind) override;
    i32 ApplyState(const CKStateRecord& a_rState) override; // not 0: the other pose
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;
    void OnLevelStart() override;
    void OnLevelRestart() override;
    void Activate() override;
    void Deactivate() override;
    void Update(const CKTimer& a_rTimer) override;

    CKMatrix m_StartPose;
    CKMatrix m_OtherPose;
    u32 m_ui32Mode = 0;
    f32 m_fScale = 1.0f;

    CKVector3 m_vMoveDirection;
    f32 m_fMoveSpeed = 0.0f; // of the way, which is so long
    f32 m_fMoveLength = 0.0f;
    f32 m_fMoveTime = 0.0f; // by a curve
    CKCurve2DCpnt* m_pMoveCurve = nullptr;

    CKVector3 m_vOrbitPoint;
    f32 m_fOrbitSpeed = 0.0f; // degrees per second
    f32 m_fOrbitPeriod = 0.0f;
    CKCurve2DCpnt* m_pOrbitCurve = nullptr;

    f32 m_fSpinSpeed = 0.0f; // degrees per second
    f32 m_fSpinPeriod = 0.0f;
    CKCurve2DCpnt* m_pSpinCurve = nullptr;

    f32 m_fFaceMaxAngle = 0.0f; // radians, like the next ones
    f32 m_fFaceTurnSpeed = 0.0f;
    f32 m_fFaceDistance = 0.0f;

    f32 m_fTurnSpeed = 0.0f;
    f32 m_fTurnPause = 0.0f;
    CKCurve2DCpnt* m_pTurnCurve = nullptr;
    CKEventList m_TurnEndEvents;
    CKEventList m_PauseEndEvents;

private:
    bool Has(u32 a_ui32Flags) const { return m_ui32Mode & a_ui32Flags; }
    CKVector3 GetAxis(u32 a_ui32Shift) const;
    f32 GetHeading() const;
    void ResetMotions();
    void BeginFromRest();
    void SwitchPlace(u32 a_ui32On, u32 a_ui32Off);
    void SwitchTurn(u32 a_ui32On, u32 a_ui32Off);
    void TurnTo(f32 a_fDegrees);
    void TurnBy(f32 a_fDegrees);
    void EndTurn();

    CKVector3 MoveToAndFro(f32 a_fSeconds);
    CKVector3 MoveByCurve(f32 a_fSeconds);
    CKVector3 Orbit(f32 a_fSeconds);
    void Spin(f32 a_fSeconds);
    void FaceLeader(f32 a_fSeconds);
    void ContinueTurn(f32 a_fSeconds);
    void TurnFromRest(const CKVector3& a_vAxis, f32 a_fDegrees);
    void Show();

    CKMatrix m_RestPose; // where the motions start from
    CKMatrix m_Pose;     // now, without the scale
    CKVector3 m_vSpinAxis;
    CKVector3 m_vOrbitAxis;
    u32 m_ui32ModeAtStart = 0;
    f32 m_fAngleOffset = 0.0f; // of the rest pose, from the first one
    f32 m_fAngle = 0.0f;       // of a spin in degrees, else in radians
    f32 m_fWay = 0.0f;         // or the angle of the orbit
    f32 m_fCurveTime = 0.0f;
    f32 m_fSpinTime = 0.0f;
    f32 m_fTurnTime = 0.0f;
    f32 m_fSide = 1.0f; // -1: on the way back
    f32 m_fTargetAngle = 0.0f;
    f32 m_fFromAngle = 0.0f;
    f32 m_fPause = 0.0f;
};
