#pragma once

// Keys, pads and mouse, and the actions that they stand for. It goes by real time, and so works while the game stands.

#include "core/CKBaseObject.h"
#include "input/CKInputDevices.h"
#include "input/CKInputMappingSet.h"

#include <optional>
#include <span>
#include <string_view>

class CKVibrationData;

// The action that an icon shows.
struct CKInputIconFrame
{
    u32 m_ui32SetHash = 0;
    u32 m_ui32Group = 0;
    u32 m_ui32Action = 0;
    u32 m_ui32Variant = 0;
    f32 m_fDuration = 0.0f;
};

class CKInput : public CKClass<CKInput, CKManagerBase, 0, 4>
{
public:
    static constexpr i32 k_i32NotFound = -1;
    static constexpr std::size_t k_MaximumVibrations = 5;
    enum RebindResult : u8
    {
        k_Waiting,
        k_KeyTaken,
        k_KeyRefused, // the other player uses it
    };

    i32 Init(CKAppConfig& a_rConfig) override;
    void Shutdown() override;

    // From the window.
    void OnWindowActivate(bool a_bActive);
    void FeedKeyMessage(platform::Key a_eKey, bool a_bDown) { m_Devices.FeedKey(a_eKey, a_bDown); }

    void PreUpdate(const CKTimer& a_rTimer) override;
    void OnLevelStart() override { StopAllVibrations(); }
    void OnLevelRestart() override { StopAllVibrations(); }
    void OnLevelStop() override { StopAllVibrations(); }
    void Unfreeze() override;

    // Actions. The sets are named in CKInputActions.h.
    i32 FindMappingSet(std::string_view a_sName) const;
    i32 FindMappingSetByHash(u32 a_ui32Hash) const;
    CKInputActionMap* GetActionMap(i32 a_i32Set); // null when there is no such set
    const CKInputControl& GetControl(GameAction::Id a_eAction, u32 a_ui32Player) const;
    const CKInputControl& GetControl(MenuAction::Id a_eAction, u32 a_ui32Player) const;
    bool IsAnyButtonDown() const;                       // a key or a pad's button that some action is bound to
    bool HasAnybodyPlayed() const { return m_bPlayed; } // since the program began, in whatever level

    // Two friends compete by turns, as the first player: only what this one does counts then, but either may pause.
    void SetTurn(std::optional<u32> a_Player);
    u32 GetActor(u32 a_ui32Player) const;   // whose keys signs show: of the two, whose turn it is
    std::optional<u32> GetOnlooker() const; // the other one. No control hears his keys, but he may cheer
    bool IsOnlookerPressing(GameAction::Id a_eAction) const;

    // The menus, when enabled, don't hear a press that began before: it opened them, and mustn't answer them.
    void EnableControlGroup(u32 a_ui32Group, bool a_bEnable);
    bool IsControlGroupEnabled(u32 a_ui32Group) const;
    void ClearInputStates(); // whatever is down now does nothing more until it has been released

    // Pads. One that is plugged in goes back to the player who had it, else to the first who has none. Choice 0 is no
    // pad, choice n the one with index n - 1.
    void EnumeratePads();
    i32 GetPadChoiceCount() const { return i32(m_aAttachedPads.size()) + 1; }
    i32 FindEnumeratedPad(const CKPadGuid& a_rGuid) const;
    CKPadGuid GetEnumeratedPadGuid(i32 a_i32Index) const;
    std::string GetPadChoiceName(const CKPadGuid& a_rGuid) const; // 48 bytes at most
    void HandOutSparePads();                                      // as if they had just been plugged in
    void AssignPadChoice(u32 a_ui32Player, i32 a_i32Choice);
    void AssignPadByGuid(u32 a_ui32Player, CKPadGuid a_Guid);
    CKPadGuid GetPadGuid(u32 a_ui32Player) const { return GetPad(a_ui32Player).m_Guid; }
    const CKPadDevice& GetPad(u32 a_ui32Player) const;
    CKPadGuid GetOwnPadGuid(u32 a_ui32Player) const { return m_aOwnPads[a_ui32Player]; } // also while it is away

