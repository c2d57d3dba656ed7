#include "sample/levels/LarkCages.h"

#include "authoring/Effects.h"
#include "authoring/PathMap.h"
#include "authoring/Sprites.h"
#include "authoring/stage/Solids.h"
#include "camera/CKCameraBeacon.h"
#include "engine/CKCoreManager.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "game/progress/CKQ4GameBirdCluster.h"
#include "levelobjects/collectibles/CKGrpQ4BirdCage.h"
#include "levelobjects/collectibles/CKHkQ4Bird.h"
#include "levelobjects/collectibles/CKHkQ4BirdCage.h"
#include "mechanisms/CKGrpMecaBase.h"
#include "render/CKBoundingSphere.h"
#include "render/CSGRootNode.h"
#include "sample/figures/LarkFigure.h"
#include "sample/props/Birds.h"
#include "sample/props/Specks.h"
#include "sample/sound/Noises.h"
#include "world/CDynamicGround.h"
#include "world/CKVolumeMask.h"

namespace
{
constexpr u32 k_ui32Cages = 5, k_ui32Pieces = 12, k_ui32Birds = 12, k_ui32FreedBirds = 6;
// A cage's solid top lies so high above its piece, whatever the piece looks like.
constexpr f32 k_fTop = k_fBasketHeight;
constexpr f32 k_fHangingFloor = k_fTop - k_fHangingCageHeight;

// A note with its flag.
gfx::Image PaintNote()
{
    return Paint(k_i32SpriteSize,
                 [](i32 x, i32 y)
                 {
                     const f32 u = f32(x) / k_i32SpriteSize, v = f32(y) / k_i32SpriteSize;
                     const f32 head = std::hypot((u - 0.36f) / 0.19f, (v - 0.76f + 0.3f * (u - 0.36f)) / 0.135f);
                     const bool bStem = std::abs(u - 0.52f) < 0.035f && v > 0.14f && v < 0.76f;
                     const f32 flag = v - 0.14f - 0.9f * (u - 0.52f);
                     const bool bFlag = u > 0.52f && u < 0.76f && flag > 0.0f && flag < 0.17f;
                     return GetWhite(bStem || bFlag ? 1.0f : Ease(1.1f, 0.9f, head));
                 });
}
} // namespace

LarkCages::LarkCages(Workshop& a_rShop)
    : m_rGroup(*a_rShop.m_rLevel.NewGroup<CKGrpQ4BirdCage>(a_rShop.m_rLevel.m_pMecas)), m_rShop(a_rShop)
{
    m_rGroup.m_MemberPool.m_pReference = &m_rGroup;
    m_rGroup.m_bDistanceLimited = m_rGroup.m_bNearestFirst = true;
    m_rGroup.m_fMaxDistance = 45.0f;
    m_rGroup.m_afPieceHeights = {k_fBasketHeight, k_fHangingCageHeight};
    m_rGroup.m_afBirdHeights = {k_fBasketPerch, k_fHangingFloor + k_fHangingPerch};
    AddPools();
    AddCages();
    AddFreedBirds();
    AddEffects();
    m_rGroup.m_pSoundList = m_rShop.m_Sounds.AddList(
        {MakeThud(0.16f, 340.0f, 0.9f), MakeBirdSong(40), MakeBirdSong(41), MakeBirdSong(42)}, 4.0f, 45.0f);
}

void LarkCages::AddPools()
{
    const std::array aPieces = {MakeBasketCage(), MakeHangingCage()};
    for (std::size_t look = 0; look < aPieces.size(); ++look)
    {
        Model piece;
        piece.m_bIsBuilding = true; // it stays before the lens: one looks through it, and a lark alone would seem free
        piece.Add(aPieces[look], Place{{0, look == 1 ? k_fHangingFloor : 0.0f, 0}});
        for (u32 i = 0; i < k_ui32Pieces; ++i)
        {
            CNode* pPiece = m_rShop.m_Stage.AddMovable(piece, *m_rLevel.m_pSceneRoot, {});
            pPiece->SetHidden(true);
            m_rGroup.m_aPieces[look].m_apItems.push_back(pPiece);
        }
    }
    constexpr f32 k_fBirdsRoom = 1.2f; // whoever runs past strikes it as well
    for (u32 i = 0; i < k_ui32Pieces; ++i)
    {
        auto* pVolume = m_rLevel.New<CKBoundingSphere>();
        pVolume->m_fRadius = k_fBirdsRoom;
        pVolume->m_ui8VolumeKind = VolumeKind::k_Thing;
        m_rLevel.m_pSceneRoot->AddChild(*pVolume);
        m_rGroup.m_Volumes.m_apItems.push_back(pVolume);
    }
    m_rGroup.m_pBirdAnims = AddLarkClips(m_rLevel);
    for (u32 i = 0; i < k_ui32Birds; ++i)
        m_rGroup.m_BirdNodes.m_apItems.push_back(AddLarkFigure(m_rLevel));
}

