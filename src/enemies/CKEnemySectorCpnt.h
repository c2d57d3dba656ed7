#pragma once

// Objects that a sector lists for its enemies. Files have them; nobody asks for them.

#include "core/CKCpntBase.h"

#include <array>
#include <vector>

class CKEnemySectorCpnt : public CKClass<CKEnemySectorCpnt, CKCpntBase, 6, 14>
{
public:
    using List = std::vector<CKBaseObject*>;

    void TransferBody(CKBodyIo& a_rIo) override;
    void Unload() override;

    std::array<List, 3> m_aaObjects; // of one length
    std::array<List, 3> m_aaFurther; // each of its own
    CKBaseObject* m_pObject = nullptr;
    std::array<List, 2> m_aaPairs; // of one length
};
