// What strikes, crackles and glows.

#include "authoring/Motions.h"
#include "core/CKQuaternion.h"
#include "fx/effects/CKElectricArcFx.h"
#include "fx/effects/CKExplosionFx.h"
#include "fx/effects/CKLightningObjectFx.h"
#include "fx/effects/CKSparkFx.h"
#include "fx/effects/CKTrailShockWaveFx.h"
#include "render/CNode.h"
#include "render/CSGRootNode.h"
#include "sample/levels/grounds/EffectsGarden.h"
#include "sample/props/Blasts.h"
#include "sample/props/Palette.h"
#include "showcase/CKHkShowBlade.h"
#include "showcase/CKHkShowEffect.h"
#include "showcase/CKHkShowWings.h"
#include "world/CKMarkerBeacon.h"

namespace
{
constexpr Finish k_Copper = {Stuff::Plain, Rgb(0xD88848)};
constexpr Finish k_Steel = {Stuff::Plain, Rgb(0xC8D0DC)};

// Turns an effect that would play towards the visitor.
void Aim(CKHkShowEffect& a_rShow, const Place& a_rPlace, CKVector3 a_vDirection)
{
    NormalizeVector3(a_vDirection);
    CKMatrix matrix;
    MakeFrameFromAt(matrix, TransformVector(a_rPlace.GetMatrix(), a_vDirection), k_vUpwards);
    QuatFromMatrix(a_rShow.m_pPlace->m_qRotation, matrix);
}

Model MakeTrestle(f32 a_fHeight)
{
    Model trestle;
    for (f32 z : {-0.28f, 0.28f})
    {
        for (f32 x : {-0.5f, 0.5f})
            trestle.AddBeam(k_Timber, {x, 0, z}, {0, a_fHeight, z}, 0.09f);
        trestle.AddBeam(k_Timber, {-0.38f, 0.25f, z}, {0.38f, 0.25f, z}, 0.07f);
    }
    trestle.AddBeam(k_Iron, {0, a_fHeight, -0.36f}, {0, a_fHeight, 0.36f}, 0.06f);
    trestle.AddSolidBox({}, {1.1f, a_fHeight, 0.7f});
    return trestle;
}

// Round, about z.
Model MakeWheel(const Finish& a_rFinish, f32 a_fRadius, f32 a_fThickness)
{
    constexpr u32 k_ui32Sides = 24;
    Model wheel;
    const f32 z = 0.5f * a_fThickness;
    const auto getPoint = [&](u32 a_ui32Side, f32 a_fZ)
    {
        const f32 angle = k_fTwoPi * f32(a_ui32Side) / f32(k_ui32Sides);
        return CKVector3{a_fRadius * std::sin(angle), a_fRadius * std::cos(angle), a_fZ};
    };
    for (u32 i = 0; i < k_ui32Sides; ++i)
    {
        const Finish finish = {a_rFinish.m_eStuff, a_rFinish.m_Tint * (i % 8 < 2 ? 0.84f : 1.0f)}; // one sees it turn
        wheel.AddQuad(finish, {getPoint(i, z), getPoint(i, -z), getPoint(i + 1, -z), getPoint(i + 1, z)});
        wheel.AddTriangle(finish, {CKVector3{0, 0, z}, getPoint(i + 1, z), getPoint(i, z)});
        wheel.AddTriangle(finish, {CKVector3{0, 0, -z}, getPoint(i, -z), getPoint(i + 1, -z)});
    }
    return wheel;
}

Model MakePost(f32 a_fHeight, const Finish& a_rBall)
{
    Model post;
    post.AddTurned(k_Masonry, {}, {{0.34f, 0.0f}, {0.3f, 0.3f}, {0.12f, 0.4f}, {0.0f, 0.4f}}, 10);
    post.AddTurned(k_Iron, {0, 0.4f, 0}, {{0.06f, 0.0f}, {0.05f, a_fHeight - 0.5f}, {0.0f, a_fHeight - 0.5f}}, 8);
    post.AddEgg(a_rBall, {0, a_fHeight, 0}, {0.16f, 0.16f, 0.16f}, 10);
    post.AddSolidPost({}, 0.34f, a_fHeight);
    return post;
}

// It flies along its y, with its back along z.
Model MakeSwallow(f32 a_fSpan)
{
    constexpr Finish k_Back = {Stuff::Plain, Rgb(0x30509C)};
    constexpr Finish k_Throat = {Stuff::Plain, Rgb(0xD85838)};
    Model swallow;
    swallow.AddEgg(k_Linen, {0, 0, -0.02f}, {0.085f, 0.25f, 0.075f}, 10);
    swallow.AddEgg(k_Back, {0, 0, 0.01f}, {0.09f, 0.26f, 0.075f}, 10);
    swallow.AddEgg(k_Throat, {0, 0.21f, -0.02f}, {0.05f, 0.06f, 0.05f}, 8);
    for (const f32 side : {-1.0f, 1.0f})
    {
        const f32 tip = 0.5f * side * a_fSpan;
        swallow.AddCloth(
            k_Back,
            {CKVector3{0, 0.14f, 0.03f}, {0, -0.1f, 0.03f}, {0.5f * tip, -0.02f, 0.09f}, {0.5f * tip, 0.17f, 0.09f}});
        swallow.AddCloth(
            k_Back,
            {CKVector3{0.5f * tip, 0.17f, 0.09f}, {0.5f * tip, -0.02f, 0.09f}, {tip, -0.16f, 0}, {tip, -0.12f, 0}});
        swallow.AddCloth(k_Back, {CKVector3{0, -0.18f, 0.02f},
                                  {0.02f * side, -0.24f, 0.02f},
                                  {0.15f * side, -0.52f, 0.02f},
                                  {0.07f * side, -0.22f, 0.02f}});
    }
    return swallow;
}
} // namespace

