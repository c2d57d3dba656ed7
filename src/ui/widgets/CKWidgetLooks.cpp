#include "ui/widgets/CKWidgetLooks.h"

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "core/CKClass.h"
#include "core/CKClock.h"
#include "core/CKLastFirst.h"
#include "engine/CKLocTextAccessor.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "render/CKVideoPlayerBase.h"
#include "render/CKVideoSegment.h"
#include "render/TextureIo.h"
#include "ui/widgets/CBillboardPart2d.h"
#include "ui/widgets/CTextPart2d.h"

#include <cmath>
#include <ranges>

void CKGrowingSize::Reset(f32 a_fSpeed)
{
    m_Width = m_Height = {0.0f, a_fSpeed, 0.0f};
}

void CKGrowingSize::Shrink()
{
    m_Width.target = m_Height.target = 0.0f;
}

bool CKGrowingSize::Step(f32 a_fSeconds)
{
    ApproachValue(m_Width, a_fSeconds);
    ApproachValue(m_Height, a_fSeconds);
    return HasArrived();
}

void CKGrowingSize::GrowTogether(std::span<const Goal> a_aGoals, f32 a_fSpeed)
{
    const f32 fDistance = std::abs(a_aGoals.front().m_vTarget.x - a_aGoals.front().m_rSize.m_Width.current);
    const auto setGoal = [=](CKApproach& a_rValue, f32 a_fTarget)
    {
        a_rValue.target = a_fTarget;
        a_rValue.speed = a_fSpeed;
        if (fDistance > 0.0f)
            a_rValue.speed *= std::abs(a_fTarget - a_rValue.current) / fDistance;
    };
    for (const Goal& rGoal : a_aGoals)
    {
        setGoal(rGoal.m_rSize.m_Width, rGoal.m_vTarget.x);
        setGoal(rGoal.m_rSize.m_Height, rGoal.m_vTarget.y);
    }
}

static CKColour Fade(CKColour a_Color, f32 a_fFade)
{
    a_Color.a = static_cast<u8>(static_cast<f32>(a_Color.a) * std::clamp(a_fFade, 0.0f, 1.0f));
    return a_Color;
}

void CKPictureLook::Tint(CWidget2dBase* a_pPicture, f32 a_fFade) const
{
    if (CBillboardPart2d* pPicture = a_pPicture ? a_pPicture->GetPicture() : nullptr)
        pPicture->SetColor(Fade(m_Color, a_fFade));
}

void CKPictureLook::ApplyTo(CWidget2dBase* a_pPicture, f32 a_fFade) const
{
    CBillboardPart2d* pPicture = a_pPicture ? a_pPicture->GetPicture() : nullptr;
    if (!pPicture)
        return;
    if (m_pTexture)
        pPicture->SetTexture(m_pTexture);
    pPicture->m_eDrawMode = m_eDrawMode;
    pPicture->SetColor(Fade(m_Color, a_fFade));
}

void CKArrowLook::TransferBody(CKBodyIo& a_rIo)
{
    auto& [rFirst, rSecond] = m_aPictures;
    a_rIo.Fields(rFirst.m_vSize, rSecond.m_vSize, rFirst.m_eDrawMode, rSecond.m_eDrawMode, rFirst.m_Color,
                 rSecond.m_Color, m_pParticles, rSecond.m_pTexture, rFirst.m_pTexture);
}

void CKArrowLook::TransferListBody(CKBodyIo& a_rIo)
{
    auto& [rFirst, rSecond] = m_aPictures;
    a_rIo.Fields(rFirst.m_vSize, rSecond.m_vSize, rFirst.m_eDrawMode, rSecond.m_eDrawMode, rFirst.m_Color,
                 rSecond.m_Color, rFirst.m_pTexture, rSecond.m_pTexture, m_pParticles);
}

void CKWidgetActions::Film::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_pPlayer, m_pSegment);
}

void CKWidgetActions::Text::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_pWidget, m_pText);
}

void CKWidgetActions::Picture::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_pWidget, m_pTexture);
}

void CKWidgetActions::TransferBody(CKBodyIo& a_rIo)
{
    TransferLastFirst<u32>(a_rIo, m_aFilms);
    TransferLastFirst<u32>(a_rIo, m_aTexts);
    TransferLastFirst<u32>(a_rIo, m_aPictures);
}

void CKWidgetActions::Run() const
{
    if (Pages().m_pClock->GetTimer().m_i32Mode != CKTimer::k_Paused)
        for (const Film& rFilm : m_aFilms | std::views::reverse)
        {
            if (rFilm.m_pSegment)
                rFilm.m_pSegment->Play();
            else if (rFilm.m_pPlayer)
                rFilm.m_pPlayer->Play();
        }
    for (const Text& rText : m_aTexts | std::views::reverse)
        if (CTextPart2d* pText = rText.m_pWidget ? rText.m_pWidget->GetText() : nullptr; pText && rText.m_pText)
            pText->SetLocText(rText.m_pText->GetText(0));
    for (const Picture& rPicture : m_aPictures | std::views::reverse)
        if (CBillboardPart2d* pPicture = rPicture.m_pWidget ? rPicture.m_pWidget->GetPicture() : nullptr)
            if (rPicture.m_pTexture)
                pPicture->SetTexture(rPicture.m_pTexture);
}

void CKWidgetActions::StopFilms() const
{
    for (const Film& rFilm : m_aFilms)
        if (CKVideoPlayerBase* pPlayer = rFilm.m_pPlayer)
            pPlayer->Stop();
}

void EmitOnce(CParticlesNodeFx* a_pParticles)
{
    if (a_pParticles)
        a_pParticles->StartBurst();
}

void PlayWidgetSound(const CKSoundList* a_pSounds, u32 a_ui32Sound)
{
    if (CKSound* pSound = GetListItem(a_pSounds, a_ui32Sound))
    {
        pSound->SetPanMode(true);
        pSound->Play();
    }
}

void SetFadedColor(CWidget2dBase* a_pText, CKColour a_Color, f32 a_fFade)
{
    if (CTextPart2d* pText = a_pText ? a_pText->GetText() : nullptr)
        pText->SetColor(Fade(a_Color, a_fFade));
}
