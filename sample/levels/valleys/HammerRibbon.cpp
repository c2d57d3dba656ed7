// The hammer's ribbon: on a stage by the lake, where everybody can see it.

#include "sample/levels/valleys/Story.h"
#include "sample/levels/valleys/Valleys.h"
#include "sample/props/Furniture.h"
#include "sample/props/Hammer.h"
#include "sample/props/Ledges.h"

namespace
{
constexpr CKVector3 k_vStage = {4.4f, 0.5f, 3.2f};

// Boards with a step before them, between two posts with a curtain each.
Model MakeStage()
{
    constexpr f32 k_fHeight = 3.4f, k_fBack = -0.5f * k_vStage.z + 0.15f;
    constexpr Finish k_Curtain = {Stuff::Plain, Rgb(0xB43C4C)};
    Model stage = MakeBlock({}, k_vStage, 0, k_Boards);
    stage.Add(MakeBlock({0, 0, 0.5f * k_vStage.z + 0.35f}, {2.0f, 0.25f, 0.7f}, 0, k_Boards), Place());
    const f32 side = 0.5f * k_vStage.x - 0.15f;
    for (const f32 x : {-side, side})
    {
        stage.AddBeam(k_Timber, {x, 0, k_fBack}, {x, k_fHeight, k_fBack}, 0.16f);
        stage.AddTurned(k_Gold, {x, k_fHeight, k_fBack}, {{0.06f, 0}, {0.14f, 0.1f}, {0, 0.26f}}, 8);
        const f32 inner = x * 0.5f;
        const f32 left = std::min(x, inner), right = std::max(x, inner);
        const f32 waist = std::lerp(x, inner, 0.45f);
        const f32 lowLeft = std::min(x, waist), lowRight = std::max(x, waist);
        stage.AddCloth(k_Curtain, {CKVector3{left, k_fHeight - 0.1f, k_fBack},
                                   {lowLeft, 1.5f, k_fBack + 0.05f},
                                   {lowRight, 1.5f, k_fBack + 0.05f},
                                   {right, k_fHeight - 0.1f, k_fBack}});
        stage.AddCloth(k_Curtain, {CKVector3{lowLeft, 1.5f, k_fBack + 0.05f},
                                   {left, 0.55f, k_fBack},
                                   {right, 0.55f, k_fBack},
                                   {lowRight, 1.5f, k_fBack + 0.05f}});
    }
    stage.AddBeam(k_Timber, {-side - 0.2f, k_fHeight, k_fBack}, {side + 0.2f, k_fHeight, k_fBack}, 0.14f);
    stage.Add(MakeBunting({-side, k_fHeight - 0.15f, k_fBack + 0.1f}, {side, k_fHeight - 0.15f, k_fBack + 0.1f}),
              Place());
    return stage;
}
} // namespace

void AddHammerRibbon(Workshop& a_rShop)
{
    const Road& rRoad = GetRoad();
    const Place stage = a_rShop.m_Stage.Put(MakeStage(), rRoad.Beside(rRoad.FindAlong(k_Lakeside, 18.2f), 5.7f));
    a_rShop.m_Stage.m_Ground.AddPatch({stage.At(0, 2.0f), {6.0f, 6.0f}, Rgb(0xD0B884), 2.0f});
    AddPiece(a_rShop, k_HammerRibbon, MakeHammerRibbon(), {u"The hammer's ribbon", u"Le ruban du marteau"},
             stage.ToWorld({0, k_vStage.y + 1.1f, 0}));
}
