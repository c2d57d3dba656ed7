#include "fx/particles/CKParticleSettings.h"

#include "fx/nodes/CParticlesNodeFx.h"
#include "platform/gfx/Emitter.h"

#include <algorithm>

CKParticleSettings CKParticleSettings::Get(const CParticlesNodeFx& a_rNode)
{
    const gfx::Emitter& r = *a_rNode.GetEmitter();
    const gfx::Emitter::Sizes sizes = r.m_Sizes.value_or(gfx::Emitter::Sizes{r.m_vSize, {}, r.m_vSize, {}});
    return {r.m_Points ? a_rNode.m_ui8PerEmission : r.m_i32PerEmission,
            r.m_i32PerEmissionVariation,
            r.m_vBox,
            r.m_vForce,
            r.m_vDirection,
            r.m_vDirectionVariation,
            r.m_fSpeed,
            r.m_fSpeedVariation,
            sizes.m_vStart,
            sizes.m_vStartVariation,
            sizes.m_vEnd,
            sizes.m_vEndVariation};
}

void CKParticleSettings::ApplyTo(CParticlesNodeFx& a_rNode) const
{
    gfx::Emitter& rEmitter = *a_rNode.GetEmitter();
    const auto set = [this](u32 a_ui32Group, auto& a_rField, const auto& a_Value)
    {
        if (m_ui32Mask & a_ui32Group)
            a_rField = a_Value;
    };
    set(k_PerEmission, a_rNode.m_ui8PerEmission, u8(std::clamp(m_i32PerEmission, 0, 255)));
    set(k_PerEmission, rEmitter.m_i32PerEmission, m_i32PerEmission);
    set(k_PerEmissionVariation, rEmitter.m_i32PerEmissionVariation, m_i32PerEmissionVariation);
    set(k_Box, rEmitter.m_vBox, m_vBox);
    set(k_Force, rEmitter.m_vForce, m_vForce);
    set(k_Direction, rEmitter.m_vDirection, m_vDirection);
    set(k_DirectionVariation, rEmitter.m_vDirectionVariation, m_vDirectionVariation);
    set(k_Speed, rEmitter.m_fSpeed, m_fSpeed);
    set(k_SpeedVariation, rEmitter.m_fSpeedVariation, m_fSpeedVariation);
    if (!(m_ui32Mask & k_Sizes))
        return;
    if (rEmitter.m_Sizes)
        rEmitter.m_Sizes = {m_vStartSize, m_vStartSizeVariation, m_vEndSize, m_vEndSizeVariation};
    else
        rEmitter.m_vSize = m_vStartSize;
    a_rNode.ComputeBoundingRadius();
}
