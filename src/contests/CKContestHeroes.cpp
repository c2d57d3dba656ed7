#include "contests/CKContestHeroes.h"

#include "game/CKQ4GameManager.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHeroAccess.h"
#include "platform/gfx/Hierarchy.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/CNode.h"
#include "render/CSGHotSpot.h"

#include <algorithm>
#include <cmath>

static constexpr u32 k_aui32Players[] = {0, 1};

void CKContestHeroes::Call()
{
    const CKQ4GameManager* pGame = CKQ4GameManager::Get();
    CKGrpQ4Hero* pHeroes = pGame ? pGame->GetHeroGroup() : nullptr;
    if (!pHeroes)
        return;
    m_aui8Slots = {0, 1};
    m_bForTwo = pGame->GetPlayerCount() > 1;
    if (pHeroes->IsEventMode())
        for (const u32 player : k_aui32Players)
            m_aui8Slots[player] = std::min<u8>(pGame->GetCharacter(player), m_apClips.size() - 1);
    pHeroes->SetActiveHeroes(m_aui8Slots[0], m_aui8Slots[1], m_bForTwo);
    for (const u32 player : k_aui32Players)
        if (const CKHeroAccess* pHero = Get(player))
        {
            m_avStarts[player] = pHero->GetPosition();
            m_avFacings[player] = pHero->GetDirection();
        }
}

CKHeroAccess* CKContestHeroes::Get(u32 a_ui32Player) const
{
    const CKGrpHeroBase* pHeroes = CKGrpHeroBase::Get();
    return pHeroes ? pHeroes->GetHero(m_aui8Slots[a_ui32Player]) : nullptr;
}

bool CKContestHeroes::Attach(CKBaseObject& a_rOwner, CKHeroAccess& a_rHero)
{
    if (a_rHero.GetOwner() != &a_rOwner && !a_rHero.AttachToOwner(a_rOwner, CKHeroAccess::k_AttachAlways))
        return false;
    a_rHero.SetMovementOwnerDriven(true);
    a_rHero.SetPlacementOwnerDriven(true);
    a_rHero.SetAnimationOwnerDriven(true);
    return true;
}

void CKContestHeroes::Detach(const CKBaseObject& a_rOwner, CKHeroAccess& a_rHero)
{
    if (a_rHero.GetOwner() != &a_rOwner)
        return;
    a_rHero.DetachFromOwner();
    a_rHero.SetFollowerHold(true);
}

bool CKContestHeroes::Take()
{
    CKGrpHeroBase* pHeroes = CKGrpHeroBase::Get();
    const auto isFree = [this](u32 a_ui32Player)
    {
        const CKHeroAccess* pHero = Get(a_ui32Player);
        return pHero && !pHero->GetOwner() && pHero->CanAttachTo(GetOwner(a_ui32Player), CKHeroAccess::k_AttachAlways);
    };
    if (m_bTaken || !std::ranges::all_of(k_aui32Players, isFree))
        return m_bTaken;
    for (const u32 player : k_aui32Players)
        Hold(player);
    pHeroes->SetHeroSwitchLocked(m_rContest, true);
    return m_bTaken = true;
}

void CKContestHeroes::Hold(u32 a_ui32Player)
{
    CKHeroAccess& rHero = *Get(a_ui32Player);
    if (!Attach(GetOwner(a_ui32Player), rHero) || !m_bOwnMoves)
        return;
    rHero.SetPlacementOwnerDriven(false);
    rHero.SetAnimationOwnerDriven(false);
    rHero.SetOwnerSpeed(0.0f);
    rHero.SetWantedSpeed(0.0f);
}

void CKContestHeroes::SetFree(bool a_bFree)
{
    for (const u32 player : k_aui32Players)
        if (CKHeroAccess* pHero = m_bTaken ? Get(player) : nullptr)
            a_bFree && pHero->IsControlled() ? pHero->DetachFromOwner() : Hold(player);
}

bool CKContestHeroes::IsOneHeld() const
{
    return m_bTaken &&
           std::ranges::any_of(k_aui32Players, [this](u32 a_ui32Player) { return Get(a_ui32Player)->IsHeld(); });
}

