#include "ui/widgets/CKInterfaceButtonDouble.h"

#include "audio/CKSoundList.h"
#include "core/CKClass.h"
#include "engine/CKLocTextAccessor.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "render/TextureIo.h"
#include "ui/menu/CKMenuInterfaceBase.h"
#include "ui/widgets/CBillboardPart2d.h"
#include "ui/widgets/CTextPart2d.h"

#include <ranges>

static const CKClassDescriptor<CKInterfaceButtonDouble> s_Descriptor;

void CKInterfaceButtonDouble::Look::TransferBody(CKBodyIo& a_rIo)
{
    auto& [rFirst, rSecond] = m_aFrames;
    a_rIo.Fields(m_CaptionColor, m_ValueColor, m_ValuePicture.m_Color, m_ValuePicture.m_eDrawMode, m_vValueBox,
                 rFirst.m_vSize, rSecond.m_vSize, rFirst.m_eDrawMode, rSecond.m_eDrawMode, rFirst.m_Color,
                 rSecond.m_Color, rSecond.m_pTexture, rFirst.m_pTexture);
}

void CKInterfaceButtonDouble::Value::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_pLabel, m_pTexture, m_Actions);
}

void CKInterfaceButtonDouble::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Reversed(m_aStates);
    a_rIo.Reversed(m_aArrowStates);
    a_rIo.Fields(m_fItemSpeed, m_vCaptionBox, m_fCaptionOffsetX, m_fValueOffsetX, m_fArrowSpacing, m_ui8ValueFlags,
                 m_ui8OptionKind, m_pCaptionText, m_fAppearanceDelay, m_pCaptionWidget, m_pValueWidget, m_pValuePicture,
                 m_apArrows, m_apFramePictures, m_pSoundList);
    std::ranges::reverse(m_aValues);
    a_rIo.Counted<u8>(m_aValues);
    std::ranges::reverse(m_aValues);
}

std::array<CWidget2dBase*, 7> CKInterfaceButtonDouble::GetWidgets() const
{
    return {m_pCaptionWidget, m_pValueWidget,       m_pValuePicture,     m_apArrows[0],
            m_apArrows[1],    m_apFramePictures[0], m_apFramePictures[1]};
}

void CKInterfaceButtonDouble::Open(bool a_bFocused)
{
    m_ui8State = k_ui8NoState;
    m_ui8CurrentValue = 0;
    if (m_pOwnerMenu)
        m_pOwnerMenu->OnWidgetOpened(*this);
    Super::Open(a_bFocused);
    ShowOption();
    m_fDelayLeft = m_fAppearanceDelay;
    m_CaptionSize.Reset(m_fItemSpeed);
    m_ValueSize.Reset(m_fItemSpeed);
    for (CKGrowingSize& rSize : m_aArrowSizes)
        rSize.Reset(m_fItemSpeed);
    for (CKGrowingSize& rSize : m_aFrameSizes)
        rSize.Reset(m_fItemSpeed);
    SetState(a_bFocused ? k_Focused : k_Idle);
}

void CKInterfaceButtonDouble::Close()
{
    Super::Close();
    Hide();
    for (const Value& rValue : m_aValues)
        rValue.m_Actions.StopFilms();
}

void CKInterfaceButtonDouble::RequestState(u8 a_ui8Request)
{
    const bool bDisabled = HasFlag(k_Disabled);
    if (a_ui8Request == k_Leave)
        SetState(bDisabled ? k_IdleDisabled : k_Idle);
    else if (bDisabled)
        SetState(k_FocusedDisabled);
    else if (a_ui8Request == k_Focus)
        SetState(k_Focused);
    else if (a_ui8Request == k_Press)
        SetState(k_Pressed);
    else if (a_ui8Request == k_Previous || a_ui8Request == k_Next)
    {
        m_bStepDown = a_ui8Request == k_Previous;
        SetState(k_ArrowSelected);
    }
}

u8 CKInterfaceButtonDouble::ChooseRequest(const CKVector2& a_vPointer, u8)
{
    if (IsOn(m_apArrows[k_PreviousArrow], a_vPointer))
        return k_Previous;
    return IsOn(m_apArrows[k_NextArrow], a_vPointer) ? k_Next : k_Focus;
}

void CKInterfaceButtonDouble::SetDisabled(bool a_bDisabled)
{
    if (HasFlag(k_Disabled) == a_bDisabled)
        return;
    Super::SetDisabled(a_bDisabled);
    if (m_ui8State == k_Idle || m_ui8State == k_IdleDisabled)
        RequestState(k_Leave);
    else if (m_ui8State == k_FocusedDisabled || (a_bDisabled && m_ui8State != k_ui8NoState))
        RequestState(k_Focus);
}