    // Bindings. The players' own keys are saved with the options.
    void SelectBindingSlot(u32 a_ui32Slot); // of every control
    void RestoreDefaultKeys(u32 a_ui32Player);
    // To be called in every frame while the player is asked for a key, with the controls that shall get it. Another
    // control of that player gives the key up, for their old one.
    RebindResult CaptureRebind(bool a_bSecondPlayer, std::span<CKInputControl* const> a_apControls);
    std::optional<platform::Key> FindNewKey() const; // pressed since the last frame, but for Escape
    // All players' own keys, for whoever wants to put them back.
    std::vector<CKInputBinding> GetOwnKeys();
    void SetOwnKeys(std::span<const CKInputBinding> a_aKeys);
    const CKUniqueId* GetUid() const override;
    void RegisterForSave(CKLoadContext a_eSave) override;
    void TransferBody(CKBodyIo& a_rIo) override;

    // Icons. Keys 0 to 43 are the game's actions, 100 to 119 the menus'. Variant 1 is the pressed picture.
    std::optional<CKInputIconFrame> GetInputIconFrame(u32 a_ui32Key) const;
    u16 GetActionIconGlyph(u32 a_ui32SetHash, u32 a_ui32Action, u32 a_ui32Variant) const;
    u16 GetActionIconGlyphAt(i32 a_i32Set, u32 a_ui32Action, u32 a_ui32Pad, u32 a_ui32Variant) const; // of the key
    u16 GetGlyph(const CKInputControl& a_rControl, u32 a_ui32Variant) const; // on the device that its player used last

    // Vibrations are named by owner and key: another start under the same name replaces the first. Motor 0 is the
    // strong one.
    void SetVibrationEnabled(bool a_bEnabled);
    bool IsVibrationEnabled() const { return m_bVibrationEnabled; }
    void StartVibration(const CKVibrationData& a_rData);
    void StartTimedVibration(const CKBaseObject* a_pOwner, u32 a_ui32Key, u32 a_ui32Pad, u32 a_ui32Motor,
                             u8 a_ui8Strength, f32 a_fSeconds);
    void StopVibration(const CKBaseObject* a_pOwner, u32 a_ui32Key);

    CKInputDevices m_Devices;

private:
    struct Vibration
    {
        const CKBaseObject* m_pOwner = nullptr;
        u32 m_ui32Key = 0;
        u32 m_ui32Pad = 0;
        u8 m_ui8Strong = 0;
        u8 m_ui8Weak = 0;
        std::optional<f32> m_EndTime; // real time
    };

    template <class Function>
    void ForControls(Function a_Function)
    {
        for (CKInputMappingSet& rSet : m_aSets)
            for (CKInputControl& rControl : rSet.m_Actions.m_aControls)
                a_Function(rControl);
    }

    void PollDevices(f32 a_fSeconds);
    void UpdateControls(f32 a_fSeconds, bool a_bMuted);
    void ReportDirections() const;
    void ResetIgnoredControls();

    void OnPadAdded(const CKPadGuid& a_rGuid);
    void OnPadRemoved(const CKPadGuid& a_rGuid);
    void HandOut(const CKPadGuid& a_rGuid);
    void SetPad(u32 a_ui32Player, const CKPadDevice& a_rPad);

    RebindResult Rebind(u32 a_ui32Player, std::span<CKInputControl* const> a_apControls, CKInputBinding a_Key);
    void ExchangeKeys(std::span<CKInputControl* const> a_apControls, CKInputBinding a_Key);
    void TransferOwnKeys(CKBodyIo& a_rIo);

    void AddVibration(const Vibration& a_rVibration);
    void StopAllVibrations();
    void UpdateVibrations(const CKTimer& a_rTimer);

    std::unique_ptr<platform::InputDevices> m_pPlatform;
    bool m_bMouseCaptured = false;
    std::vector<platform::PadInfo> m_aAttachedPads;
    std::array<CKPadGuid, k_ui32InputPlayerCount> m_aOwnPads;
    std::array<CKInputMappingSet, k_ControlGroupCount> m_aSets;
    std::array<bool, k_ControlGroupCount> m_abGroupEnabled = {true, true};
    std::array<bool, k_ui32InputPlayerCount> m_abOnKeyboard = {}; // what the player used last
    bool m_bPlayed = false;
    std::optional<u32> m_Turn; // of friends who compete by turns
    u32 m_ui32Frame = 0;
    std::optional<u32> m_LastCaptureFrame;
    bool m_bVibrationEnabled = true;
    std::vector<Vibration> m_aVibrations;
};