void CKContestHeroes::GiveBack()
{
    CKGrpHeroBase* pHeroes = CKGrpHeroBase::Get();
    if (!std::exchange(m_bTaken, false) || !pHeroes)
        return;
    for (const u32 player : k_aui32Players)
        if (CKHeroAccess* pHero = Get(player))
        {
            pHero->SuspendAndHide(m_rContest, false);
            Detach(GetOwner(player), *pHero);
        }
    pHeroes->SetHeroSwitchLocked(m_rContest, false);
}

// Of the contest's own clips, none fades into what comes then.
void CKContestHeroes::CutClips()
{
    for (const u32 player : k_aui32Players)
        if (CKHeroAccess* pHero = m_bOwnMoves ? nullptr : Get(player))
            pHero->CutNextClip();
}

// --- Places

void CKContestHeroes::ReturnToStart()
{
    for (const u32 player : k_aui32Players)
        Place(player, m_avStarts[player], m_avFacings[player]);
}

void CKContestHeroes::Place(u32 a_ui32Player, const CKVector3& a_vPoint, const CKVector3& a_vFacing)
{
    CNode* pNode = m_bTaken ? Get(a_ui32Player)->m_pNode : nullptr;
    if (!pNode)
        return;
    Get(a_ui32Player)->SuspendAndHide(m_rContest, false);
    if (m_bOwnMoves)
        return Get(a_ui32Player)->PlaceAt(a_vPoint, a_vFacing);
    pNode->ResetMatrix();
    pNode->SetPosition(a_vPoint);
    pNode->AlignAtAxisWithRight(a_vFacing, k_vWorldUp);
}

void CKContestHeroes::Place(u32 a_ui32Player, const CKMatrix& a_rPlace)
{
    if (CNode* pNode = m_bTaken ? Get(a_ui32Player)->m_pNode : nullptr)
        pNode->SetModellingMatrix(a_rPlace);
}

void CKContestHeroes::MoveBy(u32 a_ui32Player, const CKVector3& a_vWay)
{
    if (CNode* pNode = m_bTaken ? Get(a_ui32Player)->m_pNode : nullptr)
        pNode->SetPosition(pNode->GetPosition() + a_vWay);
}

CKVector3 CKContestHeroes::GetPoint(u32 a_ui32Player) const
{
    const CKHeroAccess* pHero = Get(a_ui32Player);
    return pHero && pHero->m_pNode ? pHero->m_pNode->GetPosition() : CKVector3();
}

CKVector3 CKContestHeroes::GetAnchor(u32 a_ui32Player, u32 a_ui32Anchor) const
{
    const CKHeroAccess* pHero = Get(a_ui32Player);
    const CSGHotSpot* pAnchor = pHero ? pHero->GetAnchor(a_ui32Anchor) : nullptr;
    CKVector3 vPoint = GetPoint(a_ui32Player);
    if (pAnchor)
        pAnchor->GetWorldPosition(vPoint);
    return vPoint;
}

void CKContestHeroes::Pose(u32 a_ui32Player, u32 a_ui32Clip)
{
    const CKHeroAccess* pHero = Get(a_ui32Player);
    const auto* pFigure = pHero ? CastTo<CAnimatedNode>(pHero->m_pNode) : nullptr;
    const CAnimationDictionary* pClips = m_apClips[m_aui8Slots[a_ui32Player]];
    const gfx::Clip* pClip = pClips ? pClips->GetEntry(a_ui32Clip) : nullptr;
    if (!pFigure || !pFigure->m_pHierarchy || !pClip)
        return;
    const u32 nodes = pFigure->m_pHierarchy->GetNodeCount();
    if (m_Pose.m_aPose.size() != nodes)
        m_Pose = gfx::Interpolator(nodes);
    m_Pose.SetClip(pClip);
    m_Pose.SetTime(pHero->GetAnimationLocalTime());
    pFigure->m_pHierarchy->UpdateMatrices(m_Pose);
}

void CKContestHeroes::ShowOnly(u32 a_ui32Player)
{
    for (const u32 player : k_aui32Players)
        if (CKHeroAccess* pHero = m_bTaken ? Get(player) : nullptr)
            pHero->SetModelHidden(m_rContest, player != a_ui32Player);
}

void CKContestHeroes::Stop(u32 a_ui32Player)
{
    if (m_bTaken)
        Hold(a_ui32Player);
}

void CKContestHeroes::TakeOut(u32 a_ui32Player)
{
    if (m_bTaken)
        Get(a_ui32Player)->SuspendAndHide(m_rContest, true);
}

// --- Clips

