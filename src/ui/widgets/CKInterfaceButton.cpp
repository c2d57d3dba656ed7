#include "ui/widgets/CKInterfaceButton.h"

#include "audio/CKSoundList.h"
#include "core/CKClass.h"
#include "core/CKLastFirst.h"
#include "engine/CKGameLevel.h"
#include "engine/CKGameSpawnPoint.h"
#include "engine/CKGameStructureBase.h"
#include "engine/CKLocTextAccessor.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "game/CKCommonGameManager.h"
#include "render/TextureIo.h"
#include "ui/menu/CKMenuInterfaceBase.h"
#include "ui/widgets/CBillboardPart2d.h"
#include "ui/widgets/CTextPart2d.h"

#include <ranges>

static const CKClassDescriptor<CKInterfaceButton> s_Descriptor;

void CKInterfaceButton::Look::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_TextColor, m_pText);
    for (CKPictureLook& rPicture : m_aPictures)
        a_rIo.Fields(rPicture.m_vSize);
    for (CKPictureLook& rPicture : m_aPictures)
        a_rIo.Fields(rPicture.m_eDrawMode);
    for (CKPictureLook& rPicture : m_aPictures)
        a_rIo.Fields(rPicture.m_Color);
    for (CKPictureLook& rPicture : m_aPictures | std::views::reverse)
        a_rIo.Fields(rPicture.m_pTexture);
    TransferLastFirst<u32>(a_rIo, m_apTargets);
    TransferLastFirst<u32>(a_rIo, m_aui8Screens);
    a_rIo.Fields(m_Actions, m_pParticles);
}

void CKInterfaceButton::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_fItemSpeed, m_ui8ShortcutAction);
    a_rIo.Reversed(m_aStates);
    a_rIo.Fields(m_fAppearanceDelay, m_pTextWidget, m_apPictures, m_pSoundList);
}

void CKInterfaceButton::Open(bool a_bFocused)
{
    m_ui8State = k_ui8NoState;
    if (m_pOwnerMenu)
        m_pOwnerMenu->OnWidgetOpened(*this);
    m_bKeepCaption = m_bNoActions = false;
    Super::Open(a_bFocused);
    m_fDelayLeft = m_fAppearanceDelay;
    for (CKGrowingSize& rSize : m_aSizes)
        rSize.Reset(m_fItemSpeed);
    SetState(a_bFocused ? k_Focused : k_Idle);
}

void CKInterfaceButton::Close()
{
    Super::Close();
    Hide();
    for (const Look& rLook : m_aStates)
        rLook.m_Actions.StopFilms();
}

void CKInterfaceButton::RequestState(u8 a_ui8Request)
{
    const bool bDisabled = HasFlag(k_Disabled);
    if (a_ui8Request == k_Leave)
        SetState(bDisabled ? k_IdleDisabled : k_Idle);
    else if (a_ui8Request == k_Press)
        SetState(bDisabled ? k_FocusedDisabled : k_Pressed);
    else if (a_ui8Request == k_Focus)
        SetState(bDisabled ? k_FocusedDisabled : k_Focused);
}

void CKInterfaceButton::SetDisabled(bool a_bDisabled)
{
    if (HasFlag(k_Disabled) == a_bDisabled)
        return;
    Super::SetDisabled(a_bDisabled);
    if (m_ui8State == k_Idle || m_ui8State == k_IdleDisabled)
        RequestState(k_Leave);
    else if (m_ui8State != k_ui8NoState && m_ui8State != k_Pressed)
        RequestState(k_Focus);
    else if (m_ui8State == k_Pressed && a_bDisabled)
        SetState(k_FocusedDisabled);
}

void CKInterfaceButton::SetState(u8 a_ui8State)
{
    if (a_ui8State == m_ui8State)
        return;
    const u8 ui8Before = std::exchange(m_ui8State, a_ui8State);
    SetFlag(k_Animating, true);
    const Look& rLook = m_aStates[a_ui8State];
    const auto& raPictures = rLook.m_aPictures;
    CKGrowingSize::GrowTogether(std::array<CKGrowingSize::Goal, k_PictureCount>{{{m_aSizes[1], raPictures[1].m_vSize},
                                                                                 {m_aSizes[2], raPictures[2].m_vSize},
                                                                                 {m_aSizes[0], raPictures[0].m_vSize}}},
                                m_fItemSpeed);
    for (std::size_t i = 0; i < k_PictureCount; ++i)
        raPictures[i].ApplyTo(m_apPictures[i], m_Fade.current);
    CTextPart2d* pCaption = m_pTextWidget ? m_pTextWidget->GetText() : nullptr;
    if (pCaption && !m_bKeepCaption && rLook.m_pText)
        pCaption->SetLocText(rLook.m_pText->GetText(0));
    SetFadedColor(m_pTextWidget, rLook.m_TextColor, m_Fade.current);

    if (HasFlag(k_Live) && a_ui8State >= k_Focused)
        PlayWidgetSound(m_pSoundList, a_ui8State - k_Focused);
    EmitOnce(rLook.m_pParticles);
    // With the flag, a press acts when the button comes up again, as the look that follows says.
    if (!HasFlag(k_ActOnRelease))
        RunStateActions(a_ui8State);
    else if (a_ui8State != k_Pressed)
        for (i32 i = 0; i < (ui8Before == k_Pressed ? 2 : 1); ++i)
            RunStateActions(a_ui8State);
}

