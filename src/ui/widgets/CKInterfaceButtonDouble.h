#pragma once

// A selector of a menu page: a caption, a value, and an arrow to either side of it. Its values may stand for one of the
// options, which each step changes at once, or just for what they say and do.

#include "ui/widgets/CKInterfaceWidgetBase.h"
#include "ui/widgets/CKWidgetLooks.h"

class CKInterfaceButtonDouble : public CKClass<CKInterfaceButtonDouble, CKInterfaceWidgetBase, 12, 397>
{
public:
    enum State : u8
    {
        k_Idle,
        k_IdleDisabled,
        k_Focused,
        k_FocusedDisabled,
        k_LookCount,
        k_ArrowSelected = k_LookCount, // these two show on the arrow only
        k_Pressed,
        k_StateCount
    };
    enum OptionKind : u8
    {
        k_NoOption,
        k_Language,
        k_Gamma,
        k_AntiAliasing,
        k_Subtitles,
        k_Vibration,
        k_SpeakerMode,
        k_MusicVolume,
        k_SpeechVolume,
        k_EffectsVolume,
        k_GameFlag1,
        k_GameFlag2,
        k_DisplayMode,
        k_Aspect,
        k_FirstPad,
        k_SecondPad,
        k_KindMask = 0xF
    };
    enum Arrow : u8
    {
        k_PreviousArrow,
        k_NextArrow,
        k_ArrowCount
    };
    enum ValueFlag : u8
    {
        k_Wraps = 1 << 0, // steps go on from one end to the other
    };
    static constexpr std::size_t k_FrameCount = 2;

    struct Look
    {
        void TransferBody(CKBodyIo& a_rIo);

        CKColour m_CaptionColor = {255, 255, 255, 255};
        CKColour m_ValueColor = {255, 255, 255, 255};
        CKPictureLook m_ValuePicture; // without a texture: each value has its own
        CKVector2 m_vValueBox;
        std::array<CKPictureLook, k_FrameCount> m_aFrames;
    };
    struct Value
    {
        void TransferBody(CKBodyIo& a_rIo);

        CKLocTextAccessor* m_pLabel = nullptr;
        gfx::Ref<gfx::Texture> m_pTexture;
        CKWidgetActions m_Actions;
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
    bool IsAt(const CKVector2& a_vPointer) const override { return IsOn(m_apFramePictures[0], a_vPointer); }
    bool HasParts() const override { return true; }
    u8 ChooseRequest(const CKVector2& a_vPointer, u8 a_ui8Direction) override;
    void SetDisabled(bool a_bDisabled) override;
    f32 GetAppearanceDelay() const override { return m_fAppearanceDelay; }
    void SetAppearanceDelay(f32 a_fSeconds) override { m_fAppearanceDelay = a_fSeconds; }

    void ShowCurrentValue();
    void ShowOption(); // somebody else has changed it
    OptionKind GetOptionKind() const { return OptionKind(m_ui8OptionKind & k_KindMask); }

    f32 m_fItemSpeed = 1.0f; // at which the first frame's width changes
    CKVector2 m_vCaptionBox;
    f32 m_fCaptionOffsetX = 0.0f; // from the selector's place
    f32 m_fValueOffsetX = 0.0f;
    f32 m_fArrowSpacing = 0.0f; // from the value
    u8 m_ui8ValueFlags = 0;     // ValueFlag
    u8 m_ui8OptionKind = k_NoOption;
    CKLocTextAccessor* m_pCaptionText = nullptr;
    f32 m_fAppearanceDelay = 0.0f;
    CWidget2dBase* m_pCaptionWidget = nullptr;
    CWidget2dBase* m_pValueWidget = nullptr;
    CWidget2dBase* m_pValuePicture = nullptr;
    std::array<CWidget2dBase*, k_ArrowCount> m_apArrows = {};
    std::array<CWidget2dBase*, k_FrameCount> m_apFramePictures = {};
    CKSoundList* m_pSoundList = nullptr; // focus, refusal, arrow, press
    std::array<Look, k_LookCount> m_aStates;
    std::array<CKArrowLook, k_StateCount> m_aArrowStates;
    std::vector<Value> m_aValues;
    u8 m_ui8CurrentValue = 0;
    bool m_bStepDown = false; // the last direction

private:
    std::array<CWidget2dBase*, 7> GetWidgets() const;
    const Look& GetLook() const;
    const CKPictureLook& GetArrowLook(std::size_t a_Arrow) const;

    void SetState(u8 a_ui8State);
    void StepValue();
    bool MoveValue();

    // The option that the values stand for.
    void ReadOption();
    void WriteOption(bool a_bChanged);
    std::u16string GetOptionText() const; // empty: the value's own label

    CKGrowingSize m_CaptionSize;
    CKGrowingSize m_ValueSize;
    std::array<CKGrowingSize, k_ArrowCount> m_aArrowSizes;
    std::array<CKGrowingSize, k_FrameCount> m_aFrameSizes;
    f32 m_fDelayLeft = 0.0f;
};
