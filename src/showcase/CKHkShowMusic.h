#pragma once

// Asks for a play list while it is switched on.

#include "engine/CKHkBase.h"

class CKMusicPlayList;

class CKHkShowMusic : public CKClass<CKHkShowMusic, CKHkBase, 2, 370>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void OnDeath() override;
    void Update(const CKTimer& a_rTimer) override;

    CKMusicPlayList* m_pPlayList = nullptr;
};
