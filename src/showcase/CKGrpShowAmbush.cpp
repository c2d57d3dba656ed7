#include "showcase/CKGrpShowAmbush.h"

#include "audio/CKMusicPlayList.h"
#include "audio/CKSrvMusic.h"
#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "core/CKYellowPages.h"
#include "engine/CKGameModule.h"
#include "engine/CKLocText.h"
#include "engine/CKLocTextAccessor.h"
#include "engine/CKMessages.h"
#include "events/CKCallbackDescriptor.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHeroAccess.h"
#include "input/CKInputActions.h"
#include "script/CKSrvCinematic.h"
#include "showcase/CKHkShowChaff.h"

#include <algorithm>
#include <utility>

static const CKClassDescriptor<CKGrpShowAmbush> s_Descriptor;

constexpr f32 k_fTimeToTry = 14.0f; // a lesson, in seconds

void CKGrpShowAmbush::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_Place, m_pTask, m_ui32AtOnce, m_pMusic, m_pLessons, m_MetEvents, m_BegunEvents, m_WonEvents);
    m_ui32AtOnce = std::min(m_ui32AtOnce, u32(k_MostActive));
}

i32 CKGrpShowAmbush::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    if (a_ui32Kind != 0 || a_rDescriptor.m_ui32Number != k_ui32IsFightOn)
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    a_rDescriptor.SetBoolCallback<&CKGrpShowAmbush::IsZoneAlert>();
    return 0;
}

i32 CKGrpShowAmbush::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (a_ui16Message == k_MsgSwitchOn)
    {
        for (u32 i = 0; i < m_ui32AtOnce; ++i)
            SendOut();
        return k_Handled;
    }
    auto* pRequest = a_ui16Message == k_MsgGetPrompt ? a_rPayload.GetRecord<CKPromptRequest>() : nullptr;
    if (!pRequest || !m_pLessons)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    pRequest->m_pPrompt = const_cast<CKLocText*>(m_pLessons->GetText(m_ui32Lesson));
    return k_Handled;
}

void CKGrpShowAmbush::OnLevelRestart()
{
    SetNear(false);
    m_ePhase = Phase::Wait;
}

void CKGrpShowAmbush::Update(const CKTimer& a_rTimer)
{
    constexpr f32 k_fSceneStarts = 0.5f;
    Super::Update(a_rTimer);
    if (!a_rTimer.IsRunning())
        return;
    m_fTime += a_rTimer.FrameTime();
    switch (m_ePhase)
    {
    case Phase::Wait:
        if (!m_pTask || m_pTask->IsDone() || !IsVisited())
            return;
        if (std::exchange(m_bMet, true))
            return Begin();
        m_ePhase = Phase::Meet;
        m_fTime = 0.0f;
        m_MetEvents.Send(this);
        return;
    case Phase::Meet:
        if (m_fTime > k_fSceneStarts && !Pages().m_pSrvCinematic->HidesHud())
            Begin();
        return;
    case Phase::Fight:
        return Fight(a_rTimer.FrameTime());
    case Phase::Over:
        return;
    }
}

template <class Function>
void CKGrpShowAmbush::ForEachChaff(Function a_Function) const
{
    for (CKHkBase* pMember : GetMemberList())
        if (auto* pChaff = CastTo<CKHkShowChaff>(pMember))
            a_Function(*pChaff);
}

// --- Who is there

bool CKGrpShowAmbush::IsVisited() const
{
    const auto* pHeroes = CKGrpHeroBase::Get();
    return pHeroes &&
           std::ranges::any_of(pHeroes->GetControlledHeroes(),
                               [this](const CKHeroAccess* a_pHero)
                               {
                                   return !a_pHero->GetOwner() && !a_pHero->IsInAir() &&
                                          IsWithinDistanceXZ(a_pHero->GetPosition(), m_Place.centre, m_Place.radius);
                               });
}

bool CKGrpShowAmbush::IsLeaderWithin(f32 a_fDistance) const
{
    const auto* pHeroes = CKGrpHeroBase::Get();
    const CKHeroAccess* pLeader = pHeroes ? pHeroes->GetLeader() : nullptr;
    return pLeader && IsWithinDistanceXZ(pLeader->GetPosition(), m_Place.centre, a_fDistance);
}

bool CKGrpShowAmbush::DoesAnybody(HeroAct a_eAct) const
{
    const auto* pHeroes = CKGrpHeroBase::Get();
    return pHeroes && std::ranges::any_of(pHeroes->GetControlledHeroes(),
                                          [=](const CKHeroAccess* a_pHero) { return a_pHero->GetAct() == a_eAct; });
}

bool CKGrpShowAmbush::HasAnybodyToHit() const
{
    constexpr f32 k_fNear = 4.0f;
    const auto* pHeroes = CKGrpHeroBase::Get();
    bool bHas = false;
    ForEachChaff(
        [&](const CKHkShowChaff& a_rChaff)
        {
            bHas |= pHeroes && a_rChaff.IsTargetable() &&
                    std::ranges::any_of(
                        pHeroes->GetControlledHeroes(), [&](const CKHeroAccess* a_pHero)
                        { return IsWithinDistanceXZ(a_pHero->GetPosition(), a_rChaff.m_vPosition, k_fNear); });
        });
    return bHas;
}

