// A brook seeps across the toll road, and moss grows on it. Clean stones lead through between the cushions.

#include "sample/levels/hill/Hill.h"
#include "sample/props/Fragile.h"
#include "sample/props/Rocks.h"

namespace
{
constexpr f32 k_fAlong = 28.0f;

// A few centimetres high, so that nobody stumbles.
void PutStones(Stage& a_rStage, Dice& a_rDice)
{
    constexpr Finish k_Clean = {Stuff::Stone, Rgb(0xE8DCC8)};
    constexpr CKVector2 k_avStones[] = {{0.1f, -4.6f}, {-0.3f, -3.1f}, {0.3f, -1.7f}, {1.2f, -0.4f},
                                        {1.9f, 1.0f},  {1.5f, 2.5f},   {0.7f, 3.9f}};
    for (const CKVector2& v : k_avStones)
    {
        Model stone;
        stone.AddTurned(k_Clean, {}, {{0.62f, -0.2f}, {0.6f, 0.03f}, {0.5f, 0.06f}, {0, 0.07f}}, 9);
        a_rStage.Put(stone, GetHillWay(k_fAlong + v.y).At(v.x, 0, a_rDice.Spread(180.0f)), a_rDice.Roll(0.85f, 1.1f));
    }
}
} // namespace

void AddCulvert(Workshop& a_rShop)
{
    // Aside and along. No cushion throws anybody onto the next one.
    constexpr CKVector2 k_avMoss[] = {{-5.2f, -2.6f}, {-1.9f, -2.4f}, {2.1f, -2.9f}, {5.3f, -2.2f},
                                      {-3.6f, 1.9f},  {-0.6f, 2.1f},  {3.7f, 2.4f},  {6.1f, 1.8f}};
    constexpr f32 k_fWide = 13.5f, k_fLong = 8.0f;
    Dice dice(121);
    Stage& rStage = a_rShop.m_Stage;
    const Place middle = GetHillWay(k_fAlong);
    rStage.m_Ground.AddPatch(
        {.m_Place = middle, .m_vSize = {k_fWide, k_fLong}, .m_Tint = Rgb(0x8CA05C), .m_fRounding = 2.0f});
    PutStones(rStage, dice);
    for (const CKVector2& v : k_avMoss)
        AddMossCushion(a_rShop, GetHillWay(k_fAlong + v.y).At(v.x, 0, dice.Spread(180.0f)), dice);
    a_rShop.m_Sounds.AddSplashing(rStage.m_Land.Drop(middle.At(-6.5f, 0)).m_vPoint);
}
