#pragma once

// What callers ask the collision service, and what it answers.

#include "core/CKMath.h"

class CCollisionMeshBase;

// Which meshes a ground query sees, by their flag word, and how far above the point the ground may lie.
struct CKCollisionFilter
{
    f32 m_fTolerance1 = 0.0f;
    f32 m_fTolerance2 = 0.0f;
    u32 m_ui32Include = 1;
    u32 m_ui32Exclude = 8;
};

// The ground under a point. On moving ground, point and normal are in the mesh's own frame and move with it.
struct CKGroundHit
{
    enum Status : u32
    {
        k_Below,
        k_AboveWithin1, // the first tolerance
        k_AboveWithin2,
        k_None,
    };

    void Reset() { *this = CKGroundHit(); }
    void GetWorldPoint(CKVector3& a_rvPoint) const;
    void GetWorldNormal(CKVector3& a_rvNormal) const;

    CCollisionMeshBase* m_pMesh = nullptr;
    i32 m_i32Triangle = -1;
    CKVector3 m_vPoint;
    CKVector3 m_vNormal;    // unit, upward
    f32 m_fDistance = 0.0f; // between point and ground
    u32 m_ui32Status = k_None;
    u8 m_ui8Sector = 0;
};

struct CKRayHit
{
    void Reset() { *this = CKRayHit(); }

    f32 m_fDistance = std::numeric_limits<f32>::max(); // in lengths of the ray's vector
    CCollisionMeshBase* m_pMesh = nullptr;
    i32 m_i32Triangle = -1;
    u8 m_ui8Sector = 0;
};

struct CKEdgeHit
{
    void Reset() { *this = CKEdgeHit(); }

    f32 m_fFraction = 2.0f; // of the way; 2: none
    CKVector3 m_vPoint;
    CKVector3 m_vNormal; // the edge's own, whichever side the segment came from
    CCollisionMeshBase* m_pMesh = nullptr;
    i32 m_i32Edge = -1;
};

// How a move among walls ended.
struct MoveStepResult
{
    enum Code : i32
    {
        k_Free,
        k_Blocked, // no move is possible: the position is where it began
        k_OneWall, // stopped by one wall or slid along it
        k_Corner,  // more than one wall, the end of one, or one that overlapped the body before it moved
    };
    enum Flag : u32
    {
        k_Step = 1 << 0,     // the tops of all walls met are ground
        k_Cornered = 1 << 1, // a second wall ended the slide
    };

    CKVector3 m_vPosition;
    CKVector3 m_vPush;   // from where the body wanted to go to where it is
    CKVector3 m_vNormal; // of the first wall touched, towards the body
    u32 m_ui32Flags = 0;
    f32 m_fStepHeight = 0.0f; // of the highest top above the body's bottom
};
