#include "hero/CKHeroFormation.h"

#include <algorithm>

void CKHeroFormation::Init(u32 a_ui32HeroSlots, u32 a_ui32PointsPerHero)
{
    for (std::vector<CKFormationPoint>& points : m_aPoints)
        points.assign(a_ui32PointsPerHero, {});
    m_aui8PointOfHero.assign(a_ui32HeroSlots, k_ui8NoPoint);
}

void CKHeroFormation::Reset()
{
    std::fill(m_aui8PointOfHero.begin(), m_aui8PointOfHero.end(), k_ui8NoPoint);
    m_vLastCameraForward = {};
}

void CKHeroFormation::PlaceFollowers(const CKGrpHeroBase& a_rGroup) {}

const CKFormationPoint* CKHeroFormation::AssignPoint(const CKHkHeroBase& a_rHero)
{
    return nullptr;
}
