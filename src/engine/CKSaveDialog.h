#pragma once

// What saving and loading, of levels too, say to the player. While one of these exists, streaming and films can't
// interrupt with system messages.

#include "core/CKTypes.h"

class CKLocText;

// Numbers of the program's texts.
enum class CKSaveText : i32
{
    None = -1,
    ProbeFailed = 300,
    NoSpace = 301,
    AskCreate = 304,
    NoData = 305,
    OptionsCut = 306,
    Damaged = 307,
    OtherVersion = 308,
    AskReplaceUnreadable = 309,
    DamagedLevel = 310,
    LevelsCut = 311,
    LevelTooLarge = 312,
    NoSpaceAtStart = 316,
    Loaded = 331,
    Saved = 332,
    Erased = 333,
    AskSave = 345,
    AskLoad = 346,
    AskOverwrite = 347,
    AskSaveOptions = 349,
    AskErase = 350,
    ReadError = 361,
    WriteError = 362,
    EraseError = 366,
    AskGiveUpSave = 376,
    AskGiveUpLoad = 377,
    AskGiveUpErase = 378,
    Saving = 401,
    Loading = 402,
    Erasing = 404,
    ReadingOptions = 405,
    OtherFile = 450,
};

class CKSaveDialog
{
public:
    CKSaveDialog();
    ~CKSaveDialog();
    CKSaveDialog(const CKSaveDialog&) = delete;
    CKSaveDialog& operator=(const CKSaveDialog&) = delete;

    // These wait for the player.
    bool Confirm(const CKLocText* a_pQuestion) const; // yes is preselected
    bool Allows(CKSaveText a_eQuestion) const;        // no is, and holds when the save device goes
    bool WantsRetry(CKSaveText a_eQuestion) const;    // never while the game ends, or can't ask
    void Tell(CKSaveText a_eMessage) const;
    void TellNoSpaceAtStart() const; // for half a minute at the most

    // A notice stays while the work goes on.
    void ShowNotice(CKSaveText a_eNotice) const;
    void EndNotice() const; // when it could be read
    void Close() const;     // at once

private:
    const bool m_bAllowedGroupA;
};
