#include "levelobjects/CKHkSavePoint.h"

#include "audio/CKSoundList.h"
#include "camera/CKCameraTrackBase.h"
#include "camera/CKSrvCamera.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKTimer.h"
#include "core/CKUtils.h"
#include "engine/CKGameSpawnPoint.h"
#include "engine/CKMessages.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKHeroAccess.h"
#include "levelobjects/CKSavePointCpnt.h"
#include "mechanisms/HeldHeroes.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/CKAnmKeyFrameController.h"
#include "render/CSGHotSpot.h"
#include "render/NodeAlpha.h"
#include "script/speech/CKSekensLauncherCpnt.h"
#include "world/CCollisionMeshBase.h"
#include "world/CKSrvPathFinding.h"

static const CKClassDescriptor<CKHkSavePoint> s_Descriptor;

void CKHkSavePoint::Unload()
{
    Super::Unload();
    m_apSitAnims.clear();
    m_apSeats.clear();
    m_apApproaches.clear();
    m_aParts.clear();
}

void CKHkSavePoint::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    u8 ui8Heroes = u8(m_apSitAnims.size());
    a_rIo.Fields(m_pGlow, ui8Heroes);
    a_rIo.Elements(m_apSitAnims, ui8Heroes);
    a_rIo.Fields(m_pAnims, m_ui32HeroMask, m_pSounds, m_pPlatform);
    a_rIo.Unused<CKObjectRef>(k_ui32NullRef);
    a_rIo.Fields(m_fWalkTimeLimit, m_fSealDelay, m_fWakeRadius, m_fJumpHeight, m_fJumpAngle1, m_fJumpAngle2,
                 m_fJumpTime, m_fCancelDelay, m_ui8MinAlpha, m_GatherEvents, m_LeaveEvents);
    a_rIo.Elements(m_apSeats, ui8Heroes);
    a_rIo.Elements(m_apApproaches, ui8Heroes);
    a_rIo.Unused<CKObjectRef>(k_ui32NullRef);
    a_rIo.Fields(m_pSpawnPoint, m_pCpnt, m_ui8SeatsNeeded, m_pHints, m_bJumpOut, m_pCamera, m_fCameraBlend);
}

void CKHkSavePoint::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    if (a_eContext == CKLoadContext::Level)
        m_aParts.resize(m_apSeats.size());
}

void CKHkSavePoint::AttachSounds(CNode* a_pNode)
{
    AttachSoundsToNode(m_pSounds, a_pNode);
}

i32 CKHkSavePoint::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    switch (a_ui16Message)
    {
    case k_MsgHeroRelease:
        if (auto* pHero = a_rPayload.GetObject<CKHeroAccess>())
            if (Part* pPart = FindPart(*pHero))
                LetGo(*pHero, *pPart);
        if (m_ePhase == Phase::Saving)
            m_ePhase = Phase::Gathering;
        return k_Handled;
    case k_MsgCallOff:
        if (m_ePhase == Phase::Interrupted)
            EndPhase();
        return k_Handled;
    }
    return Super::HandleMessage(a_ui16Message, a_rPayload);
}

// --- Its level and its sector

void CKHkSavePoint::OnLevelRestart()
{
    EndPhase();
    if (!IsDormant())
        Reset();
}

void CKHkSavePoint::OnHold()
{
    Super::OnHold();
    EndPhase();
}

void CKHkSavePoint::Activate()
{
    Super::Activate();
    EndPhase();
    Reset();
    BlockPath(true);
}

void CKHkSavePoint::Deactivate()
{
    Super::Deactivate();
    EndPhase();
    Reset();
    BlockPath(false);
}

