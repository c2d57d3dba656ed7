#include "input/CKInput.h"

#include "core/CKBodyIo.h"
#include "core/CKYellowPages.h"
#include "engine/CKSavingManager.h"
#include "render/CManager2dBase.h"

#include <algorithm>
#include <utility>

namespace
{
constexpr u8 k_ui8BodyVersion = 1;
constexpr u32 k_ui32FirstMenuIcon = 100;

bool IsKeyOrUnbound(CKInputBinding a_Binding)
{
    return !a_Binding.IsBound() ||
           (a_Binding.m_eKind == CKInputBinding::k_Key && a_Binding.m_ui16Code < u16(platform::Key::Count));
}
} // namespace

void CKInput::SelectBindingSlot(u32 a_ui32Slot)
{
    ForControls([=](CKInputControl& a_rControl) { a_rControl.SelectBindingSlot(a_ui32Slot); });
    if (CManager2dBase::Get())
        CManager2dBase::Get()->OnTextsChanged();
}

void CKInput::RestoreDefaultKeys(u32 a_ui32Player)
{
    for (CKInputControl& rControl : m_aSets[k_GameControls].m_Actions.m_aControls)
        if (CKInputControl* const pControl = &rControl; rControl.m_ui8Player == a_ui32Player)
            ExchangeKeys({&pControl, 1}, rControl.m_aSlots[CKInputControl::k_DefaultKeySlot]);
}

CKInput::RebindResult CKInput::CaptureRebind(bool a_bSecondPlayer, std::span<CKInputControl* const> a_apControls)
{
    // A key that is new in a capture's first frame is the one that began it.
    const bool bGoesOn = std::exchange(m_LastCaptureFrame, m_ui32Frame) == m_ui32Frame - 1;
    const std::optional<platform::Key> key = FindNewKey();
    if (!bGoesOn || !key || a_apControls.empty())
        return k_Waiting;

    m_LastCaptureFrame.reset();
    m_Devices.IgnoreUntilReleased(*key, 0, k_MenuControls);
    ResetIgnoredControls();
    return Rebind(a_bSecondPlayer, a_apControls, *key);
}

// Escape cancels a capture, so nobody can have it.
std::optional<platform::Key> CKInput::FindNewKey() const
{
    for (u32 i = 0; i < m_Devices.m_Keys.GetCount(); ++i)
        if (m_Devices.m_Keys.IsNew(i) && platform::Key(i) != platform::Key::Escape)
            return platform::Key(i);
    return std::nullopt;
}

// The menus' keys are in nobody's way.
CKInput::RebindResult CKInput::Rebind(u32 a_ui32Player, std::span<CKInputControl* const> a_apControls,
                                      CKInputBinding a_Key)
{
    for (const CKInputControl& rControl : m_aSets[k_GameControls].m_Actions.m_aControls)
        if (rControl.m_aSlots[CKInputControl::k_OwnKeySlot] == a_Key && rControl.m_ui8Player != a_ui32Player &&
            std::ranges::find(a_apControls, &rControl) == a_apControls.end())
            return k_KeyRefused;
    ExchangeKeys(a_apControls, a_Key);
    return k_KeyTaken;
}

// Whoever has the key gets the controls' old one, so that no key ever does two things.
void CKInput::ExchangeKeys(std::span<CKInputControl* const> a_apControls, CKInputBinding a_Key)
{
    const CKInputBinding oldKey = a_apControls.front()->m_aSlots[CKInputControl::k_OwnKeySlot];
    if (a_Key.IsBound())
        for (CKInputControl& rControl : m_aSets[k_GameControls].m_Actions.m_aControls)
            if (rControl.m_aSlots[CKInputControl::k_OwnKeySlot] == a_Key)
                rControl.SetOwnKey(oldKey);
    for (CKInputControl* pControl : a_apControls)
        pControl->SetOwnKey(a_Key);
}

// The options are read before any level is, so only an id can lead here.
const CKUniqueId* CKInput::GetUid() const
{
    static constexpr CKUniqueId k_Uid(k_FullClassId, 0, 0, 0x54504E49);
    return &k_Uid;
}

void CKInput::RegisterForSave(CKLoadContext a_eSave)
{
    if (a_eSave == CKLoadContext::Options)
        Pages().m_pSavingManager->AddObject(this);
}