void CKInterfaceButton::RunStateActions(u8 a_ui8State)
{
    if (m_bNoActions)
        return;
    const Look& rLook = m_aStates[a_ui8State];
    if (HasFlag(k_Live))
        GoThere(rLook);
    rLook.m_Actions.Run();
}

void CKInterfaceButton::GoThere(const Look& a_rLook) const
{
    CKCommonGameManager* pGame = CastTo<CKCommonGameManager>(Pages().m_pGameManager);
    if (!pGame)
        return;
    for (CKGameSpawnPoint* pTarget : a_rLook.m_apTargets | std::views::reverse)
        if (!pTarget)
            pGame->ContinueProfile();
        else if (pTarget->GetLevel() && pTarget->GetLevel()->m_i32LevelNumber == pGame->GetCurrentLevelNumber())
            pGame->m_pGameStructure->SetCurrentSpawnPoint(pTarget);
        else
            pGame->GoToGameStructure(*pTarget);
    for (const u8 ui8Screen : a_rLook.m_aui8Screens | std::views::reverse)
        if (m_pOwnerMenu)
            m_pOwnerMenu->CloseAndGoTo(pGame->RemapScreenForPc(ui8Screen));
}

void CKInterfaceButton::Update(f32 a_fSeconds)
{
    Super::Update(a_fSeconds);
    if (!HasFlag(k_Animating) && IsAppearanceDelayOver())
        return;
    bool bMoving = !IsAppearanceDelayOver();
    for (std::size_t i = 0; i < k_PictureCount; ++i)
    {
        if (IsAppearanceDelayOver())
            bMoving |= !m_aSizes[i].Step(a_fSeconds);
        if (CBillboardPart2d* pPicture = m_apPictures[i] ? m_apPictures[i]->GetPicture() : nullptr)
            pPicture->SetSize(m_aSizes[i].GetSize());
    }
    if (CTextPart2d* pCaption = m_pTextWidget ? m_pTextWidget->GetText() : nullptr)
        pCaption->SetBoxSize(m_aSizes[k_MainPicture].GetTarget());
    SetFlag(k_Animating, bMoving);
    ApproachValue(m_Fade, a_fSeconds);
    if (HasFlag(k_Visible))
        ApplyFade(false);
    m_fDelayLeft = std::max(m_fDelayLeft - a_fSeconds, 0.0f);
}

void CKInterfaceButton::ApplyFade(bool a_bIdle)
{
    const Look& rLook = m_aStates[a_bIdle || m_ui8State == k_ui8NoState ? u8(k_Idle) : m_ui8State];
    SetFadedColor(m_pTextWidget, rLook.m_TextColor, m_Fade.current);
    for (std::size_t i = 0; i < k_PictureCount; ++i)
        rLook.m_aPictures[i].Tint(m_apPictures[i], m_Fade.current);
    if (m_Fade.current != m_Fade.target)
        SetFlag(k_Animating, true);
    m_Fade.current != 0.0f ? Show() : Hide();
}

void CKInterfaceButton::SetPosition(const CKVector2& a_vPosition)
{
    Super::SetPosition(a_vPosition);
    PlaceOnLayout(m_pTextWidget, a_vPosition);
    for (const CWidget2dBase* pPicture : m_apPictures)
        PlaceOnLayout(pPicture, a_vPosition);
}

void CKInterfaceButton::Show()
{
    Super::Show();
    ShowWidgets(m_apPictures, true);
    ShowWidgets({&m_pTextWidget, 1}, true);
}

void CKInterfaceButton::Hide()
{
    Super::Hide();
    ShowWidgets(m_apPictures, false);
    ShowWidgets({&m_pTextWidget, 1}, false);
}

// A button may be an icon, or a mere caption, whose box has the main picture's size.
bool CKInterfaceButton::IsAt(const CKVector2& a_vPointer) const
{
    for (const CWidget2dBase* pPart : {m_apPictures[k_MainPicture], m_apPictures[2], m_apPictures[0], m_pTextWidget})
        if (pPart)
            return IsOn(pPart, a_vPointer);
    return false;
}

void CKInterfaceButton::RestartAppearance()
{
    SetFlag(k_Animating, true);
    m_fDelayLeft = m_fAppearanceDelay;
    for (CKGrowingSize& rSize : m_aSizes)
        rSize.Shrink();
}

void CKInterfaceButton::Render(const CKTimer& a_rTimer)
{
    for (CWidget2dBase* pPicture : m_apPictures | std::views::reverse)
        if (pPicture)
            pPicture->Render(a_rTimer);
    if (m_pTextWidget)
        m_pTextWidget->Render(a_rTimer);
}
