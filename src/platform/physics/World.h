#pragma once

// Rigid bodies among ground that stands still or is moved by others.

#include "core/CKMath.h"

#include <memory>
#include <span>
#include <vector>

namespace physics
{

struct BodySpec
{
    bool m_bBox = false; // otherwise a ball, whose radius is the first half size
    CKVector3 m_vHalfSizes;
    f32 m_fMass = 1.0f; // 0: nothing moves it
    f32 m_fFriction = 0.5f;
    f32 m_fRestitution = 0.0f;
};

struct BodyState
{
    CKMatrix m_Place;
    CKVector3 m_vVelocity;
    CKVector3 m_vAngularVelocity; // radians per second about the world's axes
    bool m_bActive = false;       // false: it has come to rest and waits to be touched
};

class Body
{
public:
    virtual ~Body() = default;
    virtual BodyState GetState() const = 0;
    // Puts it somewhere, at rest.
    virtual void Place(const CKMatrix& a_rPlace, bool a_bActive) = 0;
};

class Ground
{
public:
    virtual ~Ground() = default; // what lay on it wakes up
    virtual void Move(const CKMatrix& a_rPlace) = 0;
};

class Joint
{
public:
    virtual ~Joint() = default;
};

struct JointSpec
{
    bool m_bHinge = false; // turns about one axis only
    Body* m_pA = nullptr;
    Body* m_pB = nullptr;  // null: the world
    CKVector3 m_vPointOnA; // in that body's frame
    CKVector3 m_vPointOnB;
    CKVector3 m_vHingeAxis; // in the frame of A
};

// Every point where a body touches something; where two bodies touch, each has its own.
struct Contact
{
    const Body* m_pBody = nullptr;
    const Body* m_pOther = nullptr; // null: ground
    CKVector3 m_vPoint;             // in the body's frame
};

// It outlives all that is in it. A body's joints go before the body.
class World
{
public:
    virtual ~World() = default;

    // Places are rigid: without scale.
    virtual std::unique_ptr<Body> AddBody(const BodySpec& a_rSpec, const CKMatrix& a_rPlace) = 0;
    virtual std::unique_ptr<Joint> AddJoint(const JointSpec& a_rSpec) = 0;
    // Triangles of three vertices each, solid from both sides; null without any. It stands until it is moved.
    virtual std::unique_ptr<Ground> AddGround(std::span<const CKVector3> a_aVertices, const CKMatrix& a_rPlace) = 0;

    // In steps of a sixtieth of a second, at most four at once; the rest of a longer time is lost.
    virtual void Advance(f32 a_fSeconds) = 0;
    virtual const std::vector<Contact>& GetContacts() const = 0; // as of the last advance
};

std::unique_ptr<World> CreateWorld(f32 a_fGravity);

} // namespace physics
