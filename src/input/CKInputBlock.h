#pragma once

// Input blocks watch one player for a button or a sequence of buttons, while somebody has them activated.

#include "core/CKMath.h"
#include "input/CKInputActions.h"

#include <span>
#include <vector>

class CKInputControl;
struct CKTimer;

// One step of a block. Icons ask it how to show its button.
class CKInputStep
{
public:
    bool IsWaiting() const { return m_eState == State::Waiting; }
    bool IsHeldOrDone() const { return m_eState == State::Held || m_eState == State::Done; }
    bool IsDone() const { return m_eState == State::Done; }

private:
    friend class CKInputBlockSequential;
    enum class State : u8
    {
        Ahead,
        Waiting,
        Held,
        Done
    };

    GameAction::Id m_eAction = {};
    State m_eState = State::Ahead;
};

class CKInputBlockBase
{
public:
    virtual ~CKInputBlockBase() = default;

    virtual void Activate() { m_bActive = true; } // anew, also when it is active
    virtual void Deactivate() { m_bActive = false; }
    void SetPlayer(bool a_bFirstPlayer) { m_ui32Player = a_bFirstPlayer ? 0 : 1; }
    void SetEnabled(bool a_bEnabled) { m_bEnabled = a_bEnabled; } // disabled: deaf, though active

    bool IsActive() const { return m_bActive; }
    virtual bool HasSucceeded() const = 0;

protected:
    bool IsListening() const { return m_bActive && m_bEnabled; }
    const CKInputControl& GetControl(GameAction::Id a_eAction) const;

    u32 m_ui32Player = 0;

private:
    bool m_bActive = false;
    bool m_bEnabled = true;
};

// Its steps are pressed one after the other, round and round; other presses don't disturb it.
class CKInputBlockSequential : public CKInputBlockBase
{
public:
    enum class Success : u8
    {
        WhileHeld, // as long as its one button is down
        EachStep,  // for one frame after every step
        LastStep,  // only after the last one
    };

    CKInputBlockSequential() = default; // never succeeds
    CKInputBlockSequential(Success a_eSuccess, std::span<const GameAction::Id> a_aActions, u32 a_ui32Player);

    void Activate() override;
    void Deactivate() override;
    void Rewind(); // to the first step
    void UpdateTimed(const CKTimer& a_rTimer);

    bool HasSucceeded() const override;
    f32 GetProgress() const { return IsActive() ? m_fProgress : 0.0f; } // steps completed since it was set
    void SetProgress(f32 a_fProgress) { m_fProgress = a_fProgress; }
    f32 GetActiveFactor() const { return IsActive() ? 1.0f : 0.0f; } // what a step is worth

    // For icons. Without such a step: k_ui16NoGlyph and null.
    void CountSteps(u8& a_rui8Count) const; // only raises the count
    u16 GetCurrentStepGlyph(const CKInputStep*& a_rpStep) const;
    u16 FindStepGlyph(u32 a_ui32Step, const CKInputStep*& a_rpStep) const;

    // The player's pointer in the menus, active or not. Only the first player has one.
    CKVector2 GetPointerPlace() const;
    void Refresh() const; // puts it off the screen

private:
    void CompleteStep();
    void ShowSteps();

    Success m_eSuccess = Success::EachStep;
    std::vector<CKInputStep> m_aSteps;
    u32 m_ui32CurrentStep = 0;
    f32 m_fProgress = 0.0f;
    bool m_bPulse = false;
};
