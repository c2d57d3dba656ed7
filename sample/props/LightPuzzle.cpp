#include "sample/props/LightPuzzle.h"

#include "authoring/Copies.h"
#include "authoring/Effects.h"
#include "authoring/Sprites.h"
#include "camera/CKCameraSector.h"
#include "camera/CKCameraTrackBase.h"
#include "core/CKQuaternion.h"
#include "engine/CKLocTextAccessor.h"
#include "fx/nodes/CFogBoxNodeFx.h"
#include "fx/signs/CKInputIconFx.h"
#include "mechanisms/CKGrpMecaBase.h"
#include "mechanisms/CKHkFixedMirror.h"
#include "mechanisms/CKHkLightRay.h"
#include "mechanisms/CKHkLightReceptacle.h"
#include "mechanisms/CKHkOrientableMirror.h"
#include "mechanisms/CKLightMecaCpnt.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/CKAnmKeyFrameController.h"
#include "render/CSGHotSpot.h"
#include "render/CSGRootNode.h"
#include "render/CSkinGeometry.h"
#include "sample/figures/HeroFigures.h"
#include "sample/levels/Workshop.h"
#include "sample/props/Ledges.h"
#include "sample/props/Signs.h"
#include "sample/sound/Noises.h"

namespace
{
constexpr Finish k_Glass = {Stuff::Plain, Rgb(0xBCE4F4)}, k_Glare = {Stuff::Glow, Rgb(0xFFE890)};
constexpr f32 k_fLongest = 30.0f;
constexpr f32 k_fScreenZ = -0.2f; // behind the glass

// Tubes of light within each other, as long as their second bone is far: the edge is soft.
gfx::Ref<gfx::Mesh> MakeBeam(CKColour a_Colour)
{
    constexpr u32 k_ui32Sides = 8;
    gfx::Ref<gfx::Mesh> pMesh = gfx::Mesh::Create();
    pMesh->m_ui32Flags = gfx::Mesh::k_Prelit | gfx::Mesh::k_ModulateColour;
    gfx::Mesh::Part& rPart = pMesh->m_aParts.emplace_back();
    rPart.m_pMaterial = gfx::Material::Create();
    pMesh->m_pSkin = std::make_unique<gfx::Skin>();
    pMesh->m_pSkin->m_aInverseBind.resize(2);
    for (const f32 radius : {0.85f, 0.65f, 0.45f, 0.25f})
        for (u32 i = 0; i <= k_ui32Sides; ++i)
            for (const u8 end : {u8(0), u8(1)})
            {
                const f32 angle = f32(i) / f32(k_ui32Sides) * k_fTwoPi;
                pMesh->m_aPositions.push_back({radius * std::cos(angle), 0.0f, radius * std::sin(angle)});
                pMesh->m_aColours.push_back(a_Colour);
                pMesh->m_pSkin->m_aVertices.push_back({{end}, {1.0f}});
                if (i > 0 && end == 1)
                    for (const int back : {4, 3, 2, 3, 1, 2, 2, 3, 4, 2, 1, 3}) // seen from both sides
                        rPart.m_aIndices.push_back(u16(pMesh->m_aPositions.size() - std::size_t(back)));
            }
    return pMesh;
}

// Whose up axis goes that way.
CKMatrix MakeFrame(const CKVector3& a_vUp)
{
    CKMatrix frame;
    MakeFrameFromUp(frame, a_vUp, {1, 0, 0});
    return frame;
}

// So many metres long as seconds have passed.
CAnimationDictionary* AddStretch(SampleLevel& a_rLevel)
{
    gfx::Clip clip;
    clip.m_fDuration = k_fLongest;
    clip.m_fRadius = k_fLongest;
    clip.m_aTracks = {{{0.0f, {}}, {k_fLongest, {}}}, {{0.0f, {}}, {k_fLongest, {{}, {0, k_fLongest, 0}}}}};
    auto* pClips = a_rLevel.New<CAnimationDictionary>();
    pClips->m_aui32References = {AddLoneClip(a_rLevel, std::move(clip))};
    return pClips;
}

// Motes that drift along all rays of the level.
CFogBoxNodeFx* AddMotes(SampleLevel& a_rLevel)
{
    using Tank = gfx::ParticleTank;
    constexpr u32 k_ui32Motes = 60;
    auto* pMotes = a_rLevel.New<CFogBoxNodeFx>();
    pMotes->SetFlags(CFogBoxNodeFx::k_StartsEmpty, true);
    pMotes->m_eMotion = CFogBoxNodeFx::Motion::Rise;
    pMotes->m_eDrawMode = CDrawMode::Additive;
    pMotes->m_aBoxes.resize(10);
    pMotes->m_aParticles.resize(k_ui32Motes);
    pMotes->m_vHalf = {0.6f, 0.6f, 75.0f};
    pMotes->m_vSize = {0.05f, 0.05f};
    pMotes->m_fSpeed = 0.3f;
    pMotes->m_fSpeedVariation = 0.15f;
    pMotes->m_aTones = {{3.0f, 0.4f, {255, 240, 190, 120}, {255, 255, 230, 200}}};
    pMotes->m_pTexture = a_rLevel.AddTexture("drop", PaintDrop());
    pMotes->m_pFirstGeometry =
        AddFxGeometry(a_rLevel, {.m_ui32Particles = 10 * k_ui32Motes,
                                 .m_ui32ParticleArrays = Tank::k_Positions | Tank::k_Colours | Tank::k_Rotations,
                                 .m_eDrawMode = CDrawMode::Additive});
    a_rLevel.m_pSceneRoot->AddChild(*pMotes);
    return pMotes;
}

Model MakeDisc(f32 a_fRadius, const Finish& a_rFace)
{
    Model disc;
    disc.AddEgg(a_rFace, {0, 0, 0.03f}, {a_fRadius, a_fRadius, 0.06f}, 14);
    return disc;
}

// Glass before, wood behind, brass around.
Model MakeMirror()
{
    constexpr f32 k_fRadius = 0.5f;
    Model mirror = MakeDisc(k_fRadius, k_Glass), rim;
    mirror.AddEgg(k_Timber, {0, 0, -0.01f}, {k_fRadius + 0.02f, k_fRadius + 0.02f, 0.07f}, 14);
    rim.AddTurned(k_Gold, {}, {{0.5f, -0.05f}, {0.58f, 0.0f}, {0.5f, 0.05f}, {0.48f, 0.0f}}, 14);
    mirror.Add(rim, MakeFrame({0, 0, 1}));
    return mirror;
}

Model MakePivot()
{
    Model pivot;
    pivot.AddTurned(k_Masonry, {}, {{0.42f, 0.0f}, {0.36f, 0.18f}, {0.2f, 0.26f}, {0.16f, 0.7f}, {0.0f, 0.72f}}, 10);
    pivot.AddSolidPost({}, 0.4f, 0.7f);
    return pivot;
}

// Behind a mirror, so that one sees light land that misses it.
Model MakeScreen()
{
    constexpr f32 k_fWidth = 1.9f, k_fFrom = 0.55f, k_fTo = 2.5f, k_fThick = 0.08f;
    constexpr u32 k_ui32Boards = 3;
    constexpr f32 k_fBoard = k_fWidth / f32(k_ui32Boards);
    Model screen;
    for (u32 i = 0; i < k_ui32Boards; ++i)
        screen.AddBox(k_Timber, {(f32(i) + 0.5f) * k_fBoard - 0.5f * k_fWidth, k_fFrom, 0},
                      {k_fBoard - 0.03f, k_fTo - k_fFrom, k_fThick});
    for (const f32 side : {-0.4f, 0.4f})
        screen.AddBeam(k_Planks, {side * k_fWidth, -0.2f, -0.07f}, {side * k_fWidth, k_fTo + 0.1f, -0.07f}, 0.1f);
    screen.AddSolidBox({}, {k_fWidth, k_fTo, k_fThick});
    return screen;
}

Model MakeFork()
{
    Model fork;
    const f32 top = k_fLightHeight;
    fork.AddBeam(k_Timber, {-0.62f, 0.8f, 0}, {0.62f, 0.8f, 0}, 0.14f);
    for (const f32 side : {-0.62f, 0.62f})
        fork.AddBeam(k_Timber, {side, 0.75f, 0}, {side, top + 0.08f, 0}, 0.12f);
    return fork;
}

// Whoever turns the mirror stands on a board behind it, at two wheels, the small one before the large one.
constexpr f32 k_fBoardHeight = 0.18f, k_fBoardZ = -1.25f, k_fWheelsZ = -0.84f, k_fWheelsHeight = 1.08f;

Model MakeStand()
{
    constexpr f32 k_fPost = 0.08f;
    Model stand;
    stand.AddBeam(k_Timber, {0, 0, k_fWheelsZ + k_fPost}, {0, k_fWheelsHeight + 0.1f, k_fWheelsZ + k_fPost}, k_fPost);
    stand.AddBox(k_Planks, {0, 0, k_fBoardZ}, {0.9f, k_fBoardHeight, 0.6f});
    AddStripes(stand, {-0.45f, k_fBoardHeight, k_fBoardZ - 0.3f}, {0.45f, k_fBoardHeight, k_fBoardZ - 0.3f});
    stand.AddPlatform({0, 0, k_fBoardZ}, {0.9f, k_fBoardHeight, 0.6f});
    return stand;
}

// Its axle is the up axis.
Model MakeWheel(f32 a_fRadius)
{
    constexpr f32 k_fRim = 0.025f;
    Model wheel;
    wheel.AddTurned(k_Iron, {},
                    {{a_fRadius - k_fRim, 0.0f}, {a_fRadius, -k_fRim}, {a_fRadius + k_fRim, 0.0f}, {a_fRadius, k_fRim}},
                    12);
    for (const CKVector3& v : {CKVector3{a_fRadius, 0, 0}, {0, 0, a_fRadius}})
        AddStripes(wheel, -v * 1.25f, v * 1.25f);
    return wheel;
}

// Where the light goes that somebody turns.
Model MakeSpotOfLight()
{
    Model spot;
    spot.AddTurned(k_Glare, {}, {{0.4f, 0.0f}, {0.3f, 0.0f}}, 14);
    spot.AddTurned(k_Glare, {}, {{0.14f, 0.0f}, {0.0f, 0.0f}}, 8);
    return spot;
}
} // namespace

