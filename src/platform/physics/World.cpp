#include "platform/physics/World.h"

#include <btBulletDynamicsCommon.h>

#include <algorithm>

namespace physics
{
namespace
{
btVector3 ToBullet(const CKVector3& a_v)
{
    return {a_v.x, a_v.y, a_v.z};
}
CKVector3 FromBullet(const btVector3& a_v)
{
    return {a_v.x(), a_v.y(), a_v.z()};
}
btTransform ToBullet(const CKMatrix& a_rMatrix)
{
    const CKVector3& x = a_rMatrix.right;
    const CKVector3& y = a_rMatrix.up;
    const CKVector3& z = a_rMatrix.at;
    return btTransform(btMatrix3x3(x.x, y.x, z.x, x.y, y.y, z.y, x.z, y.z, z.z), ToBullet(a_rMatrix.position));
}
CKMatrix FromBullet(const btTransform& a_rTransform)
{
    CKMatrix matrix;
    matrix.right = FromBullet(a_rTransform.getBasis().getColumn(0));
    matrix.up = FromBullet(a_rTransform.getBasis().getColumn(1));
    matrix.at = FromBullet(a_rTransform.getBasis().getColumn(2));
    matrix.position = FromBullet(a_rTransform.getOrigin());
    matrix.flags = CKMatrix::k_ui32Orthonormal;
    return matrix;
}

class BulletBody final : public Body
{
public:
    BulletBody(btDiscreteDynamicsWorld& a_rWorld, const BodySpec& a_rSpec, const CKMatrix& a_rPlace)
        : m_rWorld(a_rWorld), m_Motion(ToBullet(a_rPlace))
    {
        if (a_rSpec.m_bBox)
            m_pShape = std::make_unique<btBoxShape>(ToBullet(a_rSpec.m_vHalfSizes));
        else
            m_pShape = std::make_unique<btSphereShape>(a_rSpec.m_vHalfSizes.x);
        btVector3 inertia(0.0f, 0.0f, 0.0f);
        if (a_rSpec.m_fMass > 0.0f)
            m_pShape->calculateLocalInertia(a_rSpec.m_fMass, inertia);
        btRigidBody::btRigidBodyConstructionInfo info(a_rSpec.m_fMass, &m_Motion, m_pShape.get(), inertia);
        info.m_friction = a_rSpec.m_fFriction;
        info.m_restitution = a_rSpec.m_fRestitution;
        m_pBody = std::make_unique<btRigidBody>(info);
        m_pBody->setUserPointer(this);
        // Ground has no thickness: a body that is fast for its size is followed along its way.
        const CKVector3& vHalf = a_rSpec.m_vHalfSizes;
        const f32 thinnest = a_rSpec.m_bBox ? std::min({vHalf.x, vHalf.y, vHalf.z}) : vHalf.x;
        m_pBody->setCcdMotionThreshold(thinnest * 0.5f);
        m_pBody->setCcdSweptSphereRadius(thinnest * 0.5f);
        m_rWorld.addRigidBody(m_pBody.get());
    }
    ~BulletBody() override { m_rWorld.removeRigidBody(m_pBody.get()); }

    BodyState GetState() const override
    {
        btTransform place;
        m_Motion.getWorldTransform(place);
        return {FromBullet(place), FromBullet(m_pBody->getLinearVelocity()), FromBullet(m_pBody->getAngularVelocity()),
                m_pBody->isActive() && !m_pBody->isStaticObject()};
    }
    void Place(const CKMatrix& a_rPlace, bool a_bActive) override
    {
        const btTransform place = ToBullet(a_rPlace);
        m_Motion.setWorldTransform(place);
        m_pBody->setLinearVelocity({0.0f, 0.0f, 0.0f});
        m_pBody->setAngularVelocity({0.0f, 0.0f, 0.0f});
        m_pBody->setCenterOfMassTransform(place);
        m_pBody->clearForces();
        m_pBody->setDeactivationTime(0.0f);
        m_pBody->forceActivationState(a_bActive ? ACTIVE_TAG : ISLAND_SLEEPING);
        m_rWorld.updateSingleAabb(m_pBody.get());
    }

