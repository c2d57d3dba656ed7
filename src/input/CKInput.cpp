#include "input/CKInput.h"

#include "core/CKClass.h"
#include "core/CKText.h"
#include "core/CKTimer.h"
#include "engine/CKCoreManager.h"
#include "engine/CKGameLoop.h"
#include "engine/CKGameManagerBase.h"
#include "engine/CKTrcMessageQueue.h"
#include "input/CKSrvInput.h"

#include <algorithm>
#include <utility>

static const CKClassDescriptor<CKInput> s_Descriptor;

i32 CKInput::Init(CKAppConfig&)
{
    m_aSets = {CKInputMappingSet::MakeGameSet(), CKInputMappingSet::MakeMenuSet()};
    m_aVibrations.reserve(k_MaximumVibrations);
    Pages().m_pCoreManager->AddUidObject(this);

    m_pPlatform = platform::CreateInputDevices();
    m_pPlatform->m_OnPadAdded = [this](const CKPadGuid& a_rGuid) { OnPadAdded(a_rGuid); };
    m_pPlatform->m_OnPadRemoved = [this](const CKPadGuid& a_rGuid) { OnPadRemoved(a_rGuid); };
    HandOutSparePads();
    return 1;
}

void CKInput::Shutdown()
{
    Pages().m_pCoreManager->RemoveUidObject(this);
    m_pPlatform.reset();
}

void CKInput::OnWindowActivate(bool a_bActive)
{
    m_pPlatform->SetActive(a_bActive);
    if (!a_bActive)
        m_Devices.ReleaseKeys();
    m_Devices.Poll(*m_pPlatform, !m_bMouseCaptured, 0.0f);
    ClearInputStates();
}

void CKInput::PreUpdate(const CKTimer& a_rTimer)
{
    ++m_ui32Frame;
    const f32 seconds = a_rTimer.m_afFrameTime[CKTimer::k_RealTime];
    PollDevices(seconds);
    // A system message has no buttons, and nothing behind it may act.
    UpdateControls(seconds, Pages().m_pTrcMessageQueue->HasDispatchable());
    if (Pages().m_pSrvInput)
        Pages().m_pSrvInput->UpdateBlocks(a_rTimer);
    ReportDirections();
    UpdateVibrations(a_rTimer);
}

void CKInput::PollDevices(f32 a_fSeconds)
{
    const CKGameManagerBase* pGame = Pages().m_pGameManager;
    const bool bCapture = pGame && pGame->IsInPlay() && !Pages().m_pGameLoop->m_bInBlockedFrame;
    if (std::exchange(m_bMouseCaptured, bCapture) != bCapture)
        m_pPlatform->CaptureMouse(bCapture);
    m_pPlatform->Update();
    m_Devices.Poll(*m_pPlatform, !bCapture, a_fSeconds);
}

void CKInput::UpdateControls(f32 a_fSeconds, bool a_bMuted)
{
    ForControls(
        [&](CKInputControl& a_rControl)
        {
            a_rControl.Update(m_Devices, a_fSeconds, a_bMuted || !m_abGroupEnabled[a_rControl.m_eGroup]);
            m_bPlayed |= m_bMouseCaptured && a_rControl.m_eGroup == k_GameControls && a_rControl.IsDown();
            if (!a_rControl.IsPressed())
                return;
            const CKInputControl& rControl = a_rControl.m_pLent ? *a_rControl.m_pLent : a_rControl;
            const auto isDown = [&](CKInputControl::Slot a_eSlot)
            { return m_Devices.GetLevel(rControl.m_aSlots[a_eSlot], rControl.m_ui8Player, rControl.m_eGroup); };
            if (isDown(CKInputControl::k_PadSlot))
                m_abOnKeyboard[rControl.m_ui8Player] = false;
            else if (rControl.m_eGroup == k_GameControls && isDown(CKInputControl::k_MirrorSlot) &&
                     (rControl.m_ui8Player == 0 || m_bMouseCaptured))
                m_abOnKeyboard[rControl.m_ui8Player] = true; // outside of play his keys are everybody's
        });
}

void CKInput::SetTurn(std::optional<u32> a_Player)
{
    if (std::exchange(m_Turn, a_Player) == a_Player)
        return;
    std::vector<CKInputControl>& raControls = m_aSets[k_GameControls].m_Actions.m_aControls;
    for (u32 action = GameAction::k_Pause + 1; action < GameAction::k_RowSize; ++action)
    {
        CKInputControl& rFriends = raControls[GameAction::GetIndex(action, 1)];
        CKInputControl& rOwn = raControls[GameAction::GetIndex(action, 0)];
        rOwn.m_pLent = m_Turn == 1u ? &rFriends : nullptr;
        rFriends.m_bMuted = m_Turn.has_value();
        for (const CKInputControl* pControl : {&rOwn, &rFriends}) // what is still held means nothing in the new turn
            for (const CKInputBinding binding : pControl->GetBindingsInForce())
                m_Devices.IgnoreUntilReleased(binding, pControl->m_ui8Player, k_GameControls);
    }
}

