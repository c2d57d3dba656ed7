#pragma once

// Joins conditions into one.

#include "events/CKConditionBase.h"

#include <vector>

class CKCombiner : public CKClass<CKCombiner, CKConditionBase, 12, 139>
{
public:
    enum Operator : u8
    {
        k_All, // also without conditions, like the others that say "not"
        k_NotAll,
        k_Any,
        k_None,
        k_ExactlyOne,
        k_NotExactlyOne,
    };

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void CheckLinks() override;

    bool Evaluate() const override;
    void ConsumeEvents() override;
    void OnActivate() override;

    Operator GetOperator() const { return static_cast<Operator>(GetOperatorBits()); }
    void SetOperator(Operator a_eOperator) { SetOperatorBits(a_eOperator); }

    std::vector<CKConditionBase*> m_apChildren; // in the order in which they are asked

private:
    u32 Count(bool a_bTrue, u32 a_ui32Enough) const; // of the conditions that answer this; no further than need be
};
