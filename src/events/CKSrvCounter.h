#pragma once

// Knows the counters of the level and lets time pass for those that measure it.

#include "core/CKBaseObject.h"

#include <vector>

class CKIntegerCounter;
class CKTimeCounter;

class CKSrvCounter : public CKClass<CKSrvCounter, CKSrvBase, 1, 17>
{
public:
    CKSrvCounter();
    ~CKSrvCounter() override;

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void OnLevelStart() override;
    void OnLevelRestart() override; // what has been counted remains
    void Update(const CKTimer& a_rTimer) override;

    std::vector<CKIntegerCounter*> m_apIntegerCounters;
    std::vector<CKTimeCounter*> m_apTimeCounters;
};
