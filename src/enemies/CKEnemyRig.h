#pragma once

// What hangs on an enemy: the volumes that he is struck at and strikes with, and his effects.

#include "core/CKBodyIo.h"

class CKBoundingVolumeBase;
class CKDynBSphereProjectile;
class CParticlesNodeFx;
class CTrailNodeFx;

// Where a node hangs. The index counts the models, nodes or hot spots of the enemy's resource set.
struct CKEnemyAttachCode
{
    enum Kind : u8
    {
        k_World,
        k_Enemy, // his own node
        k_Model,
        k_Part,
        k_HotSpot,
    };

    u8 m_ui8Kind = k_World;
    u8 m_ui8Index = 0;
};
template <>
inline constexpr bool k_bPlainInFile<CKEnemyAttachCode> = true;

struct CKEnemyVolume
{
    CKBoundingVolumeBase* m_pVolume = nullptr;
    CKEnemyAttachCode m_Where = {};
    CKVector3 m_vOffset = {};
};

struct CKEnemyVolumeGroup
{
    u8 m_ui8Size = 0;
    u8 m_ui8First = 0;
};

// Borrowed from the collision service while it is needed.
struct CKEnemyAttackSphere
{
    u16 m_ui16Mask = 0;
    u8 m_ui8VolumeKind = 0;
    CKEnemyAttachCode m_Where = {};
    f32 m_fRadius = 0.6f;
    CKVector3 m_vOffset = {};
    CKDynBSphereProjectile* m_pSphere = nullptr;
};

struct CKEnemyParticles
{
    CParticlesNodeFx* m_pNode = nullptr; // all enemies share them, unless they hang on somebody
    CKEnemyAttachCode m_Where = {};
};

struct CKEnemyTrail
{
    static constexpr u8 k_ui8None = 255;

    CTrailNodeFx* m_pNode = nullptr; // all enemies share them
    u8 m_ui8Ribbon = k_ui8None;      // of the node, while he has one
};
