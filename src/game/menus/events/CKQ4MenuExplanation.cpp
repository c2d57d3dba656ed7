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
    const u8 ui8Event = CKQ4GameManager::Get()->m_ui8CurrentEvent;
    return ui8Event < m_apFilms.size() ? m_apFilms[ui8Event] : nullptr;
}

void CKQ4MenuExplanation::Update(CKStatePhase a_ePhase, u8 a_ui8Other)
{
    if (a_ePhase == CKStatePhase::Enter)
    {
        for (u8 line = 0; line < k_BoundCount; ++line)
            if (CText2d* pLine = GetBoundObject<CText2d>(line))
                pLine->SetString({});
        m_bTextsMissing = true;
        m_bHeroChosen = a_ui8Other == Screen::k_Character;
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
    const CKLocTextAccessor* pTexts = rGame.m_ui8CurrentEvent < CKQ4GameManager::k_ui32EventCount
                                          ? rGame.m_Contests.m_apEventAttemptTexts[rGame.m_ui8CurrentEvent]
                                          : nullptr;
    const auto write = [&](Bound a_eLine, u32 a_ui32Text)
    {
        const CKLocText* pText = pTexts ? pTexts->GetText(a_ui32Text) : nullptr;
        CText2d* pLine = GetBoundObject<CText2d>(a_eLine);
        if (pText && pLine)
            pLine->SetLocText(pText);
    };
    write(k_Title, 0);
    write(k_Description, 1);
    if (!rGame.IsEventGame() && !rGame.HasEvent() && rGame.m_ui8Attempt < CKQ4GameManager::k_ui32AttemptCount)
        write(k_Attempt, k_ui32FirstAttempt + rGame.m_ui8Attempt);
}

void CKQ4MenuExplanation::OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase)
{
    if (a_ui8Widget != k_GoOn || a_ui8State != CKInterfaceButton::k_Pressed || a_ePhase != k_AfterRequest)
        return;
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    if (!rGame.HasEvent() && (m_bHeroChosen || rGame.HasFlag(CKQ4GameManager::k_ChoosingHero)))
    {
        if (rGame.IsInEventMode())
            rGame.StartEvent(true);
        else
            rGame.RequestPhase(CKQ4GameManager::k_Play);
        rGame.SetFlag(CKQ4GameManager::k_SecondRequest, true);
    }
    else if (rGame.m_ui8EventEndStep == CKQ4GameManager::k_EventExplaining)
    {
        rGame.m_ui8EventEndStep = CKQ4GameManager::k_EventExplained;
        rGame.RequestPhase(CKQ4GameManager::k_Play);
    }
    else
        CloseAndGoTo(Screen::k_PauseVarnith);
}
