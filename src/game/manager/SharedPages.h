#pragma once

// Most pages belong to one player, who has paused or played. These are for both friends.

class CKQ4GameManager;

bool IsResultShared(const CKQ4GameManager& a_rGame); // of the story's last contest, where each plays half of the way
// Either player's keys answer, and both read which ones: in play, and whatever the game asks of its own accord.
bool IsForBoth(const CKQ4GameManager& a_rGame);
