// Where the road and its turnings lead, told to the view.

#include "authoring/Cameras.h"
#include "authoring/Curves.h"
#include "render/CKSpline4.h"
#include "sample/levels/valleys/Valleys.h"

void AddWays(Workshop& a_rShop)
{
    CKSpline4 road;
    MakeCurve(road, GetRoad().m_avControlPoints, 1024);
    AddCameraWay(a_rShop.m_rLevel, road, 3.0f, true);

    const Place mill = GetMill(), yard = GetMillYard(), gully = Gully::GetPlace(), tower = GetBellTower();
    const CKVector3 vTurning = GetRoad().At(GetRoad().FindAlong(k_Fields, 8)).m_vPoint;
    const std::vector<CKVector3> aavTurnings[] = {
        {vTurning, mill.At(0, 9).m_vPoint, mill.At(0, 3).m_vPoint},
        {vTurning, mill.At(-0.6f, 14).m_vPoint, yard.At(-0.5f * k_fMillYardSize, 0).m_vPoint, yard.m_vPoint},
        {gully.m_vPoint, gully.At(0, Gully::k_fHollow).m_vPoint, gully.At(0, Gully::k_fEnd).m_vPoint},
        {GetSquare().At(0, -5.5f).m_vPoint, tower.At(0, 2).m_vPoint}};
    for (const std::vector<CKVector3>& ravTurning : aavTurnings)
    {
        CKSpline4 turning;
        MakeCurveThrough(turning, ravTurning);
        AddCameraWay(a_rShop.m_rLevel, turning, 2.0f);
    }
}
