#include "mechanisms/CKHkHeroBallSpawner.h"

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKTimer.h"
#include "core/CKUtils.h"
#include "core/CKYellowPages.h"
#include "engine/CKLocText.h"
#include "engine/CKLocTextAccessor.h"
#include "engine/CKMessages.h"
#include "events/CKCallbackDescriptor.h"
#include "fx/CKSrvFx.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/signs/CKInputIconFx.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "mechanisms/CKHkHeroBall.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/CKBoundingVolumeBase.h"
#include "render/CSGHotSpot.h"
#include "render/CSGSectorRoot.h"
#include "script/speech/CKSekensLauncherCpnt.h"
#include "world/CCollisionMeshBase.h"
#include "world/CKContactAccessorBase.h"
#include "world/CKSrvCollision.h"
#include "world/CKVolumeMask.h"

#include <algorithm>

static const CKClassDescriptor<CKHkHeroBallSpawner> s_Descriptor;

void CKHkHeroBallSpawner::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Counted<u8>(m_ppHotSpots);
    a_rIo.Fields(m_pMesh, m_pCpnt, m_pAnimSet, m_pSounds, m_pVolume, m_pSekens, m_evPlayStarted, m_evPlayStopped,
                 m_evClosed, m_fIdlePeriod, m_fIdleChance, m_fBallLife, m_fBallStartRadius, m_fBallEndRadius,
                 m_fBallLiveRadius, m_fNoPlayDelay, m_fRevealTime, m_fPointHeight, m_ui8Price);
    if (a_rIo.IsReading())
        std::erase(m_ppHotSpots, nullptr);
}

i32 CKHkHeroBallSpawner::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    switch (a_ui16Message)
    {
    case k_MsgGetTargetPoint:
        if (auto* pAim = a_rPayload.GetRecord<CKAimRequest>(); pAim && m_pNode)
        {
            pAim->m_vPoint = m_pNode->GetWorldPosition();
            return k_Handled;
        }
        return k_BadPayload;
    case k_MsgCanBeTargeted:
    case k_MsgGetAimPointCount:
        if (auto* pCount = a_rPayload.GetRecord<CKAimCount>())
        {
            pCount->m_ui8Count = a_ui16Message == k_MsgGetAimPointCount || m_ui32Flags & k_Works ? 1 : 0;
            return k_Handled;
        }
        return k_BadPayload;
    case k_MsgGetAimPoint:
        if (auto* pAim = a_rPayload.GetRecord<CKAimRequest>(); pAim && m_pVolume)
        {
            CKVector3 vWay;
            if (const auto* pBall = CastTo<CKHkHeroBall>(pAim->m_pAsker))
                vWay = pBall->GetPosition() - m_pVolume->GetWorldPosition();
            NormalizeVector3(vWay);
            pAim->m_vPoint = m_pVolume->GetWorldPosition() + vWay * m_pVolume->m_fRadius;
            return k_Handled;
        }
        return k_BadPayload;
    case k_MsgSwitchOn:
        SetFlags(k_Works, true);
        return k_Handled;
    case k_MsgSwitchOff:
        if (m_ui32Flags & k_Works)
            SwitchOff();
        return k_Handled;
    case k_MsgGetPrompt:
        if (auto* pPrompt = a_rPayload.GetRecord<CKPromptRequest>(); pPrompt && m_pCpnt && m_pCpnt->m_pPrompt)
        {
            pPrompt->m_pPrompt = const_cast<CKLocText*>(m_pCpnt->m_pPrompt->GetText(0));
            pPrompt->m_ui32Value = m_ui8Price;
        }
        return k_Handled;
    default:
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    }
}

i32 CKHkHeroBallSpawner::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    if (a_ui32Kind != 0 || a_rDescriptor.m_ui32Number != k_ui32IsPlaying)
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    a_rDescriptor.SetBoolCallback<&CKHkHeroBallSpawner::IsPlaying>();
    return 0;
}

void CKHkHeroBallSpawner::SetEnabled(bool a_bDone)
{
    SetFlags(k_Works, m_ui32Flags & (a_bDone ? k_WorksWhenDone : k_WorksWhenUndone));
}

void CKHkHeroBallSpawner::SwitchOff()
{
    SetFlags(k_Works, false);
    if (IsIn(k_ReadyClip))
        Play(k_ClosingClip);
    if (m_pBall)
        m_pBall->Pop();
    m_pBall = nullptr;
    for (CKHkHeroBall* pBall : m_apSpawned)
        pBall->Pop();
    m_apSpawned.clear();
    m_ui32Played = 0;
}