void CKHkSavePoint::Reset()
{
    m_eLamp = Lamp::Closed;
    if (auto* pLamp = CastTo<CAnimatedNode>(m_pNode))
        pLamp->SetAnimationNow(m_pAnims ? m_pAnims->GetEntry(k_ClosesClip) : nullptr);
    if (CKAnmKeyFrameController* pPlayer = GetPlayer())
        pPlayer->m_fTime = pPlayer->GetDuration();
    StopListSound(m_pSounds, k_OpenSound);
    if (m_pCpnt)
        m_pCpnt->ShowOpenNode(false);
    SetGlowAlpha(m_ui8MinAlpha);
}

void CKHkSavePoint::BlockPath(bool a_bOn) const
{
    CKSrvPathFinding* pPaths = Pages().m_pSrvPathFinding;
    if (!m_pCpnt || !m_pNode || !pPaths)
        return;
    m_pNode->UpdateWorldMatrix();
    const CKVector3& vHere = m_pNode->GetWorldPosition();
    CKPFPosition place = {vHere};
    if (pPaths->LocateNode(place))
        pPaths->MarkCellsInRectangle(place.m_ui16Node,
                                     vHere + CKVector3{m_pCpnt->m_fBlockMinX, 0, m_pCpnt->m_fBlockMinZ},
                                     vHere + CKVector3{m_pCpnt->m_fBlockMaxX, 0, m_pCpnt->m_fBlockMaxZ}, a_bOn);
}

// --- Frame by frame

void CKHkSavePoint::Update(const CKTimer& a_rTimer)
{
    if (!m_pNode || !m_pPlatform || !a_rTimer.IsRunning())
        return;
    const f32 seconds = a_rTimer.FrameTime();
    switch (m_ePhase)
    {
    case Phase::Waiting:
        Wait();
        break;
    case Phase::Gathering:
        Gather(seconds);
        break;
    case Phase::Interrupted:
        Interrupt(seconds);
        break;
    case Phase::Saving:
        if (!HasShow() || m_eLamp == Lamp::Closed)
        {
            if (m_pSpawnPoint)
                SendMessage(*m_pSpawnPoint, CKGameSpawnPoint::k_MakeCurrentAndSave);
            GiveViewBack();
            BeginLeaving();
        }
        else if (m_eLamp != Lamp::Closing)
            Light();
        break;
    case Phase::Leaving:
        Leave();
        break;
    }
    MarkSeats();
    MoveLamp(m_ePhase == Phase::Leaving ? 2.0f * seconds : seconds);
}

// --- The lamp

bool CKHkSavePoint::HasShow() const
{
    const CKQ4GameManager* pGame = CKQ4GameManager::Get();
    return pGame && !pGame->IsFreeGame();
}

CKAnmKeyFrameController* CKHkSavePoint::GetPlayer() const
{
    const auto* pLamp = CastTo<CAnimatedNode>(m_pNode);
    return pLamp ? pLamp->GetActiveController() : nullptr;
}

void CKHkSavePoint::PlayClip(LampClip a_eClip)
{
    constexpr f32 k_fFade = 0.2f;
    if (auto* pLamp = CastTo<CAnimatedNode>(m_pNode))
        pLamp->PlayAnimation(m_pAnims ? m_pAnims->GetEntry(a_eClip) : nullptr, CAnimBlendDriver::k_FromFrozenPose,
                             k_fFade);
}

void CKHkSavePoint::SetLampOpen(bool a_bOpen)
{
    if (a_bOpen && m_eLamp == Lamp::Closed)
    {
        m_eLamp = Lamp::Opening;
        PlayClip(k_OpensClip);
        if (m_ePhase != Phase::Waiting) // for nobody who comes
            return;
        LoopListSound(m_pSounds, k_OpenSound);
        if (m_pCpnt)
        {
            m_pCpnt->SetMarkPosition(m_pNode->GetWorldPosition());
            m_pCpnt->StartMark();
        }
        if (m_pHints)
            m_pHints->PlaySekens(k_OpenHint);
    }
    else if (!a_bOpen && m_eLamp == Lamp::Open)
    {
        m_eLamp = Lamp::Closing;
        PlayClip(k_ClosesClip);
        if (m_pCpnt)
            m_pCpnt->ShowOpenNode(false);
    }
}

