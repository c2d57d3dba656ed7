#include "sample/props/PlateGate.h"

#include "authoring/stage/Solids.h"
#include "engine/CKMessages.h"
#include "fx/effects/CKExplosionFx.h"
#include "game/progress/CKQ4GameModule.h"
#include "render/CSGRootNode.h"
#include "sample/props/Ledges.h"
#include "showcase/CKHkShowMover.h"

namespace
{
constexpr f32 k_fPlateSize = 1.5f, k_fPlateRise = 0.1f;
constexpr f32 k_fLeafHeight = 3.4f;

// Striped, like everything that can be used.
Model MakePlate()
{
    constexpr u32 k_ui32Stripes = 5;
    constexpr f32 k_fStripe = k_fPlateSize / k_ui32Stripes;
    Model plate;
    for (u32 i = 0; i < k_ui32Stripes; ++i)
        plate.AddBox({Stuff::Wood, i % 2 == 0 ? k_Red : k_Linen.m_Tint},
                     {(f32(i) - 0.5f * (k_ui32Stripes - 1)) * k_fStripe, -0.3f, 0},
                     {k_fStripe, 0.3f + k_fPlateRise, k_fPlateSize});
    return plate;
}

// Pops up at a plate's corner when the plate goes down, and sinks as the time runs out.
constexpr f32 k_fFlagHeight = 1.25f;
Model MakeFlag()
{
    Model flag;
    flag.AddBeam(k_Timber, {}, {0, k_fFlagHeight, 0}, 0.05f);
    flag.AddBox(k_Gold, {0, k_fFlagHeight, 0}, {0.08f, 0.08f, 0.08f});
    const CKVector3 vHigh = {0.02f, k_fFlagHeight - 0.04f, 0}, vLow = {0.02f, k_fFlagHeight - 0.42f, 0};
    const CKVector3 vTip = {0.62f, k_fFlagHeight - 0.23f, 0};
    flag.AddCloth(k_Gold, {{vHigh, vTip, vTip, vLow}});
    return flag;
}

// It hangs at its left end, and has its striped bar on the side from which it is opened.
Model MakeLeaf(f32 a_fWidth)
{
    Model leaf;
    const f32 plank = a_fWidth / 5.0f;
    for (u32 i = 0; i < 5; ++i)
        leaf.AddBox(k_Timber, {(f32(i) + 0.5f) * plank, 0.05f, 0},
                    {plank - 0.03f, k_fLeafHeight + (i % 2 == 0 ? 0.0f : 0.12f), 0.12f});
    for (f32 height : {0.5f, 2.7f})
        leaf.AddBox(k_Iron, {0.5f * a_fWidth, height, 0}, {a_fWidth, 0.16f, 0.18f});
    for (u32 i = 0; i < 6; ++i)
        leaf.AddBox({Stuff::Wood, i % 2 == 0 ? k_Red : k_Linen.m_Tint}, {(f32(i) + 0.5f) * a_fWidth / 6.0f, 1.5f, 0},
                    {a_fWidth / 6.0f, 0.26f, 0.22f});
    return leaf;
}

class GateMaker
{
public:
    GateMaker(World& a_rWorld, Stage& a_rStage, const char* a_szName)
        : m_rStage(a_rStage), m_rTask(*a_rWorld.AddTask(a_rStage.m_rLevel, a_szName))
    {
    }

    void AddLeaves(const Place& a_rGate, f32 a_fWidth);
    void AddPlate(const Place& a_rPlace);
    void AddStep(const Place& a_rPlace, const CKVector3& a_vSize); // of the last plate
    PlateGate AddScripts(f32 a_fSeconds = 0.0f);                   // without them, what is down stays down

private:
    struct Plate
    {
        CKHkShowMover* m_pMover;
        CKHkShowMover* m_pFlag;
        CKDetectorEvent* m_pZone;
        CKHkShowMover* m_pStep = nullptr;
    };

    CKHkShowMover* AddMover(Model a_Model, const Place& a_rPlace);
    CKHkShowMover* AddChange(CKHkShowMover* a_pMover);

