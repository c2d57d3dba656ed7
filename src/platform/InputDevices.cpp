#include "platform/InputDevices.h"

#include "platform/Keys.h"

#include <SDL.h>

#include <algorithm>
#include <cstring>
#include <span>
#include <utility>

namespace platform
{

static_assert(u32(PadButton::Right) == SDL_CONTROLLER_BUTTON_DPAD_RIGHT);
static_assert(u32(PadAxis::RightTrigger) == SDL_CONTROLLER_AXIS_TRIGGERRIGHT);
static_assert(u32(MouseButton::Extra2) == SDL_BUTTON_X2);

namespace
{

struct Pad
{
    static constexpr u32 k_ui32RumbleMs = 60'000; // SDL stops a motor after 65 seconds

    SDL_GameController* m_pController = nullptr;
    SDL_JoystickID m_Instance = -1;
    PadInfo m_Info;
    PadState m_State;
    u32 m_ui32Pressed = 0;                                       // since the last update
    std::array<i16, std::size_t(PadAxis::Count)> m_ai16Pulled{}; // the triggers' farthest since then
    u8 m_ui8Strong = 0;
    u8 m_ui8Weak = 0;
    u64 m_ui64RumbleEnd = 0;

    void NoteAxis(PadAxis a_eAxis, i16 a_i16Value)
    {
        if (a_eAxis == PadAxis::LeftTrigger || a_eAxis == PadAxis::RightTrigger)
            m_ai16Pulled[u32(a_eAxis)] = std::max(m_ai16Pulled[u32(a_eAxis)], a_i16Value);
    }

    void Rumble(u8 a_ui8Strong, u8 a_ui8Weak)
    {
        constexpr u16 k_ui16Scale = 0xFFFF / 0xFF;
        SDL_GameControllerRumble(m_pController, u16(a_ui8Strong * k_ui16Scale), u16(a_ui8Weak * k_ui16Scale),
                                 k_ui32RumbleMs + 1000);
        m_ui64RumbleEnd = SDL_GetTicks64() + k_ui32RumbleMs;
    }
};

// What most pads have in common that SDL doesn't know.
std::string MakeUsualMapping(SDL_Joystick* a_pJoystick)
{
    constexpr const char* k_aszButtons[] = {
        "a",    "b",     "x",         "y",          "leftshoulder", "rightshoulder", "lefttrigger", "righttrigger",
        "back", "start", "leftstick", "rightstick", "guide"};
    constexpr const char* k_aszAxes[] = {"leftx", "lefty", "rightx", "righty"};

    SDL_JoystickGUID guid = SDL_JoystickGetGUID(a_pJoystick);
    guid.data[2] = guid.data[3] = 0; // a checksum of the name, without which mappings are found
    char szGuid[33];
    SDL_JoystickGetGUIDString(guid, szGuid, sizeof(szGuid));
    const char* const szName = SDL_JoystickName(a_pJoystick);
    std::string sName = szName ? szName : "Pad";
    std::ranges::replace(sName, ',', ' ');

    std::string sMapping = std::string(szGuid) + ',' + sName;
    const auto addAll = [&](std::span<const char* const> a_aszNames, char a_Kind, i32 a_i32Count)
    {
        for (i32 i = 0; i < std::min(a_i32Count, i32(a_aszNames.size())); ++i)
            sMapping += ',' + std::string(a_aszNames[u32(i)]) + ':' + a_Kind + std::to_string(i);
    };
    addAll(k_aszButtons, 'b', SDL_JoystickNumButtons(a_pJoystick));
    addAll(k_aszAxes, 'a', SDL_JoystickNumAxes(a_pJoystick));
    if (SDL_JoystickNumHats(a_pJoystick) > 0)
        sMapping += ",dpup:h0.1,dpright:h0.2,dpdown:h0.4,dpleft:h0.8";
    return sMapping;
}

// Not a wheel or a lever: these rest where a stick would be pushed over.
bool BecomesController(i32 a_i32Joystick)
{
    constexpr i32 k_i32FewestButtons = 4;
    constexpr i32 k_i32FewestAxes = 2;
    if (SDL_IsGameController(a_i32Joystick))
        return true;
    const SDL_JoystickType eType = SDL_JoystickGetDeviceType(a_i32Joystick);
    SDL_Joystick* const pJoystick = SDL_JoystickOpen(a_i32Joystick);
    const bool bPad = pJoystick && eType != SDL_JOYSTICK_TYPE_WHEEL && eType != SDL_JOYSTICK_TYPE_FLIGHT_STICK &&
                      eType != SDL_JOYSTICK_TYPE_THROTTLE && SDL_JoystickNumButtons(pJoystick) >= k_i32FewestButtons &&
                      SDL_JoystickNumAxes(pJoystick) >= k_i32FewestAxes &&
                      SDL_GameControllerAddMapping(MakeUsualMapping(pJoystick).c_str()) >= 0;
    SDL_JoystickClose(pJoystick);
    return bPad;
}

class SdlInputDevices : public InputDevices
{
public:
    SdlInputDevices()
    {
        SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1"); // SetActive decides
        m_bStarted = SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER) == 0;
        SDL_AddEventWatch(OnEvent, this);
        OpenNewPads();
    }

