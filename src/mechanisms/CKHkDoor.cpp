#include "mechanisms/CKHkDoor.h"

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "camera/CKSrvCamera.h"
#include "core/CKApproach.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "events/CKCallbackDescriptor.h"
#include "events/CKDetectorBase.h"
#include "fx/effects/CKParticlesEffectFx.h"
#include "hero/CKGrpHeroBase.h"
#include "render/CNode.h"
#include "world/CCollisionMeshBase.h"
#include "world/CKPFGraphNode.h"

#include <algorithm>
#include <array>

static const CKClassDescriptor<CKHkDoor> s_Descriptor;

enum DoorSound : u32
{
    k_Moves,
    k_Stops,
};

void CKHkDoor::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    u8 ui8PairCount = u8(m_apZonesA.size());
    a_rIo.Fields(m_fMaxOpening, m_fSpeed, m_fFxHeight, m_ui16PairActions, ui8PairCount);
    a_rIo.Elements(m_apZonesA, ui8PairCount);
    a_rIo.Elements(m_apZonesB, ui8PairCount);
    a_rIo.Fields(m_pSounds, m_pMesh, m_pLeaf2, m_pPathNodeA, m_pPathNodeB, m_evOpened, m_evClosed, m_pMoveFxData);
    if (a_rIo.IsReading())
        m_apZonesA.resize(m_apZonesB.size()); // of a damaged file
}

i32 CKHkDoor::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    switch (a_ui16Message)
    {
    case k_MsgOpen:
    case k_MsgClose:
        SetFlags(k_Open, a_ui16Message == k_MsgOpen);
        return k_Handled;
    case k_MsgAutomaticOn:
    case k_MsgAutomaticOff:
        SetFlags(k_Automatic, a_ui16Message == k_MsgAutomaticOn);
        ResetZones();
        return k_Handled;
    case k_MsgOpenNow:
    case k_MsgCloseNow:
        SetFlags(k_Open, a_ui16Message == k_MsgOpenNow);
        SetOpenNow();
        return k_Handled;
    default:
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    }
}

i32 CKHkDoor::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    switch (a_rDescriptor.m_ui32Number)
    {
    case k_ui32IsOpenWanted:
        a_rDescriptor.SetBoolCallback<&CKHkDoor::IsOpenWanted>();
        return 0;
    case k_ui32IsClosed:
        a_rDescriptor.SetBoolCallback<&CKHkDoor::IsClosed>();
        return 0;
    default:
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    }
}

// The leaves follow when the level starts, or goes on.
void CKHkDoor::SetEnabled(bool a_bEnabled)
{
    SetFlags(k_Open, m_ui32Flags & (a_bEnabled ? k_OpenWhenOn : k_OpenWhenOff));
    SetFlags(k_Automatic, m_ui32Flags & (a_bEnabled ? k_AutomaticWhenOn : k_AutomaticWhenOff));
    ResetZones();
}

void CKHkDoor::OnLevelRestart()
{
    if (IsDormant())
        return;
    m_bClosesBehind = false;
    SetOpenNow();
    ResetZones();
}

// Both leaves come with their sector, and stand where its file has them.
void CKHkDoor::Activate()
{
    Super::Activate();
    if (!m_pNode)
        return;
    const CKMatrix& rClosed = m_pNode->m_Frame.m_Modelling;
    const CKVector3 avAxes[] = {rClosed.right, -rClosed.right, rClosed.up, -rClosed.up, rClosed.at, -rClosed.at};
    if (const u32 axis = (m_ui32Flags & k_SlideAxis) / (k_SlideAxis & -k_SlideAxis); axis < std::size(avAxes))
        m_vSlideAxis = avAxes[axis];
    m_vClosedPos = rClosed.position;
    if (m_pLeaf2 && m_pNode->m_pParent)
    {
        m_pNode->m_pParent->AddChild(*m_pLeaf2);
        m_pLeaf2->SetModellingMatrix(rClosed);
        m_pLeaf2->SetHidden(false);
    }
    m_pNode->SetHidden(false);
    m_bClosesBehind = false;
    SetOpenNow();
    ResetZones();
}

