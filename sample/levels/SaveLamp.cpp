#include "sample/levels/SaveLamp.h"

#include "authoring/Effects.h"
#include "authoring/SavePoints.h"
#include "authoring/Scripts.h"
#include "authoring/Sprites.h"
#include "camera/CKCamera.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "game/progress/CKQ4GameSpawnPoint.h"
#include "levelobjects/CKHkSavePoint.h"
#include "levelobjects/CKSavePointCpnt.h"
#include "mechanisms/CKGrpMecaBase.h"
#include "render/CSGHotSpot.h"
#include "render/CSGRootNode.h"
#include "sample/figures/HeroFigures.h"
#include "sample/props/Furniture.h"
#include "sample/props/Layout.h"
#include "sample/props/Specks.h"
#include "sample/sound/Noises.h"
#include "showcase/CKHkShowSaver.h"
#include "world/CCollisionMeshBase.h"

namespace
{
constexpr CKVector2 k_vHalfSize = {1.3f, 0.8f};
constexpr f32 k_fLampZ = -0.1f, k_fPedestal = 0.62f, k_fSleeve = 0.4f;

// Its top lies over the highest land below it.
f32 FindTop(const Land& a_rLand, const Place& a_rPlace)
{
    constexpr f32 k_fStep = 0.1f;
    f32 top = a_rPlace.m_vPoint.y;
    for (const f32 x : {-k_vHalfSize.x, 0.0f, k_vHalfSize.x})
        for (const f32 z : {-k_vHalfSize.y, k_vHalfSize.y})
            top = std::max(top, a_rLand.GetHeight(a_rPlace.At(x, z).m_vPoint));
    return top + k_fStep - a_rPlace.m_vPoint.y;
}

// A seat on either side of the lamp.
Model MakePlatform(f32 a_fTop)
{
    constexpr f32 k_fFooting = 0.6f, k_fSeat = 0.4f, k_fSeatZ = -0.2f, k_fBackZ = -0.46f;
    Model platform;
    platform.AddBox(k_Masonry, {0, a_fTop - k_fFooting, 0}, {2.0f * k_vHalfSize.x, k_fFooting, 2.0f * k_vHalfSize.y});
    for (const f32 side : {-1.0f, 1.0f})
    {
        const f32 x = 0.74f * side;
        platform.AddBox(k_Planks, {x, a_fTop + k_fSeat - 0.08f, k_fSeatZ}, {0.9f, 0.08f, 0.46f});
        platform.AddBox(k_Planks, {x, a_fTop + 0.62f, k_fBackZ}, {0.9f, 0.24f, 0.06f});
        for (const f32 end : {-0.34f, 0.34f})
        {
            platform.AddBox(k_Timber, {x + end, a_fTop, k_fSeatZ}, {0.1f, k_fSeat - 0.08f, 0.38f});
            platform.AddBeam(k_Timber, {x + end, a_fTop, k_fBackZ - 0.06f}, {x + end, a_fTop + 0.9f, k_fBackZ - 0.06f},
                             0.08f);
        }
    }
    platform.AddSolidBox({0, 0, -0.45f}, {2.0f * k_vHalfSize.x, 1.2f, 0.4f}); // behind whoever sits there
    platform.AddSolidPost({0, 0, k_fLampZ}, 0.2f, 1.2f);
    return platform;
}

// A pedestal with a cage, the sleeve that sinks into it, and a hood.
std::vector<Model> MakeLamp(f32 a_fTop)
{
    Model foot, sleeve, hood;
    const f32 base = a_fTop + k_fPedestal;
    foot.AddTurned(k_Masonry, {0, 0, k_fLampZ},
                   {{0.3f, a_fTop}, {0.3f, a_fTop + 0.12f}, {0.25f, a_fTop + 0.16f}, {0.25f, base}, {0.0f, base}}, 10);
    for (f32 turn = 45.0f; turn < 360.0f; turn += 90.0f)
    {
        const CKVector3 vFoot = GetBearing(turn) * 0.17f + CKVector3{0, base - 0.02f, k_fLampZ};
        foot.AddBeam(k_Iron, vFoot, vFoot + k_vUpwards * (k_fSleeve + 0.14f), 0.035f);
    }
    sleeve.AddTurned(k_Iron, {0, 0, k_fLampZ}, {{0.22f, 0.0f}, {0.22f, k_fSleeve}, {0.19f, k_fSleeve}}, 10);
    sleeve.AddTurned(k_Gold, {0, 0, k_fLampZ}, {{0.235f, 0.16f}, {0.235f, 0.24f}}, 10);
    hood.AddTurned(k_Gold, {0, 0, k_fLampZ}, {{0.0f, 0.0f}, {0.36f, 0.0f}, {0.2f, 0.16f}, {0.06f, 0.26f}, {0, 0.27f}},
                   10);
    hood.AddEgg(k_Gold, {0, 0.32f, k_fLampZ}, {0.07f, 0.08f, 0.07f});
    return {foot, sleeve, hood};
}

Model MakeFlame(f32 a_fTop)
{
    Model flame;
    flame.AddEgg({Stuff::Glow, k_Candlelight}, {0, a_fTop + k_fPedestal + 0.2f, k_fLampZ}, {0.14f, 0.19f, 0.14f}, 9);
    return flame;
}

struct Beat
{
    f32 m_fTime;
    f32 m_fSunk;   // the sleeve, 1: all of it
    f32 m_fRaised; // the hood, in metres
};

gfx::Clip MoveLamp(f32 a_fTop, std::initializer_list<Beat> a_aBeats)
{
    gfx::Clip clip;
    clip.m_fRadius = 2.5f;
    clip.m_aTracks.resize(3);
    clip.m_fDuration = (a_aBeats.end() - 1)->m_fTime;
    for (const Beat& rBeat : a_aBeats)
    {
        const f32 base = a_fTop + k_fPedestal;
        clip.m_aTracks[0].push_back({rBeat.m_fTime, {}});
        clip.m_aTracks[1].push_back({rBeat.m_fTime, {{}, {0, base - k_fSleeve * rBeat.m_fSunk, 0}}});
        clip.m_aTracks[2].push_back({rBeat.m_fTime, {{}, {0, base + k_fSleeve + rBeat.m_fRaised, 0}}});
    }
    return clip;
}

// By CKHkSavePoint::LampClip.
std::vector<gfx::Clip> MakeLampClips(f32 a_fTop)
{
    constexpr f32 k_fOpen = 0.1f;
    return {MoveLamp(a_fTop, {{0.0f, 1.0f, k_fOpen},
                              {0.12f, 1.0f, 0.42f},
                              {0.3f, 1.0f, 0.3f},
                              {0.9f, 1.0f, 0.34f},
                              {1.25f, 0.0f, 0.0f}}),
            MoveLamp(a_fTop, {{0.0f, 0.0f, 0.0f}, {0.2f, 0.0f, 0.14f}, {0.6f, 1.0f, k_fOpen}}),
            MoveLamp(a_fTop, {{0.0f, 1.0f, k_fOpen}, {0.5f, 0.0f, k_fOpen}, {0.6f, 0.0f, 0.0f}})};
}

void AddSparks(SampleLevel& a_rLevel, CKSavePointCpnt& a_rLook, f32 a_fHeight)
{
    const gfx::Ref<gfx::Texture> pBlob = a_rLevel.AddTexture("blob", PaintBlob());
    const auto addNode = [&](const Specks& a_rSpecks, i32 a_i32AtOnce)
    {
        std::unique_ptr<gfx::Emitter> pEmitter = MakeSpecks(a_rSpecks);
        pEmitter->m_i32PerEmission = a_i32AtOnce;
        pEmitter->m_vDirection = {0, 0.5f, 0};
        return AddParticlesNode(a_rLevel, *a_rLevel.m_pSceneRoot, {}, std::move(pEmitter), pBlob, CDrawMode::Additive);
    };
    const CKColourF warm = {1.0f, 0.78f, 0.36f, 0.9f};
    a_rLook.m_fMarkHeight = a_fHeight;
    a_rLook.m_pMarkNode = addNode({.m_fSpeed = 1.8f, .m_fFall = 2.0f, .m_fSize = 0.09f, .m_Colour = warm}, 24);
    a_rLook.m_pSeatMarks = AddSpecks(a_rLevel,
                                     {.m_fGap = 0.12f,
                                      .m_fSpeed = 0.2f,
                                      .m_fFall = -0.6f,
                                      .m_fSize = 0.07f,
                                      .m_fLife = 1.3f,
                                      .m_fSpread = 0.3f,
                                      .m_Colour = warm},
                                     pBlob, CDrawMode::Additive);
}

// Whoever stops on the earth right beside the stones has come, too: he thinks that he stands on them.
void ReachOut(const Land& a_rLand, const Place& a_rPlace, CKHkSavePoint& a_rLamp)
{
    constexpr f32 k_fReach = 0.7f, k_fBack = -0.2f, k_fAbove = 0.03f;
    constexpr u16 k_ui16Cells = 12;
    constexpr f32 k_fSide = k_vHalfSize.x + k_fReach, k_fFront = k_vHalfSize.y + k_fReach;
    CCollisionMeshBase& rGround = *a_rLamp.m_pPlatform;
    const u16 first = u16(rGround.m_aVertices.size());
    const auto getCorner = [&](u16 a_ui16X, u16 a_ui16Z) { return u16(first + a_ui16X * (k_ui16Cells + 1) + a_ui16Z); };
    for (u16 i = 0; i <= k_ui16Cells; ++i)
        for (u16 j = 0; j <= k_ui16Cells; ++j)
        {
            const f32 x = std::lerp(-k_fSide, k_fSide, f32(i) / k_ui16Cells);
            const f32 z = std::lerp(k_fBack, k_fFront, f32(j) / k_ui16Cells);
            const f32 height = a_rLand.GetHeight(a_rPlace.At(x, z).m_vPoint) - a_rPlace.m_vPoint.y;
            rGround.m_aVertices.push_back({x, height + k_fAbove, z});
            if (i == 0 || j == 0)
                continue;
            const u16 last = getCorner(i, j), opposite = getCorner(i - 1, j - 1);
            rGround.m_aTriangles.push_back({opposite, getCorner(i - 1, j), last});
            rGround.m_aTriangles.push_back({opposite, last, getCorner(i, j - 1)});
        }
    rGround.BuildIndex();
    for (CSGHotSpot* pApproach : a_rLamp.m_apApproaches) // whoever has got up stands beside it
        pApproach->m_vPosition.z += k_fReach;
}

// On those who sit there.
CKCamera* AddView(Workshop& a_rShop, const Place& a_rPlace)
{
    constexpr f32 k_fAside = -1.6f, k_fBefore = 4.6f, k_fEye = 2.2f, k_fFaces = 1.1f;
    auto* pCamera = a_rShop.m_rLevel.New<CKCamera>();
    pCamera->m_v3Eye = a_rShop.m_Stage.m_Land.Drop(a_rPlace.At(k_fAside, k_fBefore)).m_vPoint + k_vUpwards * k_fEye;
    pCamera->m_v3TargetPoint = a_rPlace.m_vPoint + k_vUpwards * k_fFaces;
    pCamera->m_Lens = a_rShop.MakeLens(52.0f);
    return pCamera;
}
} // namespace