// Steel on a grindstone.
void ShowGrindstone(const Exhibit& a_rExhibit)
{
    constexpr f32 k_fAxle = 0.95f;
    constexpr f32 k_fRadius = 0.55f;
    Stage& rStage = a_rExhibit.m_rShop.m_Stage;
    SampleLevel& rLevel = a_rExhibit.m_rShop.m_rLevel;
    const Place place = rStage.Put(MakeTrestle(k_fAxle), a_rExhibit.m_Place);
    CNode* pWheel = rStage.AddMovable(MakeWheel({Stuff::Plain, Rgb(0xB8B0A4)}, k_fRadius, 0.16f), *rLevel.m_pSceneRoot,
                                      {place.ToWorld({0, k_fAxle, 0}), place.m_fHeading});
    Spin(rLevel, *pWheel, 400.0f);
    Model knife;
    knife.AddBeam(k_Steel, {-0.15f, k_fAxle + k_fRadius + 0.03f, 0}, {0.55f, k_fAxle + k_fRadius + 0.22f, 0}, 0.05f);
    knife.AddBeam(k_Timber, {0.55f, k_fAxle + k_fRadius + 0.22f, 0}, {0.85f, k_fAxle + k_fRadius + 0.3f, 0}, 0.08f);
    rStage.Put(knife, place);
    CKHkShowEffect* pShow =
        a_rExhibit.AddEffect(*AddSparkJet(rLevel, 1.6f), {-0.1f, k_fAxle + k_fRadius + 0.02f, 0}, 2.2f);
    Aim(*pShow, place, {-1.0f, 0.25f, 0.25f});
}

// It has burnt the grass, and shakes whoever watches.
void ShowBlast(const Exhibit& a_rExhibit)
{
    Stage& rStage = a_rExhibit.m_rShop.m_Stage;
    const Place place = a_rExhibit.m_Place.At(0, -1.0f);
    rStage.m_Ground.AddPatch({.m_Place = place, .m_vSize = {3.4f, 3.4f}, .m_Tint = Rgb(0x5C4C3C), .m_fRounding = 1.7f});
    a_rExhibit.AddEffect(*AddExplosion(a_rExhibit.m_rShop.m_rLevel, a_rExhibit.m_rShop.m_Sounds.AddBang()),
                         {0, 0.1f, -1.0f}, 3.0f);
}

// Between two posts.
void ShowArc(const Exhibit& a_rExhibit)
{
    constexpr f32 k_fHeight = 1.9f;
    constexpr f32 k_fAside = 0.5f * CKHkShowEffect::k_fArcLength;
    Stage& rStage = a_rExhibit.m_rShop.m_Stage;
    for (f32 x : {-k_fAside, k_fAside})
        rStage.Put(MakePost(k_fHeight, k_Copper), a_rExhibit.m_Place.At(x, 0));
    CKHkShowEffect* pShow =
        a_rExhibit.AddEffect(*AddElectricArc(a_rExhibit.m_rShop.m_rLevel), {-k_fAside, k_fHeight, 0}, 0.14f);
    Aim(*pShow, a_rExhibit.m_Place, {1.0f, 0.0f, 0.0f});
}

