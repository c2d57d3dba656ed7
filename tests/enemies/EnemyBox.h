#pragma once

// One enemy and the heroes.

#include "tests/hero/FoeMeadow.h"

class EnemyBox : public FoeMeadow
{
public:
    static constexpr CKVector3 k_vLedge = {12.0f, 2.0f, 12.0f}; // its middle, two steps from all edges

    explicit EnemyBox(u8 a_ui8Type = CKHkQ4Enemy::k_Rake, u32 a_ui32Variant = 0, bool a_bAttacks = true)
    {
        AddGround(GroundMap(4, 4, 1.0f, k_vLedge - CKVector3{2.0f, 0.0f, 2.0f}, GroundMap::Cell::Open));
        Add(a_ui8Type, a_ui32Variant, a_bAttacks);
        BeginFight();
        Bring({0.0f, 0.0f, 3.0f});
    }

    Foe& Enemy() { return GetFoe(); }
    void Bring(const CKVector3& a_vPlace, EnemyAppearance a_eHow = EnemyAppearance::OnHisSlot)
    {
        Enemy().Bring(a_vPlace, {0.0f, 0.0f, -1.0f}, a_eHow);
        Play(0.1);
    }
    void Strike(HeroAttack a_eAttack) { StrikeFoe(*this, Enemy(), GetHero(), a_eAttack); }
    // The states that he goes through, one after the other, in short form: 0 to 9, then a to j; - for none.
    std::string Watch(f64 a_fSeconds, f64 a_fFrame = k_fFrameTime)
    {
        std::string sStates;
        const auto note = [&]
        {
            const u8 ui8State = Enemy().GetState();
            const char cState = ui8State == k_ui8NoState ? '-' : "0123456789abcdefghij"[ui8State];
            if (sStates.empty() || sStates.back() != cState)
                sStates += cState;
        };
        note();
        for (f64 left = a_fSeconds; left > 0.0; left -= a_fFrame)
        {
            StepFrame(a_fFrame);
            note();
        }
        return sStates;
    }
};
