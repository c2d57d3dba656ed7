#pragma once

// A block that runs away from heroes, cell by cell, until something stops it. Then it rests for a while, and can be
// caught. Whoever pushes it then makes it run the way that he wants.

#include "mechanisms/push/CKHkPushStack.h"

class CKHkPushStackType1 : public CKClass<CKHkPushStackType1, CKHkPushStack, 2, 35>
{
public:
    enum FleeingSound : u32
    {
        k_RestlessSound = 2, // while it watches out
        k_DazedSound,
        k_WakesSound,
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    void Activate() override;
    void Deactivate() override;

    bool IsCornered() const { return m_bCornered; }

    f32 m_fFleeDistance = 3.0f;
    f32 m_fFleeSpeed = 5.0f;
    f32 m_fFleeAcceleration = 10.0f;
    f32 m_fRestDuration = 4.0f;
    CParticlesNodeFx* m_pFleeEffects = nullptr;

protected:
    u8 StateIdle(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other) override;
    u8 StateReady(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other) override;
    u8 StateSlide(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other) override;
    u8 StateTeamPush(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other) override;
    u8 StateFall(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other) override;
    void AnimateIdle(const CKTimer* a_pTimer, CKStatePhase a_ePhase) override;
    bool IsAnimationBusy() const override;
    bool ReactsToStepOn() const override { return !m_bCornered && !m_bStoodOn; }
    u32 GetGrabClip() const override { return CKGrpPushStack::k_HoldFleeingClip; }
    bool CanPullOffStep() const override { return false; }

private:
    void SetCornered(bool a_bCornered);
    bool ChooseFlight();
    bool CanRun(const CKVector3& a_vWay, bool a_bMindsHeroes);
    void BeginRun();
    bool Run(f32 a_fSeconds);
    void EndRun(bool a_bFalls);
    u32 GetQuarter() const;
    bool PlaysHeroClip(u32 a_ui32Clip) const;
    void MoveHero(f32 a_fSeconds);

    bool m_bCornered = false;
    f32 m_fRestTime = 0.0f;
    f32 m_fDazedTime = 0.0f; // of its clip, for what comes once in it
};