Model MakeBurningGlass()
{
    Model glass;
    glass.AddTurned(k_Gold, {}, {{0.5f, -0.05f}, {0.62f, 0.0f}, {0.5f, 0.05f}, {0.44f, 0.0f}}, 14);
    return glass;
}

LightPuzzle::LightPuzzle(Workshop& a_rShop, u8 a_ui8Strength)
    : m_rShop(a_rShop)
    , m_ui8Strength(a_ui8Strength)
    , m_rShared(*a_rShop.m_rLevel.New<CKLightMecaCpnt>())
    , m_pStretch(AddStretch(a_rShop.m_rLevel))
    , m_apHeroClips(AddCrankClips(a_rShop.m_rLevel))
    , m_pIcon(AddInputIcon(a_rShop.m_rLevel, GameAction::k_Hit))
{
    m_pIcon->m_vOffset = {0, 2.5f, 0};
    a_rShop.m_rLevel.m_pMecas->m_apCpnts.push_back(&m_rShared);
    CFogBoxNodeFx* pMotes = AddMotes(a_rShop.m_rLevel);
    for (CKLightMecaCpnt::FogSlot& rSlot : m_rShared.m_aFogSlots)
        rSlot.m_pFogBox = pMotes;
    Model spot;
    spot.Add(MakeSpotOfLight(), MakeFrame({0, 0, 1}));
    m_rShared.m_pEndMarker = a_rShop.m_Stage.AddMovable(spot, *a_rShop.m_rLevel.m_pSceneRoot, {});
    m_rShared.m_pEndMarker->SetHidden(true);
    constexpr CKVector3 k_vMiddle = {0, 0, 0.1f};
    AddNightGlow(a_rShop.m_rLevel, *m_rShared.m_pEndMarker, {&k_vMiddle, 1}, {255, 240, 170, 255}, 2.0f);
    ShineThroughNight(*m_rShared.m_pEndMarker);
}

