#include "authoring/GivingWay.h"

#include "authoring/Effects.h"
#include "authoring/Scripts.h"
#include "authoring/Sprites.h"
#include "authoring/stage/Solids.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "input/CKVibrationData.h"
#include "mechanisms/CKCrumblyZoneCpnt.h"
#include "mechanisms/CKGrpMecaBase.h"
#include "mechanisms/CKHkCrumblyZone.h"
#include "mechanisms/CKHkLedge.h"
#include "mechanisms/CKHkMoss.h"
#include "render/CKOBB.h"
#include "render/CSGRootNode.h"
#include "render/curves/CKQuakeCpntUpdater.h"
#include "world/CCollisionMeshBase.h"
#include "world/CKVolumeMask.h"

namespace
{
std::unique_ptr<gfx::Emitter> MakeDust(const Tint& a_rTint)
{
    auto pDust = std::make_unique<gfx::Emitter>(90);
    pDust->m_i32PerEmission = 18;
    pDust->m_fLife = 0.9f;
    pDust->m_fLifeVariation = 0.3f;
    pDust->m_fSpeed = 1.4f;
    pDust->m_fSpeedVariation = 0.9f;
    pDust->m_vDirectionVariation = {0.8f, 0.5f, 0.4f};
    pDust->m_vForce = {0.0f, -0.8f, 0.0f};
    pDust->m_StartColour = {a_rTint.x, a_rTint.y, a_rTint.z, 0.75f};
    pDust->m_EndColour = {a_rTint.x, a_rTint.y, a_rTint.z, 0.0f};
    pDust->m_Sizes = {{0.3f, 0.3f}, {0.1f, 0.1f}, {1.0f, 1.0f}, {0.3f, 0.3f}};
    return pDust;
}

CParticlesNodeFx* AddDustNode(SampleLevel& a_rLevel, CSGBranch& a_rParent, const CKVector3& a_vPlace,
                              const Tint& a_rTint)
{
    CParticlesNodeFx* pNode =
        AddParticlesNode(a_rLevel, a_rParent, a_vPlace, MakeDust(a_rTint), a_rLevel.AddTexture("puff", PaintPuff()));
    pNode->SetEmitting(false);
    return pNode;
}

CKCrumblyZoneCpnt& GetDustPool(SampleLevel& a_rLevel)
{
    for (CKMecaCpntBase* pCpnt : a_rLevel.m_pMecas->m_apCpnts)
        if (auto* pPool = CastTo<CKCrumblyZoneCpnt>(pCpnt))
            return *pPool;
    auto* pPool = a_rLevel.New<CKCrumblyZoneCpnt>();
    a_rLevel.m_pMecas->m_apCpnts.push_back(pPool);
    return *pPool;
}

// Zones of one colour share an entry.
u32 AddDustEntry(SampleLevel& a_rLevel, const Tint& a_rTint)
{
    std::vector<CKCrumblyZoneCpnt::Entry>& raEntries = GetDustPool(a_rLevel).m_pEntries;
    for (u32 i = 0; i < raEntries.size(); ++i)
        if (const CKColourF& rColour = raEntries[i].m_pNode->GetEmitter()->m_StartColour;
            rColour.r == a_rTint.x && rColour.g == a_rTint.y && rColour.b == a_rTint.z)
            return i;
    raEntries.push_back({AddDustNode(a_rLevel, *a_rLevel.m_pSceneRoot, {}, a_rTint)});
    return u32(raEntries.size() - 1);
}

// It gives under a blow, and comes back.
CKQuakeCpntUpdater* AddRecoil(SampleLevel& a_rLevel)
{
    constexpr f32 k_fSeconds = 0.45f;
    constexpr u32 k_ui32AwayAndOver = 1 << 2 | 1 << 3;
    auto* pCurve = a_rLevel.New<CKSinCurve2DCpnt>();
    pCurve->m_fDuration = k_fSeconds;
    pCurve->m_fFrequency = 9.0f;
    pCurve->m_fAmplitude = 1.0f;
    pCurve->m_FrequencyKeys.m_aKeys = {{0.0f, 1.0f}};
    pCurve->m_AmplitudeKeys.m_aKeys = {{0.0f, 1.0f}, {0.4f, 0.4f}, {1.0f, 0.0f}};
    auto* pQuake = a_rLevel.New<CKQuakeCpnt>();
    pQuake->m_fDuration = k_fSeconds;
    pQuake->m_aEntries = {{pCurve, k_ui32AwayAndOver, {0.05f, 1.6f, 0.0f, 0.0f}}}; // metres, degrees
    auto* pUpdater = a_rLevel.New<CKQuakeCpntUpdater>();
    pUpdater->m_pQuake = pQuake;
    return pUpdater;
}

// Of all solids of the model, where it is.
std::vector<CCollisionMeshBase*> AddMeshes(SampleLevel& a_rLevel, const Model& a_rModel, const Place& a_rPlace)
{
    Model placed;
    placed.Add(a_rModel, a_rPlace);
    std::vector<CCollisionMeshBase*> apMeshes;
    for (const Model::Solid& rSolid : placed.m_aSolids)
        apMeshes.push_back(rSolid.m_afTops.empty() ? AddBarrier(a_rLevel, rSolid) : AddFloor(a_rLevel, rSolid));
    return apMeshes;
}

CCollisionMeshBase* TakeFirst(std::vector<CCollisionMeshBase*>& a_rapMeshes)
{
    CCollisionMeshBase* pFirst = a_rapMeshes.empty() ? nullptr : a_rapMeshes.front();
    if (pFirst)
        a_rapMeshes.erase(a_rapMeshes.begin());
    return pFirst;
}
} // namespace

