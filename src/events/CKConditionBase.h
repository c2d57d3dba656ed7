#pragma once

// What has to hold for a trigger to act: a comparison, or several conditions that are combined.

#include "core/CKBaseObject.h"

class CKConditionBase : public CKClass<CKConditionBase, CKBaseObject, 12, 138>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;

    virtual bool Evaluate() const = 0;
    // Forgets the events that it has heard of: its trigger has acted, or the level begins anew.
    virtual void ConsumeEvents() = 0;
    // Its domain was switched on: only events that stay fired still count.
    virtual void OnActivate() = 0;

    CKConditionBase* m_pParent = nullptr;

protected:
    u32 GetOperatorBits() const { return m_ui32Flags >> 1 & 7; }
    void SetOperatorBits(u32 a_ui32Operator) { m_ui32Flags = a_ui32Operator << 1; }

private:
    u32 m_ui32Flags = 0;
};
