// Bays of the court with a rope to pull, and bridges.

#include "authoring/Bridges.h"
#include "authoring/Ropes.h"
#include "authoring/Scripts.h"
#include "authoring/stage/Solids.h"
#include "engine/CKMessages.h"
#include "mechanisms/CKHkBar.h"
#include "mechanisms/CKHkBridgeBase.h"
#include "render/CSGRootNode.h"
#include "sample/figures/HeroFigures.h"
#include "sample/levels/grounds/Court.h"
#include "sample/props/Furniture.h"
#include "sample/props/Ledges.h"
#include "sample/props/Lever.h"
#include "sample/sound/Noises.h"
#include "showcase/CKHkShowMover.h"

namespace
{
constexpr f32 k_fGate = 2.2f, k_fGateHeight = 2.4f, k_fGateZ = -1.4f;

void Put(Workshop& a_rShop, const Place& a_rBay, const Model& a_rModel)
{
    Model placed;
    placed.Add(a_rModel, a_rBay);
    a_rShop.m_Stage.Put(placed);
}

// A palisade with a gap, and a nook behind it.
void PutPalisade(Workshop& a_rShop, const Place& a_rBay)
{
    Model fence;
    const auto addPales = [&](const CKVector3& a_vFrom, const CKVector3& a_vTo)
    {
        const u32 count = u32(std::ceil(DistanceVector3(a_vFrom, a_vTo) / 0.24f));
        for (u32 i = 0; i <= count; ++i)
            fence.AddBox(k_Timber, MixVector3(a_vFrom, a_vTo, f32(i) / f32(count)) - k_vUpwards * 0.2f,
                         {0.2f, k_fGateHeight + (i % 2 ? 0.2f : 0.32f), 0.16f});
    };
    for (const f32 side : {-1.0f, 1.0f})
    {
        const f32 inner = side * (0.5f * k_fGate + 0.1f), outer = side * 2.75f;
        addPales({inner, 0, k_fGateZ}, {outer, 0, k_fGateZ});
        addPales({outer, 0, k_fGateZ}, {outer, 0, -3.7f});
        fence.AddSolidBox({0.5f * (inner + outer), 0, k_fGateZ}, {std::abs(outer - inner) + 0.2f, k_fGateHeight, 0.2f});
        fence.AddSolidBox({outer, 0, -2.6f}, {0.2f, k_fGateHeight, 2.4f});
    }
    Put(a_rShop, a_rBay, fence);
}

// Goes up as long as somebody holds it.
CKHkShowMover& AddPortcullis(Workshop& a_rShop, const Place& a_rBay)
{
    Model gate, barrier, placed;
    for (f32 x = -0.5f * k_fGate + 0.2f; x < 0.5f * k_fGate; x += 0.3f)
        gate.AddBox(k_Iron, {x, 0.05f, 0}, {0.07f, k_fGateHeight - 0.1f, 0.07f});
    for (const f32 y : {0.5f, 1.2f, 1.9f})
        gate.AddBox(k_Timber, {0, y, 0}, {k_fGate, 0.14f, 0.12f});
    barrier.AddSolidBox({}, {k_fGate, k_fGateHeight, 0.3f});
    const Place place = a_rBay.At(0, k_fGateZ);
    placed.Add(barrier, place);
    auto& rGate = *a_rShop.m_rLevel.AddActor<CKHkShowMover>();
    rGate.m_pNode = a_rShop.m_Stage.AddMovable(gate, *a_rShop.m_rLevel.m_pSceneRoot, place);
    rGate.m_vWay = {0, 2.2f, 0};
    rGate.m_fSeconds = 1.2f;
    rGate.m_pBarrier = AddBarrier(a_rShop.m_rLevel, placed.m_aSolids.front());
    return rGate;
}
} // namespace