void ShowLightning(const Exhibit& a_rExhibit)
{
    constexpr f32 k_fHeight = 3.0f;
    a_rExhibit.m_rShop.m_Stage.Put(MakePost(k_fHeight, k_Gold), a_rExhibit.m_Place);
    a_rExhibit.AddEffect(*AddLightning(a_rExhibit.m_rShop.m_rLevel), {0, k_fHeight, 0}, 1.4f);
}

// A ribbon behind a whirling blade.
void ShowBlade(const Exhibit& a_rExhibit)
{
    constexpr f32 k_fAxle = 1.9f;
    constexpr f32 k_fReach = 1.5f;
    Stage& rStage = a_rExhibit.m_rShop.m_Stage;
    SampleLevel& rLevel = a_rExhibit.m_rShop.m_rLevel;
    Model post;
    post.AddBox(k_Timber, {0, 0, -0.12f}, {0.2f, k_fAxle + 0.15f, 0.2f});
    post.AddTurned(k_Masonry, {0, 0, -0.12f}, {{0.4f, 0.0f}, {0.36f, 0.22f}, {0.0f, 0.24f}}, 10);
    post.AddSolidPost({0, 0, -0.12f}, 0.4f, k_fAxle);
    const Place place = rStage.Put(post, a_rExhibit.m_Place);

    Model sword;
    sword.AddBeam(k_Timber, {0, -0.25f, 0.06f}, {0, 0.12f, 0.06f}, 0.07f);
    sword.AddBeam(k_Gold, {-0.14f, 0.14f, 0.06f}, {0.14f, 0.14f, 0.06f}, 0.05f);
    sword.AddBeam(k_Steel, {0, 0.15f, 0.06f}, {0, k_fReach, 0.06f}, 0.07f);
    auto* pShow = a_rExhibit.AddShow<CKHkShowBlade>();
    pShow->m_pNode = rStage.AddMovable(sword, *rLevel.m_pSceneRoot, {place.ToWorld({0, k_fAxle, 0}), place.m_fHeading});
    pShow->m_pTrail = AddTrail(rLevel, *pShow->m_pNode, {0, 0.4f, 0.06f}, {0, k_fReach, 0.06f}, {130, 214, 255, 235});
}

// A swallow on a leaning merry-go-round: it rises and falls as it flies.
void ShowSwallow(const Exhibit& a_rExhibit)
{
    constexpr f32 k_fAxle = 2.1f;
    constexpr f32 k_fReach = 2.1f;
    constexpr f32 k_fSpan = 1.5f;
    constexpr f32 k_fLean = 0.3f;
    Stage& rStage = a_rExhibit.m_rShop.m_Stage;
    SampleLevel& rLevel = a_rExhibit.m_rShop.m_rLevel;
    const Place place = rStage.Put(MakePost(k_fAxle, k_Gold), a_rExhibit.m_Place.At(0, 0.6f));

    Model arm;
    arm.AddBeam(k_Iron, {-0.5f, 0, 0}, {k_fReach, 0, 0}, 0.035f);
    arm.AddEgg(k_Iron, {-0.5f, 0, 0}, {0.11f, 0.11f, 0.11f});
    CNode* pArm = rStage.AddMovable(arm, *rLevel.m_pSceneRoot, {place.ToWorld({0, k_fAxle, 0}), 0.0f});
    CKMatrix axle;
    MakeFrameFromAt(axle, GetUnit(TransformVector(place.GetMatrix(), {0, 1, k_fLean})), {1, 0, 0});
    SetMatrixPosition(axle, pArm->GetPosition());
    pArm->SetModellingMatrix(axle);
    Spin(rLevel, *pArm, 150.0f);

    auto* pWings = a_rExhibit.AddShow<CKHkShowWings>(6.0f);
    pWings->m_pNode = rStage.AddMovable(MakeSwallow(k_fSpan), *pArm, {{k_fReach, 0, 0}, 0.0f});
    pWings->m_fSpan = k_fSpan;
    pWings->m_pTrails = AddWingTrails(rLevel);
}

// It runs from the plate to the hedge.
void ShowFurrow(const Exhibit& a_rExhibit)
{
    constexpr f32 k_fLength = 5.5f;
    CKHkShowEffect* pShow =
        a_rExhibit.AddEffect(*AddFurrow(a_rExhibit.m_rShop.m_rLevel, k_fLength), {0, 0.1f, 3.0f}, 2.0f);
    Aim(*pShow, a_rExhibit.m_Place, {0.0f, 0.0f, -1.0f});
}