void CKHkDoor::Deactivate()
{
    Super::Deactivate();
    StopMoving();
    if (m_pMesh)
        m_pMesh->SetEnabled(false);
    if (!m_pNode)
        return;
    m_pNode->SetPosition(m_vClosedPos);
    if (!m_pLeaf2)
        return;
    m_pNode->AddChild(*m_pLeaf2);
    m_pLeaf2->ResetMatrix();
    m_pLeaf2->SetHidden(true);
}

void CKHkDoor::AttachSounds(CNode* a_pNode)
{
    for (const u32 sound : {k_Moves, k_Stops})
        if (CKSound* pSound = GetListItem(m_pSounds, sound))
            pSound->AttachToNode(a_pNode);
}

void CKHkDoor::Update(const CKTimer& a_rTimer)
{
    if (!m_pNode)
        return;
    if (m_ui32Flags & k_Automatic)
        WatchZones();
    const f32 goal = IsOpenWanted() ? m_fMaxOpening : 0.0f;
    if (m_fOpening == goal)
        return m_bAtRest ? void() : Rest();

    if (std::exchange(m_bAtRest, false) && IsOpenWanted() && m_pMoveFxData)
    {
        CKMatrix offset;
        SetMatrixPosition(offset, k_vWorldUp * m_fFxHeight);
        m_pMoveFxData->PlaceOn(*m_pNode, offset);
    }
    if (!IsOpenWanted())
        SetPassable(false);
    if (CKSound* pMoves = GetListItem(m_pSounds, k_Moves); pMoves && !pMoves->IsPlaying())
    {
        pMoves->SetLoop(true);
        pMoves->Play();
    }
    m_fOpening = MoveTowards(m_fOpening, goal, a_rTimer.FrameTime() * m_fSpeed);
    PlaceLeaves();
}

void CKHkDoor::Rest()
{
    m_bAtRest = true;
    SetPassable(IsOpenWanted());
    (IsOpenWanted() ? m_evOpened : m_evClosed).Send(this);
    if (m_pMoveFxData && m_pMoveFxData->IsLasting())
        m_pMoveFxData->Stop();
    if (CKSound* pStops = GetListItem(m_pSounds, k_Stops))
        pStops->Play();
    if (CKSound* pMoves = GetListItem(m_pSounds, k_Moves))
        pMoves->Stop(false);
}

// As it is wanted, without a move.
void CKHkDoor::SetOpenNow()
{
    m_fOpening = IsOpenWanted() ? m_fMaxOpening : 0.0f;
    if (!std::exchange(m_bAtRest, true))
        StopMoving();
    if (IsDormant() || !m_pNode)
        return;
    SetPassable(IsOpenWanted());
    PlaceLeaves();
}

// What goes with a move ends at once.
void CKHkDoor::StopMoving()
{
    if (m_pMoveFxData)
        m_pMoveFxData->Stop();
    if (CKSound* pMoves = GetListItem(m_pSounds, k_Moves))
        pMoves->Stop(true);
}

void CKHkDoor::SetPassable(bool a_bPassable)
{
    for (CKPFGraphNode* pNode : {m_pPathNodeA, m_pPathNodeB})
        if (pNode)
            pNode->SetPassable(a_bPassable);
    if (m_pMesh)
        m_pMesh->SetEnabled(!a_bPassable);
}

void CKHkDoor::PlaceLeaves()
{
    m_pNode->SetPosition(m_vClosedPos + m_vSlideAxis * m_fOpening);
    if (m_pLeaf2)
        m_pLeaf2->SetPosition(m_vClosedPos - m_vSlideAxis * m_fOpening);
}

// --- By itself

void CKHkDoor::ResetZones()
{
    m_bZonesReset = true;
    m_aPassages.assign(m_apZonesA.size(), Passage::None);
    m_ePassage = Passage::None;
}

