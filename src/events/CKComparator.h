#pragma once

// Compares two values. The first one's type decides how.

#include "events/CKConditionBase.h"

#include <array>

class CKComparedData;

class CKComparator : public CKClass<CKComparator, CKConditionBase, 12, 140>
{
public:
    enum Operator : u8
    {
        k_LessOrEqual,
        k_Less,
        k_GreaterOrEqual,
        k_Greater,
        k_Equal, // bools and objects are equal or not, and nothing else
        k_NotEqual,
    };

    void Unload() override { m_apOperands = {}; }
    void TransferBody(CKBodyIo& a_rIo) override;

    bool Evaluate() const override; // false while an operand is missing
    void ConsumeEvents() override;
    void OnActivate() override;

    Operator GetOperator() const { return static_cast<Operator>(GetOperatorBits()); }
    void SetOperator(Operator a_eOperator) { SetOperatorBits(a_eOperator); }

    std::array<CKComparedData*, 2> m_apOperands{};
};
