// Corner E, where one comes in: bales of hay to push about. They are dropped from a terrace, stacked to a stair, and
// help up to where no jump leads. A hungry pumpkin sits on the lawn behind, and a wagon is stuck in a cut. A lever
// brings all of them home.

#include "render/CNode.h"
#include "sample/levels/grounds/Grounds.h"
#include "sample/props/HayBales.h"
#include "sample/props/Ledges.h"
#include "sample/props/Lever.h"

namespace
{
constexpr f32 k_fCut = -2.5f;

// Between two stacks of boards, open at both ends.
void PutCut(Stage& a_rStage, const Place& a_rMiddle)
{
    constexpr f32 k_fLong = 4.0f, k_fThick = 0.6f, k_fHigh = 2.2f;
    Model stacks;
    for (const f32 side : {-1.0f, 1.0f})
        stacks.Add(MakeBlock({3.0f, 0, k_fCut + side * 0.5f * (HayBales::k_fWagonLane + k_fThick)},
                             {k_fLong, k_fHigh, k_fThick}, 0, k_Boards),
                   a_rMiddle);
    a_rStage.Put(std::move(stacks));
}
} // namespace

void AddBaleField(Workshop& a_rShop, const Place& a_rMiddle)
{
    constexpr f32 k_fTerrace = 1.0f, k_fTower = 5.4f, k_fShed = 3.2f, k_fKerb = 0.4f, k_fStep = 1.0f;
    Stage& rStage = a_rShop.m_Stage;
    const Place middle = rStage.m_Land.Drop(a_rMiddle);
    const auto put = [&](const Model& a_rModel) { rStage.Put(a_rModel, middle); };
    put(MakeBlock({4.5f, 0, 4.0f}, {5.0f, k_fTerrace, 4.0f}));
    put(MakeLedge({-5.5f, 0, 4.5f}, {3.0f, k_fTower, 3.0f}));
    put(MakeLedge({-5.5f, 0, -1.5f}, {3.0f, k_fShed, 3.0f}));
    put(MakeBlock({-3.0f, 0, 14.5f}, {2.0f, k_fKerb, 1.0f}));
    put(MakeBlock({-5.5f, 0, 7.0f}, {3.0f, k_fStep, 2.0f})); // the tall bale goes up there, and then the tower is low

    HayBales bales(a_rShop);
    for (const CKVector2& v : {CKVector2{0.5f, 11.5f}, {-2.5f, 9.5f}, {2.5f, 14.5f}})
        bales.Add(middle.At(v.x, v.y));
    for (const CKVector2& v : {CKVector2{3.5f, 2.5f}, {3.5f, 4.5f}})
        bales.Add({middle.ToWorld({v.x, k_fTerrace, v.y}), middle.m_fHeading});
    bales.AddTall(middle.At(-5.5f, 11.5f));
    bales.AddRunaway(middle.At(5.5f, 10.5f));
    bales.AddPumpkin(middle.At(-5.5f, -11.5f, 90.0f));
    PutCut(rStage, middle);
    bales.AddWagon(middle.At(3.0f, k_fCut, -90.0f), true);
    bales.BringHome(AddLever(a_rShop, rStage.m_Land.Drop(middle.At(6.2f, 14.0f, -90.0f)),
                             {u"#$3# Fetch the bales", u"#$3# Ranger les bottes"}));

    constexpr f32 k_fSide = 7.0f, k_fNear = -5.0f, k_fFar = 16.0f;
    a_rShop.m_aWhenBuilt.push_back(
        [&rStage, middle] {
            AddPushField(rStage,
                         MakeBoxBetween(middle.At(-k_fSide, k_fNear).m_vPoint, middle.At(k_fSide, k_fFar).m_vPoint));
        });
}
