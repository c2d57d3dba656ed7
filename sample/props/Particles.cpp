#include "sample/props/Particles.h"

#include "authoring/Effects.h"
#include "authoring/Sprites.h"
#include "authoring/stage/Place.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "render/TextureIo.h"

namespace
{
constexpr f32 k_fGravity = 9.8f;
constexpr CKVector3 k_vWind = {-0.22f, 0.0f, 0.06f}; // as an acceleration

// Of the fountain, above its foot.
constexpr f32 k_fBasinLevel = 0.5f;
constexpr f32 k_fBowlLevel = 1.7f;
constexpr f32 k_fBowlRadius = 0.95f;
constexpr f32 k_fNozzleHeight = 2.25f;

constexpr CKVector3 k_vEmbers = {0, 0.2f, 0}; // of the fire

struct ParticleStream
{
    gfx::Ref<gfx::Texture> m_pTexture;
    CDrawMode m_eDrawMode = CDrawMode::Blended;
    f32 m_fPerSecond = 10.0f;
    f32 m_fLife = 1.0f;
    f32 m_fLifeVariation = 0.0f;
    bool m_bGivesWay = false; // right before the lens they would be large discs
};

// It keeps going. The caller says how its particles fly and look.
CParticlesNodeFx& AddStream(SampleLevel& a_rLevel, CSGBranch& a_rParent, const CKVector3& a_vPlace,
                            const ParticleStream& a_rStream)
{
    const f32 mostAlive = a_rStream.m_fPerSecond * (a_rStream.m_fLife + a_rStream.m_fLifeVariation);
    auto pEmitter = std::make_unique<gfx::Emitter>(u32(mostAlive) + 2);
    pEmitter->m_i32PerEmission = 1;
    pEmitter->m_fEmissionGap = 1.0f / a_rStream.m_fPerSecond;
    pEmitter->m_fLife = a_rStream.m_fLife;
    pEmitter->m_fLifeVariation = a_rStream.m_fLifeVariation;
    CParticlesNodeFx* pNode = AddParticlesNode(a_rLevel, a_rParent, a_vPlace, std::move(pEmitter), a_rStream.m_pTexture,
                                               a_rStream.m_eDrawMode);
    pNode->SetEmitting(true);
    if (a_rStream.m_bGivesWay)
        a_rLevel.m_Scenery.AddMaterial(*pNode->m_pFirstGeometry)->m_ui32Flags |= CMaterial::k_GivesWay;
    return *pNode;
}

gfx::Ref<gfx::Texture> GetDrop(SampleLevel& a_rLevel)
{
    return a_rLevel.AddTexture("drop", PaintDrop());
}

gfx::Ref<gfx::Texture> GetPuff(SampleLevel& a_rLevel)
{
    return a_rLevel.AddTexture("puff", PaintPuff());
}

// Level, so many steps of a full turn from z.
CKVector3 GetDirection(u32 a_ui32Step, u32 a_ui32Steps)
{
    return GetBearing(360.0f * f32(a_ui32Step) / f32(a_ui32Steps));
}

// An outline of radii and heights, turned about y. It runs up the outside and over the top to the middle.
ShapeBuilder Turn(const char* a_szTexture, u32 a_ui32Sides, std::initializer_list<CKVector2> a_avOutline)
{
    constexpr f32 k_fTextureSize = 1.6f;
    ShapeBuilder shape(FindTextureByName(a_szTexture));
    for (const CKVector2* pLow = a_avOutline.begin(); pLow + 1 != a_avOutline.end(); ++pLow)
        for (u32 side = 0; side < a_ui32Sides; ++side)
        {
            const auto getCorner = [&](const CKVector2& a_v, u32 a_ui32Side) {
                return GetDirection(a_ui32Side, a_ui32Sides) * a_v.x + CKVector3{0, a_v.y, 0};
            };
            const std::array avCorners = {getCorner(pLow[1], side), getCorner(pLow[0], side),
                                          getCorner(pLow[0], side + 1), getCorner(pLow[1], side + 1)};
            // The texture stands on what is steep and lies on what is flat.
            const bool steep = std::abs(pLow[1].y - pLow[0].y) > std::abs(pLow[1].x - pLow[0].x);
            CKVector3 vAlong = avCorners[2] - avCorners[1];
            NormalizeVector3(vAlong);
            std::array<CKVector2, 4> avUvs;
            for (std::size_t i = 0; i < avUvs.size(); ++i)
            {
                const CKVector3 v = avCorners[i] * (1.0f / k_fTextureSize);
                avUvs[i] = steep ? CKVector2{DotVector3(v, vAlong), -v.y} : CKVector2{v.x, v.z};
            }
            shape.AddFace(avCorners, avUvs);
        }
    return shape;
}

void AddFountainStone(Scenery& a_rScenery, CNode& a_rNode)
{
    constexpr f32 r = k_fFountainRadius;
    a_rScenery.AddGeometry(a_rNode, Turn("stones", 8, {{r - 0.1f, 0}, {r - 0.1f, 0.5f}}));
    a_rScenery.AddGeometry(a_rNode, Turn("stones", 8, {{r - 0.35f, 0.5f}, {r - 0.35f, 0.2f}, {0, 0.2f}}));
    a_rScenery.AddGeometry(
        a_rNode, Turn("plaster", 8, {{r - 0.1f, 0.5f}, {r, 0.53f}, {r, 0.65f}, {r - 0.4f, 0.65f}, {r - 0.35f, 0.5f}}));
    a_rScenery.AddGeometry(a_rNode, Turn("plaster", 16,
                                         {{0.5f, 0.2f},
                                          {0.45f, 0.62f},
                                          {0.24f, 0.8f},
                                          {0.17f, 1.15f},
                                          {0.27f, k_fBowlLevel - 0.4f},
                                          {0.72f, k_fBowlLevel - 0.26f},
                                          {k_fBowlRadius, k_fBowlLevel - 0.06f},
                                          {k_fBowlRadius, k_fBowlLevel + 0.01f},
                                          {k_fBowlRadius - 0.08f, k_fBowlLevel + 0.01f},
                                          {0.6f, k_fBowlLevel - 0.12f},
                                          {0.16f, k_fBowlLevel - 0.12f},
                                          {0.09f, k_fBowlLevel + 0.25f},
                                          {0.16f, k_fBowlLevel + 0.38f},
                                          {0.05f, k_fNozzleHeight},
                                          {0, k_fNozzleHeight}}));
    a_rScenery.MakeWater(
        *a_rScenery.AddGeometry(a_rNode, Turn("water", 8, {{r - 0.35f, k_fBasinLevel}, {0, k_fBasinLevel}})));
    a_rScenery.MakeWater(*a_rScenery.AddGeometry(
        a_rNode, Turn("water", 16, {{k_fBowlRadius - 0.08f, k_fBowlLevel}, {0, k_fBowlLevel}})));
    for (CGeometry* pPart = a_rNode.m_pFirstGeometry; pPart; pPart = pPart->m_pNextGeometry) // to who is behind it
    {
        CMaterial* pMaterial = pPart->m_pMaterial ? pPart->m_pMaterial : a_rScenery.AddMaterial(*pPart);
        pMaterial->m_ui32Flags |= CMaterial::k_GivesWay;
    }
}

f32 GetFallTime(f32 a_fHeight)
{
    return std::sqrt(2.0f * a_fHeight / k_fGravity);
}

CParticlesNodeFx& AddDrops(SampleLevel& a_rLevel, CSGBranch& a_rParent, const CKVector3& a_vPlace, f32 a_fPerSecond,
                           f32 a_fLife, f32 a_fSize)
{
    CParticlesNodeFx& rNode = AddStream(
        a_rLevel, a_rParent, a_vPlace,
        {.m_pTexture = GetDrop(a_rLevel), .m_fPerSecond = a_fPerSecond, .m_fLife = a_fLife, .m_bGivesWay = true});
    gfx::Emitter& rDrops = *rNode.GetEmitter();
    rDrops.m_vForce = {0, -k_fGravity, 0};
    rDrops.m_StartColour = {0.78f, 0.9f, 1.0f, 0.85f};
    rDrops.m_EndColour = {0.95f, 0.98f, 1.0f, 0.5f};
    rDrops.m_Sizes = {{a_fSize, a_fSize * 2.0f}, {}, {a_fSize, a_fSize * 1.6f}, {a_fSize * 0.5f, a_fSize * 0.8f}};
    return rNode;
}

// Particles are born around a level circle; they leave it outwards and upwards as given.
void EmitFromCircle(CParticlesNodeFx& a_rNode, const CKVector3& a_vCentre, f32 a_fRadius, u32 a_ui32Points,
                    const CKVector2& a_vOutAndUp)
{
    a_rNode.SetFlags(CParticlesNodeFx::k_PerPoint, true);
    a_rNode.GetEmitter()->m_fEmissionGap *= f32(a_ui32Points);
    a_rNode.GetEmitter()->m_Points.emplace();
    for (u32 i = 0; i < a_ui32Points; ++i)
    {
        const CKVector3 vOut = GetDirection(i, a_ui32Points);
        a_rNode.AddParticle(a_vCentre + vOut * a_fRadius, vOut * a_vOutAndUp.x + CKVector3{0, a_vOutAndUp.y, 0});
    }
}

void AddJet(SampleLevel& a_rLevel, CSGBranch& a_rFountain)
{
    constexpr f32 k_fRise = 1.5f;
    const f32 life = GetFallTime(k_fRise) + GetFallTime(k_fRise + k_fNozzleHeight - k_fBowlLevel);
    gfx::Emitter& rJet = *AddDrops(a_rLevel, a_rFountain, {0, k_fNozzleHeight, 0}, 600.0f, life, 0.055f).GetEmitter();
    rJet.m_fSpeed = k_fGravity * GetFallTime(k_fRise);
    rJet.m_fSpeedVariation = 0.3f;
    rJet.m_vDirectionVariation = {0.1f, 0, 0.1f};
}

// Streams that arch from the bowl's rim into the basin, and splashes where they land.
void AddStreams(SampleLevel& a_rLevel, CSGBranch& a_rFountain)
{
    a_rFountain.UpdateWorldMatrix();
    const CKVector3& vFoot = a_rFountain.GetWorldPosition();
    constexpr u32 k_ui32Streams = 8;
    constexpr f32 k_fReach = 0.55f;
    const f32 fall = GetFallTime(k_fBowlLevel - k_fBasinLevel);
    CParticlesNodeFx& rRim = AddDrops(a_rLevel, a_rFountain, {0, k_fBowlLevel, 0}, 700.0f, fall, 0.05f);
    EmitFromCircle(rRim, vFoot + CKVector3{0, k_fBowlLevel, 0}, k_fBowlRadius, k_ui32Streams, {1, 0});
    gfx::Emitter& rStreams = *rRim.GetEmitter();
    rStreams.m_fSpeed = k_fReach / fall;
    rStreams.m_fSpeedVariation = 0.08f;
    rStreams.m_vDirectionVariation = {0.07f, 0.12f, 0.07f};

    constexpr f32 k_fSplashHeight = 0.16f;
    CParticlesNodeFx& rBasin =
        AddDrops(a_rLevel, a_rFountain, {0, k_fBasinLevel, 0}, 450.0f, 2.0f * GetFallTime(k_fSplashHeight), 0.035f);
    EmitFromCircle(rBasin, vFoot + CKVector3{0, k_fBasinLevel, 0}, k_fBowlRadius + k_fReach, k_ui32Streams, {0, 1});
    gfx::Emitter& rSplashes = *rBasin.GetEmitter();
    rSplashes.m_fSpeed = k_fGravity * GetFallTime(k_fSplashHeight);
    rSplashes.m_fSpeedVariation = 0.4f;
    rSplashes.m_vDirectionVariation = {0.45f, 0, 0.45f};
}

void AddSmoke(SampleLevel& a_rLevel, CSGBranch& a_rParent, const CKVector3& a_vPlace, f32 a_fGrey, f32 a_fDensity)
{
    const ParticleStream stream = {GetPuff(a_rLevel), CDrawMode::Blended, 9.0f, 5.0f, 1.0f};
    gfx::Emitter& rSmoke = *AddStream(a_rLevel, a_rParent, a_vPlace, stream).GetEmitter();
    rSmoke.m_fSpeed = 0.9f;
    rSmoke.m_fSpeedVariation = 0.15f;
    rSmoke.m_vDirectionVariation = {0.14f, 0, 0.14f};
    rSmoke.m_vForce = k_vWind;
    rSmoke.m_StartColour = {a_fGrey, a_fGrey, a_fGrey, a_fDensity};
    rSmoke.m_EndColour = {0.8f, 0.8f, 0.82f, 0.0f};
    rSmoke.m_Sizes = {{0.15f, 0.15f}, {}, {2.4f, 2.4f}, {0.6f, 0.6f}};
    rSmoke.m_aSizeKeys = {{0.06f, {0.65f, 0.65f}, {0.1f, 0.1f}}}; // swells out of nothing
}

// Blended tongues keep their colour in daylight; the added ones make the heart glow.
void AddFlames(SampleLevel& a_rLevel, CSGBranch& a_rFire, CDrawMode a_eMode, f32 a_fSize, const CKColourF& a_rColour)
{
    const ParticleStream stream = {GetPuff(a_rLevel), a_eMode, 70.0f, 0.65f, 0.2f};
    gfx::Emitter& rFlames = *AddStream(a_rLevel, a_rFire, k_vEmbers, stream).GetEmitter();
    rFlames.m_vBox = {a_fSize * 0.8f, 0.05f, a_fSize * 0.8f};
    rFlames.m_fSpeed = a_fSize;
    rFlames.m_fSpeedVariation = a_fSize * 0.4f;
    rFlames.m_vForce = k_vWind + CKVector3{0, a_fSize * 4.5f, 0};
    rFlames.m_StartColour = a_rColour;
    rFlames.m_EndColour = {0.9f, 0.15f, 0.02f, 0.15f};
    rFlames.m_Sizes = {{0.1f, 0.1f}, {}, {0.04f, 0.25f}, {}};
    rFlames.m_aSizeKeys = {{0.2f, {a_fSize, a_fSize * 1.3f}, {0.1f, 0.1f}}};
}

void AddSparks(SampleLevel& a_rLevel, CSGBranch& a_rFire)
{
    const ParticleStream stream = {GetDrop(a_rLevel), CDrawMode::Additive, 12.0f, 1.4f, 0.5f};
    gfx::Emitter& rSparks = *AddStream(a_rLevel, a_rFire, k_vEmbers, stream).GetEmitter();
    rSparks.m_vBox = {0.4f, 0.1f, 0.4f};
    rSparks.m_fSpeed = 1.7f;
    rSparks.m_fSpeedVariation = 0.6f;
    rSparks.m_vDirectionVariation = {0.25f, 0, 0.25f};
    rSparks.m_vForce = k_vWind * 2.0f;
    rSparks.m_StartColour = {1.0f, 0.8f, 0.3f, 1.0f};
    rSparks.m_EndColour = {1.0f, 0.3f, 0.0f, 0.3f};
    rSparks.m_Sizes = {{0.05f, 0.06f}, {}, {0.02f, 0.03f}, {}};
}

void AddHearth(Scenery& a_rScenery, CNode& a_rNode)
{
    constexpr u32 k_ui32Stones = 11;
    ShapeBuilder stones(FindTextureByName("plaster"));
    for (u32 i = 0; i < k_ui32Stones; ++i)
        stones.AddBall(GetDirection(i, k_ui32Stones) * 0.62f, 0.16f + 0.03f * f32(i % 3), 3);
    a_rScenery.AddGeometry(a_rNode, stones)->m_Color = {170, 174, 190, 255};
    const ShapeBuilder ashes = Turn("soil", k_ui32Stones, {{0.6f, 0.03f}, {0, 0.08f}});
    a_rScenery.AddGeometry(a_rNode, ashes)->m_Color = {70, 70, 84, 255};

    constexpr u32 k_ui32Logs = 5;
    const ShapeBuilder log = Turn("wood", 6, {{0.07f, 0}, {0.055f, 0.62f}, {0, 0.62f}});
    for (u32 i = 0; i < k_ui32Logs; ++i) // leaning on each other
    {
        const CKVector3 vOut = GetDirection(i, k_ui32Logs);
        CNode* pLog = a_rScenery.AddNode(a_rNode, vOut * 0.45f);
        pLog->SetRotation({-vOut.z, 0, vOut.x}, 48.0f);
        a_rScenery.AddGeometry(*pLog, log)->m_Color = {110, 82, 56, 255};
    }
}
} // namespace

