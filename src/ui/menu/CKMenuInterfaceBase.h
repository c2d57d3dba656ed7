#pragma once

// Base of the menu pages, the displays and the message box: a movie, the widgets on it, and whoever moves among them.
// A screen is a class that says how long its tables are and overrides what it does beyond the common:
//
//     class CKQ4MenuStatistic : public CKClass<CKQ4MenuStatistic, CKMenuInterfaceBase, 12, 445>
//     {
//     public:
//         CKQ4MenuStatistic() : CKClass({.m_ui8Screen = Screen::k_Statistic, .m_ui32BoundObjects = 11}) {}
//         u8 Update(CKStatePhase a_ePhase, u8 a_ui8Other) override;
//     };

#include "core/CKStateSwitch.h"
#include "game/CKScreens.h"
#include "ui/menu/CKMenuAnimations.h"
#include "ui/menu/CKMenuFocus.h"
#include "ui/menu/CKScreenBase.h"

#include <string_view>
#include <vector>

class CFlashHotSpot;
class CKFlashMessageIn;
class CKFlashObjectBase;
class CKFlashText;
class CKInterfaceWidgetBase;
class CKVideoSegment;

// Lengths of a screen's tables.
struct CKMenuCounts
{
    u8 m_ui8Screen = 0; // of pages: their place in the game manager's table
    u32 m_ui32BoundObjects = 0;
    u32 m_ui32OutMessages = 1;
    u32 m_ui32InMessages = 6;
    std::vector<u32> m_aui32Markers = {}; // how many each marker group holds
};

// A widget, a scene node or particles, and the hot spot that carries them.
struct CKMenuBoundObject
{
    void TransferBody(CKBodyIo& a_rIo);

    CFlashHotSpot* m_pHotSpot = nullptr;
    CKBaseObject* m_pObject = nullptr;
};

// A stretch of film that begins with a message of the movie.
struct CKMenuVideoCue
{
    void TransferBody(CKBodyIo& a_rIo);

    CKBaseObject* m_pKey = nullptr;
    CKVideoSegment* m_pSegment = nullptr;
    u32 m_ui32HoldFrame = 0; // the movie waits until the film has come here
};

class CKMenuInterfaceBase : public CKClass<CKMenuInterfaceBase, CKScreenBase, 12, 69>
{
public:
    enum Flag : u32
    {
        k_Active = 1 << 0, // opens as soon as its sector is there: displays have it, pages must not
        k_LaidOut = 1 << 1,
        k_Closing = 1 << 3,
        k_Deaf = 1 << 4, // reads no input
    };
    enum OutMessage : u8 // to the movie
    {
        k_OutClose = 0,
    };
    enum InMessage : u8 // from the movie
    {
        k_InClosed = 3,
        k_InTakeChoice = 4, // the movie chooses: what, stands in another message
        k_InCloseNow = 5,
    };
    enum WidgetPhase : u8
    {
        k_EveryFrame,
        k_AfterRequest, // of the screen, to change the widget's state
        k_BeforeRequest,
    };
    static constexpr u8 k_ui8NoWidget = CKMenuFocus::k_ui8None;

    explicit CKMenuInterfaceBase(CKMenuCounts a_Counts);

    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void Unload() override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;

    // A page opens when it is entered, a display when its sector comes.
    void Open() override;
    void Suspend(bool a_bStopVideo) override; // the movie stands
    void Resume() override;
    void Close() override;
    void Refresh();  // the level has begun, or the display's sector has come
    void Restart();  // it begins again
    void Shutdown(); // it ends, or the sector goes
    virtual void ResetLayout();
    virtual bool ResumeFlash(bool a_bResume); // hides all without changing anything else; true when that was news
    CKFlashUI* GetFlashUI() const override { return m_pFlashUI; }
    void SetActive(bool a_bActive) override;
    bool IsActive() const { return (m_ui32Flags & k_Active) != 0; }
    bool IsLaidOut() const { return (m_ui32Flags & k_LaidOut) != 0; }
    bool IsClosing() const { return (m_ui32Flags & k_Closing) != 0; }
    virtual bool IsSelfOpened() const { return false; } // by its owner, not by being entered

    // Once a frame while it is shown, and when it comes and goes. Answers the screen's number.
    u8 Step(CKStatePhase a_ePhase, u8 a_ui8Other);
    u8 GetScreenId() const { return m_ui8Screen; }

    void CloseAndGoTo(u8 a_ui8Screen); // when the movie has brought the page out
    void Send(u32 a_ui32OutMessage);
    bool HasArrived(u32 a_ui32InMessage) const; // with the last picture
    CKFlashText*
    GetText(u32 a_ui32OutMessage) const; // the movie's, in that place of the table; null when there is none
    template <class T>
    T* GetBoundObject(u32 a_ui32Index) const
    {
        return CastTo<T>(m_BoundObjects[a_ui32Index].m_pObject);
    }

    CKInterfaceWidgetBase* GetWidget(u8 a_ui8Widget) const; // null when there is none
    void ActivateWidget(u8 a_ui8Widget, u8 a_ui8Request);

    // The film behind the menus.
    void StopCurrentVideo();
    void PauseCurrentVideo();
    void ResumeCurrentVideo();
    void ReplayCurrentVideo();

    // What the class does of its own.
    virtual void Update(CKStatePhase a_ePhase, u8 a_ui8Other) {}
    virtual u8 GetDefaultFocus(u32 a_ui32Pad) const { return 0; }
    virtual void OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase) {}
    virtual void OnWidgetOpened(CKInterfaceWidgetBase& a_rWidget) {}
    virtual std::u16string_view GetNoDeviceText() const { return {}; } // for selectors of a pad

    u32 m_ui32Flags = 0; // Flag
    CKFlashUI* m_pFlashUI = nullptr;
    std::vector<CKMenuBoundObject> m_BoundObjects;
    CKMenuAnimations m_Animations;
    std::vector<CKFlashObjectBase*> m_OutMessages; // also texts and places of the movie
    std::vector<CKFlashMessageIn*> m_InMessages;
    std::vector<CKMenuVideoCue> m_VideoCues;
    std::vector<CKInterfaceWidgetBase*> m_Widgets; // known everywhere by their place here
    CKMenuFocus m_Focus{*this};

protected:
    // A display goes with the game; pages, and the message box, live in real time.
    virtual f32 GetFrameTime() const;

private:
    static constexpr u32 k_ui32NoMessage = ~0u;
    static constexpr u32 k_ui32NoHold = 0;

    bool IsLoaded() const;
    void Enter();
    void UpdateShown();
    void TakeChoice();
    void OnMovieClosed();
    void HoldForVideo();
    void PlayVideoCue(const CKBaseObject* a_pKey);

    const u8 m_ui8Screen;
    std::vector<u8> m_aui8Arrived;             // for each incoming message
    u32 m_ui32PendingChoice = k_ui32NoMessage; // until the movie has come to an end
    u32 m_ui32HoldFrame = k_ui32NoHold;        // of the film, until which the movie waits
    CKVideoSegment* m_pSuspendedSegment = nullptr;
    u8 m_ui8NextScreen = Screen::k_InPlay;
};
