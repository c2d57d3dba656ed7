#pragma once

// Shows a counter of the scripts as a gauge. A time begins to run with it, and stops with it.

#include "mechanisms/CKHkMecaBase.h"

class CKCounterBase;
class CKCounterFxData;

class CKHkCounterWithDisplay : public CKClass<CKHkCounterWithDisplay, CKHkMecaBase, 2, 126>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override; // k_MsgSwitchOn, k_MsgSwitchOff
    void OnLevelStart() override;
    void OnLevelRestart() override;
    void OnLevelStop() override;
    void Activate() override;
    void Deactivate() override;
    void Update(const CKTimer& a_rTimer) override;

    void ShowDisplay(bool a_bShow); // while its sector is away: as soon as it is back

    CKCounterBase* m_pCounter = nullptr; // of time or things
    CKCounterFxData* m_pDisplay = nullptr;

private:
    f32 GetValue() const;
    void Present(bool a_bSeen) const;

    f32 m_fLastValue = 0.0f;
    bool m_bShown = false;
};