void LightPuzzle::TakePartIn(CKHkLightBase& a_rPiece, bool a_bCanBeLit)
{
    a_rPiece.m_pLightCpnt = &m_rShared;
    a_rPiece.m_fAimRadius = 0.6f; // a little wider than they are
    a_rPiece.SetLightFlag(CKHkLightBase::k_CanBeLit, a_bCanBeLit);
}

CSGHotSpot* LightPuzzle::AddSpot(CNode& a_rNode, const CKVector3& a_vPlace, const CKMatrix& a_rTurn)
{
    auto* pSpot = m_rShop.m_rLevel.New<CSGHotSpot>();
    pSpot->m_pOwner = &a_rNode;
    pSpot->m_vPosition = a_vPlace;
    QuatFromMatrix(pSpot->m_qRotation, a_rTurn);
    return pSpot;
}

CNode* LightPuzzle::AddBeam(CSGBranch& a_rParent, CKColour a_Colour)
{
    SampleLevel& rLevel = m_rShop.m_rLevel;
    for (u8* pui8 : {&a_Colour.r, &a_Colour.g, &a_Colour.b})
        *pui8 = u8(*pui8 * m_ui8Strength);
    const gfx::Hierarchy::Node k_aBones[] = {{0, true, true}, {1, true, false}};
    auto& rBeam = *rLevel.New<CAnimatedNode>();
    auto* pGeometry = rLevel.New<CSkinGeometry>();
    pGeometry->m_pAtomic = std::make_unique<gfx::Atomic>();
    pGeometry->m_pAtomic->m_pMesh = MakeBeam(a_Colour);
    pGeometry->RecomputeBoundingSphere();
    rBeam.m_pFirstGeometry = pGeometry;
    auto* pMaterial = pGeometry->m_pMaterial = rLevel.New<CMaterial>();
    pMaterial->SetGeometry(pGeometry);
    pMaterial->m_ui32Flags |= CMaterial::k_Alpha | CMaterial::k_Blending;
    pGeometry->SetDrawMode(CDrawMode::Additive);
    rBeam.CreateSkeleton(k_aBones);
    ConnectPlayer(rLevel, rBeam);
    rBeam.SetFlags(CSGLeaf::k_Hidden, true);
    a_rParent.AddChild(rBeam);
    return &rBeam;
}

