#pragma once

// After a while, its actor stands on a beacon and looks where that points.

#include "script/cinematics/CKActorBlocBase.h"
#include "world/CKBeaconRef.h"

class CKTeleportCinematicBloc : public CKClass<CKTeleportCinematicBloc, CKActorBlocBase, 8, 30>
{
public:
    enum Flag : u32
    {
        k_OntoGround = 1 << 7, // below or above the beacon
    };

    void TransferBody(CKBodyIo& a_rIo) override;

    f32 m_fDelay = 0.0f; // seconds
    CKBeaconRef m_Beacon;

protected:
    void BeginActing(CNode& a_rActor) override;
    void Act(CNode& a_rActor, const CKTimer& a_rTimer) override;

private:
    void Teleport(CNode& a_rActor) const;

    f32 m_fTimeLeft = 0.0f;
};
