#pragma once

// The input blocks of heroes, mechanisms and contests. CKInput updates them before any service runs, so that a success
// holds for the whole frame.

#include "core/CKBaseObject.h"
#include "input/CKInputBlock.h"

class CKSrvInput : public CKClass<CKSrvInput, CKSrvBase, 1, 27>
{
public:
    // A pair is the first player's block, then the second's. The others watch the first player until told otherwise.
    enum Block : u8
    {
        k_Own = 0,  // a pair: the pointer, and the quick kick
        k_Pump = 6, // a pair
        k_EventButton = 8,
        k_HammerSpin = 9,
        k_Rope = 10,          // a pair for each of four buttons
        k_Dive = 18,          // a pair for each family of heroes
        k_Duel = 24,          // a pair for each side
        k_Run = 28,           // a pair
        k_Hop = 30,           // one for each family
        k_Javelin = 33,       // one for each family
        k_ChariotJump = 38,   // a pair for each side
        k_ChariotPrompt = 42, // a pair
        k_ChariotShove = 44,  // a pair
        k_ChariotAttack = 46, // a pair
        k_ChariotLash = 48,   // a pair
        k_Dance = 50,         // up, down, left, right
        k_Attack = 56,        // a pair
        k_CombinedSpin = 58,  // one for either hero
        k_SpinBoost = 60,     // one for either hero
        k_BlockCount = 62
    };

    CKSrvInput();
    ~CKSrvInput() override;
    void OnLevelRestart() override { Reset(); }
    void OnLevelStop() override { Reset(); }

    CKInputBlockSequential* GetBlock(u32 a_ui32Index); // null beyond the last
    void UpdateBlocks(const CKTimer& a_rTimer);
    void RewindBlocks();

    f32 m_fIconScale = 1.0f;
    f32 m_fActiveFactor = 1.0f; // of speeds that follow a player's pumping

private:
    void Reset();

    std::array<CKInputBlockSequential, k_BlockCount> m_aBlocks;
};