void CKHkDoor::WatchZones()
{
    if (m_aPassages.empty())
        return;
    for (std::size_t i = m_aPassages.size(); i-- > 0;)
        m_aPassages[i] = Watch(i);
    m_bZonesReset = false;
    const Passage ePassage = CombinePassages();
    if (std::exchange(m_ePassage, ePassage) != ePassage && ePassage != Passage::None)
    {
        const auto eAction = Action(m_ui16PairActions >> 2 * u32(ePassage) & 3);
        m_bClosesBehind = eAction == Action::CloseBehind || (m_bClosesBehind && eAction != Action::Open);
        SetFlags(k_Open, IsOpenWanted() || eAction == Action::Open);
    }
    if (m_bClosesBehind && IsLeaderAway())
    {
        m_bClosesBehind = false;
        SetFlags(k_Open, false);
    }
}

CKHkDoor::Passage CKHkDoor::Watch(std::size_t a_Pair) const
{
    CKDetectorBase *pA = m_apZonesA[a_Pair], *pB = m_apZonesB[a_Pair];
    if (!pA || !pB)
        return Passage::None;
    const bool bWasInA = !m_bZonesReset && pA->HasResult(CKDetectorBase::k_IsInside);
    const bool bWasInB = !m_bZonesReset && pB->HasResult(CKDetectorBase::k_IsInside);
    pA->Evaluate();
    pB->Evaluate();
    const bool bIsInA = pA->HasResult(CKDetectorBase::k_IsInside), bIsInB = pB->HasResult(CKDetectorBase::k_IsInside);
    const auto hasCome = [](const CKDetectorBase& a_rZone) // nobody is ever inside a crossing
    { return a_rZone.HasResult(CKDetectorBase::k_IsInside) || a_rZone.HasResult(CKDetectorBase::k_HasEntered); };
    if (!bWasInA && !bWasInB)
        return hasCome(*pA) ? Passage::EnteredA : hasCome(*pB) ? Passage::EnteredB : m_aPassages[a_Pair];
    if (bWasInB && !bIsInB)
        return bIsInA ? Passage::FromBToA : Passage::LeftB;
    if (bWasInA && !bIsInA)
        return bIsInB ? Passage::FromAToB : Passage::LeftA;
    return m_aPassages[a_Pair];
}

// Of several doorways beside each other: the first row that takes what was seen in all of them.
CKHkDoor::Passage CKHkDoor::CombinePassages() const
{
    using enum Passage;
    struct Row
    {
        Passage m_eResult;
        std::array<Passage, 3> m_aeSeen;
    };
    constexpr Row k_aRows[] = {{LeftB, {LeftB, LeftB, LeftB}},          {FromAToB, {LeftB, FromAToB, FromAToB}},
                               {EnteredA, {EnteredA, LeftB, FromAToB}}, {LeftA, {LeftA, LeftA, LeftA}},
                               {FromBToA, {LeftA, FromBToA, FromBToA}}, {EnteredB, {EnteredB, LeftA, FromBToA}}};
    for (const Row& rRow : k_aRows)
        if (std::ranges::all_of(m_aPassages, [&](Passage a_e) { return std::ranges::count(rRow.m_aeSeen, a_e) != 0; }))
            return rRow.m_eResult;
    return None;
}

// Farther than the camera is: he doesn't see it close before his eyes.
bool CKHkDoor::IsLeaderAway() const
{
    constexpr f32 k_fMore = 0.5f;
    const CKGrpHeroBase* pHeroes = CKGrpHeroBase::Get();
    const CNode* pLeader = pHeroes ? pHeroes->GetLeaderNode() : nullptr;
    if (!pLeader)
        return true;
    const CKVector3& vLeader = pLeader->GetWorldPosition();
    return !IsWithinDistanceXZ(m_pNode->GetWorldPosition(), vLeader,
                               DistanceXZ(vLeader, Pages().m_pSrvCamera->m_vEye) + k_fMore);
}