CKHkLightRay& LightPuzzle::AddRay(CSGBranch& a_rParent)
{
    SampleLevel& rLevel = m_rShop.m_rLevel;
    auto& rRay = *rLevel.AddMeca<CKHkLightRay>();
    TakePartIn(rRay, false);
    rRay.m_fMaxLength = k_fLongest;
    rRay.m_pNode = AddBeam(a_rParent, {10, 8, 4, 255});
    rRay.m_pHitBeamNode = AddBeam(*rLevel.m_pSceneRoot, {14, 11, 6, 255});
    rRay.m_pBeamAnim = rRay.m_pHitBeamAnim = m_pStretch;
    return rRay;
}

CKHkLightRay& LightPuzzle::AddSun(const CKVector3& a_vFrom, const CKVector3& a_vTo)
{
    CKHkLightRay& rRay = AddRay(*m_rShop.m_rLevel.m_pSceneRoot);
    rRay.m_ui8EnableBits = 3;
    CKMatrix place;
    MakeFrameFromUp(place, GetUnit(a_vTo - a_vFrom), {1, 0, 0});
    place.position = a_vFrom;
    rRay.m_pNode->SetModellingMatrix(place);
    return rRay;
}

CKHkOrientableMirror& LightPuzzle::AddTurningMirror(const Place& a_rPlace, const CKVector3& a_vEye)
{
    constexpr f32 k_fStepDown = 0.75f; // as the clip does it
    constexpr f32 k_fViewRadius = 3.0f, k_fFarAhead = 8.0f;
    constexpr u8 k_ui8BeforeOthers = 3;
    SampleLevel& rLevel = m_rShop.m_rLevel;
    Stage& rStage = m_rShop.m_Stage;
    Model stand;
    stand.Add(MakePivot(), a_rPlace);
    stand.Add(MakeStand(), a_rPlace);
    rStage.Put(std::move(stand)); // also high up on something
    auto& rMirror = *rLevel.AddMeca<CKHkOrientableMirror>();
    TakePartIn(rMirror, true);
    rMirror.m_pNode =
        rStage.AddMovable({}, rStage.GetLastingRootAround(a_rPlace.m_vPoint + k_vUpwards * 2.5f), a_rPlace);
    rMirror.m_pPanNode = rStage.AddMovable(MakeFork(), *rMirror.m_pNode, {});
    rMirror.m_pTiltNode = rStage.AddMovable(MakeMirror(), *rMirror.m_pPanNode, {{0, k_fLightHeight, 0}});
    rMirror.m_pLitNode = rStage.AddMovable(MakeDisc(0.44f, k_Glare), *rMirror.m_pTiltNode, {{0, 0, 0.04f}});
    rMirror.m_pAimHotSpot = AddSpot(*rMirror.m_pNode, {0, k_fLightHeight, 0});

    const CKMatrix axle = MakeFrame({0, 0, -1});
    const CKVector3 vWheels = {0, k_fWheelsHeight, k_fWheelsZ};
    rMirror.m_pPanCrankHotSpot = AddSpot(*rMirror.m_pNode, vWheels, axle);
    rMirror.m_pTiltCrankHotSpot = AddSpot(*rMirror.m_pNode, vWheels - CKVector3{0, 0, 0.06f}, axle);
    rMirror.m_pPanCrankNode = rStage.AddMovable(MakeWheel(0.24f), *rMirror.m_pNode, {});
    rMirror.m_pTiltCrankNode = rStage.AddMovable(MakeWheel(0.12f), *rMirror.m_pNode, {});
    rMirror.m_pPanCrankHotSpot->AttachNode(*rMirror.m_pPanCrankNode);
    rMirror.m_pTiltCrankHotSpot->AttachNode(*rMirror.m_pTiltCrankNode);

    rMirror.m_pStandHotSpot = AddSpot(*rMirror.m_pNode, {0, 0, k_fBoardZ - k_fStepDown}, Place{{}, 180.0f}.GetMatrix());
    rMirror.m_ppGrabHotSpots.assign(m_apHeroClips.size(), AddSpot(*rMirror.m_pNode, {0, k_fBoardHeight, k_fBoardZ}));
    rMirror.m_ppHeroAnims = m_apHeroClips;
    rMirror.m_fUseRadius = 3.0f;      // also across a gallery, where no path leads to it
    rMirror.m_fMaxStickSpeed = 20.0f; // keys know no half way
    rMirror.m_fBlockSize = 5.0f;      // with the place of whoever wants to turn it
    rMirror.m_pRay = &AddRay(*rLevel.m_pSceneRoot);
    rMirror.m_pRay->m_pLinked = &rMirror;
    rMirror.m_pGlowKeys = {{0.0f, 0.75f}, {0.5f, 1.0f}, {1.0f, 0.75f}};
    rMirror.m_pSounds = m_rShop.m_Sounds.AddList({MakeCreak()}, 3.0f, 25.0f);
    rMirror.m_pIconFxData = m_pIcon;
    auto* pPrompts = rLevel.New<CKLocTextAccessor>();
    pPrompts->m_apTexts = {m_rShop.m_rWorld.AddText({u"#$3# Turn the mirror", u"#$3# Tourner le miroir"}),
                           m_rShop.m_rWorld.AddText({u"#$12# #$10# #$13# #$11# Aim   #$3# Let go",
                                                     u"#$12# #$10# #$13# #$11# Viser   #$3# Lâcher"})};
    rMirror.m_pPrompts = pPrompts;

    CKCameraSector& rView =
        m_rShop.AddFixedView(a_rPlace.ToWorld(a_vEye), a_rPlace.At(0, k_fBoardZ).m_vPoint, k_fViewRadius);
    rView.m_ui8Priority = k_ui8BeforeOthers;
    rView.SetActive(false);
    CKCameraTrackBase& rCamera = *rView.m_apCameras.front();
    rCamera.m_ui32Flags = CKCameraTrackBase::k_KeepsTarget;
    rCamera.m_fBlendTime = 1.0f;
    rCamera.m_v3TargetPoint = a_rPlace.ToWorld({0, k_fLightHeight, k_fFarAhead});
    rMirror.m_pCameraSector = &rView;
    return rMirror;
}