    SdlInputDevices(const SdlInputDevices&) = delete;
    SdlInputDevices& operator=(const SdlInputDevices&) = delete;

    ~SdlInputDevices() override
    {
        SDL_DelEventWatch(OnEvent, this);
        for (const Pad& rPad : m_aPads)
            SDL_GameControllerClose(rPad.m_pController);
        if (m_bStarted)
            SDL_QuitSubSystem(SDL_INIT_GAMECONTROLLER);
    }

    void Update() override
    {
        DropLostPads();
        if (m_bPadsCame)
            OpenNewPads();
        for (Pad& rPad : m_aPads)
            UpdatePad(rPad);
        const u32 buttons = TakeButtons(m_Mouse.m_ui32Buttons, m_NextMouse.m_ui32Buttons, m_ui32MousePressed);
        m_Mouse = m_NextMouse;
        m_Mouse.m_ui32Buttons = buttons;
        m_NextMouse.m_i32MoveX = m_NextMouse.m_i32MoveY = 0;
    }

    std::vector<PadInfo> GetPads() override
    {
        std::vector<PadInfo> pads;
        for (const Pad& rPad : m_aPads)
            pads.push_back(rPad.m_Info);
        return pads;
    }

    PadState GetPad(const DeviceId& a_rId) override
    {
        const Pad* const pPad = FindPad(a_rId);
        return pPad ? pPad->m_State : PadState();
    }

    MouseState GetMouse() override { return m_Mouse; }

    void Rumble(const DeviceId& a_rId, u8 a_ui8Strong, u8 a_ui8Weak) override
    {
        Pad* const pPad = FindPad(a_rId);
        if (!pPad || (pPad->m_ui8Strong == a_ui8Strong && pPad->m_ui8Weak == a_ui8Weak))
            return;
        pPad->m_ui8Strong = a_ui8Strong;
        pPad->m_ui8Weak = a_ui8Weak;
        if (m_bActive)
            pPad->Rumble(a_ui8Strong, a_ui8Weak);
    }

    void CaptureMouse(bool a_bCapture) override
    {
        m_bCaptureMouse = a_bCapture;
        SDL_SetRelativeMouseMode(m_bCaptureMouse && m_bActive ? SDL_TRUE : SDL_FALSE);
    }

