// The second fight: they guard the barrels before the shed, and one throws turnips from behind the others.

#include "sample/levels/hill/HillFights.h"
#include "sample/levels/hill/HillLand.h"

void AddStoreFight(HillFights& a_rFights)
{
    constexpr f32 k_fAlong = 148.5f, k_fNet = 157.0f, k_fWidth = 6.0f;
    const Land& rLand = a_rFights.m_Chaff.m_rShop.m_Stage.m_Land;
    const Place middle = rLand.Drop(GetHillWay(k_fAlong));
    FightPlan aWaves[] = {
        {.m_Place = middle,
         .m_fRadius = 7.5f,
         .m_aWho = {{.m_pPool = &a_rFights.m_rRakes, .m_i16Count = 7, .m_ui8AtOnce = 3},
                    {.m_pPool = &a_rFights.m_rBarrels, .m_i16Count = 3, .m_ui8AtOnce = 1},
                    {.m_pPool = &a_rFights.m_rThrowers, .m_i16Count = 2, .m_ui8AtOnce = 1, .m_fDistance = 6.5f}},
         .m_eWhen = FightPlan::When::Camped,
         .m_eKind = CKQ4FightZoneCpnt::k_CountZone},
    };
    for (const CKVector3& v : {CKVector3{30.5f, 0, 32.8f}, {41.5f, 0, 30.5f}, {33.0f, 0, 29.6f}, {35.5f, 0, 42.0f}})
        aWaves[0].m_aEntrances.push_back(rLand.Drop(Place{v}.Facing(middle.m_vPoint)));
    const Place net = a_rFights.AddGateway(k_fNet, k_fWidth);
    a_rFights.AddFight({.m_szTask = "castle hill store",
                        .m_Around = {{44.0f, 22.0f, 44.0f}, {21.0f, 4.0f, 21.0f}},
                        .m_Net = net,
                        .m_vNet = {k_fWidth, 4.2f}},
                       aWaves);
}