CKHkCrumblyZone& AddCrumblingZone(Stage& a_rStage, const Place& a_rPlace, const CrumblingDraft& a_rDraft)
{
    using Zone = CKHkCrumblyZone;
    SampleLevel& rLevel = a_rStage.m_rLevel;
    const CKBox box = a_rDraft.m_Whole.GetBounds();
    const CKVector3 vHalf = (box.maximum - box.minimum) * 0.5f;
    CSGBranch& rRoot = a_rStage.GetRootAround(a_rPlace.ToWorld({0, box.maximum.y, 0}));
    auto& rZone = *rLevel.AddMeca<Zone>();
    rZone.m_pNode = rLevel.m_Scenery.AddNode(rRoot, a_rPlace.m_vPoint, a_rPlace.m_fHeading);
    rZone.m_pIntactNode = a_rStage.AddMovable(a_rDraft.m_Whole, rRoot, a_rPlace);
    rZone.m_lIntactMeshes = AddMeshes(rLevel, a_rDraft.m_Whole, a_rPlace);
    rZone.m_pIntactMesh = TakeFirst(rZone.m_lIntactMeshes);
    if (!a_rDraft.m_Crumbled.m_Parts.empty())
    {
        rZone.m_pCrumbledNode = a_rStage.AddMovable(a_rDraft.m_Crumbled, rRoot, a_rPlace);
        rZone.m_lCrumbledMeshes = AddMeshes(rLevel, a_rDraft.m_Crumbled, a_rPlace);
        rZone.m_pCrumbledMesh = TakeFirst(rZone.m_lCrumbledMeshes);
    }
    rZone.m_vCentre = MixVector3(box.minimum, box.maximum, 0.5f);
    rZone.m_vDebrisExtents = vHalf * 0.8f;
    rZone.m_fDebrisSpeed = 2.8f; // outwards, and upwards as well
    rZone.m_pDustPool = &GetDustPool(rLevel);
    rZone.m_ui32CrumbleDustEntry = rZone.m_ui32ShakeDustEntry = AddDustEntry(rLevel, a_rDraft.m_Dust);
    rZone.m_pQuake = AddRecoil(rLevel);
    rZone.m_pSounds = a_rDraft.m_pSounds;

    constexpr u32 k_ui32Debris = 8;
    rZone.m_ui32Flags = k_ui32Debris << Zone::k_ui32DebrisShift | Zone::k_PooledDust << Zone::k_ui32ShakeDustShift |
                        Zone::k_PooledDust << Zone::k_ui32CrumbleDustShift | Zone::k_CrumbleSounds |
                        Zone::k_ShakeSounds | Zone::k_DebrisFliesAway | Zone::k_RearmMakesDust;
    rZone.m_ui32Options = u32(Zone::Jitter::XY) << Zone::k_ui32JitterShift | Zone::k_StartPressedByThings;
    if (a_rDraft.m_Whole.m_aSolids.empty() || a_rDraft.m_Whole.m_aSolids.front().m_afTops.empty())
    {
        constexpr f32 k_fReach = 0.15f, k_fDustSpeed = 2.6f;
        rZone.m_aTargetVolumes.push_back({&AddBodyVolume(rLevel, rZone, box, k_fReach)});
        rZone.m_ui32Options |= Zone::k_BlocksPaths;
        rZone.m_ui32Flags |= Zone::k_AimedDust;
        rZone.m_fDustSpeed = k_fDustSpeed;
        if (a_rDraft.m_ui16Blows == 0)
            rZone.m_ui32Flags |= Zone::k_Unbreakable;
    }
    constexpr u32 k_ui32JossAndOrla = 3;
    rZone.m_ui16HitPoints = rZone.m_ui16PressCost = std::max<u16>(a_rDraft.m_ui16Blows, 1);
    if (!rZone.m_aTargetVolumes.empty())
        rZone.m_ui32PressHeroesStart = rZone.m_ui32TouchHeroesStart = k_ui32JossAndOrla;
    return rZone;
}

