#pragma once

// The samples of a level's sounds.

#include "core/CKBaseObject.h"
#include "platform/audio/Output.h"
#include "platform/gfx/Budget.h"

class CKSoundDictionary : public CKClass<CKSoundDictionary, CKBaseObject, 9, 3>
{
public:
    bool IsScenery() const override { return true; }
    void TransferBody(CKBodyIo& a_rIo) override;

    std::vector<std::shared_ptr<const audio::Wave>> m_apWaves;

private:
    void TransferWave(CKBodyIo& a_rIo, std::shared_ptr<const audio::Wave>& a_rpWave);

    std::vector<gfx::Expense> m_aExpenses; // of sounds that took less room in the file
};