CKHkFixedMirror& LightPuzzle::AddFixedMirror(const Place& a_rPlace)
{
    SampleLevel& rLevel = m_rShop.m_rLevel;
    Stage& rStage = m_rShop.m_Stage;
    rStage.Put(MakePivot(), a_rPlace); // each gives way in its own manner
    rStage.Put(MakeScreen(), a_rPlace.At(0, k_fScreenZ));
    auto& rMirror = *rLevel.AddMeca<CKHkFixedMirror>();
    TakePartIn(rMirror, true);
    const Place middle = {a_rPlace.ToWorld({0, k_fLightHeight, 0}), a_rPlace.m_fHeading};
    rMirror.m_pNode =
        rStage.AddMovable(MakeMirror(), rStage.GetLastingRootAround(middle.m_vPoint + k_vUpwards), middle);
    rMirror.m_pGlowNode = rStage.AddMovable(MakeDisc(0.44f, k_Glare), *rMirror.m_pNode, {{0, 0, 0.04f}});
    rMirror.m_pAimHotSpot = rMirror.m_pExitHotSpot = AddSpot(*rMirror.m_pNode, {0, 0, 0.12f}, MakeFrame({0, 0, 1}));
    for (CKHkFixedMirror::Reflection& rReflection : rMirror.m_aReflections)
        rReflection.m_pRay = &AddRay(*rLevel.m_pSceneRoot);
    rMirror.m_pGlowKeys = {{0.0f, 0.0f}, {1.0f, 1.0f}};
    rMirror.m_pSounds = m_rShop.m_Sounds.AddList({MakeChime(880.0f, 1), MakeChime(1320.0f, 1)}, 4.0f, 40.0f);
    return rMirror;
}

