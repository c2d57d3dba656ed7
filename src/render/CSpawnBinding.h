#pragma once

// What makes a scene node a copy of a spawn pool: it fades with the distance, and sways by itself or when it is
// touched.

#include "core/CKMath.h"

class CKBodyIo;
class CKSpawnPool;
class CKSpawnPoolParams;
class CNode;
struct CKTimer;
struct CRenderView;
struct CSpawnToucher;

class CSpawnBinding
{
public:
    void TransferBody(CKBodyIo& a_rIo);
    void Reset(const CNode& a_rNode); // the node is at rest where it stands now

    // Once in a picture. One that is visible is also faded and moved.
    bool IsVisible(CNode& a_rNode, const CRenderView& a_rView);
    // Queues all its geometries; with a sphere, they are sorted by that one.
    static void DrawNode(CNode& a_rNode, const CRenderView& a_rView, const CKSphere* a_pWorldSphere);

    CKSpawnPool* m_pSpawnPool = nullptr;
    u32 m_ui32Variant = 0;
    CKSphere m_LocalSphere;
    CKSphere m_WorldSphere;
    CKBox m_TouchBox; // in the world

private:
    static constexpr i32 k_i32NoSlot = -1;

    static void Fade(CNode& a_rNode, u8 a_ui8Alpha);
    void React(CNode& a_rNode, CKSpawnPoolParams& a_rReaction, const CKTimer& a_rTimer);
    bool CheckTouch(CKSpawnPoolParams& a_rReaction);
    bool IsTouchedBy(const CSpawnToucher& a_rToucher) const;
    void Push(CKSpawnPoolParams& a_rReaction);
    void UpdateReaction(CNode& a_rNode, CKSpawnPoolParams& a_rReaction, const CKTimer& a_rTimer);
    void Place(CNode& a_rNode, const CKMatrix& a_rModelling);

    i32 m_i32ReactionSlot = k_i32NoSlot;
    CKMatrix m_RestMatrix;
    const CSpawnToucher* m_pToucher = nullptr; // who is in the box
    bool m_bReleased = false;                  // it has left, and the node still sways
    bool m_bDisplaced = false;                 // not at rest
    CKVector3 m_vPushDirection = {1.0f, 0.0f, 0.0f};
};
