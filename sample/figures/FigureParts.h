#pragma once

// What a villager is made of: a skeleton, meshes and clips. It stands at the origin and faces along z; its left is +x.

#include "platform/gfx/Hierarchy.h"
#include "platform/gfx/Mesh.h"

namespace figure
{

enum Bone : u8 // depth first
{
    k_Pelvis,
    k_Chest,
    k_Head,
    k_LeftArm,
    k_LeftForearm,
    k_LeftHand,
    k_Load, // what hangs from the left hand
    k_RightArm,
    k_RightForearm,
    k_RightHand,
    k_LeftThigh,
    k_LeftShin,
    k_LeftFoot,
    k_RightThigh,
    k_RightShin,
    k_RightFoot,
    k_BoneCount,
    k_NoParent = k_BoneCount,
};

// As the mesh is made: upright, arms and legs hanging straight, no bone turned.
struct Joint
{
    Bone m_eParent;
    CKVector3 m_vPlace;
};
constexpr Joint k_aJoints[k_BoneCount] = {
    {k_NoParent, {0, 0.80f, 0}},           // pelvis
    {k_Pelvis, {0, 0.95f, 0}},             // chest
    {k_Chest, {0, 1.29f, 0}},              // head
    {k_Chest, {0.205f, 1.19f, 0}},         // left shoulder
    {k_LeftArm, {0.205f, 0.98f, 0}},       // elbow
    {k_LeftForearm, {0.205f, 0.79f, 0}},   // wrist
    {k_LeftHand, {0.205f, 0.72f, 0}},      // grip
    {k_Chest, {-0.205f, 1.19f, 0}},        // right shoulder
    {k_RightArm, {-0.205f, 0.98f, 0}},     // elbow
    {k_RightForearm, {-0.205f, 0.79f, 0}}, // wrist
    {k_Pelvis, {0.095f, 0.75f, 0}},        // left hip
    {k_LeftThigh, {0.095f, 0.42f, 0}},     // knee
    {k_LeftShin, {0.095f, 0.09f, 0}},      // ankle
    {k_Pelvis, {-0.095f, 0.75f, 0}},       // right hip
    {k_RightThigh, {-0.095f, 0.42f, 0}},   // knee
    {k_RightShin, {-0.095f, 0.09f, 0}},    // ankle
};

// An arm or a leg.
struct Limb
{
    Bone m_eUpper, m_eLower, m_eEnd;
};
struct Side
{
    f32 m_fSign; // of x
    Limb m_Arm, m_Leg;
};
constexpr Side k_Left = {1, {k_LeftArm, k_LeftForearm, k_LeftHand}, {k_LeftThigh, k_LeftShin, k_LeftFoot}};
constexpr Side k_Right = {-1, {k_RightArm, k_RightForearm, k_RightHand}, {k_RightThigh, k_RightShin, k_RightFoot}};

enum class Head : u8
{
    Cap,
    StrawHat,
    Plaits,
    Bun,
};
enum class Load : u8
{
    Lantern,
    Basket,
};
struct Look
{
    CKColour m_Tunic, m_Trousers, m_Trim, m_Hair, m_Skin; // trim: scarf, hem, cuffs and cap
    Head m_eHead;
    Load m_eLoad;
    bool m_bBeard = false;
};

std::vector<gfx::Hierarchy::Node> MakeSkeleton();
gfx::Ref<gfx::Mesh> MakeBody(const Look& a_rLook, f32 a_fDetail = 1.0f); // less for crowds
// These hang from the origin.
gfx::Ref<gfx::Mesh> MakeLoad(Load a_eLoad);
gfx::Ref<gfx::Mesh> MakeLanternGlass(); // shines by itself

// How far two steps take it, in metres.
constexpr f32 k_fWalkStride = 1.05f;
constexpr f32 k_fRunStride = 2.1f;
constexpr f32 k_fStrideSeconds = 0.9f; // as the clips have it
gfx::Clip MakeIdle();
gfx::Clip MakeWave();
gfx::Clip MakeTelling(); // with one hand
gfx::Clip MakeChat();    // tells something, and listens
gfx::Clip MakeWalk();
gfx::Clip MakeRun();
gfx::Clip MakeCheer(); // with empty hands
// The right hand takes something and holds it up. It has hold of it after this share of the clip; on the way back it
// lets go as long before the end.
constexpr f32 k_fLiftSeconds = 1.5f;
constexpr f32 k_fGrasp = 0.45f;
gfx::Clip MakeLift(const CKVector3& a_vThing, bool a_bBack);
gfx::Clip MakeHold();

} // namespace figure