CKHkSavePoint& AddSaveLamp(Workshop& a_rShop, const Place& a_rPlace, const SaveLampStart& a_rStart)
{
    constexpr f32 k_fStart = 3.4f, k_fPatience = 3.0f, k_fReaches = 0.2f;
    Stage& rStage = a_rShop.m_Stage;
    SampleLevel& rLevel = a_rShop.m_rLevel;
    const Place spot = rStage.m_Land.Drop(a_rPlace);
    const f32 top = FindTop(rStage.m_Land, spot);
    rStage.m_Ground.AddPatch(
        {.m_Place = spot.At(0, 0.6f), .m_vSize = {3.8f, 3.6f}, .m_Tint = Rgb(0xD8C8A8), .m_fRounding = 1.6f});
    Model platform;
    platform.Add(MakePlatform(top), spot);
    rStage.Put(std::move(platform));
    PutLamp(rStage, spot.At(2.5f, -1.5f));

    CKHkSavePoint& rLamp = AddSavePoint(rStage, spot,
                                        {.m_aLamp = MakeLamp(top),
                                         .m_aLampClips = MakeLampClips(top),
                                         .m_Glow = MakeFlame(top),
                                         .m_vHalfSize = k_vHalfSize,
                                         .m_fTop = top,
                                         .m_apSitClips = AddSitClips(rLevel),
                                         .m_pSounds = a_rShop.m_Sounds.AddList({MakeFlourish()}, 4.0f, 30.0f)});
    rLamp.m_ui8SeatsNeeded = 0; // he sits down at once, and sees that something begins
    rLamp.m_fWalkTimeLimit = k_fPatience;
    rLamp.m_fSealDelay = k_fReaches;
    ReachOut(rStage.m_Land, spot, rLamp);
    AddSparks(rLevel, *rLamp.m_pCpnt, top + k_fPedestal + 0.5f * k_fSleeve);
    rLamp.m_pCamera = AddView(a_rShop, spot);
    CKQ4GameSpawnPoint& rStart = a_rShop.AddStart(a_rStart.m_szName, a_rStart.m_ui32Start, a_rStart.m_aTitle,
                                                  spot.At(0, k_fStart, a_rStart.m_fOnward));
    rStart.m_bMarkedStart = true;
    rLamp.m_pSpawnPoint = &rStart;
    return rLamp;
}