template <class T>
static T* AddMember(SampleLevel& a_rLevel, CKGrpQ4BirdCage& a_rGroup)
{
    T* pMember = a_rLevel.New<T>();
    pMember->m_pGroup = &a_rGroup;
    pMember->m_ui32Flags |= CKSectorObjectBase::k_Dead;
    pMember->m_pNode = a_rLevel.m_Scenery.AddNode(*a_rLevel.m_pSceneRoot, {});
    pMember->m_pNode->SetHidden(true);
    a_rGroup.AddMember(pMember);
    return pMember;
}

void LarkCages::AddCages()
{
    constexpr f32 k_fRadius = 0.38f;
    Model::Solid body = {.m_avOutline = {}, .m_fHeight = k_fTop, .m_afTops = std::vector<f32>(8, k_fTop)};
    for (f32 turn = 0.0f; turn < 360.0f; turn += 45.0f) // round, so that nobody gets stuck on it
        body.m_avOutline.push_back(GetBearing(turn) * k_fRadius);
    for (u32 i = 0; i < k_ui32Cages; ++i)
    {
        auto* pCage = AddMember<CKHkQ4BirdCage>(m_rLevel, m_rGroup);
        pCage->m_pCollisionMesh = AddMovingPlatform(m_rLevel, *pCage->m_pNode, body);
        pCage->m_pCollisionMesh->m_ui16Flags = CCollisionMeshBase::k_Slender;
        pCage->m_pCollisionMesh->Follow(nullptr);
        m_rGroup.m_MemberPool.m_apItems.push_back(pCage);
    }
}

void LarkCages::AddFreedBirds()
{
    for (u32 i = 0; i < k_ui32FreedBirds; ++i)
        m_rGroup.m_FreedBirds.m_apItems.push_back(AddMember<CKHkQ4Bird>(m_rLevel, m_rGroup));
}

void LarkCages::AddEffects()
{
    const auto add = [&](const Specks& a_rSpecks, const char* a_szTexture, const gfx::Image& a_rImage,
                         CDrawMode a_eDrawMode = CDrawMode::Blended)
    { return AddSpecks(m_rLevel, a_rSpecks, m_rLevel.AddTexture(a_szTexture, a_rImage), a_eDrawMode); };
    const CKColourF straw = {0.92f, 0.7f, 0.36f, 1.0f}, dust = {0.96f, 0.88f, 0.7f, 0.5f},
                    feather = {0.98f, 0.9f, 0.74f, 0.9f}, gold = {1.0f, 0.84f, 0.4f, 0.8f};
    m_rGroup.m_ui8BurstCount = 14;
    m_rGroup.m_pBurstFx = add(
        {.m_fSpeed = 3.2f, .m_fFall = 8.0f, .m_fSize = 0.13f, .m_fLife = 0.8f, .m_fSpread = 0.7f, .m_Colour = straw},
        "streak", PaintStreak());
    m_rGroup.m_pBreakFx =
        add({.m_fSpeed = 0.4f, .m_fSize = 0.8f, .m_fLife = 0.6f, .m_Colour = dust}, "puff", PaintPuff());
    m_rGroup.m_pFlightFx = add(
        {.m_fGap = 0.22f, .m_fSpeed = 0.2f, .m_fFall = 0.5f, .m_fSize = 0.09f, .m_fLife = 1.6f, .m_Colour = feather},
        "drop", PaintDrop());
    for (CParticlesNodeFx*& rpGlints : m_rGroup.m_apGlints)
        rpGlints = add(
            {.m_fGap = 0.35f, .m_fSpeed = 0.15f, .m_fSize = 0.1f, .m_fLife = 0.9f, .m_fSpread = 0.6f, .m_Colour = gold},
            "blob", PaintBlob(), CDrawMode::Additive);

    // It sings.
    CNode& rFirst = *m_rGroup.m_FreedBirds.m_apItems.back()->m_pNode;
    CParticlesNodeFx* pNotes = AddParticlesNode(m_rLevel, rFirst, {},
                                                MakeSpecks({.m_ui32Most = 24,
                                                            .m_fGap = 0.3f,
                                                            .m_fSpeed = 0.5f,
                                                            .m_fSize = 0.3f,
                                                            .m_fLife = 1.8f,
                                                            .m_Colour = {1.0f, 0.95f, 0.75f, 1.0f}}),
                                                m_rLevel.AddTexture("note", PaintNote()));
    pNotes->SetEmitting(true);
    m_rGroup.m_pSharedFxNode = pNotes;

    // Once all are free, one sees the last of them off.
    constexpr f32 k_fWatched = 30.0f;
    auto* pCamera = m_rGroup.m_pCameraBeacon = m_rLevel.AddActor<CKCameraBeacon>();
    pCamera->m_pNode = m_rLevel.m_Scenery.AddNode(*pNotes, {});
    pCamera->m_fRadius = k_fWatched;
}