    void SetActive(bool a_bActive) override
    {
        m_bActive = a_bActive;
        SDL_SetHint(SDL_HINT_AUTO_UPDATE_JOYSTICKS, a_bActive ? "1" : "0"); // or waiting for an event polls the pads
        CaptureMouse(m_bCaptureMouse);
        m_Mouse = m_NextMouse = MouseState();
        m_ui32MousePressed = 0;
        for (Pad& rPad : m_aPads)
        {
            rPad.m_ui32Pressed = 0;
            rPad.Rumble(a_bActive ? rPad.m_ui8Strong : 0, a_bActive ? rPad.m_ui8Weak : 0);
            UpdatePad(rPad);
        }
    }

private:
    Pad* FindPad(const DeviceId& a_rId)
    {
        const auto it = std::ranges::find(m_aPads, a_rId, [](const Pad& a_rPad) { return a_rPad.m_Info.m_Id; });
        return it == m_aPads.end() ? nullptr : &*it;
    }

    Pad* FindInstance(SDL_JoystickID a_Instance)
    {
        const auto it = std::ranges::find(m_aPads, a_Instance, &Pad::m_Instance);
        return it == m_aPads.end() ? nullptr : &*it;
    }

    void DropLostPads()
    {
        for (std::size_t i = m_aPads.size(); i-- > 0;)
        {
            if (SDL_GameControllerGetAttached(m_aPads[i].m_pController))
                continue;
            const DeviceId id = m_aPads[i].m_Info.m_Id;
            SDL_GameControllerClose(m_aPads[i].m_pController);
            m_aPads.erase(m_aPads.begin() + std::ptrdiff_t(i));
            m_bPadsCame = true; // a fifth one may have waited
            if (m_OnPadRemoved)
                m_OnPadRemoved(id);
        }
    }

    void OpenNewPads()
    {
        m_bPadsCame = false;
        for (i32 i = 0; i < SDL_NumJoysticks() && m_aPads.size() < k_MaximumPads; ++i)
        {
            if (FindInstance(SDL_JoystickGetDeviceInstanceID(i)) || !BecomesController(i))
                continue;
            Pad pad;
            pad.m_pController = SDL_GameControllerOpen(i);
            if (!pad.m_pController)
                continue;
            pad.m_Instance = SDL_JoystickGetDeviceInstanceID(i);
            pad.m_Info = Describe(pad.m_pController);
            UpdatePad(pad);
            m_aPads.push_back(pad);
            if (m_OnPadAdded)
                m_OnPadAdded(pad.m_Info.m_Id);
        }
    }

    PadInfo Describe(SDL_GameController* a_pController)
    {
        PadInfo info;
        const char* const szName = SDL_GameControllerName(a_pController);
        info.m_sName = szName ? szName : "";
        for (i32 i = 0; i < i32(PadButton::Count); ++i)
            info.m_i32ButtonCount += SDL_GameControllerHasButton(a_pController, SDL_GameControllerButton(i));
        info.m_bLeftStick = SDL_GameControllerHasAxis(a_pController, SDL_CONTROLLER_AXIS_LEFTX);
        info.m_bRightStick = SDL_GameControllerHasAxis(a_pController, SDL_CONTROLLER_AXIS_RIGHTX);

        // The same for all pads of a kind, so the last byte also counts the equal ones that are there.
        const SDL_JoystickGUID guid = SDL_JoystickGetGUID(SDL_GameControllerGetJoystick(a_pController));
        std::memcpy(info.m_Id.m_aui8Bytes.data(), guid.data, sizeof(guid.data));
        while (FindPad(info.m_Id))
            ++info.m_Id.m_aui8Bytes.back();
        return info;
    }