void LetFall(SampleLevel& a_rLevel, CKHkCrumblyZone& a_rFloor, f32 a_fHolds, f32 a_fAway)
{
    a_rFloor.m_ui32Options |= CKHkCrumblyZone::k_ShakesUnderSteps;
    a_rFloor.m_ui32State |= CKHkCrumblyZone::k_WholeOnReturn; // nobody waits for it there
    a_rFloor.m_fShakeDuration = a_fHolds;
    Scripts scripts(a_rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    CKTimeCounter &rHolds = scripts.AddTimer(a_fHolds), &rAway = scripts.AddTimer(a_fAway);
    scripts.AddTrigger(rDomain)
        .When(a_rFloor.m_evShaken)
        .If(a_rFloor, CKHkCrumblyZone::k_IsWhole)
        .Send(rHolds, CKCounterBase::k_MsgRun);
    scripts.AddTrigger(rDomain)
        .When(rHolds.m_EndEvents)
        .Send(a_rFloor, CKHkCrumblyZone::k_MsgCrumble)
        .Send(rHolds, CKCounterBase::k_MsgStopReset);
    scripts.AddTrigger(rDomain).When(a_rFloor.m_evCrumbled).Send(rAway, CKCounterBase::k_MsgRun);
    scripts.AddTrigger(rDomain)
        .When(rAway.m_EndEvents)
        .Send(a_rFloor, CKHkCrumblyZone::k_MsgRearm)
        .Send(rAway, CKCounterBase::k_MsgStopReset);
    scripts.AddTrigger(rDomain)
        .When(a_rLevel.m_pGameManager->m_RestartEvents)
        .Send(rHolds, CKCounterBase::k_MsgStopReset)
        .Send(rAway, CKCounterBase::k_MsgStopReset);
}

CKHkLedge& AddFallingLedge(Stage& a_rStage, const Place& a_rPlace, const Model& a_rModel, CKSoundList* a_pSounds)
{
    SampleLevel& rLevel = a_rStage.m_rLevel;
    auto& rLedge = *rLevel.AddMeca<CKHkLedge>();
    rLedge.m_pNode = rLevel.m_Scenery.AddNode(
        a_rStage.GetRootAround(a_rPlace.ToWorld({0, a_rModel.GetBounds().maximum.y, 0})), a_rPlace.m_vPoint);
    rLedge.m_pVisual = a_rStage.AddMovable(a_rModel, *rLedge.m_pNode, {{}, a_rPlace.m_fHeading});
    rLedge.m_pMesh = AddMeshes(rLevel, a_rModel, a_rPlace).front();
    rLedge.m_ui32Flags |= CKHkLedge::k_CalmsDown;
    rLedge.m_pSounds = a_pSounds;
    rLedge.m_pVibration = rLevel.New<CKVibrationData>();
    rLedge.m_pVibration->m_ui8WeakMotor = 90;
    return rLedge;
}

CKHkMoss& AddMoss(Stage& a_rStage, const Place& a_rPlace, const Model& a_rModel, CKSoundList* a_pSounds)
{
    constexpr Tint k_Spores = {0.78f, 0.86f, 0.42f};
    constexpr f32 k_fInside = 0.2f; // a body touches it from farther away than a foot does
    SampleLevel& rLevel = a_rStage.m_rLevel;
    const CKBox box = a_rModel.GetBounds();
    auto& rMoss = *rLevel.AddMeca<CKHkMoss>();
    rMoss.m_pNode =
        a_rStage.AddMovable(a_rModel, a_rStage.GetRootAround(a_rPlace.ToWorld({0, box.maximum.y, 0})), a_rPlace);
    CKOBB& rVolume = AddBodyVolume(rLevel, rMoss, box, -k_fInside);
    rVolume.m_ui16VolumeMask = VolumeMask::k_HurtsHeroes;
    rMoss.m_pVolume = &rVolume;
    rMoss.m_v3VolumeOffset = rVolume.GetPosition();
    rMoss.m_v3VolumeExtent = rVolume.m_vHalfExtents;
    rMoss.m_pTouchFx = AddDustNode(rLevel, *rMoss.m_pNode, {}, k_Spores);
    rMoss.m_fBlockHalfRight = rVolume.m_vHalfExtents.x + k_fInside;
    rMoss.m_fBlockHalfAt = rVolume.m_vHalfExtents.z + k_fInside;
    rMoss.m_pSounds = a_pSounds;
    return rMoss;
}
