#pragma once

// How long each line of a speech sequence lasts, how loud it is, and in which clip it lies.

#include "core/CKTypes.h"

#include <vector>

class CKBodyIo;

struct CKSekensTiming
{
    void TransferBody(CKBodyIo& a_rIo);
    void Free();

    u8 m_ui8Count = 0; // blocks and markers alike
    bool m_bHasAudio = false;
    std::vector<f32> m_afDurations; // seconds
    std::vector<f32> m_afVolumes;
    std::vector<u8> m_aui8Clips;
};
