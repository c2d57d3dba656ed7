#include "hero/CKGrpHeroBase.h"

void CKGrpHeroBase::SetupPlayerControl() {}
void CKGrpHeroBase::SetActiveHeroes(u8 a_ui8First, u8 a_ui8Second, bool a_bTwoPlayers) {}
void CKGrpHeroBase::JoinPlayer(bool a_bShow, u32 a_ui32Player) {}
