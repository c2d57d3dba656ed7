#include "sample/props/PlateGate.h"

#include "engine/CKMessages.h"
#include "fx/effects/CKExplosionFx.h"
#include "game/progress/CKQ4GameModule.h"
#include "mechanisms/CKHkDoor.h"
#include "mechanisms/CKHkPlatform.h"
#include "mechanisms/CKHkPressionStone.h"
#include "mechanisms/CKHkPressionStoneGroup.h"
#include "showcase/CKHkShowMover.h"

namespace
{
constexpr f32 k_fPlateSize = 2.0f, k_fPlateRise = 0.1f;
constexpr f32 k_fLeafHeight = 3.4f;
constexpr u32 k_ui32Enabled = 1; // a kind of change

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

// It reaches from the middle of the gate to its left post, with a striped bar on the side from which it is opened.
Model MakeLeaf(f32 a_fWidth)
{
    Model leaf;
    const f32 plank = a_fWidth / 5.0f;
    for (u32 i = 0; i < 5; ++i)
        leaf.AddBox(k_Timber, {-(f32(i) + 0.5f) * plank, 0.05f, 0},
                    {plank - 0.03f, k_fLeafHeight + (i % 2 == 0 ? 0.0f : 0.12f), 0.12f});
    for (f32 height : {0.5f, 2.7f})
        leaf.AddBox(k_Iron, {-0.5f * a_fWidth, height, 0}, {a_fWidth, 0.16f, 0.18f});
    for (u32 i = 0; i < 6; ++i)
        leaf.AddBox({Stuff::Wood, i % 2 == 0 ? k_Red : k_Linen.m_Tint}, {-(f32(i) + 0.5f) * a_fWidth / 6.0f, 1.5f, 0},
                    {a_fWidth / 6.0f, 0.26f, 0.22f});
    return leaf;
}

constexpr f32 k_fFoot = 0.55f, k_fFootFromAfar = 0.9f; // beyond its rim

CKHkPressionStone& AddStripedPlate(Stage& a_rStage, const Place& a_rPlace, f32 a_fFoot = k_fFoot)
{
    return AddPlate(a_rStage, a_rPlace, MakePlate(), k_fPlateRise, k_fPlateSize, a_fFoot);
}

class GateMaker
{
public:
    GateMaker(World& a_rWorld, Stage& a_rStage, const char* a_szName)
        : m_rStage(a_rStage), m_rTask(*a_rWorld.AddTask(a_rStage.m_rLevel, a_szName))
    {
    }

    void AddGate(const Gateway& a_rGateway);
    void AddPlate(const Place& a_rPlace, f32 a_fFoot = k_fFoot);
    void AddStep(const Place& a_rPlace, const CKVector3& a_vSize); // of the last plate
    PlateGate AddScripts(f32 a_fSeconds = 0.0f);                   // without them, what is down stays down

private:
    // Once the task is done, it is found as it is by then.
    void AddChange(CKBaseObject& a_rObject) { m_rTask.m_aChanges.push_back({&a_rObject, k_ui32Enabled, 0, 1}); }

