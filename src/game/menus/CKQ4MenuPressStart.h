#pragma once

// The title: waits for anybody to press a button, and shows a film to those who don't.

#include "ui/menu/CKMenuInterfaceBase.h"

class CColorizedScreenData;
class CColorizedScreenFx;
class CKLocText;
class CKLocTextAccessor;
class CKVideoPlayerBase;

class CKQ4MenuPressStart : public CKClass<CKQ4MenuPressStart, CKMenuInterfaceBase, 12, 437>
{
public:
    enum Bound : u8
    {
        k_Prompt,
        k_BoundCount
    };
    enum OutMessage : u8
    {
        k_MoviePrompt = 2, // a text
        k_OutCount
    };
    enum Text : u8 // of the page's own
    {
        k_PromptText = 1,
        k_MoviePromptText,
    };

    CKQ4MenuPressStart();
    void TransferBody(CKBodyIo& a_rIo) override;
    void Update(CKStatePhase a_ePhase, u8 a_ui8Other) override;

    CKVideoPlayerBase* m_pTitleVideo = nullptr; // behind the title
    CColorizedScreenFx* m_pOverlay = nullptr;   // fades it in and out
    CColorizedScreenData* m_pFadeIn = nullptr;
    CColorizedScreenData* m_pFadeOut = nullptr;
    CKLocTextAccessor* m_pTexts = nullptr;

private:
    void Enter();
    void Leave();
    void Wait();
    void FadeOut() const;
    void StartAttractVideo();
    void WatchAttractVideo();
    void PlayTitleVideo() const;
    void StartFade(CColorizedScreenData* a_pFade) const;
    void WritePrompts() const;
    void WriteMoviePrompt(const CKLocText* a_pText) const;
    static bool IsPressed();

    f32 m_fWaitTime = 0.0f;     // seconds until the film begins; it plays once they are over
    f32 m_fReminderTime = 0.0f; // until the film says which button to press
    bool m_bLeaving = false;
};
