#pragma once

// A movie in the game: the names by which others refer to its parts, who listens to it, and what follows it.

#include "core/CKBaseObject.h"
#include "core/CKMath.h"
#include "platform/gfx/Movie.h"

#include <array>
#include <memory>
#include <vector>

class CFlashHotSpot;
class CKFlashAnimation;
class CKFlashMessageIn;
class CKFlashMessageOut;
class CKFlashText;
class CKSector;
class CKSoundList;
struct CFlashPlacement;

class CKFlashUI : public CKClass<CKFlashUI, CKBaseObject, 13, 27>
{
public:
    enum Flag : u32
    {
        k_StateMask = 3,
        k_Stopped = 0,
        k_Held = 1, // shown, but stands still
        k_Playing = 2,
        k_OwnDriver = 1 << 3,  // its owner calls Update and Render
        k_ModalInput = 1 << 4, // hears the keys also while a message box is open
        k_Paused = 1 << 5,     // plays on unseen
        k_FixedStep = 1 << 7,  // goes on while the clock stands
        k_OneActionAFrame = 1 << 8,
    };
    enum Anchor : u32 // in a picture that is wider than the stage
    {
        k_AnchorLeft,
        k_AnchorCentre,
        k_AnchorRight,
    };
    static constexpr i32 k_i32NoMessage = -1;
    static constexpr u32 k_ui32ActionCount = 40;

    CKFlashUI();
    ~CKFlashUI() override;
    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;

    void Start(bool a_bVisible); // from the beginning, unless it plays
    void Hold() { SetState(k_Held); }
    void Unhold() { SetState(k_Playing); }
    void Stop(bool a_bHide);
    void ResetToIdle();
    void Rewind(bool a_bHide);
    void HideHotSpots();

    bool IsLoaded() const; // its sector is current
    bool IsReady() const;  // and the stage is visible
    bool IsPlaying() const { return (m_ui32Flags & k_StateMask) == k_Playing; }
    bool HasFlag(u32 a_ui32Flag) const { return m_ui32Flags & a_ui32Flag; }
    void SetFlag(u32 a_ui32Flag, bool a_bOn);

    void PostMessage(i32 a_i32Button); // by the movie's number
    void Update(const CKTimer& a_rTimer);
    void Render(const CKTimer& a_rTimer);
    void Layout(); // the picture has another shape
    void ApplyFonts();
    void RefreshTexts();

    std::vector<CKFlashAnimation*> m_apAnimations;
    std::vector<CKFlashText*> m_apTexts;
    std::vector<CKFlashMessageIn*> m_apMessagesIn;
    std::vector<CKFlashMessageOut*> m_apMessagesOut;
    std::vector<CKBaseObject*> m_apListeners;
    std::vector<CFlashHotSpot*> m_apHotSpots;
    u32 m_ui32Flags = 0;                                     // Flag
    std::array<i32, k_ui32ActionCount> m_ai32ActionMessages; // buttons that the menu actions press, both players'
    i32 m_i32ResetMessage = k_i32NoMessage;
    std::unique_ptr<gfx::Movie> m_pMovie;
    CKSoundList* m_pSoundList = nullptr;
    CKBaseObject* m_pTimeSource = nullptr;
    bool m_bApplyFonts = true; // the texts' own, instead of the movie's
    CKSector* m_pSector = nullptr;
    Anchor m_eHAnchor = k_AnchorCentre;

    // For its elements: where an object of the movie stands, or a point to the right of it. False: far outside.
    bool GetPlacement(const gfx::Movie::Object& a_rObject, f32 a_fRight, CFlashPlacement& a_rPlacement) const;

private:
    void SetState(u32 a_ui32State);
    void BindLabels();
    void BindTexts(gfx::Movie::Object& a_rObject);
    void ReadMenuInput();
    void QueueIncomingMessage(i32 a_i32Call);
    void DispatchIncomingMessages();

    std::vector<CKFlashMessageIn*> m_apCalled; // by the movie, and not told yet
    // The stage in the picture, which is 1 high: moved, then scaled.
    CKVector2 m_vOffset;
    f32 m_fScale = 1.0f;
};
