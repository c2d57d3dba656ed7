#include "input/CKInputDevices.h"

#include <algorithm>
#include <cmath>

// The mouse stands in for a stick, so its speed counts: the same sweep turns the view as far at every frame rate.
static u8 GetMotionLevel(f32 a_fPixels, f32 a_fSeconds)
{
    constexpr f32 k_fPixelsPerSecond = 5.0f; // for each level
    constexpr f32 k_fShortestFrame = 0.001f;
    if (a_fPixels <= 0.0f)
        return 0;
    const f32 level = a_fPixels / std::max(a_fSeconds, k_fShortestFrame) / k_fPixelsPerSecond;
    return u8(std::clamp(std::round(level), 1.0f, f32(CKInputCodes::k_ui8Full)));
}

void CKInputDevices::FeedKey(platform::Key a_eKey, bool a_bDown)
{
    if (a_eKey == platform::Key::None || a_eKey >= platform::Key::Count)
        return;
    const u32 code = u32(a_eKey);
    if (a_bDown && !m_KeysDown[code])
        m_KeysPressed.set(code);
    m_KeysDown[code] = a_bDown;
}

void CKInputDevices::Poll(platform::InputDevices& a_rPlatform, bool a_bFreePointer, f32 a_fSeconds)
{
    m_ui8Activity = 0;
    const platform::MouseState mouse = a_rPlatform.GetMouse();
    ReadKeys();
    ReadMouse(mouse, a_fSeconds);
    for (CKPadDevice& rPad : m_aPads)
    {
        rPad.Read(a_rPlatform.GetPad(rPad.m_Guid));
        if (rPad.m_Buttons.IsAnyDown() || rPad.m_HalfAxes.IsAnyDown())
            m_ui8Activity |= k_PadUsed;
    }
    PlacePointer(mouse, a_bFreePointer);
}

void CKInputDevices::ReadKeys()
{
    m_KeysPolled = platform::TakeButtons(m_KeysPolled, m_KeysDown, m_KeysPressed);
    for (u32 i = 0; i < m_Keys.GetCount(); ++i)
        m_Keys.SetDown(i, m_KeysPolled[i]);
    if (m_KeysPolled.any())
        m_ui8Activity |= k_KeyboardUsed;
}

void CKInputDevices::ReadMouse(const platform::MouseState& a_rMouse, f32 a_fSeconds)
{
    for (u32 i = u32(platform::MouseButton::Left); i < m_MouseButtons.GetCount(); ++i)
        m_MouseButtons.SetDown(i, a_rMouse.IsDown(platform::MouseButton(i)));

    const f32 right = f32(a_rMouse.m_i32MoveX);
    const f32 down = f32(a_rMouse.m_i32MoveY);
    const f32 afPixels[] = {-right, right, -down, down};
    for (u32 i = 0; i < m_MouseMotion.GetCount(); ++i)
        m_MouseMotion.SetLevel(i, GetMotionLevel(afPixels[i], a_fSeconds));

    if (m_MouseButtons.IsAnyDown() || m_MouseMotion.IsAnyDown())
        m_ui8Activity |= k_MouseUsed;
}

void CKInputDevices::PlacePointer(const platform::MouseState& a_rMouse, bool a_bFree)
{
    const auto isTouched = [](const CKPadDevice& a_rPad)
    { return a_rPad.m_Buttons.IsAnyNew() || a_rPad.m_HalfAxes.IsAnyNew(); };
    if (!a_bFree || !a_rMouse.m_bInWindow || m_Keys.IsAnyNew() || std::ranges::any_of(m_aPads, isTouched))
        m_vPointer = k_vOffScreen;
    else if (m_ui8Activity & k_MouseUsed)
        m_vPointer = {a_rMouse.m_fX, 1.0f - a_rMouse.m_fY};
}

// Null for an unbound kind.
template <class Self>
auto* CKInputDevices::FindCodes(Self& a_rSelf, CKInputBinding::Kind a_eKind, u32 a_ui32Player)
{
    auto& rPad = a_rSelf.m_aPads[a_ui32Player];
    const std::array apByKind = {&a_rSelf.m_Keys, &rPad.m_Buttons, &rPad.m_HalfAxes, &a_rSelf.m_MouseButtons,
                                 &a_rSelf.m_MouseMotion};
    return a_eKind < apByKind.size() ? apByKind[a_eKind] : nullptr;
}

u8 CKInputDevices::GetLevel(CKInputBinding a_Binding, u32 a_ui32Player, CKControlGroup a_eGroup) const
{
    const CKInputCodes* pCodes = FindCodes(*this, a_Binding.m_eKind, a_ui32Player);
    return pCodes ? pCodes->GetLevel(a_Binding.m_ui16Code, a_eGroup) : 0;
}

void CKInputDevices::IgnoreUntilReleased(CKInputBinding a_Binding, u32 a_ui32Player, CKControlGroup a_eGroup)
{
    if (CKInputCodes* pCodes = FindCodes(*this, a_Binding.m_eKind, a_ui32Player))
        pCodes->IgnoreUntilReleased(a_Binding.m_ui16Code, 1 << a_eGroup);
}

void CKInputDevices::IgnoreAllUntilReleased(u32 a_ui32GroupMask)
{
    for (CKInputCodes* pCodes : {&m_Keys, &m_MouseButtons, &m_MouseMotion})
        pCodes->IgnoreAllUntilReleased(a_ui32GroupMask);
    for (CKPadDevice& rPad : m_aPads)
        for (CKInputCodes* pCodes : {&rPad.m_Buttons, &rPad.m_HalfAxes})
            pCodes->IgnoreAllUntilReleased(a_ui32GroupMask);
}

void CKInputDevices::Clear()
{
    m_KeysPressed.reset();
    ReadKeys(); // those that went down since the last poll are ignored as well
    IgnoreAllUntilReleased(CKInputCodes::k_ui32AllGroups);
    m_ui8Activity = 0;
}
