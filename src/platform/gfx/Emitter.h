#pragma once

#include "core/CKMath.h"
#include "platform/gfx/Budget.h"

#include <array>
#include <memory>
#include <optional>
#include <vector>

namespace gfx
{

class Atomic;
class ParticleTank;

struct EmitterSizes // widths and heights
{
    CKVector2 m_vStart = {1.0f, 1.0f};
    CKVector2 m_vStartVariation;
    CKVector2 m_vEnd = {1.0f, 1.0f};
    CKVector2 m_vEndVariation;
};

struct EmitterPoints // in the world; particles are born at them in turn
{
    static constexpr u32 k_ui32Capacity = 64;
    struct Point
    {
        CKVector3 m_vPosition;
        CKVector3 m_vDirection; // zero: the emitter's
    };
    u32 m_ui32Count = 0;
    std::array<Point, k_ui32Capacity> m_aPoints;
};

// Gives birth to particles around its atomic's frame and lets them fly through the world until they die.
class Emitter
{
public:
    enum Flag : u32
    {
        k_Active = 1 << 1,   // for the owner: worth an update
        k_Emitting = 1 << 3, // new particles are born
    };
    using Sizes = EmitterSizes;
    struct SizeKey
    {
        f32 m_fTime = 0.0f; // 0 birth to 1 death
        CKVector2 m_vSize = {1.0f, 1.0f};
        CKVector2 m_vVariation;
    };
    using Points = EmitterPoints;

    explicit Emitter(u32 a_ui32Capacity); // particles alive at the same time

    // For a second place: the same settings, but no particles yet and chances of its own.
    std::unique_ptr<Emitter> Clone() const;
    std::unique_ptr<ParticleTank> CreateTank() const; // with room for all that it shows, and a material

    // Ages, moves, kills and emits; then writes the atomic's tank, made here if it is missing, and the atomic's sphere.
    void Update(Atomic& a_rAtomic, f32 a_fSeconds);
    u32 GetLiveCount() const { return u32(m_aParticles.size()); }
    u32 GetCapacity() const { return m_ui32Capacity; }

    // A variation of v means a random value from -v to v on top.
    u32 m_ui32Flags = k_Active | k_Emitting;
    i32 m_i32PerEmission = 5;
    i32 m_i32PerEmissionVariation = 0;
    f32 m_fEmissionGap = 0.1f;                   // seconds between emissions; 0: one each update that takes time
    f32 m_fEmissionTime = 0.0f;                  // seconds until the next emission
    CKVector3 m_vBox;                            // born anywhere inside, along the frame's axes; full extents
    CKVector3 m_vForce;                          // acceleration in the world
    CKVector3 m_vDirection = {0.0f, 1.0f, 0.0f}; // in the frame
    CKVector3 m_vDirectionVariation;
    f32 m_fSpeed = 0.0f;
    f32 m_fSpeedVariation = 0.0f;
    f32 m_fLife = 1.0f;
    f32 m_fLifeVariation = 0.0f;
    CKColourF m_StartColour;
    CKColourF m_EndColour = {1.0f, 1.0f, 1.0f, 0.0f};
    CKVector2 m_vSize = {1.0f, 1.0f}; // unless one of the two below is there
    std::optional<Sizes> m_Sizes;
    std::vector<SizeKey> m_aSizeKeys; // between birth and death, by time; used with m_Sizes
    std::optional<Points> m_Points;   // with the box around each

private:
    struct Particle
    {
        CKVector3 m_vPosition;
        CKVector3 m_vVelocity;
        f32 m_fAge = 0.0f;
        f32 m_fLife = 1.0f;
        CKVector2 m_vStart;
        CKVector2 m_vEnd;
        f32 m_fKeyVariation = 0.0f; // -1 to 1
    };

    void Restart();
    void Fly(Particle& a_rParticle, f32 a_fSeconds) const;
    void EmitWhatIsDue(const CKMatrix& a_rPlace, f32 a_fSeconds);
    u32 Emit(const CKMatrix& a_rPlace, f32 a_fSeconds);
    Particle CreateParticle(const CKMatrix& a_rPlace);
    void WriteTank(Atomic& a_rAtomic) const;
    CKSphere ComputeSphere(const CKMatrix& a_rPlace) const;
    CKVector2 GetSize(const Particle& a_rParticle) const;
    f32 Random(); // -1 to 1

    u32 m_ui32Capacity = 0;
    Expense m_Expense{GetParticleCost(m_ui32Capacity)};
    std::vector<Particle> m_aParticles;
    u32 m_ui32NextPoint = 0;
    u32 m_ui32Random = 1;
};

} // namespace gfx
