#pragma once

// Base of the objects through which files refer to something that a service holds.

#include "core/CKBaseObject.h"

class CKAccessorBase : public CKClass<CKAccessorBase, CKBaseObject, 12, 119>
{
public:
    void RegisterForSave(CKLoadContext a_eSave) override;
};