// --- Its level and its sector

void CKHkHeroBallSpawner::OnLevelStart()
{
    m_apSpawned.clear();
    m_ui32Played = 0;
    m_pIcon = nullptr;
}

void CKHkHeroBallSpawner::OnLevelRestart()
{
    m_pIcon = nullptr;
    if (!IsDormant())
        Empty();
}

void CKHkHeroBallSpawner::Activate()
{
    Super::Activate();
    if (!m_pNode || !m_pCpnt)
        return;
    m_pNode->SetHidden(false);
    m_pNode->SetFlags(CSGLeaf::k_AlwaysAnimated, true);
    if (m_pVolume)
        m_pNode->AddChildKeepWorld(*m_pVolume);
    if (m_pMesh)
        m_pMesh->SetEnabled(true);
    Empty();
}

void CKHkHeroBallSpawner::Deactivate()
{
    Super::Deactivate();
    Pages().m_pSrvCollision->DisableTargetVolume(m_pVolume);
    if (m_pVolume && Pages().m_pGlobalSectorRoot)
        Pages().m_pGlobalSectorRoot->AddChildKeepWorld(*m_pVolume);
    if (m_pMesh)
        m_pMesh->SetEnabled(false);
    ReleaseIcon();
}

// It has made nothing yet.
void CKHkHeroBallSpawner::Empty()
{
    m_pBall = nullptr;
    m_apSpawned.clear();
    m_ui32Played = 0;
    m_fNoPlayTimer = -1.0f;
    m_fIdleClock = 0.0f;
    SetFlags(k_Ready, false);
    if (!m_pCpnt || !GetMachine())
        return;
    m_pCpnt->HideBalls();
    Pages().m_pSrvCollision->DisableTargetVolume(m_pVolume);
    Play(k_EmptyClip);
    GetMachine()->SetAnimationTime(RandFraction() * GetMachine()->GetAnimationDuration()); // not all at one beat
}

void CKHkHeroBallSpawner::AttachSounds(CNode* a_pNode)
{
    AttachSoundsToNode(m_pSounds, a_pNode);
}

CAnimatedNode* CKHkHeroBallSpawner::GetMachine() const
{
    return m_pAnimSet ? CastTo<CAnimatedNode>(m_pNode) : nullptr;
}

bool CKHkHeroBallSpawner::IsIn(Clip a_eClip) const
{
    const CAnimatedNode* pMachine = GetMachine();
    return pMachine && pMachine->GetAnimation() == m_pAnimSet->GetAnimation(a_eClip, 0);
}

void CKHkHeroBallSpawner::Play(Clip a_eClip, f32 a_fStart)
{
    if (CAnimatedNode* pMachine = GetMachine())
        pMachine->SetAnimationNow(m_pAnimSet->GetAnimation(a_eClip, 0), a_fStart);
}

// --- Frame by frame

void CKHkHeroBallSpawner::Update(const CKTimer& a_rTimer)
{
    if (!GetMachine() || !m_pCpnt || m_ppHotSpots.empty() || !a_rTimer.IsRunning())
        return;
    CountPlayed(a_rTimer.FrameTime());
    FeelBlows();
    GuideBall();
    if (IsIn(k_ReadyClip) && m_pBall)
        OfferBall();
    else
        ReleaseIcon();
    Advance(a_rTimer.FrameTime());
    if (m_ui32Flags & k_Works && !m_pBall && IsIn(k_EmptyClip))
        ProduceBall();
    if (IsIn(k_ReadyClip))
    {
        if (m_pCpnt->m_pPointFx)
            m_pCpnt->m_pPointFx->AddParticle(m_pNode->GetWorldPosition() + k_vWorldUp * m_fPointHeight);
        if (!m_pBall)
            Play(k_ClosingClip);
    }
    IdleAway(a_rTimer.FrameTime());
}

void CKHkHeroBallSpawner::CountPlayed(f32 a_fSeconds)
{
    std::erase_if(m_apSpawned, [](const CKHkHeroBall* a_pBall) { return !a_pBall->IsInPlay(); });
    const bool bPlayed = m_ui32Played != 0;
    m_ui32Played = u32(std::ranges::count_if(m_apSpawned, &CKHkHeroBall::IsDribbled));
    if (m_ui32Played != 0)
    {
        if (!bPlayed && m_fNoPlayTimer < 0.0f)
            m_evPlayStarted.Send(this);
        m_fNoPlayTimer = 0.0f;
    }
    else if (m_fNoPlayTimer >= 0.0f && (m_fNoPlayTimer += a_fSeconds) >= m_fNoPlayDelay)
    {
        m_fNoPlayTimer = -1.0f;
        m_evPlayStopped.Send(this);
    }
}