    btRigidBody& GetRigidBody() { return *m_pBody; }

private:
    btDiscreteDynamicsWorld& m_rWorld;
    std::unique_ptr<btConvexShape> m_pShape;
    btDefaultMotionState m_Motion;
    std::unique_ptr<btRigidBody> m_pBody;
};

class BulletGround final : public Ground
{
public:
    BulletGround(btDiscreteDynamicsWorld& a_rWorld, std::span<const CKVector3> a_aVertices, const CKMatrix& a_rPlace)
        : m_rWorld(a_rWorld), m_Motion(ToBullet(a_rPlace))
    {
        for (std::size_t i = 0; i + 2 < a_aVertices.size(); i += 3)
            m_Triangles.addTriangle(ToBullet(a_aVertices[i]), ToBullet(a_aVertices[i + 1]),
                                    ToBullet(a_aVertices[i + 2]));
        m_pShape = std::make_unique<btBvhTriangleMeshShape>(&m_Triangles, true);
        btRigidBody::btRigidBodyConstructionInfo info(0.0f, &m_Motion, m_pShape.get());
        info.m_friction = info.m_restitution = 1.0f; // those of two that touch are multiplied: the body's count
        m_pBody = std::make_unique<btRigidBody>(info);
        m_rWorld.addRigidBody(m_pBody.get());
    }
    ~BulletGround() override
    {
        m_rWorld.removeRigidBody(m_pBody.get());
        for (int i = 0; i < m_rWorld.getNumCollisionObjects(); ++i)
            m_rWorld.getCollisionObjectArray()[i]->activate();
    }

    void Move(const CKMatrix& a_rPlace) override
    {
        const btTransform place = ToBullet(a_rPlace);
        if (!m_pBody->isKinematicObject() && !(place == m_pBody->getWorldTransform()))
        {
            m_pBody->setCollisionFlags(m_pBody->getCollisionFlags() | btCollisionObject::CF_KINEMATIC_OBJECT);
            m_pBody->forceActivationState(DISABLE_DEACTIVATION);
        }
        m_Motion.setWorldTransform(place);
    }

private:
    btDiscreteDynamicsWorld& m_rWorld;
    btTriangleMesh m_Triangles;
    std::unique_ptr<btBvhTriangleMeshShape> m_pShape;
    btDefaultMotionState m_Motion;
    std::unique_ptr<btRigidBody> m_pBody;
};

class BulletJoint final : public Joint
{
public:
    BulletJoint(btDiscreteDynamicsWorld& a_rWorld, const JointSpec& a_rSpec) : m_rWorld(a_rWorld)
    {
        btRigidBody& rA = static_cast<BulletBody*>(a_rSpec.m_pA)->GetRigidBody();
        btRigidBody& rB =
            a_rSpec.m_pB ? static_cast<BulletBody*>(a_rSpec.m_pB)->GetRigidBody() : btTypedConstraint::getFixedBody();
        const btVector3 onA = ToBullet(a_rSpec.m_vPointOnA);
        const btVector3 onB = ToBullet(a_rSpec.m_vPointOnB);
        if (a_rSpec.m_bHinge)
        {
            const btVector3 axis = ToBullet(a_rSpec.m_vHingeAxis).normalized();
            const btVector3 worldAxis = rA.getWorldTransform().getBasis() * axis;
            m_pConstraint = std::make_unique<btHingeConstraint>(
                rA, rB, onA, onB, axis, rB.getWorldTransform().getBasis().transpose() * worldAxis);
        }
        else
            m_pConstraint = std::make_unique<btPoint2PointConstraint>(rA, rB, onA, onB);
        m_rWorld.addConstraint(m_pConstraint.get(), true);
        rA.activate();
        rB.activate();
    }
    ~BulletJoint() override { m_rWorld.removeConstraint(m_pConstraint.get()); }

private:
    btDiscreteDynamicsWorld& m_rWorld;
    std::unique_ptr<btTypedConstraint> m_pConstraint;
};

// Each pair of things that are near each other takes two kilobytes, and bodies in a heap make millions of pairs.
class LimitedPairCache final : public btHashedOverlappingPairCache
{
public:
    btBroadphasePair* addOverlappingPair(btBroadphaseProxy* a_pA, btBroadphaseProxy* a_pB) override
    {
        constexpr int k_MostPairs = 16384;
        return getNumOverlappingPairs() < k_MostPairs ? btHashedOverlappingPairCache::addOverlappingPair(a_pA, a_pB)
                                                      : nullptr;
    }
};

class DynamicsWorld final : public btDiscreteDynamicsWorld
{
public:
    using btDiscreteDynamicsWorld::btDiscreteDynamicsWorld;
    using btDiscreteDynamicsWorld::releasePredictiveContacts;
};

class BulletWorld final : public World
{
public:
    explicit BulletWorld(f32 a_fGravity) { m_World.setGravity({0.0f, -a_fGravity, 0.0f}); }

