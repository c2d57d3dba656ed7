#pragma once

// Keeps the dial of the hammer throw in sight as long as he whirls: its needle is followed all the way to the green.

#include "engine/CKHkBase.h"

class CKHkVarnithGameHammer;

class CKHkShowWholeDial : public CKClass<CKHkShowWholeDial, CKHkBase, 2, 487>
{
public:
    CKHkShowWholeDial() { m_ui32Priority = 0; } // after the contest, which hides it

    void TransferBody(CKBodyIo& a_rIo) override;
    void Update(const CKTimer& a_rTimer) override;

    CKHkVarnithGameHammer* m_pContest = nullptr;
};