CNode* AddFountain(SampleLevel& a_rLevel, CSGBranch& a_rParent, const CKVector3& a_vPlace)
{
    CNode* pFountain = a_rLevel.m_Scenery.AddNode(a_rParent, a_vPlace);
    a_rLevel.AddTexture("water", PaintGrain({90, 190, 230, 255}, 0.7f));
    AddFountainStone(a_rLevel.m_Scenery, *pFountain);
    AddJet(a_rLevel, *pFountain);
    AddStreams(a_rLevel, *pFountain);
    return pFountain;
}

void AddChimneySmoke(SampleLevel& a_rLevel, CSGBranch& a_rParent, const CKVector3& a_vPlace)
{
    AddSmoke(a_rLevel, a_rParent, a_vPlace, 0.85f, 0.55f);
}

void AddPetals(SampleLevel& a_rLevel, CSGBranch& a_rParent, const CKVector3& a_vPlace, f32 a_fSize)
{
    const ParticleStream stream = {GetDrop(a_rLevel), CDrawMode::Blended, 45.0f, 4.5f, 0.0f, true};
    CParticlesNodeFx& rNode = AddStream(a_rLevel, a_rParent, a_vPlace, stream);
    rNode.SetFlags(CParticlesNodeFx::k_UpdateUnseen, true); // the air is full of them when somebody comes
    gfx::Emitter& rPetals = *rNode.GetEmitter();
    rPetals.m_vBox = {a_fSize, 2.5f, a_fSize};
    rPetals.m_vForce = k_vWind - CKVector3{0, 0.4f, 0};
    rPetals.m_fSpeed = 0.3f;
    rPetals.m_vDirectionVariation = {2, 0, 2};
    rPetals.m_StartColour = rPetals.m_EndColour = {1.0f, 0.82f, 0.88f, 1.0f};
    rPetals.m_Sizes = {{}, {}, {0.07f, 0.11f}, {}};
    rPetals.m_aSizeKeys = {{0.1f, {0.12f, 0.08f}, {0.03f, 0.03f}}};
}