const CKInterfaceButtonDouble::Look& CKInterfaceButtonDouble::GetLook() const
{
    return m_aStates[m_ui8State < k_LookCount ? m_ui8State : u8(k_Focused)];
}

// The special looks are for the arrow of the direction.
const CKPictureLook& CKInterfaceButtonDouble::GetArrowLook(std::size_t a_Arrow) const
{
    const Arrow eChosen = m_bStepDown ? k_PreviousArrow : k_NextArrow;
    return m_aArrowStates[m_ui8State < k_LookCount || a_Arrow == eChosen ? m_ui8State : u8(k_Focused)]
        .m_aPictures[a_Arrow];
}

void CKInterfaceButtonDouble::SetState(u8 a_ui8State)
{
    if (a_ui8State == m_ui8State)
        return;
    const u8 ui8Before = std::exchange(m_ui8State, a_ui8State);
    SetFlag(k_Animating, true);
    const Look& rLook = GetLook();
    CKGrowingSize::GrowTogether(std::array<CKGrowingSize::Goal, 6>{{{m_aFrameSizes[0], rLook.m_aFrames[0].m_vSize},
                                                                    {m_aFrameSizes[1], rLook.m_aFrames[1].m_vSize},
                                                                    {m_aArrowSizes[0], GetArrowLook(0).m_vSize},
                                                                    {m_aArrowSizes[1], GetArrowLook(1).m_vSize},
                                                                    {m_CaptionSize, m_vCaptionBox},
                                                                    {m_ValueSize, rLook.m_vValueBox}}},
                                m_fItemSpeed);
    for (std::size_t i = 0; i < k_FrameCount; ++i)
        rLook.m_aFrames[i].ApplyTo(m_apFramePictures[i], m_Fade.current);
    for (std::size_t i = 0; i < k_ArrowCount; ++i)
        GetArrowLook(i).ApplyTo(m_apArrows[i], m_Fade.current);
    rLook.m_ValuePicture.ApplyTo(m_pValuePicture, m_Fade.current);
    if (CTextPart2d* pCaption = m_pCaptionWidget ? m_pCaptionWidget->GetText() : nullptr; pCaption && m_pCaptionText)
        pCaption->SetLocText(m_pCaptionText->GetText(0));
    ApplyFade(false);

    if (HasFlag(k_Live) && a_ui8State >= k_Focused)
        PlayWidgetSound(m_pSoundList, a_ui8State - k_Focused);
    EmitOnce(m_aArrowStates[a_ui8State].m_pParticles);

    const bool bActsOnPress = !HasFlag(k_ActOnRelease);
    if (bActsOnPress ? a_ui8State == k_Pressed : ui8Before == k_Pressed)
        StepValue();
    else if (GetOptionKind() == k_NoOption && a_ui8State != k_Pressed)
        ShowCurrentValue();
}

void CKInterfaceButtonDouble::StepValue()
{
    if (m_aValues.empty())
        return;
    WriteOption(MoveValue());
    ShowCurrentValue();
}

// False at an end.
bool CKInterfaceButtonDouble::MoveValue()
{
    const std::size_t count = m_aValues.size();
    const std::size_t end = m_bStepDown ? 0 : count - 1;
    if (m_ui8CurrentValue == end && !(m_ui8ValueFlags & k_Wraps))
        return false;
    const std::size_t step = m_bStepDown ? count - 1 : 1;
    const u8 ui8Before = std::exchange(m_ui8CurrentValue, static_cast<u8>((m_ui8CurrentValue + step) % count));
    return m_ui8CurrentValue != ui8Before;
}

void CKInterfaceButtonDouble::ShowOption()
{
    ReadOption();
    ShowCurrentValue();
}

void CKInterfaceButtonDouble::ShowCurrentValue()
{
    const Value* pValue = m_ui8CurrentValue < m_aValues.size() ? &m_aValues[m_ui8CurrentValue] : nullptr;
    if (CTextPart2d* pText = m_pValueWidget ? m_pValueWidget->GetText() : nullptr)
    {
        if (const std::u16string sText = GetOptionText(); !sText.empty())
            pText->SetString(sText);
        else if (pValue && pValue->m_pLabel)
            pText->SetLocText(pValue->m_pLabel->GetText(0));
    }
    if (!pValue)
        return;
    CBillboardPart2d* pPicture = m_pValuePicture ? m_pValuePicture->GetPicture() : nullptr;
    if (pPicture && pValue->m_pTexture)
        pPicture->SetTexture(pValue->m_pTexture);
    pValue->m_Actions.Run();
}

