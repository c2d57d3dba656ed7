#include "hero/CKHkHeroBase.h"

void CKHkHeroBase::ReadHeroInput() {}
void CKHkHeroBase::ClearHeroInput(bool a_bKeepSwitch) {}
void CKHkHeroBase::InterpretHeroInput() {}
