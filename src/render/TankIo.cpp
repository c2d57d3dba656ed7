#include "render/TankIo.h"

#include "render/MaterialIo.h"

#include <algorithm>

namespace
{
// For the tank's whole capacity. An array that the tank lacks is passed over.
template <class T>
void TransferArray(CKBodyIo& a_rIo, std::vector<T>& a_raArray, u32 a_ui32Capacity)
{
    std::vector<T> aUnused(a_raArray.empty() ? a_ui32Capacity : 0);
    std::vector<T>& raArray = a_raArray.empty() ? aUnused : a_raArray;
    a_rIo.Elements(raArray, a_ui32Capacity);
    raArray.resize(a_ui32Capacity); // also when the file ends too early
}
} // namespace

u32 GetParticleArrays(const gfx::ParticleTank& a_rTank)
{
    u32 arrays = 0;
    auto note = [&arrays](const auto& a_aArray, u32 a_ui32Array) { arrays |= a_aArray.empty() ? 0 : a_ui32Array; };
    note(a_rTank.m_aPositions, gfx::ParticleTank::k_Positions);
    note(a_rTank.m_aColours, gfx::ParticleTank::k_Colours);
    note(a_rTank.m_aSizes, gfx::ParticleTank::k_Sizes);
    note(a_rTank.m_aMatrices, gfx::ParticleTank::k_Matrices);
    note(a_rTank.m_aNormals, gfx::ParticleTank::k_Normals);
    note(a_rTank.m_afRotations, gfx::ParticleTank::k_Rotations);
    note(a_rTank.m_aCornerColours, gfx::ParticleTank::k_CornerColours);
    note(a_rTank.m_aUvRects, gfx::ParticleTank::k_UvRects);
    note(a_rTank.m_aCornerUvs, gfx::ParticleTank::k_CornerUvs);
    return arrays;
}

void TransferParticles(CKBodyIo& a_rIo, gfx::ParticleTank& a_rTank, u32 a_ui32Data)
{
    auto array = [&](u32 a_ui32Array, auto& a_raArray)
    {
        if (a_ui32Data & a_ui32Array)
            TransferArray(a_rIo, a_raArray, a_rTank.GetCapacity());
    };
    array(gfx::ParticleTank::k_Positions, a_rTank.m_aPositions);
    array(gfx::ParticleTank::k_Colours, a_rTank.m_aColours);
    array(gfx::ParticleTank::k_Sizes, a_rTank.m_aSizes);
    array(gfx::ParticleTank::k_Matrices, a_rTank.m_aMatrices);
    array(gfx::ParticleTank::k_Normals, a_rTank.m_aNormals);
    array(gfx::ParticleTank::k_Rotations, a_rTank.m_afRotations);
    array(gfx::ParticleTank::k_CornerColours, a_rTank.m_aCornerColours);
    array(gfx::ParticleTank::k_UvRects, a_rTank.m_aUvRects);
    array(gfx::ParticleTank::k_CornerUvs, a_rTank.m_aCornerUvs);

    if (a_ui32Data & k_ParticleSize)
        a_rIo.Fields(a_rTank.m_vSize);
    if (a_ui32Data & k_ParticleColour)
    {
        a_rIo.Fields(a_rTank.m_aCornerColour[0]);
        a_rTank.SetColour(a_rTank.m_aCornerColour[0]);
    }
    if (a_ui32Data & k_ParticleMatrix)
    {
        CKMatrix matrix = a_rTank.m_Matrix.value_or(CKMatrix());
        a_rIo.Fields(matrix);
        a_rTank.m_Matrix = matrix;
    }
    if (a_ui32Data & k_ParticleRotation)
        a_rIo.Fields(a_rTank.m_fRotation);
    if (a_ui32Data & k_ParticleCornerColours)
        a_rIo.Fields(a_rTank.m_aCornerColour);
    if (a_ui32Data & k_ParticleUvRect)
    {
        const CKVector2& rvTopLeft = a_rTank.m_aCornerUv[0];
        const CKVector2& rvBottomRight = a_rTank.m_aCornerUv[2];
        gfx::UvRect rect = {rvTopLeft.x, rvTopLeft.y, rvBottomRight.x, rvBottomRight.y};
        a_rIo.Fields(rect);
        a_rTank.SetUvRect(rect);
    }
    if (a_ui32Data & k_ParticleCornerUvs)
        a_rIo.Fields(a_rTank.m_aCornerUv);
}

bool CheckParticleCount(CKBodyIo& a_rIo, u32 a_ui32Count)
{
    if (a_ui32Count <= k_ui32MostParticles && gfx::CanAfford(gfx::GetParticleCost(a_ui32Count)))
        return true;
    a_rIo.MarkDamaged("announces more particles than there can be");
    return false;
}

std::unique_ptr<gfx::ParticleTank> CreateParticleTank(CKBodyIo& a_rIo, u32 a_ui32Capacity, u32 a_ui32Arrays)
{
    if (!CheckParticleCount(a_rIo, a_ui32Capacity))
        return nullptr;
    return std::make_unique<gfx::ParticleTank>(a_ui32Capacity, a_ui32Arrays);
}

void TransferBody(CKBodyIo& a_rIo, std::unique_ptr<gfx::ParticleTank>& a_rpTank)
{
    u32 capacity = a_rpTank ? a_rpTank->GetCapacity() : 0;
    u32 data = k_ParticleSize | k_ParticleRotation | k_ParticleCornerColours | k_ParticleCornerUvs;
    if (a_rpTank)
        data |= GetParticleArrays(*a_rpTank) | (a_rpTank->m_Matrix ? u32(k_ParticleMatrix) : 0);
    a_rIo.Fields(capacity, data);
    if (a_rIo.IsReading())
        a_rpTank = CreateParticleTank(a_rIo, capacity, data & k_ParticleArrays);
    if (!a_rpTank)
        return;
    gfx::ParticleTank& rTank = *a_rpTank;
    TransferParticles(a_rIo, rTank, data);
    a_rIo.Fields(rTank.m_ui32Active, rTank.m_pMaterial, rTank.m_eSource, rTank.m_eDestination);
    rTank.m_ui32Active = std::min(rTank.m_ui32Active, capacity);
}
