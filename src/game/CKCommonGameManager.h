#pragma once

// What drives the game from frame to frame.

#include "engine/CKGameManagerBase.h"

class CKCommonGameManager : public CKClass<CKCommonGameManager, CKGameManagerBase, 12, 236>
{
public:
    void StartGame() override;
    void Update(const CKTimer& a_rTimer) override;
    void OnLevelStart() override;
    void OnLevelRestart() override;
    void RequestSaveIfAllowed(bool a_bAutomatic, bool a_bQuiet) override { RequestSave(a_bQuiet); }
    bool IsInPlay() const override;
    void OnPadAdded(u32 a_ui32Player) override;

    CKVector2 GetViewStick() override; // the first player's second stick
    bool IsInvertX() const { return m_CurrentOptions.m_bGameFlag1; }
    bool IsInvertY() const { return m_CurrentOptions.m_bGameFlag2; }

    bool m_bRestartPending = false; // the level begins again at the current spawn point, as soon as the world runs

protected:
    bool RunProfileSelection(ProfileMode a_eMode, ProfileChoice& a_rChoice) override;
    void FillDefaultOptions(bool a_bWithLanguage) override;
    void ApplyGameOptions(CKGameOptions& a_rOptions, bool a_bFinal) override;

private:
    void ResetPadDefaults();
    void ResetDisplayDefaults();
    i32 GetDefaultVideoMode();
    void ApplyVideoMode(CKGameOptions& a_rOptions);

    bool m_bBooting = false; // the saved options are still to be read, which takes a level
    std::optional<i32> m_i32DisplayModeIndex;
};
