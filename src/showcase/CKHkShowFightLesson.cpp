#include "showcase/CKHkShowFightLesson.h"

#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "core/CKUtils.h"
#include "enemies/CKGrpEnemyBase.h"
#include "enemies/CKHkQ4Enemy.h"
#include "engine/CKLocText.h"
#include "engine/CKLocTextAccessor.h"
#include "engine/CKMessages.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHeroAccess.h"
#include "script/speech/CKSekens.h"
#include "script/speech/CKSrvSekensor.h"

#include <algorithm>

static const CKClassDescriptor<CKHkShowFightLesson> s_Descriptor;

static constexpr f32 k_fBreath = 4.0f; // seconds between one thing and the next

void CKHkShowFightLesson::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pPrompts, m_pDizzyWords, m_pCloserWords);
}

static void Say(CKSekens* a_pWords)
{
    if (a_pWords)
        Pages().m_pSrvSekensor->RequestPlay(a_pWords);
}

i32 CKHkShowFightLesson::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (a_ui16Message == k_MsgSwitchOn || a_ui16Message == k_MsgSwitchOff)
    {
        m_bOn = a_ui16Message == k_MsgSwitchOn;
        return k_Handled;
    }
    auto* pRequest = a_ui16Message == k_MsgGetPrompt ? a_rPayload.GetRecord<CKPromptRequest>() : nullptr;
    const u32 prompt =
        pRequest && pRequest->m_ui32Hero < m_aPupils.size() ? GetPrompt(pRequest->m_ui32Hero) : k_Nothing;
    if (!m_pPrompts || prompt == k_Nothing)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    pRequest->m_pPrompt = const_cast<CKLocText*>(m_pPrompts->GetText(prompt));
    return k_Handled;
}

void CKHkShowFightLesson::Update(const CKTimer& a_rTimer)
{
    constexpr HeroAct k_aeActs[] = {HeroAct::Combo, HeroAct::Spin};
    constexpr f32 k_fShortest = 1.5f, k_fTimeToTry = 6.0f;
    CKQ4GameManager* pGame = CKQ4GameManager::Get();
    if (!pGame)
        return;
    TeachSheaves(*pGame, a_rTimer.FrameTime());
    ClaimPrompts();
    if (!m_bOn || std::ranges::all_of(m_aPupils, [](const Pupil& a_rPupil) { return a_rPupil.m_bHasSheaves; }))
        return;
    const bool bDizzy = IsAnybodyNear([](const CKHkQ4Enemy& a_rEnemy) { return a_rEnemy.CanBeGrabbed(); });
    if (GrabsInVain())
        Say(bDizzy ? m_pCloserWords : m_pDizzyWords);
    if (m_ui32Lesson == k_Over || bDizzy) // he reads what to do with that one
        return;
    if (m_bTried || HasAnybodyToHit())
        m_fTime += a_rTimer.FrameTime();
    m_bTried |= m_fTime > 0.0f && DoesAnybody(k_aeActs[m_ui32Lesson]);
    if (m_fTime > k_fShortest && (m_bTried || (m_ui32Lesson != k_Strike && m_fTime > k_fTimeToTry)))
    {
        ++m_ui32Lesson;
        m_fTime = -k_fBreath;
        m_bTried = false;
    }
}

// Whoever has thrown one without aiming, since somebody stood where the cursor appears, still learns how.
void CKHkShowFightLesson::TeachSheaves(const CKQ4GameManager& a_rGame, f32 a_fSeconds)
{
    constexpr f32 k_fHasAimed = 0.4f;
    const CKGrpQ4Hero* pHeroes = a_rGame.GetHeroGroup();
    if (!pHeroes)
        return;
    const auto apHeroes = pHeroes->GetControlledHeroes();
    const bool bOffered = a_rGame.m_ui8StockCount != 0 && IsAnybodyInPicture();
    for (u32 player = 0; player < m_aPupils.size(); ++player)
    {
        Pupil& rPupil = m_aPupils[player];
        const bool bAims = player < apHeroes.size() && apHeroes[player]->GetAct() == HeroAct::AimCursor;
        rPupil.m_bKnowsSheaves |= pHeroes->IsVolleyRunning() && rPupil.m_fAims > k_fHasAimed;
        rPupil.m_fAims = bAims ? rPupil.m_fAims + a_fSeconds : 0.0f;
        rPupil.m_fOffered += bOffered ? a_fSeconds : 0.0f;
        const bool bWaits = m_bOn && rPupil.m_fOffered < 2.0f * k_fBreath; // he has just learned how to earn them
        rPupil.m_bHasSheaves = !rPupil.m_bKnowsSheaves && (bAims || (bOffered && !bWaits));
    }
}

