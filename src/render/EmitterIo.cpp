#include "render/EmitterIo.h"

#include "render/TankIo.h"

template <>
inline constexpr bool k_bPlainInFile<gfx::Emitter::Sizes> = true;
template <>
inline constexpr bool k_bPlainInFile<gfx::Emitter::SizeKey> = true;
template <>
inline constexpr bool k_bPlainInFile<gfx::Emitter::Points::Point> = true;

namespace
{
// A byte tells whether it is there.
template <class T, class Function>
void TransferOptional(CKBodyIo& a_rIo, std::optional<T>& a_rValue, Function a_Function)
{
    bool present = a_rValue.has_value();
    a_rIo.Fields(present);
    if (present && !a_rValue)
        a_rValue.emplace();
    if (present)
        a_Function(*a_rValue);
}
} // namespace

void TransferBody(CKBodyIo& a_rIo, std::unique_ptr<gfx::Emitter>& a_rpEmitter)
{
    u32 capacity = a_rpEmitter ? a_rpEmitter->GetCapacity() : 0;
    a_rIo.Fields(capacity);
    if (a_rIo.IsReading())
        a_rpEmitter = CheckParticleCount(a_rIo, capacity) ? std::make_unique<gfx::Emitter>(capacity) : nullptr;
    if (!a_rpEmitter)
        return;
    gfx::Emitter& r = *a_rpEmitter;
    a_rIo.Fields(r.m_ui32Flags, r.m_i32PerEmission, r.m_i32PerEmissionVariation, r.m_fEmissionGap, r.m_fEmissionTime,
                 r.m_vBox, r.m_vForce, r.m_vDirection, r.m_vDirectionVariation, r.m_fSpeed, r.m_fSpeedVariation,
                 r.m_fLife, r.m_fLifeVariation, r.m_StartColour, r.m_EndColour, r.m_vSize);
    TransferOptional(a_rIo, r.m_Sizes, [&](gfx::Emitter::Sizes& a_rSizes) { a_rIo.Fields(a_rSizes); });
    a_rIo.Counted<u16>(r.m_aSizeKeys);
    TransferOptional(a_rIo, r.m_Points,
                     [&](gfx::Emitter::Points& a_rPoints)
                     {
                         a_rIo.Fields(a_rPoints.m_ui32Count);
                         a_rIo.Elements(a_rPoints.m_aPoints, a_rPoints.m_ui32Count);
                     });
}
