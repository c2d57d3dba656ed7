#include "hero/CKHkQ4Hero.h"

bool CKHkQ4Hero::CanSpinMove()
{
    return false;
}
void CKHkQ4Hero::ActionSpinMove(CKStatePhase a_ePhase) {}
bool CKHkQ4Hero::CanAssist()
{
    return false;
}
void CKHkQ4Hero::ActionAssist(CKStatePhase a_ePhase) {}
bool CKHkQ4Hero::CanPoweredCombo()
{
    return false;
}
void CKHkQ4Hero::ActionPoweredCombo(CKStatePhase a_ePhase) {}
bool CKHkQ4Hero::CanSweep()
{
    return false;
}
void CKHkQ4Hero::ActionSweep(CKStatePhase a_ePhase) {}
bool CKHkQ4Hero::CanAirSlam()
{
    return false;
}
void CKHkQ4Hero::ActionAirSlam(CKStatePhase a_ePhase) {}
bool CKHkQ4Hero::CanGrab()
{
    return false;
}
void CKHkQ4Hero::ActionGrab(CKStatePhase a_ePhase) {}
bool CKHkQ4Hero::CanAirAttack()
{
    return false;
}
void CKHkQ4Hero::ActionAirAttack(CKStatePhase a_ePhase) {}
bool CKHkQ4Hero::CanCatch()
{
    return false;
}
void CKHkQ4Hero::ActionCatch(CKStatePhase a_ePhase) {}
bool CKHkQ4Hero::CanCarry()
{
    return false;
}
void CKHkQ4Hero::ActionCarry(CKStatePhase a_ePhase) {}
bool CKHkQ4Hero::CanJumpSlam()
{
    return false;
}
void CKHkQ4Hero::ActionJumpSlam(CKStatePhase a_ePhase) {}
bool CKHkQ4Hero::CanCursorTarget()
{
    return false;
}
void CKHkQ4Hero::ActionCursorTarget(CKStatePhase a_ePhase) {}
bool CKHkQ4Hero::CanTwister()
{
    return false;
}
void CKHkQ4Hero::ActionTwister(CKStatePhase a_ePhase) {}
bool CKHkQ4Hero::IsKnockedOut()
{
    return false;
}
void CKHkQ4Hero::ActionKnockedOut(CKStatePhase a_ePhase) {}
void CKHkQ4Hero::PreActionLayer() {}
void CKHkQ4Hero::StartKnockOut(bool a_bSwallowed) {}
