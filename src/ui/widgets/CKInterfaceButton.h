#pragma once

// A push button of a menu page: a caption and three pictures, which grow and change with its state. What a press does
// stands in the state's look: a place to go, another page, films, texts.

#include "ui/widgets/CKInterfaceWidgetBase.h"
#include "ui/widgets/CKWidgetLooks.h"

class CKGameSpawnPoint;

class CKInterfaceButton : public CKClass<CKInterfaceButton, CKInterfaceWidgetBase, 12, 396>
{
public:
    enum State : u8
    {
        k_Idle,
        k_IdleDisabled,
        k_Focused,
        k_FocusedDisabled, // focused or pressed
        k_Pressed,
        k_StateCount
    };
    static constexpr std::size_t k_PictureCount = 3;
    static constexpr std::size_t k_MainPicture = 1; // the others follow it, and the caption fills it
    static constexpr u8 k_ui8NoShortcut = 0xFF;

    struct Look
    {
        void TransferBody(CKBodyIo& a_rIo);

        CKColour m_TextColor = {255, 255, 255, 255};
        CKLocTextAccessor* m_pText = nullptr;
        std::array<CKPictureLook, k_PictureCount> m_aPictures;
        std::vector<CKGameSpawnPoint*> m_apTargets; // places to go; null: where the player's game goes on
        std::vector<u8> m_aui8Screens;              // pages to open
        CKWidgetActions m_Actions;
        CParticlesNodeFx* m_pParticles = nullptr; // one of them when the state begins
    };

    void TransferBody(CKBodyIo& a_rIo) override;

    void Open(bool a_bFocused) override;
    void Close() override;
    void Update(f32 a_fSeconds) override;
    void RequestState(u8 a_ui8Request) override;
    void SetPosition(const CKVector2& a_vPosition) override;
    void ApplyFade(bool a_bIdle) override;
    void Show() override;
    void Hide() override;
    void RestartAppearance() override;
    bool IsAppearanceDelayOver() const override { return m_fDelayLeft <= 0.0f; }
    void Render(const CKTimer& a_rTimer) override;
    bool IsAt(const CKVector2& a_vPointer) const override;
    void SetDisabled(bool a_bDisabled) override;
    f32 GetAppearanceDelay() const override { return m_fAppearanceDelay; }
    void SetAppearanceDelay(f32 a_fSeconds) override { m_fAppearanceDelay = a_fSeconds; }

    f32 m_fItemSpeed = 1.0f; // at which the main picture's width changes
    std::array<Look, k_StateCount> m_aStates;
    f32 m_fAppearanceDelay = 0.0f; // until the pictures move
    CWidget2dBase* m_pTextWidget = nullptr;
    std::array<CWidget2dBase*, k_PictureCount> m_apPictures = {};
    CKSoundList* m_pSoundList = nullptr;      // focus, refusal, press
    u8 m_ui8ShortcutAction = k_ui8NoShortcut; // a menu action that presses it from anywhere on the page
    bool m_bKeepCaption = false;              // whatever the states' looks say
    bool m_bNoActions = false;

private:
    void SetState(u8 a_ui8State);
    void RunStateActions(u8 a_ui8State);
    void GoThere(const Look& a_rLook) const;

    std::array<CKGrowingSize, k_PictureCount> m_aSizes;
    f32 m_fDelayLeft = 0.0f;
};
