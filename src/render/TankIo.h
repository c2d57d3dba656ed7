#pragma once

// How particle tanks lie in files.

#include "core/CKBodyIo.h"
#include "platform/gfx/ParticleTank.h"

#include <memory>

template <>
inline constexpr bool k_bPlainInFile<gfx::UvRect> = true;

// What is stored of a tank's particles, in the order of the bits. The first nine are the arrays of ParticleTank::Array;
// what follows is the same for all particles.
enum ParticleData : u32
{
    k_ParticleArrays = (1 << 9) - 1,
    k_ParticleSize = 1 << 9,
    k_ParticleColour = 1 << 10,
    k_ParticleMatrix = 1 << 11,
    k_ParticleRotation = 1 << 12,
    k_ParticleCornerColours = 1 << 13,
    k_ParticleUvRect = 1 << 14,
    k_ParticleCornerUvs = 1 << 15,
};

u32 GetParticleArrays(const gfx::ParticleTank& a_rTank); // that it has
// False or null, and damage, when the file announces more particles than there can be: here, or with all others.
constexpr u32 k_ui32MostParticles = 0x10000;
bool CheckParticleCount(CKBodyIo& a_rIo, u32 a_ui32Count);
std::unique_ptr<gfx::ParticleTank> CreateParticleTank(CKBodyIo& a_rIo, u32 a_ui32Capacity, u32 a_ui32Arrays);
void TransferParticles(CKBodyIo& a_rIo, gfx::ParticleTank& a_rTank, u32 a_ui32Data);

// The whole tank with its material. Null when it can't exist.
void TransferBody(CKBodyIo& a_rIo, std::unique_ptr<gfx::ParticleTank>& a_rpTank);
