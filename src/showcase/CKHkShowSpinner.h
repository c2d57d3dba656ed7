#pragma once

// Turns its node about the node's `at`, like the sails of a mill.

#include "engine/CKHkBase.h"

class CKHkShowSpinner : public CKClass<CKHkShowSpinner, CKHkBase, 2, 380>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void Update(const CKTimer& a_rTimer) override;

    f32 m_fDegreesPerSecond = 0.0f;
};