// --- A blow drives the ball out

void CKHkHeroBallSpawner::FeelBlows()
{
    for (const CKContactAccessorBase* pContact : Pages().m_pSrvCollision->GetContacts(m_pVolume))
        if (const CKBoundingVolumeBase& rOther = *pContact->GetOther(m_pVolume);
            m_ui32Flags & k_Ready && m_pBall && pContact->IsActive() && rOther.m_pOwner != m_pBall &&
            rOther.m_ui16VolumeMask & VolumeMask::k_Strikes)
            TakeBlow(rOther);
}

void CKHkHeroBallSpawner::TakeBlow(const CKBoundingVolumeBase& a_rBy)
{
    constexpr f32 k_fQuickFade = 0.1f, k_fFade = 0.3f;
    const auto* pHero = CastTo<CKHeroAccess>(a_rBy.m_pOwner);
    const auto speak = [&](u32 a_ui32First)
    {
        if (pHero && m_pSekens)
            m_pSekens->PlaySekens(a_ui32First + pHero->GetHeroIndex() % 2);
    };
    CKQ4GameManager* pGame = CKQ4GameManager::Get();
    if (m_ui8Price != 0 && !(pGame && pGame->SpendMoney(m_ui8Price, m_pNode->GetWorldPosition())))
    {
        if (const CKSound* pSound = GetListItem(m_pSounds, k_RefusedSound); pSound && !pSound->IsPlaying())
            PlayListSound(m_pSounds, k_RefusedSound);
        speak(2);
        return;
    }
    SetFlags(k_Ready, false);
    GetMachine()->PlayAnimation(m_pAnimSet->GetAnimation(k_StruckClip, 0), CAnimBlendDriver::k_FromFrozenPose,
                                IsIn(k_ReadyClip) ? k_fQuickFade : k_fFade);
    m_pBall->SetNodeHidden(false);
    PlayListSound(m_pSounds, k_StruckSound);
    speak(0);
}

void CKHkHeroBallSpawner::GuideBall()
{
    constexpr f32 k_fOutSquared = 3.0f, k_fFreeSquared = 0.7f;
    if (!m_pBall)
        return;
    if (!m_pBall->IsInPlay())
    {
        m_pBall = nullptr;
        if (IsIn(k_ReadyClip))
            Play(k_ClosingClip);
        return;
    }
    CKMatrix place;
    if (!m_ppHotSpots.front()->GetWorldMatrix(place))
        return;
    if (m_pBall->IsCarried())
    {
        m_pBall->SetCarriedMatrix(place);
        if (m_pVolume && LengthSquaredVector3(m_pBall->GetPosition() - m_pVolume->GetWorldPosition()) >= k_fOutSquared)
            LetGo();
    }
    else if (LengthSquaredVector3(m_pBall->GetPosition() - place.position) >= k_fFreeSquared + m_pBall->GetRadius())
    {
        m_pBall->SetMayBeTaken(true);
        m_pBall = nullptr;
    }
}

void CKHkHeroBallSpawner::LetGo()
{
    constexpr f32 k_fSpeed = 1.0f;
    m_pBall->SetCarried(false);
    m_pBall->SetMayBeTaken(true);
    m_pBall->SetNodeHidden(false);
    m_pBall->SetDirection(m_pNode->GetWorldMatrix().at);
    m_pBall->SetSpeed(k_fSpeed);
}

// --- What it shows to whoever stands before it

void CKHkHeroBallSpawner::ShowHint(u32 a_ui32Player)
{
    if (auto* pGame = CastTo<CKCommonGameManager>(Pages().m_pGameManager))
        pGame->ClaimHeroForInteraction(*this, 0, a_ui32Player);
}

