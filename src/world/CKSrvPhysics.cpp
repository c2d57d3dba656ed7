#include "world/CKSrvPhysics.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "engine/CKLoadingManager.h"
#include "platform/physics/World.h"
#include "render/CSGBranch.h"
#include "world/CKPxBody.h"
#include "world/CKPxJoint.h"
#include "world/CKSrvCollision.h"

#include <algorithm>

static const CKClassDescriptor<CKSrvPhysics> s_Descriptor;

constexpr f32 k_fGravity = 10.0f;

CKSrvPhysics::CKSrvPhysics() : m_pWorld(physics::CreateWorld(k_fGravity))
{
    Pages().m_pSrvPhysics = this;
}

CKSrvPhysics::~CKSrvPhysics()
{
    Pages().m_pSrvPhysics = nullptr;
}

// In the file of a sector; sector 0 is the level itself.
template <class T, class Function>
static void ForObjects(u32 a_ui32Sector, Function a_Function)
{
    if (const CKLoadingManager* pLoadingManager = Pages().m_pLoadingManager)
        for (CKBaseObject* pObject : pLoadingManager->GetObjectsOfFile(
                 T::k_FullClassId, a_ui32Sector == 0 ? CKLevelFile::Level : CKLevelFile::Sector))
            a_Function(static_cast<T&>(*pObject));
}

void CKSrvPhysics::OnSectorLoaded(u32 a_ui32Sector)
{
    ForObjects<CKPxBody>(a_ui32Sector, [this](CKPxBody& a_rBody) { AddBody(a_rBody); });
    ForObjects<CKPxJoint>(a_ui32Sector, [this](CKPxJoint& a_rJoint) { AddJoint(a_rJoint); });
}

void CKSrvPhysics::OnSectorUnloaded(u32 a_ui32Sector)
{
    // Its meshes will have other shapes in the next sector.
    std::erase_if(m_Ground, [=](const auto& a_rItem)
                  { return a_ui32Sector == 0 || a_rItem.second.m_ui32Sector == a_ui32Sector; });
    ForObjects<CKPxBody>(a_ui32Sector, [this](CKPxBody& a_rBody) { RemoveBody(a_rBody); });
    ForObjects<CKPxJoint>(
        a_ui32Sector, [this](CKPxJoint& a_rJoint)
        { std::erase_if(m_aJoints, [&](const JointEntry& a_rEntry) { return a_rEntry.m_pObject == &a_rJoint; }); });
}

CKSrvPhysics::BodyEntry* CKSrvPhysics::FindBody(const CKPxBody* a_pBody)
{
    const auto it = std::find_if(m_aBodies.begin(), m_aBodies.end(),
                                 [&](const BodyEntry& a_rEntry) { return a_rEntry.m_pObject == a_pBody; });
    return it != m_aBodies.end() ? &*it : nullptr;
}

void CKSrvPhysics::AddBody(CKPxBody& a_rBody)
{
    if (!a_rBody.IsSound())
        return;
    BodyEntry entry;
    entry.m_pObject = &a_rBody;
    entry.m_bActive = a_rBody.m_ui32Flags & CKPxBody::k_Active;
    if (a_rBody.m_pNode)
    {
        // Bodies have no scale; their nodes may.
        a_rBody.m_pNode->UpdateWorldMatrix();
        entry.m_Start = a_rBody.m_pNode->GetWorldMatrix();
        OrthonormalizeMatrix(entry.m_Start);
        CKMatrix inverse;
        InvertMatrix(inverse, entry.m_Start);
        MultiplyMatrices(entry.m_Node, a_rBody.m_pNode->GetWorldMatrix(), inverse);
    }
    entry.m_pBody = m_pWorld->AddBody({a_rBody.m_eShape == CKPxBody::Shape::Box, a_rBody.m_vHalfSizes, a_rBody.m_fMass,
                                       a_rBody.m_fFriction, a_rBody.m_fRestitution},
                                      entry.m_Start);
    entry.m_pBody->Place(entry.m_Start, entry.m_bActive);
    a_rBody.m_Matrix = entry.m_Start;
    m_aBodies.push_back(std::move(entry));
}