    Stage& m_rStage;
    SampleLevel& m_rLevel = m_rStage.m_rLevel;
    Scripts m_Scripts{m_rLevel};
    CKQ4GameModule& m_rTask;
    CKHkDoor* m_pDoor = nullptr;
    std::vector<CKHkPressionStone*> m_apPlates;
    std::vector<CKHkShowMover*> m_apFlags; // by plate
    std::vector<CKHkPlatform*> m_apSteps;
};

void GateMaker::AddGate(const Gateway& a_rGateway)
{
    const f32 opening = a_rGateway.m_fOpening, rest = 0.5f * a_rGateway.m_fWidth - opening;
    const Place place = m_rStage.m_Land.Drop(a_rGateway.m_Place);
    DoorDraft draft;
    draft.m_Left = MakeLeaf(0.5f * a_rGateway.m_fWidth - 0.04f);
    draft.m_Right.Add(draft.m_Left, Place{{}, 180.0f});
    draft.m_fWidth = 2.0f * opening;
    draft.m_fHeight = k_fLeafHeight;
    draft.m_fOpening = opening;
    draft.m_fRoomAside = a_rGateway.m_fRoomAside;
    m_pDoor = &AddDoor(m_rStage, place, std::move(draft));
    AddChange(*m_pDoor);
    if (rest > 0.1f) // of the leaves, which is always seen
        for (const f32 side : {-1.0f, 1.0f})
        {
            constexpr f32 k_fRoomForFeet = 0.7f;
            Model pier;
            pier.AddSolidBox({side * (opening + 0.5f * rest), 0, 0}, {rest, k_fLeafHeight, k_fRoomForFeet});
            m_rStage.Put(pier, place);
        }
}

void GateMaker::AddPlate(const Place& a_rPlace, f32 a_fFoot)
{
    CKHkPressionStone& rPlate = AddStripedPlate(m_rStage, a_rPlace, a_fFoot);
    m_apPlates.push_back(&rPlate);
    AddChange(rPlate);

    constexpr f32 k_fAside = 0.5f * k_fPlateSize + 0.1f;
    auto& rFlag = *m_apFlags.emplace_back(m_rLevel.AddActor<CKHkShowMover>());
    rFlag.m_pNode =
        m_rStage.AddMovable(MakeFlag(), m_rStage.GetRoot(a_rPlace.ToWorld({0, k_fLeafHeight, 0})),
                            {a_rPlace.ToWorld({k_fAside, -k_fFlagHeight - 0.1f, k_fAside}), a_rPlace.m_fHeading});
    rFlag.m_vWay = {0, k_fFlagHeight + 0.1f, 0};
    rFlag.m_fSeconds = 0.12f;
    AddChange(rFlag);
}

void GateMaker::AddStep(const Place& a_rPlace, const CKVector3& a_vSize)
{
    constexpr BlockStuff k_Stone = {{Stuff::Rock, Rgb(0xD8CCB8)}, {Stuff::Rock, Rgb(0xF0E4CC)}};
    AddChange(*m_apSteps.emplace_back(&AddRisingBlock(m_rStage, a_rPlace, a_vSize, k_Stone)));
}

PlateGate GateMaker::AddScripts(f32 a_fSeconds)
{
    CKTriggerDomain& rDomain = m_Scripts.AddDomain(*m_rLevel.m_pGameStructure, m_rTask);
    CKTimeCounter& rTime = m_Scripts.AddTimer(a_fSeconds);
    auto& rGroup = *m_rLevel.AddMeca<CKHkPressionStoneGroup>();
    rGroup.m_pNode = m_apPlates.front()->m_pNode; // they are in one sector
    rGroup.m_apStones = m_apPlates;
    rGroup.m_ui8Options = CKHkPressionStoneGroup::k_DoneWhenOn;
    AddChange(rGroup);

    std::vector<ScriptTrigger> aPressed;
    for (u32 i = 0; i < m_apPlates.size(); ++i)
    {
        m_apFlags[i]->m_pClock = &rTime;
        ScriptTrigger& rPressed = aPressed.emplace_back(m_Scripts.AddTrigger(rDomain));
        rPressed.When(m_apPlates[i]->m_PressedEvents).Send(*m_apFlags[i], k_MsgSwitchOn);
        if (a_fSeconds > 0.0f)
            rPressed.Send(rTime, CKCounterBase::k_MsgRun);
        if (i < m_apSteps.size())
            rPressed.Send(*m_apSteps[i], CKHkPlatform::k_MsgToEnd);
    }

    ScriptTrigger open = m_Scripts.AddTrigger(rDomain);
    open.When(rGroup.m_CompleteEvents)
        .Send(rTime, CKCounterBase::k_MsgStopReset)
        .Send(m_rTask, CKGameModule::k_SetDone, true);

    // A restart has lifted the plates already.
    ScriptTrigger again = m_Scripts.AddTrigger(rDomain);
    again.When(rTime.m_EndEvents)
        .When(m_rLevel.m_pGameManager->m_RestartEvents)
        .Send(rTime, CKCounterBase::k_MsgStopReset);
    for (u32 i = 0; i < m_apPlates.size(); ++i)
        again.Send(*m_apPlates[i], CKHkPressionStone::k_MsgRelease).Send(*m_apFlags[i], k_MsgSwitchOff);

    ScriptTrigger tooLate = m_Scripts.AddTrigger(rDomain);
    tooLate.When(rTime.m_EndEvents);
    return {open, tooLate, m_apPlates, aPressed, m_pDoor, m_apSteps, &m_rTask};
}
} // namespace

