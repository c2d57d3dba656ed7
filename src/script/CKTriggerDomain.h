#pragma once

// A group of triggers that are switched on and off together.

#include "core/CKBaseObject.h"

class CKTriggerDomain : public CKClass<CKTriggerDomain, CKBaseObject, 12, 163>
{
public:
    void SetActive(bool a_bActive) { m_bActive = a_bActive; }
    bool IsActive() const { return m_bActive; }

private:
    bool m_bActive = false;
};
