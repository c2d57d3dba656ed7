// Bays of the court with a rope to pull, and bridges.

#include "authoring/Scripts.h"
#include "mechanisms/CKHkBridgeBase.h"
#include "sample/levels/grounds/Court.h"
#include "sample/props/Footbridge.h"
#include "sample/props/Furniture.h"
#include "sample/props/Ledges.h"
#include "sample/props/Lever.h"
#include "sample/props/RopeGate.h"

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
} // namespace

// Who hangs on the rope holds the gate up, and the other one walks through.
void AddRopeBay(Workshop& a_rShop, const Place& a_rBay)
{
    PutPalisade(a_rShop, a_rBay);
    a_rShop.m_Stage.Put(MakeBench(), a_rBay.At(0, -3.2f));
    HoldUp(a_rShop, Scripts(a_rShop.m_rLevel).AddDomain(), AddPullRope(a_rShop, a_rBay.At(0, 1.3f)),
           AddPortcullis(a_rShop, a_rBay.At(0, k_fGateZ), {k_fGate, k_fGateHeight}));
}

// One with wings, and one with plates.
void AddBridgeBay(Workshop& a_rShop, const Place& a_rBay)
{
    constexpr f32 k_fWide = 2.5f; // friends need two cells beside each other
    constexpr Footbridge k_Bridge;
    constexpr f32 k_fTop = 1.2f, k_fBank = 1.75f;
    constexpr f32 k_fHalfGap = 0.5f * k_Bridge.m_fSegment * f32(k_Bridge.m_ui32Segments);
    for (const f32 side : {-1.0f, 1.0f})
        Put(a_rShop, a_rBay, MakeBlock({0, 0, side * (k_fHalfGap + 0.5f * k_fBank)}, {5.2f, k_fTop, k_fBank}));
    for (const BridgeDraft::Parts eParts : {BridgeDraft::Parts::Wings, BridgeDraft::Parts::Plates})
    {
        const f32 x = eParts == BridgeDraft::Parts::Wings ? -1.35f : 1.35f;
        Place brink = a_rBay.At(x, k_fHalfGap, 180.0f);
        brink.m_vPoint.y += k_fTop;
        CKHkBridgeBase& rBridge = AddFootbridge(a_rShop, brink, {.m_eParts = eParts, .m_fWidth = k_fWide});
        Place lever = a_rBay.At(std::copysign(2.35f, x), k_fHalfGap + 1.35f, -std::copysign(90.0f, x));
        lever.m_vPoint.y += k_fTop;
        Pull(a_rShop, AddLever(a_rShop, lever, {u"#$3# Bridge", u"#$3# Pont"}), rBridge, CKHkBridgeBase::k_MsgToggle);
    }
}
