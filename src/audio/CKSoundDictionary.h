#pragma once

// The samples of a level's sounds.

#include "core/CKBaseObject.h"
#include "platform/audio/Output.h"

class CKSoundDictionary : public CKClass<CKSoundDictionary, CKBaseObject, 9, 3>
{
public:
    bool IsScenery() const override { return true; }
    void TransferBody(CKBodyIo& a_rIo) override;

    std::vector<std::shared_ptr<const audio::Wave>> m_apWaves;
};
