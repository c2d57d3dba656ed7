#pragma once

// Plays one of its actor's animations: for a time, to its end, or until it is stopped.

#include "script/cinematics/CKActorBlocBase.h"

class CKPlayAnimCinematicBloc : public CKClass<CKPlayAnimCinematicBloc, CKActorBlocBase, 8, 3>
{
public:
    enum Mode : u8
    {
        k_Loop = 1 << 0,  // until it is stopped; without this and the next one, for its duration
        k_ToEnd = 1 << 1, // of the clip
        k_Range = 1 << 2, // a part of the clip; the first two don't count
        k_OnGround = 1 << 3,
    };

    void TransferBody(CKBodyIo& a_rIo) override;

    bool ClaimsActor() const override { return true; }
    u32 GetActorAnimCount() const override { return 1; }
    i32 GetActorAnim(u32) const override { return m_i32Animation; }

    i32 m_i32Animation = -1; // among the actor's
    u8 m_ui8Mode = 0;        // Mode
    f32 m_fDuration = 0.0f;  // seconds
    f32 m_fRangeStart = 0.0f;
    f32 m_fRangeEnd = 0.0f;

protected:
    void BeginActing(CNode& a_rActor) override;
    void Act(CNode& a_rActor, const CKTimer& a_rTimer) override;

private:
    bool IsOver(f32 a_fFrameTime) const;

    f32 m_fTimeLeft = 0.0f;
};