    Stage& m_rStage;
    SampleLevel& m_rLevel = m_rStage.m_rLevel;
    Scripts m_Scripts{m_rLevel};
    CKQ4GameModule& m_rTask;
    std::vector<CKHkShowMover*> m_apLeaves;
    std::vector<Plate> m_aPlates;
};

CKHkShowMover* GateMaker::AddMover(Model a_Model, const Place& a_rPlace)
{
    auto* pMover = m_rLevel.AddActor<CKHkShowMover>();
    pMover->m_pNode =
        m_rStage.AddMovable(std::move(a_Model), m_rStage.GetRoot(a_rPlace.ToWorld({0, k_fLeafHeight, 0})), a_rPlace);
    return AddChange(pMover);
}

// Once the task is done, it is found where it has been moved to.
CKHkShowMover* GateMaker::AddChange(CKHkShowMover* a_pMover)
{
    constexpr u32 k_ui32Enabled = 1;
    m_rTask.m_aChanges.push_back({a_pMover, k_ui32Enabled, 0, 1});
    return a_pMover;
}

void GateMaker::AddLeaves(const Place& a_rGate, f32 a_fWidth)
{
    constexpr f32 k_fOpen = 92.0f; // degrees
    for (const f32 side : {-1.0f, 1.0f})
    {
        CKHkShowMover* pLeaf = AddMover(MakeLeaf(0.5f * a_fWidth - 0.04f),
                                        a_rGate.At(side * 0.5f * a_fWidth, 0, side < 0.0f ? 0.0f : 180.0f));
        pLeaf->m_fTurn = side * k_fOpen;
        pLeaf->m_fSeconds = 0.9f;
        m_apLeaves.push_back(pLeaf);
    }
    Model barrier;
    barrier.AddSolidBox({}, {a_fWidth, k_fLeafHeight, 0.4f});
    Model placed;
    placed.Add(barrier, a_rGate);
    m_apLeaves.front()->m_pBarrier = AddBarrier(m_rLevel, placed.m_aSolids.front());
}

void GateMaker::AddPlate(const Place& a_rPlace)
{
    CKHkShowMover* pPlate = AddMover(MakePlate(), a_rPlace);
    pPlate->m_vWay = {0, 0.02f - k_fPlateRise, 0};
    pPlate->m_fSeconds = 0.1f;
    constexpr f32 k_fAside = 0.5f * k_fPlateSize + 0.1f, k_fFoot = 0.35f; // any foot on its rim counts
    CKHkShowMover* pFlag =
        AddMover(MakeFlag(), {a_rPlace.ToWorld({k_fAside, -k_fFlagHeight - 0.1f, k_fAside}), a_rPlace.m_fHeading});
    pFlag->m_vWay = {0, k_fFlagHeight + 0.1f, 0};
    pFlag->m_fSeconds = 0.12f;
    m_aPlates.push_back(
        {pPlate, pFlag, &m_Scripts.AddZone(CKSphere{a_rPlace.m_vPoint, 0.71f * k_fPlateSize + k_fFoot})});
}

void GateMaker::AddStep(const Place& a_rPlace, const CKVector3& a_vSize)
{
    constexpr BlockStuff k_Stone = {{Stuff::Rock, Rgb(0xD8CCB8)}, {Stuff::Rock, Rgb(0xF0E4CC)}};
    CKHkShowMover* pStep = m_aPlates.back().m_pStep = AddChange(AddRisingBlock(m_rStage, a_rPlace, a_vSize, k_Stone));
    m_apLeaves.push_back(pStep);
}

PlateGate GateMaker::AddScripts(f32 a_fSeconds)
{
    CKTriggerDomain& rDomain = m_Scripts.AddDomain(*m_rLevel.m_pGameStructure, m_rTask);
    CKIntegerCounter& rCount = m_Scripts.AddCounter(0, i32(m_aPlates.size()));
    CKTimeCounter& rTime = m_Scripts.AddTimer(a_fSeconds);
    std::vector<ScriptTrigger> aPressed;
    for (const Plate& rPlate : m_aPlates)
    {
        rPlate.m_pFlag->m_pClock = &rTime;
        ScriptTrigger& rPressed = aPressed.emplace_back(m_Scripts.AddTrigger(rDomain));
        rPressed.When(rPlate.m_pZone->m_EnteredEvents)
            .Send(rCount, CKCounterBase::k_MsgAdd, 1)
            .Send(*rPlate.m_pZone, CKDetectorBase::k_MsgSwitchOff)
            .Send(*rPlate.m_pMover, k_MsgSwitchOn)
            .Send(*rPlate.m_pFlag, k_MsgSwitchOn);
        if (a_fSeconds > 0.0f)
            rPressed.Send(rTime, CKCounterBase::k_MsgRun);
        if (rPlate.m_pStep)
            rPressed.Send(*rPlate.m_pStep, k_MsgSwitchOn);
    }

    ScriptTrigger open = m_Scripts.AddTrigger(rDomain);
    open.WhenScripted(rCount.m_HighEvents).Send(rTime, CKCounterBase::k_MsgStopReset);
    open.Send(m_rTask, CKGameModule::k_SetDone, true);

    // A restart has lifted the plates already.
    ScriptTrigger again = m_Scripts.AddTrigger(rDomain);
    again.When(rTime.m_EndEvents)
        .When(m_rLevel.m_pGameManager->m_RestartEvents)
        .Send(rCount, CKCounterBase::k_MsgReset)
        .Send(rTime, CKCounterBase::k_MsgStopReset);
    for (const Plate& rPlate : m_aPlates)
    {
        again.Send(*rPlate.m_pMover, k_MsgSwitchOff)
            .Send(*rPlate.m_pFlag, k_MsgSwitchOff)
            .Send(*rPlate.m_pZone, CKDetectorBase::k_MsgSwitchOn);
        if (rPlate.m_pStep)
            again.Send(*rPlate.m_pStep, k_MsgSwitchOff);
    }

    ScriptTrigger tooLate = m_Scripts.AddTrigger(rDomain);
    tooLate.When(rTime.m_EndEvents);
    std::vector<CKHkShowMover*> apPlates;
    for (const Plate& rPlate : m_aPlates)
        apPlates.push_back(rPlate.m_pMover);
    return {open, tooLate, m_apLeaves, apPlates, aPressed, &m_rTask};
}
} // namespace

