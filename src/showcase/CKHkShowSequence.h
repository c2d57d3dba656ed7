#pragma once

// Plays a sequence of particles while the camera's target stands on a plate.

#include "showcase/CKHkShowPlate.h"

class CKParticlesSequencerCpnt;

class CKHkShowSequence : public CKClass<CKHkShowSequence, CKHkShowPlate, 2, 359>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void OnLevelRestart() override;

    CKParticlesSequencerCpnt* m_pSequencer = nullptr;

protected:
    void Begin() override;
    void Continue(const CKTimer& a_rTimer) override;
    void End() override;
};
