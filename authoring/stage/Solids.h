#pragma once

// What is in the way, for whoever walks and for the camera.

#include "authoring/stage/Ground.h"

class CCollisionMeshBase;
class CDynamicGround;
class CKHkBase;
class CKOBB;
class CNode;

// The land as it is drawn, a fence around where one may walk, and the solid things.
void AddCollision(SampleLevel& a_rLevel, const Land& a_rLand, const Ground& a_rGround,
                  std::span<const Model::Solid> a_aSolids);
// It goes where the node goes, and carries whoever stands on it.
CDynamicGround* AddMovingPlatform(SampleLevel& a_rLevel, CNode& a_rNode, const Model::Solid& a_rPlatform);
// A low one without walls, for feet that come from any side. So far above the node.
CDynamicGround* AddStep(SampleLevel& a_rLevel, CNode& a_rNode, const CKVector2& a_vHalfSize, f32 a_fTop);
// Stops everybody while it is switched on.
CCollisionMeshBase* AddBarrier(SampleLevel& a_rLevel, const Model::Solid& a_rSolid);
// Carries those on it while it is switched on, and lets others pass below.
CCollisionMeshBase* AddFloor(SampleLevel& a_rLevel, const Model::Solid& a_rPlatform);
// What blows and bodies touch. It hangs from the owner's node, and the box lies in that.
CKOBB& AddBodyVolume(SampleLevel& a_rLevel, CKHkBase& a_rOwner, const CKBox& a_rBox, f32 a_fMargin = 0.0f);
// Whoever walks there passes below it. Solids reach a metre deeper than they say.
inline bool IsOverhead(const Model::Solid& a_rSolid, f32 a_fGround)
{
    constexpr f32 k_fFooting = 1.0f, k_fHeadroom = 2.2f;
    return a_rSolid.m_avOutline[0].y > a_fGround + k_fFooting + k_fHeadroom;
}
// Whoever finds his way by himself can do so wherever one may walk.
void AddWalkways(SampleLevel& a_rLevel, const Land& a_rLand, std::span<const Model::Solid> a_aSolids);
