#pragma once

// A film that a page shows in its own place, while words are read over it. The page is hidden only as long as it really
// plays; whoever presses "back" or "start" has it back at once.

#include "core/CKTypes.h"

class CKInterfaceButton;
class CKMenuInterfaceBase;
class CKSekensLauncherCpnt;
class CKVideoPlayerBase;

class CKPageFilm
{
public:
    explicit CKPageFilm(CKMenuInterfaceBase& a_rPage) : m_rPage(a_rPage) {}

    static CKVideoPlayerBase* FindFilm(const CKInterfaceButton& a_rButton); // that a press starts; null: none
    // The button has just been pressed. Its words are found by their number.
    void Follow(const CKInterfaceButton& a_rButton, u32 a_ui32Words);
    void Update();                           // once a frame
    void Forget();                           // the page comes or goes
    bool IsShown() const { return m_pFilm; } // in place of the page

    CKSekensLauncherCpnt* m_pWords = nullptr;

private:
    void ShowPage();

    CKMenuInterfaceBase& m_rPage;
    CKVideoPlayerBase* m_pFilm = nullptr;
    u32 m_ui32Words = 0;
};
