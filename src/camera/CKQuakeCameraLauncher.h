#pragma once

// A shake of the view, for the objects that cause one.

#include "engine/CKAccessorBase.h"

class CKQuakeCpntUpdater;

class CKQuakeCameraLauncher : public CKClass<CKQuakeCameraLauncher, CKAccessorBase, 12, 251>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;

    void Launch() const; // nothing happens without a quake

    CKQuakeCpntUpdater* m_pQuake = nullptr;
    f32 m_fFactor = 1.0f;
};