void CKInput::TransferBody(CKBodyIo& a_rIo)
{
    if (!a_rIo.IsIn(CKLoadContext::Game) && !a_rIo.IsIn(CKLoadContext::Options))
        return;
    if (a_rIo.IsReading() && a_rIo.GetBytesLeft() == 0)
        return;
    u8 version = k_ui8BodyVersion;
    a_rIo.Fields(version);
    if (version == k_ui8BodyVersion && a_rIo.IsIn(CKLoadContext::Options))
        TransferOwnKeys(a_rIo);
}

std::vector<CKInputBinding> CKInput::GetOwnKeys()
{
    std::vector<CKInputBinding> aKeys;
    ForControls([&](CKInputControl& a_rControl)
                { aKeys.push_back(a_rControl.m_aSlots[CKInputControl::k_OwnKeySlot]); });
    return aKeys;
}

// All of them or none: half of a layout could leave two actions on one key. Nobody chooses the menus' own ones.
void CKInput::SetOwnKeys(std::span<const CKInputBinding> a_aKeys)
{
    if (a_aKeys.size() != GetOwnKeys().size())
        return;
    auto key = a_aKeys.begin();
    for (CKInputControl& rControl : m_aSets[k_GameControls].m_Actions.m_aControls)
        rControl.SetOwnKey(*key++);
}

void CKInput::TransferOwnKeys(CKBodyIo& a_rIo)
{
    std::vector<CKInputBinding> aKeys = GetOwnKeys();
    a_rIo.CountedRecords<u16>(aKeys, [](CKBodyIo& a_rKeyIo, CKInputBinding& a_rKey)
                              { a_rKeyIo.Fields(a_rKey.m_eKind, a_rKey.m_ui16Code); });
    if (a_rIo.IsReading() && !a_rIo.IsDamaged() && std::ranges::all_of(aKeys, IsKeyOrUnbound))
        SetOwnKeys(aKeys);
}

std::optional<CKInputIconFrame> CKInput::GetInputIconFrame(u32 a_ui32Key) const
{
    const CKControlGroup eGroup = a_ui32Key < k_ui32FirstMenuIcon ? k_GameControls : k_MenuControls;
    const u32 action = eGroup == k_GameControls ? a_ui32Key : a_ui32Key - k_ui32FirstMenuIcon;
    if (action >= m_aSets[eGroup].m_ui32RowSize)
        return std::nullopt;
    return CKInputIconFrame{m_aSets[eGroup].m_ui32NameHash, eGroup, action};
}

u16 CKInput::GetActionIconGlyph(u32 a_ui32SetHash, u32 a_ui32Action, u32 a_ui32Variant) const
{
    const i32 set = FindMappingSetByHash(a_ui32SetHash);
    if (set == k_i32NotFound)
        return k_ui16NoGlyph;
    const CKInputControl* pControl = m_aSets[u32(set)].m_Actions.GetActionControl(a_ui32Action);
    return pControl ? GetGlyph(*pControl, a_ui32Variant) : k_ui16NoGlyph;
}

u16 CKInput::GetActionIconGlyphAt(i32 a_i32Set, u32 a_ui32Action, u32 a_ui32Pad, u32 a_ui32Variant) const
{
    if (u32(a_i32Set) >= m_aSets.size())
        return k_ui16NoGlyph;
    const CKInputMappingSet& rSet = m_aSets[u32(a_i32Set)];
    const u32 row = a_ui32Action < rSet.m_ui32RowSize ? a_ui32Pad : 0; // higher numbers include the row
    const CKInputControl* pControl = rSet.m_Actions.GetActionControl(row * rSet.m_ui32RowSize + a_ui32Action);
    return pControl ? pControl->m_aSlots[CKInputControl::k_MirrorSlot].GetGlyph(a_ui32Variant) : k_ui16NoGlyph;
}

u16 CKInput::GetGlyph(const CKInputControl& a_rControl, u32 a_ui32Variant) const
{
    const bool bOnKeyboard = m_abOnKeyboard[a_rControl.m_ui8Player] || !GetPad(a_rControl.m_ui8Player).m_bConnected;
    const CKInputBinding key = a_rControl.m_aSlots[CKInputControl::k_MirrorSlot];
    return (bOnKeyboard && key.IsBound() ? key : a_rControl.GetActiveBinding()).GetGlyph(a_ui32Variant);
}
