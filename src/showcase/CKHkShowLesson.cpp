#include "showcase/CKHkShowLesson.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "engine/CKLocText.h"
#include "engine/CKLocTextAccessor.h"
#include "engine/CKMessages.h"
#include "game/CKCommonGameManager.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHeroAccess.h"
#include "input/CKInputActions.h"

static const CKClassDescriptor<CKHkShowLesson> s_Descriptor;

void CKHkShowLesson::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pPrompts);
}

i32 CKHkShowLesson::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (a_ui16Message == k_MsgSwitchOn)
    {
        m_ui8Step = k_Run;
        m_fDone = 0.0f;
        return k_Handled;
    }
    auto* pRequest = a_ui16Message == k_MsgGetPrompt ? a_rPayload.GetRecord<CKPromptRequest>() : nullptr;
    if (!pRequest || !m_pPrompts || m_ui8Step == k_Over)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    pRequest->m_pPrompt = const_cast<CKLocText*>(m_pPrompts->GetText(m_ui8Step));
    return k_Handled;
}

void CKHkShowLesson::Update(const CKTimer& a_rTimer)
{
    constexpr f32 k_afSeconds[] = {0.5f, 0.2f}; // by Step
    auto* pGame = CastTo<CKCommonGameManager>(Pages().m_pGameManager);
    const CKGrpQ4Hero* pHeroes = pGame ? pGame->GetHeroGroup() : nullptr;
    if (!pHeroes || m_ui8Step == k_Over || !a_rTimer.IsRunning() || pHeroes->GetControlledHeroes().empty())
        return;
    if (IsDoing(*pHeroes->GetControlledHeroes().front()))
        m_fDone += a_rTimer.FrameTime();
    if (m_fDone > k_afSeconds[m_ui8Step])
    {
        ++m_ui8Step;
        m_fDone = 0.0f;
    }
    if (m_ui8Step != k_Over)
        pGame->ClaimHeroForInteraction(*this, CKHeroAccess::k_AttachIdle, 0);
}

bool CKHkShowLesson::IsDoing(const CKHeroAccess& a_rHero) const
{
    constexpr f32 k_fRunning = 2.0f; // metres a second
    return m_ui8Step == k_Run ? a_rHero.GetSpeed() > k_fRunning : a_rHero.IsInAir();
}
