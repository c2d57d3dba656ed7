#pragma once

// A shape that others own and store.

#include "render/CMultiGeometryBasic.h"

class CKDisplayBox : public CKClass<CKDisplayBox, CMultiGeometryBasic, 12, 385>
{
public:
    void RegisterForSave(CKLoadContext a_eSave) override {}
};