// It flares up, and closes.
void CKHkSavePoint::Light()
{
    m_eLamp = Lamp::Closing;
    PlayClip(k_LitClip);
    PlayListSound(m_pSounds, k_LitSound);
    StopListSound(m_pSounds, k_OpenSound);
    if (m_pCpnt)
        m_pCpnt->ShowOpenNode(false);
    CKSrvCamera* pCamera = Pages().m_pSrvCamera;
    if (!m_pCamera || !pCamera)
        return;
    pCamera->m_Holders.Set(*this, true);
    if (pCamera->m_pCurrentCamera != m_pCamera)
        pCamera->RequestCamera(m_pCamera, m_fCameraBlend);
}

void CKHkSavePoint::MoveLamp(f32 a_fSeconds)
{
    constexpr f32 k_fFull = 254.0f;
    if (m_eLamp == Lamp::Open || m_eLamp == Lamp::Closed)
        return;
    CKAnmKeyFrameController* pPlayer = GetPlayer();
    f32 share = 1.0f;
    if (pPlayer && pPlayer->m_pAnimation && pPlayer->GetDuration() > 0.0f)
    {
        pPlayer->m_fTime = std::min(pPlayer->m_fTime + a_fSeconds, pPlayer->GetDuration());
        share = pPlayer->m_fTime / pPlayer->GetDuration();
    }
    const bool bCloses = m_eLamp == Lamp::Closing;
    const bool bShines = pPlayer && m_pAnims && bCloses && pPlayer->m_pAnimation == m_pAnims->GetEntry(k_LitClip);
    if (!bShines || share == 1.0f)
        SetGlowAlpha(u8(std::lerp(f32(m_ui8MinAlpha), k_fFull, bCloses ? 1.0f - share : share)));
    if (share < 1.0f)
        return;
    m_eLamp = bCloses ? Lamp::Closed : Lamp::Open;
    if (bCloses)
        StopListSound(m_pSounds, k_OpenSound);
    else if (m_pCpnt)
    {
        m_pCpnt->SetOpenNodePosition(m_pNode->GetWorldPosition());
        m_pCpnt->ShowOpenNode(true);
    }
}

void CKHkSavePoint::SetGlowAlpha(u8 a_ui8Alpha)
{
    if (m_pGlow && std::exchange(m_ui8GlowAlpha, a_ui8Alpha) != a_ui8Alpha)
        for (CSGLeaf* pChild = m_pGlow->m_pFirstChild; pChild; pChild = pChild->m_pNextSibling)
            SetChildrenAlpha(CastTo<CNode>(pChild), a_ui8Alpha, true);
}

// A single seat is marked above the lamp's foot.
void CKHkSavePoint::MarkSeats() const
{
    if (!m_pCpnt || (m_eLamp != Lamp::Open && m_eLamp != Lamp::Opening))
        return;
    constexpr std::size_t k_MostHeroes = 32; // the mask's bits
    for (u32 i = 0; i < std::min(m_aParts.size(), k_MostHeroes); ++i)
    {
        const CSGHotSpot* pSeat = GetListItem(m_apSeats, i);
        CKVector3 vSeat;
        if (!(m_ui32HeroMask >> i & 1) || m_aParts[i].m_eGuest == Guest::Seated ||
            m_aParts[i].m_eGuest == Guest::AtSeat || m_aParts[i].m_eGuest == Guest::SittingDown || !pSeat ||
            !pSeat->GetWorldPosition(vSeat))
            continue;
        const CKMatrix& rPlace = m_pNode->GetWorldMatrix();
        if (m_ui8SeatsNeeded == 1 && rPlace.up.y != 0.0f)
            vSeat = rPlace.position + rPlace.up * ((vSeat.y - rPlace.position.y) / rPlace.up.y);
        m_pCpnt->AddSeatMark(vSeat);
    }
}
