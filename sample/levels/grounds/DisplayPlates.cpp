// A plate for each thing that the displays tell.

#include "engine/CKLocTextAccessor.h"
#include "sample/levels/grounds/Grounds.h"
#include "sample/props/Furniture.h"
#include "showcase/CKHkShowDisplay.h"

namespace
{
using Show = CKHkShowDisplay;

struct DisplayPlate
{
    Show::Deed m_eDeed;
    f32 m_fInterval; // seconds
    u32 m_ui32Ring;
};
constexpr DisplayPlate k_aPlates[] = {
    {Show::k_Hearts, 1.2f, 0xE04048},   {Show::k_Coins, 0.7f, 0xF0B838},    {Show::k_Clover, 4.0f, 0x58A858},
    {Show::k_Spending, 3.0f, 0xB87838}, {Show::k_Holding, 60.0f, 0xE88838}, {Show::k_Strength, 5.0f, 0xF8C860},
    {Show::k_Grip, 5.0f, 0x4888D0},     {Show::k_Hanging, 9.0f, 0x88C0E8},  {Show::k_LargerHeart, 5.0f, 0xF08090},
    {Show::k_Fight, 0.8f, 0x804070},    {Show::k_Stock, 1.0f, 0xE8C468},    {Show::k_Prompt, 60.0f, 0xF0E8D8},
};

// On both sides of the stage, from the way in; then there is room in front of its benches.
CKVector2 GetPlateOffset(u32 a_ui32Plate)
{
    constexpr u32 k_ui32AtSides = 12;
    constexpr f32 k_fSpacing = 2.6f;
    const u32 inFront = a_ui32Plate - k_ui32AtSides;
    if (a_ui32Plate < k_ui32AtSides)
        return {a_ui32Plate % 2 == 0 ? 5.2f : -5.2f, 7.0f - k_fSpacing * f32(a_ui32Plate / 2)};
    return {k_fSpacing * (f32(inFront % 3) - 1.0f), 7.0f - k_fSpacing * f32(inFront / 3)};
}
} // namespace

void AddDisplayPlates(Workshop& a_rShop, const Place& a_rMiddle)
{
    auto* pPrompt = a_rShop.m_rLevel.New<CKLocTextAccessor>();
    pPrompt->m_apTexts = {a_rShop.m_rWorld.AddText({u"#$4# Open for %PRICE%", u"#$4# Ouvrir pour %PRICE%"})}; // grab
    for (u32 i = 0; i < std::size(k_aPlates); ++i)
    {
        const CKVector2 vOffset = GetPlateOffset(i);
        const Place plate =
            a_rShop.m_Stage.Put(MakePlate(Rgb(k_aPlates[i].m_ui32Ring)), a_rMiddle.At(vOffset.x, vOffset.y));
        auto* pShow = a_rShop.m_rLevel.AddActor<Show>();
        pShow->m_Plate = {plate.m_vPoint, k_fPlateRadius};
        pShow->m_fInterval = k_aPlates[i].m_fInterval;
        pShow->m_eDeed = k_aPlates[i].m_eDeed;
        pShow->m_pPrompt = pPrompt;
    }
}
