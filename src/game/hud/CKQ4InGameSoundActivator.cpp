#include "game/hud/CKQ4InGameSoundActivator.h"

#include "core/CKApproach.h"
#include "core/CKClass.h"
#include "game/hud/HudParts.h"
#include "render/TextureIo.h"
#include "ui/widgets/CBillboardPart2d.h"
#include "ui/widgets/CWidget2dBase.h"

#include <algorithm>
#include <cmath>

static const CKClassDescriptor<CKQ4InGameSoundActivator> s_Descriptor;
static const CKClassDescriptor<CKQ4InGameSoundActivatorYDLeft> s_Left;
static const CKClassDescriptor<CKQ4InGameSoundActivatorYDRight> s_Right;

CKQ4InGameSoundActivator::CKQ4InGameSoundActivator()
    : CKClass({.m_ui32BoundObjects = k_BoundCount, .m_ui32OutMessages = k_OutCount, .m_ui32InMessages = k_InCount})
{
}

void CKQ4InGameSoundActivator::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_fFarScale, m_fNearScale, m_fCentreScale, m_fNoteSpacing, m_fNearGap, m_fCentreGap, m_ui8DimAlpha,
                 m_fStartSpeed, m_fProgressSpeed, m_fEndSpeed);
    a_rIo.Unused<u8>();
    a_rIo.Reversed(m_apNoteTextures);
}

void CKQ4InGameSoundActivator::Update(CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Update)
        Scroll(GetFrameTime());
    if (a_ePhase != CKStatePhase::Enter)
        return;
    m_ui32NoteCount = m_ui32Index = m_ui32Target = 0;
    m_fWay = 0.0f;
    m_bRewinding = false;
}

void CKQ4InGameSoundActivator::SetNoteSequence(std::span<const u8> a_aNotes)
{
    m_ui32NoteCount = static_cast<u32>(std::min(a_aNotes.size(), k_LongestSequence));
    std::ranges::copy(a_aNotes.first(m_ui32NoteCount), m_aui8Notes.begin());
    m_ui32Index = m_ui32Target = 0;
    m_fWay = 0.0f;
    m_fSpeed = m_fStartSpeed;
    m_bRewinding = false;
    Send(k_Show);
    ShowNotes();
    PlaceNotes();
}

void CKQ4InGameSoundActivator::SetNoteProgress(u32 a_ui32Index)
{
    m_ui32Target = std::min(a_ui32Index, std::max(m_ui32NoteCount, 1u) - 1);
    m_fSpeed = m_fProgressSpeed;
    m_bRewinding = false;
}

void CKQ4InGameSoundActivator::ShowEnd()
{
    m_ui32Target = 0;
    m_fSpeed = m_fEndSpeed;
    m_bRewinding = true;
}

void CKQ4InGameSoundActivator::Hide()
{
    m_bRewinding = false;
    for (u32 i = 0; i < k_NoteIcons; ++i)
        if (auto* pIcon = GetBoundObject<CWidget2dBase>(i))
            pIcon->SetAlpha(m_ui8DimAlpha);
    Send(k_Hide);
}

void CKQ4InGameSoundActivator::ShowNotes()
{
    for (u32 i = 0; i < k_NoteIcons; ++i)
    {
        const u32 ui32Note = m_ui32Index + i - k_CentreNote; // before the first one it is huge
        const bool bExists = ui32Note < m_ui32NoteCount && m_aui8Notes[ui32Note] < k_NoteKinds;
        ShowBound(*this, i, bExists);
        auto* pIcon = GetBoundObject<CWidget2dBase>(i);
        if (CBillboardPart2d* pPicture = pIcon && bExists ? pIcon->GetPicture() : nullptr)
            pPicture->SetTexture(m_apNoteTextures[m_aui8Notes[ui32Note]]);
    }
}

void CKQ4InGameSoundActivator::Scroll(f32 a_fSeconds)
{
    const f32 step = a_fSeconds * m_fSpeed;
    if (m_ui32Index == m_ui32Target && m_fWay == 0.0f)
    {
        m_bRewinding = false;
        return;
    }
    if (m_ui32Index == m_ui32Target) // it was on its way to another one
        m_fWay -= Confine(m_fWay, -step, step);
    else
        m_fWay += m_ui32Target < m_ui32Index ? step : -step;
    while (m_ui32Index != m_ui32Target && std::abs(m_fWay) > m_fNoteSpacing)
    {
        const bool bBack = m_ui32Target < m_ui32Index;
        m_ui32Index += bBack ? -1 : 1;
        m_fWay = m_ui32Index == m_ui32Target ? 0.0f : m_fWay + (bBack ? -m_fNoteSpacing : m_fNoteSpacing);
        ShowNotes();
    }
    PlaceNotes();
}

void CKQ4InGameSoundActivator::PlaceNotes()
{
    const f32 way = m_fNoteSpacing > 0.0f ? std::clamp(m_fWay / m_fNoteSpacing, -1.0f, 1.0f) : 0.0f;
    for (u32 i = 0; i < k_NoteIcons; ++i)
    {
        auto* pIcon = GetBoundObject<CWidget2dBase>(i);
        if (!pIcon)
            continue;
        const NoteLook look = GetLook(f32(i) - f32(k_CentreNote) + way, i < k_CentreNote);
        const CKMenuBoundObject& rBound = m_BoundObjects[i];
        SetBoundOffset(rBound, {look.m_fPlace, GetBoundOffset(rBound).y});
        pIcon->m_vScale = {look.m_fScale, look.m_fScale};
        pIcon->SetAlpha(look.m_ui8Alpha);
    }
}

// The one in the middle and its neighbours are larger and have more room. Towards the ends of the row notes fade.
CKQ4InGameSoundActivator::NoteLook CKQ4InGameSoundActivator::GetLook(f32 a_fFromMiddle, bool a_bPlayed) const
{
    constexpr f32 k_fFadesFrom = 3.0f;
    constexpr f32 k_fFadesFor = 2.0f;
    const f32 distance = std::abs(a_fFromMiddle);
    const f32 fromCentre = std::min(distance, 1.0f);
    const f32 fromNeighbour = std::clamp(distance - 1.0f, 0.0f, 1.0f);
    const f32 gaps = fromCentre * (m_fCentreGap + m_fNearGap) + fromNeighbour * m_fNearGap;
    const f32 dim = a_bPlayed ? 1.0f : std::clamp(-a_fFromMiddle, 0.0f, 1.0f);
    const f32 alpha = std::min(std::lerp(255.0f, f32(m_ui8DimAlpha), dim),
                               255.0f * std::clamp(1.0f - (distance - k_fFadesFrom) / k_fFadesFor, 0.0f, 1.0f));
    return {a_fFromMiddle * m_fNoteSpacing + std::copysign(gaps, a_fFromMiddle),
            distance < 1.0f ? std::lerp(m_fCentreScale, m_fNearScale, fromCentre)
                            : std::lerp(m_fNearScale, m_fFarScale, fromNeighbour),
            static_cast<u8>(alpha)};
}