static bool StepPicture(CWidget2dBase* a_pPicture, CKGrowingSize& a_rSize, f32 a_fSeconds)
{
    const bool bArrived = a_rSize.Step(a_fSeconds);
    if (CBillboardPart2d* pPicture = a_pPicture ? a_pPicture->GetPicture() : nullptr)
        pPicture->SetSize(a_rSize.GetSize());
    return bArrived;
}

static bool StepText(CWidget2dBase* a_pText, CKGrowingSize& a_rSize, f32 a_fSeconds)
{
    const bool bArrived = a_rSize.Step(a_fSeconds);
    if (CTextPart2d* pText = a_pText ? a_pText->GetText() : nullptr)
        pText->SetBoxSize(a_rSize.GetSize());
    return bArrived;
}

void CKInterfaceButtonDouble::Update(f32 a_fSeconds)
{
    Super::Update(a_fSeconds);
    if (!HasFlag(k_Animating) && IsAppearanceDelayOver())
        return;
    const f32 growth = IsAppearanceDelayOver() ? a_fSeconds : 0.0f;
    bool bArrived = true;
    for (std::size_t i = 0; i < k_FrameCount; ++i)
        bArrived &= StepPicture(m_apFramePictures[i], m_aFrameSizes[i], growth);
    for (std::size_t i = 0; i < k_ArrowCount; ++i)
        bArrived &= StepPicture(m_apArrows[i], m_aArrowSizes[i], growth);
    bArrived &= StepText(m_pCaptionWidget, m_CaptionSize, growth);
    bArrived &= StepText(m_pValueWidget, m_ValueSize, growth);
    StepPicture(m_pValuePicture, m_ValueSize, 0.0f);
    SetFlag(k_Animating, !bArrived);
    ApproachValue(m_Fade, a_fSeconds);
    ApplyFade(false);
    m_fDelayLeft = std::max(m_fDelayLeft - a_fSeconds, 0.0f);
}

void CKInterfaceButtonDouble::ApplyFade(bool a_bIdle)
{
    if (m_ui8State == k_ui8NoState)
        return;
    const Look& rLook = a_bIdle ? m_aStates[k_Idle] : GetLook();
    SetFadedColor(m_pCaptionWidget, rLook.m_CaptionColor, m_Fade.current);
    SetFadedColor(m_pValueWidget, rLook.m_ValueColor, m_Fade.current);
    rLook.m_ValuePicture.Tint(m_pValuePicture, m_Fade.current);
    for (std::size_t i = 0; i < k_FrameCount; ++i)
        rLook.m_aFrames[i].Tint(m_apFramePictures[i], m_Fade.current);
    for (std::size_t i = 0; i < k_ArrowCount; ++i)
        GetArrowLook(i).Tint(m_apArrows[i], m_Fade.current);
    if (m_Fade.current != m_Fade.target)
        SetFlag(k_Animating, true);
}

void CKInterfaceButtonDouble::SetPosition(const CKVector2& a_vPosition)
{
    Super::SetPosition(a_vPosition);
    const auto place = [&](const CWidget2dBase* a_pWidget, f32 a_fRight) {
        PlaceOnLayout(a_pWidget, {a_vPosition.x + a_fRight, a_vPosition.y});
    };
    place(m_pCaptionWidget, m_fCaptionOffsetX);
    place(m_pValueWidget, m_fValueOffsetX);
    place(m_pValuePicture, m_fValueOffsetX);
    place(m_apArrows[k_PreviousArrow], m_fValueOffsetX - m_fArrowSpacing);
    place(m_apArrows[k_NextArrow], m_fValueOffsetX + m_fArrowSpacing);
    for (const CWidget2dBase* pPicture : m_apFramePictures)
        place(pPicture, 0.0f);
}

void CKInterfaceButtonDouble::Show()
{
    Super::Show();
    ShowWidgets(GetWidgets(), true);
}

void CKInterfaceButtonDouble::Hide()
{
    Super::Hide();
    ShowWidgets(GetWidgets(), false);
}

void CKInterfaceButtonDouble::RestartAppearance()
{
    SetFlag(k_Animating, true);
    m_fDelayLeft = m_fAppearanceDelay;
    m_CaptionSize.Shrink();
    m_ValueSize.Shrink();
    for (CKGrowingSize& rSize : m_aArrowSizes)
        rSize.Shrink();
    for (CKGrowingSize& rSize : m_aFrameSizes)
        rSize.Shrink();
}