// --- The fight

// The list has the newest member first.
void CKGrpShowAmbush::SendOut()
{
    CKHkShowChaff* pNext = nullptr;
    ForEachChaff(
        [&](CKHkShowChaff& a_rChaff)
        {
            if (a_rChaff.IsHiding())
                pNext = &a_rChaff;
        });
    if (!pNext)
        return;
    pNext->ComeOut();
    pNext->SetFighting(m_ePhase == Phase::Fight);
}

void CKGrpShowAmbush::Begin()
{
    m_ePhase = Phase::Fight;
    m_fTime = m_fUntilNext = 0.0f;
    m_ui32ToCome = 0;
    ForEachChaff([](CKHkShowChaff& a_rChaff) { a_rChaff.SetFighting(true); });
    m_BegunEvents.Send(this);
}

void CKGrpShowAmbush::Fight(f32 a_fFrameTime)
{
    constexpr f32 k_fComes = 4.0f, k_fGoes = 13.0f; // metres beyond the place; they follow as far
    u32 ui32Left = 0, ui32Out = 0;
    ForEachChaff(
        [&](const CKHkShowChaff& a_rChaff)
        {
            ui32Left += !a_rChaff.IsBeaten();
            ui32Out += !a_rChaff.IsBeaten() && !a_rChaff.IsHiding();
        });
    SetNear(ui32Left > 0 && IsLeaderWithin(m_Place.radius + (m_bNear ? k_fGoes : k_fComes)));
    if (ui32Left == 0)
    {
        m_ePhase = Phase::Over;
        m_WonEvents.Send(this);
        return;
    }
    if (!m_bNear)
        return;
    CKQ4GameManager::Get()->SetEnemyCount(ui32Left);
    Reinforce(ui32Out, a_fFrameTime);
    Teach(a_fFrameTime);
}

// As long as there is something to teach, the next ones wait until nobody is left, and until it has been read.
void CKGrpShowAmbush::Reinforce(u32 a_ui32Out, f32 a_fFrameTime)
{
    constexpr f32 k_fBetween = 0.9f, k_fReading = 3.5f; // seconds
    const auto* pHeroes = CKGrpHeroBase::Get();
    const bool bTaught = m_ui32Lesson + 1 == k_LessonCount;
    const u32 ui32AtOnce = m_ui32AtOnce + (bTaught && pHeroes && pHeroes->GetControlledHeroes().size() > 1);
    if (m_ui32ToCome == 0 && a_ui32Out < ui32AtOnce && (a_ui32Out == 0 || bTaught))
    {
        m_ui32ToCome = ui32AtOnce - a_ui32Out;
        m_fUntilNext = a_ui32Out == 0 && StartNextLesson() ? k_fReading : k_fBetween;
    }
    m_fUntilNext -= a_fFrameTime;
    if (m_ui32ToCome == 0 || m_fUntilNext > 0.0f)
        return;
    SendOut();
    --m_ui32ToCome;
    m_fUntilNext = k_fBetween;
}

// Music and display are there as long as somebody fights.
void CKGrpShowAmbush::SetNear(bool a_bNear)
{
    if (std::exchange(m_bNear, a_bNear) == a_bNear)
        return;
    if (CKSrvMusic* pMusic = Pages().m_pSrvMusic; pMusic && m_pMusic && a_bNear)
        pMusic->RequestPlayList(m_pMusic, CKSrvMusic::k_CrossFade);
    else if (pMusic && m_pMusic)
        pMusic->ReleasePlayList(m_pMusic);
    if (CKQ4GameManager* pGame = CKQ4GameManager::Get(); pGame && !a_bNear)
        pGame->SetEnemyCount(0);
}

// How to strike comes first, and stays until somebody has. The others stay until there was time to try them.
bool CKGrpShowAmbush::StartNextLesson()
{
    const bool bHadTime = m_ui32Lesson != k_Strike && m_fLessonTime > k_fTimeToTry;
    if (m_ui32Lesson + 1 == k_LessonCount || !(m_bTried || bHadTime))
        return false;
    ++m_ui32Lesson;
    m_fLessonTime = 0.0f;
    m_bTried = false;
    return true;
}

// Each key until it has been used; the later ones also go by themselves. Time counts while there is somebody to try it
// on.
void CKGrpShowAmbush::Teach(f32 a_fFrameTime)
{
    constexpr HeroAct k_aeActs[] = {HeroAct::Combo, HeroAct::Spin, HeroAct::Throw};
    constexpr f32 k_fShortest = 3.5f;
    CKQ4GameManager* pGame = CKQ4GameManager::Get();
    if (!pGame || !m_pLessons)
        return;
    if (HasAnybodyToHit())
        m_fLessonTime += a_fFrameTime;
    m_bTried |= DoesAnybody(k_aeActs[m_ui32Lesson]);
    if (m_fLessonTime > k_fShortest && (m_bTried || (m_ui32Lesson != k_Strike && m_fLessonTime > k_fTimeToTry)))
        return;
    for (u32 player = 0; player < k_ui32InputPlayerCount; ++player)
        pGame->ClaimHeroForInteraction(*this, CKHeroAccess::k_AttachAlways, player);
}