CKHkShowMover* AddRisingBlock(Stage& a_rStage, const Place& a_rPlace, const CKVector3& a_vSize,
                              const BlockStuff& a_rStuff)
{
    constexpr f32 k_fSunk = 0.06f;
    SampleLevel& rLevel = a_rStage.m_rLevel;
    Model block = MakeBlock(k_vUpwards * -a_vSize.y, a_vSize, 0, a_rStuff);
    const CKVector3 vSide = {0.5f * a_vSize.x, -0.3f, 0.5f * a_vSize.z};
    AddStripes(block, {-vSide.x, vSide.y, -vSide.z}, {vSide.x, vSide.y, -vSide.z});
    const Model::Solid ground = block.m_aSolids.front();
    auto* pMover = rLevel.AddActor<CKHkShowMover>();
    pMover->m_pNode = a_rStage.AddMovable(std::move(block), *rLevel.m_pSceneRoot,
                                          {a_rPlace.m_vPoint - k_vUpwards * k_fSunk, a_rPlace.m_fHeading});
    AddMovingPlatform(rLevel, *pMover->m_pNode, ground);
    pMover->m_vWay = {0, a_vSize.y + k_fSunk, 0};
    pMover->m_fSeconds = 1.1f;
    return pMover;
}

void PlateGate::MoveLeaves(ScriptTrigger& a_rTrigger) const
{
    for (CKHkShowMover* pLeaf : m_apLeaves)
        a_rTrigger.Send(*pLeaf, k_MsgSwitchOn);
}

void PlateGate::Answer(CKExplosionFxData& a_rPress)
{
    for (u32 i = 0; i < m_aPressed.size(); ++i)
        m_aPressed[i].Send(a_rPress, CKExplosionFxData::k_MsgPlayAtObject, m_apPlates[i]);
}

PlateGate AddPlateGate(World& a_rWorld, Stage& a_rStage, const char* a_szName, const Place& a_rGate, f32 a_fWidth,
                       std::span<const Place> a_aPlates, f32 a_fSeconds)
{
    GateMaker maker(a_rWorld, a_rStage, a_szName);
    maker.AddLeaves(a_rStage.m_Land.Drop(a_rGate), a_fWidth);
    for (const Place& rPlate : a_aPlates)
        maker.AddPlate(a_rStage.m_Land.Drop(rPlate));
    return maker.AddScripts(a_fSeconds);
}

PlateGate AddPlateSteps(World& a_rWorld, Stage& a_rStage, const char* a_szName, std::span<const PlateStep> a_aSteps)
{
    GateMaker maker(a_rWorld, a_rStage, a_szName);
    for (const PlateStep& rStep : a_aSteps)
    {
        maker.AddPlate(rStep.m_Plate);
        maker.AddStep(rStep.m_Step, rStep.m_vSize);
    }
    return maker.AddScripts();
}
