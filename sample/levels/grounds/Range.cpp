// Corner F: a plate for each kind of thing that flies. What is thrown crosses the lawn, or comes right at the plate.

#include "authoring/Effects.h"
#include "authoring/Sprites.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "levelobjects/CKHkPxObject.h"
#include "levelobjects/projectiles/CKBomb.h"
#include "levelobjects/projectiles/CKProjectileTypeFromExplosion.h"
#include "levelobjects/projectiles/CKProjectileTypeScrap.h"
#include "levelobjects/projectiles/CKProjectileTypeSplineLock.h"
#include "levelobjects/projectiles/CKProjectileTypeTargetLock.h"
#include "levelobjects/projectiles/CKSandal.h"
#include "render/CKBoundingSphere.h"
#include "render/CSGRootNode.h"
#include "sample/levels/grounds/Grounds.h"
#include "sample/props/Furniture.h"
#include "showcase/CKHkShowDuck.h"
#include "showcase/CKHkShowLauncher.h"
#include "showcase/CKHkShowSwing.h"
#include "world/CKPxBody.h"
#include "world/CKPxJoint.h"
#include "world/CKSrvPhysics.h"
#include "world/CKVolumeMask.h"

namespace
{
using Way = CKHkShowLauncher::Way;

class Range
{
public:
    Range(Workshop& a_rShop, const Place& a_rMiddle) : m_rShop(a_rShop), m_Middle(a_rMiddle) {}

    void AddLaunchers();
    void AddSwing();

private:
    static constexpr f32 k_fFront = 5.6f; // where the plates are

    template <class Show>
    Show& AddPlate(const CKVector2& a_vPlace, u32 a_ui32Ring, f32 a_fInterval);
    CKHkShowLauncher& AddLauncher(CKProjectileTypeBase& a_rType, const CKVector2& a_vPlate, u32 a_ui32Ring,
                                  const CKVector3& a_vFrom, const CKVector3& a_vTo, f32 a_fSpeed);
    CKHkShowDuck& AddDuck();

