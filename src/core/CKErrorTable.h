#pragma once

// One object of every error class, by class id.

#include "core/CKErrorBase.h"

#include <vector>

class CKErrorTable : public CKClass<CKErrorTable, CKRegisteredBase, k_ui32AbstractCategory, 32>
{
public:
    ~CKErrorTable() override { DestroyAll(); }

    i32 CreateAll();
    void DestroyAll();

    std::vector<CKErrorBase*> m_aErrors; // null where no class has the id
};