// Who hangs on the rope holds the gate up, and the other one walks through.
void AddRopeBay(Workshop& a_rShop, const Place& a_rBay)
{
    constexpr f32 k_fPost = 1.9f, k_fZ = 1.3f, k_fTop = k_fRopeAnchor + 0.1f;
    Model gallows;
    gallows.AddBeam(k_Timber, {-k_fPost - 0.4f, k_fTop, k_fZ}, {k_fPost + 0.4f, k_fTop, k_fZ}, 0.2f);
    for (const f32 side : {-1.0f, 1.0f})
    {
        gallows.AddBeam(k_Timber, {side * k_fPost, -0.3f, k_fZ}, {side * k_fPost, k_fTop, k_fZ}, 0.2f);
        gallows.AddBeam(k_Timber, {side * k_fPost, k_fTop - 0.8f, k_fZ}, {side * (k_fPost - 0.7f), k_fTop, k_fZ},
                        0.12f);
        gallows.AddSolidPost({side * k_fPost, 0, k_fZ}, 0.14f, k_fTop);
    }
    Put(a_rShop, a_rBay, gallows);
    PutPalisade(a_rShop, a_rBay);
    a_rShop.m_Stage.Put(MakeBench(), a_rBay.At(0, -3.2f));

    Model rope, bar;
    rope.AddBeam({Stuff::Thatch, Rgb(0xE8D8B0)}, {}, k_vUpwards, 0.06f);
    AddStripes(bar, {-0.45f, 0, 0}, {0.45f, 0, 0});
    bar.AddEgg({Stuff::Thatch, Rgb(0xE8D8B0)}, {}, {0.09f, 0.1f, 0.1f});
    CKSoundList* pSounds = a_rShop.m_Sounds.AddList(
        {MakeThud(0.3f, 160.0f, 0.6f), MakeCreak(), MakeThud(0.12f, 320.0f, 0.3f), MakeWhoosh(0.25f, 700.0f)}, 4.0f,
        40.0f);
    CKHkBar& rBar =
        AddRope(a_rShop.m_Stage, a_rBay.At(0, k_fZ),
                {.m_Rope = rope, .m_Bar = bar, .m_apHeroClips = AddRopeClips(a_rShop.m_rLevel), .m_pSounds = pSounds});
    CKHkShowMover& rGate = AddPortcullis(a_rShop, a_rBay);
    Scripts scripts(a_rShop.m_rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    scripts.AddTrigger(rDomain).When(rBar.m_aEvents[CKHkBar::k_PulledEvent]).Send(rGate, k_MsgSwitchOn);
    scripts.AddTrigger(rDomain)
        .When(rBar.m_aEvents[CKHkBar::k_LetGoEvent])
        .When(a_rShop.m_rLevel.m_pGameManager->m_RestartEvents)
        .Send(rGate, k_MsgSwitchOff);
}

// One with wings, and one with plates.
void AddBridgeBay(Workshop& a_rShop, const Place& a_rBay)
{
    constexpr f32 k_fTop = 1.2f, k_fLength = 1.4f, k_fHalfGap = 1.5f * k_fLength, k_fBank = 1.75f, k_fWidth = 1.9f;
    constexpr f32 k_fSunk = 0.02f, k_fThick = 0.14f, k_fSpine = 0.34f;
    for (const f32 side : {-1.0f, 1.0f})
        Put(a_rShop, a_rBay, MakeBlock({0, 0, side * (k_fHalfGap + 0.5f * k_fBank)}, {5.2f, k_fTop, k_fBank}));

    using Parts = BridgeDraft::Parts;
    for (const Parts eParts : {Parts::Wings, Parts::Plates})
    {
        const bool bWings = eParts == Parts::Wings;
        const f32 top = -k_fSunk - (bWings ? 0.0f : BridgeDraft::k_fPlateRise), middle = -0.5f * k_fLength;
        BridgeDraft draft = {.m_eParts = eParts, .m_fLength = k_fLength};
        const CKVector3 vSpine = {k_fSpine, k_fThick, k_fLength};
        draft.m_Segment.AddBox(k_Timber, {0, top - k_fThick, middle}, vSpine);
        draft.m_Segment.AddPlatform({0, top - k_fThick, middle}, vSpine);
        const f32 width = bWings ? 0.5f * (k_fWidth - k_fSpine) : k_fWidth;
        const CKVector3 vFoot = {bWings ? 0.5f * (k_fSpine + width) : 0.0f, top - (bWings ? k_fThick : 0.08f), middle};
        const CKVector3 vPart = {width, bWings ? k_fThick : 0.08f, k_fLength};
        draft.m_Part.AddBox(k_Planks, vFoot, vPart - CKVector3{0.02f, 0, 0.04f});
        draft.m_Part.AddPlatform(vFoot, vPart);
        draft.m_pSounds = a_rShop.m_Sounds.AddList(
            {MakeThud(0.16f, 240.0f, 0.5f), MakeWhoosh(0.5f, 500.0f), MakeThud(0.3f, 110.0f, 0.7f)}, 4.0f, 45.0f);

        const f32 x = bWings ? -1.35f : 1.35f;
        Place brink = a_rBay.At(x, k_fHalfGap, 180.0f);
        brink.m_vPoint.y += k_fTop;
        CKHkBridgeBase& rBridge = AddBridge(a_rShop.m_Stage, brink, draft);
        Place lever = a_rBay.At(std::copysign(2.35f, x), k_fHalfGap + 1.35f, -std::copysign(90.0f, x));
        lever.m_vPoint.y += k_fTop;
        Pull(a_rShop, AddLever(a_rShop, lever, {u"#$3# Bridge", u"#$3# Pont"}), rBridge, CKHkBridgeBase::k_MsgToggle);
        a_rShop.m_aWhenBuilt.push_back([&rLevel = a_rShop.m_rLevel, &rBridge, brink]
                                       { JoinBridge(rLevel, rBridge, brink, k_fWidth); });
    }
}
