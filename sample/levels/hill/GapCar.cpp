// A basket on a cable, up to the rock from which planks lead across the gap. Orla pulls it up the ramp, and waits.

#include "levelobjects/CKHkTelepherTowed.h"
#include "sample/levels/hill/Hill.h"
#include "sample/props/CableCar.h"

void AddGapCar(Workshop& a_rShop)
{
    constexpr f32 k_fStation = 22.5f, k_fTop = 3.6f, k_fLanding = 0.1f, k_fGrip = 18.4f, k_fGripZ = 40.2f;
    constexpr f32 k_fOverRock = 0.3f, k_fHeading = -90.0f;
    const Land& rLand = a_rShop.m_Stage.m_Land;
    const CKBox ramp = {{Hill::k_fInner + 2.0f, Hill::k_fPlanks + 8.0f, Hill::k_fOuter},
                        {Hill::k_fGapFrom - 1.0f, Hill::k_fStore - 2.0f, Hill::k_fInner}};
    AddTowedBasket(a_rShop,
                   {.m_Station = rLand.Drop(Place{{k_fStation, 0, Hill::k_fPlanksZ}, k_fHeading}),
                    .m_vEnd = {k_fTop, Hill::k_fPlanks + CableRoute::k_fFloor + k_fOverRock, Hill::k_fPlanksZ},
                    .m_vLanding = {k_fLanding, Hill::k_fPlanks, Hill::k_fPlanksZ},
                    .m_fViewSide = -1.0f,
                    .m_fToMast = 2.2f}, // whoever pulls gets as far as the rock, and farther than the basket
                   rLand.Drop(CKVector3{k_fGrip, 0, k_fGripZ}), ramp);
}
