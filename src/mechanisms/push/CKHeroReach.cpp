#include "mechanisms/push/CKHeroReach.h"

#include "core/CKShapes.h"
#include "hero/CKHeroAccess.h"
#include "render/CNode.h"

void CKHeroReach::Start(CKHeroAccess& a_rHero)
{
    constexpr f32 k_fSpeed = 8.0f;
    a_rHero.SetMovementOwnerDriven(true);
    a_rHero.SetOwnerSpeed(0.0f);
    a_rHero.SetWantedSpeed(0.0f);
    a_rHero.SetPlacementOwnerDriven(true);
    a_rHero.SetAnimationOwnerDriven(true);
    m_Place = {{}, a_rHero.GetPosition(), k_fSpeed};
    m_Facing = {{}, a_rHero.GetDirection(), k_fSpeed};
}

bool CKHeroReach::Advance(CKHeroAccess& a_rHero, const CKMatrix& a_rGoal, f32 a_fSeconds)
{
    m_Place.target = a_rGoal.position;
    m_Facing.target = a_rGoal.at;
    m_Place.Advance(a_fSeconds);
    m_Facing.Advance(a_fSeconds);
    CKMatrix place = a_rGoal;
    CKVector3 vFacing = FlattenXZ(m_Facing.current);
    if (NormalizeVector3(vFacing) > 0.0f)
        MakeFrameFromAt(place, vFacing, k_vWorldUp);
    SetMatrixPosition(place, m_Place.current);
    if (a_rHero.m_pNode)
        a_rHero.m_pNode->SetModellingMatrix(place);
    return m_Place.current == m_Place.target && m_Facing.current == m_Facing.target;
}
