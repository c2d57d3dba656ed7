#include "mechanisms/CKHkBridgeBase.h"

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "core/CKBodyIo.h"
#include "core/CKStateRecord.h"
#include "core/CKTimer.h"
#include "core/CKYellowPages.h"
#include "engine/CKMessages.h"
#include "events/CKCallbackDescriptor.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "render/CNode.h"
#include "world/CCollisionMeshBase.h"
#include "world/CKPFGraphElement.h"

#include <algorithm>

const std::array<CKStateSwitch<CKHkBridgeBase>::Handler, 9> CKHkBridgeBase::k_aStates = {
    &CKHkBridgeBase::Retracted, &CKHkBridgeBase::Extending,  &CKHkBridgeBase::Extended,
    &CKHkBridgeBase::Unfolding, &CKHkBridgeBase::Raising,    &CKHkBridgeBase::Lowering,
    &CKHkBridgeBase::Folding,   &CKHkBridgeBase::Retracting, &CKHkBridgeBase::Paused};

CKHkBridgeBase::CKHkBridgeBase() : m_States(*this, k_aStates) {}

void CKHkBridgeBase::Segment::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_pMesh, m_pNode, m_pSideMesh);
}

void CKHkBridgeBase::Part::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_pMesh, m_pNode);
}

void CKHkBridgeBase::Unload()
{
    Super::Unload();
    m_aSegments.clear();
    m_aParts.clear();
}

void CKHkBridgeBase::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Counted<u8>(m_aSegments);
    a_rIo.Fields(m_fSegmentLength, m_fLiftLow, m_fLiftHigh, m_fSlideSpeed, m_fSlideAcceleration);
    a_rIo.Counted<u32>(m_aParts);
    a_rIo.Fields(m_pSounds, m_evExtended, m_aUnusedEvents, m_bLockWhenStarted, m_bLocked, m_fLiftSpeed, m_apPathLinks,
                 m_bNotifyHeroes);
}

void CKHkBridgeBase::AttachSounds(CNode* a_pNode)
{
    AttachSoundsToNode(m_pSounds, a_pNode);
}

// --- What it is told

i32 CKHkBridgeBase::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    auto* pHero = a_rPayload.GetObject<CKHeroAccess>();
    switch (a_ui16Message)
    {
    case k_MsgHeroGrab:
        if (pHero)
            CarryHero(*pHero);
        return k_Handled;
    case k_MsgHeroRelease:
        for (CKHeroAccess*& rpCarried : m_apCarried)
            if (pHero && rpCarried == pHero)
                DropHero(rpCarried);
        return k_Handled;
    case k_MsgExtend:
    case k_MsgRetract:
    case k_MsgToggle:
    case k_MsgExtendOne:
        BeginLife(); // perhaps nobody has been there yet
        if (!m_bLockedNow && !m_aSegments.empty())
            Obey(a_ui16Message);
        return k_Handled;
    default:
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    }
}

void CKHkBridgeBase::Obey(u16 a_ui16Message)
{
    const State out = GetWayOut();
    const bool bIn = a_ui16Message == k_MsgRetract || (a_ui16Message == k_MsgToggle && out == GetState());
    if (IsDormant())
        return ObeyUnseen(bIn, a_ui16Message == k_MsgExtendOne);
    if (a_ui16Message == k_MsgExtendOne)
        m_bPauseRequested = true;
    if (!bIn && out != GetState())
        DropAllHeroes();
    if (bIn)
        OpenFarPaths(false);
    if (const State next = bIn ? GetWayIn() : out; next != GetState())
        m_States.SwitchTo(next);
    UpdateInputLock();
}

void CKHkBridgeBase::ObeyUnseen(bool a_bIn, bool a_bOnlyOne)
{
    const bool bWasExtended = IsExtended();
    m_ui32Segment = GetState() == k_Paused ? m_ui32Segment + 1 : 1;
    const bool bPauses = a_bOnlyOne && !bWasExtended && m_ui32Segment < m_aSegments.size();
    m_States.m_ui8Current = a_bIn ? k_Retracted : bPauses ? k_Paused : k_Extended;
    m_bLockedNow = m_bLockWhenStarted && !a_bIn;
    if (IsExtended() && !bWasExtended)
        m_evExtended.Send(this);
}

CKHkBridgeBase::State CKHkBridgeBase::GetWayOut() const
{
    switch (GetState())
    {
    case k_Retracted:
    case k_Retracting:
    case k_Paused:
        return k_Extending;
    case k_Lowering:
        return k_Raising;
    case k_Folding:
        return k_Unfolding;
    default:
        return GetState();
    }
}

