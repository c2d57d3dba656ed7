#include "sample/levels/grounds/Court.h"

namespace
{
using AddBay = void (*)(Workshop& a_rShop, const Place& a_rBay);

// From the way in, the row on the left first. Still a lawn without one. Light takes a bay to either side as well, and
// one behind it to look on from.
constexpr AddBay k_aapBays[2][6] = {
    {AddRopeBay, AddBridgeBay, AddWallBay, AddPlankBay, AddLedgeBay, AddMossBay},
    {nullptr, nullptr, AddLightBays, nullptr, nullptr, AddSawBay},
};
} // namespace

void AddCourt(Workshop& a_rShop, const Place& a_rMiddle)
{
    constexpr f32 k_fPitch = 5.9f, k_fAside = 4.5f;
    for (u32 row = 0; row < 2; ++row)
        for (u32 i = 0; i < 6; ++i)
            if (const AddBay pAdd = k_aapBays[row][i])
            {
                const f32 side = row == 0 ? 1.0f : -1.0f;
                pAdd(a_rShop, a_rShop.m_Stage.m_Land.Drop(
                                  a_rMiddle.At(side * k_fAside, (2.5f - f32(i)) * k_fPitch, side * -90.0f)));
            }
}
