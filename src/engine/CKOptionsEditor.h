#pragma once

// The game's options: those in force, and those that a menu edits, which show at once.

#include "engine/CKGameOptions.h"

#include <optional>

class CKBodyIo;
class CKGameManagerBase;

class CKOptionsEditor
{
public:
    static constexpr i32 k_i32NoLanguage = -1;

    explicit CKOptionsEditor(CKGameManagerBase& a_rGame) : m_rGame(a_rGame) {}
    void TransferBody(CKBodyIo& a_rIo);

    void SetDefaults(bool a_bWithLanguage);
    void ApplyDefaults(bool a_bWithLanguage);
    void ApplyCurrent() { Apply(m_Current, true); }

    void BeginEditing();
    void Preview() { Apply(m_Edited, false); }
    void ResetEdited(); // all but the language
    void Commit();
    void Cancel() { ApplyCurrent(); }

    void CycleLanguage(bool a_bBackwards);
    void CycleSpeakerMode(bool a_bBackwards);
    void CycleAspect(bool a_bBackwards); // among those that have a video mode; no preview
    static void CyclePadAssignment(CKGameOptions::PadGuid& a_rMine, CKGameOptions::PadGuid& a_rOther,
                                   bool a_bBackwards);
    void ToggleVibration();
    void ToggleSubtitles() { Toggle(m_Edited.m_bSubtitles); }
    void ToggleGameFlag1() { Toggle(m_Edited.m_bGameFlag1); }
    void ToggleGameFlag2() { Toggle(m_Edited.m_bGameFlag2); }
    void ShiftDisplayX(i32 a_i32Steps) { Shift(m_Edited.m_i32ScreenShiftX, a_i32Steps); }
    void ShiftDisplayY(i32 a_i32Steps) { Shift(m_Edited.m_i32ScreenShiftY, a_i32Steps); }

    // The first video mode of this shape that is fit for playing, from an index on.
    static std::optional<i32> FindDisplayMode(bool a_bBackwards, i32 a_i32Start, i32 a_i32Aspect);
    static i32 GetAspectIndex(i32 a_i32Width, i32 a_i32Height);

    CKGameOptions m_Current; // saved
    CKGameOptions m_Edited;
    CKGameOptions m_Snapshot;                 // from when the editing began
    i32 m_i32SavedLanguage = k_i32NoLanguage; // none: no options were read

private:
    void FillDefaults(bool a_bWithLanguage); // into the edited ones
    void Apply(CKGameOptions& a_rOptions, bool a_bFinal);
    void Toggle(bool& a_rbOption);
    void Shift(i32& a_ri32Shift, i32 a_i32Steps);

    CKGameManagerBase& m_rGame;
};
