#include "showcase/CKHkShowLesson.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "engine/CKLocText.h"
#include "engine/CKLocTextAccessor.h"
#include "engine/CKMessages.h"
#include "engine/CKPlayerBase.h"
#include "game/CKCommonGameManager.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHeroAccess.h"

#include <algorithm>

static const CKClassDescriptor<CKHkShowLesson> s_Descriptor;

void CKHkShowLesson::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pPrompts);
}

i32 CKHkShowLesson::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    auto* pRequest = a_ui16Message == k_MsgGetPrompt ? a_rPayload.GetRecord<CKPromptRequest>() : nullptr;
    if (!m_pPrompts || !pRequest || pRequest->m_ui32Hero >= m_aPupils.size() ||
        !m_aPupils[pRequest->m_ui32Hero].NeedsPrompt())
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    const Pupil& rPupil = m_aPupils[pRequest->m_ui32Hero];
    const u8 step = rPupil.m_ui8Step, hero = rPupil.m_ui8Hero;
    const auto* pGame = CastTo<CKCommonGameManager>(Pages().m_pGameManager);
    const bool bAlone = pGame->GetHeroGroup()->GetControlledHeroes().size() == 1;
    const u8 prompt = rPupil.m_bHangs              ? u8(k_Hang)
                      : step == k_Run && hero == 1 ? u8(k_SecondRuns)
                      : step == k_Jump && bAlone   ? u8(k_JumpAlone + hero)
                                                   : step;
    pRequest->m_pPrompt = const_cast<CKLocText*>(m_pPrompts->GetText(prompt));
    return k_Handled;
}

void CKHkShowLesson::OnLevelStart()
{
    const CKPlayerBase* pProfile = Pages().m_pGameManager->GetCurrentPlayer();
    const bool bNewGame = pProfile && pProfile->m_fPlayTime == 0.0f;
    m_aPupils.fill({.m_ui8Step = bNewGame ? k_Run : k_Over});
}

void CKHkShowLesson::Update(const CKTimer& a_rTimer)
{
    auto* pGame = CastTo<CKCommonGameManager>(Pages().m_pGameManager);
    const CKGrpQ4Hero* pHeroes = pGame ? pGame->GetHeroGroup() : nullptr;
    if (!pHeroes || !a_rTimer.IsRunning())
        return;
    const auto apHeroes = pHeroes->GetControlledHeroes();
    for (u32 player = 0; player < std::min(apHeroes.size(), m_aPupils.size()); ++player)
    {
        Pupil& rPupil = m_aPupils[player];
        if (apHeroes[player]->GetOwner()) // who leads him in a scene, for example
            continue;
        rPupil.Learn(*apHeroes[player], a_rTimer.FrameTime());
        if (rPupil.NeedsPrompt() && !pGame->GetHeroClaim(player).m_pObject) // everything else is more urgent
            pGame->ClaimHeroForInteraction(
                *this, rPupil.m_bHangs ? CKHeroAccess::k_AttachAlive : CKHeroAccess::k_AttachIdle, player);
    }
}

void CKHkShowLesson::Pupil::Learn(const CKHeroAccess& a_rHero, f32 a_fSeconds)
{
    constexpr f32 k_afSeconds[] = {0.5f, 0.2f}; // by Step
    constexpr f32 k_fRunning = 2.0f;            // metres a second
    constexpr f32 k_fTimeToRead = 6.0f, k_fLongEnough = 20.0f;
    m_ui8Hero = a_rHero.GetHeroIndex();
    m_bHangs = a_rHero.IsClimbing() && m_fHung < k_fTimeToRead;
    if (m_bHangs)
        m_fHung += a_fSeconds;
    if (m_ui8Step == k_Over)
        return;
    if (m_ui8Step == k_Run ? a_rHero.GetSpeed() > k_fRunning : a_rHero.IsInAir())
        m_fDone += a_fSeconds;
    if (m_ui8Step == k_Jump)
        m_fAsked += a_fSeconds;
    if (m_fDone > k_afSeconds[m_ui8Step] || m_fAsked > k_fLongEnough)
    {
        ++m_ui8Step;
        m_fDone = 0.0f;
    }
}
