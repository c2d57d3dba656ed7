#pragma once

// A row of notes that scrolls along while a player repeats them.

#include "platform/gfx/Texture.h"
#include "ui/menu/CKMenuInterfaceBase.h"

#include <span>

class CKQ4InGameSoundActivator : public CKClass<CKQ4InGameSoundActivator, CKMenuInterfaceBase, 12, 373>
{
public:
    static constexpr std::size_t k_LongestSequence = 32;
    static constexpr std::size_t k_NoteKinds = 5;
    enum Bound : u8
    {
        k_CentreNote = 5,
        k_NoteIcons = 11,
        k_BoundCount
    };
    enum Out : u8
    {
        k_Show = 1,
        k_Hide,
        k_OutCount = 4
    };
    enum In : u8
    {
        k_IsGone = 6,
        k_IsThere,
        k_InCount
    };
    enum State : u8
    {
        k_OnDisplay = 1 << 0,
        k_InProgress = 1 << 1,
        k_Rewinding = 1 << 3, // the end is being shown
    };

    CKQ4InGameSoundActivator();
    void TransferBody(CKBodyIo& a_rIo) override;

    void SetNoteSequence(std::span<const u8> a_aNotes);
    void SetNoteProgress(u32 a_ui32Index);
    void ShowEnd();
    void Hide();
    u8 GetState() const { return m_ui8State; }

    std::array<gfx::Ref<gfx::Texture>, k_NoteKinds> m_apNoteTextures;
    f32 m_fFarScale = 1.0f;
    f32 m_fNearScale = 1.0f; // of the neighbours of the centre
    f32 m_fCentreScale = 1.0f;
    f32 m_fNoteSpacing = 0.0f;
    f32 m_fNearGap = 0.0f;
    f32 m_fCentreGap = 0.0f;
    u8 m_ui8DimAlpha = 0; // of notes that are over
    f32 m_fStartSpeed = 0.0f;
    f32 m_fProgressSpeed = 0.0f;
    f32 m_fEndSpeed = 0.0f;

private:
    u8 m_ui8State = 0; // State
};

// Those of the contests, one for each player.
class CKQ4InGameSoundActivatorYDLeft : public CKClass<CKQ4InGameSoundActivatorYDLeft, CKQ4InGameSoundActivator, 12, 462>
{
};

class CKQ4InGameSoundActivatorYDRight
    : public CKClass<CKQ4InGameSoundActivatorYDRight, CKQ4InGameSoundActivator, 12, 463>
{
};
