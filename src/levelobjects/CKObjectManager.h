#pragma once

// Keeps references to objects. What they mean is the level's matter.

#include "core/CKBaseObject.h"

#include <vector>

class CKObjectManager : public CKClass<CKObjectManager, CKBaseObject, 12, 334>
{
public:
    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void RegisterForSave(CKLoadContext a_eSave) override;

    CKBaseObject* m_pReference = nullptr;
    std::vector<CKBaseObject*> m_apListA;
    std::vector<CKBaseObject*> m_apListB;
};