CKHkLightReceptacle& LightPuzzle::AddLock(const Place& a_rPlace)
{
    constexpr u32 k_ui32Petals = 6;
    SampleLevel& rLevel = m_rShop.m_rLevel;
    Stage& rStage = m_rShop.m_Stage;
    auto& rLock = *rLevel.AddMeca<CKHkLightReceptacle>();
    TakePartIn(rLock, true);
    Model sun;
    sun.AddEgg(k_Iron, {}, {0.56f, 0.56f, 0.08f}, 14);
    sun.AddEgg(k_Gold, {0, 0, 0.05f}, {0.2f, 0.2f, 0.08f}, 10);
    rLock.m_pNode = rStage.AddMovable(sun, rStage.GetLastingRootAround(a_rPlace.m_vPoint + k_vUpwards), a_rPlace);
    for (u32 i = 0; i < k_ui32Petals; ++i)
    {
        const f32 angle = f32(i) / f32(k_ui32Petals) * k_fTwoPi;
        Model petal;
        petal.AddEgg(k_Glare, {-0.37f * std::sin(angle), 0.37f * std::cos(angle), 0.07f}, {0.12f, 0.12f, 0.05f}, 8);
        rLock.m_aSegments.push_back({rStage.AddMovable(petal, *rLock.m_pNode, {}), 1.0f + 0.12f * f32(i)});
    }
    Model glow;
    glow.AddEgg(k_Glare, {0, 0, 0.07f}, {0.22f, 0.22f, 0.09f}, 10);
    rLock.m_pLitNode = rStage.AddMovable(glow, *rLock.m_pNode, {});
    rLock.m_pAimHotSpot = AddSpot(*rLock.m_pNode, {0, 0, 0.2f});
    rLock.m_fAimRadius = 0.9f; // from afar it's hard to see by how much one misses it
    rLock.m_fLightDelay = 1.8f;
    rLock.m_ui8LightFlags |= CKHkLightBase::k_LitForGood;
    rLock.m_pSounds = m_rShop.m_Sounds.AddList({MakeChime(660.0f, 1)}, 5.0f, 50.0f);
    return rLock;
}
