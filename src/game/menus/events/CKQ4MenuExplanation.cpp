#include "game/menus/events/CKQ4MenuExplanation.h"

#include "core/CKClass.h"
#include "core/CKUtils.h"
#include "engine/CKLocTextAccessor.h"
#include "game/CKQ4GameManager.h"
#include "render/CKVideoPlayerBase.h"
#include "ui/widgets/CKInterfaceButton.h"
#include "ui/widgets/CText2d.h"

static const CKClassDescriptor<CKQ4MenuExplanation> s_Descriptor;

CKQ4MenuExplanation::CKQ4MenuExplanation()
    : CKClass({.m_ui8Screen = Screen::k_Explanation, .m_ui32BoundObjects = k_BoundCount})
{
}

void CKQ4MenuExplanation::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_apFilms);
}

void CKQ4MenuExplanation::Unload()
{
    Super::Unload();
    m_apFilms = {};
}

CKVideoPlayerBase* CKQ4MenuExplanation::GetFilm() const
{
    const u8 ui8Event = CKQ4GameManager::Get()->m_EventWay.GetEvent();
    return ui8Event < m_apFilms.size() ? m_apFilms[ui8Event] : nullptr;
}

void CKQ4MenuExplanation::Update(CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Enter)
    {
        for (u8 line = 0; line < k_BoundCount; ++line)
            if (CText2d* pLine = GetBoundObject<CText2d>(line))
                pLine->SetString({});
        m_bTextsMissing = true;
    }
    else if (CKVideoPlayerBase* pFilm = GetFilm(); pFilm && a_ePhase == CKStatePhase::Leave)
        pFilm->Stop();
    else if (a_ePhase == CKStatePhase::Update && std::exchange(m_bTextsMissing, false))
    {
        WriteTexts();
        if (pFilm)
            pFilm->Play();
    }
}

// The last event of the story says which attempt it is.
void CKQ4MenuExplanation::WriteTexts() const
{
    constexpr u32 k_ui32FirstAttempt = 4;
    const CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    const CKEventWay& rWay = rGame.m_EventWay;
    const CKLocTextAccessor* pTexts = GetListItem(rGame.m_Contests.m_apEventAttemptTexts, rWay.GetEvent());
    const auto write = [&](Bound a_eLine, u32 a_ui32Text)
    {
        const CKLocText* pText = pTexts ? pTexts->GetText(a_ui32Text) : nullptr;
        CText2d* pLine = GetBoundObject<CText2d>(a_eLine);
        if (!pText || !pLine)
            return;
        pLine->m_ui32Reader = CText2d::k_ui32Everybody; // whoever has opened the page: all take part
        pLine->SetLocText(pText);
    };
    write(k_Title, 0);
    write(k_Description, 1);
    if (!rGame.IsEventGame() && !rWay.HasEvent())
        write(k_Attempt, k_ui32FirstAttempt + rWay.GetAttempt());
}

void CKQ4MenuExplanation::OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase)
{
    if (a_ui8Widget == k_GoOn && a_ui8State == CKInterfaceButton::k_Pressed && a_ePhase == k_AfterRequest)
        CloseAndGoTo(CKQ4GameManager::Get()->m_EventWay.EndExplanation());
}
