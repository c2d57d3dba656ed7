#pragma once

// Waits.

#include "script/cinematics/CKCinematicBlocBase.h"

class CKPauseCinematicBloc : public CKClass<CKPauseCinematicBloc, CKCinematicBlocBase, 8, 29>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;

    f32 m_fDuration = 0.0f;

protected:
    void OnStart() override { m_fRemaining = m_fDuration; }
    void OnUpdate(const CKTimer& a_rTimer) override;

private:
    f32 m_fRemaining = 0.0f;
};
