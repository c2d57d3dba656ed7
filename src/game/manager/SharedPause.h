#pragma once

#include "core/CKTypes.h"

class CKCommonGameManager;

u32 GetMenuDriver(const CKCommonGameManager& a_rGame); // the player; the first one where nobody drives them

// Whoever has paused, and whatever asks something in play, everybody's menu keys and the mouse move the one focus: he
// may have nothing to press but what his friend has. Where both choose, each has his own.
bool IsPauseShared(const CKCommonGameManager& a_rGame);