CKQ4GameBirdCluster& LarkCages::AddCluster(const char* a_szName, const Words& a_raFreed, const Words& a_raEndNotice)
{
    CKQ4GameBirdCluster& rCluster = AddBirdCluster(m_rShop.m_rWorld, m_rLevel, m_rGroup, a_szName);
    rCluster.m_pCounterText = m_rShop.m_rWorld.AddText(a_raFreed);
    rCluster.m_pEndNoticeText = m_rShop.m_rWorld.AddText(a_raEndNotice);
    return rCluster;
}

CKHkQ4BirdZone& LarkCages::AddZone(const BirdZone& a_rZone)
{
    return AddBirdZone(m_rShop.m_rWorld, m_rLevel, m_rGroup, a_rZone);
}

std::vector<CKVector3> LarkCages::FlyRound(std::vector<CKVector3> a_avFrom, const Place& a_rLandmark, f32 a_fRadius)
{
    constexpr f32 k_fQuarterTurns = 6.0f, k_fLow = 8.0f, k_fHigh = 17.0f;
    const f32 first = Place{a_rLandmark}.Facing(a_avFrom.back()).m_fHeading - a_rLandmark.m_fHeading;
    for (f32 i = 0.0f; i < k_fQuarterTurns; ++i)
        a_avFrom.push_back(a_rLandmark.Around(first + 90.0f * i, a_fRadius).m_vPoint +
                           k_vUpwards * std::lerp(k_fLow, k_fHigh, i / k_fQuarterTurns));
    for (const CKVector2& vAway : {CKVector2{25.0f, 26.0f}, {80.0f, 38.0f}, {170.0f, 50.0f}})
        a_avFrom.push_back(a_rLandmark.At(0, vAway.x).m_vPoint + k_vUpwards * vAway.y);
    return a_avFrom;
}

// It comes and goes with what it hangs from.
static u32 FindSectorOf(Stage& a_rStage, const CKVector3& a_vTop)
{
    return u32(std::max(a_rStage.GetRoot(a_vTop).GetSectorNumber(), 0));
}

BirdCage LarkCages::PutCrook(const Place& a_rFoot, bool a_bOnSolid) const
{
    constexpr f32 k_fBare = 0.32f, k_fWalkedRound = 0.72f;
    Stage& rStage = m_rShop.m_Stage;
    Model crook;
    crook.Add(MakeCageCrook(), a_rFoot);
    rStage.Put(std::move(crook));
    if (!a_bOnSolid) // nothing grows below the cage, and no path leads through it
    {
        const Tint tint = rStage.m_Ground.GetTint(a_rFoot.m_vPoint);
        rStage.m_Ground.AddPatch({a_rFoot, {2.0f * k_fBare, 2.0f * k_fBare}, tint, k_fBare});
        m_rShop.m_aWhenBuilt.push_back([&rLevel = m_rLevel, vFoot = a_rFoot.m_vPoint]
                                       { PathMap(rLevel).AddPost(vFoot, k_fWalkedRound); });
    }
    return {a_rFoot.ToWorld(k_vCrookCage - k_vUpwards * k_fHangingFloor), a_rFoot.m_fHeading, 1,
            FindSectorOf(m_rShop.m_Stage, a_rFoot.ToWorld({0, 3.05f, 0}))};
}

BirdCage LarkCages::PutStack(const Place& a_rFoot, u32 a_ui32Larks, bool a_bOnSolid) const
{
    Model stool;
    stool.Add(MakeCageStool(), a_rFoot);
    if (a_bOnSolid)
        stool.m_aSolids.clear();
    m_rShop.m_Stage.Put(std::move(stool));
    return {a_rFoot.ToWorld(k_vStoolCage), a_rFoot.m_fHeading, a_ui32Larks,
            FindSectorOf(m_rShop.m_Stage, a_rFoot.ToWorld({0, 1.0f, 0}))};
}