void CKHkHeroBallSpawner::OfferBall()
{
    const CKHeroAccess* pLast = nullptr;
    const CKGrpHeroBase* pTeam = CKGrpHeroBase::Get();
    if (!pTeam)
        return;
    for (const CKHeroAccess* pHero : pTeam->GetControlledHeroes())
    {
        constexpr f32 k_fNearSq = 6.0f;
        const CKVector3 vWay = m_pNode->GetWorldPosition() - pHero->GetPosition();
        if (!pHero->m_pNode || !pHero->m_pNode->IsInPicture() || LengthSquaredVector3(vWay) >= k_fNearSq ||
            DotVector3(vWay, pHero->GetDirection()) <= 0.0f)
            continue;
        ShowHint(pHero->GetControllingPlayer());
        if (!pLast || !m_pIcon || m_pIcon->m_ui32Player != pLast->GetControllingPlayer())
            pLast = pHero; // who was shown it first goes on being shown it
    }
    if (!pLast)
        return ReleaseIcon();
    if (!m_pIcon)
        m_pIcon = Pages().m_pSrvFx->Take<CKInputIconNodeFx>(m_pCpnt->m_pIconFxData, this);
    if (!m_pIcon)
        return;
    m_pIcon->PlaceAtMatrix(m_pNode->GetWorldMatrix());
    m_pIcon->m_ui32Player = pLast->GetControllingPlayer();
}

void CKHkHeroBallSpawner::ReleaseIcon()
{
    if (CKInputIconNodeFx* pIcon = std::exchange(m_pIcon, nullptr))
        pIcon->Release(this);
}

// --- What it is doing

void CKHkHeroBallSpawner::Advance(f32 a_fSeconds)
{
    CAnimatedNode& rMachine = *GetMachine();
    const bool bEnds = rMachine.IsAnimationEnding(a_fSeconds);
    if (IsIn(k_StruckClip) && bEnds)
    {
        Play(k_ClosingClip);
        if (m_pBall)
            m_pCpnt->ShowReleaseFx(m_pBall->GetPosition());
        PlayListSound(m_pSounds, k_CloseSound);
    }
    else if (IsIn(k_ClosingClip) && bEnds)
    {
        Pages().m_pSrvCollision->DisableTargetVolume(m_pVolume);
        m_evClosed.Send(this);
        Play(k_EmptyClip);
        if (m_pBall && m_pBall->IsCarried())
            LetGo();
    }
    else if (IsIn(k_ProducingClip))
    {
        const f32 time = rMachine.GetAnimationLocalTime();
        if (m_pBall && (bEnds || (time < m_fRevealTime && time + a_fSeconds >= m_fRevealTime)))
        {
            m_pBall->SetNodeHidden(false);
            SetFlags(k_Ready, true);
        }
        if (bEnds)
            Play(m_ui32Flags & k_Works ? k_ReadyClip : k_ClosingClip);
        else
            rMachine.AdvanceAnimationTime(a_fSeconds);
    }
    else
        rMachine.AdvanceAnimationTime(a_fSeconds);
}

// While somebody is there, the farthest ball has to go when none is left.
void CKHkHeroBallSpawner::ProduceBall()
{
    constexpr f32 k_fNear = 5.0f;
    const CKGrpHeroBase* pTeam = CKGrpHeroBase::Get();
    const CKVector3& vHere = m_pNode->GetWorldPosition();
    const auto isNear = [&](const CKHeroAccess* a_pHero)
    { return DistanceVector3(a_pHero->GetPosition(), vHere) < k_fNear; };
    if (!m_pCpnt->HasFreeBall() &&
        (!pTeam || std::ranges::none_of(pTeam->GetControlledHeroes(), isNear) || !m_pCpnt->PopFarthest(vHere)))
        return;
    const std::size_t spot = std::size_t(RandInt()) * m_ppHotSpots.size() / (std::size_t(k_i32RandMax) + 1);
    CKVector3 vPlace = vHere;
    m_ppHotSpots[spot]->GetWorldPosition(vPlace);
    m_pBall = m_pCpnt->TakeBall(vPlace, {m_fBallLife, m_fBallStartRadius, m_fBallEndRadius, m_fBallLiveRadius,
                                         (m_ui32Flags & k_LifeStartsWithFirstHero) != 0});
    if (!m_pBall)
        return;
    m_apSpawned.push_back(m_pBall);
    SetFlags(k_Ready, false);
    m_pBall->SetNodeHidden(true);
    Pages().m_pSrvCollision->EnableTargetVolume(m_pVolume);
    Play(k_ProducingClip);
    PlayListSound(m_pSounds, k_ProduceSound);
}

void CKHkHeroBallSpawner::IdleAway(f32 a_fSeconds)
{
    if (!m_pBall || m_fIdleChance == 0.0f || !(m_ui32Flags & k_Ready) || (m_fIdleClock += a_fSeconds) < m_fIdlePeriod)
        return;
    m_fIdleClock = 0.0f;
    if (RandFraction() >= m_fIdleChance)
        return;
    Play(k_ClosingClip);
    PlayListSound(m_pSounds, k_CloseSound);
    SetFlags(k_Ready, false);
}
