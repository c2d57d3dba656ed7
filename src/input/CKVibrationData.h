#pragma once

// How a pad vibrates, for CKInput::StartVibration.

#include "core/CKBaseObject.h"

class CKVibrationData : public CKClass<CKVibrationData, CKBaseObject, 12, 246>
{
public:
    static constexpr u8 k_ui8NoPad = 254;
    static constexpr u8 k_ui8AllPads = 255;
    enum Mode : u8
    {
        k_Continuous, // until it is stopped
        k_Timed,
    };

    void TransferBody(CKBodyIo& a_rIo) override;

    const CKBaseObject* m_pOwner = nullptr; // set by whoever starts it; with the key, it names the vibration
    u8 m_ui8Key = 0;
    u8 m_ui8Pad = 0; // the player whose pad it is, or one of the above
    Mode m_eMode = k_Continuous;
    f32 m_fDuration = 0.0f; // real seconds
    u8 m_ui8StrongMotor = 0;
    u8 m_ui8WeakMotor = 0;
};
