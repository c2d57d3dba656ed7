#pragma once

// Lets the actor act on his own in the middle of a scene, or takes him back.

#include "script/cinematics/CKCinematicBlocBase.h"

class CKLockUnlockCinematicBloc : public CKClass<CKLockUnlockCinematicBloc, CKCinematicBlocBase, 8, 36>
{
protected:
    void OnUpdate(const CKTimer& a_rTimer) override;

private:
    void StopOthers(const CKHkBase& a_rActor);
};