    Workshop& m_rShop;
    Stage& m_rStage = m_rShop.m_Stage;
    SampleLevel& m_rLevel = m_rShop.m_rLevel;
    const Place m_Middle;
};

template <class Show>
Show& Range::AddPlate(const CKVector2& a_vPlace, u32 a_ui32Ring, f32 a_fInterval)
{
    const Place plate = m_rStage.Put(MakePlate(Rgb(a_ui32Ring)), m_Middle.At(a_vPlace.x, a_vPlace.y));
    auto& rShow = *m_rLevel.AddActor<Show>();
    rShow.m_Plate = {plate.m_vPoint, k_fPlateRadius};
    rShow.m_fInterval = a_fInterval;
    return rShow;
}

// The point is seen from the corner's middle, like the place of the plate.
CKHkShowLauncher& Range::AddLauncher(CKProjectileTypeBase& a_rType, const CKVector2& a_vPlate, u32 a_ui32Ring,
                                     const CKVector3& a_vFrom, const CKVector3& a_vTo, f32 a_fSpeed)
{
    constexpr f32 k_fInterval = 1.8f;
    auto& rLauncher = AddPlate<CKHkShowLauncher>(a_vPlate, a_ui32Ring, k_fInterval);
    rLauncher.m_pType = &a_rType;
    rLauncher.m_vFrom = m_Middle.ToWorld(a_vFrom);
    rLauncher.m_vTo = m_Middle.ToWorld(a_vTo) - m_Middle.m_vPoint;
    rLauncher.m_fSpeed = a_fSpeed;
    return rLauncher;
}

CKHkShowDuck& Range::AddDuck()
{
    Model duck;
    duck.AddBox(k_Timber, {0, 0, 0}, {0.9f, 0.08f, 0.3f});
    duck.AddEgg({Stuff::Plain, k_Yellow}, {0, 0.4f, 0}, {0.5f, 0.34f, 0.1f}, 10);
    duck.AddEgg({Stuff::Plain, k_Yellow}, {0.36f, 0.82f, 0}, {0.22f, 0.22f, 0.1f}, 9);
    duck.AddEgg({Stuff::Plain, k_Red}, {0.6f, 0.8f, 0}, {0.14f, 0.06f, 0.07f}, 6);
    auto& rDuck = *m_rLevel.AddActor<CKHkShowDuck>();
    rDuck.m_vFrom = m_Middle.ToWorld({-1.0f, 0.05f, -6.5f});
    rDuck.m_vTo = m_Middle.ToWorld({11.0f, 0.05f, -6.5f});
    rDuck.m_pNode = m_rStage.AddMovable(duck, *m_rLevel.m_pSceneRoot, {rDuck.m_vFrom});
    auto& rTarget = *m_rLevel.New<CKBoundingSphere>();
    rTarget.m_fRadius = 0.55f;
    rTarget.m_ui8VolumeKind = VolumeKind::k_Thing;
    rTarget.m_ui8VolumeFlags = CKBoundingVolumeBase::k_Enabled | CKBoundingVolumeBase::k_Target;
    rTarget.m_pOwner = &rDuck;
    rTarget.SetPosition({0, 0.5f, 0});
    rDuck.m_pNode->AddChild(rTarget);
    return rDuck;
}

void Range::AddLaunchers()
{
    constexpr f32 k_fThrown = 14.0f, k_fPost = 1.3f;
    Shots& rShots = m_rShop.m_Shots;
    // From a post at the side, past one plate and onto another.
    constexpr CKVector3 k_vPost = {-13.0f, k_fPost + 0.3f, -1.5f}; // clear of its top
    Model post;
    post.AddBeam(k_Timber, {}, {0, k_fPost - 0.1f, 0}, 0.16f);
    post.AddSolidPost({}, 0.2f, k_fPost);
    m_rStage.Put(post, m_Middle.At(k_vPost.x, k_vPost.z));
    AddLauncher(rShots.GetTurnips(), {-11.0f, k_fFront}, 0xE8C4D4, k_vPost, {1, 0, 0}, k_fThrown);
    AddLauncher(rShots.GetTurnips(), {-5.0f, k_vPost.z}, 0xE04048, k_vPost, {1, 0, 0}, k_fThrown);

    AddLauncher(rShots.GetVolley(), {-7.8f, k_fFront}, 0xE8C468, {-7.8f, 0.6f, -6.5f}, {0.2f, 1, 0}, k_fThrown)
        .m_pTarget = &AddDuck();
    CKHkShowLauncher& rCoins =
        AddLauncher(rShots.GetCoins(), {-4.6f, k_fFront}, 0xF0B838, {-4.6f, 1.4f, k_fFront - 1.5f}, {}, 0.0f);
    rCoins.m_eWay = Way::ToScreen;
    rCoins.m_vTo = {0.92f, 0.08f, 0}; // where the purse is
    CKHkShowLauncher& rBombs =
        AddLauncher(rShots.GetBombs(), {-1.4f, k_fFront}, 0x3C3C48, {-1.4f, 1.0f, -6.0f}, {}, 4.0f);
    rBombs.m_eWay = Way::OnPoint;
    rBombs.m_vTo = m_Middle.ToWorld({-1.4f, 0, 2.0f});
    CKHkShowLauncher& rDebris =
        AddLauncher(rShots.GetDebris(), {1.8f, k_fFront}, 0xB88C5C, {1.8f, 0.4f, 1.5f}, {0, 1, 0}, 5.0f);
    rDebris.m_ui32Count = 9;
    rDebris.m_vSpread = {0.6f, 0.2f, 0.6f};
    CKHkShowLauncher& rStraw =
        AddLauncher(rShots.GetStraw(), {5.0f, k_fFront}, 0xE0B860, {5.0f, 0.5f, 1.0f}, {0, 1, 0}, 6.0f);
    rStraw.m_ui32Count = 12;
    rStraw.m_vSpread = {1.0f, 0.3f, 1.0f};
    CKHkShowLauncher& rHats =
        AddLauncher(rShots.GetHats(), {8.2f, k_fFront}, 0x7C4470, {9.7f, 0.05f, 2.2f}, {0, 0, 1}, 0.0f);
    rHats.m_fInterval = 5.5f; // one has faded before the next lies there
    rHats.m_pNode = m_rLevel.m_Scenery.AddNode(*m_rLevel.m_pSceneRoot, rHats.m_vFrom, 30.0f); // how they lie
}

// Hangs from a gallows, and scrapes over the ground.
void Range::AddSwing()
{
    constexpr f32 k_fHigh = 3.4f, k_fHalfHeight = 0.2f, k_fTilt = 58.0f;
    constexpr f32 k_fRope = k_fHigh - k_fHalfHeight + 0.004f; // it grazes the ground, and soon comes to rest there
    constexpr CKVector3 k_vHinge = {1, 0, 0};
    Model frame;
    for (const f32 side : {-1.3f, 1.3f})
    {
        frame.AddBeam(k_Timber, {side, 0, 0}, {side, k_fHigh + 0.1f, 0}, 0.18f);
        frame.AddSolidPost({side, 0, 0}, 0.2f, k_fHigh);
    }
    frame.AddBeam(k_Timber, {-1.5f, k_fHigh + 0.1f, 0}, {1.5f, k_fHigh + 0.1f, 0}, 0.2f);
    const Place foot = m_rStage.Put(frame, m_Middle.At(12.0f, 0.0f));

    Model cart;
    cart.AddBox(k_Planks, {0, -k_fHalfHeight, 0}, {0.7f, 2.0f * k_fHalfHeight, 1.1f});
    cart.AddBeam(k_Iron, {0, k_fHalfHeight, 0}, {0, k_fRope, 0}, 0.06f);
    const CKVector3 vStart = {0, k_fHigh - k_fRope * std::cos(k_fTilt * k_fDegreesToRadians),
                              -k_fRope * std::sin(k_fTilt * k_fDegreesToRadians)};
    CNode* pCart = m_rStage.AddMovable(cart, *m_rLevel.m_pSceneRoot, {foot.ToWorld(vStart), foot.m_fHeading});
    pCart->RotateInPlace(TransformVector(foot.GetMatrix(), k_vHinge), k_fTilt);
    auto& rSwing = AddPlate<CKHkShowSwing>({10.7f, k_fFront}, 0x8890A0, 5.0f); // he who stands there doesn't hide it
    rSwing.m_Start = pCart->m_Frame.m_Modelling;

    auto& rBody = *m_rLevel.New<CKPxBody>();
    rBody.m_vHalfSizes = {k_fHalfHeight, k_fHalfHeight, k_fHalfHeight}; // a ball: corners would catch in the ground
    rBody.m_fMass = 30.0f;
    rBody.m_fFriction = 0.05f;
    rBody.m_pNode = pCart;
    auto& rHinge = *m_rLevel.New<CKPxJoint>();
    rHinge.m_eType = CKPxJoint::Type::Hinge;
    rHinge.m_pBodyA = &rBody;
    rHinge.m_vPointOnA = {0, k_fRope, 0};
    rHinge.m_vPointOnB = foot.ToWorld({0, k_fHigh, 0});
    rHinge.m_vHingeAxis = k_vHinge;
    rSwing.m_pBody = &rBody;
    rSwing.m_pJoint = &rHinge;
    m_rLevel.GetService<CKSrvPhysics>();

    auto pSparks = std::make_unique<gfx::Emitter>(200);
    pSparks->m_Points.emplace();
    pSparks->m_fEmissionGap = 0.02f;
    pSparks->m_fLife = 0.45f;
    pSparks->m_vDirectionVariation = {0.5f, 0.7f, 0.5f};
    pSparks->m_vForce = {0, -9.0f, 0};
    pSparks->m_StartColour = {1.0f, 0.85f, 0.4f, 1.0f};
    pSparks->m_EndColour = {1.0f, 0.4f, 0.1f, 0.0f};
    pSparks->m_vSize = {0.17f, 0.17f};
    auto& rScrapes = *m_rLevel.AddMeca<CKHkPxObject>();
    rScrapes.m_pBody = &rBody;
    rScrapes.m_Ground.m_pParticles = AddParticlesNode(m_rLevel, *m_rLevel.m_pSceneRoot, {}, std::move(pSparks),
                                                      m_rLevel.AddTexture("blob", PaintBlob()), CDrawMode::Additive);
    rScrapes.m_Ground.m_pParticles->m_ui8PerEmission = 24;
}
} // namespace

void AddRange(Workshop& a_rShop, const Place& a_rMiddle)
{
    Range range(a_rShop, a_rMiddle);
    range.AddLaunchers();
    range.AddSwing();
}
