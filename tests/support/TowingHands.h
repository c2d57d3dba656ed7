#pragma once

// Goes to the handle of a towed cable car, takes it and pulls, as a player does.

#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "levelobjects/CKHkTelepherTowed.h"
#include "render/CNode.h"
#include "tests/support/SteeringKeys.h"

class TowingHands : public SteeringKeys
{
public:
    void Pull(const CKHkTelepherTowed& a_rCar, const CKVector3& a_vWay)
    {
        constexpr f32 k_fNear = 1.0f;
        const CKGrpHeroBase* pTeam = CKGrpHeroBase::Get();
        if (a_rCar.GetState() != CKHkTelepher::k_Travelling)
            return LetGo();
        const CKVector3 vHandle =
            FlattenXZ(a_rCar.m_pHandleNode->GetWorldPosition() - pTeam->GetHero(a_rCar.m_ui8TowerIndex)->GetPosition());
        const bool bNear = LengthVector3(vHandle) < k_fNear, bTows = a_rCar.GetTower();
        m_bPresses = bTows || (bNear && !m_bPresses);
        Hold(Key::F, m_bPresses);
        Steer(bTows ? a_vWay : bNear ? CKVector3() : vHandle);
    }

private:
    bool m_bPresses = false;
};