    std::unique_ptr<Body> AddBody(const BodySpec& a_rSpec, const CKMatrix& a_rPlace) override
    {
        return std::make_unique<BulletBody>(m_World, a_rSpec, a_rPlace);
    }
    std::unique_ptr<Joint> AddJoint(const JointSpec& a_rSpec) override
    {
        return std::make_unique<BulletJoint>(m_World, a_rSpec);
    }
    std::unique_ptr<Ground> AddGround(std::span<const CKVector3> a_aVertices, const CKMatrix& a_rPlace) override
    {
        return a_aVertices.empty() ? nullptr : std::make_unique<BulletGround>(m_World, a_aVertices, a_rPlace);
    }

    void Advance(f32 a_fSeconds) override
    {
        constexpr int k_MostSteps = 4;
        constexpr f32 k_fStep = 1.0f / 60.0f;
        m_World.stepSimulation(a_fSeconds, k_MostSteps, k_fStep);
        m_World.releasePredictiveContacts(); // those of fast bodies would outlast a body that is removed
        m_aContacts.clear();
        for (int i = 0; i < m_Dispatcher.getNumManifolds(); ++i)
        {
            const btPersistentManifold& rManifold = *m_Dispatcher.getManifoldByIndexInternal(i);
            const auto* pA = static_cast<const Body*>(rManifold.getBody0()->getUserPointer());
            const auto* pB = static_cast<const Body*>(rManifold.getBody1()->getUserPointer());
            for (int j = 0; j < rManifold.getNumContacts(); ++j)
            {
                const btManifoldPoint& rPoint = rManifold.getContactPoint(j);
                if (rPoint.getDistance() > 0.0f)
                    continue;
                if (pA)
                    m_aContacts.push_back({pA, pB, FromBullet(rPoint.m_localPointA)});
                if (pB)
                    m_aContacts.push_back({pB, pA, FromBullet(rPoint.m_localPointB)});
            }
        }
    }
    const std::vector<Contact>& GetContacts() const override { return m_aContacts; }

private:
    // The library's own choice takes megabytes. What doesn't fit comes from the heap.
    static btDefaultCollisionConstructionInfo GetPoolSizes()
    {
        btDefaultCollisionConstructionInfo sizes;
        sizes.m_defaultMaxPersistentManifoldPoolSize = sizes.m_defaultMaxCollisionAlgorithmPoolSize = 256;
        return sizes;
    }

    btDefaultCollisionConfiguration m_Configuration{GetPoolSizes()};
    btCollisionDispatcher m_Dispatcher{&m_Configuration};
    LimitedPairCache m_Pairs;
    btDbvtBroadphase m_Broadphase{&m_Pairs};
    btSequentialImpulseConstraintSolver m_Solver;
    DynamicsWorld m_World{&m_Dispatcher, &m_Broadphase, &m_Solver, &m_Configuration};
    std::vector<Contact> m_aContacts;
};
} // namespace

std::unique_ptr<World> CreateWorld(f32 a_fGravity)
{
    return std::make_unique<BulletWorld>(a_fGravity);
}

} // namespace physics
