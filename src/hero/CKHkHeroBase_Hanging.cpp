#include "hero/CKHkHeroBase.h"

bool CKHkHeroBase::CanHang()
{
    return false;
}
void CKHkHeroBase::MoveHang(CKStatePhase a_ePhase) {}