    void UpdatePad(Pad& a_rPad)
    {
        const PadState before = std::exchange(a_rPad.m_State, {.m_bConnected = true});
        const auto pulled = std::exchange(a_rPad.m_ai16Pulled, {});
        if (!m_bActive)
            return;
        u32 down = 0;
        for (u32 i = 0; i < u32(PadButton::Count); ++i)
            if (SDL_GameControllerGetButton(a_rPad.m_pController, SDL_GameControllerButton(i)))
                down |= 1u << i;
        a_rPad.m_State.m_ui32Buttons = TakeButtons(before.m_ui32Buttons, down, a_rPad.m_ui32Pressed);
        for (u32 i = 0; i < u32(PadAxis::Count); ++i)
        {
            const i16 value = SDL_GameControllerGetAxis(a_rPad.m_pController, SDL_GameControllerAxis(i));
            a_rPad.m_State.m_ai16Axes[i] = pulled[i] > 0 && pulled[i] > before.m_ai16Axes[i] ? pulled[i] : value;
        }
        if ((a_rPad.m_ui8Strong || a_rPad.m_ui8Weak) && SDL_GetTicks64() > a_rPad.m_ui64RumbleEnd)
            a_rPad.Rumble(a_rPad.m_ui8Strong, a_rPad.m_ui8Weak);
    }

    // Called as events arrive, while the window takes them.
    static i32 SDLCALL OnEvent(void* a_pSelf, SDL_Event* a_pEvent)
    {
        static_cast<SdlInputDevices*>(a_pSelf)->ServeEvent(*a_pEvent);
        return 0;
    }

    void ServeEvent(const SDL_Event& a_rEvent)
    {
        if (a_rEvent.type == SDL_JOYDEVICEADDED)
            m_bPadsCame = true;
        if (!m_bActive)
            return;
        switch (a_rEvent.type)
        {
        case SDL_CONTROLLERBUTTONDOWN:
            if (Pad* const pPad = FindInstance(a_rEvent.cbutton.which))
                pPad->m_ui32Pressed |= 1u << a_rEvent.cbutton.button;
            break;
        case SDL_CONTROLLERAXISMOTION:
            if (Pad* const pPad = FindInstance(a_rEvent.caxis.which))
                pPad->NoteAxis(PadAxis(a_rEvent.caxis.axis), a_rEvent.caxis.value);
            break;
        case SDL_MOUSEMOTION:
            m_NextMouse.m_i32MoveX += a_rEvent.motion.xrel;
            m_NextMouse.m_i32MoveY += a_rEvent.motion.yrel;
            PlacePointer(a_rEvent.motion);
            break;
        case SDL_MOUSEBUTTONDOWN:
            m_ui32MousePressed |= SDL_BUTTON(a_rEvent.button.button);
            m_NextMouse.m_ui32Buttons |= SDL_BUTTON(a_rEvent.button.button);
            break;
        case SDL_MOUSEBUTTONUP:
            m_NextMouse.m_ui32Buttons &= ~u32(SDL_BUTTON(a_rEvent.button.button));
            break;
        case SDL_WINDOWEVENT:
            if (a_rEvent.window.event == SDL_WINDOWEVENT_LEAVE)
                m_NextMouse.m_bInWindow = false;
            break;
        default:
            break;
        }
    }

    void PlacePointer(const SDL_MouseMotionEvent& a_rMotion)
    {
        i32 width = 0;
        i32 height = 0;
        if (SDL_Window* const pWindow = SDL_GetWindowFromID(a_rMotion.windowID))
            SDL_GetWindowSize(pWindow, &width, &height);
        m_NextMouse.m_bInWindow = width > 0 && height > 0;
        if (m_NextMouse.m_bInWindow)
        {
            m_NextMouse.m_fX = (f32(a_rMotion.x) + 0.5f) / f32(width);
            m_NextMouse.m_fY = (f32(a_rMotion.y) + 0.5f) / f32(height);
        }
    }

    std::vector<Pad> m_aPads;
    bool m_bStarted = false;
    bool m_bPadsCame = false;
    bool m_bActive = true;
    bool m_bCaptureMouse = false;
    u32 m_ui32MousePressed = 0; // since the last update
    MouseState m_Mouse;
    MouseState m_NextMouse; // what events say since the last update
};

} // namespace

std::unique_ptr<InputDevices> CreateInputDevices()
{
    return std::make_unique<SdlInputDevices>();
}

} // namespace platform