CKHkBridgeBase::State CKHkBridgeBase::GetWayIn() const
{
    switch (GetState())
    {
    case k_Extending:
        return k_Retracting;
    case k_Extended:
    case k_Raising:
        return k_Lowering;
    case k_Paused: // its last segment isn't out
        return k_Folding;
    case k_Unfolding:
        return k_Folding;
    default:
        return GetState();
    }
}

i32 CKHkBridgeBase::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    if (a_ui32Kind != 0 || a_rDescriptor.m_ui32Number != k_ui32IsExtended)
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    a_rDescriptor.SetBoolCallback<&CKHkBridgeBase::IsExtended>();
    return 0;
}

// --- Its life

void CKHkBridgeBase::Notify(u32 a_ui32Kind)
{
    constexpr u32 k_ui32LevelStart = 0;
    if (a_ui32Kind == k_ui32LevelStart)
        m_bInitialised = m_bStartExtended = false;
}

i32 CKHkBridgeBase::ApplyState(const CKStateRecord& a_rState)
{
    constexpr u32 k_ui32Retracted = 1;
    if (a_rState.m_ui32Kind != k_ui32Retracted)
        return 0;
    m_bInitialised = false;
    m_bStartExtended = a_rState.m_ui32Value == 0;
    return 1;
}

void CKHkBridgeBase::OnLevelRestart()
{
    if (!IsDormant())
        Start();
    else
        m_bInitialised = false; // it starts when its sector comes
}

void CKHkBridgeBase::Start()
{
    DropAllHeroes();
    m_bInitialised = false;
    BeginLife();
    Pose(m_bStartExtended ? u32(m_aSegments.size()) : 0);
    UpdateInputLock();
}

// Only in numbers.
void CKHkBridgeBase::BeginLife()
{
    if (std::exchange(m_bInitialised, true))
        return;
    m_bLockedNow = m_bLocked;
    m_bPauseRequested = false;
    m_ui32Segment = 0;
    m_States.m_ui8Current = m_bStartExtended ? k_Extended : k_Retracted;
}

void CKHkBridgeBase::Activate()
{
    Super::Activate();
    if (m_pNode)
        m_pNode->SetHidden(false);
    if (m_bInitialised)
        Pose(IsExtended() ? u32(m_aSegments.size()) : GetState() == k_Paused ? m_ui32Segment : 0);
    else
        Start();
}

// Nobody sees how a move goes on.
void CKHkBridgeBase::Deactivate()
{
    Super::Deactivate();
    DropAllHeroes();
    FinishMove();
}

void CKHkBridgeBase::FinishMove()
{
    switch (GetState())
    {
    case k_Extending:
    case k_Unfolding:
        if (m_bPauseRequested && !IsLast(m_ui32Segment))
        {
            ++m_ui32Segment;
            m_States.SwitchTo(k_Paused);
            break;
        }
        [[fallthrough]];
    case k_Raising:
        m_States.SwitchTo(k_Extended);
        break;
    case k_Lowering:
    case k_Folding:
    case k_Retracting:
        m_States.SwitchTo(k_Retracted);
        break;
    default:
        break;
    }
    UpdateInputLock();
}

// In short steps, so that it takes as long at any frame rate.
void CKHkBridgeBase::Update(const CKTimer& a_rTimer)
{
    constexpr f32 k_fLongestStep = 1.0f / 120.0f;
    const State state = GetState();
    if (state == k_Retracted || state == k_Extended || state == k_Paused || !a_rTimer.IsRunning())
        return;
    const f32 steps = std::ceil(a_rTimer.FrameTime() / k_fLongestStep - 0.01f);
    m_fStep = a_rTimer.FrameTime() / std::max(steps, 1.0f);
    for (f32 i = 0.0f; i < steps; ++i)
        m_States.Update(a_rTimer);
    MoveMeshes();
    if (GetState() == k_Retracting)
        CatchHeroes();
    UpdateCarried();
    UpdateInputLock();
}

void CKHkBridgeBase::UpdateInputLock()
{
    const State state = GetState();
    const bool bLock =
        m_bNotifyHeroes && !IsDormant() && (state == k_Extending || state == k_Unfolding || state == k_Raising);
    CKGrpHeroBase* pTeam = CKGrpHeroBase::Get();
    if (bLock == m_bInputLocked || !pTeam)
        return;
    m_bInputLocked = bLock;
    pTeam->SetInputLocked(*this, bLock);
}

// --- Where things are

void CKHkBridgeBase::Pose(u32 a_ui32SegmentsOut)
{
    const u32 count = u32(m_aSegments.size());
    m_fLift = a_ui32SegmentsOut == count ? m_fLiftHigh : m_fLiftLow;
    for (u32 i = 0; i < count; ++i)
    {
        const bool bOut = i < a_ui32SegmentsOut;
        PlaceSegment(i, bOut ? m_fSegmentLength : 0.0f);
        SetSegmentEnabled(i, bOut);
        PoseParts(i, bOut);
    }
    MoveMeshes();
    OpenFarPaths(a_ui32SegmentsOut == count);
    if (m_apPathLinks[k_NearEnd])
        m_apPathLinks[k_NearEnd]->SetPassable(a_ui32SegmentsOut == count);
}