void PlateGate::Answer(CKExplosionFxData& a_rPress)
{
    for (u32 i = 0; i < m_aPressed.size(); ++i)
        m_aPressed[i].Send(a_rPress, CKExplosionFxData::k_MsgPlayAtObject, m_apPlates[i]);
}

LastingPlate AddLastingPlate(World& a_rWorld, Stage& a_rStage, const char* a_szName, const Place& a_rPlace)
{
    SampleLevel& rLevel = a_rStage.m_rLevel;
    CKHkPressionStone& rPlate = AddStripedPlate(a_rStage, a_rPlace);
    CKQ4GameModule& rTask = *a_rWorld.AddTask(rLevel, a_szName);
    rTask.m_aChanges = {{&rPlate, k_ui32Enabled, 0, 1}};
    Scripts scripts(rLevel);
    ScriptTrigger pressed = scripts.AddTrigger(scripts.AddDomain(*rLevel.m_pGameStructure, rTask));
    pressed.When(rPlate.m_PressedEvents).Send(rTask, CKGameModule::k_SetDone, true);
    return {pressed, rPlate, rTask};
}

PlateGate AddPlateGate(World& a_rWorld, Stage& a_rStage, const char* a_szName, const Gateway& a_rGateway,
                       std::span<const Place> a_aPlates, f32 a_fSeconds)
{
    GateMaker maker(a_rWorld, a_rStage, a_szName);
    maker.AddGate(a_rGateway);
    for (const Place& rPlate : a_aPlates)
        maker.AddPlate(a_rStage.m_Land.Drop(rPlate));
    return maker.AddScripts(a_fSeconds);
}

PlateGate AddPlateSteps(World& a_rWorld, Stage& a_rStage, const char* a_szName, std::span<const PlateStep> a_aSteps)
{
    GateMaker maker(a_rWorld, a_rStage, a_szName);
    for (const PlateStep& rStep : a_aSteps)
    {
        maker.AddPlate(rStep.m_Plate, k_fFootFromAfar); // whoever plays sees all steps at once
        maker.AddStep(rStep.m_Step, rStep.m_vSize);
    }
    return maker.AddScripts();
}

CKHkPlatform& AddRisingBlock(Stage& a_rStage, const Place& a_rPlace, const CKVector3& a_vSize,
                             const BlockStuff& a_rStuff)
{
    constexpr f32 k_fSunk = 0.06f;
    Model block = MakeBlock(k_vUpwards * -a_vSize.y, a_vSize, 0, a_rStuff);
    const CKVector3 vSide = {0.5f * a_vSize.x, -0.3f, 0.5f * a_vSize.z};
    AddStripes(block, {-vSide.x, vSide.y, -vSide.z}, {vSide.x, vSide.y, -vSide.z});
    CKHkPlatform& rBlock = AddPlatform(a_rStage, {a_rPlace.m_vPoint - k_vUpwards * k_fSunk, a_rPlace.m_fHeading},
                                       std::move(block), k_vUpwards * (a_vSize.y + k_fSunk));
    rBlock.m_fAccelDistance = rBlock.m_fBrakeDistance = 0.25f;
    return rBlock;
}
