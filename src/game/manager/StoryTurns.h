#pragma once

// A contest of the story is for one player, so two friends take turns: each has his own hero, and his own keys.

#include "core/CKTypes.h"

#include <optional>
#include <string>

class CKQ4GameManager;

namespace StoryTurns
{
constexpr u8 k_ui8Joss = 0, k_ui8Orla = 11; // the story's heroes among those who enter

std::optional<u32> Get(const CKQ4GameManager& a_rGame); // whose it is; none for whoever plays alone
void Pass(CKQ4GameManager& a_rGame);                    // the hero changes with it
// "Orla: ", and the keys that she needs; empty for whoever plays alone.
std::u16string Describe(const CKQ4GameManager& a_rGame);
std::u16string Announce(const CKQ4GameManager& a_rGame); // the same after "Your turn!"
} // namespace StoryTurns
