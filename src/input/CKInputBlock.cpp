#include "input/CKInputBlock.h"

#include "core/CKTimer.h"
#include "core/CKYellowPages.h"
#include "engine/CKGameLoop.h"
#include "input/CKInput.h"

#include <algorithm>

const CKInputControl& CKInputBlockBase::GetControl(GameAction::Id a_eAction) const
{
    return Pages().m_pInput->GetControl(a_eAction, m_ui32Player);
}

CKInputBlockSequential::CKInputBlockSequential(Success a_eSuccess, std::span<const GameAction::Id> a_aActions,
                                               u32 a_ui32Player)
    : m_eSuccess(a_eSuccess)
{
    m_ui32Player = a_ui32Player;
    for (const GameAction::Id eAction : a_aActions)
        m_aSteps.emplace_back().m_eAction = eAction;
}

void CKInputBlockSequential::Activate()
{
    CKInputBlockBase::Activate();
    m_fProgress = 0.0f;
    Rewind();
}

void CKInputBlockSequential::Deactivate()
{
    CKInputBlockBase::Deactivate();
    Rewind();
}

void CKInputBlockSequential::Rewind()
{
    m_ui32CurrentStep = 0;
    m_bPulse = false;
    ShowSteps();
}

void CKInputBlockSequential::UpdateTimed(const CKTimer& a_rTimer)
{
    m_bPulse = false;
    if (!IsListening() || m_aSteps.empty())
        return;
    // What is pressed in a menu or a message box wins no contest.
    const bool bGameRuns = a_rTimer.IsRunning() && !Pages().m_pGameLoop->m_bInBlockedFrame;
    if (bGameRuns && GetControl(m_aSteps[m_ui32CurrentStep].m_eAction).IsPressed())
        CompleteStep();
    ShowSteps();
}

void CKInputBlockSequential::CompleteStep()
{
    m_fProgress += 1.0f;
    m_ui32CurrentStep = (m_ui32CurrentStep + 1) % u32(m_aSteps.size());
    m_bPulse = m_eSuccess != Success::LastStep || m_ui32CurrentStep == 0;
}

void CKInputBlockSequential::ShowSteps()
{
    using State = CKInputStep::State;
    for (u32 i = 0; i < m_aSteps.size(); ++i)
    {
        CKInputStep& rStep = m_aSteps[i];
        if (!IsActive() || i > m_ui32CurrentStep)
            rStep.m_eState = State::Ahead;
        else if (i < m_ui32CurrentStep)
            rStep.m_eState = State::Done;
        else
            rStep.m_eState = GetControl(rStep.m_eAction).IsDown() ? State::Held : State::Waiting;
    }
}

bool CKInputBlockSequential::HasSucceeded() const
{
    if (!IsListening())
        return false;
    return m_eSuccess == Success::WhileHeld ? GetControl(m_aSteps.front().m_eAction).IsDown() : m_bPulse;
}

void CKInputBlockSequential::CountSteps(u8& a_rui8Count) const
{
    a_rui8Count = std::max(a_rui8Count, u8(m_aSteps.size()));
}

u16 CKInputBlockSequential::GetCurrentStepGlyph(const CKInputStep*& a_rpStep) const
{
    a_rpStep = nullptr;
    return IsActive() ? FindStepGlyph(m_ui32CurrentStep, a_rpStep) : k_ui16NoGlyph;
}

u16 CKInputBlockSequential::FindStepGlyph(u32 a_ui32Step, const CKInputStep*& a_rpStep) const
{
    a_rpStep = a_ui32Step < m_aSteps.size() ? &m_aSteps[a_ui32Step] : nullptr;
    if (!a_rpStep)
        return k_ui16NoGlyph;
    const CKInput& rInput = *Pages().m_pInput;
    return rInput.GetGlyph(rInput.GetControl(a_rpStep->m_eAction, rInput.GetActor(m_ui32Player)), 0);
}

CKVector2 CKInputBlockSequential::GetPointerPlace() const
{
    return m_ui32Player == 0 ? Pages().m_pInput->m_Devices.m_vPointer : CKInputDevices::k_vOffScreen;
}

void CKInputBlockSequential::Refresh() const
{
    if (m_ui32Player == 0)
        Pages().m_pInput->m_Devices.m_vPointer = CKInputDevices::k_vOffScreen;
}
