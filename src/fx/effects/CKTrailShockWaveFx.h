#pragma once

// A furrow that runs along the ground to its target: three emitters ride on its head, and change as it goes on.

#include "fx/CKFxDataBase.h"
#include "fx/CKNodeFxBase.h"
#include "fx/effects/CKBlastSphere.h"
#include "platform/gfx/Emitter.h"
#include "world/CKGroundHit.h"

#include <array>

class CParticlesNodeFx;

class CKTrailShockWaveFxData : public CKClass<CKTrailShockWaveFxData, CKFxDataBase, 12, 274>
{
public:
    static constexpr u32 k_ui32Emitters = 3;
    struct State // of an emitter
    {
        gfx::EmitterSizes m_Sizes;
        f32 m_fSpeed = 0.0f;
        f32 m_fSpeedVariation = 0.0f;
    };
    struct Course
    {
        State m_Start;
        State m_End;
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    CKFullClassId GetNodeFxClassId() const override;

    std::array<Course, k_ui32Emitters> m_aCourses;
    f32 m_fCourseLength = 10.0f; // on which the emitters change
    f32 m_fSpeed = 6.0f;
    f32 m_fAcceleration = 0.0f;
    f32 m_fSpeedLimit = 6.0f; // the lowest speed for one that brakes
};

class CKTrailShockWaveNodeFx : public CKClass<CKTrailShockWaveNodeFx, CKNodeFxBase, 12, 273>
{
public:
    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void Prepare() override;
    void Stop() override;
    void UpdateEffect(const CKTimer& a_rTimer) override;

    // It ends at the target, or where it has no ground below it.
    void Launch(const CKVector3& a_vStart, const CKVector3& a_vTarget, const CKBaseObject* a_pOwner);

    std::array<CParticlesNodeFx*, CKTrailShockWaveFxData::k_ui32Emitters> m_apEmitters{};
    f32 m_fRadius = 0.0f;   // for who lets it strike
    CKBlastSphere m_Sphere; // his, until the head has arrived

private:
    const CKTrailShockWaveFxData& GetData() const { return *static_cast<const CKTrailShockWaveFxData*>(m_pFxData); }
    void Advance(f32 a_fSeconds);
    bool FindGround(CKVector3& a_rvPoint) const;
    void PlaceEmitters(const CKVector3& a_vPoint);
    void Finish();

    CKVector3 m_vStart;
    CKVector3 m_vHead;
    CKVector3 m_vTarget;
    f32 m_fSpeed = 0.0f;
    bool m_bFinished = false; // only its particles are left
};