void CKContestHeroes::Play(u32 a_ui32Player, u32 a_ui32Clip, f32 a_fFade)
{
    constexpr u32 k_ui32FromStillPose = 1;
    const CAnimationDictionary* pClips = m_apClips[m_aui8Slots[a_ui32Player]];
    const gfx::Clip* pClip = pClips ? pClips->GetEntry(a_ui32Clip) : nullptr;
    m_afClipTimes[a_ui32Player] = 0.0f;
    m_afClipLengths[a_ui32Player] = pClip ? pClip->m_fDuration : 0.0f;
    CKHeroAccess* pHero = m_bTaken && pClip ? Get(a_ui32Player) : nullptr;
    if (!pHero)
        return;
    if (a_fFade > 0.0f)
        pHero->PlayOwnerAnimation(pClip, k_ui32FromStillPose, a_fFade);
    else
        pHero->SetOwnerAnimationNow(pClip);
}

bool CKContestHeroes::Advance(u32 a_ui32Player, f32 a_fSeconds, bool a_bStaysAtEnd)
{
    constexpr f32 k_fBeforeEnd = 0.001f; // there it would begin again
    f32& rfTime = m_afClipTimes[a_ui32Player];
    const f32 before = rfTime, half = 0.5f * m_afClipLengths[a_ui32Player];
    rfTime += a_fSeconds;
    const f32 last = std::max(m_afClipLengths[a_ui32Player] - k_fBeforeEnd, 0.0f);
    if (CKHeroAccess* pHero = m_bTaken ? Get(a_ui32Player) : nullptr)
        pHero->SetOwnerAnimationTime(a_bStaysAtEnd ? std::min(rfTime, last) : rfTime);
    return half > 0.0f && std::floor(before / half) < std::floor(rfTime / half);
}

f32 CKContestHeroes::GetClipShare(u32 a_ui32Player) const
{
    return IsClipOver(a_ui32Player) ? 1.0f : m_afClipTimes[a_ui32Player] / m_afClipLengths[a_ui32Player];
}

f32 CKContestHeroes::CountClips(u32 a_ui32Player) const
{
    constexpr f32 k_fShortest = 0.01f;
    return m_afClipTimes[a_ui32Player] / std::max(m_afClipLengths[a_ui32Player], k_fShortest);
}

bool CKContestHeroes::IsClipOver(u32 a_ui32Player) const
{
    return m_afClipTimes[a_ui32Player] >= m_afClipLengths[a_ui32Player];
}

bool CKContestHeroes::Run(u32 a_ui32Player, std::span<const Gait> a_aGaits, f32 a_fSpeed, f32 a_fSeconds)
{
    const CAnimationDictionary* pClips = m_apClips[m_aui8Slots[a_ui32Player]];
    std::size_t faster = 1;
    while (faster + 1 < a_aGaits.size() && a_aGaits[faster].m_fSpeed < a_fSpeed)
        ++faster;
    const Gait& rSlow = a_aGaits[faster - 1];
    const Gait& rFast = a_aGaits[faster];
    const gfx::Clip* pSlow = pClips ? pClips->GetEntry(rSlow.m_ui32Clip) : nullptr;
    const gfx::Clip* pFast = pClips ? pClips->GetEntry(rFast.m_ui32Clip) : nullptr;
    CKHeroAccess* pHero = m_bTaken ? Get(a_ui32Player) : nullptr;
    if (!pSlow || !pFast || !pHero || pSlow->m_fDuration <= 0.0f || pFast->m_fDuration <= 0.0f)
        return false;
    const f32 between = rFast.m_fSpeed - rSlow.m_fSpeed;
    const f32 share = between > 0.0f ? std::clamp((a_fSpeed - rSlow.m_fSpeed) / between, 0.0f, 1.0f) : 1.0f;
    const f32 length = std::lerp(rSlow.m_fSpeed * pSlow->m_fDuration, rFast.m_fSpeed * pFast->m_fDuration, share);
    f32& rfStride = m_afStrides[a_ui32Player];
    const f32 before = rfStride;
    rfStride += a_fSpeed * a_fSeconds / length;
    const bool bStep = (before < 0.5f && rfStride >= 0.5f) || rfStride >= 1.0f;
    rfStride -= std::floor(rfStride);
    pHero->SetOwnerBlendedAnimations(pSlow, pFast, rfStride * pSlow->m_fDuration, rfStride * pFast->m_fDuration, share);
    return bStep;
}
