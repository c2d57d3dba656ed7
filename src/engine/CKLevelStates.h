#pragma once

// What the levels remember of themselves, kept beside the players' profiles.

#include "core/CKGrowBuffer.h"

#include <span>

class CKGameManagerBase;
class CKMemoryStream;

class CKLevelStates
{
public:
    explicit CKLevelStates(CKGameManagerBase& a_rGame) : m_rGame(a_rGame) {}
    void Init();
    void Shutdown() { m_Buffer.Free(); }

    bool Store();   // the loaded level's; false: there isn't room for all that it remembers, and the last state stays
    bool Restore(); // false: nothing is stored, or for another version of the level, which starts afresh
    // All, as they lie in a slot of the save file. What isn't set is cleared.
    std::span<const u8> GetBytes();
    void SetBytes(std::span<const u8> a_aBytes);

private:
    bool Remembers() const; // some levels have no place
    bool OpenCurrent(CKMemoryStream& a_rStream);

    CKGameManagerBase& m_rGame;
    CKGrowBuffer m_Buffer;
};