u32 CKInput::GetActor(u32 a_ui32Player) const
{
    return a_ui32Player == 0 ? m_Turn.value_or(0) : a_ui32Player;
}

std::optional<u32> CKInput::GetOnlooker() const
{
    return m_Turn ? std::optional(1 - *m_Turn) : std::nullopt;
}

bool CKInput::IsOnlookerPressing(GameAction::Id a_eAction) const
{
    const std::optional<u32> onlooker = GetOnlooker();
    return onlooker &&
           std::ranges::any_of(GetControl(a_eAction, *onlooker).GetBindingsInForce(), [&](CKInputBinding a_Binding)
                               { return m_Devices.GetLevel(a_Binding, *onlooker, k_GameControls) != 0; });
}

// Scripts can wait for the first player to let go of a direction.
void CKInput::ReportDirections() const
{
    constexpr u32 k_ui32FirstCommand = 8;
    CKGameManagerBase* pGame = Pages().m_pGameManager;
    for (u32 action = GameAction::k_Left; pGame && action <= GameAction::k_CursorDown; ++action)
        if (GetControl(GameAction::Id(action), 0).m_ui8State == CKInputCodes::k_ui8Full)
            pGame->OnInputAction(0, k_ui32FirstCommand + action - GameAction::k_Left);
}

// The press that closed the pause mustn't make the hero jump.
void CKInput::Unfreeze()
{
    for (u32 player = 0; player < k_ui32InputPlayerCount; ++player)
    {
        for (const MenuAction::Id eAction : {MenuAction::k_Validate, MenuAction::k_Back})
            for (const CKInputBinding binding : GetControl(eAction, player).GetBindingsInForce())
                m_Devices.IgnoreUntilReleased(binding, player, k_GameControls);
        for (const GameAction::Id eAction : {GameAction::k_Jump, GameAction::k_Hit})
            if (const CKInputBinding key = GetControl(eAction, player).m_aSlots[CKInputControl::k_MirrorSlot];
                m_Devices.GetLevel(key, player, k_MenuControls) != 0) // or he has held on since before
                m_Devices.IgnoreUntilReleased(key, player, k_GameControls);
    }
    ResetIgnoredControls();
}

void CKInput::ResetIgnoredControls()
{
    ForControls(
        [this](CKInputControl& a_rControl)
        {
            if (a_rControl.ReadLevel(m_Devices) == 0)
                a_rControl.Reset();
        });
}

i32 CKInput::FindMappingSet(std::string_view a_sName) const
{
    return FindMappingSetByHash(HashName(a_sName));
}

i32 CKInput::FindMappingSetByHash(u32 a_ui32Hash) const
{
    const auto it = std::ranges::find(m_aSets, a_ui32Hash, &CKInputMappingSet::m_ui32NameHash);
    return it == m_aSets.end() ? k_i32NotFound : i32(it - m_aSets.begin());
}

CKInputActionMap* CKInput::GetActionMap(i32 a_i32Set)
{
    return u32(a_i32Set) < m_aSets.size() ? &m_aSets[u32(a_i32Set)].m_Actions : nullptr;
}

const CKInputControl& CKInput::GetControl(GameAction::Id a_eAction, u32 a_ui32Player) const
{
    return m_aSets[k_GameControls].m_Actions.m_aControls[GameAction::GetIndex(a_eAction, a_ui32Player)];
}

const CKInputControl& CKInput::GetControl(MenuAction::Id a_eAction, u32 a_ui32Player) const
{
    return m_aSets[k_MenuControls].m_Actions.m_aControls[MenuAction::GetIndex(a_eAction, a_ui32Player)];
}

bool CKInput::IsAnyButtonDown() const
{
    for (const CKInputMappingSet& rSet : m_aSets)
        for (const CKInputControl& rControl : rSet.m_Actions.m_aControls)
            for (const CKInputBinding binding : rControl.m_aSlots)
                if (binding.m_eKind <= CKInputBinding::k_PadButton &&
                    m_Devices.GetLevel(binding, rControl.m_ui8Player, rControl.m_eGroup) != 0)
                    return true;
    return false;
}

void CKInput::EnableControlGroup(u32 a_ui32Group, bool a_bEnable)
{
    if (a_ui32Group >= k_ControlGroupCount)
        return;
    m_abGroupEnabled[a_ui32Group] = a_bEnable;
    if (a_bEnable && a_ui32Group == k_MenuControls)
        m_Devices.IgnoreAllUntilReleased(1 << k_MenuControls);
    for (CKInputControl& rControl : m_aSets[a_ui32Group].m_Actions.m_aControls)
        rControl.Reset();
}

bool CKInput::IsControlGroupEnabled(u32 a_ui32Group) const
{
    return a_ui32Group < k_ControlGroupCount && m_abGroupEnabled[a_ui32Group];
}

void CKInput::ClearInputStates()
{
    m_Devices.Clear();
    ForControls([this](CKInputControl& a_rControl) { a_rControl.Update(m_Devices, 0.0f, true); });
    if (Pages().m_pSrvInput)
        Pages().m_pSrvInput->RewindBlocks();
}