void CallFriendsToLamps(Workshop& a_rShop)
{
    constexpr f32 k_fSeated = 1.0f, k_fAlone = 2.0f; // seconds: who only runs past is away by then
    SampleLevel& rLevel = a_rShop.m_rLevel;
    CKSekens& rCall = *rLevel.m_Speech.Add({{{k_Pell,
                                              {u"The lamp waits for both of you!\\nCome and sit down, too.",
                                               u"La lampe vous attend tous les deux !\\nViens t'asseoir aussi."}}}},
                                           {.m_fCoolDown = 8.0f, .m_fSilence = 0.3f});
    Scripts scripts(rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    for (CKHkBase* pMeca : rLevel.m_pMecas->GetMemberList())
    {
        auto* pLamp = CastTo<CKHkSavePoint>(pMeca);
        if (!pLamp)
            continue;
        const CKSphere bench = {pLamp->m_pNode->GetPosition(), k_fSeated};
        CKDetectorEvent &rThere = scripts.AddZone(bench), &rAllThere = scripts.AddZone(bench);
        rAllThere.m_ui32Flags |= CKDetectorBase::k_NeedsAll;
        CKTimeCounter& rAlone = scripts.AddTimer(k_fAlone, 0);
        scripts.AddTrigger(rDomain).When(pLamp->m_GatherEvents).Send(rAlone, CKCounterBase::k_MsgRunReset);
        scripts.AddTrigger(rDomain).When(rThere.m_ExitedEvents).Send(rAlone, CKCounterBase::k_MsgStopReset);
        scripts.AddTrigger(rDomain)
            .When(rAlone.m_PeriodEvents)
            .If(rThere, CKDetectorEvent::k_ui32IsOccupied)
            .If(rAllThere, CKDetectorEvent::k_ui32IsOccupied, false)
            .If(GetSaver(rLevel), CKHkShowSaver::k_ui32IsJustSettled, false)
            .Send(rCall, CKSekens::k_MessagePlay);
    }
}

CKHkBase& GetSaver(SampleLevel& a_rLevel)
{
    for (CKHkBase* pActor : a_rLevel.m_pActors->GetMemberList())
        if (IsA<CKHkShowSaver>(pActor))
            return *pActor;
    return *a_rLevel.AddActor<CKHkShowSaver>();
}
