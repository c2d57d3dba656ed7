#pragma once

// A zone with a music of its own. Whoever leaves it keeps the music until another zone of the same priority says
// otherwise.

#include "events/CKDetectorBase.h"

class CKDetectorMusic : public CKClass<CKDetectorMusic, CKDetectorBase, 12, 189>
{
public:
    enum Mode : u32
    {
        k_PlayList,
        k_StopPriorityLevel,
    };

    CKDetectorMusic() { m_ui32Flags |= k_AskedByOwner; } // the music service

    void TransferBody(CKBodyIo& a_rIo) override;
    bool Evaluate() override;

    u32 m_ui32Mode = k_PlayList;
    u32 m_ui32Number = 0; // of the play list, or the priority level
    u8 m_ui8Option = 0;   // CKSrvMusic::Option
};
