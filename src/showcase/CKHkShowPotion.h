#pragma once

// A bottle on a plate, which calls the level's potion for whoever comes to it. There is another one as soon as that has
// worn off.

#include "showcase/CKHkShowPlate.h"

class CNode;

class CKHkShowPotion : public CKClass<CKHkShowPotion, CKHkShowPlate, 2, 392>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override; // k_MsgSwitchOff: it wears off
    void Update(const CKTimer& a_rTimer) override;

    CNode* m_pBottle = nullptr; // gone while it works

protected:
    bool IsVisited() const override; // by any hero whom somebody drives
    void Begin() override;
};