void CKHkBridgeBase::PlaceSegment(u32 a_ui32Segment, f32 a_fWay)
{
    if (CNode* pNode = m_aSegments[a_ui32Segment].m_pNode)
        pNode->SetPosition({0.0f, IsLast(a_ui32Segment) ? m_fLift : 0.0f, a_fWay});
}

// Those that are in lie in the place of the first one, so nobody misses them.
void CKHkBridgeBase::SetSegmentEnabled(u32 a_ui32Segment, bool a_bOn, bool a_bSideToo)
{
    const Segment& rSegment = m_aSegments[a_ui32Segment];
    if (rSegment.m_pNode && a_ui32Segment > 0)
        rSegment.m_pNode->SetHidden(!a_bOn);
    if (rSegment.m_pMesh)
        rSegment.m_pMesh->SetEnabled(a_bOn);
    if (rSegment.m_pSideMesh)
        rSegment.m_pSideMesh->SetEnabled(a_bOn && a_bSideToo);
}

CKHkBridgeBase::Part* CKHkBridgeBase::GetPart(u32 a_ui32Segment, u32 a_ui32Part)
{
    const std::size_t index = std::size_t(a_ui32Segment) * GetPartsPerSegment() + a_ui32Part;
    return index < m_aParts.size() ? &m_aParts[index] : nullptr;
}

void CKHkBridgeBase::SetPartMeshesEnabled(u32 a_ui32Segment, bool a_bOn)
{
    for (u32 i = 0; i < GetPartsPerSegment(); ++i)
        if (Part* pPart = GetPart(a_ui32Segment, i); pPart && pPart->m_pMesh)
            pPart->m_pMesh->SetEnabled(a_bOn);
}

bool CKHkBridgeBase::IsBridgePart(const CCollisionMeshBase* a_pMesh) const
{
    return a_pMesh && (std::ranges::find(m_aSegments, a_pMesh, &Segment::m_pMesh) != m_aSegments.end() ||
                       std::ranges::find(m_aParts, a_pMesh, &Part::m_pMesh) != m_aParts.end());
}

// Heroes come next, and stand where the meshes are.
void CKHkBridgeBase::MoveMeshes()
{
    const auto move = [](CCollisionMeshBase* a_pMesh)
    {
        if (a_pMesh && a_pMesh->m_ui16Flags & CCollisionMeshBase::k_Enabled)
            a_pMesh->UpdateFromNode();
    };
    for (const Segment& rSegment : m_aSegments)
    {
        move(rSegment.m_pMesh);
        move(rSegment.m_pSideMesh);
    }
    for (const Part& rPart : m_aParts)
        move(rPart.m_pMesh);
}

void CKHkBridgeBase::OpenFarPaths(bool a_bOpen)
{
    for (u32 i = 0; i < k_PathLinkCount; ++i)
        if (m_apPathLinks[i] && i != k_NearEnd)
            m_apPathLinks[i]->SetPassable(a_bOpen);
}

// --- Its states. They move on by m_fStep.

u8 CKHkBridgeBase::Retracted(const CKTimer*, CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Enter)
    {
        m_bPauseRequested = false;
        Pose(0);
    }
    else if (a_ePhase == CKStatePhase::Leave)
        m_ui32Segment = 0;
    return k_Retracted;
}

void CKHkBridgeBase::BeginSlide(f32 a_fFrom, f32 a_fTo)
{
    constexpr f32 k_fVolume = 0.65f, k_fPitch = 1.6f;
    const bool bMoves = m_fSlideSpeed > 0.0f && m_fSlideAcceleration > 0.0f; // else it is there at once
    m_Slide = {a_fTo, m_fSlideSpeed, 0.0f, m_fSlideAcceleration, bMoves ? a_fFrom : a_fTo};
    if (CKSound* pSound = GetListItem(m_pSounds, k_SlideSound))
        pSound->SetVolume(k_fVolume);
    PlayListSound(m_pSounds, k_SlideSound, k_fPitch);
}