void CKSrvPhysics::AddJoint(CKPxJoint& a_rJoint)
{
    const BodyEntry* pA = FindBody(a_rJoint.m_pBodyA);
    const BodyEntry* pB = FindBody(a_rJoint.m_pBodyB);
    if (a_rJoint.IsSound() && pA && (pB || !a_rJoint.m_pBodyB))
        m_aJoints.push_back(
            {&a_rJoint, m_pWorld->AddJoint({a_rJoint.m_eType == CKPxJoint::Type::Hinge, pA->m_pBody.get(),
                                            pB ? pB->m_pBody.get() : nullptr, a_rJoint.m_vPointOnA,
                                            a_rJoint.m_vPointOnB, a_rJoint.m_vHingeAxis})});
}

void CKSrvPhysics::RemoveBody(const CKPxBody& a_rBody)
{
    std::erase_if(m_aJoints, [&](const JointEntry& a_rEntry)
                  { return a_rEntry.m_pObject->m_pBodyA == &a_rBody || a_rEntry.m_pObject->m_pBodyB == &a_rBody; });
    std::erase_if(m_aBodies, [&](const BodyEntry& a_rEntry) { return a_rEntry.m_pObject == &a_rBody; });
}

void CKSrvPhysics::OnLevelRestart()
{
    for (BodyEntry& entry : m_aBodies)
    {
        entry.m_pBody->Place(entry.m_Start, entry.m_bActive);
        UpdateBody(entry);
    }
}

void CKSrvPhysics::Update(const CKTimer& a_rTimer)
{
    if (!a_rTimer.IsRunning() || m_aBodies.empty())
        return;
    UpdateGround();
    m_pWorld->Advance(a_rTimer.FrameTime());
    for (BodyEntry& entry : m_aBodies)
        if (entry.m_pObject->m_ui32Flags & CKPxBody::k_Active || entry.m_pBody->GetState().m_bActive)
            UpdateBody(entry);
    UpdateLinks();
    UpdateContacts();
}

// The triangles of a mesh and of the walls at its border, in its own frame but for the scale.
static std::vector<CKVector3> GetSurfaces(const CCollisionMeshBase& a_rMesh)
{
    const CKMatrix& rMatrix = a_rMesh.m_CurrentMatrix;
    const CKVector3 vScale = {LengthVector3(rMatrix.right), LengthVector3(rMatrix.up), LengthVector3(rMatrix.at)};
    const auto getVertex = [&](u16 a_ui16Vertex, f32 a_fRaise)
    {
        const CKVector3& v = a_rMesh.m_aVertices[a_ui16Vertex];
        return CKVector3{v.x * vScale.x, (v.y + a_fRaise) * vScale.y, v.z * vScale.z};
    };
    std::vector<CKVector3> surfaces;
    for (const CCollisionMeshBase::Triangle& triangle : a_rMesh.m_aTriangles)
        for (u16 ui16Vertex : triangle)
            surfaces.push_back(getVertex(ui16Vertex, 0.0f));
    for (const CCollisionMeshBase::Edge& edge : a_rMesh.m_aEdges)
    {
        const CKVector3 a = getVertex(edge.m_ui16A, 0.0f);
        const CKVector3 b = getVertex(edge.m_ui16B, 0.0f);
        const CKVector3 otherA = getVertex(edge.m_ui16A, edge.m_fExtentA);
        const CKVector3 otherB = getVertex(edge.m_ui16B, edge.m_fExtentB);
        if (edge.m_fExtentA != 0.0f)
            surfaces.insert(surfaces.end(), {a, b, otherA});
        if (edge.m_fExtentB != 0.0f)
            surfaces.insert(surfaces.end(), {b, otherB, otherA});
    }
    return surfaces;
}