u32 CKHkShowFightLesson::GetPrompt(u32 a_ui32Player) const
{
    const Pupil& rPupil = m_aPupils[a_ui32Player];
    if (rPupil.m_bHasSheaves)
        return rPupil.m_fAims > 0.0f ? k_AimSheaves : k_HoldSheaves;
    return m_bOn && m_fTime >= 0.0f && m_ui32Lesson != k_Over ? m_ui32Lesson : k_Nothing;
}

void CKHkShowFightLesson::ClaimPrompts()
{
    for (u32 player = 0; player < m_aPupils.size(); ++player)
        if (GetPrompt(player) != k_Nothing)
            CKQ4GameManager::Get()->ClaimHeroForInteraction(*this, CKHeroAccess::k_AttachAlways, player);
}

bool CKHkShowFightLesson::DoesAnybody(HeroAct a_eAct) const
{
    const auto* pHeroes = CKGrpHeroBase::Get();
    return pHeroes && std::ranges::any_of(pHeroes->GetControlledHeroes(),
                                          [=](const CKHeroAccess* a_pHero) { return a_pHero->GetAct() == a_eAct; });
}

bool CKHkShowFightLesson::HasAnybodyToHit() const
{
    constexpr f32 k_fNear = 4.0f;
    const auto* pHeroes = CKGrpHeroBase::Get();
    const CKGrpEnemyBase* pEnemies = CKGrpEnemyBase::Get();
    return pHeroes && pEnemies &&
           std::ranges::any_of(pHeroes->GetControlledHeroes(), [&](const CKHeroAccess* a_pHero)
                               { return pEnemies->IsMemberNearXZ(a_pHero->GetPosition(), k_fNear); });
}

bool CKHkShowFightLesson::GrabsInVain() const
{
    return DoesAnybody(HeroAct::Grab) && IsAnybodyNear([](const CKHkQ4Enemy&) { return true; }) &&
           !IsAnybodyNear([](const CKHkQ4Enemy& a_rEnemy) { return a_rEnemy.m_pHolder; });
}

bool CKHkShowFightLesson::IsAnybodyNear(const std::function<bool(const CKHkQ4Enemy&)>& a_rIsOne) const
{
    constexpr f32 k_fNear = 3.0f;
    const auto* pHeroes = CKGrpHeroBase::Get();
    const CKGrpEnemyBase* pEnemies = CKGrpEnemyBase::Get();
    if (!pHeroes || !pEnemies)
        return false;
    for (CKHkEnemyBase* pActive : pEnemies->GetActiveEnemies())
        if (const auto* pEnemy = CastTo<CKHkQ4Enemy>(pActive); pEnemy && a_rIsOne(*pEnemy))
            for (const CKHeroAccess* pHero : pHeroes->GetControlledHeroes())
                if (IsWithinDistanceXZ(pHero->GetPosition(), pEnemy->m_vPosition, k_fNear))
                    return true;
    return false;
}

bool CKHkShowFightLesson::IsAnybodyInPicture()
{
    const CKGrpEnemyBase* pEnemies = CKGrpEnemyBase::Get();
    return pEnemies && std::ranges::any_of(pEnemies->GetActiveEnemies(),
                                           [](const CKHkEnemyBase* a_pEnemy)
                                           {
                                               const auto* pEnemy = CastTo<CKHkQ4Enemy>(a_pEnemy);
                                               return pEnemy && pEnemy->IsTargetable() && pEnemy->IsInPicture();
                                           });
}
