#pragma once

// For queries of what is around an obstacle.

#include "mechanisms/push/CKHkPushObstacle.h"
#include "world/CCollisionMeshBase.h"
#include "world/CKSrvCollision.h"

// Only the flags of the meshes change, as with other blocks.
class CKHkPushObstacle::Gone
{
public:
    explicit Gone(const CKHkPushObstacle& a_rBlock) : m_apMeshes{a_rBlock.m_pMainMesh, a_rBlock.m_pUpperMesh}
    {
        for (CCollisionMeshBase*& rpMesh : m_apMeshes)
            if (rpMesh && !(rpMesh->m_ui16Flags & CCollisionMeshBase::k_Enabled))
                rpMesh = nullptr;
        Toggle();
    }
    ~Gone() { Toggle(); }
    Gone(const Gone&) = delete;
    Gone& operator=(const Gone&) = delete;

private:
    void Toggle()
    {
        for (CCollisionMeshBase* pMesh : m_apMeshes)
            if (pMesh)
                pMesh->m_ui16Flags ^= CCollisionMeshBase::k_Enabled;
    }

    std::array<CCollisionMeshBase*, 2> m_apMeshes;
};
