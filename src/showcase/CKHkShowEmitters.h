#pragma once

// Keeps the particle emitters of its node going for as long as they are in sight.

#include "engine/CKHkBase.h"

class CKHkShowEmitters : public CKClass<CKHkShowEmitters, CKHkBase, 2, 355>
{
public:
    void Update(const CKTimer& a_rTimer) override;
};