u8 CKHkBridgeBase::Extending(const CKTimer*, CKStatePhase a_ePhase, u8 a_ui8Other)
{
    if (a_ePhase == CKStatePhase::Enter)
    {
        BeginSlide(a_ui8Other == k_Retracting ? m_Slide.current : 0.0f, m_fSegmentLength);
        SetSegmentEnabled(m_ui32Segment, true, false);
    }
    if (a_ePhase == CKStatePhase::Leave && m_bLockWhenStarted && a_ui8Other != k_Retracting)
        m_bLockedNow = true;
    if (a_ePhase != CKStatePhase::Update)
        return k_Extending;
    PlaceSegment(m_ui32Segment, ApproachValueAccelerated(m_Slide, m_fStep));
    if (m_Slide.current < m_fSegmentLength)
        return k_Extending;
    SetSegmentEnabled(m_ui32Segment, true);
    return k_Unfolding;
}

u8 CKHkBridgeBase::Extended(const CKTimer*, CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Enter)
    {
        m_bPauseRequested = false;
        Pose(u32(m_aSegments.size()));
        m_evExtended.Send(this);
    }
    else if (a_ePhase == CKStatePhase::Leave && !m_aSegments.empty())
        m_ui32Segment = u32(m_aSegments.size() - 1);
    return k_Extended;
}

u8 CKHkBridgeBase::Unfolding(const CKTimer*, CKStatePhase a_ePhase, u8 a_ui8Other)
{
    if (a_ePhase == CKStatePhase::Enter)
    {
        SetPartMeshesEnabled(m_ui32Segment, true);
        if (a_ui8Other != k_Folding) // whose way back begins where they are
            BeginParts(true);
    }
    if (a_ePhase != CKStatePhase::Update || !MoveParts(true, m_fStep))
        return k_Unfolding;
    ++m_ui32Segment;
    if (m_ui32Segment >= m_aSegments.size())
        return k_Raising;
    return m_bPauseRequested ? k_Paused : k_Extending;
}

u8 CKHkBridgeBase::Raising(const CKTimer*, CKStatePhase a_ePhase, u8)
{
    constexpr f32 k_fPitch = 1.45f;
    if (a_ePhase == CKStatePhase::Enter)
        m_ui32Segment = u32(m_aSegments.size() - 1);
    if (a_ePhase != CKStatePhase::Update)
        return k_Raising;
    m_fLift = m_fLiftSpeed > 0.0f ? std::min(m_fLift + m_fLiftSpeed * m_fStep, m_fLiftHigh) : m_fLiftHigh;
    PlaceSegment(m_ui32Segment, m_fSegmentLength);
    if (m_fLift < m_fLiftHigh)
        return k_Raising;
    PlayListSound(m_pSounds, k_LiftSound, k_fPitch);
    return k_Extended;
}

u8 CKHkBridgeBase::Lowering(const CKTimer*, CKStatePhase a_ePhase, u8)
{
    constexpr f32 k_fPitch = 1.45f;
    if (a_ePhase == CKStatePhase::Enter)
        PlayListSound(m_pSounds, k_LiftSound, k_fPitch);
    if (a_ePhase != CKStatePhase::Update)
        return k_Lowering;
    m_fLift = m_fLiftSpeed > 0.0f ? std::max(m_fLift - m_fLiftSpeed * m_fStep, m_fLiftLow) : m_fLiftLow;
    PlaceSegment(m_ui32Segment, m_fSegmentLength);
    return m_fLift <= m_fLiftLow ? k_Folding : k_Lowering;
}

u8 CKHkBridgeBase::Folding(const CKTimer*, CKStatePhase a_ePhase, u8 a_ui8Other)
{
    if (a_ePhase == CKStatePhase::Enter)
    {
        if (a_ui8Other == k_Paused)
            --m_ui32Segment;
        if (a_ui8Other != k_Unfolding)
            BeginParts(false);
    }
    else if (a_ePhase == CKStatePhase::Leave)
        SetPartMeshesEnabled(m_ui32Segment, false);
    return a_ePhase == CKStatePhase::Update && MoveParts(false, m_fStep) ? k_Retracting : k_Folding;
}

u8 CKHkBridgeBase::Retracting(const CKTimer*, CKStatePhase a_ePhase, u8 a_ui8Other)
{
    if (a_ePhase == CKStatePhase::Enter)
        BeginSlide(a_ui8Other == k_Extending ? m_Slide.current : m_fSegmentLength, 0.0f);
    else if (a_ePhase == CKStatePhase::Leave && a_ui8Other == k_Retracted)
        DropAllHeroes();
    if (a_ePhase != CKStatePhase::Update)
        return k_Retracting;
    PlaceSegment(m_ui32Segment, ApproachValueAccelerated(m_Slide, m_fStep));
    if (m_Slide.current > 0.0f)
        return k_Retracting;
    SetSegmentEnabled(m_ui32Segment, false);
    if (m_ui32Segment == 0)
        return k_Retracted;
    --m_ui32Segment;
    return k_Folding;
}

u8 CKHkBridgeBase::Paused(const CKTimer*, CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Enter)
        m_bPauseRequested = false;
    return k_Paused;
}
