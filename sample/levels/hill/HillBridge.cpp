// A plain bridge over the gap in the terrace behind the hill.

#include "authoring/Bridges.h"
#include "sample/levels/hill/Hill.h"
#include "sample/props/Palette.h"

void AddHillBridge(Workshop& a_rShop)
{
    constexpr f32 k_fOntoBank = 0.9f, k_fWidth = 3.4f, k_fThickness = 0.25f, k_fAbove = 0.03f, k_fPlank = 0.46f;
    constexpr f32 k_fLength = Hill::k_fGapFrom - Hill::k_fGapTo + 2.0f * k_fOntoBank;
    const Place brink = {{Hill::k_fGapFrom + k_fOntoBank, Hill::k_fChapel + k_fAbove, Hill::k_fWay}, -90.0f};
    Model bridge;
    Dice dice(103);
    bridge.AddPlatform({0, -k_fThickness, 0.5f * k_fLength}, {k_fWidth, k_fThickness, k_fLength});
    for (f32 along = 0.5f * k_fPlank; along < k_fLength; along += k_fPlank)
        bridge.AddBox({Stuff::Wood, k_Planks.m_Tint * dice.Roll(0.86f, 1.08f)}, {dice.Spread(0.05f), -0.1f, along},
                      {k_fWidth, 0.1f, k_fPlank - 0.04f});
    for (const f32 x : {-0.38f * k_fWidth, 0.38f * k_fWidth})
    {
        bridge.AddBeam(k_Timber, {x, -0.26f, 0}, {x, -0.26f, k_fLength}, 0.3f);
        for (const f32 along : {0.33f * k_fLength, 0.67f * k_fLength})
            bridge.AddBeam(k_Timber, {x, -Hill::k_fGapDepth - 0.3f, along}, {x, -0.3f, along}, 0.28f);
    }
    Model placed;
    placed.Add(bridge, brink);
    a_rShop.m_Stage.Put(std::move(placed));
    a_rShop.m_aWhenBuilt.push_back(
        [&rLevel = a_rShop.m_rLevel, brink] {
            JoinDeck(rLevel, brink, {k_fWidth, k_fLength});
        });
}
