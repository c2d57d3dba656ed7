#pragma once

// Damaged saves of the real game. It starts once, from its own data, and stays in the menus while one save after the
// other lies in the player's folder.

#include "core/CKTypes.h"

#include <array>
#include <filesystem>
#include <span>
#include <vector>

class CKQ4GameManager;
class EngineBox;

class SavePlay
{
public:
    // The box is fresh and without a game manager.
    SavePlay(EngineBox& a_rEngine, const std::filesystem::path& a_rData);

    std::vector<u8> MakeSave() const; // two slots of a game that has come some way
    // Starts with it, loads its slots, looks at them in the menus, and saves. Ends the program if that has cost another
    // slot, or a file that couldn't be read.
    void Play(std::span<const u8> a_aSave) const;

private:
    using Bytes = std::vector<u8>;
    using Slots = std::array<Bytes, 5>; // empty: nothing can be loaded from there

    void RunFrames(u32 a_ui32Count) const;
    Slots LoadSlots() const;
    void ShowPages() const;
    void Save(const Slots& a_raBefore) const;

    EngineBox& m_rEngine;
    CKQ4GameManager* m_pGame = nullptr;
};
