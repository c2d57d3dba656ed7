#include "platform/gfx/Emitter.h"

#include "platform/gfx/Atomic.h"
#include "platform/gfx/Enclose.h"
#include "platform/gfx/Frame.h"

#include <algorithm>
#include <atomic>
#include <cmath>

namespace gfx
{

namespace
{

constexpr u32 k_ui32TankArrays = ParticleTank::k_Positions | ParticleTank::k_Colours | ParticleTank::k_Sizes;
constexpr u32 k_ui32MostEmissions = 1024; // in one update
constexpr u32 k_ui32MostBirths = 0x10000; // the same; those that die at once never fill the emitter

CKVector2 BlendSizes(const CKVector2& a_vA, const CKVector2& a_vB, f32 a_fB)
{
    return a_vA + (a_vB - a_vA) * a_fB;
}

CKVector2 Vary(const CKVector2& a_v, const CKVector2& a_vVariation, f32 a_fRandom)
{
    return a_v + a_vVariation * a_fRandom;
}

u8 ToByte(f32 a_fChannel)
{
    return a_fChannel > 0.0f ? u8(std::min(a_fChannel, 1.0f) * 255.0f + 0.5f) : 0;
}

} // namespace

Emitter::Emitter(u32 a_ui32Capacity) : m_ui32Capacity(a_ui32Capacity)
{
    Restart();
}

std::unique_ptr<Emitter> Emitter::Clone() const
{
    auto pClone = std::make_unique<Emitter>(*this);
    pClone->Restart();
    return pClone;
}

void Emitter::Restart()
{
    static std::atomic<u32> s_ui32Count = 0; // no two emitters alike
    m_ui32Random = 0x9E3779B9 * ++s_ui32Count | 1;
    m_aParticles.clear();
    m_aParticles.reserve(m_ui32Capacity);
}

std::unique_ptr<ParticleTank> Emitter::CreateTank() const
{
    auto pTank = std::make_unique<ParticleTank>(m_ui32Capacity, k_ui32TankArrays);
    pTank->m_pMaterial = Material::Create();
    return pTank;
}

void Emitter::Update(Atomic& a_rAtomic, f32 a_fSeconds)
{
    for (Particle& rParticle : m_aParticles)
        Fly(rParticle, a_fSeconds);
    std::erase_if(m_aParticles, [](const Particle& a_rParticle) { return a_rParticle.m_fAge >= a_rParticle.m_fLife; });

    const Frame* pFrame = a_rAtomic.GetFrame();
    const CKMatrix place = pFrame ? pFrame->m_World : CKMatrix();
    if (m_ui32Flags & k_Emitting)
        EmitWhatIsDue(place, a_fSeconds);
    WriteTank(a_rAtomic);
    a_rAtomic.SetSphere(ComputeSphere(place));
}

void Emitter::Fly(Particle& a_rParticle, f32 a_fSeconds) const
{
    a_rParticle.m_fAge += a_fSeconds;
    a_rParticle.m_vPosition += a_rParticle.m_vVelocity * a_fSeconds + m_vForce * (0.5f * a_fSeconds * a_fSeconds);
    a_rParticle.m_vVelocity += m_vForce * a_fSeconds;
}

void Emitter::EmitWhatIsDue(const CKMatrix& a_rPlace, f32 a_fSeconds)
{
    const bool everyUpdate = !(m_fEmissionGap > 0.0f);
    if (everyUpdate && a_fSeconds <= 0.0f)
        return; // or they would pile up while the game stands
    const u32 mostEmissions = everyUpdate ? 1 : std::min(m_ui32Capacity + 1, k_ui32MostEmissions);
    f32 left = a_fSeconds;
    u32 births = 0;
    for (u32 i = 0; i < mostEmissions && births < k_ui32MostBirths && m_fEmissionTime <= left; ++i)
    {
        left -= std::max(m_fEmissionTime, 0.0f);
        births += Emit(a_rPlace, left);
        m_fEmissionTime = m_fEmissionGap;
    }
    m_fEmissionTime = std::max(m_fEmissionTime - left, 0.0f);
}

// Particles that were born a_fSeconds ago. Answers how many, dead or alive.
u32 Emitter::Emit(const CKMatrix& a_rPlace, f32 a_fSeconds)
{
    if (m_Points && m_Points->m_ui32Count == 0)
        return 0;
    const i64 wanted = m_i32PerEmission + std::llround(f32(m_i32PerEmissionVariation) * Random());
    const u32 count = u32(std::clamp<i64>(wanted, 0, m_ui32Capacity - GetLiveCount()));
    for (u32 i = 0; i < count; ++i)
    {
        Particle particle = CreateParticle(a_rPlace);
        Fly(particle, a_fSeconds);
        if (particle.m_fAge < particle.m_fLife)
            m_aParticles.push_back(particle);
    }
    return count;
}

Emitter::Particle Emitter::CreateParticle(const CKMatrix& a_rPlace)
{
    Particle particle;
    CKVector3 vDirection = m_vDirection;
    const CKVector3 vOffset = {m_vBox.x * 0.5f * Random(), m_vBox.y * 0.5f * Random(), m_vBox.z * 0.5f * Random()};
    if (m_Points)
    {
        const Points::Point& rPoint =
            m_Points->m_aPoints[m_ui32NextPoint++ % std::min(m_Points->m_ui32Count, Points::k_ui32Capacity)];
        particle.m_vPosition = rPoint.m_vPosition + TransformVector(a_rPlace, vOffset);
        if (rPoint.m_vDirection != CKVector3())
            vDirection = InverseRotateVector(a_rPlace, rPoint.m_vDirection);
    }
    else
        particle.m_vPosition = TransformPoint(a_rPlace, vOffset);
    vDirection +=
        {m_vDirectionVariation.x * Random(), m_vDirectionVariation.y * Random(), m_vDirectionVariation.z * Random()};
    vDirection = TransformVector(a_rPlace, vDirection);
    NormalizeVector3(vDirection);
    particle.m_vVelocity = vDirection * (m_fSpeed + m_fSpeedVariation * Random());
    particle.m_fLife = m_fLife + m_fLifeVariation * Random();
    particle.m_vStart = m_Sizes ? Vary(m_Sizes->m_vStart, m_Sizes->m_vStartVariation, Random()) : m_vSize;
    particle.m_vEnd = m_Sizes ? Vary(m_Sizes->m_vEnd, m_Sizes->m_vEndVariation, Random()) : m_vSize;
    particle.m_fKeyVariation = Random();
    return particle;
}

void Emitter::WriteTank(Atomic& a_rAtomic) const
{
    if (!a_rAtomic.m_pTank)
        a_rAtomic.m_pTank = CreateTank();
    ParticleTank& rTank = *a_rAtomic.m_pTank;
    u32 count = std::min(u32(m_aParticles.size()), rTank.GetCapacity());
    rTank.m_ui32Active = count;
    for (u32 i = 0; i < count; ++i)
    {
        const Particle& rParticle = m_aParticles[i];
        f32 age = rParticle.m_fAge / rParticle.m_fLife;
        auto blend = [age](f32 a_fStart, f32 a_fEnd) { return ToByte(a_fStart + (a_fEnd - a_fStart) * age); };
        if (!rTank.m_aPositions.empty())
            rTank.m_aPositions[i] = rParticle.m_vPosition;
        if (!rTank.m_aSizes.empty())
            rTank.m_aSizes[i] = GetSize(rParticle);
        if (!rTank.m_aColours.empty())
            rTank.m_aColours[i] = {blend(m_StartColour.r, m_EndColour.r), blend(m_StartColour.g, m_EndColour.g),
                                   blend(m_StartColour.b, m_EndColour.b), blend(m_StartColour.a, m_EndColour.a)};
    }
}

// It belongs to the frame, the particles to the world. Where the next ones will come from lies in it: whoever has been
// carried off would never be seen there.
CKSphere Emitter::ComputeSphere(const CKMatrix& a_rPlace) const
{
    const f32 scale = GetLargestScale(a_rPlace);
    if (m_aParticles.empty() || scale <= 0.0f)
        return {};
    const u32 ui32Live = GetLiveCount();
    const bool bGoesOn = !m_Points && m_ui32Flags & k_Emitting;
    const CKSphere sphere = EnclosePoints(ui32Live + bGoesOn, [&](u32 i)
                                          { return i < ui32Live ? m_aParticles[i].m_vPosition : a_rPlace.position; });
    CKMatrix back;
    InvertMatrix(back, a_rPlace);
    return {TransformPoint(back, sphere.centre), sphere.radius / scale};
}

CKVector2 Emitter::GetSize(const Particle& a_rParticle) const
{
    f32 age = a_rParticle.m_fAge / a_rParticle.m_fLife;
    f32 fromTime = 0.0f;
    CKVector2 vFrom = a_rParticle.m_vStart;
    for (const SizeKey& rKey : m_aSizeKeys)
    {
        CKVector2 vKey = Vary(rKey.m_vSize, rKey.m_vVariation, a_rParticle.m_fKeyVariation);
        if (age < rKey.m_fTime)
            return BlendSizes(vFrom, vKey, (age - fromTime) / (rKey.m_fTime - fromTime));
        fromTime = rKey.m_fTime;
        vFrom = vKey;
    }
    return fromTime < 1.0f ? BlendSizes(vFrom, a_rParticle.m_vEnd, (age - fromTime) / (1.0f - fromTime)) : vFrom;
}

f32 Emitter::Random()
{
    m_ui32Random ^= m_ui32Random << 13;
    m_ui32Random ^= m_ui32Random >> 17;
    m_ui32Random ^= m_ui32Random << 5;
    return f32(m_ui32Random >> 8) / f32(1 << 23) - 1.0f;
}

} // namespace gfx
