#pragma once

// Two players may part here: while one of them is in a zone of list A and the other one in one of list B, nobody is
// brought back into the other one's picture. Meanwhile, the dance floor can be open.

#include "mechanisms/CKHkMecaBase.h"

#include <vector>

class CKDetectorBase;

class CKHkQ4SeparationManager : public CKClass<CKHkQ4SeparationManager, CKHkMecaBase, 2, 145>
{
public:
    void UnloadMecaData() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    // k_MsgSwitchOn and k_MsgSwitchOff
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    void Notify(u32 a_ui32Kind) override { SetEnabled(false); }
    void OnLevelStart() override { SetApart(false); }
    void OnLevelRestart() override { SetApart(false); }
    void Deactivate() override;
    void Update(const CKTimer& a_rTimer) override;
    void SetEnabled(bool a_bDone) override { m_bActive = a_bDone ? m_bActiveWhenDone : m_bActiveAtFirst; }

    bool AreApart() const { return m_bApart; }

    std::vector<CKDetectorBase*> m_apZonesA;
    std::vector<CKDetectorBase*> m_apZonesB;
    bool m_bActiveAtFirst = true;
    bool m_bActiveWhenDone = false;
    bool m_bOpensDanceFloor = false;
    bool m_bFirstInA = false; // only the first player in A and the second one in B count as apart

private:
    void SetApart(bool a_bApart);

    bool m_bActive = false;
    bool m_bApart = false;
};
