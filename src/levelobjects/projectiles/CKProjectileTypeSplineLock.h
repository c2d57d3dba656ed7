#pragma once

// Flies along a curve, or a straight line, and arrives in a given time: at somebody who may move, at a place, or at a
// point of the picture.

#include "levelobjects/projectiles/CKProjectileTypeBallisticPFX.h"

class CKProjectileTypeSplineLock : public CKClass<CKProjectileTypeSplineLock, CKProjectileTypeBallisticPFX, 12, 117>
{
public:
    enum SplineFlag : u32
    {
        k_ArrivesFromAbove = 1 << 25,
        k_TimeFromDistance = 1 << 26,
        k_StartFollowsOwner = 1 << 27,
        k_Straight = 1 << 28,
        k_DrawnFlat = 1 << 29, // over the picture, where it would be seen
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    bool Launch(const CKProjectileLaunch& a_rLaunch) override; // without a target, it is only thrown
    bool LaunchToPoint(const CKProjectileLaunch& a_rLaunch, const CKVector3& a_vPoint) override;
    // In shares of the picture, from its top left.
    bool LaunchToScreenPoint(const CKProjectileLaunch& a_rLaunch, const CKVector2& a_vPoint) override;

    f32 m_fFlightTime = 0.5f;
    f32 m_fFlightTimeSpread = 0.1f;
    f32 m_fFlightSpeed = 10.0f; // k_TimeFromDistance
    // How far the curve goes along its first and its last direction.
    f32 m_fStartTangent = 1.0f;
    f32 m_fEndTangent = 1.0f;
    f32 m_fScreenDepth = 5.0f; // of points of the picture; there, what is drawn flat has the scale
    f32 m_fScreenAngle = 0.0f; // degrees, of the arrival at such a point
    f32 m_fScreenScale = 0.05f;

protected:
    void UpdateMotion(CKProjectile& a_rShot, f32 a_fSeconds) override;
    void UpdateContacts(CKProjectile& a_rShot) override;
    void UpdateNode(CKProjectile& a_rShot, f32 a_fSeconds) override;
    bool IsFinished(const CKProjectile& a_rShot) const override;
    void TellOwner(const CKProjectile& a_rEnded) override;
    void EmitSpeedParticle(const CKProjectile& a_rShot) override;

private:
    enum class Goal : u8
    {
        Target,
        Point,
        ScreenPoint,
    };
    struct Guide
    {
        Goal m_eGoal = Goal::Target;
        CKVector2 m_vScreenPoint = {};
        CKVector3 m_vEnd = {};
        CKVector3 m_vStart = {};
        CKVector3 m_vTangent = k_vWorldUp;
        f32 m_fTime = 0.0f;
    };

    bool ThrowAlong(const CKProjectileLaunch& a_rLaunch, const Guide& a_rGuide);
    Guide& GetGuide(const CKProjectile& a_rShot) { return m_aGuides[a_rShot.m_ui8Index]; }
    CKVector3 GetEnd(const CKProjectile& a_rShot);
    CKVector3 FollowEnd(const CKProjectile& a_rShot);
    CKVector3 GetEndTangent(const Guide& a_rGuide, const CKVector3& a_vEnd) const;
    CKVector3 GetPointOnCurve(const Guide& a_rGuide, const CKVector3& a_vEnd, f32 a_fShare) const;
    CKVector3 GetPointInView(const CKVector2& a_vPoint) const;

    std::vector<Guide> m_aGuides; // of each
};
