// Corner G of the practice green: a basket that Orla pulls up the slope, one that drives itself, and the balance lift.

#include "levelobjects/CKHkTelepherTowed.h"
#include "sample/levels/grounds/Grounds.h"
#include "sample/props/BalanceLift.h"
#include "sample/props/CableCar.h"

void AddSlope(Workshop& a_rShop, const Place& a_rMiddle)
{
    constexpr f32 k_fAlone = -4.0f, k_fStation = 5.0f, k_fTop = -6.6f, k_fLanding = -8.6f, k_fGrip = 1.8f;
    constexpr f32 k_fAboveTop = 3.9f;
    const Land& rLand = a_rShop.m_Stage.m_Land;
    const auto at = [&](f32 a_fX, f32 a_fZ) { return rLand.Drop(a_rMiddle.At(a_fX, a_fZ, 180.0f)); };
    CKBox corner;
    for (const f32 side : {-1.0f, 1.0f})
    {
        const CKVector3 vEdge = at(side * 12.0f, side * 9.5f).m_vPoint;
        GrowBoxByPoints(corner, &vEdge, 1);
    }
    corner.minimum.y -= 2.0f;
    corner.maximum.y += 12.0f;
    const auto getRoute = [&](f32 a_fX)
    {
        return BasketRoute{.m_Station = at(a_fX, k_fStation),
                           .m_vEnd = at(a_fX, k_fTop).m_vPoint + k_vUpwards * k_fAboveTop,
                           .m_vLanding = at(0.75f * a_fX, k_fLanding).m_vPoint};
    };
    BasketRoute towed = getRoute(0);
    towed.m_fViewSide = -1.0f; // the mast stands on the other one, and hides neither him nor the rope
    AddTowedBasket(a_rShop, towed, at(1.4f, k_fGrip).m_vPoint, corner);
    AddBasket(a_rShop, getRoute(k_fAlone));
    AddBalanceLift(a_rShop, at(9.8f, 7.2f), at(5.2f, 7.2f)); // nobody gets between it and the hedges
}