void CKSrvPhysics::UpdateGround()
{
    for (auto& [pMesh, entry] : m_Ground)
        entry.m_bEnabled = false;
    if (const CKSrvCollision* pCollision = Pages().m_pSrvCollision)
        pCollision->ForMeshes(CCollisionMeshBase::k_Enabled, 0,
                              [this](const CCollisionMeshBase& a_rMesh) { PlaceGround(a_rMesh); });
    std::erase_if(m_Ground, [](const auto& a_rItem) { return !a_rItem.second.m_bEnabled; });
}

void CKSrvPhysics::PlaceGround(const CCollisionMeshBase& a_rMesh)
{
    CKMatrix place = a_rMesh.m_CurrentMatrix;
    OrthonormalizeMatrix(place);
    const auto [it, bNew] = m_Ground.try_emplace(&a_rMesh);
    GroundEntry& rEntry = it->second;
    if (bNew)
        rEntry = {m_pWorld->AddGround(GetSurfaces(a_rMesh), place), a_rMesh.GetSectorNumber()};
    else if (rEntry.m_pGround)
        rEntry.m_pGround->Move(place);
    rEntry.m_bEnabled = true;
}

void CKSrvPhysics::UpdateBody(BodyEntry& a_rEntry)
{
    CKPxBody& rBody = *a_rEntry.m_pObject;
    const physics::BodyState state = a_rEntry.m_pBody->GetState();
    rBody.m_Matrix = state.m_Place;
    rBody.m_vVelocity = state.m_vVelocity;
    rBody.m_vAngularVelocity = state.m_vAngularVelocity;
    rBody.m_ui32Flags =
        state.m_bActive ? rBody.m_ui32Flags | CKPxBody::k_Active : rBody.m_ui32Flags & ~CKPxBody::k_Active;
    if (!rBody.m_pNode)
        return;
    CKMatrix node;
    MultiplyMatrices(node, a_rEntry.m_Node, rBody.m_Matrix);
    if (CSGBranch* pParent = rBody.m_pNode->m_pParent)
    {
        pParent->UpdateWorldMatrix();
        CKMatrix inverse;
        InvertMatrix(inverse, pParent->GetWorldMatrix());
        MultiplyMatrices(node, node, inverse);
    }
    rBody.m_pNode->SetModellingMatrix(node);
}

void CKSrvPhysics::UpdateLinks()
{
    for (BodyEntry& entry : m_aBodies)
        entry.m_pObject->m_aLinks.clear();
    for (const JointEntry& entry : m_aJoints)
    {
        const CKPxJoint& rJoint = *entry.m_pObject;
        CKPxBody* pA = rJoint.m_pBodyA;
        CKPxBody* pB = rJoint.m_pBodyB;
        const CKVector3 vOnA = TransformVector(pA->m_Matrix, rJoint.m_vPointOnA);
        const CKVector3 vOnB = pB ? TransformVector(pB->m_Matrix, rJoint.m_vPointOnB) : rJoint.m_vPointOnB;
        pA->m_aLinks.push_back({vOnA, pB, vOnB});
        if (pB)
            pB->m_aLinks.push_back({vOnB, pA, vOnA});
    }
}

void CKSrvPhysics::UpdateContacts()
{
    const auto getObject = [this](const physics::Body* a_pBody) -> CKPxBody*
    {
        for (const BodyEntry& entry : m_aBodies)
            if (entry.m_pBody.get() == a_pBody)
                return entry.m_pObject;
        return nullptr;
    };
    for (BodyEntry& entry : m_aBodies)
        entry.m_pObject->m_aContacts.clear();
    for (const physics::Contact& contact : m_pWorld->GetContacts())
        getObject(contact.m_pBody)->m_aContacts.push_back({contact.m_vPoint, getObject(contact.m_pOther)});
}
