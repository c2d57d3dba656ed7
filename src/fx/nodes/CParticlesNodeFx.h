#pragma once

// Shows the particles of an emitter, its first geometry's, and drives it: always on like a fountain, switched on and
// off, or in bursts. It may be told where particles are born: at points that others add, or on a figure's bones.
//
// While its sector is away it is empty, and all operations do nothing.

#include "fx/nodes/CNodeFxBase.h"

#include <array>

namespace gfx
{
class Emitter;
}

class CParticlesNodeFx : public CKClass<CParticlesNodeFx, CNodeFxBase, 11, 19>
{
public:
    enum ParticlesFlag : u32 // in the node's flags
    {
        k_OwnTime = 1 << 0, // time passes for it with every picture; without this its owner sets the time step
        k_BurstPending = 1 << 9,
        k_Emitting = 1 << 10,
        k_InheritMotion = 1 << 11, // particles take over some of the node's own motion
        k_UpdateUnseen = 1 << 12,
        k_PointsChanged = 1 << 13,
        k_PerPoint = 1 << 14,      // an emission gives every point its particles, not one point after the other
        k_PointsForOnce = 1 << 15, // the points are forgotten with every picture
        k_BonePoints = 1 << 16,    // the points are bones of the figure that the node hangs from
        k_RandomBones = 1 << 17,
        k_RunsWhilePaused = 1 << 18,
    };

    CParticlesNodeFx() { m_ui32Flags = k_OwnTime; }
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void QueueForRender(const CRenderView& a_rView) override;

    void SetEmitting(bool a_bOn);
    bool IsEmitting() const { return m_ui32Flags & k_Emitting; }
    void StartBurst(); // one emission with the next picture, then silence
    // The same at a place in the world, along a direction if there is one. Several may ask in one frame, if the emitter
    // has points.
    void StartBurst(const CKVector3& a_vPoint, const CKVector3& a_vDirection = {});
    void StopAndClear(); // what flies is gone, too

    // For emitters that have points: where particles are born, in the world. False when there is no room for another.
    bool AddParticle(const CKVector3& a_vPoint, const CKVector3& a_vDirection = {});
    void SetParticlePosition(u32 a_ui32Point, const CKVector3& a_vPoint);
    void ClearPoints();
    // Called in every frame, it leaves a trail: particles are born there, and nowhere as soon as the calls end.
    void AddTrailParticle(const CKVector3& a_vPoint, const CKVector3& a_vDirection = {});

    void SetParticleSize(const CKVector2& a_vStart, const CKVector2& a_vEnd);
    void SetParticleSize(const CKVector2& a_vSize) { SetParticleSize(a_vSize, a_vSize); }
    void ComputeBoundingRadius(); // after changing sizes at the emitter

    gfx::Emitter* GetEmitter() const; // null while the sector is away
    bool HasLiveParticles() const;

    u8 m_ui8PointCount = 0;     // of bones: wanted
    u8 m_ui8PerEmission = 1;    // with points: the particles of an emission
    f32 m_fMotionFactor = 0.0f; // how much of the node's motion the particles inherit
    std::array<u8, 4> m_aui8ExcludedBones = {k_ui8NoBone, k_ui8NoBone, k_ui8NoBone, k_ui8NoBone};
    f32 m_fExtraRadius = 0.0f; // around the particles' places: half the largest one's size

private:
    void TakeTimeStep(const CKTimer& a_rTimer);
    bool IsAtRest() const;
    bool WaitsToBeSeen() const;
    void Advance(bool a_bFirstTime);
    void UpdateEmitter(f32 a_fSeconds);
    void HandOverPoints();
    u32 WriteBonePoints();
    void SampleMotion();
    void AddMotion();

    CKVector3 m_vLastPosition;
    CKVector3 m_vVelocity;
    CKVector3 m_vAcceleration;
    u16 m_ui16MotionStamp = 0; // of the picture in which they were taken
};
