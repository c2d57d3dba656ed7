#pragma once

// Lets people speak, and lasts as long as they do.

#include "script/cinematics/CKCinematicBlocBase.h"

class CKSekens;

class CKSekensorCinematicBloc : public CKClass<CKSekensorCinematicBloc, CKCinematicBlocBase, 8, 20>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void Stop() override; // after the line

    CKSekens* m_pSekens = nullptr;

protected:
    void OnStart() override;
    void OnUpdate(const CKTimer& a_rTimer) override;
    void OnEnd(End a_eEnd) override;

private:
    void Ask();
    bool CanEverSpeak() const;

    bool m_bAccepted = false; // they speak, or will as soon as others let them
};
