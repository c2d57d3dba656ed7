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
    // Of a note, by how far it is from the middle: -1 is the one before, 1 the next.
    struct NoteLook
    {
        f32 m_fPlace; // beside the middle, in heights of the picture
        f32 m_fScale;
        u8 m_ui8Alpha;
    };

    CKQ4InGameSoundActivator();
    void TransferBody(CKBodyIo& a_rIo) override;
    void Update(CKStatePhase a_ePhase, u8 a_ui8Other) override;

    void SetNoteSequence(std::span<const u8> a_aNotes); // what is too long is cut
    void SetNoteProgress(u32 a_ui32Index);              // scrolls there
    void ShowEnd();                                     // back to the first one
    void Hide();
    bool IsRewinding() const { return m_bRewinding; } // the end is being shown
    NoteLook GetLook(f32 a_fFromMiddle, bool a_bPlayed) const;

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
    void ShowNotes();
    void PlaceNotes();
    void Scroll(f32 a_fSeconds);

    std::array<u8, k_LongestSequence> m_aui8Notes = {};
    u32 m_ui32NoteCount = 0;
    u32 m_ui32Index = 0; // in the middle
    u32 m_ui32Target = 0;
    f32 m_fWay = 0.0f; // from there: towards later notes below 0
    f32 m_fSpeed = 0.0f;
    bool m_bRewinding = false;
};

// Those of the contests, one for each player.
class CKQ4InGameSoundActivatorYDLeft : public CKClass<CKQ4InGameSoundActivatorYDLeft, CKQ4InGameSoundActivator, 12, 462>
{
};

class CKQ4InGameSoundActivatorYDRight
    : public CKClass<CKQ4InGameSoundActivatorYDRight, CKQ4InGameSoundActivator, 12, 463>
{
};
