#pragma once

// What drives the game from frame to frame.

#include "core/CKGameManagerBase.h"

class CKCommonGameManager : public CKClass<CKCommonGameManager, CKGameManagerBase, 12, 236>
{
public:
    void Update(const CKTimer& a_rTimer) override;
    void OnLevelStart() override;
    void OnLevelRestart() override;

    bool m_bRestartPending = false; // the level begins again at the current spawn point, as soon as the world runs
};
