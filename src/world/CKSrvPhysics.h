#pragma once

// Lets the level's rigid bodies fall, roll and swing among the same ground that everybody walks on.

#include "core/CKBaseObject.h"
#include "core/CKMath.h"

#include <memory>
#include <unordered_map>
#include <vector>

class CCollisionMeshBase;
class CKPxBody;
class CKPxJoint;

namespace physics
{
class Body;
class Ground;
class Joint;
class World;
} // namespace physics

class CKSrvPhysics : public CKClass<CKSrvPhysics, CKSrvBase, 1, 15>
{
public:
    CKSrvPhysics();
    ~CKSrvPhysics() override;

    void OnLevelRestart() override; // everything goes back to where it began
    void OnSectorLoaded(u32 a_ui32Sector) override;
    void OnSectorUnloaded(u32 a_ui32Sector) override;
    void Update(const CKTimer& a_rTimer) override;

    // A body begins where its node is; a joint comes after its bodies. Those that aren't sound are left out.
    void AddBody(CKPxBody& a_rBody);
    void AddJoint(CKPxJoint& a_rJoint);
    void RemoveBody(const CKPxBody& a_rBody); // with its joints

private:
    struct BodyEntry
    {
        CKPxBody* m_pObject = nullptr;
        CKMatrix m_Start;
        CKMatrix m_Node; // in the body's frame
        bool m_bActive = false;
        std::unique_ptr<physics::Body> m_pBody;
    };
    struct JointEntry
    {
        CKPxJoint* m_pObject = nullptr;
        std::unique_ptr<physics::Joint> m_pJoint;
    };
    struct GroundEntry
    {
        std::unique_ptr<physics::Ground> m_pGround;
        u32 m_ui32Sector = 0;
        bool m_bEnabled = false;
    };

    BodyEntry* FindBody(const CKPxBody* a_pBody);
    void UpdateGround();
    void PlaceGround(const CCollisionMeshBase& a_rMesh);
    void UpdateBody(BodyEntry& a_rEntry);
    void UpdateLinks();
    void UpdateContacts();

    std::unique_ptr<physics::World> m_pWorld;
    std::vector<BodyEntry> m_aBodies;
    std::vector<JointEntry> m_aJoints;
    std::unordered_map<const CCollisionMeshBase*, GroundEntry> m_Ground;
};
