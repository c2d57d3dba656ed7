// Basins with something that falls or swims in.

#include "authoring/Pictures.h"
#include "fx/effects/CKWaterSplashFx.h"
#include "render/CSGRootNode.h"
#include "render/TextureIo.h"
#include "sample/levels/grounds/EffectsGarden.h"
#include "sample/props/Water.h"
#include "showcase/CKHkShowEffect.h"
#include "showcase/CKHkShowSwimmer.h"

namespace
{
constexpr f32 k_fBasinRadius = 1.9f;
constexpr f32 k_fWaterLevel = 0.42f;
constexpr f32 k_fOnWater = k_fWaterLevel + 0.03f; // so that ripples are seen

void AddBasin(const Exhibit& a_rExhibit)
{
    constexpr u32 k_ui32Sides = 24;
    constexpr f32 r = k_fBasinRadius;
    Stage& rStage = a_rExhibit.m_rShop.m_Stage;
    Model basin;
    basin.AddTurned({Stuff::Stone, Rgb(0xCCC4B8)}, {},
                    {{r + 0.26f, 0.0f}, {r + 0.26f, 0.46f}, {r + 0.3f, 0.5f}, {r + 0.3f, 0.58f}, {r, 0.58f}, {r, 0.1f}},
                    k_ui32Sides);
    basin.AddTurned({Stuff::Plain, Rgb(0x3C7088)}, {}, {{r, 0.1f}, {0.0f, 0.1f}}, k_ui32Sides);
    basin.AddSolidPost({}, r + 0.28f, 0.58f);
    rStage.Put(basin, a_rExhibit.m_Place);

    SampleLevel& rLevel = a_rExhibit.m_rShop.m_rLevel;
    rLevel.AddTexture("water", PaintGrain({90, 190, 230, 255}, 0.7f));
    ShapeBuilder surface(FindTextureByName("water"));
    std::vector<CKVector3> avRim;
    std::vector<CKVector2> avUvs;
    for (u32 i = 0; i < k_ui32Sides; ++i)
    {
        const CKVector3 v = GetBearing(360.0f * f32(i) / f32(k_ui32Sides)) * r;
        avRim.push_back(v);
        avUvs.push_back({v.x / 1.6f, v.z / 1.6f});
    }
    surface.AddFace(avRim, avUvs);
    CNode* pWater = rLevel.m_Scenery.AddNode(*rLevel.m_pSceneRoot, a_rExhibit.m_Place.ToWorld({0, k_fWaterLevel, 0}));
    rLevel.m_Scenery.MakeWater(*rLevel.m_Scenery.AddGeometry(*pWater, surface));
}

Model MakeDuck()
{
    Model duck;
    const Finish yellow = {Stuff::Plain, Rgb(0xF8CC30)};
    duck.AddEgg(yellow, {0, 0.08f, 0}, {0.17f, 0.13f, 0.24f});
    duck.AddEgg(yellow, {0, 0.17f, -0.22f}, {0.07f, 0.05f, 0.1f});
    duck.AddEgg(yellow, {0, 0.28f, 0.14f}, {0.105f, 0.105f, 0.11f});
    duck.AddEgg({Stuff::Plain, Rgb(0xF07020)}, {0, 0.26f, 0.27f}, {0.055f, 0.025f, 0.06f});
    for (f32 side : {-1.0f, 1.0f})
        duck.AddEgg({Stuff::Plain, Rgb(0x202428)}, {0.07f * side, 0.31f, 0.22f}, {0.016f, 0.018f, 0.016f}, 5);
    return duck;
}
} // namespace

void ShowSplash(const Exhibit& a_rExhibit)
{
    SampleLevel& rLevel = a_rExhibit.m_rShop.m_rLevel;
    AddBasin(a_rExhibit);
    a_rExhibit.AddEffect(*AddSplash(rLevel), {0, k_fOnWater, 0}, 1.8f);
}

void ShowDuck(const Exhibit& a_rExhibit)
{
    SampleLevel& rLevel = a_rExhibit.m_rShop.m_rLevel;
    AddBasin(a_rExhibit);
    const Place middle = {a_rExhibit.m_Place.ToWorld({0, k_fOnWater, 0}), 0.0f};
    auto* pSwimmer = a_rExhibit.AddShow<CKHkShowSwimmer>();
    pSwimmer->m_pWake = AddWake(rLevel);
    pSwimmer->m_vMiddle = middle.m_vPoint;
    pSwimmer->m_fRadius = 0.62f * k_fBasinRadius;
    pSwimmer->m_pNode = a_rExhibit.m_rShop.m_Stage.AddMovable(MakeDuck(), *rLevel.m_pSceneRoot,
                                                              middle.At(0, pSwimmer->m_fRadius, 90.0f));
}
