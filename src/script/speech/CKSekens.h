#pragma once

// Spoken lines with their subtitles. They are parted into runs: a start chooses one of the lines that are entries, and
// plays from there up to the next one. All lines of a run lie one after the other in one clip of the level's speech.
//
// The speech service decides who speaks. Others ask it, or send the sequence a message.

#include "audio/CKSekensTiming.h"
#include "audio/CKStreamObject.h"
#include "core/CKBits.h"
#include "events/CKEventList.h"

class CKLocText;
class CKSekensBlock;
class CKSekensElementBase;
class CKVideoPlayerBase;
class CWidget2dBase;

class CKSekens : public CKClass<CKSekens, CKBaseObject, 12, 61>
{
public:
    enum Flag : u32
    {
        // From the file
        k_Skippable = 1 << 2,     // a press ends the line
        k_Interruptible = 1 << 6, // others may speak instead
        k_Once = 1 << 7,
        k_Background = 1 << 9, // speaks when nobody else does

        k_HasStream = 1 << 0,
        k_StreamOpen = 1 << 1,
        k_ExternallyDriven = 1 << 3, // by a scene or a film
        k_Marked = 1 << 4,           // speaks for a scene's interface
        k_HidesHotSpots = 1 << 5,    // of that interface, without subtitles
        k_Played = 1 << 8,
        k_LineEnding = 1 << 10, // with the next update
        k_Heard = 1 << 11,      // the voice has begun
    };
    enum Choice : u32
    {
        k_InOrder,
        k_Random,
        k_Shuffled, // none comes again before all have been played
    };
    enum Message : u16
    {
        k_MessagePlay = 0x2701,
        k_MessageStop = 0x2702,
    };
    enum class Progress : u8
    {
        GoesOn,
        LineEnded,
        Ended,
    };
    static constexpr i32 k_i32None = -1;
    static constexpr u32 k_ui32IsCurrent = 4; // a condition for scripts

    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void Unload() override;
    void Notify(u32 a_ui32Kind) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;
    const CKUniqueId* GetUid() const override { return &m_Uid; }
    void SetUid(const CKUniqueId& a_rUid) override { m_Uid = a_rUid; }

    bool IsCurrent() const;
    bool IsIdle() const; // neither current nor queued
    bool IsDone() const; // or may end at any time
    bool HasVoice() const { return m_Timing.m_bHasAudio; }
    bool HasFlag(u32 a_ui32Flag) const { return (m_ui32Flags & a_ui32Flag) != 0; }
    bool MayBeInterrupted() const; // the sequence and its line
    i32 GetCurrentLine() const;    // the element's index; k_i32None while nothing is said
    const CKLocText* GetCurrentLineText() const;
    f32 GetSpokenShare() const; // of the current line: 0 to 1
    void SetPlayed(bool a_bPlayed) { SetBit(m_ui32Flags, 8, a_bPlayed); }

    // A film or a scene moves the lines on; until the sequence stops.
    void SetExternallyDriven(bool a_bDriven);
    void AttachVideo(CKVideoPlayerBase& a_rPlayer); // unless it speaks already
    void SyncToVideoTime(f32 a_fTime, bool a_bShow);

    // For the service
    bool Start(); // false: there is nothing to say
    void Stop();
    Progress Update(const CKTimer& a_rTimer, bool a_bSkip);
    void NextLine();
    bool CanSkipLine() const;
    void OnLanguageChanged(); // the line begins anew
    void UpdateText(bool a_bSubtitles);
    void ShowText(bool a_bShow);

    std::vector<CKSekensElementBase*> m_apElements;
    CKSekensTiming m_Timing;      // by element, in the current language
    u32 m_ui32ClipBase = 0;       // added to its clips
    u32 m_ui32Flags = 0;          // Flag
    i32 m_i32TextBox = k_i32None; // a text of the 2D manager's scene D
    u32 m_ui32CoolDown = 0;       // these two are times of the service
    u32 m_ui32Silence = 0;        // nobody may have spoken for so long
    Choice m_eChoice = k_InOrder;
    CKEventList m_StartEvents;
    CKEventList m_EndEvents;
    f32 m_fReplayTime = -1.0f; // it doesn't start again before

private:
    void ChooseEntry();
    CKSekensBlock* GetLine() const;
    void Leave(); // the current element
    void LeaveMarkers();
    bool IsLastLine() const;
    f32 GetLineLength(i32 a_i32Element) const;

    void BeginLine(bool a_bGoesOn);
    void StartVoice();
    Progress UpdateLine(const CKTimer& a_rTimer, bool a_bSkip);
    bool HasLineEnded(const CKTimer& a_rTimer, bool a_bSkip);
    bool IsVoiceAtEnd(const CKTimer& a_rTimer);
    bool ShouldShowText(bool a_bSubtitles) const;

    CWidget2dBase* GetTextBox() const; // null: there is no such text
    void WriteText() const;

    CKUniqueId m_Uid;
    CKStreamObject m_Stream;
    CKVideoPlayerBase* m_pVideo = nullptr;
    std::vector<u32> m_aui32Candidates; // entries still to be chosen from

    i32 m_i32First = k_i32None;   // where this start began
    i32 m_i32Current = k_i32None; // the end of the list: all has been said
    f32 m_fLineStart = 0.0f;      // when the line began
    f32 m_fLineBegin = 0.0f;      // where it lies in its clip
    f32 m_fLineEnd = 0.0f;
    u32 m_ui32Updates = 0;      // of the line
    bool m_bLineLost = false;   // its voice was another language's
    bool m_bVoiceAtEnd = false; // of the line: the next one goes on from there
};
