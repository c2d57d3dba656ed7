#pragma once

// Plays a film when its level begins, unless the player has seen it. It can be skipped.

#include "engine/CKHkBase.h"

class CKGameVideo;

class CKHkShowOpeningFilm : public CKClass<CKHkShowOpeningFilm, CKHkBase, 2, 330>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void Update(const CKTimer& a_rTimer) override;

    CKGameVideo* m_pFilm = nullptr;
};
