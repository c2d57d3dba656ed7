#pragma once

// A bottle on a plate. Whoever comes to it has the power of a potion for a while, and so have his friends. It wears off
// when they go away.

#include "showcase/CKHkShowPlate.h"

class CNode;

class CKHkShowPotion : public CKClass<CKHkShowPotion, CKHkShowPlate, 2, 392>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override; // k_MsgSwitchOff: it wears off
    void OnLevelRestart() override;
    void OnLevelStop() override;
    void Update(const CKTimer& a_rTimer) override;

    CNode* m_pBottle = nullptr; // gone while it works
    f32 m_fSeconds = 40.0f;

protected:
    bool IsVisited() const override; // by any hero whom somebody drives
    void Begin() override;

private:
    void Put(bool a_bWorks);
    bool IsSomebodyWithin(f32 a_fDistance) const;

    f32 m_fTimeLeft = 0.0f;
};