void AddMotes(SampleLevel& a_rLevel, CSGBranch& a_rParent, const CKVector3& a_vPlace, const CKVector3& a_vSize)
{
    const ParticleStream stream = {GetDrop(a_rLevel), CDrawMode::Additive, 9.0f, 9.0f, 2.0f, true};
    CParticlesNodeFx& rNode = AddStream(a_rLevel, a_rParent, a_vPlace, stream);
    rNode.SetFlags(CParticlesNodeFx::k_UpdateUnseen, true);
    gfx::Emitter& rMotes = *rNode.GetEmitter();
    rMotes.m_vBox = a_vSize;
    rMotes.m_fSpeed = 0.04f;
    rMotes.m_fSpeedVariation = 0.03f;
    rMotes.m_vDirectionVariation = {2, 2, 2};
    rMotes.m_vForce = {0.002f, -0.004f, 0.004f};
    rMotes.m_StartColour = rMotes.m_EndColour = {1.0f, 0.82f, 0.5f, 0.75f};
    rMotes.m_Sizes = {{}, {}, {}, {}};
    rMotes.m_aSizeKeys = {{0.3f, {0.014f, 0.014f}, {0.008f, 0.008f}}, {0.7f, {0.014f, 0.014f}, {0.008f, 0.008f}}};
}

CNode* AddFire(SampleLevel& a_rLevel, CSGBranch& a_rParent, const CKVector3& a_vPlace)
{
    CNode* pFire = a_rLevel.m_Scenery.AddNode(a_rParent, a_vPlace);
    AddHearth(a_rLevel.m_Scenery, *pFire);
    AddFlames(a_rLevel, *pFire, CDrawMode::Blended, 0.55f, {1.0f, 0.5f, 0.05f, 0.9f});
    AddFlames(a_rLevel, *pFire, CDrawMode::Additive, 0.38f, {1.0f, 0.7f, 0.2f, 0.6f});
    AddSparks(a_rLevel, *pFire);
    AddSmoke(a_rLevel, *pFire, {0, 0.9f, 0}, 0.3f, 0.22f);
    return pFire;
}
